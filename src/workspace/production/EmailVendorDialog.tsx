/*
 * Lets the user complete and send a letter to a vendor, prefilled from the thread's address and
 * draft. The letter goes to onSend together with the version of the thread that the dialog opened
 * with, so that a thread changed since can be refused as a conflict. After such a refusal the next
 * attempt carries no version.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { isConflictError } from "@/kernel/api/http-errors";
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { validators } from "@/kit/form/validators";
import type { VendorThread } from "./vendor-threads";
import type { VendorLetter } from "./useVendorActions";

interface EmailVendorDialogProps {
  thread: VendorThread;
  /** With the version of the thread that the user has read. */
  onSend: (letter: VendorLetter, version?: number) => Promise<unknown>;
  onClose: () => void;
}

/** Starts from Orin's draft, where she has one. */
export function EmailVendorDialog({ thread, onSend, onClose }: EmailVendorDialogProps) {
  const { t } = useTranslation("eventManagement");
  const { vendorName, vendorEmail, draft } = thread;
  // Kept in state so that the first render's values last: a thread refetched with a new draft
  // doesn't replace them while the dialog is open.
  const [initialValues] = useState({
    vendorEmail: vendorEmail ?? "",
    subject: draft?.subject ?? "",
    body: draft?.body ?? "",
  });
  // Taken once, like the values above. If it followed thread.version, a letter written against the
  // old thread would go out with the new version, and the conflict would pass unnoticed.
  const [version, setVersion] = useState<number | undefined>(thread.version);

  async function send(letter: VendorLetter): Promise<void> {
    try {
      await onSend(letter, version);
    } catch (failure) {
      // Told of what is new, the user may send it all the same.
      if (isConflictError(failure)) setVersion(undefined);
      // Rethrown in every case, or FormDialog would take the failed sending for a success. Opened
      // at version 3, a conflict clears the version, and the second submit sends undefined.
      throw failure;
    }
  }

  return (
    <FormDialog
      size="lg"
      title={t("production.email.title", { name: vendorName })}
      submitLabel={t("production.email.send")}
      initialValues={initialValues}
      onSubmit={send}
      onClose={onClose}
    >
      <TextField
        name="vendorEmail"
        type="email"
        label={t("production.email.to")}
        hint={!vendorEmail && t("production.email.unknown")}
        required
        check={validators.email()}
        isFirst={!vendorEmail}
      />
      <TextField name="subject" label={t("production.email.subject")} required />
      <TextAreaField name="body" label={t("production.email.body")} rows={12} required isFirst={!!vendorEmail} />
    </FormDialog>
  );
}
