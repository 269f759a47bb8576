import { useTranslation } from "react-i18next";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { FieldRow } from "@/kit/form/Field";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { eventTypeOptions } from "../event-types";
import { chosenKeys, type DateValues } from "../form/field-rules";
import { DateField, SelectField } from "../form/fields";
import { useIsVlDomain } from "../form/form-config";
import { useLastDates } from "../form/useLastDate";
import { EventVenue } from "../form/venue/EventVenue";
import { lastsSeveralDays } from "../form/wall-clock";
import { chooseStart } from "../wizard/basics/event-times";
import { EventNameField } from "../wizard/basics/EventNameField";
import { withEntry } from "../wizard/rows/rows";
import { RailItem, StepRail } from "../wizard/StepRail";
import { findEventTemplate } from "../wizard/templates/catalogue";
import { followLength } from "../wizard/templates/template-values";
import { currencyCodeOf, type EventWizardValues } from "../wizard/wizard-values";

/** The wizard's first questions, and its tickets in short. */
export function GuestFields() {
  const { t } = useTranslation("events");
  const { values, set, patch } = useForm<EventWizardValues>();
  const isVlDomain = useIsVlDomain();
  const earlier = { ...values, ...useLastDates(values) };
  const placeholder = t("newEvent.selectDateTime");

  function changeDates(dates: Partial<DateValues>) {
    const next = { ...values, ...dates };
    const tickets = next.tickets.map((row) => withEntry(row, lastsSeveralDays(next)));
    const template = findEventTemplate(values.createdFrom?.templateId ?? "");
    patch({ ...dates, tickets, ...followLength({ ...next, tickets }, t, template) });
  }

  return (
    <StepRail>
      <RailItem label={t("wizard.basics.name")} anchor="guest-start-form">
        <EventNameField />
      </RailItem>
      <RailItem label={t("wizard.basics.when")} hint={t("wizard.basics.whenHint")}>
        <FieldRow>
          <DateField
            isStart
            name="startDate"
            label={t("dates.startDate")}
            placeholder={placeholder}
            onChange={(chosen, isDayOnly) => changeDates(chooseStart(earlier, chosen, { isDayOnly, isVlDomain }))}
          />
          <DateField
            isEnd
            usualDay={values.startDate}
            name="endDate"
            label={t("dates.endDate")}
            placeholder={placeholder}
            onChange={(endDate) => changeDates({ endDate })}
          />
        </FieldRow>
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

function TicketRows({ currency }: { currency: string }) {
  const { t } = useTranslation("events", { keyPrefix: "guestStart.tickets" });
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
