/*
 * Drives the payment screens of brands and events against a local API whose state lives in a
 * `World`. A test opens an address, acts as a user would, and then checks the screen, the world's
 * records or the requests that were sent. Stripe's script and components are replaced, so what is
 * tested is how sessions are begun, renewed and ended, not Stripe's own screens. `failNext` and
 * `hold` are set before the step whose request they are to affect.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { getI18n } from "react-i18next";
import { expect, test, vi } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { beginMethod, defaultMethodOf, methodsOf } from "../../../local-api/banking/payment-methods/methods.ts";
import { createEvent } from "../../../local-api/events/events.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";
import { initializeConnect } from "./connect/stripe-connect";

/**
 * Vitest moves `vi.mock` above the imports, so the object its factory uses has to be hoisted too.
 * Tests share these two functions, and with them their recorded calls.
 */
const instance = vi.hoisted(() => ({ update: vi.fn(), logout: vi.fn() }));
// The module's other exports stay real, and only what would need Stripe's script is replaced. The
// components return plain words that the tests can look for.
vi.mock("./connect/stripe-connect", async (original) => ({
  ...(await original<object>()),
  loadConnectScript: async () => {},
  initializeConnect: vi.fn(() => instance),
  ConnectAccountOnboarding: () => "Onboarding",
  ConnectPayouts: () => "Balances",
}));

/**
 * Gives a world in which brand 10 has no usable method, with further changes to the brand if
 * wanted. `methodsOf` leaves out archived methods, which the counts in the tests below rely on.
 */
function worldWithout(more = {}) {
  const world = new World();
  for (const method of methodsOf(world, "10")) method.isArchived = true;
  world.brands.change("10", more);
  return world;
}

test("a method is renamed and made the default, which events that have one don't follow; the other is archived", async () => {
  const { world, user } = await openScreen("/brand/10/payments");
  async function choose(name: string, action: string) {
    const row = (await screen.findByText(name)).closest<HTMLElement>("[role=row], tr")!;
    // The row's last button opens its menu; the button before it may be the method's main action.
    await user.click(within(row).getAllByRole("button").at(-1)!);
    await user.click(await screen.findByRole("menuitem", { name: action }));
  }
  await choose("Comedy nights", "Rename");
  await fill({ Nickname: " Cellar " }, await findDialog());
  await press("Save");
  await screen.findByText("Payment method renamed.");
  await choose("Cellar", "Make default");
  await press("Make default", await findDialog());
  await screen.findByText("This is now your default payment method.");
  const api = signIn(USERS.owner, world);
  // Method 2 has just become the default, and the server refuses to archive a default even when
  // asked directly.
  expect((await api.delete("organizations/10/brand-payment-methods/2")).status).toBe(422);
  // Event 101 had its method before the default changed and must keep it.
  expect(JSON.stringify((await api.get("events/101/payment-method")).body)).toContain("acct_LanternHall");

  await user.click(
    within(screen.getByText(/acct_LanternHall/).closest<HTMLElement>("[role=row], tr")!)
      .getAllByRole("button")
      .at(-1)!,
  );
  await user.click(await screen.findByRole("menuitem", { name: "Archive" }));
  await press("Archive", await findDialog());
  await screen.findByText("Payment method archived.");
  // The spaces typed around the name are gone. Matching against a list of one also proves that the
  // other method is no longer there.
  expect(methodsOf(world, "10")).toMatchObject([{ nickname: "Cellar", is_default: true }]);
});

