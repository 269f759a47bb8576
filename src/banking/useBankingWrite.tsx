import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { ClientError } from "@/kernel/api/api-client";
import { failureMessage, failureStatus, failureText, isAbortError } from "@/kernel/api/failures";
import { isStillAtWork, unclearOutcome } from "@/kernel/api/failures";
import { readRecord } from "@/kernel/api/loose-values";
import { UnreadableAnswer } from "@/kernel/api/record";
import { brandQuery } from "@/kernel/brands/brand-service";
import { queryClient } from "@/kernel/cache/query-client";
import { forgetKeptInMemory } from "@/kernel/form/KeptInMemory";
import { timeOf } from "@/kernel/format/dates";
import { getFormat } from "@/kernel/format/useFormat";
import { notifyFailedWrite, notifySuccess } from "@/kernel/store/notices";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { labelled } from "@/kit/values/labelled";
import { isRequestIdReused, isRetryableFailure, RequestCancelledError } from "./banking-errors";
import { bankingKeys } from "./banking-keys";
import { allowPrompt } from "./requests/banking-reads";
import { announceAgain, clearPendingRequest, fingerprintOf, hasPendingRequest } from "./requests/request-ids";
import {
  isOfEarlierTry,
  loadPendingRequest,
  pendingKeysOf,
  savePendingRequest,
  startRequest,
} from "./requests/request-ids";
import type { RequestIdentity } from "./requests/request-ids";
import { isAwayFrom, scaChallengeFromError, withScaRetry } from "./sca";
import type { ScaActionSummary } from "./sca-summary";
import { useBrandWrite, type BrandWriteOptions } from "./requests/useBrandWrite";

/** It fits the HTTP client's options: `apiClient.post(path, { ...body, request_id: attempt.requestId }, attempt)`. */
export interface BankingAttempt {
  headers: Record<string, string>;
  /** Empty unless the write `creates`. */
  requestId: string;
}

export interface BankingWriteOptions<Input, Answer> extends Omit<BrandWriteOptions<Input, Answer>, "write"> {
  write: (input: Input, attempt: BankingAttempt) => Promise<Answer>;
  /** Refuses what a colleague has changed. It looks again after the security check, which may take minutes. */
  checkFirst?: (input: Input) => Promise<void>;
  /** What the security check says is being approved, should the bank ask for it. */
  summary?: (input: Input) => ScaActionSummary | undefined;
  /** For a create: the prefix of its request ids, such as "transfer". */
  creates?: string;
  /** What makes two inputs the same create, where that isn't the whole input: leave out a quote's id, add a record's. */
  identity?: (input: Input) => unknown;
  /** When the bank made what a create answers. If an earlier try had made it already, the user is told. */
  madeAt?: (answer: Answer) => string;
  platformAccountId?: string;
}

const wasSent = (failure: unknown) => !readRecord(failure).isUnsent;

/** The request went out, and nobody knows what became of it. */
const leavesUnclear = (failure: unknown) =>
  failure instanceof UnreadableAnswer ||
  (failure instanceof ClientError && isRetryableFailure(failure) && wasSent(failure));

/** The bank has looked at the request itself, so an earlier try with its id has created nothing. */
const isFinalRefusal = (failure: unknown) =>
  wasSent(failure) && [400, 404, 409, 422].includes(failureStatus(failure) ?? 0);

/** Payments, batches and conversions: whoever has gone on must still hear that one of them failed. */
const MOVES_MONEY = /^(send|approve|cancel|convert|confirm)/;

/**
 * `useBrandWrite` for the bank: it passes the security check, gives a create one request id until its outcome is known,
 * over reloads too, and by default reads all of the brand's banking again.
 */
