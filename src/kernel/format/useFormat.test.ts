/*
 * Checks the formatter from getFormat and the two converters between decimals and minor units
 * against fixed expected values. The first table's formatter calls run while the table is built,
 * so one that throws stops the file before its tests start. Locales and zones are named in the
 * rows that depend on them, which keeps the results independent of the machine.
 */
import { expect, test } from "vitest";
import { decimalToMinor, minorToDecimal } from "./minor-units";
import { getFormat } from "./useFormat";

const format = getFormat("en-GB");

// JPY has no decimals, so 2450 stays whole, while GBP divides by 100 and three given digits divide
// by 1000. Minus 20 pence rounds to negative zero, which loses its sign through signDisplay
// "negative".
test.each([
  [format.money(2450, "gbp"), "£24.50"],
  [format.money(2450, "JPY"), "JP¥2,450"],
  [format.money(2450, "GBP", { digits: 3 }), "£2.450"],
  [format.money(2450, null), "24.50"],
  [format.money(null, "GBP"), "—"],
  [format.money(2400, "GBP", { trailingZeroDisplay: "stripIfInteger" }), "£24"],
  [getFormat("de-DE").money(123450, "EUR"), "1.234,50\u00a0€"],
  [format.roundedMoney(2450, "GBP"), "£25"],
  [format.roundedMoney(-20, "GBP"), "£0"],
  [format.percent(12.54), "12.5%"],
  [format.percent(50), "50%"],
  [format.moment("2025-03-01 15:30:00", { timeZone: "Asia/Dubai" }), "1 Mar 2025, 19:30"],
  [format.moment("soon"), "—"],
  [format.venueTime("2025-03-01 23:30:00"), "1 Mar 2025, 23:30"],
  [format.venueTime("2025-03-01 23:30:00", { timeStyle: "short" }), "23:30"],
  [getFormat("en-US").clock("2025-03-01 21:30:00").replace("\u202f", " "), "09:30 PM"],
  [getFormat("fi-FI").clock("21:30"), "21.30"],
  [format.clockRange("18:30", "2025-03-01 23:00:00"), "18:30–23:00"],
  [format.clockRange("18:30", null), "18:30"],
  [format.shortDay("2025-03-01 23:30:00"), "Sat 1 Mar"],
  [format.shortMoment("2025-03-01 15:30:00", { timeZone: "Asia/Dubai" }), "Sat 1 Mar, 19:30"],
  [format.shortVenueTime("2025-03-01 23:30:00"), "Sat 1 Mar, 23:30"],
  [format.day("2025-03-01", { timeZone: "America/Denver" }), "1 Mar 2025"],
  [format.venueDay(null, { fallback: "" }), ""],
  [format.or(["a", "b", "c"]), "a, b or c"],
  [format.bytes(0), "0 bytes"],
  [format.bytes(1536 * 1024), "1.5 MB"],
])("writes %s", (written, expected) => {
  expect(written).toBe(expected);
});

// Binary floats are the risk here: 1.005 * 100 falls just under 100.5, yet 101 is expected. The
// tiny remainder of 0.1 + 0.2 - 0.3 must become plain 0, as toBe tells 0 from -0.
test.each([
  ["24.50", "GBP", 2450],
  ["1.005", "GBP", 101],
  [19.99, "GBP", 1999],
  [0.1 + 0.2 - 0.3, "GBP", 0],
  ["-0.5", "KWD", -500],
  ["1500.00", "JPY", 1500],
  ["", "GBP", null],
  ["1,000", "GBP", null],
  [NaN, "GBP", null],
])("%s %s is %s minor units", (decimal, currency, minor) => {
  expect(decimalToMinor(decimal, currency)).toBe(minor);
});

// Minus 5 needs padding zeros after its sign, and 2450 differs by currency: no decimals for JPY,
// three for KWD.
test("minor units are written with the currency's digits", () => {
  expect([minorToDecimal(-5, "GBP"), minorToDecimal(2450, "JPY"), minorToDecimal(2450, "KWD")]).toEqual([
    "-0.05",
    "2450",
    "2.450",
  ]);
});
