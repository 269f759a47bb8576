/*
 * Drives the captures through a real address: each test puts a link into the browser's location,
 * runs a capture, then compares what is left of the address with what can be read back. Fake
 * timers let the tests step over expiry times without waiting. The captured values outlive a
 * single test, so tests use a fresh id or clear what they depend on first.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { ClientError } from "@/kernel/api/api-client";
import { organiserSetupDestination } from "../organiser-setup/setup-destination";
import { exchangeClaimWithRetry, readVenueClaimHandoff, shortenVenueName } from "../welcome/venue-claim";
import { captureFragmentEmail, readFragmentEmail } from "./fragment-email";
import { captureClaimCode, captureEnrollmentHash, enrollmentToken, readClaimCode } from "./link-tokens";
import { captureHandoffFromAddress, readHandoffValue, snapshotHandoff, stripHandoffFromUrl } from "./setup-handoff";
import {
  captureSignupCompletionHandoff,
  clearSignupCompletionHandoff,
  signupCompletionAttributes,
} from "./signup-completion";

/**
 * 64 lowercase hex digits, the exact length that `HEX_TOKEN` asks for.
 */
const TOKEN = "ab".repeat(32);
const SIGNED = "eyJpZCI6MX0.bW9yZQ.c2lnbmVk";
const HOURS = 3_600_000;
/**
 * The state object is there to prove that a capture rewrites the address without losing the
 * history entry's state. `replaceState` fires no `hashchange`, so the tests call the captures
 * themselves.
 */
const arriveAt = (address: string) => history.replaceState({ kept: true }, "", address);
const address = () => location.pathname + location.search + location.hash;

/**
 * Gives each test a set-up id of its own, 64 characters long: the first is 63 times "c" and then
 * "1". Tokens kept for an earlier id therefore can't answer for a later one.
 */
let count = 0;
let id: string;
let setup: string;
beforeEach(() => {
  vi.useFakeTimers();
  id = String(++count).padStart(64, "c");
  setup = `/organiser-setup/${id}`;
});
afterEach(() => void vi.useRealTimers());

describe("a set-up link", () => {
  // The rows cover a sound token, a repeated one, a payout token on the plain page, one that is
  // too short, and the payout page, where only the payout token is kept. In all of them `q=2` and
  // `a=1` have to survive.
  test.each([
    ["", `handoff=${SIGNED}&a=1`, SIGNED, undefined],
    ["", `handoff=${TOKEN}&a=1&handoff=${TOKEN}`, undefined, undefined],
    ["", `a=1&payout=${TOKEN}`, undefined, undefined],
    ["", "handoff=short&a=1", undefined, undefined],
    ["/payout", `handoff=${TOKEN}&payout=${TOKEN}&a=1`, undefined, TOKEN],
  ])("at …%s#%s loses its tokens and keeps only the one that belongs", (ending, fragment, handoff, payout) => {
    arriveAt(`${setup}${ending}?q=2#${fragment}`);
    captureHandoffFromAddress();
    expect([address(), history.state]).toEqual([`${setup}${ending}?q=2#a=1`, { kept: true }]);
    expect([readHandoffValue(id, "handoff"), readHandoffValue(id, "payout")]).toEqual([handoff, payout]);
    // The page is a destination only while its handoff token is held; `handoff && setup` gives
    // undefined for the other rows.
    expect(organiserSetupDestination(`?next=${setup}`)).toBe(handoff && setup);
  });

  test("of another site is left alone", () => {
    const link = `https://elsewhere.example${setup}#handoff=${TOKEN}`;
    expect(stripHandoffFromUrl(link)).toBe(link);
    expect(readHandoffValue(id, "handoff")).toBeUndefined();
  });

  test("is put back after a sign-out, but not once it has expired", () => {
    stripHandoffFromUrl(`${setup}#handoff=${TOKEN}`);
    // The snapshot is a function that writes the token back, and it is undefined when there is
    // nothing to save. It must be taken before the storage is cleared.
    const restore = snapshotHandoff(id);
    sessionStorage.clear();
    expect(snapshotHandoff(id)).toBeUndefined();
    expect(restore?.()).toBe(true);
    expect(snapshotHandoff(id)).toBeDefined();
    // Exactly two hours already count as expired: restoring returns false and leaves nothing in
    // the storage.
    vi.advanceTimersByTime(2 * HOURS);
    expect([restore?.(), readHandoffValue(id, "handoff"), sessionStorage.length]).toEqual([false, undefined, 0]);
  });
});

