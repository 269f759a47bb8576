/*
 * Drives the invoice screens against a local API whose `world` holds the records, and checks what
 * is shown as well as what is stored, sold and mailed. `signIn` prepares a state or plays a second
 * person in the same `world`, while `failNext` makes a chosen request fail. The group booking test
 * goes through the API alone. Expected sales figures and invoice numbers are absolute, so a change
 * to the seeded data shifts them.
 */
import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { bulkInvoices } from "../../../local-api/banking/bulk-invoices.ts";
import { DAY, MINUTE } from "../../../local-api/clock.ts";
import { allocationsOf, delegations } from "../../../local-api/orders/delegations.ts";
import { lastMessageTo, messagesOf } from "../../../local-api/outside/messages.ts";
import { findOrder, salesOf, soldOf } from "../../../local-api/sales/ledger.ts";
import { USERS } from "../../../local-api/seed.ts";
import { createApi } from "../../../local-api/server.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { toApiDay } from "../../../local-api/times.ts";
import type { World } from "../../../local-api/world.ts";

const PATH = "event/101/bulk-invoices";
const OWEN = "owen@brunel-studios.example";
/**
 * Starts from 212 in the seeded world. Invoice 2 adds 30 once it is sent, and the invoice that the
 * first test writes adds 40.
 */
const sold = (world: World) => soldOf(world, { id: "202", eventId: "101" });

/** Opens the link of the payer's latest email, and presses one of its buttons. */
function payerOf(world: World, email: string) {
  // The link is read when `payerOf` is called, not when the payment is made, so the mail must have
  // gone out by then. Later mails don't change which bill is paid.
  const { path } = lastMessageTo(world, email)!.link!;
  return (payment = "paid") => createApi(world).request(path, { method: "POST", body: `payment=${payment}` });
}

test("an invoice is written, sent, paid, refreshed and delegated", async () => {
  const { world, failNext } = await openScreen(`/${PATH}/new`);
  // The tax label comes with the catalogue, so waiting for it makes sure that there are items to
  // choose from.
  await screen.findByText("VAT (20%)");
  await fill({ Email: "jo@harbour.example", Name: "Jo Marsh", Company: "Harbour" });
  await choose("Type", "Ticket");
  await choose("Item", "General Admission (£24.00) - 118 available");
  // Both figures are wrong: -5 is below zero, and 400 is more than the 118 available. The price is
  // mended first, and the quantity is then refused by itself.
  await fill({ Quantity: "400", "Custom price": "-5" });
  await press("Save draft");
  await screen.findByText("Price must be 0 or more");
  await fill({ "Custom price": "12.50" });
  await press("Save draft");
  await screen.findByText("Only 118 left");
  await fill({ Quantity: "40" });
  // Only one save fails, and pressing again with the same values succeeds. The number INV-0003
  // follows the two seeded invoices, so the failed attempt has used none up.
  failNext(`POST /api/${PATH}`, { status: 500 });
  await press("Save draft");
  await screen.findByText("Couldn't save the invoice. Try again.");
  await press("Save draft");

  await screen.findByRole("heading", { name: "Invoice INV-0003" });
  // 40 tickets at £12.50 are £500, and 20% VAT makes it £600.
  await screen.findByText("£600.00");
  await press("Send invoice");
  await press("Send invoice", await findDialog());
  await screen.findByText("Open");
  // Sending takes the tickets out of sale before anyone has paid: 212 + 40 = 252.
  expect(sold(world)).toBe(252);
  await press("Refresh status");
  await screen.findByText("Invoice refreshed - no status changes");

  // The payment happens outside the page, which learns of it at the next refresh.
  await payerOf(world, "jo@harbour.example")();
  await press("Refresh status");
  await screen.findByText("Invoice status refreshed: Open → Paid");
  await press("Create delegation");
  await screen.findByText("Delegation:");
  const delegation = delegations(world).all().at(-1)!;
  expect([delegation.name, allocationsOf(world, delegation)]).toMatchObject(["Harbour", [{ maxQuantity: 40 }]]);
  // Still 252: the delegation hands out tickets that the invoice has already counted.
  expect([sold(world), lastMessageTo(world, "jo@harbour.example")?.subject]).toEqual([
    252,
    expect.stringMatching(/^Your tickets/),
  ]);
});

