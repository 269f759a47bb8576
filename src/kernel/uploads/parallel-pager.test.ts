/*
 * Checks that a list is read completely and handed over in order, whatever the order and size of
 * the answers. Most tests hold each answer back until they release it, which lets them settle
 * pages out of turn; the others use a server that answers at once but gives fewer rows than asked.
 * The arithmetic of placeOf is checked by itself and then inside a whole run.
 */
import { expect, test, vi } from "vitest";
import { ParallelPager, placeOf, type ListPagination, type OnPage } from "./parallel-pager";

interface Call extends ListPagination {
  knownTotal?: number;
  answer: () => void;
  fail: (reason: Error) => void;
}

/** A list of `total` rows whose pages answer when the test says so. */
function slowList(total: number, mostAtOnce?: number) {
  const calls: Call[] = [];
  const pager = new ParallelPager<ListPagination>(
    (offset, limit, knownTotal) =>
      new Promise((resolve, reject) => {
        const answer = () => resolve({ offset, limit, total });
        calls.push({ offset, limit, total, knownTotal, answer, fail: reject });
      }),
    (answer) => answer,
    mostAtOnce,
  );
  const pages: unknown[] = [];
  const onPage: OnPage<ListPagination> = (failure, _answer, page) =>
    pages.push(failure ?? `${page?.offset}${page?.done ? " done" : ""}`);
  return { calls, pager, pages, onPage };
}

test("pages load at once, at most so many, and arrive in order", async () => {
  const { calls, pager, pages, onPage } = slowList(1000, 3);
  const run = pager.run(100, 200, onPage);
  calls[0]!.answer();
  await vi.waitFor(() => expect(calls.map((call) => call.offset)).toEqual([0, 100, 300, 500]));
  expect(calls.map((call) => call.knownTotal)).toEqual([undefined, 1000, 1000, 1000]);

  // Offset 500 is answered before 100 and 300: its slot goes on to 700, but the page itself is
  // held back.
  calls[3]!.answer();
  await vi.waitFor(() => expect(calls).toHaveLength(5));
  // A failure frees its slot too, here for 900, and keeps its place in the order.
  calls[2]!.fail(new Error("lost"));
  await vi.waitFor(() => expect(calls).toHaveLength(6));
  expect(pages).toEqual(["0"]);
  for (const call of calls) call.answer();
  await run;
  expect(pages).toEqual(["0", "100", new Error("lost"), "500", "700", "900 done"]);
});

test("a server that gives fewer rows at a time than it is asked for leaves no gaps", async () => {
  const asked: string[] = [];
  const pages: unknown[] = [];
  const pager = new ParallelPager<ListPagination>(
    async (offset, limit) => {
      asked.push(`${offset}+${limit}`);
      return { offset, limit: Math.min(limit, 100), total: 520 };
    },
    (answer) => answer,
  );
  await pager.run(100, 250, (_failure, _answer, page) => pages.push(page?.offset));
  // The ranges are 100 to 350 and 350 to 600. In the first the server gives 100, 100 and 50; in
  // the second 450 + 100 passes 520, so nothing more is asked.
  expect(pages).toEqual([0, 100, 200, 300, 350, 450]);
  expect(asked).toContain("300+50");
});

test.each([0, 80])("a list of %s rows takes one page", async (total) => {
  const { calls, pager, pages, onPage } = slowList(total);
  const run = pager.run(100, 200, onPage);
  calls[0]!.answer();
  await run;
  expect(pages).toEqual(["0 done"]);
  expect(calls).toHaveLength(1);
});

test("a failed first page ends the list", async () => {
  const { calls, pager, pages, onPage } = slowList(1000);
  const run = pager.run(100, 200, onPage);
  // Without a first answer there is no total to plan the other pages by, so the run ends here.
  calls[0]!.fail(new Error("lost"));
  await run;
  expect(pages).toEqual([new Error("lost")]);
});

test("nothing follows an abort", async () => {
  const { calls, pager, pages } = slowList(1000, 2);
  const run = pager.run(100, 100, (_failure, _answer, page) => {
    pages.push(page?.offset);
    if (page?.offset === 100) pager.abort();
  });
  calls[0]!.answer();
  await vi.waitFor(() => expect(calls).toHaveLength(3));
  // Page 200 is ready and waiting when page 100 arrives and aborts, so the abort must stop the
  // handing over as well as new requests.
  calls[2]!.answer();
  calls[1]!.answer();
  await run;
  expect(pages).toEqual([0, 100]);
});

test.each([
  ["all that was asked for", 100, 250, 100],
  ["fewer, without saying so", 50, 250, 50],
  ["the last rows", 50, 50, 100],
  ["nothing", 0, 250, 100],
])("an answer with %s says where the next begins", (_what, given, total, limit) => {
  // For an empty answer, a limit of 0 would put the next start on the same offset, so the 100 that
  // was asked for is kept.
  expect(placeOf({ sent: given, total, hasMore: null }, { offset: 0, limit: 100 })).toEqual({
    offset: 0,
    limit,
    total,
  });
});

test.each([
  ["says whether there are more", 40, true],
  ["says nothing", 100, false],
])("a list is read to its end where the server doesn't count its rows and %s", async (_what, most, tells) => {
  const found: number[] = [];
  const totals: unknown[] = [];
  const pager = new ParallelPager(
    async (offset, limit, known) => {
      const sent = Math.min(limit, most, 230 - offset);
      // With 40 rows at a time, each answer before the last claims one row more than was seen: 41,
      // 81 and so on to 201, then 230. With 100 and no word about more, a full page stands for a
      // further one: 101, 201, 230.
      const hasMore = tells ? offset + sent < 230 : null;
      return { sent, place: placeOf({ sent, total: null, hasMore }, { offset, limit }, known) };
    },
    ({ place }) => place,
  );
  await pager.run(100, 500, (_failure, answer, page) => {
    found.push(answer!.sent);
    totals.push(page!.total);
  });
  expect(found.reduce((sum, sent) => sum + sent)).toBe(230);
  expect(totals.at(-1)).toBe(230);
});
