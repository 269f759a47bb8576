/*
 * Lays out the start and end date of the event form side by side. A chosen start goes through
 * chooseStartDate, which gets the form's values and returns the fields to update together; the end
 * does the same within EndDateField, which writes to the same form as it gets no onChange here.
 * Both inputs share one lock and explain it in a tooltip.
 */
import { useTranslation } from "react-i18next";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { daysMoved } from "@/kernel/format/wall-clock";
import { FieldRow } from "@/kit/form/Field";
import { EndDateField } from "./EndDateField";
import { chooseStartDate, type DateValues } from "./field-rules";
import { DateField } from "./fields";
import { useIsVlDomain } from "./form-config";
import { useEventFields } from "./useEventFields";
import { useLastDates } from "./useLastDate";

interface EventDateFieldsProps {
  isFundsRemitted?: boolean;
  /** The outside ticketing system manages the dates. */
  isPlxEvent?: boolean;
  /**
   * Replaces the translated labels, start first.
   */
  labels?: [start: string, end: string];
}

export function EventDateFields({ isFundsRemitted = false, isPlxEvent = false, labels }: EventDateFieldsProps) {
  const { t } = useTranslation("events");
  const isVlDomain = useIsVlDomain();
  const { endDate } = useOpenEvent();
  const { values, updateFields } = useEventFields<DateValues>();
  // The second argument is true only while the form's end lies on the same day as the opened
  // event's end.
  const lastDates = useLastDates(values, daysMoved(endDate, values.endDate) === 0);
  const isLocked = isFundsRemitted || isPlxEvent;
  // If both reasons apply, the ticketing system's text wins over the one about released funds. The
  // tooltip stays hidden while the dates can be edited.
  const whyLocked = (plxKey: string) => ({
    tooltip: t(isPlxEvent ? plxKey : "dates.fundsReleasedDate"),
    hideTooltip: !isLocked,
  });

  // lastDates is spread after values, so its dates override the form's where both have one.
  const chooseStart = (chosen: string, isDayOnly: boolean) =>
    updateFields(chooseStartDate({ ...values, ...lastDates }, chosen, { isDayOnly, isVlDomain }));

  return (
    <FieldRow>
      <OverlayTrigger id="tooltipOFStartDate" placement="bottom" {...whyLocked("dates.plxManagedStartDate")}>
        <div>
          <DateField
            isStart
            name="startDate"
            htmlFor="eventStartDate"
            label={labels?.[0] ?? t("dates.startDate")}
            required
            disabled={isLocked}
            onChange={chooseStart}
          />
        </div>
      </OverlayTrigger>
      <OverlayTrigger id="tooltipOFEndDate" placement="bottom" {...whyLocked("dates.plxManagedEndDate")}>
        <div>
          <EndDateField htmlFor="eventEndDate" label={labels?.[1] ?? t("dates.endDate")} disabled={isLocked} />
        </div>
      </OverlayTrigger>
    </FieldRow>
  );
}