test("a landing page's token lasts two hours, and a malformed one doesn't replace it", () => {
  clearSignupCompletionHandoff();
  arriveAt(`/registration#lpx_signup=${TOKEN}`);
  captureSignupCompletionHandoff();
  // One digit short, at 63. The capture still cleans the address but returns the token kept
  // before.
  arriveAt(`/registration#lpx_signup=${TOKEN.slice(1)}`);
  expect([captureSignupCompletionHandoff(), address()]).toEqual([TOKEN, "/registration"]);
  expect(signupCompletionAttributes()).toEqual({ landingExperienceCompletionToken: TOKEN });
  vi.advanceTimersByTime(2 * HOURS);
  expect(signupCompletionAttributes()).toEqual({});
  // Three hours ahead is further than a token may last, so a stored entry with such an expiry is
  // refused although its time hasn't come.
  sessionStorage.setItem(
    "kestruneSignupCompletionHandoff",
    JSON.stringify({ token: TOKEN, expires_at: Date.now() + 3 * HOURS }),
  );
  expect(signupCompletionAttributes()).toEqual({});
});

test("an enrolment token is taken on its own page only, and a malformed one clears the last", () => {
  // The order matters, as each step starts with what the last one left: the third can show that a
  // malformed token clears the second's. On the right page the whole fragment goes, `b=1`
  // included.
  const steps = [`/other#enrollment=${SIGNED}`, `/passkeys/add#enrollment=${SIGNED}&b=1`, "/passkeys/add#enrollment=x"];
  const results = steps.map((step) => {
    arriveAt(step);
    captureEnrollmentHash();
    return [address(), enrollmentToken.read()];
  });
  expect(results).toEqual([
    [steps[0], ""],
    ["/passkeys/add", SIGNED],
    ["/passkeys/add", ""],
  ]);
});

test.each([
  ["%20a@b.example", "a@b.example"],
  ["a@localhost", ""],
  [`${"a".repeat(246)}@b.example`, ""],
])("the fragment's address %#: is taken out, and used when sound", (given, used) => {
  arriveAt(`/registration#email=${given}&a=1`);
  captureFragmentEmail();
  expect([readFragmentEmail(), address()]).toEqual([used, "/registration#a=1"]);
});

describe("a venue's claim", () => {
  const refusal = (status: number) => new ClientError("refused", { status, data: {}, headers: new Headers() });
  const ready = { ready: true, handoff_token: "next", venue_name: " Depot " };

  // Each row lists the answers in turn, the outcome, and whether the claim code is still held
  // afterwards. A 503 is tried again and a 422 is not; both keep the code, while a 410 or an
  // answer that isn't ready gives it up.
  test.each([
    [[refusal(503), ready], { outcome: "claimed", venueName: "Depot" }, false],
    [[{ ready: false }], { outcome: "failed" }, false],
    [[refusal(410)], { outcome: "spent" }, false],
    [[refusal(422)], { outcome: "failed" }, true],
    [[refusal(503), refusal(503)], { outcome: "failed" }, true],
  ])("with the answers of row %# ends as it should", async (answers, outcome, staysPending) => {
    localStorage.clear();
    arriveAt(`/welcome#claim=${SIGNED}`);
    const left = [...answers];
    const pause = vi.fn(async () => {});
    async function exchange() {
      const answer = left.shift();
      if (!answer || answer instanceof Error) throw answer;
      return answer;
    }
    expect(await exchangeClaimWithRetry(captureClaimCode(), { exchange, pause })).toEqual(outcome);
    // No answer may be left over, and a pause falls only between two tries: two answers make one
    // pause, one answer none.
    expect([left.length, pause.mock.calls.length]).toEqual([0, answers.length - 1]);
    expect(!!readClaimCode()).toBe(staysPending);
    expect(readVenueClaimHandoff()).toBe(outcome.outcome === "claimed" ? "next" : undefined);
  });

  test("shortens a name by its characters", () => {
    // This emoji takes two UTF-16 units, so 80 of them have a `length` of 160 and still fit. At
    // 81, 79 are kept and the ellipsis makes the eightieth character.
    expect(shortenVenueName("🎪".repeat(80))).toBe("🎪".repeat(80));
    expect(shortenVenueName("🎪".repeat(81))).toBe(`${"🎪".repeat(79)}…`);
  });
});
