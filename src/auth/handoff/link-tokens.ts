// The one-time tokens of links that have a page of their own.
import { LINK_TOKEN, readFragment, replaceAddress, takeFromFragment, type PageAddress } from "./fragment";
import { tabToken } from "./tab-token";

export const ENROLLMENT_PATH = "/passkeys/add";
export const RESET_PATH = "/reset-password";

export const enrollmentToken = tabToken("passkey-enrollment:token");
export const desktopRequest = tabToken("desktop-sign-in:request");
/** The whole query of a password reset link. */
export const resetLinkQuery = tabToken("password-reset:query");
const claimCode = tabToken("venue-claim:code");

/**
 * Does nothing unless the path and the fragment both fit, so a reload after the address was
 * stripped leaves the kept token as it is.
 */
export function captureEnrollmentHash(): void {
  const token = readFragment(location.hash).get("enrollment");
  if (location.pathname !== ENROLLMENT_PATH || token === null) return;
  // A value that fails the pattern is kept as the empty text, which also forgets a token held from
  // an earlier link.
  enrollmentToken.keep(LINK_TOKEN.test(token) ? token : "");
  replaceAddress(location.pathname + location.search);
}

export function captureDesktopRequest(): void {
  const request = location.pathname.startsWith("/desktop-sign-in/") ? takeFromFragment("request") : null;
  if (request !== null) desktopRequest.keep(request);
}

export function captureResetLink(): void {
  // Without a query there is nothing to take, and the query kept before stays.
  if (location.pathname !== RESET_PATH || !location.search) return;
  resetLinkQuery.keep(location.search);
  replaceAddress(RESET_PATH);
}

/**
 * With no claim in the fragment the kept code is untouched and the result is empty; a malformed
 * claim empties the kept code too.
 */
export function captureClaimCode(address?: PageAddress): string {
  const given = takeFromFragment("claim", address)?.trim();
  if (given === undefined) return "";
  const code = LINK_TOKEN.test(given) ? given : "";
  claimCode.keep(code);
  return code;
}

export const readClaimCode = claimCode.read;
export const clearClaimCode = (): void => claimCode.keep("");
