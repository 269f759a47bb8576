import { textOr } from "@/kernel/api/fallback-fields";
import { dictionary, flag, id, list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { collection, toServerBody } from "@/workspace/collection";

const OrinReading = record({
  /** "pending", "failed" or "ready". */
  status: text,
  score: optional(number),
  summary: text,
  reasons: list(text),
});
type OrinReading = Infer<typeof OrinReading>;

const Application = record({
  id,
  title: text,
  abstract: text,
  /** "act" for artists who would like to perform; the others are talks. */
  kind: textOr("talk"),
  level: text,
  speakerName: text,
  speakerEmail: text,
  speakerBio: text,
  speakerHeadline: text,
  speakerCompany: text,
  speakerPhotoUrl: text,
  /** By what they lead to, such as "website". */
  speakerLinks: dictionary(text),
  coSpeakers: list(text),
  requestedDurationMinutes: optional(number),
  track: text,
  tags: list(text),
  /** "submitted", "in_review", "accepted", "rejected" or the server's own word for a review that goes on. */
  status: textOr("submitted"),
  person: optional(record({ name: text })),
  orin: optional(OrinReading),
  reviews: record({ count: number, average: optional(number) }),
  createdAt: moment,
  version: number,
});
export type Application = Infer<typeof Application>;

export const titleOf = ({ title, person, speakerName }: Pick<Application, "title" | "person" | "speakerName">) =>
  title || person?.name || speakerName;

/** Whether it still waits for a decision, whatever the server calls that. */
export const isUndecided = ({ status }: Pick<Application, "status">): boolean => !/^(accepted|rejected)$/.test(status);

/** Talks that people propose, and acts who would like to perform. */
export const applications = collection({
  path: "applications",
  kind: "conference_proposal",
  follows: ["conference_proposal"],
  of: Application,
  toBody: ({ id: _, version: __, person: _person, orin: _orin, reviews: _reviews, createdAt: _at, ...proposal }) =>
    toServerBody(proposal),
  label: "eventManagement:records.application",
  errors: "eventApplications",
  nameOf: titleOf,
});

const Review = record({
  reviewerId: text,
  name: text,
  score: number,
  comment: text,
  at: moment,
  /** "link" for somebody outside the team. */
  via: text,
  changed: flag,
});

const Reviews = record({
  mine: optional(record({ score: number, comment: text })),
  count: number,
  average: optional(number),
  /** Between the highest score and the lowest, once there are two. */
  spread: optional(number),
  list: list(Review),
});
type Reviews = Infer<typeof Reviews>;

const HistoryEntry = record({
  id,
  kind: text,
  to: optional(text),
  actorKind: textOr("system"),
  actorName: text,
  at: moment,
  reason: text,
});
export type HistoryEntry = Infer<typeof HistoryEntry>;

const CfpApplication = record({
  ...Application.fields,
  speakerPhone: text,
  answers: list(record({ question: text, answer: text })),
  reviews: Reviews,
  /** What accepting it has made. */
  made: record({
    talentBookingId: optional(text),
    offerId: optional(text),
    programmingItemId: optional(text),
    advanceId: optional(text),
  }),
  /** What accepting it hasn't made yet. */
  missing: list(text),
  history: list(HistoryEntry),
});
export type CfpApplication = Infer<typeof CfpApplication>;

/** Whether the event has something that accepting it once made. */
export const hasMade = ({ made }: CfpApplication): boolean => Object.values(made).some(Boolean);

export const applicationsPath = (eventId: string): string => `event/${eventId}/applications`;

export const applicationQuery = (eventId: string, applicationId: string) => ({
  ...recordQuery({ path: `${applicationsPath(eventId)}/${applicationId}`, of: CfpApplication }),
  meta: { follows: [applications.kind] },
});

const Reviewer = record({
  id,
  name: text,
  email: text,
  /** How many of the open applications they have scored. */
  scored: number,
  open: number,
  /** Theirs alone; null while none works. */
  link: optional(record({ endsAt: optional(text), openedAt: optional(text) })),
});
export type Reviewer = Infer<typeof Reviewer>;

export const ReviewSettings = record({ guide: text, hideNames: flag, version: number });
export type ReviewSettings = Infer<typeof ReviewSettings>;

const ReviewSetup = record({
  settings: ReviewSettings,
  /** The event's forms whose answers become applications. */
  forms: list(record({ id, title: text, url: text, answers: number })),
  reviewers: list(Reviewer),
});
export type ReviewSetup = Infer<typeof ReviewSetup>;

export const reviewSetupPath = (eventId: string): string => `event/${eventId}/application-review`;

export const reviewSetupQuery = (eventId: string) => ({
  ...recordQuery({ path: reviewSetupPath(eventId), of: ReviewSetup }),
  meta: { follows: ["application_reviewer", applications.kind] },
});
