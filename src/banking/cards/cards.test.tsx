/*
 * Drives the card, payment and cardholder screens against a local bank held in memory. A test
 * opens a screen, acts as a person would, and then compares what is shown with what the bank's
 * world holds or was sent. Much of it concerns trouble: answers that are lost, colleagues who
 * change the same record, and security checks that come up midway. The helpers failNext and hold
 * act on later requests, so they have to be set before the step that sends the one they are meant
 * for.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { addDays, format, parseISO } from "date-fns";
import { expect, it } from "vitest";
import { passSecurityCheck } from "@/test/bank";
import { choose, chooseFile, fill, findDialog, openScreen, press } from "@/test/screen";
import { cards } from "../../../local-api/banking/cards/card-record.ts";
import { cardholders } from "../../../local-api/banking/cards/cardholders.ts";
import { cardPayments, payByCard } from "../../../local-api/banking/cards/spending.ts";
import { balanceOf } from "../../../local-api/banking/ledger.ts";
import { checkReadsToo, scaHeaders } from "../../../local-api/banking/security.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

/**
 * Amounts paid are in minor units: 2000 is £20.00 on a card in pounds.
 */
const meal = { amount: 2000, merchant: "The Corner Kitchen", category: "5812", usages: ["CHIP"] };

it("issues each person's card once, over a lost answer and a failed card", async () => {
  const { world, sent, failNext } = await openScreen("/brand/10/banking/cards");
  // Counted before issuing, because the world starts out with cards of its own.
  const before = cards(world).all().length;
  await press("Issue several cards");
  await press("Choose everyone");
  await fill({ "Per day": "50" }, await findDialog());
  await press("Issue 30 cards");
  await passSecurityCheck(world);
  await screen.findByText("28 of 30 cards issued");

  // Two cards are missing, but only one of them is offered for another try.
  await press("Try 1 card again");
  await screen.findByLabelText("Security code");
  // The bank carries the request out and only its answer is lost. This is set once the code is
  // asked for, so that it falls on the request sent after the code.
  failNext("POST /api/brand/10/banking/cards/bulk", { status: 0, isCarriedOut: true });
  await passSecurityCheck(world);
  await screen.findByText(/^No answer yet/);
  await press("Try 1 card again");
  await passSecurityCheck(world);
  await screen.findByText("29 of 30 cards issued");
  // The last request must hold the one card still open and none of those already issued.
  expect(sent("POST /api/brand/10/banking/cards/bulk").at(-1)).toMatchObject({
    cards: [{ cardholder_id: "holder_22" }],
  });
  // The screen counts 29 issued, yet there are 30 new records, so the card that isn't counted has
  // left one too. A 31st would mean that the lost answer had led to a second card.
  expect(cards(world).all()).toHaveLength(before + 30);
});

// Both rows run the same steps and differ in what the bank sends, which shows in the status after
// freezing.
it.each([
  [{ sendsNamedOnly: false }, "Frozen"],
  [{ sendsNamedOnly: true }, "Checking status"],
])("with %o, saves the rules after a conflict, and the bank goes by them", async (options, status) => {
  const { world } = await openScreen("/brand/10/banking/cards?card=card_5", options);
  // This is the bank's own record and not a copy, so changing it below acts as a colleague's edit
  // and later saves can be read from it.
  const card = cards(world).find("card_5")!;
  await press("Change controls");
  await press("Fuel");
  const theirs = { allowed_merchant_categories: ["7311"], active_to: "2027-06-30T12:00:00.000Z" };
  // Done after the form was opened and Fuel was chosen, so that the first save meets a conflict.
  card.authorization_controls = { ...card.authorization_controls, ...theirs };
  await press("Save controls");
  await screen.findByText("Someone else changed this card's controls");
  // Saving again after the warning goes through.
  await press("Save controls");
  await passSecurityCheck(world);
  await screen.findByText("Card controls saved.");
  // The form never touched the end date, so the colleague's has to survive the save.
  expect(card.authorization_controls.active_to).toBe(theirs.active_to);

  await press("Edit limits");
  await fill({ "Per payment": "50" });
  await press("Save limits");
  await passSecurityCheck(world);
  await screen.findByText("Spending limits saved.");

  // Taken before the three payments, to show that refused ones cost nothing.
  const held = balanceOf(world, "10", "GBP");
  const fuel = { ...meal, category: "5541" };
  // The meal has the wrong category. Fuel at 5001 is one penny over the limit of £50.00 per
  // payment. Fuel at 2000 fits both rules and so has no reason for failure.
  const reasons = [meal, { ...fuel, amount: 5001 }, fuel].map((each) => payByCard(world, card, each).failureReason);
  expect(reasons).toEqual(["MERCHANT_CATEGORY_NOT_ALLOWED", "LIMIT_EXCEEDED", undefined]);
  // Only the last payment went through, so the balance falls by 2000 and not by the sum of the
  // three.
  expect(balanceOf(world, "10", "GBP")).toBe(held - 2000);

  await press("Freeze card");
  await press("Freeze card", await screen.findByRole("dialog", { name: "Freeze this card?" }));
  await passSecurityCheck(world);
  await screen.findByRole("button", { name: "Unfreeze card" });
  await within(await findDialog()).findByText(status);
  // The bank itself has to refuse the frozen card, which the badge alone wouldn't prove.
  expect(payByCard(world, card, fuel).failureReason).toBe("CARD_INACTIVE");

  await press("Unfreeze card");
  await press("Unfreeze card", await screen.findByRole("dialog", { name: "Unfreeze this card?" }));
  await passSecurityCheck(world);
  await screen.findByText("Card unfrozen. It can be used again.");
});

