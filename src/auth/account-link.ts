// How the window of an outside service's connection tells the page that opened it what came of it.
import { browserStorage } from "@/kit/browser/stored";

const ERROR_KEY = "errorMessage";
const ATTACHED_KEY = "accountAttached";
const STRIPE_KEY = "stripeConnectOutcome";

function fromBase64(text: string): string {
  try {
    // An unescaped "+" arrives as a space.
    return new TextDecoder().decode(Uint8Array.from(atob(text.replaceAll(" ", "+")), (byte) => byte.charCodeAt(0)));
  } catch {
    return text;
  }
}

/** Leaves the result that a callback's query carries; says whether it carried any. */
export function leaveAccountLinkResult(search: string): boolean {
  const query = new URLSearchParams(search);
  const [error, state, stripe] = ["error_message", "state", "stripe_connect"].map((name) => query.get(name));
  if (stripe) browserStorage.write(STRIPE_KEY, stripe);
  if (error && !browserStorage.read(ERROR_KEY)) browserStorage.write(ERROR_KEY, fromBase64(error));
  else if (state === "accountAttached") browserStorage.write(ATTACHED_KEY, "true");
  return !!(error || state || stripe);
}

/** How Stripe's onboarding ended, once. */
export function takeStripeOutcome(): string | null {
  const outcome = browserStorage.read(STRIPE_KEY);
  browserStorage.remove(STRIPE_KEY);
  return outcome;
}

/** The result that was left, once. */
export function takeAccountLinkResult(): { errorMessage: string | null; accountAttached: boolean } {
  const result = { errorMessage: browserStorage.read(ERROR_KEY), accountAttached: !!browserStorage.read(ATTACHED_KEY) };
  browserStorage.remove(ERROR_KEY);
  browserStorage.remove(ATTACHED_KEY);
  return result;
}
