// Unsaved input of forms, kept for each user in this tab's session storage.
import { isObject } from "../api/loose-values";

const PREFIX = "ksr_draft:";
const SECRET_FIELD =
  /password|passcode|secret|token|(api|access|private|signing)_?key|cvc|cvv|(card|account|routing|passport)_?number|sort_?code|iban|^pin$/i;

const keyOf = (userId: string, name: string): string => `${PREFIX}${userId}:${name}`;

function toStored(this: Record<string, unknown>, field: string, value: unknown): unknown {
  const original = this[field];
  if (SECRET_FIELD.test(field) || original instanceof Blob) return undefined;
  return original instanceof Date ? { $date: value } : value;
}

const fromStored = (_field: string, value: unknown): unknown =>
  isObject(value) && typeof value.$date === "string" ? new Date(value.$date) : value;

/** A storage that is full or blocked costs the draft, never the form. */
function ifPossible<Result>(work: () => Result): Result | undefined {
  try {
    return work();
  } catch {
    return undefined;
  }
}

/** Keeps the values, without secrets and files. */
export const writeDraft = (userId: string, name: string, values: object): void =>
  ifPossible(() => sessionStorage.setItem(keyOf(userId, name), JSON.stringify(values, toStored)));

export const readDraft = <Values>(userId: string, name: string): Partial<Values> | undefined =>
  ifPossible(() => JSON.parse(sessionStorage.getItem(keyOf(userId, name)) ?? "null", fromStored) ?? undefined);

export const forgetDraft = (userId: string, name: string): void =>
  ifPossible(() => sessionStorage.removeItem(keyOf(userId, name)));

export const forgetAllDrafts = (): void =>
  ifPossible(() => {
    for (const key of Object.keys(sessionStorage)) if (key.startsWith(PREFIX)) sessionStorage.removeItem(key);
  });
