/*
 * Draws rows in the page's flow between two spacer items. useVirtualRows tells which indexes to
 * draw and how tall the spacers are, and gets each drawn row back for measuring. Up to LONG_LIST
 * items, every row is drawn without spacers.
 */
import { useMemo, type HTMLAttributes, type ReactNode } from "react";
import { LONG_LIST, useVirtualRows } from "./useVirtualRows";

interface VirtualListProps<Item> extends Omit<HTMLAttributes<HTMLUListElement>, "children"> {
  items: readonly Item[];
  renderItem: (item: Item, index: number) => ReactNode;
  getItemKey: (item: Item, index: number) => string | number;
  estimateRowHeight?: number;
  /** Space between items is padding in here: margins and gaps aren't measured. */
  itemClassName?: string;
}

/** A list of any length that scrolls with the page, or with the box around it. */
export function VirtualList<Item>({
  items,
  renderItem,
  getItemKey,
  estimateRowHeight = 56,
  itemClassName,
  className,
  ...rest
}: VirtualListProps<Item>) {
  // An inline getItemKey makes this array anew at each render, and with it the key callback inside
  // useVirtualRows.
  const keys = useMemo(() => items.map((item, index) => String(getItemKey(item, index))), [items, getItemKey]);
  const isLong = items.length > LONG_LIST;
  // Before the library has first loaded, 200 items of 56 pixels give 20 rows and a closing spacer
  // of 180 * 56 = 10080.
  const { startRef, before, after, indexes, measure } = useVirtualRows(keys, estimateRowHeight, isLong);
  return (
    <ul {...rest} className={className}>
      {isLong && <li aria-hidden ref={startRef} style={{ height: before, overflowAnchor: "none" }} />}
      {indexes.map((index) => {
        const item = items[index];
        return (
          <li
            key={keys[index]}
            ref={measure}
            data-index={index}
            aria-posinset={index + 1}
            aria-setsize={items.length}
            className={itemClassName}
          >
            {item !== undefined && renderItem(item, index)}
          </li>
        );
      })}
      {isLong && <li aria-hidden style={{ height: after, overflowAnchor: "none" }} />}
    </ul>
  );
}
