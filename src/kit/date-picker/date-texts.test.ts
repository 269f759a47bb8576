/*
 * Pins down how typed dates and times are read, how they are written, and which day a time without
 * one belongs to. Most cases are rows of a table: the input, its context and the expected result,
 * with times as minutes of the day and dates in May 2024. Several rows differ in one clue only, so
 * that a changed rule shows up as the row that it breaks.
 */
import { isSameDay, startOfDay } from "date-fns";
import { expect, test, vi } from "vitest";
import { formatDateList, formatDay, formatMoment, readTypedDay, readTypedTime } from "./date-texts";
import {
  dayOfTime,
  type DayClues,
  minutesNamed,
  minutesOfDay,
  nearestAllowedTime,
  offeredYears,
  parseDateValue,
} from "./date-values";

const at = (hours: number, minutes = 0) => hours * 60 + minutes;
/**
 * Months count from 0 in `Date`, so 4 is May. These are local times, as are those that
 * `parseDateValue` returns.
 */
const may = (day: number, hours = 0, minutes = 0) => new Date(2024, 4, day, hours, minutes);

test.each(["da-DK", "de", "en-GB", "en-US", "es-MX", "fi-FI", "fr", "id", "ja", "nb-NO", "ru", "sv-SE"])(
  "%s reads back the moments that it writes",
  (locale) => {
    // One day in each month, so that every short month name is written and must be found again by
    // `monthNamed`.
    const months = Array.from({ length: 12 }, (_, month) => new Date(2024, month, 28, 18, 30));
    for (const moment of [...months, may(1, 18, 30), may(12, 0, 5), may(31, 9, 0), may(2, 12, 0)]) {
      const read = readTypedDay(formatMoment(moment, minutesOfDay(moment), locale), locale);
      expect(read?.day).toEqual(startOfDay(moment));
      // An empty `rest` shows that the whole day was consumed. Russian puts "г." after the year,
      // which would otherwise be left over and read as part of a time.
      expect(readTypedDay(formatDay(moment, locale), locale)).toEqual({ day: startOfDay(moment), rest: "" });
      // The evening hour given as the replaced time must not pull 09:00 to 21:00: the writer's two
      // digits, or its AM, settle the half of the day.
      expect(readTypedTime(read?.rest ?? "", at(20), locale)).toBe(minutesOfDay(moment));
    }
  },
);

// Undefined stands for a null result. "14/5/2024" is swapped because there is no month 14, but a
// text with its year first is not. "1 jui 2024" fits both juin and juillet, so the month becomes 0
// and no such day exists. "01/05/20" fails on a year below 1000.
test.each([
  ["1/5/2024", "en-GB", may(1)],
  ["5/1/2024", "en-US", may(1)],
  ["1.5.2024", "de", may(1)],
  ["2024年5月1日", "ja", may(1)],
  ["2024-05-01", "en-US", may(1)],
  ["14/5/2024", "en-US", may(14)],
  ["1 May 2024 7:30 PM", "en-US", may(1)],
  ["may 2nd, 2024", "en-GB", may(2)],
  ["1. Mai 2024", "de", may(1)],
  ["1 мая 2024", "ru", may(1)],
  ["1 May 2024", "ja", may(1)],
  ["1 de mayo de 2024", "es-MX", may(1)],
  ["1er mai 2024", "fr", may(1)],
  ["1 Mai 2024 10:30", "en-GB", undefined],
  ["1 jui 2024", "fr", undefined],
  ["2024-14-05", "en-GB", undefined],
  ["31/04/2024", "en-GB", undefined],
  ["01/05/20", "en-GB", undefined],
  ["soon", "en-GB", undefined],
])("%s typed in %s", (typed, locale, day) => {
  expect(readTypedDay(typed, locale)?.day).toEqual(day);
});

