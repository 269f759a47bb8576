// What is sold leaves when a conversion is booked, and what is bought arrives a little later. Until then it can be cancelled.
import { isDeepStrictEqual } from "node:util";
import type { Context } from "hono";
import { readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { MINUTE } from "../../clock.ts";
import { USERS } from "../../seed.ts";
import { table } from "../../table.ts";
import { toApiDay, toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { BANK, bankFor, SEEDED } from "../account.ts";
import { bankEventOf } from "../bank-events.ts";
import { balanceOf, movementsOf, onDeposit, post, type Entry } from "../ledger.ts";
import { toMoney, type Money } from "../money.ts";
import { toActor } from "../payment-settings.ts";
import { exchange, heldQuote, type Exchange } from "../rates.ts";
import { requireSca } from "../security.ts";
import { bankPage, bankRefusal, oncePerRequestId } from "../wire.ts";

/**
 * Exported so that a test can move the clock on by just this much. A scheduled conversion can
 * still be cancelled during this time, at a cost.
 */
export const CONVERSION_TAKES = 3 * MINUTE;
/**
 * A share of the sold amount, 0.2 percent.
 */
const CANCELLING_COSTS = 0.002;

interface ConversionRow extends Exchange {
  id: string;
  brandId: string;
  status: "AWAITING_FUNDS" | "SCHEDULED" | "SETTLED" | "CANCELLED";
  createdAt: number;
  createdBy: string;
  /**
   * Set when the sold money leaves, so a conversion that still waits for funds has none.
   */
  settlesAt?: number;
  reason?: string;
  eventId?: string;
}

/**
 * The first rows are rebuilt from the seeded brand's ledger. Each negative "fx_" movement is the
 * sold side, and the last movement with the same sourceId gives the bought currency. The sign is
 * turned because exchange is asked with a positive amount.
 */
export const conversions = table<ConversionRow>((world) => {
  const legs = movementsOf(world, SEEDED.brandId).filter(({ sourceId }) => sourceId?.startsWith("fx_"));
  return legs
    .filter(({ amount }) => amount < 0)
    .map(({ sourceId, at, amount, currency }) => ({
      ...exchange(currency, legs.findLast((leg) => leg.sourceId === sourceId)!.currency, "sell", -amount),
      id: sourceId!,
      brandId: SEEDED.brandId,
      status: "SETTLED",
      createdAt: at,
      createdBy: USERS.owner.id,
      settlesAt: at,
      reason: "Artist fees",
    }));
});

const isOpen = ({ status }: ConversionRow) => status === "AWAITING_FUNDS" || status === "SCHEDULED";

/**
 * The debit, the credit, the refund and the fee of one conversion share this sourceId, which ties
 * them together in the ledger.
 */
const entryOf = ({ id, sell, buy, eventId }: ConversionRow, money: Money): Entry => ({
  ...money,
  type: "conversion",
  description: `${sell.currency} to ${buy.currency}`,
  sourceId: `conversion_${id}`,
  eventId,
});

/**
 * Does nothing unless the row still waits and the balance covers the whole sum, so it can be
 * called again for the same row without taking the money twice.
 */
function fund(world: World, row: ConversionRow): void {
  const { brandId, sell, buy } = row;
  if (row.status !== "AWAITING_FUNDS" || balanceOf(world, brandId, sell.currency) < sell.amount) return;
  post(world, brandId, entryOf(row, { ...sell, amount: -sell.amount }));
  conversions(world).change(row.id, { status: "SCHEDULED", settlesAt: world.now().getTime() + CONVERSION_TAKES });
  world.clock.after(CONVERSION_TAKES, () => {
    // Cancelling leaves this timer running, so the status decides here whether to pay out. The
    // check counts on change updating this same row object.
    if (!isOpen(row)) return;
    conversions(world).change(row.id, { status: "SETTLED" });
    post(world, brandId, entryOf(row, buy));
    // The money that has just arrived may be what another conversion is waiting to sell.
    fundWaiting(world, brandId);
  });
}

/**
 * Goes in the table's order, each row seeing the balance the earlier ones left. With 400 there,
 * waiting sales of 300 and 200 leave the second waiting; with 250, the first is passed over and
 * the second goes.
 */
function fundWaiting(world: World, brandId: string): void {
  for (const row of conversions(world).all((each) => each.brandId === brandId)) fund(world, row);
}

/** Only once its money has left; before that, cancelling is free. */
function cancellingCostOf({ sell, status }: ConversionRow): Money[] {
  // Selling 5,000,000 minor units costs 10,000. Rounding down makes a sale of 499 free, as 0.998
  // becomes 0.
  const amount = status === "SCHEDULED" ? Math.floor(sell.amount * CANCELLING_COSTS) : 0;
  // No cost is an empty list, which equals the default for accepted_cost when a client sends none.
  return amount ? [{ ...sell, amount }] : [];
}

export function addConversions({ app, world }: Api): void {
  const path = `${BANK}/fx/conversions`;
  // A cancelled row keeps its settlesAt, so the status has to be checked for settles_on to become
  // null.
  const toAnswer = (row: ConversionRow) => ({
    conversion_id: row.id,
    sell: toMoney(row.sell),
    buy: toMoney(row.buy),
    rate: String(row.rate),
    status: row.status,
    settles_on: row.settlesAt && row.status !== "CANCELLED" ? toApiDay(row.settlesAt) : null,
    created_at: toIso(row.createdAt),
    created_by: toActor(world.users.find(row.createdBy)!),
    reason: row.reason ?? null,
    can_cancel: isOpen(row),
  });
  // Another brand's conversion gets the same 404 as one that doesn't exist. The 409 carries the
  // conversion as it now stands.
  function openConversionOf(c: Context, brandId: string): ConversionRow {
    const row = conversions(world).find(c.req.param("id"));
    if (row?.brandId !== brandId) throw bankRefusal(404, "CONVERSION_NOT_FOUND", "There is no such conversion");
    if (!isOpen(row)) throw bankRefusal(409, "NOT_CANCELLABLE", "It can no longer be cancelled", toAnswer(row));
    return row;
  }

  app.get(path, (c) => {
    const { brand } = bankFor(c);
    const own = conversions(world).all(({ brandId }) => brandId === brand.id);
    return c.json(bankPage(c, own.toReversed(), toAnswer));
  });

  app.post(path, async (c) => {
    const { brand, user } = bankFor(c, "manage");
    requireSca(c, brand.id);
    // A try after a reload brings a new quote, and is still the same request.
    const { quote_id: quoteId, ...sent } = await readAttributes<Record<string, string | undefined>>(c);
    const booked = oncePerRequestId(c, sent, () => {
      // Looked up inside the callback, so a repeated request gets its first booking back even with
      // a different quote_id.
      const { sell, buy, rate, midRate } = heldQuote(world, brand.id, quoteId);
      const row = conversions(world).create({
        sell,
        buy,
        rate,
        midRate,
        brandId: brand.id,
        status: "AWAITING_FUNDS",
        createdAt: world.now().getTime(),
        createdBy: user.id,
        reason: sent.reason,
        eventId: sent.event_id && bankEventOf(world, brand.id, sent.event_id).id,
      });
      // After the deposit's other listeners, which take their share of it first.
      onDeposit(world, "conversions", (brandId) => world.clock.after(0, () => fundWaiting(world, brandId)));
      // If the balance is short, the row stays AWAITING_FUNDS and a later deposit tries it again.
      fund(world, row);
      return row;
    });
    return c.json({ item: toAnswer(booked) }, 201);
  });

  app.get(`${path}/:id/cancellation-quote`, (c) => {
    const { brand } = bankFor(c, "manage");
    requireSca(c, brand.id);
    const row = openConversionOf(c, brand.id);
    return c.json({ item: { cost: cancellingCostOf(row).map(toMoney), conversion: toAnswer(row) } });
  });

  app.post(`${path}/:id/cancel`, async (c) => {
    const { brand } = bankFor(c, "manage");
    requireSca(c, brand.id);
    // The accepted cost is kept out of what identifies the request, as the quote is when booking.
    const { accepted_cost: accepted = [], ...sent } = await readAttributes(c);
    const cancelled = oncePerRequestId(c, sent, () => {
      const row = openConversionOf(c, brand.id);
      const cost = cancellingCostOf(row);
      // Whoever saw a free cancellation while the conversion waited gets a 409 if its money has
      // left since, and must accept the new cost.
      if (!isDeepStrictEqual(accepted, cost.map(toMoney)))
        throw bankRefusal(409, "CANCELLATION_COST_CHANGED", "The cost of cancelling has changed", toAnswer(row));
      const back = { ...entryOf(row, row.sell), description: "Cancelled conversion" };
      const fees = cost.map(({ amount }): Entry => ({ ...back, type: "fee", amount: -amount }));
      // For 5,000,000 sold, this returns 5,000,000 and takes a fee of 10,000. A waiting conversion
      // posts nothing, as nothing had left. It has to run before the status changes below.
      if (row.status === "SCHEDULED") post(world, brand.id, back, ...fees);
      return conversions(world).change(row.id, { status: "CANCELLED" });
    });
    return c.json({ item: toAnswer(cancelled) });
  });
}