// The bank takes the request to freeze but the card stays active. One answer says so, and the
// other is empty.
it.each([{ card: { card_id: "card_5", status: "Active" } }, {}])(
  "says that a card isn't frozen where the bank leaves it active and answers %o",
  async (answer) => {
    const card = { card_id: "card_5", nick_name: "Show crew", status: "Active" };
    const { sent } = await openScreen("/brand/10/banking/cards?card=card_5", {
      before({ answerWith }) {
        // The pattern ends at update, so it doesn't catch the reading of the card, which the next
        // line answers.
        answerWith(/card_5\/update$/, answer);
        answerWith(/cards\/card_5$/, { card });
      },
    });
    await press("Freeze card");
    await press("Freeze card", await screen.findByRole("dialog", { name: "Freeze this card?" }));
    await screen.findByText("We couldn't change this card. Try again.");
    // The request went out exactly once, so the failure shown isn't followed by a silent repeat.
    expect(sent("/card_5/update")).toEqual([{ status: "INACTIVE" }]);
    expect(screen.queryByText(/^Card frozen/)).toBeNull();
  },
);

it("shows when and by which card was paid, also where the bank sends but the card's id", async () => {
  // Has neither a nickname nor a masked number, so the screen must look the card up by its id.
  const payment = { transaction_id: "pay_1", card_id: "card_5", created_at: "2027-01-05T10:00:00Z", amount: -20 };
  const { sent } = await openScreen("/brand/10/banking/transactions", {
    before: ({ answerWith }) =>
      answerWith(/issuing\/transactions\?/, { items: [payment, { ...payment, transaction_id: "pay_2" }] }),
  });
  expect(await screen.findAllByText(/^Show crew ••••/)).toHaveLength(2);
  screen.getAllByText(/^5 Jan 2027/);
  // Both payments need the lookup, but they have to share one reading of the list.
  expect(sent(/GET .*banking\/cards\?/)).toHaveLength(1);
});

// 15000 is a sensible cash limit in yen but a very different one in pounds, so the number must not
// be carried over.
it("asks for the cash limit anew when a card's limits change their currency", async () => {
  const world = new World();
  const card = cards(world).find("card_5")!;
  card.authorization_controls = {
    allowed_transaction_count: "MULTIPLE",
    transaction_limits: {
      currency: "JPY",
      limits: [{ interval: "MONTHLY", amount: "900000" }],
      cash_withdrawal_limits: [{ interval: "MONTHLY", amount: "15000" }],
    },
  };
  await openScreen("/brand/10/banking/cards?card=card_5", { world });
  await press("Edit limits");
  // The field isn't there while the currency stays as it is, and appears once that changes.
  expect(screen.queryByLabelText(/^Cash limit/)).toBeNull();
  await choose("Currency", "GBP");
  await fill({ "Per month": "6000" });
  await press("Save limits");
  // The monthly limit alone isn't enough: the cash limit has to be typed again before anything is
  // saved.
  await screen.findByText("Required");
  await fill({ "Cash limit per month": "100.50" });
  await press("Save limits");
  await passSecurityCheck(world);
  await screen.findByText("Spending limits saved.");
  // Compared as a whole, so nothing of the old yen limits may be left.
  expect(card.authorization_controls.transaction_limits).toEqual({
    currency: "GBP",
    limits: [{ interval: "MONTHLY", amount: "6000.00" }],
    cash_withdrawal_limits: [{ interval: "MONTHLY", amount: "100.50" }],
  });
});

