import { useCallback, useState } from "react";

/** Whether the element that carries the ref is in the visible part of the page; false while it isn't watched. */
export function useIsInView(isWatched: boolean) {
  const [isInView, setInView] = useState(false);
  const watch = useCallback(
    (element: HTMLElement | null) => {
      if (!element || !isWatched) return;
      const observer = new IntersectionObserver((entries) => setInView(entries.at(-1)?.isIntersecting ?? false));
      observer.observe(element);
      return () => observer.disconnect();
    },
    [isWatched],
  );
  return [watch, isInView] as const;
}
