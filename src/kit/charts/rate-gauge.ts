import { clamp } from "./figures";

export const isCompactGauge = (width: number): boolean => width > 0 && width < 400;

/** Where a gauge of a width (0 while unknown) sets its marks, in per cent of that width, and which have room. */
export function layOutGauge(shareRate: number, averageRate: number, width: number) {
  const top = clamp(Math.ceil((Math.max(shareRate, averageRate) + 7) / 5) * 5, 20, 100);
  const share = shareRate === 0 ? 1 : (shareRate / top) * 100;
  const average = Math.min((averageRate / top) * 100, 100);
  // Near either end the share's label moves inwards.
  const shift = share > 75 ? -40 : share < 35 ? 40 : 0;
  const labelAt = (share * width) / 100 + shift;
  const distance = width > 0 ? Math.abs(labelAt - (average * width) / 100) : Infinity;
  const [crowding, hiding] = isCompactGauge(width) ? [95, 72] : [110, 80];
  return {
    top,
    share,
    average,
    averageForm: distance <= hiding ? "hidden" : distance <= crowding ? "short" : "whole",
    showsZero: shareRate > 2 && (width === 0 || labelAt > hiding - 10),
    showsTop: top < 100 && (width === 0 || width - labelAt > crowding),
  } as const;
}
