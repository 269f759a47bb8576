/*
 * Adds or edits one booking in a dialog. A stored record is turned into form values, where an
 * amount of 0 becomes an empty field and a flag tells whether the balance is simply the rest of
 * the fee. On submit the values are turned back, cleaned and sent on together with what changed.
 * FeeSection keeps the balance in step while the fee or the deposit is typed, and the same
 * subtraction runs once more at saving. For a new booking, details of a past act can be merged
 * into the values.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { changesOf } from "@/kernel/form/form-values";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { useFormat } from "@/kernel/format/useFormat";
import { currencyOptions } from "@/kernel/places/currency-options";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { DateField, NumberField, PhoneField, SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { FormSection } from "@/kit/form/FormSection";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { ArtistBooking } from "../artists";
import { useContractStays } from "../useContractStays";
import { AccommodationChoice } from "./AccommodationChoice";
import { PARTICIPANT_KINDS, usualKind } from "./participant-kinds";
import { PastActsDialog } from "./PastActsDialog";
import { REQUIREMENT_LISTS } from "./requirement-lists";
import { RequirementItemList } from "./RequirementItemList";
import { useActs } from "./useActs";

interface BookingFormProps {
  /** None for a new one. */
  artist?: ArtistBooking;
  onClose: () => void;
}

/**
 * The type of the form values and both conversions are built from this list. An amount added here
 * becomes nullable in the form, empty for 0 and 0 again at saving, without further code.
 */
const AMOUNTS = ["performanceFeeAmount", "depositAmount", "balanceAmount"] as const;
type Amounts = (typeof AMOUNTS)[number];
/** An amount that isn't agreed yet has an empty field. */
type BookingValues = Omit<ArtistBooking, Amounts> &
  Record<Amounts, number | null> & {
    /** The balance is what the deposit leaves of the fee, also of a fee that a colleague has just changed. */
    isBalanceRest: boolean;
  };

/** What the deposit leaves of the fee, without the crumbs of a subtraction. */
const restOf = ({ performanceFeeAmount: fee, depositAmount: deposit }: Record<Amounts, number | null>) =>
  Number(Math.max((fee ?? 0) - (deposit ?? 0), 0).toFixed(3));

/**
 * Turns a stored booking into form values. A fee of 1000 with a deposit of 300 and a balance of
 * 700 sets the flag, and a balance of 650 does not. A balance of 0 leaves it off even if nothing
 * remains of the fee, since 0 stands for an empty field. The strict comparison relies on restOf
 * rounding to three decimals: 0.3 less 0.1 is 0.19999999999999998 in floating point but 0.2 after
 * rounding.
 */
const withoutZeros = (artist: ArtistBooking): BookingValues => ({
  ...artist,
  ...(Object.fromEntries(AMOUNTS.map((name) => [name, artist[name] || null])) as Record<Amounts, number | null>),
  isBalanceRest: artist.balanceAmount > 0 && artist.balanceAmount === restOf(artist),
});
/**
 * The way back from form values to a record. The flag is taken out because the record has no such
 * field, and an empty amount becomes 0. The amounts are spread last so that they replace the
 * nullable ones in values.
 */
function withAmounts({ isBalanceRest, ...values }: BookingValues): ArtistBooking {
  // The rest is worked out again here and not taken from the balance field. If the values arrive
  // with a fee of 1200, a deposit of 300 and a balance still at 700, the record gets 900. A
  // deposit above the fee gives 0, never a negative balance.
  const amounts = isBalanceRest ? { ...values, balanceAmount: restOf(values) } : values;
  return {
    ...values,
    ...(Object.fromEntries(AMOUNTS.map((name) => [name, amounts[name] ?? 0])) as Record<Amounts, number>),
  };
}

/**
 * Without an opened booking this is the form for a new one. The deposit check has three cases.
 * With the fee empty and none stored, a deposit of 500 passes. With a stored fee of 1000 that has
 * been emptied, the same deposit is refused, because the fee then counts as 0. With a fee of 400
 * typed in, 500 is refused as too high. Checking out on the day of checking in is allowed, and the
 * dates are compared only if both are given.
 */
