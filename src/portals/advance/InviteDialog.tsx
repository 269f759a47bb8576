/*
 * Asks for a teammate's name, email and, if wanted, role, and sends the invitation through
 * useInviteTeammate. The form is only submitted with a name and a valid email.
 */
import { useAdvancePlanLabels } from "@/artists/useAdvancePlanLabels";
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextField } from "@/kit/form/TextField";
import { isValidEmail } from "@/kit/values/email-address";
import { useInviteTeammate } from "./useAdvancePortalActions";

/**
 * InviteTeammate gives these to the laterDialog wrapper, which stands in front of the dialog
 * below.
 */
interface InviteDialogProps {
  isOpen: boolean;
  token: string;
  onClose: () => void;
}

/**
 * The email is trimmed both when checked and when sent, so a pasted address with a space behind it
 * passes and goes out without the space. An empty role is sent as an empty string.
 */
export function InviteDialog({ token, onClose }: InviteDialogProps) {
  const { t } = useAdvancePlanLabels();
  const invite = useInviteTeammate(token);
  return (
    <FormDialog
      title={t("portal.invite.title")}
      submitLabel={t("portal.invite.send")}
      initialValues={{ name: "", email: "", role: "" }}
      onSubmit={({ name, email, role }) => invite({ name: name.trim(), email: email.trim(), role: role.trim() })}
      onClose={onClose}
    >
      <TextField name="name" label={t("party.form.name")} required={t("errors.codes.name_required")} isFirst />
      <TextField
        name="email"
        type="email"
        label={t("party.form.email")}
        required={t("errors.codes.invalid_email")}
        check={(text) => !isValidEmail(text.trim()) && t("errors.codes.invalid_email")}
      />
      <TextField name="role" label={t("party.form.role")} />
    </FormDialog>
  );
}
