import { useTicketSite } from "@/auth/useTicketSite";
import { openWebAddress, toOwnPath, WEB_PROTOCOLS } from "@/kit/values/web-address";

/** Opens a path of the ticket site, or a full web address, in a new tab. */
export function usePublicPage(): (path: string) => void {
  const site = useTicketSite().replace(/\/$/, "");
  return (path) => void openWebAddress(toOwnPath(path) ? site + path : path, WEB_PROTOCOLS);
}
