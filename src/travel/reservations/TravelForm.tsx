/*
 * Edits a new or an existing journey in one dialog. The collection supplies the form's state and
 * its submit, and save puts tidyJourney between the two. Choosing a traveller, a pickup time or a
 * driver patches the fields that depend on it, so ids, names, pickup status and phone number move
 * together. The journey as saved stays at hand beside the edited values, because the hints on the
 * driver's fields compare the two.
 */
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { artists as artistList } from "@/artists/artists";
import { useNoneYet } from "@/artists/useNoneYet";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { toldApart } from "@/kernel/pickers/told-apart";
import { notifySuccess } from "@/kernel/store/notices";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxField, DateField, NumberField, PhoneField, SelectField, TextAreaField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { crew as crewList } from "@/people/crew";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { labelled } from "@/kit/values/labelled";
import { useShareLinks } from "../share-links/share-links";
import { groundDayQuery } from "../transport/ground-day";
import { travelReservations, type PickupRecipient, type TravelPassenger } from "../travel-reservations";
import type { TravelReservation } from "../travel-reservations";
import { SegmentsField } from "./SegmentsField";
import { needsPickupTime, pickupStatusWith, tidyJourney, usualDays } from "./journeys";

/**
 * Both new and existing journeys come through here; the presence of journey picks the title, the
 * notice after saving and whether RecordPeople is shown.
 */
interface TravelFormProps {
  /** None for a new one. */
  journey?: TravelReservation;
  onClose: () => void;
}

/**
 * The row added for another passenger. Name starts as empty text and the optional details as null.
 * RowsField accepts a ready row as here, or a function that makes one, as the flights use.
 */
const NOBODY: TravelPassenger = {
  id: "",
  name: "",
  role: null,
  phone: null,
  email: null,
  nationality: null,
  passportCountry: null,
  passportExpiryDate: null,
  notes: null,
};
/**
 * The row added for another contact. Its phone starts as empty text, where a passenger's starts as
 * null.
 */
const NO_CONTACT: PickupRecipient = { id: "", name: "", role: null, phone: "", notes: null };

