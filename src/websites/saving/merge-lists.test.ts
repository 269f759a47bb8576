/*
 * Checks the merge of a base list with my version and theirs, for rows with ids and for rows told
 * apart by content and place. Helpers turn short texts into rows, so a table line reads as base,
 * mine, theirs and the expected result.
 */
import { expect, test } from "vitest";
import { mergeKeyedLists, mergeRowLists } from "./merge-lists";

/**
 * The first letter is the id and the whole part the content: "b" and "b1" are one row before and
 * after an edit.
 */
const rows = (text: string) =>
  text
    .split(" ")
    .filter(Boolean)
    .map((part) => ({ id: part[0]!, text: part }));

// Where they turned a b c into c b a, their order leads; my x followed c, so the result is c x b
// a.
test.each([
  ["an edit of mine outlives their deletion", "a b c", "a b1 c", "a c", "a b1 c"],
  ["what I left alone goes with their deletion", "a b c", "a b c", "a c", "a c"],
  ["what they left alone goes with mine", "a b c", "a c", "a b c", "a c"],
  ["both edits stay, and mine goes before theirs", "a b c", "a1 b1 c", "a2 b c2", "a1 b1 c2"],
  ["additions stand after the row that they followed", "a b", "a x b", "a b y", "a x b y"],
  ["their order leads where they changed it", "a b c", "a b c x", "c b a", "c x b a"],
  ["mine leads where only I changed it", "a b c", "c a b", "a y b c", "c a y b"],
])("%s", (_, base, mine, theirs, merged) => {
  const result = mergeKeyedLists(rows(base), rows(mine), rows(theirs));
  expect(result.map(({ text }) => text).join(" ")).toBe(merged);
});

const tiers = (text: string) => text.split(" ").map((name) => ({ name }));

// With a row added by each, my order leads, and theirs goes right after "day", the row that it
// followed.
test.each([
  ["unchanged rows stay single", "day weekend", "day weekend", "day weekend", "day weekend"],
  ["one row changed by each", "day weekend vip", "DAY weekend vip", "day weekend VIP", "DAY weekend VIP"],
  ["the same row changed by both", "day weekend", "DAY weekend", "Day weekend", "DAY weekend"],
  ["a row added by each", "day", "day mine", "day theirs", "day theirs mine"],
  ["a deletion beside a change", "day weekend vip", "day vip", "day weekend VIP", "day VIP"],
  ["a new order", "day weekend vip", "vip day weekend", "day weekend vip", "vip day weekend"],
  ["two equal rows", "day day", "day day", "day day vip", "day day vip"],
])("rows without an identity: %s", (_, base, mine, theirs, merged) => {
  expect(mergeRowLists(tiers(base), tiers(mine), tiers(theirs))).toEqual(tiers(merged));
});

test("rows that both sides added with one identity are one, and keep what else they hold", () => {
  // Both get the id "value:0:/old", so they are one row, and mine goes as a whole, with its 7.
  const [mine, theirs] = [
    { from: "/old", to: "/mine", id: 7 },
    { from: "/old", to: "/theirs" },
  ];
  // Equal rows are counted as "value:0:/same" and "value:1:/same", so both stay.
  const twice = { from: "/same", to: "/" };
  const merged = mergeRowLists<{ from: string }>(
    [twice, twice],
    [twice, twice, mine],
    [twice, twice, theirs],
    ({ from }) => from,
  );
  expect(merged).toEqual([twice, twice, mine]);
});
