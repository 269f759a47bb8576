import type { World } from "../../world.ts";
import { domains, sites, type DomainRow, type SiteRow } from "../records.ts";
import { httpsOf } from "../settings/domain-security.ts";

/** Browsers resolve every name below it to this machine. */
const HOST = ".localhost";

/** The address at which a name opens on this machine. */
export function originOf(world: World, name: string): string {
  const { protocol, port } = new URL(world.origin);
  return `${protocol}//${name}${HOST}${port && `:${port}`}`;
}

/** Where visitors find a site: at its primary address, or at its event's link. */
export function addressOf(world: World, site: SiteRow): string | undefined {
  const event = world.events.find(site.event_id ?? "");
  if (event) return originOf(world, `event-${event.id}`);
  const primary = domains(world).all(({ siteId, is_primary }) => siteId === site.id && is_primary)[0];
  return primary && originOf(world, primary.name);
}

/** The site that a host name opens. */
export function siteAt(world: World, hostname: string): SiteRow | undefined {
  if (!hostname.endsWith(HOST)) return undefined;
  const name = hostname.slice(0, -HOST.length);
  const isOpen = (domain: DomainRow) => (domain.is_custom ? httpsOf(world, domain).secure : domain.is_verified);
  const domain = domains(world).all((each) => each.name === name && isOpen(each))[0];
  const event = world.events.find(/^event-(\d+)$/.exec(name)?.[1]);
  return sites(world).all(({ id, event_id }) => id === domain?.siteId || (!!event && event_id === event.id))[0];
}
