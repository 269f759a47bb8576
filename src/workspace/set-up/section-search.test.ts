/*
 * Checks which sections a typed text finds, by rank and then in the order of the given list.
 */
import { expect, test } from "vitest";
import { sectionSearch } from "./section-search";

const OTHERS: Record<string, string[]> = { Meals: ["Catering", "Crew breakfast"], Passes: ["Badges"], "Tóur bar": [] };

// For ba, Backstage comes first because it starts with it. Tóur bar contains it and Passes is also
// called Badges: an equal rank, so they keep their order.
test.each([
  ["b", []],
  ["ba", ["Backstage", "Tóur bar", "Passes"]],
  ["bre", ["Meals"]],
  ["TOUR-B", ["Tóur bar"]],
  ["--", []],
])("%j finds %j", (typed, found) => {
  const choices = ["Meals", "Tóur bar", "Passes", "Backstage"].map((label) => ({ label }));
  expect(sectionSearch(choices, typed, ({ label }) => OTHERS[label] ?? []).map(({ label }) => label)).toEqual(found);
});
