import type { QueryParams } from "./address";
import { failureStatus } from "./failures";
import { readRecord, toNumberOr } from "./loose-values";
import { readPage, type ListForm, type Page } from "./page";
import type { Schema } from "./record";

interface WholeList<Row> extends ListForm {
  of: Schema<Row>;
  /** The field that holds the rows, where it isn't `data` or `items`. */
  at?: string;
  /** How many rows are asked for at once; without it the server decides. */
  pageSize?: number;
  /** Asks for the list, from `place` on. */
  ask: (place?: QueryParams) => Promise<{ data: unknown }>;
  /** Gets the first rows of a long list while the others are read. */
  onFirst?: (rows: Row[]) => void;
}

/** All rows of a list, also where the server gives fewer at once than there are, or than it was asked for. */
export async function readWhole<Row>({ of, at, mayBeLeftOut, pageSize, ask, onFirst }: WholeList<Row>): Promise<Row[]> {
  const rows: Row[] = [];
  const known = new Set<string>();
  let size = pageSize;
  let cursor: string | null = null;
  let before = "";
  let isGuess = false;
  for (let page = 1; ; page++) {
    // Some lists go by the offset, some by the page.
    const numbered = size ? { limit: size, offset: (page - 1) * size, per_page: size, page } : undefined;
    const { data } = await ask(cursor ? { cursor, limit: size } : numbered).catch((failure: unknown) => {
      if (isGuess && [400, 404, 422].includes(failureStatus(failure)!)) return { data: [] };
      throw failure;
    });
    const part: Page<Row> = readPage(of, data, at, { mayBeLeftOut });
    // The server knows no pages.
    if (before && JSON.stringify(part.rows) === before) return rows;
    // A row that a new one has pushed on comes again. Without an id, two alike may be two.
    const isAgain = (row: Row) => !!before && !!readRecord(row).id && known.has(JSON.stringify(row));
    const found = part.rows.filter((row) => !isAgain(row));
    rows.push(...found);
    const { per_page, perPage = per_page, limit = perPage } = part.meta;
    const isFull = part.sent >= (toNumberOr(limit) || size || Infinity);
    if (page === 1) size = Math.min(size ?? Infinity, part.sent);
    cursor = part.nextCursor;
    const hasMore = part.hasMore ?? (!!cursor || (part.total === null ? isFull : page * size! < part.total));
    if (!hasMore || !found.length) return rows;
    // Where nobody counts the rows, a full page may have been the last.
    isGuess = part.hasMore === null && !cursor && part.total === null;
    before = JSON.stringify(part.rows);
    for (const row of found) known.add(JSON.stringify(row));
    if (page === 1) onFirst?.(found);
  }
}
