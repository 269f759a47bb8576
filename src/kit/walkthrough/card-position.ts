/*
 * Finds a step's anchor, measures it and works out where the card goes. A side is chosen first,
 * then turned into a corner, which is held inside the window; placeWalkthroughCard joins the two
 * and tries again if the card would cover its anchor. The same boxes serve to tell whether an
 * anchor is in view and whether a card lies over work. It reads the window's size on each call and
 * keeps no state.
 */
import { anchorSelector, type CardPlacement, type WalkthroughStep } from "./walkthrough";

/** In pixels of the viewport, like all that follows. */
export interface AnchorBox {
  top: number;
  left: number;
  width: number;
  height: number;
}

export const CARD_WIDTH = 320;
export const CARD_GAP = 14;
export const CARD_MARGIN = 16;
/**
 * Stands in for a height when the caller passes none.
 */
const ASSUMED_CARD_HEIGHT = 180;

/**
 * A selector of the step's own wins over the one made from its id. Of several matches the first in
 * the document counts.
 */
export const findWalkthroughAnchor = (step: WalkthroughStep): Element | null =>
  document.querySelector(step.target ?? anchorSelector(step.id));

export function measureAnchor(anchor: Element | null): AnchorBox | null {
  if (!anchor) return null;
  const { top, left, width, height } = anchor.getBoundingClientRect();
  // An element that is not rendered measures zero both ways and counts as missing. One with only a
  // width or only a height is kept.
  return width === 0 && height === 0 ? null : { top, left, width, height };
}

export const resolveWalkthroughTarget = (step: WalkthroughStep): AnchorBox | null =>
  measureAnchor(findWalkthroughAnchor(step));

export function chooseWalkthroughPlacement(
  box: AnchorBox | null,
  requested: CardPlacement | "auto" = "auto",
  cardHeight = ASSUMED_CARD_HEIGHT,
): CardPlacement {
  if (!box) return "center";
  if (requested !== "auto") return requested;
  // A side has room if it holds the card, the gap to the anchor and the margin to the window's
  // edge: 180 + 30 = 210 in height, 320 + 30 = 350 in width.
  const around = CARD_GAP + CARD_MARGIN;
  if (innerHeight - box.top - box.height >= cardHeight + around) return "bottom";
  if (box.top >= cardHeight + around) return "top";
  if (innerWidth - box.left - box.width >= CARD_WIDTH + around) return "right";
  if (box.left >= CARD_WIDTH + around) return "left";
  // Nothing has room, so the card will overlap the anchor once it is held inside the window.
  return "bottom";
}

export function positionWalkthroughCard(
  box: AnchorBox | null,
  placement: CardPlacement,
  cardHeight: number,
): { top: number; left: number } {
  if (!box || placement === "center") {
    return {
      top: Math.max(CARD_MARGIN, innerHeight / 2 - cardHeight / 2),
      left: Math.max(CARD_MARGIN, innerWidth / 2 - CARD_WIDTH / 2),
    };
  }
  const centredTop = box.top + box.height / 2 - cardHeight / 2;
  const centredLeft = box.left + box.width / 2 - CARD_WIDTH / 2;
  const { top, left } = {
    bottom: { top: box.top + box.height + CARD_GAP, left: centredLeft },
    top: { top: box.top - cardHeight - CARD_GAP, left: centredLeft },
    right: { top: centredTop, left: box.left + box.width + CARD_GAP },
    left: { top: centredTop, left: box.left - CARD_WIDTH - CARD_GAP },
  }[placement];
  // Applied to requested sides too: a card of 180 above an anchor at 30 would start at -164 and is
  // moved to 16.
  return {
    top: clamp(top, innerHeight - cardHeight - CARD_MARGIN),
    left: clamp(left, innerWidth - CARD_WIDTH - CARD_MARGIN),
  };
}

/**
 * The near margin wins if the window is too small for both. At a width of 340 the highest left
 * would be 4, so the card stands at 16 and runs over the far margin.
 */
const clamp = (value: number, highest: number): number =>
  Math.min(Math.max(value, CARD_MARGIN), Math.max(CARD_MARGIN, highest));

/** Where the step asks for it. A phone has no room beside anything: a card that would cover its anchor there finds its own. */
export function placeWalkthroughCard(
  box: AnchorBox | null,
  requested: WalkthroughStep["placement"],
  cardHeight: number,
): { top: number; left: number } {
  const position = (asked: WalkthroughStep["placement"]) =>
    positionWalkthroughCard(box, chooseWalkthroughPlacement(box, asked, cardHeight), cardHeight);
  const asked = position(requested);
  if (requested !== "left" && requested !== "right") return asked;
  // Compared after the card was held inside the window, since that is what pushes it over the
  // anchor.
  const isCovering = box !== null && overlap(box, { ...asked, width: CARD_WIDTH, height: cardHeight });
  return isCovering ? position("auto") : asked;
}

/**
 * Boxes that merely touch do not overlap: one that ends at 100 is clear of one that starts there.
 */
const overlap = (a: AnchorBox, b: AnchorBox): boolean =>
  a.left < b.left + b.width && b.left < a.left + a.width && a.top < b.top + b.height && b.top < a.top + a.height;

/**
 * A part of the anchor in view is enough.
 */
export const isInWindow = (box: AnchorBox): boolean =>
  overlap(box, { top: 0, left: 0, width: innerWidth, height: innerHeight });

const WORK = "input:not([type=search]), textarea, select, [role=combobox], [contenteditable=true], [data-main-action]";

/** Whether a card there would lie over a field to fill in or a main button. */
export const coversWork = (card: AnchorBox): boolean =>
  [...document.querySelectorAll(WORK)].some((element) => {
    // Fields behind a modal cannot be used now, and those in layers above modals are not the
    // page's work, so neither counts.
    const box = element.closest("[inert], [data-above-modals]") ? null : measureAnchor(element);
    return box !== null && overlap(card, box);
  });
