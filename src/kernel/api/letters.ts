import { digestOf } from "@/kit/values/digest";
import { isPassingFailure, tellsOfEarlierTry } from "./failures";
import { readRecord, readText } from "./loose-values";
import { unsettledWrites } from "./unsettled-writes";

/** What mustn't happen twice, for as long as the server may be at work on it. */
export const unanswered = unsettledWrites("ksr_unanswered_writes", 10 * 60_000);

export const unansweredKey = (id: string): string | undefined => readText(readRecord(unanswered.look()[id]).key);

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
 * it takes its earlier key. Where the same content may be meant twice, its write has `once`.
 */
export function keepLetter(path: string, headers: Headers, body: unknown) {
  const key = headers.get("Idempotency-Key");
  if (!key || typeof (body ?? "") !== "string" || !LETTERS.test(`/${path}`)) return undefined;
  const id = digestOf(`${path} ${body}`);
  const earlier = unansweredKey(id);
  if (earlier) headers.set("Idempotency-Key", earlier);
  unanswered.keep(id, { key: earlier ?? key });
  return {
    isSentAgain: !!earlier,
    settle(failure?: unknown) {
      if (!failure || (!isPassingFailure(failure) && (!earlier || tellsOfEarlierTry(failure)))) unanswered.forget(id);
    },
  };
}
