/*
 * Collects a dispute about one card payment and sends it with its evidence files as multipart form
 * data. validateDispute is the one source of rules: the form uses its errors, and the write uses
 * the amount it worked out from the same values. The dialog also shows the paid amount, both in
 * its introduction and in the validation messages.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { FormDialog } from "@/kernel/form/FormDialog";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { minorToDecimal } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { FileUploader } from "@/kit/files/FileUploader";
import { Field } from "@/kit/form/Field";
import { CheckboxField, TextAreaField } from "@/kit/form/fields";
import { AmountField } from "../../money/AmountField";
import { bankingPath } from "../../requests/banking-reads";
import { useBankingWrite } from "../../useBankingWrite";
import { DISPUTE_LIMITS, DOCUMENT_TYPES, moneyOf, validateDispute } from "./card-transaction";
import type { CardTransaction, DisputeValues } from "./card-transaction";
import { FileRow } from "./payment-display";

interface Props {
  brandId: string;
  payment: CardTransaction;
  merchant: string;
  onClose: () => void;
}

/**
 * Shared by every opening of the dialog, so its evidence array must not be changed in place.
 * Adding and removing files both build a new array.
 */
const EMPTY: DisputeValues = { reason: "", wholePayment: true, amount: "", evidence: [] };

export function DisputeDialog({ brandId, payment, merchant, onClose }: Props) {
  const { t } = useTranslation("banking");
  // The sign is dropped so that a payment booked as a negative amount still reads as a positive
  // sum. If moneyOf gives no amount, 0 is formatted.
  const paid = useFormat().money(Math.abs(moneyOf(payment)?.amount ?? 0), payment.currency);
  const send = useBankingWrite({
    brandId,
    creates: "dispute",
    // Describes what makes two submissions the same dispute. The file names are listed separately
    // because a File turns into an empty object under JSON.stringify, so the values alone would
    // not tell one file from another there.
    identity: (values: DisputeValues) => [payment.transactionId, values, values.evidence.map(({ name }) => name)],
    write(values: DisputeValues, attempt) {
      // Validates again to get the amount as money, since the form itself holds only what was
      // typed.
      const { amount } = validateDispute(values, payment);
      const body = new FormData();
      body.set("request_id", attempt.requestId);
      body.set("transaction_id", payment.transactionId);
      body.set("reason", values.reason.trim());
      // Tests for the money object, not for a number. When validation yields no amount, the field
      // is left out of the request entirely.
      if (amount) body.set("amount", minorToDecimal(amount.amount, amount.currency));
      // Uses append because set would replace the previous entry, leaving only the last file in
      // the request.
      for (const file of values.evidence) body.append("evidence[]", file);
      return apiClient.post(bankingPath(brandId, "card-disputes"), body, attempt);
    },
    success: t("dispute.sent"),
    failure: t("dispute.errors.failed"),
  });
  // Turns the error keys into messages under the same field names. Every message gets the limits
  // and the paid amount, so a translation can use whichever it needs. With no errors the result is
  // an empty object.
  const validate = (values: DisputeValues) =>
    Object.fromEntries(
      Object.entries(validateDispute(values, payment).errors).map(([name, key]) => [
        name,
        t(key, { ...DISPUTE_LIMITS, paid }),
      ]),
    );

  // The amount field is rendered only when the whole payment is not disputed. File rows include
  // their place in the key, as two chosen files can share a name. Removing place 1 from three
  // files keeps the first and third in a new array.
  return (
    <FormDialog
      title={t("dispute.title")}
      initialValues={EMPTY}
      validate={validate}
      submitLabel={t("dispute.submit")}
      draftName={false}
      // The bank may ask for the security check, which ends with the dialog.
      staysWhileSubmitting
      onSubmit={send}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <KeptInMemory name="dispute" />
          <p>{t("dispute.intro", { paid, merchant })}</p>
          <TextAreaField name="reason" label={t("dispute.reason")} required isFirst />
          <CheckboxField name="wholePayment" label={t("dispute.wholePayment")} />
          {!values.wholePayment && <AmountField name="amount" currency={payment.currency} required />}
          <Field<File[]> name="evidence" label={t("dispute.evidence")} hint={t("transactions.team.fileHint")}>
            {({ id, value, set }) => (
              <>
                {value.map((file, place) => (
                  <FileRow
                    key={`${place} ${file.name}`}
                    name={file.name}
                    onRemove={() => set(value.toSpliced(place, 1))}
                  />
                ))}
                <FileUploader
                  id={id}
                  filetype="archive"
                  accept={DOCUMENT_TYPES}
                  onFileSelect={(file) => set([...value, file])}
                />
              </>
            )}
          </Field>
        </>
      )}
    </FormDialog>
  );
}
