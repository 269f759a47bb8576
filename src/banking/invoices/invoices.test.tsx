/*
 * Checks the invoice rules by themselves, then works the banking invoices page against a local
 * API. The tests share no data: openScreen gives each its world, or takes one prepared beforehand,
 * and the stored rows are read from it afterwards. Changing a row or posting from a second client
 * while a dialog is open plays the colleague who works at the same time. Most waits matter, since
 * they make sure the screen has read the old state before it is changed.
 */
import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { billingCustomers, invoices, invoiceTotal } from "../../../local-api/banking/invoices.ts";
import { balanceOf } from "../../../local-api/banking/ledger.ts";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";
import { BankingInvoice, BillingCustomer } from "./billing";
import { customerBodyOf, customerDraftOf, invoiceBodyOf, invoiceDraftOf, isOverdue, isPaid } from "./invoice-rules";

const PAGE = "/brand/10/banking/invoices";

/**
 * What a whole body holds at the least here: the customer, and the method that invoiceDraftOf
 * falls back on.
 */
const TERMS = { billing_customer_id: "cus_1", collection_method: "CHARGE_ON_CHECKOUT" };

// Each row holds what the bank sent, what the user changed and the body expected. Choosing "days"
// without a number changes nothing, so nothing is sent. A memo of one space is sent as null. In
// the last row the invoice holds both days and a date, and moving the date must also clear the
// days.
test.each([
  [{}, { days_until_due_type: "days" }, {}],
  [{ days_until_due: 7 }, { memo: "Hall" }, { ...TERMS, memo: "Hall", days_until_due: 7 }],
  [
    { memo: "Hall", days_until_due: 7 },
    { memo: " ", days_until_due_type: "none" },
    { ...TERMS, memo: null, days_until_due: null, due_at: null },
  ],
  [
    { days_until_due: 7, due_at: "2027-03-10T09:00:00Z" },
    { due_date_string: "2027-03-12" },
    { ...TERMS, days_until_due: null, due_at: "2027-03-12T00:00:00+0000" },
  ],
])("the invoice %j, changed by %j, sends %j", (sent, changes, body) => {
  const invoice = parse(BankingInvoice, { id: "1", customer: "cus_1", ...sent });
  const saved = invoiceDraftOf(invoice);
  expect(invoiceBodyOf({ ...saved, ...changes }, saved)).toEqual(body);
});

// The rows are paid by date alone, unpaid by status, and silent on payment. The last isn't
// overdue, although its day has passed.
test.each([
  [{ paid_at: "2027-01-12T09:00:00Z" }, { paid: true, overdue: false }],
  [{ payment_status: "UNPAID" }, { paid: false, overdue: true }],
  [{}, { paid: false, overdue: false }],
])("a finalised invoice past its day, with %j, is %j", (sent, { paid, overdue }) => {
  const invoice = parse(BankingInvoice, { id: "1", status: "FINALIZED", due_at: "2027-01-10", ...sent });
  // Today is passed in, so the result doesn't hang on the clock.
  expect([isPaid(invoice), isOverdue(invoice, "2027-01-20")]).toEqual([paid, overdue]);
});

test("a customer is sent whole but for an unchanged address, and null clears what was emptied", () => {
  const address = { address_line1: "3 Quay Road", suburb: "Bristol", country_code: "GB" };
  const sent = { id: "1", name: "Ada", email: "ada@example.com", metadata: { ledger: "A7" }, address };
  const saved = customerDraftOf(parse(BillingCustomer, sent));
  // A trailing space is no change, so the body is empty.
  expect(customerBodyOf({ ...saved, name: "Ada " }, saved)).toEqual({});
  const draft = { ...saved, email: "" };
  const whole = { type: "INDIVIDUAL", name: "Ada", email: null, metadata: { ledger: "A7" } };
  expect(customerBodyOf(draft, saved)).toEqual(whole);
  // Once one part of the address differs, the address goes whole: the emptied line as null, the
  // country as before. State and postcode were never filled in and are left out.
  const moved = { ...draft, address: { ...draft.address, address_line1: "", suburb: "Bath" } };
  expect(customerBodyOf(moved, saved)).toEqual({
    ...whole,
    address: { address_line1: null, suburb: "Bath", country_code: "GB" },
  });
});

