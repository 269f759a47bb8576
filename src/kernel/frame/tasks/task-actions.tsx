/*
 * Decides what happens to watched tasks: announcing, polling, running their actions and moving
 * them between dialog and notifications. The thunks read the watched list and the tracker's state
 * afresh and change them only through actions. pollTask stores each answer and hands an ended task
 * to announceEnd, while announceNewTasks and closeTaskModal choose what a running task is shown
 * in.
 */
import i18next from "i18next";
import { closeToast, showToast } from "@/kit/popups/toast";
import { labelled } from "@/kit/values/labelled";
import { failureMessage, isPassingFailure } from "../../api/failures";
import { refreshEvent } from "../../cache/refresh";
import type { AppDispatch, RootState } from "../../store/store";
import { fetchTask, hasEnded, hasFailed, performTaskAction, taskTitleKey, type Task, type TaskAction } from "./task";
import {
  ADD_DISMISSED_ID,
  selectTaskTracker,
  SET_ACTION_IN_FLIGHT,
  SET_MODAL_DISMISSED,
  SET_MODAL_TASK_ID,
  SET_SEEN_IDS,
  UPSERT_TASK,
} from "./task-tracker-state";
import { TaskProgress } from "./TaskProgress";
import { findWatched, REMOVE_TASK_ID, uniqueTasks, type WatchedTask } from "./watched-tasks";

/**
 * The pause begins once an answer has been handled, so a slow server never gets overlapping
 * requests from one poll.
 */
const POLL_MS = 1500;

type Thunk<Result = void> = (dispatch: AppDispatch, getState: () => RootState) => Result;

/**
 * A task has one notification id for its progress and another for its end; both are closed,
 * whichever is showing.
 */
export function hideToastForTask(id: string): void {
  closeToast(`task-${id}`);
  closeToast(`task-end-${id}`);
}

const openTaskModal =
  (id: string): Thunk =>
  (dispatch) => {
    hideToastForTask(id);
    dispatch(SET_MODAL_TASK_ID(id));
    // Closing the dialog leaves this flag true, so setting the id alone wouldn't show it again.
    dispatch(SET_MODAL_DISMISSED(false));
  };

const viewDetails = (id: string, dispatch: AppDispatch) => ({
  label: i18next.t("events:taskTracker.button.viewDetails"),
  onClick: () => dispatch(openTaskModal(id)),
});

/** Shows a running task's progress at the bottom of the screen. */
const ensureBackgroundToast =
  ({ taskId, showMessenger }: WatchedTask): Thunk =>
  (dispatch, getState) => {
    // A task without an answer yet counts as running and gets its notification. An ended one is
    // left to announceEnd.
    if (showMessenger === false || hasEnded(selectTaskTracker(getState()).tasksById[taskId])) return;
    showToast(<TaskProgress taskId={taskId} />, "info", {
      id: `task-${taskId}`,
      autoClose: false,
      action: viewDetails(taskId, dispatch),
    });
  };

/** Opens the dialog for the latest task that asks for it, and announces the other new ones in the background. */
export const announceNewTasks = (): Thunk => (dispatch, getState) => {
  const tasks = uniqueTasks(getState().taskIds);
  // Read before the dispatches below, so modalTaskId still names the task that the dialog followed
  // until now.
  const { seenIds, dismissedIds, modalTaskId, modalDismissed } = selectTaskTracker(getState());
  const fresh = tasks.filter(({ taskId }) => !seenIds.includes(taskId));
  const opened = fresh.findLast((task) => task.openModal);
  // The task that loses an open dialog moves to a notification. It was seen earlier, so fresh
  // doesn't contain it.
  const displaced = opened && !modalDismissed ? tasks.filter(({ taskId }) => taskId === modalTaskId) : [];
  // Replaces the list instead of adding to it, so ids that are no longer watched drop out.
  dispatch(SET_SEEN_IDS(tasks.map(({ taskId }) => taskId)));
  if (opened) dispatch(openTaskModal(opened.taskId));
  for (const task of [
    ...displaced,
    ...fresh.filter((each) => each !== opened && !dismissedIds.includes(each.taskId)),
  ]) {
    dispatch(ensureBackgroundToast(task));
    dispatch(ADD_DISMISSED_ID(task.taskId));
  }
};

