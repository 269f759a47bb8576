/*
 * Prices currency exchanges and holds a price for a brand for a short time. Both the quote route
 * and the payments go through `exchange`, so the fee and the rounding are the same for both. The
 * route stores what it priced, and `heldQuote` later gives that back unchanged, or refuses it once
 * its time is up.
 */
import type { Api } from "../api.ts";
import { MINUTE } from "../clock.ts";
import { isCurrency, PER_DOLLAR, toMinor } from "../sales/figures.ts";
import { table } from "../table.ts";
import { toApiDay, toIso } from "../times.ts";
import type { World } from "../world.ts";
import { BANK, bankFor } from "./account.ts";
import { readMoney, toMoney, type Money } from "./money.ts";
import { bankRefusal } from "./wire.ts";

const FEE_PERCENT = 0.5;
export const QUOTE_HOLDS = MINUTE;

export interface Exchange {
  sell: Money;
  buy: Money;
  /** What one major unit sold buys, after the fee. */
  rate: number;
  midRate: number;
}

/** What one major unit of a currency is worth in another, before the fee. */
export const midRateOf = (from: string, to: string): number =>
  Number((PER_DOLLAR[to]! / PER_DOLLAR[from]!).toPrecision(6));

/** What selling one currency for another comes to, where the amount (minor units) of one side is fixed. */
export function exchange(from: string, to: string, side: "sell" | "buy", amount: number): Exchange {
  const midRate = midRateOf(from, to);
  const rate = from === to ? 1 : Number((midRate * (1 - FEE_PERCENT / 100)).toPrecision(6));
  // Amounts are in minor units but the rate is between major ones. With 100 minor units sold to
  // the major unit and 1 bought, a rate of 150 comes to 1.5.
  const perMinorUnit = (rate * toMinor(1, to)) / toMinor(1, from);
  // With equal minor units, a mid rate of 0.8 becomes 0.796 after the fee: selling 10000 buys
  // 7960, and buying 10000 costs 12563. A sale is never below 1, so that a tiny purchase isn't
  // free.
  const sold = side === "sell" ? amount : Math.max(1, Math.round(amount / perMinorUnit));
  const bought = side === "buy" ? amount : Math.round(amount * perMinorUnit);
  return { sell: { amount: sold, currency: from }, buy: { amount: bought, currency: to }, rate, midRate };
}

const quotes = table<Exchange & { id: string; brandId: string; expiresAt: number }>();

/** The exchange that a quote holds for this brand; else the request is refused. */
export function heldQuote(world: World, brandId: string, quoteId: string | undefined): Exchange {
  // A quote runs out at the very moment of `expiresAt`. A missing one fails the brand comparison,
  // so it gets the same refusal. Reading doesn't use a quote up.
  const quote = quotes(world).find(quoteId);
  if (quote?.brandId !== brandId || quote.expiresAt <= world.now().getTime())
    throw bankRefusal(409, "QUOTE_EXPIRED", "This rate has run out");
  return quote;
}

export function addRates({ app, world }: Api): void {
  app.get(`${BANK}/reference/supported-currencies`, (c) => {
    bankFor(c);
    const codes = Object.keys(PER_DOLLAR);
    return c.json({ currencies: { conversion: { sell_currencies: codes, buy_currencies: codes } } });
  });

  app.get(`${BANK}/fx/quote`, (c) => {
    const { brand } = bankFor(c);
    const { sell_currency: from, buy_currency: to, ...asked } = c.req.query();
    if (!isCurrency(from) || !isCurrency(to) || from === to)
      throw bankRefusal(422, "CURRENCY_PAIR_UNSUPPORTED", "We can't convert between these currencies");
    const side = asked.side === "buy" ? "buy" : "sell";
    const priced = exchange(from, to, side, readMoney(asked.amount, side === "buy" ? to : from).amount);
    // Small sales can round to nothing: 1 minor unit at 0.3 buys 0.
    if (!priced.buy.amount) throw bankRefusal(422, "VALIDATION_FAILED", "This amount is too small to convert");
    const expiresAt = world.now().getTime() + QUOTE_HOLDS;
    const item = {
      quote_id: quotes(world).create({ ...priced, brandId: brand.id, expiresAt }).id,
      sell: toMoney(priced.sell),
      buy: toMoney(priced.buy),
      rate: String(priced.rate),
      mid_rate: String(priced.midRate),
      fee_percent: String(FEE_PERCENT),
      created_at: toIso(world.now()),
      expires_at: toIso(expiresAt),
      settles_on: toApiDay(world.now()),
    };
    return c.json({ item });
  });
}
