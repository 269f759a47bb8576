/*
 * Shows a corner card that offers a passkey after a sign-in. The outer component consumes the
 * tab's login mark, then checks the stored dismissals, the device and the user's existing passkeys
 * before it shows the card. Finishing the add hides the card, while dismissing it also stores a
 * snooze. As long as it is up, the card looks on a timer for the walkthrough's dialog and moves
 * out of its way.
 */
import { FingerprintPattern } from "lucide-react";
import { useEffect, useId, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { isDesktop } from "@/kernel/desktop";
import { isSharedComputer } from "@/kernel/session/shared-computer";
import { Button } from "@/kit/actions/Button";
import { AuthLayoutWarning } from "../AuthLayoutWarning";
import { hasPlatformAuthenticator } from "./capabilities";
import { consumePromptAfterLogin, readEnrollmentRecord, snoozeEnrollmentPrompt } from "./enrollment-state";
import { listPasskeys } from "./passkey-service";
import { placeEnrollmentPrompt } from "./prompt-placement";
import { useAddPasskey } from "./useAddPasskey";
import { usePasskeyAccess } from "../usePasskeyAccess";

/**
 * The third dismissal ends the offers to this user in this browser, even once the snooze has run
 * out.
 */
const MOST_DISMISSALS = 3;

async function isWorthAsking(userId: string): Promise<boolean> {
  const { dismissals, snoozeUntil } = readEnrollmentRecord(userId);
  if (isSharedComputer() || dismissals >= MOST_DISMISSALS || snoozeUntil > Date.now()) return false;
  // The passkeys are requested from the platform only when the stored record and the device
  // already allow the offer. On the desktop the question about this device's authenticator is
  // skipped.
  return (isDesktop() || (await hasPlatformAuthenticator())) && (await listPasskeys()).length === 0;
}

/** After a sign-in with a password, offers a passkey for the next time. */
export function PasskeyEnrollmentPrompt({ userId }: { userId: string }) {
  const { hasAccess } = usePasskeyAccess();
  const [isShown, setIsShown] = useState(false);
  useEffect(() => {
    // Consuming clears the mark, so hasAccess has to be tested first: while access is still
    // missing, the mark is left for a later run of this effect. A failed check is swallowed and
    // the card stays hidden.
    if (hasAccess && consumePromptAfterLogin()) isWorthAsking(userId).then(setIsShown, () => {});
  }, [hasAccess, userId]);

  function dismiss(): void {
    snoozeEnrollmentPrompt(userId);
    setIsShown(false);
  }

  return hasAccess && isShown ? <Prompt onAdded={() => setIsShown(false)} onDismiss={dismiss} /> : null;
}

function Prompt({ onAdded, onDismiss }: { onAdded: () => void; onDismiss: () => void }) {
  const { t } = useTranslation("auth");
  const titleId = useId();
  const { add, isRunning, failure } = useAddPasskey(onAdded);
  const { box, top } = usePlaceBesideWalkthrough();
  return (
    <section
      ref={box}
      aria-labelledby={titleId}
      style={top === undefined ? undefined : { top, bottom: "auto" }}
      data-corner-card
      className="tw:fixed tw:right-[calc(var(--docked-width,0px)+16px)] tw:bottom-4 tw:z-(--z-sidebar) tw:flex tw:w-[min(360px,100vw-32px)] tw:gap-3 tw:rounded-card tw:bg-surface tw:p-4 tw:shadow-floating tw:transition tw:duration-300 tw:ease-calm tw:starting:translate-y-3 tw:starting:opacity-0"
    >
      <span className="tw:grid tw:size-10 tw:shrink-0 tw:place-items-center tw:rounded-full tw:bg-accent-soft tw:text-accent">
        <FingerprintPattern aria-hidden size={20} />
      </span>
      <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-1">
        <h2 id={titleId} className="tw:font-semibold">
          {t("passkeys.prompt.title")}
        </h2>
        <p className="tw:text-sm tw:text-ink-soft">{t("passkeys.prompt.body")}</p>
        {failure && <AuthLayoutWarning>{failure}</AuthLayoutWarning>}
        <div className="tw:mt-2 tw:flex tw:flex-wrap tw:gap-2">
          <Button size="sm" isLoading={isRunning} onClick={add}>
            {t("passkeys.prompt.add")}
          </Button>
          <Button size="sm" variant="ghost" onClick={onDismiss}>
            {t("passkeys.prompt.notNow")}
          </Button>
        </div>
      </div>
    </section>
  );
}

const LOOK_EVERY_MS = 300;

/** A first sign-in also starts the home's walkthrough, whose card moves from step to step. */
function usePlaceBesideWalkthrough() {
  const box = useRef<HTMLElement>(null);
  const [top, setTop] = useState<number>();
  useEffect(() => {
    // The walkthrough's card is looked up in the document by selector, so its moves and its
    // closing are noticed by polling.
    const timer = setInterval(() => {
      const card = document.querySelector("[data-above-modals] > [role=dialog]")?.getBoundingClientRect();
      // The placement uses the prompt's left, right and height but not its current top, so a
      // prompt that has already moved does not sway the next result. Undefined returns it to the
      // bottom corner that its classes give it.
      setTop(card && box.current ? placeEnrollmentPrompt(box.current.getBoundingClientRect(), card) : undefined);
    }, LOOK_EVERY_MS);
    return () => clearInterval(timer);
  }, []);
  return { box, top };
}
