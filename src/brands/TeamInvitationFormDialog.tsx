import { useTranslation } from "react-i18next";
import { isValidEmail } from "@/kit/values/email-address";
import { FormDialog } from "@/kernel/form/FormDialog";
import { SelectField, TagsField } from "@/kit/form/fields";
import type { TeamInvitationValues, TeamRole } from "./team-invitations";

interface TeamInvitationFormDialogProps {
  isOpen: boolean;
  onClose: () => void;
  /** When it rejects, the form stays as it is, with the refused fields marked. */
  onSubmit: (values: TeamInvitationValues) => Promise<unknown>;
  title: string;
  submitLabel: string;
  initialValues?: Partial<TeamInvitationValues>;
  roles: readonly TeamRole[];
}

export function TeamInvitationFormDialog({ initialValues, roles, ...frame }: TeamInvitationFormDialogProps) {
  const { t } = useTranslation("team", { keyPrefix: "modal" });
  return (
    <FormDialog {...frame} initialValues={{ emails: [], role: "", ...initialValues }}>
      {({ values }) => (
        <>
          <TagsField
            name="emails"
            label={t("emailAddressesLabel")}
            required={t("errors.invalidEmail")}
            placeholder={t("addEmail")}
            addButtonLabel={t("add")}
            normalizeTag={(text) => text.trim().toLowerCase()}
            validateTag={(email) => (isValidEmail(email) ? null : t("errors.invalidEmail"))}
          />
          <SelectField
            name="role"
            label={t("permissionLevel")}
            required={t("errors.roleRequired")}
            hint={roles.find(({ value }) => value === values.role)?.description}
            options={roles}
          />
        </>
      )}
    </FormDialog>
  );
}
