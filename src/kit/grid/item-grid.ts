import type { HTMLAttributes, Key, ReactNode } from "react";

/** The space between cards, in pixels. */
export const gaps = { none: 0, sm: 8, md: 16, lg: 24 };

export interface ItemGridProps<Item> extends Omit<HTMLAttributes<HTMLDivElement>, "children"> {
  items: readonly Item[];
  renderItem: (item: Item, index: number) => ReactNode;
  getItemKey: (item: Item, index: number) => Key;
  /** The height assumed for a row until it has been measured. */
  estimateRowHeight?: number;
  overscanRows?: number;
  /** Bounds the scroll box of a long list. */
  maxHeightClassName?: string;
  gap?: keyof typeof gaps;
}

export const equalColumns = (count: number) => `repeat(${count}, minmax(0, 1fr))`;
