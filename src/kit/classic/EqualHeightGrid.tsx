import { useLayoutEffect, useRef, type HTMLAttributes } from "react";
import { cn } from "../cn";

interface EqualHeightGridProps extends HTMLAttributes<HTMLDivElement> {
  /** The part of each card whose height is evened out. */
  itemSelector: string;
}

function evenOut(grid: HTMLElement, selector: string): void {
  const parts = [...grid.children].flatMap((card) => {
    const part = card.matches(selector) ? card : card.querySelector(selector);
    return part instanceof HTMLElement ? [{ card, part }] : [];
  });
  // All writes, then all reads, then all writes: the page is laid out once.
  for (const { part } of parts) part.style.minHeight = "";
  const measured = parts.map(({ card, part }) => ({
    part,
    row: Math.round(card.getBoundingClientRect().top),
    height: part.offsetHeight,
  }));
  const tallest = new Map<number, number>();
  for (const { row, height } of measured) tallest.set(row, Math.max(height, tallest.get(row) ?? 0));
  for (const { part, row } of measured) part.style.minHeight = `${tallest.get(row)}px`;
}

/** A grid of cards (its columns come from `className`) in which one part is equally high across each row. */
export function EqualHeightGrid({ itemSelector, className, ...rest }: EqualHeightGridProps) {
  const ref = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    const grid = ref.current;
    if (!grid) return;
    let frame = 0;
    const evenOutSoon = () => {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(() => evenOut(grid, itemSelector));
    };
    evenOut(grid, itemSelector);
    const size = new ResizeObserver(evenOutSoon);
    size.observe(grid);
    const content = new MutationObserver(evenOutSoon);
    content.observe(grid, { childList: true, characterData: true, subtree: true });
    return () => {
      cancelAnimationFrame(frame);
      size.disconnect();
      content.disconnect();
    };
  }, [itemSelector]);

  return <div {...rest} ref={ref} className={cn("tw:grid tw:gap-4", className)} />;
}
