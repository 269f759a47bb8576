/*
 * Tests where a work item leads for each role, which totals are refused, and when a snoozed item
 * returns. Items and totals pass through the same readers as server answers, so the reading of
 * their fields is tested along with the rules.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { SNOOZE_PRESETS } from "./snooze-presets";
import { readSummary, WorkItem, workItemDestination } from "./work-items";

/**
 * Takes values under the server's names, such as `account_id`; the ids are set so that a row needs
 * to name only what matters to it.
 */
const item = (values: object) => parse(WorkItem, { id: 1, account_id: 2, subject_id: 3, ...values });
const S = "/brand/10/social";

test.each([
  ["owner", { kind: "comment" }, { to: `${S}/comments?account_id=2&comment_id=3` }],
  ["support", { kind: "dm", support_thread_id: 7 }, { to: `${S}/inbox?thread_id=7` }],
  ["curator", { kind: "dm", support_thread_id: 7 }, { reason: "needsSupport" }],
  [
    "curator",
    { kind: "mention", subject_type: "story_mention" },
    { to: `${S}/activity?account_id=2&subject_type=story_mention&subject_id=3` },
  ],
  ["support", { kind: "approval" }, { reason: "needsAdmin" }],
  ["admin", { kind: "approval" }, { to: `${S}/publish?item_id=3` }],
  ["promoter", { kind: "comment" }, { reason: "readOnly" }],
  ["owner", { kind: "comment", account_id: null }, { reason: "unavailable" }],
  ["owner", { kind: "review" }, { reason: "unavailable" }],
])("for the %s an item of %o leads to %o", (role, values, place) => {
  // No staff flag is passed, so the role alone decides. The order of the query's parts is compared
  // too, since the address is one string.
  expect(workItemDestination(item(values), "10", role)).toEqual(place);
});

test("totals that contradict each other are no totals", () => {
  const summary = { open_total: 3, by_priority: { urgent: 1, high: 1 } };
  // The priorities add up to 2 of 3 open items, which is allowed, and the missing `low` is filled
  // in as 0. Four overdue out of three open can't be, so the second reading throws.
  expect(readSummary({ data: summary })).toMatchObject({ isExact: true, byPriority: { urgent: 1, high: 1, low: 0 } });
  expect(() => readSummary({ data: { ...summary, overdue_open: 4 } })).toThrow("Invalid work queue summary response");
});

test("an item snoozed late in the evening is back in the morning, whatever the clocks do that night", () => {
  // In much of Europe the clocks go forward during this night, so 9:00 is 8.5 hours away there,
  // not 9.5. Adding a fixed number of hours would miss it; in a zone without the change this
  // passes either way.
  const evening = new Date(2026, 2, 28, 23, 30);
  expect(SNOOZE_PRESETS.tomorrow(evening)).toEqual(new Date(2026, 2, 29, 9));
  expect(SNOOZE_PRESETS.laterToday(evening).getTime() - evening.getTime()).toBe(3 * 3_600_000);
});
