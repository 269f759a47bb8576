/*
 * Sets up the routes for a website's pages and for the blocks on each page, both as ordered
 * resources. The hooks keep what a single row can't keep by itself: slugs that differ within a
 * site, one home page, gapless block positions, and no blocks left behind by a removed page. They
 * do so by changing neighbouring rows directly, next to the values they return for the row at
 * hand.
 */
import type { Api } from "../../api.ts";
import { freeSlugOf } from "../../names.ts";
import { addResource } from "../../resource.ts";
import { addOrder, blocks, ordered, pages, sites, toWire, type PageRow } from "../records.ts";
import { SITE_PATH } from "../sites.ts";

export function addPageRoutes(api: Api): void {
  const { world } = api;
  const path = `${SITE_PATH}/pages`;
  // Compares with the other pages of the same site only. The page itself is left out, or its own
  // slug would count as taken.
  const freeSlug = ({ id, siteId, slug }: PageRow, name: string) => {
    const others = pages(world).all((each) => each.siteId === siteId && each.id !== id);
    return freeSlugOf(name, "page", (wanted) => others.some((each) => each.slug === wanted), slug);
  };
  addOrder(api, path, pages);
  addResource(api, {
    path,
    table: pages,
    may: "brand.manage",
    version: "lock_version",
    fields: {
      title: "",
      nav_label: null,
      slug: "",
      page_type: "standard",
      show_in_nav: true,
      status: "published",
      seo: {},
    },
    merges: ["seo"],
    // A home page skips the address check, and an empty slug passes, since neither claims an
    // address of its own.
    check: ({ title, slug, page_type }, { others }) => ({
      title: !title.trim() && "Enter a title",
      slug:
        page_type !== "home" && !!slug && others.some((page) => page.slug === slug) && "Another page has this address",
    }),
    show: toWire,
    arrange: ordered.arrange,
    // A home page gets the empty slug; for other pages the slug comes from the title. The page's
    // own row is left out when the last position is looked up, so its default can't influence the
    // result.
    onCreate: (page) => ({
      slug: page.page_type === "home" ? "" : freeSlug(page, page.title),
      sort_order: ordered.last(pages(world).all(({ siteId, id }) => siteId === page.siteId && id !== page.id)),
    }),
    // Acts only when a page has just become the home page. The former one turns into a standard
    // page and needs a real slug, built from "home", before home_page_id moves on.
    onChange({ id, siteId, page_type }) {
      const site = sites(world).find(siteId)!;
      if (page_type !== "home" || site.home_page_id === id) return;
      // There is one home page.
      for (const page of pages(world).all((each) => each.siteId === siteId && each.id !== id))
        if (page.page_type === "home") Object.assign(page, { page_type: "standard", slug: freeSlug(page, "home") });
      site.home_page_id = id;
    },
    onRemove: ({ id }) => {
      for (const block of blocks(world).all(({ pageId }) => pageId === id)) blocks(world).remove(block.id);
    },
  });

  const blocksPath = `${path}/:pageId/blocks`;
  addOrder(api, blocksPath, blocks);
  addResource(api, {
    path: blocksPath,
    table: blocks,
    may: "brand.manage",
    version: "lock_version",
    fields: { block_type: "", is_enabled: true, content: {}, settings: {}, collection_id: null },
    merges: ["content", "settings"],
    check: ({ block_type }) => ({ block_type: !block_type && "Choose a section" }),
    show: toWire,
    arrange: ordered.arrange,
    // Puts the block at its place and renumbers them all from 0. With blocks at 0, 1 and 2 and an
    // insert_position of 1, the new one gets 1 and the later two move to 2 and 3. Without a number
    // it goes last, as it does with a position past the end.
    onCreate(block, { sent }) {
      const others = ordered.arrange(blocks(world).all(({ pageId, id }) => pageId === block.pageId && id !== block.id));
      const place = typeof sent.insert_position === "number" ? sent.insert_position : others.length;
      others.splice(place, 0, block);
      for (const [at, each] of others.entries()) each.sort_order = at;
      // Ids are kept as strings, so a numeric collection_id is converted; null stays null.
      return { collection_id: block.collection_id && String(block.collection_id) };
    },
    onChange({ collection_id, settings }, { sent: { remove_settings: removed = [] } }) {
      // Takes out the settings named in remove_settings: { a: 1, b: 2 } with ["a"] leaves { b: 2
      // }. Without such a list all settings stay.
      const left = Object.entries(settings).filter(([name]) => !(removed as string[]).includes(name));
      return { collection_id: collection_id && String(collection_id), settings: Object.fromEntries(left) };
    },
  });
}
