/*
 * Lists the days of a period that have something on, each as a section with the day and a button
 * in its heading and the items below. The items come from calendarItemsOfDay, while the caller's
 * two render functions decide how an item and a button look.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import type { VenueCalendar } from "../work/records";
import { calendarItemsOfDay, type CalendarItem } from "./calendar-items";

interface CalendarDayListProps {
  days: readonly string[];
  calendar: VenueCalendar;
  spaceId?: string;
  renderItem: (item: CalendarItem) => ReactNode;
  placeButton: (day: string) => ReactNode;
}

/** On a phone: the days on which something is booked, one under another. */
export function CalendarDayList({ days, calendar, spaceId, renderItem, placeButton }: CalendarDayListProps) {
  const { t } = useTranslation("venueOps", { keyPrefix: "calendar" });
  const format = useFormat();
  // An empty day is dropped together with its button: of seven days with items on two, two
  // sections are left. With none left, the text for an empty period stands instead.
  const filled = days
    .map((day) => ({ day, items: calendarItemsOfDay(calendar, day, spaceId) }))
    .filter(({ items }) => items.length);
  if (!filled.length) return <p className="tw:p-6 tw:text-center tw:text-ink-soft">{t("nothingThisPeriod")}</p>;
  return filled.map(({ day, items }) => {
    const date = format.shortDay(day);
    return (
      <section key={day} aria-label={date}>
        <h3 className="tw:flex tw:items-center tw:justify-between tw:bg-canvas tw:px-3 tw:py-1 tw:text-sm tw:font-medium">
          {date}
          {placeButton(day)}
        </h3>
        <div className="tw:flex tw:flex-col tw:gap-1 tw:p-2">{items.map(renderItem)}</div>
      </section>
    );
  });
}
