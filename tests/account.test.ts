/*
 * Drives the account page in a browser against a local server, from the profile and password to
 * keys, tokens, agent access and deletion. Most tests start with `openAsNew`, which creates a user
 * in the server's world and opens the page signed in as that user. They then work through visible
 * labels, and check the outcome on the page and often in the server's world too, which they can
 * read and change directly. Failures are staged by answering a request in the browser before it
 * reaches the server.
 */
import type { Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { agentSessionsOf } from "../local-api/account/account.ts";
import { createAccount } from "../local-api/auth/accounts.ts";
import { currentAuthenticatorCode } from "../local-api/auth/two-factor.ts";
import { DEMO } from "../local-api/seed.ts";
import type { UserRow } from "../local-api/world.ts";
import { joinTeam } from "../local-api/teams.ts";
import { button, signInThroughForm, signOutThroughMenu, useDashboard } from "./dashboard.ts";
import { cardOf, chooseFromCard } from "./event-cards.ts";

const dashboard = useDashboard();

const field = (within: Page | Locator, label: string) => within.getByLabel(label, { exact: true });
const section = (page: Page, name: string) => page.getByRole("region", { name, exact: true });
const confirm = (page: Page, name: string) => button(page.getByRole("dialog"), name).click();
/**
 * The answer that `page.route` gives in the server's place where a test needs a request to fail.
 */
const fault = { status: 500, json: {} };

/** What a screen reader says about a field beside its name. */
const descriptionOf = (input: Locator) =>
  input.evaluate((element) => element.ariaDescribedByElements?.map((each) => each.textContent).join(" "));

/** The account page of a user whom no other test knows. */
async function openAsNew(firstName: string, more: Partial<UserRow> = {}) {
  const email = `${firstName.toLowerCase()}@new.example`;
  const account = { email, firstName, lastName: "Reed", password: DEMO.password };
  // `more` is laid over the finished account, for fields that aren't passed to `createAccount`,
  // such as `hasGoogleLink`. It happens before the page opens, so the first load already shows
  // them.
  const user = Object.assign(createAccount(dashboard.server.world, account), more);
  return { user, page: await dashboard.openSignedIn("/account", { email }) };
}

test("the profile is saved, and what is wrong with it stands beside its field", async () => {
  const { page, user } = await openAsNew("Ada");
  // A lone space has to count as empty. The address is changed in the same go without its
  // confirmation, so one press must bring up both messages.
  await field(page, "First name").fill(" ");
  await field(page, "Email address").fill(DEMO.email);
  await button(page, "Save changes").click();
  await expect.poll(() => descriptionOf(field(page, "First name"))).toBe("Required");
  expect(await descriptionOf(field(page, "Confirm email address"))).toBe("The email addresses do not match");

  await field(page, "First name").fill("Adaeze");
  // Now the two addresses agree, and what remains wrong is that the address belongs to the demo
  // account.
  await field(page, "Confirm email address").fill(DEMO.email);
  await button(page, "Save changes").click();
  await expect.poll(() => descriptionOf(field(page, "Email address"))).toBe("Another account has this address.");

  await field(page, "Email address").fill("adaeze@new.example");
  await field(page, "Confirm email address").fill("adaeze@new.example");
  // The wait starts before the press, and is awaited only after it; otherwise the request could be
  // gone before anybody listens.
  const saving = page.waitForRequest((request) => request.method() === "PATCH");
  await button(page, "Save changes").click();
  // `toEqual` fails on any further key, so this also shows that password fields left empty are not
  // sent.
  expect((await saving).postDataJSON().data.attributes).toEqual({
    email: "adaeze@new.example",
    firstName: "Adaeze",
    lastName: "Reed",
    disconnect: false,
  });
  await page.getByText("Your account is updated.").waitFor();
  // The name outside the form has to follow as well, without a reload.
  await page.locator("button.account-row", { hasText: "Adaeze" }).waitFor();
  expect(user.password).toBe(DEMO.password);
  expect(dashboard.problems).toEqual([]);
});

test("a changed password signs in, and Google's link can be removed", async () => {
  const { page, user } = await openAsNew("Ben", { hasGoogleLink: true });
  // Exactly 7 characters, one below the limit, while "8 chars!" further down has exactly 8. The
  // confirmation is still empty, so both messages are due.
  await field(page, "New password").fill("7 chars");
  await button(page, "Save changes").click();
  await page.getByText("Your password must have at least 8 characters").waitFor();
  await page.getByText("The passwords do not match").waitFor();

  await field(page, "New password").fill("8 chars!");
  await field(page, "Confirm password").fill("8 chars!");
  // Looked up while the form still holds the password and before it is saved, since a draft kept
  // in the browser would show up here. The fragment "chars" is enough to find it.
  expect(await page.evaluate(() => JSON.stringify([sessionStorage, localStorage]))).not.toContain("chars");
  await button(page, "Save changes").click();
  await page.getByText("your password is changed").waitFor();
  expect(await field(page, "New password").inputValue()).toBe("");

  await page.getByText("Disconnect my Google sign-in").click();
  await button(page, "Save changes").click();
  await page.getByText("the linked sign-in is disconnected").waitFor();
  expect(await page.getByText("Disconnect my Google sign-in").count()).toBe(0);

  await signOutThroughMenu(page);
  // Only a real sign-in with the new password shows that the server took it over.
  await signInThroughForm(page, user.email, "8 chars!");
  await page.locator("button.account-row").waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("an unverified user is led to the identity check, and its result shows by itself", async () => {
  const { page } = await openAsNew("Cleo");
  // On a screen this small the result can lie outside the view, which the check of its position
  // below depends on.
  await page.setViewportSize({ width: 380, height: 740 });
  await button(page, "Go to verification").click();
  // Enter goes to whatever has the focus after the press above, so the focus must have moved to
  // the control that opens the provider. The wait for the new tab has to begin before the key.
  const opening = page.context().waitForEvent("page");
  await page.keyboard.press("Enter");
  const provider = await opening;
  await button(provider, "Confirm my identity").click();
  await provider.getByText("Your identity is confirmed.").waitFor();
  await provider.close();
  const outcome = page.getByText("Your identity is verified.").first();
  const isInView = () => outcome.evaluate((text) => text.getBoundingClientRect().top > 0);
  // Nothing is pressed or reloaded after the provider's tab closes, so the page must find out by
  // itself, and gets 15 seconds for it.
  await expect.poll(isInView, { timeout: 15_000 }).toBe(true);
  expect(dashboard.problems).toEqual([]);
});

test("somebody who may not publish yet verifies, goes back to where they were, and publishes", async () => {
  const { user, page } = await openAsNew("Pia");
  const { events } = dashboard.server.world;
  const own = { displayName: "Pia's Quiz", slug: "pias-quiz" };
  // A copy of a seeded event; the fields after the spread replace those of event 103, so it starts
  // out unpublished.
  const event = events.create({
    ...events.find("103")!,
    ...own,
    status: "unpublished",
    scheduledAt: "",
    flagIsStripeConnected: false,
  });
  // Has to come before the list of events is opened, where the new user needs a card with
  // "Publish" on it.
  joinTeam(dashboard.server.world, user.id, "event", event.id, "admin");
  await page.goto(`${dashboard.server.url}/events`);
  await chooseFromCard(cardOf(page, own.displayName), "Publish");
  await confirm(page, "Publish");
  // The first confirmation doesn't publish: it leads to a second dialog, which offers the identity
  // check instead.
  await confirm(page, "Verify");
  const opening = page.context().waitForEvent("page");
  await button(page, "Go to verification").click();
  await page.keyboard.press("Enter");
  const provider = await opening;
  await button(provider, "Confirm my identity").click();
  await provider.getByText("Your identity is confirmed.").waitFor();
  await provider.close();

  await button(page, "Back to where you were").click();
  // Verifying doesn't publish the event by itself, so the user chooses it again. This time one
  // confirmation is enough.
  await chooseFromCard(cardOf(page, own.displayName), "Publish");
  await confirm(page, "Publish");
  await expect.poll(() => events.find(event.id)?.status, { timeout: 15_000 }).toBe("published");
  expect(dashboard.problems).toEqual([]);
}, 90_000);

test("a press on a button counts although leaving the field moves it", async () => {
  const { page } = await openAsNew("Quin");
  await button(page, "Delete account").click();
  const dialog = page.getByRole("dialog");
  await dialog.getByRole("textbox").fill("somebody else");
  // Presses 2 pixels below the button's upper edge and holds for 300 ms. Leaving the field can
  // shift the button in that time, so the release may land beside it, where a browser would not
  // count a click on the button.
  await button(dialog, "Cancel").click({ position: { x: 20, y: 2 }, delay: 300 });
  await expect.poll(() => dialog.isVisible(), { timeout: 10_000 }).toBe(false);
});

test("a regenerated key takes the old one's place; a key that could not be read is not offered to be made", async () => {
  const { page } = await openAsNew("Dov");
  const card = section(page, "API Key");
  await button(card, "Generate API Key").click();
  const first = await card.locator("code").innerText();
  await button(card, "Regenerate").click();
  await confirm(page, "Regenerate API Key");
  // Polled, as the old key may stay on the page until the new one arrives.
  await expect.poll(() => card.locator("code").innerText()).not.toBe(first);
  expect(await section(page, "Revenue API Key").count()).toBe(0);

  // Only the general key's requests fail, and only on this page; the admin's page further down has
  // no such route.
  await page.route("**/api-keys/general", (route) => route.fulfill(fault));
  await page.reload();
  await card.getByText("We could not load this key.").waitFor();
  // "No key yet" and "key not loaded" must look different: the offer to generate one would tell
  // the user that none exists.
  expect(await button(card, "Generate API Key").count()).toBe(0);

  // The counterpart of the check above, where an ordinary user had no section for the revenue key.
  const { page: admin } = await openAsNew("Eve", { isSuperAdmin: true });
  await button(admin, "Generate Revenue API Key").waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("a token is shown once, replaced and revoked", async () => {
  const { page } = await openAsNew("Finn");
  const card = section(page, "Personal access tokens");
  await button(card, "New token").click();
  await confirm(page, "Create token");
  await page.getByText("Give the token a name.").waitFor();
  await field(page, "Name").fill(" Nightly report ");
  await confirm(page, "Create token");
  const first = await card.locator("code").innerText();
  expect(first).toMatch(/^pat_/);

  await button(card, "Replace").click();
  await confirm(page, "Replace token");
  await card.getByText("The old value works until").waitFor();
  expect(await card.locator("code").innerText()).not.toBe(first);

  await page.reload();
  await card.getByText("Nightly report").waitFor();
  // Checked once the token's name is back in the list, so the value isn't missing merely because
  // the list is still loading. The prefix stands for any token value.
  expect(await page.content()).not.toContain("pat_");

  // The replacement succeeds here, but its answer lacks the new value. The page must say so, and
  // must not show any earlier value in its place.
  await page.route("**/rotate", (route) => route.fulfill({ json: { data: { id: "1", attributes: {} } } }));
  await button(card, "Replace").click();
  await confirm(page, "Replace token");
  await page.getByText("we couldn't show its new value").waitFor();
  expect(await card.locator("code").count()).toBe(0);

  await button(card, "Revoke").click();
  await confirm(page, "Revoke token");
  await card.getByText("You have no tokens yet.").waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("the authenticator app is turned on, backed up by text message, and turned off", async () => {
  const { page, user } = await openAsNew("Gita");
  const card = section(page, "Authenticator app");
  await button(card, "Turn on authenticator").click();
  await field(card, "Password").fill("not it");
  await button(card, "Show setup").click();
  await page.getByText("That password is not correct.").waitFor();
  await field(card, "Password").fill(DEMO.password);
  await button(card, "Show setup").click();
  await card.getByAltText("Authenticator QR code").waitFor();
  // The code is asked for only after the QR code shows, when the setup has begun; the `!` relies
  // on that order.
  await field(card, "Authenticator code").fill(currentAuthenticatorCode(dashboard.server.world, user)!);
  await button(card, "Turn on authenticator").click();
  await page.getByText("Authenticator app is on.").waitFor();

  await field(card, "Password").fill(DEMO.password);
  // Too short for a mobile number, so the form has to object before a code can be sent.
  await field(card, "Mobile number").fill("+447700");
  await button(card, "Text me a code").click();
  await card.getByText("Enter a valid mobile number").waitFor();
  await field(card, "Mobile number").fill("+447700900123");
  await button(card, "Text me a code").click();
  await button(card, "Verify number").click();
  await card.getByText("Text codes can go to +447700900123").waitFor();

  // The text message goes first, while the authenticator it backs up is still on. In each round
  // the same words name the button that opens the password form, the one that submits it and the
  // one that confirms.
  for (const action of ["Remove text message", "Turn off authenticator"]) {
    await button(card, action).click();
    await field(card, "Password").fill(DEMO.password);
    await button(card, action).click();
    await confirm(page, action);
    // Without this wait the next round could fill in the password field that is about to vanish.
    await field(card, "Password").waitFor({ state: "detached" });
  }
  await button(card, "Turn on authenticator").waitFor();
  expect(user.twoFactorCode).toBeUndefined();
  expect(dashboard.problems).toEqual([]);
});

test("an agent's access is ended, and stays listed when that fails", async () => {
  const sessions = agentSessionsOf(dashboard.server.world);
  // Takes the name and the approval time from one session before the page loads, to see what its
  // row shows instead: "Unnamed agent" and a dash.
  sessions.change("agent/2", { app_name: null, approved_at: null });
  const page = await dashboard.openSignedIn("/account");
  const card = section(page, "Agent access");
  const row = (name: string) => card.getByRole("row").filter({ hasText: name });
  await row("Unnamed agent").getByText("—").waitFor();
  expect(await card.getByText("Door app").count()).toBe(0);

  // With `times: 1` only the first attempt fails; the second reaches the server.
  await page.route("**/oauth/sessions/*", (route) => route.fulfill(fault), { times: 1 });
  await button(row("Box office helper"), "End access").click();
  await confirm(page, "End access");
  await page.getByText("We could not end the access of Box office helper.").waitFor();

  // Pressing the same row's button again also proves that the failed attempt left the row in the
  // list.
  await button(row("Box office helper"), "End access").click();
  await confirm(page, "End access");
  await row("Box office helper").waitFor({ state: "detached" });
  expect(sessions.find("agent/1")).toBeUndefined();
  expect(dashboard.problems).toEqual([]);
});

test("the only owner of a brand is told what stands in the way of deleting the account", async () => {
  const page = await dashboard.openSignedIn("/account#delete-account");
  await button(page, "Delete account").click();
  const link = page.getByRole("link", { name: "Open the team of Lantern Hall" });
  expect(await link.getAttribute("href")).toBe("/brand/10/team");
  // The obstacle is named at once, in place of the dialog that would ask for the email address.
  expect(await page.getByRole("dialog").count()).toBe(0);
  expect(dashboard.problems).toEqual([]);
});

test("an account is deleted, and its user signed out for good", async () => {
  const { page, user } = await openAsNew("Hugo");
  await button(page, "Delete account").click();
  // An address that exists but belongs to another account; only the user's own may confirm the
  // deletion.
  await field(page, "Type your email address to confirm").fill(DEMO.email);
  await confirm(page, "Delete my account");
  await page.getByText("This is not the address of your account.").waitFor();
  await field(page, "Type your email address to confirm").fill(user.email);
  await confirm(page, "Delete my account");
  await page.getByRole("heading", { name: "Your account is deleted" }).waitFor();
  expect(dashboard.server.world.users.find(user.id)).toBeUndefined();

  await page.getByRole("link", { name: "Go to sign-in" }).click();
  await signInThroughForm(page, user.email);
  await page.getByRole("alert").waitFor();
  expect(new URL(page.url()).pathname).toBe("/signin");
  // The sign-in must fail as an ordinary refusal. A message about an expired session would mean
  // that the page still reckons with the deleted user's old one.
  expect(await page.getByText("session has expired").count()).toBe(0);
  expect(dashboard.problems).toEqual([]);
});
