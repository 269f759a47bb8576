// What a website consists of, under the names that it has on the wire.
import { DEFAULT_TOKENS, type SiteThemeTokens } from "../../src/websites/page/theme-tokens.ts";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { brandFor } from "../rights.ts";
import { table, type Table } from "../table.ts";
import { toApiTime } from "../times.ts";
import type { World } from "../world.ts";
import { seedContent, seedSites } from "./seed.ts";

type Values = Record<string, unknown>;

/**
 * Ids are strings in the tables and numbers on the wire. The owners' ids are in camel case here,
 * and toWire leaves them out by these names.
 */
interface OfSite {
  id: string;
  brandId: string;
  siteId: string;
}

export interface SiteRow {
  id: string;
  brandId: string;
  name: string;
  /** The one that it is written in, such as "en-GB". */
  locale: string;
  status: "draft" | "published" | "unpublished" | "archived";
  /**
   * When no open page has this id, pageAt takes the first open one whose page_type is "home".
   */
  home_page_id: string | null;
  settings: Values;
  tokens: SiteThemeTokens;
  event_id: string | null;
  unpublished_reason: string | null;
  /**
   * The id of the row in versions that is live. Restoring a version changes this and leaves the
   * pages and blocks being edited as they are.
   */
  published_snapshot_id: string | null;
  lock_version: number;
}

export interface PageRow extends OfSite {
  title: string;
  nav_label: string | null;
  slug: string;
  page_type: string;
  show_in_nav: boolean;
  /**
   * pageAt hides only "draft"; a page with another status opens.
   */
  status: string;
  seo: Values;
  sort_order: number;
  lock_version: number;
}

export interface BlockRow extends OfSite {
  pageId: string;
  block_type: string;
  is_enabled: boolean;
  content: Values;
  settings: Values;
  /**
   * Set for a block that draws on a collection. Unlike an item's collectionId it is sent to the
   * client, since toWire removes only the camel-case name.
   */
  collection_id: string | null;
  sort_order: number;
  lock_version: number;
}

export interface CollectionRow extends OfSite {
  name: string;
  collection_type: string;
  slug: string;
  /**
   * Starts with a slash and has none at the end, because entryAt joins it to the item's slug with
   * one: "/news" and "opening" make "/news/opening".
   */
  route_prefix: string;
  has_detail_pages: boolean;
  sort_order: number;
}

export interface ItemRow extends OfSite {
  collectionId: string;
  title: string;
  excerpt: string;
  slug: string;
  status: string;
  publish_at: string;
  fields: Values;
  body: Values;
  seo: Values;
  sort_order: number;
  lock_version: number;
}

interface MediaRow extends OfSite {
  url: string;
  file_name: string;
  content_type: string;
  alt_text: string;
  created_at: string;
}

/** An event that was chosen for a site, in the site's order. */
export interface ChosenEventRow extends OfSite {
  /**
   * The event's id: the seed passes "102" here, the same id that site 3 has as its event_id.
   */
  shop_product_id: string;
  /** Null for the usual choice, the first few. */
  is_featured: boolean | null;
  title: string | null;
  subtitle: string | null;
  date: string | null;
  image_url: string | null;
  slug: string | null;
  sort_order: number;
}

export interface DomainRow extends OfSite {
  /** The first part of a generated address, or the whole name of a custom one. */
  name: string;
  is_custom: boolean;
  is_primary: boolean;
  is_verified: boolean;
  /** What the provider of a custom domain answers for its two records. */
  dns?: { certificate: string; routing: string };
  /** Since when the first of them is right. */
  proven_at?: string;
}

/** What visitors see from one publishing to the next. Events, prices and stock in it are always today's. */
interface VersionRow extends OfSite {
  version_number: number;
  published_at: string;
  published_by_name: string;
  snapshot: SiteSnapshot;
}

/**
 * Holds the site's own row too, so its name, settings and tokens are kept along with the pages.
 * Domains, media and chosen events are not part of it.
 */
export interface SiteSnapshot {
  site: SiteRow;
  pages: PageRow[];
  blocks: BlockRow[];
  collections: CollectionRow[];
  items: ItemRow[];
}

export interface SubmissionRow extends OfSite {
  status: "new" | "read" | "archived" | "spam";
  form_type: string;
  /**
   * Empty when the form's block isn't known, as for the seeded RSVP.
   */
  blockId: string;
  email: string;
  fields: { label: string; value: string }[];
  created_at: string;
}

export interface VisitRow extends OfSite {
  at: string;
  kind: "page" | "ticket" | "checkout";
  page_id: string | null;
  shop_product_id: string | null;
}

/**
 * What a site has unless told otherwise. Spreading this copies only the top level, so settings and
 * tokens must be replaced as a whole, not edited in place.
 */
