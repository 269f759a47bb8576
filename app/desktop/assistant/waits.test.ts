/*
 * Exercises Waits, which keeps a run waiting on a person until an answer, a timeout or the end of
 * the run settles it. waitingRun supplies the three things a wait touches: a timer that the test
 * rings by hand, an abort signal and a list collecting the events told. The tests start a wait,
 * trigger one of those endings, and then check both the value the promise settles with and which
 * events were told.
 */
import { expect, test } from "vitest";
import type { RunEvent } from "../../../src/assistant/protocol/run-records";
import { type ScaRequest, Waits } from "../../../src/assistant/protocol/waits";

/** A run whose clock only moves when the test says so. */
function waitingRun() {
  const told: RunEvent[] = [];
  // Pending timers by callback, with their delay in milliseconds. An entry goes only when Waits
  // calls the canceller it was given, so a size of 0 shows that no timer was left behind.
  const rings = new Map<() => void, number>();
  const abort = new AbortController();
  const waits = new Waits((milliseconds, ring) => {
    rings.set(ring, milliseconds);
    return () => rings.delete(ring);
  });
  return {
    told,
    rings,
    waits,
    abort,
    run: { id: "run-1-1", signal: abort.signal, tell: (event: RunEvent) => void told.push(event) },
    pass(minutes: number) {
      // Minutes count from the start and don't add up over calls: pass(4.9) reaches 294,000 ms and
      // leaves a five-minute timer alone, and pass(5) then reaches 300,000 ms and rings it.
      for (const [ring, at] of rings) if (at <= minutes * 60_000) ring();
    },
  };
}

/**
 * Sixteen characters are accepted as a token; the authentication cases below cut one off and
 * expect fifteen to be refused.
 */
const TOKEN = "t".repeat(16);
const SCA = { sca_session_code: "sca-9", user_email: "mara@lanternhall.example" };

test("an approval left alone is denied after five minutes, and a later one changes nothing", async () => {
  const { run, waits, told, pass, rings } = waitingRun();
  const approved = waits.forApproval(run, "t1", "publish_event", { event_id: 4 }, "Publishes the event");
  pass(4.9);
  expect(rings.size).toBe(1);
  pass(5);
  expect(await approved).toBe(false);
  waits.answer("approval", run.id, "t1", true);
  expect(told.map(({ type }) => type)).toEqual(["awaiting_approval", "tool_result"]);
  expect(told[1]).toMatchObject({ ok: false, error: "No decision in 5 minutes — auto-denied." });
});

test("only the answer for the same run, tool and kind settles a wait", async () => {
  const { run, waits, rings } = waitingRun();
  const approved = waits.forApproval(run, "t1", "publish_event", {}, "");
  waits.answer("approval", "run-2-2", "t1", true);
  waits.answer("approval", run.id, "t2", true);
  waits.answer("input", run.id, "t1", "yes");
  expect(rings.size).toBe(1);
  // The three answers before this each differ in one part of the key: run, tool or kind. The
  // number 1 comes out as true, so the waiting code gets a real boolean.
  waits.answer("approval", run.id, "t1", 1);
  expect(await approved).toBe(true);
  expect(rings.size).toBe(0);
});

test("the end of the run settles every wait with nothing, and later ones ask nobody", async () => {
  const { run, waits, abort, told } = waitingRun();
  const question = { header: "Day", question: "Which?", options: [], multiSelect: false, allowOtherTextInput: true };
  const settled = Promise.all([
    waits.forApproval(run, "a", "publish_event", {}, ""),
    waits.forQuestion(run, "b", question),
    waits.forInput(run, "c", "Which hall?", null),
    waits.forSca(run, "d", SCA),
  ]);
  abort.abort();
  expect(await settled).toEqual([false, null, null, { status: "cancelled" }]);
  // The first four events are the askings themselves. Of the four waits, only the authentication
  // one reports its cancellation.
  expect(told.slice(4)).toEqual([{ type: "sca_cancelled", toolId: "d", reason: "run_cancelled" }]);
  expect(await waits.forApproval(run, "e", "publish_event", {}, "")).toBe(false);
  expect(told).toHaveLength(5);
});

test.each([
  [{ isOther: false, selected: [{ label: "A", value: "a", more: 1 }, { label: "B" }] }, [{ label: "A", value: "a" }]],
  [{ isOther: false, selected: [{ label: "B" }] }, null],
  [{ isOther: true, otherText: "  ", selected: [{ label: "A", value: "a" }] }, null],
  [{ isOther: "yes", otherText: "Sunday" }, null],
  ["A", null],
])("a clarification answered with %j", async (answer, selected) => {
  const { run, waits } = waitingRun();
  const question = { header: "Day", question: "Which?", options: [], multiSelect: true, allowOtherTextInput: true };
  const answered = waits.forQuestion(run, "t1", question);
  waits.answer("question", run.id, "t1", answer);
  expect(await answered).toEqual(selected && { selected, otherText: null, isOther: false });
});

test.each([
  [{ status: "verified", token: TOKEN }, { status: "verified", token: TOKEN }, []],
  [{ status: "verified", token: TOKEN.slice(1) }, { status: "cancelled" }, ["cancelled"]],
  [{ status: "enrolment_completed" }, { status: "enrolment_completed" }, []],
  [null, { status: "cancelled" }, ["cancelled"]],
])("strong customer authentication answered with %j", async (answer, outcome, reasons) => {
  const { run, waits, told } = waitingRun();
  const settled = waits.forSca(run, "t1", { ...SCA, brand_id: 10, platform_account_id: 7 });
  waits.answer("sca", run.id, "t1", answer);
  expect(await settled).toEqual(outcome);
  // The numeric brand_id 10 is told as the string "10", and platform_account_id isn't passed on at
  // all.
  expect(told[0]).toEqual({
    type: "awaiting_sca",
    toolId: "t1",
    scaSessionCode: "sca-9",
    userEmail: "mara@lanternhall.example",
    brandId: "10",
  });
  expect(told.flatMap((event) => (event.type === "sca_cancelled" ? [event.reason] : []))).toEqual(reasons);
});

test("an authentication request that names no user asks for nothing", async () => {
  const { run, waits, told } = waitingRun();
  const request: ScaRequest = { ...SCA, user_email: "" };
  expect(await waits.forSca(run, "t1", request)).toEqual({ status: "cancelled" });
  expect(told).toEqual([]);
});
