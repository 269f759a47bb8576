/*
 * Lays out the event's dates, sales period, door times, time zone and reminder, and adds hints
 * where a new date has effects elsewhere. The saved event supplies the old dates and the form the
 * current ones; the hints come from comparing or merging the two. Events in person get the door
 * times, online events the currency and the reminder instead.
 */
import { useTranslation } from "react-i18next";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { FormControlLabel } from "@/kit/form/FormControlLabel";
import { Icon } from "@/kit/icons/Icon";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { TwRadioGroupField } from "@/kit/form/TwRadioGroupField";
import { FieldRow } from "@/kit/form/Field";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { EntryOnceNotice } from "../../EntryOnceNotice";
import { EventDateFields } from "../../form/EventDateFields";
import { DateField } from "../../form/fields";
import { useEventFields } from "../../form/useEventFields";
import { toFormClock } from "../../form/wall-clock";
import { CurrencyField, TimezoneField } from "../../form/zone-and-currency";
import { useSalesEndHint } from "../../useSalesEndHint";
import { useSalesStartHint } from "../../useSalesStartHint";
import type { DetailsValues } from "../details-values";
import { FormCard } from "./FormCard";

export function TimesCard() {
  const { t } = useTranslation("events");
  // Whatever isn't named here ends up in "saved" and so reaches the sales end hint. Taking another
  // field out by name also takes it away from that hint.
  const { isOnlineEvent, isPlxEvent, flagFundsRemitted, hasSales, ...saved } = useOpenEvent();
  const { values } = useEventFields<DetailsValues>();
  const salesStartHint = useSalesStartHint(values.salesStartDate, saved.salesStartDate);
  // The form's values come last and win over saved ones of the same name, so the hint follows
  // edits before they are saved. The saved event fills in what the form doesn't hold.
  const salesEndHint = useSalesEndHint(values.salesEndDate, { ...saved, ...values });
  // Both sides go through toFormClock, so that two spellings of the same time don't count as a
  // move. A start moved from 20:00 to 21:00 does count, but a date that was just filled in or
  // cleared doesn't, since both values must be there.
  const isMoved = (["startDate", "endDate"] as const).some(
    (name) => !!saved[name] && !!values[name] && toFormClock(values[name]) !== toFormClock(saved[name]),
  );
  return (
    <FormCard name="times" data-walkthrough="event-edit-times">
      <EventDateFields
        isFundsRemitted={flagFundsRemitted}
        isPlxEvent={isPlxEvent}
        labels={isOnlineEvent ? [t("onlineEventForm.eventStartDate"), t("onlineEventForm.eventEndDate")] : undefined}
      />
      {isMoved && <output className="tw:text-sm tw:text-caution">{t("dates.otherDatesStay")}</output>}
      <EntryOnceNotice />
      <FieldRow>
        <DateField name="salesStartDate" label={t("dates.salesStartDate")} hint={salesStartHint} />
        <DateField
          isEnd
          wholeEnd={values.endDate}
          name="salesEndDate"
          label={t(isOnlineEvent ? "onlineEventForm.ticketSalesEndDate" : "dates.salesEndDate")}
          hint={salesEndHint}
          required
        />
        {!isOnlineEvent && <DoorTimeField name="checkInStart" />}
        {!isOnlineEvent && <DoorTimeField name="checkInEnd" />}
        <TimezoneField />
        {isOnlineEvent && <CurrencyField disabled={hasSales} />}
      </FieldRow>
      {isOnlineEvent && <ReminderFields />}
    </FormCard>
  );
}

/**
 * Each text is also the stem of two more translation keys, ending in "Optional" and "Info", so a
 * new entry needs all three.
 */
const DOOR_TIMES = {
  checkInStart: { text: "eventForm.doorsOpenTime", other: "checkInEnd" },
  checkInEnd: { text: "eventForm.lastEntryTime", other: "checkInStart" },
} as const;

/** The two door times are optional, but only together. */
function DoorTimeField({ name }: { name: keyof typeof DOOR_TIMES }) {
  const { t } = useTranslation("events");
  const { checkInStart: saved } = useOpenEvent();
  const { values, updateField } = useEventFields<DetailsValues>();
  const { text, other } = DOOR_TIMES[name];
  // Only the opening time gets this hint, and only when the event was saved with one.
  const isMoved = name === "checkInStart" && !!saved && toFormClock(values[name]) !== toFormClock(saved);
  // Looks at the other field, not at its own. With a last entry of 23:00 and no opening time, the
  // opening time is marked as required while the last entry still reads as optional. Once both are
  // set, both are marked.
  const isRequired = !!values[other];
  const label = t(isRequired ? text : `${text}Optional`);
  // The last entry is treated as an end and gets the event's end date, while the opening time gets
  // the start date as its usual time. The info button needs its type, because a plain button
  // inside a form would submit it.
  return (
    <DateField
      name={name}
      hint={isMoved ? t("dates.doorsStay") : undefined}
      {...(name === "checkInEnd" ? { isEnd: true, wholeEnd: values.endDate } : { usualTime: values.startDate })}
      onChange={(chosen) => updateField(name, chosen)}
      label={
        <>
          <FormControlLabel htmlFor={name} required={isRequired}>
            {label}
          </FormControlLabel>
          <OverlayTrigger tooltip={t(`${text}Info`)} placement="top">
            <button
              type="button"
              aria-label={t("eventForm.infoAriaLabel", { label })}
              className="tw:ml-1.5 tw:flex tw:rounded-full tw:text-ink-faint"
            >
              <Icon name="info" size={14} />
            </button>
          </OverlayTrigger>
        </>
      }
    />
  );
}

/**
 * Choosing an option writes only the "reminder" field. A date or a number of minutes entered
 * before isn't cleared here, so it is still there when the user switches back.
 */
function ReminderFields() {
  const { t } = useTranslation("events", { keyPrefix: "onlineEventForm" });
  const { values, updateField } = useEventFields<DetailsValues>();
  return (
    <TwRadioGroupField
      label={t("reminderEmails")}
      value={values.reminder}
      onChange={(reminder) => updateField("reminder", reminder)}
      classNames={{ component: "tw:max-w-sm" }}
      groups={[
        { value: "none", label: t("noReminder") },
        {
          value: "onDate",
          label: t("onDate"),
          component: (
            <DateField
              usualTime="10:00"
              name="reminderEmailDate"
              label={t("reminderDate")}
              hint={t("reminderEmailHint")}
            />
          ),
        },
        {
          value: "minutesBefore",
          label: t("minutesBefore"),
          component: <FigureTextField name="reminderEmailMinutes" aria-label={t("minutesBefore")} />,
        },
      ]}
    />
  );
}
