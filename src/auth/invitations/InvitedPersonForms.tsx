/*
 * Two forms for people who aren't signed in: one asks for an address, the other creates an
 * account. Neither calls the server itself; each validates its values and hands them to the
 * onSubmit it was given. The account form joins the standard account fields with extra ones that
 * come as data, so its initial values, checks and inputs are all built from that same list.
 */
import { useTranslation } from "react-i18next";
import { TextField } from "@/kit/form/TextField";
import { AuthForm, AuthSubmit } from "../AuthForm";
import { EmailField } from "../fields";
import { emailProblem } from "../rules";
import { emptyNewAccount, validateNewAccount, type NewAccount } from "../sign-up/new-account";
import { NewAccountFields } from "../sign-up/NewAccountFields";
import type { ExtraField } from "./invitation";

/** A link that anybody may use asks first who has opened it. */
export function InvitedAddressForm({ email, onSubmit }: { email: string; onSubmit: (email: string) => Promise<void> }) {
  const { t } = useTranslation("auth");
  // Spread into emailProblem after the address, so the order matters: the missing text first, then
  // the invalid one. As a constant tuple its length is known, which TypeScript needs for the
  // spread.
  const texts = [t("confirmInvitation.validation.required"), t("confirmInvitation.validation.invalidEmail")] as const;
  return (
    <AuthForm
      initialValues={{ email }}
      validate={(values) => ({ email: emailProblem(values.email, ...texts) })}
      onSubmit={(values) => onSubmit(values.email.trim())}
    >
      <EmailField isFirst name="email" label={t("email")} hint={t("confirmInvitationPage.enterAddress")} />
      <AuthSubmit>{t("newSignin.continue")}</AuthSubmit>
    </AuthForm>
  );
}

/**
 * The record part lets extra fields, whose names are known only at run time, be read by name.
 */
type InvitedAccount = NewAccount & Record<string, string>;

interface InvitedAccountFormProps {
  extraFields: ExtraField[];
  onSubmit: (values: InvitedAccount) => Promise<void>;
}

export function InvitedAccountForm({ extraFields, onSubmit }: InvitedAccountFormProps) {
  const { t } = useTranslation("auth");
  // Gives pairs for Object.fromEntries. A required field holding only spaces counts as unanswered:
  // a field "team" with " " yields "team" and the required text, while an optional one yields
  // nothing.
  const unanswered = (values: InvitedAccount) =>
    extraFields
      .filter(({ name, required }) => required && !values[name]?.trim())
      .map(({ name }) => [name, t("confirmInvitation.validation.required")]);
  // The standard account's entries are spread last, in the values and in the problems, so they win
  // if an extra field has the same name. Each extra field starts as empty text, and one without a
  // label shows its name.
  return (
    <AuthForm<InvitedAccount>
      initialValues={{ ...Object.fromEntries(extraFields.map(({ name }) => [name, ""])), ...emptyNewAccount() }}
      validate={(values) => ({ ...Object.fromEntries(unanswered(values)), ...validateNewAccount(values, t) })}
      onSubmit={onSubmit}
      failureText={t("confirmInvitationPage.failed")}
    >
      <NewAccountFields />
      {extraFields.map(({ name, label = name, required }) => (
        <TextField key={name} name={name} label={label} required={!!required} />
      ))}
      <AuthSubmit>{t("confirmInvitationPage.createAndJoin")}</AuthSubmit>
    </AuthForm>
  );
}
