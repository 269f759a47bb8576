/*
 * Saves a phone number, has a code texted to it and verifies that code, all in one form. The first
 * submission saves the number and sends the code; the next one verifies it, as long as the number
 * is still the one the code went to. `sent` decides between the two, and with them the validation,
 * the code field and the submit label.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { AuthForm } from "@/auth/AuthForm";
import { CodeField, PasswordField } from "@/auth/fields";
import {
  savePhoneNumber,
  sendPhoneVerificationCode,
  verifyPhoneNumber,
  type PhoneCodeSent,
} from "@/auth/two-factor-api";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { FieldRow } from "@/kit/form/Field";
import { PhoneField } from "@/kit/form/fields";
import { useField } from "@/kit/form/useForm";
import { FormButtons } from "../settings/FormButtons";
import { normalisePhone, useProtectionStep } from "./steps";

interface Values {
  currentPassword: string;
  phone: string;
  textedCode: string;
}

/** Adds a number that sign-in codes can be texted to. */
export function TextBackupStep({ savedPhone, onClose }: { savedPhone: string; onClose: () => void }) {
  const { t, attempt, passwordProblem, codeProblem } = useProtectionStep();
  // `number` holds the normalised digits that the code was sent to, for comparison with what the
  // field says now.
  const [sent, setSent] = useState<PhoneCodeSent & { number: string }>();
  const [isSending, setIsSending] = useState(false);
  // Compares digits, so only a different number matters: "+49 170 1234567" and "491701234567" are
  // the same. Changing a digit hides the code field and makes the next submission send a new code;
  // typing the old number again brings the field back.
  const awaitsCode = ({ phone }: Values) => !!sent && sent.number === normalisePhone(phone);

  async function sendCode(number: string): Promise<void> {
    async function work(): Promise<void> {
      // Saving comes first because the request for the code takes no number. `sent` is set after
      // both, so a failure in either doesn't ask for a code that wasn't sent.
      await savePhoneNumber(number);
      const answer = await sendPhoneVerificationCode();
      setSent({ ...answer, number });
      notifySuccess(answer.devCode ? answer.message : t("phoneCodeSent"));
    }
    setIsSending(true);
    await attempt(work, { failure: "phoneSaveFailed" });
    // Reached after a failed send too, since `attempt` answers false instead of passing the error
    // on.
    setIsSending(false);
  }

  async function submit(values: Values): Promise<void> {
    // The fallback satisfies the type: validation already reports a number that can't be
    // normalised.
    if (!awaitsCode(values)) return sendCode(normalisePhone(values.phone) ?? "");
    // The password is asked for from the start but only goes out here, with the code.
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
          <FieldRow>
            <PasswordField isFirst name="currentPassword" label={t("passwordLabel")} autoComplete="current-password" />
            <PhoneField name="phone" label={t("phoneLabel")} placeholder={t("phonePlaceholder")} />
          </FieldRow>
          {sent && awaitsCode(form.values) && (
            <>
              {sent.devCode && <Callout>{t("localCodeHint", { code: sent.devCode })}</Callout>}
              <FieldRow>
                <TextedCodeField sent={sent} label={t("phoneCodeLabel")} />
                <Button
                  variant="ghost"
                  fitContent
                  className="tw:sm:mt-7"
                  isLoading={isSending}
                  onClick={() => void sendCode(sent.number)}
                >
                  {t("resendPhoneCode")}
                </Button>
              </FieldRow>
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

/** Each new code empties the field; one that a development server hands out is filled in. */
function TextedCodeField({ sent, label }: { sent: PhoneCodeSent; label: string }) {
  const { set } = useField<string>("textedCode");
  // Keeps `set` out of the effect's dependencies, so a new `set` function doesn't run the effect
  // again and overwrite what the user is typing.
  const fill = useEffectEvent(set);
  // Depends on the `sent` object, not on its code: every successful send stores a new object, so
  // sending again resets the field even if both answers are alike.
  useEffect(() => fill(sent.devCode ?? ""), [sent]);
  return <CodeField name="textedCode" label={label} />;
}
