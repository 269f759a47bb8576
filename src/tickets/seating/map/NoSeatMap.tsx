/*
 * Stands where an event has no seat map to show, and leads to its tickets page through a button
 * rendered as a router link, so the app isn't loaded anew.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";

export function NoSeatMap({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events", { keyPrefix: "seatMap" });
  return (
    <EmptyState
      iconName="all"
      title={t("none")}
      description={t("noneText")}
      actions={
        <Button as={Link} to={`/event/${eventId}/tickets`}>
          {t("openTickets")}
        </Button>
      }
    />
  );
}
