/*
 * Drives the capital dialogs and the provider portal through whole screens, with a `World` as the
 * server's data. A test opens a screen, acts through labels and buttons as a user would, and then
 * checks the text shown, the records in the world or the recovery record in the tab. Many tests
 * first break or delay a write, by losing its answer or leaving a recipient unconfirmed, and then
 * check that it is finished without being made twice. Such a fault has to be arranged before the
 * press that sends the write.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { appStore } from "@/kernel/store/store";
import { passSecurityCheck } from "@/test/bank";
import { choose, fill, openScreen, press } from "@/test/screen";
import {
  agreements,
  destinations,
  materializations,
  providers,
  templates,
} from "../../../local-api/banking/capital/records.ts";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";
import { accountRecovery, agreementRecovery } from "./capital-recovery";

const RECIPIENTS = "/brand/10/banking/beneficiaries";
/**
 * At 38 characters it is long enough for both limits, 20 for a change of account and 10 for other
 * steps.
 */
const REASON = "The provider has moved to another bank";
const dialogNamed = (name: string | RegExp) => screen.findByRole("dialog", { name });

type Opened = Awaited<ReturnType<typeof openScreen>>;

/**
 * The action may be a button of its own or an item under More. `queryByRole` doesn't wait, so the
 * Review button is awaited first; otherwise a page still loading would look like one without the
 * button.
 */
async function openAction({ user }: Opened, name: string) {
  await screen.findByRole("button", { name: "Review" });
  if (screen.queryByRole("button", { name })) return press(name);
  await press(/^More/);
  await user.click(await screen.findByRole("menuitem", { name }));
}

/**
 * Fills in the replacement form but leaves it unsent, so that a test can change the world or plan
 * a failure before pressing the button.
 */
async function replaceAccount(opened: Opened, number: string) {
  await openAction(opened, "Capital providers");
  await press("Replace account");
  const form = await dialogNamed(/Sterling repayments/);
  // The account fields are awaited on their own, because finding the dialog doesn't prove that
  // they are there yet.
  await within(form).findByLabelText(/^Account number/);
  await fill({ Reason: REASON, "Company name": "Fernbank", "Sort code": "401276", "Account number": number }, form);
  await fill({ "Street address": "4 Fern Row", City: "Leeds" }, form);
  return form;
}

/**
 * Provider 1 is marked as added by the owner. The change is made before the screen opens, so the
 * first load already has it.
 */
function withOwnProvider() {
  const world = new World();
  providers(world).change("1", { addedBy: USERS.owner.id });
  return world;
}

test("a replacement whose figures have changed is confirmed again, and then moved brand by brand", async () => {
  const opened = await openScreen(RECIPIENTS, { world: withOwnProvider() });
  const form = await replaceAccount(opened, "55108802");
  // The form is already filled in when this agreement drops out, so the count that it was opened
  // with is out of date. The write must lead to a new question with the new figure, 1 agreement,
  // rather than go through.
  agreements(opened.world).change("2", { state: "rejected" });
  await press("Replace account", form);
  await passSecurityCheck(opened.world);
  await screen.findByText(/^1 agreement repays/);
  await press("Replace account and move repayments");
  // The second confirmation is a write of its own and takes a security check of its own.
  await passSecurityCheck(opened.world);
  await press(/^Move \w/, await dialogNamed("Move repayments"));
  await screen.findByText("Every brand now repays into the new account.");
  // With the last brand moved, nothing is left to finish, so the tab must have let go of its
  // record.
  expect(accountRecovery.read()).toBeUndefined();
});

test("an account whose answer was lost is taken up where the bank left it", async () => {
  const opened = await openScreen(RECIPIENTS, { world: withOwnProvider() });
  const form = await replaceAccount(opened, "55109999");
  await press("Replace account", form);
  await screen.findByLabelText("Security code");
  // Status 0 stands for an answer that didn't arrive, while `isCarriedOut` lets the world make the
  // template all the same. The client can't tell this from a write that failed.
  opened.failNext(/POST .*\/templates$/, { status: 0, isCarriedOut: true });
  await passSecurityCheck(opened.world);
  await within(form).findByRole("alert");
  // Only the ending of 55109999 is looked for in the record, along with the reason, which the user
  // shouldn't have to type again.
  expect(accountRecovery.read()).toMatchObject({ beneficiaryMask: "Account ending in 9999", reason: REASON });
  await press("Back", form);
  await dialogNamed("Capital providers");
  await opened.user.keyboard("{Escape}");

  // From here on the test relies on the kept record: the form is closed, and Finish is the way
  // back in.
  await press("Finish");
  // The newest template is the one that the lost write made.
  const waiting = templates(opened.world).all().at(-1)!;
  await fill({ "Recipient ID at the bank": waiting.beneficiaryId }, await dialogNamed(/^Match the account/));
  await press("Match account");
  await passSecurityCheck(opened.world);
  await dialogNamed("Move repayments");
  // The destination must end up with that same template, which shows that finishing took up the
  // first write instead of making another account.
  expect(destinations(opened.world).find("1")?.templateId).toBe(waiting.id);
});

