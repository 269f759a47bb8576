/*
 * Drives the whole sign-in page with `fetch` replaced and, where the desktop shell matters, a
 * made-up `desktop` global that is set before rendering. `openSignIn` gives each page its own
 * store and records what it sends, so the tests judge by requests, visible alerts and the user in
 * the store. Several desktop cases hold a promise open and settle it by hand, to place a late
 * answer exactly after another step.
 */
import { act, render, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { afterEach, describe, expect, test, vi } from "vitest";
import { I18nextProvider } from "react-i18next";
import { Provider } from "react-redux";
import { BrowserRouter } from "react-router";
import { removeCookie, SESSION_COOKIE, setCookie } from "@/kernel/api/cookies";
import { SET_SHARED_STATE } from "@/kernel/store/shared-state";
import { createStore } from "@/kernel/store/store";
import { loadTexts } from "@/test/texts";
import { testUser } from "@/test/users";
import { isDesktopLoopbackCallback } from "../providers/desktop-handoff";
import { SignInPage } from "./SignInPage";

const texts = await loadTexts(["auth"]);
afterEach(() => void vi.unstubAllGlobals());

/**
 * Bodies are kept by path, so a repeated request overwrites the earlier one. The keys stay in the
 * order of first use, which lets a test check the order of the calls.
 */
function openSignIn(shared = {}) {
  const sent: Record<string, string> = {};
  vi.stubGlobal("fetch", async (path: string, { body = "" }: { body?: string }) => {
    sent[path] = body;
    const data = path === "/api/auth" ? testUser() : { url: "https://www.kestrune.example/desktop-sign-in" };
    return Response.json({ data, success: true, message: "The link is on its way." });
  });
  const store = createStore();
  store.dispatch(SET_SHARED_STATE(shared));
  // The invitation stands in the address before rendering, since signing in reads it from there.
  history.replaceState(null, "", "/signin?invitationToken=abc");
  render(
    <I18nextProvider i18n={texts}>
      <Provider store={store}>
        <BrowserRouter>
          <SignInPage />
        </BrowserRouter>
      </Provider>
    </I18nextProvider>,
  );
  return { sent, signedIn: () => waitFor(() => expect(store.getState().auth.user).not.toBeNull()) };
}

/**
 * The long wait leaves time for parts of the page that are loaded on demand, such as the partner's
 * sign-in.
 */
const press = async (name: string | RegExp) =>
  userEvent.click(await screen.findByRole("button", { name }, { timeout: 10_000 }));

test("a partner's page takes the typed address along to its reset request", async () => {
  const { sent } = openSignIn({ isVlDomain: true });
  // Pressed with empty fields on purpose: the exact list of requests at the end shows that this
  // sent nothing.
  await press("LOGIN");
  await userEvent.type(screen.getByLabelText("Email"), "a@b.example");
  // From here on the address is not typed again, so it can reach the request only by being carried
  // into the reset form.
  await press(/FORGOT YOUR PASSWORD/);
  await press("SUBMIT");
  await screen.findByText("The link is on its way.");
  expect(Object.keys(sent)).toEqual(["/api/auth/restore-password"]);
  expect(sent["/api/auth/restore-password"]).toContain("a@b.example");
}, 20_000);

describe("in the desktop application", () => {
  const returned = { code: "c", code_verifier: "v", redirect_uri: "r" };
  const handoff = { isDesktop: true, preparePasskeySignIn: async () => ({ handoff_id: "h" }) };

  test("closing Google's window says nothing; finishing there signs in with the invitation", async () => {
    vi.stubGlobal("desktop", {
      isDesktop: true,
      googleSignIn: vi.fn().mockResolvedValueOnce(null).mockResolvedValue(returned),
    });
    const { sent, signedIn } = openSignIn();
    await press("Sign in with Google");
    // A `null` from the shell means the window was closed: no request has gone out and no alert is
    // shown.
    expect([sent, screen.queryByRole("alert")]).toEqual([{}, null]);
    await press("Sign in with Google");
    await signedIn();
    expect(sent["/api/oauth/google/desktop_cb"]).toBe("code=c&code_verifier=v&redirect_uri=r&invitationToken=abc");
  }, 20_000);

  test("who closed Google's page in the browser presses again, and hears nothing more of the first try", async () => {
    // Takes the first promise's `reject`, so the test can let that try fail after the second has
    // begun.
    let giveUp = (_: Error) => {};
    const googleSignIn = vi
      .fn()
      .mockReturnValueOnce(new Promise((_, reject) => (giveUp = reject)))
      .mockReturnValue(new Promise(() => {}));
    vi.stubGlobal("desktop", { isDesktop: true, googleSignIn });
    openSignIn();
    await press("Sign in with Google");
    await screen.findByText(/^Continue in your browser/);
    await press("Sign in with Google");
    expect(googleSignIn).toHaveBeenCalledTimes(2);
    // The old failure arrives while the second try still waits; the page must keep asking to
    // continue in the browser.
    await act(async () => giveUp(new Error("Google sign-in timed out")));
    expect(screen.queryByRole("alert")).toBeNull();
    screen.getByText(/^Continue in your browser/);
  }, 20_000);

  test("Google's page that is finished after somebody signed in with a password changes nothing", async () => {
    let finish = (_: typeof returned) => {};
    vi.stubGlobal("desktop", { isDesktop: true, googleSignIn: () => new Promise((resolve) => (finish = resolve)) });
    const { sent } = openSignIn();
    await press("Sign in with Google");
    // Stands for a session opened by other means while Google's page was still open. It has to be
    // there before `finish`, or the late answer would be taken for a wanted one.
    setCookie(SESSION_COOKIE, "somebody's");
    await act(async () => finish(returned));
    // Cookies outlast a test, so this one is taken away before the next page is rendered.
    removeCookie(SESSION_COOKIE);
    expect(Object.keys(sent)).not.toContain("/api/oauth/google/desktop_cb");
  }, 20_000);

  test("signing in another way through the browser quietly ends the passkey's wait", async () => {
    // Holds, by hand-off id, the function that makes a waiting hand-off fail. The passkey gets
    // `h1` and waits until it is cancelled; Apple gets `h2` and finishes at once.
    const ends: Record<string, () => void> = {};
    let count = 0;
    vi.stubGlobal("desktop", {
      isDesktop: true,
      preparePasskeySignIn: async () => ({ handoff_id: `h${++count}` }),
      completePasskeySignIn: (id: string) =>
        id === "h2"
          ? Promise.resolve(returned)
          : new Promise((_, reject) => (ends[id] = () => reject(new Error("Passkey sign-in cancelled.")))),
      cancelPasskeySignIn: async (id: string) => ends[id]?.(),
    });
    const { signedIn } = openSignIn();
    await press("Sign in with a passkey");
    // Waits until the passkey's hand-off is really pending, so that the next press has something
    // to cancel.
    await waitFor(() => expect(ends.h1).toBeDefined());
    await press("Continue with Apple");
    await signedIn();
    expect(screen.queryByRole("alert")).toBeNull();
  }, 20_000);

  test("a passkey's hand-off that fails shows the shell's words", async () => {
    const message = "Passkey sign-in timed out. Please try again.";
    vi.stubGlobal("desktop", { ...handoff, completePasskeySignIn: () => Promise.reject(new Error(message)) });
    openSignIn();
    await press("Sign in with a passkey");
    expect((await screen.findByRole("alert")).textContent).toBe(message);
  }, 20_000);

  test("a build without Apple's own sheet goes through the browser", async () => {
    // The shell has the function, but it rejects, so the page can learn only by trying that it
    // must take the browser's way.
    const appleSignIn = () => Promise.reject(new Error("Sign in with Apple is not available."));
    vi.stubGlobal("desktop", { ...handoff, appleSignIn, completePasskeySignIn: async () => returned });
    const { sent, signedIn } = openSignIn();
    await press("Continue with Apple");
    await signedIn();
    // Order counts here: the browser's address is fetched first, then the code is exchanged, and
    // only then is the session read.
    expect(Object.keys(sent)).toEqual(["/api/desktop-sign-in/apple", "/api/desktop-sign-in/exchange", "/api/auth"]);
  }, 20_000);

  // Each row changes one spot of this accepted address, and the untouched one is tested beside it,
  // so a refusal can come only from that change. `replace` swaps the first match alone: "state=s"
  // turned into "state=" leaves 21 of the 22 characters.
  const callback = `http://127.0.0.1:1024/callback?code=${"a".repeat(64)}&state=${"s".repeat(22)}`;
  test.each([
    ["127.0.0.1", "localhost"],
    ["http:", "https:"],
    [":1024", ":1023"],
    [":1024", ""],
    ["/callback", "/callback/"],
    ["code=a", "code=A"],
    ["state=s", "state="],
    ["state=s", "state=."],
    ["http://", ""],
  ])("the way back is refused with %j written as %j", (good, bad) => {
    expect([callback, callback.replace(good, bad)].map(isDesktopLoopbackCallback)).toEqual([true, false]);
  });
});
