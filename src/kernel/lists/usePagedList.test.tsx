/*
 * Runs the list hooks and the reads beneath them against a `fetch` that is played here, and checks
 * the rows they show, the queries they send and the address they leave. The variables below are
 * the server's state: `serve` answers from them, tests change them to play another server or a
 * change of its data, and `beforeEach` sets them back. `open` draws a hook inside a router and the
 * shared query client, and `expectRows` waits until its table has settled. Some tests put a
 * `fetch` of their own in place, which the next `beforeEach` replaces.
 */
import { QueryClientProvider, useQuery } from "@tanstack/react-query";
import { act, renderHook, waitFor } from "@testing-library/react";
import { createContext, use, type ReactNode } from "react";
import { createMemoryRouter, RouterProvider } from "react-router";
import { beforeEach, describe, expect, onTestFinished, test, vi } from "vitest";
import { shownToasts } from "@/kit/popups/toast";
import { useDataTable } from "@/kit/table/useDataTable";
import { loadTexts } from "@/test/texts";
import { id, record, text } from "../api/record";
import { listQuery, pagedQuery, readPages, recordQuery, type PagedRead } from "../cache/queries";
import { queryClient } from "../cache/query-client";
import { refresh } from "../cache/refresh";
import { useInnerPages } from "./useInnerPages";
import { usePagedList, useShowMore } from "./usePagedList";

const Stall = record({ id, name: text });
const stalls = (more: Partial<PagedRead<{ id: string; name: string }>> = {}) =>
  pagedQuery({ path: "events/1/stalls", of: Stall, ...more });

let stored: number[];
let asked: string[];
/** The rows that the server gives at most, and whether it says so. */
let most: number;
let tellsSize: boolean;
/**
 * Answers the next request in place of `serve`, and that one only. A promise that never settles
 * keeps a list loading.
 */
let nextAnswer: Response | Promise<Response> | undefined;

/** Pages the stored ids in whichever way it is asked; only numbered pages come with a total. */
function serve({ searchParams: query }: URL): Response {
  // The cap applies before the start is worked out: page 3 with per_page=20 and `most` at 2 gives
  // 2 rows at most, from index (3 - 1) * 2 = 4.
  const size = Math.min(Number(query.get("per_page") ?? query.get("limit") ?? 100), most);
  const from = Number(query.get("offset") ?? query.get("cursor") ?? (Number(query.get("page") ?? 1) - 1) * size);
  const found = stored.filter((each) => String(each).includes(query.get("search") ?? ""));
  const data = found.slice(from, from + size).map((each) => ({ id: each || null }));
  const next_cursor = from + size < found.length ? from + size : null;
  const counted = { total: found.length, ...(tellsSize && { limit: size }) };
  // An offset or a cursor gets a total only where `most` is below 100; otherwise the answer tells
  // no more than where the next rows begin, or null at the end.
  return Response.json({ data, meta: query.has("page") || most < 100 ? counted : { next_cursor } });
}

beforeEach(async () => {
  await loadTexts();
  queryClient.clear();
  [stored, asked, most, tellsSize, nextAnswer] = [[1, 2, 3, 4, 5], [], 100, true, undefined];
  vi.stubGlobal("fetch", async (path: string) => {
    const address = new URL(path, "http://api.example");
    const answer = nextAnswer ?? serve(address);
    asked.push(address.search);
    nextAnswer = undefined;
    return answer;
  });
});

/**
 * The route's component stays the same and takes the hook under test from this context, so that a
 * rerender with another event changes the hook's argument and not the router.
 */
const Page = createContext<ReactNode>(null);
const ShowPage = () => use(Page);

function open<Result>(useIt: (eventId: string) => Result, address = "/") {
  const router = createMemoryRouter([{ path: "*", Component: ShowPage }], { initialEntries: [address] });
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={queryClient}>
      <Page value={children}>
        <RouterProvider router={router} />
      </Page>
    </QueryClientProvider>
  );
  return { router, ...renderHook(useIt, { wrapper, initialProps: "1" }) };
}

type Shown = { current: { table: { data: { id: string }[]; isLoading: boolean } } };
const expectRows = (list: Shown, ids: string) =>
  waitFor(() => {
    const { data, isLoading } = list.current.table;
    // `isLoading` is compared as well, because the rows of the former page stay in the table while
    // the next one loads.
    expect([data.map((row) => row.id).join(), isLoading]).toEqual([ids, false]);
  });

