import { nice, ticks } from "d3-array";

export type SeriesKind = "line" | "area" | "bar";

export interface PlotSeries {
  key: string;
  name?: string;
  kind: SeriesKind;
  color: string;
  /** One for each category; null is a gap. */
  values: readonly (number | null)[];
  /** Colours of single bars. */
  colors?: readonly (string | undefined)[];
  isDashed?: boolean;
}

export type Span = readonly [from: number, to: number];

/** What each value covers on the value axis. Stacked bars stand on each other, negative ones hang below zero. */
export function spansOf(series: readonly PlotSeries[], isStacked: boolean): (Span | null)[][] {
  const above: number[] = [];
  const below: number[] = [];
  return series.map(({ kind, values }) =>
    values.map((value, index) => {
      if (value === null) return null;
      if (!isStacked || kind !== "bar") return [0, value];
      const pile = value < 0 ? below : above;
      const from = pile[index] ?? 0;
      pile[index] = from + value;
      return [from, from + value];
    }),
  );
}

/** A value axis that holds zero and every span, with round ticks: whole ones when all values are whole. */
export function valueAxis(spans: readonly (Span | null)[][], height: number) {
  const ends = spans.flat().flatMap((span) => (span ? span[1] : []));
  const least = ends.reduce((a, b) => Math.min(a, b), 0);
  const most = ends.reduce((a, b) => Math.max(a, b), 0);
  const count = Math.max(2, Math.round(height / 56));
  const [bottom, top] = nice(least, most === least ? 1 : most, count);
  const scale = (value: number) => (height * (top - value)) / (top - bottom);
  const isWhole = ends.every(Number.isInteger);
  return { scale, ticks: ticks(bottom, top, count).filter((tick) => !isWhole || Number.isInteger(tick)) };
}
