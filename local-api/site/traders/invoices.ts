/*
 * Raises, voids and collects the invoices of traders, and adds up what an event gets from them.
 * Invoices are a list on the trader's row, replaced as a whole through amend. Fees are asked for
 * either at once or as a deposit, followed by a balance for the rest as soon as the deposit is
 * paid. When a trader's status or pitch fee changes, the listener voids what is open and asks anew
 * for what is left. The pages under /_outside show an invoice and take its payment.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { bankAccounts } from "../../banking/account.ts";
import { post } from "../../banking/ledger.ts";
import { DAY } from "../../clock.ts";
import { payPage } from "../../outside/frame.ts";
import { sendMessage } from "../../outside/messages.ts";
import { paged, pageOf } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { groupBy, sum } from "../../rows.ts";
import { toMoneyText } from "../../sales/figures.ts";
import { refuseIfCancelled } from "../../tickets/inventory.ts";
import { fromApiTime, toApiDay, toApiTime } from "../../times.ts";
import { whenChanged } from "../../workspace/changes.ts";
import { amend } from "../../workspace/collection.ts";
import type { UserRow, World } from "../../world.ts";
import {
  depositOf,
  isForFees,
  isTrading,
  showInvoice,
  tradeFees,
  traders,
  type TraderInvoice,
  type TraderRow,
} from "../traders.ts";
import { feeTaxOf } from "./trade-settings.ts";

/**
 * Has to match the address in addTraderInvoiceRoutes, which reads both ids back from it.
 */
export const payPath = (trader: TraderRow, invoice: TraderInvoice) =>
  `/_outside/trader-invoice/${trader.id}/${invoice.id}`;
const numberOf = (invoice: TraderInvoice) => showInvoice(invoice).invoice_number;

function taxText({ amount_cents, currency, tax_rate: rate = 0 }: TraderInvoice): string {
  // Takes the tax out of an amount that includes it: 12000 cents at 20% hold 12000 × 20 / 120 =
  // 2000.
  const tax = Math.round((amount_cents * rate) / (100 + rate));
  return rate ? `Includes VAT (${rate}%): ${toMoneyText(tax, currency)}` : "";
}

/** Sends a trader an invoice, with a link to pay. */
export function raiseTraderInvoice(
  world: World,
  trader: TraderRow,
  { purpose, amount_cents, currency }: Pick<TraderInvoice, "purpose" | "amount_cents" | "currency">,
  user?: UserRow,
): TraderInvoice {
  const all = traders(world)
    .all()
    .flatMap(({ invoices }) => invoices);
  // In two weeks, but before the trader sets up.
  const dayBefore = fromApiTime(world.events.find(trader.eventId)?.startDate ?? "") - DAY;
  const inTwoWeeks = +world.now() + 14 * DAY;
  // An event that starts in ten days gives nine days to pay, one in a month gives fourteen. If the
  // day before has passed already, two weeks stand, so that an invoice isn't overdue when it is
  // sent.
  const due_date = toApiDay(dayBefore > +world.now() ? Math.min(dayBefore, inTwoWeeks) : inTwoWeeks);
  // The highest id among all traders of all events, plus one; the 0 gives the very first invoice
  // the id 1.
  const id = Math.max(0, ...all.map((each) => each.id)) + 1;
  const tax_rate = feeTaxOf(world, trader.eventId, currency);
  const invoice: TraderInvoice = { id, purpose, status: "open", amount_cents, currency, tax_rate, due_date };
  // Comes before the message, so that its link leads to an invoice that exists. Callers raise
  // several in a row for one trader, so trader.invoices must already hold the one before.
  amend<TraderRow>(world, "sales_vendor", trader, { invoices: [...trader.invoices, invoice] }, user);
  if (trader.email)
    sendMessage(world, {
      to: trader.email,
      subject: `Invoice ${numberOf(invoice)}: ${toMoneyText(amount_cents, currency)}`,
      text: taxText(invoice),
      link: { label: "Pay the invoice", path: payPath(trader, invoice) },
    });
  return invoice;
}

/** Whoever hasn't paid these yet has nothing more to pay for them. */
export function voidInvoices(
  world: World,
  trader: TraderRow,
  user?: UserRow,
  isMeant: (invoice: TraderInvoice) => boolean = () => true,
): void {
  // Paid invoices stay as they are, whatever isMeant says.
  const isVoided = (each: TraderInvoice) => each.status === "open" && isMeant(each);
  // Spares traders with nothing to void a change that changes nothing.
  if (!trader.invoices.some(isVoided)) return;
  const invoices = trader.invoices.map((each) => (isVoided(each) ? { ...each, status: "void" as const } : each));
  amend<TraderRow>(world, "sales_vendor", trader, { invoices }, user);
}

