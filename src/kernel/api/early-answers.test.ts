/*
 * Checks when a request may use the answer that `askEarly` fetched beforehand, by counting the
 * calls of a stubbed `fetch`.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { askEarly } from "./early-answers";
import { sendToApi } from "./send";

const asked = vi.fn<(address: string, request: RequestInit) => Promise<Response>>(async () => new Response());
const read = (headers = {}) => sendToApi("/api/events/101/", { method: "GET", headers });

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("fetch", asked.mockClear());
  // This is call one. The map of answers outlives a test, so each test has to end with a read that
  // empties it, or nothing would be asked here.
  askEarly("/api/events/101/");
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("what was asked early is read once; the next reader asks anew", async () => {
  await read();
  expect(asked).toHaveBeenCalledTimes(1);
  await read();
  expect(asked).toHaveBeenCalledTimes(2);
});

test.each([
  ["a change was sent", () => sendToApi("/api/events/101/", { method: "PATCH" })],
  ["it has grown old", () => vi.advanceTimersByTime(11_000)],
])("it isn't read once %s", async (_, happen) => {
  await happen();
  // Counted only now, since the PATCH calls `fetch` itself.
  const before = asked.mock.calls.length;
  await read();
  expect(asked).toHaveBeenCalledTimes(before + 1);
});

test("somebody else's answer isn't read", async () => {
  await read({ "D-DL-WSXFVNOGV": "another session" });
  expect(asked).toHaveBeenCalledTimes(2);
});
