/*
 * Sets up an authenticator app in two forms, one after the other. The password form fetches the
 * setup; once that is in state, the second form shows its image and secret and asks for a
 * six-digit code. Both requests run through `attempt`, which reports failures and reads the status
 * again after a success.
 */
import { useState } from "react";
import { AuthForm } from "@/auth/AuthForm";
import { CodeField } from "@/auth/fields";
import { createAuthenticatorSetup, setTwoFactorStatus, type AuthenticatorSetup } from "@/auth/two-factor-api";
import { accountTwoFactorSetupWalkthrough } from "@/kit/walkthrough/definitions/account";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { FormButtons } from "../settings/FormButtons";
import { SecretValue } from "../settings/SecretValue";
import { PasswordStep } from "./PasswordStep";
import { useProtectionStep } from "./steps";

const { anchors } = accountTwoFactorSetupWalkthrough;

/** The password, then the code to scan and the first code of the app. */
export function AuthenticatorSetupStep({ onDone, onCancel }: { onDone: () => void; onCancel: () => void }) {
  const { t, attempt, codeProblem } = useProtectionStep();
  // The password is kept beside the setup because turning protection on sends it again with the
  // code. Both are gone when the component unmounts.
  const [setup, setSetup] = useState<AuthenticatorSetup & { password: string }>();
  // Waits for the setup, since the elements that carry its anchors are only rendered in the second
  // form.
  useWalkthrough(accountTwoFactorSetupWalkthrough, { enabled: !!setup });

  if (!setup) {
    // State is set only after the request succeeds. A rejection passes to `attempt`, and the
    // password form stays for another try.
    const show = async (password: string) => setSetup({ ...(await createAuthenticatorSetup(password)), password });
    return (
      <PasswordStep
        explanation={t("secretExplain")}
        hint={t("passwordHint")}
        submitLabel={t("showSetup")}
        onSubmit={(password) => attempt(() => show(password), { failure: "secretFailed" })}
        onCancel={onCancel}
      />
    );
  }

  const turnOn = async ({ appCode }: { appCode: string }) => {
    const work = () => setTwoFactorStatus({ status: 1, password: setup.password, verificationCode: appCode });
    // After a refused code the same setup stays on screen, so the user can enter the next code
    // without scanning again.
    if (await attempt(work, { success: "enabledSuccess", failure: "enableFailed" })) onDone();
  };
  return (
    <AuthForm
      initialValues={{ appCode: "" }}
      validate={({ appCode }) => ({ appCode: codeProblem(appCode, "codeInvalid") })}
      onSubmit={turnOn}
    >
      <div data-walkthrough={anchors.start} className="tw:flex tw:gap-5 tw:max-sm:flex-col">
        <img
          src={setup.qr}
          alt={t("qrAlt")}
          className="tw:size-44 tw:shrink-0 tw:self-center tw:rounded-control tw:border tw:border-line tw:p-1.5"
        />
        <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:justify-center tw:gap-2">
          <p>{t("scanExplain")}</p>
          <p className="tw:mt-2 tw:text-sm tw:text-ink-soft">{t("manualSecret")}</p>
          <SecretValue wraps value={setup.secret} copyLabel={t("copySecret")} />
        </div>
      </div>
      <div data-walkthrough={anchors.field} className="tw:sm:max-w-80">
        <CodeField name="appCode" label={t("codeLabel")} placeholder={t("codePlaceholder")} />
      </div>
      <FormButtons submitLabel={t("confirmEnable")} onCancel={onCancel} />
    </AuthForm>
  );
}
