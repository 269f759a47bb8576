import { useEffect } from "react";
import { sharedValue } from "@/kit/browser/shared-value";

/** How many forms stand over the page, for whatever tells others that something is being changed. */
const openForms = sharedValue(0);

/** In a form over the page, for as long as it is open. */
export function useCountedForm(): void {
  useEffect(() => {
    openForms.set(openForms.get() + 1);
    return () => openForms.set(openForms.get() - 1);
  }, []);
}

export const useIsFormOpen = (): boolean => openForms.use() > 0;