// No `alone` is passed, so these are read as times beside a date. "930" is 9:30 or 21:30 by the
// half of the day that it replaces, even in en-GB, while "10:30" over 15:00 moves to 22:30 only
// where clocks count to 12. A word that isn't known, such as "abends", gives null, not a guess.
test.each([
  ["930", at(15), "en-GB", at(21, 30)],
  ["930", at(8), "en-GB", at(9, 30)],
  ["9:00", at(21), "de", at(9)],
  ["9:5", at(8), "en-US", at(9, 5)],
  ["9 30 p m", at(8), "en-US", at(21, 30)],
  ["1230", at(8), "en-US", at(12, 30)],
  ["10:30", at(15), "en-US", at(22, 30)],
  ["10:30", at(15), "de", at(10, 30)],
  ["18.30", at(8), "fi-FI", at(18, 30)],
  ["18", at(8), "en-US", at(18)],
  ["00:15", at(15), "en-US", at(0, 15)],
  ["8h30", at(20), "fr", at(8, 30)],
  ["20 h", at(8), "fr", at(20)],
  ["8 Uhr", at(20), "de", at(8)],
  ["20.30 Uhr", at(8), "de", at(20, 30)],
  ["kl. 20", at(8), "da-DK", at(20)],
  ["jam 20.30", at(8), "id", at(20, 30)],
  ["20:30 hrs.", at(8), "es-MX", at(20, 30)],
  ["8 часов", at(20), "ru", at(8)],
  ["20:30:00", at(8), "en-GB", at(20, 30)],
  ["午後7時", null, "ja", at(19)],
  ["午前7時5分", null, "ja", at(7, 5)],
  ["8:30 p. m.", null, "es-MX", at(20, 30)],
  ["8:30 de la noche", null, "es-MX", null],
  ["7 Uhr abends", null, "de", null],
  ["halb acht", at(8), "de", null],
  ["99:99", at(8), "en-GB", null],
  ["18:30 PM", at(8), "en-GB", null],
])("the time %s near minute %i in %s", (typed, near, locale, minutes) => {
  expect(readTypedTime(typed, near, locale)).toBe(minutes);
});

// With a start, the next such time after it wins: from 22:00, "2:00" is 240 minutes away at night
// and 960 in the afternoon, so it is 2. In German the same kind of text is exact, and "9:00" after
// 21:00 stays 9.
test.each([
  ["12:00", null, "en-US", at(12)],
  ["6:30", null, "en-US", at(18, 30)],
  ["7", null, "en-US", at(7)],
  ["530", null, "de", at(5, 30)],
  ["5:00", at(9, 30), "en-US", at(17)],
  ["2:00", at(22), "en-US", at(2)],
  ["12:15", at(11, 30), "en-US", at(12, 15)],
  ["12", at(20), "en-US", at(0)],
  ["9:00", at(21), "de", at(9)],
])("the time %s in an empty field, after minute %s, in %s", (typed, start, locale, minutes) => {
  expect(readTypedTime(typed, null, locale, { start })).toBe(minutes);
});

// What counts is the length from the start, compared with the length replaced. From 18:00 to 23:00
// is 300 minutes; "2:00" makes it 480 at night or 1200 in the afternoon, so the night is nearer.
test.each([
  ["12:15", at(21, 30), at(23), at(0, 15)],
  ["2:00", at(18), at(23), at(2)],
  ["11:00", at(10), at(22), at(23)],
  ["2:00", at(10), at(11), at(14)],
  ["11:00", at(21), at(21), at(23)],
])("the end %s of what begins at minute %i, over minute %i", (typed, start, replaced, minutes) => {
  expect(readTypedTime(typed, replaced, "en-US", { start })).toBe(minutes);
});

