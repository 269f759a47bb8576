interface Limits {
  /** Percent of the window's height. */
  screen: number;
  most: number;
  least: number;
}

/** As high as the whole plan at the window's width, within limits. */
export function canvasHeightOf(plan: { width: number; height: number }, { screen, most, least }: Limits): string {
  const share = plan.width ? Math.round((plan.height / plan.width) * 100) : screen;
  return `min(${screen}vh, ${most}px, max(${least}px, ${share}vw))`;
}
