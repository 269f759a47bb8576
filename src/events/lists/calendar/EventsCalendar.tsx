/*
 * Shows a list of events as a calendar with controls for the view and the day. One state holds the
 * view and a day within it; from these the shown days, the title and the nearest entry are worked
 * out on each render, and the chosen view draws them. Each control replaces that state as a whole,
 * so the view and the day change together.
 */
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { useFormat, type Format } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import {
  CALENDAR_VIEWS,
  DAY,
  dayOf,
  daysShown,
  nearestEntry,
  stepped,
  todayAt,
  toEntries,
  type CalendarView,
} from "./calendar";
import type { PathOf } from "./CalendarEntryCard";
import { MonthView, TimeGridView, WeekListView } from "./CalendarViews";

/**
 * The week and list views cover the same seven days, so both are titled from Monday to monday + 6
 * days, the Sunday. The fallback to day does not come into play, as daysShown returns seven days
 * here.
 */
function titleOf(view: CalendarView, day: number, format: Format): string {
  if (view === "month") return format.venueDay(day, { month: "long", year: "numeric" });
  if (view === "day") return format.venueDay(day, { dateStyle: "long" });
  const [monday = day] = daysShown(view, day);
  return format.dayRange(monday, monday + 6 * DAY);
}

export function EventsCalendar({ events, pathOf }: { events: readonly EventListItem[]; pathOf: PathOf }) {
  const { t } = useTranslation();
  const format = useFormat();
  // Taken once, when the calendar mounts, from the date on the user's own clock.
  const [today] = useState(() => todayAt(new Date()));
  const [{ view, day }, show] = useState<{ view: CalendarView; day: number }>({ view: "month", day: today });
  // Parsing and sorting are repeated only when the events array itself changes, not on each step
  // or change of view.
  const entries = useMemo(() => toEntries(events), [events]);
  const shown = { days: daysShown(view, day), today, entries, pathOf };
  // Undefined while a shown day has an entry, or when there are no entries at all; otherwise the
  // button below leads to the next entry, or to the last one if nothing follows.
  const nearest = nearestEntry(entries, shown.days);

  // In the month view a step lands on the first of the month, so 31 January leads to 1 February
  // and does not skip a short month; week and list move by seven days, day by one.
  const step = (by: 1 | -1) => (
    <Button
      variant="tertiary"
      size="icon"
      aria-label={t(by < 0 ? "previous" : "next")}
      startIcon={<Icon name={by < 0 ? "chevron-left" : "chevron-right"} />}
      onClick={() => show({ view, day: stepped(view, day, by) })}
    />
  );

  // The isolate class keeps the z-indexes of the time grid's sticky parts inside the calendar, so
  // they don't compete with layers outside it.
  return (
    <div className="tw:isolate tw:overflow-hidden tw:rounded-card tw:border tw:border-line tw:bg-surface">
      <div className="tw:grid tw:grid-cols-[auto_1fr] tw:items-center tw:gap-3 tw:border-b tw:border-line tw:p-3 tw:md:grid-cols-[1fr_auto_1fr]">
        <div className="tw:flex tw:gap-1.5">
          {step(-1)}
          {step(1)}
          <Button variant="tertiary" size="md" onClick={() => show({ view, day: today })}>
            {t("today")}
          </Button>
        </div>
        <h2 aria-live="polite" className="tw:text-right tw:font-semibold tw:md:text-lg">
          {titleOf(view, day, format)}
        </h2>
        <SegmentedSwitch
          ariaLabel={t("calendar.view")}
          value={view}
          onChange={(next) => show({ view: next, day })}
          options={CALENDAR_VIEWS.map((value) => ({ value, label: t(`calendar.${value}`) }))}
          className="tw:max-md:col-span-2 tw:max-md:w-full tw:md:justify-self-end"
        />
      </div>
      {nearest && (
        <button
          type="button"
          onClick={() => show({ view, day: dayOf(nearest.start) })}
          className="tw:flex tw:w-full tw:items-center tw:justify-center tw:gap-1 tw:border-b tw:border-line tw:bg-accent-soft tw:px-3 tw:py-2 tw:text-sm tw:font-medium tw:text-accent tw:-outline-offset-2 tw:hover:underline"
        >
          {t(nearest.start > day ? "calendar.goToNext" : "calendar.goToLast", {
            name: nearest.event.displayName,
            date: format.venueDay(nearest.start),
          })}
          <Icon name="chevron-right" size={14} />
        </button>
      )}
      {view === "month" ? (
        <MonthView {...shown} month={day} onShowDay={(chosen) => show({ view: "day", day: chosen })} />
      ) : view === "list" ? (
        <WeekListView {...shown} />
      ) : (
        <TimeGridView {...shown} />
      )}
    </div>
  );
}
