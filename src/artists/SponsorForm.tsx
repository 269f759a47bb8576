/*
 * Shows the dialog that adds or edits a sponsor and tidies what was typed before it is saved. The
 * values start from the collection's form for the record, get a currency filled in, and are then
 * changed by the fields inside the dialog. On submit they go through cleanSponsor, as does the
 * saved record, and the two results are compared to find the changes. The logo's own file takes
 * another way: LogoFileField uploads it as a document and puts only the document's id into the
 * same form.
 */
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { UploadField } from "@/kernel/form/upload-fields";
import { useAwaitedUpload } from "@/kernel/form/useAwaitedUpload";
import { changesOf } from "@/kernel/form/form-values";
import { inCurrency } from "@/kernel/format/minor-units";
import { useLocale } from "@/kernel/format/useLocale";
import { currencyOptions } from "@/kernel/places/currency-options";
import { Button } from "@/kit/actions/Button";
import { Field, FieldRow } from "@/kit/form/Field";
import { PhoneField, SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { FormSection } from "@/kit/form/FormSection";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { isValidEmail } from "@/kit/values/email-address";
import { completeAddress, readWebAddress, toOwnPath } from "@/kit/values/web-address";
import { SPONSOR_STATUSES, SPONSOR_TIERS, sponsors, type SponsorRecord } from "@/site/sponsors";
import { RecordPeople } from "@/workspace/RecordPeople";
import { subjectFromServer } from "@/workspace/subject";
import { useCollection } from "@/workspace/useCollection";
import { FilesButton } from "./FilesButton";
import { useDocuments } from "./useDocuments";
import { useDocumentUploads } from "./useDocumentUploads";

/**
 * The order is the order of the options. The first is also what optionsOf falls back to when a row
 * has no status.
 */
const DELIVERABLE_STATUSES = ["pending", "fulfilled"] as const;

/**
 * Null, empty and blank-only text all come out as null, so an optional field that was emptied is
 * saved as having no value. " Ann " becomes "Ann".
 */
const trimmed = (text: string | null) => text?.trim() || null;

/** The sponsor as it is saved: without blanks, and with a currency only where there is an amount. */
const cleanSponsor = (sponsor: SponsorRecord): SponsorRecord => ({
  ...sponsor,
  sponsorName: sponsor.sponsorName.trim(),
  legalBusinessName: trimmed(sponsor.legalBusinessName),
  amountCurrency: sponsor.amountCents === null && sponsor.inKindValueCents === null ? null : sponsor.amountCurrency,
  primaryContactName: trimmed(sponsor.primaryContactName),
  primaryContactEmail: trimmed(sponsor.primaryContactEmail),
  primaryContactPhone: trimmed(sponsor.primaryContactPhone),
  activationDeliverables: sponsor.activationDeliverables
    .map(({ label, notes, ...row }) => ({ ...row, label: label.trim(), notes: notes.trim() }))
    .filter(({ label }) => label),
  notes: trimmed(sponsor.notes),
  logoUrl: sponsor.logoUrl && (readWebAddress(sponsor.logoUrl) ?? sponsor.logoUrl.trim()),
  websiteUrl: sponsor.websiteUrl && completeAddress(sponsor.websiteUrl),
});

interface SponsorFormProps {
  /** None for a new one. */
  sponsor?: SponsorRecord;
  /** Offers where the sponsor shows: on tickets and on the event's page. */
  hasPlacement?: boolean;
  onClose: () => void;
}

/** Adds or edits a sponsor. The status of an existing one is changed in its list. */
export function SponsorForm({ sponsor: opened, hasPlacement, onClose }: SponsorFormProps) {
  // Keys are looked up below "sponsors", so "form.edit" means "sponsors.form.edit". The message
  // for a wrong email address is not among them, which is why the common texts are loaded as well.
  const { t } = useTranslation("eventManagement", { keyPrefix: "sponsors" });
  const { t: commonT } = useTranslation("common");
  const locale = useLocale();
  // An event without a currency falls back to GBP, so withCurrency has a code to fill in whatever
  // the event says.
  const currency = useOpenEvent().currency?.currency ?? "GBP";
  // Without an opened sponsor this is the form of a new one, and "partner" is the tier handed over
  // for it to start with.
  const form = useCollection(sponsors).formOf(opened, { tier: "partner" });
  // These are the starting values, not what is being typed; the latter is in the values given to
  // the dialog's render function. The tier options and the address checks need the former, to let
  // through what the sponsor already had.
  const sponsor = form.initialValues;
  // The money fields and the conversion between currencies take amountCurrency as present, so a
  // blank one is filled before they see it. For a sponsor without amounts in a EUR event the form
  // holds EUR, and cleanSponsor turns it back into null on saving.
  const withCurrency = (values: SponsorRecord) => ({ ...values, amountCurrency: values.amountCurrency || currency });
  // A current value outside the known list is added at the end, so the select can still show it
  // and saving does not lose it. With the deliverable statuses and a current value of "late" the
  // options are pending, fulfilled and late, the last labelled with its raw value if it has no
  // translation. An empty current value stands for the first known one, which the Set then drops
  // as a duplicate.
  const optionsOf = (group: string, values: readonly string[], current = "") =>
    [...new Set([...values, current || values[0]!])].map((value) => ({
      value,
      label: t(`${group}.${value}`, { defaultValue: value }),
    }));

  // One that stands there already may be of any kind, and an upload's may be a path.
  const checkAddress = (saved: string | null) => (typed: string) =>
    typed !== saved && !toOwnPath(typed) && !readWebAddress(typed) && t("form.addressWrong");

  // The spread of form has to come first: initialValues, valuesOf and onSubmit below it replace
  // the collection's own and call on them. Both initialValues and valuesOf go through
  // withCurrency, so a copy of the record never reaches the fields without a currency either.
  return (
    <FormDialog
      {...form}
      size="lg"
      title={t(opened ? "form.edit" : "form.add")}
      initialValues={withCurrency(sponsor)}
      valuesOf={(copy) => withCurrency(form.valuesOf(copy))}
      onSubmit={(values, { saved }) => {
        // Cleaning also drops each deliverable whose label is blank, even if it has notes, so a
        // row that was added and left empty is not saved.
        const next = cleanSponsor(values);
        // Both sides are cleaned before they are compared. If only the new values were, a saved
        // name with a space at its end would count as changed although nobody had touched it.
        return form.onSubmit(next, { changes: changesOf(cleanSponsor(saved), next) });
      }}
      onClose={onClose}
    >
      {({ values, patch }) => (
        <>
          <FieldRow>
            <TextField name="sponsorName" label={t("form.name")} required={t("form.nameRequired")} isFirst={!opened} />
            <TextField name="legalBusinessName" label={t("form.legalName")} />
          </FieldRow>
          <FieldRow>
            <SelectField name="tier" label={t("form.tier")} options={optionsOf("tiers", SPONSOR_TIERS, sponsor.tier)} />
            {!opened && (
              <SelectField name="status" label={t("form.status")} options={optionsOf("statuses", SPONSOR_STATUSES)} />
            )}
          </FieldRow>

          <FormSection title={t("form.worth")}>
            <SelectField
              name="amountCurrency"
              label={t("form.currency")}
              isSearchable
              options={currencyOptions(locale)}
              onChange={(next) => {
                // The values are those of the last render and still have the old currency, so
                // inCurrency gets the currency an amount was in as well as the one it goes to. An
                // amount that was not entered is passed on as null.
                const convert = (minor: number | null) => inCurrency(minor, values.amountCurrency!, next);
                // The currency and both amounts change in one patch. Set one after another, an
                // amount could for a moment be read in the minor units of the wrong currency.
                patch({
                  amountCurrency: next,
                  amountCents: convert(values.amountCents),
                  inKindValueCents: convert(values.inKindValueCents),
                });
              }}
            />
            <FieldRow>
              <MoneyField name="amountCents" label={t("form.cash")} currency={values.amountCurrency!} rounds />
              <MoneyField name="inKindValueCents" label={t("form.inKind")} currency={values.amountCurrency!} rounds />
            </FieldRow>
          </FormSection>

          <FormSection title={t("form.contact")}>
            <TextField name="primaryContactName" label={t("form.contactName")} />
            <FieldRow>
              <TextField
                name="primaryContactEmail"
                type="email"
                label={t("form.contactEmail")}
                check={(typed) => !isValidEmail(typed.trim()) && commonT("invalidEmail")}
              />
              <PhoneField name="primaryContactPhone" label={t("form.contactPhone")} />
            </FieldRow>
          </FormSection>

          <FormSection title={t("form.deliverables")} subtitle={t("form.deliverablesHint")}>
            <RowsField
              name="activationDeliverables"
              newRow={{ id: "", label: "", status: "pending", notes: "" }}
              addLabel={t("form.addDeliverable")}
            >
              {(at, { status }) => (
                <>
                  <TextField
                    name={`${at}.label`}
                    aria-label={t("form.deliverable")}
                    placeholder={t("form.deliverable")}
                  />
                  <SelectField
                    name={`${at}.status`}
                    ariaLabel={t("form.status")}
                    options={optionsOf("deliverableStatuses", DELIVERABLE_STATUSES, status)}
                  />
                  <TextField name={`${at}.notes`} aria-label={t("form.notes")} placeholder={t("form.notes")} />
                </>
              )}
            </RowsField>
          </FormSection>

          <LogoFileField sponsor={sponsor} />
          <TextAreaField name="notes" label={t("form.notes")} />

          {hasPlacement && (
            <FormSection title={t("display.title")} subtitle={t("display.intro")}>
              <UploadField
                name="logoUrl"
                label={t("display.logoLabel")}
                hint={t("display.logoHint")}
                filetype="image"
                accept="image/png,image/jpeg"
              />
              <FieldRow>
                <TextField
                  name="logoUrl"
                  label={t("display.logoAddress")}
                  inputMode="url"
                  check={checkAddress(sponsor.logoUrl)}
                />
                <TextField
                  name="websiteUrl"
                  inputMode="url"
                  check={checkAddress(sponsor.websiteUrl)}
                  label={t("display.websiteLabel")}
                  hint={t("display.websiteHint")}
                  placeholder={t("display.websitePlaceholder")}
                />
              </FieldRow>
              <ToggleField
                name="showOnTickets"
                label={t("display.showOnTickets")}
                hint={t("display.showOnTicketsHint")}
              />
              <ToggleField
                name="showOnEventPage"
                label={t("display.showOnEventPage")}
                hint={t("display.showOnEventPageHint")}
              />
            </FormSection>
          )}
          <RecordPeople
            kind="sponsor"
            id={sponsor.id}
            label={sponsor.sponsorName || t("form.thisSponsor")}
            version={sponsor.version}
          />
        </>
      )}
    </FormDialog>
  );
}

/** The logo's file for the team's own use. It is kept among the event's documents. */
function LogoFileField({ sponsor }: { sponsor: SponsorRecord }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "sponsors.form" });
  // No form is handed in as a prop: this is the form of the dialog around it, so the component has
  // to be rendered inside a FormDialog.
  const form = useForm();
  // Needed only to show the file's name. When the id is not among the rows, the text
  // "logoFileKept" stands in for the name.
  const documents = useDocuments().rows;
  const { addDocuments, isUploading, dialogs } = useDocumentUploads();
  // The id reaches the form only once the document has been added. Until then the form is told
  // that logoFileId is still waited for, as a save in between would go without the new file.
  useAwaitedUpload("logoFileId", isUploading);
  const subject = subjectFromServer("sponsor", sponsor.id);
  // Takes the first file and does nothing for an empty list. A sponsor that has no version yet
  // gets its file filed under the event, and one with a version under the sponsor itself.
  const add = ([file]: File[]) =>
    file &&
    addDocuments([
      {
        file,
        subject: sponsor.version ? subject : { type: "event" },
        // This changes the field in the form only; the sponsor gets the new id when the dialog is
        // submitted.
        onAdded: ({ id }) => form.set("logoFileId", id),
      },
    ]);
  // Removing sets the field to null and leaves the document itself alone. The dialogs of the
  // upload hook are rendered here because they would not appear otherwise.
  return (
    <Field<string | null> name="logoFileId" label={t("logoFile")} hint={t("logoFileHint")}>
      {({ id, value, set }) => (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
          {value && <span>{documents.find((document) => document.id === value)?.name ?? t("logoFileKept")}</span>}
          <FilesButton id={id} size="sm" variant="tertiary" multiple={false} isLoading={isUploading} onFiles={add}>
            {t(value ? "replaceFile" : "chooseFile")}
          </FilesButton>
          {value && (
            <Button size="sm" variant="ghost" onClick={() => set(null)}>
              {t("removeFile")}
            </Button>
          )}
          {dialogs}
        </div>
      )}
    </Field>
  );
}
