/*
 * Checks both directions between recurrence objects and rule strings, above all what is left out
 * when writing and what is replaced when reading.
 */
import { expect, test } from "vitest";
import { buildRecurrenceRule, parseRecurrenceRule, type TaskRecurrence } from "./recurrence";

/**
 * Equals what the parser falls back to, so the cases below list just their differences from it.
 */
const weekly: TaskRecurrence = { frequency: "weekly", interval: 1, byDay: ["MO"], end: { kind: "never" } };

// Days come out sorted, an interval of 1 is not written, and an empty until date leaves no UNTIL.
test.each<[Partial<TaskRecurrence>, string]>([
  [
    { interval: 2, byDay: ["TH", "MO"], end: { kind: "count", count: 6 } },
    "FREQ=WEEKLY;INTERVAL=2;BYDAY=MO,TH;COUNT=6",
  ],
  [{ frequency: "daily", end: { kind: "until", date: "2027-03-05" } }, "FREQ=DAILY;UNTIL=20270305T235959Z"],
  [{ byDay: [], end: { kind: "until", date: "" } }, "FREQ=WEEKLY"],
])("%o is written as %s", (recurrence, rule) => expect(buildRecurrenceRule({ ...weekly, ...recurrence })).toBe(rule));

// Spaces and case don't matter, and unusable values fall back. A dashed UNTIL isn't recognised, so
// COUNT applies there; in the last row both are readable and UNTIL wins.
test.each<[string | null, Partial<TaskRecurrence>]>([
  [null, {}],
  [";", {}],
  ["freq=monthly; interval = 3", { frequency: "monthly", interval: 3, byDay: [] }],
  ["FREQ=HOURLY", {}],
  ["FREQ=WEEKLY;BYDAY=XX,tu;INTERVAL=-2;COUNT=0", { byDay: ["TU"] }],
  ["FREQ=DAILY;UNTIL=2027-03-05;COUNT=4", { frequency: "daily", byDay: [], end: { kind: "count", count: 4 } }],
  ["FREQ=WEEKLY;UNTIL=20270305T235959Z;COUNT=4", { end: { kind: "until", date: "2027-03-05" } }],
])("%s is read as %o", (rule, recurrence) => expect(parseRecurrenceRule(rule)).toEqual({ ...weekly, ...recurrence }));
