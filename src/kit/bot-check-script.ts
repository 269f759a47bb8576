/**
 * Describes the Turnstile widget's settings and its `window` object, and loads its script into the
 * page. Callers share one loading promise, so asking several times at once adds a single script
 * tag. A load error clears both the tag and the promise before it rejects.
 */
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
  // Missing until the script has run, so wait for `loadBotCheckScript` before using it.
  interface Window {
    turnstile?: {
      render: (box: HTMLElement, settings: ChallengeSettings) => string;
      reset: (widget: string) => void;
      remove: (widget: string) => void;
    };
  }
}

const SCRIPT_ID = "cf-turnstile-script";
const ADDRESS: string =
  import.meta.env.VITE_BOT_CHECK_SCRIPT ?? "https://challenges.cloudflare.com/turnstile/v0/api.js";

let loading: Promise<void> | undefined;

function addScript(): HTMLElement {
  const script = document.createElement("script");
  // With explicit rendering no widget is drawn until `render` is called with a box.
  Object.assign(script, { id: SCRIPT_ID, async: true, defer: true, src: `${ADDRESS}?render=explicit` });
  return document.head.appendChild(script);
}

export function loadBotCheckScript(): Promise<void> {
  if (window.turnstile) return Promise.resolve();
  loading ??= new Promise((resolve, reject) => {
    const script = document.getElementById(SCRIPT_ID) ?? addScript();
    script.addEventListener("load", () => resolve());
    script.addEventListener("error", () => {
      // A script that has failed reports nothing more: the next caller needs a new one.
      script.remove();
      loading = undefined;
      reject(new Error("turnstile script failed"));
    });
  });
  return loading;
}
