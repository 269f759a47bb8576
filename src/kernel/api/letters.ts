import { digestOf } from "@/kit/values/digest";
import { settlesEarlierTry } from "./failures";
import { isVersionName } from "./loose-values";
import { newRequestKey } from "./request-key";
import { unsettledWrites } from "./unsettled-writes";

/** Letters without an answer. */
export const unansweredLetters = unsettledWrites("ksr_unanswered_letters");
let outdatedUntil = 0;

/** Once something was written, letters that lost their answer may tell of another state: they go out anew. */
export function forgetLetters(): void {
  unansweredLetters.forgetAll();
  outdatedUntil = Date.now();
}

/** Whether a letter that was tried then goes out anew, also from a page that still has its key. */
export const isForgotten = (triedAt: number): boolean => triedAt < outdatedUntil;

/**
 * Whoever sends a letter again because its answer was lost, also after a reload or in another tab, sends the same one:
 * it takes its earlier key, until a later write is through. Where money or tickets are given away, that is too soon: such
 * a write has `once` (useWrite). What `tells` of something that a colleague has changed since is another letter; the
 * record's version doesn't count then, which the letter itself may have raised.
 */
export function keepLetter(path: string, headers: Headers, body: unknown, tells?: unknown) {
  const key = headers.get("Idempotency-Key");
  if (!key || body instanceof FormData) return undefined;
  const content = JSON.stringify(body, (name, value) => (tells && isVersionName(name) ? undefined : value));
  const id = digestOf(`${path} ${content} ${JSON.stringify(tells)}`);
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
