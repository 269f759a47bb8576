import { artists } from "../artists/artists.ts";
import { programmingItems } from "../artists/programme.ts";
import { stages } from "../artists/stages.ts";
import type { Api } from "../api.ts";
import { eventFor } from "../rights.ts";
import type { EventRow, World } from "../world.ts";
import { snippetOf } from "./embeds/widgets.ts";
import { originOf } from "./public/addresses.ts";

/** The line-up as the public sees it; null for an event without one. */
export function publicLineupOf(world: World, eventId: string) {
  const isPlaying = (id: number) => artists(world).find(id);
  const sets = programmingItems(world)
    .all((item) => item.eventId === eventId && item.kind === "stage_performance")
    .map((item) => ({ ...item, acts: item.participants.flatMap(({ talent_booking_id: id }) => isPlaying(id) ?? []) }))
    .filter(({ acts }) => acts.length)
    .toSorted((one, other) => one.start_at.localeCompare(other.start_at));
  if (!sets.length) return null;
  const performers = new Map(sets.flatMap(({ acts }) => acts.map((act) => [act.id, act] as const)));
  return {
    sets: sets.map(({ id, start_at, venue_id, acts }) => ({
      key: id,
      starts_at: start_at.replace(" ", "T"),
      title: acts.map(({ display_name }) => display_name).join(" & "),
      stage_name: stages(world).find(venue_id ?? undefined)?.name ?? "",
    })),
    performers: [...performers.values()].map(({ id, display_name }) => ({
      key: id,
      name: display_name,
      image_url: null,
    })),
  };
}

export function addLineupRoutes({ app, world }: Api): void {
  const snippet = ({ id: event }: EventRow, view: string) => snippetOf(world, { event, view });

  app.get("/api/event/:eventId/lineup/share", (c) => {
    const event = eventFor(c, "event.view");
    const snippets = { timetable: snippet(event, "timetable"), lineup: snippet(event, "lineup") };
    const isLive = !!publicLineupOf(world, event.id);
    return c.json({ data: { is_live: isLive, event_page_url: originOf(world, `event-${event.id}`), snippets } });
  });
  app.get("/api/event/:eventId/lineup/public", (c) =>
    c.json({ data: { view: publicLineupOf(world, eventFor(c, "event.view").id) } }),
  );
}
