/*
 * Shows whether two-factor sign-in is on and leads through turning it on or off and adding or
 * removing the text backup. The status comes from the query, while `step` says which form replaces
 * the summary; `content` picks the view from both. The forms do their work through `attempt`,
 * which reads the status again before it reports success, so the summary is already up to date
 * when a step closes.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import {
  clearPhoneVerification,
  fetchTwoFactorStatus,
  setTwoFactorStatus,
  type TwoFactorStatus,
} from "@/auth/two-factor-api";
import { Badge } from "@/kit/badges/Badge";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { accountTwoFactorWalkthrough } from "@/kit/walkthrough/definitions/account";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { accountKeys } from "../settings/account";
import { SectionFailure } from "../settings/SectionFailure";
import { AuthenticatorSetupStep } from "./AuthenticatorSetupStep";
import { PasswordStep } from "./PasswordStep";
import { useProtectionStep } from "./steps";
import { TextBackupStep } from "./TextBackupStep";

const { anchors } = accountTwoFactorWalkthrough;

/**
 * Adds a plus only in front of a leading digit: "491701234567" becomes "+491701234567", while a
 * number that has its plus, or an empty one, stays as it is.
 */
const withPlus = (phone: string): string => phone.replace(/^(?=\d)/, "+");

/** `introduces` lets its walkthrough start by itself. */
export function TwoFactorSection({ introduces }: { introduces: boolean }) {
  const { t, attempt } = useProtectionStep();
  const { confirm, dialog } = useConfirm();
  const protection = useQuery({ queryKey: accountKeys.twoFactor, queryFn: fetchTwoFactorStatus });
  // Undefined stands for the summary, without a form.
  const [step, setStep] = useState<"turnOn" | "turnOff" | "addText" | "removeText">();
  const close = () => setStep(undefined);
  // Held back until the status is there and while a step is open, because the button it points to
  // is only rendered in the summary.
  useWalkthrough(accountTwoFactorWalkthrough, { enabled: introduces && protection.isSuccess && !step });

  async function turnOff(password: string): Promise<void> {
    // Asked after the password was entered. Declining sends nothing and leaves the password form
    // open.
    if (!(await confirm({ title: t("confirmDisable"), confirmLabel: t("turnOff"), tone: "danger" }))) return;
    const work = () => setTwoFactorStatus({ status: 0, password });
    // A failure, such as a refused password, keeps the form open for another try.
    if (await attempt(work, { success: "disabledSuccess", failure: "disableFailed" })) close();
  }

  async function removeText(password: string): Promise<void> {
    const question = { title: t("confirmRemoveTextBackup"), confirmLabel: t("removeTextBackup") };
    if (!(await confirm({ ...question, tone: "danger" }))) return;
    const work = () => clearPhoneVerification(password);
    if (await attempt(work, { success: "textBackupRemoved", failure: "removeTextBackupFailed" })) close();
  }

  // Called with loaded data only. A step that applies returns its form; otherwise the summary at
  // the end is shown.
  function content({ status, phone, phoneVerified }: TwoFactorStatus): ReactNode {
    // Turning protection on leads straight to the offer of a text backup, which the user may skip.
    if (step === "turnOn") return <AuthenticatorSetupStep onDone={() => setStep("addText")} onCancel={close} />;
    // With a verified number this falls through to the summary. That covers an account that
    // already had one when protection was turned on, and the moment after verifying, when the new
    // status arrives before `close` runs.
    if (step === "addText" && !phoneVerified) return <TextBackupStep savedPhone={withPlus(phone)} onClose={close} />;
    if (step === "turnOff")
      return (
        <PasswordStep
          isDanger
          explanation={t("disableExplain")}
          submitLabel={t("turnOff")}
          onSubmit={turnOff}
          onCancel={close}
        />
      );
    if (step === "removeText")
      return (
        <PasswordStep
          isDanger
          explanation={t("removeTextBackupExplain")}
          submitLabel={t("removeTextBackup")}
          onSubmit={removeText}
          onCancel={close}
        />
      );
    // The summary's main button offers the opposite of the present status: 0 leads to `turnOn`, 1
    // to `turnOff`.
    const action = status ? "turnOff" : "turnOn";
    return (
      <div className="tw:flex tw:flex-col tw:gap-3">
        {status === 1 && (
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:rounded-control tw:border tw:border-line tw:px-3 tw:py-2.5">
            <div className="tw:grow tw:basis-56">
              <p className="tw:font-medium">{t("phoneBackupTitle")}</p>
              <p className="tw:text-xs tw:text-ink-soft">
                {phoneVerified ? t("smsReady", { phone: withPlus(phone) }) : t("statusOff")}
              </p>
            </div>
            <Button variant="tertiary" size="xs" onClick={() => setStep(phoneVerified ? "removeText" : "addText")}>
              {t(phoneVerified ? "removeTextBackup" : "addTextBackup")}
            </Button>
          </div>
        )}
        <Button variant="tertiary" fitContent data-walkthrough={anchors.action} onClick={() => setStep(action)}>
          {t(action)}
        </Button>
      </div>
    );
  }

  // Also false before the status has loaded, but the badge isn't shown until there is data.
  const isOn = protection.data?.status === 1;
  return (
    <Card
      icon="security"
      title={t("title")}
      aria-label={t("title")}
      subtitle={t("description")}
      data-walkthrough={anchors.intro}
      addition={
        protection.data && (
          <Badge size="small" variant={isOn ? "success" : "silver"} text={t(isOn ? "statusOn" : "statusOff")} />
        )
      }
    >
      {protection.data && content(protection.data)}
      {protection.isPending && <LoadingPanel rows={1} label={t("loading")} />}
      {protection.isLoadingError && (
        <SectionFailure of={protection} message={t("loadFailed")} retryLabel={t("retry")} />
      )}
      {dialog}
    </Card>
  );
}