it("neither saves without a code that is half typed, nor closes over it unasked", async () => {
  const { user, sent } = await openScreen("/brand/10/banking/cards?card=card_5");
  await press("Change controls");
  await press("Fuel");
  // The code is typed but not added to the list, which is the state this test is about.
  await user.type(await screen.findByPlaceholderText("For example 5812"), "581");
  await press("Save controls");
  await screen.findByText("Add what you typed, or clear it.");
  // Nothing may be sent, not even the choice of Fuel without the code.
  expect(sent("/card_5/update")).toEqual([]);
  // Escape has to ask first. After Stay the half-typed code is still in its box.
  await user.keyboard("{Escape}");
  await press("Stay");
  screen.getByDisplayValue("581");
});

it("doesn't take its own limits, saved without an answer, for somebody else's", async () => {
  const { world, failNext } = await openScreen("/brand/10/banking/cards?card=card_5");
  await press("Edit limits");
  await fill({ "Per payment": "50" });
  await press("Save limits");
  await screen.findByLabelText("Security code");
  // The limits are stored although the form sees a failure. The bank's record now differs from
  // what the form was opened with, just as it would after a colleague's edit.
  failNext("POST /api/brand/10/banking/cards/card_5/update", { status: 0, isCarriedOut: true });
  await passSecurityCheck(world);
  await screen.findByRole("alert");
  await press("Save limits");
  await passSecurityCheck(world);
  // The second save meets the form's own values and has to go through without a warning of a
  // conflict.
  await screen.findByText("Spending limits saved.");
});

it("warns of a bulk issue that was left without an answer, and the same cards aren't issued again", async () => {
  const { world, user, failNext } = await openScreen("/brand/10/banking/cards");
  const before = cards(world).all().length;
  // Stops where the code is asked for, so that the caller can still set a failure for the request
  // that follows.
  async function issue() {
    await press("Choose everyone");
    await fill({ "Per day": "50" }, await findDialog());
    await press("Issue 30 cards");
    await screen.findByLabelText("Security code");
  }
  await press("Issue several cards");
  await issue();
  failNext("POST /api/brand/10/banking/cards/bulk", { status: 0, isCarriedOut: true });
  await passSecurityCheck(world);
  // All 30 cards exist by now, but the screen only knows that it had no answer.
  await screen.findByText("0 of 30 cards issued");
  await user.keyboard("{Escape}");

  await press("Issue several cards");
  await screen.findByText(/^We never heard whether your last try went through/);
  // The same people and the same limit are chosen again, which makes it the same issue to the
  // bank.
  await issue();
  await passSecurityCheck(world);
  await screen.findByText("30 of 30 cards issued");
  // Two rounds of 30 must leave 30 new cards, not 60.
  expect(cards(world).all()).toHaveLength(before + 30);
});

it("ends a crew's cards after the event, though no list of events has answered", async () => {
  const { world } = await openScreen("/brand/10/banking/cards", {
    // The list of events is held back and not released in this test, so the end date must come
    // from elsewhere.
    before: ({ hold }) => void hold(/GET .*banking\/events\?.*limit=100/),
  });
  const { displayName, endDate } = world.events.find("101")!;
  await press("Issue several cards");
  const dialog = await findDialog();
  await choose("Event (optional)", new RegExp(displayName), dialog);
  await press(/^Crew spending/, dialog);
  // The crew preset lets a card run for two more days after the event's end.
  const lastDay = addDays(parseISO(endDate!), 2);
  await within(dialog).findByText(`Until ${format(lastDay, "d MMM yyyy")}`);
});

