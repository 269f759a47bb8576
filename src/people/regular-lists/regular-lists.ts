import { numberOr, trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";

/** The lists of the workspace that can be e-mailed regularly. */
export type RegularList = "rota" | "advancing_status" | "run_of_show" | "rooming_list" | "pickups";

const Schedule = record({
  id,
  frequency: oneOf("weekly", "daily"),
  /** From 1 for Monday to 7. */
  weekday: numberOr(1),
  /** "08:00" on the event's clock. */
  time: text,
  recipientIds: list(text),
  includeContacts: flag,
  isPaused: flag,
  /** Null where a person has paused it. */
  pausedReason: optional(text),
  version: number,
});
export type Schedule = Infer<typeof Schedule>;

/** When a list goes out, and to whom. */
export type ScheduleDraft = Pick<Schedule, "frequency" | "weekday" | "time" | "recipientIds" | "includeContacts">;

export const bodyOf = ({ frequency, weekday, time, recipientIds, includeContacts }: ScheduleDraft) => ({
  frequency,
  weekday: frequency === "weekly" ? weekday : null,
  time,
  recipient_ids: recipientIds.map(Number),
  include_contacts: includeContacts,
});

/** A file that was made. */
const ExportRun = record({
  id,
  status: text,
  /** Null for one made by hand. */
  scheduleId: optional(text),
  recipientCount: number,
  createdAt: text,
  rowCount: number,
  expiresAt: text,
  canDownload: flag,
});
export type ExportRun = Infer<typeof ExportRun>;

const RegularLists = record({
  schedules: list(Schedule),
  runs: list(ExportRun),
  /** Who on the team may get this list. */
  people: list(record({ customerId: text, name: text, email: text })),
  timezone: text,
  hasPeoplesNames: flag,
  mayExport: trueUnlessDenied,
});
export type RegularLists = Infer<typeof RegularLists>;

export const regularListsPath = (eventId: string) => `event/${eventId}/scheduled-exports`;

export const regularListsQuery = (eventId: string, kind: RegularList) =>
  recordQuery({ path: regularListsPath(eventId), params: { kind }, of: RegularLists });
