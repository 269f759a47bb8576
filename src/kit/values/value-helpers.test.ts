/*
 * Checks the helpers that turn raw values into what people read, and typed text into values:
 * money, moments, figures and web addresses. The tests about moments run on a fixed clock, and the
 * one that opens an address replaces the window, so neither depends on the day or on a browser.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { formatMoney } from "../classic/money";
import { parseUtc } from "./parse-utc";
import { formatMediumDateTime, formatRecentOrDate, formatRelativeTime, toIsoText } from "./relative-time";
import { isDecimalText, isIntegerText } from "../classic/fields/typed";
import { openWebAddress, readWebAddress, toWebAddress } from "./web-address";

describe("money", () => {
  // Amounts come in minor units, so 1234 is 12.34 with two decimals, 1,234 in yen, which has none,
  // and 1.234 in KWD, which has three.
  it.each([
    [1234, "usd", "$12.34"],
    [1234, "JPY", "¥1,234"],
    [1234, "KWD", "KWD 1.234"],
    [1234, "", "12.34"],
    [1234, undefined, "12.34"],
    [-50, "US$", "-0.50"],
    [null, "USD", "—"],
  ])("%s in %s is %s", (amount, code, text) => {
    // Intl may set a no-break space between code and amount, which wouldn't equal the plain one in
    // the table.
    expect(formatMoney(amount, code, "en-US").replace(/\s/g, " ")).toBe(text);
  });

  it("still writes the amount when the locale is refused", () => {
    expect(formatMoney(1234, "EUR", "not a locale")).toBe("12.34 EUR");
  });
});

describe("moments", () => {
  // Every distance below counts from this noon in UTC.
  beforeEach(() => void vi.useFakeTimers({ now: new Date("2024-03-02T12:00:00Z") }));
  afterEach(() => void vi.useRealTimers());

  it("reads a zone-less text as UTC and keeps the zone of any other", () => {
    expect(parseUtc("2024-03-01 10:00:00").toISOString()).toBe("2024-03-01T10:00:00.000Z");
    expect(toIsoText("2024-03-01T10:00:00+02:00")).toBe("2024-03-01T08:00:00.000Z");
  });

  // 11:57:30 is 150 seconds back, or -2.5 minutes, which Math.round takes up to -2. Exactly 24
  // hours no longer count as hours, so they become one day, "yesterday".
  it.each([
    ["2024-03-02 11:57:30", "2 minutes ago"],
    ["2024-03-02 11:59:15", "45 seconds ago"],
    ["2024-03-01 12:00:00", "yesterday"],
    ["2024-03-16 12:00:00", "in 2 weeks"],
    ["1994-03-02 12:00:00", "30 years ago"],
    ["soon", ""],
    ["", ""],
  ])("%s reads as '%s'", (text, label) => expect(formatRelativeTime(text, "en")).toBe(label));

  it.each([
    ["nb-NO", "for 3 dager siden"],
    ["ja", "3日前"],
  ])("counts days in %s as people write them", (language, label) =>
    expect(formatRelativeTime("2024-02-28 12:00:00", language)).toBe(label),
  );

  it("turns to a date after a day, with the year only when it is another", () => {
    expect(formatRecentOrDate("2024-03-01 13:00:00", "en")).toBe("23 hours ago");
    // 25 hours back is past the limit of a day. The hour follows the time zone of the machine, so
    // the pattern leaves it open.
    expect(formatRecentOrDate("2024-03-01 11:00:00", "en")).toMatch(/^Mar 1, \d\d:\d\d/);
    expect(formatRecentOrDate("2023-06-01 11:00:00", "en")).toMatch(/^Jun 1, 2023, /);
  });

  it("is empty for what can't be read", () => {
    expect([formatRecentOrDate("x", "en"), formatMediumDateTime(null, "en"), toIsoText("x")]).toEqual(["", "", ""]);
  });
});

it("tells typed numbers from other texts", () => {
  expect(["12", " 7 ", "-1", "1.0", ""].map(isIntegerText)).toEqual([true, true, false, false, false]);
  expect(["12", "12.", ".5", " 3.25 "].every(isDecimalText)).toBe(true);
  expect(["-1", "1,5", "", ".", "1e3"].some(isDecimalText)).toBe(false);
});

describe("web addresses", () => {
  it.each([
    [" https://example.com ", "https://example.com/"],
    ["http://example.com/a?b=1", "http://example.com/a?b=1"],
    ["https://exam ple.com", null],
    ["ftp://example.com", null],
    ["javascript:alert(1)", null],
    ["example.com", null],
    ["/relative", null],
    ["", null],
  ])("%s gives %s", (text, address) => expect(toWebAddress(text)).toBe(address));

  it.each([
    [" tiktok.com/@hale ", "https://tiktok.com/@hale"],
    ["localhost:8080/a", "https://localhost:8080/a"],
    ["@hale.house", null],
    ["ada.hale@post.example", null],
    ["halehouse", null],
  ])("typed as %s gives %s", (text, address) => expect(readWebAddress(text)).toBe(address));

  it("opens secure addresses only", () => {
    const open = vi.fn<typeof window.open>();
    vi.stubGlobal("window", { open });
    expect(openWebAddress("http://example.com")).toBe(false);
    expect(open).not.toHaveBeenCalled();
    expect(openWebAddress("https://example.com")).toBe(true);
    // The address arrives normalised, with its closing slash.
    expect(open).toHaveBeenCalledWith("https://example.com/", "_blank", "noopener,noreferrer");
  });
});
