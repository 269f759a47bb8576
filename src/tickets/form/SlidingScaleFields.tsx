/*
 * Edits pay-what-you-choose pricing: a minimum, a goal, a registration period, suggested ranges
 * and an optional price for afterwards. Everything is kept in the ticket form, and the money
 * fields share the type's selected currency. Inputs write to the form by their names, while adding
 * or removing a range replaces the whole priceRanges array.
 */
import { FigureTextField } from "@/kernel/form/FigureInput";
import { FieldRow } from "@/kit/form/Field";
import { DateField, FlagField } from "./fields";
import { AddRowButton, RowButton } from "./RowButton";
import { BLANK_PRICE_RANGE } from "./ticket-values";
import { useTicketFields } from "./useTicketFields";

/** Buyers choose what they pay. */
export function SlidingScaleFields() {
  const { t, values, change } = useTicketFields();
  // Ranges have no ids, so rows are keyed by index and their inputs are bound by path, such as
  // priceRanges.0.from. Removing row 0 moves row 1's values to that path.
  const { priceRanges, selectedCurrency: currency } = values;
  // Turning the scale off resets the ranges to a single blank one; turning it on leaves them
  // alone. The remove button needs more than one range, so the last row can't be removed. New rows
  // all hold the same BLANK_PRICE_RANGE object, which must therefore never be changed in place.
  return (
    <FlagField
      name="flagSlidingScale"
      label={t("tickets.enableSlidingScale")}
      description={t("tickets.slidingScaleDescription")}
      onChange={(isOn) => change({ flagSlidingScale: isOn, ...(!isOn && { priceRanges: [BLANK_PRICE_RANGE] }) })}
    >
      <FieldRow>
        <FigureTextField name="minPrice" label={t("tickets.minimumPrice")} currency={currency} required />
        <FigureTextField name="fundraisingGoal" label={t("tickets.fundraisingGoal")} currency={currency} />
        <DateField name="slidingScaleStartDate" label={t("tickets.registrationStart")} />
        <DateField isEnd name="slidingScaleEndDate" label={t("tickets.registrationEnd")} />
      </FieldRow>
      <fieldset className="tw:flex tw:min-w-0 tw:flex-col tw:gap-3">
        <legend className="tw:mb-2 tw:text-sm tw:text-ink-soft">{t("tickets.priceRanges")}</legend>
        {priceRanges.map((_, index) => (
          <div key={index} className="tw:flex tw:items-start tw:gap-2 tw:sm:gap-4">
            {(["from", "to"] as const).map((end) => (
              <FigureTextField
                key={end}
                name={`priceRanges.${index}.${end}`}
                label={t(`common:${end}`)}
                currency={currency}
                className="tw:flex-1"
              />
            ))}
            {priceRanges.length > 1 && (
              <RowButton
                icon="trash"
                label={t("tickets.removeRange")}
                isBesideFields
                onClick={() => change({ priceRanges: priceRanges.toSpliced(index, 1) })}
              />
            )}
          </div>
        ))}
        <AddRowButton onClick={() => change({ priceRanges: [...priceRanges, BLANK_PRICE_RANGE] })}>
          {t("tickets.addNewRange")}
        </AddRowButton>
      </fieldset>
      <FlagField name="flagAvailableAfterRegistration" label={t("tickets.availableAfterRegistrationPeriod")}>
        <FieldRow>
          <FigureTextField
            name="finalPrice"
            label={t("tickets.priceAfterRegistrationPeriod")}
            currency={currency}
            required
          />
        </FieldRow>
      </FlagField>
    </FlagField>
  );
}