export const newSite = {
  locale: "en-GB",
  status: "draft",
  home_page_id: null,
  settings: { events_source: "auto" },
  tokens: DEFAULT_TOKENS,
  event_id: null,
  unpublished_reason: null,
  published_snapshot_id: null,
  lock_version: 1,
} satisfies Partial<SiteRow>;

/**
 * The seed's values win over the defaults, and its settings replace the default ones entirely.
 * That is why a site with settings of its own has to name events_source again.
 */
export const sites = table<SiteRow>(() => seedSites().map((site) => ({ ...newSite, ...site, brandId: "10" })));
/**
 * Each of these four tables builds the whole seed and keeps its part. Their references still
 * match, because seedContent gives the same ids on every call.
 */
export const pages = table<PageRow>(() => seedContent().pages);
export const blocks = table<BlockRow>(() => seedContent().blocks);
export const collections = table<CollectionRow>(() => seedContent().collections);
export const items = table<ItemRow>(() => seedContent().items);
/**
 * This has to stay inside a function: chosen is a constant assigned further down and can't be
 * called while the module is still loading.
 */
export const chosenEvents = table<ChosenEventRow>(() => [chosen("301", "3", "102"), chosen("302", "1", "105")]);

/**
 * The three lists go together by place: event 101 has lanterns.svg, its description and a date 2
 * days before the start; event 107 has harvest.svg and 4 days.
 */
export const media = table<MediaRow>((world) =>
  ["101", "102", "107"].map((event, place) => ({
    id: String(place + 101),
    brandId: "10",
    siteId: "1",
    url: `/api/posters/${event}.svg`,
    file_name: `${["lanterns", "fox", "harvest"][place]}.svg`,
    content_type: "image/svg+xml",
    alt_text: ["Paper lanterns under a night sky", "A fox on a red ground", ""][place]!,
    created_at: toApiTime(world.startedAt.getTime() - (place + 2) * DAY),
  })),
);

export const domains = table<DomainRow>(() => [
  {
    id: "101",
    brandId: "10",
    siteId: "1",
    name: "lantern-hall",
    is_custom: false,
    is_primary: true,
    is_verified: true,
  },
]);

/**
 * The days run from oldest to newest, so the version of 6 days ago gets id "3", the one that site
 * 1 names as its published_snapshot_id.
 */
export const versions = table<VersionRow>((world) =>
  [61, 20, 6].map((days, place) => {
    // Each version starts from a full copy of site 1 and is then cut down to its first pages: two,
    // three and four of them. This relies on the order of the pages in the seed.
    const snapshot = snapshotOf(world, sites(world).find("1")!);
    // The news came with the second version, and the private hire with the third.
    const pageIds = snapshot.pages.slice(0, place + 2).map(({ id }) => id);
    return {
      id: String(place + 1),
      brandId: "10",
      siteId: "1",
      version_number: place + 1,
      published_at: toApiTime(world.startedAt.getTime() - days * DAY),
      published_by_name: place === 1 ? "Tobias Okafor" : "Mara Lindqvist",
      snapshot: {
        ...snapshot,
        pages: snapshot.pages.filter(({ id }) => pageIds.includes(id)),
        blocks: snapshot.blocks.filter(({ block_type, pageId }) => {
          // Blocks go with their pages, so that none belongs to a page that the version lacks. The
          // news sits on the home page, which each version has, and needs a test of its own.
          const isNews = block_type === "blog_list";
          return pageIds.includes(pageId) && (place > 0 || !isNews);
        }),
      },
    };
  }),
);

export const submissions = table<SubmissionRow>((world) => {
  // The block ids point into the seed of site 1, where 105 is the sign-up on the home page and 110
  // the form on "Visit". Adding or moving a block before them there shifts these numbers. The
  // address is taken from the field labelled exactly "Email".
  const reply = (
    id: string,
    days: number,
    form_type: string,
    status: SubmissionRow["status"],
    fields: Record<string, string>,
  ): SubmissionRow => ({
    id,
    brandId: "10",
    siteId: "1",
    status,
    form_type,
    blockId: { contact_form: "110", newsletter_signup: "105" }[form_type] ?? "",
    email: fields.Email ?? "",
    fields: Object.entries(fields).map(([label, value]) => ({ label, value })),
    created_at: toApiTime(world.startedAt.getTime() - days * DAY),
  });
  const prize = { Name: "Prize Office", Email: "win@prizes.example", Message: "You have won. Click here to claim." };
  const piano = { Name: "Edith Crane", Email: "edith@crane.example", Message: "Is the piano tuned for the matinee?" };
  // Oldest first; the list of replies reverses this to show the newest at the top.
  return [
    reply("1", 12, "contact_form", "archived", { ...piano, Message: "Do you have lost property? A green scarf." }),
    reply("2", 8, "contact_form", "spam", prize),
    reply("3", 5, "newsletter_signup", "read", { Email: "tomas@riverside.example" }),
    reply("4", 2, "rsvp_form", "new", { Name: "Aisha Khan", Email: "aisha@khan.example", "Number of guests": "2" }),
    reply("5", 1, "contact_form", "new", piano),
  ];
});

