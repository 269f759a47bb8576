import { type SignInSettings, signInSettings } from "./sign-in-settings";

/** Whether an address is the platform's own page for a passkey: only there may a code for this user be made. */
export function isAllowedPasskeyUrl(
  url: string,
  path: string,
  isPackaged: boolean,
  hosts: Pick<SignInSettings, "passkeyDomains" | "passkeyParentDomains" | "dashboardHosts"> = signInSettings,
): boolean {
  if (!URL.canParse(url)) return false;
  const { protocol, hostname, pathname } = new URL(url);
  if (pathname !== path) return false;
  const isLocal = hostname === "localhost" || hostname === "127.0.0.1";
  if (isLocal && !isPackaged) return protocol === "https:" || protocol === "http:";
  if (protocol !== "https:") return false;
  return (
    hosts.passkeyDomains.some((domain) => hostname === domain || hostname.endsWith(`.${domain}`)) ||
    hosts.passkeyParentDomains.some((domain) => hostname.endsWith(`.${domain}`)) ||
    hosts.dashboardHosts.some((host) => withoutPreviewNumber(hostname) === host || hostname === host)
  );
}

const withoutPreviewNumber = (host: string): string => host.replace(/^([^.]+?)-\d+\./, "$1.");
