/*
 * Tests the Google and Apple sign-ins against a fake macOS add-on, so no real sheet appears.
 * storeBuild supplies mocks for the add-on's functions, and a test replaces the one whose
 * behaviour matters to it. Google's sign-in still starts its real loopback listener, so a fake
 * sheet can complete it with an ordinary request.
 */
import { createHash } from "node:crypto";
import { expect, test, vi } from "vitest";
import { appleSignInDesktop } from "./apple";
import { googleSignInDesktop } from "./google";
import type { AppleCredential, MacAuth } from "./mac-auth";

// Any module in the import chain that asks for shell gets an empty object, so opening a browser
// through it would throw.
vi.mock("electron", () => ({ shell: {} }));

const storeBuild = (addon: Partial<MacAuth>) => ({
  addon: { startWebAuthSession: vi.fn(), cancelWebAuthSession: vi.fn(), signInWithApple: vi.fn(), ...addon },
  isStoreBuild: true,
});
/**
 * Turns a rejection into its message, so that one table column can hold a result or a failure.
 */
const outcomeOf = (signIn: Promise<unknown>) => signIn.catch((failure: Error) => failure.message);

test.each([
  ["cancelled", null],
  ["No network", "The sign-in window closed unexpectedly. Please try again."],
])("a sheet that ends with %j ends the sign-in", async (ending, outcome) => {
  // setImmediate ends the sheet only after startWebAuthSession has returned.
  const system = storeBuild({ startWebAuthSession: (_url, _scheme, _window, ended) => setImmediate(ended, ending) });
  expect(await outcomeOf(googleSignInDesktop(system))).toBe(outcome);
});

test("the sheet is closed once the code has come", async () => {
  const system = storeBuild({
    startWebAuthSession(url) {
      const asked = new URL(url).searchParams;
      // Plays Google's return. The state has to be the one from the address, or the listener would
      // answer 400 and fail the wait.
      void fetch(`${asked.get("redirect_uri")}?code=abc&state=${asked.get("state")}`);
      return "the sheet";
    },
  });
  expect(await googleSignInDesktop(system)).toMatchObject({ code: "abc" });
  // What startWebAuthSession returned is the handle by which the sheet is cancelled.
  expect(system.addon.cancelWebAuthSession).toHaveBeenCalledExactlyOnceWith("the sheet");
});

test("the store's edition never falls back on the browser", async () => {
  await expect(googleSignInDesktop({ addon: null, isStoreBuild: true })).rejects.toThrow("could not be opened");
});

const ada = { identityToken: "token", givenName: "Ada", familyName: "Byron" };

// Columns are the error, the credential and the expected outcome. A cancelled sheet gives null,
// while neither error nor credential counts as a failure.
test.each<[string | null, AppleCredential | null, unknown]>([
  [null, ada, { idToken: "token", nonce: "raw", firstName: "Ada", lastName: "Byron" }],
  ["cancelled", null, null],
  ["No account", null, "No account"],
  [null, null, "Apple returned no credential."],
])("Apple, which sees only the nonce's digest, answers %j and %j", async (error, credential, outcome) => {
  const signInWithApple = vi.fn<MacAuth["signInWithApple"]>((_nonce, _window, done) => done(error, credential));
  expect(await outcomeOf(appleSignInDesktop("raw", storeBuild({ signInWithApple })))).toEqual(outcome);
  expect(signInWithApple.mock.lastCall?.[0]).toBe(createHash("sha256").update("raw").digest("hex"));
});

test("Apple is offered in the store's edition only", async () => {
  await expect(appleSignInDesktop("raw", { ...storeBuild({}), isStoreBuild: false })).rejects.toThrow("not available");
});
