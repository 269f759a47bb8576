// How the window of an outside service's connection tells the page that opened it what came of it.
import { browserStorage } from "@/kit/browser/stored";

const ERROR_KEY = "errorMessage";
const ATTACHED_KEY = "accountAttached";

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
  const [error, state] = [query.get("error_message"), query.get("state")];
  if (error && !browserStorage.read(ERROR_KEY)) browserStorage.write(ERROR_KEY, fromBase64(error));
  else if (state === "accountAttached") browserStorage.write(ATTACHED_KEY, "true");
  return !!(error || state);
}

/** The result that was left, once. */
export function takeAccountLinkResult(): { errorMessage: string | null; accountAttached: boolean } {
  const result = { errorMessage: browserStorage.read(ERROR_KEY), accountAttached: !!browserStorage.read(ATTACHED_KEY) };
  browserStorage.remove(ERROR_KEY);
  browserStorage.remove(ATTACHED_KEY);
  return result;
}
