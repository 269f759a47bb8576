/*
 * Serves the lists of a site, the entries in them and its media. Entries are listed and created
 * under their list, but read, changed and removed by a path without it, so two resources share one
 * table and one version field. Slugs are worked out against the neighbouring rows on each create
 * and change, and new rows get their place in the order on creation.
 */
import type { Api } from "../../api.ts";
import { removeStoredFile } from "../../kernel/uploads.ts";
import { freeSlugOf } from "../../names.ts";
import { addResource } from "../../resource.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { addOrder, collections, items, media, ordered, toWire, type CollectionRow, type ItemRow } from "../records.ts";
import { SITE_PATH } from "../sites.ts";

/** The last part of an entry's address: the one that it was given, or its name. No other entry of its list has it. */
export function itemSlugOf(world: World, { id, collectionId, slug, title }: Partial<ItemRow>): string {
  // The entry itself is left out, or its own slug would count as taken whenever it is saved again.
  // Entries of other lists may share the slug.
  const others = items(world).all((each) => each.collectionId === collectionId && each.id !== id);
  return freeSlugOf(title!, "entry", (wanted) => others.some((each) => each.slug === wanted), slug);
}

export function addContentRoutes(api: Api): void {
  const { world } = api;
  const path = `${SITE_PATH}/collections`;
  /** Where a list and its entries have their pages, apart from those of the site's other lists. */
  function addressesOf({ id, siteId, name, slug, route_prefix }: CollectionRow) {
    const others = collections(world).all((each) => each.siteId === siteId && each.id !== id);
    // A list without a prefix gets one from its slug, so "news" gives "/news". Once stored, that
    // prefix stays when the slug changes, unless it is sent empty.
    const own = freeSlugOf(name, "list", (wanted) => others.some((each) => each.slug === wanted), slug);
    return { slug: own, route_prefix: route_prefix || `/${own}` };
  }
  addOrder(api, path, collections);
  addResource(api, {
    path,
    table: collections,
    may: "brand.manage",
    fields: { name: "", collection_type: "custom", slug: "", route_prefix: "", has_detail_pages: false },
    check: ({ name, collection_type }, { before }) => ({
      name: !name.trim() && "Enter a name",
      collection_type: before && before.collection_type !== collection_type && "This can't change any more",
    }),
    show: toWire,
    arrange: ordered.arrange,
    onCreate: (list) => ({
      ...addressesOf(list),
      sort_order: ordered.last(collections(world).all(({ siteId, id }) => siteId === list.siteId && id !== list.id)),
    }),
    onChange: addressesOf,
    // Entries belong to their list, so they go with it and none is left pointing to a missing one.
    onRemove: ({ id }) => {
      for (const item of items(world).all(({ collectionId }) => collectionId === id)) items(world).remove(item.id);
    },
  });

  const ofItem = { table: items, may: "brand.manage", version: "lock_version", show: toWire } as const;
  const fields = {
    title: "",
    excerpt: "",
    slug: "",
    status: "published",
    publish_at: "",
    fields: {},
    body: {},
    seo: {},
  };
  const itemsPath = `${path}/:collectionId/items`;
  const check = ({ title }: { title: string }) => ({ title: !title.trim() && "Enter a title" });
  addOrder(api, itemsPath, items);
  addResource(api, {
    ...ofItem,
    path: itemsPath,
    only: ["list", "create"],
    fields,
    check,
    arrange: ordered.arrange,
    onCreate(item) {
      const others = items(world).all(({ collectionId, id }) => collectionId === item.collectionId && id !== item.id);
      // Visitors look for the latest news at the top.
      const isNews = collections(world).find(item.collectionId)?.collection_type === "blog_posts";
      // News goes before the lowest place so far: beside entries at 3 and 5 it gets -1, and the
      // next one -2. The 0 also covers an empty list, where the minimum would otherwise be
      // Infinity.
      const first = Math.min(0, ...others.map(({ sort_order }) => sort_order)) - 1;
      return { slug: itemSlugOf(world, item), sort_order: isNews ? first : ordered.last(others) };
    },
  });
  addResource(api, {
    ...ofItem,
    path: `${SITE_PATH}/items`,
    only: ["read", "change", "remove"],
    fields,
    merges: ["fields", "body", "seo"],
    check,
    onChange: (item) => ({ slug: itemSlugOf(world, item) }),
  });

  addResource(api, {
    path: `${SITE_PATH}/media`,
    table: media,
    may: "brand.manage",
    fields: { url: "", file_name: "", content_type: "", alt_text: "" },
    check: ({ url }) => ({ url: !url && "Choose a file" }),
    show: toWire,
    search: ({ file_name, alt_text }) => [file_name, alt_text],
    onCreate: () => ({ created_at: toApiTime(world.now()) }),
    onRemove({ id, url }) {
      // Several media rows can share one stored file, so it is removed with the last row that has
      // its URL.
      const others = media(world).all((each) => each.id !== id && each.url === url);
      if (!others.length) removeStoredFile(world, url);
    },
  });
}
