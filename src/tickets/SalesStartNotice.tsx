import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { hasPassed, isEventCancelled } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { Callout } from "@/kit/status/Callout";
import { labelled } from "@/kit/values/labelled";

/** Tells whoever invites people to buy why they can't: the event is cancelled, or its sales begin later. */
export function SalesStartNotice({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const event = useEvent(eventId).data;
  if (event && isEventCancelled(event))
    return <Callout iconName="warning">{t("statusActions.notice.cancelled")}</Callout>;
  if (!event?.salesStartDate || hasPassed(event.salesStartDate, event.timezone)) return null;
  return (
    <Callout iconName="warning">{labelled(t("publish.ticketsOnSale"), format.venueTime(event.salesStartDate))}</Callout>
  );
}
