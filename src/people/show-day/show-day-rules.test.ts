import { expect, test } from "vitest";
import { stages } from "@/artists/stages";
import { parse } from "@/kernel/api/record";
import { nightOf } from "../../../local-api/people/cues.ts";
import { nearestTime } from "./live/cue-times";
import { isMove } from "./MoveCueDialog";
import { defaultDay } from "./plan/production-days";
import { settingsChanges } from "./plan/settings-changes";
import { datedWindow, defaultWindow } from "./rooms/room-window";
import { itemsByDay } from "./sheets/stay-days";
import { dayOf, showDaysOf, startDay, timeOn } from "./show-days";

const DAY = "2027-07-03";

test.each([
  [720, true],
  [-720, true],
  [721, false],
  [0, false],
  [null, false],
  [2.5, false],
])("%j minutes can be moved by: %j", (minutes, isOne) => expect(isMove(minutes)).toBe(isOne));

test.each([
  ["20:00", "21:30", "18:00", "22:30", "2027-07-03 18:00:00", "2027-07-03 22:30:00"],
  ["23:30", "", "21:30", "01:30", "2027-07-03 21:30:00", "2027-07-04 01:30:00"],
  ["01:00", "02:00", "23:00", "03:00", "2027-07-02 23:00:00", "2027-07-03 03:00:00"],
])("a set from %s to %j has its room from %s to %s", (start, end, from, until, startsAt, endsAt) => {
  const set = { startsAt: `${DAY} ${start}:00`, endsAt: end && `${DAY} ${end}:00` };
  expect(defaultWindow(set, DAY)).toEqual({ from, until });
  expect(datedWindow({ from, until }, DAY, set.startsAt)).toEqual({ startsAt, endsAt });
  expect(defaultWindow(set, "2027-07-09")).toEqual({ from: "", until: "" });
});

test.each([
  ["build", "2025-07-03"],
  ["show", "2025-07-03"],
  ["break", "2025-07-07"],
] as const)("a new %s day is offered beside the known ones", (kind, date) => {
  expect(defaultDay(kind, [{ date: "2025-07-06" }, { date: "2025-07-04" }], DAY)).toBe(date);
  expect(defaultDay(kind, [], DAY)).toBe(DAY);
});

test("an event without show days has those of its own dates, and opens at the next one", () => {
  const days = showDaysOf([], "2027-07-02", "2027-07-04");
  expect(days.map(({ date }) => date)).toEqual(["2027-07-02", DAY, "2027-07-04"]);
  expect([startDay(days, DAY), startDay(days, "2027-01-01"), startDay(days, "2028-01-01")]).toEqual([
    DAY,
    "2027-07-02",
    "2027-07-04",
  ]);
});

test("what is after midnight belongs to the night of a show", () => {
  expect(timeOn({ date: DAY, kind: "show" }, "01:30")).toBe("2027-07-04 01:30:00");
  expect(timeOn({ date: DAY, kind: "build" }, "04:30")).toBe("2027-07-03 04:30:00");
  expect(nearestTime("00:10", "2027-07-03 23:50:00")).toBe("2027-07-04 00:10:00");
});

test.each([
  ["04:59", "2027-07-02"],
  ["05:00", DAY],
])("what starts at %s is of the same day on its page and on the day sheets", (time, day) => {
  const startsAt = `${DAY} ${time}:00`;
  expect([dayOf(startsAt), nightOf(startsAt)]).toEqual([day, day]);
});

test("a stay is in runs of the same day, with what has no date apart", () => {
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
  const reordered = { ...stage, closedDays: [DAY, "2027-07-04"] };
  expect(settingsChanges(settings, [stage], { ...settings, stages: [reordered] })).toEqual({ stages: [] });

  const edited = { ...stage, opensAt: "12:00" };
  const changed = settingsChanges(settings, [stage], { ...settings, minChangeoverMinutes: null, stages: [edited] });
  expect(changed.settings).toEqual({ input: { minChangeoverMinutes: null }, version: 4 });
  expect(changed.stages).toMatchObject([{ stage: { version: 7 }, values: { opensAt: "12:00" } }]);
});
