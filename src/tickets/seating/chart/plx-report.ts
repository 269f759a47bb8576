// What PLX found in a chart: sections, their rows and their seats, each read as one kind of item.
import { readList, readRecord, readText, toFiniteNumber } from "@/kernel/api/loose-values";
import { field, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { chartPath } from "./chart-service";

/**
 * One shape for all three levels, so that counting and filtering can walk the tree without knowing
 * which level they are on.
 */
export interface ReportItem {
  kind: "section" | "row" | "seat";
  code: string;
  label: string;
  /** In lower case; empty where the report gives none. */
  status: string;
  isGeneralAdmission: boolean;
  /**
   * A message that isn't an error counts as a warning.
   */
  messages: { isError: boolean; text: string }[];
  children: ReportItem[];
  /** These count the item and all below it. */
  errors: number;
  warnings: number;
  capacity: number;
  /**
   * Null where the report gives no number, which is not the same as expecting 0.
   */
  expected: number | null;
}

/**
 * Adds up one level only: each item's figure already includes what is below it. An empty list
 * gives 0.
 */
export const sumOf = (items: ReportItem[], figure: "errors" | "warnings" | "capacity"): number =>
  items.reduce((sum, item) => sum + item[figure], 0);

/**
 * The report may give true or false instead of a word; both end up as text that a ReportFilter can
 * be compared with.
 */
const statusOf = (value: unknown): string =>
  typeof value === "boolean" ? (value ? "valid" : "invalid") : (readText(value) ?? "").toLowerCase();

/**
 * Goes down from sections to rows to seats and builds the children first, since an item's figures
 * are added up from theirs. The items come keyed, and the key stands in for a missing code or
 * label.
 */
function readItems(items: unknown, kind: ReportItem["kind"] = "section"): ReportItem[] {
  return Object.entries(readRecord(items)).map(([key, value]) => {
    const item = readRecord(value);
    // A seat's valid flag goes before its status, and for sections and rows it is the other way
    // round. The second is read only where the first is null or missing.
    const status = statusOf(kind === "seat" ? (item.valid ?? item.status) : (item.status ?? item.valid));
    const below = kind === "section" ? readItems(item.rows, "row") : readItems(item.seats, "seat");
    // A general admission area is kept as one item, without children. Its capacity is then its own
    // figure, or 0 where none is given.
    const children = item.is_ga ? [] : below;
    // A message without a level is an error if its item is invalid, and otherwise a warning. It
    // may also be plain text, which is then used itself.
    const messages = readList(item.messages).map((message) => ({
      isError: (readRecord(message).level ?? (status === "invalid" && "error")) === "error",
      text: readText(readRecord(message).message ?? message) ?? "",
    }));
    // Of three messages with one error, above children with two errors and one warning, the item
    // gets 1 + 2 = 3 errors and 3 - 1 + 1 = 3 warnings.
    const errors = messages.filter(({ isError }) => isError).length;
    return {
      kind,
      code: readText(item.code) || key,
      label: readText(item.label) || key,
      status,
      isGeneralAdmission: !!item.is_ga,
      messages,
      children,
      errors: errors + sumOf(children, "errors"),
      warnings: messages.length - errors + sumOf(children, "warnings"),
      capacity: toFiniteNumber(item.capacity) ?? (kind === "seat" ? 1 : sumOf(children, "capacity")),
      expected: toFiniteNumber(item.expected_capacity),
    };
  });
}

export type ReportFilter = "all" | "valid" | "invalid";

/** An item stays where it has the status itself, or something below it does. */
export const filtered = (items: ReportItem[], filter: ReportFilter): ReportItem[] =>
  items
    .map((item) => ({ ...item, children: filtered(item.children, filter) }))
    .filter(({ status, children }) => filter === "all" || status === filter || children.length > 0);

/**
 * The task's status is read like an item's, so it is in lower case too.
 */
const PlxTask = record({ status: field(statusOf), message: text, detail: text, progress: optional(number) });
export type PlxTask = Infer<typeof PlxTask>;

export const plxValidationQuery = (eventId: string) =>
  recordQuery({
    path: chartPath(eventId, "/plx-validation"),
    of: record({
      task: optional(PlxTask),
      report: optional(field((report) => readItems(readRecord(report).sections))),
    }),
  });
