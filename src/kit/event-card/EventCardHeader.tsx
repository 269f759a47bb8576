/*
 * Renders the text part of an event card: the owner, id and name in the header, and a line with
 * date and place. The two components are independent and share only the CardEvent they are given,
 * so a card can place the meta line among the header's children or elsewhere.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link, type To } from "react-router";
import { formatAddress } from "../values/Address";
import { formatStart, type CardEvent } from "./card-event";
import { EventFact } from "./EventFact";

interface EventCardHeaderProps {
  event: CardEvent;
  /** Where the card leads: the name's link covers the positioned box around the header. */
  redirectPath?: To;
  /** Off for a user who may not open the brand's pages. */
  isBrandLinked?: boolean;
  /** A control at the end of the first lines. */
  trailing?: ReactNode;
  children?: ReactNode;
}

/**
 * The name's link is stretched over the card, so the brand link and the trailing control are
 * positioned with a z-index of 1. Without that the stretched link would lie over them and take
 * their clicks. The name's link also carries the event in its router state as eventData. Without
 * redirectPath the name is plain text.
 */
export function EventCardHeader({
  event,
  redirectPath,
  isBrandLinked = true,
  trailing,
  children,
}: EventCardHeaderProps) {
  const { t } = useTranslation("events");
  const { id, owner, displayName } = event;
  return (
    <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:gap-1">
      <div className="tw:flex tw:items-start tw:gap-1">
        <div className="tw:min-w-0 tw:grow">
          <p className="tw:flex tw:gap-1.5 tw:text-xs tw:whitespace-nowrap tw:text-ink-faint">
            {owner && (
              <>
                {isBrandLinked ? (
                  <Link
                    to={`/brand/${owner.id}/details`}
                    title={owner.displayName}
                    className="tw:relative tw:z-1 tw:truncate tw:font-medium tw:text-accent tw:no-underline tw:hover:underline"
                  >
                    {owner.displayName}
                  </Link>
                ) : (
                  <span title={owner.displayName} className="tw:truncate tw:font-medium tw:text-ink-soft">
                    {owner.displayName}
                  </span>
                )}
                <span aria-hidden className="tw:text-line-strong">
                  |
                </span>
              </>
            )}
            {t("eventCard.eventId", { id })}
          </p>
          <h3 className="tw:mt-0.5 tw:line-clamp-2 tw:text-[15px] tw:font-semibold tw:wrap-anywhere">
            {redirectPath ? (
              <Link to={redirectPath} state={{ eventData: event }} className="tw:stretched">
                {displayName}
              </Link>
            ) : (
              displayName
            )}
          </h3>
        </div>
        {trailing && <div className="tw:relative tw:z-1 tw:-mt-1 tw:-mr-1 tw:shrink-0">{trailing}</div>}
      </div>
      {children}
    </div>
  );
}

/** When and where; nothing for an event that has neither. */
export function EventCardMeta({ event, ...rest }: { event: CardEvent; "data-testid"?: string }) {
  const { t, i18n } = useTranslation("events");
  // An empty string when startDate is missing or unreadable. Otherwise the first 16 characters are
  // read and shown as UTC, so "2030-05-01 20:00:00" stays 20:00 in whatever time zone the viewer
  // is.
  const date = formatStart(event, i18n.language, { dateStyle: "medium", timeStyle: "short" });
  // An online event shows the translated word even if it has a venue. A null or missing venue is
  // passed on as an empty object.
  const place = event.isOnlineEvent ? t("container.online") : formatAddress(event.venue ?? {});
  if (!date && !place) return null;
  return (
    <p {...rest} className="tw:flex tw:gap-3 tw:text-xs tw:text-ink-soft">
      {date && (
        <EventFact icon="calendar-2" className="tw:shrink-0">
          {date}
        </EventFact>
      )}
      {place && <EventFact icon="location-pin">{place}</EventFact>}
    </p>
  );
}
