/*
 * Compares the places on an event's map with what a crowd of the given size needs, and answers
 * with a status for each essential.
 */
import type { Api } from "../../api.ts";
import { eventFor } from "../../rights.ts";
import { placesOf } from "../map-places.ts";

/** Orin's look at the places that every event needs. */
export function addEssentialsRoutes({ app, world }: Api): void {
  app.get("/api/event/:eventId/site-map/check", (c) => {
    const places = placesOf(world, eventFor(c, "event.workspace").id);
    // A missing, zero or unreadable number becomes null, and each need then falls to its least.
    const attendance = Number(c.req.query("attendance")) || null;
    const showing = (...icons: string[]) => places.filter(({ icon }) => icons.includes(icon ?? ""));
    const camping = showing("campsite").length > 0;
    const outdoor = camping || showing("fence", "parking").length > 0;
    // Rounds up: 6000 people at one exit for 2500 need 3, while 1000 need the least, 2.
    const oneFor = (people: number, least = 1) => Math.max(least, Math.ceil((attendance ?? 0) / people));
    // One symbol can stand for several toilets; without a quantity it counts as one.
    const toilets = showing("toilets").reduce((all, { quantity }) => all + (quantity ?? 1), 0);
    const counted: [key: string, have: number, needed: number][] = [
      ["first_aid", showing("first_aid").length, oneFor(5000)],
      ["exits", showing("exit").length, oneFor(2500, 2)],
      ["water", showing("water").length, oneFor(3000)],
      ["toilets", toilets, outdoor ? oneFor(camping ? 75 : 100) : 1],
      ["accessible_viewing", showing("accessible").length, oneFor(10_000)],
    ];
    const essentials = counted.map(([key, have, needed]) => {
      const status = have >= needed ? "ok" : have ? "short" : "missing";
      return { key, status, have, needed };
    });
    return c.json({ data: { essentials, context: { outdoor, camping, attendance } } });
  });
}
