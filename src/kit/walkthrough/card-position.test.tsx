/*
 * Checks the arithmetic of the card's place against windows of a stubbed size. The table tests the
 * choice of a side and the resulting corner separately, and the last test runs both together
 * through the fallback for narrow windows.
 */
import { afterEach, expect, test, vi } from "vitest";
import { chooseWalkthroughPlacement, placeWalkthroughCard, positionWalkthroughCard } from "./card-position";

const box = (top: number, left: number, width: number, height: number) => ({ top, left, width, height });
function setViewport(width: number, height: number) {
  vi.stubGlobal("innerWidth", width);
  vi.stubGlobal("innerHeight", height);
}
afterEach(() => void vi.unstubAllGlobals());

// First row: below the anchor 800 - 100 - 40 = 660 is free and 210 is needed, so top is 140 + 14 =
// 154 and left is 350 - 160 = 190. In the second, centring gives 1015, which is held at 1280 - 320
// - 16 = 944.
test.each([
  ["below where there is room", [1280, 800], box(100, 200, 300, 40), "auto", "bottom", 154, 190],
  ["above, kept off the edge", [1280, 800], box(700, 1100, 150, 60), "auto", "top", 506, 944],
  ["beside in a low window", [1280, 400], box(150, 100, 200, 100), "auto", "right", 110, 314],
  ["inside the window when nothing has room", [1280, 800], box(20, 20, 1240, 760), "auto", "bottom", 604, 480],
  ["in the middle without an anchor", [1280, 800], null, "left", "center", 310, 480],
  ["at the margin of a window that is too narrow", [340, 800], box(100, 200, 100, 40), "auto", "bottom", 154, 16],
  ["where the step asks", [1280, 800], box(30, 500, 100, 40), "top", "top", 16, 390],
] as const)("the card stands %s", (_, [width, height], anchor, asked, placement, top, left) => {
  setViewport(width, height);
  expect(chooseWalkthroughPlacement(anchor, asked)).toBe(placement);
  expect(positionWalkthroughCard(anchor, placement, 180)).toEqual({ top, left });
});

test("on a phone, a card that would cover its own anchor moves to where there is room", () => {
  setViewport(380, 800);
  // On the right the card would be pushed back to left 44 and lie over the anchor, so it goes
  // below: 140 + 14 = 154.
  expect(placeWalkthroughCard(box(100, 16, 348, 40), "right", 180)).toEqual({ top: 154, left: 30 });
});
