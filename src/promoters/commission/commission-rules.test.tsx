/*
 * Checks the commission rules that need no screen: validation, the placing of problems on inputs,
 * the reading and writing of terms, the worked example, the change request and the failure codes.
 * Small builders at the top start from blank terms and replace only what a case is about. The
 * functions are called directly with plain values, and nothing is mocked. Most tests are tables,
 * so a new rule usually needs just another row.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { buildCommissionChangeRequest } from "../commission-choice";
import { parsePayoutFailure, parsePromoterCommissionError } from "./commission-failures";
import { commissionTotals } from "./commission-records";
import { parseCommissionTerms } from "./commission-terms";
import { BLANK_RATE, blankTermsForm, commissionExample, commissionTermsToForm } from "./structure-form";
import { serializeCommissionTerms, type CommissionRateForm, type CommissionTermsForm } from "./structure-form";
import { inFormOrder, inputOf, validateCommissionStructure } from "./structure-problems";

/**
 * JPY has exponent 0, which is why half a yen is refused below. XXX isn't listed and so stands for
 * an unknown currency.
 */
const options = [
  { code: "GBP", exponent: 2 },
  { code: "EUR", exponent: 2 },
  { code: "JPY", exponent: 0 },
];
const percent = (rate: string): CommissionRateForm => ({ ...BLANK_RATE, rate });
/**
 * Amounts are texts in major units, as typed, so "1" is one pound and not one penny.
 */
const flat = (amounts: Record<string, string>): CommissionRateForm => ({ ...BLANK_RATE, unit: "amount", amounts });
/**
 * GBP is the only currency unless `more` names others; it is spread last, so its values win over
 * the blank ones.
 */
const form = (kind: string, more: Partial<CommissionTermsForm> = {}) => ({ ...blankTermsForm(["GBP"], kind), ...more });
/**
 * Pairs starts and rates by place, so a `rates` argument needs one rate for each start. Left out,
 * every tier gets 5 percent.
 */
const tiers = (starts: string[], rates = starts.map(() => percent("5"))) =>
  starts.map((fromTicket, place) => ({ fromTicket, rate: rates[place]! }));
const types = (...ids: number[]) => ids.map((id) => ({ ticketTypeId: id, ticketTypeName: "", rate: percent("5") }));

// prettier-ignore
test.each<[string, CommissionTermsForm, string[]]>([
  ["a rate that can't be read", form("percentage", { rate: percent("NaN") }), ["rate_invalid terms.rate.rate"]],
  ["a rate above 100", form("percentage", { rate: percent("100.01") }), ["rate_invalid terms.rate.rate"]],
  ["starts 1, 5, 5", form("tiered", { tiers: tiers(["1", "5", "5"]) }), ["tiers_invalid terms.tiers.2.fromTicket"]],
  ["starts 2, 5", form("tiered", { tiers: tiers(["2", "5"]) }), ["tiers_invalid terms.tiers.0.fromTicket"]],
  ["a blank flat amount", form("flat_per_order"), ["amount_invalid terms.rate.amounts.GBP"]],
  ["half a yen", form("flat_per_ticket", { currencies: ["JPY"], rate: flat({ JPY: "0.5" }) }), ["amount_invalid terms.rate.amounts.JPY"]],
  ["bad currencies, before their amounts", form("flat_per_ticket", { currencies: ["EUR", "XXX", "EUR"] }), ["currency_invalid terms.currencies", "currency_duplicate terms.currencies"]],
  ["a blank amount in the second tier", form("tiered", { tierUnit: "amount", tiers: tiers(["1", "9"], [flat({ GBP: "1" }), flat({})]) }), ["currencies_inconsistent terms.tiers.1.rate.amounts.GBP"]],
  ["a ticket type twice", form("per_ticket_type", { base: percent("5"), ticketTypes: types(7, 7) }), ["ticket_type_duplicate terms.ticketTypes.1.ticketTypeId"]],
  ["an unknown kind", form("bonus"), ["kind_invalid terms.kind"]],
])("%s", (_, terms, expected) => {
  const problems = validateCommissionStructure({ name: "Reps", terms }, { options, scope: "event" });
  // Compares the full list in order, so an additional problem fails the case too. With starts 1,
  // 5, 5 the third isn't above the second and place 2 is reported; with 2, 5 the first isn't
  // ticket 1, so place 0 is.
  expect(problems.map((problem) => `${problem.code} ${inputOf(terms, problem)}`)).toEqual(expected);
});

