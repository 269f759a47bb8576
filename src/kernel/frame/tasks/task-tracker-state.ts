/*
 * Holds the tracker's slice of the store: the dialog's task and flags, the ids already announced
 * and the last answer for each task. changesBy turns an action into the fields it changes, and the
 * reducer merges them. It also reacts to the watched list's own actions, which keeps the two
 * slices in step. Importing the module injects the slice; only the dismissed ids are kept in
 * browser storage.
 */
import { createAction, type UnknownAction } from "@reduxjs/toolkit";
import { browserStorage } from "@/kit/browser/stored";
import { readList } from "../../api/loose-values";
import { rootReducer, type RootState } from "../../store/store";
import type { Task } from "./task";
import { ENQUEUE_TASK_ID, REMOVE_TASK_ID } from "./watched-tasks";

const DISMISSED_KEY = "ksr_task_tracker_dismissed";
/**
 * New ids are appended, so cutting from the end keeps the newest: of 103 ids the first 3 aren't
 * stored.
 */
const MOST_DISMISSED = 100;

interface TaskTrackerState {
  /**
   * Stays set when the dialog of a running task is closed; modalDismissed is what hides it then.
   */
  modalTaskId: string | null;
  modalDismissed: boolean;
  actionInFlight: boolean;
  /** The background tasks that have been announced. */
  dismissedIds: string[];
  /** The tasks that have had their chance to open the dialog. */
  seenIds: string[];
  /**
   * The last answer by task id; a task that hasn't been answered for has no entry.
   */
  tasksById: Record<string, Task>;
}

declare module "../../store/store" {
  interface LazySlices {
    taskTracker: TaskTrackerState;
  }
}

export const storeDismissedIds = (ids: string[]): void =>
  void browserStorage.write(DISMISSED_KEY, JSON.stringify(ids.slice(-MOST_DISMISSED)));

const initialState: TaskTrackerState = {
  modalTaskId: null,
  modalDismissed: false,
  actionInFlight: false,
  dismissedIds: readList(browserStorage.readJson(DISMISSED_KEY)).map(String),
  seenIds: [],
  tasksById: {},
};

const without = (ids: string[], id: string) => ids.filter((each) => each !== id);

export const SET_MODAL_TASK_ID = createAction<string | null>("tasktracker/SET_MODAL_TASK_ID");
export const SET_MODAL_DISMISSED = createAction<boolean>("tasktracker/SET_MODAL_DISMISSED");
export const SET_ACTION_IN_FLIGHT = createAction<boolean>("tasktracker/SET_ACTION_IN_FLIGHT");
export const ADD_DISMISSED_ID = createAction<string>("tasktracker/ADD_DISMISSED_ID");
export const SET_SEEN_IDS = createAction<string[]>("tasktracker/SET_SEEN_IDS");
export const UPSERT_TASK = createAction<Task>("tasktracker/UPSERT_TASK");

/** What an action changes. */
function changesBy(action: UnknownAction, state: TaskTrackerState): Partial<TaskTrackerState> | undefined {
  const { dismissedIds, seenIds, tasksById, modalTaskId } = state;
  if (SET_MODAL_TASK_ID.match(action)) return { modalTaskId: action.payload };
  if (SET_MODAL_DISMISSED.match(action)) return { modalDismissed: action.payload };
  if (SET_ACTION_IN_FLIGHT.match(action)) return { actionInFlight: action.payload };
  // An empty or already listed id changes nothing, so the state object stays the same and the list
  // isn't stored again.
  if (ADD_DISMISSED_ID.match(action) && action.payload && !dismissedIds.includes(action.payload))
    return { dismissedIds: [...dismissedIds, action.payload] };
  if (SET_SEEN_IDS.match(action)) return { seenIds: [...new Set(action.payload)] };
  // The new answer replaces the stored task whole; a field that it lacks is not carried over.
  if (UPSERT_TASK.match(action) && action.payload.id)
    return { tasksById: { ...tasksById, [action.payload.id]: action.payload } };
  // A task that is handed in again is announced again.
  if (ENQUEUE_TASK_ID.match(action)) return { dismissedIds: without(dismissedIds, action.payload.taskId) };
  if (REMOVE_TASK_ID.match(action)) {
    const { [action.payload]: _, ...others } = tasksById;
    // False when the dialog follows another task, and spreading false adds no fields, so that
    // dialog stays as it is.
    const closed = modalTaskId === action.payload && { modalTaskId: null, modalDismissed: false };
    return { tasksById: others, seenIds: without(seenIds, action.payload), ...closed };
  }
}

rootReducer.inject({
  reducerPath: "taskTracker",
  reducer(state: TaskTrackerState = initialState, action: UnknownAction) {
    const changes = changesBy(action, state);
    // Returning the same object for unrelated actions spares the components that select this slice
    // a needless render.
    return changes ? { ...state, ...changes } : state;
  },
});

/**
 * A state from before the injection has no such slice; readers then get the initial values.
 */
export const selectTaskTracker = (state: RootState): TaskTrackerState => state.taskTracker ?? initialState;
