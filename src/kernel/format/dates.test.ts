/*
 * Checks how dates are read, written, shifted and compared, mostly through tables that pair an
 * input with the exact text or moment expected. Zone rules are checked first, since readDate
 * passes text without an offset to momentInZone when it is given a zone. Expected values for text
 * read on the viewer's clock are built with the local Date constructor, so they follow the time
 * zone of the machine that runs them.
 */
import { describe, expect, test } from "vitest";
import {
  formatDateTimeMedium,
  formatDateTimeShort,
  formatLocaleDate,
  formatWeekdayDateTime,
  isBeforeUtc,
  isSameOrBeforeUtc,
  isSameOrBeforeUtcIfSet,
  isYoungerThan,
  readDate,
  toDateTimeText,
  toDayText,
} from "./dates";
import { shiftClock } from "./wall-clock";
import { formatZonedDateTime, momentInZone } from "./zoned-time";

describe("zoned time", () => {
  // The first two moments are one hour apart but their clocks differ by two, because London jumps
  // from 01:00 to 02:00 in between. The July row lands exactly on midnight, which must be written
  // as hour 00 of the next day. Without a zone the UTC clock is expected.
  test.each([
    ["Europe/London", "2025-03-30T00:30:00Z", "2025-03-30 00:30:00"],
    ["Europe/London", "2025-03-30T01:30:00Z", "2025-03-30 02:30:00"],
    ["Europe/London", "2025-07-01T23:00:00Z", "2025-07-02 00:00:00"],
    ["Asia/Kolkata", "2025-01-31T20:05:09Z", "2025-02-01 01:35:09"],
    [undefined, "2025-01-31T20:05:09Z", "2025-01-31 20:05:09"],
  ])("clocks in %s at %s show %s", (zone, moment, shown) =>
    expect(formatZonedDateTime(zone, new Date(moment))).toBe(shown),
  );

  // The reverse direction, where a clock time may not exist or may occur twice. London skips 01:30
  // on 30 March, so it is read with the offset from before the change and gives 01:30 UTC. Berlin
  // shows 02:30 twice on 26 October, and the first, at UTC+2, counts: 00:30 UTC. Lord Howe moves
  // by only half an hour, so code that assumes whole-hour changes fails there.
  test.each([
    ["Europe/London", "2025-01-15T12:00", "2025-01-15T12:00:00.000Z"],
    ["Europe/London", "2025-07-15T12:00:30", "2025-07-15T11:00:30.000Z"],
    ["Europe/London", "2025-03-30T00:59", "2025-03-30T00:59:00.000Z"],
    ["Europe/London", "2025-03-30T01:30", "2025-03-30T01:30:00.000Z"],
    ["Europe/London", "2025-03-30T02:00", "2025-03-30T01:00:00.000Z"],
    ["Europe/Berlin", "2025-10-26T02:30", "2025-10-26T00:30:00.000Z"],
    ["Europe/Berlin", "2025-10-26T03:00", "2025-10-26T02:00:00.000Z"],
    ["America/New_York", "2025-03-09T02:30", "2025-03-09T07:30:00.000Z"],
    ["America/New_York", "2025-11-02T01:30", "2025-11-02T05:30:00.000Z"],
    ["Australia/Lord_Howe", "2025-04-06T01:45", "2025-04-05T14:45:00.000Z"],
    ["Pacific/Kiritimati", "2025-01-01T00:00", "2024-12-31T10:00:00.000Z"],
  ])("in %s, %s is %s", (zone, wallClock, moment) => expect(momentInZone(wallClock, zone).toISOString()).toBe(moment));

  // readDate catches nothing itself, so momentInZone has to answer an unknown zone with an invalid
  // Date and must not throw.
  test("an unknown zone gives no date", () => expect(readDate("2025-01-01 10:00:00", "Mars/Olympus")).toBeNull());
});

describe("reading dates", () => {
  const localEvening = new Date(2025, 2, 1, 18, 30);
  // A bare day is midnight on the viewer's clock, although the platform alone would take it as
  // UTC. "Stage 2" is turned away by the leading date pattern, while the all-zero date passes that
  // pattern and fails as an invalid Date. Null must not become 1970, which is what new Date(null)
  // gives.
  test.each([
    ["2025-03-01 18:30:00", localEvening],
    ["2025-03-01T18:30", localEvening],
    ["2025-03-01", new Date(2025, 2, 1)],
    ["2025-03-01T18:30:00+02:00", new Date("2025-03-01T16:30:00Z")],
    ["2025-03-01 18:30:00Z", new Date("2025-03-01T18:30:00Z")],
    [localEvening.getTime(), localEvening],
    ["Stage 2", null],
    ["0000-00-00 00:00:00", null],
    ["", null],
    [null, null],
    [undefined, null],
  ])("%s", (value, date) => expect(readDate(value)).toEqual(date));
});

