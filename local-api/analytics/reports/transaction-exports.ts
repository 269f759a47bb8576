/*
 * Exports a brand's sales in a range of days as a zip of three CSV sheets, and lists the reader's
 * recent exports. The POST checks the range, builds the sheets and the archive at once, then
 * queues the file as an export task and notes it in a table of its own. The GET joins those notes
 * with the state of each task. Days are judged by the venue's clock, and amounts are turned into
 * decimals in the order's own currency as the rows are written.
 */
import { zipSync } from "fflate";
import { readAttributes, Refusal } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { csvFile } from "../../files.ts";
import { exportTaskOf, EXPORT_MS, queueExport } from "../../kernel/export-tasks.ts";
import { sendMessage } from "../../outside/messages.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import {
  grossOf,
  itemsOf,
  linesOf,
  mainCurrencyOf,
  netOf,
  paidLeftOf,
  toDecimal,
  venueTimeOf,
} from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import type { Item } from "../../sales/records.ts";
import { table } from "../../table.ts";
import { addOns, soldNameOf, ticketTypes } from "../../tickets/inventory.ts";
import { ownStartOf } from "../../tickets/seating/charts.ts";
import { toApiDay } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { eventsInScope } from "../event-scope.ts";
import { needSalesAnalytics } from "../report-answers.ts";
import { addDays, dayOf, daysBetween, moneyOf, tally } from "./event-figures.ts";

const KEPT_DAYS = 7;
/**
 * Both ends of a range count: a difference of 730 days covers 731 calendar days and passes, while
 * 731 is refused.
 */
const MOST_DAYS = 731;

interface Range {
  date_from: string;
  date_to: string;
}

const started = table<
  Range & { id: string; userId: string; brand_id: number; started_at: string; expires_at: string }
>();

/** The rows of the three files, each under its headings. */
function sheetsOf(world: World, events: EventRow[], { date_from, date_to }: Range): Record<string, unknown[][]> {
  // Two evenings may have one name.
  const show = ["Event", "Name", "Starts"];
  // prettier-ignore
  const transactions: unknown[][] = [["Order", "Placed", ...show, "Buyer", "Email", "Item", "Type", "Status", "Currency", "Price", "Discount", "Booking fee", "Refunded", "Net", "Gross", "Refunded on"]];
  const eventRows: unknown[][] = [[...show, "Currency", "Tickets", "Orders", "Net"]];
  const tiers: unknown[][] = [[...show, "Ticket type", "Currency", "Price", "Tickets", "Net", "Gross"]];
  const typeName = (id: string) => soldNameOf(ticketTypes(world).find(id));
  const decimals = (currency: string, ...amounts: number[]) => amounts.map((amount) => toDecimal(amount, currency));

  for (const event of events) {
    // Days written as YYYY-MM-DD sort as text in the order of the calendar, and both ends belong
    // to the range.
    const isInRange = (day: string) => day >= date_from && day <= date_to;
    const orders = salesOf(world, event.id).orders.filter(({ placedAt }) => isInRange(dayOf(event, placedAt)));
    // An event without sales in the range gets no row in any sheet.
    if (!orders.length) continue;
    // A ticket without a start of its own passes undefined, and the default then puts in the
    // event's start.
    const shownAt = (start = event.startDate) => [event.id, event.displayName, start];
    const shown = shownAt();
    // A workshop's Saturdays, or a play's nights, may be of different months.
    const startOf = (ticket: Item) => ownStartOf(world, ticket);
    const main = mainCurrencyOf(event);
    // The values are spread under Tickets, Orders and Net in the order in which tally lists its
    // fields, so a change there would shift these columns.
    const totals = Object.values(tally(orders, main, moneyOf(main, true)));
    eventRows.push([...shown, main, ...totals]);
    for (const order of orders) {
      const { firstName, lastName, email } = order.billing;
      // A refund belongs to the books of its own month, not to those of the sale.
      const refundedOn = (partId: string) => {
        // A part can be refunded in several steps; the latest one gives the date.
        const refund = order.refunds.findLast(({ itemIds }) => itemIds.includes(partId));
        return refund && venueTimeOf(event, refund.at);
      };
      const placed = [order.id, venueTimeOf(event, order.placedAt)];
      const buyer = [`${firstName} ${lastName}`, email];
      for (const item of itemsOf(order)) {
        // Compares the objects themselves, as add-ons and tickets come mixed from itemsOf and take
        // their names from different tables.
        const isAddOn = order.addOns.includes(item);
        const name = isAddOn ? addOns(world).find(item.typeId)?.name : typeName(item.typeId);
        const fee = item.fee + (item.ownFee ?? 0);
        // Must keep the order of the headings from Price to Gross, and so must the charge rows
        // below.
        const amounts = [item.price, item.discount, fee, item.refunded, netOf(item), grossOf(item)];
        transactions.push([
          ...placed,
          ...(isAddOn ? shown : shownAt(startOf(item))),
          ...buyer,
          item.id,
          name,
          item.status,
          order.currency,
          ...decimals(order.currency, ...amounts),
          refundedOn(item.id),
        ]);
      }
      // A room, tax, a donation or postage was paid for, too.
      for (const charge of order.charges.filter(({ type }) => type === "charge")) {
        const { id, name, type, amount, refunded } = charge;
        const kept = paidLeftOf(order, charge);
        // The zeros fill Discount and Booking fee. What is left of a charge stands as both net and
        // gross: a donation of 200 gives 2.00, 0.00, 0.00, 0.00, 2.00, 2.00.
        const amounts = decimals(order.currency, amount, 0, 0, refunded, kept, kept);
        transactions.push([...placed, ...shown, ...buyer, id, name, type, order.currency, ...amounts, refundedOn(id)]);
      }
    }
    // Currencies get rows of their own, since their amounts can't be added up.
    for (const [currency, some] of groupBy(orders, (order) => order.currency)) {
      const tickets = some.flatMap((order) => order.tickets);
      // One ticket type sold for several evenings gets separate lines for each start.
      for (const [start, own] of groupBy(tickets, startOf))
        for (const { typeId, price, quantity, net, gross } of linesOf(own)) {
          // The price is per ticket and goes before the quantity; net and gross are sums and go
          // after it.
          const [each, ...sums] = decimals(currency, price, net, gross);
          tiers.push([...shownAt(start), typeName(typeId), currency, each, quantity, ...sums]);
        }
    }
  }
  return { "transactions.csv": transactions, "events.csv": eventRows, "ticket_tiers.csv": tiers };
}

