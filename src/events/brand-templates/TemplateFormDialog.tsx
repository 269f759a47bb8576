/*
 * Shares an event as a new template, or edits the wording of an existing one, in a single form
 * dialog. Whether a template was passed decides the title, the event picker, the walkthrough and
 * the kind of save. The choices for the anchor ticket come from the chosen event when sharing and
 * from the template's own tiers when editing. Choosing another event empties the anchor, since a
 * name from the former event may not exist in the new one.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { getLanguages } from "@/i18n/languages";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { EventField } from "@/kernel/pickers/EventPicker";
import { FieldRow } from "@/kit/form/Field";
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { eventTemplateShareWalkthrough } from "@/kit/walkthrough/definitions/events";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { ticketTypesQuery } from "@/tickets/inventory-queries";
import { isTimeSlot } from "@/tickets/ticket-type";
import { eventTypeOptions } from "../event-types";
import { DEFAULT_LANGUAGE, languageLabel } from "../form/languages";
import { draftOf, saveTemplate, templateReads, type SharedTemplate, type TemplateDraft } from "./brand-templates";

interface Props {
  brandId: string;
  /** Without one, an event is shared as a new template. */
  template?: SharedTemplate;
  /**
   * Called by the form dialog; the parent is expected to stop rendering this component then.
   */
  onClose: () => void;
}

export function TemplateFormDialog({ brandId, template, onClose }: Props) {
  const { t } = useTranslation("eventTemplates");
  // A missing template id makes saveTemplate create and not update. The result is discarded, and
  // the reads named in refreshes cover both the brand's list and the wizard's gallery.
  const save = useWrite({
    write: async (draft: TemplateDraft, attempt) => void (await saveTemplate(brandId, template?.id, draft, attempt)),
    refreshes: templateReads(brandId),
    success: t("form.saved"),
  });
  // Runs only when sharing, as one of its steps targets the event picker, which an edit does not
  // draw.
  useWalkthrough(eventTemplateShareWalkthrough, { enabled: !template, skipIfActive: true });
  // The default language goes first and the set drops its second mention: with en as default, the
  // keys de and en give en, de.
  const languages = [...new Set([DEFAULT_LANGUAGE, ...Object.keys(getLanguages())])];

  return (
    <FormDialog
      title={t(template ? "form.editTitle" : "form.shareTitle")}
      draftPlace={template && `event-template/${template.id}`}
      initialValues={draftOf(template)}
      onSubmit={save}
      onClose={onClose}
    >
      {({ set }) => (
        <>
          {!template && (
            <div data-walkthrough="event-templates-form-event">
              <EventField
                name="eventId"
                label={t("form.event")}
                hint={t("form.eventHint")}
                brandId={brandId}
                required
                onChange={() => set("anchorTier", "")}
              />
            </div>
          )}
          <div data-walkthrough="event-templates-form-wording" className="tw:flex tw:flex-col tw:gap-4">
            <TextField name="title" label={t("form.title")} maxLength={80} required isFirst={!!template} />
            <TextAreaField name="summary" label={t("form.summary")} maxLength={300} rows={2} required />
            <TextField name="audience" label={t("form.audience")} maxLength={120} />
          </div>
          <FieldRow>
            <SelectField name="eventType" label={t("form.eventType")} options={eventTypeOptions(t)} required />
            <SelectField
              name="language"
              label={t("form.language")}
              options={languages.map((value) => ({ value, label: languageLabel(value, t) }))}
            />
          </FieldRow>
          <div data-walkthrough="event-templates-form-anchor">
            <AnchorTierField template={template} />
          </div>
        </>
      )}
    </FormDialog>
  );
}

/**
 * Of what everybody can buy. No price can follow from a free ticket, so those are offered only where all are free.
 */
function AnchorTierField({ template }: { template?: SharedTemplate }) {
  const { t } = useTranslation("eventTemplates", { keyPrefix: "form" });
  const { eventId } = useForm<TemplateDraft>().values;
  // When editing, eventId is the empty string from draftOf, so this query stays off and the
  // template's tiers are used.
  const ofEvent = useQuery({ ...ticketTypesQuery(eventId), enabled: !!eventId });
  // Stays undefined until the types have loaded, which the code below keeps apart from an empty
  // list.
  const onSale = ofEvent.data?.filter((type) => type.active && !type.flagHidden && !isTimeSlot(type));
  // Both sources are brought to the same name and price shape. Number turns a face value such as
  // "0.00" into 0, so that the free check below works on it.
  const tickets =
    template?.tiers.filter(({ kind }) => kind === "ticket") ??
    onSale?.map(({ displayName, faceValue }) => ({ name: displayName, price: Number(faceValue) })) ??
    [];
  // A null price counts as paid here, because only 0 means free. Prices of 1, 0.75 and 0 leave the
  // first two on offer; if every price is 0, this is empty and all tickets are offered.
  const paid = tickets.filter(({ price }) => price !== 0);
  // The name is also the option's value, so tickets of the same name must collapse into one
  // option.
  const names = new Set((paid.length > 0 ? paid : tickets).map(({ name }) => name));
  // Before an event is chosen, onSale is undefined and no problem shows. A problem's text serves
  // as the hint and as the message of the required rule.
  const problem = ofEvent.isError ? "ticketsFailed" : onSale?.length === 0 && "noTickets";
  return (
    <SelectField
      name="anchorTier"
      label={t("anchorTier")}
      hint={t(problem || "anchorTierHint")}
      required={problem ? t(problem) : true}
      isLoading={ofEvent.isLoading}
      options={[...names].map((name) => ({ value: name, label: name }))}
    />
  );
}
