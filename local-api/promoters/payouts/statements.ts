// A statement holds entries of the commission ledger. Until it is cancelled, no other statement can have them.
import type { Context } from "hono";
import { Refusal } from "../../answers.ts";
import { groupBy, sum } from "../../rows.ts";
import { table } from "../../table.ts";
import { toIsoOrNull } from "../../times.ts";
import type { World } from "../../world.ts";
import { entriesOf, exponentOf, percentOf, toTotalsAnswer, type Entry } from "../commission/ledger.ts";
import { promoterOf, tenantFor } from "../commission/people.ts";
import type { Tenant } from "../commission/settings.ts";
import { payees } from "../payee/payees.ts";
import { madeAfter, toStepAnswer, type Step } from "./sign-offs.ts";

/**
 * `statusOf` reads this off the last step, so the row stores no status of its own that could
 * disagree with its history.
 */
type Status = "open" | "approved" | "paid" | "cancelled";

export interface StatementRow {
  id: string;
  brandId: string;
  customerId: string;
  currency: string;
  /**
   * `freeEntriesOf` looks entries up in a Set, by identity, so these must be the very objects that
   * `entriesOf` gives. A copy would leave its original free for a second statement.
   */
  entries: Entry[];
  /** In the order of their making. Their number is the version. */
  steps: Step<Status>[];
  /** Fixed at the approval. */
  taxRate?: string;
  /**
   * A failed payment adds no step: statement 7003 below has one and still stands at "approved".
   */
  payment?: { state: "paid" | "failed"; at: number };
}

/**
 * Undefined for a customer without a payee record, for one who isn't registered for tax, and for a
 * registered one without a rate. `taxOn` then leaves tax out altogether.
 */
function taxRateOf(world: World, customerId: string): string | undefined {
  const billing = payees(world).find(customerId)?.billing;
  return (billing?.tax_registered && billing.tax_rate) || undefined;
}

export const statements = table<StatementRow>((world) => {
  // Gives a list of one row or none, so that the spreads below simply skip a statement that would
  // have no entries.
  function seed(id: string, eventId: string, customerId: string, moves: Status[], state?: "paid" | "failed") {
    const sold = entriesOf(world, { scope: "event", id: eventId }, customerId);
    // Entries made at the world's start or later stay off the seeded statements, and so remain
    // free for new ones.
    const entries = sold.filter(({ createdAt }) => createdAt < +world.startedAt);
    // The offsets are 15, 39 and 63 for the first three moves. A payment is placed at 63 too, so
    // it falls together with the "paid" step, and a failed one comes after the approval.
    const steps = moves.map((to, day) => ({ to, ...madeAfter(world, eventId, 15 + 24 * day) }));
    const payment = state && { state, at: madeAfter(world, eventId, 63).at };
    const brandId = world.events.find(eventId)!.ownerId;
    // The rate is copied at approval, so a later change to the payee's billing doesn't alter an
    // approved statement. An open one has no rate yet.
    const taxRate = moves.includes("approved") ? taxRateOf(world, customerId) : undefined;
    const row = { id, brandId, customerId, entries, steps, payment, taxRate };
    // The first entry decides the currency of the whole statement; nothing here checks that the
    // others share it.
    return entries[0] ? [{ ...row, currency: entries[0].currency }] : [];
  }
  return [
    ...seed("7001", "108", "3", ["open", "approved", "paid"], "paid"),
    ...seed("7002", "107", "500001", ["open", "approved"]),
    ...seed("7003", "107", "500002", ["open", "approved"], "failed"),
    ...seed("7004", "107", "500003", ["open", "approved", "paid"], "paid"),
    ...seed("7005", "110", "3", ["open"]),
    ...seed("7006", "110", "500001", ["open"]),
  ];
});

/**
 * Needs at least one step. A statement has to be made with its "open" step already in place, or
 * this throws.
 */
export const statusOf = ({ steps }: StatementRow): Status => steps.at(-1)!.to;
export const amountOf = (entries: Entry[]): number => sum(entries, ({ amount }) => amount);
/**
 * Tax goes on top of the commission, worked out on the sum of the entries and not entry by entry.
 * No rate means no tax object, rather than one with an amount of 0.
 */
const taxOn = ({ entries }: StatementRow, rate: string | undefined) =>
  rate ? { rate, amount_minor: percentOf(amountOf(entries), rate) } : undefined;
/**
 * Uses only the rate fixed at approval, so for an open statement this is the bare commission, even
 * where a tax preview is shown.
 */
export const totalOf = (row: StatementRow): number =>
  amountOf(row.entries) + (taxOn(row, row.taxRate)?.amount_minor ?? 0);
export const statementNotFound = () => new Refusal(404, "There is no such statement", { code: "statement_not_found" });

export const liveStatementsOf = (world: World, brandId: string): StatementRow[] =>
  statements(world).all((row) => row.brandId === brandId && statusOf(row) !== "cancelled");

