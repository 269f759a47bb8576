/*
 * Describes what the server answers about an event's networking and its Q&A boards; the parsers
 * and the TypeScript types come from the same records. Places, times, meetings, people and
 * exhibitors are nested in NetworkingOverview, which networkingQuery reads from the one address
 * that networkingPath builds. A board in turn holds its questions and polls. Records with a
 * version hand it back on some writes as expected_version, so it has to stay as it was read.
 */
import { textOr } from "@/kernel/api/fallback-fields";
import { field, flag, id, list, number, oneOf, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { readText } from "@/kernel/api/loose-values";
import { wordOf } from "@/kit/values/word-of";
import { recordQuery } from "@/kernel/cache/queries";
import { numberOr } from "@/kernel/api/fallback-fields";
import { MeetingPerson } from "../networking-people";

/**
 * Both counts fall back to 1 rather than 0. The version is what updatePlace and removePlace send
 * back.
 */
export const MeetingPlace = record({
  id,
  name: text,
  tableCount: numberOr(1),
  /** As many as booked meetings still need. */
  lowestTableCount: numberOr(1),
  inUse: flag,
  version: number,
});
export type MeetingPlace = Infer<typeof MeetingPlace>;

/**
 * Spread into MeetingTime and into a meeting's offered times, and wrapped in a record for the
 * meeting's own time, so that all three read a start and an end alike.
 */
const span = { startsAt: text, endsAt: text };

const MeetingTime = record({ id, ...span, booked: number });
export type MeetingTime = Infer<typeof MeetingTime>;

const Meeting = record({
  id,
  /** "requested", "accepted", "declined" or "cancelled". */
  status: textOr("requested"),
  /** Null for somebody who has left the directory. */
  from: optional(MeetingPerson),
  to: optional(MeetingPerson),
  withExhibitor: flag,
  time: optional(record(span)),
  offeredTimes: list(record({ slotId: id, ...span, passed: flag })),
  place: text,
  message: text,
  reason: text,
});
export type Meeting = Infer<typeof Meeting>;

/**
 * The person's fields are spread after id, so a field called id among them would replace this one.
 */
const Attendee = record({ id, ...MeetingPerson.fields });
export type Attendee = Infer<typeof Attendee>;

const MeetingExhibitor = record({
  exhibitorId: id,
  name: text,
  booth: text,
  taking: flag,
  ownTimes: number,
  usesEventTimes: flag,
  meetingsAtOnce: numberOr(1),
  booked: number,
  waiting: number,
});
export type MeetingExhibitor = Infer<typeof MeetingExhibitor>;

const NetworkingSettings = record({
  directoryOpen: flag,
  requestsOpen: flag,
  meetingMinutes: numberOr(20),
  version: number,
});
export type NetworkingSettings = Infer<typeof NetworkingSettings>;

const NetworkingOverview = record({
  settings: NetworkingSettings,
  places: list(MeetingPlace),
  times: list(MeetingTime),
  /** These two only come for those who manage the event. */
  meetings: list(Meeting),
  people: list(Attendee),
  exhibitors: list(MeetingExhibitor),
});
export type NetworkingOverview = Infer<typeof NetworkingOverview>;

export const networkingPath = (eventId: string): string => `event/${eventId}/networking`;

/**
 * meta is set after the spread, so it would replace a meta from recordQuery as a whole, not merge
 * with it.
 */
export const networkingQuery = (eventId: string) => ({
  ...recordQuery({ path: networkingPath(eventId), of: NetworkingOverview }),
  meta: {
    follows: [
      "networking_settings",
      "meeting_place",
      "meeting_time",
      "attendee_meeting",
      "attendee_profile",
      "exhibitor",
    ],
  },
});

/**
 * Translates other words for a status before it is parsed: "approved" becomes "shown", "rejected"
 * becomes "hidden". A word that isn't a key here, such as "answered", finds undefined, and
 * QaQuestion parses the value as it came.
 */
const OTHER_WORDS: Partial<Record<string, string>> = { approved: "shown", published: "shown", rejected: "hidden" };
/**
 * Whatever OTHER_WORDS translates to has to be one of these, because the translated word is parsed
 * by this as well.
 */
const QuestionStatus = oneOf("waiting", "shown", "answered", "hidden");

const QaQuestion = record({
  id,
  text,
  /** Nothing for somebody who asks without a name. */
  askedBy: text,
  votes: number,
  status: field((value) => parse(QuestionStatus, OTHER_WORDS[wordOf(readText(value) ?? "")] ?? value)),
});
export type QaQuestion = Infer<typeof QaQuestion>;

export const QaPoll = record({
  id,
  question: text,
  options: list(record({ id, text, votes: number })),
  /** "draft", "open" or "closed". */
  status: textOr("draft"),
  version: number,
});
export type QaPoll = Infer<typeof QaPoll>;

export const QaBoard = record({
  id,
  title: text,
  sessionId: optional(text),
  /** Where the audience asks and votes. */
  url: text,
  /** "draft", "open" or "closed". */
  status: textOr("draft"),
  /** Questions wait until somebody shows them. */
  isModerated: flag,
  questions: list(QaQuestion),
  polls: list(QaPoll),
  version: number,
});
export type QaBoard = Infer<typeof QaBoard>;

/**
 * Built on networkingPath, so event "101" gives event/101/networking/qa-boards.
 */
export const qaBoardsPath = (eventId: string): string => `${networkingPath(eventId)}/qa-boards`;
