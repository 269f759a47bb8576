import type { Api } from "../../api.ts";
import { brandFor } from "../../rights.ts";
import { table } from "../../table.ts";

/** Something about an event has changed, and its fans are being told. */
export interface EventUpdateRow {
  id: string;
  brandId: string;
  event_id: number;
  status: "active" | "resolved";
  reason: string;
  options: { pause_promotional_posts: boolean; draft_update_posts: boolean; load_reply: boolean };
  lock_version: number;
}

export const eventUpdates = table<EventUpdateRow>();

export function addEventUpdates({ app, world }: Api): void {
  app.get("/api/brand/:brandId/social/event-updates/:eventId/active", (c) => {
    const brand = brandFor(c, "brand.social");
    const [update = null] = eventUpdates(world).all(
      (row) => row.brandId === brand.id && row.status === "active" && String(row.event_id) === c.req.param("eventId"),
    );
    return c.json({ data: { update } });
  });
}