test.each([
  ["amount_invalid", "terms.ticket_types[0].amounts[1].amount_minor", "terms.ticketTypes.1.rate.amounts.GBP"],
  ["ticket_type_invalid", "terms.ticket_types[1].ticket_type_id", "terms.ticketTypes.0.ticketTypeId"],
  ["currencies_inconsistent", "terms.base.amounts", "terms.base.amounts.GBP"],
])("the server's %s at %s, counted in the order sent, is shown at %s", (code, field, input) => {
  // The form's order differs from the order sent, where ticket types go by id and amounts by
  // currency code. Types 9, 4 are sent as 4, 9, so the server's index 0 is place 1 in the form.
  // Likewise `amounts[1]` is GBP, as EUR is sent first. The third case names no currency, and GBP
  // is found because the base has only a EUR amount.
  const terms = form("per_ticket_type", {
    currencies: ["GBP", "EUR"],
    base: flat({ EUR: "1" }),
    ticketTypes: types(9, 4),
  });
  expect(inputOf(terms, inFormOrder(terms, { code, field }))).toBe(input);
});

/**
 * In minor units: 115 is 1.15 pounds, but 300 is 300 yen, so the round trip has to use each
 * currency's own exponent in both directions.
 */
const amounts = [
  { currency: "GBP", amount_minor: 115 },
  { currency: "JPY", amount_minor: 300 },
];
test.each([
  ["percentage", { rate: "12.55" }],
  ["flat_per_order", { amounts }],
  ["tiered", { unit: "amount", tiers: [1, 11].map((from_ticket) => ({ from_ticket, amounts })) }],
  [
    "per_ticket_type",
    { base: { unit: "percent", rate: "8" }, ticket_types: [{ ticket_type_id: 4, unit: "amount", amounts }] },
  ],
])("%s terms that are opened and saved stay as they were", (kind, wire) => {
  // EUR is passed as well, though none of the documents has a EUR amount. The comparison below
  // would fail if saving added one.
  const opened = commissionTermsToForm(parseCommissionTerms(kind, wire, options), ["EUR"]);
  expect(serializeCommissionTerms(opened, options)).toEqual(wire);
});

test("odd documents are read with their fallbacks", () => {
  // The second tier has no start and is read as starting at 1. It then comes first, which shows
  // that tiers are sorted by their start.
  expect(parseCommissionTerms("tiered", { tiers: [{ from_ticket: 11 }, {}] })).toMatchObject({
    tiers: [{ fromTicket: 1 }, { fromTicket: 11 }],
  });
  // A kind that isn't known is kept by name and doesn't throw, even with null for the terms.
  expect(parseCommissionTerms("bonus", null)).toEqual({ kind: "unknown", serverKind: "bonus" });
  // The empty entry drops out for want of a currency. The other gets exponent 2 by default and the
  // balance 900 − 200 + 50 = 750.
  const totals = [{}, { currency: "GBP", earned_minor: 900, reversed_minor: 200, adjusted_minor: 50 }];
  expect(parse(commissionTotals, totals)).toMatchObject([{ exponent: 2, balanceMinor: 750 }]);
});

test("the example rounds halves up, and needs a rate", () => {
  // The results are in pence. 12.5 percent of 2500 is 312.5 and becomes 313. A flat 1.15 gives
  // 460, four times 115; in floating point 1.15 × 100 falls just short of 115, so cutting off the
  // fraction would give 456. Without tiers there is no rate and so no example.
  const earned = (terms: CommissionTermsForm) => commissionExample(terms, options, "GBP")?.amountMinor;
  expect(earned(form("percentage", { rate: percent("12.5") }))).toBe(313);
  expect(earned(form("flat_per_ticket", { rate: flat({ GBP: "1.15" }) }))).toBe(460);
  expect(earned(form("tiered", { tiers: [] }))).toBeUndefined();
});

test("a change names each person once, with their first version", () => {
  // The version is the place in the list, so person 7 occurs with versions 0 and 2. The expected 0
  // shows that the first occurrence counts.
  const people = ["7", "8", "7"].map((customerId, version) => ({
    customerId,
    name: "",
    own: { mode: "default", structure: null, version },
  }));
  expect(buildCommissionChangeRequest(people, "structure:3")).toEqual({
    customer_ids: [7, 8],
    mode: "structure",
    structure_id: 3,
    expected_versions: { 7: 0, 8: 1 },
  });
});

// The last two columns are the codes for commission and for payouts. In the first row commission
// turns any 409 into a conflict, while payouts neither list the code nor have a fallback for 409.
// The second row shows that a code can also arrive under `error`.
test.each([
  [409, { code: "structure_is_default" }, "version_conflict", null],
  [422, { error: "structure_is_default" }, "structure_is_default", "invalid"],
  [404, { error: "statement_not_found" }, null, "statement_not_found"],
  [403, undefined, "forbidden", "forbidden"],
  [429, {}, null, "rate_limited"],
])("status %i with %j", (status, data, ofCommission, ofPayouts) => {
  const failure = { response: { status, data } };
  expect([parsePromoterCommissionError(failure).code, parsePayoutFailure(failure).code]).toEqual([
    ofCommission,
    ofPayouts,
  ]);
});
