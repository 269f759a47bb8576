/*
 * Runs whole sign-ins against a local server, with the test playing the system's browser: it takes
 * the address that the shell opened, answers it, and follows the way back to the application. The
 * first two tests use the real dashboard and look at what the user sees; the others call the
 * bridge from plain pages and look at the results and failures themselves.
 */
import { createHash } from "node:crypto";
import { expect, test } from "vitest";
import { DEMO } from "../../local-api/seed.ts";
import { signInThroughForm } from "../../tests/dashboard.ts";
import { PLAIN_PAGES, scratchFolder, signIn, startShell, type TestShell, until } from "./test-shell";

/**
 * The challenge is the verifier's SHA-256 digest in base64url, which is how the tests tie a
 * returned verifier to the challenge sent earlier.
 */
const challengeOf = (verifier = ""): string => createHash("sha256").update(verifier).digest("base64url");

/** The address that the system's browser is given next. */
const nextOpened = (shell: TestShell): Promise<URL> => until(() => new URL(shell.desk.opened.shift() ?? ""));

/** Calls the bridge from the tab; a failure answers its message. */
const call = async (shell: TestShell, member: string, ...args: unknown[]) =>
  (await shell.tab()).page.evaluate<Record<string, string>>(
    `desktop.${member}(...${JSON.stringify(args)}).catch((failure) => ({ failure: failure.message }))`,
  );

