/*
 * Works out what the public may see of an event's line-up and serves it to the event's team, along
 * with what they need to share it. Both routes first check the right to view the event. The public
 * view is calculated from the published entries and the world's clock at each call, so an entry
 * shows up once its announcement is due.
 */
import type { Api } from "../api.ts";
import { announcedBy, isPerformer, publishedEntries, setsWithNames } from "../artists/lineup.ts";
import { shopPathOf } from "../outside/checkout.ts";
import { eventFor } from "../rights.ts";
import { isDayUnknown } from "../tickets/inventory.ts";
import type { EventRow, World } from "../world.ts";
import { snippetOf } from "./embeds/widgets.ts";
import { addressOf } from "./public/addresses.ts";
import { sites } from "./records.ts";

/** The line-up as the public sees it now; null while there is nothing to see. */
export function publicLineupOf(world: World, eventId: string) {
  // A line-up that was never published counts as an empty one.
  const entries = announcedBy(world.now(), publishedEntries(world, eventId) ?? []);
  if (!entries.length) return null;
  // Set times mean nothing without a day, so they are held back while the performers stay visible.
  const sets = isDayUnknown(world.events.find(eventId)!) ? [] : setsWithNames(entries);
  // Headliners come first. The sort is stable, so within both groups the published order holds.
  return {
    sets: sets.map(({ id: key, starts_at, title, stage_name }) => ({
      key,
      starts_at,
      title,
      stage_name,
    })),
    performers: entries
      .filter(isPerformer)
      .toSorted((one, other) => Number(other.is_headline) - Number(one.is_headline))
      .map(({ key, name, bio }) => ({ key, name, bio, image_url: null })),
  };
}

export function addLineupShareRoutes({ app, world }: Api): void {
  const snippet = ({ id: event }: EventRow, view: string) => snippetOf(world, { event, view });

  app.get("/api/event/:eventId/lineup/share", (c) => {
    const event = eventFor(c, "event.view");
    const snippets = { timetable: snippet(event, "timetable"), lineup: snippet(event, "lineup") };
    // Tells that a line-up is published. The public view can still be null while none of its
    // entries is announced.
    const is_live = !!publishedEntries(world, event.id);
    const [site] = sites(world).all(({ event_id, status }) => event_id === event.id && status === "published");
    // The fallback where the event has no published website. It is null for an event that isn't
    // published itself.
    const page = event.status === "published" ? world.origin + shopPathOf(event) : null;
    return c.json({ data: { is_live, event_page_url: site ? addressOf(world, site) : page, snippets } });
  });
  app.get("/api/event/:eventId/lineup/public", (c) =>
    c.json({ data: { view: publicLineupOf(world, eventFor(c, "event.view").id) } }),
  );
}
