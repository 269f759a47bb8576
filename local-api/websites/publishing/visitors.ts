/*
 * Reports a website's visits over a span of days, for those who may manage the brand. One pass
 * selects the visits; the totals, the daily series and the two top lists are all counted from that
 * selection by countsOf, so they agree with each other.
 */
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { brandFor } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { toApiDay } from "../../times.ts";
import { pages, visits, type VisitRow } from "../records.ts";
import { SITE_PATH } from "../sites.ts";

function countsOf(rows: VisitRow[]) {
  const count = (kind: VisitRow["kind"]) => rows.filter((row) => row.kind === kind).length;
  return { page_views: count("page"), ticket_clicks: count("ticket"), checkouts_opened: count("checkout") };
}
/**
 * Null, not 0, when there is nothing to divide by: no visits at all is different from a rate of
 * nought.
 */
const share = (part: number, whole: number) => (whole ? part / whole : null);

export function addVisitorRoutes({ app, world }: Api): void {
  app.get(`/api/${SITE_PATH}/visitors`, (c) => {
    brandFor(c, "brand.manage");
    const today = world.now().getTime();
    // Both ends count, so going back 29 days makes a span of 30.
    const { from = toApiDay(today - 29 * DAY), to = toApiDay(today) } = c.req.query();
    const dayOf = ({ at }: VisitRow) => at.slice(0, 10);
    // Days are compared as text, which sorts correctly because year, month and day come in that
    // order at fixed widths.
    const rows = visits(world).all(
      (visit) => visit.siteId === c.req.param("siteId") && dayOf(visit) >= from && dayOf(visit) <= to,
    );
    const byDay = groupBy(rows, dayOf);
    // The 1 is for the last day itself: the 1st to the 3rd is 2 days apart and gives 3. A span
    // that ends before it starts gives 0 and an empty series.
    const dayCount = Math.max(0, (Date.parse(to) - Date.parse(from)) / DAY + 1);
    const totals = countsOf(rows);
    // Rows without the id are dropped first, or they would form a group of their own.
    const top = (named: "page_id" | "shop_product_id") =>
      [
        ...groupBy(
          rows.filter((row) => row[named]),
          (row) => row[named]!,
        ),
      ]
        .toSorted(([, one], [, other]) => other.length - one.length)
        .slice(0, 5);
    return c.json({
      data: {
        from,
        to,
        totals: {
          ...totals,
          ticket_click_rate: share(totals.ticket_clicks, totals.page_views),
          checkout_rate: share(totals.checkouts_opened, totals.ticket_clicks),
        },
        daily: Array.from({ length: dayCount }, (_, place) => {
          const day = toApiDay(Date.parse(from) + place * DAY);
          // A day without visits has no group, so the empty list gives it zeros and the series has
          // no gaps.
          return { day, ...countsOf(byDay.get(day) ?? []) };
        }),
        top_pages: top("page_id").map(([id, seen]) => {
          // The page may be gone while its visits remain, hence the empty title and slug.
          const page = pages(world).find(id);
          return { page_id: Number(id), title: page?.title ?? "", slug: page?.slug ?? "", ...countsOf(seen) };
        }),
        top_events: top("shop_product_id").map(([id, seen]) => ({
          shop_product_id: Number(id),
          name: world.events.find(id)?.displayName ?? null,
          ...countsOf(seen),
        })),
        updated_every_minutes: 5,
      },
    });
  });
}
