import type { Api } from "../api.ts";
import { eventFor } from "../rights.ts";
import { snippetOf } from "../websites/embeds/widgets.ts";
import type { World } from "../world.ts";
import { isTrading, traders } from "./traders.ts";

/** The traders that the public sees. */
export const listedTraders = (world: World, eventId: string) =>
  traders(world).all(
    (trader) => trader.eventId === eventId && trader.listing_status === "published" && isTrading(trader),
  );

export function addTraderDirectoryRoutes({ app, world }: Api): void {
  app.get("/api/event/:eventId/trader-directory/share", (c) => {
    const { id: event } = eventFor(c, "event.view");
    const listed = listedTraders(world, event).length;
    const snippet = snippetOf(world, { event, view: "traders" });
    return c.json({ data: { is_live: listed > 0, listed, snippet, preview_url: null } });
  });
}
