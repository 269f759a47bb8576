import { useDroppable } from "@dnd-kit/core";
import { rectSortingStrategy, SortableContext, useSortable, verticalListSortingStrategy } from "@dnd-kit/sortable";
import { CSS } from "@dnd-kit/utilities";
import { GripVertical } from "lucide-react";
import { createContext, use, useMemo, type HTMLAttributes, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { labelled } from "../values/labelled";
import { CarriesPictureContext } from "./DragArea";
import { placeOf, type Place } from "./places";

interface Zone {
  /** The place at its end. */
  end: Place;
  itemIds: readonly string[];
  isDropDisabled: boolean;
}
const ZoneContext = createContext<Zone | null>(null);

interface DropZoneProps extends Omit<HTMLAttributes<HTMLElement>, "id" | "children"> {
  /** The `droppableId` of a drop's result. */
  id: string;
  /** Items move only between zones of one type, so zones of different types can be nested. */
  type?: string;
  /** The ids of its `DragItem`s in their order; no two items of a `DragArea` share one. */
  itemIds: readonly string[];
  isDropDisabled?: boolean;
  layout?: "list" | "grid";
  as?: "div" | "ul" | "ol" | "section";
  children?: ReactNode | ((state: { isDraggingOver: boolean }) => ReactNode);
}

/** A list that items are dragged in and into. It carries `data-dragging-over` while one is above it. */
export function DropZone({
  id,
  type = "default",
  itemIds,
  isDropDisabled = false,
  layout = "list",
  as: Tag = "div",
  className,
  children,
  ...rest
}: DropZoneProps) {
  const count = itemIds.length;
  const end: Place = { droppableId: id, type, index: count, count, zoneLabel: rest["aria-label"] };
  const { setNodeRef, active, over } = useDroppable({
    id: `zone:${id}`,
    data: { place: end },
    disabled: isDropDisabled,
  });
  const isDraggingOver = placeOf(over)?.droppableId === id;
  const isEntered = isDraggingOver && placeOf(active)?.droppableId !== id;

  return (
    <ZoneContext value={{ end, itemIds, isDropDisabled }}>
      <SortableContext
        items={[...itemIds]}
        strategy={layout === "grid" ? rectSortingStrategy : verticalListSortingStrategy}
      >
        <Tag
          {...rest}
          ref={setNodeRef}
          data-dragging-over={isDraggingOver || undefined}
          className={cn(
            className,
            isEntered && "tw:rounded-card tw:bg-accent-soft tw:outline-1 tw:outline-accent-line tw:outline-dashed",
          )}
        >
          {typeof children === "function" ? children({ isDraggingOver }) : children}
        </Tag>
      </SortableContext>
    </ZoneContext>
  );
}

type Grip = Pick<ReturnType<typeof useSortable>, "attributes" | "listeners" | "setActivatorNodeRef">;
const GripContext = createContext<(Grip & { label?: string; disabled: boolean }) | null>(null);

export interface DragItemProps extends HTMLAttributes<HTMLElement> {
  /** One of the zone's `itemIds`. */
  dragId: string;
  /** What a screen reader calls it. */
  label?: string;
  disabled?: boolean;
  /** A mouse may take it anywhere, not only at its handle: for cards without fields. */
  isGrabbedAnywhere?: boolean;
  as?: "div" | "li" | "tbody" | "article";
}

/** Something that moves; a `DragHandle` stands somewhere inside it. */
export function DragItem({
  dragId,
  label,
  disabled = false,
  isGrabbedAnywhere = false,
  as: Tag = "div",
  className,
  style,
  children,
  ...rest
}: DragItemProps) {
  const zone = use(ZoneContext);
  const place = zone && { ...zone.end, index: zone.itemIds.indexOf(dragId), label };
  const { attributes, listeners, setActivatorNodeRef, setNodeRef, transform, transition, isDragging, isOver, active } =
    useSortable({
      id: dragId,
      data: { place },
      disabled: { draggable: disabled, droppable: zone?.isDropDisabled },
    });
  const isCarried = use(CarriesPictureContext);
  const isPushedDown = isOver && placeOf(active)?.droppableId !== place?.droppableId;
  // Every item is drawn anew at each step of a drag; its handle needn't be.
  const grip = useMemo(
    () => ({ attributes, listeners, setActivatorNodeRef, label, disabled }),
    [attributes, listeners, setActivatorNodeRef, label, disabled],
  );

  return (
    <GripContext value={grip}>
      <Tag
        {...rest}
        ref={setNodeRef}
        data-dragging={isDragging || undefined}
        onPointerDown={(event) =>
          isGrabbedAnywhere && event.pointerType === "mouse" && listeners?.onPointerDown?.(event)
        }
        style={{ ...style, transform: CSS.Translate.toString(transform), transition }}
        className={cn(
          "tw:relative",
          className,
          isDragging && "tw:select-none",
          isDragging && (isCarried ? "tw:opacity-40" : "tw:z-(--z-sticky) tw:bg-surface tw:shadow-floating"),
          isPushedDown &&
            "tw:before:absolute tw:before:inset-x-0 tw:before:-top-1 tw:before:h-0.5 tw:before:rounded-full tw:before:bg-accent",
        )}
      >
        {children}
      </Tag>
    </GripContext>
  );
}

/** Takes the `DragItem` around it: by pointer, or with Space and the arrow keys. */
export function DragHandle({ className, "aria-label": ariaLabel }: { className?: string; "aria-label"?: string }) {
  const { t } = useTranslation();
  const grip = use(GripContext);
  if (!grip) return null;
  const { attributes, listeners, setActivatorNodeRef, label, disabled } = grip;
  return (
    <button
      type="button"
      ref={setActivatorNodeRef}
      {...listeners}
      disabled={disabled}
      title={ariaLabel ?? t("dragToReorder")}
      aria-label={ariaLabel ?? labelled(t("dragToReorder"), label)}
      aria-describedby={attributes["aria-describedby"]}
      aria-pressed={attributes["aria-pressed"]}
      onClick={(event) => event.stopPropagation()}
      className={cn(
        "tw:grid tw:h-7 tw:w-6 tw:shrink-0 tw:cursor-grab tw:touch-none tw:place-items-center tw:rounded-tag tw:text-ink-faint tw:hover:bg-sunken tw:hover:text-ink tw:disabled:pointer-events-none tw:disabled:opacity-40 tw:aria-pressed:cursor-grabbing tw:pointer-coarse:size-9",
        className,
      )}
    >
      <GripVertical aria-hidden size={16} />
    </button>
  );
}