export function BookingForm({ artist: opened, onClose }: BookingFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists" });
  const { t: ofEvent } = useTranslation("eventManagement");
  const { t: ofSchedule } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const format = useFormat();
  const event = useOpenEvent();
  const { participant, verticals } = useWorkspace();
  const { artists, setsOf, whenOf, whereOf } = useActs();
  // The second argument holds the starting values of a new booking: the workspace's usual kind,
  // the event's currency or GBP if it has none, and a party of one.
  const form = artists.formOf(opened, {
    participantKind: usualKind(verticals),
    performanceFeeCurrency: event.currency?.currency ?? "GBP",
    travelPartySize: 1,
  });
  // This is the booking as the form started, not what is being typed. The hints under the name and
  // the email compare the two, so they appear once the field differs from a value that was there
  // before.
  const artist = form.initialValues;
  const [isSearching, setSearching] = useState(false);
  const noun = format.inSentence(participant.singular);
  // Once a booking has a set, the form shows its time and place as text. The fields for date, set
  // time, venue and capacity are offered only while there is no set.
  const isScheduled = setsOf(artist).length > 0;

  return (
    <FormDialog
      initialValues={withoutZeros(artist)}
      valuesOf={(copy) => withoutZeros(form.valuesOf(copy))}
      undivided={[["accommodationId", "customAccommodation", "selfArrangedAccommodation"]]}
      size="lg"
      title={t(opened ? "edit" : "add", { participant: noun })}
      validate={({ checkInDate, checkOutDate, performanceFeeAmount: fee, depositAmount: deposit }) => ({
        // There may be a deposit before a fee is agreed, but none once the fee is waived.
        depositAmount:
          (fee !== null || artist.performanceFeeAmount > 0) && (deposit ?? 0) > (fee ?? 0)
            ? t("form.depositWrong")
            : undefined,
        checkOutDate: checkInDate && checkOutDate && checkOutDate < checkInDate ? t("form.datesWrong") : undefined,
      })}
      onSubmit={(values, { saved }) => {
        // Requirement rows whose item is blank or just spaces are dropped, so a row that was added
        // and never filled in is not saved. The rows that stay keep their text as typed.
        const lists = Object.fromEntries(
          REQUIREMENT_LISTS.map(({ field }) => [field, values[field].filter(({ item }) => item.trim())]),
        );
        // The order of the spreads matters: the filtered lists and the trimmed name must come
        // after the values to replace them.
        const next = { ...withAmounts(values), ...lists, name: values.name.trim() };
        // The saved values go through withAmounts too, so both sides of the comparison are
        // records. Otherwise an amount that was empty all along would be null on one side and 0 on
        // the other, and the flag would be on one side only.
        return form.onSubmit(next, { changes: changesOf(withAmounts(saved), next) });
      }}
      onClose={onClose}
    >
      {({ values, patch }) => (
        <>
          <TextField
            name="name"
            label={t("form.name", { participant: participant.singular })}
            required={t("form.nameRequired")}
            hint={!!artist.name && values.name !== artist.name && t("form.dealStays", { name: artist.name })}
            isFirst={!opened}
          />
          {!opened && (
            <Button size="sm" variant="tertiary" fitContent onClick={() => setSearching(true)}>
              {t("findPast")}
            </Button>
          )}
          <FieldRow>
            <TextField
              name="performanceType"
              label={t("form.performanceType")}
              placeholder={t("form.performanceTypePlaceholder")}
            />
            <SelectField
              name="participantKind"
              label={t("form.kind")}
              options={PARTICIPANT_KINDS.map((value) => ({ value, label: t(`kinds.${value}`) }))}
            />
          </FieldRow>
          {isScheduled ? (
            <Callout iconName="calendar-2">
              {t("form.scheduled", { when: whenOf(artist), where: whereOf(artist) || ofSchedule("unknownStage") })}
            </Callout>
          ) : (
            <>
              <FieldRow>
                <DateField name="date" label={t("form.date")} />
                <TextField name="setTime" label={t("form.setTime")} placeholder="21:30" />
              </FieldRow>
              <FieldRow>
                <TextField name="venue" label={t("form.venue")} />
                <FigureTextField
                  name="capacity"
                  label={t("form.capacity")}
                  placeholder={t("form.capacityPlaceholder")}
                />
              </FieldRow>
            </>
          )}

          <FeeSection artist={artist} />

          <FormSection title={t("form.travel")}>
            <FieldRow>
              <NumberField name="travelPartySize" label={t("form.party")} />
              <NumberField name="guestList" label={t("form.guestList")} />
            </FieldRow>
            <AccommodationChoice />
            <ToggleField
              name="selfArrangedAccommodation"
              label={t("form.selfArranged")}
              // The hotel's rooming list would keep a room for them.
              onChange={(isOwn) => isOwn && patch({ accommodationId: null })}
            />
            <FieldRow>
              <DateField name="checkInDate" label={t("form.checkIn")} />
              <DateField name="checkOutDate" label={t("form.checkOut")} />
            </FieldRow>
            <TextAreaField name="accommodationRequirements" label={t("form.stayWishes")} rows={2} />
            <TextAreaField name="flightRequirements" label={t("form.flights")} rows={2} />
            <TextAreaField name="groundTransportRequirements" label={t("form.ground")} rows={2} />
          </FormSection>

          <FormSection title={t("requirements.title")}>
            {REQUIREMENT_LISTS.map(({ kind, field }) => (
              <RequirementItemList
                key={kind}
                name={field}
                label={t(`requirements.${kind}`)}
                addLabel={t(`requirements.add.${kind}`)}
              />
            ))}
          </FormSection>

          <FormSection title={t("form.contact")}>
            <TextField name="primaryContactName" label={t("form.contactName")} />
            <FieldRow>
              <TextField
                name="primaryContactEmail"
                type="email"
                label={t("form.contactEmail")}
                hint={
                  !!artist.primaryContactEmail &&
                  values.primaryContactEmail !== artist.primaryContactEmail &&
                  ofEvent("oldPageLink", { email: artist.primaryContactEmail })
                }
              />
              <PhoneField name="primaryContactPhone" label={t("form.contactPhone")} />
            </FieldRow>
          </FormSection>

          <TextField name="billing" label={t("form.billing")} hint={t("form.billingHint")} />
          <TextAreaField name="specialClauses" label={t("form.specialClauses")} />
          <RecordPeople
            kind="talent_booking"
            id={artist.id}
            label={artist.name || t("thisAct")}
            version={artist.version}
          />
          {isSearching && (
            <PastActsDialog
              onChoose={(past) => {
                // The chosen details are merged over what is already typed, and fields that they
                // don't contain keep their values. The dialog doesn't close itself after a choice,
                // so the next line has to do it.
                patch(past);
                setSearching(false);
              }}
              onClose={() => setSearching(false)}
            />
          )}
        </>
      )}
    </FormDialog>
  );
}

