/*
 * Shows an event's sales figures on its card, as a link to the performance page. useCardStats
 * loads them; each is formatted into text, or left false when it's unknown, and the grid shows a
 * dash for those. While loading, placeholders keep the places of the figures.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { useFormat } from "@/kernel/format/useFormat";
import { cn } from "@/kit/cn";
import { Skeleton } from "@/kit/status/Skeleton";
import { useCardStats } from "./card-stats";

export function EventCardStats({ event, areStatsVisible }: { event: EventListItem; areStatsVisible: boolean }) {
  const { t } = useTranslation("events", { keyPrefix: "eventCard.stats" });
  const format = useFormat();
  const { data: stats, isPending } = useCardStats(event.id);
  const { currency = "USD", decimal_places: digits } = event.currency ?? {};
  // Zero is a real figure: 0 becomes the text "0" and is shown, while null or undefined gives
  // false and ends as a dash.
  const count = (value: number | null = null) => value !== null && format.number(value);
  const revenue = stats?.revenue.total ?? null;
  const extra = {
    ticketsLocked: count(stats?.ticketsInCarts.ticketsLocked),
    buyers: count(stats?.ticketsInCarts.buyers),
    today: count(stats?.ticketsSold.today),
    yesterday: count(stats?.ticketsSold.yesterday),
  };
  // The order sets the grid of two columns: the four extra figures, if wanted, fill the first two
  // rows and the totals come last.
  const figures = {
    ...(areStatsVisible && extra),
    total: count(stats?.ticketsSold.total),
    totalRevenue: revenue !== null && format.money(revenue, currency, { digits }),
  };

  return (
    <Link
      to={`/event/${event.id}/performance`}
      state={{ eventData: event }}
      className="tw:relative tw:grid tw:grid-cols-[2fr_3fr] tw:rounded-control tw:bg-canvas tw:px-3 tw:transition-colors tw:hover:bg-sunken"
    >
      {Object.entries(figures).map(([name, value]) => (
        <span key={name} className={cn("tw:min-w-0 tw:py-2", name in extra && "tw:border-b tw:border-line")}>
          <span className="tw:block tw:truncate tw:text-2xs tw:text-ink-faint">{t(name)}</span>
          {isPending ? (
            <Skeleton className="tw:my-1 tw:h-3 tw:w-12" />
          ) : (
            <span className="tw:block tw:truncate tw:font-semibold tw:tabular-nums">{value || "–"}</span>
          )}
        </span>
      ))}
    </Link>
  );
}
