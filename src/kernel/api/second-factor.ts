import { getCookie, SESSION_COOKIE } from "./cookies";
import { failureCode } from "./failures";
import { isBinaryFlagSet, readRecord } from "./loose-values";

const SECOND_FACTOR = /two[_-]?factor|2fa|mfa/i;
/** The same in a value, such as "mfa_required" or a message: a token may hold "2fa" by chance. */
const IN_WORDS = /two[\s_-]?factor|\b(2fa|mfa)[\s_]/i;

/** Whether an answer without a user, or a refusal's `response`, says that the second factor is still missing. */
export function asksForSecondFactor(response: { data: unknown } | undefined): boolean {
  const body = readRecord(response?.data);
  const data = readRecord(body.data);
  const said = Object.entries({ ...body, ...data, ...readRecord(data.attributes) });
  return (
    said.some(([name, value]) =>
      SECOND_FACTOR.test(name)
        ? value === "true" || isBinaryFlagSet(value)
        : typeof value === "string" && IN_WORDS.test(value),
    ) || SECOND_FACTOR.test(failureCode({ response }) ?? "")
  );
}

/** Whether an answer of "/auth" names a user who may go on. */
export function namesSignedIn({ data }: { data: unknown }): boolean {
  const session = readRecord(data);
  const user = readRecord(session.data);
  return !!user.id && !isBinaryFlagSet(session.pendingTwoFactor ?? user.pendingTwoFactor);
}

/** The sign-in was refused for its second factor alone: its session is there, and waits for the code. */
export const awaitsSecondFactor = (refusal: unknown): boolean =>
  !!getCookie(SESSION_COOKIE) && asksForSecondFactor(readRecord(refusal).response as { data: unknown } | undefined);

const listeners = new Set<() => void>();

/** Calls back when requests are refused until the session has its second factor. */
export function watchSecondFactor(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export const tellSecondFactor = (): void => listeners.forEach((listener) => listener());
