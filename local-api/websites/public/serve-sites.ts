// Published websites, each on a host of its own: http://lantern-hall.localhost and the port of this server.
import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import { dirname, join } from "node:path";
import type { Context, MiddlewareHandler } from "hono";
import { toSafeLink } from "../../../src/websites/page/links.ts";
import { SITE_FONTS } from "../../../src/websites/page/theme-tokens.ts";
import { SHOP_PATH } from "../../outside/checkout.ts";
import { openYourWebsite } from "../../outside/your-website.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { liveLanguagesOf, ownNameOf, translateSite } from "../languages/languages.ts";
import { sites, snapshotOf, visits, type SiteRow, type SiteSnapshot, type VisitRow } from "../records.ts";
import { liveVersionOf } from "../sites.ts";
import { addressOf, siteAt } from "./addresses.ts";
import { drawPage, isPublic, shopAddressOf, type PageRequest } from "./draw-page.ts";
import { previewAt } from "./previews.ts";
import { receiveReply } from "./replies.ts";
import { entryAt, linkIn, pageAt, withoutEnd } from "./site-paths.ts";
import { SITE_SCRIPT } from "./site-script.ts";
import { englishWords, wordsIn } from "./words.ts";

/** Pictures that sites show, which anybody may see. */
const PICTURES = /^\/(_outside\/media|api\/posters)\//;

/**
 * `decodeURI` throws on a broken escape such as "/%zz". Such a path is kept as written, so that it
 * is looked up like any other instead of failing the request.
 */
function decode(path: string): string {
  try {
    return decodeURI(path);
  } catch {
    return path;
  }
}

/** Answers every request to a site's host, so that nothing there reaches the dashboard's session. */
export function serveSites(world: World): MiddlewareHandler {
  return async (c, next) => {
    const { hostname, pathname } = new URL(c.req.url);
    // Other hosts belong to the dashboard and the shop. Unless an event's link leads to a website,
    // their requests go on to the next handler.
    if (!hostname.endsWith(".localhost")) return openEventSite(c, world) ?? next();
    // Site pages show these pictures by path, so the usual routes have to answer them on this host
    // too.
    if (c.req.method === "GET" && PICTURES.test(pathname)) return next();
    // A preview is looked up before the published sites and is drawn from the present draft, even
    // if the site was never published.
    const draft = previewAt(world, hostname);
    const site = draft ?? siteAt(world, hostname);
    const live = site && !draft && liveVersionOf(world, site)?.snapshot;
    // Its name, its address and its state are the site's own; what it shows is that of the last publishing.
    const snapshot = draft ? snapshotOf(world, draft) : live;
    if (!site) return openYourWebsite(c) ?? c.text("There is no website at this address.", 404);
    // The site exists but has no live version. The visitor reads the same as for an unknown
    // address.
    if (!snapshot) return c.text("There is no website at this address.", 404);
    return answer(c, world, { site, snapshot, isPreview: !!draft });
  };
}

/** An event's own link leads to its website, whose ticket buttons come back with their source. */
function openEventSite(c: Context, world: World): Response | undefined {
  const { pathname, searchParams } = new URL(c.req.url);
  const slug = c.req.method === "GET" && pathname.startsWith(`${SHOP_PATH}/event/`) && pathname.split("/").at(-1);
  // The ticket redirect comes back to this path with its source in the query. Letting each link
  // with a query through keeps the two redirects from chasing each other.
  if (!slug || searchParams.size) return undefined;
  const [event] = world.events.all((each) => each.slug === slug);
  const [site] = event ? sites(world).all(({ event_id }) => event_id === event.id) : [];
  // An event whose site is not live keeps its shop page, as no address comes out here.
  const address = site && liveVersionOf(world, site) && addressOf(world, site);
  return address ? c.redirect(address) : undefined;
}

interface Visited {
  site: SiteRow;
  snapshot: SiteSnapshot;
  isPreview: boolean;
}

/** What visitors read at "/fr/…" is in French, once that is live. */
function inLanguage(world: World, { site, snapshot }: Visited, path: string) {
  const live = liveLanguagesOf(world, site.id);
  // The slash is part of the test, so "/friends" is not taken for French.
  const language = live.find(({ locale }) => path === `/${locale}` || path.startsWith(`/${locale}/`));
  // "/fr/visit" loses three characters and becomes "/visit", while "/fr" becomes empty and then
  // "/".
  const rest = language ? path.slice(language.locale.length + 1) || "/" : path;
  const own = { locale: site.locale, name: ownNameOf(site.locale), href: rest };
  // The home page is linked as "/fr", without a slash at the end.
  const others = live.map(({ locale, name }) => ({ locale, name, href: `/${locale}${rest === "/" ? "" : rest}` }));
  return {
    locale: language?.locale ?? site.locale,
    base: language ? `/${language.locale}` : "",
    languages: others.length ? [own, ...others] : undefined,
    path: rest,
    snapshot: language?.live ? translateSite(snapshot, language.live) : snapshot,
  };
}

