import { linkClient } from "@/kernel/api/api-client";
import { flag, id, list, number, optional, readSaved, record, text, type Infer } from "@/kernel/api/record";
import { textOr } from "@/kernel/api/fallback-fields";
import type { Attempt } from "@/kernel/form/useWrite";
import { Organiser } from "@/portals/OrganiserMark";
import { linkPath, tokenLinkQuery } from "@/portals/token-link";

const shift = { eventName: text, startsAt: text, endsAt: text, department: text, role: text, zone: text };
const needed = { notes: optional(text), skill: optional(text) };

const MyOffer = record({
  id,
  /** "offered", "accepted", "declined", "filled", "withdrawn" or "expired". */
  status: text,
  /** "accept" and "decline", while it can be answered. */
  allowedActions: list(text),
  needsAgeConfirmation: flag,
  minAge: optional(number),
  ...shift,
  ...needed,
});
export type MyOffer = Infer<typeof MyOffer>;

const MyPlace = record({
  assignmentId: id,
  /** "invited", "confirmed", "checked_in" or "checked_out". */
  status: textOr("confirmed"),
  /** "yes" and "no", while they can be said. */
  allowedActions: list(text),
  stillComing: record({ askedAt: optional(text), answer: optional(text) }),
  /** The shift as a file for calendars. */
  calendarUrl: text,
  ...shift,
  ...needed,
});
export type MyPlace = Infer<typeof MyPlace>;

const MyHours = record({
  assignmentId: id,
  state: textOr("waiting"),
  checkedIn: flag,
  totalMinutes: number,
  adjustmentMinutes: number,
  ...shift,
});
type MyHours = Infer<typeof MyHours>;

const AvailableDay = record({
  day: text,
  /** "" until they have said. */
  answer: text,
  /** "18:00", where they can't work all day. */
  from: text,
  to: text,
});
export type AvailableDay = Infer<typeof AvailableDay>;

const MyInduction = record({
  title: text,
  briefing: text,
  url: text,
  done: flag,
  /** "confirm_read" and "take_test". */
  allowedActions: list(text),
  test: optional(record({ questions: list(record({ question: text, choices: list(text) })), passMark: number })),
  lastTest: optional(record({ passed: flag, score: number })),
});
export type MyInduction = Infer<typeof MyInduction>;

const MyDocument = record({
  /** What it was asked for as; null for one that they gave by themselves. */
  requirementId: optional(id),
  title: text,
  /** "missing", "received", "accepted", "expired", "rejected" or "removed". */
  status: textOr("received"),
  filename: text,
  expiresOn: optional(text),
  rejectedReason: text,
});
export type MyDocument = Infer<typeof MyDocument>;

const MyEvent = record(
  {
    id,
    name: text,
    availability: record({ days: list(AvailableDay), note: text, version: number }),
    induction: optional(MyInduction),
    foodNeeds: optional(
      record({ needs: list(text), note: optional(text), answered: flag, fromApplication: flag, version: number }),
    ),
    /** They lead a team here, whose hours they approve. Null where only the hours themselves tell. */
    isLead: optional(flag),
  },
  { otherNames: { foodNeeds: "dietary" } },
);
export type MyEvent = Infer<typeof MyEvent>;

const MyShiftsPage = record({
  organiser: optional(Organiser),
  person: record({ firstName: text }),
  offers: list(MyOffer),
  places: list(MyPlace),
  /** All their shifts as one file for calendars. */
  calendarUrl: text,
  hours: list(MyHours),
  documents: list(MyDocument),
  events: list(MyEvent),
  /** Comes with the answer to a test. */
  testResult: optional(record({ passed: flag, score: number, passMark: number })),
});
export type MyShiftsPage = Infer<typeof MyShiftsPage>;

interface Availability {
  days: AvailableDay[];
  note: string;
  expected_version: number;
}

async function send(token: string, deed: string, body: object, attempt?: Attempt): Promise<MyShiftsPage | undefined> {
  const answer = await linkClient.post(`${linkPath("my-shifts", token)}/${deed}`, body, attempt);
  return readSaved(MyShiftsPage, answer, undefined);
}

/** The page of somebody who works on shifts. Each write answers with the whole page anew. */
export const myShiftsApi = {
  view: (token: string) => ({
    ...tokenLinkQuery({ kind: "my-shifts", token, of: MyShiftsPage, stoppedAs: "revoked" }),
    // Phones keep a page open for days, and a shift may have moved since.
    refetchOnWindowFocus: true,
  }),
  accept: (token: string, offerId: string, isAgeConfirmed: boolean, attempt?: Attempt) =>
    send(token, `offers/${offerId}/accept`, { age_confirmed: isAgeConfirmed }, attempt),
  decline: (token: string, offerId: string, attempt?: Attempt) => send(token, `offers/${offerId}/decline`, {}, attempt),
  answer: (token: string, assignmentId: string, answer: "yes" | "no", attempt?: Attempt) =>
    send(token, `places/${assignmentId}/answer`, { answer }, attempt),
  setAvailability: (token: string, eventId: string, availability: Availability, attempt?: Attempt) =>
    send(token, `events/${eventId}/availability`, availability, attempt),
};

export interface NewDocument {
  /** What was asked for; "" for another document, which then has its own title. */
  requirementId: string;
  title: string;
  expiresOn: string;
  file: File;
}

/** What people show and tell the team about themselves, through the same link. */
export const myStaffDocumentsApi = {
  addDocument(token: string, { requirementId, title, expiresOn, file }: NewDocument, attempt?: Attempt) {
    const form = new FormData();
    form.append("requirement_id", requirementId);
    form.append("title", title);
    form.append("expires_on", expiresOn);
    form.append("file", file);
    return send(token, "documents", form, attempt);
  },
  confirmInduction: (token: string, eventId: string, attempt?: Attempt) =>
    send(token, `events/${eventId}/induction`, {}, attempt),
  /** Each answer is the place of the chosen one. */
  takeTest: (token: string, eventId: string, answers: number[], attempt?: Attempt) =>
    send(token, `events/${eventId}/induction-test`, { answers }, attempt),
  setDietary: (
    token: string,
    eventId: string,
    needs: { no_needs: true } | { note: string },
    version: number,
    attempt?: Attempt,
  ) => send(token, `events/${eventId}/food-needs`, { ...needs, expected_version: version }, attempt),
};
