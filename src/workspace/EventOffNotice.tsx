import { useContext } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useEvent } from "@/kernel/events/event-query";
import { isDayUnknown, isEventCancelled } from "@/kernel/events/event-time";
import { OpenEventContext } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Callout } from "@/kit/status/Callout";

/**
 * Before something that binds the organiser, as nobody may have told whoever does it. Where no event is open, it needs to
 * know for which one that is.
 */
export function EventOffNotice({ eventId }: { eventId?: string | null }) {
  const { t } = useTranslation("eventOps");
  const open = useContext(OpenEventContext);
  const event = useEvent(eventId).data ?? open;
  if (!event) return null;
  if (isEventCancelled(event)) return <Callout iconName="warning">{t("header.cancelled")}</Callout>;
  return isDayUnknown(event) && <PostponedNotice postponedStart={event.postponedStart} />;
}

/** Its page and its acts' bookings may still have the old day. */
function PostponedNotice({ postponedStart }: Pick<Event, "postponedStart">) {
  const { t } = useTranslation("events", { keyPrefix: "statusActions.notice" });
  const date = useFormat().venueTime(postponedStart, { fallback: "" });
  return <Callout iconName="warning">{date ? t("postponedTo", { date }) : t("postponed")}</Callout>;
}
