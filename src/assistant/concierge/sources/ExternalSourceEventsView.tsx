/*
 * Shows the events extracted from one source, with a switch that also brings in the inactive ones.
 * Two queries work together: the list of sources tells when this source was last checked, and that
 * time is part of the key of the events query, so a new reading makes the events load again. Each
 * event is then drawn as a card that leaves out whatever the event lacks.
 */
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { LoadState } from "@/kit/status/LoadState";
import { toWebAddress } from "@/kit/values/web-address";
import { sourceEventsQuery, sourcesQuery, type ExternalEvent } from "./external-sources";
import { OutsideLink } from "./source-parts";

/** The events that were read off one source's page. */
export function ExternalSourceEventsView({ brandId, sourceId }: { brandId: string; sourceId: string }) {
  const { t } = useTranslation("concierge");
  const [showsInactive, setShowsInactive] = useState(false);
  const read = sourceEventsQuery(brandId, sourceId, showsInactive);
  // The list follows a source that is being read; each new reading brings new events.
  const readAt = useQuery(sourcesQuery(brandId)).data?.sources.find(({ id }) => id === sourceId)?.lastCheckedAt;
  // If `lastCheckedAt` moves from 10:00 to 10:05, the key changes and the events are fetched anew,
  // while the previous ones stay on screen. The time is appended, so the original key remains a
  // prefix and still matches when queries are invalidated by it. A stale time of 0 also refetches
  // on mounting when the same key is cached. Until the sources are loaded `readAt` is undefined,
  // and the query runs under that key.
  const query = useQuery({
    ...read,
    queryKey: [...read.queryKey, readAt],
    staleTime: 0,
    placeholderData: keepPreviousData,
  });
  // The count covers active events only, even when inactive ones are listed: three cards with one
  // inactive give 2. The "none" text depends on the whole list, so a list of inactive events alone
  // gives a count of 0 instead.
  return (
    <LoadState of={query} failedTitle={t("couldNotLoadSources")}>
      {(events) => (
        <div className="tw:flex tw:flex-col tw:gap-3">
          <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
            <p className="tw:text-ink-soft">
              {events.length
                ? t("eventsExtractedCount", { count: events.filter(({ isActive }) => isActive).length })
                : t("noEventsExtracted")}
            </p>
            <SwitchField
              label={t("showInactive")}
              checked={showsInactive}
              onChange={(_, isOn) => setShowsInactive(isOn)}
            />
          </div>
          <ul className="tw:flex tw:flex-col tw:gap-2">
            {events.map((event) => (
              <ExternalEventCard key={event.id} event={event} />
            ))}
          </ul>
        </div>
      )}
    </LoadState>
  );
}

function ExternalEventCard({ event }: { event: ExternalEvent }) {
  const { t } = useTranslation("concierge");
  const format = useFormat();
  // A link whose address `toWebAddress` does not accept is dropped here, so no label is shown
  // without a target.
  const links = [
    { label: t("details"), to: event.url, isOffSite: event.offDomain },
    { label: t("getTickets"), to: event.ticketUrl, isOffSite: event.ticketOffDomain },
  ].filter(({ to }) => toWebAddress(to));
  // Rows that may end up without content hide themselves through `empty:hidden`, which works only
  // while nothing, not even a space, is rendered inside them. Filtering before joining avoids a
  // stray dot: with a price but no start, the price stands alone. Ticket types are keyed by
  // position, as their names may be missing or repeated.
  return (
    <li
      className={cn(
        "tw:flex tw:flex-col tw:gap-1.5 tw:rounded-control tw:border tw:border-line tw:p-3",
        !event.isActive && "tw:bg-canvas tw:text-ink-soft",
      )}
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <span className="tw:font-medium tw:wrap-anywhere">{event.title}</span>
        {event.soldOut && <Badge variant="danger" text={t("soldOut")} />}
        {!event.isActive && <Badge variant="silver" text={t("inactive")} />}
        {event.platform && <Badge variant="orin" text={event.platform} />}
      </div>
      <p className="tw:text-sm tw:text-ink-soft tw:empty:hidden">
        {[event.startsAt && format.venueTime(event.startsAt), event.priceText].filter(Boolean).join(" · ")}
      </p>
      <div className="tw:flex tw:flex-wrap tw:gap-1.5 tw:empty:hidden">
        {event.ticketTypes.map(({ name }, index) => (
          <Badge key={index} variant="tertiary" text={name || t("ticketTier")} />
        ))}
      </div>
      <div className="tw:flex tw:flex-wrap tw:gap-x-4 tw:text-sm tw:empty:hidden">
        {links.map(({ label, to, isOffSite }) => (
          <span key={label}>
            <OutsideLink to={to}>{label}</OutsideLink>{" "}
            {isOffSite && (
              <span title={t("offSiteTooltip")} className="tw:text-ink-soft">
                {t("offSite")}
              </span>
            )}
          </span>
        ))}
      </div>
    </li>
  );
}