describe("written dates", () => {
  // A plain day is both read and written in UTC, so the zone in the options has no effect. Were it
  // applied, Los Angeles would show 29 March.
  test.each(["Pacific/Kiritimati", "America/Los_Angeles", "Europe/London", undefined])(
    "a plain day is that day in %s",
    (timeZone) => expect(formatLocaleDate("2025-03-30", "en-GB", { timeZone })).toBe("30 Mar 2025"),
  );

  // The medium form uses the locale's preset styles, the other two name their fields, hence "6:30
  // PM" beside "06:30 PM" and "01.03.2025" beside "1. März 2025".
  test.each([
    ["en-US", "Mar 1, 2025, 6:30 PM", "Mar 1, 2025, 06:30 PM", "Sat, Mar 1, 06:30 PM"],
    ["de", "01.03.2025, 18:30", "1. März 2025, 18:30", "Sa., 1. März, 18:30"],
  ])("a moment in %s", (locale, medium, short, weekday) => {
    // Some locale data puts a narrow no-break space before PM, so every kind of white space is
    // made a plain space before comparing.
    const plain = (text: string) => text.replace(/\s/g, " ");
    const value = "2025-03-01 18:30:00";
    expect(plain(formatDateTimeMedium(value, locale))).toBe(medium);
    expect(plain(formatDateTimeShort(value, locale))).toBe(short);
    expect(plain(formatWeekdayDateTime(value, locale))).toBe(weekday);
  });

  test("the server's moments are in UTC and show in the event's zone", () => {
    // 18:30 UTC is 03:30 the next morning in Tokyo; without parseAsUtc the text would be taken
    // from the viewer's clock.
    const form = { parseAsUtc: true, timeZone: "Asia/Tokyo", hour: "2-digit", minute: "2-digit" } as const;
    expect(formatLocaleDate("2025-03-01 18:30:00", "en-GB", form)).toBe("03:30");
  });

  // The medium form hands unreadable text back, the other two write a dash. In the last row the
  // date is fine but the locale tag makes the formatter throw, and that too ends in the fallback.
  test.each([
    [formatDateTimeMedium("to be announced"), "to be announced"],
    [formatDateTimeMedium(""), ""],
    [formatDateTimeShort("soon", "en-GB"), "—"],
    [formatWeekdayDateTime(null, "en-GB"), "—"],
    [formatLocaleDate("soon", "en-GB", { fallback: "no date" }), "no date"],
    [formatLocaleDate("2025-03-01", "not a locale", { fallback: "no date" }), "no date"],
  ])("unreadable dates: %s", (written, expected) => expect(written).toBe(expected));

  test("what the API takes", () => {
    // The last evening of a year, with one-digit minutes and seconds, shows both a slip into
    // another day through UTC and missing padding.
    const lateEvening = new Date(2025, 11, 31, 23, 5, 9);
    expect([toDayText(lateEvening), toDateTimeText(lateEvening)]).toEqual(["2025-12-31", "2025-12-31 23:05:09"]);
  });
});

// Months count from 0 here. Someone born on 29 February is still 17 on 28 February 2026 and turns
// 18 on 1 March, as that year has no leap day.
test("the minimum age is reached on the birthday", () => {
  expect(isYoungerThan("2008-02-29", 18, new Date(2026, 1, 28))).toBe(true);
  expect(isYoungerThan("2008-02-29", 18, new Date(2026, 2, 1))).toBe(false);
  expect(isYoungerThan("2008-05-02", 18, new Date(2026, 4, 2))).toBe(false);
});

// The result keeps the form of the input: day only, with minutes or with seconds. Text with an
// offset comes back as a UTC moment instead: 12:00 at +02:00 is 10:00 UTC, and five minutes more
// give 10:05. Unreadable text gives an empty one.
test.each([
  ["2025-03-01 23:50", { minutes: 30 }, "2025-03-02 00:20"],
  ["2025-03-30T00:30:00", { days: -1, minutes: 90 }, "2025-03-29T02:00:00"],
  ["2025-03-30", { days: 1 }, "2025-03-31"],
  ["2025-03-01T12:00:00+02:00", { minutes: 5 }, "2025-03-01T10:05:00.000Z"],
  ["soon", { days: 1 }, ""],
])("%s moved by %j is %s, also across the spring change", (clock, by, expected) => {
  expect(shiftClock(clock, by)).toBe(expected);
});

const newYear = "2024-01-01T00:00:00Z";
// An undefined value stands for now, which is later than the 2024 limit, so both answers are
// false. An unreadable side gives undefined, which callers must tell apart from false.
test.each([
  [newYear, newYear, true, false],
  [newYear, "2023-12-31 23:59:59", true, true],
  [newYear, "2024-01-01 00:00:01", false, false],
  [newYear, undefined, false, false],
  [newYear, "soon", undefined, undefined],
  ["", newYear, undefined, undefined],
])("against the limit %s, %s is the same or before: %s; before: %s", (limit, value, sameOrBefore, before) => {
  expect(isSameOrBeforeUtc(limit, value)).toBe(sameOrBefore);
  expect(isBeforeUtc(limit, value)).toBe(before);
  // An empty limit counts as not set here and gives false, where the plain comparison gives
  // undefined.
  expect(isSameOrBeforeUtcIfSet(limit, value)).toBe(limit ? sameOrBefore : false);
});
