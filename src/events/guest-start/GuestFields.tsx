/*
 * Asks a guest for the event's name, dates, type, venue and tickets, reusing the wizard's own
 * fields. The fields share the surrounding form's values, so this code must be rendered inside
 * such a form. Dates also receive the template that the event was created from, and the ticket
 * rows receive the currency derived from the current values.
 */
import { useTranslation } from "react-i18next";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { FieldRow } from "@/kit/form/Field";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { eventTypeOptions } from "../event-types";
import { chosenKeys } from "../form/field-rules";
import { SelectField } from "../form/fields";
import { EventVenue } from "../form/venue/EventVenue";
import { EventNameField } from "../wizard/basics/EventNameField";
import { WizardDates } from "../wizard/basics/WizardDates";
import { RailItem, StepRail } from "../wizard/StepRail";
import { findEventTemplate } from "../wizard/templates/catalogue";
import { currencyCodeOf, type EventWizardValues } from "../wizard/wizard-values";

/** The wizard's first questions, and its tickets in short. */
export function GuestFields() {
  const { t } = useTranslation("events");
  // The event type is stored as an object of chosen keys, while the select shows just the first of
  // them. Choosing another replaces the whole object: `{ a: true, b: true }` becomes `{ c: true
  // }`. Without `createdFrom` the template lookup gets an empty ID.
  const { values, set } = useForm<EventWizardValues>();
  return (
    <StepRail>
      <RailItem label={t("wizard.basics.name")} anchor="guest-start-form">
        <EventNameField />
      </RailItem>
      <RailItem label={t("wizard.basics.when")} hint={t("wizard.basics.whenHint")}>
        <WizardDates rows={values} template={findEventTemplate(values.createdFrom?.templateId ?? "")} />
      </RailItem>
      <RailItem label={t("wizard.basics.what")}>
        <FieldRow>
          <SelectField
            name="eventType"
            label={t("eventForm.eventType")}
            options={eventTypeOptions(t)}
            value={chosenKeys(values.eventType)[0] ?? ""}
            isSearchable
            onChange={(type) => set("eventType", { [type]: true })}
          />
        </FieldRow>
      </RailItem>
      <RailItem label={t("wizard.basics.where")}>
        <EventVenue isSketch />
      </RailItem>
      <RailItem label={t("guestStart.tickets.title")} hint={t("guestStart.tickets.hint")}>
        <TicketRows currency={currencyCodeOf(values)} />
      </RailItem>
    </StepRail>
  );
}

/**
 * Edits the list stored under `tickets`, with three required fields in each row. `RowsField`
 * supplies `at`, the path of a row, and the field names are built on it, so they must match the
 * keys of `newRow`.
 */
function TicketRows({ currency }: { currency: string }) {
  const { t } = useTranslation("events", { keyPrefix: "guestStart.tickets" });
  // Price and quantity start as empty text rather than 0, so a new row doesn't pass for a free
  // ticket or one with no places. The currency goes to the price alone, for its label and its
  // input.
  return (
    <RowsField name="tickets" newRow={{ displayName: "", faceValue: "", maxInventory: "" }} addLabel={t("add")}>
      {(at) => (
        <>
          <TextField name={`${at}.displayName`} label={t("name")} required />
          <FigureTextField name={`${at}.faceValue`} label={t("price", { currency })} currency={currency} required />
          <FigureTextField name={`${at}.maxInventory`} label={t("quantity")} required />
        </>
      )}
    </RowsField>
  );
}
