/*
 * Answers requests for the event list and for single events, and applies edits, status changes,
 * pins and deletions to the shared world. A handler resolves the caller with userOf, looks the row
 * up through eventOf or editableEventOf, and mostly sends back what eventResource makes of it for
 * that caller. The refusals thrown here come before any write.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, toResource, type Resource } from "./answers.ts";
import { userOf, type Api } from "./api.ts";
import { pageOf } from "./collection.ts";
import type { EventRow, World } from "./world.ts";

/**
 * Keys have the form "userId/eventId", so the seeded row is user 1's pin on event 101.
 */
const pins = (world: World) => world.collection<{ id: string }>("pins", () => [{ id: "1/101" }]);

export function eventResource(world: World, row: EventRow, userId: string): Resource {
  // The owner's id returns below as a relationship instead of an attribute, and the team is left
  // out of the answer altogether.
  const { ownerId, team: _team, ...attributes } = row;
  const brand = world.brands.find(ownerId);
  const role = world.eventRole(row, userId);
  const event = { ...attributes, pinned: !!pins(world).find(`${userId}/${row.id}`) };
  return toResource("event", event, {
    owner: { data: { id: ownerId, type: "manufacturer", displayName: brand?.displayName ?? "", exclusive: false } },
    self: { data: { id: userId, type: "customer", role, referral_link: `https://kes.example/r/${userId}-${row.id}` } },
  });
}

/** An event that the user has a role on; the platform's staff reach every event. */
export function eventOf(world: World, id: string | undefined, userId: string): EventRow {
  const event = world.events.find(id);
  if (!event) throw new Refusal(404, "This event doesn't exist");
  if (!world.eventRole(event, userId) && !world.users.find(userId)?.ksStaff)
    throw new Refusal(403, "You have no access to this event");
  return event;
}

/** The same, for a user who may change it. */
export function editableEventOf(world: World, id: string | undefined, userId: string): EventRow {
  const event = eventOf(world, id, userId);
  // A missing role becomes "", which is not in the list, so such a user can pass the next check
  // only as staff.
  const isEditor = ["owner", "admin", "producer"].includes(world.eventRole(event, userId) ?? "");
  if (!isEditor && !world.users.find(userId)?.ksStaff) throw new Refusal(403, "Your role can't change this event");
  return event;
}

export function addEventRoutes({ app, world }: Api): void {
  const answer = (c: Context, event: EventRow) => c.json({ data: eventResource(world, event, userOf(c, world).id) });
  const readable = (c: Context) => eventOf(world, c.req.param("id"), userOf(c, world).id);
  const editable = (c: Context) => editableEventOf(world, c.req.param("id"), userOf(c, world).id);

  app.get("/api/events", (c) => {
    const user = userOf(c, world);
    // The list goes by role alone: staff without a role can open an event by its id but won't find
    // it here.
    const mine = world.events.all((event) => !!world.eventRole(event, user.id));
    const { rows, ...pagination } = pageOf(mine, c.req.query());
    return c.json({ data: rows.map((row) => eventResource(world, row, user.id)), meta: { pagination } });
  });

  app.get("/api/events/:id", (c) => answer(c, readable(c)));

  app.patch("/api/events/:id", async (c) => {
    const event = editable(c);
    const { version, ...values } = await readAttributes<Partial<EventRow>>(c);
    // With version 4 stored, a request that sends 3 gets a 409 carrying the current event, while
    // one that sends 4 is saved as 5. A request without a version skips the comparison.
    if (version !== undefined && version !== event.version) {
      const data = eventResource(world, event, userOf(c, world).id);
      throw new Refusal(409, "Somebody else has changed this event", { data });
    }
    if (values.displayName !== undefined && !values.displayName.trim())
      throw new Refusal(422, "Validation failed", { fields: { displayName: "Required" } });
    return answer(c, world.events.change(event.id, { ...values, version: event.version + 1 }));
  });

  app.put("/api/events/:id/status", async (c) => {
    const event = editable(c);
    // Without a time this falls back to "", which overwrites any schedule set earlier.
    const { status, scheduled_at = "" } = await readAttributes<{ status: string; scheduled_at?: string }>(c);
    return answer(c, world.events.change(event.id, { status, scheduledAt: scheduled_at }));
  });

  app.put("/api/events/:id/pin", async (c) => {
    // A pin belongs to one user and leaves the event itself unchanged, so read access is enough.
    const id = `${userOf(c, world).id}/${readable(c).id}`;
    const { pinned } = await readAttributes<{ pinned: boolean }>(c);
    if (pinned) pins(world).add({ id });
    else pins(world).remove(id);
    return c.json({ pinned });
  });

  app.delete("/api/events/:id", (c) => {
    const event = editable(c);
    if (event.hasSales) throw new Refusal(422, "An event that has sold tickets can't be deleted");
    world.events.remove(event.id);
    return c.body(null, 204);
  });
}
