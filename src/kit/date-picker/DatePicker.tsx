import { addDays, differenceInMinutes, isSameDay, startOfDay } from "date-fns";
import { CalendarDays } from "lucide-react";
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { lazyPart } from "../lazy-part";
import { SMALL_HOURS } from "../values/small-hours";
import {
  DAY,
  formatDateList,
  formatDay,
  formatDayRange,
  formatMoment,
  isTimeAlone,
  readTypedDay,
  readTypedTime,
} from "./date-texts";
import {
  asClockText,
  atMinutes,
  asDayText,
  dayOfTime,
  isDayAllowed,
  isDayText,
  isTimeAllowed,
  isTimeText,
  LAST_MINUTE,
  minutesNamed,
  minutesOfDay,
  nearestAllowedDay,
  nearestAllowedTime,
  parseDateValue,
  timePicked,
  type DateLimits,
  type DatePickerValue,
  type DateRange,
  type DayClues,
} from "./date-values";
import { PickerField, type PickerFieldProps } from "./PickerField";

const loadMomentPopup = async () => (await import("./MomentPopup")).MomentPopup;
const MomentPopup = lazyPart(loadMomentPopup);
const RangePopup = lazyPart(async () => (await import("./RangePopup")).RangePopup);
const Calendar = lazyPart(async () => (await import("./Calendar")).Calendar);

interface CommonProps extends PickerFieldProps, DateLimits {
  /** The interface's language by default. */
  calendarLocale?: string;
  /** Off for a day without a time; ranges and sets of days never have one. */
  showTimeSelect?: boolean;
}

export interface SingleDatePickerProps extends CommonProps {
  selectsRange?: false;
  selectsMultiple?: false;
  value?: DatePickerValue;
  /** Says that the value is a number of milliseconds; a number is read that way in any case. */
  timestamp?: boolean;
  /** Shown in the field instead of the value. */
  displayValue?: string;
  /**
   * Of whose time a day is until one is picked, such as the event's for its doors; or "10:00", so that nobody gets a text
   * at night. Midnight by default.
   */
  usualTime?: DatePickerValue;
  /** On whose night a time is until a day is picked: that of `usualTime` or `wholeEnd`, or else today. */
  usualDay?: DatePickerValue;
  /** When an event begins: it always has a time, so that midnight is one, too. */
  isStart?: boolean;
  /**
   * When something ends, that began at `usualDay`, or goes on all that day and its night if this is "2024-05-01". A day
   * without a time then counts until its last minute.
   */
  isEnd?: boolean;
  /** The end of the whole, such as of the event that sells tickets: its day without a time counts until then. */
  wholeEnd?: DatePickerValue;
  /** For what has happened already, on the viewer's clock: after midnight, 23:50 was yesterday. */
  isPast?: boolean;
  /** For what is yet to happen, from `minDate` or now on: at ten, 9:00 is tomorrow. */
  isToCome?: boolean;
  /** Receives "2024-05-01T18:30:00" ("2024-05-01" for a day where the value has that form), and "" when cleared. */
  onChange: (text: string, isDayOnly: boolean) => void;
}

interface RangeProps extends CommonProps {
  selectsRange: true;
  selectsMultiple?: false;
  range?: readonly [Date | null | undefined, Date | null | undefined] | null;
  onChange: (range: DateRange) => void;
}

interface MultipleProps extends CommonProps {
  selectsRange?: false;
  selectsMultiple: true;
  selectedDates?: readonly Date[];
  onChange: (days: Date[]) => void;
}

type DatePickerProps = SingleDatePickerProps | RangeProps | MultipleProps;

function fieldPropsOf(props: PickerFieldProps): PickerFieldProps {
  const { id, name, placeholder, ariaLabel, disabled, error, size, isClearable, className, onBlur, onRefusal } = props;
  return { id, name, placeholder, ariaLabel, disabled, error, size, isClearable, className, onBlur, onRefusal };
}