function rangeProblemOf(world: World, { date_from, date_to }: Range): string | undefined {
  const days = daysBetween(date_from, date_to);
  // Has to come first: NaN is neither below zero nor above the limit, so an unreadable date would
  // pass the other checks.
  if (Number.isNaN(days)) return "dates";
  if (days < 0) return "order";
  // Somewhere it is tomorrow already.
  if (date_to > addDays(toApiDay(world.now()), 1)) return "future";
  return days >= MOST_DAYS ? "tooLong" : undefined;
}

export function addTransactionExportRoutes({ app, world }: Api): void {
  const path = "/api/brands/:id/relationships/transaction-exports";

  app.post(path, async (c) => {
    const brand = brandFor(c, "brand.manage");
    needSalesAnalytics(world, brand.id);
    const user = userOf(c, world);
    const { date_from, date_to, send_email } = await readAttributes<Range & { send_email?: boolean }>(c);
    const range = { date_from, date_to };
    const reason = rangeProblemOf(world, range);
    if (reason) throw new Refusal(422, "These dates can't be exported", { data: { reason, max: MOST_DAYS } });

    const sheets = Object.entries(sheetsOf(world, eventsInScope(c, brand.id), range));
    // Each sheet turns into bytes asynchronously, so this is a list of promises, awaited together
    // when the archive is made.
    const files = sheets.map(async ([name, rows]) => [name, new Uint8Array(await csvFile(name, rows).arrayBuffer())]);
    const archive = zipSync(Object.fromEntries(await Promise.all(files)));
    const file = new File([Buffer.from(archive)], `${brand.slug}-${date_from}-${date_to}.zip`, {
      type: "application/zip",
    });

    // The slow work is done before, so the callback can queue the task, note it and return its id
    // without waiting.
    const taskId = oncePerRequestKey(c, world, () => {
      const expiresAt = new Date(world.now().getTime() + KEPT_DAYS * DAY);
      // Counts the rows without the line of headings.
      const rows = Object.fromEntries(sheets.map(([name, sheet]) => [name, sheet.length - 1]));
      // Goes both to the task and into the table, so the two agree on expiry and row counts.
      const summary = { brand_id: Number(brand.id), expires_at: expiresAt.toISOString(), rows };
      const id = queueExport(world, { userId: user.id, type: "brand_transactions_export", file, summary, expiresAt });
      started(world).add({ id, userId: user.id, started_at: world.now().toISOString(), ...range, ...summary });
      const link = { label: "Open your export", path: `/brand/${brand.id}/performance?export=${id}` };
      const message = { to: user.email, subject: `Your export of ${brand.displayName} is ready`, link };
      // Waits on the world's clock, as the export isn't finished when the 202 goes out.
      if (send_email) world.clock.after(EXPORT_MS, () => sendMessage(world, message));
      return id;
    });
    return c.json({ data: { task_id: Number(taskId) } }, 202);
  });

  app.get(path, (c) => {
    const brandId = Number(brandFor(c, "brand.manage").id);
    // Readers see their own exports for this brand, not those of colleagues.
    const own = started(world).all((row) => row.brand_id === brandId && row.userId === userOf(c, world).id);
    // Takes the last ten added, which the answer turns round so that the newest comes first.
    const entries = own.slice(-10).map(({ id, userId: _, ...entry }) => {
      const { status, progress } = exportTaskOf(world, id);
      const expired = new Date(entry.expires_at) < world.now();
      // A finished task stops being ready once its week is over, although its status may still say
      // completed.
      return { ...entry, task_id: Number(id), status, progress, expired, ready: status === "completed" && !expired };
    });
    return c.json({ data: { transaction_exports: entries.toReversed() } });
  });
}