it("ends a crew's card after the event, though that has moved since the draft was left", async () => {
  const { world } = await openScreen("/brand/10/banking/cards");
  const event = world.events.find("101")!;
  await press("Create card");
  await choose("Event (optional)", new RegExp(event.displayName), await findDialog());
  await press(/^Crew spending/, await findDialog());
  await screen.findByText(/^Until /);
  // Waits until the draft has been stored, since the copy below would otherwise miss it.
  await waitFor(() => expect(JSON.stringify(sessionStorage)).toContain("crew"));
  // Copied now and put back before the second screen opens, so that this screen finds the draft of
  // the first.
  const drafts = Object.entries({ ...sessionStorage });
  // The draft still belongs to the old date. With the event now ending on 7 May, two days more
  // make it 9 May.
  world.events.change("101", { startDate: "2027-05-07 19:00:00", endDate: "2027-05-07 23:00:00" });
  await openScreen("/brand/10/banking/cards", {
    world,
    before: () => drafts.forEach(([name, text]) => sessionStorage.setItem(name, text)),
  });
  await press("Create card");
  await within(await findDialog()).findByText("Until 9 May 2027");
});

it("keeps a receipt once when it is sent again after a lost answer", async () => {
  const world = new World();
  const payment = payByCard(world, cards(world).find("card_5")!, meal);
  const { failNext } = await openScreen(`/brand/10/banking/transactions?payment=${payment.id}`, { world });
  const files = [new File(["%PDF"], "meal.pdf")];
  // Sets the file input directly, with the very same file each time.
  const send = () => fireEvent.change(document.querySelector("input[type=file]")!, { target: { files } });
  // Waits until the payment is on the screen, as the file input isn't there before.
  await screen.findByRole("button", { name: "Dispute payment" });
  failNext(/POST .*\/receipts$/, { status: 0, isCarriedOut: true });
  send();
  // The answer was lost, but the receipt was stored and shows up in the list.
  await screen.findByText("meal.pdf");
  send();
  await screen.findByText("Receipt added");
  // The second sending succeeds without adding a second copy.
  expect(cardPayments(world).find(payment.id)!.receipts).toHaveLength(1);
});

it("saves a payment's note also where the bank asks for the check by then", async () => {
  const world = new World();
  const { id } = payByCard(world, cards(world).find("card_5")!, meal);
  await openScreen(`/brand/10/banking/transactions?payment=${id}`, { world });
  await fill({ "What it was for": "Crew dinner" });
  // Switched on only after the screen has loaded, so the first reading the bank checks is the one
  // made during the save.
  checkReadsToo(world);
  await press("Save details");
  await passSecurityCheck(world);
  // Polls the bank's record, which changes some time after the code has been given.
  await expect.poll(() => cardPayments(world).find(id)!.note).toBe("Crew dinner");
});

it("disputes a part of a payment, and isn't left unasked while it sends the evidence", async () => {
  const world = new World();
  payByCard(world, cards(world).find("card_5")!, meal);
  const { user, hold } = await openScreen("/brand/10/banking/transactions", { world });
  // The merchant's name may appear more than once, and the first is taken.
  await user.click((await screen.findAllByText(meal.merchant))[0]!);
  // Keeps the dispute's request open until release is called, so that leaving can be tried while
  // it is under way.
  const release = hold(/POST .*card-disputes/);
  await press("Dispute payment");
  // The box starts ticked, so this click unticks it and allows an amount to be typed.
  await user.click(await screen.findByLabelText("Dispute the whole payment"));
  await fill({ "What is wrong": "Charged twice for drinks", Amount: "7.50" });
  await chooseFile("bill.pdf", "%PDF");
  await press("Send dispute");
  await user.keyboard("{Escape}");
  // getByRole throws when nothing is found, so this line checks that Escape left the dialog open.
  screen.getByRole("dialog", { name: "Dispute payment" });
  // Going back in the browser has to ask as well, and not just the dialog's own ways of closing.
  history.back();
  await press("Stay");
  release();
  await screen.findByText("Dispute sent");
  await screen.findByText("£7.50");
});

