import { queryOptions, type QueryKey, type QueryOptions } from "@tanstack/react-query";
import type { QueryParams } from "../api/address";
import { apiClient, linkClient } from "../api/api-client";
import { readRecord, toNumberOr } from "../api/loose-values";
import { readPage, tellsCursor, type ListForm, type Page } from "../api/page";
import { readAnswer, type Schema } from "../api/record";
import { readWhole } from "../api/whole-list";
import { keyOfPath } from "./refresh";

export interface Read<Value> {
  /** Read each path with one record: the path and its parameters are the cache's key. */
  path: string;
  of: Schema<Value>;
  params?: QueryParams;
  /** What `refreshEvent` and `refreshBrand` find it by, where the path doesn't name them. */
  eventId?: string;
  brandId?: string;
  /** For pages that a link opens: read without the session of whoever is signed in. */
  isPublic?: boolean;
  headers?: Record<string, string>;
}

interface ListRead<Row> extends Read<Row>, ListForm {
  /** The field that holds the rows, where it isn't `data` or `items`. */
  at?: string;
}

const keyOf = (kind: string, { path, params, headers, eventId, brandId }: Read<unknown>): QueryKey => [
  ...keyOfPath(path),
  { kind, params, headers, eventId, brandId },
];

const ask = ({ path, params, headers, isPublic }: Read<unknown>, signal: AbortSignal) =>
  (isPublic ? linkClient : apiClient).get<unknown>(path, { params, headers, signal });

export const recordQuery = <Value>(read: Read<Value>) =>
  queryOptions({
    queryKey: keyOf("record", read),
    queryFn: async ({ signal }) => readAnswer(read.of, await ask(read, signal)),
  });

/** A whole list, or as much of it as `params` ask for. */
export const listQuery = <Row>(read: ListRead<Row>) =>
  queryOptions({
    queryKey: keyOf("list", read),
    async queryFn({ signal }) {
      const { of, at, mayBeLeftOut, params = {} } = read;
      if ("limit" in params || "per_page" in params) return readPage(of, (await ask(read, signal)).data, at, read).rows;
      return readWhole({
        of,
        at,
        mayBeLeftOut,
        ask: (place) => ask({ ...read, params: { ...params, ...place } }, signal),
      });
    },
  });

export interface PageRequest {
  /** From 1. */
  page: number;
  pageSize: number;
  cursor?: string;
  /** The pages are read one after the other, each with the cursor that the one before may have brought. */
  isInOrder?: boolean;
  search?: string;
  sort?: { key: string; direction: "asc" | "desc" };
  filters?: Record<string, string>;
}

const PLACES = {
  page: ({ page, pageSize }) => ({ page, per_page: pageSize }),
  offset: ({ page, pageSize }) => ({ offset: (page - 1) * pageSize, limit: pageSize }),
  either: ({ page, pageSize }) => ({ page, per_page: pageSize, offset: (page - 1) * pageSize, limit: pageSize }),
  cursor: ({ pageSize }) => ({ limit: pageSize }),
} satisfies Record<string, (request: PageRequest) => QueryParams>;

export interface PagedRead<Row> extends ListRead<Row> {
  /** `page` and `per_page` (the default), `offset` and `limit`, `either` with all four, or `cursor` and `limit`. */
  paging?: keyof typeof PLACES;
  /** The server's names for those, for `search`, `sort` and `direction`, and for filters, where they differ. */
  names?: Record<string, string>;
  /** Where new names aren't enough: turns the parameters into those that are sent. */
  toParams?: (usual: QueryParams) => QueryParams;
  /** `follows` names the kinds of records whose changes by colleagues are brought in. */
  meta?: QueryOptions["meta"];
}

interface ServedPage<Row> extends Page<Row> {
  hasMore: boolean;
  /** The size of page that the server gives, where it is smaller than was asked for and rows would be skipped. */
  cutTo?: number;
}

export interface PagedQuery<Row> {
  key: QueryKey;
  /** A page can only be asked for with the cursor of the one before. */
  isByCursor?: boolean;
  /** Whether a failed read is tried again, where the usual rule doesn't fit. */
  retry?: QueryOptions["retry"];
  meta?: QueryOptions["meta"];
  fetchPage: (request: PageRequest, signal: AbortSignal) => Promise<ServedPage<Row>>;
}

