/* oxlint-disable jsx-a11y/no-noninteractive-element-to-interactive-role -- a table of days is a grid */
import { addDays, addMonths, isSameDay, isSameMonth, isToday, startOfMonth, startOfWeek } from "date-fns";
import { useEffect, useRef, useState, type KeyboardEvent } from "react";
import { cn } from "../cn";
import { firstWeekday } from "./date-texts";
import { isDayAllowed, type DateLimits } from "./date-values";

interface MonthGridProps {
  /** The day that the keyboard is on; its month is the one shown. */
  cursor: Date;
  /**
   * Called for keys; a click goes to `onPick` instead.
   */
  onMove: (day: Date) => void;
  /**
   * In a range the first is the start and the second, if there is one, the end.
   */
  chosen: readonly Date[];
  /** The days between the chosen ones are chosen too. */
  isRange: boolean;
  onPick: (day: Date) => void;
  limits: DateLimits;
  locale: string;
}

/**
 * Gives undefined for other keys, which then keep their usual effect. Shift turns a page of one
 * month into twelve. A day that the target month lacks becomes its last: Page Down on 31 January
 * 2031 gives 28 February, and Page Up from there 28 January.
 */
function dayAfterKey({ key, shiftKey }: KeyboardEvent, day: Date, weekStart: Date): Date | undefined {
  const months = shiftKey ? 12 : 1;
  const moves: Partial<Record<string, Date>> = {
    ArrowLeft: addDays(day, -1),
    ArrowRight: addDays(day, 1),
    ArrowUp: addDays(day, -7),
    ArrowDown: addDays(day, 7),
    Home: weekStart,
    End: addDays(weekStart, 6),
    PageUp: addMonths(day, -months),
    PageDown: addMonths(day, months),
  };
  return moves[key];
}

/**
 * Shows the cursor's month as a grid with a single tab stop, the cursor's day. The caller owns the
 * cursor and the chosen days; only the hovered day is kept here, to preview a range.
 */
export function MonthGrid({ cursor, onMove, chosen, isRange, onPick, limits, locale }: MonthGridProps) {
  const week = { weekStartsOn: firstWeekday(locale) };
  // The grid may begin in the month before. With weeks from Monday, May 2031 starts on 28 April
  // and its 42 days end on 8 June.
  const first = startOfWeek(startOfMonth(cursor), week);
  // Always six weeks: the calendar keeps its height from month to month.
  const weeks = Array.from({ length: 6 }, (_, row) =>
    Array.from({ length: 7 }, (_, day) => addDays(first, row * 7 + day)),
  );
  const fullDay = new Intl.DateTimeFormat(locale, { dateStyle: "full" });

  const [hovered, setHovered] = useState<Date>();
  // While a range has only its start, the hovered day stands in for the end, or the cursor when
  // the mouse is elsewhere.
  const [start, end = hovered ?? cursor] = isRange ? chosen : [];
  // Works in both directions: from 17 May with the mouse on 6 May, the days 7 to 16 are tinted.
  // The start passes this test too when the end lies before it, which is why the cell also asks
  // that the day isn't chosen.
  const isBetween = (day: Date) => start !== undefined && (start < day ? day < end : day > end);

  const cursorButton = useRef<HTMLButtonElement>(null);
  // A ref, since setting it must not cause a render. It tells a move made in this table from a
  // cursor changed elsewhere, which must not pull the focus here.
  const followsKeys = useRef(false);
  // Runs after every render, without a dependency list, because the cursor's button is known only
  // once the new month is drawn. Resetting the flag makes one key or click move the focus at most
  // once.
  useEffect(() => {
    if (followsKeys.current) cursorButton.current?.focus();
    followsKeys.current = false;
  });

  function move(event: KeyboardEvent): void {
    // Uses the same first weekday as the grid, so that Home and End reach the ends of the visible
    // row.
    const next = dayAfterKey(event, cursor, startOfWeek(cursor, week));
    if (!next) return;
    // Otherwise the arrows and page keys would scroll as well.
    event.preventDefault();
    followsKeys.current = true;
    // A resting mouse would otherwise hold the preview's end while the keys move the cursor.
    setHovered(undefined);
    onMove(next);
  }

  return (
    <table
      role="grid"
      aria-label={cursor.toLocaleDateString(locale, { month: "long", year: "numeric" })}
      onKeyDown={move}
      onMouseLeave={() => setHovered(undefined)}
      className="tw:mx-auto tw:border-separate tw:border-spacing-y-0.5"
    >
      <thead>
        <tr>
          {weeks[0]?.map((day) => (
            <th
              key={day.getDay()}
              abbr={day.toLocaleDateString(locale, { weekday: "long" })}
              className="tw:h-7 tw:p-0 tw:text-xs tw:font-medium tw:text-ink-faint"
            >
              {day.toLocaleDateString(locale, { weekday: "short" }).replace(".", "")}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {weeks.map((days, row) => (
          <tr key={row}>
            {days.map((day) => {
              // Compared by day, so a chosen date with a time still marks its cell.
              const isChosen = chosen.some((one) => isSameDay(one, day));
              const isCursor = isSameDay(day, cursor);
              return (
                <td
                  key={day.getDay()}
                  aria-selected={isChosen}
                  className={cn(
                    "tw:p-0 tw:first:rounded-l-control tw:last:rounded-r-control",
                    !isChosen && isBetween(day) && "tw:bg-accent-soft",
                  )}
                >
                  <button
                    ref={isCursor ? cursorButton : undefined}
                    type="button"
                    aria-label={fullDay.format(day)}
                    aria-current={isToday(day) ? "date" : undefined}
                    disabled={!isDayAllowed(day, limits)}
                    tabIndex={isCursor ? 0 : -1}
                    data-picker-start={isCursor || undefined}
                    onMouseEnter={() => isRange && setHovered(day)}
                    onClick={() => {
                      // If the pick moves the cursor, as with a day of the next month, its button
                      // can land in another cell, and the focus has to follow.
                      followsKeys.current = true;
                      onPick(day);
                    }}
                    className={cn(
                      "tw:relative tw:block tw:size-9 tw:rounded-control tw:text-sm tw:tabular-nums tw:outline-offset-1 tw:focus-visible:z-1 tw:enabled:hover:bg-sunken tw:disabled:text-ink-disabled/70 tw:pointer-coarse:h-10",
                      !isSameMonth(day, cursor) && "tw:text-ink-faint",
                      isToday(day) &&
                        "tw:font-semibold tw:text-accent tw:after:absolute tw:after:inset-x-4 tw:after:bottom-1 tw:after:h-1 tw:after:rounded-full tw:after:bg-current",
                      isChosen && "tw:bg-accent tw:font-semibold tw:text-on-accent tw:enabled:hover:bg-accent-strong",
                    )}
                  >
                    {day.getDate()}
                  </button>
                </td>
              );
            })}
          </tr>
        ))}
      </tbody>
    </table>
  );
}
