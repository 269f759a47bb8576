/*
 * Checks how a change to one row shows in cached lists before the server answers, and what is left
 * after an answer, a failure or a rival change. The tests work on the real shared query client,
 * with one plain and one growing list under the same path. Expectations placed inside the `send`
 * callback see the lists in the moment between the early change and its outcome.
 */
import { beforeEach, expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { changeAtOnce, type RowChange } from "./change-at-once";

interface Item {
  id: number;
  done: boolean;
  by?: string;
}

const PATH = "brand/10/social/work-items";
/**
 * The last part of the key carries the filters that `belongs` is asked with, here only open items.
 */
const PLAIN = ["brand", "10", "social", "work-items", { kind: "page" }, { page: 1, filters: { status: "open" } }];
/**
 * Shares the first five parts with the plain key, so one path finds both lists, but has no filters
 * and therefore keeps items that are done.
 */
const GROWING = [...PLAIN.slice(0, 5), "more", { filters: {} }];

const item = (id: number): Item => ({ id, done: false });
const rows = () => queryClient.getQueryData<{ rows: Item[] }>(PLAIN)!.rows;
const pages = () => queryClient.getQueryData<{ pages: { rows: Item[] }[] }>(GROWING)!.pages.map((page) => page.rows);
const idsOf = (list: Item[]) => list.map(({ id }) => id);

const changeOf = (id: number, change: RowChange<Item>["change"]): RowChange<Item> => ({
  path: PATH,
  id,
  change,
  // Without a status anything belongs. With "open", a done item gives true === false, so it drops
  // out of the plain list.
  belongs: ({ done }, { status }) => !status || done === (status === "done"),
});
const markDone = (id: number) => changeOf(id, (row) => ({ ...row, done: true }));
const remove = (id: number) => changeOf(id, () => null);

// The client outlives each test, so both lists are written afresh. Item 3 stands alone on the
// second page, which lets a removal empty a page.
beforeEach(() => {
  queryClient.setQueryData(PLAIN, { rows: [item(1), item(2), item(3)] });
  queryClient.setQueryData(GROWING, { pages: [{ rows: [item(1), item(2)] }, { rows: [item(3)] }], pageParams: [] });
});

// Item 2 leaves the open list but stays, marked done, in the unfiltered one. `by` is set by the
// answer alone, so finding it proves that the answer replaced the early row.
test("a change shows at once in every list that it leaves the row in, and the server's answer takes its place", async () => {
  await changeAtOnce(markDone(2), async () => {
    expect(idsOf(rows())).toEqual([1, 3]);
    expect(pages()[0]![1]).toMatchObject({ done: true });
    return { id: 2, done: true, by: "Noor" };
  });
  expect(pages()[0]![1]).toMatchObject({ by: "Noor" });
});

// Item 3 stood at place 2, but the plain list has one row by the time of the failure. Inserting
// past the end appends, which gives [1, 3]; in the growing list it returns to its emptied second
// page.
test("a failure puts the row back where it stood, or at the end of a list that is shorter now", async () => {
  const failing = changeAtOnce(remove(3), async () => {
    expect([idsOf(rows()), pages().map(idsOf)]).toEqual([
      [1, 2],
      [[1, 2], []],
    ]);
    queryClient.setQueryData(PLAIN, { rows: [item(1)] });
    throw new Error("refused");
  });
  await expect(failing).rejects.toThrow("refused");
  expect([idsOf(rows()), pages().map(idsOf)]).toEqual([
    [1, 3],
    [[1, 2], [3]],
  ]);
});

// While the request runs, item 1 reappears on another page with new content. That copy isn't one
// the change had shown, so it is neither overwritten nor doubled.
test("a failure leaves a newer copy alone", async () => {
  const failing = changeAtOnce(remove(1), async () => {
    queryClient.setQueryData(GROWING, { pages: [{ rows: [item(2)] }, { rows: [{ ...item(1), by: "Oskar" }] }] });
    throw new Error("refused");
  });
  await expect(failing).rejects.toThrow("refused");
  expect(pages()).toEqual([[item(2)], [{ ...item(1), by: "Oskar" }]]);
});

// The plain list holds version 3 against the answer's 2 and keeps its row. The copy in the growing
// list has no version, which counts as 0, so the answer replaces it.
test("a late answer leaves a newer copy alone", async () => {
  const at = (lockVersion: number, by: string) => ({ ...item(1), lockVersion, by });
  await changeAtOnce(markDone(1), async () => {
    queryClient.setQueryData(PLAIN, { rows: [at(3, "Oskar")] });
    return at(2, "Noor");
  });
  expect([rows()[0], pages()[0]![0]]).toMatchObject([{ by: "Oskar" }, { by: "Noor" }]);
});

// The second change starts and finishes inside the first one's request. The first then fails, but
// it is no longer the latest, so its old row isn't put back over "Oskar".
test("of two quick changes of one row only the later one counts", async () => {
  const assign = (by: string) => changeOf(1, (row) => ({ ...row, by }));
  const earlier = changeAtOnce(assign("Noor"), async () => {
    await changeAtOnce(assign("Oskar"), async () => ({ ...item(1), by: "Oskar" }));
    throw new Error("too late");
  });
  await expect(earlier).rejects.toThrow("too late");
  expect(rows()[0]).toMatchObject({ by: "Oskar" });
});
