/*
 * Shows the dialog in which a hotel block is added or changed. Its fields work on a draft that
 * blockDraft fills from the block or from defaults, and save sends either a whole new body or just
 * the fields that differ. Hotel or room type, nights and room counts are asked for a new block
 * alone, by WhichRooms, and an edit never sends them. The audience in the draft decides which
 * place is asked for, whether a rate is required and how the release date is labelled.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Link } from "react-router";
import { newRequestKey } from "@/kernel/api/request-key";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { inCurrency } from "@/kernel/format/minor-units";
import { currencyOptions } from "@/kernel/places/currency-options";
import { FieldRow } from "@/kit/form/Field";
import { DateField, PhoneField, RadioField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { isValidEmail } from "@/kit/values/email-address";
import { useCollection } from "@/workspace/useCollection";
import { accommodations } from "../../accommodations";
import { basePath, propertiesQuery, roomTypesQuery } from "../inventory/accommodation";
import { blockDraft, changesBetween, MOST_NIGHTS, newBlockBody, nightsFrom, type BlockDraft } from "./block-draft";
import { isForBuyers, type HotelBlock, type useHotelBlockActions } from "./hotel-blocks";
import { RoomsPerNightInput } from "./RoomsPerNightInput";
import { useHotelBlockFormat } from "./useHotelBlockFormat";

interface BlockFormProps {
  /** None for a new one. */
  block?: HotelBlock;
  /**
   * Made once by the panel, which hands the same set to the drawer.
   */
  actions: ReturnType<typeof useHotelBlockActions>;
  onClose: () => void;
}

export function BlockForm({ block, actions, onClose }: BlockFormProps) {
  const { t, format } = useHotelBlockFormat();
  const event = useOpenEvent();
  // Passed as a function, so React makes one key when the form mounts and keeps it through
  // re-renders. A save repeated after a lost answer then carries the same key; with a key made per
  // save, the rooms could be held twice.
  const [key] = useState(newRequestKey);
  const { id, version } = block ?? {};
  // The event's currency is a fallback: a block with a rate keeps that rate's currency, so a EUR
  // block in a GBP event opens in EUR. The id and version travel with the draft but are not among
  // the fields that changesBetween compares.
  const initialValues = { ...blockDraft(block, event.currency?.currency ?? "GBP"), id, version };

  // The version is optional because a new block has none; `saved` holds the values that an edit is
  // compared with.
  async function save(draft: BlockDraft & { version?: number }, { saved }: { saved: BlockDraft }) {
    if (!block) return actions.create({ input: newBlockBody(draft), key });
    // Both sides are trimmed first, so a label that goes from empty to two spaces is null on each
    // and counts as no change.
    const changes = changesBetween(saved, draft);
    // The draft's version goes before the block's own, because update sends it as the expected
    // version.
    const known = { ...block, version: draft.version ?? block.version };
    // With nothing changed, no request is made and the result is undefined.
    return Object.keys(changes).length ? actions.update({ block: known, changes }) : undefined;
  }

  return (
    <FormDialog title={t(block ? "form.editTitle" : "form.addTitle")} {...{ initialValues, onClose }} onSubmit={save}>
      {({ values, patch }) => {
        // Read from the live values, so switching the audience of a new block changes the rate's
        // rule and the date's label at once. An existing block shows no audience field and keeps
        // the one it has.
        const forBuyers = isForBuyers(values);
        return (
          <>
            {!block && <WhichRooms values={values} />}
            <TextField name="label" label={t("form.label")} />
            <FieldRow>
              <MoneyField
                name="rate"
                label={t("form.rate")}
                currency={values.currency}
                required={forBuyers && t("form.rateRequired")}
              />
              <SelectField
                name="currency"
                label={t("form.currency")}
                isSearchable
                options={currencyOptions(format.locale)}
                required
                onChange={(currency) => patch({ currency, rate: inCurrency(values.rate, values.currency, currency) })}
              />
            </FieldRow>
            <FieldRow>
              <TextField name="rateNote" label={t("form.rateNote")} hint={t("form.rateNoteHint")} />
              <DateField name="releaseDate" label={t(forBuyers ? "form.bookBy" : "form.releaseDate")} />
            </FieldRow>
            <TextField name="contactName" label={t("form.contactName")} />
            <FieldRow>
              <TextField
                name="contactEmail"
                type="email"
                label={t("form.contactEmail")}
                check={(email) => !isValidEmail(email.trim()) && t("errors.codes.email_invalid")}
              />
              <PhoneField
                name="contactPhone"
                label={t("form.contactPhone")}
                check={(phone) => phone.replace(/\D/g, "").length < 7 && t("errors.codes.phone_invalid")}
              />
            </FieldRow>
            <TextAreaField name="notes" label={t("form.notes")} />
          </>
        );
      }}
    </FormDialog>
  );
}

/** What a new block holds: where, for whom, and on which nights. */
function WhichRooms({ values }: { values: BlockDraft }) {
  const { t } = useHotelBlockFormat();
  const { id: eventId } = useOpenEvent();
  const places = useCollection(accommodations).rows;
  // Empty lists stand in until the queries answer. Room types are offered property by property, so
  // options need both lists, and a room type whose property is not among them is left out.
  const properties = useQuery(propertiesQuery(eventId)).data ?? [];
  const roomTypes = useQuery(roomTypesQuery(eventId)).data ?? [];
  // The last night is checked through nightsFrom, which gives an empty list for a run it refuses:
  // 2027-06-01 to 2027-07-31 is 61 nights, above the limit of 60, so the message shows. An empty
  // last night means one night, and without a first night this check stays quiet.
  const { firstNight, lastNight } = values;
  return (
    <>
      <RadioField
        name="audience"
        label={t("form.audience")}
        options={[
          { value: "team", label: t("groups.own") },
          { value: "attendees", label: t("groups.attendees") },
        ]}
      />
      {isForBuyers(values) ? (
        <SelectField
          key="room"
          name="roomTypeId"
          label={t("form.roomType")}
          hint={
            !roomTypes.length && (
              <Link className="tw:link" to={`/${basePath(eventId)}/room-types`}>
                {t("form.noRoomTypes")}
              </Link>
            )
          }
          options={properties.flatMap((property) =>
            roomTypes
              .filter(({ propertyId }) => propertyId === property.id)
              .map(({ id, name }) => ({
                value: id,
                label: t("card.nameWithLabel", { hotel: property.name, label: name }),
              })),
          )}
          required
        />
      ) : (
        <SelectField
          key="hotel"
          name="accommodationId"
          label={t("form.hotel")}
          hint={!places.length && t("form.noHotels")}
          options={places.map(({ id, name }) => ({ value: id, label: name }))}
          required
        />
      )}
      <FieldRow>
        <DateField name="firstNight" label={t("form.firstNight")} required />
        <DateField
          name="lastNight"
          label={t("form.lastNight")}
          check={(last) =>
            !!firstNight &&
            !nightsFrom(firstNight, last).length &&
            t("errors.codes.nights_invalid", { count: MOST_NIGHTS })
          }
        />
      </FieldRow>
      <RoomsPerNightInput nights={nightsFrom(firstNight, lastNight)} />
    </>
  );
}
