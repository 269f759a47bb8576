// Strong customer authentication: the bank refuses a request until the user has proved who they are.
import { ClientError } from "@/kernel/api/api-client";
import { failureCode, failureDetails, failureStatus } from "@/kernel/api/failures";
import { readText } from "@/kernel/api/loose-values";
import { queryClient } from "@/kernel/cache/query-client";
import { eventQuery } from "@/kernel/events/event-query";
import { sectionOfPath } from "@/kernel/frame/navigation/page-info";
import { onUserChange } from "@/kernel/session/sign-out-steps";
import { appStore } from "@/kernel/store/store";
import { RequestCancelledError, ScaRetryError } from "./banking-errors";
import type { ScaActionSummary } from "./sca-summary";
import { showPrompt } from "./security/sca-prompts";

export interface ScaChallengeRequest {
  /** Empty where no request was refused, as on unlocking. */
  scaSessionCode: string;
  userEmail: string;
  signal?: AbortSignal;
  /** For reads: the token of a check passed a moment ago will do. */
  allowExistingToken?: boolean;
  actionSummary?: ScaActionSummary;
  /** The brand of the page's address, when left out. */
  brandId?: string;
  /** Verifies against this platform account instead of a brand. */
  platformAccountId?: string;
}

type ScaOptions = Omit<ScaChallengeRequest, "scaSessionCode" | "userEmail"> & {
  /** False for a refresh in the background, which ends as cancelled where the held token won't do. */
  mayPrompt?: boolean;
};

type Headers = Record<string, string>;

/** The bank's tokens last five minutes. */
const HELD_MS = 4.5 * 60_000;
const MAX_RUNS = 4;

const heldTokens = new Map<string, { token: string; until: number }>();
const waiting = new Set<{ isRead: boolean; cancel: () => void }>();
let line: Promise<unknown> = Promise.resolve();
let lastPromptId = 0;

export function brandOfPage(): string | undefined {
  const section = sectionOfPath(location.pathname);
  return section?.kind === "brand" ? section.itemId : undefined;
}

/** An event's pages are about its brand. */
function brandOfOpenEvent(): string | undefined {
  const section = sectionOfPath(location.pathname);
  return section?.kind === "event"
    ? queryClient.getQueryData(eventQuery(section.itemId).queryKey)?.owner.id
    : undefined;
}

/** By now the page is about another brand, where an answer of this one's bank would pass for one about that brand. */
export function isAwayFrom(brandId: string): boolean {
  const open = brandOfPage() ?? brandOfOpenEvent();
  return !!open && open !== brandId;
}

const holderOf = ({ brandId = brandOfPage(), platformAccountId }: ScaOptions) =>
  JSON.stringify([appStore.getState().auth.realUser?.id, platformAccountId ? { platformAccountId } : brandId]);

function heldToken(options: ScaOptions): string | undefined {
  const held = options.allowExistingToken ? heldTokens.get(holderOf(options)) : undefined;
  return held && held.until > Date.now() ? held.token : undefined;
}

/** On locking, and when the user goes: no token stays, and whoever waits for one is turned away. */
export function forgetSca(): void {
  heldTokens.clear();
  for (const { cancel } of waiting) cancel();
}

onUserChange(forgetSca);

/**
 * Asks the user to pass the check, one caller at a time, and gives the token for "x-sca-token". Rejects with
 * `RequestCancelledError` when it is closed, and with `ScaRetryError` after a first-time enrolment.
 */
export function requestSca({ signal, ...given }: ScaChallengeRequest): Promise<string> {
  const request = { ...given, brandId: given.brandId ?? brandOfPage() };
  const holder = holderOf(request);
  const { promise, resolve, reject } = deferred<string>();
  const entry = { isRead: !!request.allowExistingToken, cancel: () => reject(new RequestCancelledError()) };
  const settled = promise.catch(() => {}).then(leave);
  function leave() {
    waiting.delete(entry);
    signal?.removeEventListener("abort", entry.cancel);
  }
  waiting.add(entry);
  signal?.addEventListener("abort", entry.cancel);
  if (signal?.aborted) entry.cancel();

  async function ask() {
    // Lets a cancellation of a moment ago take effect.
    await Promise.race([settled, new Promise((done) => setTimeout(done))]);
    if (!waiting.has(entry)) return;
    const held = heldToken(request);
    if (held) return resolve(held);
    showPrompt({
      ...request,
      id: ++lastPromptId,
      resolve(token) {
        if (waiting.has(entry)) heldTokens.set(holder, { token, until: Date.now() + HELD_MS });
        resolve(token);
      },
      reject(failure) {
        reject(failure);
        // The reads of one page are one question: closing it doesn't bring up the next.
        if (entry.isRead && !(failure instanceof ScaRetryError))
          for (const other of waiting) if (other.isRead) other.cancel();
      },
    });
    await settled;
    showPrompt(undefined);
  }
  line = line.then(ask);
  return promise;
}

function deferred<Value>() {
  let settle!: { resolve: (value: Value) => void; reject: (failure: unknown) => void };
  const promise = new Promise<Value>((resolve, reject) => (settle = { resolve, reject }));
  return { promise, ...settle };
}

const PROMPT = { requestSca };
export const useScaPrompt = () => PROMPT;

export function scaChallengeFromError(failure: unknown) {
  if (failureStatus(failure) !== 403 || failureCode(failure) !== "SCA_REQUIRED") return null;
  const said = failureDetails(failure);
  const inHeader = failure instanceof ClientError ? failure.response?.headers.get("x-sca-session-code") : null;
  const scaSessionCode = readText(said.sca_session_code) || inHeader;
  return scaSessionCode ? { scaSessionCode, userEmail: readText(said.user_email) ?? "" } : null;
}

/** Runs a request, and again with the token whenever the bank asks for the check. */
export async function withScaRetry<Answer>(
  request: (headers: Headers) => Promise<Answer>,
  { mayPrompt = true, ...options }: ScaOptions = {},
): Promise<Answer> {
  let token = heldToken(options);
  for (let run = 1; ; run++) {
    if (options.signal?.aborted) throw new RequestCancelledError();
    try {
      return await request(token ? { "x-sca-token": token } : {});
    } catch (failure) {
      const challenge = scaChallengeFromError(failure);
      if (!challenge) throw failure;
      if (run === MAX_RUNS) throw new Error("SCA retry budget exhausted", { cause: failure });
      const holder = holderOf(options);
      if (token && heldTokens.get(holder)?.token === token) heldTokens.delete(holder);
      if (!mayPrompt && !heldToken(options)) throw new RequestCancelledError();
      token = await requestSca({ ...options, ...challenge }).catch((refusal: unknown) => {
        if (refusal instanceof ScaRetryError) return undefined;
        throw refusal;
      });
    }
  }
}
