import { useFormikContext, type FormikHelpers } from "formik";
import { useTranslation } from "react-i18next";
import { AuthForm } from "@/auth/form/AuthForm";
import { EmailField, FieldPair, PasswordField, TextField } from "@/auth/form/fields";
import { failureMessage, fieldErrorsOf } from "@/kernel/api/failures";
import type { SessionUser } from "@/kernel/session/session-user";
import { useKeptDraft } from "@/kernel/session/useKeptDraft";
import { notifyError, notifySuccess } from "@/kernel/store/notices";
import { useAppDispatch } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import {
  changesEmail,
  profileAttributes,
  profileProblems,
  profileValuesOf,
  UPDATE,
  type ProfileValues,
} from "./profile";

export function ProfileForm({ user }: { user: SessionUser }) {
  const { t } = useTranslation("auth", { keyPrefix: "accountForm" });
  const dispatch = useAppDispatch();

  async function save(values: ProfileValues, form: FormikHelpers<ProfileValues>): Promise<void> {
    const attributes = profileAttributes(values);
    try {
      await dispatch(UPDATE({ attributes }));
    } catch (failure) {
      form.setErrors(fieldErrorsOf(failure) ?? {});
      return notifyError(failureMessage(failure), 5);
    }
    form.resetForm({ values: profileValuesOf(attributes) });
    const outcome = values.disconnect ? "disconnected" : values.password ? "passwordChanged" : "updated";
    notifySuccess(t(`${outcome}Success`), 3);
  }

  return (
    <Card icon="person" title={t("profile")} aria-label={t("profile")}>
      <AuthForm
        initialValues={profileValuesOf(user)}
        validate={(values) => profileProblems(values, user.email, (problem) => t(`validation.${problem}`))}
        onSubmit={save}
      >
        <ProfileFields user={user} />
      </AuthForm>
    </Card>
  );
}

function ProfileFields({ user }: { user: SessionUser }) {
  const { t } = useTranslation("auth");
  const form = useFormikContext<ProfileValues>();
  useKeptDraft("account", form);
  return (
    <>
      <FieldPair>
        <TextField name="firstName" label={t("firstName")} autoComplete="given-name" />
        <TextField name="lastName" label={t("lastName")} autoComplete="family-name" />
        <EmailField name="email" label={t("emailLabel")} />
        {changesEmail(form.values, user.email) && (
          <EmailField name="confirmEmail" label={t("accountForm.confirmEmail")} autoComplete="off" />
        )}
      </FieldPair>
      <FieldPair>
        <PasswordField
          name="password"
          label={t("newPassword")}
          hint={t("accountForm.passwordHint")}
          autoComplete="new-password"
        />
        <PasswordField name="confirmPassword" label={t("confirmPassword")} autoComplete="new-password" />
      </FieldPair>
      {user.hasGoogleLink && (
        <TwCheckbox
          name="disconnect"
          label={t("accountForm.disconnectGoogle")}
          checked={form.values.disconnect}
          onChange={form.handleChange}
        />
      )}
      <Button type="submit" isLoading={form.isSubmitting} className="tw:sm:self-end">
        {t("common:saveChanges")}
      </Button>
    </>
  );
}
