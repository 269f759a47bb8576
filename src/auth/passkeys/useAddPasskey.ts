/*
 * Wraps adding a passkey in an attempt whose running state and failure the caller can show. In a
 * browser the passkey is made on the spot, while a desktop shell that can open the enrolment page
 * is given its address.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { getDesktop } from "@/kernel/desktop";
import { showToast } from "@/kit/popups/toast";
import { useAttempt } from "../useAttempt";
import { fromShell } from "../providers/desktop-handoff";
import { explainBrowserFailure } from "./browser-failure";
import { createPasskey, passkeyKeys, requestEnrollmentUrl } from "./passkey-service";

/** Adds a passkey for the signed-in user; the desktop application sends them to their own browser for it. */
export function useAddPasskey(onDone?: () => void) {
  const { t } = useTranslation("auth");
  const queryClient = useQueryClient();
  const { run, ...state } = useAttempt(t("passkeys.enrol.failed"));

  async function add(): Promise<void> {
    const desktop = getDesktop();
    // Tests for the method and not just for the desktop, so a shell without it makes the passkey
    // here.
    if (desktop?.openPasskeyEnrollment) {
      await fromShell(desktop.openPasskeyEnrollment(await requestEnrollmentUrl()));
      showToast(t("passkeys.enrol.inBrowser"), "info");
    } else {
      // Returning early skips onDone, so the prompt's card stays open when no passkey was made.
      if (!(await createPasskey().catch(explainBrowserFailure(t)))) return;
      showToast(t("passkeys.enrol.added"));
      await queryClient.invalidateQueries({ queryKey: passkeyKeys.list });
    }
    // On the desktop this follows the handover to the browser, when the passkey need not exist
    // yet.
    onDone?.();
  }

  return { ...state, add: () => void run(add) };
}
