/*
 * Checks the charts' calculations without rendering: value axis, category labels, rings, gauge,
 * colours and network layout. The expected numbers double as worked examples of each function's
 * rules.
 */
import { describe, expect, it } from "vitest";
import { darkenHexColor } from "./chart-colors";
import { forceLayout, LAYOUT_AREA } from "./force-layout";
import { labelledIndexes } from "./label-layout";
import { layOutGauge } from "./rate-gauge";
import { ringSegments, spreadApart } from "./ring-segments";
import { spansOf, valueAxis, type PlotSeries } from "./value-axis";

/**
 * Key and colour are blank because these tests compare numbers alone.
 */
const bars = (...values: (number | null)[]): PlotSeries => ({ key: "", kind: "bar", color: "", values });

describe("the value axis", () => {
  it("stacks gains above zero and losses below it, and leaves lines out of the pile", () => {
    // Each category has two piles. In the first, 5 and 2 stack to 7 while −3 goes down from zero;
    // in the second, −1 continues from −2. The null has no span, and the line starts at zero
    // despite the stacking.
    const spans = spansOf([bars(5, -2), bars(-3, -1), bars(2, null), { ...bars(4, 4), kind: "line" }], true);
    expect(spans.map((series) => series.map((span) => span?.join(" to ")))).toEqual([
      ["0 to 5", "0 to -2"],
      ["0 to -3", "-2 to -3"],
      ["5 to 7", undefined],
      ["0 to 4", "0 to 4"],
    ]);
  });

  it.each([
    { values: [0, 0], ticks: [0, 1] },
    { values: [1, 2], ticks: [0, 1, 2] },
    { values: [-40, 130], ticks: [-50, 0, 50, 100, 150] },
    { values: [0.3, 0.7], ticks: [0, 0.2, 0.4, 0.6, 0.8] },
  ])("holds zero and $values between round ticks", ({ values, ticks }) => {
    expect(valueAxis(spansOf([bars(...values)], false), 226).ticks).toEqual(ticks);
  });
});

it("labels the first and last category, and others only where they fit", () => {
  const days = Array.from({ length: 30 }, (_, day) => `${day + 1} Mar`);
  // Labels come every six days, but 24 is missing because it would crowd the last one, 29, which
  // takes precedence.
  expect(labelledIndexes(days, 280)).toEqual([0, 6, 12, 18, 29]);
  expect(labelledIndexes(days, 2000)).toHaveLength(30);
  const japanese = Array.from({ length: 30 }, (_, day) => `3月${day + 1}日`);
  expect(labelledIndexes(japanese, 280)).toEqual([0, 7, 14, 21, 29]);
  expect(labelledIndexes(["Only"], 10)).toEqual([0]);
  // Blank categories get no label, even at the ends. Of the neighbours 3 and 4, just the first is
  // kept.
  expect(labelledIndexes(["", "13 Sep", "", "15 Sep", "16 Sep", ""], 300)).toEqual([1, 3]);
});

describe("rings", () => {
  it.each([
    { values: [3, 0, 1], lengths: [60, 0, 20] },
    { values: [7, 0], lengths: [100, 0] },
    { values: [0, -1], lengths: [0, 0] },
  ])("share their length among $values", ({ values, lengths }) => {
    // Gaps come off the length first: two visible segments with gaps of 10 leave 80 of 100, split
    // 3 to 1 into 60 and 20. A lone segment has no gap, and negative values count as nothing.
    expect(ringSegments(values, 100, 10).map(({ length }) => length)).toEqual(lengths);
  });

  it("keep room for their segments however many there are", () => {
    // Forty gaps of 10 would need 400 of the 100 available, so the gaps have to give way.
    const segments = ringSegments(Array(40).fill(1), 100, 10);
    expect(segments.every(({ start, length }) => length > 0 && start + length <= 100)).toBe(true);
  });

  it("keep crowded callouts apart, in order and inside the drawing", () => {
    // 95 and 90 are too close for a distance of 20, so they become 100 and 80, within the upper
    // limit. −120 is pulled in to −100.
    expect(spreadApart([95, 90, -120], 20, -100, 100)).toEqual([100, 80, -100]);
  });
});

it.each([
  { rate: 0, expected: { top: 20, share: 1, showsZero: false } },
  { rate: 10, expected: { top: 20, share: 50, averageForm: "short", showsTop: true } },
  { rate: 13, expected: { averageForm: "hidden" } },
  { rate: 40, expected: { top: 50, averageForm: "whole" } },
  { rate: 120, expected: { top: 100, share: 120, showsTop: false } },
])("a gauge at $rate % shows the marks that have room", ({ rate, expected }) => {
  // `toMatchObject` compares just the fields that a case lists. At a rate of 13 the average lies
  // on the share itself and is hidden.
  expect(layOutGauge(rate, 13, 600)).toMatchObject(expected);
});

it.each([
  ["ff8000", undefined, "#663300"],
  ["#FF8000", 0, "#ff8000"],
  ["#ff8000", 140, "#000000"],
])("darkens %s by %s", (color, percent, darker) => {
  expect(darkenHexColor(color, percent)).toBe(darker);
});

describe("the network layout", () => {
  const { width, height, margin } = LAYOUT_AREA;

  it("places nothing for no nodes, and a lone node in the middle", () => {
    expect(forceLayout([], []).size).toBe(0);
    expect(forceLayout(["a"], []).get("a")).toEqual({ x: width / 2, y: height / 2 });
  });

  it("keeps linked nodes together and all inside the area, whatever stray edges come", () => {
    // Two separate triangles, abc and def, plus two stray edges: "aa" links a node to itself, and
    // "az" leads to a node that isn't in the list.
    const edges = ["ab", "bc", "ca", "de", "ef", "fd", "aa", "az"].map(([source, target]) => ({
      source,
      target,
      weight: 3,
    }));
    const places = forceLayout([..."abcdef"], edges);
    const apart = (a: string, b: string) =>
      Math.hypot(places.get(a)!.x - places.get(b)!.x, places.get(a)!.y - places.get(b)!.y);
    expect(apart("a", "b")).toBeLessThan(apart("a", "d") / 2);
    for (const { x, y } of places.values()) {
      // The smallest of the four distances is the one to the nearest side. Rounding forgives
      // fractions of a pixel.
      expect(Math.round(Math.min(x, y, width - x, height - y))).toBeGreaterThanOrEqual(margin);
    }
  });
});
