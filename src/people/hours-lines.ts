import { textOr } from "@/kernel/api/fallback-fields";
import { id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";

/** One person's hours on one shift. All times are the event's own, as written. */
export const HoursLine = record({
  assignmentId: id,
  personName: text,
  /** Null for the event's own people. */
  organisation: optional(record({ id, name: text })),
  department: text,
  role: text,
  startsAt: text,
  endsAt: text,
  checkedInAt: optional(text),
  checkedOutAt: optional(text),
  /** "on_shift", "waiting", "approved" or "no_show"; any other word counts as waiting. */
  state: textOr("waiting"),
  /** As recorded, or so far. */
  totalMinutes: number,
  scheduledMinutes: number,
  adjustmentMinutes: number,
  /** What Orin found odd about it. */
  flags: list(text),
  version: number,
});
export type HoursLine = Infer<typeof HoursLine>;

export const isWaiting = ({ state }: Pick<HoursLine, "state">): boolean =>
  !["on_shift", "approved", "no_show"].includes(state);

/** Hours without an end can't be added up, and need a look first. */
export const canApprove = (line: Pick<HoursLine, "state" | "checkedOutAt">): boolean =>
  isWaiting(line) && !!line.checkedOutAt;

export const ApproveLinesResult = record({
  approved: number,
  approvedMinutes: number,
  /** The lines that were left as they were. */
  skipped: list(record({ assignmentId: id, reason: text })),
});
export type ApproveLinesResult = Infer<typeof ApproveLinesResult>;

export interface HoursAdjustment {
  checkedInAt: string;
  checkedOutAt: string;
  reason: string;
  /** Of the line as it was seen. */
  version: number;
}

/** What the server is sent to approve: each line as it was seen, so that nobody approves other hours than they read. */
export const toApprovedLines = (lines: readonly Pick<HoursLine, "assignmentId" | "version">[]) =>
  lines.map(({ assignmentId, version }) => ({ assignment_id: Number(assignmentId), version }));

export const toAdjustmentBody = ({ checkedInAt, checkedOutAt, reason, version }: HoursAdjustment) => ({
  checked_in_at: checkedInAt,
  checked_out_at: checkedOutAt,
  reason,
  expected_version: version,
});