/** The entries that are on no statement. */
export function freeEntriesOf(world: World, tenant: Tenant): Entry[] {
  // Looks through the statements of all brands, not just the tenant's. Cancelling a statement
  // frees its entries because it drops out of this list.
  const live = statements(world).all((row) => statusOf(row) !== "cancelled");
  const taken = new Set(live.flatMap(({ entries }) => entries));
  return entriesOf(world, tenant).filter((entry) => !taken.has(entry));
}

/** The brand of a path below `OF_TENANT`, for somebody who may manage its payouts. */
export function payoutsBrandFor(c: Context): Tenant {
  const tenant = tenantFor(c);
  // A tenant that isn't a brand gets the same answer as a brand whose switch is off.
  if (tenant.scope !== "brand" || !c.var.world.brands.find(tenant.id)?.flagEnablePromoterPayouts)
    throw new Refusal(403, "Paying promoters isn't switched on for this brand", { code: "not_available" });
  return tenant;
}

/**
 * The first step to that status, or undefined if the statement never got there.
 */
const stepTo = ({ steps }: StatementRow, status: Status) => steps.find(({ to }) => to === status);

/**
 * The approval is looked up among the steps and not in the current status, so a paid statement
 * keeps its total, invoice number and approval time. Before approval these are null.
 */
export function toStatementRow(world: World, row: StatementRow) {
  const { id, brandId, currency, entries, payment } = row;
  const approval = stepTo(row, "approved");
  return {
    id: Number(id),
    brand_id: brandId,
    brand_name: world.brands.find(brandId)?.displayName,
    status: statusOf(row),
    currency,
    exponent: exponentOf(currency),
    person: promoterOf(world, row.customerId),
    commission_minor: amountOf(entries),
    total_minor: approval ? totalOf(row) : null,
    approved_at: toIsoOrNull(approval?.at),
    paid_at: toIsoOrNull(stepTo(row, "paid")?.at),
    invoice_number: approval ? `SB-${id}` : null,
    payout_state: payment?.state ?? null,
  };
}

/** A promoter (`isMine`) isn't told who in the team acted. */
export function toStatementAnswer(world: World, row: StatementRow, { isMine = false } = {}) {
  const { entries, steps, payment } = row;
  const listed = toStatementRow(world, row);
  // Blanks the name on a copy, so the stored step still knows who acted. Both `approved_by` and
  // `history` must go through here, or a promoter would see the name.
  const shown = (step: Step<Status>) => toStepAnswer(isMine ? { ...step, by: "" } : step);
  const approval = stepTo(row, "approved");
  // Sorted as numbers, on an array of its own, so the entries keep their order. The period then
  // runs from the first time to the last.
  const times = entries.map(({ createdAt }) => createdAt).sort((a, b) => a - b);
  const attempt = payment && {
    id: listed.id,
    attempt: 1,
    method: "bank_transfer",
    state: payment.state,
    amount_minor: listed.total_minor,
    reference: listed.invoice_number,
    paid_on: listed.paid_at,
    failure: payment.state === "failed" ? { code: "account_closed", text: "The bank account is closed." } : null,
    created_at: toIsoOrNull(payment.at),
  };
  // The preview uses the payee's rate of the moment and is given only while the statement is open;
  // from approval on, `tax` carries the fixed one. `history` has the newest step first, and
  // reversing it leaves `steps` alone because `map` has made a new array.
  return {
    ...listed,
    kind: "commission",
    version: steps.length,
    tax: taxOn(row, row.taxRate),
    tax_preview: listed.status === "open" ? taxOn(row, taxRateOf(world, row.customerId)) : undefined,
    period: { from: toIsoOrNull(times[0]), to: toIsoOrNull(times.at(-1)) },
    line_count: entries.length,
    event_count: new Set(entries.map(({ eventId }) => eventId)).size,
    payouts: attempt ? [attempt] : [],
    invoice: approval && { number: listed.invoice_number, issued_on: listed.approved_at, status: "issued" },
    approved_by: approval && shown(approval).actor,
    history: steps.map((step) => ({ to_status: step.to, ...shown(step) })).reverse(),
    can_approve: false,
    can_cancel: !isMine && listed.status === "open",
  };
}

export const toStatementLines = (world: World, { entries }: StatementRow) =>
  [...groupBy(entries, ({ eventId }) => eventId)].map(([eventId, own]) => {
    // All entries of a group belong to one event, and the first total is taken as the event's
    // line.
    const { tickets, earned_minor, reversed_minor, adjusted_minor, balance_minor } = toTotalsAnswer(own)[0]!;
    // Holds the ids of this event's entries on this statement. If entry 9 reverses entry 4 and 4
    // is here as well, the two meet on one line and the flag stays false; if 4 isn't here, the
    // flag is true.
    const ids = new Set(own.map(({ id }) => id));
    return {
      event_id: eventId,
      event_name: world.events.find(eventId)?.displayName,
      event_start: world.events.find(eventId)?.startDate,
      tickets,
      earned_minor,
      reversed_minor,
      adjusted_minor,
      net_minor: balance_minor,
      has_reversals_of_earlier_statements: own.some(({ reversesEntryId: of }) => of && !ids.has(of)),
    };
  });