/**
 * Tries forms, the script, fonts and tickets before pages, so these paths win over a page of the
 * same name.
 */
async function answer(c: Context, world: World, visited: Visited): Promise<Response> {
  const { site, isPreview } = visited;
  const { pathname } = new URL(c.req.url);
  const [, first = "", second = ""] = pathname.split("/");
  const isAsked = c.req.method === "GET" || c.req.method === "HEAD";

  function count(kind: VisitRow["kind"], of: Partial<VisitRow>): void {
    // HEAD requests are answered like GET but don't count as views.
    if (isPreview || c.req.method !== "GET") return;
    const blank = { page_id: null, shop_product_id: null };
    // `of` is spread last, so it replaces the nulls of `blank`.
    visits(world).create({ brandId: site.brandId, siteId: site.id, at: toApiTime(world.now()), kind, ...blank, ...of });
  }

  // This comes before the check of the method, which would refuse every POST.
  if (c.req.method === "POST" && first === "forms") return receiveReply(c, world, visited, second);
  if (!isAsked) return c.text("Not allowed", 405);
  if (pathname === "/site.js") return c.body(SITE_SCRIPT, 200, { "Content-Type": "text/javascript; charset=utf-8" });
  // "/fonts/name/files/a.woff2" hands on "files" and "a.woff2".
  if (second && first === "fonts") return sendFont(c, second, pathname.split("/").slice(3));
  // A page or a list may be called "Tickets".
  if (/^\d+$/.test(second) && (first === "tickets" || first === "checkout")) {
    const address = shopAddressOf(world, second);
    // Nothing is counted for an event that has no shop address.
    if (!address) return c.text(englishWords("sections.pageNotFound"), 404);
    if (first === "tickets") count("ticket", { shop_product_id: second });
    count("checkout", { shop_product_id: second });
    return c.redirect(address);
  }

  // "/visit/" and "/visit" are one page. The root loses its only slash and gets it back.
  const { path, snapshot, ...language } = inLanguage(world, visited, withoutEnd(decode(pathname)) || "/");
  const t = await wordsIn(language.locale);
  const own = { snapshot, ...language, t, query: c.req.query(), isPreview };
  // Draws with the shared language, words and query. The policy lets scripts load from the site,
  // this server's origin and Google Tag Manager; inline ones don't run.
  const show = (request: Pick<PageRequest, "page" | "entry">, status: 200 | 404 = 200) =>
    c.html(drawPage(world, { ...own, ...request }), status, {
      "Content-Security-Policy": `script-src 'self' ${world.origin} https://www.googletagmanager.com; object-src 'none'; base-uri 'none'`,
      "Referrer-Policy": "strict-origin-when-cross-origin",
    });

  // A page comes before an entry and both before a redirect, so a redirect can't hide something
  // that exists.
  const page = pageAt(snapshot, path);
  if (page) {
    count("page", { page_id: page.id });
    return show({ page });
  }

  const entry = entryAt(snapshot, path);
  // An entry that isn't public falls through to the redirects and the page for missing addresses.
  if (entry && isPublic(world, entry.item)) {
    count("page", {});
    return show({ page: undefined, entry });
  }

  const { redirects, not_found_page_id: missingId } = snapshot.site.settings;
  // Settings have no fixed shape, hence the checks. A redirect from "/gigs" to "/gigs/" is
  // skipped, as it would lead to itself for ever.
  const target = (Array.isArray(redirects) ? redirects : []).find(
    ({ from, to }) =>
      typeof from === "string" && withoutEnd(from) === path && toSafeLink(to) && withoutEnd(to) !== path,
  )?.to;
  if (target) return c.redirect(linkIn(world, snapshot, language.base, target), 302);
  // The site's own page for missing addresses is used unless it is a draft. The status stays 404
  // either way.
  return show({ page: snapshot.pages.find(({ id, status }) => id === String(missingId) && status !== "draft") }, 404);
}

/**
 * An ES module has no `require` of its own, and `sendFont` needs one to find where a font package
 * is installed.
 */
const require = createRequire(import.meta.url);

async function sendFont(c: Context, font: string, path: string[]): Promise<Response> {
  const file = path.join("/");
  // Only fonts offered to sites are sent, and only their stylesheet or a file named with letters,
  // digits, "_" and "-". With no dots or slashes in the name, the path stays inside the package.
  if (!Object.values(SITE_FONTS).includes(font) || !/^(index\.css|files\/[\w-]+\.woff2)$/.test(file))
    return c.notFound();
  const folder = dirname(require.resolve(`@fontsource-variable/${font}/index.css`));
  const type = file.endsWith(".css") ? "text/css" : "font/woff2";
  // Browsers may keep a font for a day, which is 86400 seconds.
  return c.body(await readFile(join(folder, file)), 200, { "Content-Type": type, "Cache-Control": "max-age=86400" });
}
