/*
 * Defines how transaction exports are read from the server and which rules their period must meet.
 * The same summary fields serve a finished task and an entry of the recent list. Problems with a
 * period share one set of names, whether found here before sending or reported by the server.
 */
import { conflictCopyOf, failureDetails, failureStatus } from "@/kernel/api/failures";
import { onlyTrue } from "@/kernel/api/fallback-fields";
import { isObject, readRecord } from "@/kernel/api/loose-values";
import { field, number, oneOf, parse, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { taskDownloadAction, type QueuedExportTask } from "@/kernel/downloads/export-task";
import { BRAND_CUSTOMERS_EXPORT_TASK_TYPE } from "@/orders/brand-customers.service";
import { numberOrNull, textOrNull } from "../report-fields";

export const KEPT_DAYS = 7;
export const LONGEST_RANGE_DAYS = 731;

const ExportSummary = record({
  brandId: text,
  expiresAt: textOrNull,
  rows: field((sent) => {
    const count = (file: string) => parse(numberOrNull, readRecord(sent)[file]);
    const counts = {
      tickets: count("transactions.csv"),
      events: count("events.csv"),
      tiers: count("ticket_tiers.csv"),
    };
    // Without an object the whole value is null, so the summary text can tell missing rows from
    // counted ones.
    return isObject(sent) ? counts : null;
  }),
  eventsTruncated: onlyTrue,
  eventLimit: numberOrNull,
});
export type ExportSummary = Infer<typeof ExportSummary>;

/**
 * Spreading the summary's fields lets an entry be passed to ExportSummaryText as it is.
 */
const TransactionExport = record({
  ...ExportSummary.fields,
  taskId: number,
  status: oneOf("running", "queued", "completed", "failed"),
  startedAt: textOrNull,
  dateFrom: textOrNull,
  dateTo: textOrNull,
  ready: onlyTrue,
  expired: onlyTrue,
});
export type TransactionExport = Infer<typeof TransactionExport>;

export const exportsPath = (brandId: string) => `brands/${brandId}/relationships/transaction-exports`;
export const recentExportsQuery = (brandId: string) =>
  listQuery({ path: exportsPath(brandId), at: "transaction_exports", of: TransactionExport });

/**
 * Null until the task has a download action with a summary object. belongsTo then assumes the
 * brand asked about.
 */
export function summaryOf(task: QueuedExportTask): ExportSummary | null {
  const summary = taskDownloadAction(task)?.summary;
  return isObject(summary) ? parse(ExportSummary, summary) : null;
}

/** A task names its brand only once it is finished. The file of a `list` is another export's. */
export const belongsTo = (brandId: string, task: QueuedExportTask): boolean =>
  task.type !== BRAND_CUSTOMERS_EXPORT_TASK_TYPE &&
  !readRecord(taskDownloadAction(task)?.summary).list &&
  (summaryOf(task)?.brandId || brandId) === brandId;

export interface ExportRange {
  dateFrom: string;
  dateTo: string;
}

/**
 * Days are compared as text, which is right only for year-month-day strings, whose text order is
 * their date order.
 */
export function rangeProblemOf({ dateFrom, dateTo }: ExportRange, today: string) {
  if (!dateFrom || !dateTo) return undefined;
  if (dateTo < dateFrom) return "order";
  if (dateTo > today) return "future";
  // From 2024-01-01 to 2026-01-01 is 731 days apart and too long; ending on 2025-12-31 gives 730
  // and passes, which is 731 days with both ends counted. Date-only strings parse as UTC, so clock
  // changes don't disturb the division.
  return (Date.parse(dateTo) - Date.parse(dateFrom)) / 86_400_000 >= LONGEST_RANGE_DAYS ? "tooLong" : undefined;
}

/** The key and the values of the text for a refused start; nothing where the server's own words serve. */
export function startProblemOf(failure: unknown): { key: string; max?: unknown } | undefined {
  const status = failureStatus(failure);
  if (status === 403) return { key: "problem.notAllowed" };
  if (status !== 400 && status !== 422) return { key: "problem.startFailed" };
  // A reason or max in the conflict copy overrides the one in the details; the local limit fills
  // in if neither has a max.
  const { reason, max = LONGEST_RANGE_DAYS } = { ...failureDetails(failure), ...readRecord(conflictCopyOf(failure)) };
  if (typeof reason !== "string") return undefined;
  // For example, "tooLong" becomes "range.tooLong" and "dates" becomes "invalid.dates"; the dialog
  // puts "export." in front.
  return { key: `${["order", "future", "tooLong"].includes(reason) ? "range" : "invalid"}.${reason}`, max };
}