test("a customer, a product and its price make an invoice, which is made once, finalised and marked as paid", async () => {
  const { world, user, failNext } = await openScreen(`${PAGE}?tab=customers`);
  await press("New customer");
  await fill({ "Full name": "Ada Byron", Email: "ada@example.com" }, await findDialog());
  await press("Create customer");
  await screen.findByText("Ada Byron");
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());

  await user.click(screen.getByRole("tab", { name: "Products" }));
  await press("Create product");
  await fill({ Name: "Piano" }, await findDialog());
  await press("Create product", await findDialog());
  const price = await screen.findByRole("dialog", { name: "Create price" });
  await fill({ Amount: "80.50" }, price);
  await press("Create price", price);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());

  await user.click(screen.getByRole("tab", { name: "Invoices" }));
  await press("Create invoice");
  const form = await findDialog();
  await choose(/Customer/, "Ada Byron ada@example.com", form);
  await choose(/Product/, /Piano/, form);
  await fill({ Quantity: "3" }, form);
  // The request is carried out, yet the page sees it fail. Pressing again must go on with the
  // invoice that exists and not make a second one.
  failNext(/POST .*\/invoices$/, { status: 0, isCarriedOut: true });
  await press("Create draft");
  await within(form).findByRole("alert");
  // The same for the lines: they are added, but the reply is a failure. The third press has to
  // finish without adding them twice.
  failNext("POST /api/brand/10/banking/invoices/1001/add-line-items", { status: 0, isCarriedOut: true });
  await press("Create draft");
  await screen.findByText(/The draft exists/);
  await press("Create draft");

  // Taken before the invoice is marked as paid, for the comparison at the end.
  const before = balanceOf(world, "10", "GBP");
  for (const [step, question] of [
    ["Finalise invoice", "Finalise invoice?"],
    ["Mark as paid", "Mark invoice as paid?"],
  ]) {
    // The first press is on the invoice, the second in the dialog that asks for confirmation,
    // which bears the same label.
    await press(step!);
    await press(step!, await screen.findByRole("dialog", { name: question }));
  }
  await within(await screen.findByRole("dialog", { name: "Invoice INV-0004" })).findByText("Paid");
  // Past the four invoices that were there before, exactly one is new. Its total is 3 × 80.50 =
  // 241.50, held as 24,150; a line added twice would double it.
  expect(invoices(world).all().slice(4).map(invoiceTotal)).toEqual([24_150]);
  // Marking as paid only records the payment and moves no money into the account.
  expect(balanceOf(world, "10", "GBP")).toBe(before);
});

test("a customer's town that a colleague has corrected stays when their postcode is changed", async () => {
  const world = new World();
  const row = billingCustomers(world).find("cus_3")!;
  const address = { address_line1: "3 Quay Road", suburb: "Bristol", postcode: "BS1", country_code: "GB" };
  Object.assign(row, { address });
  await openScreen(`${PAGE}?tab=customers`, { world });
  await press(/actions.*Priya Nair|Priya Nair.*actions/i);
  await userEvent.click(await screen.findByRole("menuitem", { name: /^Edit/ }));
  // Comes after the form has opened with Bristol. The user touches only the postcode, so the save
  // must not bring Bristol back.
  Object.assign(row, { address: { ...address, suburb: "Bath" } });
  await fill({ "Postal code": "BS2" }, await findDialog());
  await press("Update customer", await findDialog());
  await waitFor(() => expect(row).toMatchObject({ address: { suburb: "Bath", postcode: "BS2" } }));
});

test("an invoice's new memo goes out with its other terms, as a colleague has changed them since", async () => {
  const { world, sent } = await openScreen(`${PAGE}?invoice=inv_4`);
  await press("Edit invoice");
  const form = await screen.findByRole("dialog", { name: "Edit invoice" });
  const terms = { billing_customer_id: "cus_1", collection_method: "OUT_OF_BAND" };
  // Customer and method change behind the open form, which still holds the old ones.
  Object.assign(invoices(world).find("inv_4")!, terms);
  await fill({ Memo: "Spring tasting" }, form);
  await press("Save", form);
  await waitFor(() => expect(invoices(world).find("inv_4")).toMatchObject({ memo: "Spring tasting", ...terms }));
  // One request goes out, with the colleague's terms and the user's memo. The 14 days are the
  // invoice's own, sent along because a saved invoice goes whole.
  expect(sent(/PUT .*inv_4$/)).toEqual([{ ...terms, memo: "Spring tasting", days_until_due: 14 }]);
});

test("what becomes of an invoice isn't told on another brand's pages", async () => {
  const { world, hold } = await openScreen(`${PAGE}?invoice=inv_3`);
  // Keeps the reply back, so that the address can change while the request is under way.
  const release = hold(/POST .*mark_as_paid$/);
  await press("Mark as paid");
  await press("Mark as paid", await screen.findByRole("dialog", { name: "Mark invoice as paid?" }));
  // Only the address changes; the page isn't loaded anew, and the write that was begun on brand 10
  // ends under brand 11.
  history.replaceState(null, "", "/brand/11/banking/invoices");
  release();
  await waitFor(() => expect(screen.queryByRole("dialog", { name: "Mark invoice as paid?" })).toBeNull());
  // The payment itself went through. It is only the message that must not appear.
  expect(invoices(world).find("inv_3")?.paid_at).toBeTruthy();
  expect(screen.queryByText("Invoice marked as paid")).toBeNull();
});

