// What changes an event. Each answer goes into the query cache, where the open event and the list are read from. The names
// in capitals are agreed ones, of plain functions without a reducer.
import i18next from "i18next";
import { showToast } from "@/kit/popups/toast";
import type { ClientOptions } from "../api/api-client";
import { deleteSurely } from "../api/delete-surely";
import { isPassingFailure } from "../api/failures";
import { noteChange } from "../cache/freshness";
import { keepAnswer, patchQuery } from "../cache/patch";
import { queryClient } from "../cache/query-client";
import { refresh } from "../cache/refresh";
import { endDoubt, reportFailedWrite } from "../store/notices";
import type { Event, EventResource } from "./event";
import { addToList, changeInList, eventListQuery, removeFromList } from "./event-list";
import { toListItem } from "./event-list-item";
import { takeIn } from "./event-query";
import { eventKeys, EventService, fetchEvent } from "./event-service";

const keep = (event: Event) => keepAnswer(eventKeys.detail(event.id), takeIn(event));

export const FETCH_EVENT = async (id: string): Promise<Event> => keep(await fetchEvent(id));

/** Reads the user's events again. It never rejects: the list's query tells. */
export const FETCH_EVENTS_INCREMENTAL = (): Promise<void> => refresh({ queryKey: eventKeys.list });

/** For an event that is new to the user. */
export function ADD_EVENT(event: Event): Event {
  noteChange();
  addToList(toListItem(event));
  queryClient.setQueryData(eventKeys.detail(event.id), takeIn(event));
  return event;
}

export const SELECT_CURRENCY = (eventId: string, selectedCurrency: string): void =>
  patchQuery<Event>(eventKeys.detail(eventId), (event) => event && { ...event, selectedCurrency });

const TIME_TO_READ_MS = 5000;
const nameOfSave = (id: string) => `event ${id}`;

/**
 * A save whose answer is lost may have gone through, so the event is read again. Once that is newer than the `version`
 * that was sent, nothing is in doubt: the save has made it, or can't be made any more.
 */
const save = (id: string, answer: Promise<Event>, version = Infinity): Promise<Event> =>
  answer.finally(noteChange).then(keep, (failure: unknown) => {
    if (isPassingFailure(failure))
      FETCH_EVENT(id).then(
        (event) => (event.version ?? 0) > version && setTimeout(() => endDoubt(nameOfSave(id)), TIME_TO_READ_MS),
        () => {},
      );
    throw failure;
  });

/** For `useWrite`, which tells of a failure itself. */
export const saveEvent = (id: string, resource: EventResource): Promise<Event> =>
  save(id, EventService.updateEvent(id, resource), resource.attributes?.version);

/** With `version` among the attributes the save is refused (409) when somebody else has saved since. */
export const UPDATE_EVENT = (id: string, resource: EventResource): Promise<Event> =>
  reportFailedWrite(nameOfSave(id), saveEvent(id, resource));

export const UPDATE_EVENT_STATUS = (id: string, status: string, body: { scheduled_at?: string } = {}): Promise<Event> =>
  save(id, EventService.updateStatus(id, { ...body, status }));

export async function DUPLICATE_EVENT(
  { id, ...attributes }: Partial<Event> & { id: string },
  options: Record<string, boolean> = {},
  attempt?: ClientOptions,
): Promise<Event> {
  const copy = await EventService.duplicateEvent(id, attributes, options, attempt);
  return copy.id ? ADD_EVENT(copy) : copy;
}

export async function DELETE_EVENT(id: string): Promise<void> {
  await deleteSurely(() => EventService.deleteEvent(id));
  removeFromList(id);
  queryClient.removeQueries({ queryKey: eventKeys.detail(id) });
}

/** Shows the new state at once, and takes it back when the server refuses. */
export async function PIN_EVENT(eventId: string, wasPinned = false): Promise<void> {
  const show = (pinned: boolean) => changeInList(eventId, () => ({ pinned }));
  show(!wasPinned);
  await reportFailedWrite(`pin ${eventId}`, EventService.setPinned(eventId, !wasPinned)).catch((failure: unknown) => {
    show(wasPinned);
    throw failure;
  });
  show(!wasPinned);
  const listed = queryClient.getQueryData(eventListQuery.queryKey)?.events.find(({ id }) => id === eventId);
  const name = listed?.displayName ?? i18next.t("event");
  showToast(i18next.t(wasPinned ? "eventUnpinned" : "eventPinned", { name }));
}
