import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { isEventPast } from "@/kernel/events/event-time";
import { UnpublishedNotice } from "@/kernel/events/UnpublishedNotice";
import { Callout } from "@/kit/status/Callout";

/** For whoever pays for ads that lead to an event's page. */
export function EventPageNotice({ eventId }: { eventId: string }) {
  const { t } = useTranslation("ads");
  const { data: event } = useEvent(eventId);
  if (!event || !isEventPast(event)) return <UnpublishedNotice eventId={eventId} />;
  return <Callout iconName="warning">{t("campaigns.eventOver")}</Callout>;
}
