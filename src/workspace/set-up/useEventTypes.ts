import { useTranslation } from "react-i18next";
import { EVENT_TYPES, eventTypeLabel } from "@/events/event-types";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";

/** What kinds of event the open one is, in words. */
export function useEventTypes(): string {
  const { t } = useTranslation();
  const { eventType } = useOpenEvent();
  const types = EVENT_TYPES.filter((type) => eventType?.[type]);
  return useFormat().and(types.map((type) => eventTypeLabel(type, t))) || "—";
}
