/*
 * Shows the dialog that adds or edits a licence. Its values differ from the stored record in two
 * ways: the holder is one choice instead of a kind and an id, and a number that is still unknown
 * is an empty field. asShown translates on the way in and onSubmit on the way out, where a change
 * to what was verified also sends the licence back to be checked.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { FieldRow } from "@/kit/form/Field";
import { DateField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { complianceDocuments, LICENCE_KINDS, type ComplianceDocument } from "./compliance-documents";
import { RecordPeople } from "../RecordPeople";
import { useCollection } from "../useCollection";
import { useHolders } from "./useHolders";

/** Whoever verified a licence has looked at these. */
const VERIFIED = ["documentKind", "documentNumber", "issuingAuthority", "issuedAt", "expiresAt"];

interface LicenceFormProps {
  /** None for a new one. */
  licence?: ComplianceDocument;
  onClose: () => void;
}

export function LicenceForm({ licence: opened, onClose }: LicenceFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "licences" });
  const holders = useHolders();
  const form = useCollection(complianceDocuments).formOf(opened);
  const licence = form.initialValues;
  // Serves both the initial values and valuesOf, so that the two have the same shape. The pattern
  // matches the whole text, so "PENDING" is emptied while a number such as "PENDING-7" stays.
  const asShown = (values: ComplianceDocument) => ({
    ...values,
    documentNumber: values.documentNumber.replace(/^PENDING$/, ""),
    holder: holders.keyOf(values),
  });
  return (
    <FormDialog
      title={t(opened ? "edit" : "add")}
      initialValues={asShown(licence)}
      valuesOf={(copy) => asShown(form.valuesOf(copy))}
      validate={({ issuedAt, expiresAt }) => ({
        expiresAt: issuedAt && expiresAt && expiresAt < issuedAt ? t("datesWrong") : undefined,
      })}
      onSubmit={async ({ holder, ...values }, { changes: { holder: isMoved, ...changes } }) => {
        // `holder` is no field of the record, so it is taken out of both the values and the
        // changes and turned back into the record's own fields.
        const held = holders.holderOf(holder);
        const isOther = !!isMoved || VERIFIED.some((name) => name in changes);
        const isVerified = /^(verified|expiring_soon)$/.test(values.status);
        // A new number on a "verified" licence gives "pending_review"; a new note alone gives
        // false, which spreads to nothing. A rejected or pending licence keeps its status.
        const unverified = isOther && isVerified && { status: "pending_review" };
        // The status has to be in the changes as well as in the values, and the holder's fields
        // are listed as changed only if another holder was chosen.
        await form.onSubmit(
          { ...values, ...held, ...unverified },
          { changes: { ...changes, ...(isMoved && held), ...unverified } },
        );
        notifySuccess(t("saved"));
      }}
      onClose={onClose}
    >
      <SelectField
        name="documentKind"
        label={t("licence")}
        options={LICENCE_KINDS.map((kind) => ({ value: kind, label: t(`kinds.${kind}`) }))}
        required
      />
      <SelectField name="holder" label={t("holder")} options={holders.options} isDropdownSearchable required />
      <FieldRow>
        <TextField name="documentNumber" label={t("number")} hint={t("numberHint")} />
        <TextField name="issuingAuthority" label={t("authority")} />
      </FieldRow>
      <FieldRow>
        <DateField name="issuedAt" label={t("issuedAt")} />
        <DateField name="expiresAt" label={t("expiresAt")} />
      </FieldRow>
      <TextAreaField name="notes" label={t("notes")} />
      <RecordPeople
        kind="compliance_document"
        id={licence.id}
        label={t(`kinds.${licence.documentKind}`)}
        version={licence.version}
      />
    </FormDialog>
  );
}
