import type { Api } from "../../api.ts";
import { slugOf } from "../../names.ts";
import { addResource } from "../../resource.ts";
import { originOf, siteAt } from "../public/addresses.ts";
import { domains, sites, toWire } from "../records.ts";
import { SITE_PATH } from "../sites.ts";

export function addDomainRoutes(api: Api): void {
  const { world } = api;
  const isFree = (label: string) => !siteAt(world, `${slugOf(label)}.localhost`);
  addResource(api, {
    path: `${SITE_PATH}/domains`,
    table: domains,
    may: "brand.manage",
    only: ["list", "create"],
    check: (_, { sent: { label } }) => ({ label: !!label && !isFree(String(label)) && "This address is taken" }),
    onCreate({ id, siteId }, { sent: { label } }) {
      const others = domains(world).all((domain) => domain.siteId === siteId && domain.id !== id);
      const wanted = slugOf(String(label || sites(world).find(siteId)!.name)) || "website";
      const name = isFree(wanted) ? wanted : `${wanted}-${id}`;
      return { name, is_custom: false, is_primary: !others.length, is_verified: true };
    },
    show: ({ name, ...domain }) => ({ ...toWire(domain), hostname: new URL(originOf(world, name)).host }),
  });
}
