/*
 * Runs the payee screens and the brand's review of bank details against a local API with its own
 * in-memory world. Most tests open a screen as some user, act through visible labels, and then
 * check the page or the world's records. Where a test needs a change made elsewhere, it edits the
 * world behind the open screen, so the page still holds the older copy. The order of those steps
 * is what creates each conflict or refusal.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { beforeEach, expect, test, vi } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { FETCH_SESSION_FAIL } from "@/kernel/session/session-actions";
import { passSecurityCheck } from "@/test/bank";
import { fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { switchPromotersOn } from "../../../local-api/promoters/commission/people.ts";
import { payees, reviews } from "../../../local-api/promoters/payee/payees.ts";
import { USERS } from "../../../local-api/seed.ts";
import { permissions } from "../../../local-api/teams.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";
import { payoutDetailsQuery } from "./payout-details-service";

const DETAILS = "/my-commission/payout-details";
const REVIEW = "/brand/10/team/commission/payouts/bank-details";
const as = USERS.promoter;

beforeEach(() => void vi.stubGlobal("IntersectionObserver", undefined));

/**
 * Each call builds a separate world, so records that one test changes don't reach another.
 * Commission has to be switched on before the screen opens.
 */
function payingWorld() {
  const world = new World();
  switchPromotersOn(world);
  return world;
}

test("a promoter goes from their events to what they earn at one", async () => {
  const world = payingWorld();
  const { user } = await openScreen("/my-commission", { as, world });
  await user.click(await screen.findByRole("link", { name: world.events.find("101")!.displayName }));
  await screen.findByRole("region", { name: /GBP/ });
  expect((await screen.findAllByText(/^Order /)).length).toBeGreaterThan(0);
});

test("who has left all teams still finds what they earned, but no way into the events", async () => {
  const world = payingWorld();
  // Ends each of the user's team places while leaving the commission records alone, which is the
  // state the page must cope with.
  for (const place of permissions(world).all(({ userId }) => userId === as.id))
    Object.assign(place, { enabled: false, removedAt: +world.now() });
  const { user } = await openScreen("/account", { as, world });
  await user.click(await screen.findByRole("link", { name: "My Commission" }));
  const { displayName } = world.events.find("101")!;
  // Waits for the row first; the absence of a link would prove nothing on a page that hasn't
  // loaded.
  await screen.findByText(displayName);
  expect(screen.queryByRole("link", { name: displayName })).toBeNull();
});

test("who joins a collective reads that they may earn nothing of their own, and at an event that pays it, so", async () => {
  const world = payingWorld();
  // The invitation goes through the API as the owner, so the message that carries the link is
  // produced the way it would be in use.
  await signIn(USERS.owner, world).post("collectives/1/invitations", { email: as.email, role: "collective_member" });
  await openScreen(lastMessageTo(world, as.email)!.link!.path, { as, world });
  await screen.findByText(/^Where an organiser pays the collective/);
  await press("Join");
  await screen.findByText("You have joined Harbour Stages.");
  await openScreen("/event/101/performance/my-commission", { as, world });
  await screen.findByText("Paid to your collective");
});

test("where commission isn't offered the tab says so, and reads no entries", async () => {
  const { sent } = await openScreen("/event/101/performance/my-commission", {
    as,
    world: payingWorld(),
    // Set up before the screen opens, because the page asks for the event as soon as it mounts.
    before: ({ failNext }) => failNext("me/events/101", { status: 403, code: "not_available" }),
  });
  await screen.findByText("No commission at this event");
  // The refusal must stop the page from asking for entries at all, not merely hide them.
  expect(sent("/entries")).toEqual([]);
});

test("a promoter reads their own statement, and nobody else's", async () => {
  // Statement 7002 isn't this promoter's. The drawer reports it as unavailable and the address
  // falls back to the list, from which the test goes on.
  const { user } = await openScreen("/my-commission/payouts/7002", { as, world: payingWorld() });
  await screen.findByText("This statement is no longer available.");
  await waitFor(() => expect(location.pathname).toBe("/my-commission/payouts"));
  // This row is found by the words that stand in for an amount when the total is null.
  await user.click(within(await rowOf("Worked out when it's approved")).getByRole("link", { name: "See statement" }));
  const drawer = await screen.findByRole("dialog", { name: /^Statement from / });
  expect(drawer.textContent).not.toContain(USERS.owner.lastName);
});

test("billing details that are being typed wait for whose session ends", async () => {
  const world = payingWorld();
  const { store } = await openScreen(DETAILS, { as, world });
  await fill({ City: "Leeds" }, await screen.findByRole("form", { name: "Billing details" }));
  // Ends the session with "Leeds" typed but not saved. Opening the screen again as the same user
  // must bring the draft back.
  act(() => void store.dispatch(FETCH_SESSION_FAIL()));
  await openScreen(DETAILS, { as, world });
  await screen.findByDisplayValue("Leeds");
});

