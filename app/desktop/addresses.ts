import { shell } from "electron";
import { settings } from "./settings";

export const APP_SCHEME = "ze-rariravo";
export const APP_ORIGIN = `${APP_SCHEME}://-`;
export const DASHBOARD_ROOT = settings.devServer ? new URL("/", settings.devServer).href : `${APP_ORIGIN}/`;

const OUTSIDE_PROTOCOLS = new Set(["https:", "http:", "mailto:", "tel:", "webcal:"]);

export function parseAddress(url: string): URL | null {
  return URL.canParse(url) ? new URL(url) : null;
}

/** Whether a tab may show this address: the dashboard's own pages. */
export function isAppAddress(url: string): boolean {
  const address = parseAddress(url);
  // Node gives addresses of the scheme no origin to compare.
  return [new URL(APP_ORIGIN), new URL(DASHBOARD_ROOT)].some(
    ({ protocol, host }) => address?.protocol === protocol && address.host === host,
  );
}

/** Whether the system's browser may be given this address. */
export function isOutsideAddress(url: string): boolean {
  const address = parseAddress(url);
  return address !== null && OUTSIDE_PROTOCOLS.has(address.protocol) && !isAppAddress(url);
}

/** The address to copy for others: a dashboard page has one on the web that opens everywhere. */
export function shareableAddress(url: string): string {
  return url.startsWith(`${APP_ORIGIN}/`) ? settings.webOrigin + url.slice(APP_ORIGIN.length) : url;
}

/** The only way an address leaves the application; one that isn't allowed is dropped. */
export function openOutside(url: string): void {
  if (isOutsideAddress(url))
    shell.openExternal(url).catch((error) => console.warn("[shell] could not open the browser:", error));
}
