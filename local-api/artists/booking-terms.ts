// What a contract, an offer or an invoice says of a deal, and what a booking takes over from it.
import { toMinor } from "../sales/figures.ts";
import type { ArtistRow } from "./artists.ts";
import { factsIn } from "./paper-reader.ts";

interface Money {
  amount_cents: number;
  currency: string;
}
export type Terms = { fee?: Money | null; deposit?: Money | null; balance?: Money | null } & {
  deposit_due_date?: string | null;
  balance_due_date?: string | null;
  show_date?: string | null;
  set_length?: number | null;
};
export type Term = keyof Terms;

export function termsIn(text: string | null): Terms {
  const terms: Terms = {};
  for (const { entity_type, entity_key, entity_value } of factsIn(text ?? "")) {
    const { amount, currency = "GBP", date } = entity_value as { amount?: number; currency?: string; date?: string };
    if (entity_type === "amount" && /^(fee|deposit|balance)$/.test(entity_key ?? "") && amount !== undefined)
      terms[entity_key as "fee"] ??= { amount_cents: toMinor(amount, currency), currency };
    if (entity_type === "deadline" && /^(deposit|balance)$/.test(entity_key ?? ""))
      terms[`${entity_key as "deposit"}_due_date`] ??= date;
    if (entity_key === "performance_date") terms.show_date ??= date;
  }
  const [, minutes] = /set length:?\s*(\d+)\s*min/i.exec(text ?? "") ?? [];
  return { ...terms, ...(minutes && { set_length: Number(minutes) }) };
}

/**
 * What a booking takes over from such terms. All its amounts are in the currency of its fee: a fee in another one leaves
 * nothing of a deposit that was agreed before, and a deposit in another one means nothing beside the fee.
 */
export function toBooking(terms: Terms, act?: ArtistRow): Partial<ArtistRow> {
  const { fee, deposit, balance, show_date, set_length, ...days } = terms;
  const booked = act?.fee_amount_cents ? (act.fee_currency ?? "GBP") : undefined;
  const fee_currency = fee?.currency ?? booked ?? deposit?.currency ?? balance?.currency;
  const amounts = Object.entries({ fee, deposit, balance }).flatMap(([name, amount]) =>
    amount && amount.currency === fee_currency ? [[`${name}_amount_cents`, amount.amount_cents]] : [],
  );
  return {
    ...(booked && booked !== fee_currency && { deposit_amount_cents: 0, balance_amount_cents: 0 }),
    ...Object.fromEntries(amounts),
    ...(amounts.length > 0 && { fee_currency }),
    ...days,
    ...(show_date && { performance_date: show_date }),
    ...(set_length && { set_duration_minutes: set_length }),
  };
}
