/*
 * Collects what a vendor search needs and hands it to onSubmit as one request. The place has two
 * shapes, a radius around the event's venue or a named city, and the value `place` decides which
 * fields show and which shape is sent. The form holds flat values, and submit nests them into
 * location and requirements. TellUnsaved passes on to the parent whether there is unsaved input.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { NumberField, SelectField, TagsField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { VENDOR_CATEGORIES, type FindVendorsRequest, type ResearchLocation } from "../research-runs";
import { useCategoryName } from "./useCategoryName";

/**
 * In kilometres: the radius field starts with it, and submit falls back to it when the field is
 * null.
 */
const USUAL_RADIUS_KM = 30;

interface FindVendorsFormProps {
  onSubmit: (request: FindVendorsRequest) => Promise<unknown>;
  onUnsaved: (isUnsaved: boolean) => void;
}

/** Says what Orin should look for. The event's venue is where, unless it has none or another city is named. */
export function FindVendorsForm({ onSubmit, onUnsaved }: FindVendorsFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "production.find" });
  const categoryName = useCategoryName();
  const { venue } = useOpenEvent();
  const { displayName, street, city } = venue ?? {};
  // Missing parts are left out: a venue "Hall" in "Bern" without a street gives "Hall, Bern".
  // Without any part the result is "", which starts the form with a city search and hides the
  // choice of place.
  const address = [displayName, street, city].filter(Boolean).join(", ");
  // The casts widen the types, since null and [] alone would admit neither a number nor a string
  // later. submit takes its parameter type from this object, so a new field belongs here first.
  const [initialValues] = useState({
    category: "",
    place: address ? "venue" : "city",
    radiusKm: USUAL_RADIUS_KM as number | null,
    city: "",
    headcount: null as number | null,
    certifications: [] as string[],
    notes: "",
  });

  // Two cities are in play: the bare `city` is the venue's, and values.city is what the user
  // typed. A city typed before switching back to the venue is therefore not sent.
  function submit({ category, ...values }: typeof initialValues) {
    const location: ResearchLocation =
      values.place === "venue"
        ? { kind: "venue", address, city, radiusKm: values.radiusKm ?? USUAL_RADIUS_KM }
        : { kind: "city", city: values.city.trim() };
    // An empty headcount and blank notes become undefined instead of null or "", while the
    // certifications go along even as an empty list.
    const requirements = {
      headcount: values.headcount ?? undefined,
      mustHaveCertifications: values.certifications,
      additionalNotes: values.notes.trim() || undefined,
    };
    // The promise is returned so that the form can wait for it and learn of a failure.
    return onSubmit({ kind: "find_vendors", category, location, requirements });
  }

  return (
    <Form aria-label={t("title")} initialValues={initialValues} clearsOnSubmit onSubmit={submit}>
      {({ values }) => (
        <>
          <SelectField
            isSearchable
            name="category"
            label={t("category")}
            placeholder={t("categoryPlaceholder")}
            required={t("categoryRequired")}
            options={VENDOR_CATEGORIES.map((value) => ({ value, label: categoryName(value) }))}
          />
          {address && (
            <SelectField
              name="place"
              label={t("place")}
              options={[
                { value: "venue", label: t("nearVenue", { venue: displayName || city }) },
                { value: "city", label: t("inCity") },
              ]}
            />
          )}
          {values.place === "venue" ? (
            <NumberField name="radiusKm" label={t("radius")} min={1} max={500} required />
          ) : (
            <TextField name="city" label={t("city")} required />
          )}
          <NumberField name="headcount" label={t("headcount")} min={1} />
          <TagsField name="certifications" label={t("certifications")} hint={t("certificationsHint")} />
          <TextAreaField name="notes" label={t("notes")} placeholder={t("notesPlaceholder")} rows={3} />
          <SubmitButton>{t("start")}</SubmitButton>
          <TellUnsaved onUnsaved={onUnsaved} />
        </>
      )}
    </Form>
  );
}
