import { MINUTE } from "../../clock.ts";
import type { World } from "../../world.ts";
import type { DomainRow } from "../records.ts";

/** What the provider of a custom domain has to answer, so that the platform can secure it and visitors arrive. */
export const recordsFor = ({ id, name }: DomainRow) => [
  { type: "CNAME", name: `_secure.${name}`, value: `d${id}.certificates.kestrune.example`, purpose: "certificate" },
  // A domain without anything before it can't have a CNAME.
  { type: name.split(".").length > 2 ? "CNAME" : "ALIAS", name, value: "sites.kestrune.example", purpose: "routing" },
];

export function isRight(domain: DomainRow, purpose: "certificate" | "routing"): boolean {
  return recordsFor(domain).some((record) => record.purpose === purpose && record.value === domain.dns?.[purpose]);
}

/** A right record is checked for a minute, and the certificate takes two more. */
export function httpsOf(world: World, domain: DomainRow) {
  const minutes = domain.proven_at ? (world.now().getTime() - Date.parse(domain.proven_at)) / MINUTE : -1;
  const isRouted = isRight(domain, "routing");
  return {
    secure: minutes >= 3 && isRouted,
    routing_pending: minutes >= 3 && !isRouted,
    state: minutes < 0 ? null : minutes < 1 ? "validating" : minutes < 3 ? "issuing" : "active",
    records_ready: true,
  };
}
