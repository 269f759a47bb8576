import { id, list, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { keyOfPath } from "@/kernel/cache/refresh";
import { collection } from "@/workspace/collection";

/** One person on one shift. */
export const ShiftPlace = record({
  assignmentId: id,
  shiftId: id,
  personKind: text,
  /** "" where the server names the person alone. */
  personId: text,
  personName: text,
  status: oneOf("invited", "confirmed", "declined", "checked_in", "checked_out", "no_show", "removed"),
  checkedInAt: optional(text),
  checkedOutAt: optional(text),
  /** The answer is "yes", "no", or null while the team waits for one. */
  stillComing: record({ askedAt: optional(text), answer: optional(text) }),
  /** Why they are on the shift although they lack a document for it. */
  missingReason: optional(text),
  version: number,
});
export type ShiftPlace = Infer<typeof ShiftPlace>;

/** The places that somebody holds. */
export const holdsPlace = ({ status }: Pick<ShiftPlace, "status">): boolean =>
  !["declined", "no_show", "removed"].includes(status);

export const RotaShift = record({
  id,
  /** On the event's own clock: "2026-06-15 18:30:00". */
  startsAt: text,
  endsAt: text,
  department: optional(text),
  role: optional(text),
  zone: optional(text),
  stageId: optional(text),
  skill: optional(text),
  notes: optional(text),
  minAge: optional(number),
  /** The outside organisation that brings the people. */
  organisationId: optional(text),
  /** In minor units; its currency is null when it is. */
  hourlyRateCents: optional(number),
  hourlyRateCurrency: optional(text),
  headcountNeeded: number,
  filled: number,
  openPlaces: number,
  status: oneOf("open", "filled", "confirmed", "cancelled"),
  assignments: list(ShiftPlace),
  version: number,
});
export type RotaShift = Infer<typeof RotaShift>;

export const shifts = collection({
  path: "shifts",
  kind: "shift",
  isAlwaysLive: true,
  of: RotaShift,
  toBody: (shift) => ({
    starts_at: shift.startsAt,
    ends_at: shift.endsAt,
    department: shift.department,
    role: shift.role,
    zone: shift.zone,
    stage_id: toServerId(shift.stageId),
    skill: shift.skill,
    notes: shift.notes,
    min_age: shift.minAge,
    organisation_id: toServerId(shift.organisationId),
    hourly_rate_cents: shift.hourlyRateCents,
    hourly_rate_currency: shift.hourlyRateCurrency,
    headcount_needed: shift.headcountNeeded,
  }),
  label: "eventManagement:records.shift",
  errors: "eventStaffing",
  nameOf: ({ role, department }) => [department, role].filter(Boolean).join(" · "),
  refersTo: { stage: ["stageId"], organisation: ["organisationId"] },
});

/** The queries of an event's rota: its shifts, and all that is read beside them. */
export const rotaKeys = { rota: (eventId: string) => keyOfPath(`event/${eventId}/shifts`) };
