// The bank's page on which a customer reads and pays an invoice.
import { html } from "hono/html";
import type { Api } from "../../api.ts";
import { outsidePage } from "../../outside/frame.ts";
import { sendMessage } from "../../outside/messages.ts";
import { toMoneyText } from "../../sales/figures.ts";
import { toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { bankAccounts } from "../account.ts";
import { awaitsPayment, billingCustomers, invoices, invoiceTotal, lineTotal, payerAddress } from "../invoices.ts";
import type { InvoiceRow } from "../invoices.ts";
import { post } from "../ledger.ts";

const titleOf = (world: World, { number, brandId }: InvoiceRow) =>
  `Invoice ${number} from ${bankAccounts(world).find(brandId)?.businessName}`;
/**
 * Decides three things that must agree: the wording of the message, whether the page has a pay
 * button, and whether a POST to it takes the money.
 */
const isPaidHere = (invoice: InvoiceRow) =>
  awaitsPayment(invoice) && invoice.collection_method === "CHARGE_ON_CHECKOUT";
const totalText = (invoice: InvoiceRow) => toMoneyText(invoiceTotal(invoice), invoice.currency);

/** Gives the invoice its page, and tells the customer of it. */
export function sendInvoice(world: World, invoice: InvoiceRow): void {
  // Set before the text is written, since the address is made from it. Another call would replace
  // the token, and the page would no longer be found under the earlier address.
  invoice.token = crypto.randomUUID();
  const to = billingCustomers(world).find(invoice.billing_customer_id)?.email;
  const what = isPaidHere(invoice) ? `Pay ${totalText(invoice)} here` : `Your invoice for ${totalText(invoice)}`;
  const text = `${what}: ${payerAddress(world, invoice.token)}`;
  // Without a customer's email no message goes out, but the invoice still has its page.
  if (to) sendMessage(world, { to, subject: titleOf(world, invoice), text });
}

/**
 * The order matters: paid_at is asked first, because the next test takes whatever else isn't
 * awaiting payment for void.
 */
function ending(invoice: InvoiceRow) {
  if (invoice.paid_at) return html`<p class="card good" role="status">This invoice has been paid.</p>`;
  if (!awaitsPayment(invoice))
    return html`<p class="card bad" role="status">This invoice is void. Nothing is owed.</p>`;
  if (!isPaidHere(invoice)) return html`<p class="card">Pay it as agreed with its sender.</p>`;
  // A form without an action posts to the page's own address, and so carries the token back.
  return html`<form method="post"><button>Pay ${totalText(invoice)}</button></form>`;
}

export function addInvoicePayerPage({ app, world }: Api): void {
  app.on(["GET", "POST"], "/_outside/bank/invoices/:token", (c) => {
    // Searches the invoices of all brands, as the token alone names one. An invoice that was never
    // sent has no token and can't match.
    const [invoice] = invoices(world).all(({ token }) => token === c.req.param("token"));
    if (!invoice) return c.html(outsidePage("Invoice", html`<p class="card bad">There is no such invoice.</p>`), 404);
    const { currency, number, due_at: due } = invoice;
    const payer = billingCustomers(world).find(invoice.billing_customer_id)?.name;
    // A POST for an invoice that can't be paid here moves no money and just shows the page.
    if (c.req.method === "POST" && isPaidHere(invoice)) {
      const entry = { amount: invoiceTotal(invoice), currency, description: `${payer}, invoice ${number}` };
      // Posted before paid_at is set, so that an entry the ledger refuses leaves the invoice
      // unpaid. Deposit listeners run inside this call and still see it without paid_at.
      post(world, invoice.brandId, { ...entry, type: "deposit", sourceId: invoice.id });
      invoice.paid_at = toIso(world.now());
    }
    const lines = invoice.lines.map(
      (line) => html`<p>${line.quantity} × ${line.description}: ${toMoneyText(lineTotal(line), currency)}</p>`,
    );
    const body = html`<article>
        <h2>To ${payer}</h2>
        ${due && html`<small>Due on ${due.slice(0, 10)}</small>`} ${lines}
        <p><b>Total: ${totalText(invoice)}</b></p>
        <p>${invoice.memo}</p>
      </article>
      ${ending(invoice)}`;
    return c.html(outsidePage(titleOf(world, invoice), body));
  });
}
