/*
 * Signs a person in with Google in one of two ways. In a browser Google's script draws the button
 * and hands a credential to a callback; on the desktop a plain button starts the shell's sign-in,
 * which brings back a code. Either result is posted with the invitation token, and onAccepted
 * follows only when the post has succeeded. Both ways go through the same run, whose state and
 * failure ProviderNote shows.
 */
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { appConfig } from "@/kernel/config";
import { getDesktop, isDesktop } from "@/kernel/desktop";
import { loadScript } from "@/kit/browser/load-script";
import { AuthButton } from "../AuthForm";
import { useAttempt } from "../useAttempt";
import { fromBrowser } from "./desktop-handoff";
import { postGoogleCredential, postGoogleDesktopCode } from "../oauth";
import type { ProviderProps } from "./provider-props";
import { ProviderNote } from "./ProviderNote";

interface GoogleCredentialResult {
  credential?: string;
}

declare global {
  namespace google {
    const accounts: {
      id: {
        initialize(settings: { client_id: string; callback: (result: GoogleCredentialResult) => void }): void;
        renderButton(box: HTMLElement, look: Record<string, string | number>): void;
      };
    };
  }
}

const WIDEST_BUTTON = 400;

/**
 * The desktop needs the shell's own method and no client ID; a browser needs the client ID.
 */
export const isGoogleOffered = (): boolean =>
  isDesktop() ? typeof getDesktop()?.googleSignIn === "function" : !!appConfig.GOOGLE_CLIENT_ID;

export function GoogleSignIn({ invitationToken, onAccepted }: ProviderProps) {
  const { t } = useTranslation("auth");
  const { run, isRunning, failure } = useAttempt(t("googleSignIn.failed"));

  async function signInWithCredential({ credential }: GoogleCredentialResult): Promise<void> {
    if (!credential) throw new Error("Google gave no credential");
    await postGoogleCredential(credential, invitationToken);
    await onAccepted({});
  }

  async function handleDesktopGoogleSignIn(): Promise<void> {
    const desktop = getDesktop();
    try {
      // Empty without a desktop, or when the session cookie changed while the person was in the
      // browser. Nothing is posted then, and no failure is raised.
      const returned = desktop && (await fromBrowser(desktop.googleSignIn()));
      if (!returned) return;
      await postGoogleDesktopCode(returned, invitationToken);
      await onAccepted({});
    } catch (error) {
      console.error(
        "Desktop Google sign-in failed",
        failureStatus(error) ?? "",
        error instanceof Error ? error.message : "",
      );
      // Thrown again after logging, so that run learns of the failure too.
      throw error;
    }
  }

  // In a browser the loading button replaces Google's during an attempt. That unmounts
  // GoogleButton, which draws itself afresh afterwards.
  return (
    <div>
      {isDesktop() || isRunning ? (
        <AuthButton variant="tertiary" isLoading={!isDesktop()} onClick={() => void run(handleDesktopGoogleSignIn)}>
          {t("signInWithGoogle")}
        </AuthButton>
      ) : (
        <GoogleButton onResult={(result) => void run(() => signInWithCredential(result))} />
      )}
      <ProviderNote isRunning={isRunning} failure={failure} />
    </div>
  );
}

/** Google's own button, drawn by its script. */
function GoogleButton({ onResult }: { onResult: (result: GoogleCredentialResult) => void }) {
  const { t, i18n } = useTranslation("auth");
  const box = useRef<HTMLDivElement>(null);
  const [isBlocked, setIsBlocked] = useState(false);
  // Calls the latest onResult without being a dependency. The parent passes a new function at each
  // render, which would otherwise redraw the button each time.
  const report = useEffectEvent(onResult);
  const locale = i18n.language;

  useEffect(() => {
    if (isBlocked) return undefined;
    // The script may arrive after the button has gone or the language has changed; the cleanup
    // sets this so that an outdated draw does nothing.
    let isGone = false;
    function draw() {
      if (isGone || !box.current) return;
      // A box 320 pixels wide gives a button of 320, one of 600 gives 400.
      const width = Math.min(box.current.clientWidth, WIDEST_BUTTON);
      google.accounts.id.initialize({ client_id: appConfig.GOOGLE_CLIENT_ID, callback: (result) => report(result) });
      google.accounts.id.renderButton(box.current, {
        size: "large",
        text: "continue_with",
        logo_alignment: "center",
        width,
        locale,
      });
    }
    // Reached when the script fails to load and also when draw throws. Coming back online clears
    // isBlocked, which brings the box back and runs the effect again.
    function giveUp() {
      setIsBlocked(true);
      addEventListener("online", () => setIsBlocked(false), { once: true });
    }
    loadScript(appConfig.GOOGLE_SIGN_IN_SCRIPT).then(draw).catch(giveUp);
    return () => void (isGone = true);
  }, [locale, isBlocked]);

  if (isBlocked) return <p className="tw:text-center tw:text-sm tw:text-ink-soft">{t("googleSignIn.unavailable")}</p>;
  return <div ref={box} className="tw:flex tw:h-10 tw:justify-center" />;
}
