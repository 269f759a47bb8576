/*
 * Draws a calendar's days in three ways: as a month of cells, as columns with an hour scale, and
 * as a list. The views hold no state of their own: days, entries and the look come in as props,
 * and a press goes back out through callbacks. Each view picks a day's entries with entriesOn or
 * placeInDay and hands them to CalendarEntryCard. Times are numbers that are read and written in
 * UTC throughout, so the browser's own time zone doesn't shift an entry to another hour or day.
 */
import { useEffect, useRef, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { EmptyState } from "../status/EmptyState";
import { dateFormat } from "../values/formatters";
import {
  DAY,
  dayText,
  entriesOn,
  HOUR,
  isSameMonth,
  placeInDay,
  type CalendarEntry,
  type TimedEntry,
} from "./calendar";
import { CalendarEntryCard, type EntryLook } from "./CalendarEntryCard";

const MOST_IN_A_DAY = 3;
/**
 * Hour labels, background lines, entries and the first scroll position are all reckoned from this,
 * so they stay in line when it changes.
 */
const HOUR_PX = 40;
const HOURS = Array.from({ length: 24 }, (_, hour) => hour);
const CLOCK = { hour: "2-digit", minute: "2-digit" } as const;

/** Writes the calendar's times and days in the interface's language. */
export function useTimeText() {
  // The time zone comes last, so a form can't replace it. It also lets a bare hour be written as a
  // clock time: 9 * HOUR is nine in the morning of the first day in UTC, and gives 09:00.
  const { i18n } = useTranslation();
  return (time: number, form: Intl.DateTimeFormatOptions): string =>
    dateFormat(i18n.language, { ...form, timeZone: "UTC" }).format(time);
}

interface ViewProps<Entry extends CalendarEntry> {
  days: readonly number[];
  /**
   * Compared with each day by ===, so it has to be the very number that stands for that day in the
   * list.
   */
  today: number;
  entries: readonly TimedEntry<Entry>[];
  look: EntryLook<Entry>;
  /** Beside a day's date, as "2025-03-01". */
  dayAction?: (day: string) => ReactNode;
}

interface MonthViewProps<Entry extends CalendarEntry> extends ViewProps<Entry> {
  month: number;
  onShowDay?: (day: number) => void;
  dayContent?: (day: string) => ReactNode;
}

/**
 * The first seven days also give the weekday headings, so the days have to come in whole weeks, in
 * order. Days outside the given month are drawn too, but paler.
 */
export function MonthView<Entry extends CalendarEntry>(props: MonthViewProps<Entry>) {
  const { days, today, entries, look, dayAction, month, onShowDay, dayContent } = props;
  const { t } = useTranslation();
  const write = useTimeText();
  return (
    <div className="tw:grid tw:grid-cols-7 tw:gap-px tw:bg-line">
      {days.slice(0, 7).map((day) => (
        <div key={day} aria-hidden className="tw:bg-canvas tw:py-1.5 tw:text-center tw:text-xs tw:text-ink-soft">
          {write(day, { weekday: "short" })}
        </div>
      ))}
      {days.map((day) => {
        const own = entriesOn(entries, day);
        // Entries are held back only where a press can show the rest. With five entries and
        // onShowDay, three cards and a button for 2 more are drawn; without it, all five cards.
        const shown = onShowDay ? MOST_IN_A_DAY : own.length;
        // Only a day with entries gets a label: a section without a name is no landmark, so a
        // screen reader's list of regions isn't filled with empty days.
        return (
          <section
            key={day}
            aria-label={own.length ? write(day, { dateStyle: "full" }) : undefined}
            className={cn(
              "tw:flex tw:min-h-20 tw:min-w-0 tw:break-inside-avoid tw:flex-col tw:gap-1 tw:p-0.5 tw:md:min-h-26 tw:md:p-1",
              isSameMonth(day, month) ? "tw:bg-surface" : "tw:bg-canvas tw:text-ink-faint",
            )}
          >
            <span className="tw:flex tw:items-center tw:justify-end">
              {dayAction?.(dayText(day))}
              <span
                aria-current={day === today ? "date" : undefined}
                className="tw:grid tw:size-6 tw:shrink-0 tw:place-items-center tw:rounded-full tw:text-xs tw:aria-[current]:bg-accent tw:aria-[current]:font-semibold tw:aria-[current]:text-on-accent"
              >
                {new Date(day).getUTCDate()}
              </span>
            </span>
            {dayContent?.(dayText(day))}
            {own.slice(0, shown).map(({ entry }) => (
              <CalendarEntryCard key={entry.id} entry={entry} look={look} />
            ))}
            {own.length > shown && (
              <button
                type="button"
                onClick={() => onShowDay?.(day)}
                className="tw:truncate tw:text-left tw:text-2xs tw:font-medium tw:text-accent tw:hover:underline"
              >
                {t("calendar.more", { count: own.length - shown })}
              </button>
            )}
          </section>
        );
      })}
    </div>
  );
}

const dayHeader = (day: number, write: ReturnType<typeof useTimeText>) =>
  `${write(day, { weekday: "short" })} ${new Date(day).getUTCDate()}`;

/**
 * Each day is a column 24 hours high, and its entries are placed by hour from the top and by lane
 * from the left. Entries that share the time stand side by side. An entry from 14 to 16.5 in lane
 * 1 of 2 starts at 561 pixels, is 99 high, and begins at 50% of the column's width.
 */
export function TimeGridView<Entry extends CalendarEntry>(props: ViewProps<Entry>) {
  const { days, today, entries, look, dayAction } = props;
  const write = useTimeText();
  const box = useRef<HTMLDivElement>(null);
  // One list for each day, in the order of the days: the columns below find theirs by index.
  const placed = days.map((day) => placeInDay(entries, day));
  const starts = placed.flat().map(({ from }) => from);
  // The earliest start on any of the days. Math.min of nothing would be Infinity, so days without
  // entries open as if the first were at 9.
  const firstHour = starts.length ? Math.min(...starts) : 9;
  // Leaves one hour free above the first entry: 14 scrolls to 520 pixels. For 0 the result is
  // negative, which the browser takes as the top. It runs again only when the first hour changes,
  // so other redraws leave the reader's scroll position alone.
  useEffect(() => void box.current?.scrollTo({ top: (firstHour - 1) * HOUR_PX }), [firstHour]);

  return (
    <div ref={box} className="tw:max-h-160 tw:overflow-auto">
      <div className="tw:grid" style={{ gridTemplateColumns: `48px repeat(${days.length}, minmax(84px, 1fr))` }}>
        <div aria-hidden className="tw:sticky tw:left-0 tw:z-2 tw:bg-surface tw:pt-8">
          {HOURS.map((hour) => (
            <div
              key={hour}
              style={{ height: HOUR_PX }}
              className="tw:pr-1.5 tw:text-right tw:text-2xs tw:text-ink-faint"
            >
              {write(hour * HOUR, CLOCK)}
            </div>
          ))}
        </div>
        {days.map((day, column) => (
          <section key={day} aria-label={dayHeader(day, write)} className="tw:border-l tw:border-line">
            <h3
              className={cn(
                "tw:sticky tw:top-0 tw:z-1 tw:bg-canvas tw:text-center tw:text-xs/8",
                day === today ? "tw:font-semibold tw:text-accent" : "tw:text-ink-soft",
              )}
            >
              {dayHeader(day, write)}
              {dayAction?.(dayText(day))}
            </h3>
            <div
              style={{ height: 24 * HOUR_PX, backgroundSize: `100% ${HOUR_PX}px` }}
              className="tw:relative tw:bg-[linear-gradient(var(--tw-color-line)_1px,transparent_1px)]"
            >
              {placed[column]?.map(({ entry, from, to, lane, lanes }) => (
                <CalendarEntryCard
                  key={entry.id}
                  entry={entry}
                  look={look}
                  className="tw:absolute"
                  style={{
                    top: from * HOUR_PX + 1,
                    height: (to - from) * HOUR_PX - 1,
                    left: `${(100 * lane) / lanes}%`,
                    width: `calc(${100 / lanes}% - 2px)`,
                  }}
                />
              ))}
            </div>
          </section>
        ))}
      </div>
    </div>
  );
}

export function WeekListView<Entry extends CalendarEntry>({ days, entries, look, dayAction }: ViewProps<Entry>) {
  const { t } = useTranslation();
  const write = useTimeText();
  // Unlike the other views, this one leaves out days that have no entries.
  const filled = days.map((day) => ({ day, own: entriesOn(entries, day) })).filter(({ own }) => own.length);
  if (!filled.length) return <EmptyState iconName="calendar-2" title={t("calendar.nothing")} />;
  // An entry that lasts several days has a row on each. From the 8th at 10:00 to the 10th at 12:00
  // it says 10:00, then all day, then that it continues. The whole day is tested first, as the
  // middle day also began earlier.
  return filled.map(({ day, own }) => (
    <section key={day} aria-label={dayHeader(day, write)}>
      <h3 className="tw:bg-canvas tw:px-4 tw:py-1.5 tw:text-sm tw:font-medium">
        {dayHeader(day, write)}
        {dayAction?.(dayText(day))}
      </h3>
      {own.map(({ entry, start, end }) => (
        <div key={entry.id} className="tw:flex tw:items-center tw:gap-3 tw:px-4 tw:py-2">
          <span className="tw:w-18 tw:shrink-0 tw:text-sm tw:text-ink-soft tw:tabular-nums">
            {start <= day && end >= day + DAY
              ? t("calendar.allDay")
              : start < day
                ? t("calendar.continues")
                : write(start, CLOCK)}
          </span>
          <CalendarEntryCard entry={entry} look={look} className="tw:grow tw:px-2 tw:py-1.5" />
        </div>
      ))}
    </section>
  ));
}