test("brands are moved to a new account one by one, also where the server doesn't say who has been", async () => {
  const world = withOwnProvider();
  // Item 1 is brand 11 and item 2 is brand 10, so item ids and brand ids can't be mixed up
  // unnoticed. No item carries a state.
  const items = [11, 10].map((brand_id, at) => ({ id: at + 1, brand_id, brand_name: `Brand ${brand_id}` }));
  const destination = { id: 1, display_name: "Sterling repayments", bank_country_code: "GB", account_currency: "GBP" };
  const opened = await openScreen(RECIPIENTS, {
    world,
    // These answers replace the world's own and leave out the open rollout and the state of its
    // items. What has been moved can then only come from what the tab remembers.
    before({ answerWith }) {
      answerWith(/GET .*\/destinations(\?|$)/, { items: [destination], has_more: false });
      answerWith(/GET .*\/template-review$/, { current_template_id: 1, affected_agreements: 2 });
      answerWith(/GET .*\/rollouts\/\d+$/, { id: 1, items });
    },
  });
  // Takes the newest record of either kind, so it has to follow the write that made it: a template
  // for the new account, a materialization for a brand.
  async function match(atBank: typeof templates | typeof materializations) {
    const id = atBank(world).all().at(-1)!.beneficiaryId;
    await fill({ "Recipient ID at the bank": id }, await dialogNamed(/^Match the account/));
    await press("Match account");
  }
  // The inner call is awaited first, so the form is filled in before its button is pressed.
  await press("Replace account", await replaceAccount(opened, "55109999"));
  await passSecurityCheck(world);
  await match(templates);
  await passSecurityCheck(world);
  await press("Move Brand 11", await dialogNamed("Move repayments"));
  await match(materializations);
  await screen.findByText("Moved");
  // Closing halfway, with brand 11 moved and brand 10 still to go, is the case under test.
  await opened.user.keyboard("{Escape}");

  await press("Finish");
  await press("Move repayments", await dialogNamed("Capital providers"));
  // The server's answer still says nothing of brand 11, so this text proves that the tab kept the
  // moved item.
  await screen.findByText("Moved");
  await press("Move Brand 10");
  await match(materializations);
  await screen.findByText("Every brand now repays into the new account.");
  await opened.user.keyboard("{Escape}");
  // Finish must be gone as well, or the completed rollout would go on being offered.
  expect(screen.queryByRole("button", { name: "Finish" })).toBeNull();
});

/**
 * Fills in and sends a proposal, and expects the recovery dialog to follow. A caller must first
 * see to it that the write stays unsettled; a proposal that goes straight through would leave this
 * waiting for a dialog that doesn't come.
 */
