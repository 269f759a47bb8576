import { isObject } from "../api/loose-values";
import { notifyFailedWrite } from "../store/notices";

const untold = new WeakMap<object, string>();

/** Tells the user of a failed write (by a toast, unless given another way), unless whoever catches it claims it at once. */
export function tellUnlessClaimed(
  failure: unknown,
  words: string,
  write: string,
  tell = (text: string) => notifyFailedWrite(failure, text, write),
): void {
  if (!isObject(failure)) return tell(words);
  untold.set(failure, words);
  setTimeout(() => untold.delete(failure) && tell(words));
}

/** Submits the form again that shows the failure, and tells whether that is still there. */
type TryAgain = (isAsked: boolean) => boolean;
const forms = new WeakMap<object, TryAgain>();

export const showsFailure = (failure: unknown, tryAgain: TryAgain): unknown =>
  isObject(failure) && forms.set(failure, tryAgain);

/**
 * For who offers to try a write again elsewhere: a form that is still open does it, and closes as it would have. Where
 * the user hasn't asked for it, input that has changed since is left alone.
 */
export const tryFormAgain = (failure: unknown, isAsked: boolean): boolean =>
  isObject(failure) && !!forms.get(failure)?.(isAsked);

/** For the catcher of a write's failure who shows it: there is no toast then. Gives the words that it would have had. */
export function claimFailure(failure: unknown): string | undefined {
  if (!isObject(failure)) return undefined;
  const words = untold.get(failure);
  untold.delete(failure);
  return words;
}
