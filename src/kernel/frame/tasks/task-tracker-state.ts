import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import { browserStorage } from "@/kit/browser/stored";
import { readList } from "../../api/loose-values";
import { rootReducer, type RootState } from "../../store/store";
import type { Task } from "./task";
import { ENQUEUE_TASK_ID, REMOVE_TASK_ID } from "./watched-tasks";

const DISMISSED_KEY = "ksr_task_tracker_dismissed";
const MOST_DISMISSED = 100;

interface TaskTrackerState {
  modalTaskId: string | null;
  modalDismissed: boolean;
  actionInFlight: boolean;
  /** The background tasks that have been announced. */
  dismissedIds: string[];
  /** The tasks that have had their chance to open the dialog. */
  seenIds: string[];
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

const slice = createSlice({
  name: "tasktracker",
  reducerPath: "taskTracker",
  initialState,
  reducers: {
    SET_MODAL_TASK_ID(state, { payload }: PayloadAction<string | null>) {
      state.modalTaskId = payload;
    },
    SET_MODAL_DISMISSED(state, { payload }: PayloadAction<boolean>) {
      state.modalDismissed = payload;
    },
    SET_ACTION_IN_FLIGHT(state, { payload }: PayloadAction<boolean>) {
      state.actionInFlight = payload;
    },
    ADD_DISMISSED_ID({ dismissedIds }, { payload }: PayloadAction<string>) {
      if (payload && !dismissedIds.includes(payload)) dismissedIds.push(payload);
    },
    SET_SEEN_IDS(state, { payload }: PayloadAction<string[]>) {
      state.seenIds = [...new Set(payload)];
    },
    UPSERT_TASK({ tasksById }, { payload }: PayloadAction<Task>) {
      if (payload.id) tasksById[payload.id] = payload;
    },
  },
  extraReducers: (builder) =>
    builder
      // A task that is handed in again is announced again.
      .addCase(ENQUEUE_TASK_ID, (state, { payload }) => {
        state.dismissedIds = without(state.dismissedIds, payload.taskId);
      })
      .addCase(REMOVE_TASK_ID, (state, { payload: id }) => {
        delete state.tasksById[id];
        state.seenIds = without(state.seenIds, id);
        if (state.modalTaskId === id) Object.assign(state, { modalTaskId: null, modalDismissed: false });
      }),
});

rootReducer.inject(slice);

export const {
  SET_MODAL_TASK_ID,
  SET_MODAL_DISMISSED,
  SET_ACTION_IN_FLIGHT,
  ADD_DISMISSED_ID,
  SET_SEEN_IDS,
  UPSERT_TASK,
} = slice.actions;

export const selectTaskTracker = (state: RootState): TaskTrackerState => state.taskTracker ?? initialState;
