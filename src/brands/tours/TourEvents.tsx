/*
 * Lets the user move events into and out of the tour that the surrounding form edits. The form's
 * `events` value is the single source: `useTourEvents` divides the events into added and others by
 * it, and both buttons write it with `set`, so that a click moves a row from one list to the
 * other. The lower list is filtered by a search text and drawn in steps that grow and shrink with
 * scrolling.
 */
import { useState, type ReactNode, type UIEvent } from "react";
import { useTranslation } from "react-i18next";
import { asset } from "@/kernel/asset";
import { eventListQuery } from "@/kernel/events/event-list";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { isEventCancelled } from "@/kernel/events/event-time";
import { queryClient } from "@/kernel/cache/query-client";
import { useFormat } from "@/kernel/format/useFormat";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { may } from "@/kernel/roles/rights";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { EventPosterImage } from "@/kit/event-card/EventPosterImage";
import { useForm } from "@/kit/form/useForm";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { Card } from "@/kit/layout/Card";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { RowLink } from "@/kit/table/RowLink";
import { searchFor } from "@/kit/values/typed-search";
import { useTourEvents } from "./tour-service";
import type { TourValues } from "./tour-values";

const PAGE_SIZE = 50;
/**
 * How close to the top or bottom of the list, in pixels, scrolling must come before the number of
 * rows changes.
 */
const NEAR_EDGE_PX = 200;

/**
 * Makes two selections comparable whatever their order: ids b, a and a, b both give "a,b". An
 * event that is removed and added again therefore counts as no change.
 */
const idsOf = (events: TourValues["events"]) =>
  events
    .map(({ id }) => id)
    .toSorted()
    .join();

