import { useEffectEvent, useLayoutEffect, useRef, useState } from "react";
import { fadeEdges } from "../layout/fade-edges";

/** What sticks inside such a box sticks to the box, not to the window. */
function isInScrollBox({ parentElement: parent }: Element): boolean {
  if (!parent || parent === document.body) return false;
  return /auto|scroll|hidden/.test(getComputedStyle(parent).overflowY) || isInScrollBox(parent);
}

/**
 * Whether a frame is too narrow for columns, whether they must be drawn tight to fit in, whether they are too wide even
 * so, and whether it scrolls with the page. Most are what they are first taken for, and their many rows aren't drawn and
 * laid out again.
 */
export function useFrameFit(isNarrow: (width: number) => boolean, tracks: string) {
  const frame = useRef<HTMLDivElement>(null);
  const [fit, setFit] = useState({ isStacked: false, tightTracks: "", isOverflowing: false, isInPage: true });
  const known = useRef(fit);
  const looseWidth = useRef(0);
  const tightWidth = useRef(0);
  const isTight = fit.tightTracks === tracks;
  const learn = useEffectEvent((width: number, contentWidth: number, isInPage: boolean) => {
    const isStacked = isNarrow(width);
    const isTooWide = !isStacked && contentWidth > width + 1;
    const wasTight = known.current.tightTracks === tracks;
    if (!wasTight) looseWidth.current = contentWidth;
    // One that scrolls has a wider first column.
    else if (!fit.isOverflowing) tightWidth.current = contentWidth;
    const tightTracks = (wasTight ? width < looseWidth.current : isTooWide) ? tracks : "";
    const isOverflowing = wasTight && isTooWide && (!fit.isOverflowing || width < tightWidth.current);
    const found = { isStacked, tightTracks, isOverflowing, isInPage };
    if (JSON.stringify(found) !== JSON.stringify(known.current)) setFit((known.current = found));
  });

  useLayoutEffect(() => {
    const element = frame.current;
    if (!element) return;
    const isInPage = !isInScrollBox(element);
    const measure = () => learn(element.clientWidth, element.scrollWidth, isInPage);
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    for (const child of element.children) observer.observe(child);
    return () => observer.disconnect();
    // A stacked list and a table are different children.
  }, [fit.isStacked, isTight, tracks]);

  useLayoutEffect(() => (fit.isOverflowing ? fadeEdges(frame.current) : undefined), [fit.isOverflowing]);

  return { frame, isTight, ...fit };
}
