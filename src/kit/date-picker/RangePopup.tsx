/*
 * Lets someone choose a range with two clicks in the calendar or one on a preset. The first click
 * is held in local state and shown instead of `range`; the second hands both days to `onPick`. A
 * preset goes to `onPick` directly, whatever was clicked before.
 */
import { addDays, addMonths, startOfMonth, startOfToday } from "date-fns";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { Calendar } from "./Calendar";
import { isDayAllowed, type DateLimits, type DateRange } from "./date-values";

interface RangePopupProps {
  range: DateRange;
  onPick: (range: DateRange) => void;
  limits: DateLimits;
  locale: string;
}

/**
 * Both ends count as days of the range, so on 10 May the last seven days start on 4 May. A preset
 * is dropped, not shortened, when either end is outside the limits: a `maxDate` of yesterday alone
 * leaves just "lastMonth".
 */
function presetsWithin(limits: DateLimits) {
  const today = startOfToday();
  const month = startOfMonth(today);
  return [
    { name: "last7Days", start: addDays(today, -6), end: today },
    { name: "last30Days", start: addDays(today, -29), end: today },
    { name: "thisMonth", start: month, end: today },
    { name: "lastMonth", start: addMonths(month, -1), end: addDays(month, -1) },
  ].filter(({ start, end }) => isDayAllowed(start, limits) && isDayAllowed(end, limits));
}

/** Picks a first and a last day, in either order; half a range is not reported. */
export function RangePopup({ range, onPick, limits, locale }: RangePopupProps) {
  const { t } = useTranslation();
  const [first, setFirst] = useState<Date>();
  // Dropping the nulls means that half a range gives one marked day, no `end` and so no summary.
  const chosen = first ? [first] : range.filter((day) => day !== null);
  const [start, end] = chosen;
  const presets = presetsWithin(limits);

  return (
    <>
      <Calendar
        isRange
        chosen={chosen}
        summary={start && end && new Intl.DateTimeFormat(locale, { dateStyle: "medium" }).formatRange(start, end)}
        limits={limits}
        locale={locale}
        onPick={(day) => (first ? onPick(day < first ? [day, first] : [first, day]) : setFirst(day))}
      />
      {presets.length > 0 && (
        <div className="tw:grid tw:w-67 tw:grid-cols-2 tw:gap-1.5 tw:border-t tw:border-line tw:p-2">
          {presets.map((preset) => (
            <Button key={preset.name} variant="tertiary" size="xs" onClick={() => onPick([preset.start, preset.end])}>
              {t(`datePresets.${preset.name}`)}
            </Button>
          ))}
        </div>
      )}
    </>
  );
}