test.each([
  ["a producer sees the methods", USERS.producer, true],
  ["a promoter isn't shown them", USERS.promoter, false],
])("%s, and is told who may change them", async (_, as, seesMethods) => {
  await openScreen("/brand/10/payments", { as });
  await screen.findByText(/^Only the brand's owner and admins/);
  await screen.findByText("Juniper AI");
  // Waits, because the methods may arrive after the text above; for the promoter, the name has to
  // be absent.
  await waitFor(() => expect(!!screen.queryByText("Comedy nights")).toBe(seesMethods));
  // "Turn o" covers both "Turn on" and "Turn off", so neither role is offered a switch for the
  // channel.
  expect(screen.queryByRole("button", { name: /Add payment|View|More actions|Turn o|Try again/ })).toBeNull();
});

test("an assistant's channel is turned on for the brand", async () => {
  await openScreen("/brand/10/payments");
  await press("Turn on selling on Juniper AI");
  await press("Turn on", await findDialog());
  await screen.findByRole("button", { name: "Turn off selling on Juniper AI" });
});

test("a brand in a Xendit country opens a named Xendit account, which its new events use", async () => {
  const { world } = await openScreen("/brand/10/payments", { world: worldWithout({ country: "ph" }) });
  await press("Add payment method");
  const dialog = await findDialog();
  // The country leaves Xendit as the single provider, and it is preselected, so the test goes on
  // without choosing one.
  expect(within(dialog).getAllByRole("radio")).toHaveLength(1);
  await fill({ Nickname: "Manila" }, dialog);
  await press("Continue", dialog);
  await screen.findByText("Manila");
  // The brand had no usable method before, so the new one is its default without a further step.
  expect(defaultMethodOf(world, "10")?.provider).toBe("xendit");
  const event = createEvent(world, world.users.find(USERS.owner.id)!, {
    owner: "10",
    displayName: "Fiesta",
    flagDraft: true,
  });
  // The event is made directly in the world, after the account, to show that a Xendit default
  // doesn't mark new events as Stripe's.
  expect(event).toMatchObject({ flagIsStripeConnected: false, flagIsStripePaymentMethod: false });
});

// The name typed before leaving for Stripe waits in local storage until the account appears. It
// goes to the account without a name, also after a cancelled return, and not once it is two days
// old. An account that has a name keeps it.
test.each([
  ["", 0, ["Bar and kitchen", "Summer tour"]],
  ["?stripe_connect=cancelled", 0, ["Bar and kitchen", "Summer tour"]],
  ["", 2, ["Bar and kitchen", ""]],
])("back at %j after %i days, only one's own new account gets the typed name", async (returned, days, names) => {
  const world = worldWithout();
  const owner = world.users.find(USERS.owner.id)!;
  // The wish is dated back by whole days in milliseconds: 2 days are 2 * 24 * 3,600,000 =
  // 172,800,000.
  const wish = { nickname: "Summer tour", at: Date.now() - days * 24 * 3600_000 };
  for (const nickname of ["Bar and kitchen", ""]) beginMethod(world, "10", owner, { nickname });
  await openScreen(`/brand/10/payments${returned}`, {
    world,
    // Has to be stored before the screen opens, since the page is to find it on arrival.
    before: () => localStorage.setItem("new-payment-method:10", JSON.stringify(wish)),
  });
  await screen.findByText("Bar and kitchen");
  // Reads everything again, as when the list is refreshed after coming back.
  await act(() => queryClient.invalidateQueries());
  await waitFor(() => expect(methodsOf(world, "10").map(({ nickname }) => nickname)).toEqual(names));
});

test("a failed session leaves one account, even while the list can't tell of it", async () => {
  // Keeps the errors that this test provokes out of the output.
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { world, failNext, hold } = await openScreen("/brand/10/payments", { world: worldWithout() });
  await screen.findByText("No payment methods yet");
  // Held only after the empty list has been drawn. From here on the page can't learn from the list
  // that an account exists, so it has to remember the one from the first try.
  const release = hold("GET /api/organizations/10/brand-payment-methods");
  failNext("stripe-connect-account-session", { status: 500 });
  await press("Add payment method");
  await press("Continue");
  await screen.findByText("We couldn't open the Stripe set-up");
  await press("Close", await findDialog());
  await press("Add payment method");
  await press("Continue");
  await screen.findByText("Onboarding");
  // Two presses of "Continue" must end in one account, not two.
  expect(methodsOf(world, "10")).toHaveLength(1);
  // Lets the held request finish, so it isn't left pending after the test.
  release();
});

test("an email's link opens the finances, whose secret is renewed, whose language follows, and whose session ends", async () => {
  const { sent } = await openScreen("/managed-payment/payouts?stripe_account_id=acct_LanternHall");
  await screen.findByText("Balances");
  // Nothing calls this callback by itself, as Stripe's code is replaced; the test takes it from
  // the recorded options and plays that part.
  const { fetchClientSecret } = vi.mocked(initializeConnect).mock.lastCall![0];
  const first = await fetchClientSecret();
  // The first secret comes from the session that was fetched on opening, so there is still one
  // request. The next call has to fetch a new session and so returns another secret.
  expect(sent("stripe-connect-account-session")).toHaveLength(1);
  expect(await fetchClientSecret()).not.toBe(first);

  await act(() => getI18n().changeLanguage("en-US"));
  await waitFor(() => expect(instance.update).toHaveBeenCalledWith({ locale: "en-US" }));
  // The language is shared by the whole test run, so it is set back.
  await act(() => getI18n().changeLanguage("en-GB"));
  // Forgets earlier calls, so the count below covers the closing alone.
  instance.logout.mockClear();
  await press("Close", await findDialog());
  await waitFor(() => expect(instance.logout).toHaveBeenCalledOnce());
  expect(sent("stripe-connect-account-session")).toHaveLength(2);
});

// "acct_a-b" fails the check of the id's form because of its hyphen. The other two are well
// formed, and a promoter reads the same heading for an existing account as an owner does for an
// unknown one.
test.each([
  ["acct_a-b", USERS.owner, "This link is not complete"],
  ["acct_Unknown", USERS.owner, "We could not find this Stripe account"],
  ["acct_LanternHall", USERS.promoter, "We could not find this Stripe account"],
])("an email's link to %s gets its own state", async (account, as, title) => {
  await openScreen(`/connect/stripe/payouts?stripe_account_id=${account}`, { as });
  await screen.findByRole("heading", { name: title });
});

test("the return page claims no connection that it hasn't seen, and tries again", async () => {
  await openScreen("/brand/10/stripe-connect-complete", {
    world: worldWithout(),
    // The first two reads of the methods fail, so the page has to offer another try before it can
    // say anything about the connection.
    before: ({ failNext }) => failNext("brand-payment-methods", { times: 2 }),
  });
  await press(/Try again|Retry/);
  await screen.findByText(/isn't connected yet/);
});

test("an event's method is changed; a refusal keeps the picker open", async () => {
  const { failNext, user, sent } = await openScreen("/event/103/payment");
  await press("Change payment method");
  const picker = await findDialog();
  // Nothing can be applied until another method is chosen.
  expect(within(picker).getByRole<HTMLButtonElement>("button", { name: "Apply to event" }).disabled).toBe(true);
  await user.click(within(picker).getByRole("button", { name: /Comedy nights/ }));
  failNext("PUT /api/events/103/payment-method", { status: 500 });
  await press("Apply to event");
  await within(picker).findByText("Failed to update payment method.");
  // Pressed again without choosing anew, which works only if the refusal left both the picker and
  // the choice in place.
  await press("Apply to event");
  await screen.findByText("Payment method updated.");
  await waitFor(() => expect(screen.queryByText(/acct_LanternHall/)).toBeNull());
  // Looks at the last request, since the refused one was sent too. The id arrives as the number 2,
  // although the page handles it as text.
  expect(sent("PUT /api/events/103/payment-method").at(-1)).toMatchObject({
    data: { attributes: { brandPaymentMethodId: 2 } },
  });
});

test("an event with paid orders is locked, on the server too", async () => {
  const { world } = await openScreen("/event/101/payment");
  await press("Change payment method");
  await screen.findByText("Payment Method Locked");
  // Goes past the screen to show that the server holds the lock by itself.
  const answer = await signIn(USERS.owner, world).put("events/101/payment-method", { brandPaymentMethodId: 2 });
  expect(answer.status).toBe(422);
});

test("fixed quotas need a count, and are saved in order", async () => {
  const { user, sent } = await openScreen("/event/104/payment");
  const form = await screen.findByRole("form", { name: "Fixed quotas" });
  await user.click(within(form).getByRole("switch"));
  await press(/^Save/, form);
  await within(form).findByText("Choose at least one");
  // Ticked out of order on purpose: the request below must carry 3 before 12.
  for (const name of ["12 months", "3 months"]) await user.click(within(form).getByRole("checkbox", { name }));
  await press(/^Save/, form);
  await screen.findByText("Fixed quotas saved");
  // A list with a single entry also shows that the save without a count sent nothing.
  expect(sent("POST /api/event/104/fixed_quota/settings")).toMatchObject([{ enabled: true, quotas: [3, 12] }]);
});

test("the brand's events lead to its payments page until it has said where its money goes", async () => {
  const { world } = await openScreen("/brand/10/events", { world: worldWithout({ isBankingEnabled: false }) });
  const link = await screen.findByRole("link", { name: "Open brand payments" });
  expect(link.getAttribute("href")).toBe("/brand/10/payments");
  // An account number counts as having said where the money goes, even though the brand still has
  // no payment method.
  world.brands.change("10", { accountNumber: "12345678" });
  // The world was changed behind the page's back, so its queries have to be told to read again.
  await act(() => queryClient.invalidateQueries());
  await waitFor(() => expect(screen.queryByRole("link", { name: "Open brand payments" })).toBeNull());
});
