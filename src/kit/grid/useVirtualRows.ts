import { useVirtualizer, useWindowVirtualizer } from "@tanstack/react-virtual";
import { useCallback, useLayoutEffect, useState } from "react";
import { findScrollParent } from "./find-scroll-parent";

/** Shorter lists are drawn whole, so that the browser's own search finds every row. */
export const LONG_LIST = 100;

const never = () => false;
const isWindow = (scroller: HTMLElement | Window | null): scroller is Window => scroller === window;

/** How far below the start of the scrolled content an element begins. */
function distanceFromTop(element: Element, scroller: HTMLElement | Window): number {
  const { top } = element.getBoundingClientRect();
  return isWindow(scroller) ? top + scroller.scrollY : top - scroller.getBoundingClientRect().top + scroller.scrollTop;
}

/** Which rows of a long list are near the visible part of the page, and the room that the others take around them. */
export function useVirtualRows(ids: readonly string[], rowHeight: number, isEnabled: boolean) {
  const [start, setStart] = useState<HTMLElement | null>(null);
  const [scroller, setScroller] = useState<HTMLElement | Window | null>(null);
  const [scrollMargin, setScrollMargin] = useState(0);

  useLayoutEffect(() => {
    if (!isEnabled || !start) return;
    const found = findScrollParent(start);
    setScroller(found);
    // What stands above the list may grow or shrink at any time.
    const measure = () => setScrollMargin(Math.round(distanceFromTop(start, found)));
    measure();
    const observer = new ResizeObserver(measure);
    for (const element of isWindow(found) ? [document.body] : found.children) observer.observe(element);
    return () => observer.disconnect();
  }, [isEnabled, start]);

  const options = {
    count: ids.length,
    estimateSize: useCallback(() => rowHeight, [rowHeight]),
    getItemKey: useCallback((index: number) => ids[index] ?? index, [ids]),
    overscan: 6,
    scrollMargin,
    useFlushSync: false,
  };
  // oxlint-disable react/incompatible-library -- nothing keeps what these answer beyond one render
  const inWindow = useWindowVirtualizer<HTMLElement>({ ...options, enabled: isEnabled && isWindow(scroller) });
  const inElement = useVirtualizer<HTMLElement, HTMLElement>({
    ...options,
    enabled: isEnabled && scroller !== null && !isWindow(scroller),
    initialOffset: () => (isWindow(scroller) ? 0 : (scroller?.scrollTop ?? 0)),
    getScrollElement: () => (isWindow(scroller) ? null : scroller),
  });
  // oxlint-enable react/incompatible-library
  const virtualizer = isWindow(scroller) ? inWindow : inElement;

  // The rows stand in the page's flow, where the browser keeps the place by itself. A second correction would come
  // late, and could take back a jump that the user has just made.
  // oxlint-disable-next-line react/immutability -- the library takes this setting only as a property
  virtualizer.shouldAdjustScrollPositionOnItemSizeChange = never;

  const shown = virtualizer.getVirtualItems();
  const [first, last] = [shown[0], shown.at(-1)];
  return {
    /** For the element that takes the room before the first drawn row. */
    startRef: setStart,
    indexes: isEnabled ? shown.map(({ index }) => index) : [...ids.keys()],
    before: first ? first.start - scrollMargin : 0,
    after: last ? virtualizer.getTotalSize() + scrollMargin - last.end : ids.length * rowHeight,
    measure: isEnabled ? virtualizer.measureElement : undefined,
  };
}
