/*
 * Judges a site's redirects in two strengths: a problem is a message that refuses the save, a
 * warning merely goes along when the site is shown.
 */
import { readRedirects, normalizeAddress, validateRedirects } from "../../../src/websites/settings/redirects.ts";
import type { World } from "../../world.ts";
import { addressOf } from "../public/addresses.ts";
import { ofSite, pages, type SiteRow } from "../records.ts";

export function redirectProblem(world: World, site: SiteRow): string | false {
  const problems = validateRedirects(readRedirects(site.settings.redirects), addressOf(world, site));
  return problems.size > 0 && "Some of these redirects can't be followed";
}

/** Redirects that no visitor meets, as a page has the same address. */
export function redirectWarnings(world: World, { id, settings }: SiteRow) {
  // A page with the slug visit hides a redirect whose normalized from is /visit. Drafts hide
  // nothing, as visitors don't get them.
  const redirects = readRedirects(settings.redirects);
  return ofSite(pages, world, id)
    .filter(({ status }) => status !== "draft")
    .flatMap(({ slug, title }) =>
      redirects.filter(({ from }) => normalizeAddress(from) === `/${slug}`).map(({ from }) => ({ from, page: title })),
    );
}
