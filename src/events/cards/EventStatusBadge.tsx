import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { isEventCancelled, isEventPast } from "@/kernel/events/event-time";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";

const looks = {
  cancelled: "danger",
  postponed: "pending",
  ended: "silver",
  published: "success",
  scheduled: "orin",
  draft: "silver",
  unpublished: "pending",
} satisfies Record<string, BadgeVariant>;

function stateOf(event: Event): keyof typeof looks {
  if (isEventCancelled(event)) return "cancelled";
  if (event.flagPostponed) return "postponed";
  if (event.status === "published") return isEventPast(event) ? "ended" : "published";
  if (event.scheduledAt) return "scheduled";
  return event.flagDraft || event.status === "draft" ? "draft" : "unpublished";
}

export function EventStatusBadge({ event, className }: { event: Event; className?: string }) {
  const { t } = useTranslation("events");
  const state = stateOf(event);
  return <Badge size="small" variant={looks[state]} text={t(`eventCard.status.${state}`)} className={className} />;
}