describe.each([
  ["page", "?page=2&per_page=2"],
  ["offset", "?offset=2&limit=2"],
  ["cursor", "?cursor=2&limit=2"],
] as const)("paged by %s", (paging, second) => {
  test("the next page is offered and asked for", async () => {
    const { result, router } = open(() => usePagedList(stalls({ paging }), { pageSize: 2 }));
    await expectRows(result, "1,2");
    // Without a total the list claims one row more than its pages so far, 1 * 2 + 1 = 3; with one
    // it says 5.
    expect(result.current.total).toBeGreaterThan(2);
    act(() => result.current.table.serverMode.onPageChange(2));
    await expectRows(result, "3,4");
    // One request was added in each way. By cursor, page 2 needs what page 1 sent, which comes
    // from the cache and not from a second request.
    expect([asked.slice(1), router.state.location.search]).toEqual([[second], "?page=2"]);
  });

  test("a link opens the last page, which gives way when its only row is deleted", async () => {
    const { result } = open(() => usePagedList(stalls({ paging }), { pageSize: 2 }), "/?page=3");
    await expectRows(result, "5");
    expect(result.current.total).toBe(5);
    // Page 3 is now empty, so the list steps back to page 2: ceil(4 / 2) where a total is known,
    // else the page before.
    stored.pop();
    await act(() => refresh({ eventId: "1" }));
    await expectRows(result, "3,4");
  });

  test("show more survives a failure, and shows a row once that a new one has pushed on", async () => {
    const { result } = open(() => useShowMore(stalls({ paging }), { pageSize: 4 }));
    await expectRows(result, "1,2,3,4");
    nextAnswer = Response.json({ message: "Not now" }, { status: 400 });
    act(() => result.current.showMore());
    await waitFor(() => expect(shownToasts().map(({ message }) => message)).toContain("Not now"));
    // The 9 at the front moves 4 from index 3 to index 4, where the second part starts. So 4
    // arrives twice but is shown once, in its first place, and 9 isn't shown.
    stored.unshift(9);
    act(() => result.current.showMore());
    await expectRows(result, "1,2,3,4,5");
    expect(result.current.hasMore).toBe(false);
  });
});

test.each([
  ["page", true],
  ["offset", true],
  ["page", false],
] as const)("smaller pages than were asked for skip no rows, by %s, told: %s", async (paging, isTold) => {
  most = 2;
  tellsSize = isTold;
  // Both lists write their smaller size into the same address, one as `size` and the other as
  // `more_size`, and neither may undo the other's change.
  const { result } = open(() => ({
    pages: usePagedList(stalls({ paging })),
    more: useShowMore(stalls({ paging }), { prefix: "more_" }),
  }));
  const { pages, more } = { pages: () => result.current.pages, more: () => result.current.more };
  await waitFor(() => expect([pages().table.serverMode.pageSize, more().table.serverMode.pageSize]).toEqual([2, 2]));
  await waitFor(() => expect(more().hasMore).toBe(true));
  act(() => pages().table.serverMode.onPageChange(3));
  act(() => more().showMore());
  await waitFor(() => expect(pages().data?.map((row) => row.id)).toEqual(["5"]));
  await waitFor(() => expect(more().data?.map((row) => row.id)).toEqual(["1", "2", "3", "4"]));
});

test("filters and sort go to the server under its names, from the first page, and leave the address tidy", async () => {
  const source = stalls({ names: { status: "filter[status]" }, params: { kind: "food" } });
  const options = { pageSize: 2, filters: { status: "open", day: "" } };
  const { result, router } = open(() => usePagedList(source, options), "/?tab=all&page=2#top");
  await expectRows(result, "3,4");
  // The default status=open is sent though the address doesn't name it, while the empty `day`
  // isn't sent.
  expect(decodeURI(asked[0]!)).toBe("?kind=food&page=2&per_page=2&filter[status]=open");
  // Three changes without a render between them: each must build on the address that the one
  // before has asked for, not on the drawn one.
  act(() => {
    result.current.setFilters({ status: "" });
    result.current.setFilters({ day: "sat" });
    result.current.table.onSortStateChange({ key: "name", direction: "desc" });
  });
  await expectRows(result, "1,2");
  expect(asked.at(-1)).toBe("?kind=food&page=1&per_page=2&sort=name&direction=desc&day=sat");
  expect(result.current.filterBar.activeCount).toBe(2);
  // Filters that are back at their defaults leave the address; the sort, the hash and `tab`, which
  // isn't the list's, stay.
  await act(async () => result.current.filterBar.onClear());
  expect(router.state.location).toMatchObject({ search: "?tab=all&sort=name&direction=desc", hash: "#top" });
});