export const visits = table<VisitRow>((world) =>
  Array.from({ length: 400 }, (_, place): VisitRow => {
    // The test for 9 comes first, so place 36, which 4 divides as well, is a checkout. The 400
    // visits come to 45 checkouts, 88 tickets and 267 pages.
    const kind = place % 9 === 0 ? "checkout" : place % 4 === 0 ? "ticket" : "page";
    // Squaring scatters the visits over the last 50 days without chance, so each start has the
    // same pattern: place 7 lies 49 days back, place 8 only 14 (64 % 50).
    return {
      id: String(place + 1),
      brandId: "10",
      siteId: "1",
      at: toApiTime(world.startedAt.getTime() - ((place * place) % 50) * DAY),
      kind,
      page_id: kind === "page" ? `10${(place % 4) + 1}` : null,
      shop_product_id: kind === "page" ? null : place % 7 < 4 ? "101" : "102",
    };
  }),
);

export const chosen = (id: string, siteId: string, eventId: string, place = 0): ChosenEventRow => ({
  id,
  brandId: "10",
  siteId,
  shop_product_id: eventId,
  is_featured: null,
  title: null,
  subtitle: null,
  date: null,
  image_url: null,
  slug: null,
  sort_order: place,
});

/**
 * Rows with the same number stay in the order in which they came, as toSorted is stable.
 */
const inOrder = (one: { sort_order: number }, other: { sort_order: number }) => one.sort_order - other.sort_order;

/** The rows of a site in their order. */
export const ofSite = <Row extends OfSite & { sort_order: number }>(rows: Table<Row>, world: World, siteId: string) =>
  rows(world)
    .all((row) => row.siteId === siteId)
    .toSorted(inOrder);

/** All that visitors will see of a site, as it is now. */
export const snapshotOf = (world: World, site: SiteRow): SiteSnapshot =>
  structuredClone({
    site,
    pages: ofSite(pages, world, site.id),
    blocks: ofSite(blocks, world, site.id),
    collections: ofSite(collections, world, site.id),
    items: ofSite(items, world, site.id),
  });

/** Under `path`, a list that is put in order: "PUT <path>/order" with the ids. It goes before the list's own routes. */
export function addOrder<Row extends OfSite & { sort_order: number }>(
  { app, world }: Api,
  path: string,
  rows: Table<Row>,
  show: (row: Row) => object = toWire,
): void {
  app.put(`/api/${path}/order`, async (c) => {
    brandFor(c, "brand.manage");
    // A request without an order counts as an empty one, which only fits an empty list.
    const { order = [] } = await readAttributes<{ order?: unknown[] }>(c);
    const parents = Object.entries(c.req.param());
    // Each parameter in the path must be named exactly like a field of the row, such as siteId,
    // since the two are compared by name. That keeps the change within one parent's list.
    const isReached = (row: Row) => parents.every(([name, value]) => (row as unknown as Values)[name] === value);
    const all = rows(world).all(isReached).toSorted(inOrder);
    const ids = order.map(String);
    // Equal length and every row present together mean that each id is named exactly once. For
    // rows 1, 2 and 3, the order 1, 1, 2 has the right length but lacks 3 and is refused, before
    // anything is written.
    if (ids.length !== all.length || all.some(({ id }) => !ids.includes(id)))
      throw new Refusal(409, "The list has changed meanwhile", { code: "order_outdated" });
    // The numbers start at 0 and close any gaps. The array itself keeps its old sequence, so the
    // answer sorts it again.
    for (const row of all) row.sort_order = ids.indexOf(row.id);
    return c.json({ data: all.toSorted(inOrder).map(show) });
  });
}

/** A record as it is sent: its ids are numbers, and the site's own are left out. */
export function toWire<Row extends { id: string }>(row: Row): { id: number } {
  const { brandId: _, siteId: __, pageId: ___, collectionId: ____, ...shown } = row as Row & Values;
  // Only a filled id is converted: "103" becomes 103, while null stays null and doesn't turn into
  // 0.
  const entries = Object.entries(shown).map(([name, value]) => [
    name,
    /^id$|_id$/.test(name) && value ? Number(value) : value,
  ]);
  return Object.fromEntries(entries) as { id: number };
}

/** For `arrange` and `onCreate` of a list that has an order. */
export const ordered = {
  arrange: <Row extends { sort_order: number }>(rows: Row[]) => rows.toSorted(inOrder),
  // The -1 makes the first row of an empty list 0. After 0, 1 and 4 comes 5, so gaps do no harm.
  last: <Row extends { sort_order: number }>(rows: Row[]) => Math.max(-1, ...rows.map((row) => row.sort_order)) + 1,
};
