/*
 * Loads the Turnstile script when it is needed and declares the part of `window.turnstile` that is
 * used.
 */
import { loadScript } from "../browser/load-script";

export interface ChallengeSettings {
  sitekey: string;
  action: string;
  theme: "auto" | "light" | "dark";
  size: "normal" | "compact" | "flexible";
  callback: (token: string) => void;
  "error-callback": () => void;
  "expired-callback": () => void;
}

declare global {
  interface Window {
    turnstile?: {
      render: (box: HTMLElement, settings: ChallengeSettings) => string;
      reset: (widget: string) => void;
      remove: (widget: string) => void;
    };
  }
}

const SCRIPT_ID = "cf-turnstile-script";

export async function loadBotCheckScript(address: string): Promise<void> {
  // Once the script has run, further calls end here.
  if (window.turnstile) return;
  // With `render=explicit` the script draws nothing by itself; the caller has to call `render`.
  await loadScript(`${address}?render=explicit`, { id: SCRIPT_ID }).catch((cause: unknown) => {
    throw new Error("turnstile script failed", { cause });
  });
}
