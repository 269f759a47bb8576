/*
 * Shows a dialog that creates an event series, or edits one when `series` is given. The stored
 * series becomes form values, which the caller's `initialValues` may overlay; on submit the values
 * turn into the service's input and go out through `useWrite` as an update or a create. Both the
 * choice of request and the fields on show hang on whether `series` is present.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { EventField } from "@/kernel/pickers/EventPicker";
import { FieldRow } from "@/kit/form/Field";
import { TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { slugify } from "@/kit/values/slug";
import { EventSeriesService, seriesPath, type EventSeries } from "./event-series-service";
import { seriesFormValues, toSeriesInput, type SeriesFormValues } from "./series-form";

interface Props {
  brandId: string;
  series?: EventSeries;
  /** What a new series starts from. */
  initialValues?: Partial<SeriesFormValues>;
  /**
   * Receives the new series' id after a create; an edit doesn't call it.
   */
  onCreated?: (id: string) => void;
  onClose: () => void;
}

export function SeriesFormModal({ brandId, series, initialValues, onCreated, onClose }: Props) {
  const { t } = useTranslation("socialSeries", { keyPrefix: "form" });
  const { t: common } = useTranslation("common");
  const save = useWrite({
    write(values: SeriesFormValues, attempt) {
      const input = toSeriesInput(values, series);
      // An update sends the `lockVersion` held in the form's values and leaves `eventIds` out,
      // since the events field is shown only for a new series.
      return series
        ? EventSeriesService.update(brandId, series.id, { ...input, lockVersion: values.lockVersion }, attempt)
        : EventSeriesService.create(brandId, { ...input, eventIds: values.eventIds }, attempt);
    },
    refreshes: { path: seriesPath(brandId) },
    success: t("saved"),
    onSuccess: ({ id }) => !series && onCreated?.(id),
  });

  const before = seriesFormValues(series);
  // Compares with the stored rule, so it is true only when a part that had text now differs:
  // "Jazz" to "Jazz Night" switches the line to `ruleChanged`, while filling a part that was empty
  // keeps `ruleHint`.
  const hasOtherRule = (now: SeriesFormValues) =>
    (["nameStartsWith", "nameContains"] as const).some((name) => before[name] && now[name] !== before[name]);

  return (
    <FormDialog
      title={t(series ? "editTitle" : "createTitle")}
      draftPlace={series && `series/${series.id}`}
      initialValues={{ ...before, ...initialValues }}
      onSubmit={save}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <TextField name="name" label={t("name")} required isFirst />
          <TextAreaField name="description" label={t("description")} />
          {!series && <EventField name="eventIds" label={t("events")} brandId={brandId} isMulti />}
          <div className="tw:flex tw:flex-col tw:gap-1.5">
            <FieldRow>
              <TextField name="nameStartsWith" label={t("nameStartsWith")} />
              <TextField name="nameContains" label={t("nameContains")} />
            </FieldRow>
            <p className="tw:text-sm tw:text-ink-soft">{t(hasOtherRule(values) ? "ruleChanged" : "ruleHint")}</p>
          </div>
          <ToggleField name="isPublic" label={t("isPublic")} hint={t("isPublicHint")} />
          {values.isPublic && (
            <TextField
              name="slug"
              label={t("slug")}
              hint={series?.isPublic && values.slug !== series.slug ? common("linkChanged") : t("slugHint")}
              placeholder={slugify(values.name)}
            />
          )}
        </>
      )}
    </FormDialog>
  );
}