async function propose(opened: Opened, { event = "" } = {}) {
  await openAction(opened, "Repayment agreements");
  await press("Propose agreement");
  const form = await dialogNamed("Propose agreement");
  // The source is changed before the scope, because a draft repaid from deposits doesn't accept a
  // single event.
  if (event) {
    await choose(/Repaid from/, "Ticket payments");
    await choose(/^Events/, "One event");
    // The lookahead keeps this pattern off the Events field, whose label starts the same way.
    await choose(/^Event(?!s)/, new RegExp(event));
  }
  await choose(/Capital provider/, "Fernbank");
  await choose(/Repayment destination/, "Sterling repayments");
  await fill({ "Contract reference": "FB-1", Percentage: "10", "Maximum to be repaid": "1,500", Reason: REASON }, form);
  await opened.user.click(within(form).getByRole("checkbox", { name: /can't be reversed/ }));
  await press("Propose agreement", form);
  return dialogNamed("Finish this agreement");
}

test("a proposal whose answer was lost can't be changed into a second one", async () => {
  const opened = await openScreen(RECIPIENTS);
  // The agreement is made although its answer is lost, so carrying on sends a request that the
  // server has already met.
  opened.failNext(/POST .*\/agreements$/, { status: 0, isCarriedOut: true });
  await press("Carry on", await propose(opened));
  await screen.findByText("Agreement proposed. Repayment starts once it is approved.");
  // The 10 percent typed in the form is a split of 1000 in the world. Exactly one such agreement
  // may exist after both sendings.
  expect(agreements(opened.world).all(({ split }) => split === 1000)).toHaveLength(1);
});

test("a waiting proposal for one event is started again for all events", async () => {
  const opened = await openScreen(RECIPIENTS);
  // While the recipient is unconfirmed, the proposal is left waiting instead of becoming an
  // agreement.
  materializations(opened.world).change("1", { isConfirmed: false });
  const recovery = await propose(opened, { event: opened.world.events.find("101")!.displayName });
  await fill({ "Recipient ID at the bank": "ben_capital_1", Reason: REASON }, recovery);
  await opened.user.click(within(recovery).getByRole("checkbox", { name: /^Start again/ }));
  await press("Carry on", recovery);
  const form = await dialogNamed("Propose agreement");
  // The restarted form still has its other values, but the statement that it can't be reversed has
  // to be ticked again.
  await opened.user.click(within(form).getByRole("checkbox", { name: /can't be reversed/ }));
  await press("Propose agreement", form);
  await screen.findByText("FB-1");
  const made = agreements(opened.world).all(({ split }) => split === 1000);
  // The single event has given way to deposits for all events, while the maximum is carried over:
  // 1,500.00 is 150,000 in hundredths.
  expect(made).toMatchObject([{ source: "vault_deposits", eventId: undefined, maximum: 150_000 }]);
});

test("a waiting proposal that the server has given up is forgotten", async () => {
  const opened = await openScreen(RECIPIENTS);
  materializations(opened.world).change("1", { isConfirmed: false });
  const recovery = await propose(opened);
  // Taking the template from the destination while the proposal waits makes the request one that
  // can't be finished.
  destinations(opened.world).change("1", { templateId: undefined });
  await fill({ "Recipient ID at the bank": "ben_capital_1", Reason: REASON }, recovery);
  await press("Carry on", recovery);
  await screen.findByText("This request no longer stands. Start again.");
  // The null recipient is the provider's own account, under which `propose` has kept its record.
  // It must be removed, or the dead request would be offered again.
  expect(agreementRecovery("10", null).read()).toBeUndefined();
});

test("a proposal waits for the bank to confirm its recipient, and is then made once", async () => {
  const opened = await openScreen(RECIPIENTS);
  materializations(opened.world).change("1", { isConfirmed: false });
  const recovery = await propose(opened);
  const { read } = agreementRecovery("10", null);
  // The "1,500" typed in the form is kept as the plain decimal text that the request carries.
  expect(read()?.request).toMatchObject({ maximum_repayment: "1500.00" });
  const { auth, ...others } = appStore.getState();
  const colleague = { ...auth, realUser: { id: "somebody-else" } as typeof auth.realUser };
  vi.spyOn(appStore, "getState").mockReturnValueOnce({ ...others, auth: colleague });
  expect(read()).toBeUndefined();
  await fill({ "Recipient ID at the bank": "ben_capital_1", Reason: REASON }, recovery);
  await press("Carry on", recovery);
  await screen.findByText("FB-1");
  // The waiting request and its completion together leave one agreement, and the record goes once
  // that is known.
  expect(agreements(opened.world).all(({ split }) => split === 1000)).toMatchObject([{ maximum: 150_000 }]);
  expect(agreementRecovery("10", null).read()).toBeUndefined();
});

test("approving takes a reason and the security check", async () => {
  const { world, sent } = await openScreen(RECIPIENTS);
  await press("Review");
  await press("Approve");
  const question = await dialogNamed("Approve agreement?");
  // At 9 characters this is one short of the limit, so the dialog must refuse it.
  await fill({ Reason: "Too short" }, question);
  await press("Approve", question);
  await screen.findByText("Say why, in at least 10 characters.");
  // Checked before the valid reason is given, to show that the refusal came without a request.
  expect(sent("/approve")).toEqual([]);
  await fill({ Reason: "Agreed by the board" }, question);
  await press("Approve", question);
  await passSecurityCheck(world);
  await screen.findByText("Agreement approved.");
  // The list is read again after the approval, so the button's disappearance is waited for.
  await waitFor(() => expect(screen.queryByRole("button", { name: "Review" })).toBeNull());
});

test("whoever decides on an agreement reads which account it repays", async () => {
  const world = new World();
  // Agreement 2 is pointed at another recipient before the screen opens, so the account shown must
  // follow the agreement's own recipient id.
  agreements(world).change("2", { beneficiaryId: "ben_4" });
  await openScreen(RECIPIENTS, { world });
  await press("Review");
  within(await dialogNamed("Repayment agreements")).getByText("Repay into");
  await screen.findByText("Nadia Rahman •••• 2254");
});

test("whoever approves reads who is repaid and how much, also where the server sends but their ids", async () => {
  // The answer holds no names and no currency. The screen has to find the event and the recipient
  // by their ids.
  const ids = { id: 2, beneficiary_id: "ben_4", event_id: 101 };
  const agreement = { ...ids, state: "pending", event_scope: "specific_event", maximum_repayment: "1500.50" };
  const { world } = await openScreen(RECIPIENTS, {
    before: ({ answerWith }) => answerWith(/GET .*capital\/agreements(\?|$)/, { items: [agreement], has_more: false }),
  });
  await press("Review");
  await screen.findByText(world.events.find("101")!.displayName);
  await press("Approve");
  // Without a currency the maximum is shown as a bare figure that keeps its two decimals:
  // "1500.50" becomes 1,500.50.
  await screen.findByText(/^Nadia Rahman is repaid automatically from now on, up to 1,500\.50\./);
});

test("a provider's user lands on their only provider, and exports an agreement", async () => {
  const { user, world } = await openScreen("/capital-portal", { as: USERS.capitalProvider });
  await screen.findByText("GBP · 2 agreements, 1 active");
  await user.click(await screen.findByRole("link", { name: world.brands.find("11")!.displayName }));
  await press("Export");
  await press("Prepare file");
  await screen.findByText(/^Being prepared/);
  // The export is prepared by the world's clock, so the test moves that on by two seconds instead
  // of waiting.
  world.clock.advance(2000);
  await screen.findByText(/^1,?000 rows · Ready to download until/);
});

test("nothing remains of an agreement that hasn't begun", async () => {
  await openScreen("/capital-portal/1/agreements/2", { as: USERS.capitalProvider });
  // Waiting for this text first makes the next check mean something: before the page has loaded,
  // Remaining would be absent anyway.
  await screen.findByText("Maximum to be repaid");
  expect(screen.queryByText("Remaining")).toBeNull();
});

test("a user of several providers gets from one to another", async () => {
  const world = new World();
  // The portal user gains a second provider, so the portal can no longer go straight to the only
  // one and has to offer a choice.
  const oakley = { provider_reference: "OAKLEY", display_name: "Oakley Finance", userIds: [USERS.capitalProvider.id] };
  providers(world).create(oakley);
  const { user } = await openScreen("/capital-portal", { as: USERS.capitalProvider, world });
  await user.click(await screen.findByRole("link", { name: "Fernbank" }));
  await screen.findByText("GBP · 2 agreements, 1 active");
  await user.click(await screen.findByRole("link", { name: "Your provider accounts" }));
  await user.click(await screen.findByRole("link", { name: "Oakley Finance" }));
  await screen.findByText("No agreements yet.");
});

test("figures that can't be read again stay, and the portal says so", async () => {
  const { failNext } = await openScreen("/capital-portal/1", { as: USERS.capitalProvider });
  await screen.findByText("GBP · 2 agreements, 1 active");
  // Set only after the first load has succeeded, so the failure hits a second reading, when there
  // are figures to keep.
  failNext(/GET .*providers\/1$/, { status: 400 });
  void queryClient.invalidateQueries();
  await screen.findByText("We couldn't load these figures");
  // `getByText` doesn't wait: the old figures must be there together with the message.
  screen.getByText("GBP · 2 agreements, 1 active");
  await press("Try again");
  await waitFor(() => expect(screen.queryByText("We couldn't load these figures")).toBeNull());
});

test("a provider is added under its reference in capitals, and is then the chosen one", async () => {
  const opened = await openScreen(RECIPIENTS);
  await openAction(opened, "Capital providers");
  await press("Add provider");
  // The spaces and small letters are deliberate: the request must carry "OAKLEY-1", as a valid
  // reference has capitals only.
  await fill({ Name: "Oakley Finance", Reference: " oakley-1 " }, await dialogNamed("Add provider"));
  await press("Create");
  // An empty list of destinations shows that the new provider has been chosen, since it has none
  // yet.
  await screen.findByText("No destinations yet");
  expect(opened.sent("POST /api/banking/capital/providers")).toMatchObject([{ provider_reference: "OAKLEY-1" }]);
});
