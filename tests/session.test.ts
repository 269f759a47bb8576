/*
 * Breaks and ends sessions in several ways and checks where the user lands: server errors, no
 * connection, an expired session, and a sign-out in another tab. Failures are made by intercepting
 * requests or by removing sessions from the world, so the page learns of them as it would from a
 * real server. Most checks wait for an event's name, which shows that the list has loaded again.
 */
import type { Page } from "playwright-core";
import { afterEach, expect, test } from "vitest";
import { DEMO } from "../local-api/seed.ts";
import { signInThroughForm, signOutThroughMenu, useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();
afterEach(() => dashboard.closePages());

const anEvent = (page: Page) => page.getByText("The Velvet Foxes").first();
const expiryNotice = (page: Page) => page.getByText("Your session has ended");

test("a server that is down at the start says so, keeps the session and recovers on retry", async () => {
  const page = await dashboard.openSignedIn("/events");
  // Each API request gets a 502. That says nothing about the session, so the page must stay at
  // /events and not go to the sign-in.
  await page.route("**/api/**", (route) => route.fulfill({ status: 502, body: "Bad gateway" }));
  await page.reload();
  await page.getByRole("heading", { name: "We can’t reach the server" }).waitFor();
  expect(new URL(page.url()).pathname).toBe("/events");

  await page.unrouteAll();
  await page.getByRole("button", { name: "Try again" }).click();
  await anEvent(page).waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("a sign-in that reaches no server says so and works on the next try", async () => {
  const page = await dashboard.open("/signin?next=/events");
  // Aborting means that no response comes at all, unlike the error status in the test above.
  await page.route("**/api/**", (route) => route.abort());
  await signInThroughForm(page);
  await page.getByText("We couldn't reach the server").waitFor();

  await page.unrouteAll();
  await signInThroughForm(page);
  await anEvent(page).waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("a session that expires leads to the sign-in and back to the same address", async () => {
  const page = await dashboard.openSignedIn("/events?from=mail");
  await anEvent(page).waitFor();
  const { sessions } = dashboard.server.world;
  // Taken away on the server's side, so the page still believes that it is signed in until it next
  // asks.
  for (const { id } of sessions.all()) sessions.remove(id);
  // Coming back online asks the server again, as every other request would.
  await page.evaluate(() => dispatchEvent(new Event("online")));

  await page.waitForURL((url) => url.pathname === "/signin");
  await expiryNotice(page).waitFor();
  await signInThroughForm(page);
  await anEvent(page).waitFor();
  // The query has to survive the way through the sign-in, not just the path.
  expect(page.url()).toBe(`${dashboard.server.url}/events?from=mail`);
  expect(dashboard.problems).toEqual([]);
});

test("two tabs agree on signing out, and on signing in again", { timeout: 120_000 }, async () => {
  const first = await dashboard.openSignedIn("/events");
  // Pages of one context share cookies and storage, so this tab is signed in without a form of its
  // own.
  const second = await dashboard.open("/events", { context: first.context() });
  for (const tab of [first, second]) tab.setDefaultTimeout(30_000);
  await Promise.all([anEvent(first).waitFor(), anEvent(second).waitFor()]);
  const third = await dashboard.open("/event/101/details", { context: first.context() });
  // Unsaved typing in a third tab; the question about leaving has to appear in the first, where
  // the user signs out.
  await third.getByLabel("Event Name", { exact: true }).fill("Typed");

  await signOutThroughMenu(first);
  const question = first.getByRole("dialog", { name: "Leave without saving?" });
  await question.getByText("• Details | Winter Lights").waitFor();
  await question.getByRole("button", { name: "Sign out" }).click();
  await second.waitForURL((url) => url.pathname === "/signin");
  // Signing out on purpose must not be reported to the other tab as an expired session.
  expect(await expiryNotice(second).count()).toBe(0);

  await signInThroughForm(second, DEMO.email);
  // The first tab is not touched after the sign-in in the second; it has to return to the events
  // by itself.
  await anEvent(first).waitFor();
  expect(dashboard.problems).toEqual([]);
});
