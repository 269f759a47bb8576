import type { Context } from "hono";
import { previewAt } from "../websites/public/previews.ts";
import { siteAt } from "../websites/public/addresses.ts";

/** Whether a widget's request comes from one of these sites, or from a website that the brand has built here. */
export function isFromSite(c: Context, sites: string[], brandId?: string): boolean {
  const { world } = c.var;
  const caller = c.req.header("Origin") ?? "";
  const host = URL.parse(caller)?.hostname ?? "";
  const isOwn = !!brandId && (previewAt(world, host) ?? siteAt(world, host))?.brandId === brandId;
  return isOwn || sites.some((site) => site === "*" || URL.parse(site)?.origin === caller);
}
