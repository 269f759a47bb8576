import { useEffect, type DependencyList } from "react";
import { useLocation } from "react-router";
import { reveal } from "./reveal";

const RETRY_MS = 100;

/** Unfolds and scrolls to the element that the address's fragment names, waiting a little for content that is still loading. */
export function useHashScroll(
  dependencies: DependencyList = [],
  { behavior = "smooth", maxAttempts = 20 }: { behavior?: ScrollBehavior; maxAttempts?: number } = {},
): void {
  const id = useLocation().hash.slice(1);
  useEffect(() => {
    if (!id) return;
    let timer: ReturnType<typeof setTimeout>;
    function attempt(count: number): void {
      const element = document.getElementById(id);
      if (element) {
        reveal(element);
        element.scrollIntoView({ behavior, block: "start" });
      } else if (count < maxAttempts) timer = setTimeout(attempt, RETRY_MS, count + 1);
    }
    // After the frame has put a new page at its top.
    timer = setTimeout(attempt, 0, 1);
    return () => clearTimeout(timer);
    // oxlint-disable-next-line react/exhaustive-deps -- the caller names what else makes it look again
  }, [id, behavior, maxAttempts, ...dependencies]);
}
