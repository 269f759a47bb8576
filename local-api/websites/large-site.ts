/*
 * Fills the world's tables with one big website of brand 10. The order matters: the site comes
 * first because every other row carries its id, the collection precedes its entries, and the pages
 * precede the sections, which all hang on the first page.
 */
import type { World } from "../world.ts";
import { blocks, collections, items, newSite, pages, sites } from "./records.ts";

/** For measuring: 30 pages, 40 sections on the first and 500 entries. It gives the site's id. */
export function addLargeSite(world: World): string {
  const site = sites(world).create({ ...newSite, brandId: "10", name: "A large site" });
  const own = { brandId: "10", siteId: site.id };
  // Shared by entries and pages. It is spread before `name`, whose title and slug replace the
  // blank ones.
  const text = { title: "", slug: "", status: "published", seo: {}, lock_version: 1 };
  const list = collections(world).create({
    ...own,
    name: "Artists",
    collection_type: "artists",
    slug: "artists",
    route_prefix: "/artists",
    has_detail_pages: true,
    sort_order: 0,
  });
  for (let place = 0; place < 500; place++) {
    const entry = { excerpt: "Plays on Friday", publish_at: "", fields: { billing: "support" }, body: {} };
    const name = { title: `Artist ${place + 1}`, slug: `artist-${place + 1}` };
    items(world).create({ ...own, ...text, ...entry, ...name, collectionId: list.id, sort_order: place });
  }
  const made = Array.from({ length: 30 }, (_, place) => {
    const name = { title: `Page ${place + 1}`, slug: `page-${place + 1}`, nav_label: null, page_type: "standard" };
    // The first six pages appear in the navigation.
    return pages(world).create({ ...own, ...text, ...name, show_in_nav: place < 6, sort_order: place });
  });
  // Can be set only now that the pages have ids. The sections below read it as their page.
  site.home_page_id = made[0]!.id;
  // Taken in turn, so 40 sections make eight of each type: place 7 gives 7 % 5 = 2, a "lineup",
  // which is also tied to the collection.
  const types = ["text", "hero", "lineup", "pricing_table", "whats_on"];
  for (let place = 0; place < 40; place++)
    blocks(world).create({
      ...own,
      pageId: site.home_page_id,
      block_type: types[place % types.length]!,
      is_enabled: true,
      content: { heading: `Section ${place + 1}`, tiers: [{ name: "Evening", price: "£900" }] },
      settings: {},
      collection_id: types[place % types.length] === "lineup" ? list.id : null,
      sort_order: place,
      lock_version: 1,
    });
  return site.id;
}
