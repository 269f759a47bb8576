import { startOfDay } from "date-fns";
import { expect, test, vi } from "vitest";
import { formatDateList, formatDay, formatMoment, readTypedDay, readTypedTime } from "./date-texts";
import {
  dayBefore,
  dayBeforeEnd,
  dayOfTime,
  minutesNamed,
  minutesOfDay,
  nearestAllowedTime,
  offeredYears,
  parseDateValue,
} from "./date-values";

const at = (hours: number, minutes = 0) => hours * 60 + minutes;
const endOf = (minutes: number, usual: Date) => dayOfTime(minutes, usual, true);
const may = (day: number, hours = 0, minutes = 0) => new Date(2024, 4, day, hours, minutes);

test.each(["da-DK", "de", "en-GB", "en-US", "es-MX", "fi-FI", "fr", "id", "ja", "nb-NO", "ru", "sv-SE"])(
  "%s reads back the moments that it writes",
  (locale) => {
    const months = Array.from({ length: 12 }, (_, month) => new Date(2024, month, 28, 18, 30));
    for (const moment of [...months, may(1, 18, 30), may(12, 0, 5), may(31, 9, 0), may(2, 12, 0)]) {
      const read = readTypedDay(formatMoment(moment, minutesOfDay(moment), locale), locale);
      expect(read?.day).toEqual(startOfDay(moment));
      expect(readTypedDay(formatDay(moment, locale), locale)).toEqual({ day: startOfDay(moment), rest: "" });
      expect(readTypedTime(read?.rest ?? "", at(20), locale)).toBe(minutesOfDay(moment));
    }
  },
);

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
  expect(readTypedTime(typed, null, locale, start)).toBe(minutes);
});

test.each([
  ["12:15", at(21, 30), at(23), at(0, 15)],
  ["2:00", at(18), at(23), at(2)],
  ["11:00", at(10), at(22), at(23)],
  ["2:00", at(10), at(11), at(14)],
  ["11:00", at(21), at(21), at(23)],
])("the end %s of what begins at minute %i, over minute %i", (typed, start, replaced, minutes) => {
  expect(readTypedTime(typed, replaced, "en-US", start)).toBe(minutes);
});

test("values keep their clock time", () => {
  for (const text of ["2024-05-01 18:30:00", "2024-05-01T18:30", "2024-05-01T18:30:00.000Z"]) {
    expect(parseDateValue(text)).toEqual(may(1, 18, 30));
  }
  expect(parseDateValue("2024-05-01")).toEqual(may(1));
  expect(parseDateValue("Invalid date")).toBeNull();
});

test("an event may begin in an hour that the viewer's own clock skips", () => {
  vi.stubEnv("TZ", "Europe/London");
  const texts = ["2027-03-28T01:30:00", "2027-03-28 01:30", "2027-03-28T01:30:00Z", "2027-03-28"];
  expect(texts.map(minutesNamed)).toEqual([at(1, 30), at(1, 30), at(1, 30), 0]);
  vi.unstubAllEnvs();
});

test("a day's time moves to the nearest that is allowed", () => {
  const limits = { minTime: may(9, 10, 30), maxTime: may(9, 20) };
  const moved = [0, at(11), at(23)].map((minutes) => nearestAllowedTime(may(1), minutes, limits));
  expect(moved).toEqual([at(10, 30), at(11), at(20)]);
  expect(nearestAllowedTime(may(1), 0, { filterTime: (moment) => moment > may(1, 14, 5) })).toBe(at(14, 15));
});

test("days that follow each other are listed as a run", () => {
  expect(formatDateList([may(5), may(2, 23), may(1), may(3)])).toBe("1 May 2024 - 3 May 2024, 5 May 2024");
});

test("years run from ten ahead down to 1900", () => {
  const years = offeredYears({}, may(1));
  expect([years[0], years.at(-1)]).toEqual([2034, 1900]);
});

test.each([
  ["a set after midnight", dayOfTime, at(1, 15), may(3, 20), may(4, 20)],
  ["a delivery that morning", dayOfTime, at(7, 30), may(3, 20), may(3, 20)],
  ["an early run before a matinee", dayOfTime, at(4, 30), may(3, 10), may(3, 10)],
  ["the end of a fair that opens in the morning", endOf, at(0, 30), may(3, 10), may(4, 10)],
  ["a van home before the night ends", dayOfTime, at(23, 30), may(4, 4), may(3, 4)],
  ["a flight home after it", dayOfTime, at(14), may(4, 4), may(4, 4)],
  ["a day without a time", dayOfTime, at(23), may(4), may(4)],
  ["last entry before midnight", dayBeforeEnd, at(23, 30), may(4, 4), may(3, 4)],
  ["last entry after midnight", dayBeforeEnd, at(1, 15), may(4, 4), may(4, 4)],
  ["last entry in the evening", dayBeforeEnd, at(21), may(3, 23), may(3, 23)],
  ["an incident before midnight", dayBefore, at(23, 50), may(4, 0, 25), may(3, 0, 25)],
  ["an incident after midnight", dayBefore, at(0, 10), may(4, 0, 25), may(4, 0, 25)],
])("%s is on the night's own day", (_, dayOf, minutes, usual, day) => {
  expect(dayOf(minutes, usual)).toEqual(day);
});
