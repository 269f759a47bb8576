// What the server gathers for the page of one act, stage or day. All else on it is in the event's own lists.
import { keepPreviousData } from "@tanstack/react-query";
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { freshFor } from "@/kernel/cache/freshness";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { DressingRoomBooking } from "../DressingRoomsCard";
import type { HubRef } from "../hub-ref";

const OpenTasks = record({
  /** All of them; the items are the first few. */
  open: number,
  items: list(record({ id, title: text, dueDate: optional(text) })),
});
export type OpenTasks = Infer<typeof OpenTasks>;

const Hub = record({ tasks: OpenTasks, dressingRooms: list(DressingRoomBooking) });
type Hub = Infer<typeof Hub>;

const PerformerHub = record({
  ...Hub.fields,
  finance: optional(record({ dealType: text })),
  /** There may be a deal, which the viewer isn't told. */
  financeHidden: flag,
});

const meta = { follows: ["task", "talent_booking", "offer", "dressing_room", "dressing_room_booking"] };
const hubsPath = (eventId: string) => `event/${eventId}/hubs`;

export const performerHubQuery = (eventId: string, bookingId: string) => ({
  ...recordQuery({ path: `${hubsPath(eventId)}/performer/${encodeURIComponent(bookingId)}`, of: PerformerHub }),
  meta,
});

export const stageHubQuery = (eventId: string, stageId: string) => ({
  ...recordQuery({ path: `${hubsPath(eventId)}/stage/${encodeURIComponent(stageId)}`, of: Hub }),
  meta,
});

export const dayHubQuery = (eventId: string, date: string) => ({
  ...recordQuery({ path: `${hubsPath(eventId)}/day/${encodeURIComponent(date)}`, of: Hub }),
  meta,
  placeholderData: keepPreviousData,
});

const HubMatch = record({ kind: text, id: text, date: text, name: text, detail: text });

/** Where a match leads; nothing for one of a kind without a hub. */
export function refOf({ kind, id: of, date }: Infer<typeof HubMatch>): HubRef | undefined {
  if (kind === "performer" || kind === "stage") return of ? { kind, id: of } : undefined;
  return kind === "day" && date ? { kind, date } : undefined;
}

/** Acts, stages and days of the event by their name. */
export const hubSearchQuery = (eventId: string, search: string) => ({
  ...listQuery({ path: `event/${eventId}/find`, params: { search }, of: HubMatch, at: "results" }),
  staleTime: freshFor(15_000),
  retry: false,
});
