import {
  elementScroll,
  observeElementOffset,
  observeElementRect,
  observeWindowOffset,
  observeWindowRect,
  Virtualizer,
  windowScroll,
  type VirtualizerOptions,
} from "@tanstack/react-virtual";

export type Scroller = HTMLElement | Window;
type Options = VirtualizerOptions<Scroller, HTMLElement>;

const inWindow = {
  observeElementRect: observeWindowRect,
  observeElementOffset: observeWindowOffset,
  scrollToFn: windowScroll,
};
const inElement = { observeElementRect, observeElementOffset, scrollToFn: elementScroll };

/** The library's virtualizer for rows in the page's flow. Its own hooks would bring it to every short table too. */
export function createRowVirtualizer(scroller: Scroller, onChange: () => void) {
  const virtualizer = new Virtualizer<Scroller, HTMLElement>({
    ...((scroller instanceof Element ? inElement : inWindow) as unknown as Options),
    getScrollElement: () => scroller,
    initialOffset: () => (scroller instanceof Element ? scroller.scrollTop : scroller.scrollY),
    count: 0,
    overscan: 6,
    onChange,
  });
  // In the page's flow the browser keeps the place by itself. A second correction would come late, and could take
  // back a jump that the user has just made.
  virtualizer.shouldAdjustScrollPositionOnItemSizeChange = () => false;
  return virtualizer;
}