/** A server may give smaller pages than it is asked for, and may not even say so. */
export function sizeOf({ sent, total, hasMore, nextCursor, meta }: Page<unknown>, { page, pageSize }: PageRequest) {
  // After a cursor nothing is skipped.
  const isMore = total === null ? !!hasMore && !nextCursor : (page - 1) * pageSize + sent < total;
  const given = toNumberOr(meta.per_page ?? meta.perPage ?? meta.limit) || (isMore ? sent : 0);
  const size = given > 0 && given === sent ? Math.min(given, pageSize) : pageSize;
  return {
    cutTo: isMore && size < pageSize ? size : undefined,
    mayGoOn: total === null ? sent >= size : page * size < total,
  };
}

/** Whether an answer says anything of pages, such as their size, their number or where the next one begins. */
const tellsPages = (meta: Record<string, unknown>): boolean =>
  Object.entries(meta).some(([name, value]) => (value ?? "") !== "" && /pag[ei]|limit|offset|next/i.test(name));

/** A list that the server pages, for `usePagedList` or `useShowMore`. */
export function pagedQuery<Row>(read: PagedRead<Row>): PagedQuery<Row> {
  const { paging = "page", names = {}, toParams = (usual) => usual } = read;
  return {
    key: keyOf("page", read),
    isByCursor: paging === "cursor",
    meta: read.meta,
    async fetchPage(request, signal) {
      const { pageSize, cursor, isInOrder, search, sort, filters } = request;
      const order = { sort: sort?.key, direction: sort?.direction };
      const usual = { cursor, ...PLACES[paging](request), search, ...order, ...filters };
      const given = Object.entries(usual).filter(([, value]) => value !== undefined && value !== "");
      const named = Object.fromEntries(given.map(([name, value]) => [names[name] ?? name, value]));
      const answer = await ask({ ...read, params: toParams({ ...read.params, ...named }) }, signal);
      const page = readPage(read.of, answer.data, read.at, read);
      const tellsEnd = page.total !== null || page.hasMore !== null;
      const goesByCursor = paging === "cursor" || (isInOrder && !tellsEnd && (!!cursor || tellsCursor(page.meta)));
      if (!goesByCursor && !tellsEnd && page.sent > pageSize && !tellsPages(page.meta)) {
        // The server knows no pages, and gave the whole list.
        const total = page.rows.length;
        const [from, to] = isInOrder ? [0, total] : [(request.page - 1) * pageSize, request.page * pageSize];
        return { ...page, rows: page.rows.slice(from, to), total, hasMore: to < total };
      }
      const { cutTo, mayGoOn } = sizeOf(page, request);
      const hasMore = goesByCursor ? !!page.nextCursor && page.hasMore !== false : (page.hasMore ?? mayGoOn);
      return { ...page, cutTo, hasMore };
    },
  };
}

/** Pages that are read one after the other, for `useInfiniteQuery`. */
export const pagesInOrder = <Row>({ fetchPage }: PagedQuery<Row>, request: Omit<PageRequest, "page" | "cursor">) => ({
  initialPageParam: { page: 1, cursor: undefined as string | undefined },
  queryFn: ({ pageParam, signal }: { pageParam: Pick<PageRequest, "page" | "cursor">; signal: AbortSignal }) =>
    fetchPage({ ...request, ...pageParam, isInOrder: true }, signal),
  getNextPageParam: ({ hasMore, nextCursor }: ServedPage<Row>, all: unknown[]) =>
    hasMore ? { page: all.length + 1, cursor: nextCursor ?? undefined } : undefined,
});

/** All rows of a list that the server pages, such as to choose from them by name, or the first `most`. */
export async function readPages<Row>({ fetchPage }: PagedQuery<Row>, signal: AbortSignal, most?: number) {
  // A row that a new one has pushed onto the next page comes again.
  const all = new Map<unknown, Row>();
  let pageSize = most ?? 100;
  let before = "";
  let cursor: string | undefined;
  for (let page = 1; ; page++) {
    const { rows, hasMore, cutTo, nextCursor } = await fetchPage({ page, pageSize, cursor, isInOrder: true }, signal);
    const now = JSON.stringify(rows);
    // A server that knows no pages gives the same again.
    if (now === before) return [...all.values()];
    for (const row of rows) all.set(readRecord(row).id ?? row, row);
    if (!hasMore || !rows.length || all.size >= (most ?? Infinity)) return [...all.values()].slice(0, most);
    before = now;
    cursor = nextCursor ?? undefined;
    pageSize = cutTo ?? pageSize;
  }
}

/** The same for a screen. */
export const wholeQuery = <Row>(source: PagedQuery<Row>) =>
  queryOptions({ queryKey: [...source.key, "all"], queryFn: ({ signal }) => readPages(source, signal) });
