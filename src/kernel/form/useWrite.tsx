import { useRef, useState, type ReactNode } from "react";
import { ConfirmDialog } from "@/kit/dialogs/ConfirmDialog";
import type { ConfirmRequest } from "@/kit/dialogs/useConfirm";
import { digestOf } from "@/kit/values/digest";
import { failureMessage, failureStatus, failureText, fieldErrorsOf, isAbortError } from "../api/failures";
import { isNetworkFailure, isStillAtWork, isVersionConflict, mayBeDone, settlesEarlierTry } from "../api/failures";
import { transportErrorDetails, unclearOutcome } from "../api/failures";
import type { FailureTexts } from "../api/failures";
import { isForgotten, unansweredLetters } from "../api/letters";
import { readRecord } from "../api/loose-values";
import { newRequestKey, requestKeyHeader } from "../api/request-key";
import { awaitOwnChange, noteChange } from "../cache/freshness";
import { refresh } from "../cache/refresh";
import { askForAssistant } from "../desktop";
import { endDoubt, notifySuccess, wentThrough } from "../store/notices";
import "./list-values";
import { keyOfSameWish, triedNow, unanswered, wishOfEntry } from "./same-wish";
import { tellUnlessClaimed } from "./untold-failures";

/** One try of a write and its retries. It fits the HTTP client's options: `apiClient.post(path, body, attempt)`. */
export interface Attempt {
  key: string;
  headers: Record<string, string>;
  isLetter?: boolean;
}

type RefreshTarget = Parameters<typeof refresh>[0];

export interface WriteOptions<Input, Answer> {
  write: (input: Input, attempt: Attempt) => Promise<Answer>;
  /** What is read again afterwards, and also when nobody knows whether the write went through. */
  refreshes?: RefreshTarget | ((input: Input) => RefreshTarget);
  /** The toast. */
  success?: string | ((answer: Answer, input: Input) => string | undefined);
  /**
   * A text for a failure that brings no words of its own. Or words by the server's code or by status, which go before
   * all others; `otherwise` among them is such a text. Or a function, which gives either, or words that go before the
   * server's.
   */
  failure?: string | FailureTexts | ((failure: unknown, input: Input) => string | FailureTexts | undefined);
  /** In place of the usual words where no answer came, and nobody knows whether the write went through. */
  unclear?: string;
  /**
   * For what mustn't happen twice: all that makes two writes the same, with what they go by, such as what somebody has
   * already. One whose answer was lost is then known again once its dialog was closed, to look whether it went through.
   * Only letters that somebody types need it.
   */
  once?: (input: Input) => unknown;
  /** Somebody gets an email or a text by it, and that is what it is for (api/letters.ts). */
  isLetter?: boolean;
  /** Asked first, in `dialog`. */
  confirm?: ConfirmRequest | ((input: Input) => ConfirmRequest | undefined);
  /** Runs before the refresh: the place to leave the page of what was deleted. */
  onSuccess?: (answer: Answer, input: Input) => unknown;
}

export interface Write<Input, Answer> {
  /** Rejects on a failure, and with an AbortError when the user declines. A form shows the failure, else a toast does. */
  (input: Input): Promise<Answer>;
  /** The same for a button, which has no use for the outcome. */
  start: (input: Input) => void;
  isPending: boolean;
  /** What is being written, to tell which row is busy. */
  pendingInput: Input | undefined;
  /** The screen places it where the write has `confirm`. */
  dialog: ReactNode;
}

/** All that are on their way, until what they have changed was read again. */
export const ownWrites = new Set<Promise<unknown>>();

/** A slow refresh doesn't hold back the news that the write is done. */
const REFRESH_WAIT_MS = 2000;
/** How long forms wait for lists that tell what became of a lost answer: the line may be dead. */
export const LOST_ANSWER_WAIT_MS = 15_000;

/** For lists that are read again after a change: nobody waits long for them before they hear that it is through. */
export const notLongerThanUsual = <Answer,>(
  reading: Promise<Answer>,
  ms = REFRESH_WAIT_MS,
): Promise<Answer | undefined> =>
  Promise.race([reading, new Promise<undefined>((resolve) => setTimeout(() => resolve(undefined), ms))]);

/**
 * How long lists may take after a write that begins now: on a slow line, about as long as the write. Whoever went on before
 * they are there would see their change undone, and what they do next would be refused as if somebody else had made it.
 */
function patienceFromNow(): () => number {
  const start = Date.now();
  return () => Math.min(Math.max(REFRESH_WAIT_MS, 2 * (Date.now() - start)), 10_000);
}

/** Tells one input from another, also where it holds files. */
export const fingerprint = (input: unknown): string =>
  JSON.stringify([input], (_, value: unknown) => {
    if (value instanceof File) return [value.name, value.size, value.lastModified];
    return value instanceof FormData || value instanceof Set || value instanceof Map ? [...value] : value;
  });

/** Whether the server may refuse for what a record has become, such as a choice that a colleague has taken away. */
const isOutdated = (failure: unknown): boolean => [404, 409, 422].includes(failureStatus(failure) ?? 0);

/**
 * Every change on the server. The same input is sent once at a time. After a lost answer it keeps its key, until its
 * outcome is known or a later write is through: after that it is a new wish, as when a switch is set back and forth.
 */
