import { sum } from "./figures";

interface RingSegment {
  start: number;
  length: number;
  /** Of the segment's middle, in radians clockwise from the top. */
  angle: number;
}

/** Shares a ring's length among values, with a gap after each. A value of 0 takes no room; a lone one has no gap. */
export function ringSegments(values: readonly number[], circumference: number, gap: number): RingSegment[] {
  const sizes = values.map((value) => (value > 0 ? value : 0));
  const count = sizes.filter(Boolean).length;
  const space = count > 1 ? Math.min(gap, circumference / count / 2) : 0;
  const unit = (circumference - count * space) / (sum(sizes) || 1);
  let next = space / 2;
  return sizes.map((size) => {
    const [start, length] = [next, size * unit];
    if (size > 0) next += length + space;
    return { start, length, angle: ((start + length / 2) / circumference) * 2 * Math.PI };
  });
}

/** Heights for labels that want to stand at the given ones: in the same order, apart, and within the limits. */
export function spreadApart(wanted: readonly number[], distance: number, least: number, most: number): number[] {
  const order = [...wanted.keys()].toSorted((a, b) => wanted[a]! - wanted[b]!);
  const placed = [...wanted];
  let floor = least;
  for (const index of order) floor = (placed[index] = Math.max(placed[index]!, floor)) + distance;
  let ceiling = most;
  for (const index of order.toReversed()) ceiling = (placed[index] = Math.min(placed[index]!, ceiling)) - distance;
  return placed;
}
