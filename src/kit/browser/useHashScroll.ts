import { useEffect, type DependencyList } from "react";
import { useLocation } from "react-router";

const RETRY_MS = 100;

/** Scrolls to the element that the address's fragment names, waiting a little for content that is still loading. */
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
      if (element) element.scrollIntoView({ behavior, block: "start" });
      else if (count < maxAttempts) timer = setTimeout(attempt, RETRY_MS, count + 1);
    }
    attempt(1);
    return () => clearTimeout(timer);
    // oxlint-disable-next-line react/exhaustive-deps -- the caller names what else makes it look again
  }, [id, behavior, maxAttempts, ...dependencies]);
}
