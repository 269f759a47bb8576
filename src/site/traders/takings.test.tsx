/*
 * Tests how a trader's sales become a share, an acceptance and an invoice, and also covers pitch
 * payments and shared power sheets. The two tables of cases call the calculations directly; the
 * other tests go through the screen, the endpoints of the local API, or both. What was stored is
 * then often read from the rows of a World. A test that needs prepared rows changes its World
 * first and hands it to openScreen, which otherwise provides one. Amounts in rows are in cents,
 * while the screen shows pounds.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { wentThrough } from "@/kernel/store/notices";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { sum } from "../../../local-api/rows.ts";
import { links } from "../../../local-api/portals/links.ts";
import { tradeFees, traders } from "../../../local-api/site/traders.ts";
import { voidInvoices } from "../../../local-api/site/traders/invoices.ts";
import { declareTakings, takings } from "../../../local-api/site/traders/takings.ts";
import { World } from "../../../local-api/world.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { shareOfSales, shareToInvoice } from "./takings";

const TRADERS = "/event/108/management/traders";

// Sales of 100,000 cents at 3% give 3,000, which the minimum lifts to 5,000; at 10% they give
// 10,000, which the maximum cuts to 8,000. The share before the limits is kept beside what is due,
// and the basis tells which limit applied.
test.each([
  ["no share", {}, undefined],
  ["a plain one", { sharePercent: 10 }, { share: 10_000, due: 10_000, basis: "none" }],
  ["the minimum", { sharePercent: 3, shareMinCents: 5000 }, { share: 3000, due: 5000, basis: "minimum" }],
  ["the maximum", { sharePercent: 10, shareMaxCents: 8000 }, { share: 10_000, due: 8000, basis: "maximum" }],
])("£1,000 of sales give the event: %s", (_, terms, expected) => {
  // Each case names only the terms it is about, and the rest stay null. With no terms at all the
  // result is undefined and not a share of 0.
  const none = { sharePercent: null, shareMinCents: null, shareMaxCents: null };
  expect(shareOfSales({ ...none, ...terms }, 100_000)).toEqual(expected);
});

// Shares are without tax and invoices with it. A first share of 10,000 is invoiced as 12,000, yet
// a new share of 11,000 must leave 1,000: comparing it with the 12,000 would hide the growth. For
// the shrunken share the expected -3,000 is 9,000 less the full 12,000.
test.each([
  ["has grown by less than the tax", [10_000], 11_000, 1000],
  ["was invoiced for the second time", [10_000, 11_000], 11_000, 0],
  ["has shrunk", [10_000], 9000, -3000],
])("where invoices add a tax of 20%%, a share that %s leaves its difference", (_, shares, feeCents, left) => {
  // Each invoice covers only what its share adds to the one before, plus 20%: shares of 10,000 and
  // 11,000 make invoices of 12,000 and 1,200.
  const invoices = shares.map((share, place) => ({
    id: String(place),
    purpose: "sales_share",
    status: "open",
    amountCents: (share - (shares[place - 1] ?? 0)) * 1.2,
    currency: "GBP",
  }));
  // Ties each earlier share to its invoice by id, which is how the share without tax can be found
  // again.
  const declared = shares.map((share, place) => ({ feeCents: share, invoiceId: String(place) }));
  const takings = { feeCents, feeCurrency: "GBP", currency: "GBP" };
  // The present takings are in the list too, not yet invoiced, as they would be among a trader's
  // real ones.
  expect(shareToInvoice(takings, invoices, [...declared, { feeCents, invoiceId: null }])).toBe(left);
});

// Follows one drawer through all its steps. The same element is used to the end, so the test also
// fails if the drawer is closed or replaced after a step.
test("takings that their reports doubt are asked about, accepted and invoiced from one drawer", async () => {
  const { user, world } = await openScreen(`${TRADERS}?view=takings`);
  await user.click(await screen.findByText("Ember & Ash Pizza"));
  const drawer = await findDialog();
  await within(drawer).findByText(/The reports show a total of £1,100\.00\. That is £100\.00 more/);
  await press("Ask about it", drawer);
  const question = await findDialog();
  await fill({ "What does not add up?": "Your report shows more." }, question);
  await press("Ask the trader", question);
  await within(drawer).findByText("You asked: Your report shows more.");
  await press("Accept", drawer);
  // The dialog is found by its name because the drawer is a dialog as well, and both have a button
  // called "Accept".
  await press("Accept", await screen.findByRole("dialog", { name: /Accept the takings/ }));
  await within(drawer).findByText("Accepted");
  await press("Raise the share-of-sales invoice", drawer);
  await press("Raise the share-of-sales invoice", await screen.findByRole("dialog", { name: /Raise the share/ }));
  await within(drawer).findByText("The share-of-sales invoice is raised.");
  // The last invoice is for the £50.00 that this trader owes on £1,000.00, and the last message
  // must link to the trader's invoice page.
  expect(traders(world).find("201")?.invoices.at(-1)).toMatchObject({ purpose: "sales_share", amount_cents: 5000 });
  expect(messagesOf(world).all().at(-1)?.link?.path).toMatch(/trader-invoice\/201/);
});

test("a report that speaks against a trader stays in sight once they have sent their figure again without it", async () => {
  const world = new World();
  const trader = traders(world).find("201")!;
  // The question is put on the first takings before the trader declares again, so that it belongs
  // to the ones that are replaced.
  takings(world).change("1", { query_note: "Your report shows more." });
  // The same £1,000.00 is sent once more, this time without a report. The new takings therefore
  // have nothing that contradicts them.
  declareTakings(world, trader, { gross_cents: 100_000, card_cents: null, cash_cents: null, note: null, reports: [] });
  const { user } = await openScreen(`${TRADERS}?view=takings`, { world });
  await user.click(await screen.findByText(trader.business_name));
  const drawer = await findDialog();
  within(drawer).getByText("No reports were sent with these takings.");
  // Searching within this region proves that the old report, its total and the question are shown
  // with the earlier takings and not with the present ones.
  const before = within(await within(drawer).findByRole("region", { name: "Sent before" }));
  before.getByRole("button", { name: "till-report.pdf" });
  before.getByText(/The reports show a total of £1,100\.00\./);
  before.getByText("You asked: Your report shows more.");
});

// The share is changed behind the screen's back, so the first attempt to accept carries what the
// reader saw before. It must change nothing but the figure shown; the second attempt, made with
// the new share in view, goes through.
test("takings are accepted at the share that their reader has seen, and not at one that a colleague has just set", async () => {
  const { user, world } = await openScreen(`${TRADERS}?view=takings`);
  await user.click(await screen.findByText("Ember & Ash Pizza"));
  const drawer = await findDialog();
  const accept = async () => {
    await press("Accept", drawer);
    await press("Accept", await screen.findByRole("dialog", { name: /Accept the takings/ }));
  };
  await within(drawer).findByText("£50.00");
  // At 10%, the £1,000.00 of takings give £100.00 in place of £50.00.
  tradeFees(world).change(String(traders(world).find("201")!.pitch_fee_id), { share_percent: 10 });
  await accept();
  await within(drawer).findByText("£100.00");
  // The takings are still waiting, although accepting was confirmed once.
  within(drawer).getByText("To review");
  await accept();
  await within(drawer).findByText("Accepted");
});

// The trader must not be written to twice when the user, seeing an error, asks the same question
// again.
test("a trader who is asked the same again, since the first answer was lost, gets one email", async () => {
  const { user, world, failNext } = await openScreen(`${TRADERS}?view=takings`);
  await user.click(await screen.findByText("Ember & Ash Pizza"));
  const drawer = await findDialog();
  const ask = async () => {
    await press("Ask about it", drawer);
    const question = await findDialog();
    await fill({ "What does not add up?": "Your report shows more." }, question);
    await press("Ask the trader", question);
    return question;
  };
  // The request is carried out, but its answer never reaches the screen. That is why an error
  // shows although the question has been stored.
  failNext("/query", { status: 0, isCarriedOut: true });
  const question = await ask();
  await within(question).findByRole("alert");
  await press("Cancel", question);
  // Closing the form with text in it asks for confirmation first.
  await press("Leave", await findDialog());
  await within(drawer).findByText("You asked: Your report shows more.");
  // Something else that is saved meanwhile changes nothing about the question.
  wentThrough("another write");
  await ask();
  await screen.findByText(/^We asked Ember & Ash Pizza/);
  // Counts the emails by subject, since the success message alone would also appear after a second
  // one.
  expect(messagesOf(world).all(({ subject }) => subject === "About your takings")).toHaveLength(1);
});

// With two traders of one name, a name does not tell whose takings are on the screen. Invoicing is
// offered from the trader's own drawer and not from the list of takings.
test("of two traders with one name, the takings are invoiced from the trader's own drawer", async () => {
  const world = new World();
  const [trader, other] = [traders(world).find("201")!, traders(world).find("202")!];
  traders(world).change(other.id, { business_name: trader.business_name });
  // Only accepted takings can show the difference, as the button would otherwise be missing for
  // another reason.
  takings(world).change(takings(world).all(({ sales_vendor_id }) => sales_vendor_id === 201)[0]!.id, {
    status: "accepted",
  });
  const { user } = await openScreen(`${TRADERS}?view=takings&takings-show=accepted`, { world });
  // findByText fails on several matches, so the filter in the address has to leave a single row
  // with this name.
  await user.click(await screen.findByText(trader.business_name));
  const drawer = await findDialog();
  await within(drawer).findByText("Accepted");
  expect(within(drawer).queryByRole("button", { name: /^Raise the share/ })).toBeNull();

  await openScreen(TRADERS, { world });
  // The description picks out the right trader here, where both rows have the same name.
  (await screen.findByText("Food · Wood-fired pizza")).click();
  await press("Open", await findDialog());
  await screen.findByRole("button", { name: "Raise the share-of-sales invoice" });
});

// Covers the form from its first error to the stored rows: a missing trader is reported on saving,
// and the share follows the typed figure before anything is saved.
test("the share is worked out while a figure is typed, and a newer one replaces the last", async () => {
  const { world } = await openScreen(`${TRADERS}?view=takings`);
  await press("Enter takings");
  const form = await findDialog();
  await press("Save takings", form);
  await within(form).findByText("Choose the trader.");
  await choose("Trader", "Saffron Street", form);
  await within(form).findByText(/^Their takings so far are £4,820\.00\. What you enter replaces them/);
  await fill({ "Total takings (GBP)": "2000" }, form);
  // 3% of £2,000.00 is £60.00.
  await within(form).findByText("3% of the takings is £60.00.");
  await press("Save takings", form);
  await screen.findByText("Takings saved");
  // The earlier takings are kept and marked as superseded, and the new ones start as submitted,
  // not accepted.
  await waitFor(() =>
    expect(
      takings(world)
        .all(({ sales_vendor_id }) => sales_vendor_id === 202)
        .map(({ status }) => status),
    ).toEqual(["superseded", "submitted"]),
  );
});

// Corrects accepted takings downwards and upwards, before and after payment. Whatever the order,
// the paid and open invoices must add up to the share of the latest takings in the end.
test("takings that correct accepted ones take their place, and the trader owes no more than their share of them", async () => {
  const { post, world, app } = signIn();
  const path = "event/108/trader-takings";
  // Enters takings and accepts them at once, and returns the accepted row as the endpoint answers
  // it.
  const enter = async (gross_cents: number) => {
    const { data } = await post(path, { sales_vendor_id: 201, gross_cents });
    return (await post(`${path}/${data.id}/accept`)).data;
  };
  const invoice = ({ id }: { id: number }) => post(`${path}/${id}/invoice`);
  const sharesOf = (status: string) =>
    traders(world)
      .find("201")!
      .invoices.filter((each) => each.purpose === "sales_share" && each.status === status);

  await invoice(await enter(300_000));
  const lower = await enter(200_000);
  // Accepting £2,000.00 after £3,000.00 was invoiced leaves no open invoice, since nobody had paid
  // it yet. The new takings can then be invoiced afresh.
  expect([lower.invoice_id, sharesOf("open")]).toEqual([null, []]);
  const { data: invoiced } = await invoice(lower);
  // Pays the invoice as the trader would, after which a correction can no longer simply drop it.
  await app.request(`/_outside/trader-invoice/201/${invoiced.invoice_id}`, { method: "POST" });

  // The lower figure takes over the paid invoice and cannot be invoiced again. The trader has paid
  // £3.00 too much, which is 3% of the £100.00 between the two figures.
  const lowest = await enter(190_000);
  expect(lowest).toMatchObject({ status: "accepted", invoice_id: invoiced.invoice_id });
  expect((await invoice(lowest)).status).toBe(409);
  await openScreen(`${TRADERS}?view=takings&takings=${lowest.id}`, { world });
  await screen.findByText(/^The trader was invoiced £3\.00 more than this share\./);

  // The higher figure leaves something to invoice, while the takings it replaced are refused with
  // 409.
  const higher = await enter(300_000);
  expect([(await invoice(higher)).status, (await invoice(lower)).status]).toEqual([200, 409]);
  // As when the event is cancelled, and brought back.
  voidInvoices(world, traders(world).find("201")!);
  // Voiding makes room for one new invoice, and the second request must be refused or the trader
  // would be charged twice.
  expect([(await invoice(higher)).status, (await invoice(higher)).status]).toEqual([200, 409]);
  expect(sum([...sharesOf("paid"), ...sharesOf("open")], ({ amount_cents }) => amount_cents)).toBe(higher.fee_cents);
});

// Accepting fixes the share. Changing the percentage later must leave accepted takings alone but
// work through to those that are still submitted.
test("another share of sales is for takings that nobody has accepted yet", async () => {
  const { get, patch, world } = signIn();
  const shares = async () => {
    const { data } = await get("event/108/trader-takings");
    return ["accepted", "submitted"].map((wanted) => data.find(({ status }: { status: string }) => status === wanted));
  };
  const [accepted, submitted] = await shares();
  const feeOf = (trader: number) => tradeFees(world).find(traders(world).find(trader)!.pitch_fee_id!)!;
  for (const declared of [accepted, submitted]) {
    // The version is read inside the loop, right before the change, so that it is still current if
    // both traders should have the same fee.
    const { id, version } = feeOf(takings(world).find(declared.id)!.sales_vendor_id);
    const changed = await patch(`event/108/trade-setup/fees/${id}`, { share_percent: 10, expected_version: version });
    expect(changed.status).toBe(200);
  }
  const [same, raised] = await shares();
  expect([accepted.fee_cents, same.fee_cents]).toEqual([18_420, 18_420]);
  expect(raised.fee_cents).toBe(raised.gross_cents / 10);
});

// Starts at the trader's drawer and ends at the stored row: one open invoice, for the deposit of
// 5,000 cents.
test("a deposit is invoiced from the trader's drawer", async () => {
  const { user, world } = await openScreen("/event/101/management/traders?view=pitches");
  await user.click(await screen.findByText("Churro Club"));
  await press("Send invoice", await findDialog());
  await screen.findByText("Invoice sent to Churro Club");
  const [trader] = traders(world).all(({ business_name }) => business_name === "Churro Club");
  expect(trader?.invoices).toMatchObject([{ purpose: "deposit", amount_cents: 5000, status: "open" }]);
});

// Moves one trader between pitches of different prices and checks after each step which invoices
// still stand. Paid ones remain, while unpaid ones follow the pitch or disappear.
test("a trader pays for the pitch they have: not for the one before, and nothing once they are declined", async () => {
  const { post, patch, world, app } = signIn();
  const path = "event/101/sales-vendors";
  const trader = traders(world).all(({ business_name }) => business_name === "Churro Club")[0]!;
  // Void invoices are left out, so an empty list means that nothing is owed or paid, not that
  // nothing was ever sent.
  const standing = () =>
    trader.invoices
      .filter(({ status }) => status !== "void")
      .map(({ purpose, amount_cents, status }) => [purpose, amount_cents, status]);
  const invoice = () => post(`${path}/${trader.id}/invoice`);
  // The version is read from the row at each call, because every change before it may have raised
  // it.
  const change = (values: object) => patch(`${path}/${trader.id}`, { ...values, expected_version: trader.version });
  const feeOf = (price: number) =>
    Number(tradeFees(world).all(({ eventId, price_cents }) => eventId === "101" && price_cents === price)[0]!.id);

  await invoice();
  await change({ pitch_fee_id: feeOf(32_000) });
  // The unpaid invoices were for the former pitch, and choosing another one withdraws them.
  expect(standing()).toEqual([]);
  await change({ pitch_fee_id: feeOf(25_000) });
  const { data } = await invoice();
  await app.request(`/_outside/trader-invoice/${trader.id}/${data.invoice_ids[0]}`, { method: "POST" });
  const deposit = ["deposit", 5000, "paid"];
  // Of the 25,000 for the pitch, 5,000 is paid as a deposit, which leaves a balance of 20,000.
  expect(standing()).toEqual([deposit, ["balance", 20_000, "open"]]);
  await change({ pitch_fee_id: feeOf(32_000) });
  // The paid deposit counts towards the new pitch too, so the open balance becomes 32,000 less
  // 5,000.
  expect(standing()).toEqual([deposit, ["balance", 27_000, "open"]]);
  await post(`${path}/${trader.id}/decide`, { decision: "decline", notify: false });
  // Declining takes away the open balance but keeps the record of the deposit that was paid.
  expect(standing()).toEqual([deposit]);
});

// Makes a link as a manager, opens it as a visitor, then stops it and opens it again. All three
// screens share one World, so each sees what the one before has left.
test("the power sheet of a zone is shared by a link, until that is stopped", async () => {
  const { world } = await openScreen("/event/101/management/traders?view=pitches");
  await press("Power sheets");
  const dialog = await findDialog();
  const zone = (await within(dialog).findByText("Food yard")).closest("li")!;
  await press("Make a link", zone);
  await within(zone).findByText("Copy link");
  // Changed after the link was made: the shared sheet has to show the trader without a stated
  // power, and so reads the rows as they are now.
  traders(world).change("1", { power_amps: null });
  const { id } = links(world).all(({ kind, person }) => kind === "power-sheet" && person === "Power team")[0]!;
  await openScreen(`/${id}`, { world, as: "visitor" });
  screen.getByRole("heading", { name: "Power sheet: Food yard" });
  // One row could be the heading alone, so there must be more than that.
  expect(screen.getAllByRole("row").length).toBeGreaterThan(1);
  screen.getByText("Power not stated: 1");
  links(world).find(id)!.stoppedAt = world.now();
  await openScreen(`/${id}`, { world, as: "visitor" });
  await screen.findByText("This link no longer works");
});
