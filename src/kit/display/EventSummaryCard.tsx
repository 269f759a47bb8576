/*
 * Lays out an event as a picture, a block of text and a group of controls. The name is what opens
 * the event: a link when `to` is given, a button when only `onClick` is, plain text otherwise. The
 * only state is the picture address that failed to load, which puts an icon in the picture's
 * place.
 */
import { useState, type ReactNode } from "react";
import { Link, type To } from "react-router";
import { DateLabel } from "./DateLabel";
import { cn } from "../cn";
import { CustomContextMenu, type MenuItem } from "../actions/CustomContextMenu";
import { EventFact } from "../event-card/EventFact";
import { Icon } from "../icons/Icon";

/**
 * `condensed` differs from `plain` only in its smaller picture; `card` alone adds a frame and
 * padding.
 */
const variants = {
  card: { box: "tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-3", picture: "tw:size-14" },
  plain: { box: "", picture: "tw:size-14" },
  condensed: { box: "", picture: "tw:size-9" },
};

interface EventSummaryCardProps {
  variant?: keyof typeof variants;
  name: string;
  /** Where the event opens; without it `onClick` opens it. */
  to?: To;
  /**
   * With `to` set it still runs when the link is clicked, before the navigation.
   */
  onClick?: () => void;
  brandLabel?: string;
  /**
   * Has an effect only together with `brandLabel`, which is plain text without it.
   */
  brandTo?: To;
  imageUrl?: string | null;
  onImageError?: () => void;
  /** What the clocks at the venue show, written as UTC. */
  startDate?: Date | string | null;
  /** Shown in place of the start date. */
  dateLabel?: ReactNode;
  place?: string | null;
  menuItems?: readonly MenuItem[];
  /** Controls at the card's end. */
  actions?: ReactNode;
  className?: string;
}

/** An event in a few lines: its picture, name, date and place. */
export function EventSummaryCard({
  variant = "plain",
  name,
  to,
  onClick,
  brandLabel,
  brandTo,
  imageUrl,
  onImageError,
  startDate,
  dateLabel,
  place,
  menuItems = [],
  actions,
  className,
}: EventSummaryCardProps) {
  // Holds the address and not a flag, so a new `imageUrl` gets its own try without any reset.
  const [failedUrl, setFailedUrl] = useState<string>();
  // Formatting in UTC gives back the venue's clock: "2027-03-05T20:00:00Z" reads as eight in the
  // evening for every viewer, whatever their own zone. A null `dateLabel` falls back to the start
  // date, but an empty string doesn't and leaves the date out.
  const date = dateLabel ?? (startDate && <DateLabel value={startDate} tz="UTC" format="lll" />);
  const title = "tw:block tw:max-w-full tw:truncate tw:text-left tw:font-medium";
  const opener = { onClick, className: cn(title, "tw:stretched tw:hover:text-accent"), children: name };
  return (
    <div className={cn("tw:relative tw:flex tw:min-w-0 tw:items-center tw:gap-3", variants[variant].box, className)}>
      <span
        className={cn(
          "tw:grid tw:shrink-0 tw:place-items-center tw:overflow-hidden tw:rounded-control tw:bg-sunken tw:text-ink-faint",
          variants[variant].picture,
        )}
      >
        {imageUrl && imageUrl !== failedUrl ? (
          <img
            src={imageUrl}
            alt=""
            loading="lazy"
            onError={() => {
              setFailedUrl(imageUrl);
              onImageError?.();
            }}
            className="tw:size-full tw:min-h-0 tw:object-cover"
          />
        ) : (
          <Icon name="events" size={18} />
        )}
      </span>
      <div className="tw:min-w-0 tw:grow">
        {brandLabel && (
          <div className="tw:truncate tw:text-xs tw:text-ink-faint">
            {brandTo ? (
              <Link to={brandTo} className="tw:relative tw:z-1 tw:hover:underline">
                {brandLabel}
              </Link>
            ) : (
              brandLabel
            )}
          </div>
        )}
        {to ? (
          <Link to={to} {...opener} />
        ) : onClick ? (
          <button type="button" {...opener} />
        ) : (
          <div className={title}>{name}</div>
        )}
        <div className="tw:flex tw:flex-wrap tw:gap-x-3 tw:gap-y-0.5 tw:text-xs tw:text-ink-soft">
          {date && <EventFact icon="calendar-2">{date}</EventFact>}
          {place && <EventFact icon="location-pin">{place}</EventFact>}
        </div>
      </div>
      <div className="tw:relative tw:flex tw:shrink-0 tw:items-center tw:gap-1 tw:empty:hidden">
        {actions}
        <CustomContextMenu items={menuItems} />
      </div>
    </div>
  );
}
