import type { To } from "react-router";
import { EventSummaryCard, type EventSummaryCardProps } from "./EventSummaryCard";

/** What the API sends in place of the address of a poster that doesn't exist yet. */
const NO_ARTWORK = "waiting_for_artwork";

export interface QuickEventLinkProps {
  event: { displayName: string; startDate?: string | null; timezone?: string | null; location?: string | null };
  imageSource?: string | null;
  shouldLoadImage?: boolean;
  imageError?: boolean;
  onImageError?: () => void;
  /** Where the whole card leads. */
  redirectPath?: To;
  actionsProps?: Pick<EventSummaryCardProps, "actions" | "menuItems">;
}

/** A compact card that leads to an event. */
export function QuickEventLink({
  event,
  imageSource,
  shouldLoadImage = true,
  imageError = false,
  onImageError,
  redirectPath,
  actionsProps,
}: QuickEventLinkProps) {
  return (
    <EventSummaryCard
      variant="card"
      name={event.displayName}
      startDate={event.startDate}
      timeZone={event.timezone}
      place={event.location}
      imageUrl={shouldLoadImage && !imageError && imageSource !== NO_ARTWORK ? imageSource : null}
      onImageError={onImageError}
      to={redirectPath}
      {...actionsProps}
    />
  );
}
