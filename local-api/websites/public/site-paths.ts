// The addresses below a website's own, and what opens at each.
import type { World } from "../../world.ts";
import type { PageRow, SiteSnapshot } from "../records.ts";
import { addressOf } from "./addresses.ts";

export const withoutEnd = (path: string) => path.replace(/\/+$/, "");

export const pathOfPage = ({ page_type, slug }: Pick<PageRow, "page_type" | "slug">) =>
  page_type === "home" ? "/" : `/${slug}`;

export function pageAt({ site, pages }: SiteSnapshot, path: string) {
  const open = pages.filter(({ status }) => status !== "draft");
  const home = open.find(({ id }) => id === site.home_page_id) ?? open.find(({ page_type }) => page_type === "home");
  // The home page opens at the address that it had before, too.
  return path === "/" ? home : open.find(({ slug }) => path === `/${slug}`);
}

/** The entry with a page of its own at this path. */
export function entryAt({ collections, items }: SiteSnapshot, path: string) {
  for (const collection of collections) {
    const { id, has_detail_pages: hasPages, route_prefix: prefix } = collection;
    const item = hasPages && items.find((each) => each.collectionId === id && path === `${prefix}/${each.slug}`);
    if (item) return { collection, item };
  }
  return undefined;
}

/** Where a link leads that somebody has typed: to the site's own pages in the language of `base`, such as "/fr". */
export function linkIn(world: World, snapshot: SiteSnapshot, base: string, link: string): string {
  const home = addressOf(world, snapshot.site) ?? "https://website.invalid";
  const url = URL.parse(link, home);
  if (!base || /^[?#]/.test(link) || url?.origin !== home) return link;
  const path = withoutEnd(url.pathname) || "/";
  const isOwn = pageAt(snapshot, path) ?? entryAt(snapshot, path);
  return isOwn ? (path === "/" ? base : base + path) + url.search + url.hash : link;
}
