import { CheckboxGroupField } from "@/kit/form/fields";
import { useTraderLabels } from "@/site/useTraderLabels";
import type { ApplicationDate } from "./trade-application";

/** The dates of a series at which a business would trade. */
export function TradeApplicationDatesField({ name, dates }: { name: string; dates: ApplicationDate[] }) {
  const { t, day } = useTraderLabels();
  return (
    <CheckboxGroupField
      name={name}
      label={t("apply.datesLabel")}
      hint={t("apply.datesHint")}
      required={t("errors.series_dates_required")}
      options={dates.map((date) => ({
        value: date.eventId,
        label: [day(date.date), date.name].filter(Boolean).join(" · "),
      }))}
    />
  );
}
