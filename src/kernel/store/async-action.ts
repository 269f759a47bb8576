import { createAction, type ActionCreatorWithOptionalPayload } from "@reduxjs/toolkit";
import { workEnded, workStarted } from "./loading";
import type { AppDispatch, RootState } from "./store";

/** The plain actions of one asynchronous action's phases. Annotate the parameter to give their payloads types. */
export interface Phases<Success = unknown, Start = unknown> {
  start: ActionCreatorWithOptionalPayload<Start>;
  success: ActionCreatorWithOptionalPayload<Success>;
  failed: ActionCreatorWithOptionalPayload<unknown>;
}

type Work<Result> = (dispatch: AppDispatch, getState: () => RootState) => Result | Promise<Result>;

type AsyncAction<Name extends string, Args extends unknown[], Result, Success, Start> = {
  [K in Name]: (...args: Args) => (dispatch: AppDispatch, getState: () => RootState) => Promise<Result>;
} & { [K in `${Name}_START`]: ActionCreatorWithOptionalPayload<Start> } & {
  [K in `${Name}_SUCCESS`]: ActionCreatorWithOptionalPayload<Success>;
} & { [K in `${Name}_FAIL`]: ActionCreatorWithOptionalPayload<unknown> };

/**
 * Makes the action NAME, which runs the body's work and counts as `loading` until that settles, and the three plain
 * actions of its phases, which the body dispatches itself.
 */
export function createAsyncAction<
  Name extends string,
  Args extends unknown[],
  Result,
  Success = unknown,
  Start = unknown,
>(
  name: Name,
  body: (phases: Phases<Success, Start>, ...args: Args) => Work<Result>,
): AsyncAction<Name, Args, Result, Success, Start> {
  const phases = {
    start: createAction(`${name}_START`),
    success: createAction(`${name}_SUCCESS`),
    failed: createAction(`${name}_FAIL`),
  } as unknown as Phases<Success, Start>;
  const run =
    (...args: Args) =>
    async (dispatch: AppDispatch, getState: () => RootState): Promise<Result> => {
      dispatch(workStarted(name));
      try {
        return await body(phases, ...args)(dispatch, getState);
      } finally {
        dispatch(workEnded(name));
      }
    };
  return {
    [name]: run,
    [`${name}_START`]: phases.start,
    [`${name}_SUCCESS`]: phases.success,
    [`${name}_FAIL`]: phases.failed,
  } as AsyncAction<Name, Args, Result, Success, Start>;
}
