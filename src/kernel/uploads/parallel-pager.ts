import type { Page } from "../api/page";
import { readRecord, toNumberOr } from "../api/loose-values";

export interface ListPagination {
  limit: number;
  offset: number;
  total: number;
  /** The server doesn't count its rows, and there are at least `total`. */
  isUncounted?: boolean;
}

/**
 * Where an answer stands in its list. A server may give fewer rows than it was asked for, and may not even say so; `known`
 * is the total of an answer before.
 */
export function placeOf(
  { sent, total, hasMore }: Pick<Page<unknown>, "sent" | "total" | "hasMore">,
  { offset, limit }: Pick<ListPagination, "offset" | "limit">,
  known?: number,
): ListPagination {
  const counted = total ?? known;
  const all = counted ?? offset + sent + Number(sent > 0 && (hasMore ?? sent === limit));
  const isUncounted = counted === undefined;
  return {
    offset,
    limit: offset + sent < all ? sent || limit : limit,
    total: all,
    ...(isUncounted && { isUncounted }),
  };
}

export type PageInfo = ListPagination & { done: boolean };

type FetchPage<Answer> = (offset: number, limit: number, total?: number) => Promise<Answer>;

/** Called once per page, in page order: with a failure, or with none, the answer and where it stands in the list. */
export type OnPage<Answer> = (failure: unknown, answer?: Answer, page?: PageInfo) => void;

function readPagination(answer: unknown): ListPagination {
  const { limit, offset, total } = readRecord(readRecord(answer).pagination);
  return { limit: toNumberOr(limit), offset: toNumberOr(offset), total: toNumberOr(total) };
}

/** Fetches a long list quickly: the first page, then the others several at a time, handed over in order. */
export class ParallelPager<Answer> {
  #aborted = false;

  constructor(
    private readonly fetchPage: FetchPage<Answer>,
    private readonly paginationOf: (answer: Answer) => ListPagination = readPagination,
    private readonly mostAtOnce = 6,
  ) {}

  async run(firstSize: number, pageSize: number, onPage: OnPage<Answer>): Promise<void> {
    const settled: { deliver: () => void }[][] = [];
    let delivered = 0;
    const fetchPage = (offset: number, limit: number, total?: number) =>
      this.fetchPage(offset, limit, total).then(
        (answer) => {
          const place = this.paginationOf(answer);
          const info = { ...place, done: place.offset + place.limit >= place.total };
          return { info, deliver: () => onPage(null, answer, info) };
        },
        (failure: unknown) => ({ info: undefined, deliver: () => onPage(failure) }),
      );
    const settle = (number: number, pages: { deliver: () => void }[]) => {
      settled[number] = pages;
      for (let next = settled[delivered]; next && !this.#aborted; next = settled[delivered]) {
        delivered += 1;
        for (const page of next) if (!this.#aborted) page.deliver();
      }
    };
    /** A server may give fewer rows at a time than it is asked for: then the rest of the range is fetched after them. */
    const loadRange = async (number: number, offset: number, size: number) => {
      const pages = [];
      for (let from = offset, end = offset + size; from < end && !this.#aborted;) {
        const page = await fetchPage(from, end - from, isUncounted ? undefined : total);
        pages.push(page);
        total = Math.max(total, page.info?.total ?? 0);
        const given = page.info?.done ? 0 : (page.info?.limit ?? 0);
        from = given > 0 ? from + given : end;
      }
      settle(number, pages);
    };

    const first = await fetchPage(0, firstSize);
    settle(0, [first]);
    if (!first.info) return;
    const { isUncounted, limit } = first.info;
    let { total } = first.info;
    // Where nobody counts the rows, only a page that isn't full is known to be the last.
    const size = isUncounted ? limit : pageSize;
    let number = 1;
    let offset = first.info.offset + first.info.limit;
    const loadOthers = async () => {
      while (!this.#aborted && offset < total) {
        const from = offset;
        offset += size;
        await loadRange(number++, from, size);
      }
    };
    await Promise.all(Array.from({ length: this.mostAtOnce }, loadOthers));
  }

  /** No page is handed over and none requested any more; requests on their way end unseen. */
  abort(): void {
    this.#aborted = true;
  }
}
