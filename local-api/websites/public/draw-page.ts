/*
 * Draws a whole page of a website as an HTML string from a snapshot, a page or entry, and a
 * language. drawPage turns the rows into the props of the site's React view, renders them without
 * client-side React, and puts a head before and scripts after the result. Events, line-up, stays
 * and publishing times are read from the world at each call, so the same snapshot can give a
 * different page later. Rich text goes through cleanHtml, which also rewrites its links for the
 * current language.
 */
import { createElement } from "react";
import { renderToStaticMarkup } from "react-dom/server";
import xss from "xss";
import { isPlayer } from "../../../src/kit/html/players.ts";
import { collectionTypeOf, readDetails } from "../../../src/websites/page/collection-types.ts";
import { toPicture, toSafeLink } from "../../../src/websites/page/links.ts";
import { readItemPhotos } from "../../../src/websites/page/photos.ts";
import { isShown } from "../../../src/websites/page/shown-entries.ts";
import { SitePageView } from "../../../src/websites/page/SitePageView.tsx";
import { SITE_FONTS } from "../../../src/websites/page/theme-tokens.ts";
import type { SiteData, SiteLinks, SitePageViewProps } from "../../../src/websites/page/view.ts";
import { widgets, scriptTag } from "../../assistant/concierge/widgets.ts";
import { sponsorsOnPages } from "../../events/sponsors.ts";
import { shopPathOf } from "../../outside/checkout.ts";
import { isCancelled, isDayUnknown } from "../../tickets/inventory.ts";
import type { World } from "../../world.ts";
import { staysOnSale } from "../../travel/stays/nights-on-sale.ts";
import { eventsOf } from "../events/site-events.ts";
import { publicLineupOf } from "../lineup.ts";
import type { BlockRow, CollectionRow, ItemRow, PageRow, SiteSnapshot } from "../records.ts";
import { linkIn, pathOfPage } from "./site-paths.ts";
import type { Words } from "./words.ts";

/** A row as the pages' own code knows it. */
const camel = <Shape>(row: object): Shape =>
  Object.fromEntries(
    Object.entries(row).map(([name, value]) => [
      name.replaceAll(/_(\w)/g, (_, letter: string) => letter.toUpperCase()),
      value as unknown,
    ]),
  ) as Shape;

/**
 * The ampersand has to come first. Otherwise a quote turned into &quot; would have its own
 * ampersand escaped again. Meant for text and for attributes in double quotes.
 */
const escape = (text: string) => text.replaceAll("&", "&amp;").replaceAll('"', "&quot;").replaceAll("<", "&lt;");

const TEXT_TAGS = "b blockquote br code em h1 h2 h3 h4 hr i li mark ol p s small span strong sub sup u ul".split(" ");
/**
 * Maps each permitted tag to its permitted attributes. Other tags are stripped while their text
 * stays, except for script and style, which go with their content.
 */
const ALLOWED = {
  ...Object.fromEntries(TEXT_TAGS.map((tag) => [tag, ["style"]])),
  ...Object.fromEntries(["table", "tbody", "thead", "tr", "td", "th"].map((tag) => [tag, ["colspan", "rowspan"]])),
  a: ["href"],
  img: ["src", "alt", "width"],
  iframe: ["src", "title", "width", "height", "sandbox", "allow"],
};
const cleanHtml = (html: string, toAddress: SiteLinks["toAddress"]): string =>
  xss(html, {
    whiteList: ALLOWED,
    stripIgnoreTag: true,
    stripIgnoreTagBody: ["script", "style"],
    // Returning a string replaces the attribute, an empty one drops it, and undefined leaves it to
    // the library's usual handling by the list above.
    onTagAttr(tag, name, value) {
      // A relative address doesn't parse on its own and is dropped before isPlayer is asked.
      if (tag === "iframe" && name === "src") return URL.canParse(value) && isPlayer(value) ? undefined : "";
      if (tag !== "a" || name !== "href") return undefined;
      // The value arrives as written in the HTML, so "?a=1&amp;b=2" becomes "?a=1&b=2" for the
      // check and is escaped again on its way out.
      const href = toSafeLink(value.replaceAll("&amp;", "&"));
      return href ? `href="${escape(toAddress(href))}"` : "";
    },
  });

