/*
 * Lays out calendar entries in three ways: a month grid, a time grid for one or more days, and a
 * list grouped by day. The days, the entries and the path for each card come from the parent, and
 * each view works out for itself which entries fall on a day, so an event that lasts longer can
 * appear under several days. Days and times are venue clock times counted as UTC, so they are read
 * with UTC getters.
 */
import { useEffect, useRef } from "react";
import { useTranslation } from "react-i18next";
import { useFormat, type Format } from "@/kernel/format/useFormat";
import { cn } from "@/kit/cn";
import { EmptyState } from "@/kit/status/EmptyState";
import { entriesOn, HOUR, isSameMonth, placeInDay, type CalendarEntry } from "./calendar";
import { CalendarEntryCard, type PathOf } from "./CalendarEntryCard";

/**
 * A month cell shows the earliest three, as the entries come sorted by start; with five on a day,
 * the button below them counts the other 2.
 */
const MOST_IN_A_DAY = 3;
/**
 * The hour labels, the grid lines and the cards' positions are all computed from this, so they
 * stay aligned; a day is 24 * 40 = 960px tall.
 */
const HOUR_PX = 40;
const HOURS = Array.from({ length: 24 }, (_, hour) => hour);
const CLOCK = { hour: "2-digit", minute: "2-digit" } as const;

interface ViewProps {
  days: readonly number[];
  today: number;
  entries: readonly CalendarEntry[];
  pathOf: PathOf;
}

/**
 * The days must fill whole weeks, since the first seven serve as column headings and the grid
 * wraps after seven cells.
 */
export function MonthView(props: ViewProps & { month: number; onShowDay: (day: number) => void }) {
  const { days, today, entries, pathOf, month, onShowDay } = props;
  const { t } = useTranslation();
  const format = useFormat();
  return (
    <div className="tw:grid tw:grid-cols-7 tw:gap-px tw:bg-line">
      {days.slice(0, 7).map((day) => (
        <div key={day} aria-hidden className="tw:bg-canvas tw:py-1.5 tw:text-center tw:text-xs tw:text-ink-soft">
          {format.venueDay(day, { weekday: "short" })}
        </div>
      ))}
      {days.map((day) => {
        const own = entriesOn(entries, day);
        return (
          <section
            key={day}
            aria-label={own.length ? format.venueDay(day, { dateStyle: "full" }) : undefined}
            className={cn(
              "tw:flex tw:min-h-20 tw:min-w-0 tw:flex-col tw:gap-1 tw:p-0.5 tw:md:min-h-26 tw:md:p-1",
              isSameMonth(day, month) ? "tw:bg-surface" : "tw:bg-canvas tw:text-ink-faint",
            )}
          >
            <span
              aria-current={day === today ? "date" : undefined}
              className="tw:grid tw:size-6 tw:place-items-center tw:self-end tw:rounded-full tw:text-xs tw:aria-[current]:bg-accent tw:aria-[current]:font-semibold tw:aria-[current]:text-on-accent"
            >
              {new Date(day).getUTCDate()}
            </span>
            {own.slice(0, MOST_IN_A_DAY).map(({ event }) => (
              <CalendarEntryCard key={event.id} event={event} pathOf={pathOf} />
            ))}
            {own.length > MOST_IN_A_DAY && (
              <button
                type="button"
                onClick={() => onShowDay(day)}
                className="tw:truncate tw:text-left tw:text-2xs tw:font-medium tw:text-accent tw:hover:underline"
              >
                {t("calendar.more", { count: own.length - MOST_IN_A_DAY })}
              </button>
            )}
          </section>
        );
      })}
    </div>
  );
}

/**
 * The number is read in UTC; a local getter would show the previous day in zones west of UTC.
 */
const dayHeader = (day: number, format: Format) =>
  `${format.venueDay(day, { weekday: "short" })} ${new Date(day).getUTCDate()}`;

/**
 * Cards are placed absolutely in their day's column: one from 20:00 to 23:00 gets top 20 * 40 + 1
 * = 801px and height 3 * 40 - 1 = 119px. In lane 1 of 2 it starts at 50% and is 50% less 2px wide,
 * which leaves a gap beside its neighbour.
 */
export function TimeGridView({ days, today, entries, pathOf }: ViewProps) {
  const format = useFormat();
  const box = useRef<HTMLDivElement>(null);
  // One list for each day, in the order of the days, so the column index below finds the day's own
  // cards.
  const placed = days.map((day) => placeInDay(entries, day));
  const starts = placed.flat().map(({ from }) => from);
  // Without entries the grid opens as if the first one began at 9.
  const firstHour = starts.length ? Math.min(...starts) : 9;
  // Scrolls to one hour above the earliest card: a start at 20 gives (20 - 1) * 40 = 760px. An
  // entry carried over from the day before starts at 0, and the browser clamps the resulting -40
  // to the top. It runs again only when that hour changes, so other renders leave the user's
  // scrolling alone.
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
              {format.venueTime(hour * HOUR, CLOCK)}
            </div>
          ))}
        </div>
        {days.map((day, column) => (
          <section key={day} aria-label={dayHeader(day, format)} className="tw:border-l tw:border-line">
            <h3
              className={cn(
                "tw:sticky tw:top-0 tw:z-1 tw:bg-canvas tw:text-center tw:text-xs/8",
                day === today ? "tw:font-semibold tw:text-accent" : "tw:text-ink-soft",
              )}
            >
              {dayHeader(day, format)}
            </h3>
            <div
              style={{ height: 24 * HOUR_PX, backgroundSize: `100% ${HOUR_PX}px` }}
              className="tw:relative tw:bg-[linear-gradient(var(--tw-color-line)_1px,transparent_1px)]"
            >
              {placed[column]?.map(({ event, from, to, lane, lanes }) => (
                <CalendarEntryCard
                  key={event.id}
                  event={event}
                  pathOf={pathOf}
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

export function WeekListView({ days, entries, pathOf }: ViewProps) {
  const { t } = useTranslation();
  const format = useFormat();
  // Days without entries are dropped here, so the empty state appears only when the whole range
  // has none. An event that began before a day is listed there again, with the text for continuing
  // in place of its start time.
  const filled = days.map((day) => ({ day, own: entriesOn(entries, day) })).filter(({ own }) => own.length);
  if (!filled.length) return <EmptyState iconName="calendar-2" title={t("calendar.noEvents")} />;
  return filled.map(({ day, own }) => (
    <section key={day} aria-label={dayHeader(day, format)}>
      <h3 className="tw:bg-canvas tw:px-4 tw:py-1.5 tw:text-sm tw:font-medium">{dayHeader(day, format)}</h3>
      {own.map(({ event, start }) => (
        <div key={event.id} className="tw:flex tw:items-center tw:gap-3 tw:px-4 tw:py-2">
          <span className="tw:w-18 tw:shrink-0 tw:text-sm tw:text-ink-soft tw:tabular-nums">
            {start < day ? t("calendar.continues") : format.venueTime(start, CLOCK)}
          </span>
          <CalendarEntryCard event={event} pathOf={pathOf} className="tw:grow tw:px-2 tw:py-1.5" />
        </div>
      ))}
    </section>
  ));
}
