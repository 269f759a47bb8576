/*
 * Tables of typed and stored numbers pin down how a dial code is recognised, when a text counts as
 * one number, and what is shown.
 */
import { expect, test } from "vitest";
import { defaultCountry, formatPhoneDisplay, isOneNumber, readTypedNumber, splitPhoneNumber } from "./phone-numbers";

// Code 1 is shared, so the preference picks Canada; for "+4930123456" it has no say. "(614)
// 555-0111" starts with Australia's 61 but is valid at home, so its digits stay whole.
test.each([
  ["0044 20 7946 0123", undefined, "GB", "20 7946 0123"],
  ["+12025550123", undefined, "US", "202 555 0123"],
  ["+12025550123", "CA", "CA", "202 555 0123"],
  ["+4930123456", "CA", "DE", "30 123456"],
  ["", "FR", "FR", ""],
  ["0123", "??", "GB", "0123"],
  ["(614) 555-0111", "US", "US", "6145550111"],
  ["319-555-0102", "US", "US", "3195550102"],
])("%s preferring %s splits", (text, preferred, country, national) => {
  expect(splitPhoneNumber(text, preferred)).toEqual({ country, national });
});

// Italian numbers keep their leading zero. "49 1512 3456789" has 13 digits, enough for its 49 to
// be read as the dial code.
test.each([
  ["07700 900123", "en-GB", "+447700900123"],
  ["+49 30 123456", "en-GB", "+4930123456"],
  ["06 1234 5678", "it", "+390612345678"],
  ["090-1234-5678", "ja", "+819012345678"],
  ["49 1512 3456789", "de", "+4915123456789"],
  ["44 (0)7911 123456", "en-GB", "+447911123456"],
  ["+", "de", ""],
  ["", "de", ""],
])("%s typed in %s is stored as %s", (typed, language, number) => {
  expect(readTypedNumber(typed, defaultCountry(language)).number).toBe(number);
});

// Letters before the first digit do no harm; letters or a "+" between digits mean that something
// else follows.
test.each([
  ["07700 900123 (mobile)", "en-GB", true],
  ["Tel. 07700 900123", "en-GB", true],
  ["Tel. +49 30 123456", "en-GB", true],
  ["", "en-GB", true],
  ["0151 23456789 ext 4", "de", false],
  ["+49 151 23456789 ext 4", "de", false],
  ["07700 900123 / 07700 900456", "en-GB", false],
  ["0011 44 7700 900123", "en-GB", false],
  ["06 12 34 56 78", "en-US", false],
  ["ask at the door", "en-GB", false],
])("%j typed in %s is one number: %s", (typed, language, isOne) => {
  const { national, number } = readTypedNumber(typed, defaultCountry(language));
  expect(isOneNumber(national, number)).toBe(isOne);
});

// The last row's first group is 319, not the dial code 31, so it stays as it is.
test.each([
  ["442079460123", "+44 20 7946 0123"],
  ["   ", ""],
  [" ask at the door ", "ask at the door"],
  ["(614) 555-0111", "(614) 555-0111"],
  ["319-555-0102", "319-555-0102"],
])("%j is displayed as %j", (stored, shown) => {
  expect(formatPhoneDisplay(stored)).toBe(shown);
});
