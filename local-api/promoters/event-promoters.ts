import type { Api } from "../api.ts";
import { nameOf } from "../names.ts";
import { eventFor } from "../rights.ts";
import { linkOwner } from "../sales/customers.ts";
import { teamOf } from "../teams.ts";

export function addEventPromoterRoutes({ app, world }: Api): void {
  app.get("/api/event/:eventId/promoters", (c) => {
    const team = teamOf(world, "event", eventFor(c, "event.manage").id).filter(({ role }) => role === "promoter");
    const promoters = [...new Set(team.map(({ userId }) => userId))].flatMap((id) => linkOwner(world, id) ?? []);
    return c.json({ data: promoters.map((one) => ({ id: one.id, name: nameOf(one), email: one.email })) });
  });
}
