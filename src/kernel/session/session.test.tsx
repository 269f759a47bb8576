/*
 * Runs the session's actions, reducer and draft hook on a real store with a stubbed `fetch`, whose
 * requests stay open until a test answers them. A test can thus choose whether a check, a sign-in
 * or a sign-out hears from the server first, and then reads the auth state, the cookie and the
 * toasts. The last group mounts a small form, interrupts it and opens it again to see which input
 * comes back.
 */
import { act, renderHook } from "@testing-library/react";
import { useState, type ReactNode } from "react";
import { Provider } from "react-redux";
import { beforeEach, describe, expect, onTestFinished, test, vi } from "vitest";
import { closeToast, shownToasts } from "@/kit/popups/toast";
import { seedUsers } from "../../../local-api/seed";
import { getCookie, removeCookie, SESSION_COOKIE, setCookie } from "../api/cookies";
import { createStore, rootReducer, type AppStore } from "../store/store";
import { buildAuthQuery, sanitizeNext } from "./next-path";
import { FETCH_SESSION, FETCH_SESSION_FAIL, FETCH_SESSION_SUCCESS, LOGIN, LOGOUT } from "./session-actions";
import { setSharedComputer } from "./shared-computer";
import { runSignOutSteps } from "./sign-out-steps";
import { useKeptDraft } from "./useKeptDraft";
import { checkSessionInTurn } from "./useSessionCheck";

const [mara = null, tobias = null] = seedUsers();

let store: AppStore;
/**
 * Requests in the order they were sent, each with the function that answers it; a body without a
 * status is sent as a 200.
 */
let requests: (RequestInit & { answer: (body: unknown, status?: number) => void })[];
const auth = () => store.getState().auth;
/**
 * Puts the user into the store without a request, so `requests` still starts empty afterwards.
 */
const signIn = (data = mara) => store.dispatch(FETCH_SESSION_SUCCESS({ data }));

beforeEach(() => {
  store = createStore();
  requests = [];
  sessionStorage.clear();
  localStorage.clear();
  // Without this cookie FETCH_SESSION would fail at once and send nothing.
  setCookie(SESSION_COOKIE, "s1");
  for (const { id } of shownToasts()) closeToast(id);
  vi.stubGlobal(
    "fetch",
    (_address: string, request: RequestInit) =>
      new Promise((resolve) =>
        requests.push({ ...request, answer: (body, status) => resolve(Response.json(body, { status })) }),
      ),
  );
});

// The first check wants the user kept and no message, the second wants neither. The 429 is a
// passing failure, so the joined check keeps the user for the one and shows the message for the
// other.
test("checks made together send one request, and follow the wishes of both", async () => {
  signIn();
  const checks = [FETCH_SESSION({ hideError: true, preserveUserOnFailure: true }), FETCH_SESSION()].map((check) =>
    store.dispatch(check),
  );
  expect(requests).toHaveLength(1);
  requests[0]?.answer({ message: "Slow down" }, 429);
  await Promise.all(checks);
  expect(auth().user).toEqual(mara);
  expect(shownToasts()).toMatchObject([{ message: "Slow down" }]);
});

// The 401 settles that nobody is signed in and costs the cookie. The 503 says nothing about the
// session, so the cookie stays for the next try.
test.each([
  [401, { checked: true, unreachable: false }, undefined],
  [503, { checked: false, unreachable: true }, "s1"],
])("a check answered with %i leaves %j and the cookie %s", async (status, state, cookie) => {
  const check = store.dispatch(FETCH_SESSION({ hideError: true }));
  requests[0]?.answer({}, status);
  expect(await check).toBeUndefined();
  expect(auth()).toMatchObject({ ...state, user: null });
  expect(getCookie(SESSION_COOKIE)).toBe(cookie);
});

