/*
 * Describes the referral data of an event, fetches it, and turns it into the figures and chart
 * points of the performance view. Amounts are read through amountsIn, which picks either a
 * record's own totals or one currency of its breakdown. Chart series fall back to random "ghost"
 * points where there is nothing to plot, so callers should keep a result rather than recompute it
 * on every drawing.
 */
import { dictionary, flag, list, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { Event } from "@/kernel/events/event";
import type { BarLinePoint } from "@/kit/charts/BarLineChart";
import { tiersOf } from "../../cash-back";

// Amounts are major units: of the event's main currency, and in `breakdownByCurrency` of each one.
const Totals = record({ revenueGenerated: number, refundsDueWithoutFee: number, totalTicketRevenue: number });
/**
 * Spread into Referrer and also used for its breakdown, so amountsIn can return either one under
 * the same field names.
 */
const Earnings = record({
  revenueGenerated: optional(number),
  originalPrice: optional(number),
  refundDue: optional(number),
});

const Statistics = record({
  ...Totals.fields,
  breakdownByCurrency: optional(dictionary(Totals)),
  shareRate: number,
  totalImpressions: number,
  totalImpressionsByDate: list(record({ date: moment, impressions: number })),
  referralTiers: list(record({ sales: number, percentage: number })),
});
export type Statistics = Infer<typeof Statistics>;

const Referrer = record({
  referrerId: text,
  firstName: text,
  lastName: text,
  email: text,
  phone: text,
  city: text,
  country: text,
  salesReferred: number,
  impressions: optional(number),
  ...Earnings.fields,
  breakdownByCurrency: optional(dictionary(Earnings)),
  /** Only carries detail, and isn't counted. */
  isDetail: flag,
});
export type Referrer = Infer<typeof Referrer>;

const Referrals = record({ statistics: optional(Statistics), referrers: list(Referrer) });

/**
 * The interval is in milliseconds: while the query is in use, it is fetched again every minute.
 */
export const referralsQuery = (eventId: string) => ({
  ...recordQuery({ path: `events/${eventId}/relationships/referrals/`, of: Referrals }),
  refetchInterval: 60_000,
});

/** A record's amounts in the chosen currency: its own where none is chosen or it has no breakdown. */
export const amountsIn = <Amounts>(
  own: NoInfer<Amounts> & { breakdownByCurrency: Record<string, Amounts> | null },
  currency?: string,
): Amounts | undefined => (currency && own.breakdownByCurrency ? own.breakdownByCurrency[currency] : own);

export function revenueSharesOf(statistics: Statistics, currency?: string) {
  const amounts = amountsIn(statistics, currency);
  // A currency missing from the breakdown leaves `amounts` undefined, and each figure becomes 0.
  const referred = Math.round(amounts?.revenueGenerated ?? 0);
  const rebates = amounts?.refundsDueWithoutFee ?? 0;
  const total = Math.round(amounts?.totalTicketRevenue ?? 0);
  // Rounds to one decimal: 333 of 1000 gives 33.3, and 12.5 of 1000 gives 1.3. A total of 0 yields
  // 0 instead of NaN or Infinity.
  const shareOf = (part: number) => (total ? Math.round((part / total) * 1000) / 10 : 0);
  return { referred, rebates, total, referredShare: shareOf(referred), rebateShare: shareOf(rebates) };
}

export function rewardTargetsOf({ referralTiers }: Pick<Statistics, "referralTiers">, event: Partial<Event>) {
  const ofStatistics = referralTiers.map(({ sales, percentage }) => ({ tickets: sales, percent: percentage }));
  // Tiers from the statistics win; the event's own tiers serve when there are none. The result
  // runs from the lowest percentage up.
  return (ofStatistics.length ? ofStatistics : tiersOf(event)).sort((a, b) => a.percent - b.percent);
}

const DAY = 24 * 3_600_000;
const PLACEHOLDERS = 12;

/**
 * Takes from 15 to just under 70 percent of the height, so 100 gives 15 to 69. An empty xValue
 * leaves the point without a label.
 */
const ghost = (height: number, xValue = ""): BarLinePoint => ({
  type: "ghost",
  xValue,
  yValue: Math.floor(height * (0.15 + Math.random() * 0.55)),
});

/** How many influencers have referred each number of sales. */
export function salesReferredSeries(referrers: Pick<Referrer, "salesReferred" | "isDetail">[]): BarLinePoint[] {
  if (!referrers.length) return Array.from({ length: PLACEHOLDERS }, () => ghost(100));
  // Maps a number of sales to how many people reached it. Sales of 2, 5 and 2 become 2 → 2 and 5 →
  // 1; people without sales are left out.
  const counts = new Map<number, number>();
  for (const { salesReferred: sales, isDetail } of referrers)
    if (sales > 0 && !isDetail) counts.set(sales, (counts.get(sales) ?? 0) + 1);
  // Sorted while the keys are still numbers, since as text "10" would come before "9".
  return [...counts].sort(([a], [b]) => a - b).map(([sales, count]) => ({ xValue: String(sales), yValue: count }));
}

/** The three busiest days, among placeholders that stand for the days around them. */
export function impressionsSeries(
  days: Statistics["totalImpressionsByDate"],
  labelOf: (day: string | Date) => string,
): BarLinePoint[] {
  if (!days.length)
    return Array.from({ length: PLACEHOLDERS }, (_, place) => {
      // Runs from 11 days ago down to 0, today. Only these two ends get a label.
      const ago = PLACEHOLDERS - 1 - place;
      return ghost(100, place && ago ? "" : labelOf(new Date(Date.now() - ago * DAY)));
    });
  // toSorted copies, so the fetched list keeps its order. The three picked days then go back into
  // date order for the chart.
  const top = days
    .toSorted((a, b) => b.impressions - a.impressions)
    .slice(0, 3)
    .sort((a, b) => a.date.localeCompare(b.date));
  const points = top.flatMap(({ date, impressions }, place) => {
    const next = top[place + 1];
    // The days strictly between two picked ones, at most 3: dates three days apart get 2 ghosts.
    // Neighbouring days get none, and the last picked day is followed by 2.
    const gap = next ? Math.min(3, Math.round((Date.parse(next.date) - Date.parse(date)) / DAY) - 1) : 2;
    // Scaled to the lower of the two neighbours, so a placeholder stays below both real bars.
    const ghosts = Array.from({ length: gap }, () => ghost(Math.min(impressions, next?.impressions ?? impressions)));
    return [{ xValue: labelOf(date), yValue: impressions, lineValue: impressions }, ...ghosts];
  });
  // The list has at least one day here, because the empty case returned earlier.
  return [ghost(top[0]!.impressions), ...points];
}