/**
 * Goes by the world's clock rather than the machine's, so moving that clock publishes entries.
 */
export const isPublic = (world: World, { status, publish_at: publishAt }: ItemRow) =>
  isShown({ status, publishAt }, world.now().getTime());

/**
 * `camel` renames only the top level of a row, so the nested event needs a call of its own. The id
 * becomes a string to match the other event ids.
 */
const listedEvents = (world: World, { site }: SiteSnapshot) =>
  eventsOf(world, site).map((row) => ({
    ...camel<NonNullable<Extract<SiteData["events"], object>>[number]>(row),
    shopProductId: String(row.shop_product_id),
    event: camel<Extract<SiteData["events"], object>[number]["event"]>(row.event),
  }));

function dataOf(world: World, snapshot: SiteSnapshot): SiteData {
  const event = world.events.find(snapshot.site.event_id ?? "");
  const collections = snapshot.collections.map((collection) => {
    // Drafts in the snapshot and entries whose time hasn't come are left out here, at the time of
    // drawing.
    const items = snapshot.items.filter((item) => item.collectionId === collection.id && isPublic(world, item));
    return [collection.id, { collection: camel(collection), items: items.map((item) => camel(item)) }];
  });
  // Without an event, `event`, `lineup` and `stays` are undefined, while collections and listed
  // events are still filled.
  return {
    collections: Object.fromEntries(collections) as SiteData["collections"],
    events: listedEvents(world, snapshot),
    event: event && {
      id: event.id,
      slug: event.slug ?? "",
      startsAt: event.startDate ?? "",
      endsAt: event.endDate ?? "",
      timezone: event.timezone ?? "",
    },
    lineup: event && camelLineup(publicLineupOf(world, event.id)),
    sponsors: sponsorsOnPages(world, event?.id).map(({ id, sponsor_name, logo_url, website_url }) => ({
      id,
      sponsorName: sponsor_name,
      logoUrl: logo_url,
      websiteUrl: website_url,
    })),
    stays: event && staysOnSale(world, event),
  };
}

/**
 * Passes on null, or undefined where there is no event, and renames the sets and performers one by
 * one for the same reason as above.
 */
const camelLineup = (view: ReturnType<typeof publicLineupOf>): SiteData["lineup"] =>
  view && {
    sets: view.sets.map((set) => camel(set)),
    performers: view.performers.map((performer) => camel(performer)),
  };

export interface PageRequest {
  snapshot: SiteSnapshot;
  /**
   * Undefined for an entry. If there is no entry either, the title says that the page wasn't
   * found.
   */
  page: PageRow | undefined;
  /** An entry with a page of its own, in place of a page of the site. */
  entry?: { collection: CollectionRow; item: ItemRow };
  locale: string;
  /** What the addresses of the site's pages in that language begin with: "/fr", or nothing for the site's own. */
  base: string;
  /** What the page itself says, in that language. */
  t: Words;
  query: Record<string, string>;
  /** The first is the site's own. */
  languages?: SiteLinks["languages"];
  /**
   * Asks search engines, through the head, not to index the page.
   */
  isPreview: boolean;
}

/** The concierge that visitors can ask now: that of the website's event, else the brand's. */
function conciergeOf(world: World, { site }: SiteSnapshot) {
  // Only enabled widgets of the site's brand are considered, so a disabled one for the event gives
  // way to the brand's.
  const running = widgets(world).all(({ brandId, enabled }) => brandId === site.brandId && enabled);
  return (
    running.find(({ scope, event_id }) => scope === "event" && event_id === site.event_id) ??
    running.find(({ scope }) => scope === "brand")
  );
}

/** Whether a section has something to offer now. No countdown runs to a day that nobody knows. */
function isOfUse(world: World, snapshot: SiteSnapshot, { block_type: type, content }: BlockRow): boolean {
  const event = world.events.find(snapshot.site.event_id ?? "");
  // A date of the section's own is enough, even without an event. Otherwise the event must have a
  // known day and not be cancelled.
  if (type === "countdown") return !!textOf(content.date) || (!!event && !isCancelled(event) && !isDayUnknown(event));
  // Types other than these two are always kept.
  return type !== "concierge" || !!conciergeOf(world, snapshot);
}

