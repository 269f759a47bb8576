import { useTranslation } from "react-i18next";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Callout } from "@/kit/status/Callout";

/** Before something that binds the organiser, as nobody may have told whoever does it. */
export function EventCancelledNotice() {
  const { t } = useTranslation("eventOps");
  return isEventCancelled(useOpenEvent()) && <Callout iconName="warning">{t("header.cancelled")}</Callout>;
}
