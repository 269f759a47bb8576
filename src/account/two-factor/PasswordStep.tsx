/*
 * Shows an explanation and a password field, and passes the password to the caller's `onSubmit`.
 * The caller does the actual work and decides which step follows; the props that aren't used here
 * go on to the form's buttons.
 */
import { AuthForm } from "@/auth/AuthForm";
import { PasswordField } from "@/auth/fields";
import { FormButtons } from "../settings/FormButtons";
import { useProtectionStep } from "./steps";

interface Props {
  explanation: string;
  hint?: string;
  submitLabel: string;
  isDanger?: boolean;
  onSubmit: (password: string) => Promise<unknown>;
  onCancel: () => void;
}

/** Asks for the password before sign-in protection changes. */
export function PasswordStep({ explanation, hint, onSubmit, ...buttons }: Props) {
  // `passwordProblem` only refuses an empty password. Whether it is the right one shows when the
  // caller's request is answered.
  const { t, passwordProblem } = useProtectionStep();
  return (
    <AuthForm
      initialValues={{ currentPassword: "" }}
      validate={({ currentPassword }) => ({ currentPassword: passwordProblem(currentPassword) })}
      onSubmit={({ currentPassword }) => onSubmit(currentPassword)}
    >
      <p>{explanation}</p>
      <PasswordField
        isFirst
        name="currentPassword"
        label={t("passwordLabel")}
        hint={hint}
        autoComplete="current-password"
        className="tw:sm:max-w-80"
      />
      <FormButtons {...buttons} />
    </AuthForm>
  );
}
