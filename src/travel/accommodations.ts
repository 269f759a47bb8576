/*
 * Defines the shape of a stored accommodation and registers the collection through which such
 * records are reached, with the record type derived from the same definition so that the two can't
 * drift apart.
 */
import { textOr } from "@/kernel/api/fallback-fields";
import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "@/workspace/collection";

const AccommodationRecord = record({
  id,
  name: text,
  address: optional(text),
  type: textOr("hotel"),
  specification: optional(text),
  version: number,
});
export type AccommodationRecord = Infer<typeof AccommodationRecord>;

export const accommodations = collection({
  path: "accommodations",
  kind: "accommodation",
  of: AccommodationRecord,
  label: "eventManagement:records.accommodation",
  nameOf: ({ name }) => name,
});
