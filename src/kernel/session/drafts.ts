// Unsaved input of forms, kept for each user or link in this tab's session storage.
// An email opens a new tab each time, so what people type on a page of their own waits in local storage, too.
import { digestOf } from "@/kit/values/digest";
import { isObject } from "../api/loose-values";
import { isLinkPage } from "../link-pages";

const PREFIX = "ksr_draft:";
const SECRET_FIELD =
  /password|passcode|secret|token|(api|access|private|signing)_?key|cvc|cvv|(card|account|routing|passport)_?number|sort_?code|iban|clabe|^bsb$|^pin$/i;

/** Names hold the page's address, which is the key to it where a link opened the page. */
const keyOf = (ownerId: string, name: string): string => `${PREFIX}${ownerId}:${digestOf(name)}`;

/** Opened by one person. Forms for everybody and desks are also filled in on computers that many people use. */
const PERSONAL_PAGE = /^\/(advance|my-shifts|organisation|review|trader|volunteer)\//i;
const PERSONAL = "own-link-";

/** Owns the drafts of a page that a link opened, where nobody is signed in. */
export function linkOwnerId(): string | undefined {
  const { pathname } = location;
  if (!isLinkPage(pathname)) return undefined;
  return (PERSONAL_PAGE.test(pathname) ? PERSONAL : "link-") + digestOf(pathname);
}

const storesOf = (ownerId: string): Storage[] =>
  ownerId.startsWith(PERSONAL) ? [sessionStorage, localStorage] : [sessionStorage];

function toStored(this: Record<string, unknown>, field: string, value: unknown): unknown {
  const original = this[field];
  if (SECRET_FIELD.test(field) || original instanceof Blob) return undefined;
  if (Array.isArray(value)) return value.filter((each) => !(each instanceof Blob));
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
export const writeDraft = (ownerId: string, name: string, values: object): void =>
  ifPossible(() => {
    for (const store of storesOf(ownerId)) store.setItem(keyOf(ownerId, name), JSON.stringify(values, toStored));
  });

export const readDraft = <Values>(ownerId: string, name: string): Partial<Values> | undefined =>
  ifPossible(() => {
    const key = keyOf(ownerId, name);
    const kept = storesOf(ownerId).map((store) => store.getItem(key));
    // What the last one lacks was saved in another tab, or given up there.
    const draft = kept.at(-1) && kept.find(Boolean);
    if (!draft) return undefined;
    // Taken up here, it also goes from here, such as where the same was saved on another device.
    sessionStorage.setItem(key, draft);
    return JSON.parse(draft, fromStored);
  });

function secretsAndFilesIn(value: unknown): unknown[] {
  if (value instanceof Blob) return [value];
  if (!isObject(value)) return [];
  return Object.entries(value).flatMap(([name, each]) => (SECRET_FIELD.test(name) ? [each] : secretsAndFilesIn(each)));
}

/** The user has typed or chosen something that no draft keeps. */
export function holdsUnkeptInput(saved: object, values: object): boolean {
  const known = secretsAndFilesIn(saved);
  return secretsAndFilesIn(values).some((each) => each && !known.includes(each));
}

/**
 * The names in `undivided` that aren't kept: what is one choice with a secret stays with it, or a bank account's new
 * holder would come back to the old number.
 */
export const unkeptNames = <Values extends object>(undivided: PropertyKey[][], ...copies: Values[]): PropertyKey[] =>
  undivided
    .filter((names) =>
      names.some((name) => SECRET_FIELD.test(String(name)) && copies.some((copy) => copy[name as keyof Values])),
    )
    .flat();

/** What another tab has kept stays, unless it was taken up here. */
export const forgetDraft = (ownerId: string, name: string): void =>
  ifPossible(() => {
    const key = keyOf(ownerId, name);
    if (sessionStorage.getItem(key)) for (const store of storesOf(ownerId)) store.removeItem(key);
  });

/** Somebody else's wait on: their session ended by itself, and they come back to this tab. */
export const forgetDraftsOf = (ownerId: string | null): void =>
  ifPossible(() => {
    for (const key of Object.keys(sessionStorage))
      if (key.startsWith(`${PREFIX}${ownerId}:`)) sessionStorage.removeItem(key);
  });
