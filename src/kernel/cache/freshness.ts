import { browserStorage } from "@/kit/browser/stored";

/** Where each tab finds the others' changes. */
const CHANGED_AT = "ksr_changed_at";
let changedHereAt = 0;

/** For each change that this page has sent, whatever became of it. */
export function noteChange(): void {
  changedHereAt = Date.now();
  browserStorage.write(CHANGED_AT, String(changedHereAt));
}

/** Whether an answer came before the user's latest change, in whichever tab. */
export const isBeforeOwnChange = (readAt: number): boolean =>
  readAt < Math.max(changedHereAt, Number(browserStorage.read(CHANGED_AT)));

/**
 * How long an answer counts as fresh. One from before the user's latest change never does: lists of one area show facts of
 * another, which no change can name. Nor does one from the future, which came before the computer's clock was put right.
 */
export const freshFor =
  (ms: number) =>
  ({ state }: { state: { dataUpdatedAt: number } }): number => {
    if (state.dataUpdatedAt > Date.now()) return -Infinity;
    return isBeforeOwnChange(state.dataUpdatedAt) ? 0 : ms;
  };

let ownChange: Promise<unknown> | undefined;

/**
 * On a slow line, lists are still being read again when the user goes on after a change. However long they take, a record
 * from before it would make the user's own change look like somebody else's; requests have their deadline.
 */
export function awaitOwnChange(lists: Promise<unknown>): void {
  const drawn = () => new Promise((resolve) => setTimeout(resolve));
  const own = Promise.allSettled([ownChange, lists])
    .then(drawn)
    .finally(() => {
      if (ownChange === own) ownChange = undefined;
    });
  ownChange = own;
}

/** While it lasts, lists may show a record as it was before the user's own last change. */
export const ownChangeUnderWay = (): Promise<unknown> | undefined => ownChange;

/**
 * What the page shows from before the user's own last change, also one made in another tab, and is reading again.
 * query-client.ts knows it; the sign-in does without.
 */
export const pageReading = { underWay: (): Promise<unknown> | undefined => undefined };
