/*
 * Serves a brand's websites: their list, creation, settings, publishing and look. Visitors get a
 * version, a snapshot that publish takes of the draft, and showSite compares the two to tell
 * whether something waits to be published. Middleware ahead of the routes ties a site to the brand
 * in the path and lets an event's team in. Hono runs handlers in the order they are added, so it
 * has to be added before the routes that count on it.
 */
import type { Context } from "hono";
import { isHardToRead } from "../../src/kit/values/contrast.ts";
import { normalizeThemeTokens } from "../../src/websites/page/theme-tokens.ts";
import type { Api } from "../api.ts";
import { readAttributes, Refusal } from "../answers.ts";
import { guidelinesOf } from "../brands/guidelines.ts";
import { nameOf } from "../names.ts";
import { addResource } from "../resource.ts";
import { may, userFor, type Right } from "../rights.ts";
import { toApiTime } from "../times.ts";
import type { World } from "../world.ts";
import { themes } from "./design/themes.ts";
import { addressOf } from "./public/addresses.ts";
import { redirectProblem, redirectWarnings } from "./settings/redirects.ts";
import { domains, newSite, ofSite, pages, sites, snapshotOf, toWire, versions, type SiteRow } from "./records.ts";

export const SITE_PATH = "brands/:brandId/sites/:siteId";

/** What tells one publishing from the next, without the marks that publishing itself sets. */
function contentOf(snapshot: ReturnType<typeof snapshotOf>): string {
  // publish takes the snapshot before it sets these marks, so with them a site would differ from
  // its own version right after publishing. The replacer drops lock_version at any depth, so a
  // save that changes nothing else doesn't count as a change.
  const { status: _, published_snapshot_id: __, lock_version: ___, unpublished_reason: ____, ...site } = snapshot.site;
  return JSON.stringify({ ...snapshot, site }, (name, value: unknown) => (name === "lock_version" ? undefined : value));
}

/**
 * An unpublished site keeps its published_snapshot_id, so the status has to be asked first.
 */
export const liveVersionOf = (world: World, site: SiteRow) =>
  site.status === "published" ? versions(world).find(site.published_snapshot_id ?? "") : undefined;

export function showSite(world: World, site: SiteRow) {
  const live = liveVersionOf(world, site);
  const { tokens: _, locale: __, ...shown } = toWire(site) as ReturnType<typeof toWire> & Partial<SiteRow>;
  return {
    ...shown,
    id: Number(site.id),
    primary_url: addressOf(world, site) ?? null,
    platform_name: "Kestrune",
    warnings: redirectWarnings(world, site),
    has_unpublished_changes: !live || contentOf(live.snapshot) !== contentOf(snapshotOf(world, site)),
  };
}

/** Makes the draft what visitors see. */
export function publish(world: World, site: SiteRow, publishedBy: string): void {
  // The first publishing gets number 1. The snapshot is taken before the site is marked as
  // published below.
  const version = versions(world).create({
    brandId: site.brandId,
    siteId: site.id,
    version_number: versions(world).all(({ siteId }) => siteId === site.id).length + 1,
    published_at: toApiTime(world.now()),
    published_by_name: publishedBy,
    snapshot: snapshotOf(world, site),
  });
  Object.assign(site, { status: "published", published_snapshot_id: version.id, unpublished_reason: null });
}

/** A colour with a tenth of another in it. */
function tint(colour: string, other: string): string {
  // Short colours are doubled first, #abc to #aabbcc, so that the channels start at 1, 3 and 5. A
  // channel of 250 mixed with 30 gives 225 + 3 = 228, or e4; padStart keeps the zero of small
  // channels such as 0a.
  const [channels, others] = [colour, other].map((hex) => {
    const digits = hex.length < 7 ? hex.replaceAll(/\w/g, "$&$&") : hex;
    return [1, 3, 5].map((at) => Number.parseInt(digits.slice(at, at + 2), 16));
  });
  const mixed = channels!.map((channel, at) => Math.round(channel * 0.9 + others![at]! * 0.1));
  return `#${mixed.map((channel) => channel.toString(16).padStart(2, "0")).join("")}`;
}

