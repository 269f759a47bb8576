/*
 * Reports how campaigns perform by putting two kinds of lines together: simulated spending worked
 * out from the deployments' runs, and real orders from the ledger that carry a campaign's tag.
 * Both have a date and a network, so the route can filter, total and break them down as one list.
 * Nothing is stored; each request computes the figures again.
 */
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { brandFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { convert, isPaidUp, ticketCountOf, totalsOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { toApiDay } from "../../times.ts";
import type { World } from "../../world.ts";
import { adCampaigns, ADS, hasPixel, networkOf, type CampaignRow } from "./records.ts";

/** What each network reports for each day on which the campaign ran there. */
export function spendingOf(world: World, { deployments, currency }: CampaignRow) {
  const days = [];
  for (const { network, runs } of deployments)
    for (const { from, to = world.now().getTime(), perDay } of runs)
      for (let day = from - (from % DAY); day < to; day += DAY) {
        // The pace depends only on the day and the length of the network's name, running from 0.72
        // to 0.96 over seven days, so repeated requests agree on past days.
        const pace = 0.72 + ((day / DAY + network.length) % 7) * 0.04;
        // Only the part of the day inside the run is charged: six hours at 2,000 a day and a pace
        // of 0.8 cost 2,000 × 0.8 × 6 / 24 = 400.
        const spend_cents = Math.round((perDay * pace * (Math.min(to, day + DAY) - Math.max(from, day))) / DAY);
        // Spending of 1,400 US cents on Meta, at 700 per thousand, gives 2,000 impressions.
        const impressions = Math.round((convert(spend_cents, currency, "USD") * 1000) / networkOf(network)!.cpm);
        days.push({
          date: toApiDay(day),
          network,
          spend_cents,
          impressions,
          clicks: Math.round(impressions * 0.017 * pace),
        });
      }
  return days;
}

/** The ledger's orders that came through the campaign's links since it started. */
const salesThrough = (world: World, { event_id, tag, networks, currency, starts_at }: CampaignRow) =>
  salesOf(world, String(event_id)).orders.flatMap((order) => {
    const { traffic, placedAt } = order;
    // The tag picks the campaign and the source picks the network, so an order from a network the
    // campaign doesn't use is not counted.
    const network = traffic?.campaign === tag && networks.find((key) => networkOf(key)?.source === traffic.source);
    if (!network || !ticketCountOf(order) || !isPaidUp(order) || !starts_at || placedAt < Date.parse(starts_at))
      return [];
    return { date: toApiDay(placedAt), network, orders: 1, revenue_cents: totalsOf([order], currency).revenue };
  });

const FIGURES = ["spend_cents", "impressions", "clicks", "orders", "revenue_cents"] as const;
type Line = { date: string; network: string } & Partial<Record<(typeof FIGURES)[number], number>>;

/**
 * Spending lines carry no orders and sales lines no spending, so a missing figure counts as zero.
 */
const totalOf = (lines: Line[]) =>
  Object.fromEntries(FIGURES.map((name) => [name, sum(lines, (line) => line[name] ?? 0)]));
/**
 * Only dates and networks that occur in the lines get an entry; days without any are not filled
 * in.
 */
const breakdownOf = (lines: Line[], by: "date" | "network") =>
  [...new Set(lines.map((line) => line[by]))]
    .toSorted()
    .map((key) => ({ key, ...totalOf(lines.filter((line) => line[by] === key)) }));

export function addAdPerformanceRoutes({ app, world }: Api): void {
  app.get(`/api/${ADS}/performance`, (c) => {
    const brand = brandFor(c, "brand.marketing");
    // Dates are compared as text, so an empty from admits everything and "9" sorts after any year
    // that begins with 2.
    const { from = "", to = "9", campaign_id, currency: asked } = c.req.query();
    // Without a campaign_id the row is compared with its own id, which lets every campaign of the
    // brand through.
    const all = adCampaigns(world).all((row) => row.brandId === brand.id && row.id === (campaign_id ?? row.id));
    const currencies = [...new Set(all.map((row) => row.currency))];
    // Amounts in different currencies are never added up: one is chosen, first the one asked for,
    // then the brand's, then the first found, and a choice no campaign uses is passed over.
    const currency = [asked, brand.currency].find((code) => code && currencies.includes(code)) ?? currencies[0];
    const lines: Line[] = all
      .filter((row) => row.currency === currency)
      .flatMap((row) => [...spendingOf(world, row), ...salesThrough(world, row)])
      .filter(({ date }) => date >= from && date <= to);
    // Orders and revenue are taken out of the totals because they are reported under the sources
    // instead.
    const { orders, revenue_cents, ...totals } = totalOf(lines);
    const breakdowns = { date: breakdownOf(lines, "date"), network: breakdownOf(lines, "network") };
    // The pixel on the brand's website hears of the same sales.
    const pixel = hasPixel(brand.id) && { conversions: orders, revenue_cents };
    const sources = { verified: { orders, revenue_cents }, pixel: pixel || null };
    return c.json({ data: { currency: currency ?? brand.currency, currencies, ...totals, breakdowns, sources } });
  });
}
