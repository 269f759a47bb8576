/*
 * Drives the security check and the idle lock through rendered screens, against a local API whose
 * world and clock the tests control. A sample page and route defined here serve as the money page:
 * two reads, and a payment whose request ids end up in carriedOut. From those ids the tests tell a
 * repeated payment from a new one. The check's state and that list live in modules, so they are
 * cleared after each test. The two storage tests at the end call vaultLockOf directly, without a
 * screen.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { routes } from "@/app/route-table";
import { apiClient } from "@/kernel/api/api-client";
import { removeCookie, SESSION_COOKIE } from "@/kernel/api/cookies";
import { record } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { FormDialog } from "@/kernel/form/FormDialog";
import { announceSignOut } from "@/kernel/session/sign-out-steps";
import { TextField } from "@/kit/form/TextField";
import { findSecurityCheck, passSecurityCheck } from "@/test/bank";
import { fill, openScreen, press, type ScreenOptions } from "@/test/screen";
import type { AddRoutes } from "../../../local-api/api.ts";
import { checkReadsToo, requireSca } from "../../../local-api/banking/security.ts";
import { bankingRoutes as localRoutes } from "../../../local-api/banking/routes.ts";
import { MINUTE } from "../../../local-api/clock.ts";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";
import { bankingKey, bankingKeys } from "../banking-keys";
import { bankingPath, bankingQuery, refreshBanking } from "../requests/banking-reads";
import { bankingPage } from "../routes";
import { forgetSca } from "../sca";
import { UnclearRequestNotice } from "../requests/UnclearRequestNotice";
import { useBankingWrite } from "../useBankingWrite";
import { LOCK_AFTER_MS, vaultLockOf } from "./vault-lock";

// A page and a route of the test's own, which use the frame as any money page does.
const PAGE = "/brand/10/banking/sample";
const SEND = "POST /api/brand/10/banking/sample";
/**
 * Request ids in the order in which the route carried them out. A repeated id is kept, since the
 * tests count on seeing it twice.
 */
let carriedOut: string[] = [];

const addSample: AddRoutes = ({ app }) =>
  void app.on(["GET", "POST"], "/api/brand/:brandId/banking/sample", async (c) => {
    // The result isn't used, so only a throw can stop the request here. A payment refused for want
    // of a check therefore never reaches carriedOut.
    requireSca(c, c.req.param("brandId"));
    if (c.req.method === "POST") carriedOut.push((await c.req.json()).request_id);
    return c.json({});
  });
// Added while the module loads, so the route is there before a test opens its screen.
localRoutes.push(addSample);

const sampleKey = bankingKey("sample");
/**
 * The name only tells the cache keys apart. Both queries read the same path, which gives the page
 * two separate reads that need the check at the same time.
 */
const sampleQuery = (name: string) => bankingQuery({ key: sampleKey("10", name), path: "sample", of: record({}) });

function PayDialog({ onClose }: { onClose: () => void }) {
  const pay = useBankingWrite({
    brandId: "10",
    creates: "transfer",
    write: (draft: { payee: string }, attempt) =>
      apiClient.post(bankingPath("10", "sample"), { ...draft, request_id: attempt.requestId }, attempt),
    // The amount counts pence: 25,000 is shown as £250.00 in the check, which the first test looks
    // for.
    summary: ({ payee }) => ({ kind: "sendPayment", payeeName: payee, amounts: [{ amount: 25_000, currency: "GBP" }] }),
    success: "Payment sent",
  });
  return (
    <FormDialog title="Payment" submitLabel="Send" initialValues={{ payee: "" }} onSubmit={pay} onClose={onClose}>
      <UnclearRequestNotice of={pay} />
      <TextField name="payee" label="Payee" />
    </FormDialog>
  );
}

function SamplePage() {
  const [isPaying, setIsPaying] = useState(false);
  // The statuses are joined into one text, so "success and success" appears only when both reads
  // have succeeded.
  const reads = [useQuery(sampleQuery("one")), useQuery(sampleQuery("two"))];
  return (
    <>
      <h1>Sample</h1>
      <p>{reads.map(({ status }) => status).join(" and ")}</p>
      <button onClick={() => setIsPaying(true)}>Pay</button>
      {isPaying && <PayDialog onClose={() => setIsPaying(false)} />}
    </>
  );
}
routes.push(bankingPage("sample", async () => SamplePage));

afterEach(() => {
  // What a passed check leaves in memory would otherwise let the next test's payment through
  // without asking.
  forgetSca();
  carriedOut = [];
});

async function sendPayment() {
  await press("Pay");
  await fill({ Payee: "Ada" });
  await press("Send");
}

/** The same tab's storage, and nothing else. */
function reload(options: ScreenOptions) {
  // Copied before the new screen opens and written back through its before hook, so that the page
  // starts with what the tab had stored. What was held in memory is dropped separately, as a real
  // reload would do.
  const kept = Object.entries({ ...sessionStorage });
  forgetSca();
  const before = () => kept.forEach(([key, text]) => sessionStorage.setItem(key, text));
  return openScreen(PAGE, { ...options, before });
}

