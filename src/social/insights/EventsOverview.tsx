/*
 * Lists a brand's events a page at a time, each row linking to that event's report. The list reads
 * the paged query and decides from its metadata whether event updates are shown at all, then hands
 * that one flag to the rows. A row combines it with the viewer's role and the event's state to
 * choose between a badge, a link for posting an update, or neither. Times, money and counts are
 * formatted in the row from the raw entry.
 */
import { useTranslation } from "react-i18next";
import { Link, useLocation } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { useMay } from "@/kernel/roles/useMay";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { labelled } from "@/kit/values/labelled";
import { eventMilestoneKind } from "../assistant/event-milestones";
import { describeEventStart } from "../updates/event-timing";
import { writePostUpdateParam } from "../post-update-address";
import { eventReportAddress, eventsOverview, hasEventUpdates, type SocialEventEntry } from "./events-overview";

/**
 * Page size: how many events are asked for at first and by each press of the button below the
 * list.
 */
const AT_ONCE = 6;

/** The brand's events with what is planned, open and sold for them; each leads to its report. */
export function EventsOverview({ brandId }: { brandId: string }) {
  const { t } = useTranslation("socialEventReport", { keyPrefix: "overview" });
  const events = useShowMore(eventsOverview(brandId), { pageSize: AT_ONCE, prefix: "events-" });
  // Comes from the metadata of the whole result rather than from single events, so the rows agree
  // on whether updates exist as a feature.
  const showsUpdates = hasEventUpdates(events.meta);
  return (
    <Card title={t("title")}>
      <LoadState
        of={events}
        failedTitle={t("loadFailed")}
        empty={<EmptyState iconName="events" title={t("empty.title")} description={t("empty.body")} />}
      >
        {(shown) => (
          <ul className="tw:divide-y tw:divide-line">
            {shown.map((event) => (
              <EventRow key={event.eventId} brandId={brandId} event={event} showsUpdates={showsUpdates} />
            ))}
          </ul>
        )}
      </LoadState>
      <ShowMoreButton of={events} label={t("more")} />
    </Card>
  );
}

interface EventRowProps {
  brandId: string;
  event: SocialEventEntry;
  /**
   * Turns on both the badge for a running update and, for those who may publish, the link to post
   * one.
   */
  showsUpdates: boolean;
}

function EventRow({ brandId, event, showsUpdates }: EventRowProps) {
  const { t } = useTranslation("socialEventReport", { keyPrefix: "overview" });
  const { t: updates } = useTranslation("socialEventUpdate", { keyPrefix: "entry" });
  // The current query string goes into the update link, so opening it adds to the address instead
  // of starting a new one.
  const { search } = useLocation();
  // The hook stands first in the condition on purpose: behind `showsUpdates &&` it would be
  // skipped on some renders, which breaks React's rule that hooks run in the same order each time.
  const offersUpdate = useMay("brand.social.publish") && showsUpdates;
  const { t: milestones } = useTranslation("socialAssistant", { keyPrefix: "ready.milestones" });
  const format = useFormat();
  const { posts, socialTickets, currency, currencyExponent: digits, nextMilestone } = event;
  // The entry holds null where no time zone is known, while the formatter's option is left out by
  // passing undefined.
  const timeZone = event.timezone ?? undefined;
  const { startLabel, countdownLabel } = describeEventStart(event.startsAt, event.timezone, format.locale);
  // Stays falsy when nothing was sold or the currency is missing, and the filter in the figures
  // list then drops it. The event's own exponent sets the digits, so the amount isn't tied to a
  // fixed number of decimals.
  const revenue = event.socialRevenue > 0 && currency && format.roundedMoney(event.socialRevenue, currency, { digits });
  const { assistantPending, openQuestions, presaleSignups } = event;
  // The order here is the order on screen: the post counts first, then assistant, questions,
  // signups and tickets. Each key also picks its label under `figures.`, so a new field needs a
  // text there. Zero or missing figures are left out: with socialTickets 12 the row shows the
  // count followed by the revenue, and with 0 the whole item goes, revenue included.
  const figures = Object.entries({ ...posts, assistantPending, openQuestions, presaleSignups, socialTickets });
  return (
    <li className="tw:relative tw:py-3 tw:text-sm tw:text-ink-soft">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
        <Link
          to={eventReportAddress(brandId, event.eventId)}
          className="tw:stretched tw:min-w-0 tw:text-base tw:font-medium tw:wrap-anywhere tw:text-ink tw:no-underline tw:hover:underline"
        >
          {event.name || `#${event.eventId}`}
        </Link>
        <StatusBadge size="small" status={event.state} texts="socialEventReport:states" />
        {showsUpdates && event.activeUpdate && (
          <Badge size="small" variant="pending" iconName="warning" text={t("activeUpdate")} />
        )}
      </div>
      <div className="tw:flex tw:flex-wrap tw:gap-x-4">
        <p>{[startLabel, countdownLabel].filter(Boolean).join(" · ")}</p>
        {nextMilestone && (
          <p>
            {t("next", {
              what: milestones(eventMilestoneKind(nextMilestone.key)),
              date: format.day(nextMilestone.dueAt, { timeZone }),
            })}
          </p>
        )}
        {offersUpdate && !event.activeUpdate && event.state !== "ended" && (
          <Link
            to={{ search: writePostUpdateParam(search, event.eventId) }}
            preventScrollReset
            aria-label={labelled(updates("postUpdate"), event.name)}
            className="tw:link tw:relative tw:ml-auto"
          >
            {updates("postUpdate")}
          </Link>
        )}
      </div>
      <ul className="tw:flex tw:flex-wrap tw:gap-x-4">
        {figures.map(
          ([name, figure]) =>
            !!figure && (
              <li key={name}>
                {t(`figures.${name}`)}{" "}
                <span className="tw:font-medium tw:text-ink">
                  {[format.number(figure), name === "socialTickets" && revenue].filter(Boolean).join(" · ")}
                </span>
              </li>
            ),
        )}
      </ul>
    </li>
  );
}
