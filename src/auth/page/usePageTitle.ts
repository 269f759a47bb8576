import { useEffect } from "react";

/** The whole title of the document: these pages' texts name the product themselves. */
export function usePageTitle(title: string): void {
  useEffect(() => {
    const before = document.title;
    document.title = title;
    return () => void (document.title = before);
  }, [title]);
}
