/*
 * Describes the answer with a website's visitor figures once, as a record that serves both as the
 * TypeScript type and as the check on what is received. The query hands the same record to
 * recordQuery, with the two days as parameters.
 */
import { list, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { sitePath } from "../sites/site-queries";

/**
 * Spread into the totals and into each day, so a count added here is expected in both places.
 */
const counts = { pageViews: number, ticketClicks: number, checkoutsOpened: number };

const SiteVisitorStats = record({
  from: text,
  to: text,
  totals: record({
    ...counts,
    /** Ticket clicks per page view, and opened checkouts per ticket click. */
    ticketClickRate: optional(number),
    checkoutRate: optional(number),
  }),
  daily: list(record({ day: text, ...counts })),
  topPages: list(record({ pageId: text, title: text, slug: text, pageViews: number })),
  topEvents: list(record({ shopProductId: text, name: optional(text), ticketClicks: number, checkoutsOpened: number })),
  updatedEveryMinutes: optional(number),
});
export type SiteVisitorStats = Infer<typeof SiteVisitorStats>;

export const readSiteVisitorStats = (sent: unknown): SiteVisitorStats => parse(SiteVisitorStats, sent);

/** The visits from one day to another, both of them included. */
export const visitorsQuery = (brandId: string, siteId: string, days: { from?: string; to?: string }) =>
  recordQuery({ path: `${sitePath(brandId, siteId)}/visitors`, of: SiteVisitorStats, params: days });
