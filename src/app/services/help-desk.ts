import { appConfig } from "@/kernel/config";
import { isInMobileApp } from "@/kernel/device";
import { isAtOrBelow } from "@/kernel/frame/navigation/page-info";
import { isLinkPage } from "@/kernel/link-pages";

declare global {
  interface Window {
    zE?: (part: "messenger", command: "open") => void;
    zESettings?: Record<string, unknown>;
  }
}

const SCRIPT_ID = "ze-snippet";
const LOADED = "zendeskLoaded";
const PATHS_WITHOUT_HELP = ["/get-app", "/welcome"];

export const offersHelp = (path: string): boolean =>
  !!appConfig.KSR_PUBLIC_ZENDESK_KEY &&
  !isInMobileApp() &&
  !isLinkPage(path) &&
  !PATHS_WITHOUT_HELP.some((base) => isAtOrBelow(path, base));

function loadZendesk(key = appConfig.KSR_PUBLIC_ZENDESK_KEY, settings: Record<string, unknown> = {}): void {
  window.zESettings = { ...window.zESettings, ...settings };
  if (document.getElementById(SCRIPT_ID)) return;
  const script = document.createElement("script");
  Object.assign(script, {
    id: SCRIPT_ID,
    async: true,
    src: `${appConfig.HELP_DESK_SCRIPT}?${new URLSearchParams({ key })}`,
  });
  script.addEventListener("load", () => document.dispatchEvent(new Event(LOADED)));
  document.head.append(script);
}

const openMessenger = () => window.zE?.("messenger", "open");

/** Opens the help desk's messenger, which is loaded only now. */
export function openHelpDesk(): void {
  if (window.zE) return openMessenger();
  document.addEventListener(LOADED, openMessenger, { once: true });
  loadZendesk();
}
