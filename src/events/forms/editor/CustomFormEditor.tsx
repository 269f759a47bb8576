/*
 * Edits a saved form or makes a new one, in a dialog of three steps: details, questions, and what
 * happens after sending. All steps share one set of form values, held by the dialog and reached by
 * the fields through their names. The starting values come from the saved form or from a starter
 * with a suggested slug, and are checked as a whole before they are sent. Saving then updates or
 * creates, depending on whether a saved form was given.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { RichTextField, UploadField } from "@/kernel/form/upload-fields";
import { useWrite } from "@/kernel/form/useWrite";
import { onReveal } from "@/kit/browser/reveal";
import { FieldRow } from "@/kit/form/Field";
import { DateField, SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { slugify } from "@/kit/values/slug";
import { formQuestionsWalkthrough, formRoutingWalkthrough } from "@/kit/walkthrough/definitions/events";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useEventEmailTemplatesQuery } from "@/messaging/email-template-service";
import {
  createEventForm,
  CustomerForm,
  formAddress,
  formsPath,
  formsQuery,
  updateEventForm,
  valuesOfForm,
  valuesOfStarter,
} from "../customer-form";
import type { FormStarter, FormValues } from "../customer-form";
import { findFormProblems } from "../form-problems";
import { QuestionList } from "./QuestionList";
import { RoutingFields } from "./RoutingFields";

/**
 * With neither a saved form nor a draft, the editor starts from an empty new form. If both are
 * given, the saved form wins.
 */
interface CustomFormEditorProps {
  eventId: string;
  /** The saved form that is edited. */
  selectedFormData?: CustomerForm;
  /** What a new form starts from. */
  initialDraft?: FormStarter;
  /** Of a new fee. */
  currency?: string;
  closeModal: () => void;
}

/** Other events have forms with the same title, and each form has an address of its own. */
function useSlugSuggestion() {
  const event = useOpenEvent();
  // Only this event's forms are known here, which is why the event's own slug is made part of each
  // suggestion.
  const { data: forms } = useQuery(formsQuery(event.id));
  return (title = ""): string => {
    // No title gives no suggestion, so a blank form starts with a blank slug instead of one made
    // from the event alone.
    if (!title) return "";
    // Nothing is left of a Japanese title.
    const wish = slugify(`${slugify(title) || "form"} ${event.slug}`);
    let slug = wish;
    // Counting starts at 2, since the plain wish is the first: if "gala-fest" and "gala-fest-2"
    // are taken, the result is "gala-fest-3". Until the forms have loaded there is nothing to
    // compare with, and the plain wish is returned.
    for (let count = 2; forms?.some((form) => form.slug === slug); count++) slug = `${wish}-${count}`;
    return slug;
  };
}

export function CustomFormEditor({
  eventId,
  selectedFormData: saved,
  initialDraft,
  currency = "GBP",
  closeModal,
}: CustomFormEditorProps) {
  const { t } = useTranslation(["eventForms", "customers"]);
  const suggestSlug = useSlugSuggestion();
  // Worked out on the first render and then kept, so the starting values don't change under the
  // user when the list of forms arrives.
  const [firstSlug] = useState(() => suggestSlug(initialDraft?.title));
  // Set by the tabs, and by onReveal when something in a hidden step has to be seen.
  const [step, setStep] = useState("details");
  useWalkthrough(formQuestionsWalkthrough, { enabled: step === "questions" });
  useWalkthrough(formRoutingWalkthrough, { enabled: step === "after" });
  // A saved form decides between update and create, and only creating passes the attempt on.
  const save = useWrite({
    write: (values: FormValues, attempt) =>
      saved ? updateEventForm(saved.id, values, eventId) : createEventForm(eventId, values, attempt),
    refreshes: { path: formsPath(eventId) },
    success: saved ? t("list.updated") : t("list.created"),
    failure: t("customers:customerForms.formSaveError"),
  });

  // Keyed by field name, where a falsy entry means no problem. The dates are compared as text,
  // which gives the right order because both have the same format with the largest unit first. An
  // end equal to the start is refused, and with either date empty there is nothing to compare.
  // Should two problems name the same field, the later one is shown.
  const validate = ({ fields, startDate, endDate }: FormValues) => ({
    endDate:
      startDate && endDate && endDate <= startDate && t("customers:customerForms.validation.endDateAfterStartDate"),
    ...Object.fromEntries(findFormProblems(fields).map(({ field, code }) => [field, t(`problems.${code}`)])),
  });

  // The values are what the step state holds, so they must match the names that the walkthroughs
  // wait for.
  const steps: { value: string; label: string; content: ReactNode }[] = [
    {
      value: "details",
      label: t("customers:customerForms.steps.details"),
      content: <Details savedSlug={saved?.slug} />,
    },
    { value: "questions", label: t("questions.title"), content: <QuestionList currency={currency} /> },
    { value: "after", label: t("editor.afterSending"), content: <AfterSending eventId={eventId} /> },
  ];
  const title = saved ? t("customers:customerForms.editForm") : t("customers:customerForms.createForm");

  // The suggested slug is laid over the starter's values, which have an empty one. A saved form
  // keeps its own. Copied values are parsed like a server's answer first, so they go through the
  // same conversion as a loaded form.
  return (
    <FormDialog
      size="xl"
      // One height for all steps.
      containerClassName="tw:h-full"
      title={title}
      submitLabel={saved ? t("customers:customerForms.updateForm") : title}
      initialValues={
        saved ? valuesOfForm(saved) : { ...valuesOfStarter(t("starters.email"), initialDraft), slug: firstSlug }
      }
      valuesOf={(copy) => valuesOfForm(parse(CustomerForm, copy))}
      validate={validate}
      onSubmit={save}
      onClose={closeModal}
    >
      <TabsGroup
        variant="sections"
        aria-label={title}
        tabs={steps.map(({ value, label }) => ({ value, label }))}
        selectedValue={step}
        onChange={setStep}
      />
      {/* Every step stays drawn, so that its fields are checked and an error can bring it forward. */}
      {steps.map(({ value, content }) => (
        <div key={value} ref={onReveal(() => setStep(value))} hidden={value !== step}>
          <div className="tw:flex tw:flex-col tw:gap-4">{content}</div>
        </div>
      ))}
    </FormDialog>
  );
}

