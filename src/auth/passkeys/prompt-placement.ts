type Box = Pick<DOMRect, "top" | "bottom" | "left" | "right" | "height">;

const EDGE = 16;
const GAP = 8;
const WIDE = 901;

/** The prompt's top where it would cover another floating element at its place in the corner; else nothing. */
export function placeEnrollmentPrompt(
  prompt: Pick<Box, "left" | "right" | "height">,
  other: Omit<Box, "height">,
  { innerWidth, innerHeight }: Pick<Window, "innerWidth" | "innerHeight"> = window,
): number | undefined {
  if (innerWidth < WIDE) return undefined;
  const floor = innerHeight - EDGE;
  const lowest = floor - prompt.height;
  const covers = prompt.left < other.right && other.left < prompt.right && lowest < other.bottom && other.top < floor;
  if (!covers) return undefined;
  const above = other.top - GAP - prompt.height;
  if (above >= EDGE) return above;
  const below = other.bottom + GAP;
  if (below <= lowest) return below;
  return other.top - EDGE >= floor - other.bottom ? EDGE : Math.max(EDGE, lowest);
}