/** Traders at an event that is called off have nothing more to pay. */
export function voidOpenInvoices(world: World, eventId: string, user: UserRow): void {
  // Without a filter this takes in open shares of sales too, unlike the listener below, which
  // voids fees alone.
  for (const trader of traders(world).all((each) => each.eventId === eventId)) voidInvoices(world, trader, user);
}

/** The pitch fee and the extras, by currency. */
function totalsOf(world: World, trader: TraderRow): Map<string, number> {
  // The pitch goes in as one more line with quantity 1. A pitch at 20000 and two extras at 1500 in
  // the same currency make 23000; a fee that is gone adds nothing.
  const booked = [{ fee_id: trader.pitch_fee_id, quantity: 1 }, ...trader.extras];
  const totals = new Map<string, number>();
  for (const { fee_id, quantity } of booked) {
    const fee = tradeFees(world).find(fee_id ?? 0);
    if (fee) totals.set(fee.currency, (totals.get(fee.currency) ?? 0) + fee.price_cents * quantity);
  }
  return totals;
}

/** Whoever has paid a part of their fees is asked for the rest, unless they have been already. */
function invoiceRest(world: World, trader: TraderRow, user?: UserRow): void {
  const standing = trader.invoices.filter((invoice) => isForFees(invoice) && invoice.status !== "void");
  if (world.events.find(trader.eventId)?.flagCancelled) return;
  // Somebody who has paid nothing yet isn't asked here; their first invoice comes from the invoice
  // route.
  if (!isTrading(trader) || !standing.some(({ status }) => status === "paid")) return;
  for (const [currency, total] of totalsOf(world, trader)) {
    const invoiced = standing.filter((invoice) => invoice.currency === currency);
    // Open invoices are taken off as well as paid ones, so a second call asks for nothing more. Of
    // 23000 with a deposit of 5000, 18000 is left; after a move to a cheaper pitch the result can
    // be negative, and nothing is raised.
    const amount_cents = total - sum(invoiced, (invoice) => invoice.amount_cents);
    if (amount_cents > 0) raiseTraderInvoice(world, trader, { purpose: "balance", amount_cents, currency }, user);
  }
}

/** Once an event takes place after all: for those who have paid nothing but their deposit. */
export function invoiceRests(world: World, eventId: string, user: UserRow): void {
  // A deposit isn't in the pattern, so those who paid just that are kept, and invoiceRest then
  // passes over whoever has paid nothing.
  const hasPaidMore = ({ purpose, status }: TraderInvoice) => status === "paid" && /^(fees|balance)$/.test(purpose);
  for (const trader of traders(world).all((each) => each.eventId === eventId && !each.invoices.some(hasPaidMore)))
    invoiceRest(world, trader, user);
}

/** Nobody is asked to pay for a pitch that they don't have any more. */
whenChanged<TraderRow>("sales_vendor", (world, { before, after }, user) => {
  // The calls below change the same row again, but those changes touch neither status nor fee and
  // so end here. A step from approved to confirmed ends here too.
  if (!before || !after || (isTrading(before) === isTrading(after) && before.pitch_fee_id === after.pitch_fee_id))
    return;
  // Voiding comes first, or invoiceRest would count the old balance as invoiced. With 5000 paid,
  // 15000 open and a new fee of 30000, the 15000 is voided and 25000 asked for.
  voidInvoices(world, after, user, isForFees);
  invoiceRest(world, after, user);
});

/**
 * What an event gets from its traders: their fees, and their share of what they sold. Once more than a deposit was
 * invoiced, the invoices say the fees; and whoever has left has paid what they have paid.
 */
export const traderFeesAt = (world: World, eventId: string) =>
  traders(world)
    .all((trader) => trader.eventId === eventId)
    .flatMap((trader) => {
      const trades = isTrading(trader);
      // What is open counts while the trader is trading; what is paid counts in any case.
      const standing = trader.invoices.filter(({ status }) => status === "paid" || (trades && status === "open"));
      // A deposit is just a part of the fees, so with nothing else invoiced the booked totals
      // still say what they are.
      const isInvoiced = standing.some(({ purpose }) => /^(fees|balance)$/.test(purpose));
      const fees = trades && !isInvoiced ? totalsOf(world, trader) : new Map<string, number>();
      // Taken from both sides, as a currency may occur in the bookings alone or in the invoices
      // alone.
      return [...new Set([...fees.keys(), ...standing.map(({ currency }) => currency)])].map((currency) => {
        const own = standing.filter((invoice) => invoice.currency === currency);
        const invoiced = sum(own.filter(isForFees), ({ amount_cents }) => amount_cents);
        const shares = sum(own, ({ amount_cents }) => amount_cents) - invoiced;
        // The larger of the two, so that a deposit isn't added to the fee it belongs to. Fees of
        // 20000 with 5000 paid give 20000, of which 15000 is unpaid.
        const cents = Math.max(fees.get(currency) ?? 0, invoiced) + shares;
        const paid = own.filter(({ status }) => status === "paid");
        return { currency, cents, unpaid: cents - sum(paid, ({ amount_cents }) => amount_cents) };
      });
    });

