/*
 * Keeps the list of events and the one opened event in step. A list load starts by clearing
 * `failed`, then merges page after page by id; the last may also name events to drop. Opening an
 * event sets `selectedId` first and fills `selected` when the read arrives, so answers are matched
 * against that id. Logging out restores the initial state.
 */
import { createAction, createReducer, type Draft } from "@reduxjs/toolkit";
import type { Event } from "./event";
import { LOGOUT_SUCCESS } from "../session/session-actions";
import { toListItem, type EventListItem } from "./event-list-item";

export interface EventsState {
  events: EventListItem[];
  /** The event whose pages are open. */
  selected: Event | null;
  /**
   * Set as soon as the event is asked for, so it runs ahead of `selected`, which stays null until
   * the answer.
   */
  selectedId: string | null;
  /** No page of the list has arrived yet. */
  initial: boolean;
  /** The list is incomplete, or from an earlier visit. */
  isCache: boolean;
  /**
   * Once true it stays so until logout, even while a reload's first pages turn `isCache` back to
   * true.
   */
  fullReady: boolean;
  /** The last load of the list did not reach its end. */
  failed: boolean;
  total: number;
}

export interface EventsPage {
  events: EventListItem[];
  total: number;
  fullReady: boolean;
  /** With the last page: the events that the server no longer lists. */
  goneIds?: string[];
}

type Pin = { eventId: string; pinned: boolean };

// Only the names of the phases, so that the first page doesn't carry the requests behind them.
export const ADD_EVENT = createAction<Event>("ADD_EVENT");
export const EVENT_CREATED = createAction<Event>("EVENT_CREATED");
export const EVENTS_PAGE_LOADED = createAction<EventsPage>("EVENTS_PAGE_LOADED");
export const SELECT_CURRENCY = createAction<string>("SELECT_CURRENCY");
const listAskedFor = createAction("FETCH_EVENTS_INCREMENTAL_START");
const listFailed = createAction("FETCH_EVENTS_INCREMENTAL_FAIL");
const askedFor = createAction<string>("FETCH_EVENT_START");
export const EVENT_READ = createAction<Event>("FETCH_EVENT_SUCCESS");
const updated = createAction<Event>("UPDATE_EVENT_SUCCESS");
const statusChanged = createAction<Event>("UPDATE_EVENT_STATUS_SUCCESS");
const deleted = createAction<string>("DELETE_EVENT_SUCCESS");
/**
 * The reducer writes `pinned` as it comes in all three phases, so a FAIL has to carry the value to
 * go back to.
 */
const pinPhases = ["START", "SUCCESS", "FAIL"].map((phase) => createAction<Pin>(`PIN_EVENT_${phase}`));

const initialState: EventsState = {
  events: [],
  selected: null,
  selectedId: null,
  initial: true,
  isCache: true,
  fullReady: false,
  failed: false,
  total: 0,
};

/**
 * A Map keeps a key's first place but its last value: a1, b1 merged with b2, c2 gives a1, b2, c2.
 */
const mergeById = (current: EventListItem[], incoming: EventListItem[]): EventListItem[] => [
  ...new Map([...current, ...incoming].map((event) => [event.id, event])).values(),
];

function refresh(state: Draft<EventsState>, { payload: event }: { payload: Event }): void {
  const entry = state.events.find(({ id }) => id === event.id);
  // Only a listed event is updated, never added. An answer without a picture keeps the one that
  // the entry has.
  if (entry) Object.assign(entry, event, { imageURL: event.imageURLs?.en || event.imageURL || entry.imageURL || null });
  // A late answer for an event that the user has left must not replace the open one.
  if (state.selectedId !== event.id) return;
  // The choice survives a reread of the same event: with EUR picked on a GBP event, EUR stays,
  // while a first read gives GBP.
  const chosen = state.selected?.id === event.id && state.selected.selectedCurrency;
  const hasChoice = Object.keys(event.additionalCurrencies ?? {}).length > 0;
  state.selected = hasChoice ? { ...event, selectedCurrency: chosen || (event.currency?.currency ?? null) } : event;
}

export const eventsReducer = createReducer(initialState, (builder) => {
  builder
    .addCase(ADD_EVENT, (state, { payload }) => {
      state.events = mergeById(state.events, [toListItem(payload)]);
    })
    .addCase(EVENT_CREATED, (state, { payload }) => {
      state.events = mergeById(state.events, [toListItem(payload)]);
      state.selected = payload;
      state.selectedId = payload.id;
    })
    .addCase(listAskedFor, (state) => void (state.failed = false))
    .addCase(listFailed, (state) => void (state.failed = true))
    .addCase(EVENTS_PAGE_LOADED, (state, { payload: { events, total, fullReady, goneIds } }) => {
      const gone = new Set(goneIds);
      // Dropping comes after merging, so an id that is in both lists goes.
      state.events = mergeById(state.events, events).filter(({ id }) => !gone.has(id));
      Object.assign(state, { total, initial: false, isCache: !fullReady, fullReady: state.fullReady || fullReady });
    })
    .addCase(askedFor, (state, { payload: id }) => {
      // Asking again for the open event leaves it in place while it reloads.
      if (state.selectedId !== id) Object.assign(state, { selectedId: id, selected: null });
    })
    .addCase(EVENT_READ, refresh)
    .addCase(updated, refresh)
    .addCase(statusChanged, refresh)
    .addCase(SELECT_CURRENCY, ({ selected }, { payload }) => {
      if (selected) selected.selectedCurrency = payload;
    })
    .addCase(deleted, (state, { payload: id }) => {
      state.events = state.events.filter((event) => event.id !== id);
      if (state.selectedId === id) Object.assign(state, { selectedId: null, selected: null });
    })
    .addCase(LOGOUT_SUCCESS, () => initialState);
  for (const phase of pinPhases)
    builder.addCase(phase, (state, { payload: { eventId, pinned } }) => {
      const entry = state.events.find(({ id }) => id === eventId);
      if (entry) entry.pinned = pinned;
    });
});
