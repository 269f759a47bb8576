import { useTranslation } from "react-i18next";
import { DatedEventName } from "@/kernel/events/DatedEventName";
import { useEvent } from "@/kernel/events/event-query";

interface BatchEventProps {
  eventId: string | null;
  name?: string;
}

/** Whose budget a batch counts in: one evening of a course has its own. */
export function BatchEvent({ eventId, name }: BatchEventProps) {
  const { t } = useTranslation("vaultPayments");
  const { data: event } = useEvent(eventId);
  return event ? <DatedEventName event={event} /> : name || (eventId ? `#${eventId}` : t("review.noEvent"));
}