test("a change keeps the one before it, which the router has and the page hasn't drawn yet", async () => {
  const { result, router } = open(() => usePagedList(stalls(), { filters: { status: "", day: "" } }));
  // Kept from the first render, whose location has no filters. Called again at the end, it must
  // still start from the router's present address, or `day` and `tab` would be lost.
  const { setFilters: drawnFirst } = result.current;
  await act(async () => drawnFirst({ status: "open" }));
  await act(async () => result.current.setFilters({ day: "sat" }));
  await act(() => router.navigate(`/${router.state.location.search}&tab=all`));
  await act(async () => drawnFirst({ status: "closed" }));
  expect(router.state.location.search).toBe("?status=closed&day=sat&tab=all");
});

test("a link changes the search field and the table's arrow", async () => {
  const { result, router } = open(() => {
    const list = usePagedList(stalls());
    return { ...list, arrow: useDataTable({ ...list.table, columns: [] }).sort };
  });
  await act(() => router.navigate("/?search=3&sort=name&direction=desc"));
  await expectRows(result, "3");
  expect(result.current.filterBar.search.value).toBe("3");
  expect(result.current.arrow).toEqual({ key: "name", direction: "desc" });
});

test("a search waits for a pause, and finding nothing is not an empty list", async () => {
  const { result } = open(() => usePagedList(stalls()));
  await expectRows(result, "1,2,3,4,5");
  for (const typed of ["7", "77 "]) act(() => result.current.filterBar.search.onChange(typed));
  await expectRows(result, "");
  expect(asked.slice(1)).toEqual(["?page=1&per_page=20&search=77"]);
  // The request is trimmed to 77 while the field keeps its space, and `isEmpty` stays false
  // because a search narrows the list.
  expect([result.current.isEmpty, result.current.filterBar.search.value]).toEqual([false, "77 "]);
});

test.each([usePagedList, useShowMore])("who isn't found is found once they are there (%#)", async (useList) => {
  // Collects what each render presents as settled, so that even a brief wrong "nothing found" is
  // caught.
  const told: string[] = [];
  const { result } = open(() => {
    const list = useList(stalls());
    if (!list.table.isLoading) told.push(list.table.data.map((row) => row.id).join());
    return list;
  });
  for (const [typed, ids] of [
    ["7", ""],
    ["", "1,2,3,4,5"],
  ] as const) {
    act(() => result.current.filterBar.search.onChange(typed));
    await expectRows(result, ids);
  }
  stored.push(7);
  // The earlier search for 7 left an empty answer in the cache. When asking again fails, that
  // answer is withheld, so the list has an error and no data.
  nextAnswer = Response.json({ message: "Not now" }, { status: 400 });
  act(() => result.current.filterBar.search.onChange("7"));
  await waitFor(() => expect([result.current.isError, result.current.data]).toEqual([true, undefined]));
  act(() => void result.current.refetch());
  await expectRows(result, "7");
  // Looks only from the last render with the whole list onwards: an empty entry there would mean
  // that 7 was called missing before its new answer.
  expect([...new Set(told.slice(told.lastIndexOf("1,2,3,4,5")))]).toEqual(["1,2,3,4,5", "7"]);
});

test("the selection outlives a page but not a filter, and two lists keep apart", async () => {
  const { result } = open(() => ({
    ...usePagedList(stalls(), { pageSize: 2, filters: { day: "" }, prefix: "a_" }),
    other: usePagedList(stalls(), { pageSize: 2 }),
  }));
  act(() => result.current.selection.onChange(new Set(["1"])));
  act(() => result.current.table.serverMode.onPageChange(2));
  await expectRows(result, "3,4");
  expect([result.current.selection.selectedIds.size, result.current.other.table.serverMode.page]).toEqual([1, 1]);
  await act(async () => result.current.setFilters({ day: "sat" }));
  expect(result.current.selection.selectedIds.size).toBe(0);
});

test.each([usePagedList, useShowMore])("one event's rows never stand in for another's (%#)", async (useList) => {
  const { result, rerender } = open((eventId) => useList(stalls({ params: eventId === "1" ? { eventId } : {} })));
  await expectRows(result, "1,2,3,4,5");
  // Event 2 never gets its answer, so the check sees its list while it loads: the rows of event 1
  // may not fill in, and having no rows yet isn't called empty.
  nextAnswer = new Promise(() => {});
  rerender("2");
  expect(result.current).toMatchObject({ data: undefined, isEmpty: false });
});