export function drawPage(world: World, request: PageRequest): string {
  const { snapshot, page, entry, locale, base, t, query, languages } = request;
  const { site } = snapshot;
  const event = world.events.find(site.event_id ?? "");
  // A page within the website itself, unlike the shop's page for the event.
  const toTickets = (eventId: string) => `/tickets/${eventId}`;
  // An event's own link leads to its website, so a button there for the tickets would come back to the same page.
  const toAddress = (link: string) =>
    event && link.endsWith(shopPathOf(event)) ? toTickets(event.id) : linkIn(world, snapshot, base, link);
  // Drafts are left out of the page list, which is separate from `page`: the requested page is
  // drawn whatever its status. Sections are narrowed to those of this page that have something to
  // offer.
  const props: SitePageViewProps = {
    site: camel(site),
    pages: snapshot.pages.filter(({ status }) => status !== "draft").map((each) => camel(each)),
    page: page && camel(page),
    blocks: snapshot.blocks
      .filter((block) => block.pageId === page?.id && isOfUse(world, snapshot, block))
      .map((block) => camel(block)),
    tokens: site.tokens,
    data: dataOf(world, snapshot),
    locale,
    t,
    // Binds the cleaning to this request's toAddress, so links inside rich text get the same
    // treatment as buttons.
    cleanHtml: (html) => cleanHtml(html, toAddress),
    links: {
      toAddress,
      toPage: ({ pageType, slug }) => base + pathOfPage({ page_type: pageType, slug }),
      // With base "/fr", prefix "/artists" and slug "artist-1" this is "/fr/artists/artist-1".
      // Collections without detail pages give no link.
      toEntry: ({ hasDetailPages, routePrefix }, { slug }) =>
        hasDetailPages ? `${base}${routePrefix}/${slug}` : undefined,
      toTickets,
      toCheckout: (eventId) => `/checkout/${eventId}`,
      // `at` carries the path of the current page, encoded because of its slashes: "/fr/about"
      // becomes "%2Ffr%2Fabout". An entry has no page, so it sends the base with "/".
      toForm: ({ id }) => `/forms/${id}?at=${encodeURIComponent(base + (page ? pathOfPage(page) : "/"))}`,
      languages,
      query,
    },
    children: entry && article(entry, toAddress),
  };
  const body = renderToStaticMarkup(createElement(SitePageView, props));
  // Assembled as plain text outside React, so the locale has to be escaped by hand.
  return `<!doctype html><html lang="${escape(locale)}"><head>${headOf(request)}</head><body>${body}${endOf(world, request)}</body></html>`;
}

function article({ collection, item }: NonNullable<PageRequest["entry"]>, toAddress: SiteLinks["toAddress"]) {
  const { author } = item.fields;
  // Inserted below as raw HTML, which React doesn't escape, so it must have gone through
  // cleanHtml. A body without HTML text gives an empty one.
  const html = cleanHtml(typeof item.body.html === "string" ? item.body.html : "", toAddress);
  // The first photo becomes the picture above the text, and the others follow the details as
  // figures with their captions.
  const [first, ...photos] = readItemPhotos(item.fields);
  const picture = toPicture(first?.url);
  const details = readDetails(item.fields, collectionTypeOf(collection.collection_type));
  // Children that are false, undefined or empty draw nothing, which is how the optional parts drop
  // out.
  return createElement(
    "article",
    { className: "ksw-section" },
    createElement(
      "div",
      { className: "ksw-narrow ksw-article" },
      createElement("h1", null, item.title),
      typeof author === "string" && createElement("p", { className: "ksw-quiet" }, author),
      picture && createElement("img", { src: picture, alt: "", className: "ksw-wide" }),
      item.excerpt && createElement("p", { className: "ksw-lead" }, item.excerpt),
      createElement("div", { className: "ksw-rich", dangerouslySetInnerHTML: { __html: html } }),
      ...details.map(({ name, value }) => createElement("p", { className: "ksw-quiet" }, `${name}: ${value}`)),
      ...photos.map(({ url, caption }) =>
        createElement(
          "figure",
          { className: "ksw-figure" },
          createElement("img", { src: toPicture(url), alt: "" }),
          caption && createElement("figcaption", null, caption),
        ),
      ),
    ),
  );
}

