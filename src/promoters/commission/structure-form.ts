// The structure editor's values, and how they become terms. Rates and amounts are held as plain decimal text.
import { currenciesOf, exponentOf } from "./commission-terms";
import type { CommissionRate, CommissionTerms, CurrencyOption, RateUnit } from "./commission-terms";

/**
 * "unknown" is left out on purpose of this list of choices, so checkTerms reports it as
 * kind_invalid.
 */
export const KINDS = ["percentage", "flat_per_ticket", "flat_per_order", "tiered", "per_ticket_type", "none"] as const;

export interface CommissionRateForm {
  unit: RateUnit;
  rate: string;
  /** In major units, by currency. */
  amounts: Record<string, string>;
}

/** Every field is there whatever the kind, so that trying another kind loses nothing. */
export interface CommissionTermsForm {
  /**
   * Plain text rather than one of KINDS; checkTerms is what turns away other values.
   */
  kind: string;
  /**
   * One list for all the rates in the form. An amount typed for a currency that is no longer
   * listed stays in its rate but isn't sent.
   */
  currencies: string[];
  rate: CommissionRateForm;
  tierUnit: RateUnit;
  tiers: { fromTicket: string; rate: CommissionRateForm }[];
  base: CommissionRateForm;
  ticketTypes: { ticketTypeId: number; ticketTypeName: string | null; rate: CommissionRateForm }[];
}

export interface CommissionStructureForm {
  name: string;
  terms: CommissionTermsForm;
}

/**
 * The same object is put into several fields of a blank form, so replace it with a copy and never
 * change it in place.
 */
export const BLANK_RATE: CommissionRateForm = { unit: "percent", rate: "", amounts: {} };

/** "12.5" with two digits is 1250; a text with more decimals, or that is no number, is null. */
export function readScaled(typed: string | undefined, digits: number): number | null {
  // The lookahead wants a digit or a dot followed by one: ".5" and "5." fit, while "", "." and
  // "-5" don't. No match leaves whole undefined.
  const [, whole, fraction = ""] = /^(?=\.?\d)(\d{0,12})(?:\.(\d*))?$/.exec(typed?.trim() ?? "") ?? [];
  // Joining the digits as text avoids rounding errors: 1.15 * 100 is 114.99999999999999, but "1" +
  // "15" is 115. Trailing zeros count as decimals, so "5.000" with two digits is null.
  return whole === undefined || fraction.length > digits ? null : Number(whole + fraction.padEnd(digits, "0"));
}

const rateToForm = (rate: CommissionRate): CommissionRateForm =>
  rate.unit === "percent"
    ? { ...BLANK_RATE, rate: rate.rate }
    : {
        ...BLANK_RATE,
        unit: "amount",
        amounts: Object.fromEntries(
          rate.amounts.map((one) => [one.currency, (one.amountMinor / 10 ** one.exponent).toFixed(one.exponent)]),
        ),
      };

export const blankTermsForm = (currencies: string[], kind = "percentage"): CommissionTermsForm => ({
  kind,
  currencies,
  rate: BLANK_RATE,
  tierUnit: "percent",
  tiers: [{ fromTicket: "1", rate: BLANK_RATE }],
  base: BLANK_RATE,
  ticketTypes: [],
});

export function commissionTermsToForm(terms: CommissionTerms, usualCurrencies: string[]): CommissionTermsForm {
  // Terms of an unfamiliar kind can't be edited, so the form starts as a blank percentage.
  if (terms.kind === "unknown") return blankTermsForm(usualCurrencies);
  const used = currenciesOf(terms).map(({ code }) => code);
  // Currencies already in the terms win. The usual ones fill in where the terms hold no amounts.
  const form = blankTermsForm(used.length ? used : usualCurrencies, terms.kind);
  switch (terms.kind) {
    case "none":
      return form;
    case "percentage":
      return { ...form, rate: rateToForm({ unit: "percent", rate: terms.rate }) };
    case "tiered": {
      const tiers = terms.tiers.map((tier) => ({ fromTicket: String(tier.fromTicket), rate: rateToForm(tier.rate) }));
      return { ...form, tierUnit: terms.unit, tiers };
    }
    case "per_ticket_type": {
      const ticketTypes = terms.ticketTypes.map((row) => ({ ...row, rate: rateToForm(row.rate) }));
      return { ...form, base: rateToForm(terms.base), ticketTypes };
    }
    // Just the two flat kinds are left here.
    default:
      return { ...form, rate: rateToForm({ unit: "amount", amounts: terms.amounts }) };
  }
}

