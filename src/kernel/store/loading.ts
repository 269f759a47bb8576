/*
 * Keeps a set of the action names under way in the store: one plain action adds its payload, the
 * other takes it out, and each yields a new set, so subscribers see the change by reference.
 */
import { createAction, type UnknownAction } from "@reduxjs/toolkit";

export const workStarted = createAction<string>("loading/started");
export const workEnded = createAction<string>("loading/ended");

type Names = ReadonlySet<string>;

/** The names of the asynchronous actions under way: `loading.has("FETCH_SESSION")`. */
export function loadingReducer(names: Names = new Set(), action: UnknownAction): Names {
  if (workStarted.match(action)) return new Set(names).add(action.payload);
  if (workEnded.match(action)) return new Set([...names].filter((name) => name !== action.payload));
  return names;
}
