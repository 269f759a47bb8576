import { FormikProvider, useFormik } from "formik";
import { useRef } from "react";
import { useTranslation } from "react-i18next";
import { fieldErrorsOf } from "@/kernel/api/failures";
import { notifySuccess, reportApiError } from "@/kernel/store/notices";
import { AutoSlugField } from "@/kit/form/AutoSlugField";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import type { Event } from "@/kernel/events/event";
import { TextField } from "@/kit/form/TextField";
import { SLUG_LIMIT } from "../form/field-rules";
import { eventUrlPrefix, useIsVlDomain } from "../form/form-config";
import { standingRefusals, type Refusal } from "../form/refused-fields";
import { useEventFields } from "../form/useEventFields";
import { useScrollToTopmostError } from "../form/useScrollToTopmostError";
import {
  toViewPayload,
  toViewValues,
  validateAlternativeView,
  type AlternativeView,
  type AlternativeViewFormValues,
} from "./alternative-view";
import { isDuplicateLink, useAlternativeViewChanges } from "../alternative-view-service";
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
  const { save } = useAlternativeViewChanges(event.id);
  const { confirm, dialog } = useConfirm();
  const refusal = useRef<Refusal<AlternativeViewFormValues>>(undefined);

  const form = useFormik({
    initialValues: toViewValues(event, view),
    validate: (values) => ({ ...standingRefusals(refusal.current, values), ...validateAlternativeView(values, t) }),
    async onSubmit(values, { setErrors }) {
      try {
        await save.mutateAsync(toViewPayload(values, event));
        notifySuccess(t(view ? "details.successfullyUpdated" : "details.successfullyCreated"), 3);
        onClose();
      } catch (failure) {
        const errors = isDuplicateLink(failure)
          ? { slug: t("alternativeView.urlAlreadyExists") }
          : fieldErrorsOf(failure);
        if (!errors) return reportApiError(failure);
        refusal.current = { values, errors };
        setErrors(errors);
      }
    },
  });
  useScrollToTopmostError(form, "alternative-view");

  async function close() {
    const question = { title: t("details.discardQuestion"), confirmLabel: t("common:discardChanges") };
    if (!form.dirty || (await confirm({ ...question, tone: "danger" }))) onClose();
  }

  return (
    <FormikProvider value={form}>
      <BaseModal
        isOpen
        size="lg"
        containerId="alternative-view"
        title={t(view ? "details.editAlternativeView" : "details.createNewAlternativeView")}
        onClose={close}
        additionalContent={dialog}
        actions={
          <>
            <Button variant="tertiary" disabled={form.isSubmitting} onClick={close}>
              {t("common:cancel")}
            </Button>
            <Button type="submit" form="alternative-view-form" isLoading={form.isSubmitting}>
              {t(view ? "common:save" : "details.createView")}
            </Button>
          </>
        }
      >
        <form
          id="alternative-view-form"
          noValidate
          onSubmit={form.handleSubmit}
          className="tw:flex tw:flex-col tw:gap-4"
        >
          <TextField name="referenceDescription" label={t("alternativeView.purpose")} />
          <EventUrlField />
          <p className="tw:mt-1 tw:text-ink-soft">{t("details.altViewOverrideHint")}</p>
          <ViewDetailsCard />
          {!event.isOnlineEvent && <ViewVenueCard />}
          <ViewDescriptionCard />
          <ViewImagesCard />
          <ViewTicketsCard />
        </form>
      </BaseModal>
    </FormikProvider>
  );
}

/** The view's own address; that of a new view follows its title. */
function EventUrlField() {
  const { t } = useTranslation("events");
  const isVlDomain = useIsVlDomain();
  const { values, updateField, errorOf } = useEventFields<AlternativeViewFormValues>();
  const suggestion = values.startDate ? `${values.title}-event` : values.title;
  return (
    <div data-field-name="slug">
      <AutoSlugField
        id="view-slug"
        required
        label={t("alternativeView.url")}
        hint={t("common:slugHint")}
        baseUrl={eventUrlPrefix("EventUrlField")}
        separator={isVlDomain ? "" : "-"}
        suggestion={values.viewId || !values.title ? null : suggestion}
        value={values.slug}
        error={errorOf("slug")}
        onChange={(slug) => slug.length <= SLUG_LIMIT && updateField("slug", slug)}
      />
    </div>
  );
}
