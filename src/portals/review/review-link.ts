/*
 * Reads a reviewer's page in slices and keeps them together as one page. reviewLinkQuery completes
 * the first slice to the length already on screen, readOn adds the next slice, and score posts one
 * score and puts the answered application in its place. readOn and score write nothing to the
 * cache themselves: they return the new page, built on what shownPage finds there.
 */
import { linkClient } from "@/kernel/api/api-client";
import {
  field,
  list,
  moment,
  number,
  optional,
  parse,
  readAnswer,
  readSaved,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { id } from "@/kernel/api/record";
import { readRecord } from "@/kernel/api/loose-values";
import { cursorIn } from "@/kernel/api/page";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import type { Attempt } from "@/kernel/form/useWrite";
import { Organiser } from "../OrganiserMark";
import type { OwnScore } from "../ScoreForm";
import { linkPath, tokenLinkQuery, type TokenLinkView } from "../token-link";

const ReviewedApplication = record({
  id,
  kind: text,
  title: text,
  /** Null where reviewers don't see who applies. */
  person: optional(record({ name: text })),
  summary: text,
  format: text,
  level: text,
  durationMinutes: optional(number),
  answers: list(record({ question: text, answer: text })),
  /** Where more can be read, seen or heard. */
  links: list(text),
  /** This reviewer's own score. */
  mine: optional(record({ score: number, comment: text })),
});
export type ReviewedApplication = Infer<typeof ReviewedApplication>;

const Counts = optional(record({ scored: number, open: number }));

const PageFields = record({
  organiser: optional(Organiser),
  event: record({ name: text, startsAt: moment }),
  reviewer: record({ firstName: text }),
  guide: text,
  counts: Counts,
  expiresAt: moment,
  applications: list(ReviewedApplication),
});
/**
 * PageFields doesn't name the cursor, so it is read separately from the same raw value and set
 * beside the parsed fields.
 */
const ReviewPage = field((value) => ({
  ...parse(PageFields, value),
  /** Of the next slice. */
  nextAfter: cursorIn(readRecord(value)),
}));
export type ReviewPage = Infer<typeof ReviewPage>;

async function readSlice(token: string, after: string | null, signal?: AbortSignal): Promise<ReviewPage> {
  const params = { after: after ?? undefined };
  return readAnswer(ReviewPage, await linkClient.get(linkPath("review", token), { params, signal }));
}

/**
 * Everything but the list comes from the newer slice, so nextAfter moves on and the counts are the
 * latest. An application that is already in the page keeps its place and its older content: a page
 * of 1, 2 and a slice of 2, 3 give 1, 2, 3.
 */
function withSlice(page: ReviewPage, slice: ReviewPage): ReviewPage {
  const known = new Set(page.applications.map((application) => application.id));
  const added = slice.applications.filter((application) => !known.has(application.id));
  return { ...slice, applications: [...page.applications, ...added] };
}

/** Answers with the page as it is by then, and its next slice. */
export async function readOn(token: string, page: ReviewPage): Promise<ReviewPage> {
  const slice = await readSlice(token, page.nextAfter);
  // The cache is asked only after the slice has arrived, so a change made to the page meanwhile
  // isn't lost. The page passed in serves only where no active one is cached.
  return withSlice(shownPage(token) ?? page, slice);
}

export const reviewLinkQuery = (token: string) =>
  tokenLinkQuery({
    kind: "review",
    token,
    of: ReviewPage,
    stoppedAs: "stopped",
    async complete(first, signal) {
      // Zero on a first load, so the loop below doesn't run and the first slice is the whole
      // answer.
      const shown = shownPage(token)?.applications.length ?? 0;
      let page = first;
      // With 22 applications on screen and slices of 10, this reads on at 10 and at 20 and stops
      // at 30. It also stops when there is no further cursor, as when applications have gone
      // since.
      while (page.nextAfter && page.applications.length < shown)
        page = withSlice(page, await readSlice(token, page.nextAfter, signal));
      return page;
    },
  });

function shownPage(token: string): ReviewPage | undefined {
  const view = queryClient.getQueryData<TokenLinkView<ReviewPage>>(keyOfPath(linkPath("review", token)));
  return view?.state === "active" ? view.page : undefined;
}

/** Answers with the page as it now is, where the server sends what was scored. */
export async function score(token: string, { id: scoredId }: ReviewedApplication, own: OwnScore, attempt: Attempt) {
  const path = `${linkPath("review", token)}/applications/${scoredId}/score`;
  // A comment of nothing but spaces is sent as null.
  const body = { score: own.score, comment: own.comment.trim() || null };
  const { application, counts } = readSaved(
    record({ application: optional(ReviewedApplication), counts: Counts }),
    await linkClient.post(path, body, attempt),
    { application: null, counts: null },
  );
  if (!application) return undefined;
  // Looked up after the post, so slices that were loaded while it ran are part of the result.
  const page = shownPage(token)!;
  const applications = page.applications.map((each) => (each.id === scoredId ? application : each));
  // Where the answer has no counts, the earlier ones stay.
  return { ...page, applications, counts: counts ?? page.counts };
}
