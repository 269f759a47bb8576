/*
 * The form behind both creating and editing a tour; whether `tour` is given decides the initial
 * values, the draft and which bar ends the form. The name, address and event sections share the
 * form's values through `useForm`, so they have to stay inside `Form`. Submitting is left to the
 * caller's `onSubmit`.
 */
import { useQuery } from "@tanstack/react-query";
import { useMemo, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import type { Tour } from "@/kernel/brands/brand";
import { buildPublicEventUrl } from "@/kernel/events/event";
import { CreateBar } from "@/kernel/form/CreateBar";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import type { FormOptions } from "@/kernel/form/useFormState";
import { RichTextField, UploadField } from "@/kernel/form/upload-fields";
import { FieldRow } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { slugify } from "@/kit/values/slug";
import { toursQuery } from "./tour-service";
import { slugProblem, tourValuesOf, type TourValues } from "./tour-values";
import { TourEvents } from "./TourEvents";

interface TourFormProps {
  /** None for a new tour. */
  tour?: Tour;
  onSubmit: FormOptions<TourValues>["onSubmit"];
  /** Sections that save by themselves; they stand above the bar that saves the rest. */
  children?: ReactNode;
}

export function TourForm({ tour, onSubmit, children }: TourFormProps) {
  const { t } = useTranslation("events", { keyPrefix: "tours" });
  // Memoised so that `Form` gets the same object on each render until `tour` itself changes.
  const initialValues = useMemo(() => tourValuesOf(tour), [tour]);
  // An existing tour has a draft place of its own, by id; a new one passes none.
  return (
    <Form
      aria-label={t("tourDetails")}
      initialValues={initialValues}
      draftPlace={tour && `tour/${tour.id}`}
      onSubmit={onSubmit}
    >
      <Card id="scroll-to-tour-details" title={t("tourDetails")} contentClassName="tw:flex tw:flex-col tw:gap-4">
        <NameAndAddress tour={tour} />
        <RichTextField name="description" label={t("introText")} />
        <FieldRow>
          <UploadField name="bannerURL" label={t("banner")} filetype="image" />
          <UploadField name="backgroundURL" label={t("background")} filetype="image" />
        </FieldRow>
      </Card>
      <TourEvents />
      {children}
      {tour ? <SaveBar /> : <CreateBar>{t("createTour")}</CreateBar>}
    </Form>
  );
}

/** A new tour's address follows its name, until it is given one of its own. */
function NameAndAddress({ tour }: Pick<TourFormProps, "tour">) {
  const { t } = useTranslation("events");
  const { values, set } = useForm<TourValues>();
  const { data: tours = [] } = useQuery(toursQuery);
  // Worked out on each render instead of remembered. If the name slugifies to `summer-tour`, that
  // address follows further typing and `summer` doesn't; entering `summer-tour` by hand makes it
  // follow again. An existing tour is left out, since renaming it would otherwise change its
  // public link. The name's `onChange` uses the value from the last render, so it compares the old
  // name with the old address.
  const followsName = !tour && values.slug === slugify(values.displayName);
  // The hint under the address first warns that an existing link will change; failing that it
  // shows the full public address, or an explanation while the field is empty.
  return (
    <>
      <TextField
        id="scroll-to-tour-display-name"
        name="displayName"
        label={t("tours.tourName")}
        required
        isFirst={!tour}
        onChange={(name) => followsName && set("slug", slugify(name))}
      />
      <TextField
        id="scroll-to-tour-slug"
        name="slug"
        label={t("tours.tourUrl")}
        hint={
          (tour && values.slug !== tour.slug && t("common:linkChanged")) ||
          (values.slug ? buildPublicEventUrl(values, "tour") : t("tours.slugHint"))
        }
        className="tw:wrap-anywhere"
        required
        check={(slug) => {
          // The tour's own id goes along because `tours` can contain the tour itself. A problem
          // comes back as the last part of a translation key under `tours.`.
          const problem = slugProblem(slug, tours, tour?.id);
          return problem && t(`tours.${problem}`);
        }}
      />
    </>
  );
}
