import { useQuery } from "@tanstack/react-query";
import { domainsQuery } from "./site-queries";
import type { Site, SiteDomain } from "./site-records";

/** Whether visitors can open the website there. */
export const isOpen = ({ https, isVerified }: SiteDomain): boolean => (https ? https.secure : isVerified);

/** The website's address is one of its domains, and nobody can open it, such as after its records were changed. */
export function isAddressClosed({ primaryUrl }: Site, domains: SiteDomain[] = []): boolean {
  if (!primaryUrl || !URL.canParse(primaryUrl)) return false;
  const { host } = new URL(primaryUrl);
  // The address may be written otherwise than the domain, such as with "www".
  const domain = domains.find(({ hostname }) => hostname === host) ?? domains.find(({ isPrimary }) => isPrimary);
  return !!domain && !isOpen(domain);
}

export function useIsAddressClosed(brandId: string, site: Site): boolean {
  const domains = useQuery({ ...domainsQuery(brandId, site.id), enabled: !site.eventId });
  return isAddressClosed(site, domains.data?.domains);
}
