import type { Api } from "../../api.ts";
import { slugOf } from "../../names.ts";
import { addResource } from "../../resource.ts";
import { toApiTime } from "../../times.ts";
import { addOrder, collections, items, media, ordered, toWire } from "../records.ts";
import { SITE_PATH } from "../sites.ts";

export function addContentRoutes(api: Api): void {
  const { world } = api;
  const path = `${SITE_PATH}/collections`;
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
    onCreate({ id, siteId, name, slug, route_prefix }) {
      const others = collections(world).all((each) => each.siteId === siteId && each.id !== id);
      const ownSlug = slug || slugOf(name);
      return { slug: ownSlug, route_prefix: route_prefix || `/${ownSlug}`, sort_order: ordered.last(others) };
    },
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
    onCreate: ({ id, collectionId, title, slug }) => ({
      slug: slug || slugOf(title),
      sort_order: ordered.last(items(world).all((item) => item.collectionId === collectionId && item.id !== id)),
    }),
  });
  addResource(api, {
    ...ofItem,
    path: `${SITE_PATH}/items`,
    only: ["read", "change", "remove"],
    fields,
    merges: ["fields", "body", "seo"],
    check,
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
  });
}
