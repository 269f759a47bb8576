/*
 * Wraps one DropZone in its own DragArea and turns a finished drag into a reordered array. It
 * keeps no order itself: the list changes only when the caller stores what onReorder gives and
 * passes it back as items.
 */
import { arrayMove } from "@dnd-kit/sortable";
import type { ReactNode } from "react";
import { cn } from "../cn";
import { DragArea } from "./DragArea";
import { DragHandle, DragItem, DropZone } from "./DropZone";

interface SortableListProps<Item> {
  items: readonly Item[];
  /**
   * Must be unique and stay with the item as it moves. An id built from the index would belong to
   * the position instead. Ids become strings, so 1 and "1" collide.
   */
  getItemId: (item: Item, index: number) => string | number;
  /** What a screen reader calls the item. */
  getItemLabel?: (item: Item) => string;
  /** Draws an item and puts the `handle` somewhere in it. */
  renderItem: (item: Item, place: { index: number; handle: ReactNode }) => ReactNode;
  /**
   * Gets a new array and leaves items untouched: moving 0 to 2 in [a, b, c] gives [b, c, a]. A
   * drag without a destination doesn't call it.
   */
  onReorder: (items: Item[], move: { from: number; to: number }) => void;
  disabled?: boolean;
  /** A grid takes its columns from `className`. */
  layout?: "list" | "grid";
  className?: string;
  itemClassName?: string;
  "aria-label"?: string;
}

/** One list that the user puts in order. For several, see `DragArea`. */
export function SortableList<Item>({
  items,
  getItemId,
  getItemLabel,
  renderItem,
  onReorder,
  disabled,
  layout = "list",
  className,
  itemClassName,
  ...rest
}: SortableListProps<Item>) {
  // Ids are worked out once, so the zone's itemIds and the items' dragId can't differ.
  const entries = items.map((item, index) => ({ item, id: String(getItemId(item, index)) }));
  return (
    <DragArea
      slides={layout === "list" ? "vertical" : "freely"}
      onDragEnd={({ source: { index: from }, destination }) =>
        destination && onReorder(arrayMove([...items], from, destination.index), { from, to: destination.index })
      }
    >
      <DropZone
        {...rest}
        as="ul"
        id="list"
        layout={layout}
        itemIds={entries.map(({ id }) => id)}
        className={cn("tw:grid tw:grid-cols-1 tw:gap-2", className)}
      >
        {entries.map(({ item, id }, index) => (
          <DragItem
            as="li"
            key={id}
            dragId={id}
            label={getItemLabel?.(item)}
            disabled={disabled}
            className={cn("tw:rounded-card", itemClassName)}
          >
            {renderItem(item, { index, handle: <DragHandle /> })}
          </DragItem>
        ))}
      </DropZone>
    </DragArea>
  );
}
