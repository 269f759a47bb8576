import { normalizeThemeTokens } from "../../../src/websites/page/theme-tokens.ts";
import { readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { addResource } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import { sites, toWire } from "../records.ts";
import { SITE_PATH } from "../sites.ts";
import { themes } from "./themes.ts";

export function addDesignRoutes(api: Api): void {
  const { app, world } = api;
  addResource(api, {
    path: "brands/:brandId/site-themes",
    table: themes,
    may: "brand.manage",
    only: ["list", "create", "remove"],
    fields: { name: "", tokens: normalizeThemeTokens({}) },
    check: ({ name }) => ({ name: !name.trim() && "Enter a name" }),
    onCreate: ({ tokens }) => ({ tokens: normalizeThemeTokens(tokens) }),
    show: toWire,
  });

  app.on(["GET", "PATCH"], `/api/${SITE_PATH}/design`, async (c) => {
    const brand = brandFor(c, "brand.manage");
    const site = sites(world).find(c.req.param("siteId"))!;
    if (c.req.method === "PATCH") {
      const { tokens = {} } = await readAttributes<{ tokens?: Record<string, object> }>(c);
      const merged = Object.entries(site.tokens).map(([group, values]) => [group, { ...values, ...tokens[group] }]);
      site.tokens = normalizeThemeTokens(Object.fromEntries(merged));
    }
    const ofBrand = themes(world).all(({ brandId }) => brandId === brand.id);
    return c.json({ data: { tokens: site.tokens, themes: ofBrand.map(toWire) } });
  });
}
