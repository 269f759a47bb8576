// The token by which a landing page learns that its visitor went on to create a brand.
import { isObject } from "@/kernel/api/loose-values";
import { guardedStorage, type StoragePlace } from "@/kit/browser/stored";
import { HEX_TOKEN, takeFromFragment, type PageAddress } from "./fragment";

interface SignupCompletionHandoff {
  token: string;
  expires_at: number;
}

const KEY = "kestruneSignupCompletionHandoff";
const LIFETIME_MS = 7_200_000;

let inMemory: SignupCompletionHandoff | undefined;

function valid(record: unknown, now: number): SignupCompletionHandoff | undefined {
  if (!isObject(record)) return undefined;
  const { token, expires_at } = record;
  const isGood = typeof token === "string" && typeof expires_at === "number" && HEX_TOKEN.test(token);
  // The upper bound refuses a stored expiry later than a new token could have. With now at
  // 1,000,000, expires_at must be above 1,000,000 and at most 8,200,000.
  return isGood && expires_at > now && expires_at <= now + LIFETIME_MS ? { token, expires_at } : undefined;
}

/**
 * The default is named inside the callback because merely touching sessionStorage can throw where
 * the browser refuses storage.
 */
const storeOf = (storage?: StoragePlace) => guardedStorage(() => storage ?? sessionStorage);

/** Takes a new token out of the address; gives the current one, or the empty text. */
export function captureSignupCompletionHandoff(options: PageAddress & { storage?: StoragePlace; now?: number } = {}) {
  const { storage, now = Date.now(), ...address } = options;
  const store = storeOf(storage);
  const fresh = valid({ token: takeFromFragment("lpx_signup", address), expires_at: now + LIFETIME_MS }, now);
  if (fresh) store.write(KEY, JSON.stringify(fresh));
  // A new token wins over memory, and memory over storage. The older two are checked again against
  // now, so an expired one in memory falls through to storage, and if that fails too the key is
  // removed.
  inMemory = fresh ?? valid(inMemory, now) ?? valid(store.readJson(KEY), now);
  if (!inMemory) store.remove(KEY);
  return inMemory?.token ?? "";
}

export function signupCompletionAttributes(): { landingExperienceCompletionToken?: string } {
  const token = captureSignupCompletionHandoff();
  return token ? { landingExperienceCompletionToken: token } : {};
}

/**
 * Memory has to be emptied as well, or the next capture would return the old token from it.
 */
export function clearSignupCompletionHandoff(storage?: StoragePlace): void {
  inMemory = undefined;
  storeOf(storage).remove(KEY);
}
