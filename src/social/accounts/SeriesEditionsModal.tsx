/*
 * Shows the events of one series in a dialog and leads to the page of the one that is picked. The
 * outer component mounts the dialog's content while it is open; that content reads the events and
 * hands them, once loaded, to a list split into upcoming and past. A pick travels back up through
 * onSelect, which closes the dialog and then navigates.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { seriesEventsQuery, type SeriesEvent } from "@/events/event-series-service";
import { asset } from "@/kernel/asset";
import { isEventPast, isEventUpcoming } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { TabsGroup } from "@/kit/tabs/TabsGroup";

interface SeriesEditionsModalProps {
  brandId: string;
  seriesId: string;
  name: string;
  isOpen: boolean;
  onClose: () => void;
}

/**
 * Unmounting the content when closed means that the events aren't read before the dialog opens,
 * and that the chosen tab starts afresh at the next opening.
 */
export function SeriesEditionsModal({ isOpen, ...props }: SeriesEditionsModalProps) {
  return isOpen ? <OpenEditions {...props} /> : null;
}

/**
 * LoadState covers waiting, failure and an empty series, so Editions renders with loaded events.
 */
function OpenEditions({ brandId, seriesId, name, onClose }: Omit<SeriesEditionsModalProps, "isOpen">) {
  const { t } = useTranslation("socialSeries", { keyPrefix: "editionsModal" });
  const navigate = useNavigate();
  const events = useQuery(seriesEventsQuery(brandId, seriesId));
  return (
    <BaseModal isOpen title={t("title", { name })} onClose={onClose}>
      <LoadState
        of={events}
        failedTitle={t("loadFailedTitle")}
        empty={<EmptyState iconName="events" title={t("emptyTitle")} description={t("emptyBody")} />}
      >
        {(editions) => (
          <Editions
            events={editions}
            onSelect={({ id }) => {
              // The caller holds the open state, so it is told to close before the route changes.
              // The promise that navigate may return is dropped on purpose with void.
              onClose();
              void navigate(`/event/${id}`);
            }}
          />
        )}
      </LoadState>
    </BaseModal>
  );
}

/**
 * The events may come in whatever order, as Editions sorts them itself.
 */
interface EditionsProps {
  events: readonly SeriesEvent[];
  onSelect: (event: SeriesEvent) => void;
}

function Editions({ events, onSelect }: EditionsProps) {
  const { t } = useTranslation("socialSeries", { keyPrefix: "editionsModal.tabs" });
  // toSorted copies, which leaves the query's cached array untouched. The dates are compared as
  // text, which gives the order in time for ISO dates. Filtering keeps that order, so upcoming
  // events run from the soonest on, and the past ones are reversed to begin with the latest.
  const byStart = events.toSorted((one, other) => one.startDate.localeCompare(other.startDate));
  const lists = {
    upcoming: byStart.filter(isEventUpcoming),
    past: byStart.filter(isEventPast).toReversed(),
  };
  // This is the tab asked for, which may have no events; what is displayed is worked out from it
  // below.
  const [chosen, setChosen] = useState<"upcoming" | "past">("upcoming");
  // An empty tab gives way to the other. With 0 upcoming and 4 past events, the initial "upcoming"
  // becomes "past", and the tabs are left out since there is nothing to switch between.
  const shown = lists[chosen].length ? chosen : lists.upcoming.length ? "upcoming" : "past";
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      {lists.upcoming.length > 0 && lists.past.length > 0 && (
        <TabsGroup
          aria-label={t("aria")}
          tabs={(["upcoming", "past"] as const).map((value) => ({ value, label: t(value) }))}
          selectedValue={shown}
          onChange={setChosen}
        />
      )}
      <ul className="tw:max-h-[min(60vh,520px)] tw:divide-y tw:divide-line tw:overflow-y-auto">
        {lists[shown].map((event) => (
          <li key={event.id}>
            <EventSwitcherItem event={event} onSelect={() => onSelect(event)} />
          </li>
        ))}
      </ul>
    </div>
  );
}

function EventSwitcherItem({ event, onSelect }: { event: SeriesEvent; onSelect: () => void }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const { id, displayName, startDate, owner, venue, thumbnailURL, imageURL } = event;
  // Filtering first keeps a lone separator from showing when the owner has no name.
  const origin = [owner.displayName, t("eventCard.eventId", { id })].filter(Boolean).join(" | ");
  // Day and venue are each optional: without a venue the line is just the day, and with neither it
  // is empty.
  const place = [startDate && format.venueDay(startDate), venue?.displayName || venue?.name]
    .filter(Boolean)
    .join(" · ");
  return (
    <button
      type="button"
      onClick={onSelect}
      className="tw:flex tw:w-full tw:items-center tw:gap-3 tw:rounded-control tw:p-2 tw:text-left tw:hover:bg-hover"
    >
      <InlineAvatar
        name={displayName}
        imageUrl={asset(thumbnailURL || imageURL)}
        size={44}
        shape="rounded"
        ariaHidden
      />
      <span className="tw:flex tw:min-w-0 tw:flex-col">
        <span className="tw:truncate tw:text-xs tw:text-ink-soft">{origin}</span>
        <span className="tw:font-medium tw:wrap-anywhere">{displayName}</span>
        <span className="tw:text-sm tw:text-ink-soft">{place}</span>
      </span>
    </button>
  );
}
