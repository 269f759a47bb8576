// Each brand's one record of its money. Every balance, list of activity and statement is read from it.
import { toMoneyText } from "../sales/figures.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";
import { SEEDED } from "./account.ts";
import { totalsByCurrency, type Money } from "./money.ts";
import { seededEntries } from "./seed-history.ts";
import { bankRefusal } from "./wire.ts";

/** `amount` is what the balance changes by: negative for money out, and with the fee. */
export interface Entry extends Money {
  type: "deposit" | "payment" | "conversion" | "card" | "fee" | "refund" | "adjustment" | "other";
  /** Who paid or was paid, or else what happened. */
  description: string;
  fee?: number;
  /** The payment, conversion, card payment or the like that caused it. */
  sourceId?: string;
  eventId?: string;
}

export interface Movement extends Entry {
  id: string;
  at: number;
  balanceAfter: number;
}

interface Ledger {
  id: string;
  movements: Movement[];
  balances: Map<string, number>;
}

const ledgers = table<Ledger>();

function write({ id, movements, balances }: Ledger, entry: Entry, at: number): Movement {
  const balanceAfter = (balances.get(entry.currency) ?? 0) + entry.amount;
  const movement = { ...entry, id: `mov_${id}_${movements.length + 1}`, at, balanceAfter };
  balances.set(entry.currency, balanceAfter);
  movements.push(movement);
  return movement;
}

function ledgerOf(world: World, brandId: string): Ledger {
  const known = ledgers(world).find(brandId);
  if (known) return known;
  const balances = new Map([[world.brands.find(brandId)?.currency ?? "USD", 0]]);
  const ledger = ledgers(world).add({ id: brandId, movements: [], balances });
  if (brandId === SEEDED.brandId) for (const entry of seededEntries(world)) write(ledger, entry, entry.at);
  return ledger;
}

/** Oldest first. */
export const movementsOf = (world: World, brandId: string): readonly Movement[] => ledgerOf(world, brandId).movements;

/** The brand's own currency first. */
export const balancesOf = (world: World, brandId: string): Money[] =>
  [...ledgerOf(world, brandId).balances].map(([currency, amount]) => ({ amount, currency }));

export const balanceOf = (world: World, brandId: string, currency: string): number =>
  ledgerOf(world, brandId).balances.get(currency) ?? 0;

/** Refuses unless the balances cover all of these costs together. */
export function checkFunds(world: World, brandId: string, costs: readonly Money[]): void {
  for (const { amount, currency } of totalsByCurrency(costs)) {
    const held = balanceOf(world, brandId, currency);
    if (amount > held)
      throw bankRefusal(
        422,
        "INSUFFICIENT_FUNDS",
        `Your ${currency} balance holds only ${toMoneyText(held, currency)}`,
      );
  }
}

type DepositListener = (brandId: string, deposit: Movement) => void;

const depositListeners = table<{ id: string; listener: DepositListener }>();

/** Has `listener` told of each deposit from now on. A second one of the same name replaces the first. */
export const onDeposit = (world: World, name: string, listener: DepositListener): void =>
  void depositListeners(world).add({ id: name, listener });

/** Moves money now: all of the entries, or none where a balance would go below zero. */
export function post(world: World, brandId: string, ...entries: Entry[]): Movement[] {
  if (!entries.every(({ amount }) => Number.isSafeInteger(amount))) throw new Error("Amounts are whole minor units.");
  const costs = entries.map(({ amount, currency }) => ({ amount: -amount, currency }));
  checkFunds(world, brandId, costs);
  const made = entries.map((entry) => write(ledgerOf(world, brandId), entry, world.now().getTime()));
  for (const deposit of made.filter(({ type }) => type === "deposit"))
    for (const { listener } of depositListeners(world).all()) listener(brandId, deposit);
  return made;
}
