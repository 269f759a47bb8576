/*
 * Two dialogs for the members of a collective, one inviting somebody by email and one changing the
 * role of an existing member. They gather and check the values but send nothing themselves: the
 * caller's onSubmit gets the result, and what it returns is handed back to the form. Both share
 * one role field, where the caller decides whether ownership may be given.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { RadioField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { isValidEmail } from "@/kit/values/email-address";
import { COLLECTIVE_ROLES, displayNameOf, type CollectiveMember, type CollectiveRole } from "./collective";

export interface MemberInvitation {
  email: string;
  role: CollectiveRole;
}

/**
 * Value is what the dialog submits: an address with a role, or a role with a version.
 */
interface MemberDialogProps<Value> {
  canGrantOwner: boolean;
  onSubmit: (value: Value) => unknown;
  onClose: () => void;
}

function RoleField({ canGrantOwner }: { canGrantOwner: boolean }) {
  const { t } = useTranslation("collectives");
  // Without the right to grant it, the owner role stays listed but can't be chosen.
  const options = COLLECTIVE_ROLES.map((value) => ({
    value,
    label: t(`roles.${value}.title`),
    description: t(`roles.${value}.description`),
    disabled: value === "collective_owner" && !canGrantOwner,
  }));
  return <RadioField name="role" label={t("members.roleLabel")} required options={options} />;
}

/**
 * The check and the submit both trim, so spaces around an address neither fail it nor get sent.
 */
export function InviteMemberModal({ canGrantOwner, onSubmit, onClose }: MemberDialogProps<MemberInvitation>) {
  const { t } = useTranslation("collectives", { keyPrefix: "members" });
  return (
    <FormDialog<MemberInvitation>
      title={t("inviteTitle")}
      submitLabel={t("invite")}
      initialValues={{ email: "", role: "collective_member" }}
      onSubmit={({ email, role }) => onSubmit({ email: email.trim(), role })}
      onClose={onClose}
    >
      <TextField
        name="email"
        inputMode="email"
        label={t("emailLabel")}
        required={t("emailInvalid")}
        check={(email) => !isValidEmail(email.trim()) && t("emailInvalid")}
        isFirst
      />
      <RoleField canGrantOwner={canGrantOwner} />
    </FormDialog>
  );
}

/**
 * The version comes from the member as loaded and has no field, so it goes back unchanged beside
 * the new role.
 */
export type RoleChange = Pick<CollectiveMember, "role" | "version">;

export function EditMemberRoleModal(props: MemberDialogProps<RoleChange> & { member: CollectiveMember }) {
  const { member, canGrantOwner, onSubmit, onClose } = props;
  const { t } = useTranslation("collectives", { keyPrefix: "members" });
  return (
    <FormDialog
      title={t("editRoleTitle")}
      draftName={false}
      initialValues={{ role: member.role, version: member.version }}
      onSubmit={onSubmit}
      onClose={onClose}
    >
      <p className="tw:font-medium">{displayNameOf(member)}</p>
      <RoleField canGrantOwner={canGrantOwner} />
    </FormDialog>
  );
}
