/*
 * Checks amounts in both directions: major and minor units written for a locale, and typed text
 * read back into whole minor units. The two sides meet in the last test, which writes amounts in
 * each supported language and expects the parser to return the same number. Text that cannot be
 * read as an amount gives null from the parser and "-" from formatCurrency.
 */
import { describe, expect, test } from "vitest";
import { SUPPORTED_LANGUAGES } from "@/i18n/languages";
import { currencyFractionDigits } from "@/kit/values/currency-digits";
import { localeSeparators } from "@/kit/values/typed-figure";
import { currencySymbol, toFractionDigits } from "./currencies";
import { formatCurrency, formatMinorCurrency, toMajorUnits } from "./money";
import { formatMinorForInput, parseAmountToMinor } from "./typed-amount";

describe("amounts in major units", () => {
  // The first amount has more digits than a double can hold, so it passes only where the number
  // formatter keeps the digits of a text; elsewhere formatCurrency returns the plain number and
  // code. A malformed locale or currency code makes the formatter throw and ends in that same
  // plain form. "12." and "1e5" are refused because only plain decimal notation counts as an
  // amount.
  test.each([
    ["12345678901234567.89", "USD", "en-US", "$12,345,678,901,234,567.89"],
    [" -12.5 ", "EUR", "en-GB", "-€12.50"],
    [".5", "usd", "en-US", "$0.50"],
    [1234.5, "KWD", "en-GB", "KWD\u00a01,234.500"],
    [50000, "IDR", "id", "Rp\u00a050.000,00"],
    [1234.5, "EUR", "nowhere-at-all", "1234.5 EUR"],
    [1234.5, "EURO", "en-GB", "1234.5 EURO"],
    ["12.", "USD", "en-US", "-"],
    ["1e5", "USD", "en-US", "-"],
    ["1,5", "USD", "en-US", "-"],
    ["", "USD", "en-US", "-"],
    [Infinity, "USD", "en-US", "-"],
    [null, "USD", "en-US", "-"],
  ])("%s %s in %s is %s", (amount, currency, locale, text) =>
    expect(formatCurrency(amount, currency, {}, locale)).toBe(text),
  );

  // The currency in the options wins over the argument. A caller's digit option also switches off
  // the currency's own digits: a minimum of 2 beside a maximum of 0 would throw and give "3 GBP".
  test("options come on top", () =>
    expect(formatCurrency(3, "USD", { currency: "GBP", maximumFractionDigits: 0 }, "en-GB")).toBe("£3"));
});

// Half a unit rounds away from zero, so -50 cents are -$1. Given digits replace the currency's
// own: 5000 with 3 digits is 5000 / 1000, or $5. The malformed code DOLLAR counts with two digits
// and is written plainly.
test.each([
  [123456, "USD", "en-US", undefined, "$1,235"],
  [-50, "USD", "en-US", undefined, "-$1"],
  [5, "JPY", "en-US", undefined, "¥5"],
  [5000, "KWD", "en-US", undefined, "KWD\u00a05"],
  [5000, "USD", "en-US", 3, "$5"],
  [5000, "DOLLAR", "en-US", undefined, "50 DOLLAR"],
  [null, "USD", "en-US", undefined, null],
])("%s minor %s in %s, %s digits, is %s in whole units", (minor, currency, locale, digits, text) =>
  expect(formatMinorCurrency(minor, currency, locale, digits)).toBe(text),
);

// Number() would turn a blank text into 0 and true into 1, so both have to be refused before the
// conversion.
test.each([
  ["3", 3],
  [0, 0],
  [4, 4],
  [5, null],
  [2.5, null],
  [" ", null],
  [true, null],
  [null, null],
])("%j as fraction digits is %s", (value, digits) => expect(toFractionDigits(value)).toBe(digits));

test("what currencies and locales write", () => {
  expect(["EUR", "jpy", "KWD", "IDR", "HUF", "euro"].map(currencyFractionDigits)).toEqual([2, 0, 3, 2, 2, 2]);
  expect(localeSeparators("fr")).toEqual({ decimal: ",", group: " " });
  expect(localeSeparators("not a locale")).toEqual({ decimal: ".", group: "," });
  expect([currencySymbol("GBP", "de"), currencySymbol("CHF", "de"), currencySymbol("?", "de")]).toEqual([
    "£",
    "CHF",
    "?",
  ]);
});