export function useWrite<Input = void, Answer = unknown>(options: WriteOptions<Input, Answer>): Write<Input, Answer> {
  const { write, refreshes, success, failure: ownWords, unclear, once, isLetter, confirm, onSuccess } = options;
  const keys = useRef(new Map<string, ReturnType<typeof triedNow>>());
  const running = useRef(new Map<string, Promise<Answer>>());
  const [pending, setPending] = useState<{ input: Input }[]>([]);
  // Notes what other tabs are still at: their answers aren't seen here.
  useState(() => [unanswered, unansweredLetters].map(({ look }) => look()));
  const [question, setQuestion] = useState<ConfirmRequest & { onResolve: (isConfirmed: boolean) => void }>();

  const readAgain = async (input: Input): Promise<true> => {
    if (refreshes) await refresh(typeof refreshes === "function" ? refreshes(input) : refreshes);
    return true;
  };

  async function refreshed(input: Input, patience: number): Promise<void> {
    const reading = readAgain(input);
    if (!(await notLongerThanUsual(reading, patience))) awaitOwnChange(reading);
  }

  function wordsFor(failure: unknown, input: Input, isSentAgain: boolean): string {
    // Its own words tell of another 409, such as a colleague's change.
    if (isSentAgain && isStillAtWork(failure)) return failureMessage(failure, unclear ?? transportErrorDetails.unclear);
    const own = typeof ownWords === "function" ? ownWords(failure, input) : ownWords;
    const texts = typeof own === "object" ? own : {};
    const named = failureText(failure, texts);
    if (named) return named;
    const doubt = unclearOutcome(failure);
    if (doubt) return unclear ?? doubt;
    if (typeof ownWords === "function" && typeof own === "string" && !isNetworkFailure(failure)) return own;
    const [ofField] = Object.values(fieldErrorsOf(failure) ?? {});
    return ofField ?? failureMessage(failure, typeof own === "string" ? own : texts.otherwise);
  }

  async function send(input: Input, print: string): Promise<Answer> {
    const tried = keys.current.get(print);
    if (isLetter && tried && isForgotten(tried.triedAt)) {
      keys.current.delete(print);
      endDoubt(tried.key);
    }
    const unsettled = [...keys.current.keys()];
    const wish = once ? digestOf(fingerprint(once(input))) : wishOfEntry(print);
    const earlier = keyOfSameWish(keys.current.get(print)) ?? (wish && unanswered.keyOf(wish));
    const key = earlier || newRequestKey();
    if (wish) unanswered.keep(wish, { key });
    const patience = patienceFromNow();
    let answer: Answer;
    try {
      answer = await write(input, { key, headers: requestKeyHeader(key), isLetter });
    } catch (failure) {
      keys.current.set(print, triedNow(key));
      if (isAbortError(failure)) throw failure;
      if (settlesEarlierTry(failure, !!earlier)) {
        keys.current.delete(print);
        endDoubt(key);
        if (wish) unanswered.forget(wish);
      }
      if (isVersionConflict(failure)) await refreshed(input, patience());
      else if (mayBeDone(failure)) awaitOwnChange(notLongerThanUsual(readAgain(input), LOST_ANSWER_WAIT_MS));
      // What somebody else has changed or removed meanwhile is no longer as the lists show it.
      else if (isOutdated(failure)) void readAgain(input);
      tellUnlessClaimed(failure, wordsFor(failure, input, !!earlier || !!readRecord(failure).isSentAgain), key);
      throw failure;
    } finally {
      noteChange();
    }
    wentThrough(key);
    for (const each of unsettled) {
      endDoubt(keys.current.get(each)?.key ?? "");
      keys.current.delete(each);
    }
    if (wish) unanswered.forget(wish);
    await onSuccess?.(answer, input);
    await refreshed(input, patience());
    const news = typeof success === "function" ? success(answer, input) : success;
    if (news) notifySuccess(news);
    return answer;
  }

  async function askAndSend(input: Input, print: string): Promise<Answer> {
    const request = typeof confirm === "function" ? confirm(input) : confirm;
    const entry = { input };
    try {
      if (request && !(await new Promise((onResolve) => setQuestion({ ...request, onResolve }))))
        throw new DOMException("The user declined.", "AbortError");
      if (window.__ksMayChange) await askForAssistant();
      setPending((all) => [...all, entry]);
      const sending = send(input, print);
      ownWrites.add(sending);
      return await sending.finally(() => ownWrites.delete(sending));
    } finally {
      setPending((all) => all.filter((each) => each !== entry));
      if (request) setQuestion(undefined);
    }
  }

  function run(input: Input): Promise<Answer> {
    const print = fingerprint(input);
    const outcome = running.current.get(print) ?? askAndSend(input, print).finally(() => running.current.delete(print));
    running.current.set(print, outcome);
    // The user hears of a failure in any case, so a caller need not catch it.
    outcome.catch(() => {});
    return outcome;
  }

  const isPending = pending.length > 0;
  // oxlint-disable-next-line react/refs -- `run` is only handed on
  return Object.assign(run, {
    start: (input: Input) => void run(input),
    isPending,
    pendingInput: pending.at(-1)?.input,
    dialog: question && <ConfirmDialog {...question} isOpen isLoading={isPending} />,
  });
}
