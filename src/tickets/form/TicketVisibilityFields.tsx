/*
 * Sets who sees a type and how much of it is held back from sale. The hiding choice is a radio
 * group whose options may bring an extra input, looked up by the option's value. The holds are one
 * array in the form: TicketHoldsField replaces it when a row is added or removed, while the inputs
 * of a row write to their entry through a path with its index.
 */
import { type ReactNode } from "react";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { useCountryOptions } from "@/kernel/places/useCountryOptions";
import { Button } from "@/kit/actions/Button";
import { Select } from "@/kit/select/Select";
import { TwRadioGroupField } from "@/kit/form/TwRadioGroupField";
import { TextField } from "@/kit/form/TextField";
import { Field, FieldRow } from "@/kit/form/Field";
import type { TicketKind } from "../ticket-type";
import { DateField, FieldGroup, FlagField } from "./fields";
import { RowButton } from "./RowButton";
import { BLANK_HOLD, HIDING_OPTIONS } from "./ticket-values";
import { useTicketFields } from "./useTicketFields";

/** Who sees the type, and what is kept off sale. */
export function TicketVisibilityFields({ kind }: { kind: TicketKind }) {
  const { t, values, change, typeLabel } = useTicketFields(kind);
  // The keys must match the values in HIDING_OPTIONS. An option without an entry here gets
  // undefined and so shows no extra input.
  const details: Record<string, ReactNode> = {
    on_date: (
      <FieldRow>
        <DateField name="hidingOptionDate" label={t("tickets.dateAndTime")} required />
      </FieldRow>
    ),
    user_location: <CountriesField />,
  };
  // displayHidingDates is looked up from the chosen option, so that it can't disagree with
  // hidingOption, and the countries go back to null with each choice. The optional date for hiding
  // stands outside the flag and is offered just while the type isn't hidden, as a hidden type has
  // nothing left to hide.
  return (
    <FieldGroup title={t("tickets.groups.visibility")}>
      <FlagField name="active" label={t("tickets.enabled")} description={t("tickets.enabledSubText", { typeLabel })} />
      <FlagField name="flagHidden" label={t("tickets.hidden")}>
        <TwRadioGroupField
          label={t("tickets.thisTicketTypeShouldBeUnhidden", { typeLabel })}
          value={values.hidingOption}
          groups={HIDING_OPTIONS.map(({ value }) => ({
            value,
            label: t(`tickets.hidingOptions.${value}`, { typeLabel }),
            component: details[value],
          }))}
          onChange={(hidingOption) =>
            change({
              hidingOption,
              displayHidingDates: HIDING_OPTIONS.some((one) => one.value === hidingOption && one.displayHidingDates),
              hideUnhideLocation: null,
            })
          }
        />
      </FlagField>
      {!values.flagHidden && (
        <FieldRow>
          <DateField name="hideUnhideDate" label={t("tickets.hideTypeOnOptional", { typeLabel })} />
        </FieldRow>
      )}
      <TicketHoldsField kind={kind} />
    </FieldGroup>
  );
}

/**
 * The form stores country codes, and the select gets the matching options. A code that the list
 * lacks is shown as itself: onChange writes back what the select holds, so a code left out of its
 * value would be lost as soon as another country is added.
 */
function CountriesField() {
  const { t } = useTicketFields();
  const countries = useCountryOptions();
  return (
    <Field<string[] | null> name="hideUnhideLocation" label={t("tickets.addCountries")} required>
      {({ id, value, set }) => (
        <Select
          id={id}
          isMulti
          isSearchable
          options={countries}
          placeholder={t("tickets.selectCountries")}
          value={value?.map((code) => countries.find((one) => one.value === code) ?? { value: code, label: code })}
          onChange={(chosen) => set(chosen.map((country) => country.value))}
        />
      )}
    </Field>
  );
}

/**
 * A hold with an id is already saved, so its text and quantity are locked and it can just be
 * removed. One with a bulkInvoiceId can't be removed either, and a single such hold is enough to
 * lock the switch for the whole section.
 */
function TicketHoldsField({ kind }: { kind: TicketKind }) {
  const { t, values, change } = useTicketFields();
  // Turning the switch either way replaces the list with one blank row, so there is something to
  // fill in when the section opens. The trash button is missing when one row is left, which makes
  // the switch the way to drop the last hold. Rows without an id are keyed by their position.
  const holds = values.ticketHolds;
  return (
    <FlagField
      name="holdTicketsEnabled"
      label={t("tickets.holdTypes")}
      description={t("tickets.holdsDescription")}
      disabled={holds.some(({ bulkInvoiceId }) => bulkInvoiceId)}
      onChange={(isOn) => change({ holdTicketsEnabled: isOn, ticketHolds: [BLANK_HOLD] })}
    >
      {holds.map((hold, index) => (
        <div key={hold.id ?? `new ${index}`} className="tw:flex tw:items-start tw:gap-2 tw:sm:gap-4">
          <TextField
            name={`ticketHolds.${index}.description`}
            label={t("tickets.holdFor")}
            placeholder={t("tickets.holdForPlaceholder")}
            hint={hold.id && !hold.bulkInvoiceId ? t("tickets.savedHoldHint") : undefined}
            disabled={!!hold.id}
            className="tw:flex-1"
            required
          />
          <FigureTextField
            name={`ticketHolds.${index}.quantity`}
            label={t(kind === "table" ? "tickets.quantityOfTables" : "tickets.quantityOfTickets")}
            hint={hold.sales ? t("tickets.soldOfHold", { sold: hold.sales }) : undefined}
            placeholder="10"
            disabled={!!hold.id}
            className="tw:flex-1"
            required
          />
          {holds.length > 1 && (
            <RowButton
              icon="trash"
              label={t(hold.bulkInvoiceId ? "tickets.removeHoldCancelInvoice" : "tickets.removeHold")}
              disabled={!!hold.bulkInvoiceId}
              isBesideFields
              onClick={() => change({ ticketHolds: holds.toSpliced(index, 1) })}
            />
          )}
        </div>
      ))}
      <Button variant="tertiary" size="sm" fitContent onClick={() => change({ ticketHolds: [...holds, BLANK_HOLD] })}>
        {t("tickets.addHold")}
      </Button>
    </FlagField>
  );
}