test("an organiser is signed in in the next tab and after a restart, and the next person starts at home", async () => {
  const userData = scratchFolder();
  const shell = await startShell({ userData });
  const tab = await shell.tab();
  await signIn(tab);
  expect(tab.contents.getURL()).toMatch(/^ze-rariravo:\/\/-\//);
  const second = await shell.openTab();
  await second.page.getByText("The Velvet Foxes").first().waitFor();
  const messages = [...(await tab.page.consoleMessages()), ...(await second.page.consoleMessages())];
  expect(messages.map((message) => message.text()).filter((text) => /Security Policy|CORS/.test(text))).toEqual([]);
  await shell.quit();

  const again = await startShell({ userData, server: shell.server });
  const { page } = await again.tab();
  const asked: string[] = [];
  // Cuts the build's suffix off the script's name: `/assets/frame-x1.js` is noted as
  // `/assets/frame`.
  page.on("request", (request) => asked.push(new URL(request.url()).pathname.replace(/(?<=frame)-.*/, "")));
  await page.goto(new URL("/event/101/tickets", page.url()).href);
  const title = page.getByRole("main").getByRole("heading", { name: "Tickets", level: 1 });
  await title.waitFor();
  // The boot page's own questions, whose answers the dashboard takes.
  const answers = ["/api/auth", "/api/events/", "/api/events/101/"];
  // The filter keeps repeats, so equality also proves that each question was asked just once, by
  // the boot page and not again by the dashboard.
  expect(asked.filter((path) => answers.includes(path)).toSorted()).toEqual(answers);
  // A script that was never requested has index -1, which fails the comparison as well.
  expect(asked.indexOf("/api/events/101/")).toBeLessThan(asked.indexOf("/assets/frame"));

  const { sessions } = shell.server.world;
  // The sessions end on the server only; the shell still holds its own entry. The reload therefore
  // has to ask for a sign-in, and the same person must then get back to the tickets page.
  for (const { id } of sessions.all()) sessions.remove(id);
  await page.reload();
  await signInThroughForm(page);
  await title.waitFor();

  // The last page was `/event/101/tickets`, but somebody else signs in after this restart and must
  // land on `/`.
  for (const { id } of sessions.all()) sessions.remove(id);
  await again.quit();
  const { page: next } = await (await startShell({ userData, server: shell.server })).tab();
  await signInThroughForm(next, "jonas@door.example");
  await next.getByRole("heading", { name: "Welcome to Kestrune" }).waitFor();
  expect(new URL(next.url()).pathname).toBe("/");
}, 300_000);

test("the sign-in page's Google button leads through the browser to the organiser's events", async () => {
  const shell = await startShell();
  const { page } = await shell.tab();
  const google = page.getByRole("button", { name: /Google/ });
  await google.click();
  // The browser's page is closed, which nobody tells the application.
  await nextOpened(shell);
  // The first attempt is still open at this point, and it must not keep a second one from
  // starting.
  await google.click();
  const body = new URLSearchParams({ email: DEMO.email });
  const back = await fetch(await nextOpened(shell), { method: "POST", body });
  expect(await back.text()).toContain("Signed in");
  await page.getByText("The Velvet Foxes").first().waitFor();
});

test("a sign-in with Google comes back through the loopback, unless its state is wrong or nobody comes", async () => {
  const shell = await startShell({ pages: PLAIN_PAGES, signInSettings: { googleClientId: "our-client" } });
  async function begin() {
    // Not awaited, because the call settles only once the callback has come, the state was wrong
    // or the time ran out.
    const outcome = call(shell, "googleSignIn");
    const asked = Object.fromEntries((await nextOpened(shell)).searchParams);
    const comeBack = (state = asked.state) => fetch(`${asked.redirect_uri}?code=the-code&state=${state}`);
    return { outcome, asked, comeBack };
  }

  // One wrong state ends the attempt for good: the callback gets 400, the page gets the failure,
  // and the right state sent afterwards finds nobody listening.
  const forged = await begin();
  expect((await forged.comeBack("wrong")).status).toBe(400);
  expect(await forged.outcome).toEqual({ failure: "State mismatch" });
  await expect(forged.comeBack()).rejects.toThrow("fetch failed");

  const abandoned = await begin();
  // Moves the shell's clock by 300,000 ms, so the time limit passes without a real wait.
  shell.clock.advance(5 * 60_000);
  expect(await abandoned.outcome).toEqual({ failure: "Google sign-in timed out (no callback received)" });

  const { asked, comeBack, outcome } = await begin();
  expect(await (await comeBack()).text()).toContain("Signed in");
  // The verifier isn't known beforehand, so it is split off here and checked below through its
  // digest.
  const { code_verifier, ...result } = await outcome;
  expect(result).toEqual({ code: "the-code", redirect_uri: asked.redirect_uri });
  expect(asked).toMatchObject({ client_id: "our-client", code_challenge: challengeOf(code_verifier) });
});

test("a passkey is asked for on the platform's own page only", async () => {
  const shell = await startShell({ pages: PLAIN_PAGES });
  const ownPage = "https://www.kestrune.example/desktop-sign-in/passkey";
  const expired = { failure: "Passkey sign-in expired. Please try again." };

  const misled = await call(shell, "preparePasskeySignIn");
  expect(
    await call(shell, "completePasskeySignIn", misled.handoff_id, "https://outside.example/desktop-sign-in/passkey"),
  ).toEqual({ failure: "Invalid passkey authorization URL." });
  // The foreign address has used up the hand-off, so even the right page is refused with the same
  // id.
  expect(await call(shell, "completePasskeySignIn", misled.handoff_id, ownPage)).toEqual(expired);
  expect(await call(shell, "openPasskeyEnrollment", "https://outside.example/passkeys/add")).toHaveProperty("failure");
  // None of the refused addresses may have reached the browser.
  expect(shell.desk.opened).toEqual([]);

  // Cancelling comes after the browser has opened, so it has to end a wait that is already under
  // way.
  const left = await call(shell, "preparePasskeySignIn");
  const leaving = call(shell, "completePasskeySignIn", left.handoff_id, ownPage);
  await nextOpened(shell);
  await call(shell, "cancelPasskeySignIn", left.handoff_id);
  expect(await leaving).toEqual({ failure: "Passkey sign-in cancelled." });

  const { handoff_id, redirect_uri, state, code_challenge } = await call(shell, "preparePasskeySignIn");
  // Left pending, since the callback that settles it is sent further down.
  const outcome = call(shell, "completePasskeySignIn", handoff_id, ownPage);
  expect((await nextOpened(shell)).href).toBe(ownPage);
  const code = "ab".repeat(32);
  await fetch(`${redirect_uri}?code=${code}&state=${state}`);
  const { code_verifier, ...result } = await outcome;
  expect(result).toEqual({ code, redirect_uri });
  expect(challengeOf(code_verifier)).toBe(code_challenge);
  // A finished hand-off can't be used a second time.
  expect(await call(shell, "completePasskeySignIn", handoff_id, ownPage)).toEqual(expired);
});