// Rows without a status are sent as a 200, the others as refusals. In both forms the demand for a
// code must be understood, and it outweighs a user named beside it.
test.each<[object, number?]>([
  [{ data: null, twoFactorRequired: true }],
  [{ data: { mfa_required: 1 } }],
  [{ data: { id: 7 }, pendingTwoFactor: true }],
  [{ data: { id: 7, pendingTwoFactor: true } }],
  [{ data: null, status: "mfa_required" }],
  [{ message: "Two-factor authentication required" }, 401],
  [{ code: "two_factor_required" }, 401],
  [{ errors: [{ code: "2fa_required", details: "Enter your code" }] }, 403],
])(
  "a session of which the server says %o waits for its code, and a refused sign-in without one fails",
  async (said, status) => {
    const signingIn = () => store.dispatch(LOGIN({ attributes: { username: "t@x.example", password: "p" } }));
    for (const ask of [signingIn, () => store.dispatch(FETCH_SESSION())]) {
      const asked = ask();
      // `pop` takes the request just sent and empties the list for the next round.
      requests.pop()?.answer(said, status);
      await asked;
      expect(auth()).toMatchObject({ user: null, pendingTwoFactor: true });
      expect([getCookie(SESSION_COOKIE), shownToasts()]).toEqual(["s1", []]);
    }
    if (!status) return;
    // The same refusal without a session cookie is an ordinary failure: no session is waiting for
    // a code, so LOGIN rejects.
    removeCookie(SESSION_COOKIE);
    const refused = signingIn();
    requests.pop()?.answer(said, status);
    await expect(refused).rejects.toMatchObject({ response: { status } });
  },
);

// A body of null names no user and asks for no code, yet it is a success, so no toast appears.
test("a sign-in that is answered with nothing hasn't failed: its cookie says more", async () => {
  const login = store.dispatch(LOGIN({ attributes: { username: "t@x.example", password: "p" } }));
  requests[0]?.answer(null);
  await login;
  expect([auth(), shownToasts()]).toMatchObject([{ user: null, pendingTwoFactor: false }, []]);
});

test("a tab in sight asks at once who is signed in, whatever others are open; one behind it waits for a moment", async () => {
  const check = store.dispatch(checkSessionInTurn());
  expect(requests).toHaveLength(1);
  requests[0]?.answer({ data: mara });
  await check;

  // `isLeaderTab` reads `document.hidden`, so from here on the page counts as a tab behind
  // another. The first check has been awaited, so the second can't join it.
  vi.spyOn(document, "hidden", "get").mockReturnValue(true);
  const later = createStore().dispatch(checkSessionInTurn());
  expect(requests).toHaveLength(1);
  await vi.waitFor(() => expect(requests).toHaveLength(2));
  requests[1]?.answer({ data: mara });
  await later;
});

test("the late answer of a check doesn't undo a sign-in, which with a code sends no password", async () => {
  const check = store.dispatch(FETCH_SESSION());
  const login = store.dispatch(
    LOGIN({ attributes: { username: "t@x.example", password: "p", verification_code: "1" } }),
  );
  // The stub ignores the abort signal, which lets the test answer the aborted check later.
  expect(requests[0]?.signal?.aborted).toBe(true);
  expect(JSON.parse(String(requests[1]?.body))).toEqual({
    email: "t@x.example",
    newSignupFlow: false,
    verification_code: "1",
  });
  requests[1]?.answer({ data: tobias });
  await login;
  // If this late 401 still counted, it would remove the cookie and sign out the user who has just
  // come in.
  requests[0]?.answer({}, 401);
  await check;
  expect([auth().user, getCookie(SESSION_COOKIE)]).toEqual([tobias, "s1"]);
});

test("a sign-out holds here even when the server fails, and no check brings the user back", async () => {
  signIn();
  const check = store.dispatch(FETCH_SESSION());
  const logout = store.dispatch(LOGOUT());
  // The request carries the session in its header, as the cookie is removed before it is sent.
  expect(new Headers(requests[1]?.headers).get(SESSION_COOKIE)).toBe("s1");
  // The check is answered first and names the user, but the sign-out has already overtaken it.
  requests[0]?.answer({ data: mara });
  requests[1]?.answer({}, 500);
  await Promise.all([check, logout]);
  expect([auth().user, getCookie(SESSION_COOKIE)]).toEqual([null, undefined]);
});