test.each([
  ["12:45", at(0, 30), at(0, 45), at(0, 45)],
  ["12:30", at(22), at(0, 30), at(12, 30)],
  ["1230", at(8), at(12, 30), at(12, 30)],
  ["12", at(18), at(12), at(12)],
])("%s over minute %i is the nearer of noon and midnight, alone or within its day", (typed, replaced, alone, dated) => {
  // `{ start: null }` is a time alone, undefined one with a date. Over 22:00, "12:30" alone goes
  // to 0:30, as 1320 is more than six hours past 750. Beside a date, that midnight would be at the
  // far end of the same day, so it is 12:30.
  const read = [{ start: null }, undefined].map((by) => readTypedTime(typed, replaced, "en-US", by));
  expect(read).toEqual([alone, dated]);
});

test("values keep their clock time", () => {
  for (const text of ["2024-05-01 18:30:00", "2024-05-01T18:30", "2024-05-01T18:30:00.000Z"]) {
    expect(parseDateValue(text)).toEqual(may(1, 18, 30));
  }
  // A bare day gets "T00:00" before it is parsed, because `Date` would read it as midnight in UTC
  // and could land on another day.
  expect(parseDateValue("2024-05-01")).toEqual(may(1));
  expect(parseDateValue("Invalid date")).toBeNull();
});

test("an event may begin in an hour that the viewer's own clock skips", () => {
  // London's clocks go from 01:00 to 02:00 on that morning, so a local `Date` can't hold 01:30.
  // `minutesNamed` must therefore take the hour from the text.
  vi.stubEnv("TZ", "Europe/London");
  const texts = ["2027-03-28T01:30:00", "2027-03-28 01:30", "2027-03-28T01:30:00Z", "2027-03-28"];
  expect(texts.map(minutesNamed)).toEqual([at(1, 30), at(1, 30), at(1, 30), 0]);
  vi.unstubAllEnvs();
});

test("a day's time moves to the nearest that is allowed", () => {
  // The limits are on 9 May and the day asked about is 1 May, since only their time of day counts.
  const limits = { minTime: may(9, 10, 30), maxTime: may(9, 20) };
  const moved = [0, at(11), at(23)].map((minutes) => nearestAllowedTime(may(1), minutes, limits));
  expect(moved).toEqual([at(10, 30), at(11), at(20)]);
  // Midnight fails the filter, so the quarters after it are tried in turn: 14:00 is too early and
  // 14:15 is the first to pass.
  expect(nearestAllowedTime(may(1), 0, { filterTime: (moment) => moment > may(1, 14, 5) })).toBe(at(14, 15));
});

test("days that follow each other are listed as a run", () => {
  // The days come unsorted, and 2 May at 23:00 is only an hour before 3 May. Runs go by calendar
  // days, so they still join.
  expect(formatDateList([may(5), may(2, 23), may(1), may(3)])).toBe("1 May 2024 - 3 May 2024, 5 May 2024");
});

test("years run from ten ahead down to 1900", () => {
  // The second argument stands in for the current date, which keeps the expected years fixed.
  const years = offeredYears({}, may(1));
  expect([years[0], years.at(-1)]).toEqual([2034, 1900]);
});

/**
 * The two ends of one night: it begins on 3 May at 20:00 and is over on 4 May at 04:00.
 */
