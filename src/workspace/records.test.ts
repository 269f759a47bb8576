/*
 * Checks how server records become the workspace's own values and back: subjects, tasks, filings,
 * fees, due days and the permissions of a role. The tests call these functions directly, with no
 * screen and no server, and the tables name each case by its input. Several cases pin down what
 * happens to null, zero or a missing value, because a lost null or 0 would change what the server
 * stores or finds.
 */
import { expect, test, vi } from "vitest";
import { artists } from "@/artists/artists";
import { parse } from "@/kernel/api/record";
import { taskDueState } from "./days";
import { mergeDocumentSubject } from "./document-filing";
import { rolePermissions } from "./role-permissions";
import { isSameSubject, subjectFromKey, subjectFromServer, subjectToServer } from "./subject";
import { mapTask, taskListQuery, taskUpdatePayload } from "./tasks";

test.each([
  ["artist", "17", { type: "artist", artistId: 17 }],
  ["artist", null, { type: "artist", artistId: 0 }],
  ["jury_member", "4", { type: "jury_member", juryMemberId: "4" }],
  ["production", null, { type: "production" }],
])("the subject %s %s is read and written back", (kind, id, subject) => {
  expect(subjectFromServer(kind, id)).toEqual(subject);
  // An artist without an id reads as 0 and goes back as "0", while a production without one is
  // written with its kind alone. toEqual lets an undefined id pass for a missing one, but not a
  // null id.
  expect(subjectToServer(subjectFromServer(kind, id))).toEqual({
    kind,
    ...(id && { id }),
    ...(kind === "artist" && { id: id ?? "0" }),
  });
});

// Two person kinds with the same number are the same subject; a stage with that number is not.
test.each([
  ["artist:7", "speaker:7", true],
  ["special_guest:7", "filmmaker:7", true],
  ["artist:7", "speaker:8", false],
  ["artist:7", "stage:7", false],
  ["event", "production", false],
])("%s and %s are the same subject: %s", (one, other, isSame) =>
  expect(isSameSubject(subjectFromKey(one), subjectFromKey(other))).toBe(isSame),
);

test("an unknown subject is the event, and the log says so", () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  expect(subjectFromServer("venue", "3")).toEqual({ type: "event" });
  expect(log).toHaveBeenCalledOnce();
  log.mockRestore();
});

// Either sign is enough: a completion time makes an open task done, and so does the status "done"
// without a time.
test.each([
  [{ status: "open", completed_at: "2027-01-01T00:00:00Z" }, true],
  [{ status: "done", completed_at: null }, true],
  [{ status: "in_progress" }, false],
])("a task of the server's %o is done: %s", (sent, done) => {
  expect(mapTask({ id: 1, title: "Book", assignees: [{ customer_id: 4 }], ...sent })).toMatchObject({
    id: "1",
    done,
    assignee: undefined,
    taskAssignees: [{ customerId: "4", customerName: "" }],
  });
});

test("an emptied due date and subject are cleared on the server", () => {
  // Both nulls have to be sent: a key that was left out would not say that the value is to be
  // cleared.
  expect(taskUpdatePayload({ dueDate: null, subject: { type: "event" } })).toEqual({
    due_date: null,
    subject_kind: "event",
    subject_id: null,
  });
});

// An event_id of 0 stays in the query although it is falsy, and a space becomes %20.
test.each([
  [{ event_id: 0, module: "a b" }, "?event_id=0&module=a%20b"],
  [{}, ""],
])("the filter %o asks for %j", (filter, query) => expect(taskListQuery(filter)).toBe(query));

test.each([
  ["2027-06-11", { state: "overdue", daysPast: 1 }],
  ["2027-06-12", { state: "due-today" }],
  ["2027-06-19", { state: "due-soon", daysAhead: 7 }],
  ["2027-06-20", { state: "upcoming", daysAhead: 8 }],
  ["soon", { state: "no-due-date" }],
])("a task due %s is %o just before midnight", (dueDate, state) => {
  // Month 5 is June. At 23:59 on the 12th the 19th is little more than six times 24 hours away,
  // yet it counts as 7 days ahead, so calendar days are what counts.
  expect(taskDueState({ dueDate, done: false }, new Date(2027, 5, 12, 23, 59))).toMatchObject(state);
});

test("a filing keeps what a change doesn't name, and notes when it was archived", () => {
  const filed = mergeDocumentSubject("5", undefined, { section_key: "finance" });
  expect(filed).toMatchObject({ document_id: "5", section_key: "finance", subject_kind: "event", archived: false });
  const archived = mergeDocumentSubject("5", filed, { archived: true });
  expect(archived).toMatchObject({ section_key: "finance", archived: true, archived_at: expect.any(String) });
  expect(mergeDocumentSubject("5", archived, { archived: false }).archived_at).toBeNull();
});

test("a fee in yen has no cents", () => {
  // Yen has no smaller unit, so 50000 stays 50000 both ways; dividing by 100 would make it 500.
  const artist = parse(artists.of, { id: 3, display_name: "Ren", fee_amount_cents: 50000, fee_currency: "JPY" });
  expect(artist.performanceFeeAmount).toBe(50000);
  expect(artists.toBody(artist)).toMatchObject({ fee_amount_cents: 50000 });
});

test("finance deletes documents but keeps no schedule; without a role nothing is allowed", () => {
  expect(rolePermissions("finance")).toMatchObject({ canDeleteDocuments: true, canManageSchedule: false });
  // Looking at the values instead of the names also covers a permission that is added later.
  expect(Object.values(rolePermissions()).filter(Boolean)).toEqual([]);
});
