/*
 * Pins down the rules that keep a money request from being sent twice or shown misleadingly:
 * request ids, matching a listed payment to a pending try, sorting failures, cleaning summaries
 * and running tasks one at a time. Fake timers stand in for the clock where time decides the
 * result.
 */
import { afterEach, expect, test, vi } from "vitest";
import { ClientError } from "@/kernel/api/api-client";
import { errorItem, isRetryableFailure, versionConflictItem } from "./banking-errors";
import { digestOf, fingerprintOf, makeRequestId, pendingKeysOf } from "./requests/request-ids";
import { savePendingRequest, settleListed } from "./requests/request-ids";
import { buildScaActionSummary } from "./sca-summary";
import { runSerialized, SerialRunBusyError, SerialRunCancelledError, TIME_LIMIT_MS } from "./security/run-serialized";

// Runs after a failed test too, so a frozen clock can't leak into the next one.
afterEach(() => void vi.useRealTimers());

const refusal = (status: number, data: unknown = {}) => new ClientError("", { status, data, headers: new Headers() });

test("request ids and digests have the form that the bank and the storage expect", () => {
  expect(makeRequestId("vfxc")).toMatch(/^vfxc_[\da-f]{32}$/);
  // A prefix of 40, the underscore and 32 hex digits would make 73 characters, so this shows the
  // limit of 64 being applied.
  expect(makeRequestId("p".repeat(40))).toHaveLength(64);
  expect(() => makeRequestId("a.b")).toThrow("Invalid request id prefix");
  expect([digestOf("abc"), digestOf("")]).toEqual(["7a91f9f91ac18c8d", "488bdcb81aee8d83"]);
});

// Listed times have whole seconds and no zone. The first row lies 400 ms before the try at
// 10:00:05.400 and must still match; the second is over a minute early, and the third has no time
// at all.
test.each([
  ["2027-01-02 10:00:05", true],
  ["2027-01-02 09:59:00", false],
  ["", false],
])("a payment made at %j counts as the one that was tried at 10:00:05: %j", (createdAt, isIt) => {
  const fingerprint = fingerprintOf("1", "rent");
  vi.useFakeTimers({ now: Date.parse("2027-01-02T10:05:00Z") });
  const triedAt = Date.parse("2027-01-02T10:00:05.400Z");
  // The try is saved under the first key that belongs to this fingerprint, and `settleListed` has
  // to find it from the same kind, brand and fingerprint.
  const [key] = pendingKeysOf("transfer", "1", fingerprint);
  savePendingRequest(key, { fingerprint, requestId: "transfer_1", triedAt });
  expect(!!settleListed("transfer", "1", [{ createdAt }], () => "rent")).toBe(isIt);
});

test("failures are told apart", () => {
  // The first has no status, as when no answer came, and counts as retryable along with 408 and
  // 503. The statuses 429 and 422 are clear refusals.
  const failures = [new ClientError(""), refusal(408), refusal(503), refusal(429), refusal(422)];
  expect(failures.map(isRetryableFailure)).toEqual([true, true, true, false, false]);
  const item = { version: 2 };
  expect(versionConflictItem(refusal(409, { code: "VERSION_CONFLICT", item }))).toEqual(item);
  // The same item under another code: `errorItem` still gives it, but it isn't taken for a version
  // conflict.
  const other = refusal(409, { code: "ALREADY_SENT", item });
  expect([versionConflictItem(other), errorItem(other)]).toEqual([null, item]);
});

test("a tool's summary keeps only what can be shown safely", () => {
  // The name holds a character that reverses the reading direction and a line break; both go, and
  // the spaces collapse. "12.50" becomes 1250 minor units, and "euros" is dropped because it isn't
  // a currency code.
  const action_summary = { payee_name: " Ada\u202E\nLtd ", amount: "12.50", currency: "GBP", to_currency: "euros" };
  expect(buildScaActionSummary({ action_tool: "create_transfer", action_summary })).toEqual({
    kind: "sendPayment",
    payeeName: "Ada Ltd",
    amounts: [{ amount: 1250, currency: "GBP" }],
  });
  // Each plain object inherits a "constructor", so a careless table lookup would find something
  // for this name.
  expect(buildScaActionSummary({ action_tool: "constructor" })).toEqual({ kind: "otherAction" });
});

test("a task that overruns turns all others away until it settles", async () => {
  vi.useFakeTimers();
  // Replaced inside the first task by its own `resolve`, so the test decides when that task ends.
  let finish = () => {};
  const never = vi.fn(async () => {});
  const leaving = new AbortController();
  // The first task holds the queue while the two others wait. `allSettled` takes up the rejections
  // at once, so none goes unhandled while the timers move.
  const outcomes = Promise.allSettled([
    runSerialized(() => new Promise<void>((resolve) => (finish = resolve))),
    runSerialized(never),
    runSerialized(never, leaving.signal),
  ]);
  // Leaving the queue gives its own error, distinct from being turned away at the time limit.
  leaving.abort();
  await vi.advanceTimersByTimeAsync(TIME_LIMIT_MS);
  const errors = [SerialRunBusyError, SerialRunBusyError, SerialRunCancelledError];
  expect(await outcomes).toMatchObject(errors.map((kind) => ({ reason: expect.any(kind) })));
  // The first caller has already been told of the overrun, but its task hasn't settled, so a
  // newcomer is refused as well.
  await expect(runSerialized(never)).rejects.toThrow(SerialRunBusyError);
  finish();
  // Moves no time, but lets the pending promise callbacks run, so the queue learns that the task
  // has ended.
  await vi.advanceTimersByTimeAsync(0);
  expect(await runSerialized(async () => "ran")).toBe("ran");
  // Neither the waiting tasks nor the refused newcomer may start later, once their callers have
  // been told that they failed.
  expect(never).not.toHaveBeenCalled();
});
