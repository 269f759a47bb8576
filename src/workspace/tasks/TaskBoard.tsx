/*
 * Spreads the tasks over columns by status and turns the drop of a card into a change of status.
 * The board does not move a card itself: it reports the new status to onChangeStatus, and the card
 * changes columns when the tasks come back in through the props. Columns show a first portion of
 * their tasks, and the places recorded when the board was first drawn tell them which tasks have
 * been added or moved since.
 */
import { memo, useCallback, useState } from "react";
import { useTranslation } from "react-i18next";
import { DragArea } from "@/kit/drag/DragArea";
import { DragHandle, DragItem, DropZone } from "@/kit/drag/DropZone";
import { StatusDot } from "@/kit/badges/StatusDot";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { useFirstRows } from "@/kit/table/useFirstRows";
import type { EmTask } from "../tasks";
import { PriorityBadge } from "./PriorityBadge";
import { TaskFacts } from "./TaskFacts";
import type { TaskStatusConfig } from "./task-lists";
import { boardColumns, type BoardColumn } from "./task-order";

interface TaskBoardProps {
  tasks: EmTask[];
  /** With those that the filters leave out. */
  allTasks: EmTask[];
  statuses: TaskStatusConfig[];
  subjectOf: (task: EmTask) => string | undefined;
  /**
   * Without it the cards cannot be dragged and have no handle, but they still open.
   */
  mayEdit: boolean;
  /**
   * Gets the task as it was before the drop, still with its old status, and the key of the column
   * it was dropped on.
   */
  onChangeStatus: (task: EmTask, status: string) => void;
  onOpen: (taskId: string) => void;
}

/** A column for each status; a card is dragged into its next one. Within a column the most pressing stand first. */
export function TaskBoard({ tasks, allTasks, statuses, mayEdit, onChangeStatus, ...cards }: TaskBoardProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks" });
  // The initial function of useState runs once, so this set stays as it was while allTasks
  // changes. It is taken from the unfiltered tasks because a task that merely reappears when a
  // filter is cleared would otherwise pass for a new one.
  const [atFirst] = useState(() => new Set(allTasks.map(placeOf)));
  const columns = boardColumns(tasks, statuses, t("otherStatus"));
  return (
    <DragArea
      onDragEnd={({ draggableId, destination }) => {
        // The ids of the drag area are those given below: a card carries its task's id, a drop
        // zone its column's key. That key is passed on as the status, so the two must stay the
        // same value.
        const task = tasks.find(({ id }) => id === draggableId);
        // There is no destination when a card is let go outside the columns. A drop in the card's
        // own column does nothing either, so dragging cannot change the order within a column.
        if (task && destination && destination.droppableId !== task.status)
          onChangeStatus(task, destination.droppableId);
      }}
    >
      <section
        aria-label={t("board.label")}
        className="tw:-mx-1 tw:grid tw:auto-cols-[minmax(216px,1fr)] tw:grid-flow-col tw:items-start tw:gap-3 tw:overflow-x-auto tw:px-1 tw:pb-2"
      >
        {columns.map((column) => (
          <Column key={column.key} {...cards} column={column} atFirst={atFirst} mayEdit={mayEdit} />
        ))}
      </section>
    </DragArea>
  );
}

const PAGE_SIZE = 20;
/**
 * Id and status together, so a moved task counts as being in a new place: task 7 recorded as "7
 * open" becomes "7 done", which the set does not hold.
 */
const placeOf = ({ id, status }: EmTask) => `${id} ${status}`;

interface ColumnProps extends Pick<TaskBoardProps, "subjectOf" | "mayEdit" | "onOpen"> {
  column: BoardColumn;
  /** Where the tasks were when the board was opened. */
  atFirst: ReadonlySet<string>;
}

/**
 * The heading counts the whole column, while the list below holds just the rows that useFirstRows
 * lets through.
 */
function Column({ column, atFirst, subjectOf, mayEdit, onOpen }: ColumnProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks" });
  // The column marked isOther accepts no drops, so its key never reaches onChangeStatus as a
  // status. Its cards can still be dragged out into another column.
  const { key, label, color, isOther, tasks: inColumn } = column;
  // Whoever has just made or moved a task looks for it here.
  const shown = useFirstRows(inColumn, PAGE_SIZE, (task) => !atFirst.has(placeOf(task)));
  return (
    <div className="tw:flex tw:min-w-0 tw:flex-col tw:rounded-card tw:bg-sunken">
      <h2 className="tw:flex tw:items-center tw:gap-2 tw:px-3 tw:pt-3 tw:pb-1 tw:text-sm tw:font-semibold">
        <StatusDot color={color} size="sm" />
        {label}
        <span className="tw:font-normal tw:text-ink-soft">{inColumn.length}</span>
      </h2>
      <DropZone
        id={key}
        as="ul"
        aria-label={label}
        itemIds={shown.rows.map(({ id }) => id)}
        isDropDisabled={isOther}
        className="tw:flex tw:max-h-[70dvh] tw:min-h-32 tw:flex-col tw:gap-2 tw:overflow-y-auto tw:p-2"
      >
        {inColumn.length === 0 && (
          <li className="tw:py-8 tw:text-center tw:text-sm tw:text-ink-faint">{t("board.empty")}</li>
        )}
        {shown.rows.map((task) => (
          <DragItem
            key={task.id}
            as="li"
            dragId={task.id}
            label={task.title}
            isGrabbedAnywhere={mayEdit}
            disabled={!mayEdit}
            className="tw:rounded-card tw:border tw:border-line tw:bg-surface"
          >
            <TaskCard task={task} subject={subjectOf(task)} isMovable={mayEdit} onOpen={onOpen} />
          </DragItem>
        ))}
        <li className="tw:empty:hidden">
          <ShowMoreButton of={shown} />
        </li>
      </DropZone>
    </div>
  );
}

interface TaskCardProps {
  task: EmTask;
  subject?: string;
  isMovable: boolean;
  /**
   * Must stay the same function between renders, as must the task object. A new one each time
   * would make the memo below draw the card again at every step of a drag.
   */
  onOpen: (taskId: string) => void;
}

// A drag draws every item of the board anew at each step; what is in them stays.
const TaskCard = memo(function TaskCard({ task, subject, isMovable, onOpen }: TaskCardProps) {
  const open = useCallback(() => onOpen(task.id), [onOpen, task.id]);
  return (
    <div className="tw:relative tw:flex tw:flex-col tw:items-start tw:gap-1.5 tw:p-3">
      <div className="tw:flex tw:w-full tw:items-center tw:justify-between">
        <PriorityBadge task={task} />
        {isMovable && <DragHandle className="tw:z-1 tw:-my-1 tw:-mr-1.5" />}
      </div>
      {/* The whole card opens the task. */}
      <button
        type="button"
        onClick={open}
        className="tw:text-left tw:font-medium tw:wrap-anywhere tw:after:absolute tw:after:inset-0 tw:after:rounded-card tw:hover:underline"
      >
        {task.title}
      </button>
      <TaskFacts withDue task={task} subject={subject} />
    </div>
  );
});
