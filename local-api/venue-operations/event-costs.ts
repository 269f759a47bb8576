// What an event costs, as its own budget adds it up.
import { artists } from "../artists/artists.ts";
import { payablesAt } from "../artists/payables.ts";
import { groupBy, sum } from "../rows.ts";
import { convert, mainCurrencyOf } from "../sales/figures.ts";
import { accessibilityProvisions } from "../site/accessibility.ts";
import { budgetAt } from "../workspace/budget.ts";
import type { World } from "../world.ts";

/** The acts' section of the budget. */
const ACTS = "talent";

/**
 * One sum in its own currency. Sums in different currencies are never added together without
 * convert.
 */
interface Amount {
  /** The key of its section; "" for what has none. */
  key: string;
  cents: number;
  currency: string;
}

/**
 * An act with a payable of one of these kinds has agreed terms, and payable_id is then the id of
 * the act.
 */
const FEE_PARTS = /^(deposit|balance|fee)$/;
/** No section of the budget says that it is for them. */
const isUnassigned = ({ payable_kind }: { payable_kind: string }) =>
  /^(purchase_order|vendor_quote|bank_payment)$/.test(payable_kind);

/**
 * Collects budget lines, agreed fees, fees still asked for and accessibility costs, then adds what
 * the estimates hold beyond them. The event has to exist, since its currency stands in wherever an
 * item names none.
 */
function plannedAt(world: World, eventId: string): Amount[] {
  const currency = mainCurrencyOf(world.events.find(eventId)!);
  const { sections } = budgetAt(world, eventId);
  const agreed = payablesAt(world, eventId).filter((owed) => !isUnassigned(owed));
  // Keeps an act from counting twice, once with its agreed fee and once with the fee it asked for.
  const hasTerms = new Set(
    agreed.filter(({ payable_kind }) => FEE_PARTS.test(payable_kind)).map(({ payable_id }) => payable_id),
  );
  const lines: Amount[] = [
    ...sections.flatMap(({ key, plan_items }) =>
      plan_items
        .filter(({ type }) => type === "expense")
        .map((item) => ({ key, cents: item.amount_cents ?? 0, currency: item.currency ?? currency })),
    ),
    ...agreed.map((owed) => ({ key: ACTS, cents: owed.total_cents, currency: owed.currency })),
    // What is asked for, until a deal is agreed.
    ...artists(world)
      .all((act) => act.eventId === eventId && !hasTerms.has(Number(act.id)))
      .map((act) => ({ key: ACTS, cents: act.fee_amount_cents, currency: act.fee_currency ?? currency })),
    ...accessibilityProvisions(world)
      .all(({ eventId: at, status }) => at === eventId && status !== "cancelled")
      .map(({ cost_cents, cost_currency }) => ({
        key: "accessibility",
        cents: cost_cents ?? 0,
        currency: cost_currency ?? currency,
      })),
  ];
  // An estimate covers the lines of its section and is not added on top. With 100,000 estimated
  // and 70,000 in lines, 30,000 is added; with 120,000 in lines, nothing is. All lines have to be
  // collected before this step.
  const beyondLines = sections.flatMap(({ key, type, estimate }) => {
    if (!estimate || type !== "expense") return [];
    const to = estimate.currency ?? currency;
    const own = lines.filter((line) => line.key === key);
    const cents = estimate.amount_cents! - sum(own, (line) => convert(line.cents, line.currency, to));
    return cents > 0 ? [{ key, cents, currency: to }] : [];
  });
  return [...lines, ...beyondLines];
}

function paidAt(world: World, eventId: string): Amount[] {
  const recorded = budgetAt(world, eventId)
    .sections.filter(({ type }) => type === "expense")
    .flatMap(({ key, actual_items }) =>
      actual_items.map(({ amount_cents: cents, currency }) => ({ key, cents, currency })),
    );
  // Payments on orders, quotes and bank payments count here without a section, though plannedAt
  // leaves those payables out. Reversed payments do not count.
  const paid = payablesAt(world, eventId).flatMap((owed) =>
    owed.payments
      .filter(({ reversed_reason }) => !reversed_reason)
      .map(({ amount_cents: cents, currency }) => ({ key: isUnassigned(owed) ? "" : ACTS, cents, currency })),
  );
  return [...recorded, ...paid];
}

/** What is planned and what was paid, for each section and currency. */
export function costsOf(world: World, eventId: string) {
  const labels = new Map(budgetAt(world, eventId).sections.map(({ key, label }) => [key, label]));
  // Both lists get the same shape, with zero on the side that they say nothing about, so that one
  // grouping can add them up. Amounts of zero or less are dropped and make no row.
  const all = [
    ...plannedAt(world, eventId).map((amount) => ({ ...amount, planned: amount.cents, recorded: 0 })),
    ...paidAt(world, eventId).map((amount) => ({ ...amount, planned: 0, recorded: amount.cents })),
  ].filter(({ cents }) => cents > 0);
  // The currency is part of the group, so a section with costs in pounds and euros gives two rows.
  return [...groupBy(all, ({ key, currency }) => `${key} ${currency}`)].map(([, own]) => {
    const { key, currency } = own[0]!;
    return {
      section: labels.get(key) ?? "Unassigned",
      currency,
      planned: sum(own, ({ planned }) => planned),
      recorded: sum(own, ({ recorded }) => recorded),
    };
  });
}
