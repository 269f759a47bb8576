import { isValidElement } from "react";
import { getI18n } from "react-i18next";
import { searchable, searchWords } from "../values/typed-search";
import { valueIn, type DataTableColumn, type TableSort } from "./column";

/** What a value, or the values of a list or record, say: one a line, so that no search runs from one into the next. */
function searchableText(value: unknown, depth = 3): string {
  if (typeof value === "string" || typeof value === "number" || typeof value === "bigint") return String(value);
  if (value instanceof Date) return value.toJSON() ?? "";
  if (typeof value !== "object" || value === null || depth === 0 || isValidElement(value)) return "";
  // Nobody sees a record's id, so a hit in it would look like a mistake.
  return Object.entries(value)
    .map(([key, part]) => (key === "id" ? "" : searchableText(part, depth - 1)))
    .join("\n");
}

/** A search over the named fields, or else all columns and the whole row. It reads each row only once. */
export function rowSearch<Row>(columns: readonly DataTableColumn<Row>[], searchColumnKeys: readonly string[] = []) {
  const isRestricted = searchColumnKeys.length > 0;
  const searched: readonly DataTableColumn<Row>[] = isRestricted
    ? searchColumnKeys.map((key) => columns.find((column) => column.key === key) ?? { key })
    : columns;
  const texts = new Map<Row, string>();

  function read(row: Row): string {
    const cells = searched.map((column) => column.copyValueNormalizer?.(row) ?? valueIn(column, row));
    const text = searchable(searchableText(isRestricted ? cells : [row, ...cells], 4));
    texts.set(row, text);
    return text;
  }

  return (rows: readonly Row[], searchText: string): readonly Row[] => {
    const words = searchWords(searchText);
    const isFound = (text: string) => words.every((word) => text.includes(word));
    return words.length ? rows.filter((row) => isFound(texts.get(row) ?? read(row))) : rows;
  };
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

function compareKeys(a: number | string, b: number | string, texts: Intl.Collator): number {
  if (typeof a === "number" && typeof b === "number") return a - b;
  if (typeof a === "string" && typeof b === "string") return texts.compare(a, b);
  return typeof a === "number" ? -1 : 1;
}

/**
 * Numbers (also those written as text) by size, then texts as the interface's language sorts them. Rows without a value
 * stay at the end in both directions, and equal rows keep their order.
 */
export function orderRowsBy<Row>(
  rows: readonly Row[],
  valueOf: (row: Row) => unknown,
  direction: TableSort["direction"],
): Row[] {
  const sign = direction === "asc" ? 1 : -1;
  const texts = new Intl.Collator(getI18n()?.language);
  return rows
    .map((row) => ({ row, key: sortKeyOf(valueOf(row)) }))
    .sort((a, b) => {
      if (a.key === null || b.key === null) return Number(a.key === null) - Number(b.key === null);
      return sign * compareKeys(a.key, b.key, texts);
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
  return column.sortable ? orderRowsBy(rows, (row) => valueIn(column, row), sort.direction) : rows;
}
