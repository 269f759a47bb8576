/*
 * Turns loosely typed wire values into a closed union of commission terms, and reads the rates and
 * currencies back out of that union. parseCommissionTerms picks the shape by kind and leaves
 * nested rates to parseCommissionRate, which reads a percentage text or a list of amounts.
 * Unreadable pieces get a default or are dropped. ratesOf flattens each shape to a list of rates,
 * and currenciesOf builds on that list.
 */
import { numberOr } from "@/kernel/api/fallback-fields";
import { readList, readRecord, readText, toFiniteNumber } from "@/kernel/api/loose-values";
import { record, text, type Infer } from "@/kernel/api/record";

/** A currency's number of fraction digits. */
export const exponent = numberOr(2);

export const CurrencyOption = record({ code: text, exponent });
export type CurrencyOption = Infer<typeof CurrencyOption>;

/**
 * The match is exact, and an unlisted currency gets 2 digits. With no options, even JPY counts as
 * having 2.
 */
export const exponentOf = (options: readonly CurrencyOption[], currency: string): number =>
  options.find(({ code }) => code === currency)?.exponent ?? 2;

/**
 * 150 with exponent 2 means 1.50.
 */
export interface CommissionAmount {
  currency: string;
  amountMinor: number;
  exponent: number;
}

export type RateUnit = "percent" | "amount";
export type CommissionRate = { unit: "percent"; rate: string } | { unit: "amount"; amounts: CommissionAmount[] };

export type CommissionTerms =
  | { kind: "none" }
  | { kind: "percentage"; rate: string }
  | { kind: "flat_per_ticket" | "flat_per_order"; amounts: CommissionAmount[] }
  | { kind: "tiered"; unit: RateUnit; tiers: { fromTicket: number; rate: CommissionRate }[] }
  | {
      kind: "per_ticket_type";
      base: CommissionRate;
      /** A ticket type that no longer exists has no name. */
      ticketTypes: { ticketTypeId: number; ticketTypeName: string | null; rate: CommissionRate }[];
    }
  | { kind: "unknown"; serverKind: string };

/**
 * The text isn't checked for being a number, so "abc" passes through.
 */
const readPercent = (wire: unknown) => readText(readRecord(wire).rate) ?? "0.00";

const readAmounts = (wire: unknown, options: readonly CurrencyOption[]): CommissionAmount[] =>
  readList(readRecord(wire).amounts).flatMap((row) => {
    const currency = readText(readRecord(row).currency);
    const amountMinor = toFiniteNumber(readRecord(row).amount_minor) ?? 0;
    // A row without a currency is dropped, while an unreadable amount stays as 0. The exponent
    // comes from the options, not from the row.
    return currency ? [{ currency, amountMinor, exponent: exponentOf(options, currency) }] : [];
  });

export const parseCommissionRate = (
  wire: unknown,
  options: readonly CurrencyOption[] = [],
  unit = readRecord(wire).unit,
): CommissionRate =>
  unit === "amount" ? { unit, amounts: readAmounts(wire, options) } : { unit: "percent", rate: readPercent(wire) };

export function parseCommissionTerms(
  wireKind: unknown,
  wire: unknown,
  options: readonly CurrencyOption[] = [],
): CommissionTerms {
  // With || an empty kind also counts as "none".
  const kind = readText(wireKind) || "none";
  const terms = readRecord(wire);
  switch (kind) {
    case "none":
      return { kind };
    case "percentage":
      return { kind, rate: readPercent(terms) };
    case "flat_per_ticket":
    case "flat_per_order":
      return { kind, amounts: readAmounts(terms, options) };
    case "tiered": {
      // Tiers share this one unit, so it is passed down and a tier's own unit isn't read.
      const unit = terms.unit === "amount" ? "amount" : "percent";
      const tiers = readList(terms.tiers).map((tier) => ({
        fromTicket: toFiniteNumber(readRecord(tier).from_ticket) ?? 1,
        rate: parseCommissionRate(tier, options, unit),
      }));
      // describeCommissionTerms ends each range just before the next tier's start, so the order
      // matters.
      return { kind, unit, tiers: tiers.toSorted((a, b) => a.fromTicket - b.fromTicket) };
    }
    case "per_ticket_type": {
      const ticketTypes = readList(terms.ticket_types).flatMap((row) => {
        const ticketTypeId = toFiniteNumber(readRecord(row).ticket_type_id);
        // Drops rows with a missing or fractional id, such as 7.5.
        if (ticketTypeId === null || !Number.isInteger(ticketTypeId)) return [];
        const ticketTypeName = readText(readRecord(row).ticket_type_name) ?? null;
        return [{ ticketTypeId, ticketTypeName, rate: parseCommissionRate(row, options) }];
      });
      return { kind, base: parseCommissionRate(terms.base, options), ticketTypes };
    }
    default:
      return { kind: "unknown", serverKind: kind };
  }
}

export function ratesOf(terms: CommissionTerms): CommissionRate[] {
  if ("rate" in terms) return [{ unit: "percent", rate: terms.rate }];
  if ("amounts" in terms) return [{ unit: "amount", amounts: terms.amounts }];
  if ("tiers" in terms) return terms.tiers.map(({ rate }) => rate);
  // The base comes first; describeCommissionTerms counts on that when it slices. "none" and
  // "unknown" have no rates.
  return "base" in terms ? [terms.base, ...terms.ticketTypes.map(({ rate }) => rate)] : [];
}

/** The currencies that the terms have an amount in. */
export function currenciesOf(terms: CommissionTerms): CurrencyOption[] {
  const amounts = ratesOf(terms).flatMap((rate) => (rate.unit === "amount" ? rate.amounts : []));
  // One entry per currency, in order of first appearance: GBP, EUR, GBP gives GBP, EUR.
  return [...new Map(amounts.map((one) => [one.currency, { code: one.currency, exponent: one.exponent }])).values()];
}
