// Imported before everything else: the router, crash reports and measurement never see an address with a token in it.
import { captureFragmentEmail } from "./fragment-email";
import { captureClaimCode, captureDesktopRequest, captureEnrollmentHash, captureResetLink } from "./link-tokens";
import { captureHandoffFromAddress } from "./setup-handoff";
import { captureSignupCompletionHandoff } from "./signup-completion";

function captureTokens(): void {
  captureClaimCode();
  captureDesktopRequest();
  captureEnrollmentHash();
  captureFragmentEmail();
  captureResetLink();
  captureHandoffFromAddress();
  captureSignupCompletionHandoff();
}

captureTokens();

// A link that differs from the open page only in its fragment starts no new page by itself.
window.addEventListener("hashchange", () => {
  const opened = location.href;
  captureTokens();
  if (location.href !== opened) location.reload();
});