/**
 * Takes the live values from the surrounding form through useForm, so it has to be rendered inside
 * FormDialog. The artist prop is the booking as it was opened and serves as the point of
 * comparison.
 */
function FeeSection({ artist }: { artist: ArtistBooking }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.form" });
  const { locale } = useFormat();
  const { values, patch } = useForm<BookingValues>();
  // Read from the live values, so all three money fields switch as soon as another currency is
  // picked, before anything is saved.
  const currency = values.performanceFeeCurrency;
  // The condition holds for a stored booking whose typed fee differs from the opened one. An empty
  // field counts as 0 here, so a booking without a fee doesn't meet it just by being opened.
  const contractStays = useContractStays(
    ({ talentBookingId }) => talentBookingId === artist.id,
    !!artist.id && (values.performanceFeeAmount ?? 0) !== artist.performanceFeeAmount,
  );
  /** A balance that was the rest of the fee stays so while the other two are typed. */
  function follow(change: Partial<BookingValues>) {
    // The values still hold the amounts from before this keystroke, so the change has to be laid
    // over them first. With a fee of 1000 and a deposit going from 300 to 400, the balance becomes
    // 600. Without the overlay it would stay at 700, one step behind.
    if (values.isBalanceRest) patch({ balanceAmount: restOf({ ...values, ...change }) });
  }
  // Typing a balance by hand decides anew whether it follows. With a fee of 1000 and a deposit of
  // 300, typing 650 stops it from following and typing 700 makes it follow again. For a booking
  // opened with a balance of 0 it never starts to follow, whatever is typed.
  return (
    <FormSection title={t("money")}>
      <FieldRow>
        <MoneyField
          name="performanceFeeAmount"
          label={t("fee")}
          hint={contractStays}
          currency={currency}
          inMajorUnits
          onChange={(performanceFeeAmount) => follow({ performanceFeeAmount })}
        />
        <SelectField
          name="performanceFeeCurrency"
          label={t("currency")}
          isSearchable
          options={currencyOptions(locale)}
        />
      </FieldRow>
      <FieldRow>
        <MoneyField
          name="depositAmount"
          label={t("deposit")}
          currency={currency}
          inMajorUnits
          onChange={(depositAmount) => follow({ depositAmount })}
        />
        <DateField name="depositDueDate" label={t("depositDue")} />
      </FieldRow>
      <FieldRow>
        <MoneyField
          name="balanceAmount"
          label={t("balance")}
          currency={currency}
          inMajorUnits
          onChange={(balance) => patch({ isBalanceRest: artist.balanceAmount > 0 && balance === restOf(values) })}
        />
        <DateField name="balanceDueDate" label={t("balanceDue")} />
      </FieldRow>
    </FormSection>
  );
}
