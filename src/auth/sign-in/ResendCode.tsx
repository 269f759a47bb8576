/*
 * Shows the line that asks for another code, with its button locked while a sending runs or the
 * countdown lasts. The countdown is read from the shared storage, so a wait begun by the first
 * sending on another screen counts here too.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { sentenceGap } from "@/kit/values/sentences";
import { AuthLayoutWarning } from "../AuthLayoutWarning";
import { AuthLinkButton } from "../AuthLinkButton";
import { AuthNotice } from "../AuthNotice";
import { useAttempt } from "../useAttempt";
import { useSecondsUntilResend } from "./code-countdown";

/**
 * Pads the seconds but not the minutes: 65 gives "1:05" and 9 gives "0:09".
 */
const toClock = (seconds: number): string => `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, "0")}`;

/** Offers another e-mailed code once the wait for it is over. `send` starts the next wait, and says whether a code went out. */
export function ResendCode({ send }: { send: () => Promise<boolean> }) {
  const { t } = useTranslation("auth");
  const seconds = useSecondsUntilResend();
  const { run, isRunning, failure } = useAttempt();
  // Never reset after a success; the notice also asks for `seconds > 0`, so it goes when the wait
  // ends.
  const [isResent, setIsResent] = useState(false);
  return (
    <>
      {isResent && seconds > 0 && <AuthNotice>{t("verificationForm.codeSent")}</AuthNotice>}
      {failure && <AuthLayoutWarning>{failure}</AuthLayoutWarning>}
      <p className="tw:text-center tw:text-sm tw:text-ink-soft">
        {t("newSignin.didNotGetCode")}
        {sentenceGap()}
        <AuthLinkButton
          className="tw:tabular-nums"
          disabled={isRunning || seconds > 0}
          onClick={() => void run(() => send().then(setIsResent))}
        >
          {seconds ? t("newSignin.resendIn", { time: toClock(seconds) }) : t("newSignin.sendNewCode")}
        </AuthLinkButton>
      </p>
    </>
  );
}
