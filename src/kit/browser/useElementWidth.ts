import { useCallback, useState, type RefCallback } from "react";

function useMeasured<Value>(
  initial: Value,
  read: (width: number) => Value,
): [measure: RefCallback<HTMLElement>, value: Value] {
  const [value, setValue] = useState(initial);
  const measure = useCallback(
    (element: HTMLElement | null) => {
      if (!element) return;
      const update = () => setValue(read(element.getBoundingClientRect().width));
      update();
      const observer = new ResizeObserver(update);
      observer.observe(element);
      return () => observer.disconnect();
    },
    [read],
  );
  return [measure, value];
}

const itself = (width: number) => width;

/** The width in pixels of the element that carries the ref; 0 until it is known. */
export const useElementWidth = () => useMeasured(0, itself);

/** Whether the element that carries the ref is narrower than the threshold; redraws only when that changes. */
export function useWidthBelow(threshold: number) {
  const isBelow = useCallback((width: number) => width > 0 && width < threshold, [threshold]);
  return useMeasured(false, isBelow);
}
