/*
 * Draws the Apple button and carries one sign-in attempt from the click to the platform's answer.
 * A click gets a credential from the desktop shell or from Apple's script, posts it, and passes
 * the outcome to onAccepted. Where the shell has no native sheet, the attempt moves to a page in
 * the person's browser. A refusal for want of a name keeps the credential in state, and the name
 * dialog sends it again with the name added.
 */
import { Suspense, useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { failureCode, ShownFailure } from "@/kernel/api/failures";
import { appConfig } from "@/kernel/config";
import { isDesktop } from "@/kernel/desktop";
import { lazyPart } from "@/kit/lazy-part";
import { AuthButton } from "../AuthForm";
import { useAttempt } from "../useAttempt";
import { askAppleInBrowser, askAppleNatively, loadApple } from "./apple";
import { canUseDesktopPasskeyHandoff, signInThroughBrowser } from "./desktop-handoff";
import { postAppleCredential, type AppleCredential } from "../oauth";
import type { ProviderProps } from "./provider-props";
import { ProviderNote } from "./ProviderNote";

const AppleNameDialog = lazyPart(async () => (await import("./AppleNameDialog")).AppleNameDialog);

export const isAppleOffered = (): boolean => isDesktop() || !!appConfig.APPLE_CLIENT_ID;

export function AppleSignInButton({ onAccepted, ...purpose }: ProviderProps) {
  const { t } = useTranslation("auth");
  const { run, isRunning, failure } = useAttempt(t("appleSignIn.failed"));
  // Nobody tells the desktop application that its page in the browser was closed, so one can always begin anew there.
  const isBusy = isRunning && !isDesktop();
  // The credential that was refused for lacking a name. The dialog is open as long as this is set.
  const [nameless, setNameless] = useState<AppleCredential>();

  // Browsers open Apple's window only straight after a click, so its script has to be there before.
  useEffect(() => {
    if (!isDesktop()) loadApple().catch(() => {});
  }, []);

  const unavailable = () => Promise.reject(new ShownFailure(t("appleSignIn.unavailable")));
  const send = async (credential: AppleCredential) =>
    void (await onAccepted(await postAppleCredential(credential, purpose)));

  async function signIn(): Promise<void> {
    // Both handlers sit in one then, so only a script that fails to load is told as unavailable. A
    // failure in Apple's window passes on unchanged.
    const credential = isDesktop() ? await askAppleNatively() : await loadApple().then(askAppleInBrowser, unavailable);
    // A closed window gives null, which matches neither branch, so the attempt ends without a
    // failure.
    if (credential === "unavailable") {
      if (!canUseDesktopPasskeyHandoff()) return unavailable();
      if (await signInThroughBrowser("apple", purpose.invitationToken)) await onAccepted({});
    } else if (credential) {
      await send(credential).catch((refusal: unknown) => {
        // Only name_required is held back, since the dialog can mend it; other refusals go on to
        // run.
        if (failureCode(refusal) !== "name_required") throw refusal;
        setNameless(credential);
      });
    }
  }

  return (
    <div>
      <AuthButton variant="tertiary" disabled={isBusy} onClick={() => void run(signIn)}>
        <span className="tw:flex tw:items-center tw:gap-2">
          <AppleMark />
          {t(isBusy ? "signInWithApple.busy" : "signInWithApple.label")}
        </span>
      </AuthButton>
      <ProviderNote isRunning={isRunning} failure={failure} />
      <Suspense>
        {nameless && (
          <AppleNameDialog
            known={nameless}
            onSubmit={(name) => send({ ...nameless, ...name })}
            onClose={() => setNameless(undefined)}
          />
        )}
      </Suspense>
    </div>
  );
}

const AppleMark = () => (
  <svg aria-hidden width={16} height={16} viewBox="0 0 24 24" fill="currentColor" className="tw:-mt-0.5">
    <path d="M12 7c1.3 0 2.4-1.2 4.4-1.1 1.7.1 3.3.9 4.2 2.3-3.4 2.2-2.9 7 .7 8.6-.9 2.5-3 6.2-5.3 6.2-1.5 0-2.1-.9-3.9-.9s-2.5.9-3.9.9C5.6 23 2.5 18 2.5 13.5 2.5 8.5 5.4 6 8.2 6 9.9 6 10.9 7 12 7Zm-.1-1.6C11.7 3 13.9.7 16.3.5c.3 2.5-2 5.1-4.4 4.9Z" />
  </svg>
);
