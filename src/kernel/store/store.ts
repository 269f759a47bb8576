import { combineSlices, configureStore, type UnknownAction } from "@reduxjs/toolkit";
import { useDispatch, useSelector } from "react-redux";
import { authReducer } from "../session/auth-state";
import { runSignOutSteps, watchSignOuts } from "../session/sign-out-steps";
import { sharedReducer } from "./shared-state";
import { loadingReducer } from "./loading";
import { noticeMiddleware } from "./notices";

/**
 * Features add their slices here by declaration merging, and inject them into `rootReducer` when they load. Reducers are
 * plain functions: `createReducer` and `createSlice` would bring a library of 6 kB to every page.
 */
export interface LazySlices {}

export const rootReducer = combineSlices({
  auth: authReducer,
  loading: loadingReducer,
  shared: sharedReducer,
}).withLazyLoadedSlices<LazySlices>();

type State = ReturnType<typeof rootReducer>;

/** What was loaded for one user goes when that user does, however the session ended. */
function reducerPerUser(state: State | undefined, action: UnknownAction): State {
  const next = rootReducer(state, action);
  const userId = state?.auth.realUser?.id;
  if (!userId || userId === next.auth.realUser?.id) return next;
  return rootReducer({ auth: next.auth, loading: next.loading, shared: next.shared }, { type: "store/userLeft" });
}

export const createStore = () =>
  configureStore({
    reducer: reducerPerUser,
    // Failures and the set of running actions travel through the store as they are.
    middleware: (defaults) => defaults({ serializableCheck: false, immutableCheck: false }).concat(noticeMiddleware),
  });

export const appStore = createStore();

watchSignOuts(() => void runSignOutSteps(appStore.getState().auth.realUser?.id ?? null, { isElsewhere: true }));

export type AppStore = ReturnType<typeof createStore>;
export type AppDispatch = AppStore["dispatch"];
export type RootState = ReturnType<AppStore["getState"]>;

export const useAppDispatch = useDispatch.withTypes<AppDispatch>();
export const useAppSelector = useSelector.withTypes<RootState>();
