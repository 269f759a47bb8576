/*
 * Checks that outside services which fail still lead to a definite outcome, that addresses and
 * reports lose their secrets, and that one user's data and notices don't reach the next. The first
 * two tests move a fake clock past a deadline, the address tests are tables of plain calls, and
 * the last two take a real store and query client through sign-in and sign-out. `appConfig` and
 * the help desk's `loading` promise are module state that outlives a test.
 */
import { MutationObserver, QueryClient } from "@tanstack/react-query";
import { afterEach, expect, test, vi } from "vitest";
import { appConfig } from "@/kernel/config";
import { FETCH_SESSION_FAIL, LOGIN_SUCCESS, LOGOUT_SUCCESS } from "@/kernel/session/session-actions";
import { UPDATE_NOTICE } from "@/kernel/store/notices";
import { createStore } from "@/kernel/store/store";
import { shownToasts, showToast } from "@/kit/popups/toast";
import { testUser } from "@/test/users";
import { guardCacheAcrossUsers } from "./cache-user-guard";
import { deepLinkTarget } from "./deep-link";
import { openHelpDesk } from "./help-desk";
import { loadWhiteLabel } from "./load-white-label";
import { redactReport, redactReportUrl } from "./report-redaction";

// Runs after a failed test too, so a fake clock or a replaced `fetch` doesn't leak into the next
// one.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test("a partner's configuration that never comes counts as unreadable", async () => {
  vi.useFakeTimers();
  // The real `AbortSignal.timeout` keeps its own time, which fake timers don't move. Built on
  // `setTimeout`, it follows them.
  vi.spyOn(AbortSignal, "timeout").mockImplementation((limit) => {
    const clock = new AbortController();
    setTimeout(() => clock.abort(), limit);
    return clock.signal;
  });
  // Like a server that stays silent: the promise settles only by rejecting, once the signal
  // aborts.
  vi.stubGlobal("fetch", (_: string, { signal }: { signal: AbortSignal }) => {
    return new Promise((_answer, fail) => signal.addEventListener("abort", fail));
  });
  appConfig.WHITE_LABEL_URL = "https://partner.example/config.json";
  const loaded = loadWhiteLabel();
  // This must reach `SERVICE_DEADLINE_MS`, or `loaded` would never settle.
  await vi.advanceTimersByTimeAsync(20_000);
  expect(await loaded).toBe(false);
  appConfig.WHITE_LABEL_URL = "";
});

test("where the help desk is blocked, or never answers, each press says so and no second script is added", async () => {
  vi.useFakeTimers();
  // A script that is never added to the page fires neither `load` nor `error`, so only a deadline
  // can end the wait.
  const scripts = vi.spyOn(document.head, "append").mockImplementation(() => {});
  const failures: unknown[] = [];
  openHelpDesk().catch((failure: unknown) => failures.push(failure));
  await vi.advanceTimersByTimeAsync(20_000);
  // The second press gets the promise kept in `loading`, which has already rejected. Its failure
  // therefore arrives without more time passing, and the count of scripts stays at one.
  openHelpDesk().catch((failure: unknown) => failures.push(failure));
  await vi.advanceTimersByTimeAsync(0);
  expect([failures.length, scripts.mock.calls.length]).toEqual([2, 1]);
});

// The host is the first step of the path unless it is `-`: `brand/5/payouts` keeps `brand`, while
// `-/event/12/` gives `/event/12`. The doubled slash before `elsewhere.example` shrinks to one, so
// the result stays a path of this site.
test.each([
  ["ze-rariravo://-/event/12/?tab=2", "/event/12?tab=2"],
  ["ze-rariravo://brand/5/payouts", "/brand/5/payouts"],
  ["ze-rariravo://-//elsewhere.example/", "/elsewhere.example"],
  ["ze-rariravo://-/", undefined],
  ["ze-rariravo://oauth/google?code=1", undefined],
  ["no address", undefined],
])("the deep link %s", (address, target) => expect(deepLinkTarget(address)).toBe(target));

// The first address has nothing to hide and comes back as written, its space not even encoded. In
// the fourth the whole fragment goes, because it has no parameter name to go by and the path is a
// hand-off page. In the last, `next` decodes to `/invite?token=s3cret`, is redacted one level down
// and is put back encoded.
test.each([
  ["/events?search=a b", "/events?search=a b"],
  ["/reset?token=s3cret&step=2", "/reset?token=REDACTED&step=2"],
  ["https://other.example/back#access_token=s3cret&x=1", "https://other.example/back#access_token=REDACTED&x=1"],
  ["/welcome/sign-in/#s3cret", "/welcome/sign-in/#REDACTED"],
  ["/signin?next=%2Finvite%3Ftoken%3Ds3cret", "/signin?next=%2Finvite%3Ftoken%3DREDACTED"],
])("a report says of %s", (address, reported) => expect(redactReportUrl(address)).toBe(reported));

