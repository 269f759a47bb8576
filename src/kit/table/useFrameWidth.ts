import { useLayoutEffect, useRef, useState } from "react";

/** What sticks inside such a box sticks to the box, not to the window. */
function isInScrollBox({ parentElement: parent }: Element): boolean {
  if (!parent || parent === document.body) return false;
  return /auto|scroll|hidden/.test(getComputedStyle(parent).overflowY) || isInScrollBox(parent);
}

/** A frame's width (0 until it is drawn), whether its content is wider than it, and whether it scrolls with the page. */
export function useFrameWidth() {
  const frame = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState({ width: 0, isOverflowing: false, isInPage: false });

  useLayoutEffect(() => {
    const element = frame.current;
    if (!element) return;
    const isInPage = !isInScrollBox(element);
    const measure = () => {
      const width = element.clientWidth;
      const isOverflowing = element.scrollWidth > width + 1;
      setSize((known) =>
        known.width === width && known.isOverflowing === isOverflowing ? known : { width, isOverflowing, isInPage },
      );
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    for (const child of element.children) observer.observe(child);
    return () => observer.disconnect();
    // A stacked list and a table are different children.
  }, [size.width]);

  return { frame, ...size };
}
