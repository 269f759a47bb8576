import { useVirtualizer } from "@tanstack/react-virtual";
import { Fragment, useCallback, useLayoutEffect, useRef } from "react";
import { cn } from "../cn";
import { equalColumns, gaps, type ItemGridProps } from "./item-grid";

/** A scroll box that draws only the rows of cards near its visible part. */
export function VirtualItemGrid<Item>({
  items,
  renderItem,
  getItemKey,
  columns,
  estimateRowHeight = 360,
  overscanRows = 3,
  maxHeightClassName = "tw:max-h-[70vh]",
  gap = "md",
  className,
  ...rest
}: ItemGridProps<Item> & { columns: number }) {
  const box = useRef<HTMLDivElement>(null);
  // oxlint-disable-next-line react/incompatible-library -- nothing keeps what it answers beyond one render
  const virtualizer = useVirtualizer({
    count: Math.ceil(items.length / columns),
    getScrollElement: () => box.current,
    estimateSize: useCallback(() => estimateRowHeight, [estimateRowHeight]),
    overscan: overscanRows,
    gap: gaps[gap],
    useFlushSync: false,
  });

  useLayoutEffect(() => {
    virtualizer.measure();
    box.current?.scrollTo({ top: 0 });
    // Forgetting the sizes also forgets those of the rows on show, which may not change and so not report again.
    for (const row of box.current?.firstElementChild?.children ?? []) virtualizer.measureElement(row);
  }, [virtualizer, columns]);

  return (
    <div {...rest} ref={box} className={cn("tw:w-full tw:overflow-auto", maxHeightClassName, className)}>
      <div className="tw:relative" style={{ height: virtualizer.getTotalSize() }}>
        {virtualizer.getVirtualItems().map(({ key, index: row, start }) => (
          <div
            key={key}
            data-index={row}
            ref={virtualizer.measureElement}
            className="tw:absolute tw:inset-x-0 tw:grid"
            style={{ top: start, gap: gaps[gap], gridTemplateColumns: equalColumns(columns) }}
          >
            {items.slice(row * columns, (row + 1) * columns).map((item, place) => {
              const index = row * columns + place;
              return <Fragment key={getItemKey(item, index)}>{renderItem(item, index)}</Fragment>;
            })}
          </div>
        ))}
      </div>
    </div>
  );
}