test("a user whom the session names by a number is still the one whom lists name by a text", () => {
  // The cast gets a number past the type, as a server might send one; the reducer makes it the
  // text "1".
  signIn({ ...mara!, id: 1 as unknown as string });
  expect(auth()).toMatchObject({ user: { id: "1" }, realUser: { id: "1" } });
});

test("a right that the session denies by 0 isn't given", () => {
  // A text "0" is truthy in JavaScript, so without the reducer's parsing each of these rights
  // would count as given.
  const denied = "0" as unknown as boolean;
  signIn({ ...mara!, ksStaff: denied, isSuperAdmin: denied, clientRoles: { approveOrders: denied } });
  expect(auth().user).toMatchObject({ ksStaff: false, isSuperAdmin: false, clientRoles: { approveOrders: false } });
});

test("a rollout flag that the session sends as null is neither on nor off for the user", () => {
  signIn({ ...mara!, rolloutFlags: { ads: null, prizes: false } });
  expect(auth().user?.rolloutFlags).toEqual({ ads: null, prizes: false });
});

// Signing in the same user again keeps the 7; another user's id sets the slice back to its initial
// 0.
test("what was loaded for one user isn't there for the next", () => {
  rootReducer.inject({ reducerPath: "seen", reducer: (seen = 0, { type }) => (type === "see" ? 7 : seen) });
  signIn();
  store.dispatch({ type: "see" });
  signIn();
  expect(store.getState()).toMatchObject({ seen: 7 });
  signIn(tobias);
  expect(store.getState()).toMatchObject({ seen: 0 });
});

// Browsers read a backslash as a slash and drop tabs from addresses, so the third and fourth rows
// would also end up as two slashes, which lead to another host.
test.each([
  ["/event/1?tab=a", "/event/1?tab=a"],
  ["//evil.example", undefined],
  ["/\\evil.example", undefined],
  ["/\t/evil.example", undefined],
  ["https://evil.example", undefined],
])("the way on to %j is %j", (next, path) => expect(sanitizeNext(next)).toBe(path));

test("on a shared computer the assistant's past runs go with their user", async () => {
  const forgetPastRuns = vi.fn<(userId: string) => void>();
  vi.stubGlobal("desktop", { agent: { forgetPastRuns } });
  // Registered before the first expectation, so the setting and the stub are undone even if the
  // test fails.
  onTestFinished(() => {
    setSharedComputer(false);
    vi.unstubAllGlobals();
  });
  await runSignOutSteps("7");
  expect(forgetPastRuns).not.toHaveBeenCalled();
  setSharedComputer(true);
  await runSignOutSteps("7");
  expect(forgetPastRuns).toHaveBeenCalledExactlyOnceWith("7");
});

// The empty `next` falls back to "/", written as %2F in a query, and `utm` is dropped.
test("the sign-in pages hand on only the way on and the invitation", () =>
  expect(buildAuthQuery("?next=&token=t1&utm=x")).toBe("next=%2F&token=t1"));

