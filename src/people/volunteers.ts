import { textOr } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { collection, toServerBody } from "@/workspace/collection";

/** What Orin makes of somebody's application. */
const ApplicationReading = record({
  /** "reading", "done" or "failed". */
  status: text,
  /** "strong", "possible" or "unlikely", for the role. */
  fit: text,
  role: text,
  summary: text,
});

export const VolunteerDetails = record({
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
  /** On which they can help. */
  days: list(text),
  wantedRoles: list(text),
  /** Null until Orin was asked. */
  reading: optional(ApplicationReading),
  /** They were asked to come back. */
  fromInvite: flag,
  /** Their personal details were removed. */
  redacted: flag,
  version: number,
});
export type Volunteer = Infer<typeof VolunteerDetails>;

export const volunteers = collection({
  path: "volunteers",
  kind: "volunteer",
  follows: ["volunteer", "shift"],
  of: VolunteerDetails,
  // What they wrote in their application stays theirs.
  toBody: ({ id: _, version: __, days, wantedRoles, reading, fromInvite, redacted, ...volunteer }) =>
    toServerBody(volunteer),
  label: "eventManagement:records.volunteer",
  nameOf: ({ fullName }) => fullName,
});

/** In the order of a volunteer's way. */
export const VOLUNTEER_STATUSES = [
  "applied",
  "shortlisted",
  "waitlisted",
  "confirmed",
  "declined",
  "withdrew",
  "completed",
  "no_show",
] as const;