export function addTraderInvoiceRoutes({ app, world }: Api): void {
  app.post("/api/event/:eventId/sales-vendors/:id/invoice", async (c) => {
    const event = eventFor(c, "event.edit");
    refuseIfCancelled(event);
    const user = userFor(c, "signedIn");
    const trader = traders(world).find(c.req.param("id"));
    if (trader?.eventId !== event.id) throw new Refusal(404, "This trader is gone");
    function raise() {
      // Part of what oncePerRequestKey runs, not a check ahead of it. Void invoices and shares of
      // sales don't stand in the way.
      if (trader!.invoices.some((invoice) => isForFees(invoice) && invoice.status !== "void"))
        throw new Refusal(409, "This trader has been invoiced already", { code: "version_conflict" });
      const fee = tradeFees(world).find(trader!.pitch_fee_id ?? 0);
      // Never more than the fee itself: a deposit of 5000 on a fee of 3000 asks for 3000. Without
      // a deposit, everything is invoiced at once.
      const deposit = fee?.deposit_cents && Math.min(fee.deposit_cents, fee.price_cents);
      if (fee && deposit) {
        // Extras aren't in the deposit; they come with the balance.
        const due = { purpose: "deposit", amount_cents: deposit, currency: fee.currency };
        return [raiseTraderInvoice(world, trader!, due, user).id];
      }
      return [...totalsOf(world, trader!)].map(
        ([currency, amount_cents]) =>
          raiseTraderInvoice(world, trader!, { purpose: "fees", amount_cents, currency }, user).id,
      );
    }
    const invoice_ids = oncePerRequestKey(c, world, raise, await readAttributes(c));
    return c.json({ data: { invoice_ids, email_sent: !!trader.email } });
  });

  app.get("/api/event/:eventId/trader-invoices", (c) => {
    const { id } = eventFor(c, "event.finances");
    const { purpose } = c.req.query();
    const all = traders(world)
      .all(({ eventId }) => eventId === id)
      .flatMap((trader) =>
        trader.invoices.map((invoice) => ({
          ...showInvoice(invoice),
          sales_vendor_id: Number(trader.id),
          business_name: trader.business_name,
        })),
      )
      .filter((invoice) => !purpose || invoice.purpose === purpose);
    // Reckoned before the list is cut into pages, so each page shows the same totals. Void
    // invoices are in neither sum.
    const totals = [...groupBy(all, ({ currency }) => currency)].map(([currency, invoices]) => {
      const ofStatus = (status: string) =>
        sum(
          invoices.filter((invoice) => invoice.status === status),
          ({ amount_cents }) => amount_cents,
        );
      return { currency, paid_cents: ofStatus("paid"), unpaid_cents: ofStatus("open") };
    });
    const page = paged.meta(
      pageOf(
        all.toSorted((one, other) => other.id - one.id),
        c.req.query(),
        20,
      ),
    );
    return c.json({ ...page, meta: { ...page.meta, totals } });
  });

  const address = "/_outside/trader-invoice/:trader/:invoice";
  const find = (traderId: string, invoiceId: string) => {
    const trader = traders(world).find(traderId);
    const invoice = trader?.invoices.find(({ id }) => id === Number(invoiceId));
    if (!trader || !invoice) throw new Refusal(404, "There is no such invoice");
    return { trader, invoice };
  };
  app.get(address, (c) => {
    const { trader, invoice } = find(c.req.param("trader"), c.req.param("invoice"));
    const amount = toMoneyText(invoice.amount_cents, invoice.currency);
    return c.html(
      payPage(`Invoice ${numberOf(invoice)} for ${trader.business_name}`, {
        ...invoice,
        amount,
        note: taxText(invoice),
      }),
    );
  });
  app.post(address, (c) => {
    const { trader, invoice } = find(c.req.param("trader"), c.req.param("invoice"));
    const paid = { ...invoice, status: "paid" as const, paid_at: toApiTime(world.now()) };
    // Posting again for a paid invoice neither pays into the bank twice nor changes the row, and a
    // void one can't be paid.
    if (invoice.status === "open") {
      const { ownerId } = world.events.find(trader.eventId)!;
      // Without an active account nothing is posted to the bank, but the invoice is marked as paid
      // all the same.
      if (bankAccounts(world).find(ownerId)?.status === "ACTIVE") post(world, ownerId, depositOf(trader, invoice));
      amend<TraderRow>(world, "sales_vendor", trader, {
        invoices: trader.invoices.map((each) => (each === invoice ? paid : each)),
      });
    }
    // Has to follow the change above, since invoiceRest looks for a paid invoice on the row. If
    // the balance has been sent already, it finds nothing left.
    if (invoice.purpose === "deposit") invoiceRest(world, trader);
    // Leads back to the page by GET, so reloading it doesn't post the payment again.
    return c.redirect(c.req.path);
  });
}
