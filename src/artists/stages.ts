import { id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { textOr } from "@/kernel/api/fallback-fields";
import { collection } from "@/workspace/collection";

const StageRecord = record({
  id,
  name: text,
  capacity: optional(number),
  color: textOr("#bbbff4"),
  /** Between two acts; null for the event's own. */
  minChangeoverMinutes: optional(number),
  /** "16:00", or "" where nothing is set. */
  opensAt: text,
  closesAt: text,
  /** The days on which it is shut. */
  closedDays: list(text),
  version: number,
});
export type StageRecord = Infer<typeof StageRecord>;

export const stages = collection({
  path: "stages",
  kind: "stage",
  of: StageRecord,
  label: "eventManagement:records.stage",
  nameOf: ({ name }) => name,
});