test("an invoice that is still unpaid a day after it was due says so, and that its tickets are held", async () => {
  const { world } = await openScreen(`/${PATH}`);
  // Gives the last second of a day, so `dueOn(0)` is due today and `dueOn(1)` was due yesterday.
  const dueOn = (daysAgo: number) => `${toApiDay(world.now().getTime() - daysAgo * DAY)} 23:59:59`;
  // The record is changed in place and kept, since the later change of `due_date` relies on
  // `invoice` being the stored object itself.
  const invoice = Object.assign(bulkInvoices(world).find("2")!, { status: "open", due_date: dueOn(0) });
  await openScreen(`/${PATH}/2`, { world });
  await screen.findByText("Open");
  expect(screen.queryByText("Overdue")).toBeNull();
  invoice.due_date = dueOn(1);
  await openScreen(`/${PATH}/2`, { world });
  await screen.findByText("Overdue");
  screen.getByText("Its tickets are held until it is paid or you void it.");
  await openScreen(`/${PATH}`, { world });
  await within(await rowOf("Owen Tully")).findByText("Overdue");
});

test("an invoice whose answer was lost is made once, also when its page is opened anew", async () => {
  const { world, failNext } = await openScreen(`/${PATH}/new`);
  // Fills the form with the same values both times, so that the second save repeats the first.
  async function write() {
    await screen.findByText("VAT (20%)");
    await fill({ Email: "jo@harbour.example", Name: "Jo Marsh" });
    await choose("Type", "Ticket");
    await choose("Item", /General Admission/);
    await press("Save draft");
  }
  // The server makes the invoice but its answer never arrives, so the page can't tell whether it
  // was saved.
  failNext(`POST /api/${PATH}`, { status: 0, isCarriedOut: true });
  await write();
  await screen.findByText(/may have been saved/);
  (await screen.findByRole("link", { name: "Cancel" })).click();
  await press("Leave", await findDialog());
  (await screen.findByRole("link", { name: "Create invoice" })).click();
  // The new page knows nothing of the first attempt, yet the save must end at the invoice that
  // exists already. Counting by customer name shows that there is only one.
  await write();
  await screen.findByRole("heading", { name: "Invoice INV-0003" });
  expect(bulkInvoices(world).all(({ customer_name }) => customer_name === "Jo Marsh")).toHaveLength(1);
});

test("a draft that is saved but can't be sent says so", async () => {
  const { failNext, sent } = await openScreen(`/${PATH}/2/edit`);
  await screen.findByDisplayValue("Owen Tully");
  await fill({ Notes: "By coach" });
  // Only the sending fails. The save before it has gone through, so the page must show the new
  // notes along with the message.
  failNext("/2/send", { status: 500 });
  await press("Save and send");
  await screen.findByText("Your changes were saved, but the invoice wasn't sent. Try sending it again.");
  await screen.findByText("By coach");
  // The total goes out as the decimal 810, not in minor units, and an update leaves the currency
  // out.
  const [body] = sent(`PUT /api/${PATH}/2`);
  expect(body).toMatchObject({ total_amount: 810 });
  expect(body).not.toHaveProperty("currency");
});

