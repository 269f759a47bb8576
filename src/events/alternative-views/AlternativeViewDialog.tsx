/*
 * Edits or creates an alternative view of an event in one large form. Its values come from
 * `toViewValues` and are checked by `validateAlternativeView`; on submit they are merged with a
 * fresh copy of the stored view, passed through `withPlace` and turned into the payload. A set
 * shared with the fields inside makes validation fail while uploads are running.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import type { Event } from "@/kernel/events/event";
import { FormDialog } from "@/kernel/form/FormDialog";
import { layOver } from "@/kernel/form/form-values";
import { useWrite } from "@/kernel/form/useWrite";
import { PendingUploads } from "@/kernel/uploads/useUpload";
import { AutoSlugField } from "@/kit/form/AutoSlugField";
import { TextField } from "@/kit/form/TextField";
import { useField, useForm } from "@/kit/form/useForm";
import { fetchAlternativeViews, isDuplicateLink, saveAlternativeView } from "../alternative-view-service";
import { eventUrlPrefix, useIsVlDomain } from "../form/form-config";
import { SLUG_LIMIT } from "../form/field-rules";
import { withPlace } from "../form/venue/place-lookup";
import {
  toViewPayload,
  toViewValues,
  validateAlternativeView,
  type AlternativeView,
  type AlternativeViewFormValues,
} from "./alternative-view";
import { ViewDescriptionCard, ViewDetailsCard, ViewImagesCard, ViewVenueCard } from "./view-cards";
import { ViewTicketsCard } from "./ViewTicketsCard";

interface AlternativeViewDialogProps {
  event: Event;
  /** None for a new view. */
  view?: AlternativeView;
  onClose: () => void;
}

export function AlternativeViewDialog({ event, view, onClose }: AlternativeViewDialogProps) {
  const { t } = useTranslation("events");
  // One mutable set for the dialog's whole life. Changing it causes no render; validation reads
  // its size at the moment it runs.
  const [uploads] = useState(() => new Set<object>());
  const save = useWrite({
    async write({ values, saved }: Record<"values" | "saved", AlternativeViewFormValues>, attempt) {
      // The server takes the whole view, so the changes go onto its copy of this moment.
      const now = view && (await fetchAlternativeViews(event.id)).find(({ viewId }) => viewId === view.viewId);
      // `now` is undefined for a new view, and for a stored one that is no longer in the list; the
      // form's values then go out as they stand. Otherwise `saved` goes along with `values`, so
      // that what was changed here can be told from what was merely loaded.
      const whole = now ? layOver(toViewValues(event, now), saved, values) : values;
      await saveAlternativeView(event.id, toViewPayload(await withPlace(whole), event), attempt).catch(
        (failure: unknown) => {
          // Only a taken link becomes a message at the `slug` field; other failures pass on
          // unchanged.
          if (!isDuplicateLink(failure)) throw failure;
          throw new ShownFailure(t("alternativeView.urlAlreadyExists"), { field: "slug" });
        },
      );
    },
    refreshes: { eventId: event.id },
    success: t(view ? "details.successfullyUpdated" : "details.successfullyCreated"),
  });

  return (
    <FormDialog
      size="lg"
      title={t(view ? "details.editAlternativeView" : "details.createNewAlternativeView")}
      submitLabel={t(view ? "common:save" : "details.createView")}
      draftPlace={view && `alternative-view/${view.viewId}`}
      initialValues={toViewValues(event, view)}
      validate={(values) => ({
        ...(uploads.size > 0 && { uploads: t("common:form.stillUploading") }),
        ...validateAlternativeView(values, t),
      })}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      <PendingUploads value={uploads}>
        <TextField name="referenceDescription" label={t("alternativeView.purpose")} />
        <EventUrlField />
        <p className="tw:mt-1 tw:text-ink-soft">{t("details.altViewOverrideHint")}</p>
        <ViewDetailsCard />
        {!event.isOnlineEvent && <ViewVenueCard />}
        <ViewDescriptionCard />
        <ViewImagesCard />
        <ViewTicketsCard />
      </PendingUploads>
    </FormDialog>
  );
}

/** The view's own address; that of a new view follows its title. */
function EventUrlField() {
  const { t } = useTranslation("events");
  const isVlDomain = useIsVlDomain();
  const { values } = useForm<AlternativeViewFormValues>();
  // A slug longer than `SLUG_LIMIT` is not set, so the field keeps its last value.
  const { value, error, set } = useField<string>("slug");
  // With a start date, the title "Late Show" suggests "Late Show-event". For a stored view or an
  // empty title the field gets null instead, so a link already in use doesn't follow a change of
  // title.
  const suggestion = values.startDate ? `${values.title}-event` : values.title;
  return (
    <div data-field-name="slug">
      <AutoSlugField
        id="view-slug"
        required
        label={t("alternativeView.url")}
        hint={t("common:slugHint")}
        changedHint={values.viewId && t("common:linkChanged")}
        baseUrl={eventUrlPrefix("EventUrlField")}
        separator={isVlDomain ? "" : "-"}
        otherSigns="_"
        suggestion={values.viewId || !values.title ? null : suggestion}
        value={value}
        error={error}
        onChange={(slug) => slug.length <= SLUG_LIMIT && set(slug)}
      />
    </div>
  );
}
