/*
 * Defines how an exhibitor is read and makes the event's exhibitors a collection, in which a
 * record goes by its company name.
 */
import { textOr } from "@/kernel/api/fallback-fields";
import { flag, id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "@/workspace/collection";

/**
 * Without a tier an exhibitor counts as "silver", and without a status as "pending".
 */
const Exhibitor = record({
  id,
  companyName: text,
  contactName: optional(text),
  contactEmail: optional(text),
  tier: textOr("silver"),
  status: textOr("pending"),
  boothNumber: optional(text),
  boothSqm: optional(number),
  category: optional(text),
  setupConfirmed: flag,
  agreementSigned: flag,
  website: optional(text),
  version: number,
});
type Exhibitor = Infer<typeof Exhibitor>;

export const exhibitors = collection({
  path: "exhibitors",
  kind: "exhibitor",
  of: Exhibitor,
  label: "eventManagement:records.exhibitor",
  nameOf: ({ companyName }) => companyName,
});
