/*
 * Checks the rules behind the today page as plain functions, without rendering a screen. Most
 * tests are tables, in which a row holds the input and the expected result. Where a rule depends
 * on the time, it is handed the same fixed NOW, so the results don't change with the day on which
 * the tests run.
 */
import { expect, test } from "vitest";
import { getFormat } from "@/kernel/format/useFormat";
import { countdown } from "./countdown";
import type { Event } from "@/kernel/events/event";
import { chosenTypes } from "./EventTypeDialog";
import { buildOrinWorkItems } from "./orin-work";
import { emailProblem } from "./proposal-rules";
import { todayRelativeTime } from "./relative-time";
import { forecastDays } from "./weather/weather";
import { weatherScene } from "./weather/weather-scene";
import { withUnit } from "./weather/with-unit";

const NOW = Date.parse("2027-03-01T12:00:00Z");
/**
 * A moment so many seconds after NOW, or before it if negative.
 */
const from = (seconds: number) => new Date(NOW + seconds * 1000).toISOString();

// Ninety seconds are one and a half minutes, and the half goes upwards on both sides: 1.5 becomes
// 2, but -1.5 becomes -1. "soon" can't be parsed and gives null, as a missing moment does.
test.each([
  [from(30), "this minute"],
  [from(90), "in 2 minutes"],
  [from(-90), "1 minute ago"],
  [from(-7200), "2 hours ago"],
  [from(-86_400 * 9), "last week"],
  [null, null],
  ["soon", null],
])("%s reads as %s", (moment, text) => expect(todayRelativeTime(moment, "en-GB", NOW)).toBe(text));

// The days are counted on the venue's calendar: from the second to the tenth of March makes 8. An
// event without an end is over once its start has passed, and the last row shows that a
// cancellation comes before the count.
test.each([
  ["2027-03-10 20:00:00", "2027-03-10 23:00:00", ["daysToGo", { count: 8 }]],
  // In Auckland it is already the second of March.
  ["2027-03-02 20:00:00", "2027-03-02 23:00:00", ["today"]],
  ["2027-03-01 20:00:00", "2027-03-02 04:00:00", ["onNow"]],
  ["2027-02-20 20:00:00", "", ["over"]],
  ["", "", ["noDate"]],
  ["2027-03-10 20:00:00", "2027-03-10 23:00:00", ["cancelled"], true],
])("an event from %s to %s has the headline %j", (startDate, endDate, headline, flagCancelled = false) =>
  expect(countdown({ startDate, endDate, timezone: "Pacific/Auckland", flagCancelled }, new Date(NOW))).toEqual(
    headline,
  ),
);

/**
 * This draft has no problem of its own, so a refusal comes from what a row changes.
 */
const draft = { to: "a@b.example", cc: "", subject: "Hello", message: "Hi" };
// The rows also fix the order of the checks: a missing recipient is named before a missing
// subject, and a bad address in "to" before one in "cc". The comma in "Berg, Anna" belongs to a
// name and must not split the address.
test.each([
  [{}, undefined],
  [{ to: "Berg, Anna <anna@b.example>; Tom Lee <tom@b.example>" }, undefined],
  [{ to: " , ,", subject: "" }, ["needRecipient"]],
  [{ to: "a@b.example, b", cc: "c" }, ["badAddress", { address: "b" }]],
  [{ cc: "c" }, ["badAddress", { address: "c" }]],
  [{ subject: " ", message: "" }, ["needSubject"]],
  [{ message: " " }, ["needMessage"]],
])("an email with %j is refused for %j", (changes, problem) =>
  expect(emailProblem({ ...draft, ...changes })).toEqual(problem),
);

test("Orin's work names recent files once, also where their import is older", () => {
  const files = (...names: string[]) => names.map((filename) => ({ filename }));
  // The third import is too old to be listed, yet its file still counts as imported, which keeps
  // document 7 off the list.
  const imports = [
    { id: "1", createdAt: from(-60), status: "processing", documents: files("a.pdf", "b.pdf"), groups: [] },
    { id: "2", createdAt: from(-60), status: "needs_review", documents: files("c.pdf"), groups: [1, 2, 3] },
    { id: "3", createdAt: from(-86_400 * 3), status: "completed", documents: files("old.pdf"), groups: [] },
  ];
  // Without an analysis a document counts as pending, so new.pdf is still being worked on.
  const documents = [
    { id: "7", name: "old.pdf", uploadedAt: from(-60) },
    { id: "8", name: "new.pdf", uploadedAt: from(-60) },
    { id: "9", name: "torn.pdf", uploadedAt: from(-60), analysis: { status: "failed" } },
    { id: "10", name: "last month.pdf", uploadedAt: from(-86_400 * 30) },
  ];
  // The count changes its meaning with the state: the first import is at work and counts its 2
  // files, the second is done and counts its 3 groups.
  expect(buildOrinWorkItems(imports, documents, NOW)).toEqual([
    { id: "import-1", kind: "import", name: "a.pdf", count: 2, state: "working" },
    { id: "import-2", kind: "import", name: "c.pdf", count: 3, state: "done" },
    { id: "document-8", kind: "document", name: "new.pdf", state: "working" },
    { id: "document-9", kind: "document", name: "torn.pdf", state: "failed" },
  ]);
});

// Only the fields that a row names are compared; a scene may have others.
test.each([
  ["light thunderstorm with rain", 0, { kind: "storm", intensity: 0.8 }],
  ["overcast clouds", 0, { kind: "clouds", particles: 0, fallMs: 0, driftMs: 120_000 }],
  ["drizzle", 0, { kind: "rain", intensity: 0.35, fallMs: 1027 }],
  ["Heavy snow shower", 200, { kind: "snow", wind: 1, driftMs: 72_000, slantPx: 48 }],
])("%s in a wind of %i km/h makes the scene %j", (conditions, wind, scene) =>
  expect(weatherScene(conditions, wind, "km/h")).toMatchObject(scene),
);

// The number and its unit are joined by a no-break space, which is swapped for a plain one to
// match the table. A unit without a Russian form stays as it is.
test.each([
  [18.5, "km/h", "18,5 км/ч"],
  [4, "mm", "4 мм"],
  [9, "kn", "9 kn"],
  [9, null, "9"],
])("%d in the server's unit %s reads in Russian as %s", (value, unit, text) =>
  expect(withUnit(value, unit, getFormat("ru"))?.replace("\u00a0", " ")).toBe(text),
);

// Both ends count, so the first to the twelfth of March makes 12. An event that ends sooner still
// gets the 7 passed in, and one that is over or too far ahead gets none.
test.each([
  ["2027-03-10", "2027-03-12", 12],
  ["2027-03-02", "2027-03-02", 7],
  ["2027-02-28", "2027-03-03", 7],
  ["2027-03-20", "2027-03-21", 0],
  ["2027-02-20", "2027-02-21", 0],
])("an event from %s to %s needs a forecast of %i days", (startDate, endDate, days) =>
  expect(forecastDays({ startDate, endDate, timezone: "UTC" }, 7, new Date(NOW))).toBe(days),
);

test("a primary type that was unticked is sent as none", () => {
  const event = { eventType: { concert: true, festival: true }, primaryEventType: "concert", version: 4 } as object;
  // The unticked type has to be sent as false and not just left out, and it can't stay the primary
  // one.
  expect(chosenTypes(event as Event, ["festival", "clubShow"])).toMatchObject({
    eventType: { concert: false, festival: true, clubShow: true },
    primaryEventType: null,
  });
  expect(chosenTypes(event as Event, ["concert"]).primaryEventType).toBe("concert");
});
