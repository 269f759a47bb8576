/*
 * Pins down how show days, nights, room windows, stay sheets and settings are worked out from
 * plain values. Several cases put the same question to the page's functions and to the local API's
 * programme, and expect one answer, so a rule changed on one side fails here until the other
 * follows. The tests that need stored days build their own `World`, so they share no rows.
 */
import { expect, test } from "vitest";
import { eventDays as eventDayList } from "@/artists/event-days";
import { stages } from "@/artists/stages";
import { parse } from "@/kernel/api/record";
import { eventDayOf, eventDays, timeOnDay, workDayOf as workDayAt } from "../../../local-api/artists/programme.ts";
import { World } from "../../../local-api/world.ts";
import { nearestTime } from "./live/cue-times";
import { isMove } from "./MoveCueDialog";
import { defaultDay } from "./plan/production-days";
import { settingsChanges } from "./plan/settings-changes";
import { datedWindow, defaultWindow } from "./rooms/room-window";
import { itemsByDay } from "./sheets/stay-days";
import { dayOf, showDaysOf, startDay, timeOn, workDayOf } from "./show-days";

/**
 * The middle day of most cases; the dates written out around it are its neighbours, so changing it
 * means changing those too.
 */
const DAY = "2027-07-03";

// Twelve hours either way is the limit and still counts; zero, null and fractions of a minute
// don't.
test.each([
  [720, true],
  [-720, true],
  [721, false],
  [0, false],
  [null, false],
  [2.5, false],
])("%j minutes can be moved by: %j", (minutes, isOne) => expect(isMove(minutes)).toBe(isOne));

// The room is had from two hours before the start until an hour after the end, so 20:00 to 21:30
// gives 18:00 to 22:30. Without an end, two hours after the start stand in: 23:30 gives 01:30. In
// the last row the set belongs to the night of 2 July, which puts 23:00 on the evening before its
// 01:00 start.
test.each([
  ["20:00", "21:30", "18:00", "22:30", "2027-07-03 18:00:00", "2027-07-03 22:30:00"],
  ["23:30", "", "21:30", "01:30", "2027-07-03 21:30:00", "2027-07-04 01:30:00"],
  ["01:00", "02:00", "23:00", "03:00", "2027-07-02 23:00:00", "2027-07-03 03:00:00"],
])("a set from %s to %j has its room from %s to %s", (start, end, from, until, startsAt, endsAt) => {
  const set = { startsAt: `${DAY} ${start}:00`, endsAt: end && `${DAY} ${end}:00` };
  expect(defaultWindow(set, DAY)).toEqual({ from, until });
  const day = { date: dayOf([], set.startsAt), kind: "show" };
  expect(datedWindow(timeOn([], day, from), until)).toEqual({ startsAt, endsAt });
  // A set on another day than the one asked for suggests no times.
  expect(defaultWindow(set, "2027-07-09")).toEqual({ from: "", until: "" });
});

test.each([
  ["build", "2025-07-03"],
  ["show", "2025-07-03"],
  ["break", "2025-07-07"],
] as const)("a new %s day is offered beside the known ones", (kind, date) => {
  // The known days are out of order on purpose. Build and show are offered the day before the
  // earliest, 4 July, and a break the day after the latest, 6 July.
  expect(defaultDay(kind, [{ date: "2025-07-06" }, { date: "2025-07-04" }], DAY)).toBe(date);
  expect(defaultDay(kind, [], DAY)).toBe(DAY);
});

test("an event without show days has those of its own dates, and opens at the next one", () => {
  // The end at 06:00 on 5 July still belongs to the night of the 4th, so the 5th is no day of its
  // own.
  const days = showDaysOf([], { startDate: "2027-07-02 12:00:00", endDate: "2027-07-05 06:00:00" });
  expect(days.map(({ date }) => date)).toEqual(["2027-07-02", DAY, "2027-07-04"]);
  // Today is within the days, then before them, then after them, where the last day is taken.
  expect([startDay(days, DAY), startDay(days, "2027-01-01"), startDay(days, "2028-01-01")]).toEqual([
    DAY,
    "2027-07-02",
    "2027-07-04",
  ]);
});

test("a postponed event has its old days and its new ones while buyers don't know those", () => {
  const event = { startDate: "2027-07-02 12:00:00", endDate: "2027-07-03 23:00:00" };
  const planned = { startDate: "2027-07-03 12:00:00", endDate: "2027-07-04 23:00:00" };
  // Its date lies in both plans, so it also shows that a day with a record isn't listed twice.
  const record = parse(eventDayList.of, { id: 1, date: DAY, day_kind: "show" });
  for (const records of [[], [record]])
    expect(showDaysOf(records, event, planned).map(({ date }) => date)).toEqual(["2027-07-02", DAY, "2027-07-04"]);
  // Without a planned date that differs, one show record is enough to keep the event's own dates
  // out.
  expect(showDaysOf([record], event)).toMatchObject([{ date: DAY }]);
  // An empty planned start doesn't count as a move, which leaves the two dates of the event.
  expect(showDaysOf([], event, { startDate: "" })).toHaveLength(2);
});

test("a plan opens at the next show, and once there is none at the day on which the site is taken down", () => {
  const kinds = { "2027-07-02": "build", [DAY]: "show", "2027-07-04": "break" };
  const days = Object.entries(kinds).map(([date, kind]) => ({ date, kind, startTime: "08:00", endTime: "20:00" }));
  // On 2 July the show is still to come. On the 4th no show is left, so the first remaining day of
  // another kind is taken. On the 5th nothing is left, and the last show is.
  const opened = ["2027-07-02", "2027-07-04", "2027-07-05"].map((today) => startDay(days, today, "show"));
  expect(opened).toEqual([DAY, "2027-07-04", DAY]);
});