test("an invoice goes out only as its sender has read it", async () => {
  const { world, user } = await openScreen(`/${PATH}/2`);
  const [ticket] = bulkInvoices(world).find("2")!.items;
  // Changes the price behind the open page as another user. The rest of the ticket line is sent
  // back as it was, so its quantity of 30 stays.
  const reprice = (unit_price: number) =>
    signIn(USERS.admin, world).put(`${PATH}/2`, {
      items: [{ ...ticket, unit_price, custom_price: unit_price }],
    });
  await screen.findByText("£810.00");
  // 30 tickets at £200 are £6,000, or £7,200 with 20% tax. The total of 0 is falsy, but must count
  // as a change like any other.
  for (const [price, total] of [
    [0, "£0.00"],
    [200, "£7,200.00"],
  ] as const) {
    // Each refusal brings the new total onto the page, so the next round starts from figures that
    // the sender has seen.
    await reprice(price);
    await press("Send invoice");
    await press("Send invoice", await findDialog());
    await screen.findByText(/^This has changed since/);
    await screen.findAllByText(total);
  }

  await user.click(within(screen.getByRole("main")).getByRole("link", { name: "Edit" }));
  await screen.findByDisplayValue("200.00");
  await fill({ Notes: "By coach" });
  // The form was loaded at 200.00 and holds unsaved notes when the price drops to 20.
  await reprice(20);
  await press("Save and send");
  await screen.findByText(/^This has changed since/);
  // None of the three refused attempts may have mailed the customer.
  expect(lastMessageTo(world, OWEN)).toBeUndefined();
  await press("Keep my changes");
  await screen.findByText("By coach");
  await press("Send invoice");
  await press("Send invoice", await findDialog());
  await screen.findByText("Open");
  // Keeping one's own changes keeps the notes, but not the old price that the form was loaded
  // with: 30 × £20 plus 20% is £720.
  expect(lastMessageTo(world, OWEN)?.text).toContain("Total: £720.00");
});

test("an invoice doesn't get one customer's name and another's address from two people who change it at once", async () => {
  const { world } = await openScreen(`/${PATH}/2/edit`);
  await screen.findByDisplayValue("Brunel Studios");
  await fill({ Email: "owen.tully@brunel-studios.example" });
  // The colleague changes other fields than the form does, so comparing only the edited field
  // would find no conflict.
  const other = { customer_name: "Ana Ruiz", customer_company: "Dockside Films" };
  await signIn(USERS.admin, world).put(`${PATH}/2`, other);
  await press("Save draft");
  await screen.findByText(/^This has changed since/);
  // The save is refused as a whole: the colleague's name and company stand, and the stored email
  // is still the earlier one.
  expect(bulkInvoices(world).find("2")).toMatchObject({ ...other, customer_email: OWEN });
  await press("Load their version");
  await screen.findByDisplayValue("Ana Ruiz");
});

