// What an act's team and the event's agree on before the show. Both sides read these records.
import { textOr } from "@/kernel/api/fallback-fields";
import {
  dictionary,
  flag,
  id,
  list,
  moment,
  number,
  optional,
  record,
  text,
  whereSent,
  type Infer,
} from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { linkState } from "@/workspace/link-state";

export const ALLOWANCE_KINDS = ["guests", "rooms", "nights", "meals", "drinks"];

/** What somebody can't eat. */
export const DIETARY_NEEDS = "vegetarian vegan gluten_free dairy_free nut_allergy halal kosher other".split(" ");

export const AllowanceItem = record({
  kind: text,
  /** Null for no limit. */
  quantity: optional(number),
  perPersonPerDay: flag,
  /** Null where nobody counts them. */
  used: optional(number),
  remaining: number,
  over: flag,
  /** Who set it: "organiser", "offer", "template", "request" or "orin". */
  source: text,
  version: number,
});
export type AllowanceItem = Infer<typeof AllowanceItem>;

/** The act asks for more of something. */
export const AllowanceRequest = record({
  id,
  kind: text,
  quantity: number,
  reason: text,
  /** "pending", "approved", "declined" or "withdrawn". */
  status: textOr("pending"),
  decisionReason: text,
  /** "" for the act as a whole. */
  requestedByName: text,
  createdAt: moment,
  /** Where the workspace's approvers decide. */
  approval: optional(record({ status: text, waitingFor: list(text) })),
  version: number,
});
export type AllowanceRequest = Infer<typeof AllowanceRequest>;

const AllowancesView = record({
  items: list(AllowanceItem),
  requests: list(AllowanceRequest),
  party: record({ people: number, staying: number, rooms: number }),
  /** What the accepted offer gives, where that isn't set yet. */
  offer: list(record({ kind: text, quantity: number })),
});
type AllowancesView = Infer<typeof AllowancesView>;

export const PartyPerson = record({
  id,
  name: text,
  role: text,
  email: text,
  /** One of `DIETARY_NEEDS`, or in somebody's own words. */
  dietary: text,
  room: text,
  version: number,
});
export type PartyPerson = Infer<typeof PartyPerson>;

/** Somebody as they are read from a pasted list. */
export const ReadPerson = record({ name: text, role: text, email: text, dietary: text, room: text });
export type ReadPerson = Infer<typeof ReadPerson>;

/** Sent again with the same key, they count once. */
export interface PartyAddition {
  people: ReadPerson[];
  requestKey: string;
}

/** Something that Orin reads for answers. */
export const AdvanceSource = record({
  id,
  /** "email", "file", "last_time" or "rider". */
  kind: text,
  /** "queued", "reading", "read", "failed" or "nothing_found". */
  status: textOr("read"),
  foundCount: number,
  fromName: text,
  fromEmail: text,
  filename: text,
  eventName: text,
  label: text,
});
export type AdvanceSource = Infer<typeof AdvanceSource>;

export const SuggestedAnswer = record({
  id,
  sectionKey: text,
  sectionLabel: text,
  fieldKey: text,
  value: text,
  /** For the travel party, in place of a value. */
  people: optional(list(ReadPerson)),
  currentValue: text,
  currentIsOrin: flag,
  quote: text,
  changedSince: flag,
  replacesYourAnswer: flag,
});
export type SuggestedAnswer = Infer<typeof SuggestedAnswer>;

const AdvanceFile = record({ id, name: text, url: text, sensitive: flag, fromContact: flag, createdAt: moment });

export const AdvanceSection = record({
  id,
  sectionKey: text,
  /** For a section of the team's own. */
  label: text,
  fields: dictionary(text),
  /** Where Orin took the answers that nobody has accepted or changed yet; "" for the event's own records. */
  orinFields: dictionary(text),
  /** "not_started", "requested", "received", "needs_changes" or "confirmed". */
  status: textOr("not_started"),
  notes: optional(text),
  missingFields: list(text),
  /** It isn't needed. */
  skipped: flag,
  dueDate: optional(text),
  files: list(AdvanceFile),
  /** The act's team says that it has given everything. */
  contactComplete: flag,
  version: number,
});
export type AdvanceSection = Infer<typeof AdvanceSection>;

const AdvanceLink = record({
  id,
  state: linkState,
  /** When it ends, or has ended. */
  endsAt: moment,
  /** Null until somebody has opened it. */
  ...whereSent({ lastOpenedAt: optional(text) }),
});

/** Somebody of the act's team. */
export const AdvanceContact = record({
  id,
  name: text,
  /** One of the usual roles, or in their own words. */
  role: text,
  email: text,
  phone: text,
  company: text,
  notes: text,
  isMain: flag,
  link: optional(AdvanceLink),
  version: number,
});
export type AdvanceContact = Infer<typeof AdvanceContact>;

const HistoryEntry = record({
  createdAt: moment,
  /** "organiser", "collaborator", "orin" or "system". */
  actorKind: text,
  kind: text,
  /** None for the whole advance. */
  sectionKey: text,
  sectionLabel: text,
  toStatus: text,
});
export type AdvanceHistoryEntry = Infer<typeof HistoryEntry>;

export const Advance = record({
  id,
  talentBookingId: optional(id),
  performerName: text,
  /** "speaker" has words of its own. */
  participantKind: text,
  /** On the event's clock; a day where the time isn't known. */
  performanceAt: text,
  daysToShow: optional(number),
  /** "not_started", "in_progress", "ready_for_signoff" or "signed_off". */
  status: textOr("not_started"),
  signedOffAt: moment,
  dueDate: optional(text),
  sections: list(AdvanceSection),
  collaborators: list(AdvanceContact),
  /** People whom Orin has found in the booking and its documents. */
  suggestedContacts: list(
    record({ name: text, role: text, email: text, phone: text, /** "booking" or "document". */ source: text }),
  ),
  history: list(HistoryEntry),
  answersToCheck: number,
  asksForMore: number,
  version: number,
});
export type Advance = Infer<typeof Advance>;

export const advancesPath = (eventId: string): string => `event/${eventId}/advances`;
export const advancePath = (eventId: string, advanceId: string): string =>
  `${advancesPath(eventId)}/${encodeURIComponent(advanceId)}`;

const meta = { follows: ["advance", "programming_item", "cue", "talent_booking"] };

export const advancesQuery = (eventId: string) => ({
  ...listQuery({ path: advancesPath(eventId), of: Advance }),
  meta,
});

export const advanceQuery = (eventId: string, advanceId: string) => ({
  ...recordQuery({ path: advancePath(eventId, advanceId), of: Advance }),
  meta,
});

export const allowancesQuery = (eventId: string, advanceId: string) => ({
  ...recordQuery({ path: `${advancePath(eventId, advanceId)}/allowances`, of: AllowancesView }),
  meta,
});
