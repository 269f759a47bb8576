import { addDays, addMonths, endOfDay, parseISO, startOfMonth, startOfYear } from "date-fns";
import { asDayText } from "./date-values";

const lastDays = (count: number) => (today: Date) => [addDays(today, 1 - count), today];

const presets = {
  today: lastDays(1),
  yesterday: (today) => [addDays(today, -1), addDays(today, -1)],
  last7Days: lastDays(7),
  last30Days: lastDays(30),
  last90Days: lastDays(90),
  thisMonth: (today) => [startOfMonth(today), today],
  lastMonth: (today) => [addMonths(startOfMonth(today), -1), addDays(startOfMonth(today), -1)],
  last3Months: (today) => [addDays(addMonths(today, -3), 1), today],
  thisYear: (today) => [startOfYear(today), today],
  allTime: () => [],
} satisfies Record<string, (today: Date) => Date[]>;

export type PeriodPreset = keyof typeof presets;

export const isPeriodPreset = (period: string): period is PeriodPreset => Object.hasOwn(presets, period);

/**
 * The first and the last day of a period, which is one text so that it fits in the address: a preset's name, or
 * "2027-03-01..2027-03-31". All time has neither day, nor has a text that is no period.
 */
export function periodDays(period: string, today = new Date()): { from?: string; to?: string } {
  const [from, to] = isPeriodPreset(period)
    ? presets[period](today).map(asDayText)
    : (/^(\d{4}-\d\d-\d\d)\.\.(\d{4}-\d\d-\d\d)$/.exec(period)?.slice(1).toSorted() ?? []);
  return { from, to };
}

/**
 * The moments at which a period begins and ends on the viewer's clock. One that lasts until today has no end, so it also
 * holds what comes in while the page is open.
 */
export function periodMoments(period: string, today = new Date()): { from?: string; to?: string } {
  const { from, to } = periodDays(period, today);
  return {
    from: from && parseISO(from).toISOString(),
    to: to && to < asDayText(today) ? endOfDay(parseISO(to)).toISOString() : undefined,
  };
}
