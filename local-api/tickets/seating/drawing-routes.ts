/*
 * Lets organisers list, open, create, change and delete the drawn seat maps of one event. Requests
 * first resolve the event with the right they need, and the map must then belong to that event. An
 * update is tried on the stored row and undone if a seat that may not vanish would be lost, while
 * a deletion is refused once a ticket type on the map has sales.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor } from "../../rights.ts";
import { soldOf } from "../../sales/ledger.ts";
import type { EventRow } from "../../world.ts";
import { sellingEventFor, ticketTypes } from "../inventory.ts";
import { seatMaps, type SeatMapRow } from "../seat-maps.ts";
import { seatingOf, whyKept } from "./seats.ts";

export function addSeatMapRoutes({ app, world }: Api): void {
  const readable = (c: Context) => eventFor(c, "event.view");

  function seatMapOf(c: Context, event: EventRow): SeatMapRow {
    // A map of another event gets the same 404 as an unknown id, for which `row?.eventId` is
    // undefined.
    const row = seatMaps(world).find(c.req.param("id"));
    if (row?.eventId !== event.id) throw new Refusal(404, "This seat map doesn't exist");
    return row;
  }

  async function readSeatMap(c: Context) {
    // Fields that weren't sent become null, in an update as well, so leaving out `data` empties
    // the drawing.
    const { name = "", data = null, image = null, venueId = null } = await readAttributes<Partial<SeatMapRow>>(c);
    refuseFields({ name: !name.trim() && "Required" });
    return { name, data, image, venueId };
  }

  app.get("/api/event/:eventId/get-seat-map", (c) => {
    const event = readable(c);
    const maps = seatMaps(world).all(({ eventId }) => eventId === event.id);
    return c.json({ data: { attributes: maps.map(({ id, name }) => ({ id, name })) } });
  });

  app.get("/api/event/:eventId/get-seat-map/:id", (c) => c.json({ data: { attributes: seatMapOf(c, readable(c)) } }));

  app.post("/api/event/:eventId/create-seat-map", async (c) => {
    const eventId = sellingEventFor(c).id;
    const sent = await readSeatMap(c);
    const made = oncePerRequestKey(c, world, () => seatMaps(world).create({ ...sent, eventId }));
    return c.json({ data: { attributes: made } }, 201);
  });

  app.patch("/api/event/:eventId/update-seat-map/:id", async (c) => {
    const event = sellingEventFor(c);
    // The copy keeps the old values for the way back, should the change be refused.
    const before = { ...seatMapOf(c, event) };
    const sent = await readSeatMap(c);
    const seating = seatingOf(world, event);
    // Begins with the names of all seats before the change. Those that still exist afterwards are
    // taken out, so going from A, B and C to A and B leaves C to be checked.
    const removed = new Set(seating.seats.map(({ name }) => name));
    const changed = seatMaps(world).change(before.id, { ...sent, venueId: before.venueId });
    for (const { name } of seatingOf(world, event).seats) removed.delete(name);
    const refusal = whyKept(world, event, removed, seating);
    if (refusal) {
      // The new drawing is already stored here, because the seating is worked out from stored
      // rows, so a refusal has to put the old values back.
      seatMaps(world).change(before.id, before);
      throw new Refusal(422, refusal);
    }
    return c.json({ data: { attributes: changed } });
  });

  app.delete("/api/event/:eventId/delete-seat-map/:id", (c) => {
    const { id } = seatMapOf(c, sellingEventFor(c));
    const seated = ticketTypes(world).all(({ seatMapId }) => seatMapId === id);
    if (seated.some((type) => soldOf(world, type) > 0))
      throw new Refusal(422, "Seat map cannot be deleted once ticket sales have started");
    // Types let go of the map before it is removed, so none points to a row that is gone.
    for (const type of seated) type.seatMapId = null;
    seatMaps(world).remove(id);
    return c.body(null, 204);
  });
}
