import { useEffectEvent, useLayoutEffect, useRef, useState } from "react";

/** What sticks inside such a box sticks to the box, not to the window. */
function isInScrollBox({ parentElement: parent }: Element): boolean {
  if (!parent || parent === document.body) return false;
  return /auto|scroll|hidden/.test(getComputedStyle(parent).overflowY) || isInScrollBox(parent);
}

/**
 * Whether a frame is too narrow for columns, whether its content is wider than it, and whether it scrolls with the page.
 * Most are what they are first taken for, and their many rows aren't drawn and laid out again.
 */
export function useFrameFit(isNarrow: (width: number) => boolean) {
  const frame = useRef<HTMLDivElement>(null);
  const [fit, setFit] = useState({ isStacked: false, isOverflowing: false, isInPage: true });
  const known = useRef(fit);
  const learn = useEffectEvent((width: number, isOverflowing: boolean, isInPage: boolean) => {
    const found = { isStacked: isNarrow(width), isOverflowing, isInPage };
    if (JSON.stringify(found) !== JSON.stringify(known.current)) setFit((known.current = found));
  });

  useLayoutEffect(() => {
    const element = frame.current;
    if (!element) return;
    const isInPage = !isInScrollBox(element);
    const measure = () => learn(element.clientWidth, element.scrollWidth > element.clientWidth + 1, isInPage);
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    for (const child of element.children) observer.observe(child);
    return () => observer.disconnect();
    // A stacked list and a table are different children.
  }, [fit.isStacked]);

  return { frame, ...fit };
}
