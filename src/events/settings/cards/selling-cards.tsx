// When and how the event sells.
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { EventField } from "@/kernel/pickers/EventPicker";
import { Button } from "@/kit/actions/Button";
import { Field, FieldRow } from "@/kit/form/Field";
import { DateField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { RangeSlider } from "@/kit/inputs/RangeSlider";
import { sentences } from "@/kit/values/sentences";
import { AdditionalCurrenciesField } from "../../form/AdditionalCurrenciesField";
import { useSalesEndHint } from "../../useSalesEndHint";
import { useSalesStartHint } from "../../useSalesStartHint";
import { gradeNameOf, type Settings } from "../settings-values";
import { SettingsCard } from "./SettingsCard";

/**
 * `event` is the event as loaded and `values` is what the form holds now, unsaved edits included.
 * The cards below rely on the same difference.
 */
export function OptionsCard() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  const { values } = useForm<Settings>();
  // Both hints are worked out from the form's date together with the loaded event, so they can
  // change during editing. The start hint may be absent, and the general subtitle then takes its
  // place; the end hint has no such fallback.
  const salesStartHint = useSalesStartHint(values.salesStartDate, event.salesStartDate);
  const salesEndHint = useSalesEndHint(values.salesEndDate, event);
  // Settings that matter only with another one are nested in its toggle, such as payment approval
  // within order approval. The event picker is given the owner's brand and filters out this event,
  // so that it can't be chosen as its own successor. An event may have no currency yet, hence the
  // optional access for the main one.
  return (
    <SettingsCard title={t("eventSettings.options")} icon="settings" data-walkthrough="event-settings-options">
      <FieldRow>
        <DateField
          name="salesStartDate"
          label={t("tickets.salesStart")}
          hint={salesStartHint ?? t("ticketOptions.salesSubtitle")}
          withTime
        />
        <DateField
          name="salesEndDate"
          label={t("tickets.salesEnd")}
          hint={salesEndHint}
          withTime
          isEnd
          wholeEnd={event.endDate}
        />
      </FieldRow>
      <ToggleField name="flagRefunds" label={t("eventSettings.refunds")} hint={t("eventSettings.refundsHint")} />
      <ToggleField name="flagCarer" label={t("eventSettings.carer")} />
      <ToggleField
        name="flagRequireOrderApproval"
        label={t("eventSettings.orderApproval")}
        hint={t("eventSettings.orderApprovalHint")}
      >
        <ToggleField
          name="flagRequirePaymentApproval"
          label={t("eventSettings.paymentApproval")}
          hint={t("eventSettings.paymentApprovalHint")}
        />
      </ToggleField>
      <ToggleField
        name="flagAdditionalCurrencies"
        label={t("eventSettings.currencies")}
        hint={t("eventSettings.currenciesHint")}
      >
        <AdditionalCurrenciesField mainCurrency={event.currency?.currency} />
      </ToggleField>
      <ToggleField
        name="flagSupersededByEvent"
        label={t("eventSettings.superseded")}
        hint={t("eventSettings.supersededHint")}
        data-walkthrough="event-settings-superseded-event"
      >
        <EventField
          name="supersededByEventId"
          label={t("eventSettings.supersededBy")}
          placeholder={t("eventSettings.supersededByEventPickerPlaceholder")}
          brandId={event.owner.id}
          filter={({ value }) => value !== event.id}
          findsById
          isClearable
        />
      </ToggleField>
    </SettingsCard>
  );
}

/**
 * The toggle follows the form, but the link to the seat map follows the loaded event. Switching
 * the map on therefore shows no link until the change is saved and the event is loaded again.
 */
export function SeatsCard() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  // Holds only when the map is being switched on after sales began: on in the form, off in the
  // loaded event, and with sales. If the event already had a map, or has sold nothing, the extra
  // sentence is left out of the hint.
  const isLate = useForm<Settings>().values.flagSeatMapAllowed && !event.flagSeatMapAllowed && event.hasSales;
  const seatMapHint = sentences(t("eventSettings.seatMapHint"), isLate && t("ticket.seatMap.soldBefore"));
  return (
    <SettingsCard title={t("eventSettings.seats")} icon="all" data-walkthrough="event-settings-seats">
      <ToggleField name="flagSeatMapAllowed" label={t("eventSettings.seatMap")} hint={seatMapHint}>
        {event.flagSeatMapAllowed && (
          <Link className="tw:link tw:self-start tw:text-sm" to={`/event/${event.id}/seating`}>
            {t("eventSettings.openSeatMap")}
          </Link>
        )}
      </ToggleField>
      <ToggleField
        name="flagTimeSlotsEnabled"
        label={t("eventSettings.timeSlots")}
        hint={t("eventSettings.timeSlotsHint")}
      />
    </SettingsCard>
  );
}

/** How a partner's site lists the event. */
export function ListingCard() {
  const { t } = useTranslation("events");
  // Taken from the form, so the label follows the slider before anything is saved.
  const { eventGrade } = useForm<Settings>().values;
  // `gradeNameOf` gives a translation key, looked up in the `common` namespace. For a grade of 150
  // the label ends with that name and "(150)", while the slider's spoken value is "150, " and the
  // name.
  const grade = t(`common:${gradeNameOf(eventGrade)}`);
  // `Field` lends the slider its value and setter, which makes the slider an ordinary field of the
  // form. Its upper bound is 299.
  return (
    <SettingsCard title={t("eventSettings.listing")} icon="star">
      <Field<number> name="eventGrade" label={<>{`${t("common:eventGrade")} ${grade} (${eventGrade})`}</>}>
        {({ value, set }) => (
          <RangeSlider
            value={value}
            max={299}
            ariaLabel={t("common:eventGrade")}
            ariaValueText={`${value}, ${grade}`}
            onChange={set}
          />
        )}
      </Field>
      <ToggleField name="flagPrivate" label={t("eventSettings.private")} hint={t("eventSettings.privateHint")} />
      <ToggleField name="flagVlRsvp" label={t("eventSettings.rsvp")} hint={t("eventSettings.rsvpHint")} />
      <TextField name="accessSubGroup" label={t("eventSettings.subGroup")} hint={t("eventSettings.subGroupHint")} />
    </SettingsCard>
  );
}

/**
 * Has a header and no fields, so it adds nothing to what the form saves. Its button leads to the
 * event's own NFT page, and the key prefix makes `t("title")` read `nft.title`.
 */
export function NftTicketsCard() {
  const { t } = useTranslation("events", { keyPrefix: "nft" });
  const event = useOpenEvent();
  return (
    <SettingsCard
      title={t("title")}
      subtitle={t("subtitle")}
      icon="nft"
      rightAction={
        <Button as={Link} to={`/event/${event.id}/nft`} variant="tertiary" size="sm">
          {t("open")}
        </Button>
      }
    />
  );
}
