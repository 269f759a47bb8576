import { readRecord, toNumberOr } from "../api/loose-values";

export interface ListPagination {
  limit: number;
  offset: number;
  total: number;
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
    const settled: (() => void)[] = [];
    let delivered = 0;
    const load = async (number: number, offset: number, limit: number, total?: number) => {
      const page = await this.fetchPage(offset, limit, total).then(
        (answer) => {
          const place = this.paginationOf(answer);
          const info = { ...place, done: place.offset + place.limit >= place.total };
          return { info, deliver: () => onPage(null, answer, info) };
        },
        (failure: unknown) => ({ info: undefined, deliver: () => onPage(failure) }),
      );
      settled[number] = page.deliver;
      for (let next = settled[delivered]; next && !this.#aborted; next = settled[delivered]) {
        delivered += 1;
        next();
      }
      return page.info;
    };

    const first = await load(0, 0, firstSize);
    if (!first) return;
    let number = 1;
    let offset = first.offset + first.limit;
    const loadOthers = async () => {
      while (!this.#aborted && offset < first.total) {
        const from = offset;
        offset += pageSize;
        await load(number++, from, pageSize, first.total);
      }
    };
    await Promise.all(Array.from({ length: this.mostAtOnce }, loadOthers));
  }

  /** No page is handed over and none requested any more; requests on their way end unseen. */
  abort(): void {
    this.#aborted = true;
  }
}
