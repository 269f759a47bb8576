/*
 * Puts a toolbar for turning pages and choosing a view around one of the calendar views. What is
 * shown follows from one pair, the view and a day within the period, which useCalendarPeriod holds
 * and turns into a list of days. Every button changes that pair through show, and the title, days
 * and entries are worked out again from it. The pair belongs to the calendar itself unless a
 * screen passes in its own period.
 */
import { useMemo, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { Icon } from "../icons/Icon";
import { SegmentedSwitch } from "../inputs/SegmentedSwitch";
import { useToday } from "../status/useNow";
import { dateFormat } from "../values/formatters";
import { CALENDAR_VIEWS, DAY, dayOf, daysShown, dayText, nearestEntry, stepped, timed } from "./calendar";
import type { CalendarEntry, CalendarView } from "./calendar";
import type { EntryLook } from "./CalendarEntryCard";
import { MonthView, TimeGridView, useTimeText, WeekListView } from "./CalendarViews";

/** What a calendar shows. A screen that asks its server by period holds it, and passes it on as `period`. */
export function useCalendarPeriod(firstView: CalendarView = "month") {
  const today = Date.parse(useToday());
  // View and day are replaced together, so each call of show has to name both. firstView counts
  // only on the first draw, and when today moves on, the chosen day stays.
  const [{ view, day }, show] = useState({ view: firstView, day: today });
  const days = daysShown(view, day);
  // The first and last day shown, as texts for a server's query. Both fall back on the chosen day
  // if the list is empty.
  return { view, day, today, days, show, from: dayText(days[0] ?? day), to: dayText(days.at(-1) ?? day) };
}

interface EntryCalendarProps<Entry extends CalendarEntry> extends EntryLook<Entry> {
  entries?: readonly Entry[];
  views?: readonly CalendarView[];
  period?: ReturnType<typeof useCalendarPeriod>;
  /** Beside each day's date, which it gets as "2025-03-01". */
  dayAction?: (day: string) => ReactNode;
  /** In place of entries, what a month's day holds. */
  dayContent?: (day: string) => ReactNode;
  /** Names the buttons that turn the page, where a screen has its own words. */
  turnLabels?: { previous: string; next: string };
  /** In place of the usual one, such as "Week of 3 March". */
  title?: string;
  /** In place of the usual views, what a screen draws of its `period` by itself. */
  children?: ReactNode;
}

/** Whatever has a title and a time, by month, week or day. */
export function EntryCalendar<Entry extends CalendarEntry>(props: EntryCalendarProps<Entry>) {
  // What is left over goes to the cards as their look: pathOf, onOpen and details.
  const { entries = [], views = CALENDAR_VIEWS, dayAction, dayContent, turnLabels, children, ...look } = props;
  const { t, i18n } = useTranslation();
  const write = useTimeText();
  // Hooks have to run on every draw, so this one is called even when a period is passed in; its
  // result is then ignored.
  const own = useCalendarPeriod(views[0]);
  const { view, day, today, days, show } = props.period ?? own;
  const all = useMemo(() => timed(entries), [entries]);
  const shown = { days, today, entries: all, look, dayAction };
  // A screen that draws its own content gets no button for jumping to an entry.
  const nearest = children ? undefined : nearestEntry(all, days);

  function title(): string {
    if (view === "month") return write(day, { month: "long", year: "numeric" });
    if (view === "day") return write(day, { dateStyle: "long" });
    // For a view of a week, its first and seventh day: from 3 March the range runs to 9 March. The
    // formatter works in UTC, as the days do; otherwise the dates could be one day off west of
    // Greenwich.
    const [monday = day] = days;
    return dateFormat(i18n.language, { dateStyle: "medium", timeZone: "UTC" }).formatRange(monday, monday + 6 * DAY);
  }

  // Turns by whatever the view holds and keeps the view. The screen's own words come before the
  // usual label.
  const step = (by: 1 | -1) => (
    <Button
      variant="tertiary"
      size="icon"
      aria-label={by < 0 ? (turnLabels?.previous ?? t("previous")) : (turnLabels?.next ?? t("next"))}
      startIcon={<Icon name={by < 0 ? "chevron-left" : "chevron-right"} />}
      onClick={() => show({ view, day: stepped(view, day, by) })}
    />
  );

  // Switching the view keeps the day, so going from a month to a week stays near the same date. A
  // month gets onShowDay only if "day" is among the views; without it, MonthView draws all entries
  // of a day, as there is no day view to send the reader to. A view that is neither month nor list
  // is drawn as a time grid, which serves one day as well as several.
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
          {props.title ?? title()}
        </h2>
        {views.length > 1 && (
          <SegmentedSwitch
            ariaLabel={t("calendar.view")}
            value={view}
            onChange={(next) => show({ view: next, day })}
            options={views.map((value) => ({ value, label: t(`calendar.${value}`) }))}
            className="tw:max-md:col-span-2 tw:max-md:w-full tw:md:justify-self-end"
          />
        )}
      </div>
      {nearest && (
        <button
          type="button"
          onClick={() => show({ view, day: dayOf(nearest.start) })}
          className="tw:flex tw:w-full tw:items-center tw:justify-center tw:gap-1 tw:border-b tw:border-line tw:bg-accent-soft tw:px-3 tw:py-2 tw:text-sm tw:font-medium tw:text-accent tw:-outline-offset-2 tw:hover:underline"
        >
          {t(nearest.start > day ? "calendar.goToNext" : "calendar.goToLast", {
            name: nearest.entry.title,
            date: write(nearest.start, { dateStyle: "medium" }),
          })}
          <Icon name="chevron-right" size={14} />
        </button>
      )}
      {children ??
        (view === "month" ? (
          <MonthView
            {...shown}
            month={day}
            dayContent={dayContent}
            onShowDay={views.includes("day") ? (chosen) => show({ view: "day", day: chosen }) : undefined}
          />
        ) : view === "list" ? (
          <WeekListView {...shown} />
        ) : (
          <TimeGridView {...shown} />
        ))}
    </div>
  );
}
