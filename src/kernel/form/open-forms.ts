import { useEffect } from "react";
import { sharedValue } from "@/kit/browser/shared-value";

/** How many forms stand over the page or hold input, for whatever tells others that something is being changed. */
const openForms = sharedValue(0);

/** In a form over the page, for as long as it is open; in one that is part of the page, while somebody types there. */
export function useCountedForm(isUsed = true): void {
  useEffect(() => {
    if (!isUsed) return;
    openForms.set(openForms.get() + 1);
    return () => openForms.set(openForms.get() - 1);
  }, [isUsed]);
}

export const useIsFormOpen = (): boolean => openForms.use() > 0;