export function useBankingWrite<Input = void, Answer = unknown>(options: BankingWriteOptions<Input, Answer>) {
  const { brandId, write, summary, creates, identity, madeAt, platformAccountId, failure: ownWords } = options;
  const { t } = useTranslation("vaultSca");
  const pendingKey = `${creates}.${brandId}`;
  const identities = useRef(new Map<string, RequestIdentity>());
  const [unclear, setUnclear] = useState<{ input?: Input } | undefined>(() =>
    creates && hasPendingRequest(pendingKey) ? {} : undefined,
  );
  const life = useRef<AbortSignal>(undefined);
  useEffect(() => {
    const mounted = new AbortController();
    life.current = mounted.signal;
    return () => mounted.abort();
  }, []);

  async function checkAndSend(input: Input, request: () => Promise<Answer>) {
    // One that this page may have sent already is only looked for.
    if (!unclear || !("input" in unclear)) await options.checkFirst?.(input);
    return request();
  }

  // The signal ends the check when the screen goes. A request that has left is never cut off.
  const send = (input: Input, request: (headers: Record<string, string>) => Promise<Answer>) =>
    withScaRetry((headers) => checkAndSend(input, () => request(headers)), {
      brandId,
      platformAccountId,
      signal: life.current,
      actionSummary: summary?.(input),
    });

  async function create(input: Input, prefix: string): Promise<Answer> {
    const fingerprint = fingerprintOf(brandId, identity ? identity(input) : input);
    const keys = pendingKeysOf(prefix, brandId, fingerprint);
    const earlier = identities.current.get(fingerprint) ?? loadPendingRequest(keys[0], fingerprint);
    const request = earlier ?? startRequest(fingerprint, prefix);
    identities.current.set(fingerprint, request);
    function forgetPending() {
      for (const key of keys) if (loadPendingRequest(key, fingerprint)) clearPendingRequest(key);
    }
    function settle() {
      identities.current.delete(fingerprint);
      forgetPending();
      setUnclear(undefined);
    }
    async function sendPending(headers: Record<string, string>) {
      for (const key of keys) savePendingRequest(key, request);
      try {
        return await write(input, { headers, requestId: request.requestId });
      } catch (failure) {
        // While the security check is open, nothing is on its way that a reload or another tab could ask about.
        if (!earlier && scaChallengeFromError(failure)) forgetPending();
        throw failure;
      }
    }
    try {
      const answer = await send(input, sendPending);
      settle();
      // The lock may have taken the page meanwhile, which would offer the same to be sent again.
      forgetKeptInMemory();
      const made = earlier && madeAt ? timeOf(madeAt(answer)) : NaN;
      if (earlier && isOfEarlierTry(earlier, made))
        notifySuccess(t("request.madeEarlier", { date: getFormat().moment(new Date(made)) }));
      return answer;
    } catch (failure) {
      if (leavesUnclear(failure) || (earlier && isStillAtWork(failure))) setUnclear({ input });
      else if (!earlier || isFinalRefusal(failure) || isRequestIdReused(failure)) settle();
      // The user closed the security check.
      if (!earlier && isAbortError(failure)) announceAgain(prefix, request);
      throw failure;
    }
  }

  function wordsFor(failure: unknown, input: Input) {
    if (creates && leavesUnclear(failure)) return t("request.unclear");
    if (unclear && isStillAtWork(failure)) return { otherwise: t("request.unclear") };
    const own = typeof ownWords === "function" ? ownWords(failure, input) : ownWords;
    const texts = typeof own === "object" ? own : typeof ownWords === "string" ? { otherwise: ownWords } : undefined;
    const said = texts ? failureText(failure, texts) : own;
    return said ?? (isRequestIdReused(failure) ? t("request.reused") : texts);
  }

  async function failElsewhere(failure: unknown, input: Input, key: string): Promise<never> {
    if (!isAbortError(failure) && MOVES_MONEY.test(summary?.(input)?.kind ?? "")) {
      const words = wordsFor(failure, input);
      const said = typeof words === "string" ? words : failureMessage(failure, words?.otherwise);
      const brand = await queryClient.ensureQueryData(brandQuery(brandId)).catch(() => undefined);
      notifyFailedWrite(failure, labelled(brand?.displayName, unclearOutcome(failure) ?? said), key);
    }
    throw new RequestCancelledError();
  }

  const run = useBrandWrite<Input, Answer>({
    refreshes: { queryKey: bankingKeys.root(brandId) },
    unclear: creates && t("request.unclear"),
    ...options,
    write: (input, { key, headers }) =>
      (creates
        ? create(input, creates)
        : send(input, (ofCheck) => write(input, { headers: { ...headers, ...ofCheck }, requestId: "" }))
      ).catch((failure: unknown) => {
        if (isAwayFrom(brandId)) return failElsewhere(failure, input, key);
        throw failure;
      }),
    onSuccess(answer, input) {
      allowPrompt(bankingKeys.root(brandId));
      return life.current?.aborted ? undefined : options.onSuccess?.(answer, input);
    },
    failure: wordsFor,
  });

  const sendAgain = unclear && "input" in unclear ? () => run(unclear.input as Input) : undefined;
  return Object.assign(run, {
    dialog: (
      <>
        {run.dialog}
        {run.isPending && (run.dialog || summary) && <SendingGuard />}
      </>
    ),
    /** The last create may or may not have been carried out, in this page or before a reload. */
    isUnclear: !!unclear,
    /** Sends that create again under its id. After a reload its input is gone, and the user enters it again. */
    checkAgain: sendAgain,
  });
}

/** Whoever leaves would end the security check, and with it the write. A form's dialog asks by itself. */
function SendingGuard() {
  const { t } = useTranslation();
  return (
    <RouteLeavingGuard
      isInDialog
      header={t("stillSendingTitle")}
      content={t("stillSendingMessage")}
      routerWillLeave={() => false}
    />
  );
}
