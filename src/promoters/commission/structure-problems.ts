// What is wrong with a structure. The browser and the server name a problem by the same codes and wire paths.
import { exponentOf, type CurrencyOption, type RateUnit } from "./commission-terms";
import { isFlat, KINDS, readScaled, sentTicketTypes, usesAmounts } from "./structure-form";
import type { CommissionRateForm, CommissionStructureForm, CommissionTermsForm } from "./structure-form";

/**
 * The amount is in minor units, so with two digits the limit is 1,000,000.00. The start is a
 * ticket number.
 */
export const LIMITS = { name: 80, currencies: 10, tiers: 10, start: 1_000_000, ticketTypes: 100, amount: 100_000_000 };

export interface CommissionProblem {
  code: string;
  field: string;
  currency?: string;
}

interface Context {
  options: readonly CurrencyOption[];
  scope: "brand" | "event";
}

/**
 * A list rather than a problem or null, so that checks can be spread and flattened together.
 */
const when = (isWrong: boolean, code: string, field: string, currency?: string): CommissionProblem[] =>
  isWrong ? [{ code, field, ...(currency && { currency }) }] : [];

function checkTerms(form: CommissionTermsForm, { options, scope }: Context): CommissionProblem[] {
  const { kind, currencies, tiers, ticketTypes } = form;

  function checkRate({ rate, amounts }: CommissionRateForm, unit: RateUnit, at: string): CommissionProblem[] {
    const hundredths = readScaled(rate, 2);
    // 0 and unreadable text both fail, which leaves 0.01 to 100 percent.
    if (unit === "percent") return when(!hundredths || hundredths > 10_000, "rate_invalid", `${at}.rate`);
    return currencies.flatMap((currency, place) => {
      // Outside the flat kinds a blank amount means that this rate lacks a currency the others
      // use. In a flat kind the blank goes on to amount_invalid.
      if (!isFlat(form) && !amounts[currency]?.trim())
        return when(true, "currencies_inconsistent", `${at}.amounts`, currency);
      const minor = readScaled(amounts[currency], exponentOf(options, currency));
      return when(!minor || minor > LIMITS.amount, "amount_invalid", `${at}.amounts[${place}].amount_minor`, currency);
    });
  }

  /** Amounts are checked only once their currencies are sound. */
  function afterCurrencies(at: string, ofRates: CommissionProblem[]): CommissionProblem[] {
    // A percentage form may still hold currencies from an earlier choice; they aren't checked.
    if (!usesAmounts(form)) return ofRates;
    const problems = [
      ...when(!currencies.length, "amounts_required", at),
      ...currencies.flatMap((currency, place) => {
        const isKnown = options.some(({ code }) => code === currency);
        const code = isKnown ? "currency_duplicate" : "currency_invalid";
        // Only the repeats are marked: EUR, GBP, EUR reports place 2. An unknown currency is
        // reported at each place, as invalid rather than duplicate.
        return when(!isKnown || currencies.indexOf(currency) < place, code, `${at}[${place}].currency`, currency);
      }),
      ...when(currencies.length > LIMITS.currencies, "currencies_too_many", at),
    ];
    // Problems with the currencies hide those of the rates, which depend on them.
    return problems.length ? problems : ofRates;
  }

  if (kind === "percentage") return checkRate(form.rate, "percent", "terms");
  if (isFlat(form)) return afterCurrencies("terms.amounts", checkRate(form.rate, "amount", "terms"));

  if (kind === "tiered") {
    if (tiers.length > LIMITS.tiers) return [{ code: "tiers_too_many", field: "terms.tiers" }];
    if (!tiers.length) return [{ code: "tiers_invalid", field: "terms.tiers" }];
    let last = 0;
    const starts = tiers.flatMap(({ fromTicket }, place) => {
      const start = readScaled(fromTicket, 0);
      // The first tier must start at exactly 1 and each later one above the last readable start.
      // With 1, 5, 5 the third is wrong.
      const isFit = start !== null && start <= LIMITS.start && (place ? start > last : start === 1);
      // An unreadable start leaves the mark where it was, so the next tier isn't blamed for it.
      last = start ?? last;
      return when(!isFit, "tiers_invalid", `terms.tiers[${place}].from_ticket`);
    });
    const rates = tiers.flatMap(({ rate }, place) => checkRate(rate, form.tierUnit, `terms.tiers[${place}]`));
    // The currency list is shared, so its problems are told once, at the first tier. Wrong starts
    // are reported in either case.
    return [...starts, ...afterCurrencies("terms.tiers[0].amounts", rates)];
  }

  if (kind === "per_ticket_type") {
    // Returned before the ticket types are looked at, so a brand gets this one problem alone.
    if (scope === "brand") return [{ code: "per_ticket_type_needs_event", field: "kind" }];
    if (!ticketTypes.length) return [{ code: "ticket_types_required", field: "terms.ticket_types" }];
    if (ticketTypes.length > LIMITS.ticketTypes) return [{ code: "invalid", field: "terms.ticket_types" }];
    const ids = ticketTypes.map(({ ticketTypeId }) => ticketTypeId);
    const twice = ids.flatMap((id, place) =>
      when(ids.indexOf(id) < place, "ticket_type_duplicate", `terms.ticket_types[${place}].ticket_type_id`),
    );
    const rates = [
      ...checkRate(form.base, form.base.unit, "terms.base"),
      ...ticketTypes.flatMap(({ rate }, place) => checkRate(rate, rate.unit, `terms.ticket_types[${place}]`)),
    ];
    return [...twice, ...afterCurrencies("terms.base.amounts", rates)];
  }

  // "none" is among KINDS and passes without a problem; other leftover kinds fail.
  return when(!KINDS.some((known) => known === kind), "kind_invalid", "kind");
}

