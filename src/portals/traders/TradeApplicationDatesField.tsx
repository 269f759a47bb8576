/*
 * Offers the dates of a series as checkboxes, with the event's id as the value, so the form
 * collects a list of event ids under the given name. At least one date is required, and the text
 * given as required is the message for it.
 */
import { CheckboxGroupField } from "@/kit/form/fields";
import { sentences } from "@/kit/values/sentences";
import { useTraderLabels } from "@/site/useTraderLabels";
import type { ApplicationDate } from "./trade-application";

interface TradeApplicationDatesFieldProps {
  name: string;
  dates: ApplicationDate[];
  hasFees: boolean;
}

/** The dates of a series at which a business would trade. */
export function TradeApplicationDatesField({ name, dates, hasFees }: TradeApplicationDatesFieldProps) {
  const { t, day } = useTraderLabels();
  // The fee sentence joins the hint only if the form has fees. A date without a name shows just
  // its day, with no separator left over.
  return (
    <CheckboxGroupField
      name={name}
      label={t("apply.datesLabel")}
      hint={sentences(t("apply.datesHint"), hasFees && t("apply.datesFees"))}
      required={t("errors.series_dates_required")}
      options={dates.map((date) => ({
        value: date.eventId,
        label: [day(date.date), date.name].filter(Boolean).join(" · "),
      }))}
    />
  );
}
