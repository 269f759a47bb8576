import { isValidElement } from "react";
import { fieldOf, type DataTableColumn, type TableSort } from "./column";

/** Whether a value, or any value of a list or record, contains the lower-case text. */
export function containsText(value: unknown, text: string, depth = 3): boolean {
  if (typeof value === "string") return value.toLowerCase().includes(text);
  if (typeof value === "number" || typeof value === "bigint") return String(value).includes(text);
  if (value instanceof Date) return containsText(value.toJSON(), text);
  if (typeof value !== "object" || value === null || depth === 0 || isValidElement(value)) return false;
  // Nobody sees a record's id, so a hit in it would look like a mistake.
  return Object.entries(value).some(([key, part]) => key !== "id" && containsText(part, text, depth - 1));
}

export function filterRows<Row>(
  rows: readonly Row[],
  columns: readonly DataTableColumn<Row>[],
  searchText: string,
  searchColumnKeys: readonly string[] = [],
): readonly Row[] {
  const text = searchText.trim().toLowerCase();
  if (!text) return rows;
  const columnMatches = (row: Row, key: string, column?: DataTableColumn<Row>) =>
    containsText(column?.copyValueNormalizer?.(row) ?? fieldOf(row, key), text);

  if (searchColumnKeys.length > 0) {
    const searched = searchColumnKeys.map((key) => ({ key, column: columns.find((column) => column.key === key) }));
    return rows.filter((row) => searched.some(({ key, column }) => columnMatches(row, key, column)));
  }
  return rows.filter(
    (row) => containsText(row, text) || columns.some((column) => columnMatches(row, column.key, column)),
  );
}

type SortKey = number | string | null;

/** Ignores case and puts "Row 9" before "Row 10". A collator's own options for that make it several times slower. */
const comparable = (text: string) => text.toLowerCase().replace(/\d+/g, (digits) => digits.padStart(15, "0"));

function sortKeyOf(value: unknown): SortKey {
  if (value instanceof Date) return sortKeyOf(value.getTime());
  if (typeof value === "string") {
    const text = value.trim();
    if (!text) return null;
    const number = Number(text);
    return Number.isNaN(number) ? comparable(text) : number;
  }
  if (typeof value === "boolean" || typeof value === "bigint") return Number(value);
  return typeof value === "number" && !Number.isNaN(value) ? value : null;
}

const collator = new Intl.Collator();

function compareKeys(a: number | string, b: number | string): number {
  if (typeof a === "number" && typeof b === "number") return a - b;
  if (typeof a === "string" && typeof b === "string") return collator.compare(a, b);
  return typeof a === "number" ? -1 : 1;
}

/**
 * Numbers (also those written as text) by size, then texts as people sort them. Rows without a value stay at the end
 * in both directions, and equal rows keep their order.
 */
export function orderRowsBy<Row>(
  rows: readonly Row[],
  valueOf: (row: Row) => unknown,
  direction: TableSort["direction"],
): Row[] {
  const sign = direction === "asc" ? 1 : -1;
  return rows
    .map((row) => ({ row, key: sortKeyOf(valueOf(row)) }))
    .sort((a, b) => {
      if (a.key === null || b.key === null) return Number(a.key === null) - Number(b.key === null);
      return sign * compareKeys(a.key, b.key);
    })
    .map(({ row }) => row);
}

/** The rows in the order of a sort; a sort that no column can serve leaves them as they are. */
export function sortRows<Row>(
  rows: readonly Row[],
  columns: readonly DataTableColumn<Row>[],
  sort: TableSort | null | undefined,
): readonly Row[] {
  const column = sort && columns.find(({ key }) => key === sort.key);
  if (!column) return rows;
  const { sortFn } = column;
  if (sortFn) return rows.toSorted(sort.direction === "asc" ? sortFn : (a, b) => -sortFn(a, b));
  return column.sortable ? orderRowsBy(rows, (row) => fieldOf(row, column.key), sort.direction) : rows;
}
