import { textOr, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { readRecord, readText } from "@/kernel/api/loose-values";
import {
  field,
  flag,
  id,
  list,
  moment,
  number,
  oneOf,
  optional,
  parse,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { pagedQuery } from "@/kernel/cache/queries";
import { collection } from "@/workspace/collection";
import type { ProgrammingItemRecord } from "./programming-items";

/** Sent as a record or as its name alone. */
const room = field((value) => {
  const name = readText(value) ?? readText(readRecord(value).name);
  return name ? { name } : null;
});

const SentSession = record({
  id,
  title: text,
  kind: textOr("talk"),
  status: oneOf("", "draft", "open", "finished", "cancelled"),
  // Moments, unlike the programme's own times.
  startsAt: optional(moment),
  endsAt: optional(moment),
  room,
  track: text,
  /** How many can pick it; null for everybody. */
  capacity: optional(number),
  /** The item of the programme that it was made from. */
  programmingItemId: optional(text),
  pickedCount: optional(number),
  attendedCount: optional(number),
  /** Any of "open", "edit", "finish" and "cancel"; null where the platform doesn't say. */
  allowedActions: optional(list(text)),
  /** The programme now has another time for it. */
  agendaTimeMoved: flag,
  editable: trueUnlessDenied,
  version: number,
});

/** A talk or workshop that ticket holders pick a place in. */
const SessionRecord = field((value) => {
  const session = parse(SentSession, value);
  // Under a word of the server's own, one that can still be opened is a draft.
  return { ...session, status: session.status || (session.allowedActions?.includes("open") ? "draft" : "open") };
});
export type SessionRecord = Infer<typeof SessionRecord>;

export const sessions = collection({
  path: "sessions",
  kind: "session",
  of: SessionRecord,
  toBody: (session) => ({
    title: session.title,
    kind: session.kind,
    starts_at: session.startsAt || null,
    ends_at: session.endsAt || null,
    room: session.room?.name || null,
    track: session.track || null,
    capacity: session.capacity,
    programming_item_id: toServerId(session.programmingItemId),
  }),
  label: "eventSessions:kinds.other",
  errors: "eventSessions",
  nameOf: ({ title }) => title,
  follows: ["session_pick", "programming_item"],
  isAlwaysLive: true,
});

const SessionHolder = record({
  /** The ticket's. */
  id,
  name: text,
  email: text,
  ticketTypeName: text,
  picks: list(record({ id, sessionId: id, title: text, status: text })),
});
export type SessionHolder = Infer<typeof SessionHolder>;

export const holdersQuery = (eventId: string) =>
  pagedQuery({ path: `event/${eventId}/session-holders`, of: SessionHolder });

const KINDS: Record<string, string> = {
  session: "talk",
  lightning_talk: "talk",
  workshop: "workshop",
  masterclass: "workshop",
  demo: "workshop",
  tasting_flight: "workshop",
  panel: "panel",
};
export const SESSION_KINDS = ["talk", "workshop", "panel", "other"];

/** The talks and workshops of the programme that nobody can pick yet. */
export const pickableItems = (items: readonly ProgrammingItemRecord[], made: readonly SessionRecord[]) =>
  items.filter(({ id: itemId, kind }) => kind in KINDS && !made.some((each) => each.programmingItemId === itemId));

export const kindOfItem = ({ kind }: ProgrammingItemRecord): string => KINDS[kind] ?? "other";