const [eve, four] = [may(3, 20), may(4, 4)];
// Each row has the new time, the clues and the expected day. With `vagueMidnight` "elsewhere",
// midnight on 4 May belongs to the night of `eve`, so 21:00 goes to 3 May, while midnight on 2 May
// is just a day and stays. For an end, 23:30 over 08:00 is 930 minutes later, above the limit of
// 840, so it goes back a day. 08:00 over 22:00 is exactly 840 earlier and doesn't shift by that
// rule; it moves on because it would come before its start.
test.each<[string, number, DayClues, Date]>([
  ["a set after midnight", at(1, 15), { was: null, by: eve }, may(4)],
  ["a delivery that morning", at(7, 30), { was: null, by: eve }, may(3)],
  ["an early run before a matinee", at(4, 30), { was: null, by: may(3, 10) }, may(3)],
  ["a van home before the night ends", at(23, 30), { was: null, by: four }, may(3)],
  ["a flight home after it", at(14), { was: null, by: four }, may(4)],
  ["what is on a day without a time", at(23), { was: null, by: may(4) }, may(4)],
  ["a set that is earlier than it was", at(23), { was: may(4, 0, 30), by: eve }, may(3)],
  ["a delivery on another day", at(15), { was: may(2, 9), by: eve }, may(2)],
  ["a deadline that moves into the night", at(0, 30), { was: may(1, 20), by: null }, may(2)],
  ["a deadline that moves back", at(20), { was: may(2, 0, 30), by: null }, may(1)],
  ["a deadline at midnight", 0, { was: may(1, 20), by: null, kind: "start" }, may(2)],
  ["a sale from the beginning of a day", 0, { was: may(1, 23), by: null, vagueMidnight: "anywhere" }, may(1)],
  ["a sale on a day that had no time", at(23), { was: may(1), by: null, vagueMidnight: "anywhere" }, may(1)],
  [
    "a price that goes up on a day that had no time",
    at(20),
    { was: may(2), by: eve, vagueMidnight: "elsewhere" },
    may(2),
  ],
  ["a price that went up at midnight", at(21), { was: may(4), by: eve, vagueMidnight: "elsewhere" }, may(3)],
  ["a set on a day that had no time", at(15), { was: may(4), by: eve, vagueMidnight: "anywhere" }, may(4)],
  ["a set that was at midnight", at(23), { was: may(4), by: eve, vagueMidnight: "anywhere" }, may(3)],
  ["an event that begins at midnight, and no longer at eight", 0, { was: may(1, 20), by: null }, may(2)],
  ["a time on a day that was just picked", 0, { was: may(1, 23), by: null, chosen: "untimed" }, may(1)],
  ["last entry before midnight", at(23, 30), { was: null, by: four, kind: "wholeEnd" }, may(3)],
  ["last entry after midnight", at(1, 15), { was: null, by: four, kind: "wholeEnd" }, may(4)],
  ["last entry in the evening", at(21), { was: null, by: may(3, 23), kind: "wholeEnd" }, may(3)],
  ["an incident before midnight", at(23, 50), { was: null, by: may(4, 0, 25), kind: "past" }, may(3)],
  ["an incident that is written down at noon", at(23, 50), { was: may(4, 12), by: may(4, 12), kind: "past" }, may(3)],
  ["an incident after midnight", at(0, 10), { was: null, by: may(4, 0, 25), kind: "past" }, may(4)],
  ["a message at midnight", 0, { was: may(3, 12), by: may(3, 10), kind: "future" }, may(4)],
  ["a message just before midnight", at(23, 55), { was: may(4), by: may(3, 10), kind: "future" }, may(3)],
  [
    "a message on a day that was picked",
    at(12),
    { was: may(4), by: may(3, 10), kind: "future", chosen: "timed" },
    may(4),
  ],
  ["a message on another day", at(9), { was: may(5, 12), by: may(3, 10), kind: "future" }, may(5)],
  ["the end of a night", at(6), { was: null, by: eve, kind: "start" }, may(4)],
  ["the end of a fair that opens in the morning", at(0, 30), { was: null, by: may(3, 10), kind: "start" }, may(4)],
  ["the end of a night that is over early", at(23, 30), { was: may(4, 8), by: eve, kind: "start" }, may(3)],
  ["the end of a night that goes on", at(8), { was: may(3, 22), by: eve, kind: "start" }, may(4)],
  ["the end of a weekend that goes on", at(12), { was: four, by: may(2, 16), kind: "start" }, may(4)],
  ["the end of a weekend that is over early", at(9), { was: may(4, 20), by: may(2, 16), kind: "start" }, may(4)],
])("%s is on its own day", (_, minutes, clues, day) => {
  // Only the day is compared, as the result keeps the clock time of the clue that it came from,
  // not `minutes`. Each row has `was` or `by`, so null is not expected here.
  expect(isSameDay(dayOfTime(minutes, clues)!, day)).toBe(true);
});