test("the form says when the catalogue can't be loaded, and takes its tax once it can", async () => {
  // The failure is set up through `before`, because the form asks for the catalogue as soon as it
  // opens.
  await openScreen(`/${PATH}/new`, { before: ({ failNext }) => failNext("available-items", { times: 2 }) });
  await screen.findByText(/^We couldn't load the tickets/);
  // Typed while the catalogue is missing, the name must survive the retry that brings in the tax.
  await fill({ Name: "Jo Marsh" });
  await press("Try again");
  await screen.findByText("VAT (20%)");
  screen.getByDisplayValue("Jo Marsh");
});

test("the list offers what fits each status, and voiding puts the tickets back on sale", async () => {
  const api = signIn(USERS.owner);
  await api.post(`${PATH}/2/send`);
  // Taken while the bill is the latest mail, as voiding sends another one.
  const pay = payerOf(api.world, OWEN);
  const { user, world } = await openScreen(`/${PATH}`, { world: api.world });
  async function menuOf(number: string) {
    const row = (await screen.findByText(number)).closest<HTMLElement>("[data-index]")!;
    await user.click(within(row).getByRole("button", { name: /^More actions/ }));
    return (await screen.findAllByRole("menuitem")).map((item) => item.textContent);
  }
  expect(await menuOf("INV-0001")).toEqual(["View"]);
  // Closes the first menu, whose items would otherwise be found together with those of the second.
  await user.keyboard("{Escape}");
  expect(await menuOf("INV-0002")).toEqual(["View", "Refresh status", "Resend", "Void invoice"]);
  await user.click(screen.getByRole("menuitem", { name: "Void invoice" }));
  expect(sold(world)).toBe(242);
  await fill({ Reason: "Called off" }, await findDialog());
  await press("Void invoice", await findDialog());
  await screen.findByText("Invoice voided");
  // Paying by the old link after voiding must change nothing: the 30 tickets stay on sale, which
  // brings 242 back to 212, and a refresh still finds the invoice void.
  await pay();
  expect([sold(world), (await api.post(`${PATH}/2/refresh`)).body.data.attributes.status]).toEqual([212, "void"]);
});

test("a customer who has lost the bill gets the same one again", async () => {
  const api = signIn(USERS.owner);
  await api.post(`${PATH}/2/send`);
  await openScreen(`/${PATH}/2`, { world: api.world });
  await press("Resend");
  await press("Send invoice", await findDialog());
  await screen.findByText("Invoice sent");
  const [first, second] = messagesOf(api.world).all(({ to }) => to === OWEN);
  // The second mail may differ only in its id and time. The count of 242 below shows that
  // resending doesn't take the 30 tickets again.
  expect(second).toEqual({ ...first, id: expect.any(String), at: expect.any(Number) });
  expect(sold(api.world)).toBe(242);

  // The order can be resent to any address, where this one was mistyped.
  const { orderId } = bulkInvoices(api.world).find("2")!;
  await api.post(`event/101/order/${orderId}/resend`, { email: "office@brunel-studios.example" });
  expect(lastMessageTo(api.world, "office@brunel-studios.example")?.link).toEqual(first!.link);
});

test("a draft that a colleague sends meanwhile is voided only once its new status shows", async () => {
  const api = signIn(USERS.owner);
  await openScreen(`/${PATH}/2`, { world: api.world });
  // The dialog opens while the page still shows a draft, and the colleague sends the invoice
  // before it is confirmed.
  await press("Void invoice");
  await api.post(`${PATH}/2/send`);
  const dialog = await findDialog();
  await fill({ Reason: "Twice" }, dialog);
  await press("Void invoice", dialog);
  await within(dialog).findByText(/changed since you last saw it/);
  await screen.findByText("Open");
  // The dialog has stayed open with its reason filled in, so the second press is enough now that
  // the page shows "Open".
  await press("Void invoice", dialog);
  await screen.findByText("Invoice voided");
});

test("a group booking's invoice pays the booking's own order, and voiding it keeps the passes", async () => {
  const api = signIn(USERS.owner);
  const buyer = { purchaser_first_name: "Owen", purchaser_last_name: "Tully", purchaser_email: OWEN };
  const line_items = [{ item_type: "ticket", reference_id: 202, quantity: 10, unit_price: "20" }];
  const booking = (await api.post("events/101/group-bookings", { ...buyer, line_items })).data;
  // Invoices the booking, sends the bill at once and returns the invoice's path. It is called
  // again after the first invoice is void.
  const raise = async () =>
    `${PATH}/${(await api.post(`events/101/group-bookings/${booking.id}/invoice`, { send: true })).data.bulk_invoice_id}`;
  // Counted after the booking and before its invoices. The same count at the end shows that
  // neither invoice added an order.
  const orders = salesOf(api.world, "101").orders.length;
  await api.post(`${await raise()}/void`, { reason: "Wrong address" });
  // The booking's 10 passes stay sold after voiding: 212 + 10 = 222.
  expect(sold(api.world)).toBe(222);
  expect(lastMessageTo(api.world, OWEN)?.subject).toBe("Invoice INV-0003 is void");

  const path = await raise();
  const status = async () => (await api.get(path)).body.data.attributes.status;
  // Must come after the second `raise`, since the latest mail before it was about the void
  // invoice.
  const pay = payerOf(api.world, OWEN);
  await pay("failed");
  await api.post(`${path}/refresh`);
  expect(await status()).toBe("failed");
  await pay();
  // A paid invoice can't be voided, sent or edited, which gives 422 three times. The curator may
  // not even read it, which gives 403.
  const refusals = [
    await api.post(`${path}/void`, { reason: "Late" }),
    await api.post(`${path}/send`),
    await api.patch(path, { notes: "Late" }),
    await api.as(USERS.curator).get(path),
  ];
  expect(refusals.map((answer) => answer.status)).toEqual([422, 422, 422, 403]);
  // Nobody refreshes after the second payment, yet five minutes later both the invoice and the
  // booking's order are paid.
  api.world.clock.advance(5 * MINUTE);
  expect([await status(), findOrder(api.world, String(booking.shop_order_id))?.status]).toEqual(["paid", "Paid"]);
  expect(salesOf(api.world, "101").orders).toHaveLength(orders);
});
