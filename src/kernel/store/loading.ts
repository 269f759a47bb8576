import { createAction, createReducer } from "@reduxjs/toolkit";

export const workStarted = createAction<string>("loading/started");
export const workEnded = createAction<string>("loading/ended");

/** The names of the asynchronous actions under way: `loading.has("FETCH_BRANDS")`. */
export const loadingReducer = createReducer<ReadonlySet<string>>(new Set(), (builder) =>
  builder
    .addCase(workStarted, (names, { payload }) => new Set(names).add(payload))
    .addCase(workEnded, (names, { payload }) => new Set([...names].filter((name) => name !== payload))),
);