test("a list inside a record goes on in smaller pages than were asked for, and back from one that has emptied", async () => {
  [most, tellsSize] = [2, false];
  const { result } = open(() => useInnerPages(stalls({ paging: "offset" }), 20));
  const expectIds = (ids: string) =>
    waitFor(() => {
      const { data, isPlaceholderData } = result.current.query;
      expect([data?.rows.map((row) => row.id).join(), isPlaceholderData]).toEqual([ids, false]);
    });
  // The first answer has 2 rows and a total of 5, so the size drops from 20 to 2, and ceil(5 / 2)
  // makes 3 pages.
  await waitFor(() => expect(result.current.pageCount).toBe(3));
  act(() => result.current.setPage(3));
  await expectIds("5");
  // Page 3 is empty now, and the total of 2 leads straight to page ceil(2 / 2) = 1, past page 2,
  // which would be empty too.
  stored = [1, 2];
  await act(async () => void (await result.current.query.refetch()));
  await expectIds("1,2");
});

test("all pages of a list are read where one row can't be, and the server gives fewer than it was asked for", async () => {
  [most, tellsSize] = [2, false];
  // The 0 is sent as an id of null, which can't be read, so the first part of two yields one row.
  // That must neither end the read nor shift the next part, and where 3 are wanted only readable
  // rows count.
  stored = [1, 0, 3, 4, 5];
  for (const [wanted, ids] of [
    [undefined, "1,3,4,5"],
    [3, "1,3,4"],
  ] as const) {
    const found = await readPages(stalls({ paging: "offset" }), new AbortController().signal, wanted);
    expect(found.map((row) => row.id).join()).toBe(ids);
  }
});

test("a list is read to its end also where the server knows no pages", async () => {
  const rows = Array.from({ length: 130 }, (_, id) => ({ id }));
  // Every call gives all 130 rows and claims that there are more, so the read can't go by
  // `hasMore` alone: it would repeat them without end.
  const whole = { rows, sent: 130, total: null, hasMore: true, nextCursor: null, meta: {} };
  const found = await readPages({ key: [], fetchPage: async () => whole }, new AbortController().signal);
  expect(found).toEqual(rows);
});

test.each([
  ["null", {}, { next_cursor: null }],
  ["missing", {}, {}],
  ["said to be there or not", { has_more: true }, { has_more: false }],
  ["counted", { total: 4 }, { total: 4 }],
])("a list goes on by the cursor that its server sends, and ends, where the next is %s", async (_how, going, ended) => {
  vi.stubGlobal("fetch", async (path: string) => {
    const { search, searchParams } = new URL(path, "http://api.example");
    asked.push(search);
    const isSecond = searchParams.get("cursor") === "b";
    const items = isSecond ? [{ id: 3 }, { id: 4 }] : [{ id: 1 }, { id: 2 }];
    return Response.json({ items, ...(isSecond ? ended : { next_cursor: "b", ...going }) });
  });
  const { result } = open(() => useShowMore(stalls(), { pageSize: 2 }));
  await expectRows(result, "1,2");
  act(() => result.current.showMore());
  await expectRows(result, "1,2,3,4");
  expect(result.current.hasMore).toBe(false);
  expect(await readPages(stalls(), new AbortController().signal)).toHaveLength(4);
  // Once from `showMore` and once from `readPages`: the cursor goes along with the page number, as
  // this source names no way of paging.
  expect(asked.filter((query) => query.includes("cursor=b&page=2"))).toHaveLength(2);
  expect(asked.length).toBeLessThan(6);
});

test("a server that knows no pages gives the whole list, of which each page shows its own rows", async () => {
  vi.stubGlobal("fetch", async (path: string) => {
    asked.push(path);
    return Response.json({ data: stored.map((each) => ({ id: each })), next_cursor: null });
  });
  const { result } = open(() => ({
    pages: usePagedList(stalls(), { pageSize: 2 }),
    more: useShowMore(stalls(), { pageSize: 2, prefix: "more_" }),
  }));
  await waitFor(() => expect(result.current.pages.data?.map((row) => row.id)).toEqual(["1", "2"]));
  expect(result.current.pages.total).toBe(5);
  // The server ignores the size, so pages are cut out of the whole list: the third of 2 rows each
  // holds just the row at index 4. The growing list shows all five at once.
  act(() => result.current.pages.table.serverMode.onPageChange(3));
  await waitFor(() => expect(result.current.pages.data?.map((row) => row.id)).toEqual(["5"]));
  expect([result.current.more.data?.length, result.current.more.hasMore]).toEqual([5, false]);
  asked = [];
  expect(await readPages(stalls(), new AbortController().signal, 4)).toHaveLength(4);
  expect(asked).toHaveLength(1);
});

