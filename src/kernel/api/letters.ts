import { digestOf } from "@/kit/values/digest";
import { settlesEarlierTry } from "./failures";
import { newRequestKey } from "./request-key";
import { unsettledWrites } from "./unsettled-writes";

/** Letters without an answer. Once something else was written, the same words may tell of another state. */
export const unansweredLetters = unsettledWrites("ksr_unanswered_letters");

/** By these, somebody gets an email or a text. */
const LETTERS = new RegExp(
  `/(${[
    "(re)?send(-[a-z-]+)?",
    "remind(er)?|reply|request|still-coming|summaries|returning|awards|support/threads/[^/]+/notes",
    "(team-)?invitations|reserved-seat|reviewers|(booth-)?staff|offers|volunteering/links",
    "(people|reviewers)/[^/]+/link|approver-links/[^/]+|dispatch-driver",
  ].join("|")})/?$`,
);

/**
 * Whoever sends a letter again because its answer was lost, also after a reload or in another tab, sends the same one:
 * it takes its earlier key, until a later write is through. Where money or tickets are given away, that is too soon: such
 * a write has `once` (useWrite). What `tells` of something that a colleague has changed since is another letter.
 */
export function keepLetter(path: string, headers: Headers, body: unknown, tells?: unknown) {
  const key = headers.get("Idempotency-Key");
  if (!key || typeof (body ?? "") !== "string" || !LETTERS.test(`/${path}`)) return undefined;
  const id = digestOf(`${path} ${body} ${JSON.stringify(tells)}`);
  const earlier = unansweredLetters.keyOf(id);
  // The form that sends it gives the same key for the same input.
  const own = earlier ?? (tells ? newRequestKey() : key);
  headers.set("Idempotency-Key", own);
  unansweredLetters.keep(id, { key: own });
  return {
    isSentAgain: !!earlier,
    settle(failure?: unknown) {
      if (!failure || settlesEarlierTry(failure, !!earlier)) unansweredLetters.forget(id);
    },
  };
}
