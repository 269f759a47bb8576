/*
 * Shows the sign-in controls that can work here, below a divider. The requested ways are filtered
 * by their isOffered checks and keep the order in which they came. The controls share one
 * onAccepted, which completes the sign-in before the caller is told.
 */
import { useTranslation } from "react-i18next";
import { canUseBrowserPasskeys } from "../passkeys/capabilities";
import { PasskeySignIn } from "../passkeys/PasskeySignIn";
import { invitationTokenOf } from "../post-auth-next";
import { useCompleteSignIn } from "../sign-in/useSignIn";
import { AppleSignInButton, isAppleOffered } from "./AppleSignInButton";
import { canUseDesktopPasskeyHandoff } from "./desktop-handoff";
import { GoogleSignIn, isGoogleOffered } from "./GoogleSignIn";

interface OtherWaysInProps {
  ways: readonly ("google" | "apple" | "passkey")[];
  onSignedIn?: () => void;
}

/**
 * Filtering and drawing both look a way up here by name, so a new name in ways needs an entry too.
 */
const controls = {
  google: { Control: GoogleSignIn, isOffered: isGoogleOffered },
  apple: { Control: AppleSignInButton, isOffered: isAppleOffered },
  passkey: { Control: PasskeySignIn, isOffered: () => canUseDesktopPasskeyHandoff() || canUseBrowserPasskeys() },
};

/** The ways to sign in without a password, as far as this deployment and this browser have them. */
export function OtherWaysIn({ ways, onSignedIn }: OtherWaysInProps) {
  const { t } = useTranslation("auth");
  const completeSignIn = useCompleteSignIn();
  const offered = ways.filter((way) => controls[way].isOffered());
  // With no way left the divider disappears as well.
  if (!offered.length) return null;

  // The outcome a control passes is not used. When completeSignIn answers with something falsy,
  // onSignedIn is not called.
  async function onAccepted(): Promise<void> {
    if (await completeSignIn()) onSignedIn?.();
  }

  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <p className="tw:mb-2 tw:flex tw:items-center tw:gap-3 tw:text-xs tw:text-ink-faint tw:before:h-px tw:before:grow tw:before:bg-line tw:after:h-px tw:after:grow tw:after:bg-line">
        {t("signupPage.or")}
      </p>
      {offered.map((way) => {
        const { Control } = controls[way];
        return <Control key={way} {...invitationTokenOf(location.search)} onAccepted={onAccepted} />;
      })}
    </div>
  );
}
