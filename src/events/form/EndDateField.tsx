/*
 * The end date's input, which passes a chosen date through chooseEndDate, so that the dates
 * depending on it change in the same step. The result goes to onChange or, without one, to the
 * event form.
 */
import { useTranslation } from "react-i18next";
import { hasPassed } from "@/kernel/events/event-time";
import { chooseEndDate, lastStartOf, type DateValues } from "./field-rules";
import { DateField } from "./fields";
import { useEventFields } from "./useEventFields";
import { useLastDate } from "./useLastDate";

interface Props {
  label: string;
  htmlFor?: string;
  placeholder?: string;
  disabled?: boolean;
  required?: boolean;
  /** Takes the end with what follows it; without this, the form gets them. */
  onChange?: (dates: Partial<DateValues>) => void;
}

export function EndDateField({ onChange, required = true, ...props }: Props) {
  const { t } = useTranslation("events");
  const { values, updateFields } = useEventFields<DateValues & { timezone?: string }>();
  const endDate = useLastDate(values.endDate);
  // The value from useLastDate takes the place of the form's own endDate in what the rule sees.
  const choose = (chosen: string) => (onChange ?? updateFields)(chooseEndDate({ ...values, endDate }, chosen));

  // Judged by the form's current value in the event's time zone, and only a hint: it doesn't block
  // the choice.
  const hint = hasPassed(values.endDate, values.timezone) ? t("dates.endPassed") : undefined;
  return (
    <DateField
      {...props}
      isEnd
      usualDay={values.endDate ? values.startDate : lastStartOf({ ...values, endDate })}
      name="endDate"
      required={required}
      hint={hint}
      onChange={choose}
    />
  );
}
