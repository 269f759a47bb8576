/*
 * Chooses between a worded badge for a first visit and a number with a spoken label for other
 * counts.
 */
import { useTranslation } from "react-i18next";
import { Badge } from "./Badge";

interface CustomerVisitsBadgeProps {
  eventsAttended: number;
  newBadgeText: string;
  eventsAttendedLabel?: string;
}

/** Tells a first visit from a returning customer's count of events. */
export function CustomerVisitsBadge({ eventsAttended, newBadgeText, eventsAttendedLabel }: CustomerVisitsBadgeProps) {
  const { t } = useTranslation();
  // Exactly one: a count of 0 goes on to the number and shows as 0.
  if (eventsAttended === 1) {
    return <Badge data-testid="customer-badge-new" size="small" variant="success" text={newBadgeText} />;
  }
  // Serves as both tooltip and accessible name, since the bare number doesn't say what it counts.
  const label = eventsAttendedLabel ?? t("eventsAttended", { number: eventsAttended });
  return (
    <Badge
      data-testid="customer-badge-events"
      role="img"
      aria-label={label}
      title={label}
      size="small"
      iconName="calendar-2"
      text={eventsAttended}
      className="tw:tabular-nums"
    />
  );
}