describe("a kept draft", () => {
  const saved = { name: "Saved", startsAt: new Date(0), password: "", photos: [] as File[] };
  const typed = { name: "Typed", startsAt: new Date(5000), password: "hunter2", photos: [new File(["1"], "a.jpg")] };
  // What a draft may bring back of `typed`: the name and the date return, while the password and
  // the photos stay as in `saved`.
  const kept = { ...typed, password: "", photos: [] };

  const openForm = (initialValues = saved) =>
    renderHook(
      () => {
        const [values, setValues] = useState(initialValues);
        // `dirty` compares by identity, so setting an equal copy would count as a change, but
        // setting `initialValues` itself doesn't.
        useKeptDraft("form", { values, initialValues, setValues, dirty: values !== initialValues });
        return { values, setValues };
      },
      { wrapper: ({ children }: { children: ReactNode }) => <Provider store={store}>{children}</Provider> },
    );

  // A failure without a payload signs out but leaves `hasLeft` false, which sets an expired
  // session apart from a sign-out.
  const expire = () => store.dispatch(FETCH_SESSION_FAIL());
  async function signOutElsewhere() {
    await runSignOutSteps(mara!.id, { isElsewhere: true });
    expire();
  }

  // Each row gives the interruption, who signs in next and what the form then shows. In the last
  // row nothing happens before the unmount, so the user leaves while signed in and the draft goes.
  test.each<[string, () => unknown, typeof mara, typeof saved]>([
    ["comes back after an expired session, without its secrets and files", expire, mara, kept],
    ["waits for a user who has signed out in another tab", signOutElsewhere, mara, kept],
    ["isn't shown to another user", expire, tobias, saved],
    ["goes with a sign-out", () => store.dispatch(LOGOUT({ serverSessionEnded: true })), mara, saved],
    ["goes when the user leaves the form", () => {}, mara, saved],
  ])("%s", async (_case, interrupt, nextUser, values) => {
    signIn();
    const form = openForm();
    act(() => form.result.current.setValues(typed));
    await act(async () => interrupt());
    form.unmount();
    signIn(nextUser);
    expect(openForm().result.current.values).toEqual(values);
    // A toast is expected just where a draft was restored; `values` is compared by identity with
    // the `kept` object of the table.
    expect(shownToasts()).toHaveLength(values === kept ? 1 : 0);
  });

  // Draft keys hold the owner's id, so the second user's sign-out clears that user's drafts and
  // leaves the first one's.
  test("waits while a colleague signs in and out on the same computer", async () => {
    signIn();
    const form = openForm();
    act(() => form.result.current.setValues(typed));
    act(() => void expire());
    form.unmount();
    signIn(tobias);
    await store.dispatch(LOGOUT({ serverSessionEnded: true }));
    signIn();
    expect(openForm().result.current.values).toEqual(kept);
  });

  test("leaves alone what somebody else has saved meanwhile", async () => {
    signIn();
    const form = openForm();
    act(() => form.result.current.setValues({ ...saved, name: "Typed" }));
    act(() => void expire());
    form.unmount();
    signIn();
    // The form opens on a newer date, 9000 instead of 0. The user had changed the name alone, so
    // the name comes from the draft and the date from the newer values.
    const newer = { ...saved, startsAt: new Date(9000) };
    expect(openForm(newer).result.current.values).toEqual({ ...newer, name: "Typed" });
  });

  test("belongs to the link where nobody is signed in, and its key doesn't tell the link", () => {
    history.replaceState(null, "", "/volunteer/s3cret");
    const form = openForm();
    act(() => form.result.current.setValues(typed));
    // The phone has dropped the page.
    expect(openForm().result.current.values.name).toBe("Typed");
    // The lookahead fails if the link's own text appears in any of the joined keys, which hold a
    // digest of the path instead.
    expect(Object.keys(sessionStorage).join()).toMatch(/^ksr_draft:(?!.*s3cret)/);
    history.replaceState(null, "", "/volunteer/other");
    expect(openForm().result.current.values).toEqual(saved);
  });

  // The first address is a personal page, whose drafts go to local storage too. The second isn't,
  // since the pattern wants a slash right after "volunteer".
  test.each([
    ["waits for the next tab on a page of one's own", "/advance/s3cret", "Typed"],
    ["goes with its tab where others may use the computer", "/volunteer-application/summer", saved.name],
  ])("%s", (_case, address, name) => {
    history.replaceState(null, "", address);
    const first = openForm();
    act(() => first.result.current.setValues(typed));
    const ofFirst = Object.entries({ ...sessionStorage });
    // Stands for a new tab: its session storage is empty, while local storage is shared.
    sessionStorage.clear();
    const next = openForm();
    expect(next.result.current.values.name).toBe(name);
    // Once it is saved there, the first tab doesn't bring the older text back.
    act(() => next.result.current.setValues(saved));
    // Back in the first tab, whose session storage still has the old draft. Local storage lacks it
    // by now, so `readDraft` takes it as given up.
    if (name === "Typed") for (const [key, text] of ofFirst) sessionStorage.setItem(key, text);
    expect(openForm().result.current.values).toEqual(saved);
  });
});
