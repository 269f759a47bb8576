import type { Mover } from "../../times.ts";
import type { World } from "../../world.ts";
import { ticketTypes } from "../inventory.ts";
import { seatMaps } from "../seat-maps.ts";
import { channels, chartLinks, seasonEvents } from "./charts.ts";
import { seatClaims } from "./seats.ts";

/** A drawing names the ticket types that its seats are sold as. */
const withTypes = (drawing: string | null, typeIds: Map<string, string>): string | null =>
  drawing && drawing.replaceAll(/("tier":\s*"?)(\w+)/g, (_, name, id) => name + (typeIds.get(id) ?? id));

/**
 * Gives an event's copy its seat maps, its chart with all days, and the seats that are kept from sale.
 * `typeIds` leads from the source's ticket types to their copies.
 */
export function copySeating(
  world: World,
  sourceId: string,
  eventId: string,
  typeIds: Map<string, string>,
  moved: Mover,
): void {
  const ofSource = (row: { eventId: string }) => row.eventId === sourceId;

  const mapIds = new Map<unknown, string>();
  for (const map of seatMaps(world).all(ofSource))
    mapIds.set(map.id, seatMaps(world).create({ ...map, eventId, data: withTypes(map.data, typeIds) }).id);
  for (const [id, copyId] of typeIds)
    ticketTypes(world).change(copyId, { seatMapId: mapIds.get(ticketTypes(world).find(id)?.seatMapId) ?? null });

  const link = chartLinks(world).find(sourceId);
  if (link) {
    const ticketLinks = link.ticketLinks.flatMap(({ category, ticketTypeId }) => {
      const copyId = typeIds.get(ticketTypeId);
      return copyId ? { category, ticketTypeId: copyId } : [];
    });
    chartLinks(world).add({ ...link, id: eventId, ticketLinks });
  }
  const dayIds = new Map<unknown, string>();
  for (const day of seasonEvents(world).all(ofSource))
    dayIds.set(day.id, seasonEvents(world).create({ ...day, eventId, eventStartsAt: moved(day.eventStartsAt) }).id);
  for (const channel of channels(world).all(ofSource)) channels(world).create({ ...structuredClone(channel), eventId });
  for (const claim of seatClaims(world).all((one) => ofSource(one) && one.status === "blocked"))
    seatClaims(world).create({ ...structuredClone(claim), eventId, dayId: dayIds.get(claim.dayId) });
}
