/*
 * Tells whether messaging for an event is closed to the viewer, and gives the notice that explains
 * why.
 */
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { Callout } from "@/kit/status/Callout";
import { useIsKsStaff } from "../use-messaging-access";
import { closedWindowOf, MESSAGING_WINDOW_DAYS } from "./messaging-window";

export function useMessagingWindow(event: Event) {
  const { t } = useTranslation("events", { keyPrefix: "messaging" });
  const isStaff = useIsKsStaff();
  // The reason doubles as the start of a translation key, so each new reason needs a "Notice" and
  // a "StaffNotice" text. Staff see the notice, but for them isClosed stays false.
  const reason = closedWindowOf(event);
  return {
    isClosed: !!reason && !isStaff,
    notice: reason && (
      <Callout iconName="warning">
        {t(`${reason}${isStaff ? "Staff" : ""}Notice`, { count: MESSAGING_WINDOW_DAYS })}
      </Callout>
    ),
  };
}
