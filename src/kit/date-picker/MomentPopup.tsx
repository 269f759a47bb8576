/*
 * Joins a calendar, a time field and a list of times into one popup for a single moment. The only
 * thing that changes here is whether the list shows; value and time come from the props, and picks
 * leave through `onPick`. A picked day goes out without minutes, while a time first gets its day
 * from `dayAt`, or else takes the one the calendar opens on.
 */
import { Clock } from "lucide-react";
import { useRef, useState, type KeyboardEvent } from "react";
import { flushSync } from "react-dom";
import { useTranslation } from "react-i18next";
import { isComposingKey } from "../browser/composing";
import { cn } from "../cn";
import { Input } from "../inputs/Input";
import { Calendar } from "./Calendar";
import { atMinutes, isTimeAllowed, nearestAllowedDay, type DateLimits } from "./date-values";
import { TimeList } from "./TimeList";
import { useTimeInput } from "./useTimeInput";

interface MomentPopupProps {
  value: Date | null;
  /** Of which day a time is until one is picked; today by default. */
  usualDay: Date | null;
  /**
   * Null when no day can be told from the time. A typed time may be moved on to the next day where
   * a listed one is not.
   */
  dayAt: (minutes: number, isTyped?: boolean) => Date | null;
  readTime: (typed: string) => number | null;
  /** In minutes of the day. */
  chosenTime: number | null;
  hasTime: boolean;
  /** Receives the day, and the minutes of the day when it was a time that was picked. */
  onPick: (day: Date, minutes?: number) => void;
  close: () => void;
  limits: DateLimits;
  locale: string;
}

/** Picks one day, and then its time. */
export function MomentPopup({
  value,
  usualDay,
  dayAt,
  readTime,
  chosenTime,
  hasTime,
  onPick,
  close,
  limits,
  locale,
}: MomentPopupProps) {
  const { t } = useTranslation();
  const [showsTimes, setShowsTimes] = useState(false);
  const times = useRef<HTMLDivElement>(null);
  // Kept from the first render, so that the day doesn't change under an open popup at midnight.
  const [today] = useState(() => new Date());
  // Only a day that stands in for a value is moved into the limits; a value stays as it is.
  const day = value ?? nearestAllowedDay(usualDay ?? today, limits);
  const timeInput = useTimeInput(chosenTime, locale, readTime, (minutes) =>
    onPick(dayAt(minutes, true) ?? day, minutes),
  );

  function handleTimeKey(event: KeyboardEvent): void {
    if (!["Enter", "ArrowDown", "ArrowUp"].includes(event.key) || isComposingKey(event)) return;
    event.preventDefault();
    // Enter applies the text the same way as leaving the field does.
    if (event.key === "Enter") return timeInput.onBlur();
    // The list has to be in the page before the next line looks for its start; an ordinary state
    // update would render it too late.
    flushSync(() => setShowsTimes(true));
    times.current?.querySelector<HTMLElement>("[data-picker-start]")?.focus();
  }

  const timeField = (
    <Input
      {...timeInput}
      size="sm"
      aria-label={t("time")}
      aria-invalid={false}
      aria-required={false}
      autoComplete="off"
      placeholder={t("datePicker.timePlaceholder")}
      startIcon={<Clock size={14} />}
      className={cn("tw:w-31 tw:gap-1.5 tw:px-2 tw:font-normal", showsTimes && "tw:border-accent")}
      onFocus={() => setShowsTimes(true)}
      onKeyDown={handleTimeKey}
    />
  );

  return (
    <div className="tw:flex">
      <Calendar
        chosen={value ? [value] : []}
        opensOn={day}
        timeField={hasTime && timeField}
        limits={limits}
        locale={locale}
        onPick={(picked) => {
          onPick(picked);
          // The popup stays open for the time to follow; a day without one is complete.
          if (hasTime) setShowsTimes(true);
          else close();
        }}
      />
      {showsTimes && (
        <div ref={times} className="tw:relative tw:w-23 tw:border-l tw:border-line">
          <TimeList
            className="tw:absolute tw:inset-0"
            chosen={chosenTime}
            locale={locale}
            isAllowed={(minutes) => isTimeAllowed(atMinutes(dayAt(minutes) ?? day, minutes), limits)}
            onPick={(minutes) => {
              onPick(dayAt(minutes) ?? day, minutes);
              // `value` is still the one from before this pick. A first time therefore leaves the
              // popup open for choosing its day, and so does picking the same time again: with
              // 18:30 chosen, 19:00 closes it and 18:30 doesn't.
              if (value && minutes !== chosenTime) close();
            }}
          />
        </div>
      )}
    </div>
  );
}
