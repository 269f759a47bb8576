/*
 * Lays out an event as a small card: poster on the left, header with name and details beside it,
 * and an optional menu at the end of the header. The card itself holds no state and no click
 * handler; `redirectPath` goes to the header, and here it only adds the hover look.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import type { To } from "react-router";
import { cn } from "../cn";
import { CustomContextMenu, type MenuItem } from "./CustomContextMenu";
import { tintOf, type CardEvent } from "../event-card/card-event";
import { EventCardHeader, EventCardMeta } from "../event-card/EventCardHeader";
import { EventPosterImage } from "../event-card/EventPosterImage";

interface QuickEventLinkProps {
  event: CardEvent;
  /**
   * This and the three props below reach EventPosterImage through the `...image` rest. A new prop
   * that isn't picked out by name in the component would land there too.
   */
  imageSource?: string | null;
  shouldLoadImage?: boolean;
  imageError?: boolean;
  onImageError?: () => void;
  /** Where the whole card leads. */
  redirectPath?: To;
  isBrandLinked?: boolean;
  /**
   * These items take no context, so their handlers are called with undefined. An empty list draws
   * no menu button.
   */
  actionsProps?: { menuItems: readonly MenuItem[] };
  /** A last line, such as the event's status. */
  children?: ReactNode;
}

/** A compact card that leads to an event. */
export function QuickEventLink({
  event,
  redirectPath,
  isBrandLinked,
  actionsProps,
  children,
  ...image
}: QuickEventLinkProps) {
  const { t } = useTranslation();
  return (
    <article
      aria-label={event.displayName}
      className={cn(
        "tw-quick-event-link-content tw:relative tw:flex tw:h-full tw:min-w-0 tw:items-start tw:gap-3 tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-3",
        redirectPath && "tw:transition tw:hover:border-line-strong tw:hover:shadow-raised",
      )}
    >
      <EventPosterImage variant="breadcrumb" alt="" tint={tintOf(event.id)} {...image} />
      <EventCardHeader
        event={event}
        redirectPath={redirectPath}
        isBrandLinked={isBrandLinked}
        trailing={actionsProps && <CustomContextMenu ariaLabel={t("more")} items={actionsProps.menuItems} />}
      >
        <EventCardMeta event={event} data-testid="quick-event-link-meta" />
        {children}
      </EventCardHeader>
    </article>
  );
}
