/*
 * Pins how typed text and the bank's decimals become whole minor units, and which currencies a
 * country gets. Input that is no amount is expected as null, so that it can't pass for zero.
 */
import { expect, test } from "vitest";
import { parseBankingAmount, readMoney } from "./amounts";
import { currenciesForCountry } from "../currencies";

// Yen has no decimals, so 100 stays 100 and "100.5" is refused, as is a third decimal in pounds. A
// typed zero is null as well.
test.each([
  ["250", "GBP", "en-GB", 25_000],
  ["£1,000.50", "GBP", "en-GB", 100_050],
  ["1.000,50 EUR", "EUR", "de", 100_050],
  ["１００", "JPY", "ja", 100],
  ["100.5", "JPY", "en-GB", null],
  ["10.005", "GBP", "en-GB", null],
  ["0.00", "GBP", "en-GB", null],
  ["5k", "GBP", "en-GB", null],
  ["€5", "GBP", "en-GB", null],
  ["-5", "GBP", "en-GB", null],
  ["1e3", "GBP", "en-GB", null],
])("%s typed as %s in %s is %s", (typed, currency, locale, minor) => {
  expect(parseBankingAmount(typed, currency, locale)).toBe(minor);
});

// Unlike typed text, the bank's amounts may be zero or negative.
test.each([
  ["19.99", "gbp", { amount: 1999, currency: "GBP" }],
  [-0.1, "EUR", { amount: -10, currency: "EUR" }],
  ["0", "JPY", { amount: 0, currency: "JPY" }],
  [null, "GBP", null],
  ["5", undefined, null],
])("the bank's %s %s is %o", (decimal, currency, money) => expect(readMoney(decimal, currency)).toEqual(money));

test.each([
  ["uk", ["GBP"]],
  ["gb", ["GBP"]],
  ["EU", ["EUR"]],
  ["AQ", []],
  ["", ["USD"]],
])("the currencies of %s", (country, codes) => expect(currenciesForCountry(country)).toEqual(codes));
