import {
  DndContext,
  DragOverlay,
  KeyboardSensor,
  PointerSensor,
  useDndContext,
  useSensor,
  useSensors,
  type Active,
  type Announcements,
  type Modifier,
  type Over,
} from "@dnd-kit/core";
import { createContext, useCallback, useState, type ReactNode } from "react";
import { createPortal } from "react-dom";
import { useTranslation } from "react-i18next";
import { useEscape } from "../browser/useEscape";
import { findPlace, placeOf, stepToNextPlace } from "./places";

export interface DropLocation {
  droppableId: string;
  index: number;
}

export interface DropResult {
  draggableId: string;
  type: string;
  source: DropLocation;
  /** Where the item stands afterwards; null when it was dropped beside every zone. */
  destination: DropLocation | null;
}

interface DragAreaProps {
  /** Not called for a drag that is cancelled or that ends where it began. */
  onDragEnd: (result: DropResult) => void;
  onDragStart?: (draggableId: string) => void;
  /** For a single list: the item itself slides, up and down or freely. Otherwise a picture of it is carried. */
  slides?: "vertical" | "freely";
  children: ReactNode;
}

/** Whether a picture is carried in place of the dragged item. */
export const CarriesPictureContext = createContext(false);

const upAndDown: Modifier[] = [({ transform }) => ({ ...transform, x: 0 })];
const pointerOptions = { activationConstraint: { distance: 4 } };
const keyboardOptions = { coordinateGetter: stepToNextPlace, scrollBehavior: "auto" } as const;

/** Items move inside and between the `DropZone`s in here, by mouse, touch or keyboard. */
export function DragArea({ onDragEnd, onDragStart, slides, children }: DragAreaProps) {
  const { t } = useTranslation();
  const [isDragging, setDragging] = useState(false);
  const sensors = useSensors(useSensor(PointerSensor, pointerOptions), useSensor(KeyboardSensor, keyboardOptions));
  // Escape gives up the drag, not the dialog around it.
  useEscape(isDragging, () => {});

  function announce(key: "lifted" | "moved" | "dropped", active: Active, over: Active | Over | null) {
    const [source, place] = [placeOf(active), placeOf(over)];
    if (!source || !place) return key === "dropped" ? t("drag.cancelled") : undefined;
    const count = place.count + (place.droppableId === source.droppableId ? 0 : 1);
    const text = t(`drag.${key}`, { position: place.index + 1, total: count });
    return [source.label, text, place.zoneLabel].filter(Boolean).join(" ");
  }
  const announcements: Announcements = {
    onDragStart: ({ active }) => announce("lifted", active, active),
    onDragOver: ({ active, over }) => announce("moved", active, over),
    onDragEnd: ({ active, over }) => announce("dropped", active, over),
    onDragCancel: () => t("drag.cancelled"),
  };

  return (
    <DndContext
      sensors={sensors}
      collisionDetection={findPlace}
      modifiers={slides === "vertical" ? upAndDown : undefined}
      accessibility={{ announcements, screenReaderInstructions: { draggable: t("drag.instructions") } }}
      onDragStart={({ active }) => {
        setDragging(true);
        onDragStart?.(String(active.id));
      }}
      onDragCancel={() => setDragging(false)}
      onDragEnd={({ active, over }) => {
        setDragging(false);
        const [from, to] = [placeOf(active), placeOf(over)];
        if (!from || over?.id === active.id) return;
        onDragEnd({
          draggableId: String(active.id),
          type: from.type,
          source: { droppableId: from.droppableId, index: from.index },
          destination: to ? { droppableId: to.droppableId, index: to.index } : null,
        });
      }}
    >
      <CarriesPictureContext value={!slides}>{children}</CarriesPictureContext>
      {!slides &&
        createPortal(
          <DragOverlay dropAnimation={null} style={{ zIndex: "var(--z-modal-popover)" }}>
            {isDragging && <Picture />}
          </DragOverlay>,
          document.body,
        )}
    </DndContext>
  );
}

/** A lifeless copy of the dragged item, which no scrolling column can cut off. */
function Picture() {
  const { activeNode } = useDndContext();
  const draw = useCallback(
    (frame: HTMLElement | null) => {
      const copy = activeNode?.cloneNode(true);
      if (!frame || !(copy instanceof HTMLElement)) return;
      // A copied radio button of the same name would take the tick from its original.
      for (const part of [copy, ...copy.querySelectorAll("[id], [name]")]) {
        for (const attribute of ["id", "name"]) part.removeAttribute(attribute);
      }
      Object.assign(copy.style, { opacity: "1", transform: "none", margin: "0", listStyle: "none" });
      frame.replaceChildren(copy);
    },
    [activeNode],
  );
  // The library measures an only child in place of the frame, so this one has the frame's size from the start.
  return <div ref={draw} inert className="tw:size-full tw:rounded-card tw:bg-surface tw:shadow-floating" />;
}
