/*
 * Draws the head of a calendar: what is chosen with an optional time field, and below it the
 * selects and arrows that change the month. It keeps no state. Each control works out a day from
 * `cursor` and hands it to `onMove`, and the selects show the new month only when the caller
 * passes that day back as `cursor`.
 */
import { addMonths, isSameMonth, setMonth, setYear } from "date-fns";
import { CalendarDays, ChevronDown, ChevronLeft, ChevronRight } from "lucide-react";
import type { ComponentProps, ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { nearestAllowedDay, offeredYears, type DateLimits } from "./date-values";

interface DatePickerHeaderProps {
  /** What is chosen, in words. */
  summary: string;
  timeField?: ReactNode;
  cursor: Date;
  /**
   * Receives the day as computed, without a check against `limits`.
   */
  onMove: (day: Date) => void;
  limits: DateLimits;
  locale: string;
}

/**
 * A new month or year keeps the day of the month where it exists: from 31 January, February gives
 * its last day. An arrow is dimmed when the day one month on, brought back to the nearest allowed
 * one, is still in the cursor's month. If 20 June is brought back to 25 May while the cursor is on
 * 20 May, "next" is dimmed.
 */
export function DatePickerHeader({ summary, timeField, cursor, onMove, limits, locale }: DatePickerHeaderProps) {
  const { t } = useTranslation();
  const monthName = new Intl.DateTimeFormat(locale, { month: "long" });
  // The cursor's year is added because a select can't show a value that has no option. With 2031
  // and 2030 offered and the cursor in 2028, the list is 2031, 2030, 2028; the set drops the year
  // if it was offered already.
  const years = [...new Set([...offeredYears(limits), cursor.getFullYear()])].sort((one, other) => other - one);

  return (
    <>
      <div className="tw:flex tw:h-12 tw:items-center tw:gap-2 tw:border-b tw:border-line tw:pr-2 tw:pl-3.5 tw:text-sm tw:font-medium">
        <CalendarDays aria-hidden size={16} className="tw:shrink-0 tw:text-ink-faint" />
        <span className="tw:w-0 tw:flex-1 tw:truncate">{summary}</span>
        {timeField}
      </div>
      <div className="tw:flex tw:items-center tw:px-2 tw:pt-2">
        <QuietSelect
          aria-label={t("datePicker.month")}
          value={cursor.getMonth()}
          onChange={(event) => onMove(setMonth(cursor, Number(event.target.value)))}
        >
          {Array.from({ length: 12 }, (_, month) => (
            <option key={month} value={month}>
              {monthName.format(new Date(2000, month))}
            </option>
          ))}
        </QuietSelect>
        <QuietSelect
          aria-label={t("datePicker.year")}
          value={cursor.getFullYear()}
          onChange={(event) => onMove(setYear(cursor, Number(event.target.value)))}
        >
          {years.map((year) => (
            <option key={year}>{year}</option>
          ))}
        </QuietSelect>
        <span className="tw:flex-1" />
        {[-1, 1].map((step) => (
          <Button
            key={step}
            variant="transparent"
            size="icon-compact"
            className="tw:shrink-0 tw:hover:bg-hover tw:aria-disabled:text-ink-disabled"
            aria-label={t(step < 0 ? "datePicker.previousMonth" : "datePicker.nextMonth")}
            // Not `disabled`: the button that reaches the last month would lose the focus.
            aria-disabled={isSameMonth(nearestAllowedDay(addMonths(cursor, step), limits), cursor)}
            startIcon={step < 0 ? <ChevronLeft size={16} /> : <ChevronRight size={16} />}
            onClick={() => onMove(addMonths(cursor, step))}
          />
        ))}
      </div>
    </>
  );
}

/**
 * The class name comes after the spread, so one passed in has no effect. The arrow ignores the
 * pointer, which lets a press on it reach the select underneath.
 */
function QuietSelect(props: ComponentProps<"select">) {
  return (
    <span className="tw:relative tw:flex tw:items-center">
      <select
        {...props}
        className="tw:field-sizing-content tw:h-8 tw:cursor-pointer tw:appearance-none tw:rounded-control tw:pr-5.5 tw:pl-1.5 tw:font-semibold tw:-outline-offset-2 tw:hover:bg-hover"
      />
      <ChevronDown aria-hidden size={14} className="tw:pointer-events-none tw:absolute tw:right-1 tw:text-ink-faint" />
    </span>
  );
}
