/*
 * Checks which event day a time near midnight belongs to, how clock times are read out of free
 * text, and which sets clash on a stage. The helpers send short inputs through the app's own
 * record definitions, so the functions under test get parsed records. DAYS holds one day that runs
 * until two at night and one that ends at midnight.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { eventDays } from "./event-days";
import { itemTimesOf, programmingItems, timeSlotsOf } from "./programming-items";
import { scheduleDaysOf } from "./schedule/schedule-days";
import { dateInDay, eventDateOf, findSlotConflicts, timesIn } from "./set-times";

const day = (date: string, start_time: string, end_time: string, day_kind = "show") =>
  parse(eventDays.of, { id: date, date, start_time, end_time, day_kind });
const DAYS = [day("2027-06-11", "12:00", "02:00"), day("2027-06-12", "12:00", "00:00")];

const set = (id: number, start_at: string, end_at: string | null, venue_id: number | null = 1) =>
  parse(programmingItems.of, { id, start_at: `2027-06-${start_at}`, end_at: end_at && `2027-06-${end_at}`, venue_id });

// 02:30 on the 12th is minute 1590 of the 11th, past that day's end at 1560 but still in its
// night. At 05:00 the night is over, as its bound is exclusive.
test.each([
  ["12", "00:30", "2027-06-11", "after midnight, in the night before"],
  ["12", "02:30", "2027-06-11", "later than that night was to end"],
  ["12", "05:00", "2027-06-12", "once that night is over"],
  ["12", "21:00", "2027-06-12", "in the evening"],
  ["13", "00:30", "2027-06-12", "after a day that was to end at midnight"],
  ["11", "00:30", "2027-06-11", "before the first day"],
  ["11", "09:00", "2027-06-11", "before the doors"],
])("a set on the %s at %s belongs to %s: %s", (date, startTime, expected) =>
  expect(eventDateOf(DAYS, { date: `2027-06-${date}`, startTime })).toBe(expected),
);

// Outside the hours the nearer edge decides: 10:00 is 120 minutes before the start and 480 after
// the end, so it keeps the date; 02:30 is 30 after the end, so it has none.
test.each([
  [0, "23:30", "2027-06-11"],
  [0, "00:30", "2027-06-12"],
  [0, "10:00", "2027-06-11"],
  [0, "02:30", undefined],
  [1, "00:30", undefined],
])("on event day %i the clocks show %s on %s", (place, time, expected) =>
  expect(dateInDay(DAYS[place]!, time)).toBe(expected),
);

// One doubtful time empties the whole list: in "10:00 – 11:00 PM" only the second names its half
// of the day.
test.each([
  ["21:30", ["21:30"]],
  ["10:30 PM", ["22:30"]],
  ["9:30 p.m. – 12:15 a.m.", ["21:30", "00:15"]],
  ["9pm - 10:30pm", ["21:00", "22:30"]],
  ["9 – 10:30 PM", []],
  ["9:30 – 10:30", []],
  ["2 sets of 45 minutes, 21:30:00", ["21:30"]],
  ["10:00 – 11:00 PM", []],
  ["late afternoon", []],
])("a booking's %j names the times %j", (words, times) => expect(timesIn(words)).toEqual(times));

test("a set that ends after midnight has the next date there", () =>
  expect(itemTimesOf({ date: "2027-06-30", startTime: "23:30", endTime: "00:15" })).toEqual({
    startAt: "2027-06-30 23:30:00",
    endAt: "2027-07-01 00:15:00",
  }));

test("sets overlap on one stage only, also across midnight, and not where one follows the other", () => {
  const slots = timeSlotsOf([
    set(1, "11 20:00:00", "11 21:00:00"),
    set(2, "11 21:00:00", "11 22:00:00"),
    set(3, "11 20:30:00", "11 20:45:00", 2),
    set(4, "11 23:30:00", "12 00:30:00"),
    set(5, "12 00:15:00", "12 01:00:00"),
    set(6, "12 00:15:00", null),
    set(7, "11 20:00:00", "11 21:00:00", null),
    set(8, "11 20:00:00", "11 21:00:00", null),
  ]);
  // Sets 1 and 2 only touch at 21:00, which is no overlap, and 7 and 8 have no stage.
  expect(findSlotConflicts(slots)).toEqual([
    { slotId: "4", conflictsWith: ["5"] },
    { slotId: "5", conflictsWith: ["4"] },
  ]);
});

test("a day shows its hours and the sets beyond them, and what is planned elsewhere has a day too", () => {
  const slots = timeSlotsOf([
    set(1, "12 00:30:00", "12 02:45:00"),
    set(2, "11 09:15:00", null),
    set(3, "20 10:00:00", null),
  ]);
  const days = scheduleDaysOf([...DAYS, day("2027-06-10", "08:00", "20:00", "build")], slots);
  // The first day grows to whole hours around its sets, from 09:15 to 02:45, and the build day is
  // left out.
  expect(
    days.map(({ date, start, end, slots: sets }) => [date, start / 60, end / 60, sets.map(({ id }) => id)]),
  ).toEqual([
    ["2027-06-11", 9, 27, ["2", "1"]],
    ["2027-06-12", 12, 24, []],
    ["2027-06-20", 10, 11, ["3"]],
  ]);
});
