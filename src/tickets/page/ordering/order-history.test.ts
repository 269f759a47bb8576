/*
 * Checks the pure functions behind the drag order with one-letter ids, so that a whole order reads
 * as a word such as "abcd". The helpers feed the shown order of a history back into the next move,
 * as the page does.
 */
import { expect, test } from "vitest";
import {
  atPosition,
  inOrderOf,
  inSavedOrder,
  withDuplicateAfterSource,
  withMove,
  type OrderHistory,
} from "./order-history";

const row = (id: string, sortOrder?: number | string) => ({ id, displayName: id, sortOrder });
const ids = (rows: { id: string }[]) => rows.map(({ id }) => id).join("");
/**
 * A history without snapshots shows the loaded order, taken here as "abcd".
 */
const shown = ({ snapshots, position }: OrderHistory) => snapshots[position] ?? [..."abcd"];
const move = (history: OrderHistory, from: number, to: number) => withMove(history, shown(history), from, to);
const untouched: OrderHistory = { snapshots: [], position: 0 };

test("rows load by their whole number, and by name where two share one", () => {
  expect(ids(inSavedOrder([row("d", "10"), row("a", 3), row("c", 1), row("b", "1")]))).toBe("bcad");
});

test("a drag passes row by row, and each step can be undone", () => {
  expect(move(untouched, 3, 1).snapshots.map((one) => one.join(""))).toEqual(["abcd", "abdc", "adbc"]);
});

test("a move after undoing discards what could be redone, and the ends of the history hold", () => {
  // Three moves give abcd, bacd, bcad, bcda. Going back to position 1 shows bacd, so moving its
  // last row up yields badc and drops the two later orders.
  const three = move(move(move(untouched, 0, 1), 1, 2), 2, 3);
  const history = move(atPosition(three, 1), 3, 2);
  expect(history.snapshots.map((one) => one.join(""))).toEqual(["abcd", "bacd", "badc"]);
  expect(atPosition(history, 3).position).toBe(2);
  expect(atPosition(history, -1).position).toBe(0);
});

test("an unsaved order outlives rows that come and go", () => {
  expect(ids(inOrderOf([..."cba"], [row("n"), row("a"), row("c")]))).toBe("can");
});

test.each([
  ["abcd", "", "abncd"],
  ["nabcd", "", "abncd"],
  ["acd", "", undefined],
  ["nabcde", "cd", "abcdne"],
  ["nabcd", "ncd", "abncd"],
])("the duplicate of b among %s, of which %s wait for the one before", (before, waiting, after) => {
  // With "cd" waiting, n passes both and lands before e. In the last case n waits too, so it stays
  // directly after b.
  const rows = [...before].map((id) => ({ id, flagAlwaysAvailable: !waiting.includes(id) }));
  expect(withDuplicateAfterSource(rows, "b", "n")?.join("")).toBe(after);
});