test("Back closes an open invoice", async () => {
  const { user } = await openScreen(PAGE);
  await user.click(await screen.findByText("INV-0003"));
  await findDialog();
  // Opening the invoice must have left a step in the history, or Back would leave the list as
  // well.
  history.back();
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  await screen.findByText("INV-0003");
});

test("a draft's total follows its lines", async () => {
  const { user } = await openScreen(`${PAGE}?invoice=inv_4`);
  const dialog = await findDialog();
  await user.click((await within(dialog).findAllByRole("button", { name: /^Edit line/ }))[0]!);
  await fill({ Quantity: "2" });
  await press("Save");
  // Two of the first line make £2,400.00, and the second line adds £280.00.
  await within(dialog).findByText("£2,680.00");
  // Deletes the second line. The remaining line and the total then show the same figure, hence two
  // matches.
  await user.click((await within(dialog).findAllByRole("button", { name: "Delete this line" }))[1]!);
  await waitFor(() => expect(within(dialog).getAllByText("£2,400.00")).toHaveLength(2));
});

test("a line that a colleague has deleted isn't told to be saved", async () => {
  const { user, world } = await openScreen(`${PAGE}?invoice=inv_4`);
  const dialog = await findDialog();
  await user.click((await within(dialog).findAllByRole("button", { name: /^Edit line/ }))[0]!);
  // The line goes while its edit form is open, so the save meets a line that is no longer there.
  await signIn(USERS.admin, world).post("brand/10/banking/invoices/inv_4/delete-line-items", { line_item_ids: ["1"] });
  await fill({ Quantity: "2" });
  await press("Save");
  await screen.findByText("This line doesn't exist any more");
});

test("a draft that a colleague has changed since isn't finalised unread", async () => {
  const { world } = await openScreen(`${PAGE}?invoice=inv_4`);
  const dialog = await findDialog();
  // Waits until the lines are on screen, so that the page holds the draft as it was before the
  // colleague's change.
  await within(dialog).findByText("Sound engineer");
  await signIn(USERS.admin, world).post("brand/10/banking/invoices/inv_4/delete-line-items", { line_item_ids: ["1"] });
  await press("Finalise invoice");
  await press("Finalise invoice", await screen.findByRole("dialog", { name: "Finalise invoice?" }));
  await screen.findByText(/^This has changed since/);
  // The refusal also brings the fresh draft: one line of £280.00, and the total with the same
  // figure.
  await waitFor(() => expect(within(dialog).getAllByText("£280.00")).toHaveLength(2));
  expect(invoices(world).find("inv_4")?.status).toBe("DRAFT");
});

test("the list shows the invoices whose due day has passed", async () => {
  await openScreen(PAGE);
  // This invoice is seen first and must be gone afterwards, which proves that the filter has
  // worked.
  await screen.findByText("INV-0003");
  await choose("Due", "Due before today");
  await waitFor(() => expect(screen.getAllByText(/^INV-/).map((cell) => cell.textContent)).toEqual(["INV-0001"]));
});

test("the payer's page pays an invoice into the account once", async () => {
  const { world } = await openScreen(`${PAGE}?invoice=inv_3`);
  const { href } = await screen.findByRole<HTMLAnchorElement>("link", { name: "Open the customer's page" });
  const before = balanceOf(world, "10", "GBP");
  // Pays once; the second post must be told that it is paid already. The balance then rises by
  // 141,000, or £1,410.00, a single time.
  await fetch(href, { method: "POST" });
  expect(await (await fetch(href, { method: "POST" })).text()).toContain("has been paid");
  expect(balanceOf(world, "10", "GBP")).toBe(before + 141_000);
});

test("an invoice that is paid outside the bank reaches its customer, too", async () => {
  const world = new World();
  // A due date long past makes the confirmation add its warning, which is checked below.
  Object.assign(invoices(world).find("inv_4")!, { collection_method: "OUT_OF_BAND", due_at: "2020-01-31T00:00:00Z" });
  await openScreen(`${PAGE}?invoice=inv_4`, { world });
  await press("Finalise invoice");
  const question = await screen.findByRole("dialog", { name: "Finalise invoice?" });
  within(question).getByText(/Its due date, 31 Jan 2020, has already passed\.$/);
  await press("Finalise invoice", question);
  const { href } = await screen.findByRole<HTMLAnchorElement>("link", { name: "Open the customer's page" });
  expect(messagesOf(world).all().at(-1)!.text).toContain(href);
  // With this method the link takes no payment but answers that it is made as agreed.
  expect(await (await fetch(href, { method: "POST" })).text()).toContain("as agreed");
});