/**
 * Name and terms are checked together, so that one attempt shows the problems of both. The length
 * is taken after trimming.
 */
export const validateCommissionStructure = ({ name, terms }: CommissionStructureForm, context: Context) => [
  ...when(!name.trim(), "name_required", "name"),
  ...when(name.trim().length > LIMITS.name, "name_too_long", "name"),
  ...checkTerms(terms, context),
];

/**
 * Takes the first index in the path: "terms.tiers[2].amounts[0].amount_minor" gives 2. A path
 * without one gives 0.
 */
const placeIn = (field: string) => Number(/\[(\d+)]/.exec(field)?.[1] ?? 0);

/** The rate that a wire path lies in, with its name in the form. */
function rateAt(form: CommissionTermsForm, field: string): [name: string, rate?: CommissionRateForm] {
  // The place must already be the form's own, which is why inFormOrder rewrites ticket type places
  // first. A place past the end still gets a name, but no rate.
  const place = placeIn(field);
  if (field.startsWith("terms.tiers")) return [`terms.tiers.${place}.rate`, form.tiers[place]?.rate];
  if (field.startsWith("terms.ticket_types")) return [`terms.ticketTypes.${place}.rate`, form.ticketTypes[place]?.rate];
  return field.startsWith("terms.base") ? ["terms.base", form.base] : ["terms.rate", form.rate];
}

function problemCurrency(form: CommissionTermsForm, { code, field }: CommissionProblem): string {
  const sorted = form.currencies.toSorted();
  const place = /amounts\[(\d+)]/.exec(field)?.[1];
  // The place is text here, so "0" passes this test too.
  if (place) return sorted[Number(place)] ?? "";
  const [, rate] = rateAt(form, field);
  // Without a place in the path, the currency is worked out: the first in sent order that this
  // rate leaves blank.
  return (code === "currencies_inconsistent" && sorted.find((currency) => !rate?.amounts[currency]?.trim())) || "";
}

/** The server counts ticket types and currencies in the order in which they were sent, which isn't the form's. */
export function inFormOrder(form: CommissionTermsForm, { code, field: sent }: CommissionProblem): CommissionProblem {
  // If the form lists ids 7 and 3, they are sent as 3 and 7, so ticket_types[0] becomes
  // ticket_types[1]. indexOf compares objects, which works because sorting copies the list but not
  // its rows.
  const field = sent.replace(
    /ticket_types\[(\d+)]/,
    (_, place: string) => `ticket_types[${form.ticketTypes.indexOf(sentTicketTypes(form)[Number(place)]!)}]`,
  );
  return { code, field, currency: problemCurrency(form, { code, field }) };
}

/**
 * Paths that stand for a whole field. One that isn't listed is shown at the kind.
 */
const INPUTS: Partial<Record<string, string>> = {
  name: "name",
  kind: "terms.kind",
  "terms.tiers": "terms.tiers",
  "terms.ticket_types": "terms.ticketTypes",
};

/** The name of the input beside which a problem is shown. */
export function inputOf(form: CommissionTermsForm, { field, currency }: CommissionProblem): string {
  const [rate] = rateAt(form, field);
  // The endings are tested before the general cases, since these paths also lie within a tier or
  // ticket type.
  if (field.endsWith(".from_ticket")) return `terms.tiers.${placeIn(field)}.fromTicket`;
  if (field.endsWith(".ticket_type_id")) return `terms.ticketTypes.${placeIn(field)}.ticketTypeId`;
  if (field.endsWith(".rate")) return `${rate}.rate`;
  if (!field.includes("amounts")) return INPUTS[field] ?? "terms.kind";
  // "terms.tiers[1].amounts[0].amount_minor" in EUR leads to "terms.tiers.1.rate.amounts.EUR". A
  // problem with the currency itself, or without a known one, goes to the currency list.
  return currency && !field.endsWith(".currency") ? `${rate}.amounts.${currency}` : "terms.currencies";
}
