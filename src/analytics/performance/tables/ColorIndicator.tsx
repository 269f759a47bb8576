/*
 * Gives chart parts their colours and draws the matching swatch for a table row, shaded from a
 * darkened tone to the colour itself.
 */
import { darkenHexColor } from "@/kit/charts/chart-colors";

// prettier-ignore
const PALETTE = [
  "#3bc77a", "#6C88CD", "#B1CE78", "#FF76A5", "#53DCEE", "#8C8AFC", "#00E2A8", "#00EEAF", "#495893", "#c378ce",
  "#77b754", "#cd5356", "#b4cdea", "#908c9c", "#e6c877", "#eb7f5e", "#72b791", "#28a474", "#0395e9", "#a0a0a0",
];

/**
 * The 20 colours repeat, so place 22 takes the one at index 2.
 */
export const getChartColors = (count: number): string[] =>
  Array.from({ length: count }, (_, place) => PALETTE[place % PALETTE.length]!);

/** Ties a ticket type's row to its part of the chart. */
export function ColorIndicator({ color }: { color: string }) {
  const background = `linear-gradient(${darkenHexColor(color)}, ${color})`;
  return <span className="tw:block tw:size-7 tw:rounded-[4px]" style={{ background }} />;
}
