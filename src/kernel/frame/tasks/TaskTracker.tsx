/*
 * Connects the watched tasks in the store with their polling, the dialog and the notifications.
 * Each distinct task gets a TaskWatch, which draws nothing and polls while the task runs; the
 * answers go to the store and return here through the selectors.
 */
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { useAppDispatch, useAppSelector } from "../../store/store";
import { hasEnded } from "./task";
import { announceNewTasks, closeTaskModal, hideToastForTask, pollTask, runTaskAction } from "./task-actions";
import { selectTaskTracker, storeDismissedIds } from "./task-tracker-state";
import { TaskModal } from "./TaskModal";
import { uniqueTasks } from "./watched-tasks";

/** Follows the watched background tasks: one in a dialog, the others in notifications. */
export function TaskTracker() {
  // The notifications are written with this catalogue too.
  useTranslation("events");
  const dispatch = useAppDispatch();
  const entries = useAppSelector((state) => state.taskIds);
  const { modalTaskId, modalDismissed, actionInFlight, dismissedIds, tasksById } = useAppSelector(selectTaskTracker);

  // Runs again whenever the list of watched tasks changes; announceNewTasks itself works out which
  // of them are new.
  useEffect(() => dispatch(announceNewTasks()), [entries, dispatch]);
  useEffect(() => storeDismissedIds(dismissedIds), [dismissedIds]);

  return (
    <>
      {uniqueTasks(entries).map(({ taskId }) => (
        <TaskWatch key={taskId} taskId={taskId} isRunning={!hasEnded(tasksById[taskId])} />
      ))}
      <TaskModal
        isOpen={modalTaskId !== null && !modalDismissed}
        task={tasksById[modalTaskId ?? ""]}
        actionInFlight={actionInFlight}
        onClose={() => dispatch(closeTaskModal())}
        onAction={(action) => modalTaskId && void dispatch(runTaskAction(modalTaskId, action))}
      />
    </>
  );
}

function TaskWatch({ taskId, isRunning }: { taskId: string; isRunning: boolean }) {
  const dispatch = useAppDispatch();
  useEffect(() => {
    // The end of a task stops its polling. A retry that brings back a running status makes
    // isRunning true and starts it again.
    if (!isRunning) return undefined;
    const watching = new AbortController();
    void dispatch(pollTask(taskId, watching.signal));
    return () => watching.abort();
  }, [taskId, isRunning, dispatch]);
  // Kept apart from the polling effect: this cleanup mustn't run when isRunning changes, or it
  // could close the notification that tells of the end.
  useEffect(() => () => hideToastForTask(taskId), [taskId]);
  return null;
}
