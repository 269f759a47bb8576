/*
 * Joins a header and a month grid around one shared cursor day. The cursor is the only state here;
 * the chosen days belong to the caller, who learns of a pick through onPick. Days that arrive
 * through onMove are first brought within the limits and to the start of the day.
 */
import { startOfDay } from "date-fns";
import { useState, type ReactNode } from "react";
import { nearestAllowedDay, type DateLimits } from "./date-values";
import { DatePickerHeader } from "./DatePickerHeader";
import { MonthGrid } from "./MonthGrid";

interface CalendarProps {
  chosen: readonly Date[];
  /** While nothing is chosen; today by default. */
  opensOn?: Date;
  onPick: (day: Date) => void;
  isRange?: boolean;
  /** What is chosen, in words; without it the day that the keyboard is on. */
  summary?: string;
  timeField?: ReactNode;
  limits: DateLimits;
  locale: string;
}

export function Calendar({
  chosen,
  opensOn,
  onPick,
  isRange = false,
  summary,
  timeField,
  limits,
  locale,
}: CalendarProps) {
  const within = (day: Date) => startOfDay(nearestAllowedDay(day, limits));
  // Read on the first render only, so later changes to chosen or opensOn don't move the cursor.
  const [cursor, setCursor] = useState(() => within(chosen[0] ?? opensOn ?? new Date()));
  const shared = { cursor, onMove: (day: Date) => setCursor(within(day)), limits, locale };

  return (
    <div className="tw:w-67 tw:shrink-0 tw:pb-1.5">
      <DatePickerHeader
        {...shared}
        summary={summary || (chosen[0] ?? cursor).toLocaleDateString(locale, { dateStyle: "medium" })}
        timeField={timeField}
      />
      <MonthGrid
        {...shared}
        chosen={chosen}
        isRange={isRange}
        onPick={(day) => {
          // The picked day is taken as the grid gives it, without passing through within.
          setCursor(day);
          onPick(day);
        }}
      />
    </div>
  );
}
