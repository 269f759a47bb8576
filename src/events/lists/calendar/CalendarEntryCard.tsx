/*
 * Draws one event as a tinted card for the calendar views, as a link where the caller's pathOf
 * gives a path and as a plain box otherwise. Name, owner and venue are laid out by the card's own
 * width, so the same markup serves a narrow month cell and a wide list row. The caller places the
 * card through className and style.
 */
import type { CSSProperties } from "react";
import { Link } from "react-router";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { cn } from "@/kit/cn";
import { isArtwork, tintOf } from "@/kit/event-card/card-event";
import { Icon } from "@/kit/icons/Icon";
import { usePoster } from "../../usePoster";

export type PathOf = (event: EventListItem) => string | undefined;

interface CalendarEntryCardProps {
  event: EventListItem;
  pathOf: PathOf;
  className?: string;
  style?: CSSProperties;
}

/** An event in the calendar; where it is narrow, only its name. */
export function CalendarEntryCard({ event, pathOf, className, style }: CalendarEntryCardProps) {
  const { imageSource, imageError, onImageError } = usePoster(event);
  const path = pathOf(event);
  const location = event.venue?.displayName;
  // The query measures the card, which the box below makes a container, not the window: under 72px
  // these lines are hidden.
  const line = "tw:hidden tw:items-center tw:gap-1 tw:text-2xs tw:text-ink-soft tw:@min-[72px]:flex";
  // The tint is set as the text colour because the border and the 11% background take it from
  // currentColor; the texts inside then set their own ink colours.
  const box = {
    title: event.displayName,
    style: { color: tintOf(event.id), ...style },
    className: cn(
      "tw:@container tw:block tw:min-w-0 tw:overflow-hidden tw:rounded-tag tw:border-l-2 tw:border-current tw:bg-[color-mix(in_oklab,currentColor_11%,white)] tw:px-0.5 tw:py-0.5 tw:md:px-1.5",
      path && "tw:hover:brightness-95",
      className,
    ),
  };
  const content = (
    <>
      <strong className="tw:line-clamp-2 tw:text-[10px]/3 tw:font-semibold tw:text-ink tw:@min-[72px]:text-xs">
        {event.displayName}
      </strong>
      <span className={line}>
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
        <span className={line}>
          <Icon name="location-pin" size={12} />
          <span className="tw:truncate">{location}</span>
        </span>
      )}
    </>
  );
  return path ? (
    <Link to={path} {...box}>
      {content}
    </Link>
  ) : (
    <div {...box}>{content}</div>
  );
}
