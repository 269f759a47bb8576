/*
 * Checks the timeline's arithmetic without drawing anything: where bars stand, how far they can be
 * dragged, which set is on air and where its card hangs. Two event days and five sets are parsed
 * once and shared by the tests, which look up a set and its day by the set's id.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { eventDays } from "../event-days";
import { programmingItems, timeSlotsOf } from "../programming-items";
import { scheduleDaysOf } from "./schedule-days";
import { stages } from "../stages";
import { groupItemsByVenue } from "./programme";
import {
  barOf,
  findOnAirPerformance,
  latestStartOn,
  MEASURES,
  movedBy,
  onAirCardPlacement,
  resized,
  timelineBarGeometry,
} from "./timeline";
import type { BarEdge } from "./timeline";

const STAGES = ["1", "2"].map((id) => parse(stages.of, { id, name: `Stage ${id}` }));
/**
 * A null end stays null, so a set can be open-ended.
 */
const item = (id: number, start: string, end: string | null, venue_id = 1) =>
  parse(programmingItems.of, { id, start_at: `2027-06-${start}:00`, end_at: end && `2027-06-${end}:00`, venue_id });
/**
 * NIGHT runs from 18:00 to 02:00, which is 480 minutes. Set 5 ends after EVENING closes at 23:00
 * and stretches that day to 01:00.
 */
const [NIGHT, EVENING] = scheduleDaysOf(
  [
    parse(eventDays.of, { id: 1, date: "2027-06-11", start_time: "18:00", end_time: "02:00" }),
    parse(eventDays.of, { id: 2, date: "2027-06-12", start_time: "18:00", end_time: "23:00" }),
  ],
  timeSlotsOf([
    item(1, "11 20:00", "11 21:00"),
    item(2, "11 21:00", "11 22:00"),
    item(3, "11 21:00", null, 2),
    item(4, "11 23:30", "12 00:30", 2),
    item(5, "12 23:30", "13 00:30"),
  ]),
);
const dayOf = (id: string) => [NIGHT!, EVENING!].find(({ slots }) => slots.some((slot) => slot.id === id))!;
const slotOf = (id: string) => dayOf(id).slots.find((slot) => slot.id === id)!;

// 20:00 is 120 of 480 minutes, so 25%. Five minutes would be about 1% wide and are raised to the
// least width of 2.
test.each([
  ["20:00", "21:00", 25, 12.5],
  ["00:00", "02:00", 75, 25],
  ["18:00", "18:05", 0, 2],
  ["20:00", "", undefined, undefined],
  ["soon", "21:00", undefined, undefined],
])("on a night from 18:00 to 02:00, %s to %s stands at %s%% and is %s%% wide", (start, end, leftPct, widthPct) => {
  const bar = timelineBarGeometry(start, end, 18 * 60, 2 * 60, { minWidthPct: 2 });
  expect([bar?.leftPct, bar?.widthPct]).toEqual([leftPct, widthPct]);
});

// Set 1 ends 180 minutes in; 33 more make 213, which rounds to 215, or 21:35. Set 5 would reach
// midnight and is held at 23:55, since a later start would belong to the next day.
test.each<[BarEdge, string, number, string]>([
  ["end", "1", 33, "2027-06-11 20:00 21:35"],
  ["end", "1", -200, "2027-06-11 20:00 20:05"],
  ["start", "1", -400, "2027-06-11 18:00 21:00"],
  ["both", "4", 45, "2027-06-12 00:15 01:15"],
  ["both", "4", 400, "2027-06-12 01:00 02:00"],
  ["both", "5", 30, "2027-06-12 23:55 00:55"],
])("dragging %s of set %s by %i minutes gives %s", (edge, id, minutes, expected) => {
  const [slot, day] = [slotOf(id), dayOf(id)];
  const bar = barOf(slot, day)!;
  const offsets = { startNormalized: bar.startOffsetMinutes, endNormalized: bar.endOffsetMinutes };
  const begun = { edge, slot, originClientX: 0, trackWidthPx: 800, totalMinutes: bar.totalMinutes, ...offsets };
  const latestStart = latestStartOn(day);
  const { date, startTime, endTime } = resized(
    movedBy(minutes, { ...begun, latestStart, previewStart: bar.startOffsetMinutes, previewEnd: bar.endOffsetMinutes }),
    day,
  );
  expect(`${date} ${startTime} ${endTime}`).toBe(expected);
});

// Both ends of a bar count, so at 21:00 the earlier set 1 still wins over set 2.
test.each([
  ["2027-06-11 21:00", "1"],
  ["2027-06-11 21:01", "2"],
  ["2027-06-12 00:15", "4"],
  ["2027-06-11 23:00", undefined],
  ["2027-06-12 21:30", undefined],
])("at %s set %s is on air", (now, id) => expect(findOnAirPerformance([NIGHT!], STAGES, now)?.slot.id).toBe(id));

test("the card of the set that is on hangs on its bar, or under its day where that is folded", () => {
  const onAir = { stage: STAGES[1]!, slot: slotOf("4") };
  const place = (isOpen: boolean) => onAirCardPlacement(onAir, [{ day: NIGHT!, isOpen, stages: STAGES }], 100)?.top;
  // Set 4 plays on the second stage, so one whole track lies above its own.
  expect(place(true)).toBe(MEASURES.dayHeader + MEASURES.track + MEASURES.cardInset);
  expect(place(false)).toBe(MEASURES.strip + MEASURES.gap);
});

test("programme items are grouped by venue, those without one last", () => {
  // The dates run backwards from the 14th to the 11th, so venue B has to list item 3 before item
  // 0.
  const items = ["B", "", "A", "B"].map((venue_label, at) => ({
    ...item(at, `1${4 - at} 10:00`, null),
    venueLabel: venue_label,
  }));
  const groups = groupItemsByVenue(items, "Unassigned venue");
  expect(groups.map((group) => [group.venueLabel, ...group.items.map(({ id }) => id)])).toEqual([
    ["A", "2"],
    ["B", "3", "0"],
    ["Unassigned venue", "1"],
  ]);
});