it("registers a cardholder from the card's dialog, but none under 18, and gives them a card", async () => {
  const { world, user } = await openScreen("/brand/10/banking/cards");
  await press("Create card");
  await press("Create cardholder");
  const dialog = await screen.findByRole("dialog", { name: "Create cardholder" });
  // Born on 1 January, so the age has been reached on whatever day of the year the test runs.
  const bornAgo = (years: number) => ({ "Date of birth": `${new Date().getFullYear() - years}-01-01` });
  const person = {
    "First name": "Ada",
    "Last name": "Pike",
    Email: "ada@example.com",
    "Mobile number": "+447700900555",
  };
  await fill({ ...person, ...bornAgo(17) }, dialog);
  // The labels can match more than one address, and the first match of each is filled.
  for (const label of [/^Street address/, /^City/, /^Postcode/])
    await user.type(screen.getAllByLabelText(label)[0]!, "1");
  for (const box of await screen.findAllByLabelText(/^I accept/)) await user.click(box);
  await press("Create cardholder", dialog);
  await screen.findByText("A cardholder must be 18 or older.");
  // Only the date of birth changes, so the rest of the form must have outlived the refusal.
  await fill(bornAgo(18), dialog);
  await user.tab();
  await press("Create cardholder", dialog);
  await screen.findByText("Cardholder created");

  // The new cardholder has to be chosen in the card's dialog without further steps.
  await waitFor(() => expect(screen.getByRole("combobox", { name: /^Cardholder/ }).textContent).toMatch(/^Ada Pike/));
  await fill({ "Card name": "Runner", "In total": "80" });
  await press("Create card", await screen.findByRole("dialog", { name: "Create card" }));
  await passSecurityCheck(world);
  await screen.findByText("Card created.");
  expect(cards(world).all().at(-1)).toMatchObject({ nick_name: "Runner", card_status: "ACTIVE" });
});

it("leaves a cardholder's address as a colleague has corrected it while their name was typed", async () => {
  const { world, user } = await openScreen("/brand/10/banking/cardholders");
  await press(/actions.*Nadia Rahman|Nadia Rahman.*actions/i);
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  // The bank's own values again: the city changes while the form is already open with the old one.
  const { values } = cardholders(world).find("holder_3")!;
  values.city = "Bath";
  await fill({ "First name": "Nadja" }, await findDialog());
  for (const box of await screen.findAllByLabelText(/^I accept/)) await user.click(box);
  // From here on readings need the security check too, so it also comes up for those made while
  // saving.
  checkReadsToo(world);
  await press("Save", await findDialog());
  await passSecurityCheck(world);
  await screen.findByText("Cardholder saved.");
  // Both changes have to be there: the name from the form and the city from the colleague.
  expect(cardholders(world).find("holder_3")?.values).toMatchObject({ first_name: "Nadja", city: "Bath" });
});

it("deletes a cardholder once none of their cards can be used, also where one is lost", async () => {
  // Speaks to the local API without a screen. delete is a reserved word, so it is taken under
  // another name.
  const { world, delete: remove } = signIn();
  const holder = "brand/10/banking/cardholders/holder_3";
  expect((await remove(holder)).body.code).toBe("CARDHOLDER_HAS_CARDS");
  // Closes only the ACTIVE cards and leaves the lost one as it is, since that can't be used
  // anyway.
  for (const { id, card_status } of cards(world).all(({ cardholder_id }) => cardholder_id === "holder_3"))
    if (card_status === "ACTIVE") cards(world).change(id, { card_status: "CLOSED" });
  expect((await remove(holder)).status).toBe(200);
});

it("asks for a receipt by what a payment is worth in the brand's currency", async () => {
  const { world, send } = signIn();
  const card = cards(world).find("card_1")!;
  // The card counts in yen while the brand's currency is another, so the amount has to be
  // converted before it is judged.
  card.authorization_controls.transaction_limits = {
    currency: "JPY",
    limits: [{ interval: "ALL_TIME", amount: "50000" }],
  };
  const asksFor = async (amount: number) => {
    const path = `brand/10/banking/issuing/transactions/${payByCard(world, card, { ...meal, amount }).id}`;
    // The headers carry the proof of the security check, without which the detail might not be
    // given.
    return (await send("GET", path, undefined, scaHeaders(world))).body.team.needs_receipt;
  };
  // Yen have no smaller unit, so these are ¥100 and ¥20,000. Only the larger is worth enough to
  // need a receipt.
  expect([await asksFor(100), await asksFor(20_000)]).toEqual([false, true]);
});