export function addSiteRoutes(api: Api): void {
  const { app, world } = api;
  // An event's website is for all who manage the event, also those outside the brand's team.
  const letEventTeamIn = (c: Context, site: SiteRow, right: Right) => {
    // A site without an event never gets this far, so being signed in isn't asked for its sake.
    if (site.event_id && may(world, userFor(c, "signedIn"), "event.manage", site.event_id)) c.set("granted", right);
  };
  // What an editor asks the brand for names its site.
  for (const [path, right] of [
    ["site-writing/*", "brand.manage"],
    ["mailing-lists", "brand.view"],
  ] as const)
    app.use(`/api/brands/:brandId/${path}`, async (c, next) => {
      const { site_id = c.req.query("site_id") } =
        c.req.method === "POST" ? await readAttributes<{ site_id?: number | string }>(c) : {};
      const site = sites(world).find(String(site_id));
      // A site of another brand brings no grant, but the request still goes on, without the right
      // that this would have given.
      if (site?.brandId === c.req.param("brandId")) letEventTeamIn(c, site, right);
      await next();
    });
  // Whatever lies below a site's path is for its own brand only.
  app.use(`/api/${SITE_PATH}/*`, async (c, next) => {
    const site = sites(world).find(c.req.param("siteId"));
    if (site?.brandId !== c.req.param("brandId")) throw new Refusal(404, "This website doesn't exist any more");
    letEventTeamIn(c, site, "brand.manage");
    await next();
  });
  const resource = addResource(api, {
    path: "brands/:brandId/sites",
    table: sites,
    may: "brand.manage",
    version: "lock_version",
    fields: { name: "", home_page_id: null, settings: newSite.settings },
    check: (site) => ({ name: !site.name.trim() && "Enter a name", redirects: redirectProblem(world, site) }),
    show: (site) => showSite(world, site),
    // An event's website is opened from the event.
    arrange: (all) => all.filter(({ event_id }) => !event_id).toReversed(),
    // The order matters: the defaults come first, the new row goes over them, and the last three
    // fields over both. An unknown theme_id falls back to the default tokens.
    onCreate: (site, { sent, language }) => ({
      ...newSite,
      ...site,
      locale: language,
      tokens: themes(world).find(String(sent.theme_id))?.tokens ?? newSite.tokens,
      settings: { ...site.settings, structural_template: sent.structural_template },
    }),
    // Ids are strings in the tables, so 5 becomes "5", while null stays null for a site without a
    // home page.
    onChange: ({ home_page_id }) => ({ home_page_id: home_page_id && String(home_page_id) }),
    // A hostname counts as in use for as long as a row has it, so the domains must go with their
    // site.
    onRemove: ({ id }) => {
      for (const page of ofSite(pages, world, id)) pages(world).remove(page.id);
      for (const domain of domains(world).all(({ siteId }) => siteId === id)) domains(world).remove(domain.id);
    },
  });
  // publish writes to the site itself and returns nothing; the other two actions return the fields
  // that are to change.
  resource.addAction("publish", (site, { user }) => publish(world, site, nameOf(user)));
  resource.addAction("unpublish", () => ({ status: "unpublished" }));
  resource.addAction("apply-brand-kit", ({ brandId, tokens }) => {
    const { colors, typography } = guidelinesOf(world, brandId);
    const palette = { ...tokens.palette, ...Object.fromEntries(colors.map(({ role, hex }) => [role, hex])) };
    const backgrounds = colors.filter(({ role }) => role === "background").map(({ hex }) => hex);
    // Of the backgrounds that the text can be read on, the first is for the page and the second
    // for cards. If none is readable, the brand's first background is used all the same. surface
    // is set along with background, so that cards don't keep a colour from the look before.
    const [background = backgrounds[0], surface] = backgrounds.filter((hex) => !isHardToRead([hex, palette.text]));
    if (background) Object.assign(palette, { background, surface: surface ?? tint(background, palette.text) });
    const fonts = Object.fromEntries(typography.map(({ use, name }) => [use, name]));
    return { tokens: normalizeThemeTokens({ ...tokens, palette, typography: fonts }) };
  });
}
