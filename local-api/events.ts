import { readAttributes, Refusal, toResource, type Resource } from "./answers.ts";
import { userOf, type Api } from "./api.ts";
import { pageOf } from "./collection.ts";
import type { EventRow, World } from "./world.ts";

export function eventResource(world: World, row: EventRow, userId: string): Resource {
  const { ownerId, team: _, ...event } = row;
  const brand = world.brands.find(ownerId);
  const role = world.eventRole(row, userId);
  return toResource("event", event, {
    owner: { data: { id: ownerId, type: "manufacturer", displayName: brand?.displayName ?? "", exclusive: false } },
    self: { data: { id: userId, type: "customer", role, referral_link: `https://kes.example/r/${userId}-${row.id}` } },
  });
}

/** The event of a request's address, for a user who has a role on it. */
export function eventOf(world: World, id: string | undefined, userId: string): EventRow {
  const event = world.events.find(id);
  if (!event) throw new Refusal(404, "This event doesn't exist");
  if (!world.eventRole(event, userId)) throw new Refusal(403, "You have no access to this event");
  return event;
}

export function addEventRoutes({ app, world }: Api): void {
  app.get("/api/events", (c) => {
    const user = userOf(c, world);
    const mine = world.events.all((event) => !!world.eventRole(event, user.id));
    const { rows, total, limit, offset } = pageOf(mine, c.req.query());
    return c.json({
      data: rows.map((row) => eventResource(world, row, user.id)),
      meta: { pagination: { total, limit, offset } },
    });
  });

  app.get("/api/events/:id", (c) => {
    const user = userOf(c, world);
    return c.json({ data: eventResource(world, eventOf(world, c.req.param("id"), user.id), user.id) });
  });

  app.patch("/api/events/:id", async (c) => {
    const user = userOf(c, world);
    const event = eventOf(world, c.req.param("id"), user.id);
    const { version, ...values } = await readAttributes<Partial<EventRow>>(c);
    if (version !== undefined && version !== event.version)
      throw new Refusal(409, "Somebody else has changed this event", { data: eventResource(world, event, user.id) });
    if (values.displayName !== undefined && !values.displayName.trim())
      throw new Refusal(422, "Validation failed", { fields: { displayName: "Required" } });
    world.events.change(event.id, { ...values, version: event.version + 1 });
    return c.json({ data: eventResource(world, event, user.id) });
  });
}
