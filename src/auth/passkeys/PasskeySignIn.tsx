/*
 * Signs a visitor in with a passkey in two ways. On mount it quietly offers passkeys in the
 * autofill of a field marked for them. A press of the button withdraws that offer and asks openly,
 * or goes through the browser when the desktop handoff is available. An assertion from either way
 * passes through send, which gives the platform's answer to onAccepted.
 */
import { FingerprintPattern } from "lucide-react";
import { useEffect, useEffectEvent, useRef } from "react";
import { useTranslation } from "react-i18next";
import { isDesktop } from "@/kernel/desktop";
import { AuthButton } from "../AuthForm";
import { useAttempt } from "../useAttempt";
import { canUseDesktopPasskeyHandoff, signInThroughBrowser } from "../providers/desktop-handoff";
import type { ProviderProps } from "../providers/provider-props";
import { ProviderNote } from "../providers/ProviderNote";
import { explainBrowserFailure } from "./browser-failure";
import { hasConditionalPasskeyUi } from "./capabilities";
import type { PasskeyAssertion } from "./passkey";
import { askForPasskey, signInWithPasskey } from "./passkey-service";

export function PasskeySignIn({ onAccepted, ...purpose }: ProviderProps) {
  const { t } = useTranslation("auth");
  const { run, isRunning, failure } = useAttempt(t("passkeys.failed"));
  // On the desktop the button stays enabled and keeps its label while an attempt runs.
  const isBusy = isRunning && !isDesktop();
  const autofill = useRef<AbortController>(undefined);

  const send = async (assertion: PasskeyAssertion) => onAccepted(await signInWithPasskey(assertion, purpose));

  // An effect event, so that the effect below can run on mount alone and still reach the latest
  // onAccepted and purpose.
  const sendFromAutofill = useEffectEvent((assertion: PasskeyAssertion) => run(() => send(assertion)));
  useEffect(() => {
    const offer = (autofill.current = new AbortController());
    async function offerInAutofill(): Promise<void> {
      // The marked field has to be in the document by the time this effect runs, as the search is
      // not repeated.
      const hasField = !!document.querySelector("input[autocomplete~=webauthn]");
      if (!hasField || canUseDesktopPasskeyHandoff() || !(await hasConditionalPasskeyUi())) return;
      // Nobody has asked for this offer, so nobody is told when it can't be made.
      const assertion = await askForPasskey({ mediation: "conditional", signal: offer.signal }).catch(() => null);
      if (assertion) await sendFromAutofill(assertion);
    }
    void offerInAutofill();
    // The signal covers both the request for the options and the browser's own wait, so leaving
    // the page ends the offer at either stage.
    return () => offer.abort();
  }, []);

  async function signIn(): Promise<void> {
    // A browser holds one request for a passkey at a time.
    autofill.current?.abort();
    if (canUseDesktopPasskeyHandoff()) {
      // The handoff yields no assertion to send from here, hence the empty answer. A falsy result
      // ends the attempt without a sign-in.
      if (await signInThroughBrowser("passkey", purpose.invitationToken)) await onAccepted({});
      return;
    }
    const assertion = await askForPasskey().catch(explainBrowserFailure(t));
    // Null means that the person chose no passkey, which ends the attempt without a failure.
    if (assertion) await send(assertion);
  }

  return (
    <div>
      <AuthButton variant="tertiary" disabled={isBusy} onClick={() => void run(signIn)}>
        <span className="tw:flex tw:items-center tw:gap-2">
          <FingerprintPattern aria-hidden size={16} />
          {t(isBusy ? "passkeys.signingIn" : "passkeys.signIn")}
        </span>
      </AuthButton>
      <ProviderNote isRunning={isRunning} failure={failure} />
    </div>
  );
}
