import { HOUR } from "../clock.ts";
import { table } from "../table.ts";
import { toIso } from "../times.ts";
import { noNumber, noText, workspaceTable } from "../workspace/collection.ts";
import { seedApplications } from "./seed-applications.ts";

/** What people propose for an event: to perform, to talk, to hold a workshop. */
export const applicationFields = {
  /** "act", "talk", "workshop" or "panel". */
  kind: "talk",
  /** "submitted", "in_review", "accepted" or "rejected". */
  status: "submitted",
  title: "",
  abstract: "",
  person_name: "",
  person_email: noText,
  level: noText,
  requested_duration_minutes: noNumber,
  links: [] as string[],
  answers: [] as { question: string; answer: string }[],
};

export const applications = workspaceTable(applicationFields, seedApplications);

/** Whom an event asks to score them. */
export const applicationReviewers = workspaceTable({ name: "", email: noText }, () => [
  { id: "1", eventId: "101", name: "Maeve Corrigan", email: "maeve@northquay.example" },
]);

/** The event's choices for its reviewers. */
export const reviewSettings = workspaceTable({ guide: noText, hide_names: false }, () => [
  {
    id: "1",
    eventId: "101",
    guide: "We look for voices that haven't played here before.\nScore the idea, not the paperwork.",
  },
]);

/** Each reviewer's one score of an application. */
export interface ApplicationReview {
  /** "application/reviewer" */
  id: string;
  applicationId: string;
  reviewerId: string;
  name: string;
  score: number;
  comment: string | null;
  at: string;
  /** "link", or "team" for somebody who is signed in. */
  via: string;
  changed: boolean;
}

export const applicationReviews = table<ApplicationReview>((world) => {
  const at = toIso(world.startedAt.getTime() - HOUR);
  const own = { reviewerId: "1", name: "Maeve Corrigan", comment: null, at, via: "link", changed: false };
  return [
    { ...own, id: "2/1", applicationId: "2", score: 4 },
    { ...own, id: "5/1", applicationId: "5", score: 2 },
  ];
});
