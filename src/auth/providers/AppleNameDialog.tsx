/*
 * Asks in a modal for the first and last name that an Apple sign-in still needs to create an
 * account, starting from what is known. AuthForm checks the fields and hands the names to
 * onSubmit.
 */
import { useTranslation } from "react-i18next";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { TextField } from "@/kit/form/TextField";
import { FieldRow } from "@/kit/form/Field";
import { AuthForm, AuthSubmit } from "../AuthForm";

interface Name {
  firstName: string;
  lastName: string;
}

interface AppleNameDialogProps {
  known: Name;
  onSubmit: (name: Name) => Promise<void>;
  onClose: () => void;
}

/**
 * The dialog has no closed state: isOpen is fixed, so the parent shows it by mounting it and has
 * to unmount it in onClose.
 */
export function AppleNameDialog({ known, onSubmit, onClose }: AppleNameDialogProps) {
  const { t } = useTranslation("auth");
  // Undefined marks a valid field. Spaces alone count as missing, which a browser's own check of a
  // required field would let through.
  const required = (text: string) => (text.trim() ? undefined : t("common:required"));
  return (
    <BaseModal isOpen size="sm" title={t("appleSignIn.nameTitle")} onClose={onClose}>
      <AuthForm
        initialValues={{ firstName: known.firstName, lastName: known.lastName }}
        validate={({ firstName, lastName }) => ({ firstName: required(firstName), lastName: required(lastName) })}
        onSubmit={onSubmit}
        failureText={t("appleSignIn.failed")}
      >
        <p className="tw:text-ink-soft">{t("appleSignIn.nameExplanation")}</p>
        <FieldRow>
          <TextField required data-autofocus name="firstName" label={t("firstName")} autoComplete="given-name" />
          <TextField required name="lastName" label={t("lastName")} autoComplete="family-name" />
        </FieldRow>
        <AuthSubmit>{t("createAccount")}</AuthSubmit>
      </AuthForm>
    </BaseModal>
  );
}
