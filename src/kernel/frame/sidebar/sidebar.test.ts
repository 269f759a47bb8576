/*
 * Checks two pure functions of the sidebar on plain values: how groupMenu gathers and orders
 * entries, and how far flyoutLift moves a panel.
 */
import { expect, test } from "vitest";
import type { NavItem } from "../navigation/nav-item";
import { flyoutLift } from "./flyouts";
import { groupMenu } from "./menu-sections";

const entry = (img: NavItem["img"], title: string, level?: 2): NavItem => ({
  img,
  title,
  level,
  href: "/",
  active: false,
  visible: true,
});

test("groups gather under the main entry before them, and one that follows none is dropped", () => {
  const sections = groupMenu([
    entry("brands", "Brands"),
    entry("edit", "Edit", 2),
    entry("events", "Events"),
    entry("statistics", "Statistics", 2),
    entry("tours", "Tours"),
    entry("promotions", "Marketing", 2),
    entry("payments", "Finance"),
  ]);
  const titles = sections.map((section) =>
    (section.kind === "individual" ? [section.item] : [section.mainItem, ...section.level2Items]).map(
      ({ title }) => title,
    ),
  );
  // Events precedes Brands because open groups come out in the order of GROUP_KINDS. Marketing is
  // gone because the lone Tours entry closed the groups before it.
  expect(titles).toEqual([["Events", "Statistics"], ["Brands", "Edit"], ["Tours"], ["Finance"]]);
});

// The window is 800 high and the margin 8, so a panel may end at 792: a bottom of 892 overflows by
// 100, but a top of 60 can give only 52.
test.each([
  ["fits", 60, 700, 0],
  ["overflows", 500, 892, 100],
  ["would leave the window at the top", 60, 892, 52],
])("a flyout that %s", (_, top, bottom, lift) => expect(flyoutLift(top, bottom, 800)).toBe(lift));
