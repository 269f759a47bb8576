import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";
import { soldOf } from "../sales/ledger.ts";
import { table } from "../table.ts";
import type { EventRow } from "../world.ts";
import { sellingEventFor, ticketTypes } from "./inventory.ts";

interface SeatMapRow {
  id: string;
  eventId: string;
  name: string;
  /** The creator's document, as JSON text. */
  data: string | null;
  image: string | null;
  venueId: string | null;
}

const balcony = [
  { name: "Front balcony", rows: 2, seats: 16 },
  { name: "Rear balcony", rows: 3, seats: 16 },
];

export const seatMaps = table<SeatMapRow>(() => [
  {
    id: "501",
    eventId: "101",
    name: "Balcony seats",
    data: JSON.stringify({ sections: balcony }),
    image: null,
    venueId: null,
  },
]);

export function addSeatMapRoutes({ app, world }: Api): void {
  const readable = (c: Context) => eventFor(c, "event.view");

  function seatMapOf(c: Context, event: EventRow): SeatMapRow {
    const row = seatMaps(world).find(c.req.param("id"));
    if (row?.eventId !== event.id) throw new Refusal(404, "This seat map doesn't exist");
    return row;
  }

  async function readSeatMap(c: Context) {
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
    const { id, venueId } = seatMapOf(c, sellingEventFor(c));
    return c.json({ data: { attributes: seatMaps(world).change(id, { ...(await readSeatMap(c)), venueId }) } });
  });

  app.delete("/api/event/:eventId/delete-seat-map/:id", (c) => {
    const { id } = seatMapOf(c, sellingEventFor(c));
    const seated = ticketTypes(world).all(({ seatMapId }) => seatMapId === id);
    if (seated.some((type) => soldOf(world, type) > 0))
      throw new Refusal(422, "Seat map cannot be deleted once ticket sales have started");
    for (const type of seated) type.seatMapId = null;
    seatMaps(world).remove(id);
    return c.body(null, 204);
  });
}
