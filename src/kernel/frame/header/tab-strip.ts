import { useLayoutEffect, useRef, useState } from "react";

const EDGE_MARGIN = 12;

interface ScrollMetrics {
  canScrollLeft: boolean;
  canScrollRight: boolean;
  isScrollable: boolean;
}

function getScrollMetrics({
  scrollLeft,
  scrollWidth,
  clientWidth,
}: Pick<Element, "scrollLeft" | "scrollWidth" | "clientWidth">): ScrollMetrics {
  const maximum = Math.max(0, scrollWidth - clientWidth);
  return {
    canScrollLeft: scrollLeft > EDGE_MARGIN,
    canScrollRight: scrollLeft < maximum - EDGE_MARGIN,
    isScrollable: maximum > EDGE_MARGIN,
  };
}

/** Where each row of the header was last, so that coming back to the same menu doesn't make it jump. */
const memory = new Map<string, { menuSignature: string; scrollLeft: number }>();

function scrollToActiveTab(strip: HTMLElement): void {
  const tab = strip.querySelector<HTMLElement>(".selected");
  if (tab) strip.scrollTo({ left: tab.offsetLeft - (strip.clientWidth - tab.offsetWidth) / 2, behavior: "instant" });
}

/** A browser leaves a link that is partly in view where it is. A pressed one stays, too, or the press would miss it. */
function showWhole({ target }: FocusEvent): void {
  if (target instanceof HTMLElement && target.matches(":focus-visible")) target.scrollIntoView({ block: "nearest" });
}

/** Keeps a scrolling row's selected cell in its middle, and tells where more is hidden. */
export function useStripScroll(row: string, menuSignature: string, activeHref: string | undefined) {
  const strip = useRef<HTMLUListElement>(null);
  const [metrics, setMetrics] = useState<ScrollMetrics>({
    canScrollLeft: false,
    canScrollRight: false,
    isScrollable: false,
  });

  useLayoutEffect(() => {
    const element = strip.current;
    if (!element) return undefined;
    const updateScrollButtons = () => {
      const next = getScrollMetrics(element);
      setMetrics((known) => (JSON.stringify(known) === JSON.stringify(next) ? known : next));
      memory.set(row, { menuSignature, scrollLeft: element.scrollLeft });
    };
    const last = memory.get(row);
    let start: number | undefined = last?.menuSignature === menuSignature ? last.scrollLeft : 0;
    // Called first between the browser's own layout and the drawing: asked any earlier, it would lay the page out twice.
    const resizes = new ResizeObserver(() => {
      if (start !== undefined) element.scrollTo({ left: start, behavior: "instant" });
      start = undefined;
      scrollToActiveTab(element);
      updateScrollButtons();
    });
    resizes.observe(element);
    element.addEventListener("scroll", updateScrollButtons, { passive: true });
    element.addEventListener("focusin", showWhole);
    return () => {
      resizes.disconnect();
      element.removeEventListener("scroll", updateScrollButtons);
      element.removeEventListener("focusin", showWhole);
    };
  }, [row, menuSignature, activeHref]);

  return { strip, ...metrics };
}
