import { searchable, searchWords } from "../src/kit/values/typed-search.ts";

export interface Page<Row> {
  rows: Row[];
  total: number;
  /** The first is 1. */
  page: number;
  perPage: number;
  offset: number;
  hasMore: boolean;
  nextCursor: string | null;
}

const count = (text: string | undefined) => (/^\d+$/.test(text ?? "") ? Number(text) : undefined);

/** The page that a query asks for, by `page`, `offset` or `cursor`, with `per_page`, `perPage` or `limit`. */
export function pageOf<Row>(rows: Row[], query: Record<string, string | undefined>, usualSize = 100): Page<Row> {
  const perPage = count(query.per_page ?? query.perPage ?? query.limit) || usualSize || 1;
  const offset = count(query.offset ?? query.cursor ?? query.page_after) ?? ((count(query.page) || 1) - 1) * perPage;
  const end = offset + perPage;
  const hasMore = end < rows.length;
  const place = { page: Math.floor(offset / perPage) + 1, perPage, offset, nextCursor: hasMore ? String(end) : null };
  return { rows: rows.slice(offset, end), total: rows.length, hasMore, ...place };
}

/** The forms in which the platform answers with a page. */
export const paged = {
  meta: ({ rows, page, perPage, total }) => ({ data: rows, meta: { page, per_page: perPage, total } }),
  offset: ({ rows, total, perPage, offset }) => ({ data: rows, pagination: { total, limit: perPage, offset } }),
  items: ({ rows, page, perPage, total, hasMore }) => ({
    data: { items: rows, page, per_page: perPage, total, has_more: hasMore },
  }),
  cursor: ({ rows, nextCursor, hasMore }) => ({ data: { items: rows, next_cursor: nextCursor, has_more: hasMore } }),
} satisfies Record<string, (page: Page<unknown>) => object>;

/** The rows in whose texts each word of the query's `search_query`, `search` or `q` is found, in any way of writing. */
export function searchIn<Row>(
  rows: Row[],
  query: Record<string, string | undefined>,
  textsOf: (row: Row) => (string | null | undefined)[],
): Row[] {
  const words = searchWords(query.search_query ?? query.search ?? query.q ?? "");
  if (!words.length) return rows;
  return rows.filter((row) => {
    const text = searchable(textsOf(row).join("\n"));
    return words.every((word) => text.includes(word));
  });
}
