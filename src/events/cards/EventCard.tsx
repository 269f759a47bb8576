/*
 * Lays out one event as a card: poster and status on top, then name, meta, figures and buttons.
 * What the user may do comes in through offer, which is handed on to the pin button and the
 * actions; the card itself decides nothing about roles. A path in the offer gives the hover look
 * and is passed to the header, and readsFigures decides whether the figures are rendered at all.
 */
import type { EventListItem } from "@/kernel/events/event-list-item";
import { isEventCancelled } from "@/kernel/events/event-time";
import { cn } from "@/kit/cn";
import { tintOf } from "@/kit/event-card/card-event";
import { EventCardHeader, EventCardMeta } from "@/kit/event-card/EventCardHeader";
import { EventPosterImage } from "@/kit/event-card/EventPosterImage";
import { NamedItem } from "@/kit/layout/NamedItem";
import { EventCardActions } from "./EventCardActions";
import { EventCardStats } from "./EventCardStats";
import { EventStatusBadge } from "./EventStatusBadge";
import { PinButton } from "./PinButton";
import type { EventCardOffer } from "../useEventActions";
import { usePoster } from "../usePoster";

interface EventCardProps {
  event: EventListItem;
  offer: EventCardOffer;
  /**
   * Adds the carts, today and yesterday figures to the totals; it has no effect unless
   * offer.readsFigures is set.
   */
  areStatsVisible?: boolean;
  lazyLoadDelay?: number;
}

/** The card of the event grids. */
export function EventCard({ event, offer, areStatsVisible = false, lazyLoadDelay }: EventCardProps) {
  // The whole result is spread onto EventPosterImage, so whatever usePoster returns becomes its
  // props. lazyLoadDelay serves nothing else.
  const poster = usePoster(event, lazyLoadDelay);
  return (
    <NamedItem
      as="article"
      aria-label={event.displayName}
      className={cn(
        "tw-event-card-content tw:relative tw:flex tw:h-full tw:min-w-0 tw:flex-col tw:rounded-card tw:border tw:border-line tw:bg-surface",
        offer.path && "tw:transition tw:hover:border-line-strong tw:hover:shadow-raised",
      )}
    >
      <div className="tw:relative tw:h-44 tw:overflow-hidden tw:rounded-t-[11px]">
        <EventPosterImage
          {...poster}
          alt={event.displayName}
          tint={tintOf(event.id)}
          flagCancelled={isEventCancelled(event)}
          flagPostponed={event.flagPostponed}
        />
        <EventStatusBadge event={event} className="tw:absolute tw:top-2.5 tw:right-2.5 tw:shadow-raised" />
      </div>
      <div className="tw:flex tw:grow tw:flex-col tw:gap-3 tw:p-3.5">
        <EventCardHeader
          event={event}
          redirectPath={offer.path}
          isBrandLinked={offer.isBrandLinked}
          trailing={<PinButton event={event} offer={offer} />}
        >
          <EventCardMeta event={event} />
        </EventCardHeader>
        {offer.readsFigures && <EventCardStats event={event} areStatsVisible={areStatsVisible} />}
        <EventCardActions event={event} offer={offer} />
      </div>
    </NamedItem>
  );
}
