/*
 * Lets someone choose where an act stays and writes the choice into the surrounding booking form.
 * That form has accommodationId for a listed place and customAccommodation for free text, and
 * choose fills one while clearing the other. Local state holds only what the form cannot tell:
 * that the dialog for a new place is open, and that free text was chosen but not yet typed. A new
 * place is first added to the collection and then chosen by its id.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { FormControl } from "@/kit/form/FormControl";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Select } from "@/kit/select/Select";
import { AccommodationFields } from "@/travel/AccommodationFields";
import { accommodations } from "@/travel/accommodations";
import { useCollection } from "@/workspace/useCollection";
import type { ArtistBooking } from "../artists";

// No id of a place can be like these.
const ADD = "add-new";
const CUSTOM = "custom";

/** Where an act stays: one of the event's places, a new one, or whatever else was arranged. */
export function AccommodationChoice() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.stay" });
  const places = useCollection(accommodations);
  const { values, patch } = useForm<ArtistBooking>();
  const [isAdding, setAdding] = useState(false);
  // With no text typed yet, the form looks the same as if nothing were chosen. This flag keeps the
  // text field open in that case.
  const [isCustomChosen, setCustom] = useState(false);
  // A listed place wins over both signs of free text. Saved text is enough by itself, so the field
  // also shows when an existing booking is opened.
  const isCustom = !values.accommodationId && (isCustomChosen || !!values.customAccommodation);
  const options = [
    ...places.rows.map(({ id, name }) => ({ value: id, label: name })),
    { value: ADD, label: t("addNew") },
    { value: CUSTOM, label: t("custom") },
  ];
  // The empty string matches no option, which makes the select show its placeholder.
  const chosen = isAdding ? ADD : (values.accommodationId ?? (isCustom ? CUSTOM : ""));

  function choose(value: string | null) {
    // Returns before the form is touched, so closing the dialog without saving brings back the
    // former choice.
    if (value === ADD) return setAdding(true);
    setCustom(value === CUSTOM);
    const accommodationId = value === CUSTOM ? null : value;
    // A listed place means the stay is no longer self-arranged; free text or a cleared select
    // leaves that flag as it was.
    patch({
      ...(accommodationId && { selfArrangedAccommodation: false }),
      accommodationId,
      customAccommodation: value === CUSTOM ? values.customAccommodation : "",
    });
  }

  return (
    <>
      <FormControl label={t("accommodation")} htmlFor="artist-accommodation">
        <Select
          id="artist-accommodation"
          isClearable
          placeholder={t("select")}
          options={options}
          value={options.find(({ value }) => value === chosen) ?? null}
          onChange={(option) => choose(option?.value ?? null)}
        />
      </FormControl>
      {isCustom && (
        <TextField name="customAccommodation" label={t("customLabel")} placeholder={t("customPlaceholder")} />
      )}
      {isAdding && (
        <FormDialog
          size="sm"
          id="new-accommodation"
          title={t("newTitle")}
          submitLabel={t("saveNew")}
          initialValues={places.formOf(undefined).initialValues}
          validate={({ address }) => ({ address: address?.trim() ? undefined : t("addressRequired") })}
          onSubmit={async ({ name, address, ...place }) => {
            // The id exists only after the place is added. If adding fails, choose is not reached
            // and the booking stays as it was.
            const { id } = await places.add({ ...place, name: name.trim(), address: address?.trim() ?? null });
            choose(id);
          }}
          onClose={() => setAdding(false)}
        >
          <AccommodationFields showSpecification={false} />
        </FormDialog>
      )}
    </>
  );
}
