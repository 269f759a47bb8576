/*
 * Mounts the bank's verification element and turns its events into an outcome for the prompt or a
 * problem to display. Each run of the effect has its own abort signal, which ends the
 * authorization, destroys the element and silences late news. A problem leaves the prompt open, so
 * that the user can restart or cancel.
 */
import { useEffect, useRef, useState } from "react";
import { authorizeBankSdk, BankNotConfiguredError, createBankElement } from "../account/bank-sdk";
import { ScaRetryError } from "../banking-errors";
import { bankingPath } from "../requests/banking-reads";
import { SerialRunBusyError } from "./run-serialized";
import type { OpenPrompt } from "./sca-prompts";

/** The keys of the texts under `sca.error`. */
type Problem =
  | "brandNotLoaded"
  | "clientIdNotConfigured"
  | "pageReloadRequired"
  | "loadFailed"
  | "verificationFailed"
  | "noTokenReturned"
  | "authenticationError";

interface Progress {
  isReady?: boolean;
  problem?: Problem;
}

function authorizationPath({ brandId, platformAccountId }: OpenPrompt): string | undefined {
  // A platform account takes precedence over a brand. With neither there is no path, and the check
  // reports "brandNotLoaded".
  if (platformAccountId)
    return `admin/airwallex-platform-accounts/${encodeURIComponent(platformAccountId)}/sca/authorize`;
  return brandId && bankingPath(brandId, "sca/authorize");
}

function problemOfStart(failure: unknown): Problem {
  if (failure instanceof BankNotConfiguredError) return "clientIdNotConfigured";
  return failure instanceof SerialRunBusyError ? "pageReloadRequired" : "loadFailed";
}

/** Runs the bank's own check in the element that is given `place`, and settles the prompt with its outcome. */
export function useVerification(prompt: OpenPrompt, userEmail: string, onCancel: () => void) {
  const place = useRef<HTMLDivElement>(null);
  const [progress, setProgress] = useState<Progress>({});
  const [session, setSession] = useState(0);

  useEffect(() => {
    const life = new AbortController();
    // News is merged, so a problem doesn't undo isReady.
    const tell = (news: Progress) => void (life.signal.aborted || setProgress((known) => ({ ...known, ...news })));

    async function start() {
      const path = authorizationPath(prompt);
      if (!path) return tell({ problem: "brandNotLoaded" });
      const element = await createBankElement("scaVerify", await authorizeBankSdk(path, life.signal), {
        userEmail,
        scaSessionCode: prompt.scaSessionCode || undefined,
      });
      // The effect may have ended while the element was being created. An abort listener added now
      // would never fire, so the element is destroyed here.
      if (life.signal.aborted || !place.current) return element.destroy();
      life.signal.addEventListener("abort", () => element.destroy());
      element.on("ready", () => tell({ isReady: true }));
      element.on("verificationSucceed", ({ token }) =>
        token ? prompt.resolve(token) : tell({ problem: "noTokenReturned" }),
      );
      element.on("scaSetupSucceed", () => prompt.reject(new ScaRetryError()));
      element.on("verificationFailed", () => tell({ problem: "verificationFailed" }));
      element.on("error", () => tell({ problem: "authenticationError" }));
      // The effect depends on onCancel, so a caller has to pass a stable function, or each render
      // would tear the element down.
      element.on("cancel", onCancel);
      element.mount(place.current);
    }
    start().catch((failure: unknown) => tell({ problem: problemOfStart(failure) }));
    return () => life.abort();
  }, [prompt, userEmail, onCancel, session]);

  function restart() {
    setProgress({});
    // The effect reads session only as a dependency: a new number destroys the old element and
    // starts another.
    setSession(session + 1);
  }
  return { place, ...progress, restart };
}
