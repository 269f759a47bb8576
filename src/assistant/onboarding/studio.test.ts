/*
 * Checks the pure parts of the studio without a screen: which artwork elements may be drawn, how a
 * server answer is normalised and merged, and when frames count as too slow. Malformed input is
 * expected to shrink the result and not to throw.
 */
import { expect, test, vi } from "vitest";
import { sanitiseArtworkElement } from "./artwork";
import { mergeStudios, normaliseStudio } from "./studio";
import { frameRateMeter } from "./useFrameRateGuard";

const stops = (count: number) => Array.from({ length: count }, () => ({ offset: 0.5, color: "#fff" }));
const points = (count: number) => Array.from({ length: count }, () => 10);
const dot = { kind: "circle", cx: 1, cy: 1, r: 1, fill: "#fff" };

// Five numbers can't form pairs, 402 are even but too many, and the line has a fill where it needs
// a stroke.
test.each([
  { kind: "gradient", stops: stops(1) },
  { kind: "gradient", stops: [...stops(2), { offset: 1, color: "red;" }] },
  { kind: "polygon", points: points(5), fill: "#fff" },
  { kind: "polygon", points: points(402), fill: "#fff" },
  { kind: "line", x1: 0, y1: 0, x2: 1, y2: 1, fill: "#fff" },
  { kind: "path", d: "M0 0 url(x)", stroke: "#fff" },
  { kind: "text", x: 0, y: 0, text: " <> " },
  { ...dot, kind: "script" },
  { ...dot, fill: "url(https://evil.example/#a)" },
  { ...dot, id: 'a"b' },
  { ...dot, r: "1" },
])("element %# is left out of the drawing", (element) => {
  // The id comes before the spread, so a row with its own id replaces it.
  expect(sanitiseArtworkElement({ id: "a", ...element })).toBeUndefined();
});

test.each([
  [
    { kind: "gradient", stops: [...stops(8), null] },
    { type: "linear", stops: stops(8) },
  ],
  [
    { kind: "polygon", points: points(4), stroke: "#fff", stroke_width: 99 },
    { strokeWidth: 2, motion: "draw" },
  ],
  [
    { kind: "text", x: 0, y: 0, text: "<b>Hi</b>" },
    { text: "bHi/b", fill: "#ffffff", motion: "bloom" },
  ],
  [{ ...dot, blend: "evil", onClick: "alert(1)" }, { blend: "normal" }],
])("element %# is drawn, with defaults for what doesn't fit", (element, expected) => {
  const drawn = sanitiseArtworkElement({ id: "a", ...element });
  expect(drawn).toMatchObject(expected);
  // Needed on its own, since toMatchObject ignores properties it isn't told about.
  expect(drawn).not.toHaveProperty("onClick");
});

test("a malformed studio shows less", () => {
  // Null is no record, "weather" is no known key and "look" lacks a summary, so one topic of four
  // remains.
  const topics = [null, { key: "weather", summary: "" }, { key: "look" }, { key: "voice", summary: "x".repeat(300) }];
  expect(normaliseStudio({ topics, can_paint: 1, artwork: { status: "queued" } }, "10")).toMatchObject({
    topics: [{ key: "voice", summary: "x".repeat(280), version: 0 }],
    canPaint: false,
    artwork: null,
  });
});

test("a picture stays until the next is ready, and a restart elsewhere clears it", () => {
  const ready = normaliseStudio({ artwork: { id: 1, status: "ready", elements: [{ id: "a", ...dot }] } }, "10");
  // No answer here has a version, so all count as 0 and the ids and statuses decide.
  const merged = (answer: object) => mergeStudios(ready, normaliseStudio(answer, "10")).artwork;
  expect(merged({ artwork: { id: 1, status: "composing" } })?.status).toBe("ready");
  expect(merged({ artwork: { id: 2, status: "composing" } })).toMatchObject({ status: "composing", elements: [{}] });
  expect(merged({ restarted_at: "2027-01-01 10:00:00" })).toBeNull();
});

// At 100 ms a window holds 10 frames, and the third slow one ends at 3000 ms. With grace until
// 4000 the windows end at 4900 and 5900, which makes two. Gaps of 1500 ms restart the window each
// time.
test.each([
  ["smooth frames", 16, 0, false],
  ["slow frames", 100, 0, true],
  ["slow frames in the time of grace", 100, 4000, false],
  ["a sleeping page", 1500, 0, false],
])("%s: every %i ms, grace until %i, too slow: %s", (_, gap, graceEnd, expected) => {
  vi.stubGlobal("document", { hidden: false });
  const times = Array.from({ length: 6000 / gap }, (_each, frame) => frame * gap);
  // The meter keeps state between calls, so the times must reach it in rising order.
  expect(times.some(frameRateMeter(graceEnd))).toBe(expected);
  vi.unstubAllGlobals();
});
