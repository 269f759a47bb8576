import { isObject, parseBinaryFlag, readRecord, readText, toFiniteNumber } from "./loose-values";
import { contentOf, field, mainList, onlyList, parse, UnreadableAnswer, type Schema } from "./record";

export interface Page<Row> {
  rows: Row[];
  /** How many rows came, with those that can't be read. */
  sent: number;
  /** The rows on all pages, where the server counts them. */
  total: number | null;
  hasMore: boolean | null;
  nextCursor: string | null;
  /** What else the answer says (sums, counts by status), for `parse`. */
  meta: Record<string, unknown>;
}

const CURSORS = [
  "next_cursor",
  "nextCursor",
  "next_page_token",
  "nextPageToken",
  "next_after_id",
  "nextAfterId",
  "next_after",
  "nextAfter",
  "next_before_id",
  "nextBeforeId",
  "next_before",
  "nextBefore",
];

/** Whether the answer speaks of a next place, if only to say that there is none. */
export const tellsCursor = (fields: Record<string, unknown>): boolean => CURSORS.some((name) => name in fields);

/** The place of the next page, by any of its names. */
export const cursorIn = (fields: Record<string, unknown>): string | null =>
  CURSORS.map((name) => readText(fields[name])).find(Boolean) ?? null;

export interface ListForm {
  /** The server leaves the list out where it is empty. Otherwise an answer without one is a failure. */
  mayBeLeftOut?: boolean;
}

/** Reads a list in any of the platform's forms; `at` names the field with its rows. */
export function readPage<Row>(
  of: Schema<Row>,
  body: unknown,
  at = "items",
  { mayBeLeftOut }: ListForm = {},
): Page<Row> {
  const content = contentOf(body);
  const inner = { ...readRecord(content), ...readRecord(readRecord(content).attributes) };
  const {
    data: _data,
    included: _included,
    attributes: _attributes,
    [at]: _rows,
    ...beside
  } = { ...readRecord(body), ...inner };
  const outer = { ...beside, ...readRecord(beside.meta) };
  const meta = { ...outer, ...readRecord(outer.pagination) };
  const total = toFiniteNumber(meta.total ?? meta.total_count ?? meta.totalCount);
  const named = { ...readRecord(body), ...inner };
  // Null may stand for an empty list: where the count says so or, without one, under its own name or beside only paging.
  const isAlone = isObject(body) && Object.keys(named).every((name) => ["data", "meta", "pagination"].includes(name));
  const isNothing = content === null || (mayBeLeftOut && isObject(content) && !content.data);
  const isEmpty = total === 0 || (total === null && (named[at] === null || (isNothing && isAlone)));
  const known = [content, inner[at], inner.data, readRecord(body)[at], isEmpty && []];
  const rows = [...known, !(at in named) && onlyList(inner)].find(Array.isArray);
  if (!rows) throw new UnreadableAnswer("The answer holds no list.");
  return {
    rows: parse(mainList(of), rows),
    sent: rows.length,
    total,
    hasMore: parseBinaryFlag(meta.has_more ?? meta.hasMore),
    nextCursor: cursorIn(meta),
    meta,
  };
}

/** The rows of a short list, as they came. */
export const readRows = <Row>(body: unknown): Row[] =>
  readPage(
    field((row) => row as Row),
    body,
  ).rows;
