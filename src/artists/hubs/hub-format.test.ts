/*
 * Pins the British English text that `hubFormatOf` gives for days, times and amounts, by comparing
 * each written value with an exact string.
 */
import { expect, test } from "vitest";
import { getFormat } from "@/kernel/format/useFormat";
import { hubFormatOf } from "./useHubFormat";

const format = hubFormatOf(getFormat("en-GB"));

// Amounts come in minor units: 1234 without a currency is still 12.34, and a code that isn't three
// letters, such as XYZ1, goes after the plain number.
test.each([
  ["a day", format.day("2025-06-01"), "Sun 1 Jun"],
  ["a long day", format.longDay("2025-06-01"), "Sunday, 1 June 2025"],
  ["a time, as it stands", format.time("2025-06-01 23:30:00"), "23:30"],
  ["a day and time", format.dayTime("2025-06-01 23:30:00"), "Sun 1 Jun, 23:30"],
  ["no date", format.time("TBC"), "TBC"],
  ["nothing", format.day(null), ""],
  ["pounds", format.money(123456, "GBP"), "£1,234.56"],
  ["yen, which have no minor units", format.money(50000, "JPY"), "JP¥50,000"],
  ["no currency", format.money(1234), "12.34"],
  ["an unknown currency", format.money(1234, "XYZ1"), "12.34 XYZ1"],
  ["no amount", format.money(null, "GBP"), ""],
])("hubs write %s", (_, written, expected) => expect(written).toBe(expected));
