/*
 * Reduces the active time slots to their distinct days, keeps those outside the event and names
 * them in one warning. It shows nothing when no such day is left.
 */
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { isOutsideEvent } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { useLocale } from "@/kernel/format/useLocale";
import { Callout } from "@/kit/status/Callout";
import { slotDayKey, slotDayLabel } from "./slot-groups";
import { isTimeSlot, type TicketType } from "./ticket-type";

interface SlotDaysNoticeProps {
  event: Event;
  types: readonly TicketType[];
  className?: string;
}

/** Names the days for which time slots are on sale, but which the event doesn't have, such as after it has moved. */
export function SlotDaysNotice({ event, types, className }: SlotDaysNoticeProps) {
  const { t } = useTranslation("events");
  const { and } = useFormat();
  const locale = useLocale();
  const onSale = types.filter((type) => isTimeSlot(type) && type.active);
  // The set leaves one entry per day, so three slots on the same day are named once. A slot
  // without a start date goes in as "".
  const outside = [...new Set(onSale.map(({ slotStartDate }) => slotDayKey(slotStartDate ?? "")))].filter((day) =>
    isOutsideEvent(day, event),
  );
  if (!outside.length) return null;
  // Sorted while still keys, because finished labels would sort by their wording. `toSorted`
  // returns a new array.
  const days = and(outside.toSorted().map((day) => slotDayLabel(day, locale)));
  return (
    <Callout iconName="warning" className={className}>
      {t("ticket.timeSlots.outsideDates", { days })}
    </Callout>
  );
}
