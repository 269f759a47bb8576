/*
 * Lets the holder of an enrolment token make a passkey in this browser. The button runs the
 * attempt, and success replaces it with a notice. Without a token there is no button, only the
 * warning that the enrolment has expired.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { sentences } from "@/kit/values/sentences";
import { AuthLayout } from "../AuthLayout";
import { AuthLayoutWarning } from "../AuthLayoutWarning";
import { AuthNotice } from "../AuthNotice";
import { AuthButton } from "../AuthForm";
import { useAttempt } from "../useAttempt";
import { enrollmentToken } from "../handoff/link-tokens";
import { usePageTitle } from "../page/usePageTitle";
import { explainBrowserFailure } from "./browser-failure";
import { createPasskey } from "./passkey-service";

/** Where the desktop application sends its user to add a passkey. */
export function PasskeyEnrollmentPage() {
  const { t } = useTranslation("auth");
  // The reader is passed as a lazy initialiser, so the token stays in state after add overwrites
  // the kept one.
  const [token] = useState(enrollmentToken.read);
  const [isAdded, setIsAdded] = useState(false);
  const { run, isRunning, failure } = useAttempt(t("passkeys.enrol.failed"));
  usePageTitle(t("passkeys.enrol.title"));

  async function add(): Promise<void> {
    // False means that no passkey came of it, for instance because the person closed the prompt:
    // the button stays for another try.
    if (!(await createPasskey(token).catch(explainBrowserFailure(t)))) return;
    // Reached only after the platform has accepted the passkey, so a failed attempt leaves the
    // token in place.
    enrollmentToken.keep("");
    setIsAdded(true);
  }

  const problem = token ? failure : t("passkeys.enrol.expired");
  return (
    <AuthLayout title={t("passkeys.enrol.title")} subtitle={t("passkeys.prompt.body")}>
      {problem && <AuthLayoutWarning>{problem}</AuthLayoutWarning>}
      {isAdded && <AuthNotice>{sentences(t("passkeys.enrol.added"), t("passkeys.enrol.backToApp"))}</AuthNotice>}
      {token && !isAdded && (
        <AuthButton isLoading={isRunning} onClick={() => void run(add)}>
          {t("passkeys.prompt.add")}
        </AuthButton>
      )}
    </AuthLayout>
  );
}