const FRAME_STYLES = `body { margin: 0; font: 16px/1.5 system-ui, sans-serif }
#cookies { position: fixed; inset: auto 16px 16px auto; max-width: 360px; border-radius: 14px; padding: 18px; background: #18181b; color: #fff }
#cookies p { margin: 0 0 12px }
#cookies button { margin-right: 8px; border: 1px solid #fff; border-radius: 8px; padding: 8px 20px; background: none; color: inherit; font: inherit; cursor: pointer }`;

/**
 * Anything but text becomes empty, so callers can chain fallbacks with ||.
 */
const textOf = (value: unknown) => (typeof value === "string" ? value.trim() : "");

function headOf({ snapshot, page, entry, t, isPreview }: PageRequest): string {
  const { site } = snapshot;
  // An entry goes before a page. The defaults apply where neither is given.
  const { seo = {}, title = t("sections.pageNotFound") } = entry?.item ?? page ?? {};
  // A title set for search engines is used as it is, without the site's name. Otherwise "Tickets"
  // on the site "Northlight" gives "Tickets · Northlight", and the home page gives just
  // "Northlight".
  const named = textOf(seo.title) || (page?.page_type === "home" ? site.name : `${title} · ${site.name}`);
  // Without content there is no tag at all.
  const meta = (name: string, content: string) => content && createElement("meta", { key: name, name, content });
  const icon = toPicture(site.settings.favicon_url);
  // A set, so a font used for several purposes is loaded once.
  const fonts = new Set(Object.values(site.tokens.typography));
  // The outer head tags are cut off again at the end, because drawPage writes its own around the
  // result.
  return renderToStaticMarkup(
    createElement(
      "head",
      null,
      createElement("meta", { charSet: "utf-8" }),
      createElement("meta", { name: "viewport", content: "width=device-width, initial-scale=1" }),
      createElement("title", null, named),
      meta("description", textOf(seo.description) || textOf(entry?.item.excerpt)),
      meta("og:title", named),
      meta("og:image", toPicture(seo.image) ?? ""),
      isPreview && meta("robots", "noindex"),
      icon && createElement("link", { rel: "icon", href: icon }),
      [...fonts].map((font) =>
        createElement("link", { key: font, rel: "stylesheet", href: `/fonts/${SITE_FONTS[font]}/index.css` }),
      ),
      createElement("style", null, FRAME_STYLES),
    ),
  ).replace(/^<head>|<\/head>$/g, "");
}

/** What follows the page: its script, the question about cookies where it would set any, and the concierge. */
function endOf(world: World, { snapshot, page, t }: PageRequest): string {
  const { site, blocks } = snapshot;
  const widget = conciergeOf(world, snapshot);
  // The whole value must fit the pattern. Otherwise this is undefined, and the cookie question is
  // left out along with the tag id.
  const tags = /^GTM-[A-Z\d]+$/.exec(textOf(site.settings.gtm_id))?.[0];
  // A running concierge isn't enough: its script is added only where this page has an enabled
  // section for it.
  const hasConcierge = blocks.some(
    ({ pageId, block_type: type, is_enabled: isShown }) => pageId === page?.id && type === "concierge" && isShown,
  );
  const button = (value: string, key: string) => createElement("button", { type: "button", value }, t(key));
  const banner = createElement(
    "aside",
    { id: "cookies", hidden: true, "data-tags": tags },
    createElement("p", null, t("sections.cookies.question")),
    button("yes", "sections.cookies.accept"),
    button("no", "sections.cookies.decline"),
  );
  // Parts that don't apply are false or undefined. They are filtered out because joining would
  // write "false" into the page.
  return [
    tags && renderToStaticMarkup(banner),
    '<script src="/site.js" defer></script>',
    hasConcierge && widget && scriptTag(world.origin, "key", widget.key),
  ]
    .filter(Boolean)
    .join("");
}

/** The shop's page for an event, which books the order to the site. */
export const shopAddressOf = (world: World, eventId: string): string | undefined => {
  const event = world.events.find(eventId);
  // An unknown event gives undefined. The parameters go into the shop's address to mark the visit
  // as coming from the website.
  return event && world.origin + shopPathOf(event, { utm_source: "website", utm_medium: "site" });
};
