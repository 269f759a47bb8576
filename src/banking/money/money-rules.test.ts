/*
 * Pins down the pure rules behind the money screens, with no rendering and no network: which
 * statement ranges are allowed, what a country offers, when two exchange quotes count as one rate,
 * and what a payment link draft must satisfy. Tables set an input beside its expected outcome. The
 * current day is passed in as an argument, so no result depends on the clock. The link tests share
 * one valid draft and spread a change over it.
 */
import { expect, test } from "vitest";
import { currenciesForGlobalAccountCountry, transferMethodsFor } from "./accounts/account-countries";
import { isSameRate } from "./exchange";
import {
  buildPaymentLinkBody,
  newLinkDraft,
  validatePaymentLinkDraft,
  type PaymentLinkDraft,
} from "./links/link-draft";
import { rangeProblem } from "./statements/statement-request";

// Today is 2027-03-10 in each row. A range may end today but not tomorrow, may be a single day,
// and may run up to the day before its first anniversary: starting 2026-03-01, 2027-02-28 passes
// and 2027-03-01 is too long.
test.each([
  ["2026-03-01", "2027-02-28", undefined],
  ["2027-03-10", "2027-03-10", undefined],
  ["2026-03-01", "2027-03-01", "rangeTooLong"],
  ["2027-03-02", "2027-03-01", "rangeOrder"],
  ["2027-03-01", "2027-03-11", "rangeFuture"],
  ["2027-03-01", undefined, "rangeRequired"],
])("a statement from %s to %s: %s", (from, to, problem) =>
  expect(rangeProblem({ from, to }, "2027-03-10")).toBe(problem),
);

test("a country offers its local currencies first, each by its own methods", () => {
  expect(currenciesForGlobalAccountCountry("HK").join(" ")).toBe("CNY EUR HKD USD AUD CAD CHF GBP JPY NZD SGD");
  expect(currenciesForGlobalAccountCountry("FR")).toEqual([]);
  expect(transferMethodsFor("HK", "USD")).toEqual(["LOCAL", "SWIFT"]);
  expect(transferMethodsFor("DK", "USD")).toEqual(["SWIFT"]);
  expect(transferMethodsFor("DK", "EUR")).toEqual(["LOCAL"]);
});

test.each([
  [{}, true],
  [{ expiresAt: "2027-03-10T09:02:00Z" }, false],
  [{ buy: { amount: 113, currency: "EUR" } }, false],
  [{ rate: 1.12 }, false],
])("a rate without an id, then with %j, is the same: %s", (change, isSame) => {
  const [sell, buy] = [
    { amount: 100, currency: "GBP" },
    { amount: 114, currency: "EUR" },
  ];
  const days = { createdAt: "", settlesOn: "", expiresAt: "2027-03-10T09:01:00Z" };
  // The second quote is this one with the row's change spread over it, so that one field decides
  // the outcome.
  const quote = { quoteId: "", sell, buy, rate: null, midRate: null, feePercent: null, ...days };
  expect(isSameRate(quote, { ...quote, ...change })).toBe(isSame);
});

const draft = { ...newLinkDraft("GBP"), title: " Deposit ", amount: "25" };
const choosing = (count: number) => ({
  amountMode: "payerChooses" as const,
  supportedCurrencies: Array<string>(count).fill("EUR"),
});

// Today is 10 March 2027 at 15:00 local time, as month 2 is March. An expiry today still passes
// although the day has begun, and 2028-03-10 is the last day allowed. The currency limit counts
// entries, not distinct codes: ten times EUR passes, eleven fails.
test.each<[Partial<PaymentLinkDraft>, object]>([
  [{ title: "  " }, { title: "titleRequired" }],
  [{ amount: "100.5", currency: "JPY" }, { amount: "amountInvalid" }],
  [{ amount: "", ...choosing(10) }, {}],
  [choosing(11), { supportedCurrencies: "currenciesTooMany" }],
  [{ expiry: "onDate", expiresOn: "2027-03-10" }, {}],
  [{ expiry: "onDate", expiresOn: "2028-03-10" }, {}],
  [{ expiry: "onDate", expiresOn: "2027-03-09" }, { expiresOn: "expiryInvalid" }],
  [{ expiry: "onDate", expiresOn: "2028-03-11" }, { expiresOn: "expiryInvalid" }],
  [{ expiry: "onDate" }, { expiresOn: "expiryInvalid" }],
])("a link with %j has the problems %j", (change, problems) =>
  expect(validatePaymentLinkDraft({ ...draft, ...change }, new Date(2027, 2, 10, 15))).toEqual(problems),
);

// The shared draft still holds the amount 25, so this shows that the mode, not an empty field,
// keeps it out of the body.
test("a link whose payer chooses is sent without an amount", () =>
  expect(buildPaymentLinkBody({ ...draft, ...choosing(1) })).toEqual({
    title: "Deposit",
    supported_currencies: ["EUR"],
    reusable: false,
  }));