export const closeTaskModal = (): Thunk => (dispatch, getState) => {
  const { modalTaskId, tasksById } = selectTaskTracker(getState());
  dispatch(SET_MODAL_DISMISSED(true));
  // An ended task is finished with once its dialog closes. REMOVE_TASK_ID also clears modalTaskId
  // and the dismissed flag.
  if (modalTaskId && hasEnded(tasksById[modalTaskId])) dispatch(REMOVE_TASK_ID(modalTaskId));
  // The list is read again after the removal. A task that still runs, including the one just
  // closed, goes on in a notification unless its showMessenger is false.
  for (const task of uniqueTasks(getState().taskIds)) dispatch(ensureBackgroundToast(task));
};

export const runTaskAction =
  (id: string, action: TaskAction): Thunk<Promise<void>> =>
  async (dispatch) => {
    dispatch(SET_ACTION_IN_FLIGHT(true));
    try {
      // The id comes last so that the answer is stored under the id being watched, whatever id it
      // carries itself.
      dispatch(UPSERT_TASK({ ...(await performTaskAction(id, action)), id }));
    } catch (failure) {
      showToast(failureMessage(failure), "error");
    } finally {
      dispatch(SET_ACTION_IN_FLIGHT(false));
    }
  };

/** Tells of a task's end unless its dialog does. A failure stays until it is closed. */
const announceEnd =
  (task: Task): Thunk =>
  (dispatch, getState) => {
    const { modalTaskId, modalDismissed } = selectTaskTracker(getState());
    const isSilent = findWatched(getState(), task.id)?.showMessenger === false;
    // Comes before the return below: the progress notification must go even when no end is
    // announced.
    hideToastForTask(task.id);
    if (isSilent || (modalTaskId === task.id && !modalDismissed)) return;
    const isFailure = hasFailed(task);
    showToast(
      labelled(i18next.t(taskTitleKey(task)), i18next.t(isFailure ? "failed" : "completed")),
      isFailure ? "error" : "success",
      {
        id: `task-end-${task.id}`,
        autoClose: isFailure ? false : 8000,
        action: viewDetails(task.id, dispatch),
      },
    );
  };

/** Asks for a task until it ends or the signal says stop. One that the server refuses to show has failed for the user. */
export const pollTask =
  (id: string, signal: AbortSignal): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    while (!signal.aborted) {
      // A passing failure gives null, which stores nothing and leads to another try after the
      // pause. Any other failure becomes a failed task and so ends the loop.
      const answer = await fetchTask(id, signal).catch((failure: unknown): Task | null =>
        isPassingFailure(failure) ? null : { id, status: "failed", message: failureMessage(failure) },
      );
      // Aborting can make the request itself fail; leaving here keeps that from being stored as a
      // failed task.
      if (signal.aborted) return;
      const task = answer && { ...answer, id };
      if (task) dispatch(UPSERT_TASK(task));
      // The signal isn't checked again from here on: storing an ended task makes TaskWatch abort
      // this poll, yet the end must still be announced.
      if (task && hasEnded(task)) {
        const eventId = findWatched(getState(), id)?.eventId;
        // Happens after a failed task too, and isn't awaited, so the announcement doesn't wait for
        // it.
        if (eventId) void refreshEvent(eventId);
        return dispatch(announceEnd(task));
      }
      // An abort doesn't cut the pause short; the loop's condition notices it afterwards.
      await new Promise((resolve) => setTimeout(resolve, POLL_MS));
    }
  };
