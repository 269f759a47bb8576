import { textOr } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import type { Event } from "@/kernel/events/event";
import { isEventCancelled, isEventPast } from "@/kernel/events/event-time";
import { parseUtc } from "@/kit/values/parse-utc";
import { ApplicationQuestion } from "../volunteering-api";
import { VolunteerDetails } from "../volunteers";

export const volunteeringPath = (eventId: string): string => `event/${eventId}/volunteering`;

const RewardRule = record({ key: text, label: text, shiftsNeeded: number });
export type RewardRule = Infer<typeof RewardRule>;

const Programme = record({
  /** Of the form to apply: "draft", "open" or "closed". */
  state: textOr("draft"),
  closesAt: optional(text),
  /** The form's public address below the dashboard's. */
  formPath: text,
  days: list(text),
  roles: list(text),
  questions: list(ApplicationQuestion),
  rewards: list(RewardRule),
  /** How many volunteers wait for an answer about a shift. */
  pendingRequests: number,
  /** How many were accepted and have no working link to their own page. */
  withoutPage: number,
  version: number,
});
export type Programme = Infer<typeof Programme>;

const isOver = ({ closesAt }: Programme): boolean => !!closesAt && parseUtc(closesAt).getTime() <= Date.now();

/** Whether it is too late for anybody to help. */
export const needsNobody = (event: Event): boolean => isEventCancelled(event) || isEventPast(event);

/** An open form closes by itself after its last day, and with its event. */
export const formStateOf = (programme: Programme, event: Event): string =>
  programme.state === "open" && (isOver(programme) || needsNobody(event)) ? "closed" : programme.state;

/** Opens the form to everybody; a last day that is over no longer holds. */
export const openedForm = (programme: Programme) => ({
  state: "open",
  closesAt: isOver(programme) ? null : programme.closesAt,
  version: programme.version,
});

export const programmeQuery = (eventId: string) => ({
  ...recordQuery({ path: volunteeringPath(eventId), of: Programme }),
  meta: { follows: ["volunteer_programme", "shift_request", "volunteer"] },
});

const RequestedShift = record({ startsAt: text, endsAt: text, department: text, role: text });
export type RequestedShift = Infer<typeof RequestedShift>;

const ShiftRequest = record({
  id,
  /** "drop" or "swap". */
  kind: text,
  shift: optional(RequestedShift),
  swapShift: optional(RequestedShift),
  /** "pending", "approved", "declined", "withdrawn" or "approving". */
  status: textOr("pending"),
  note: text,
  volunteerName: text,
  version: number,
});
export type ShiftRequest = Infer<typeof ShiftRequest>;

export const shiftRequestsQuery = (eventId: string) =>
  pagedQuery({
    path: `${volunteeringPath(eventId)}/requests`,
    params: { status: "pending" },
    of: ShiftRequest,
    meta: { follows: ["shift_request", "shift"] },
  });

const VolunteerDocument = record({
  id,
  /** "background_check", "id", "qualification", "photo" or "other". */
  kind: textOr("other"),
  title: text,
  filename: text,
  /** "received", "accepted", "rejected" or "removed". */
  status: textOr("received"),
  version: number,
});
export type VolunteerDocument = Infer<typeof VolunteerDocument>;

const Application = record({
  ...VolunteerDetails.fields,
  experience: text,
  howHeard: text,
  /** Without those that only owners and admins may read, for anybody else. */
  answers: list(record({ key: text, label: text, answer: list(text) })),
  ageConfirmed: flag,
  consentAt: optional(text),
  guardian: optional(record({ name: text, phone: text, consentAt: optional(text) })),
  history: list(record({ to: text, at: text, byKind: textOr("system"), byName: text })),
  link: record({ state: textOr("none"), endsAt: optional(text), lastOpenedAt: optional(text) }),
  inductionDoneAt: optional(text),
  documents: list(VolunteerDocument),
  requests: list(ShiftRequest),
});
export type Application = Infer<typeof Application>;

export const applicationQuery = (eventId: string, volunteerId: string) => ({
  ...recordQuery({ path: `${volunteeringPath(eventId)}/applications/${volunteerId}`, of: Application }),
  meta: { follows: ["volunteer", "shift_request", "shift", "staff_document"] },
});

const VolunteerWork = record({
  volunteerId: id,
  fullName: text,
  /** Shifts on the rota, and those that they came to. */
  assigned: number,
  worked: number,
  hours: number,
  noShows: number,
  /** Checked in, and not out again. */
  open: number,
  /** "earned" or "given", by the reward's key. */
  rewards: list(record({ key: text, state: text })),
});
export type VolunteerWork = Infer<typeof VolunteerWork>;

export const volunteerHoursQuery = (eventId: string) => ({
  ...listQuery({ path: `${volunteeringPath(eventId)}/hours`, of: VolunteerWork }),
  meta: { follows: ["volunteer", "shift", "volunteer_programme"] },
});

const RewardEarner = record({ volunteerId: id, fullName: text, hasEmail: flag, shiftsWorked: number });
type RewardEarner = Infer<typeof RewardEarner>;

export const rewardEarnersQuery = (eventId: string, ruleKey: string) =>
  listQuery({ path: `${volunteeringPath(eventId)}/rewards/${encodeURIComponent(ruleKey)}`, of: RewardEarner });

export const earlierEventsQuery = (eventId: string) =>
  listQuery({ path: `${volunteeringPath(eventId)}/returning`, of: record({ id, name: text, startsAt: text }) });

const ReturningVolunteer = record({
  ...VolunteerWork.fields,
  /** Why Orin suggests them, or doesn't. */
  reason: text,
  suggested: flag,
});
type ReturningVolunteer = Infer<typeof ReturningVolunteer>;

export const returningQuery = (eventId: string, earlierId: string) =>
  listQuery({ path: `${volunteeringPath(eventId)}/returning/${earlierId}`, of: ReturningVolunteer });