// The key stands in a query, in the paths of a page and of a request, and in the middle of a
// message. `query_string` is no address, so it is replaced whole on account of its name.
test("no token leaves in any corner of a report", () => {
  const report = {
    request: { url: "https://app.example/reset?token=s3cret", query_string: "token=s3cret" },
    transaction: "/approver/s3cret",
    spans: [{ description: "GET https://api.example/api/links/approver/s3cret/approvals/1" }],
    breadcrumbs: [{ data: { from: "/signin?code=s3cret" } }, { message: "GET /api/auth?token=s3cret failed" }],
  };
  expect(JSON.stringify(redactReport(report))).not.toContain("s3cret");
});

// `101` holds a digit and becomes `:id`, while `index-B7x2.js:12:5` keeps its name and position
// because it ends like a code file. The element's label is cut up to `"]`, so the quotes around
// `Annie` don't end it early.
test("a report names the kind of page and request, and nobody's name or email", () => {
  const report = {
    breadcrumbs: [{ message: 'tr > input[aria-label="Select Ann "Annie" Lee"][type="checkbox"]' }],
    request: { url: "https://app.example/event/101/orders?search=ann%40mail.example#ann" },
    message: "Ann <ann@mail.example> has no order on /event/101/orders?search=ann",
    frames: ["https://app.example/assets/index-B7x2.js:12:5"],
    spans: [{ description: "GET https://api.example/api/event/101/orders?search=ann@mail.example" }],
  };
  expect(redactReport(report)).toEqual({
    breadcrumbs: [{ message: 'tr > input[aria-label="REDACTED"][type="checkbox"]' }],
    request: { url: "https://app.example/event/:id/orders" },
    message: "Ann <REDACTED> has no order on /event/:id/orders",
    frames: ["https://app.example/assets/index-B7x2.js:12:5"],
    spans: [{ description: "GET https://api.example/api/event/:id/orders" }],
  });
});

test("nothing of a user stays in the cache, not even what a late answer puts there", async () => {
  const [store, client] = [createStore(), new QueryClient()];
  guardCacheAcrossUsers(store, client);
  store.dispatch(LOGIN_SUCCESS({ data: testUser() }));
  client.setQueryData(["brands"], "hers");
  // A finished mutation stays in the mutation cache for a while, so the sign-out has one to clear
  // beside the one still running.
  await new MutationObserver(client, { mutationFn: async () => "done" }).mutate();
  // Keeps the resolver outside the promise, so that the test decides when the slow answer comes.
  let answer = (_: string) => {};
  const slow = new Promise<string>((resolve) => (answer = resolve));
  const pending = new MutationObserver(client, {
    mutationFn: () => slow,
    onSuccess: (saved) => client.setQueryData(["event"], saved),
  }).mutate();

  store.dispatch(LOGOUT_SUCCESS(null));
  expect(client.getQueryData(["brands"])).toBeUndefined();
  // What is left is the mutation still waiting for `slow`; the finished one is gone.
  expect(client.getMutationCache().getAll()).toHaveLength(1);

  // Only now does `onSuccess` write `event`, after the sign-out has already emptied the cache.
  // `waitFor` allows the guard a moment to remove it again.
  answer("hers");
  await pending;
  await vi.waitFor(() => expect(client.getQueryData(["event"])).toBeUndefined());
  expect(client.getMutationCache().getAll()).toEqual([]);
});

test("after an expired session a lasting notice is there for its own user, and for nobody else", () => {
  const store = createStore();
  guardCacheAcrossUsers(store, new QueryClient());
  const signIn = (id: string) => store.dispatch(LOGIN_SUCCESS({ data: testUser({ id }) }));
  const shown = () => shownToasts().map(({ id }) => id);
  signIn("1");
  // Without `autoClose: false` a notice could vanish by itself and prove nothing about the guard.
  for (const id of ["doubt", UPDATE_NOTICE]) showToast("It stays", "info", { id, autoClose: false });

  // The session ends without a sign-out, and the same id returns: both notices must still be
  // there.
  store.dispatch(FETCH_SESSION_FAIL());
  signIn("1");
  expect(shown()).toEqual(["doubt", UPDATE_NOTICE]);

  // Now another id follows, so `doubt` must go, while `UPDATE_NOTICE` outlasts a change of user.
  store.dispatch(FETCH_SESSION_FAIL());
  signIn("2");
  expect(shown()).toEqual([UPDATE_NOTICE]);
});
