/*
 * Keeps two things for the passkey prompt: a mark in the tab's storage that it is due after a
 * login, and a record per user in the browser's storage of how often and until when it was put
 * off. Setting the mark also fires a window event, and consuming it clears it.
 */
import { isObject } from "@/kernel/api/loose-values";
import { browserStorage, tabStorage } from "@/kit/browser/stored";

const MARK_KEY = "passkey-enrollment:prompt-after-login";
export const PROMPT_MARKED_EVENT = "passkey-enrollment:prompt-after-login-marked";
/**
 * 720 hours make thirty days, or 2,592,000,000 ms.
 */
const SNOOZE_MS = 720 * 3_600_000;

export function markPromptAfterLogin(): void {
  // Written before the event goes out, so that a listener which reads the mark finds it.
  tabStorage.write(MARK_KEY, "1");
  window.dispatchEvent(new Event(PROMPT_MARKED_EVENT));
}

export const hasPromptAfterLogin = (): boolean => tabStorage.read(MARK_KEY) === "1";

export function consumePromptAfterLogin(): boolean {
  const wasMarked = hasPromptAfterLogin();
  tabStorage.remove(MARK_KEY);
  return wasMarked;
}

interface PasskeyEnrollmentRecord {
  dismissals: number;
  snoozeUntil: number;
}

const recordKey = (userKey: string): string => `passkey-enrollment:${userKey}`;
/**
 * Anything but a positive number becomes 0, so a damaged record counts as no dismissal and no
 * snooze; 2.7 becomes 2.
 */
const toCount = (value: unknown): number => (typeof value === "number" && value > 0 ? Math.floor(value) : 0);

export function readEnrollmentRecord(userKey: string): PasskeyEnrollmentRecord {
  const stored = browserStorage.readJson(recordKey(userKey));
  const { dismissals, snoozeUntil } = isObject(stored) ? stored : { dismissals: 0, snoozeUntil: 0 };
  return { dismissals: toCount(dismissals), snoozeUntil: toCount(snoozeUntil) };
}

export function snoozeEnrollmentPrompt(userKey: string): void {
  const record = { dismissals: readEnrollmentRecord(userKey).dismissals + 1, snoozeUntil: Date.now() + SNOOZE_MS };
  browserStorage.write(recordKey(userKey), JSON.stringify(record));
}
