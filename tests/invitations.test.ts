/*
 * Takes invitations to events, brands and a vendor from the link to membership, for visitors who
 * are signed out, signed in as somebody else or new. Links are made directly in the server's world
 * and then opened in a browser. Whether somebody really joined is read back from the world through
 * roleOf, because a page that merely looks right wouldn't prove it.
 */
import type { Page } from "playwright-core";
import { expect, test, vi } from "vitest";
import { findAccount } from "../local-api/auth/accounts.ts";
import { inviteToJoin } from "../local-api/auth/join-invitations.ts";
import { inviteToTeam } from "../local-api/auth/team-invitations.ts";
import { ownTeamOf, type Scope } from "../local-api/teams.ts";
import { press, signInThroughForm, useDashboard } from "./dashboard.ts";

// These roads cross many pages.
vi.setConfig({ testTimeout: 90_000 });

const dashboard = useDashboard();

const INES = "ines@promoters.example";
const JONAS = "jonas@door.example";

/**
 * Gives back a path on the dashboard, not a full address. Without an email, the invitation is a
 * shared link, tied to nobody.
 */
const invite = (resourceType: "event" | "brand", resourceId: string, email?: string) =>
  inviteToTeam(dashboard.server.world, { resourceType, resourceId, role: "admin", email });

/**
 * Undefined stands both for somebody who isn't in the team and for an address without an account,
 * so a test can use it to show that nobody was added.
 */
function roleOf(email: string, scope: Scope, id: string): string | undefined {
  const { world } = dashboard.server;
  return ownTeamOf(world, scope, id).find(({ userId }) => userId === findAccount(world, email)?.id)?.role;
}

async function fillAccount(page: Page): Promise<void> {
  await page.getByLabel("First name").fill("Noor");
  await page.getByLabel("Last name").fill("Amin");
  // Exact, because "Confirm password" contains the same word and would match too.
  await page.getByLabel("Password", { exact: true }).fill("open sesame");
}