test("a server whose pages have a size of their own skips no rows", async () => {
  vi.stubGlobal("fetch", async (path: string) => {
    const page = Number(new URL(path, "http://api.example").searchParams.get("page"));
    // Page 2 starts at index 2 * 3 - 3 = 3 whatever size is asked for, so it holds 4 and 5, not
    // the 3 and 4 that a size of 2 would give.
    return Response.json({ data: stored.slice(page * 3 - 3, page * 3).map((each) => ({ id: each })), per_page: 3 });
  });
  const { result } = open(() => usePagedList(stalls(), { pageSize: 2 }), "/?page=2");
  await expectRows(result, "4,5");
});

test("a page of a list that couldn't be read again is tried by itself a little later", async () => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  // The list's own interval is off, so the read that comes later by itself is due to
  // `looksAgainAfter`.
  const { result } = open(() => usePagedList(stalls(), { refetchInterval: () => false }));
  await waitFor(() => expect(result.current.total).toBe(5));
  const fetchRows = fetch;
  vi.stubGlobal("fetch", () => Promise.reject(new TypeError("Failed to fetch")));
  void result.current.refetch();
  await act(() => vi.advanceTimersByTimeAsync(5000));
  expect(result.current.isError).toBe(true);
  stored = [1, 2];
  vi.stubGlobal("fetch", fetchRows);
  await act(() => vi.advanceTimersByTimeAsync(15_000));
  expect(result.current.total).toBe(2);
});

test("a refresh reaches the reads of its event or path, and no others", async () => {
  const { result } = open(() =>
    [
      useQuery(listQuery({ path: "events/1/stalls", of: Stall, params: { n: 1 } })),
      useQuery(listQuery({ path: "stalls", of: Stall, params: { n: 2 }, eventId: "1" })),
      useQuery(listQuery({ path: "events/11/stalls", of: Stall, params: { n: 3 } })),
    ].every((read) => read.isSuccess),
  );
  await waitFor(() => expect(result.current).toBe(true));
  // The path `stalls` belongs to event 1 by its `eventId` alone, and events/11 must stay unread
  // although it begins like events/1. The `n` of each read tells them apart.
  await act(() => refresh({ eventId: "1" }));
  await act(() => refresh({ path: "events/11/" }));
  expect(asked.slice(3)).toEqual(["?n=1", "?n=2", "?n=3"]);
});

test.each([
  ["counts", 2, undefined],
  ["gives a cursor", 100, { data: [{ id: 1 }, { id: 2 }], next_cursor: 2 }],
])("a list is read to its end where the server gives a part at once and %s", async (_how, atMost, first) => {
  most = atMost;
  nextAnswer = first && Response.json(first);
  const read = listQuery({ path: "events/1/stalls", of: Stall, params: { kind: "food" } });
  expect((await queryClient.fetchQuery(read)).map((row) => row.id).join()).toBe("1,2,3,4,5");
  // The fixed parameters go with every request, not just the first. In the counting case the parts
  // are 1 and 2, 3 and 4, then 5.
  expect(asked.map((query) => query.includes("kind=food"))).toEqual([true, true, true]);
});

test("two alike without an id are two, and a server that knows no pages is asked once more at most", async () => {
  const Ticket = record({ holder: text });
  const read = listQuery({ path: "events/1/tickets", of: Ticket });
  const part = (holders: string[], total: number) =>
    Response.json({ data: holders.map((holder) => ({ holder })), meta: { total } });
  // Each read takes two answers. The first keeps both Bens, as no id says that they are one; the
  // second gets the same Ann again despite a total of 9 and has to stop, for no fifth answer is
  // there.
  const answers = [part(["Ann", "Ben"], 3), part(["Ben"], 3), part(["Ann"], 9), part(["Ann"], 9)];
  vi.stubGlobal("fetch", async () => answers.shift());
  expect(await queryClient.fetchQuery(read)).toHaveLength(3);
  expect(await queryClient.fetchQuery({ ...read, staleTime: 0 })).toHaveLength(1);
});

test("a record comes out of its envelope, and an answer without its record or list is a failure", async () => {
  const read = { path: "stalls/1", of: Stall };
  // Without a retry the failure shows at once, and without freshness the good record cached above
  // can't be returned in its place.
  const once = { retry: false, staleTime: 0 };
  nextAnswer = Response.json({ data: { id: 1, attributes: { name: null } } });
  expect(await queryClient.fetchQuery(recordQuery(read))).toEqual({ id: "1", name: "" });
  nextAnswer = Response.json({ data: null });
  await expect(queryClient.fetchQuery({ ...recordQuery(read), ...once })).rejects.toThrow("no record");
  nextAnswer = Response.json({ data: { id: 1 } });
  await expect(queryClient.fetchQuery({ ...listQuery(read), ...once })).rejects.toThrow("no list");
});
