import { appConfig } from "@/kernel/config";
import { isInMobileApp } from "@/kernel/device";
import { isAtOrBelow } from "@/kernel/frame/navigation/page-info";
import { isLinkPage } from "@/kernel/link-pages";
import { loadScript } from "@/kit/browser/load-script";

declare global {
  interface Window {
    zE?: (part: "messenger", command: "open") => void;
    zESettings?: Record<string, unknown>;
  }
}

const PATHS_WITHOUT_HELP = ["/get-app", "/welcome"];

export const offersHelp = (path: string): boolean =>
  !!appConfig.KSR_PUBLIC_ZENDESK_KEY &&
  !isInMobileApp() &&
  !isLinkPage(path) &&
  !PATHS_WITHOUT_HELP.some((base) => isAtOrBelow(path, base));

let loading: Promise<unknown> | undefined;

/** Adds the script once for the life of the page, also where it is blocked. */
function loadZendesk(key = appConfig.KSR_PUBLIC_ZENDESK_KEY, settings: Record<string, unknown> = {}): Promise<unknown> {
  window.zESettings = { ...window.zESettings, ...settings };
  const address = `${appConfig.HELP_DESK_SCRIPT}?${new URLSearchParams({ key })}`;
  return (loading ??= loadScript(address, { id: "ze-snippet", isReady: () => !!window.zE }).then(() =>
    document.dispatchEvent(new Event("zendeskLoaded")),
  ));
}

/** Opens the help desk's messenger, which is loaded only now. Rejects where it can't be had. */
export async function openHelpDesk(): Promise<void> {
  if (!window.zE) await loadZendesk();
  window.zE?.("messenger", "open");
}
