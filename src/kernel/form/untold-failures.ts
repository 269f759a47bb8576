import { isObject } from "../api/loose-values";
import { notifyError } from "../store/notices";

const untold = new WeakMap<object, string>();

/** Tells the user of a failure (by a toast, unless given another way), unless whoever catches it claims it at once. */
export function tellUnlessClaimed(failure: unknown, words: string, tell: (words: string) => void = notifyError): void {
  if (!isObject(failure)) return tell(words);
  untold.set(failure, words);
  setTimeout(() => untold.delete(failure) && tell(words));
}

/** For the catcher of a write's failure who shows it: there is no toast then. Gives the words that it would have had. */
export function claimFailure(failure: unknown): string | undefined {
  if (!isObject(failure)) return undefined;
  const words = untold.get(failure);
  untold.delete(failure);
  return words;
}
