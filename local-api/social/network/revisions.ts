import type { Api } from "../../api.ts";
import { brandFor } from "../../rights.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";

const counters = { activity: 1, inbox: 1, work_item: 1, fans: 1, fan_matches: 1 };
type Counter = keyof typeof counters;

const revisions = table<typeof counters & { id: string }>();

/** What has changed in a brand's social media, each counted. */
export const revisionsOf = (world: World, brandId: string) =>
  revisions(world).find(brandId) ?? revisions(world).add({ id: brandId, ...counters });

/** Tells the dashboards that are open that these have changed. */
export function bump(world: World, brandId: string, ...changed: Counter[]): void {
  const row = revisionsOf(world, brandId);
  for (const counter of changed) row[counter] += 1;
}

export function addRevisionRoute({ app, world }: Api): void {
  app.get("/api/brand/:brandId/social/events", (c) => {
    const { id: _id, ...counted } = revisionsOf(world, brandFor(c, "brand.social").id);
    return c.json({ data: { available: true, revisions: counted } });
  });
}