test("a newcomer accepts signed out, through a dropped connection, and the link is then spent", async () => {
  const link = invite("event", "105", "noor@example.com");
  const page = await dashboard.open(link);
  await page.getByRole("heading", { name: "Join Northlight Festival 12" }).waitFor();
  await fillAccount(page);
  await page.getByLabel("Confirm password").fill("open sesame");
  // Drops only the first attempt, before it reaches the server. The second press goes through with
  // the form as it was filled in, so nothing needs typing again.
  await page.route("**/team-invitations/accept", (route) => route.abort(), { times: 1 });
  await press(page, "Create account and join");
  await page.getByRole("alert").getByText("We couldn't reach the server").waitFor();
  await press(page, "Create account and join");
  await page.waitForURL("**/events");
  await page.getByText("Noor Amin").first().waitFor();
  expect(roleOf("noor@example.com", "event", "105")).toBe("admin");

  // Opens the very same link again, now that it has been used.
  await page.goto(dashboard.server.url + link);
  await page.getByText("This invitation was already accepted.").waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("on a phone, an invitation without a permission level shows what it lacks", async () => {
  const page = await dashboard.openSignedIn("/brand/10/team", { width: 380 });
  await press(page, "Add Team Member");
  await page.getByPlaceholder("Add an email").fill("friend@post.example");
  await press(page, "Send Invitation");
  // Runs in the page and asks which element lies one pixel inside the text's bottom left corner.
  // For a box with left 20 and bottom 300 that is the point 21, 299. If something covers the text,
  // or it lies outside the window, the answer is another element or null, so merely being in the
  // document isn't enough.
  const isSeen = (text: Element) => {
    const { left, bottom } = text.getBoundingClientRect();
    return document.elementFromPoint(left + 1, bottom - 1) === text;
  };
  await expect.poll(() => page.getByText("Required", { exact: true }).evaluate(isSeen)).toBe(true);
});

test("somebody else who is signed in may join with their own account", async () => {
  const page = await dashboard.openSignedIn(invite("event", "108", INES), { email: JONAS });
  // The invited address is masked after its first letter, while the visitor's own is shown in
  // full.
  await page.getByText(`sent to i•••@promoters.example, but you are signed in as ${JONAS}`).waitFor();
  await press(page, "Join with this account");
  await page.waitForURL("**/events");
  expect(roleOf(JONAS, "event", "108")).toBe("admin");
  expect(dashboard.problems).toEqual([]);
});

test("a brand that reserves its invitations has the visitor switch to the invited account", async () => {
  // Set before the page opens, so the invitation is shown under the brand's stricter rule from the
  // start.
  dashboard.server.world.brands.change("11", { flagForceAcceptInvitationByEmailHolder: true });
  const page = await dashboard.openSignedIn(invite("brand", "11", INES), { email: JONAS });
  await page.getByRole("dialog").getByText("This invitation is for another account").waitFor();
  await press(page, "Cancel");
  // Closing the dialog must not bring back the way in that the brand has ruled out.
  expect(await page.getByRole("button", { name: "Join with this account" }).count()).toBe(0);
  await press(page, "Use another account");
  await signInThroughForm(page, INES);
  await press(page, "Accept invitation");
  await page.waitForURL("**/events");
  // Both are checked: the invited account has joined, and the one that first opened the link has
  // not.
  expect([roleOf(INES, "brand", "11"), roleOf(JONAS, "brand", "11")]).toEqual(["admin", undefined]);
  expect(dashboard.problems).toEqual([]);
});

test("on a shared computer, what a colleague was typing waits while somebody new takes an invitation", async () => {
  const desk = await dashboard.openSignedIn("/event/101/details");
  const name = desk.getByLabel("Event Name", { exact: true });
  // Marks this browser as shared. Storage belongs to the context, so the page opened below sees
  // the mark as well.
  await desk.evaluate(() => localStorage.setItem("ksr_shared_computer", "true"));
  await name.fill("Half typed");
  // The same context makes this a second tab of one browser, with the same session. Leaving the
  // account here therefore also takes the first tab to the sign-in form, which is filled in next.
  const page = await dashboard.open(invite("event", "105", INES), { context: desk.context() });
  await press(page, "Use another account");
  await signInThroughForm(desk);
  await name.waitFor();
  // The text was never saved, so it can only have been kept in the browser while the colleague was
  // signed out.
  await expect.poll(() => name.inputValue()).toBe("Half typed");
  expect(dashboard.problems).toEqual([]);
});

test("a shared link sends a known address to sign in, and back", async () => {
  // With no address in the invitation, the page has to ask for one before it can tell a newcomer
  // from somebody who has an account.
  const page = await dashboard.open(invite("event", "105"));
  await page.getByLabel("Email").fill(JONAS);
  await press(page, "Continue");
  await page.getByRole("link", { name: "Sign in to accept" }).click();
  await page.getByLabel("Password", { exact: true }).waitFor();
  // The address given on the invitation is carried over to the sign-in form.
  expect(await page.getByLabel("Email").inputValue()).toBe(JONAS);
  await signInThroughForm(page, JONAS);
  await press(page, "Accept invitation");
  // The full address is given because this road ends on the home page, not on the list of events.
  await page.waitForURL(`${dashboard.server.url}/`);
  expect(roleOf(JONAS, "event", "105")).toBe("admin");
  expect(dashboard.problems).toEqual([]);
});

test("a vendor's invitation makes an account and hands its address to the sign-in", async () => {
  const vendor = { kind: "vendor", resourceId: 7, resourceName: "Oak Catering", role: "member" } as const;
  const link = inviteToJoin(dashboard.server.world, { ...vendor, email: "noor@oak.example" });
  // Opened while signed in as somebody else, who has to step aside before the account form
  // appears.
  const page = await dashboard.openSignedIn(link, { email: JONAS });
  await press(page, "Use another account");
  await fillAccount(page);
  await press(page, "Create account and join");
  await page.getByText("You have joined Oak Catering.").waitFor();
  await page.getByRole("link", { name: "Continue" }).click();
  // The new account isn't signed in by joining: Continue leads to the sign-in form, with the
  // invited address already in place.
  expect(await page.getByLabel("Email").inputValue()).toBe("noor@oak.example");
  expect(dashboard.problems).toEqual([]);
});
