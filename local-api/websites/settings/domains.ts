import type { Api } from "../../api.ts";
import { addResource } from "../../resource.ts";
import { originOf } from "../public/addresses.ts";
import { domains, toWire } from "../records.ts";
import { SITE_PATH } from "../sites.ts";

export function addDomainRoutes(api: Api): void {
  addResource(api, {
    path: `${SITE_PATH}/domains`,
    table: domains,
    may: "brand.manage",
    only: ["list"],
    show: ({ name, ...domain }) => ({ ...toWire(domain), hostname: new URL(originOf(api.world, name)).host }),
  });
}
