/*
 * Checks which export tasks count as those of one ticket list. Each row overrides parts of a
 * completed task and of its file's summary; the rest equals the target.
 */
import { expect, test } from "vitest";
import type { QueuedExportTask } from "@/kernel/downloads/export-task";
import { taskMatchesTarget } from "./useEventListExport";

test.each([
  [{}, {}, true],
  [{}, { event_id: 102 }, false],
  [{}, { include_add_ons: false }, false],
  [{ status: "running" }, { layout: "columns" }, true],
  [{ type: "export_event_list" }, {}, true],
  [{ status: "running", type: "export_brand_customers" }, {}, false],
])("a task %j with the summary %j is this export's: %s", (task, changes, matches) => {
  // `event_id` is a number here while the target's id is the text "101", so the rows that match
  // also cover the conversion.
  const summary = { list: "tickets", event_id: 101, layout: "rows", include_add_ons: true, ...changes };
  const actions = [{ id: "file", type: "download", summary }];
  const whole = { id: "1", type: "", status: "completed", progress: 0, actions, ...task } as QueuedExportTask;
  expect(taskMatchesTarget(whole, "101", { list: "tickets", layout: "rows", includeAddOns: true })).toBe(matches);
});
