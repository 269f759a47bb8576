/*
 * Checks how suggestions and summaries are read from loose server data, what an approval sends,
 * and how decisions change cached lists. The reading tests parse small objects and compare only
 * the fields that matter. The decision tests work on the real shared query client: they record a
 * decision, then look at a list already in the cache or at a page that arrives afterwards.
 */
import { afterEach, expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import { mergeAssistantReceipts, recordDecidedSuggestions } from "./assistant-receipts";
import { AssistantSuggestion, AssistantSummary, suggestionEditsBody, suggestionsPath } from "./assistant-suggestion";

const read = (sent: object) => parse(AssistantSuggestion, sent);
/**
 * A valid flow that the cases below alter one field at a time; the 3 among the words is there to
 * be dropped, as only text is kept.
 */
const flow = {
  trigger_type: "comment_keyword",
  trigger_config: { words: ["vip", 3] },
  action_type: "send_ticket_link",
};

// Each case gives a name, what is sent and the fields expected. Unknown or missing values must
// give a usable suggestion rather than an error, down to an empty object.
test.each<[string, object, object]>([
  [
    "an unknown kind",
    { kind: "story", payload: { caption: "?" } },
    { kind: "unknown", rawKind: "story", payload: { kind: "unknown" } },
  ],
  [
    "an unknown trigger",
    { kind: "flow", payload: { ...flow, trigger_type: "wink" } },
    { kind: "flow", payload: { kind: "unknown" } },
  ],
  [
    "an event named in the action alone",
    { kind: "flow", payload: { ...flow, action_config: { event_id: "7", message_template: "Hi" } } },
    { payload: { kind: "flow", flow: { eventId: 7, words: ["vip"], message: "Hi" } } },
  ],
  [
    "an older name of the excerpt",
    { kind: "reply", payload: { original_text: "When?" } },
    { payload: { reply: { originalExcerpt: "When?" } } },
  ],
  [
    "a zone that isn't one",
    { timezone: "Quay Street", event: { name: "Lights" } },
    { timeZone: null, eventName: "Lights" },
  ],
  [
    "a zone of the payload",
    { payload: { timezone: "Europe/London", event_name: "Foxes" } },
    { timeZone: "Europe/London", eventName: "Foxes" },
  ],
  [
    "unknown actions",
    { available_actions: ["undo", "frame"], editable_fields: ["text", ""] },
    { availableActions: ["undo"], editableFields: ["text"] },
  ],
  [
    "nothing at all",
    {},
    { id: 0, status: "unknown", editableFields: null, transitions: [], appliedRef: { publishingItemIds: [] } },
  ],
])("reads a suggestion with %s", (_, sent, expected) => expect(read(sent)).toMatchObject(expected));

test("counts are never below none", () => {
  const summary = parse(AssistantSummary, {
    pending: -3,
    pending_by_kind: { post: -1, reply: 2 },
    auto_applied_last_7_days: 4,
  });
  expect(summary).toMatchObject({
    pending: 0,
    pendingByKind: { post: 0, reply: 2 },
    autoAppliedLast7Days: 4,
    nextMilestones: [],
  });
});

test("an approval sends only what was changed", () => {
  expect(suggestionEditsBody({})).toEqual({});
  const media = [{ url: "a.jpg", kind: "image" }];
  // An empty caption and a null time are changes too and must be sent; only fields that are absent
  // are left out.
  expect(suggestionEditsBody({ caption: "", scheduledAt: null, media })).toEqual({
    caption: "",
    scheduled_at: null,
    media,
  });
});

/**
 * Starts with the key of the suggestions path, by which the lists are found, and ends with the
 * filters that decide whether a row still fits.
 */
const LIST = [...keyOfPath(suggestionsPath("10")), { kind: "page" }, "more", { filters: { status: "pending" } }];
const pending = (id: number, lockVersion = 1) => read({ id, lock_version: lockVersion, status: "pending" });
const applied = (id: number, lockVersion: number) => read({ id, lock_version: lockVersion, status: "applied" });
/**
 * One array of ids per page, so a test also sees that rows stay on their own page.
 */
const rowsOf = () =>
  queryClient
    .getQueryData<{ pages: { rows: AssistantSuggestion[] }[] }>(LIST)!
    .pages.map((page) => page.rows.map(({ id }) => id));

// Decisions live in the same cache and would otherwise carry over into the next test.
afterEach(() => queryClient.clear());

test("a decided suggestion leaves the lists that it no longer fits, also those that the server made before", () => {
  queryClient.setQueryData(LIST, {
    pages: [{ rows: [pending(1), pending(2)] }, { rows: [pending(3)] }],
    pageParams: [],
  });
  recordDecidedSuggestions("10", [applied(2, 2)]);
  // Suggestion 2 is now applied and the list asks for pending ones, so it goes; the others keep
  // their pages.
  expect(rowsOf()).toEqual([[1], [3]]);
  const late = { rows: [pending(1), pending(2)], nextCursor: "2" };
  // The late page still has 2 at version 1 while the decision holds version 2. The row is dropped
  // and the cursor stays as it was.
  expect(mergeAssistantReceipts("10", late, { status: "pending" })).toEqual({ rows: [pending(1)], nextCursor: "2" });
  // Without filters the row still fits, so it is replaced by its decided copy instead of removed.
  expect(mergeAssistantReceipts("10", late).rows).toEqual([pending(1), applied(2, 2)]);
  // Decisions are kept per brand, so another brand's page comes back unchanged.
  expect(mergeAssistantReceipts("11", late, { status: "pending" })).toEqual(late);
});

test("of two copies of a suggestion the newer one holds", () => {
  recordDecidedSuggestions("10", [applied(5, 4)]);
  // Version 3 arrives after version 4 was recorded and must not displace it.
  recordDecidedSuggestions("10", [pending(5, 3)]);
  expect(mergeAssistantReceipts("10", { rows: [pending(5, 3)] }).rows).toEqual([applied(5, 4)]);
  // Version 6 is newer than the recorded 4, so here the page is right and the decision gives way.
  expect(mergeAssistantReceipts("10", { rows: [pending(5, 6)] }).rows).toEqual([pending(5, 6)]);
});
