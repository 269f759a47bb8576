/*
 * Describes a press accreditation as the API gives it and sets up the collection through which
 * such records are reached.
 */
import { textOr } from "@/kernel/api/fallback-fields";
import { flag, id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "@/workspace/collection";

const PressAccreditation = record({
  id,
  fullName: text,
  outletName: optional(text),
  tier: textOr("general"),
  status: textOr("applied"),
  email: optional(text),
  phone: optional(text),
  photoPermitted: flag,
  videoPermitted: flag,
  interviewPermitted: flag,
  embargoSigned: flag,
  badgeNumber: optional(text),
  version: number,
});
/**
 * Derived from the record, so a field added there is typed here too.
 */
export type PressAccreditation = Infer<typeof PressAccreditation>;

export const pressAccreditations = collection({
  path: "press-accreditations",
  kind: "press_accreditation",
  of: PressAccreditation,
  label: "eventManagement:records.pressAccreditation",
  // Unlike the outlet, the full name isn't optional.
  nameOf: ({ fullName }) => fullName,
});