/** Somebody's journey: its flights, who is on it, their papers, and the pickup at its end. */
export function TravelForm({ journey, onClose }: TravelFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "travel" });
  const { eventId, participant } = useWorkspace();
  const event = usePlannedEvent();
  const artists = useCollection(artistList).rows;
  const noneYet = useNoneYet();
  const crew = useCollection(crewList).rows;
  // The result is spread into FormDialog, and its onSubmit is also called from save. The spread
  // has to come before the dialog's own onSubmit, or the form's version would win and the tidying
  // would be skipped.
  const form = useCollection(travelReservations).formOf(journey, { trackingEnabled: true });

  // The driver as saved, not as typed. Both driver hints measure the edited name against this, and
  // with no saved driver neither of them shows.
  const driver = journey?.pickupDriverName ?? "";
  // Starts as an empty list, so no link hint appears until the links have arrived.
  const { data: links = [] } = useShareLinks(eventId, { kind: "driver_day" }).links;
  // Asks for the day of the saved pickup, by the first ten characters of its timestamp, which hold
  // the date. Changing the pickup time in the form does not change which day's drivers are looked
  // up.
  const day = useQuery(groundDayQuery(eventId, journey?.pickupDueAt?.slice(0, 10) ?? ""));
  const drivers = day.data?.planner.drivers ?? [];
  // Needs an active link under exactly the saved driver's name. Once the name in the form differs,
  // the hint tells whose link exists.
  const hasLink = !!driver && links.some(({ driverName, isActive }) => isActive && driverName === driver);

  // Turns a whole group of translations into options: the key is the value stored, the text is the
  // label. A status can therefore be chosen only if it has a text, and the options follow the
  // order of the group. The cast is there because returnObjects yields an object where t is typed
  // otherwise.
  const choices = (group: string) =>
    Object.entries(t(group, { returnObjects: true }) as unknown as Record<string, string>).map(([value, label]) => ({
      value,
      label,
    }));
  // Has no entry for "external", so looking that type up gives undefined and travellerIs receives
  // no person.
  const peopleOf = { talent_booking: artists, crew } as Record<string, { id: string; name: string }[] | undefined>;
  // Sets both ids and the name in one go, so that nothing of the previous traveller lingers. Going
  // from an artist to crew clears talentBookingId, sets crewId to the first crew member and takes
  // over that name. Going to external clears both ids and empties the name, which is then typed by
  // hand.
  const travellerIs = (subjectType: string, person?: { id: string; name: string }) => ({
    talentBookingId: subjectType === "talent_booking" ? (person?.id ?? null) : null,
    crewId: subjectType === "crew" ? (person?.id ?? null) : null,
    travelerName: person?.name ?? "",
  });

  // Receives the complete values and, separately, the fields that were changed; form.onSubmit gets
  // the same pair after tidying.
  async function save(values: TravelReservation, { changes }: { changes: Partial<TravelReservation> }) {
    // The current time is passed in as an argument, so tidyJourney is given the moment of saving
    // and not that of opening the form.
    const tidied = tidyJourney(values, Date.now());
    // Only the names are taken from changes. The values are read again from the tidied journey, so
    // that the two arguments agree on them.
    const names = Object.keys(changes) as (keyof TravelReservation)[];
    // Awaited before the notice, so a save that is rejected never reports success. The rejection
    // passes on to whoever called save.
    await form.onSubmit(tidied, { changes: Object.fromEntries(names.map((name) => [name, tidied[name]])) });
    notifySuccess(t(journey ? "toasts.updated" : "toasts.added"));
  }

  // Parts start open where there is something to see: flights at once, the pickup unless its
  // status is "not_required", passengers if one is listed, and the papers if either passport or
  // visa status is something else than "not_required". With a passport status set and the visa
  // "not_required", the papers are open. Which traveller select is shown depends on subjectType;
  // an external traveller has none. Setting a pickup time recalculates the pickup status, while
  // clearing it leaves the status as it was.
  return (
    <FormDialog
      {...form}
      size="lg"
      title={t(journey ? "modal.editTitle" : "modal.addTitle")}
      submitLabel={t("actions.saveTravel")}
      undivided={[
        ["subjectType", "talentBookingId", "crewId", "travelerName"],
        ["flightNumber", "scheduledDepartureAt", "scheduledArrivalAt"],
      ]}
      onSubmit={save}
      onClose={onClose}
    >
      {({ values, patch }) => (
        <>
          <FieldRow>
            <SelectField
              name="subjectType"
              label={t("fields.travelerType")}
              options={[
                { value: "talent_booking", label: participant.singular },
                { value: "crew", label: t("subjectTypes.crew") },
                { value: "external", label: t("subjectTypes.external") },
              ]}
              onChange={(type) => patch(travellerIs(type, peopleOf[type]?.[0]))}
            />
            {values.subjectType === "talent_booking" && (
              <SelectField
                isSearchable
                name="talentBookingId"
                label={participant.singular}
                options={artists.map(({ id, name }) => ({ value: id, label: name }))}
                noOptionsMessage={noneYet("artists", artists)}
                onChange={(id) =>
                  patch(
                    travellerIs(
                      "talent_booking",
                      artists.find((each) => each.id === id),
                    ),
                  )
                }
              />
            )}
            {values.subjectType === "crew" && (
              <SelectField
                isSearchable
                name="crewId"
                label={t("fields.crewMember")}
                options={toldApart(crew.map(({ id, name, email, role }) => ({ value: id, label: name, email, role })))}
                onChange={(id) =>
                  patch(
                    travellerIs(
                      "crew",
                      crew.find((each) => each.id === id),
                    ),
                  )
                }
              />
            )}
          </FieldRow>
          <FieldRow>
            <TextField name="travelerName" label={t("fields.travelerName")} required />
            <NumberField name="travelerCount" label={t("fields.travelerCount")} min={1} />
          </FieldRow>
          <FieldRow>
            <TextField name="confirmationCode" label={t("fields.confirmationCode")} />
            <TextField name="bookingReference" label={t("fields.bookingReference")} />
          </FieldRow>
          <FieldRow>
            <SelectField name="status" label={t("fields.reservationStatus")} options={choices("status")} />
            <SelectField
              name="travelDirection"
              label={t("fields.direction")}
              hint={t("fields.directionHint")}
              options={choices("direction")}
            />
          </FieldRow>

          <Part title={t("flightSegments.title")} isOpen>
            <CheckboxField name="trackingEnabled" label={t("flightTracking")} />
            <SegmentsField statuses={choices("flightStatus")} planned={journey} />
          </Part>

          <Part title={t("pickupHandoff")} isOpen={values.pickupStatus !== "not_required"}>
            <FieldRow>
              <SelectField name="pickupStatus" label={t("fields.pickupStatus")} options={choices("pickupStatus")} />
              <DateField
                withTime
                {...usualDays(values, event).pickup}
                name="pickupDueAt"
                label={t("fields.pickupDue")}
                required={needsPickupTime(values)}
                onChange={(due) => due && patch({ pickupStatus: pickupStatusWith(values, values.pickupDriverName) })}
              />
              <TextField name="pickupLocation" label={t("fields.pickupLocation")} />
              <TextField name="pickupVehicle" label={t("fields.vehicle")} />
              <TextField
                name="pickupDriverName"
                label={t("fields.driverName")}
                onChange={(name) => {
                  // Typed spaces at either end are ignored, but otherwise the name must match the
                  // plan's exactly, capitals included. This runs as the field changes, so a
                  // half-typed name usually finds nobody.
                  const known = drivers.find((each) => each.name === name.trim());
                  // The status is worked out from the name just typed, since values still holds
                  // the one before. The phone is overwritten only when the driver found has a
                  // number; otherwise the old one stays. If that is still the saved driver's
                  // number under another name, the hint on the phone field says whose it is.
                  patch({
                    pickupStatus: pickupStatusWith(values, name),
                    ...(known?.phone && { pickupDriverPhone: known.phone }),
                  });
                }}
                hint={hasLink && values.pickupDriverName !== driver && t("fields.driverLinkOf", { name: driver })}
              />
              <PhoneField
                name="pickupDriverPhone"
                label={t("fields.driverPhone")}
                hint={
                  !!driver &&
                  !!journey?.pickupDriverPhone &&
                  values.pickupDriverName !== driver &&
                  values.pickupDriverPhone === journey.pickupDriverPhone &&
                  t("fields.driverPhoneOf", { name: driver })
                }
              />
              <SelectField
                name="driverDispatchStatus"
                label={t("fields.handoffNotification")}
                options={choices("driverDispatchStatus")}
              />
            </FieldRow>
            <TextAreaField name="pickupNotes" label={t("fields.pickupNotes")} />
            <RowsField
              name="pickupNotificationRecipients"
              label={t("additionalNotifications")}
              hint={t("contactHint")}
              newRow={NO_CONTACT}
              addLabel={t("actions.addContact")}
              removeLabel={(_, at) => labelled(t("actions.remove"), t("contact.heading", { number: at + 1 }))}
            >
              {(at) => (
                <FieldRow>
                  <TextField name={`${at}.name`} label={t("fields.name")} />
                  <PhoneField name={`${at}.phone`} label={t("fields.phone")} />
                  <TextField name={`${at}.role`} label={t("fields.role")} />
                  <TextField name={`${at}.notes`} label={t("fields.notes")} />
                </FieldRow>
              )}
            </RowsField>
          </Part>

          <Part title={t("passengers")} isOpen={values.passengerManifest.length > 0}>
            <RowsField
              name="passengerManifest"
              newRow={NOBODY}
              addLabel={t("actions.addPassenger")}
              removeLabel={(_, at) => labelled(t("actions.removePassenger"), at + 1)}
            >
              {(at) => (
                <FieldRow>
                  <TextField name={`${at}.name`} label={t("fields.name")} />
                  <TextField name={`${at}.role`} label={t("fields.role")} />
                  <PhoneField name={`${at}.phone`} label={t("fields.phone")} />
                  <TextField type="email" name={`${at}.email`} label={t("fields.email")} />
                  <TextField name={`${at}.nationality`} label={t("fields.nationality")} />
                  <TextField name={`${at}.passportCountry`} label={t("fields.passportCountry")} />
                  <DateField name={`${at}.passportExpiryDate`} label={t("fields.passportExpiry")} />
                  <TextField name={`${at}.notes`} label={t("fields.notes")} />
                </FieldRow>
              )}
            </RowsField>
          </Part>

          <Part
            title={t("internationalReadiness")}
            isOpen={[values.passportStatus, values.visaStatus].some((status) => status !== "not_required")}
          >
            <FieldRow>
              <SelectField
                name="passportStatus"
                label={t("fields.passportStatus")}
                options={choices("documentStatus")}
              />
              <DateField name="passportExpiryDate" label={t("fields.passportExpiry")} />
              <SelectField name="visaStatus" label={t("fields.visaStatus")} options={choices("visaStatus")} />
              <SelectField name="checkInStatus" label={t("fields.checkInStatus")} options={choices("checkInStatus")} />
              <TextField name="checkInReference" label={t("fields.checkInReference")} />
              <TextField name="baggageNotes" label={t("fields.baggageNotes")} />
            </FieldRow>
            <TextAreaField name="entryRequirements" label={t("fields.entryRequirements")} />
          </Part>

          <TextAreaField name="notes" label={t("fields.internalNotes")} />
          {journey && (
            <RecordPeople
              kind="travel_reservation"
              id={journey.id}
              label={journey.travelerName}
              version={journey.version}
            />
          )}
        </>
      )}
    </FormDialog>
  );
}

/**
 * A folding section with its fields in a column, separate from the kit's Part that the drawer
 * uses. isOpen is handed on as defaultOpen, so it is meant as the starting state and not as a
 * control over the section afterwards.
 */
const Part = ({ title, isOpen, children }: { title: string; isOpen?: boolean; children: ReactNode }) => (
  <CollapsibleSection title={title} defaultOpen={isOpen}>
    <div className="tw:flex tw:flex-col tw:gap-4">{children}</div>
  </CollapsibleSection>
);
