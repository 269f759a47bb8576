/*
 * Shows the task named by `taskId` with its details, its settings and the lists that belong to it.
 * The task is looked up in `tasks`, while `inOrder` serves to find the neighbours to step to.
 * Closing and stepping both go out through `onOpen`; status, done state and removal go through
 * `actions`. If the task can't be found, a small dialog says so instead of the panel.
 */
import { useState } from "react";
import { flushSync } from "react-dom";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordPanel } from "@/kit/dialogs/RecordPanel";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { EmptyState } from "@/kit/status/EmptyState";
import { RecordPeople } from "../RecordPeople";
import { sectionAddress } from "../sections";
import { TaskDueBadge } from "./TaskDueBadge";
import type { EmTask } from "../tasks";
import { useWorkspace } from "../useWorkspace";
import { PriorityBadge } from "./PriorityBadge";
import { TaskDetailsForm } from "./TaskDetailsForm";
import { TaskDependencies, TaskFollowers, TaskHistory } from "./TaskLinks";
import { TaskComments, TaskFiles, TaskTime } from "./TaskRecords";
import { TaskSettings } from "./TaskSettings";
import { Quiet } from "./TaskPart";
import type { useTaskActions } from "./useTaskActions";
import { useAssigneeNames } from "./useTeamLeavers";

interface TaskPanelProps {
  taskId: string;
  /**
   * Not narrowed by the page's filters, so a task can stay open after a change that hides it from
   * the list.
   */
  tasks: EmTask[];
  /** As the page shows them, for stepping from one to the next. */
  inOrder: EmTask[];
  /**
   * The caller's own instance, which is why the hook is imported as a type alone. `TasksSection`
   * renders the `dialog` of that instance; one made in here would have a dialog that nothing
   * draws.
   */
  actions: ReturnType<typeof useTaskActions>;
  /** Closes, without an id. */
  onOpen: (taskId?: string) => void;
}

/** What `TaskDetailsForm` holds, for those who may only read. The title and the due day stand above. */
function TaskDetails({ task }: { task: EmTask }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks" });
  const assignees = useAssigneeNames(task);
  return (
    <>
      {task.description && <p className="tw:whitespace-pre-line">{task.description}</p>}
      <DefinitionList>
        <DefinitionItem label={t("form.assignee")}>{assignees}</DefinitionItem>
      </DefinitionList>
    </>
  );
}

/** One task with everything that belongs to it. */
export function TaskPanel({ taskId, tasks, inOrder, actions, onOpen }: TaskPanelProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks" });
  const { eventId } = useWorkspace();
  const [address] = useSearchParams();
  const { mayEdit } = actions;
  // Wrapped, so that whatever a close handler is called with can't reach `onOpen` as a task id.
  const close = () => onOpen();
  // Set after a removal and not set back. `TasksSection` keys the panel by task id, so the next
  // task starts with a fresh value.
  const [isRemoved, setRemoved] = useState(false);
  const task = useOpenRow(tasks, taskId);
  // Leaves the panel as it is when `removeTask` gives back something falsy. Otherwise the content
  // is taken away first and the address changes second; the other way round, forms in the panel
  // would still be mounted when it closes.
  async function remove(shown: EmTask) {
    if (!(await actions.removeTask(shown))) return;
    // Else what was typed about it would hold the panel open.
    flushSync(() => setRemoved(true));
    // `flushSync` has rendered by the time it returns, so the panel is already empty here.
    close();
  }
  // Has to come before the check for a missing task, or a task that was just removed could bring
  // up the notice that it is gone.
  if (isRemoved) return null;
  if (!task)
    return (
      <BaseModal isOpen size="sm" title={t("details.gone")} onClose={close}>
        <EmptyState description={t("details.goneHint")} />
      </BaseModal>
    );

  // A task that is still being made, or that is part of the demonstration, has nothing else yet.
  const isKnown = /^\d+$/.test(taskId);
  // This is -1 when the page doesn't show the task, for instance because a filter hides it. The
  // panel then offers no steps at all, as there is no place to step from.
  const place = inOrder.findIndex(({ id }) => id === taskId);
  // Gives a handler only where there is a neighbour. With three tasks, place 0 has none before it,
  // since `inOrder[-1]` is undefined, and place 2 has none after it, since `inOrder[3]` is.
  const stepTo = (other?: EmTask) => other && (() => onOpen(other.id));
  // Keeps the present search parameters and replaces just `task`, so a link to a dependency leaves
  // the page arranged as it is: `view=board&task=4` becomes `view=board&task=9`.
  const addressOf = (id: string) => sectionAddress(eventId, "tasks", { ...Object.fromEntries(address), task: id });

  // The comments, files and time parts each query by task id, so leaving them unmounted also means
  // that they send no request for an id that isn't all digits.
  return (
    <RecordPanel
      title={task.title}
      onClose={close}
      steps={
        place >= 0
          ? {
              onPrevious: stepTo(inOrder[place - 1]),
              onNext: stepTo(inOrder[place + 1]),
              previousLabel: t("details.previous"),
              nextLabel: t("details.next"),
            }
          : undefined
      }
      actions={
        mayEdit && (
          <>
            <Button variant="ghost" data-confirms onClick={() => void remove(task)}>
              {t("actions.remove")}
            </Button>
            <Button data-confirms onClick={() => actions.toggleDone(task)}>
              {t(task.done ? "actions.reopen" : "actions.markDone")}
            </Button>
          </>
        )
      }
    >
      <div className="tw:grid tw:gap-x-8 tw:gap-y-6 tw:md:grid-cols-[minmax(0,1fr)_300px]">
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-6">
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
            <PriorityBadge task={task} />
            <TaskDueBadge task={task} />
            {task.sourceEntityLabel && <Quiet>{t("details.fromSource", { source: task.sourceEntityLabel })}</Quiet>}
          </div>
          {mayEdit ? <TaskDetailsForm task={task} /> : <TaskDetails task={task} />}
          {isKnown && (
            <>
              <TaskComments task={task} mayEdit={mayEdit} />
              <TaskFiles task={task} mayEdit={mayEdit} />
              <TaskTime task={task} mayEdit={mayEdit} />
            </>
          )}
        </div>
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-6">
          <TaskSettings
            task={task}
            mayEdit={mayEdit}
            onChangeStatus={(each, status) => void actions.setStatus(each, status)}
          />
          {isKnown && (
            <>
              <TaskDependencies task={task} mayEdit={mayEdit} tasks={tasks} addressOf={addressOf} />
              <TaskFollowers task={task} mayEdit={mayEdit} />
              <TaskHistory task={task} />
              <RecordPeople
                namesOwner
                isEdited={mayEdit}
                kind="task"
                id={task.id}
                label={task.title}
                version={task.version}
              />
            </>
          )}
        </div>
      </div>
    </RecordPanel>
  );
}
