import { readRecord, readText } from "@/kernel/api/loose-values";
import { readPage } from "@/kernel/api/page";
import { contentOf, type Schema } from "@/kernel/api/record";
import type { QueryParams } from "@/kernel/api/address";
import { sizeOf, type PagedQuery, type PageRequest } from "@/kernel/cache/queries";
import type { OptionSource, SearchOption } from "@/kernel/pickers/SearchSelect";
import { bankingGet, type BankingRead } from "./banking-reads";

const PICKER_PAGE_SIZE = 25;

const PLACES = {
  /** From 1, with `pagination.total`. */
  page: ({ page }) => ({ page }),
  /** With `has_more` and perhaps `total_count`. */
  pageFromZero: ({ page }) => ({ page: page - 1 }),
  /** With `has_more` and `page_after`. */
  pageAfter: ({ cursor }) => ({ page_after: cursor }),
  /** With `hasMore` and `nextPageToken`. */
  pageToken: ({ cursor }) => ({ page_token: cursor, page_after: cursor }),
  /** With `pagination.next_cursor`. */
  cursor: ({ cursor }) => ({ cursor }),
} satisfies Record<string, (request: PageRequest) => QueryParams>;

interface BankingPagedRead<Row> extends BankingRead<Row> {
  paging?: keyof typeof PLACES;
  /** Turns the search and the filters into what is sent, where that differs: a period into two days, say. */
  toParams?: (usual: Record<string, string | undefined>) => QueryParams;
}

/** The bank may leave out an empty list. One that it counts is missing. */
function readBankingPage<Row>(of: Schema<Row>, body: unknown) {
  const content = contentOf(body);
  const holdsList = Array.isArray(content) || Object.values(readRecord(content)).some(Array.isArray);
  const empty = readPage(of, { ...readRecord(body), items: [] });
  return holdsList || empty.total ? readPage(of, body) : empty;
}

/** A list in any of the bank's forms of paging, for `usePagedList` and `useShowMore`. */
export function bankingPagedQuery<Row>(read: BankingPagedRead<Row>): PagedQuery<Row> {
  const { key, path, of, paging = "page", toParams = (usual) => usual } = read;
  const queryKey = read.params ? [...key, read.params] : key;
  const isByCursor = paging !== "page" && paging !== "pageFromZero";
  return {
    key: queryKey,
    isByCursor,
    async fetchPage(request, signal) {
      const { search, filters, pageSize } = request;
      const asked = {
        ...read.params,
        ...toParams({ search, ...filters }),
        ...PLACES[paging](request),
        limit: pageSize,
      };
      const params = Object.fromEntries(Object.entries(asked).filter(([, value]) => (value ?? "") !== ""));
      const page = readBankingPage(of, (await bankingGet(String(key[1]), path, { params, signal, queryKey })).data);
      const nextCursor = page.nextCursor ?? (readText(page.meta.page_after) || null);
      const seen = (request.page - 1) * pageSize + page.rows.length;
      const mayGoOn = page.total === null ? page.sent >= pageSize : seen < page.total;
      const hasMore = isByCursor ? !!nextCursor && page.hasMore !== false : (page.hasMore ?? mayGoOn);
      const isTotalUsable = !page.rows.length || (page.total ?? 0) >= seen + Number(hasMore);
      const total = isTotalUsable ? page.total : null;
      return { ...page, nextCursor, hasMore, total, cutTo: sizeOf({ ...page, nextCursor, total }, request).cutTo };
    },
  };
}

/** A list in numbered pages, as what a `SearchSelect` offers. */
export function optionSourceOf<Row, Option extends SearchOption>(
  { key, fetchPage }: PagedQuery<Row>,
  toOption: (row: Row) => Option,
): OptionSource<Option> {
  return {
    key,
    async search(search, { page }) {
      const found = await fetchPage({ page, pageSize: PICKER_PAGE_SIZE, search }, new AbortController().signal);
      return { options: found.rows.map(toOption), hasMore: found.hasMore };
    },
  };
}
