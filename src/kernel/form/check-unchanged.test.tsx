/*
 * Runs checkUnchanged for a bill seen with a total of 1, against reads that are slow, changed or
 * failing, and reduces each outcome to "sent" or "unsent". Fake timers spare the real wait.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ClientError } from "../api/api-client";
import { checkUnchanged } from "./check-unchanged";

/**
 * The cases share one query client, so a random key keeps their cached answers apart.
 */
const bill = (read: () => Promise<{ total: number }>) => ({ queryKey: ["bill", crypto.randomUUID()], queryFn: read });
/**
 * A status means the server did answer, unlike the bare ClientError below, which counts as a
 * network failure.
 */
const refused = (status: number) => new ClientError("", { status, headers: new Headers(), data: {} });
const after = <Answer,>(seconds: number, answer: Answer) =>
  new Promise<Answer>((resolve) => setTimeout(() => resolve(answer), seconds * 1000));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  ["a changed bill isn't sent, however long the reading takes", () => after(20, { total: 2 }), {}, "unsent"],
  ["one that is as it was is", () => after(20, { total: 1 }), {}, "sent"],
  ["nor is one that can't be read", () => Promise.reject(new ClientError("")), {}, "unsent"],
  ["what may not be read is the server's to refuse", () => Promise.reject(refused(403)), {}, "sent"],
  ["nor does a list that always fails keep anybody from acting", () => Promise.reject(refused(500)), {}, "sent"],
  ["what is urgent doesn't wait", () => after(20, { total: 2 }), { isUrgent: true }, "sent"],
  ["or need an answer", () => Promise.reject(new ClientError("")), { isUrgent: true }, "sent"],
])("%s", async (_, read, options, outcome) => {
  // A rejection without isUnsent matches neither outcome, so the case fails.
  const check = checkUnchanged(bill(read), { total: 1 }, ({ total }) => [total], options).then(
    () => "sent",
    (failure: { isUnsent?: boolean }) => failure.isUnsent && "unsent",
  );
  // Must exceed the slowest read's 20 seconds, or the await below would hang.
  await vi.advanceTimersByTimeAsync(21_000);
  expect(await check).toBe(outcome);
});