/** A calendar field for a day with or without its time, a range of days, or a set of days. */
export function DatePicker(props: DatePickerProps) {
  const { t, i18n } = useTranslation();
  const [chosen, setChosen] = useState({ day: "", isTimed: false });
  const locale = props.calendarLocale ?? i18n.language ?? "en-GB";
  const shared = { limits: props, locale };
  const field = {
    ...fieldPropsOf(props),
    icon: <CalendarDays aria-hidden size={16} />,
    popupLabel: t("datePicker.open"),
    // A phone's keyboard would cover the calendar.
    inputMode: "none" as const,
  };

  // The calendar is there by the time it is asked for.
  useEffect(() => void loadMomentPopup().catch(() => {}), []);

  if (props.selectsRange) {
    const [start = null, end = null] = props.range ?? [];
    return (
      <PickerField
        {...field}
        text={start && end ? formatDayRange(start, end, locale) : ""}
        onClear={() => props.onChange([null, null])}
      >
        {(close) => (
          <RangePopup
            {...shared}
            range={[start, end]}
            onPick={(range) => {
              props.onChange(range);
              close();
            }}
          />
        )}
      </PickerField>
    );
  }

  if (props.selectsMultiple) {
    const days = (props.selectedDates ?? []).map((day) => startOfDay(day));
    const text = formatDateList(days, locale);
    const toggle = (day: Date) => {
      const others = days.filter((other) => !isSameDay(other, day));
      props.onChange(others.length < days.length ? others : [...days, day]);
    };
    return (
      <PickerField {...field} text={text} onClear={() => props.onChange([])}>
        {() => <Calendar {...shared} chosen={days} summary={text} onPick={toggle} />}
      </PickerField>
    );
  }

  const { showTimeSelect: hasTime = true, isEnd = false, onChange } = props;
  const value = parseDateValue(props.value);
  const chosenTime = minutesNamed(props.value);
  const edgeOfDay = isEnd ? LAST_MINUTE : 0;
  // What a day has until its time is picked.
  const currentTime = chosenTime ?? minutesNamed(props.usualTime) ?? edgeOfDay;

  const usualMoment = isTimeText(props.usualTime) ? null : props.usualTime;
  const usualDay = parseDateValue(props.usualDay || usualMoment || props.wholeEnd);
  const isChosen = !!value && asDayText(value) === chosen.day;
  const nightOf = (): Pick<DayClues, "by" | "kind"> => {
    if (props.isPast) return { by: new Date(), kind: "past" };
    if (props.isToCome) return { by: props.minDate ?? new Date(), kind: "future" };
    const by = usualDay && isEnd && isDayText(props.usualDay) ? atMinutes(usualDay, SMALL_HOURS) : usualDay;
    return { by, kind: props.wholeEnd && !props.usualDay ? "wholeEnd" : isEnd && "start" };
  };
  const dayAt = (minutes: number, isTyped = false): Date | null => {
    const day = dayOfTime(minutes, {
      was: value,
      chosen: isDayText(props.value) || (isChosen && !chosen.isTimed) ? "untimed" : isChosen && "timed",
      vagueMidnight: !isEnd && !props.isStart && !props.isToCome && (usualMoment ? "elsewhere" : "anywhere"),
      ...nightOf(),
    });
    if (!day) return null;
    // "0:00" is tonight's midnight.
    const isAllowed = (date: Date) => isDayAllowed(date, props) && isTimeAllowed(atMinutes(date, minutes), props);
    const isNext = props.isToCome && isTyped && !isAllowed(day) && isAllowed(addDays(day, 1));
    return isNext ? addDays(day, 1) : nearestAllowedDay(day, props);
  };

  const pick = (day: Date, minutes?: number, isDayChosen = minutes === undefined) => {
    const isDayOnly = minutes === undefined;
    setChosen({ day: isDayChosen ? asDayText(day) : chosen.day, isTimed: !isDayOnly });
    const wholeEnd = parseDateValue(props.wholeEnd);
    const latest = wholeEnd && isSameDay(day, wholeEnd) ? minutesOfDay(wholeEnd) : LAST_MINUTE;
    // What ended with the whole had no time of its own to keep on another day.
    const usual = wholeEnd && value && +value === +wholeEnd ? LAST_MINUTE : currentTime;
    const time = asClockText(nearestAllowedTime(day, minutes ?? Math.min(usual, latest), props));
    onChange(asDayText(day) + (isDayOnly && isDayText(props.value) ? "" : `T${time}:00`), isDayOnly);
  };
  // Like midnight, a time that stands for any day says nothing about the half that is meant.
  const isUnpicked = isTimeText(props.usualTime) && chosenTime === minutesNamed(props.usualTime);
  const readTime = (typed: string) => readTypedTime(typed, isUnpicked ? null : timePicked(chosenTime), locale);
  /** Reads a time without a date. What ends within a day of its start has that to tell the half of the day by. */
  const readTimeAlone = (typed: string) => {
    const start = isEnd ? timePicked(minutesNamed(props.usualDay)) : null;
    const length = value && usualDay ? differenceInMinutes(value, usualDay) : 0;
    if (start === null || length >= DAY) return readTime(typed);
    // Once the start was moved past it, the old end says nothing about the new one.
    return readTypedTime(typed, length < 0 ? start : timePicked(chosenTime), locale, { start });
  };
  const pickTyped = (typed: string) => {
    const dated = readTypedDay(typed, locale);
    const time = hasTime && !dated && isTimeAlone(typed) ? readTimeAlone(typed) : null;
    const day = time === null ? dated?.day : dayAt(Math.min(time, LAST_MINUTE), true);
    if (!day) return t("datePicker.unreadableDate", { typed });
    if (!isDayAllowed(day, props)) return t("datePicker.dateNotAllowed", { date: formatDay(day, locale) });
    const minutes = time ?? (hasTime && dated?.rest ? readTime(dated.rest) : undefined);
    if (minutes === null) return t("datePicker.unreadableTime", { typed: dated?.rest });
    if (minutes !== undefined && !isTimeAllowed(atMinutes(day, minutes), props)) {
      return t("datePicker.dateNotAllowed", { date: formatMoment(day, minutes, locale) });
    }
    // Midnight as the end of a day is the beginning of the next.
    if (minutes === DAY) pick(addDays(day, 1), 0, !!dated);
    else pick(day, minutes, !!dated);
    return undefined;
  };

  return (
    <PickerField
      {...field}
      text={
        props.displayValue ??
        (value ? (hasTime ? formatMoment(value, currentTime, locale) : formatDay(value, locale)) : "")
      }
      onTyped={pickTyped}
      onClear={() => onChange("", false)}
    >
      {(close) => (
        <MomentPopup
          {...shared}
          {...{ value, chosenTime, hasTime, close }}
          {...{ usualDay, dayAt }}
          readTime={readTimeAlone}
          onPick={(day, minutes) => pick(day, minutes)}
        />
      )}
    </PickerField>
  );
}
