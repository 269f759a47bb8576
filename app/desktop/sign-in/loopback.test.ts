/*
 * Drives both loopback listeners over real HTTP, playing the browser that comes back from a
 * sign-in. Tests start a listener through google() or passkey(), which record it in a shared list
 * so that afterEach can close it, and then check the HTTP answer, the outcome of the wait, or
 * both. The main contrast is that a wrong return fails Google's wait but leaves the passkey's
 * running.
 */
import { request } from "node:http";
import { afterEach, expect, test } from "vitest";
import { type Loopback, startGoogleLoopback, startPasskeyLoopback } from "./loopback";

const STATE = "s".repeat(22);
/**
 * 64 lowercase hex digits, the form that the passkey listener demands.
 */
const CODE = "0a".repeat(32);
let open: Loopback[] = [];

async function google(limit = 10_000) {
  const loopback = await startGoogleLoopback(STATE, limit);
  open.push(loopback);
  return loopback;
}
async function passkey(limit = 10_000) {
  const loopback = await startPasskeyLoopback(STATE, limit);
  open.push(loopback);
  return loopback;
}
afterEach(() => {
  for (const { close, wait } of open) {
    close();
    wait.dismiss();
  }
  open = [];
});

/**
 * The extra text is joined straight to the path, so "x" asks for /callbackx.
 */
async function comeBack({ redirectUri }: Loopback, query: Record<string, string>, more = "") {
  const answer = await fetch(`${redirectUri}${more}?${new URLSearchParams(query)}`);
  return { status: answer.status, headers: answer.headers, text: await answer.text() };
}

test("Google's code arrives once the state is right", async () => {
  const loopback = await google();
  expect(loopback.redirectUri).toMatch(/^http:\/\/127\.0\.0\.1:\d+\/callback$/);
  const { status, text } = await comeBack(loopback, { code: "4/0A", state: STATE });
  expect([status, text]).toEqual([200, expect.stringContaining("return to Kestrune Varivuvi")]);
  expect(await loopback.wait.code).toBe("4/0A");
});

// Each row holds the query, the wait's failure and a piece of the page. The last row shows that
// error_description wins over error, and that it is escaped on the page but raw in the failure.
test.each([
  [{ code: "4/0A", state: "other" }, "State mismatch", "State mismatch — possible CSRF"],
  [{ state: STATE }, "Callback missing code parameter", "Missing authorisation code"],
  [
    { error: "access_denied", error_description: "<b>No</b>" },
    "Google OAuth error: <b>No</b>",
    "&lt;b&gt;No&lt;/b&gt;",
  ],
])("Google's return with %j fails the sign-in", async (query, failure, shown) => {
  const loopback = await google();
  expect(await comeBack(loopback, query)).toMatchObject({ status: 400, text: expect.stringContaining(shown) });
  await expect(loopback.wait.code).rejects.toThrow(failure);
});

test("a wrong return can't end a passkey sign-in; a right one still does", async () => {
  const loopback = await passkey();
  // One digit short, a foreign state, and capitals. The good return at the end proves that none of
  // them settled the wait.
  for (const query of [
    { code: CODE.slice(1), state: STATE },
    { code: CODE, state: "x" },
    { code: CODE.toUpperCase(), state: STATE },
  ])
    expect(await comeBack(loopback, query)).toMatchObject({ status: 400, text: expect.stringContaining("invalid") });
  expect((await comeBack(loopback, { code: CODE, state: STATE }, "x")).status).toBe(404);
  const { status, headers } = await comeBack(loopback, { code: CODE, state: STATE });
  expect([status, headers.get("cache-control"), headers.get("referrer-policy")]).toEqual([
    200,
    "no-store",
    "no-referrer",
  ]);
  expect(await loopback.wait.code).toBe(CODE);
});

test("a request for something that is no path is answered like any other", async () => {
  const { redirectUri } = await google();
  const status = await new Promise((resolve, reject) => {
    const { port } = new URL(redirectUri);
    // fetch can't send a bare * as its target, so this goes through node:http. The * adds no path
    // to the address the listener parses, so the request counts as one for / and gets 404.
    request({ host: "127.0.0.1", port, method: "OPTIONS", path: "*" }, (answer) => resolve(answer.resume().statusCode))
      .on("error", reject)
      .end();
  });
  expect(status).toBe(404);
});

test("nobody coming back ends the wait in time; a closed window ends it with nothing", async () => {
  await expect((await google(1)).wait.code).rejects.toThrow("timed out (no callback received)");
  await expect((await passkey(1)).wait.code).rejects.toThrow("Passkey sign-in timed out. Please try again.");
  const { wait } = await google();
  wait.dismiss();
  expect(await wait.code).toBeNull();
});
