/*
 * Walks the roads into the dashboard: password, e-mailed code, second factor, Google, Apple and a
 * password reset. The tests act through the pages, and reach into the server's world only for what
 * a user would get elsewhere, such as a code or a link, or to set up an account or end a session.
 * Most roads finish at the list of events. Nearly all then check that the dashboard has gathered
 * no problems.
 */
import type { Page } from "playwright-core";
import { expect, test, vi } from "vitest";
import { createAccount } from "../local-api/auth/accounts.ts";
import { lastMessageTo } from "../local-api/outside/messages.ts";
import { DEMO } from "../local-api/seed.ts";
import { press, signInThroughForm, useDashboard } from "./dashboard.ts";

// These roads cross many pages.
vi.setConfig({ testTimeout: 90_000 });

const dashboard = useDashboard();

const TOBIAS = "tobias@lanternhall.example";
/**
 * An event in the list proves both that the sign-in worked and that the account's data has loaded.
 */
const seesEvents = (page: Page) => page.getByText("The Velvet Foxes").first().waitFor();
/**
 * Takes the latest message, so it must be called after the page has confirmed the sending; an
 * earlier call would return the previous code. With no message the result is empty.
 */
const codeSentTo = (to: string) => lastMessageTo(dashboard.server.world, to)?.code ?? "";

test("an organiser signs in and sees their events", async () => {
  const page = await dashboard.open("/");
  await signInThroughForm(page);
  await seesEvents(page);
  expect(dashboard.problems).toEqual([]);
});

test("a wrong password says so and keeps the typed address", async () => {
  const page = await dashboard.open("/signin");
  await signInThroughForm(page, DEMO.email, "wrong");
  await page.getByRole("alert").getByText("Wrong email or password").waitFor();
  expect(await page.getByLabel("Email").inputValue()).toBe(DEMO.email);
  expect(dashboard.problems).toEqual([]);
});

test("an API that is down says so, and the same form works once it is back", async () => {
  // "//elsewhere.example" is a full address to a browser, not a path. The sign-in must ignore it
  // and end at the server's own start page, as checked below.
  const page = await dashboard.open("/signin?next=//elsewhere.example");
  await page.route("**/api/**", (route) => route.abort());
  await signInThroughForm(page);
  await page.getByRole("alert").getByText("We couldn't reach the server").waitFor();
  await page.unrouteAll();
  // The form isn't filled again: the address and password typed before the failure must still be
  // there.
  await press(page, "Sign in");
  await seesEvents(page);
  expect(page.url()).toBe(`${dashboard.server.url}/`);
  expect(dashboard.problems).toEqual([]);
});

test("somebody who tries to sign up with a known address signs in with an e-mailed code", async () => {
  const page = await dashboard.open(`/registration#email=${DEMO.email}`);
  await page.getByLabel(/I organi[sz]e events/).check();
  // The address arrives in the part after "#" and has to leave the address bar once the form has
  // taken it over.
  expect(page.url()).not.toContain("email");
  await press(page, "Continue");
  await press(page, "Email me a sign-in code");
  await page.getByLabel("Code").fill("0");
  await press(page, "Continue");
  await page.getByRole("alert").getByText("The code is wrong or has expired").waitFor();

  await press(page, "Send a new code");
  await page.getByText("We have sent you a new code.").waitFor();
  await page.reload();
  // The wait before another code can be sent must survive a reload, or reloading would get round
  // it.
  expect(await page.getByRole("button", { name: "Resend in" }).isDisabled()).toBe(true);
  await page.getByLabel("Code").fill(codeSentTo(DEMO.email));
  await press(page, "Continue");
  await seesEvents(page);
  expect(dashboard.problems).toEqual([]);
});

test("a second factor is asked for, refuses a wrong code and takes a texted one", async () => {
  // The encoded target is "/?from=link", so the query has to last through both steps and a reload.
  const page = await dashboard.open("/signin?next=%2F%3Ffrom%3Dlink");
  await signInThroughForm(page, TOBIAS);
  await page.getByLabel("Code").fill("111 111");
  await press(page, "Continue");
  await page.getByRole("alert").getByText("That code did not work").waitFor();
  // After the reload the page still asks for the code, so the half-finished sign-in isn't lost
  // with the form.
  await page.reload();
  await press(page, "Text me a code");
  await page.getByText("We sent a code to the phone number").waitFor();
  await page.getByLabel("Code").fill(codeSentTo("+447700900142"));
  await press(page, "Continue");
  await seesEvents(page);
  expect(page.url()).toContain("from=link");
  expect(dashboard.problems).toEqual([]);
});

test("a sign-in that waited too long for its second factor starts again, and says why", async () => {
  const page = await dashboard.open("/signin");
  await signInThroughForm(page, TOBIAS);
  await page.getByLabel("Code").fill("246810");
  const { sessions } = dashboard.server.world;
  // Removes the sessions that wait for a second factor, as if they had run out. The code stays the
  // same and is accepted in the second round, so the refusal can only come from the missing
  // session.
  for (const { id } of sessions.all((session) => session.pendingTwoFactor)) sessions.remove(id);
  await press(page, "Continue");
  await page.getByText("Your sign-in took too long").waitFor();
  await signInThroughForm(page, TOBIAS);
  await page.getByLabel("Code").fill("246810");
  await press(page, "Continue");
  await seesEvents(page);
  expect(dashboard.problems).toEqual([]);
});

