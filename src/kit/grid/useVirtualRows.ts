import { useCallback, useEffect, useLayoutEffect, useMemo, useReducer, useState } from "react";
import { useIsPrinting } from "../browser/useIsPrinting";
import { findScrollParent } from "./find-scroll-parent";
import type { Scroller } from "./row-virtualizer";

/** Shorter lists are drawn whole, so that the browser's own search finds every row. */
export const LONG_LIST = 100;

/** How many rows of a long list are drawn until it is known which are in sight. */
const FIRST_ROWS = 20;

const isWindow = (scroller: Scroller | null): scroller is Window => scroller === window;

/** How far below the start of the scrolled content an element begins. */
function distanceFromTop(element: Element, scroller: Scroller): number {
  const { top } = element.getBoundingClientRect();
  return isWindow(scroller) ? top + scroller.scrollY : top - scroller.getBoundingClientRect().top + scroller.scrollTop;
}

type Library = typeof import("./row-virtualizer");
let loaded: Library | undefined;

/** Null when it can't be loaded: the list is then drawn whole. */
function useLibrary(isWanted: boolean): Library | null | undefined {
  const [library, setLibrary] = useState<Library | null | undefined>(loaded);
  useEffect(() => {
    if (!isWanted) return;
    import("./row-virtualizer").then(
      (module) => setLibrary((loaded = module)),
      () => setLibrary(null),
    );
  }, [isWanted]);
  return library;
}

/** Which rows of a long list are near the visible part of the page, and the room that the others take around them. */
export function useVirtualRows(ids: readonly string[], rowHeight: number, isEnabled: boolean) {
  const [start, setStart] = useState<HTMLElement | null>(null);
  const [scroller, setScroller] = useState<Scroller | null>(null);
  const [scrollMargin, setScrollMargin] = useState(0);

  useLayoutEffect(() => {
    if (!isEnabled || !start) return;
    const found = findScrollParent(start);
    // oxlint-disable-next-line react/set-state-in-effect -- only the drawn page tells what scrolls
    setScroller(found);
    // What stands above the list may grow or shrink at any time.
    const measure = () => setScrollMargin(Math.round(distanceFromTop(start, found)));
    measure();
    const observer = new ResizeObserver(measure);
    for (const element of isWindow(found) ? [document.body] : found.children) observer.observe(element);
    return () => observer.disconnect();
  }, [isEnabled, start]);

  // A list that is just short of long is most often a first page, with more on their way.
  const library = useLibrary(isEnabled || ids.length === LONG_LIST);
  const [isEarly] = useState(!loaded);
  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const virtualizer = useMemo(
    () => (isEnabled && scroller ? library?.createRowVirtualizer(scroller, redraw) : undefined),
    [isEnabled, scroller, library],
  );
  const estimateSize = useCallback(() => rowHeight, [rowHeight]);
  const getItemKey = useCallback((index: number) => ids[index] ?? index, [ids]);
  virtualizer?.setOptions({ ...virtualizer.options, count: ids.length, estimateSize, getItemKey, scrollMargin });
  useLayoutEffect(() => virtualizer?._didMount(), [virtualizer]);
  useLayoutEffect(() => virtualizer?._willUpdate());

  const isPrinting = useIsPrinting(isEnabled);
  const shown = isPrinting ? [] : (virtualizer?.getVirtualItems() ?? []);
  const [first, last] = [shown[0], shown.at(-1)];
  const isWhole = !isEnabled || library === null || isPrinting;
  // What is drawn stays while the library finds out which rows are in sight: somebody may be pressing one.
  const leading = [...ids.slice(0, isWhole ? undefined : isEarly ? FIRST_ROWS : 0).keys()];
  return {
    /** For the element that takes the room before the first drawn row. */
    startRef: setStart,
    indexes: first ? shown.map(({ index }) => index) : leading,
    before: first ? first.start - scrollMargin : 0,
    after:
      virtualizer && last
        ? virtualizer.getTotalSize() + scrollMargin - last.end
        : (ids.length - leading.length) * rowHeight,
    measure: virtualizer?.measureElement,
  };
}
