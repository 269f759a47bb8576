/*
 * Serves the look of a website: made-up theme tokens for a wish, a brand's saved themes, and the
 * tokens that a site uses now. Whichever way tokens arrive, they go through normalizeThemeTokens
 * before they are stored or sent back as a suggestion. A generated look is only returned; it
 * reaches a site through a PATCH of its design, or the themes table through a create.
 */
import { normalizeThemeTokens, type SiteThemeTokens } from "../../../src/websites/page/theme-tokens.ts";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { addResource } from "../../resource.ts";
import { brandFor } from "../../rights.ts";
import { sites, toWire } from "../records.ts";
import { SITE_PATH } from "../sites.ts";
import { themes } from "./themes.ts";

/** Orin's idea of a description: dark or light, in a colour of its own. */
function lookFor(wish: string): SiteThemeTokens {
  // The match is on parts of words and ignores case, so "Midnight" gives the dark colours, and so
  // does a logo address with "club" in it.
  const [background, surface, text] = /dark|night|club/i.test(wish)
    ? ["#14121c", "#24202f", "#f6f2ff"]
    : ["#fffdf8", "#f5ecdc", "#241a12"];
  const hues = ["#b4451f", "#0f766e", "#6d28d9", "#be185d", "#1d4ed8", "#a16207"];
  // The sum of the character codes makes the choice repeatable: the same wish gets the same
  // colours. For "a " it is 97 + 32 = 129, so primary is hues[3] and accent hues[5]. The step of 2
  // within six hues keeps the two different.
  const place = [...wish].reduce((total, letter) => total + letter.charCodeAt(0), 0);
  const [primary, accent] = [hues[place % hues.length], hues[(place + 2) % hues.length]];
  const isBold = /bold|playful|loud/i.test(wish);
  return normalizeThemeTokens({
    palette: { background, surface, text, primary, accent },
    typography: { heading: isBold ? "Bricolage Grotesque" : "Playfair Display", body: "Work Sans" },
    radii: { button: isBold ? 24 : 6, card: isBold ? 20 : 8 },
  });
}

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

  app.post(`/api/${SITE_PATH}/design/generate`, async (c) => {
    brandFor(c, "brand.manage");
    const { logo_url = "", description = "" } = await readAttributes<Record<string, string>>(c);
    // Either one is enough; only when both are empty is there nothing to work from.
    if (!logo_url && !description) throw new Refusal(422, "Give Orin a logo or a description");
    // The whole word "fail" in a description brings up the busy answer on demand; "failure"
    // doesn't.
    if (/\bfail\b/i.test(description)) throw new Refusal(503, "Orin is busy");
    return c.json({ data: { tokens: lookFor(`${description} ${logo_url}`) } });
  });

  app.on(["GET", "PATCH"], `/api/${SITE_PATH}/design`, async (c) => {
    const brand = brandFor(c, "brand.manage");
    const site = sites(world).find(c.req.param("siteId"))!;
    if (c.req.method === "PATCH") {
      const { tokens = {} } = await readAttributes<{ tokens?: Record<string, object> }>(c);
      // Merges one level down, so a PATCH with only palette.primary keeps the other palette
      // colours. The groups come from the site's own tokens, so a sent group that the site lacks
      // is dropped.
      const merged = Object.entries(site.tokens).map(([group, values]) => [group, { ...values, ...tokens[group] }]);
      site.tokens = normalizeThemeTokens(Object.fromEntries(merged));
    }
    // Both methods answer with the same shape, so after a PATCH the caller has the merged tokens
    // without a second request.
    const ofBrand = themes(world).all(({ brandId }) => brandId === brand.id);
    return c.json({ data: { tokens: site.tokens, themes: ofBrand.map(toWire) } });
  });
}
