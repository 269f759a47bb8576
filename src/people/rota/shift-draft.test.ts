/*
 * Checks that a shift survives the trip through its form: draftOf splits it into a day and two
 * clock times, a change is laid over that as a user's edit would be, and shiftOf puts full dates
 * back together. The first table runs without show days, the last with nights that run past
 * midnight, where a day and a calendar date can differ.
 */
import { expect, test } from "vitest";
import { daysOf, draftOf, shiftOf } from "./shift-draft";

const night = { startsAt: "2027-01-06 22:00:00", endsAt: "2027-01-07 06:00:00" };
/**
 * Runs 26 hours, yet 09:00 is later than 07:00, so the clock times alone would count no midnight;
 * only the saved dates tell that it ends a day later.
 */
const longer = { startsAt: "2027-01-06 07:00:00", endsAt: "2027-01-07 09:00:00" };
const whole = { startsAt: "2027-01-06 07:00:00", endsAt: "2027-01-07 07:00:00" };

test.each([
  ["a note to one that ends next morning", night, { notes: "Radio" }, night],
  ["a note to one of more than a day", longer, { notes: "Radio" }, longer],
  ["a note to one of exactly a day", whole, { notes: "Radio" }, whole],
  [
    "another day for one of more than a day",
    longer,
    { day: "2027-01-09" },
    { startsAt: "2027-01-09 07:00:00", endsAt: "2027-01-10 09:00:00" },
  ],
  ["another end", longer, { until: "18:00" }, { ...longer, endsAt: "2027-01-06 18:00:00" }],
  [
    "a start after midnight for one of the late evening",
    night,
    { from: "00:30" },
    { startsAt: "2027-01-07 00:30:00", endsAt: "2027-01-07 06:00:00" },
  ],
  [
    "a start before midnight for one soon after it",
    { startsAt: "2027-01-07 00:30:00", endsAt: "2027-01-07 02:00:00" },
    { from: "23:30" },
    { startsAt: "2027-01-06 23:30:00", endsAt: "2027-01-07 02:00:00" },
  ],
  ["an evening for a morning", longer, { from: "22:00" }, { startsAt: "2027-01-06 22:00:00" }],
])("%s", (_, saved, change, expected) => {
  // The change leaves savedDay, startsAt and endsAt as saved, which startDateOf and nightsOf
  // compare against. With night and 00:30, 6 January is 21.5 hours off the saved start and 7
  // January only 2.5, so the latter is taken.
  expect(shiftOf({ ...draftOf(saved), ...change })).toMatchObject(expected);
});

// The 7th falls before the new first day and the 8th is that day itself, so only the 9th is left
// to add.
test("a repeated shift whose first day moves is on each day once, and on none before it", () => {
  const otherDays = ["2027-01-09", "2027-01-07", "2027-01-08"];
  expect(daysOf({ day: "2027-01-08", otherDays })).toEqual(["2027-01-08", "2027-01-09"]);
});

const clubNight = (date: string) => ({ date, kind: "show", startTime: "23:00", endTime: "06:00" });
const clubNights = ["2027-01-01", "2027-01-02"].map(clubNight);
const closing = { startsAt: "2027-01-02 02:00:00", endsAt: "2027-01-02 07:00:00" };
/**
 * Begins before the first listed night, though 02:00 on the day of 1 January otherwise means 2
 * January.
 */
const early = { startsAt: "2027-01-01 02:00:00", endsAt: "2027-01-01 04:00:00" };

test.each([
  ["a new one at two in the night of a day", undefined, { from: "02:00", until: "07:00" }, closing],
  ["one of the night before, half an hour later", closing, { from: "02:30" }, { startsAt: "2027-01-02 02:30:00" }],
  ["the same on the next night", closing, { day: "2027-01-02" }, { startsAt: "2027-01-03 02:00:00" }],
  ["a new one after the show", undefined, { from: "06:00", until: "08:00" }, { startsAt: "2027-01-01 06:00:00" }],
  ["a note to one long before the doors", early, { notes: "Radio" }, early],
])("in a club: %s", (_, saved, change, expected) => {
  // Both calls need the same nights, since one turns a date into its day and the other turns it
  // back. The day given here counts only where nothing is saved.
  const draft = { ...draftOf(saved, "2027-01-01", "", clubNights), ...change };
  expect(shiftOf(draft, clubNights)).toMatchObject(expected);
});
