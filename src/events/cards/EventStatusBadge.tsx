/*
 * Picks one state for an event and shows it as a translated badge.
 */
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { isEventCancelled, isEventPast } from "@/kernel/events/event-time";
import { StatusBadge } from "@/kit/badges/StatusBadge";

/**
 * The first match wins, so the order counts: a postponed event that is published reads
 * "postponed", and a draft with a scheduledAt reads "scheduled". Only published events can be
 * "ended".
 */
function stateOf(event: Event): string {
  if (isEventCancelled(event)) return "cancelled";
  if (event.flagPostponed) return "postponed";
  if (event.status === "published") return isEventPast(event) ? "ended" : "published";
  if (event.scheduledAt) return "scheduled";
  return event.flagDraft || event.status === "draft" ? "draft" : "unpublished";
}

export function EventStatusBadge({ event, className }: { event: Event; className?: string }) {
  const { t } = useTranslation("events");
  const state = stateOf(event);
  return (
    <StatusBadge
      size="small"
      status={state}
      text={t(`eventCard.status.${state}`)}
      exceptions={{ cancelled: "danger" }}
      className={className}
    />
  );
}
