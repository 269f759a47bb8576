import type { FormikHelpers } from "formik";
import { useState } from "react";
import { AuthForm } from "@/auth/form/AuthForm";
import { CodeField, FieldPair, PasswordField } from "@/auth/form/fields";
import {
  savePhoneNumber,
  sendPhoneVerificationCode,
  verifyPhoneNumber,
  type PhoneCodeSent,
} from "@/auth/two-factor-api";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { FormField } from "@/kit/form/FormField";
import { PhoneInput } from "@/kit/phone/PhoneInput";
import { FormButtons } from "../FormButtons";
import { normalisePhone, useProtectionStep } from "./steps";

interface Values {
  currentPassword: string;
  phone: string;
  textedCode: string;
}

/** Adds a number that sign-in codes can be texted to. */
export function TextBackupStep({ savedPhone, onClose }: { savedPhone: string; onClose: () => void }) {
  const { t, attempt, passwordProblem, codeProblem } = useProtectionStep();
  const [sent, setSent] = useState<PhoneCodeSent & { number: string }>();
  const [isSending, setIsSending] = useState(false);
  const awaitsCode = ({ phone }: Values) => !!sent && sent.number === normalisePhone(phone);

  async function sendCode(number: string, form: FormikHelpers<Values>): Promise<void> {
    async function work(): Promise<void> {
      await savePhoneNumber(number);
      const answer = await sendPhoneVerificationCode();
      setSent({ ...answer, number });
      void form.setTouched({}, false);
      void form.setFieldValue("textedCode", answer.devCode ?? "");
      notifySuccess(answer.devCode ? answer.message : t("phoneCodeSent"));
    }
    setIsSending(true);
    await attempt(work, { failure: "phoneSaveFailed" });
    setIsSending(false);
  }

  async function submit(values: Values, form: FormikHelpers<Values>): Promise<void> {
    if (!awaitsCode(values)) return sendCode(normalisePhone(values.phone) ?? "", form);
    const work = () => verifyPhoneNumber(values.textedCode, values.currentPassword);
    if (await attempt(work, { success: "phoneVerified", failure: "phoneVerifyFailed" })) onClose();
  }

  return (
    <AuthForm
      initialValues={{ currentPassword: "", phone: savedPhone, textedCode: "" }}
      validate={(values) => ({
        currentPassword: passwordProblem(values.currentPassword),
        phone: normalisePhone(values.phone) ? undefined : t("phoneInvalid"),
        textedCode: awaitsCode(values) ? codeProblem(values.textedCode, "phoneCodeInvalid") : undefined,
      })}
      onSubmit={submit}
    >
      {(form) => (
        <>
          <p>{t("phoneExplain")}</p>
          <FieldPair>
            <PasswordField isFirst name="currentPassword" label={t("passwordLabel")} autoComplete="current-password" />
            <FormField name="phone" label={t("phoneLabel")}>
              {({ field, helpers }) => (
                <PhoneInput
                  {...field}
                  placeholder={t("phonePlaceholder")}
                  onChange={(number) => void helpers.setValue(number)}
                />
              )}
            </FormField>
          </FieldPair>
          {sent && awaitsCode(form.values) && (
            <>
              {sent.devCode && <Callout>{t("localCodeHint", { code: sent.devCode })}</Callout>}
              <FieldPair>
                <CodeField name="textedCode" label={t("phoneCodeLabel")} />
                <Button
                  variant="ghost"
                  fitContent
                  className="tw:sm:mt-7"
                  isLoading={isSending}
                  onClick={() => void sendCode(sent.number, form)}
                >
                  {t("resendPhoneCode")}
                </Button>
              </FieldPair>
            </>
          )}
          <FormButtons
            submitLabel={t(awaitsCode(form.values) ? "verifyPhone" : "sendPhoneCode")}
            cancelLabel={t("skipPhoneBackup")}
            onCancel={onClose}
          />
        </>
      )}
    </AuthForm>
  );
}
