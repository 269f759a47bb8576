/*
 * Lets the user change their name, email address and password and remove the Google link, all with
 * one save. ProfileForm takes its start values, checks and request attributes from the profile
 * module, while ProfileFields reads the form's current values to decide which fields to show.
 * Saving dispatches UPDATE, which also refreshes the user in the store.
 */
import { useTranslation } from "react-i18next";
import { EmailField, PasswordField } from "@/auth/fields";
import type { SessionUser } from "@/kernel/session/session-user";
import { useAppDispatch } from "@/kernel/store/store";
import { Card } from "@/kit/layout/Card";
import { TextField } from "@/kit/form/TextField";
import { FieldRow } from "@/kit/form/Field";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { CheckboxField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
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
  const save = useWrite({
    write: (values: ProfileValues) => dispatch(UPDATE({ attributes: profileAttributes(values) })),
    // There is one message for each save, and removing the link comes first: with disconnect
    // ticked and a new password typed, the user reads disconnectedSuccess.
    success: (_, { disconnect, password }) =>
      t(`${disconnect ? "disconnected" : password ? "passwordChanged" : "updated"}Success`),
  });

  // The names that profileProblems gives its problems are keys under accountForm.validation, so a
  // new problem needs a text there.
  return (
    <Form
      clearsOnSubmit
      initialValues={profileValuesOf(user)}
      validate={(values) => profileProblems(values, user.email, (problem) => t(`validation.${problem}`))}
      onSubmit={save}
    >
      <Card icon="person" title={t("profile")} aria-label={t("profile")}>
        <ProfileFields user={user} />
      </Card>
      <SaveBar />
    </Form>
  );
}

/**
 * Has to be drawn inside the Form, since it gets the values through useForm and not as props.
 */
function ProfileFields({ user }: { user: SessionUser }) {
  const { t } = useTranslation("auth");
  const form = useForm<ProfileValues>();
  // The second email field comes and goes with each change to the first. The password fields are
  // optional, as leaving them empty keeps the old password. Only a hasGoogleLink of false hides
  // the checkbox; when it is undefined, the user can still ask for the removal.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <FieldRow>
        <TextField name="firstName" label={t("firstName")} autoComplete="given-name" required />
        <TextField name="lastName" label={t("lastName")} autoComplete="family-name" required />
        <EmailField name="email" label={t("emailLabel")} required />
        {changesEmail(form.values, user.email) && (
          <EmailField name="confirmEmail" label={t("accountForm.confirmEmail")} autoComplete="off" required />
        )}
      </FieldRow>
      <FieldRow>
        <PasswordField
          required={false}
          name="password"
          label={t("newPassword")}
          hint={t("accountForm.passwordHint")}
          autoComplete="new-password"
        />
        <PasswordField
          required={false}
          name="confirmPassword"
          label={t("confirmPassword")}
          autoComplete="new-password"
        />
      </FieldRow>
      {user.hasGoogleLink !== false && <CheckboxField name="disconnect" label={t("accountForm.disconnectGoogle")} />}
    </div>
  );
}
