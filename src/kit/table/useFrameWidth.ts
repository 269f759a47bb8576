import { useLayoutEffect, useRef, useState } from "react";

/** A frame's width (0 until it is drawn), and whether its content is wider than it. */
export function useFrameWidth() {
  const frame = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState({ width: 0, isOverflowing: false });

  useLayoutEffect(() => {
    const element = frame.current;
    if (!element) return;
    const measure = () => {
      const width = element.clientWidth;
      const isOverflowing = element.scrollWidth > width + 1;
      setSize((known) =>
        known.width === width && known.isOverflowing === isOverflowing ? known : { width, isOverflowing },
      );
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    for (const child of element.children) observer.observe(child);
    return () => observer.disconnect();
  }, []);

  return { frame, ...size };
}
