import type { Session } from "electron";
import { isAppAddress } from "./addresses";

/** What the dashboard's own pages may use of the machine: scanning tickets, speaking to the assistant, maps, notices. */
const OWN_PAGES = new Set([
  "clipboard-read",
  "clipboard-sanitized-write",
  "fullscreen",
  "geolocation",
  "geolocation-approximate",
  // An API on this machine or inside a company's network is out of a page's reach without these.
  "local-network",
  "local-network-access",
  "loopback-network",
  "media",
  "notifications",
  "screen-wake-lock",
]);
/** What pages shown inside them may, such as videos. */
const OTHER_PAGES = new Set(["clipboard-sanitized-write", "fullscreen"]);

const isAllowed = (permission: string, url: string): boolean =>
  (isAppAddress(url) ? OWN_PAGES : OTHER_PAGES).has(permission);

/** Without these the runtime would grant every page everything. */
export function limitPermissions(session: Session): void {
  session.setPermissionRequestHandler((_page, permission, respond, { requestingUrl }) =>
    respond(isAllowed(permission, requestingUrl)),
  );
  session.setPermissionCheckHandler((_page, permission, requestingOrigin) => isAllowed(permission, requestingOrigin));
}
