import { HOUR } from "../clock.ts";
import { refuseFields, Refusal } from "../answers.ts";
import { table } from "../table.ts";
import { toIso } from "../times.ts";
import { amend, noNumber, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import type { UserRow, World } from "../world.ts";
import { seedApplications } from "./seed-applications.ts";

interface HistoryEntry {
  id: number;
  /** "status_changed", "read" or "finished". */
  kind: string;
  /** Of a changed status. */
  to: string | null;
  /** "user", "reviewer", "orin" or "system". */
  actor_kind: string;
  actor_name: string | null;
  at: string;
  reason: string | null;
}

export interface OrinReading {
  /** "pending", "ready" or "failed". */
  status: string;
  score: number | null;
  summary: string;
  reasons: string[];
}

/** What people propose for an event: to perform, to talk, to hold a workshop. An act's speaker is whoever applied. */
export const applicationFields = {
  /** "act", "talk", "workshop" or "panel". */
  kind: "talk",
  /** "submitted", "in_review", "accepted" or "rejected". */
  status: "submitted",
  title: "",
  abstract: "",
  speaker_name: "",
  speaker_email: noText,
  speaker_phone: noText,
  speaker_bio: noText,
  speaker_headline: noText,
  speaker_company: noText,
  speaker_photo_url: noText,
  /** By what they lead to, such as "website". */
  speaker_links: {} as Record<string, string>,
  co_speakers: [] as string[],
  level: noText,
  requested_duration_minutes: noNumber,
  track: noText,
  tags: [] as string[],
  answers: [] as { question: string; answer: string }[],
};

export const applications = workspaceTable(
  {
    ...applicationFields,
    orin: null as OrinReading | null,
    /** The records that accepting it has made. */
    talent_booking_id: noNumber,
    offer_id: noNumber,
    programming_item_id: noNumber,
    advance_id: noNumber,
    history: [] as HistoryEntry[],
  },
  seedApplications,
);
export type ApplicationRow = ReturnType<ReturnType<typeof applications>["all"]>[number];

export const APPLICATION = "conference_proposal";
export const isOpen = ({ status }: ApplicationRow): boolean => /^(submitted|in_review)$/.test(status);

/** Whom an event asks to score them. */
export const applicationReviewers = workspaceTable({ name: "", email: noText }, () => [
  { id: "1", eventId: "101", name: "Maeve Corrigan", email: "maeve@northquay.example" },
]);
export type ReviewerRow = WorkspaceRow & { name: string; email: string | null };

/** The event's choices for its reviewers. */
export const reviewSettings = workspaceTable({ guide: noText, hide_names: false }, () => [
  {
    id: "1",
    eventId: "101",
    guide: "We look for voices that haven't played here before.\nScore the idea, not the paperwork.",
  },
]);

/** Each reviewer's one score of an application. */
interface ApplicationReview {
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

type Entry = Pick<HistoryEntry, "kind" | "actor_kind"> & Partial<HistoryEntry>;

export function withEntry(world: World, { history }: ApplicationRow, entry: Entry): Pick<ApplicationRow, "history"> {
  const fresh = { id: history.length + 1, to: null, actor_name: null, reason: null, at: toIso(world.now()) };
  return { history: [...history, { ...fresh, ...entry }] };
}

interface SentScore {
  score: number;
  comment?: string | null;
}

/** Keeps somebody's score in place of their last one. The first score of a new application moves it on. */
export function scoreApplication(
  world: World,
  row: ApplicationRow,
  by: Pick<ApplicationReview, "reviewerId" | "name" | "via">,
  { score, comment = null }: SentScore,
  user?: UserRow,
): void {
  if (!isOpen(row)) throw new Refusal(409, "This application takes no more scores", { code: "not_open" });
  refuseFields({ score: ![1, 2, 3, 4, 5].includes(score) && "Choose a score from 1 to 5" });
  const id = `${row.id}/${by.reviewerId}`;
  const changed = !!applicationReviews(world).find(id);
  applicationReviews(world).add({ ...by, id, applicationId: row.id, score, comment, at: toIso(world.now()), changed });
  const step = { kind: "status_changed", to: "in_review", actor_kind: "system" };
  const isNew = row.status === "submitted";
  amend<ApplicationRow>(
    world,
    APPLICATION,
    row,
    isNew ? { status: "in_review", ...withEntry(world, row, step) } : {},
    user,
  );
}
