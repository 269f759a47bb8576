/*
 * Asks for a name and an email address and hands both to `onAdd`, trimmed. The promise that comes
 * back is returned to the form dialog, so a failed call reaches the form rather than being lost
 * here.
 */
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextField } from "@/kit/form/TextField";
import { isValidEmail } from "@/kit/values/email-address";
import { useLeadLabels } from "./useLeadLabels";

interface BoothStaffDialogProps {
  /** Leave it out where the dialog is drawn only while it is open. */
  isOpen?: boolean;
  onAdd: (person: { name: string; email: string }) => Promise<unknown>;
  onClose: () => void;
}

/** Adds somebody who scans visitors' badges at an exhibitor's stand. */
export function BoothStaffDialog({ onAdd, onClose }: BoothStaffDialogProps) {
  const { t } = useLeadLabels();
  // One text serves both an empty and a malformed address. The check trims before it tests, as the
  // submit does, so an address pasted with a space at its end is accepted and sent without it.
  const emailWrong = t("errors.codes.email_invalid");
  return (
    <FormDialog
      size="sm"
      title={t("staff.addTitle")}
      submitLabel={t("staff.add")}
      initialValues={{ name: "", email: "" }}
      onSubmit={({ name, email }) => onAdd({ name: name.trim(), email: email.trim() })}
      onClose={onClose}
    >
      <TextField
        name="name"
        id="booth-staff-name"
        label={t("staff.name")}
        maxLength={255}
        required={t("errors.codes.name_required")}
        isFirst
      />
      <TextField
        name="email"
        id="booth-staff-email"
        type="email"
        label={t("staff.email")}
        hint={t("staff.emailHint")}
        maxLength={255}
        required={emailWrong}
        check={(typed) => !isValidEmail(typed.trim()) && emailWrong}
      />
    </FormDialog>
  );
}