test("a new account, saved in the middle of typing the billing details, is no conflict with them", async () => {
  const world = payingWorld();
  // Starts without an account or its review, so that the dialog adds one instead of replacing one.
  payees(world).find(as.id)!.accounts = [];
  reviews(world).remove("2");
  const { user } = await openScreen(DETAILS, { as, world });
  // The billing form is already changed here, before the bank dialog opens, so the account's
  // answer arrives in the middle of an edit.
  await user.click(await screen.findByRole("switch", { name: /registered for VAT/ }));
  await fill({ "Tax number": "GB 434 0314 94" });

  await press("Add a bank account");
  const dialog = await findDialog();
  await fill({ "First name": "Ines", "Last name": "Ferreira", "Account name": "Ines Ferreira" }, dialog);
  await fill(
    { "Sort code": "401276", "Account number": "12345678", "Street address": "1 Quay", City: "Leeds" },
    dialog,
  );
  await press("Save bank details", dialog);
  const account = await screen.findByRole("region", { name: "GBP •••• 5678" });
  expect(account.textContent).toContain("Waiting for approval");

  // Must go through without a conflict question, although the account was saved after the typing
  // began.
  await press("Save billing details");
  await screen.findByText("Saved: •••• 494. Leave this empty to keep it.");
  // The typed number has to leave the form once it is stored; the hint above shows just its last
  // three digits, 494.
  await waitFor(() => expect(screen.queryByDisplayValue("GB 434 0314 94")).toBeNull());
  // The number is stored without its spaces, and the rate is one that the test never typed.
  expect(payees(world).find(as.id)!.billing).toMatchObject({ tax_number: "GB434031494", tax_rate: "20.00" });
});

test("billing that was changed elsewhere isn't overwritten unasked, and the server's problems find their fields", async () => {
  const { world, failNext } = await openScreen(DETAILS, { as });
  await fill({ "Business name": "Ferreira Nights" });
  // The next PUT fails with the server's own field name, and the message must land at the form's
  // `addressLine1`.
  failNext("PUT", { status: 422, fields: { address_line_1: "No such street" } });
  await press("Save billing details");
  expect((await screen.findByText("No such street")).closest("[data-field-name=addressLine1]")).not.toBeNull();

  const saved = payees(world).find(as.id)!;
  // Moves the stored version past the one the form holds, and changes a field that the user didn't
  // touch. The next save must therefore conflict.
  Object.assign(saved, { version: 9, billing: { ...saved.billing, city: "York" } });
  await press("Save billing details");
  await press(/keep/i);
  await screen.findByText("Your billing details are saved");
  // Both changes survive: the city from elsewhere and the typed business name.
  expect(saved.billing).toMatchObject({ city: "York", business_name: "Ferreira Nights" });
});

test("an older copy of the details never replaces a newer one, until the cache is cleared", async () => {
  const { world } = await openScreen(DETAILS, { as });
  await press("Remove");
  await press("Remove", await findDialog());
  await screen.findByText("No bank accounts yet");
  // Makes the server answer with version 1 while the cache holds 3, like an answer that was
  // overtaken on its way.
  payees(world).change(as.id, { version: 1 });
  // A stale time of zero forces a request; otherwise the cached copy could be returned without the
  // version check being run.
  const read = async () => (await queryClient.fetchQuery({ ...payoutDetailsQuery, staleTime: 0 })).version;
  expect(await read()).toBe(3);
  // With no cached copy left there is nothing newer to protect, so the same version 1 is now
  // accepted.
  queryClient.removeQueries({ queryKey: payoutDetailsQuery.queryKey });
  expect(await read()).toBe(1);
});

test("approval is refused during the security wait, and then needs the identity check", async () => {
  const world = payingWorld();
  await openScreen(REVIEW, { world });
  const waiting = within(await rowOf("•••• 0093"));
  expect(waiting.getByRole("button", { name: "Approve" })).toHaveProperty("disabled", true);

  const review = reviews(world).find("4")!;
  const { requestedAt } = review;
  // Restarts the security wait after the list has loaded. The button is still enabled, so the
  // refusal has to come from the server and show in the dialog.
  review.requestedAt = +world.now();
  await press("Approve", await rowOf("•••• 4417"));
  const dialog = await findDialog();
  await press("Approve", dialog);
  await within(dialog).findByText(/still in their security wait. They can be approved from .*\d/);

  // With the wait over again, the same open dialog gets past it and reaches the identity check.
  review.requestedAt = requestedAt;
  await press("Approve", dialog);
  await passSecurityCheck(world);
  await screen.findByText(/bank details are approved/);
  expect(screen.queryByText("•••• 4417")).toBeNull();
});

test("a rejection needs ten characters, which reach the promoter", async () => {
  const world = payingWorld();
  // Clears the outcome so that the details are waiting for a decision again.
  reviews(world).change("2", { outcome: undefined });
  await openScreen(REVIEW, { world });
  await press("Reject", await rowOf("Ines Ferreira"));
  const dialog = await findDialog();
  // Eleven characters as typed but nine once trimmed, so the outer spaces must not count. "Not
  // yours!" below has exactly ten.
  await fill({ Reason: " Not yours " }, dialog);
  expect(within(dialog).getByRole<HTMLButtonElement>("button", { name: "Reject" }).disabled).toBe(true);
  await fill({ Reason: "Not yours!" }, dialog);
  await press("Reject", dialog);
  await screen.findByText("Ines Ferreira's bank details are rejected.");

  await openScreen(DETAILS, { as, world });
  await screen.findByText("Reason: Not yours!");
});

test("details that were replaced meanwhile close the dialog with a warning", async () => {
  const world = payingWorld();
  await openScreen(REVIEW, { world });
  await press("Approve", await rowOf("•••• 4417"));
  const dialog = await findDialog();
  // Decides the review behind the open dialog, which still offers the approval.
  reviews(world).change("4", { outcome: "rejected" });
  await press("Approve", dialog);
  await screen.findByText(/decided or replaced since/);
  await waitFor(() => expect(screen.queryByText("•••• 4417")).toBeNull());
});

test("an admin only looks", async () => {
  await openScreen(REVIEW, { as: USERS.admin, world: payingWorld() });
  // Waits for the rows, so that the missing button is checked on a loaded list.
  await screen.findAllByText("A brand owner approves these.");
  expect(screen.queryByRole("button", { name: "Approve" })).toBeNull();
});
