import i18next from "i18next";
import type { Event, EventResource } from "./event";
import { showToast } from "@/kit/popups/toast";
import type { ClientOptions } from "../api/api-client";
import { queryClient } from "../cache/query-client";
import { getWhiteLabelConfig } from "../frame/white-label";
import { createAsyncAction, type Phases } from "../store/async-action";
import { notifyErrors } from "../store/notices";
import type { SharedState } from "../store/shared-state";
import type { AppDispatch } from "../store/store";
import { ParallelPager } from "../uploads/parallel-pager";
import { EVENT_CREATED, EVENTS_PAGE_LOADED } from "./events-state";

const FIRST_PAGE = 50;
const LATER_PAGES = 500;

const service = async () => (await import("./event-service")).EventService;

/** Screens that read an event through the query cache hold the same record as the store. */
async function shared(answer: Promise<Event>): Promise<Event> {
  const [event, { eventKeys }] = await Promise.all([answer, import("./event-service")]);
  queryClient.setQueryData(eventKeys.detail(event.id), event);
  return event;
}

/** Loads an event and makes it the selected one. */
export const { FETCH_EVENT } = createAsyncAction(
  "FETCH_EVENT",
  (phases: Phases<Event, string>, id: string) => async (dispatch) => {
    dispatch(phases.start(String(id)));
    try {
      const event = await shared((await service()).getEvent(id));
      dispatch(phases.success(event));
      return event;
    } catch (failure) {
      dispatch(phases.failed(failure));
      throw failure;
    }
  },
);

const save = (phases: Phases<Event>, ask: () => Promise<Event>) => async (dispatch: AppDispatch) => {
  dispatch(phases.start());
  try {
    const event = await shared(ask());
    dispatch(phases.success(event));
    return event;
  } catch (failure) {
    dispatch(phases.failed(failure));
    throw failure;
  }
};

/** With `version` among the attributes the save is refused (409) when somebody else has saved since. */
export const { UPDATE_EVENT } = createAsyncAction(
  "UPDATE_EVENT",
  (phases: Phases<Event>, id: string, resource: EventResource) => (dispatch) =>
    save(phases, async () => (await service()).updateEvent(id, resource))(dispatch).catch((failure: unknown) => {
      dispatch(notifyErrors([failure]));
      throw failure;
    }),
);

export const { UPDATE_EVENT_STATUS } = createAsyncAction(
  "UPDATE_EVENT_STATUS",
  (phases: Phases<Event>, id: string, status: string, body: { scheduled_at?: string } = {}) =>
    save(phases, async () => (await service()).updateStatus(id, { ...body, status })),
);

export const { DUPLICATE_EVENT } = createAsyncAction(
  "DUPLICATE_EVENT",
  (
    _phases: Phases,
    values: Partial<Event> & { id: string },
    options: Record<string, boolean> = {},
    attempt?: ClientOptions,
  ) =>
    async (dispatch) => {
      const { id, ...attributes } = values;
      const copy = await shared((await service()).duplicateEvent(id, attributes, options, attempt));
      dispatch(EVENT_CREATED(copy));
      return copy;
    },
);

export const { DELETE_EVENT } = createAsyncAction(
  "DELETE_EVENT",
  (phases: Phases<string>, id: string) => async (dispatch) => {
    await (await service()).deleteEvent(id);
    dispatch(phases.success(id));
  },
);

/** Shows the new state at once, and takes it back when the server refuses. */
export const { PIN_EVENT } = createAsyncAction(
  "PIN_EVENT",
  (phases: Phases, eventId: string, wasPinned: boolean = false) =>
    async (dispatch, getState) => {
      const change = { eventId, pinned: !wasPinned };
      dispatch(phases.start(change));
      try {
        const answer = await (await service()).setPinned(eventId, change.pinned);
        dispatch(phases.success(change));
        const name = getState().events.events.find(({ id }) => id === eventId)?.displayName ?? i18next.t("event");
        showToast(i18next.t(wasPinned ? "eventUnpinned" : "eventPinned", { name }));
        return answer;
      } catch (failure) {
        dispatch(phases.failed({ eventId, pinned: wasPinned }));
        dispatch(notifyErrors([failure]));
        throw failure;
      }
    },
);

/** A partner's domain shows only that partner's events. */
function isShownHere({ externalEventPartner = "" }: Event, { isVlDomain, isQhDomain }: SharedState): boolean {
  if (isVlDomain) return externalEventPartner === "velmora";
  return !isQhDomain || !!getWhiteLabelConfig().global?.CONSTANTS?.DOMAINS?.includes(externalEventPartner);
}

/** Loads the user's events page by page. It never rejects: `failed` of the slice tells. */
export const { FETCH_EVENTS_INCREMENTAL } = createAsyncAction(
  "FETCH_EVENTS_INCREMENTAL",
  (phases: Phases) => async (dispatch, getState) => {
    dispatch(phases.start());
    const userId = getState().auth.user?.id;
    const unlisted = new Set(getState().events.events.map(({ id }) => id));
    const pager = new ParallelPager(
      async (offset, limit) => (await service()).listEvents({ offset, limit }),
      (answer) => answer.pagination,
    );
    await pager.run(FIRST_PAGE, LATER_PAGES, (failure, answer, page) => {
      if (getState().auth.user?.id !== userId) return pager.abort();
      if (!answer || !page) {
        dispatch(phases.failed(failure));
        return pager.abort();
      }
      const events = answer.events.filter((event) => isShownHere(event, getState().shared));
      for (const { id } of events) unlisted.delete(id);
      const goneIds = page.done ? [...unlisted] : [];
      dispatch(EVENTS_PAGE_LOADED({ events, total: page.total, fullReady: page.done, goneIds }));
    });
  },
);
