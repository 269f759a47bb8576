import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { textOr } from "@/kernel/api/fallback-fields";
import { collection } from "@/workspace/collection";

const StageRecord = record({ id, name: text, capacity: optional(number), color: textOr("#bbbff4"), version: number });
export type StageRecord = Infer<typeof StageRecord>;

export const stages = collection({
  path: "stages",
  kind: "stage",
  of: StageRecord,
  toBody: ({ name, capacity, color }) => ({ name, capacity, color }),
  label: "eventManagement:records.stage",
  nameOf: ({ name }) => name,
});
