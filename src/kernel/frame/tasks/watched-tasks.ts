import { createAction, type UnknownAction } from "@reduxjs/toolkit";
import { rootReducer, type RootState } from "../../store/store";

export interface WatchedTask {
  taskId: string;
  /** The task may open the dialog that follows it; otherwise it shows as a notification. */
  openModal?: boolean;
  /** False: never a notification for it. */
  showMessenger?: boolean;
  /** What the task changes: it is read again at the end. */
  eventId?: string;
}

declare module "../../store/store" {
  interface LazySlices {
    taskIds: WatchedTask[];
  }
}

/** Hands a background task to the task tracker, which follows it and reports its end. */
export const ENQUEUE_TASK_ID = createAction(
  "ENQUEUE_TASK_ID",
  (taskId: string | number, wishes: Omit<WatchedTask, "taskId"> = {}) => ({
    payload: { taskId: String(taskId), openModal: true, ...wishes },
  }),
);

export const REMOVE_TASK_ID = createAction<string>("REMOVE_TASK_ID");

rootReducer.inject({
  reducerPath: "taskIds",
  reducer(entries: WatchedTask[] = [], action: UnknownAction) {
    if (ENQUEUE_TASK_ID.match(action)) return [...entries, action.payload];
    if (REMOVE_TASK_ID.match(action)) return entries.filter(({ taskId }) => taskId !== action.payload);
    return entries;
  },
});

/** Each task once, with the wishes of its first entry. */
export const uniqueTasks = (entries: WatchedTask[] = []): WatchedTask[] =>
  entries.filter(({ taskId }, index) => taskId && entries.findIndex((entry) => entry.taskId === taskId) === index);

export const findWatched = ({ taskIds }: RootState, id: string): WatchedTask | undefined =>
  uniqueTasks(taskIds).find(({ taskId }) => taskId === id);

export const selectHasTasks = (state: RootState): boolean => !!state.taskIds?.length;
