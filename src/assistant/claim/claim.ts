/*
 * Sorts the failures of a claim into a wrong code, a final refusal and everything else, and picks
 * a translation key for each. It also boils the session cookie down to a short key, which React
 * reads again when the window regains focus or the page's visibility changes, so a session changed
 * elsewhere is noticed on return.
 */
import { useSyncExternalStore } from "react";
import { getCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { failureCode, failureStatus } from "@/kernel/api/failures";

export const CODE_LENGTH = 6;

export const isUserCode = (code: string): boolean => /^\d{6}$/.test(code);

const MESSAGES = new Map([
  ["invalid_user_code", "claim.codeWrong"],
  ["claim_unavailable", "claim.noLongerValid"],
  ["unrecognised_origin", "claim.wrongPlace"],
]);

/**
 * A failure without a status counts as 0, which isn't listed, so it never passes for a final
 * refusal.
 */
const isRefusal = (failure: unknown): boolean => [403, 404, 409, 422].includes(failureStatus(failure) ?? 0);

export const isWrongCode = (failure: unknown): boolean => failureCode(failure) === "invalid_user_code";

/** After it the attempt can't be approved any more. */
export const isFinalClaimRefusal = (failure: unknown): boolean => isRefusal(failure) && !isWrongCode(failure);

export const claimMessageKey = (failure: unknown): string =>
  MESSAGES.get(failureCode(failure) ?? "") ?? (isRefusal(failure) ? "claim.unknownRefusal" : "claim.genericFailure");

/** Tells sessions apart in a query's key without putting the session itself there. */
export function sessionFingerprint(): string {
  const cookie = getCookie(SESSION_COOKIE);
  if (!cookie) return "session-none";
  let hash = 5381;
  // `| 0` keeps the running hash within 32 bits, and `>>> 0` below drops the sign so that no minus
  // gets into the key. The cookie "a" gives 5381 * 33 + 97 = 177670, so "session-3t3a".
  for (let at = 0; at < cookie.length; at++) hash = ((hash << 5) + hash + cookie.charCodeAt(at)) | 0;
  return `session-${(hash >>> 0).toString(36)}`;
}

function onReturn(look: () => void): () => void {
  const watch = new AbortController();
  window.addEventListener("focus", look, { signal: watch.signal });
  document.addEventListener("visibilitychange", look, { signal: watch.signal });
  return () => watch.abort();
}

export const useSessionFingerprint = (): string => useSyncExternalStore(onReturn, sessionFingerprint);
