/*
 * Gives joinShapes one icon of paths, a rectangle and circles, and compares the whole result: a
 * single path in which each piece starts with an absolute "M", then the shape that has a fill.
 */
import { expect, test } from "vitest";
import { joinShapes } from "./plain-icons.ts";

test("an icon's shapes become one path, each where it was", () => {
  // Its fill keeps this circle out of the joined path, so it comes back unchanged.
  const dot = ["circle", { cx: "5", cy: "5", r: "1", fill: "currentColor" }] as const;
  expect(
    joinShapes([
      ["path", { d: "M5 12h14" }],
      ["path", { d: "m6.134 14.768.866-.5 2 3.464" }],
      ["path", { d: "m10 15.5h4" }],
      ["rect", { x: "3", y: "4", width: "8", height: "6", ry: "1" }],
      ["circle", { cx: "12", cy: "12", r: "3" }],
      [...dot],
    ]),
  ).toEqual([
    [
      "path",
      {
        d:
          "M5 12h14M6.134 14.768l.866-.5 2 3.464M10 15.5h4" +
          "M4 4h6a1 1 0 0 1 1 1v4a1 1 0 0 1 -1 1h-6a1 1 0 0 1 -1 -1v-4a1 1 0 0 1 1 -1z" +
          "M9 12a3 3 0 1 1 6 0 3 3 0 1 1 -6 0z",
      },
    ],
    dot,
  ]);
});
