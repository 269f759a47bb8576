/*
 * Checks how onSiteTable orders the groups and which zones it gives a column.
 */
import { expect, test } from "vitest";
import { onSiteTable } from "./on-site";

test("the fullest groups come first, and only the site has a column without anybody in it", () => {
  const zones = [
    { id: "0", name: null, inside: 0 },
    { id: "7", name: "Backstage", inside: 5 },
    { id: "8", name: "Catering", inside: 0 },
  ];
  const groups = [
    { key: "b", name: "Stewards" },
    { key: "a", name: "Press" },
  ];
  // "gone" is not among the groups, so its row has no name; its two counts add up to 2 + 1 = 3 and
  // put it first.
  const counts = [
    { group: "b", zoneId: "7", inside: 1 },
    { group: "a", zoneId: "7", inside: 1 },
    { group: "gone", zoneId: "7", inside: 2 },
    { group: "gone", zoneId: "7", inside: 1 },
  ];
  const { rows, zoneIds } = onSiteTable({ groups, counts, zones });
  expect(rows.map(({ name, most }) => [name, most])).toEqual([
    [null, 3],
    ["Press", 1],
    ["Stewards", 1],
  ]);
  // Catering, with 0 inside, is dropped, while the site stays with 0.
  expect(zoneIds).toEqual(["0", "7"]);
});
