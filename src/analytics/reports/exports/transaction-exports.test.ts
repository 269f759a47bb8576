/*
 * Checks which finished tasks count as a transaction export of brand 10.
 */
import { expect, test } from "vitest";
import type { QueuedExportTask } from "@/kernel/downloads/export-task";
import { belongsTo } from "./transaction-exports";

// The number 10 matches the text "10" after parsing. The third summary names no brand, so its list
// alone rules it out; the fourth is ruled out by its type.
test.each([
  ["export_transactions", { brand_id: 10 }, true],
  ["export_transactions", { brand_id: 11 }, false],
  ["export_event_list", { list: "tickets", event_id: 101 }, false],
  ["export_brand_customers", undefined, false],
])("a finished task of the type %s with the summary %j is the brand's transactions: %s", (type, summary, isTheirs) => {
  const actions = [{ id: "file", type: "download", summary }];
  const task: QueuedExportTask = { id: "1", type, status: "completed", progress: 100, actions };
  expect(belongsTo("10", task)).toBe(isTheirs);
});
