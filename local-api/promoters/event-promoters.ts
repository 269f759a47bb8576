import type { Api } from "../api.ts";
import { nameOf } from "../names.ts";
import { eventFor } from "../rights.ts";
import { linkOwner } from "../sales/customers.ts";
import { teamPromotersOf } from "./commission/people.ts";

export function addEventPromoterRoutes({ app, world }: Api): void {
  app.get("/api/event/:eventId/promoters", (c) => {
    const { id: eventId } = eventFor(c, "event.manage");
    const team = [...teamPromotersOf(world, { scope: "event", id: eventId })];
    const promoters = team.flatMap((id) => linkOwner(world, id) ?? []);
    return c.json({ data: promoters.map(({ id, email, ...name }) => ({ id, name: nameOf(name), email })) });
  });
}
