import { useMutation } from "@tanstack/react-query";
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { fieldErrorsOf } from "@/kernel/api/failures";
import { isValidEmail } from "@/kit/values/email-address";
import { FormControl } from "@/kit/form/FormControl";
import { FormDialog } from "@/kit/form/FormDialog";
import { Select } from "@/kit/select/Select";
import { TagsInput } from "@/kit/inputs/TagsInput";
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

export function TeamInvitationFormDialog({ onSubmit, initialValues, roles, ...frame }: TeamInvitationFormDialogProps) {
  const { t } = useTranslation("team", { keyPrefix: "modal" });
  const id = useId();
  const [emails, setEmails] = useState(initialValues?.emails ?? []);
  const [typed, setTyped] = useState("");
  const [role, setRole] = useState(roles.find(({ value }) => value === initialValues?.role) ?? null);
  const [wasTried, setWasTried] = useState(false);
  const sending = useMutation({ mutationFn: onSubmit });
  const refused = fieldErrorsOf(sending.error);

  // An address that is typed but not yet added counts too.
  const invited = [...new Set([...emails, typed.trim().toLowerCase()])].filter(Boolean);
  const areValid = invited.length > 0 && invited.every(isValidEmail);

  function submit() {
    setWasTried(true);
    if (areValid && role) sending.mutate({ emails: invited, role: role.value });
  }

  return (
    <FormDialog {...frame} isSubmitting={sending.isPending} onSubmit={submit}>
      <FormControl required label={t("emailAddressesLabel")} htmlFor={`${id}-emails`}>
        <TagsInput
          id={`${id}-emails`}
          value={emails}
          onChange={setEmails}
          inputValue={typed}
          onInputChange={setTyped}
          placeholder={t("addEmail")}
          addButtonLabel={t("add")}
          normalizeTag={(text) => text.trim().toLowerCase()}
          validateTag={(email) => (isValidEmail(email) ? null : t("errors.invalidEmail"))}
          error={wasTried && !areValid ? t("errors.invalidEmail") : refused?.emails}
        />
      </FormControl>
      <FormControl
        required
        label={t("permissionLevel")}
        htmlFor={`${id}-role`}
        hint={role?.description}
        error={wasTried && !role ? t("errors.roleRequired") : refused?.role}
      >
        <Select id={`${id}-role`} options={roles} value={role} onChange={setRole} />
      </FormControl>
    </FormDialog>
  );
}