function Details({ savedSlug }: { savedSlug?: string }) {
  const { t } = useTranslation(["eventForms", "customers"]);
  // Reads the values of the dialog around it, so it works only inside FormDialog.
  const { values, patch } = useForm<FormValues>();
  const suggestSlug = useSlugSuggestion();
  // The slug follows the title for as long as it is still what the title would suggest. With
  // "Gala" and "gala-fest", typing "Gala Night" gives "gala-night-fest"; once the user has written
  // a slug of their own the two differ, and the title leaves it alone. A saved form has an id and
  // never follows, as its address may be in use already.
  const followsTitle = !values.id && values.slug === suggestSlug(values.title);
  // The slug check takes lower-case letters a to z, digits and hyphens, over its whole length, so
  // "my_form" and "Gala" are refused. When a saved slug is changed, the hint warns of that in
  // place of showing the address.
  return (
    <>
      <FieldRow>
        <TextField
          name="title"
          label={t("customers:customerForms.columns.title")}
          required
          isFirst
          onChange={(title) => followsTitle && patch({ slug: suggestSlug(title) })}
        />
        <TextField
          name="slug"
          label={t("editor.slug")}
          hint={
            savedSlug && values.slug !== savedSlug ? (
              t("common:linkChanged")
            ) : (
              <span className="tw:wrap-anywhere">{formAddress(values.slug)}</span>
            )
          }
          required
          check={(slug) => !/^[a-z\d-]+$/.test(slug) && t("customers:customerForms.validation.slugFormat")}
        />
      </FieldRow>
      <TextField name="subtitle" label={t("editor.subtitle")} />
      <FieldRow>
        <DateField
          name="startDate"
          label={t("customers:customerForms.columns.startDate")}
          hint={t("editor.startHint")}
          withTime
        />
        <DateField
          name="endDate"
          label={t("customers:customerForms.columns.endDate")}
          hint={t("editor.endHint")}
          withTime
          isEnd
        />
      </FieldRow>
      <RichTextField name="description" label={t("common:description")} />
      <UploadField name="socialImage" label={t("customers:customerForms.socialImage")} accept="image/*" />
    </>
  );
}

function AfterSending({ eventId }: { eventId: string }) {
  const { t } = useTranslation(["eventForms", "customers"]);
  const templates = useEventEmailTemplatesQuery(eventId);
  // Shared by both email fields, so they offer the same templates. While these load, or if they
  // fail, the list is empty, and after a failure the hint tells why. Either field may be cleared,
  // since a decision needs no email of its own.
  const email = {
    options: (templates.data ?? []).map(({ id, name }) => ({ value: id, label: name })),
    placeholder: t("editor.noEmail"),
    hint: templates.isError && t("editor.templatesFailed"),
    isClearable: true,
  };
  return (
    <>
      <TextAreaField name="confirmationMessage" label={t("customers:customerForms.successMessage")} />
      <ToggleField name="allowEdits" label={t("changeLink.toggle")} hint={t("changeLink.hint")} />
      <FieldRow>
        <SelectField
          name="approvedEmailTemplateId"
          label={t("customers:customerForms.approvedEmailTemplate")}
          {...email}
        />
        <SelectField
          name="declinedEmailTemplateId"
          label={t("customers:customerForms.declinedEmailTemplate")}
          {...email}
        />
      </FieldRow>
      <RoutingFields eventId={eventId} />
    </>
  );
}