async function answerProvider(page: Page, button: string, answers: Record<string, string> = {}): Promise<void> {
  // Listening starts together with the press, since the popup may open before a later wait begins.
  const [popup] = await Promise.all([page.waitForEvent("popup"), press(page, button)]);
  for (const [label, text] of Object.entries(answers)) await popup.getByLabel(label).fill(text);
  // Enter submits the form and the popup may close during the key press, which makes Playwright
  // reject the call. That is expected here, so the rejection is dropped; whether the sign-in
  // worked is for the caller to check.
  await popup
    .getByLabel("Email")
    .press("Enter", { noWaitAfter: true })
    .catch(() => {});
}

test("Google signs in; a refusal shows under its button and keeps the form", async () => {
  const page = await dashboard.open("/signin");
  await page.getByLabel("Email").fill("typed@example.com");
  // Only the first callback is refused. The second try reaches the server and succeeds from the
  // same page.
  await page.route("**/api/oauth/google/cb", (route) => route.fulfill({ status: 401, json: {} }), { times: 1 });
  await answerProvider(page, "Continue with Google");
  await page.getByRole("alert").getByText("Sign in with Google did not work").waitFor();
  expect(await page.getByLabel("Email").inputValue()).toBe("typed@example.com");
  await answerProvider(page, "Continue with Google");
  await seesEvents(page);
  expect(dashboard.problems).toEqual([]);
});

test("a newcomer whose name Apple keeps to itself is asked for it", async () => {
  const page = await dashboard.open("/registration");
  // Both names are blanked in the popup, so the dashboard has to ask for them before it creates
  // the account.
  await answerProvider(page, "Continue with Apple", { Email: "ada@relay.example", "First name": "", "Last name": "" });
  await page.getByLabel("First name").fill("Ada");
  await page.getByLabel("Last name").fill("Quill");
  await press(page, "Create account");
  await page.getByText("Ada Quill").first().waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("a forgotten password is reset through the e-mailed link, which works once", async () => {
  const email = "forgetful@example.com";
  // An account of its own, as the test changes the password and the demo account must keep the one
  // that other tests sign in with.
  createAccount(dashboard.server.world, { email, firstName: "Finn", lastName: "Moss", password: "forgotten" });
  const page = await dashboard.open("/signin");
  await page.getByLabel("Email").fill(email);
  await press(page, "Forgot your password?");
  await press(page, "Send reset link");
  await page.getByRole("heading", { name: "Check your email" }).waitFor();

  await page.goto(`${dashboard.server.url}/_outside/mailbox`);
  await page.getByRole("link", { name: "Choose a new password" }).click();
  await page.getByLabel("Password", { exact: true }).waitFor();
  expect(page.url()).not.toContain("token");
  // The token has already left the address, so the form must still know it after a reload without
  // finding it there.
  await page.reload();
  // "short" has five characters, one too few, and "other" differs from it, so one press has to
  // bring up both messages.
  await page.getByLabel("Password", { exact: true }).fill("short");
  await page.getByLabel("Repeat password").fill("other");
  await press(page, "Save");
  await page.getByText("at least 6 characters").waitFor();
  await page.getByText("The passwords do not match").waitFor();
  await page.getByLabel("Password", { exact: true }).fill("a new one");
  await page.getByLabel("Repeat password").fill("a new one");
  await press(page, "Save");
  await page.getByText("Your password is changed").waitFor();
  await signInThroughForm(page, email, "a new one");
  await page.getByText("Finn Moss").first().waitFor();

  // The letter's link was used above, so opening it again must lead to asking for a new one.
  const again = await dashboard.open(lastMessageTo(dashboard.server.world, email)?.link?.path);
  await again.getByRole("link", { name: "Ask for a new link" }).click();
  await again.getByRole("button", { name: "Send reset link" }).waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("somebody who resets their password while signed in is told of it at the sign-in", async () => {
  const email = "careful@example.com";
  // The account shares the demo password, because openSignedIn below is given only its e-mail
  // address.
  createAccount(dashboard.server.world, { email, firstName: "Cara", lastName: "Moss", password: DEMO.password });
  // The letter is asked for directly at the API and awaited, so it exists when its link is read on
  // the next line.
  await fetch(`${dashboard.server.url}/api/auth/restore-password`, { method: "POST", body: JSON.stringify({ email }) });
  const page = await dashboard.openSignedIn(lastMessageTo(dashboard.server.world, email)?.link?.path, { email });
  await page.getByLabel("Password", { exact: true }).fill("a new one");
  await page.getByLabel("Repeat password").fill("a new one");
  await press(page, "Save");
  await page.getByText("Your password is changed").waitFor();
  // The change ends the session, so the user lands at the sign-in although they came signed in,
  // and the address carries nothing further.
  expect(page.url()).toBe(`${dashboard.server.url}/signin`);
});