export const isFlat = ({ kind }: CommissionTermsForm): boolean =>
  kind === "flat_per_ticket" || kind === "flat_per_order";

/**
 * Looks at the units in use, not at what was typed, so amounts left over from another kind don't
 * count. For ticket types, one rate in amounts is enough.
 */
export const usesAmounts = (form: CommissionTermsForm): boolean =>
  isFlat(form) ||
  (form.kind === "tiered" && form.tierUnit === "amount") ||
  (form.kind === "per_ticket_type" &&
    [form.base, ...form.ticketTypes.map(({ rate }) => rate)].some(({ unit }) => unit === "amount"));

/** In the order in which they are sent. */
export const sentTicketTypes = (form: CommissionTermsForm) =>
  form.ticketTypes.toSorted((a, b) => a.ticketTypeId - b.ticketTypeId);

export function serializeCommissionTerms(form: CommissionTermsForm, options: readonly CurrencyOption[]): object {
  function written({ rate, amounts }: CommissionRateForm, unit: RateUnit) {
    if (unit === "percent") {
      const hundredths = readScaled(rate, 2);
      // "12.50" is sent as "12.5". Text that can't be read goes as typed, only trimmed.
      return { rate: hundredths === null ? rate.trim() : String(hundredths / 100) };
    }
    const minorOf = (currency: string) => readScaled(amounts[currency], exponentOf(options, currency));
    // Sorted by code, and problemCurrency sorts the same way to find a currency by its place, so
    // change both together. An unreadable amount is sent as null.
    return { amounts: form.currencies.toSorted().map((currency) => ({ currency, amount_minor: minorOf(currency) })) };
  }
  // For the base and ticket types, which each choose their own unit. Tiers send theirs once, above
  // the list.
  const withUnit = (rate: CommissionRateForm) => ({ unit: rate.unit, ...written(rate, rate.unit) });

  if (form.kind === "percentage") return written(form.rate, "percent");
  if (isFlat(form)) return written(form.rate, "amount");
  if (form.kind === "tiered")
    return {
      unit: form.tierUnit,
      tiers: form.tiers.map((tier) => ({
        from_ticket: readScaled(tier.fromTicket, 0),
        ...written(tier.rate, form.tierUnit),
      })),
    };
  // "none" has nothing to send beyond its kind.
  if (form.kind !== "per_ticket_type") return {};
  return {
    base: withUnit(form.base),
    ticket_types: sentTicketTypes(form).map((row) => ({ ticket_type_id: row.ticketTypeId, ...withUnit(row.rate) })),
  };
}

const EXAMPLE_PRICE = 25;
export const EXAMPLE_TICKETS = 4;

/** What a promoter would earn; nothing while the rate can't be read. */
export function commissionExample(form: CommissionTermsForm, options: readonly CurrencyOption[], fallback: string) {
  // The example uses the first currency alone, or the fallback when none is listed.
  const currency = form.currencies[0] ?? fallback;
  const exponent = exponentOf(options, currency);
  const priceMinor = EXAMPLE_PRICE * 10 ** exponent;
  const example = (key: string, amountMinor: number | null) =>
    amountMinor === null ? undefined : { key, currency, exponent, priceMinor, amountMinor };
  function share(key: string, rate?: CommissionRateForm) {
    const hundredths = readScaled(rate?.rate, 2);
    // Whole-number arithmetic that rounds halves up. 12.5% of 25.00 is (2500 * 1250 + 5000) /
    // 10000 = 313, so 3.13. A rate of 0 stays an example of 0, while null gives none.
    return example(key, hundredths && Number((BigInt(priceMinor) * BigInt(hundredths) + 5000n) / 10_000n));
  }
  const flat = (key: string, rate?: CommissionRateForm, times = 1) =>
    example(key, (readScaled(rate?.amounts[currency], exponent) ?? 0) * times || null);

  switch (form.kind) {
    case "percentage":
      return share("examplePercent", form.rate);
    case "flat_per_ticket":
      return flat("examplePerTicket", form.rate, EXAMPLE_TICKETS);
    case "flat_per_order":
      return flat("examplePerOrder", form.rate);
    case "tiered": {
      // Just the first tier is shown, for a single ticket.
      const first = form.tiers[0]?.rate;
      return form.tierUnit === "percent" ? share("exampleTiered", first) : flat("exampleTieredAmount", first);
    }
    case "per_ticket_type":
      return form.base.unit === "percent"
        ? share("examplePercent", form.base)
        : flat("examplePerTicket", form.base, EXAMPLE_TICKETS);
    default:
      return undefined;
  }
}