/** The form's `events`. One that the user can't see is in neither list, and stays in the tour. */
export function TourEvents() {
  const { t } = useTranslation("events", { keyPrefix: "tours" });
  const { user, tour } = useFrameNavigation().viewer;
  const { values, set } = useForm<TourValues>();
  // Compares the tour as it stands with the form, so the notice goes away again once the change is
  // undone. Without a tour there is nothing to compare and no notice.
  const hasOtherEvents = !!tour && idsOf(tour.events) !== idsOf(values.events);
  // Until `fullReady`, an empty list proves nothing, so the texts about having no events wait for
  // it and `loading` takes their place.
  const { added, others, fullReady, failed } = useTourEvents(values.events);
  const [typed, setTyped] = useState("");
  // Filters only after typing has paused for 300 ms; spaces at either end don't count.
  const keyword = useDebouncedValue(typed.trim(), 300);
  const [pages, setPages] = useState(1);
  const isFound = searchFor(keyword);
  const available = others.filter(({ displayName }) => isFound(displayName));

  // Near the top the list shrinks back to 50 rows, which keeps the page light after a long scroll.
  // Near the bottom it grows by 50 while rows remain: at a scroll height of 2500, a view of 448
  // and a `scrollTop` of 1900, 152 pixels are left, so a page is added. With 120 events it stops
  // at three pages, since 150 is no longer below 120.
  function showMoreOrLess({ currentTarget: { scrollTop, scrollHeight, clientHeight } }: UIEvent) {
    if (scrollTop < NEAR_EDGE_PX) setPages(1);
    else if (scrollHeight - scrollTop - clientHeight < NEAR_EDGE_PX && pages * PAGE_SIZE < available.length)
      setPages(pages + 1);
  }

  const note = (text: string) => <p className="tw:py-2 tw:text-ink-soft">{text}</p>;
  // The retry fills the same cached event list again. `prefetchQuery` doesn't reject, so its
  // promise can be dropped with `void`.
  const loading = failed ? (
    <RetryPanel onRetry={() => void queryClient.prefetchQuery(eventListQuery)} />
  ) : (
    note(t("loadingEventList"))
  );

  // Both buttons start from `values.events` and not from `added`, because events that the user
  // can't see are only in the former; building on `added` would drop them from the tour. The
  // keyword is the key of the lower list so that a new search mounts a new element, scrolled to
  // the top.
  return (
    <>
      <Card title={t("addedEvents")} addition={<Badge size="small" variant="silver" text={added.length} />}>
        {hasOtherEvents && <output className="tw:text-sm tw:text-caution">{t("accessFollows")}</output>}
        {added.length === 0 && (fullReady ? note(t("noAddedEvents")) : loading)}
        <ul aria-label={t("addedEvents")} className="tw:divide-y tw:divide-line">
          {added.map((event) => (
            <EventRow key={event.id} event={event}>
              <Button
                variant="tertiary"
                size="sm"
                onClick={() =>
                  set(
                    "events",
                    values.events.filter(({ id }) => id !== event.id),
                  )
                }
              >
                {t("removeFromTour")}
              </Button>
            </EventRow>
          ))}
        </ul>
      </Card>
      <Card title={t("availableEvents")} contentClassName="tw:flex tw:flex-col tw:gap-2">
        <SearchInput
          placeholder={t("filterEvents")}
          value={typed}
          onChange={setTyped}
          // Enter would save the tour.
          onKeyDown={(press) => press.key === "Enter" && press.preventDefault()}
        />
        <ul
          key={keyword}
          aria-label={t("availableEvents")}
          className="tw:-mx-2 tw:max-h-112 tw:divide-y tw:divide-line tw:overflow-y-auto tw:px-2"
          onScroll={showMoreOrLess}
        >
          {available.slice(0, pages * PAGE_SIZE).map((event) => {
            // Adding requires the right to manage the event. Without it the button is disabled and
            // the tooltip, hidden otherwise, tells why. Removing isn't tied to this right.
            const mayAdd = may({ user, event }, "event.manage");
            return (
              <EventRow key={event.id} event={event}>
                <OverlayTrigger
                  placement="left"
                  delayHide={2000}
                  hideTooltip={mayAdd}
                  tooltip={t("needOwnerOrAdminToAdd")}
                >
                  <Button
                    variant="tertiary"
                    size="sm"
                    disabled={!mayAdd}
                    onClick={() => set("events", [...values.events, { id: event.id }])}
                  >
                    {t("addToTour")}
                  </Button>
                </OverlayTrigger>
              </EventRow>
            );
          })}
        </ul>
        {fullReady ? available.length === 0 && note(t("noAvailableEvents")) : loading}
      </Card>
    </>
  );
}

function EventRow({ event, children }: { event: EventListItem; children: ReactNode }) {
  const { t } = useTranslation("events", { keyPrefix: "tours" });
  const format = useFormat();
  const { user } = useFrameNavigation().viewer;
  const { id, displayName, imageURL, flagPostponed, owner, startDate, venue } = event;
  // Joins whichever of venue name and city exist, so a city alone leaves no stray comma. If both
  // are lacking, the text says that the event is online or that the place isn't defined.
  const place =
    [venue?.displayName, venue?.city].filter(Boolean).join(", ") || t(event.isOnlineEvent ? "online" : "notDefined");
  // The link leads to the details for those who may manage the event and to the event's root for
  // others.
  return (
    <li className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-2 tw:py-2.5">
      <EventPosterImage
        variant="condensed"
        imageSource={asset(imageURL)}
        alt={displayName || t("eventPoster")}
        flagCancelled={isEventCancelled(event)}
        flagPostponed={flagPostponed}
      />
      <div className="tw:min-w-0 tw:grow tw:basis-48">
        <RowLink to={`/event/${id}${may({ user, event }, "event.manage") ? "/details" : ""}`}>{displayName}</RowLink>
        <p className="tw:text-sm tw:text-ink-soft">
          {[format.venueTime(startDate), place, owner.displayName].filter(Boolean).join(" · ")}
        </p>
      </div>
      <div className="tw:ml-13">{children}</div>
    </li>
  );
}
