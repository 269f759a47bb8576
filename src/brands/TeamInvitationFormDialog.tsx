/*
 * Asks for the email addresses and the role of people to invite to a team, and hands the values to
 * the caller's `onSubmit`. Addresses are trimmed, lower-cased and checked as tags, against the
 * team's present members too. The commission choice appears once the role is "promoter", provided
 * the caller gave a tenant.
 */
import { Suspense } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { TagsField } from "@/kit/form/fields";
import { isValidEmail } from "@/kit/values/email-address";
import type { CommissionTenant } from "@/promoters/commission-paths";
import { lazyPart } from "@/kit/lazy-part";
import { RoleField } from "./team/RolePicker";
import type { TeamInvitationValues, TeamRole } from "./team-invitations";

/**
 * Imported dynamically, so the promoters' code is asked for apart from this dialog; the field
 * therefore needs the `Suspense` around it.
 */
const CommissionChoiceField = lazyPart(
  async () => (await import("@/promoters/CommissionChoiceField")).CommissionChoiceField,
);

interface TeamInvitationFormDialogProps {
  isOpen?: boolean;
  onClose: () => void;
  /** When it rejects, the form stays as it is, with the refused fields marked. */
  onSubmit: (values: TeamInvitationValues) => Promise<unknown>;
  title?: string;
  submitLabel?: string;
  /**
   * Laid over the defaults field by field: giving just a role still starts with no emails and
   * "default" commission.
   */
  initialValues?: Partial<TeamInvitationValues>;
  /** The addresses of who is on the team already. */
  memberEmails?: readonly string[];
  roles: readonly TeamRole[];
  /**
   * Called again with the current values as the form renders, so the hint can follow the chosen
   * role.
   */
  rolesHint: (values: TeamInvitationValues) => string;
  /** Given where promoters earn commission. */
  commissionTenant?: CommissionTenant;
}

export function TeamInvitationFormDialog(props: TeamInvitationFormDialogProps) {
  // What stays in `frame` is spread after the dialog's own props, so a caller's `title` or
  // `submitLabel` replaces the default one.
  const { initialValues, memberEmails = [], roles, rolesHint, commissionTenant, ...frame } = props;
  const { t } = useTranslation("team");
  // Gives the message to show, or null for an acceptable address. Just the member's side is
  // lower-cased here, so the match relies on `normalizeTag` having lower-cased the typed one.
  function emailProblem(email: string) {
    if (!isValidEmail(email)) return t("common:invalidEmail");
    const isMember = memberEmails.some((member) => member.toLowerCase() === email);
    return isMember ? t("modal.alreadyMember") : null;
  }
  return (
    <FormDialog
      id="team-invitation-form"
      containerId="brand-team-add-member-modal-body"
      size="lg"
      title={t("modal.title")}
      submitLabel={t("modal.sendInvitation")}
      initialValues={{ emails: [], role: "", commission: "default", ...initialValues }}
      {...frame}
    >
      {({ values }) => (
        <>
          <TagsField
            allowSpaces={false}
            id="scroll-to-team-invitation-emails"
            name="emails"
            label={t("modal.emailAddressesLabel")}
            required
            placeholder={t("modal.addEmail")}
            addButtonLabel={t("modal.add")}
            normalizeTag={(text) => text.trim().toLowerCase()}
            validateTag={emailProblem}
          />
          <RoleField
            id="scroll-to-team-invitation-role"
            label={t("modal.permissionLevel")}
            hint={rolesHint(values)}
            roles={roles}
          />
          {commissionTenant && values.role === "promoter" && (
            <Suspense>
              <CommissionChoiceField name="commission" tenant={commissionTenant} />
            </Suspense>
          )}
        </>
      )}
    </FormDialog>
  );
}
