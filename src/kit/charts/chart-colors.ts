import type { ColorPair } from "../status/CircularProgress";

const token = (number: number) => `var(--tw-color-chart-${number})`;
const pairOf = (color: string): ColorPair => ({ from: `color-mix(in srgb, ${color} 82%, white)`, to: color });

/** The colour of the series at a position; after the eighth they start again. */
export const seriesColor = (index: number): string => token((index % 8) + 1);

export const seriesGradient = (index: number): ColorPair => pairOf(seriesColor(index));

/** The chart colours by name, each with a start and an end. */
export const chartColors = {
  blue: pairOf(token(1)),
  salmon: pairOf(token(2)),
  green: pairOf(token(3)),
  red: pairOf(token(4)),
  violet: pairOf(token(5)),
  yellow: pairOf(token(6)),
  sky: pairOf(token(7)),
  grey: pairOf(token(8)),
  purple: pairOf("color-mix(in oklch, var(--tw-color-chart-4), var(--tw-color-chart-5))"),
};

/** A pair as a background; "--gradient-angle" turns it. */
export const gradientFill = ({ from, to }: ColorPair): string =>
  `linear-gradient(var(--gradient-angle, 180deg), ${from}, ${to})`;

/** "#ff8000" darkened by 60 % is "#663300". */
export function darkenHexColor(color: string, percent = 60): string {
  const digits = color.replace("#", "");
  const channels = [0, 2, 4].map((at) => Number.parseInt(digits.slice(at, at + 2), 16));
  const darker = channels.map((channel) => Math.max(0, Math.floor((channel * (100 - percent)) / 100)));
  return `#${darker.map((channel) => channel.toString(16).padStart(2, "0")).join("")}`;
}
