import { textOr } from "@/kernel/api/fallback-fields";
import { id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection } from "@/workspace/collection";

const Volunteer = record({
  id,
  fullName: text,
  role: optional(text),
  status: textOr("applied"),
  email: optional(text),
  phone: optional(text),
  compensationKind: textOr("experience_only"),
  shiftsPlannedCount: number,
  shiftsCompletedCount: number,
  hoursTotal: optional(number),
  tshirtSize: optional(text),
  dietaryRestrictions: optional(text),
  emergencyContactName: optional(text),
  emergencyContactPhone: optional(text),
  version: number,
});
export type Volunteer = Infer<typeof Volunteer>;

export const volunteers = collection({
  path: "volunteers",
  kind: "volunteer",
  of: Volunteer,
  label: "eventManagement:records.volunteer",
  nameOf: ({ fullName }) => fullName,
});
