/*
 * Places somebody at a hotel or changes an existing stay, in one form. With a stay the person is
 * fixed; without one, picking a person fills in the nights they already have. That pick is
 * remembered in `chosen`, and `now` compares it with the latest stays to notice when somebody else
 * has changed the nights meanwhile. Saving goes through `place` from `useStays`.
 */
import { useRef } from "react";
import { useTranslation } from "react-i18next";
import { isSame } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { toldApart } from "@/kernel/pickers/told-apart";
import { FieldRow } from "@/kit/form/Field";
import { DateField, SelectField } from "@/kit/form/fields";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { accommodations } from "../accommodations";
import type { Stay } from "./stays";
import { useStays } from "./useStays";

/**
 * Turns missing dates into "" for the date fields. The check in `validate` relies on this and on
 * ISO dates sorting as text: no date sorts before "", so a check-out without a check-in passes,
 * and so does leaving on the day of arrival.
 */
const nightsOf = (stay?: Stay) => ({
  checkInDate: stay?.checkInDate ?? "",
  checkOutDate: stay?.checkOutDate ?? "",
});

interface StayFormProps {
  /** None to place somebody new. */
  stay?: Stay;
  /**
   * The hotel the form was opened from. It is the preset for somebody new, and for a stay that has
   * no hotel of its own.
   */
  placeId: string;
  onClose: () => void;
}

/** Places an artist or a member of the crew at a hotel, with their dates. */
export function StayForm({ stay: opened, placeId, onClose }: StayFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "stays" });
  const { participant } = useWorkspace();
  const places = useCollection(accommodations).rows;
  const { stays, place } = useStays();
  // As others have left it meanwhile.
  const stay = stays.find(({ id }) => id === opened?.id) ?? opened;
  // Looks in the current stays first, so callers get the newest record for that person. An unknown
  // or blank id falls back to the stay being edited, which is undefined when placing somebody new.
  const stayOf = (person: string) => stays.find(({ id }) => id === person) ?? stay;
  /** Somebody new, with their nights as they were when the user chose them. */
  const chosen = useRef<Stay>(undefined);
  // `stays` doubles as the list of people to choose from. Only entries whose person has a `role`
  // carry email and role along, which gives `toldApart` more to go by when names are alike.
  const optionsOf = (kind: Stay["kind"]) =>
    toldApart(
      stays
        .filter((stay) => stay.kind === kind)
        .map(({ id, name, person }) => ({
          value: id,
          label: name,
          ...("role" in person && { email: person.email, role: person.role }),
        })),
    );
  const people = [
    { value: "artists", label: participant.plural, isGroupHeader: true },
    ...optionsOf("artist"),
    { value: "crew", label: t("crew"), isGroupHeader: true },
    ...optionsOf("crew"),
  ];

  return (
    <FormDialog
      size="sm"
      title={t(stay ? "editStay" : "place")}
      draftPlace={stay ? `stay/${stay.id}` : `stay-at/${placeId}`}
      initialValues={{
        person: stay?.id ?? "",
        accommodationId: stay?.accommodationId ?? placeId,
        ...nightsOf(stay),
        version: stay?.person.version,
      }}
      now={async () => {
        // Blank until the user picks somebody. When editing, the person field is disabled, so
        // `chosen` stays empty and `now` answers undefined.
        const person = chosen.current?.id ?? "";
        const nights = nightsOf(stayOf(person));
        // Compares nights only. If the person was picked with 10 to 12 June and now has 11 to 12
        // June, the two differ and the current nights are handed back; a change to their hotel
        // alone is not reported.
        const isAsChosen = !person || isSame(nights, nightsOf(chosen.current));
        return isAsChosen ? undefined : { person, ...nights, version: undefined };
      }}
      validate={({ checkInDate, checkOutDate }) => ({
        checkOutDate: checkOutDate && checkOutDate < checkInDate ? t("datesWrong") : undefined,
      })}
      onSubmit={async ({ person, accommodationId, checkInDate, checkOutDate, version }) => {
        // Back from the fields' "" to null, so that a cleared date is saved as no date.
        const dates = { checkInDate: checkInDate || null, checkOutDate: checkOutDate || null };
        // The `!` rests on the person field being required: the id is then one of the listed
        // stays, or the stay being edited steps in.
        await place(stayOf(person)!, { accommodationId, ...dates }, version);
      }}
      onClose={onClose}
    >
      {({ values, set }) => {
        // Where the person picked is staying at present, not the hotel selected in the form. It
        // feeds the hint that warns, for somebody new to this form, that they already have a
        // place.
        const current = places.find(({ id }) => id === stayOf(values.person)?.accommodationId);
        return (
          <>
            <SelectField
              name="person"
              label={t("person")}
              hint={!stay && current && t("staysAt", { place: current.name })}
              options={people}
              isDropdownSearchable
              disabled={!!stay}
              required={t("personRequired")}
              onChange={(person) => {
                // Recorded as the user sees it now, since `now` measures later changes against it.
                // The two `set` calls then replace whatever dates were in the form, so those of a
                // person picked earlier don't linger.
                chosen.current = stayOf(person);
                const { checkInDate, checkOutDate } = nightsOf(chosen.current);
                set("checkInDate", checkInDate);
                set("checkOutDate", checkOutDate);
              }}
            />
            <SelectField
              name="accommodationId"
              label={t("where")}
              options={places.map(({ id, name }) => ({ value: id, label: name }))}
              required
            />
            <FieldRow>
              <DateField name="checkInDate" label={t("checkIn")} />
              <DateField name="checkOutDate" label={t("checkOut")} />
            </FieldRow>
          </>
        );
      }}
    </FormDialog>
  );
}
