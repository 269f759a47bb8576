import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { validators } from "@/kit/form/validators";
import type { VendorThread } from "../vendor-threads";
import type { VendorLetter } from "./useVendorActions";

interface EmailVendorDialogProps {
  thread: VendorThread;
  onSend: (letter: VendorLetter) => Promise<unknown>;
  onClose: () => void;
}

/** Starts from Orin's draft, where she has one. */
export function EmailVendorDialog({ thread, onSend, onClose }: EmailVendorDialogProps) {
  const { t } = useTranslation("eventManagement");
  const { vendorName, vendorEmail, draft } = thread;
  const [initialValues] = useState({
    vendorEmail: vendorEmail ?? "",
    subject: draft?.subject ?? "",
    body: draft?.body ?? "",
  });
  return (
    <FormDialog
      size="lg"
      title={t("production.email.title", { name: vendorName })}
      submitLabel={t("production.email.send")}
      initialValues={initialValues}
      onSubmit={onSend}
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
