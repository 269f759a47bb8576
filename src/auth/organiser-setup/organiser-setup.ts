import { flag, id, optional, record, text, type Infer } from "@/kernel/api/record";

/** The event that was started before its organiser had an account. */
const SetupDraft = record({
  status: text,
  /** Set once the draft has become an event. */
  eventId: optional(id),
  displayName: text,
  /** "YYYY-MM-DD" */
  startDate: text,
  startTime: text,
  venueName: text,
  city: text,
});
export type SetupDraft = Infer<typeof SetupDraft>;

export const OrganiserSetup = record({
  /** Whom it was prepared for, masked. */
  email: text,
  brandName: text,
  /** Somebody else is signed in. */
  isOtherAccount: flag,
  draft: optional(SetupDraft),
});
export type OrganiserSetup = Infer<typeof OrganiserSetup>;

export const canMoveDraft = ({ status, eventId }: SetupDraft): boolean =>
  !eventId && ["open", "claimed"].includes(status);
