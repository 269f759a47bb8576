/*
 * Demonstrates two kinds of dragging: one reorderable list, and a board whose tasks move between
 * three zones. The list hands back its finished order, so its state setter serves as the callback.
 * The board gets only a source and a destination, and move works out the new lists from them.
 */
import { useState } from "react";
import { DragArea, type DropResult } from "./DragArea";
import { DragHandle, DragItem, DropZone } from "./DropZone";
import { SortableList } from "./SortableList";

const card = "tw:flex tw:items-center tw:gap-2 tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-2";

export default function SortableListExample() {
  // Each name is also the item's id, so no two acts may be alike.
  const [acts, setActs] = useState(["Doors", "Support act", "Headliner", "Encore"]);
  const [board, setBoard] = useState<Record<string, string[]>>({
    "To do": ["Book security", "Print wristbands"],
    Doing: ["Sound check"],
    Done: [],
  });

  // Moving "Print wristbands" from index 1 of "To do" to index 0 of "Doing" leaves ["Book
  // security"] and gives ["Print wristbands", "Sound check"].
  function move({ draggableId, source, destination }: DropResult) {
    if (!destination) return;
    const next = { ...board, [source.droppableId]: board[source.droppableId]?.toSpliced(source.index, 1) ?? [] };
    // Inserts into next, not board: within one zone the list must already lack the task, or it
    // would appear twice.
    const tasks = next[destination.droppableId]?.toSpliced(destination.index, 0, draggableId) ?? [];
    setBoard({ ...next, [destination.droppableId]: tasks });
  }

  return (
    <div className="tw:grid tw:gap-6">
      <SortableList
        aria-label="Running order"
        items={acts}
        getItemId={(act) => act}
        getItemLabel={(act) => act}
        onReorder={setActs}
        itemClassName={card}
        renderItem={(act, { handle }) => (
          <>
            {handle}
            {act}
          </>
        )}
      />
      <DragArea onDragEnd={move}>
        <div className="tw:grid tw:gap-3 tw:md:grid-cols-3">
          {Object.entries(board).map(([name, tasks]) => (
            <DropZone
              key={name}
              as="section"
              id={name}
              aria-label={name}
              itemIds={tasks}
              className="tw:grid tw:min-h-32 tw:content-start tw:gap-2 tw:rounded-card tw:bg-canvas tw:p-2"
            >
              <h3 className="tw:px-1 tw:text-sm tw:font-semibold">{name}</h3>
              {tasks.map((task) => (
                <DragItem key={task} dragId={task} label={task} isGrabbedAnywhere className={card}>
                  <DragHandle />
                  {task}
                </DragItem>
              ))}
            </DropZone>
          ))}
        </div>
      </DragArea>
    </div>
  );
}
