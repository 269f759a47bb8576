/*
 * Tests the store with its helpers around it: the loading set, the toasts that error notices turn
 * into, the session cookie, the sign-out steps and the values in local storage. Tests that need a
 * store make their own, while toasts, cookies and local storage are shared by the whole page.
 */
import { beforeEach, expect, test } from "vitest";
import { closeToast, shownToasts } from "@/kit/popups/toast";
import { loadTexts } from "@/test/texts";
import { getCookie, SESSION_COOKIE, setCookie } from "../api/cookies";
import { createAsyncAction } from "./async-action";
import { LocalStore } from "../classic/local-store";
import { runSignOutSteps } from "../session/sign-out-steps";
import { notifyErrors, notifyFailedWrite } from "./notices";
import { createStore } from "./store";

await loadTexts();
// Toasts live outside the store, so a new store leaves them standing; without this, one test's
// toasts would be counted in the next.
beforeEach(() => shownToasts().forEach(({ id }) => closeToast(id)));

test("an action counts as loading until its work settles, either way", async () => {
  const store = createStore();
  const { SAVE } = createAsyncAction("SAVE", (_phases, work: Promise<number>) => () => work);
  const saving = store.dispatch(SAVE(Promise.resolve(5)));
  expect(store.getState().loading.has("SAVE")).toBe(true);
  expect(await saving).toBe(5);
  // The rejection must reach the caller as well as end the loading entry, or a screen couldn't
  // tell that its action failed.
  await expect(store.dispatch(SAVE(Promise.reject(new Error("Refused"))))).rejects.toThrow("Refused");
  expect(store.getState().loading.size).toBe(0);
});

const refused = { code: "validation_failed", details: "Required" };

test.each([
  [
    [{ details: "A" }, refused, { message: "C" }, refused],
    ["A", "C", "Validation failed"],
  ],
  [[{ code: "odd" }], ['{"code":"odd"}']],
  [[[{ response: { status: 400, data: { message: "Sold out" } } }]], ["Sold out"]],
  [[[new Error("x is undefined")]], ["Something isn't quite right. Please try again."]],
])("the error notice of %j shows %j", (items, texts) => {
  // In the first case four items give three toasts: "A" from `details`, "C" from `message`, and
  // one shared text at the end for both refused fields. An item with neither text is shown as its
  // JSON, and a nested list is read as a failure of the HTTP client.
  createStore().dispatch(notifyErrors(...items));
  expect(shownToasts().map(({ message, kind }) => [message, kind])).toEqual(texts.map((text) => [text, "error"]));
});

test.each([
  ["Unauthorized", undefined],
  ["Wrong code", "s1"],
])("after a 401 that says %s the session is %s", (message, session) => {
  setCookie(SESSION_COOKIE, "s1");
  // Both cases carry status 401, so it's the wording alone that decides whether the cookie goes.
  createStore().dispatch(notifyErrors({ details: message, meta: { message, status: 401 } }));
  expect(getCookie(SESSION_COOKIE)).toBe(session);
});

test("what may have been saved is no news for whoever signs in next", async () => {
  // A 504 leaves open whether the write went through, so this toast doesn't close by itself. The
  // steps run with null leave it, those for user "1" close it.
  notifyFailedWrite({ response: { status: 504 } }, "Lantern Hall: this payment may have been made", "payment");
  // A linked page in another tab, where nobody has signed in, keeps it.
  await runSignOutSteps(null, { isElsewhere: true });
  expect(shownToasts()).toHaveLength(1);
  await runSignOutSteps("1");
  expect(shownToasts()).toEqual([]);
});

test("stored values come back as they went, and text that is no JSON as it is", () => {
  LocalStore.set({ open: true }, "panel", 5);
  localStorage.setItem("plain", "abc");
  expect([LocalStore.get("panel5"), LocalStore.get("plain")]).toEqual([{ open: true }, "abc"]);
  // The key is joined from its parts, "panel" and 5 to "panel5", so this 0 meets the object stored
  // above and the entry is gone afterwards.
  LocalStore.setIfExist(0, "panel", 5);
  expect(LocalStore.has("panel", 5)).toBe(false);
});
