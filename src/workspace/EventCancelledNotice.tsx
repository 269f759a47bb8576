import { useContext } from "react";
import { useTranslation } from "react-i18next";
import { useEvent } from "@/kernel/events/event-query";
import { isEventCancelled } from "@/kernel/events/event-time";
import { OpenEventContext } from "@/kernel/events/useOpenEvent";
import { Callout } from "@/kit/status/Callout";

/**
 * Before something that binds the organiser, as nobody may have told whoever does it. Where no event is open, it needs to
 * know for which one that is.
 */
export function EventCancelledNotice({ eventId }: { eventId?: string | null }) {
  const { t } = useTranslation("eventOps");
  const open = useContext(OpenEventContext);
  const event = useEvent(eventId).data ?? open;
  return event && isEventCancelled(event) && <Callout iconName="warning">{t("header.cancelled")}</Callout>;
}
