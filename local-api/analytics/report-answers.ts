import type { Context } from "hono";
import { Refusal } from "../answers.ts";
import { SECOND } from "../clock.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";

const PREPARING_MS = 3 * SECOND;

const started = table<{ id: string; at: number }>();

/** A report that is worked out in the background: "preparing" for a moment after it is first asked for. */
export function whenPrepared(c: Context, key: string, report: () => object): Response {
  const world: World = c.var.world;
  const now = world.now().getTime();
  const { at } = started(world).find(key) ?? started(world).add({ id: key, at: now });
  if (now - at < PREPARING_MS) return c.json({ data: { status: "preparing", retry_after: 5 } }, 202);
  return c.json({ data: report() });
}

/** Refuses the reports of a brand that has sales analytics switched off. */
export function needSalesAnalytics(world: World, brandId: string): void {
  if (world.brands.find(brandId)?.flagEnableSalesAnalytics === false)
    throw new Refusal(403, "Sales analytics is switched off for this brand", { code: "sales_analytics_unavailable" });
}
