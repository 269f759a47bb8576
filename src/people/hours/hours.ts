/*
 * Holds the addresses, record shapes and queries through which the page reads an event's hours.
 * Lines, their details and the teams carry the same "follows" meta, which ties them to changes of
 * shifts and hours lines. Runs and files go without it and come in pairs instead: one query finds
 * existing work without knowing its id, the other reads it by id once that is known. The hooks
 * beside it combine such a pair to follow work in the background.
 */
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { required } from "@/kernel/api/fallback-fields";
import { readPage } from "@/kernel/api/page";
import {
  dictionary,
  flag,
  id,
  list,
  mainList,
  number,
  optional,
  readSaved,
  record,
  text,
  type Infer,
  type Schema,
} from "@/kernel/api/record";
import { pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import { HoursLine } from "../hours-lines";

/**
 * The write hooks refresh by this same path, so queries and refreshes must both build on it.
 */
export const hoursPath = (eventId: string): string => `event/${eventId}/hours`;

/** Which hours are shown, approved together or written into a file. */
export interface HoursFilters {
  /**
   * May be empty when no day is chosen; teamHoursQuery then sends no day.
   */
  day: string;
  /** An organisation's id, or "none" for the event's own people. */
  organisation: string;
  search: string;
}

const follows = { meta: { follows: ["shift", "hours_line"] } };

export const hoursLinesQuery = (eventId: string) =>
  pagedQuery({
    path: `${hoursPath(eventId)}/lines`,
    of: HoursLine,
    names: { state: "view", flags: "show" },
    ...follows,
  });

export const HoursTotals = record({
  totals: optional(record({ recordedMinutes: number, approvedMinutes: number, waiting: number, flagged: number })),
  /** On which somebody has worked. */
  days: list(text),
});

const HoursChange = record({
  /** "approved" or "adjusted". */
  kind: text,
  at: text,
  by: text,
  reason: text,
  checkedInAt: optional(text),
  checkedOutAt: optional(text),
});

/**
 * Spreads the fields of a line, so whatever HoursLine reads is read here too, with the history
 * added.
 */
export const HoursLineDetails = record({ ...HoursLine.fields, shiftId: text, history: list(HoursChange) });
export type HoursLineDetails = Infer<typeof HoursLineDetails>;

/**
 * The id is encoded to stay one segment of the path: "a/b" becomes "a%2Fb". The spread of follows
 * comes last, so its meta replaces any that recordQuery has set.
 */
export const hoursLineQuery = (eventId: string, assignmentId: string) => ({
  ...recordQuery({ path: `${hoursPath(eventId)}/lines/${encodeURIComponent(assignmentId)}`, of: HoursLineDetails }),
  ...follows,
});

/** What somebody has started before; null where there is none. */
const foundQuery = <Work>(path: string, of: Schema<Work>) =>
  queryOptions({
    queryKey: keyOfPath(path),
    // Falls back to null, which useBackgroundWork takes as nothing to follow. The signal lets the
    // request be aborted when the query is cancelled.
    queryFn: async ({ signal }) => readSaved(of, await apiClient.get<unknown>(path, { signal }), null),
  });

export const ApprovalRun = record({
  id,
  /** "queued", "running", "done", "stopped" or "failed". */
  status: text,
  approvedCount: number,
  approvedMinutes: number,
  /** How many lines were left, by the reason. */
  skipped: dictionary(number),
  skippedCount: number,
  errorCode: text,
  byYou: flag,
  requestedByLabel: text,
  canStop: flag,
});
export type ApprovalRun = Infer<typeof ApprovalRun>;

/**
 * Any other status counts as over, also one that isn't listed above, so such a run is not followed
 * as going.
 */
export const isRunOpen = ({ status }: ApprovalRun): boolean => status === "queued" || status === "running";

const runsPath = (eventId: string) => `${hoursPath(eventId)}/runs`;
export const approvalRunQuery = (eventId: string, runId: string) =>
  recordQuery({ path: `${runsPath(eventId)}/${runId}`, of: ApprovalRun });
/**
 * What this finds supplies the id for approvalRunQuery, which takes over from there.
 */
export const currentRunQuery = (eventId: string) => foundQuery(`${runsPath(eventId)}/current`, ApprovalRun);

export const HoursFile = record({
  id,
  /** "making", "ready" or "failed". */
  status: text,
  rowCount: number,
  expired: flag,
  canDownload: flag,
  errorCode: text,
  filters: record({ day: text }),
  fileName: text,
});
export type HoursFile = Infer<typeof HoursFile>;

const filesPath = (eventId: string) => `${hoursPath(eventId)}/files`;
export const hoursFileQuery = (eventId: string, fileId: string) =>
  recordQuery({ path: `${filesPath(eventId)}/${fileId}`, of: HoursFile });
/**
 * The latest file may have been finished long ago; useBackgroundWork then marks it as earlier.
 */
export const latestFileQuery = (eventId: string) => foundQuery(`${filesPath(eventId)}/latest`, HoursFile);

const TeamHours = record({
  /** Null for the event's own people. */
  organisation: optional(record({ id, name: text })),
  people: number,
  lines: number,
  recordedMinutes: number,
  approvedMinutes: number,
  /** One for each currency, the event's where none is named; null for who may not see costs. */
  approvedCost: optional(
    mainList(record({ amount: required(number), currency: text }, { otherNames: { amount: "amountCents" } })),
  ),
  waiting: number,
  flagged: number,
});
export type TeamHours = Infer<typeof TeamHours>;

/**
 * The day is part of the key, so the figures of two days are cached apart, while the path in front
 * still lets both be reached together.
 */
export function teamHoursQuery(eventId: string, day: string) {
  const path = `${hoursPath(eventId)}/teams`;
  return queryOptions({
    queryKey: [...keyOfPath(path), { day }],
    async queryFn({ signal }) {
      const { data } = await apiClient.get(path, { params: { day: day || undefined }, signal });
      const { rows, meta } = readPage(TeamHours, data);
      // Compared with true itself, so a missing mark means that the list is complete.
      return { teams: rows, isTruncated: meta.truncated === true };
    },
    ...follows,
  });
}
