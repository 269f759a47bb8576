/*
 * Draws each group of tasks as a table of its own with title, status and due date. It keeps no
 * state and changes nothing itself: opening a task, marking it done and the row menu go through
 * functions from the props. The status settings are looked up by key for the label and the dot,
 * and their position gives the order when sorting by status.
 */
import { useTranslation } from "react-i18next";
import { StatusDot } from "@/kit/badges/StatusDot";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { DataTable } from "@/kit/table/DataTable";
import { TaskDueBadge } from "./TaskDueBadge";
import type { EmTask } from "../tasks";
import type { TaskGroup } from "./task-groups";
import type { TaskStatusConfig } from "./task-lists";
import { compareTasks } from "./task-order";
import { TaskListRow } from "./TaskListRow";
import type { useTaskActions } from "./useTaskActions";

interface TaskListProps {
  groups: TaskGroup[];
  statuses: TaskStatusConfig[];
  subjectOf: (task: EmTask) => string | undefined;
  /** How many others must be done before a task. */
  waitsFor: (task: EmTask) => number;
  /**
   * Derived from the hook's return type, so a change to one of these three there shows up here
   * when types are checked.
   */
  actions: Pick<ReturnType<typeof useTaskActions>, "mayEdit" | "toggleDone" | "menuOf">;
  /** The address that opens a task. */
  addressOf: (taskId: string) => string;
  onOpen: (taskId: string) => void;
  emptyTitle: string;
}

export function TaskList(props: TaskListProps) {
  const { groups, statuses, subjectOf, waitsFor, actions, addressOf, onOpen, emptyTitle } = props;
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks" });
  // Undefined for a task whose status is not among those configured; the column then shows the
  // label for other statuses and a dot without a given colour.
  const statusOf = ({ status }: EmTask) => statuses.find(({ key }) => key === status);
  // The fallback places unknown statuses behind those with a lower position: with positions 1 and
  // 2, a task of unknown status sorts as 999 and comes last.
  const placeOf = (task: EmTask) => statusOf(task)?.position ?? 999;
  // A group without a label gets no heading, and its table is named by the general title instead.
  // With no groups nothing is drawn, not even the empty title, so an empty list has to come as one
  // group without tasks.
  return groups.map(({ key, label, tasks }) => (
    <section key={key} className="tw:flex tw:flex-col tw:gap-2">
      {label && (
        <h2 className="tw:text-base tw:font-semibold">
          {label} <span className="tw:font-normal tw:text-ink-soft">{tasks.length}</span>
        </h2>
      )}
      <DataTable
        aria-label={label ?? t("title")}
        data={tasks}
        getRowId={({ id }) => id}
        emptyViewProps={{ emptyDataTitle: emptyTitle }}
        onRowClick={({ id }) => onOpen(id)}
        rowMenu={actions.mayEdit ? actions.menuOf : undefined}
        columns={[
          {
            key: "title",
            title: t("columns.task"),
            sortable: true,
            sortFn: compareTasks,
            width: "minmax(260px, 5fr)",
            render: (task) => (
              <div className="tw:flex tw:min-w-0 tw:items-start tw:gap-2.5">
                {actions.mayEdit && <DoneButton task={task} onToggle={() => actions.toggleDone(task)} />}
                <TaskListRow
                  task={task}
                  subject={subjectOf(task)}
                  waitsFor={waitsFor(task)}
                  address={addressOf(task.id)}
                />
              </div>
            ),
          },
          {
            key: "status",
            title: t("columns.status"),
            sortable: true,
            // Two tasks of the same status, or both of unknown status, give 0 and count as equal.
            sortFn: (one, other) => placeOf(one) - placeOf(other),
            render: (task) => (
              <span className="tw:inline-flex tw:items-center tw:gap-2">
                <StatusDot size="sm" color={statusOf(task)?.color} />
                {statusOf(task)?.label ?? t("otherStatus")}
              </span>
            ),
          },
          {
            key: "dueDate",
            title: t("columns.due"),
            sortable: true,
            // Empty text becomes undefined too, so a task without a date has no value to sort by
            // rather than an empty one.
            value: ({ dueDate }) => dueDate || undefined,
            width: "minmax(190px, 1.4fr)",
            isMobileSummary: true,
            // The dash is chosen here because the badge draws nothing for a task without a due
            // date, which would leave the cell blank.
            render: (task) => (task.dueDate ? <TaskDueBadge task={task} /> : "—"),
            // In line with the title, beside the button.
            renderMobile: (task) =>
              task.dueDate && (
                <span className={cn(actions.mayEdit && "tw:ml-7.5 tw:pointer-coarse:ml-9.5")}>
                  <TaskDueBadge task={task} />
                </span>
              ),
          },
        ]}
      />
    </section>
  ));
}

/**
 * The label names what a press will do, not how things stand: a finished task offers to be opened
 * again. The state itself shows in the colours.
 */
function DoneButton({ task, onToggle }: { task: EmTask; onToggle: () => void }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks" });
  // The tick is there in both states. On an open task it is transparent and appears on hover, so
  // the button keeps its size.
  return (
    <button
      type="button"
      data-confirms
      aria-label={t(task.done ? "markOpen" : "markDone", { title: task.title })}
      onClick={onToggle}
      className={cn(
        "tw:mt-0.5 tw:grid tw:size-5 tw:shrink-0 tw:place-items-center tw:rounded-full tw:border tw:pointer-coarse:size-7",
        task.done
          ? "tw:border-positive tw:bg-positive tw:text-white"
          : "tw:border-line-strong tw:text-transparent tw:hover:border-positive tw:hover:text-positive",
      )}
    >
      <Icon name="check" size={12} />
    </button>
  );
}
