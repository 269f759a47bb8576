/*
 * Draws events as entries in a calendar. Each event becomes an entry with a title, a colour and
 * whatever toCalendarEntry gives it, and keeps the event itself, so that the path and the details
 * can be worked out from the entry later. Those details show the owner with a small picture, and
 * the venue.
 */
import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { isDayUnknown, isEventCancelled } from "@/kernel/events/event-time";
import { EntryCalendar } from "@/kit/calendar/EntryCalendar";
import { isArtwork, tintOf } from "@/kit/event-card/card-event";
import { Icon } from "@/kit/icons/Icon";
import { labelled } from "@/kit/values/labelled";
import { usePoster } from "../usePoster";
import { toCalendarEntry } from "./calendar-entry";

interface EventsCalendarProps {
  events: readonly EventListItem[];
  /**
   * May give undefined for an event that the user has no page to open for.
   */
  pathOf: (event: EventListItem) => string | undefined;
}

export function EventsCalendar({ events, pathOf }: EventsCalendarProps) {
  const { t } = useTranslation("events", { keyPrefix: "eventCard.status" });
  // Cancelled comes before postponed, so an event that is both reads, for instance, "Cancelled:
  // Winter Lights". With neither, labelled gets false in place of a label. The entries are rebuilt
  // when the language changes, since the label is part of the title.
  const entries = useMemo(
    () =>
      events.map((event) => ({
        ...toCalendarEntry(event),
        title: labelled(
          (isEventCancelled(event) && t("cancelled")) || (isDayUnknown(event) && t("postponed")),
          event.displayName,
        ),
        color: tintOf(event.id),
      })),
    [events, t],
  );
  return (
    <EntryCalendar
      entries={entries}
      pathOf={({ event }) => pathOf(event)}
      details={({ event }) => <OwnerAndPlace event={event} />}
    />
  );
}

const LINE = "tw:flex tw:items-center tw:gap-1";

/**
 * A component of its own, so that usePoster runs for each event whose details are drawn.
 */
function OwnerAndPlace({ event }: { event: EventListItem }) {
  // The picture is shown only if it is real artwork, and is taken away once it fails to load, so
  // no broken image sits beside the owner's name.
  const { imageSource, imageError, onImageError } = usePoster(event);
  const location = event.venue?.displayName;
  return (
    <>
      <span className={LINE}>
        {isArtwork(imageSource) && !imageError && (
          <img
            src={imageSource}
            alt=""
            loading="lazy"
            onError={onImageError}
            className="tw:size-3 tw:rounded-[2px] tw:object-cover"
          />
        )}
        <span className="tw:truncate">{event.owner.displayName}</span>
      </span>
      {location && (
        <span className={LINE}>
          <Icon name="location-pin" size={12} />
          <span className="tw:truncate">{location}</span>
        </span>
      )}
    </>
  );
}
