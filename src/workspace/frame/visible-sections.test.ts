/*
 * Checks how the section list is worked out, without rendering anything. Overviews are parsed from
 * raw answers by the same record the app uses, so absent fields take their real fallbacks. They
 * then go through `forEventType`, which drops what the kind of event doesn't need, or straight to
 * `computeVisibleSections`, which arranges the rest.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { mergeEventTypeProfiles, profileOf } from "./event-type-profiles";
import { OpsweaveOverview } from "./overview";
import { EVERYDAY_SECTIONS, SECTION_GROUPS } from "../section-groups";
import { TAB_SLUGS, tabFromSlug, type SectionKey } from "../sections";
import { computeVisibleSections, forEventType } from "./visible-sections";

/**
 * `more` is spread first, so it can add parts such as `setup` but can't replace `navigation` or
 * `me`.
 */
const overviewOf = (navigation: object, pinned: string[] = [], more: object = {}) =>
  parse(OpsweaveOverview, { ...more, navigation, me: { pinned_sections: pinned } });

/**
 * `kit` is left out on purpose: the cases below use it as a section the user may not open. The
 * order counts too, as `more` is expected in it.
 */
const AVAILABLE: SectionKey[] = ["dashboard", "budget", "tasks", "rota", "passes", "meals"];

test("every section that has an address of its own stands in the list once", () => {
  // A key whose slug leads back to a different key has no address of its own and is left out.
  // Sorting without removing duplicates makes a section listed twice fail.
  const own = Object.entries(TAB_SLUGS).flatMap(([key, slug]) => (tabFromSlug(slug) === key ? key : []));
  const listed = [...EVERYDAY_SECTIONS, ...Object.values(SECTION_GROUPS).flat()];
  expect(listed.toSorted()).toEqual(own.toSorted());
});

// Each row gives a name, the input, the expected `main` and the expected `openedHidden`. Visible
// passes add meals, but pins are added after that step, so pinned passes come without them.
test.each<[string, { visible: string[]; pinned?: string[]; opened?: SectionKey }, SectionKey[], SectionKey | null]>([
  ["passes bring meals", { visible: ["passes"] }, ["passes", "meals"], null],
  ["pinned passes don't, and stand at the top", { visible: ["rota"], pinned: ["passes"] }, ["passes", "rota"], null],
  ["a pin stands once, and only where it may be opened", { visible: [], pinned: ["tasks", "kit"] }, ["tasks"], null],
  ["a hidden section shows while it is open", { visible: ["tasks"], opened: "rota" }, ["tasks", "rota"], "rota"],
  ["what one may not open stays away", { visible: ["kit", "tasks"], opened: "kit" }, ["tasks"], null],
])("%s", (_, { visible, pinned, opened = null }, main, openedHidden) => {
  const list = computeVisibleSections(AVAILABLE, overviewOf({ visible }, pinned), opened);
  expect(list).toMatchObject({ main, openedHidden, more: AVAILABLE.filter((key) => !main.includes(key)) });
});

test("the group for where the event is now is marked, and without an overview all sections show", () => {
  // The server's `key` plays no part. The current group is recognised by its first section:
  // `budget` stands in `planning`, so that group is marked.
  const groups = [
    { key: "x", sections: ["budget"], current: true },
    { sections: ["rota"], current: 1 },
  ];
  const list = computeVisibleSections(AVAILABLE, overviewOf({ visible: AVAILABLE, groups }), null);
  expect(list.groups).toEqual([
    { group: "planning", tabs: ["budget"], current: true },
    { group: "people", tabs: ["rota", "passes", "meals"], current: false },
  ]);
  expect(computeVisibleSections(AVAILABLE, null, "rota")).toMatchObject({ more: [], openedHidden: null });
});

test("a kind of event hides what it has no use for, until the team adds or fills it", () => {
  const visible = ["cfp", "exhibitors", "networking", "crew"];
  const overview = overviewOf({ visible, with_data: ["exhibitors"] }, [], { setup: { shown_sections: ["cfp"] } });
  const shownAt = (...kinds: string[]) => forEventType(overview, profileOf(kinds)).navigation.visible;
  // Music has no use for the first three. `cfp` stays because the team added it and `exhibitors`
  // because it holds data, while `networking` goes. Conference as a second kind brings all three
  // back.
  expect(shownAt("music")).toEqual(["cfp", "exhibitors", "crew"]);
  expect(shownAt("music", "conference")).toEqual(visible);
});

test("of several kinds of event the first names things, and the others add to it", () => {
  const base = profileOf([]);
  const merged = mergeEventTypeProfiles([
    { ...base, slug: "a", tabsToShow: ["artists", "stages"], tabLabels: {}, features: { x: true, y: false } },
    { ...base, slug: "b", tabsToShow: ["stages", "press"], tabLabels: { artists: "b" }, features: { x: false } },
    { ...base, slug: "c", tabsToShow: [], tabLabels: { artists: "c", press: "c" }, features: { y: true } },
  ]);
  // For labels the earliest profile that has one wins, so `artists` is "b" and not "c". Features
  // are only ever switched on by the others: the false `x` of "b" is ignored, the true `y` of "c"
  // counts.
  expect(merged).toMatchObject({
    slug: "a",
    tabsToShow: ["artists", "stages", "press"],
    tabLabels: { artists: "b", press: "c" },
    features: { x: true, y: true },
  });
});

test("an empty answer reads as an event that isn't set up", () => {
  // `forEventType` and `computeVisibleSections` read these lists without checking for their
  // absence, so the record has to supply them even for an empty answer.
  expect(parse(OpsweaveOverview, {})).toMatchObject({
    setup: { onboardingStatus: "not_started", goals: [], version: 0 },
    navigation: { visible: [], sections: {} },
    me: null,
  });
});