describe("typed amounts", () => {
  // With both marks present the last one is the decimal mark, so "1.234,56" is read even in en-US.
  // A lone comma there groups thousands when three digits follow, as in "1,234", and is a decimal
  // mark in "1,23". "12.345" has too many decimals for dollars and is refused, while "1.234" in
  // KWD is 1234 minor units. "10k", "(500)" and "500-" give null so that their meaning is not
  // silently dropped. The largest result is the largest safe integer; one cent more gives null.
  test.each([
    ["en-US", "USD", "1,234.56", 123456],
    ["en-US", "USD", "1.234,56", 123456],
    ["en-US", "USD", "1,23", 123],
    ["en-US", "USD", "1,234", 123400],
    ["en-US", "USD", "12.345", null],
    ["en-US", "USD", "1.234.567", null],
    ["en-US", "USD", "1,234,56", null],
    ["en-US", "USD", "12,34.50", null],
    ["en-US", "USD", "$ 1 234.5", 123450],
    ["en-US", "USD", "1'234.50", 123450],
    ["fr", "EUR", "1 234 567,5", 123456750],
    ["fr", "EUR", "12 50", null],
    ["en-US", "USD", "12abc", null],
    ["en-US", "USD", "1a2", null],
    ["en-US", "USD", "10k", null],
    ["en-US", "USD", "(500)", null],
    ["en-US", "USD", "500-", null],
    ["en-US", "USD", "£5", null],
    ["en-US", "USD", "$.50", 50],
    ["en-US", "USD", "50 US Dollars", 5000],
    ["de", "EUR", "12 Tsd.", null],
    ["de", "EUR", "50,- €", 5000],
    ["ru", "RUB", "1 500 рублей", 150000],
    ["en-US", "USD", "0,500", null],
    ["en-US", "USD", "-5", null],
    ["en-US", "USD", "", null],
    ["en-US", "USD", "abc", null],
    ["en-US", "USD", ".", 0],
    ["en-US", "USD", ",", 0],
    ["en-US", "USD", "90071992547409.91", 9007199254740991],
    ["en-US", "USD", "90071992547409.92", null],
    ["de", "EUR", "1.234", 123400],
    ["de", "EUR", "1,5", 150],
    ["de", "EUR", "1,234", null],
    ["de", "EUR", "1.234.567,8", 123456780],
    ["en-US", "JPY", "1,234", 1234],
    ["en-US", "JPY", "1.5", null],
    ["ja", "JPY", "￥１２，３４５", 12345],
    ["en-US", "KWD", "1.234", 1234],
    ["en-GB", "KWD", "0,500", 500],
    ["da-DK", "DKK", "kr. 50", 5000],
    ["da-DK", "DKK", "1.234,50 kr.", 123450],
    ["id", "IDR", "Rp 50.000", 5000000],
  ])("%s %s: «%s» is %s", (locale, currency, typed, minor) =>
    expect(parseAmountToMinor(typed, currency, locale)).toBe(minor),
  );

  // The typographic minus counts like the hyphen. toBe tells 0 from -0, so "-0" has to come back
  // as plain 0.
  test.each([
    ["-5", -500],
    ["\u22125", -500],
    ["$-5", -500],
    ["-$5", null],
    ["-0", 0],
  ])("«%s» with negative amounts allowed is %s", (typed, minor) =>
    expect(parseAmountToMinor(typed, "USD", "en-US", { allowNegative: true })).toBe(minor),
  );

  // Rounding accepts surplus decimals, so 7.125 becomes 713 cents, but lifts no other refusal.
  // "7,125" is still seven thousand, and "10.000" stays null because it could mean ten or ten
  // thousand.
  test.each([
    ["7.125", 713],
    ["7,125", 712500],
    ["10.000", null],
    ["-500", null],
    ["12abc", null],
  ])("«%s» rounded is %s", (typed, minor) =>
    expect(parseAmountToMinor(typed, "USD", "en-US", { rounds: true })).toBe(minor),
  );

  // Text for an input field has no grouping, and its trailing zeros go unless all decimals are
  // asked for. A malformed locale falls back to the decimal point.
  test.each([
    [1050, "USD", "en-US", false, "10.5"],
    [1050, "USD", "en-US", true, "10.50"],
    [123456789, "EUR", "de", false, "1234567,89"],
    [9007199254740991, "USD", "en-US", false, "90071992547409.91"],
    [5, "KWD", "en-US", false, "0.005"],
    [1050, "USD", "not a locale", true, "10.50"],
    [1050, "USD", "not a locale", false, "10.5"],
    [null, "USD", "en-US", false, ""],
  ])("%s minor %s is typed in %s (all decimals: %s) as «%s»", (minor, currency, locale, allDecimals, text) =>
    expect(formatMinorForInput(minor, currency, locale, { allDecimals })).toBe(text),
  );

  // The list mixes currencies with zero, two and three decimals. 1234 in KWD is 1.234, whose three
  // decimals look like a thousands group and are easily misread.
  const currencies = ["JPY", "EUR", "USD", "GBP", "DKK", "NOK", "SEK", "RUB", "IDR", "MXN", "KWD"];
  test.each(SUPPORTED_LANGUAGES)("an amount shown in $label reads back as itself", ({ code: locale }) => {
    for (const currency of currencies)
      for (const minor of [0, 5, 50, 1234, 123450, 1234567, 987654321]) {
        const shown = [
          formatCurrency(toMajorUnits(minor, currencyFractionDigits(currency)), currency, {}, locale),
          formatMinorForInput(minor, currency, locale),
        ];
        // The currency and both texts stand on each side only so that a failure shows them; the
        // check itself is in the last two entries.
        expect([currency, ...shown, ...shown.map((text) => parseAmountToMinor(text, currency, locale))]).toEqual([
          currency,
          ...shown,
          minor,
          minor,
        ]);
        const debt = formatMinorForInput(-minor, currency, locale);
        // For 0, -minor would be -0, which toBe does not accept as 0; the && keeps it 0.
        expect(parseAmountToMinor(debt, currency, locale, { allowNegative: true })).toBe(minor && -minor);
      }
  });
});
