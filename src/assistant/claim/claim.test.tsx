/*
 * Drives the claim page against a local world that stands in for the API. Most tests open the page
 * on a prepared claim, enter codes and read what the screen says; the last one checks the session
 * fingerprint by itself.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { removeCookie, SESSION_COOKIE, setCookie } from "@/kernel/api/cookies";
import { fill, openScreen, press } from "@/test/screen";
import { agentSessionsOf } from "../../../local-api/account/account.ts";
import { startClaim } from "../../../local-api/assistant/claims.ts";
import { HOUR } from "../../../local-api/clock.ts";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";
import { sessionFingerprint } from "./claim";

/**
 * A greater `age` moves the expiry back by that many milliseconds; HOUR is enough for the claim to
 * have run out.
 */
async function openClaim(options: Parameters<typeof openScreen>[1] = {}, age = 0) {
  const world = new World();
  const claim = startClaim(world, "Tour planner", USERS.owner.email);
  // The leading zero would be lost if the code were ever handled as a number.
  claim.code = "012345";
  claim.expiresAt = new Date(claim.expiresAt.getTime() - age);
  // Asks the world instead of the screen, and anew at each call, so it tells what the server has
  // really recorded.
  const isApproved = () => agentSessionsOf(world).all((each) => each.session_name === "Tour planner").length > 0;
  return { claim, isApproved, ...(await openScreen(`/agent/claim?token=${claim.id}`, { world, ...options })) };
}

async function enter(code: string): Promise<void> {
  await fill({ Code: code });
  await press("Approve agent");
}

test("a short code isn't sent, a wrong one can be corrected, and so can a failure of the server", async () => {
  const { sent, failNext, isApproved } = await openClaim();
  await screen.findByText("Tour planner");
  await enter("01234");
  await screen.findByText("Enter the six digits of the code.");
  // Five digits are stopped by the form's own check, before any request.
  expect(sent("POST /api/agent/identity/claim")).toEqual([]);
  await enter("999999");
  await screen.findByText(/This is not the code/);
  failNext("POST /api/agent/identity/claim", { status: 500 });
  // The space is cleaned away, so this is the right code and only the prepared failure stops it.
  await enter("012 345");
  await screen.findByText(/We could not complete this request/);
  expect(isApproved()).toBe(false);
  // Nothing is typed again: the form has to have kept the code through the failure.
  await press("Approve agent");
  await screen.findByText(/Tour planner can now act for you/);
  expect(isApproved()).toBe(true);
});

test("an approval whose answer is lost is shown as what it is", async () => {
  const { failNext } = await openClaim();
  await screen.findByText("Tour planner");
  // The server carries the approval out but its answer is lost, so the page can learn of it only
  // by looking the attempt up again.
  failNext("POST /api/agent/identity/claim", { status: 0, isCarriedOut: true });
  await enter("012345");
  await screen.findByText(/can now act for you/);
});

test("the last wrong code ends the attempt", async () => {
  const { claim } = await openClaim();
  await screen.findByText("Tour planner");
  // With four wrong codes counted, the next one is the last. It has to end in the dead end, not in
  // an error at the field.
  claim.wrongCodes = 4;
  await enter("999999");
  await screen.findByText(/no longer valid/);
  expect(screen.queryByRole("textbox")).toBeNull();
});

// Each row gives the name, the options for opening, the age of the claim and the text expected in
// place of the form.
test.each([
  ["a visitor", { as: "visitor" }, 0, /Sign in to see/],
  ["another account", { as: USERS.promoter }, 0, /for another account \(m•••@/],
  ["whoever comes too late", {}, HOUR, /has expired/],
] as const)("%s is told why there is no code to enter", async (_, options, age, told) => {
  await openClaim(options, age);
  await screen.findByText(told);
  expect(screen.queryByRole("textbox")).toBeNull();
});

// The exact value pins that the same cookie gives the same fingerprint. It is read at each call,
// so removing the cookie shows at once.
test("the fingerprint follows the session", () => {
  setCookie(SESSION_COOKIE, "a");
  expect(sessionFingerprint()).toBe("session-3t3a");
  removeCookie(SESSION_COOKIE);
  expect(sessionFingerprint()).toBe("session-none");
});
