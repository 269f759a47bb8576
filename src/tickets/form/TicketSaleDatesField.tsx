/*
 * Lets the user choose when a type is on sale, through a radio group whose options may show a
 * start and an end date. The form keeps the option's value together with two flags copied from
 * that option, and choose writes them in one change so that they agree. The dates are compared
 * with the sales period in the context just to show hints; nothing here refuses a date outside it.
 */
import { hasPassed } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { TwRadioGroupField } from "@/kit/form/TwRadioGroupField";
import { FieldRow } from "@/kit/form/Field";
import { DateField, FieldGroup } from "./fields";
import type { SectionProps } from "./TicketMainFields";
import { AVAILABILITY_OPTIONS } from "./ticket-values";
import { wallClockTime } from "./time-slots";
import { useTicketFields } from "./useTicketFields";

export function TicketSaleDatesField({ kind, context }: SectionProps) {
  const { t, values, change, typeLabel } = useTicketFields(kind);
  const format = useFormat();
  const { salesStartDate, salesEndDate, timezone } = context;
  const title = t("tickets.typeAvailability", { typeLabel });
  const chosen = [values.salesStart, values.salesEnd].map(wallClockTime);
  // Either date can raise the hint: an end that lies before the event's sales start counts too,
  // although the hint stands at the start field. Once that sales start has passed, the hint is
  // dropped.
  const isBeforeSales =
    chosen.some((time) => time < wallClockTime(salesStartDate)) && !hasPassed(salesStartDate, timezone);
  const isAfterSales = chosen.some((time) => time > wallClockTime(salesEndDate));
  const dates = (
    <FieldRow>
      {["salesStart", "salesEnd"].map((name) => (
        <DateField
          key={name}
          name={name}
          label={t(`tickets.${name}`)}
          placeholder={t("tickets.dateAndTime")}
          {...(name === "salesEnd"
            ? {
                isEnd: true,
                wholeEnd: context.eventEndDate,
                hint: isAfterSales && t("tickets.salesEndWithEvent", { date: format.venueTime(salesEndDate) }),
              }
            : // Most go on sale long before the event, so only a date that is there can be on its night.
              {
                usualTime: values.salesStart && context.eventStartDate,
                hint: isBeforeSales && t("tickets.salesStartWithEvent", { date: format.venueTime(salesStartDate) }),
              })}
        />
      ))}
    </FieldRow>
  );

  function choose(optionSaleDates: string) {
    const option = AVAILABILITY_OPTIONS.find(({ value }) => value === optionSaleDates) ?? AVAILABILITY_OPTIONS[0];
    const { displaySaleDates, flagAlwaysAvailable } = option;
    // An option without dates empties both, so that dates picked under an earlier option don't
    // stay in the form out of sight. Between two options with dates they are kept, since spreading
    // false adds no keys.
    change({
      optionSaleDates,
      displaySaleDates,
      flagAlwaysAvailable,
      ...(!displaySaleDates && { salesStart: "", salesEnd: "" }),
    });
  }

  return (
    <FieldGroup title={title}>
      <TwRadioGroupField
        aria-label={title}
        value={values.optionSaleDates}
        groups={AVAILABILITY_OPTIONS.map(({ value, name, displaySaleDates }) => ({
          value,
          label: t(`tickets.availabilityOptions.${name}`, { typeLabel }),
          component: displaySaleDates && dates,
        }))}
        onChange={choose}
      />
    </FieldGroup>
  );
}
