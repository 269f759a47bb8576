/*
 * Shows the start and end fields and keeps tickets and table types in step with them. A new start
 * first goes through chooseStart, which also settles the end; both fields then meet in
 * changeDates, which writes dates and rows in one update. The rows' times are worked out from a
 * remembered starting point, not from the previous step, so that several edits in a row add up to
 * one move.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { daysMoved } from "@/kernel/format/wall-clock";
import { FieldRow } from "@/kit/form/Field";
import { EndDateField } from "../../form/EndDateField";
import type { DateValues } from "../../form/field-rules";
import { DateField } from "../../form/fields";
import { useIsVlDomain } from "../../form/form-config";
import { useEventFields } from "../../form/useEventFields";
import { useLastDates } from "../../form/useLastDate";
import { lastsSeveralDays } from "../../form/wall-clock";
import { daysOfMove, withEntry, withTimesMoved, withTimesOf, type EventDates, type WizardRows } from "../rows/rows";
import type { EventTemplate } from "../templates/template";
import { followLength } from "../templates/template-values";
import type { WizardForm } from "../wizard-form";
import type { EventWizardValues } from "../wizard-values";
import { chooseStart } from "./event-times";

interface Props {
  rows: WizardRows;
  /** The one that the event was made from. */
  template?: EventTemplate;
  required?: boolean;
  isShown?: boolean;
}

/** When the event takes place. Its tickets follow it to other days, and to more or fewer of them. */
export function WizardDates({ rows, template, required = false, isShown = true }: Props) {
  const { t } = useTranslation("events");
  const { values, updateFields } = useEventFields<EventWizardValues & Partial<Pick<WizardForm, "start">>>();
  const isVlDomain = useIsVlDomain();
  const shared = { placeholder: t("newEvent.selectDateTime"), required };
  // Moves are measured from these dates, not from the form's, where a date that was just cleared
  // is blank.
  const earlier = { ...values, ...useLastDates(values, !isShown) };

  /** The dates and the tickets before the event last moved, and by how many days the tickets have followed since. */
  const [before, setBefore] = useState<WizardRows & EventDates & { days: number }>();
  // Setting state while rendering is fine here because the condition is false on the next pass.
  if (before && !isShown) setBefore(undefined);

  function changeDates(dates: Partial<DateValues>) {
    const { startDate, endDate } = earlier;
    const now = { startDate, endDate, ...dates };
    // Whoever clears a date is about to choose another.
    if (!now.startDate || !now.endDate) return updateFields(dates);
    const moved = daysMoved(startDate, now.startDate);
    // A move shifts both ends by the same number of days, and not by zero; anything else changes
    // the length.
    const isMove = !!moved && moved === daysMoved(endDate, now.endDate);
    // A move starts afresh from the present rows, while a change of length goes on from the
    // remembered ones. With an event on the 14th, setting the end to the 7th and then the start to
    // the 7th is no move in either step, yet measured from the 14th the tickets end up a week
    // earlier.
    const first = before && !isMove ? before : { ...rows, startDate, endDate, days: 0 };
    const days = daysOfMove(first, now);
    const isForSeveralDays = lastsSeveralDays(now);
    const isOtherLength = isForSeveralDays !== lastsSeveralDays(earlier);
    const follow = (kind: "tickets" | "tableTypes") => {
      // Today's rows get their remembered times back before the shift, so other edits to them
      // survive and no shift is counted twice.
      const moved = withTimesMoved(withTimesOf(first[kind], rows[kind]), days, first);
      return isOtherLength ? moved.map((row) => withEntry(row, isForSeveralDays)) : moved;
    };
    setBefore({ ...first, days });
    const changes = {
      ...dates,
      ...((isOtherLength || days !== first.days) && { tickets: follow("tickets"), tableTypes: follow("tableTypes") }),
    };
    // followLength sees the values with the changes already in them, and its result wins where
    // both set a field.
    updateFields({ ...changes, ...followLength({ ...values, ...changes }, t, template) });
  }

  return (
    <FieldRow>
      <DateField
        {...shared}
        isStart
        name="startDate"
        label={t("dates.startDate")}
        onChange={(chosen, isDayOnly) => changeDates(chooseStart(earlier, chosen, { isDayOnly, isVlDomain }))}
      />
      <EndDateField {...shared} label={t("dates.endDate")} onChange={changeDates} />
    </FieldRow>
  );
}
