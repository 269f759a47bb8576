/*
 * Shows the dialog that records a signed NDA or edits one, for the whole event or for a single
 * programme item. The signatures collection supplies the values and the saving; the programme
 * items are loaded only to offer them as choices. An item that has since been deleted keeps a
 * choice of its own, so that the signature doesn't look as if it covered everything.
 */
import { useTranslation } from "react-i18next";
import { programmingItems } from "@/artists/programming-items";
import { FormDialog } from "@/kernel/form/FormDialog";
import { notifySuccess } from "@/kernel/store/notices";
import { FieldRow } from "@/kit/form/Field";
import { DateField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { ndaSignatures, type NdaSignature } from "../nda-signatures";
import { RecordPeople } from "../RecordPeople";
import { useCollection } from "../useCollection";

interface NdaFormProps {
  /** None for a new one. */
  signature?: NdaSignature;
  onClose: () => void;
}

export function NdaForm({ signature: opened, onClose }: NdaFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "nda" });
  const { data: items = [], isSuccess } = useCollection(programmingItems);
  const form = useCollection(ndaSignatures).formOf(opened);
  const signature = form.initialValues;
  const { programmingItemId: covered } = signature;
  // Needs isSuccess because `items` is an empty list until the programme has loaded, and any
  // covered item would seem removed until then.
  const isItemRemoved = !!covered && isSuccess && !items.some(({ id }) => id === covered);
  // An expiry on the day of signing passes, and an empty one is no error. If the covered item is
  // gone, its id is added to the options with a text that says so; otherwise the field would have
  // no label for its value.
  return (
    <FormDialog
      {...form}
      title={t(opened ? "edit" : "add")}
      validate={({ signedOn, expiresOn }) => ({
        expiresOn: signedOn && expiresOn && expiresOn < signedOn ? t("datesWrong") : undefined,
      })}
      onSubmit={async (values, submission) => {
        // The notice waits for the saving, so a failure leaves it out.
        await form.onSubmit(values, submission);
        notifySuccess(t("saved"));
      }}
      onClose={onClose}
    >
      <FieldRow>
        <TextField name="personName" label={t("person")} required isFirst={!opened} />
        <TextField name="organisation" label={t("organisation")} />
      </FieldRow>
      <TextField name="email" type="email" label={t("email")} />
      <SelectField
        name="programmingItemId"
        label={t("covers")}
        hint={t("coversHint")}
        placeholder={t("wholeEvent")}
        isClearable
        isDropdownSearchable
        options={[
          ...items.filter(({ title }) => title).map(({ id, title }) => ({ value: id, label: title })),
          ...(isItemRemoved ? [{ value: covered, label: t("itemRemoved") }] : []),
        ]}
      />
      <FieldRow>
        <DateField name="signedOn" label={t("signedOn")} required />
        <DateField name="expiresOn" label={t("expiresOn")} />
      </FieldRow>
      <TextAreaField name="notes" label={t("notes")} />
      <RecordPeople
        kind="nda_signature"
        id={signature.id}
        label={signature.personName || t("thisSignature")}
        version={signature.version}
      />
    </FormDialog>
  );
}
