import { digestOf } from "@/kit/values/digest";
import { unsettledWrites } from "../api/unsettled-writes";
import { careOfSubmittedForm } from "./submitted-form";

/** Those that are known again after a reload. */
export const unanswered = unsettledWrites("ksr_unanswered_writes");

/** For a form that makes something new, what tells its entry's write from all others. */
export function wishOfEntry(print: string): string | undefined {
  const entry = careOfSubmittedForm()?.entry;
  return entry && digestOf(`${entry} ${print}`);
}

/**
 * Who sends the same later than this, on a page that stayed open, such as a reminder on the next day, means it anew. A
 * laptop that was asleep for an afternoon still shows the refund that lost its answer.
 */
const SAME_WISH_MS = 12 * 60 * 60_000;
/** Who has closed the form meanwhile has looked whether it went through: the same cost in a new one is another. */
const SAME_WISH_ANEW_MS = 10 * 60_000;

/** A write that went out under this key, and may lose its answer. */
export const triedNow = (key: string) => ({ key, triedAt: Date.now(), form: careOfSubmittedForm()?.element });

/** The key that the same input takes again. */
export function keyOfSameWish(tried?: ReturnType<typeof triedNow>): string | undefined {
  const lifetime = tried?.form?.isConnected === false ? SAME_WISH_ANEW_MS : SAME_WISH_MS;
  return tried && Date.now() - tried.triedAt < lifetime ? tried.key : undefined;
}