test("a night that is over within a day has one date, however late it ends", () => {
  const days = showDaysOf([], { startDate: `${DAY} 23:00:00`, endDate: "2027-07-04 07:00:00" });
  expect(days.map(({ date }) => date)).toEqual([DAY]);
});

test("a time that is entered is the nearest one", () =>
  expect(nearestTime("00:10", "2027-07-03 23:50:00")).toBe("2027-07-04 00:10:00"));

// On the pages and at the desks alike: a night until six, or until eight, and the next show from seven on.
test.each([
  ["04:59", "2027-07-02", "2027-07-02"],
  ["05:00", DAY, "2027-07-02"],
  ["06:59", DAY, "2027-07-02"],
  ["07:00", DAY, DAY],
])("%s is of %s after an evening, and of %s after a night until six", (time, afterEvening, afterNight) => {
  // With an end at 08:00 the first night runs past the start of the next show at 07:00; from that
  // start on, the time belongs to the new day all the same.
  for (const [endTime, day] of [
    ["23:30", afterEvening],
    ["06:00", afterNight],
    ["08:00", afterNight],
  ] as const) {
    const world = new World();
    // Clears the days the world starts with, so that the two created below are the ones that
    // decide.
    for (const { id } of eventDays(world).all()) eventDays(world).remove(id);
    const days = [
      { date: "2027-07-02", startTime: "22:00", endTime, kind: "show" },
      { date: DAY, startTime: "07:00", endTime: "12:00", kind: "show" },
    ];
    // The fields of a stored row that don't matter here; the dates and times come from `days`, so
    // both sides judge the same programme.
    const row = { eventId: "101", day_kind: "show", version: 1, created_at: "", updated_at: "" };
    for (const { date, startTime, endTime: end_time } of days)
      eventDays(world).create({ ...row, date, start_time: startTime, end_time });

    const at = `${DAY} ${time}:00`;
    expect([dayOf(days, at), eventDayOf(world, "101", at)]).toEqual([day, day]);
    expect(workDayOf(days, at)).toBe(workDayAt(world, "101", at));
    // The same clock time entered on 2 July: 04:59 is part of its night and lands on the 3rd,
    // whereas 07:00 belongs to the next day's show and so means the morning of the 2nd.
    const entered = day === DAY ? `2027-07-02 ${time}:00` : at;
    expect([timeOn(days, days[0]!, time), timeOnDay(world, "101", "2027-07-02", time)]).toEqual([entered, entered]);
  }
  // A build day has no night, so an early hour stays on its own date.
  expect(timeOn([], { date: DAY, kind: "build" }, "04:30")).toBe(`${DAY} 04:30:00`);
});

test("the doors of a night that begins at midnight open on the evening before", () => {
  const world = new World();
  const [show] = eventDays(world).all(({ eventId, day_kind }) => eventId === "101" && day_kind === "show");
  // Changes the stored show in place, to match `night` below on the page's side.
  Object.assign(show!, { date: DAY, start_time: "00:00", end_time: "06:00" });
  const night = { date: DAY, kind: "show", startTime: "00:00", endTime: "06:00" };
  for (const [time, entered] of [
    ["23:30", "2027-07-02 23:30:00"],
    ["02:00", `${DAY} 02:00:00`],
  ] as const)
    expect([timeOn([night], night, time), timeOnDay(world, "101", DAY, time)]).toEqual([entered, entered]);
});

test("a stay is in runs of the same day, with what has no date apart", () => {
  // The cast is enough because `itemsByDay` reads nothing but `startsAt`.
  const item = (key: string, startsAt: string | null) => ({ key, startsAt }) as never;
  const runs = itemsByDay([
    item("a", `${DAY} 09:00`),
    item("b", `${DAY} 15:00`),
    item("c", "2027-07-04"),
    item("d", null),
  ]);
  expect(runs.map(([day, items]) => [day, items.length])).toEqual([
    [DAY, 2],
    ["2027-07-04", 1],
    ["", 1],
  ]);
});

test("only what differs of the running order's settings is saved", () => {
  const settings = { minChangeoverMinutes: 20, actTurnaroundMinutes: null, arrivalBufferMinutes: 60, version: 4 };
  const stage = parse(stages.of, { id: 1, name: "Lakeside", closed_days: ["2027-07-04", DAY], version: 7 });
  // The same closed days in another order are no change, so no stage is listed. `toEqual` would
  // also pass with `settings` present but undefined.
  const reordered = { ...stage, closedDays: [DAY, "2027-07-04"] };
  expect(settingsChanges(settings, [stage], { ...settings, stages: [reordered] })).toEqual({ stages: [] });

  const edited = { ...stage, opensAt: "12:00" };
  // Emptying a setting is a change too: null is sent as the new value, with the version it was
  // read at and without the untouched settings.
  const changed = settingsChanges(settings, [stage], { ...settings, minChangeoverMinutes: null, stages: [edited] });
  expect(changed.settings).toEqual({ input: { minChangeoverMinutes: null }, version: 4 });
  expect(changed.stages).toMatchObject([{ stage: { version: 7 }, values: { opensAt: "12:00" } }]);
});