/**
 * Throws while the dialog is open, so it serves both as a direct assertion and as a condition for
 * waitFor.
 */
const noCheck = () => expect(screen.queryByRole("dialog", { name: "Authenticate to continue" })).toBeNull();

test("a payment goes through the check: closing it sends nothing, and a wrong code can be mended", async () => {
  const { world } = await openScreen(PAGE);
  await sendPayment();
  const check = await findSecurityCheck();
  expect(within(check).getByRole("region", { name: "You are approving" }).textContent).toMatch(/£250\.00.*Ada/);
  await press("Cancel", check);
  await waitFor(noCheck);
  // The first POST did go out, but the route refused it before recording its id. Closing the check
  // then counts as a cancellation, for which the form shows no alert.
  expect([carriedOut, screen.queryByRole("alert")?.textContent || ""]).toEqual([[], ""]);

  // The form has stayed open with its payee, so pressing Send is enough.
  await press("Send");
  await fill({ "Security code": "wrong" });
  await press("Verify");
  await screen.findByText(/That verification attempt didn't work/);
  await passSecurityCheck(world);
  await screen.findByText("Payment sent");
  // Two sends and a wrong code still make one payment, because refused requests aren't recorded.
  expect(carriedOut).toHaveLength(1);
});

test("a check doesn't outlast the session", async () => {
  await openScreen(PAGE);
  await sendPayment();
  await findSecurityCheck();
  // Only the cookie goes. The page has to notice by itself, leave for the sign-in page and take
  // the open check with it.
  removeCookie(SESSION_COOKIE);
  await waitFor(() => expect(location.pathname).toBe("/signin"));
  await waitFor(noCheck);
});

test("a check that can't start offers a new session, and a newcomer enrols first", async () => {
  const { world, failNext } = await openScreen(PAGE, { as: USERS.platformStaff });
  // Fails the request that authorizes the bank's element, which useVerification reports as
  // "loadFailed".
  failNext("sca/authorize");
  await sendPayment();
  await screen.findByText("We couldn't start secure verification. Please try again.");
  await press("Start a new session");
  await screen.findByRole("button", { name: "Set up" });
  // This pass only enrols the user. The prompt is then rejected with ScaRetryError, and a second
  // check with a Verify button has to be passed before the payment goes through.
  await passSecurityCheck(world);
  await screen.findByRole("button", { name: "Verify" });
  await passSecurityCheck(world);
  await screen.findByText("Payment sent");
});

test("what waits for the check when the page is reloaded isn't taken for something that may have gone through", async () => {
  const { world } = await openScreen(PAGE);
  await sendPayment();
  await findSecurityCheck();
  // The id was saved before the POST, but the bank's challenge made the write forget it again. The
  // reloaded dialog thus finds no pending request and shows no notice.
  await reload({ world });
  await press("Pay");
  expect(screen.queryByText(/We never heard whether your last try went through/)).toBeNull();
});

test("a lost answer is sent again under the same id, also after a reload", async () => {
  const { world, failNext } = await openScreen(PAGE);
  await sendPayment();
  await findSecurityCheck();
  // The route runs and records the id, but the page gets no answer, so it can't know that the
  // payment was made.
  failNext(SEND, { status: 0, isCarriedOut: true });
  await passSecurityCheck(world);
  await screen.findByText(/Sending the same details again is safe/);
  failNext(SEND, { status: 409, code: "request_in_progress", message: "This is still being processed" });
  await press("Check again");
  await screen.findByText("This is still being processed");
  // A 409 is otherwise a final refusal that would settle the request. One still in progress is
  // tested for first, so the outcome stays unclear and the button must remain.
  screen.getByRole("button", { name: "Check again" });

  await reload({ world });
  // The input is lost with the reload and has to be entered again. The same payee gives the same
  // fingerprint, which finds the stored id.
  await sendPayment();
  await screen.findByText(/We never heard whether your last try went through/);
  await passSecurityCheck(world);
  await screen.findByText("Payment sent");
  await sendPayment();
  await passSecurityCheck(world);
  // Three entries: the payment whose answer was lost, its repeat after the reload, and a new one.
  // The try answered with 409 never reached the route. Success settles an id, so the third payment
  // has another although its details are the same.
  await waitFor(() => expect(carriedOut).toHaveLength(3));
  const [first, again, next] = carriedOut;
  expect([again === first, next === first]).toEqual([true, false]);
});

test("a payment that fails once another brand is open is told of with the name of its own", async () => {
  const { world, failNext } = await openScreen(PAGE);
  await sendPayment();
  await findSecurityCheck();
  failNext(SEND, { status: 422, message: "The recipient's account is closed" });
  // Brand 11 is in the address while brand 10's payment still waits for its check. The failure
  // therefore becomes a notice with brand 10's name in front, as "sendPayment" is among the kinds
  // that move money.
  history.replaceState(null, "", "/brand/11/banking/sample");
  await passSecurityCheck(world);
  await screen.findByText("Lantern Hall: The recipient's account is closed");
});

test("a page's reads share one check, and a refresh in the background never asks", async () => {
  const world = new World();
  // Has to come before the screen opens, because the page reads as soon as it is rendered.
  checkReadsToo(world);
  await openScreen(PAGE, { world });
  await passSecurityCheck(world);
  await screen.findByText("success and success");

  // Far enough for the earlier check to have run out. Otherwise the refetch would succeed and
  // prove nothing about prompts.
  world.clock.advance(6 * MINUTE);
  await queryClient.refetchQueries({ queryKey: sampleKey("10") });
  noCheck();
  // Not awaited, since it can't finish until the check below has been passed.
  void refreshBanking(sampleKey("10"));
  await passSecurityCheck(world);
  await screen.findByText("success and success");
});

test("five idle minutes lock the pages and empty the cache, and neither a reload nor a new tab opens them", async () => {
  const { world, user } = await openScreen(PAGE);
  await screen.findByText("success and success");
  const start = Date.now();
  const now = vi.spyOn(Date, "now");
  onTestFinished(() => now.mockRestore());
  // Only Date.now moves, while timers keep real time. The visibility event makes the idle watch
  // compare the times at once.
  const showTabAt = (minutes: number) => {
    now.mockReturnValue(start + minutes * MINUTE);
    document.dispatchEvent(new Event("visibilitychange"));
  };
  showTabAt(4);
  await user.keyboard("a");
  showTabAt(8);
  await user.keyboard("a");
  screen.getByText("success and success");
  // The keys pressed at minutes 4 and 8 each started the idle time anew. At 13 exactly five
  // minutes have passed since the last one, and reaching the limit is enough to lock.
  showTabAt(13);
  await screen.findByText("Zeviz is locked");
  await waitFor(() => expect(queryClient.getQueriesData({ queryKey: bankingKeys.root("10") })).toEqual([]));
  now.mockRestore();

  // Only localStorage is carried over, as for a new tab, so the lock must be found in what all
  // tabs share.
  const kept = { ...localStorage };
  await openScreen(PAGE, {
    world,
    before: () => Object.entries(kept).forEach(([key, text]) => localStorage.setItem(key, text)),
  });
  await screen.findByText("Zeviz is locked");
  // The menu keeps its links although the account hasn't been read: a locked page takes the
  // account for active.
  await screen.findAllByRole("link", { name: "Recipients" });

  const { sent } = await reload({ world });
  await press("Unlock Zeviz");
  await findSecurityCheck();
  // Asserted while the check is still open, so no banking data is read before the user has passed
  // it.
  expect(sent(/GET .*banking/)).toEqual([]);
  await passSecurityCheck(world);
  await screen.findByText("success and success");
});

test("a money page waits for an account, and a failed read is not taken for none", async () => {
  const { failNext } = await openScreen(PAGE, {
    before: (network) => network.failNext("banking/account", { times: 2 }),
  });
  await screen.findByText("We couldn't load your account.");
  // A 404 means that there is no account, unlike the failures before it, which leave the question
  // open and offer another try.
  failNext("banking/account", { status: 404 });
  await press("Try again");
  await screen.findByText("Open a Zeviz account to use this page.");
  expect(screen.queryByRole("link", { name: "Recipients" })).toBeNull();

  await refreshBanking(bankingKeys.account("10"));
  await screen.findByText("success and success");
  await screen.findAllByRole("link", { name: "Recipients" });
});

test("where the browser refuses to store anything, a locked bank stays locked, also through a reload", async () => {
  // With both storages refusing, the lock's times can outlast a reload only in cookies.
  for (const storage of [localStorage, sessionStorage]) {
    const refusal = vi.spyOn(storage, "setItem").mockImplementation(() => {
      throw new DOMException("The operation is insecure.", "SecurityError");
    });
    onTestFinished(() => refusal.mockRestore());
  }
  const isDue = (lockOf: typeof vaultLockOf) => lockOf("30", "ann@mail.example").isDue(LOCK_AFTER_MS);
  vaultLockOf("30", "ann@mail.example").lock();
  expect(isDue(vaultLockOf)).toBe(true);
  // The next import gets a fresh module, so nothing remembered in memory can keep the bank locked.
  vi.resetModules();
  const reloaded = await import("./vault-lock");
  expect(isDue(reloaded.vaultLockOf)).toBe(true);
  reloaded.vaultLockOf("30", "ann@mail.example").unlock();
  expect(isDue(reloaded.vaultLockOf)).toBe(false);
});

test("a new tab starts locked while another is or when the bank was left long ago, until the user signs out", () => {
  const [left, locked] = [vaultLockOf("10", "ann@mail.example"), vaultLockOf("20", "ann@mail.example")];
  // Six minutes is past the limit of five, so this brand is due without ever having been locked.
  left.noteActivity(Date.now() - 6 * MINUTE);
  locked.lock();
  // Without the tab's own entry isDue goes by the times shared between tabs, as in a new tab.
  sessionStorage.clear();
  const areDue = () => [left, locked].map((lock) => lock.isDue(LOCK_AFTER_MS));
  expect(areDue()).toEqual([true, true]);
  // Times from before a sign-out no longer count, neither that of the lock nor that of the last
  // use.
  announceSignOut();
  expect(areDue()).toEqual([false, false]);
});
