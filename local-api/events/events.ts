import type { Context } from "hono";
import { readAttributes, Refusal, toResource, type Resource } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { pageOf, table } from "../table.ts";
import { applyEventInput, clockAt, currencyOf, freeSlug, type EventInput } from "./event-rules.ts";
import type { BrandRow, EventRow, UserRow, World } from "../world.ts";

/** The events that the platform itself offers as experiences. */
export const experiences = table(() => [{ id: "104" }]);

export const pins = table<{ id: string }>(() => [{ id: "1/101" }]);

const createdByKey = table<{ id: string; eventId: string }>();

export function eventResource(world: World, row: EventRow, userId: string): Resource {
  if (row.status === "scheduled" && row.scheduledAt && row.scheduledAt <= clockAt(row, world.now()))
    Object.assign(row, { status: "published", scheduledAt: "" });
  const { ownerId, team: _team, ...attributes } = row;
  const brand = world.brands.find(ownerId);
  const role = world.eventRole(row, userId);
  if (!["owner", "admin"].includes(role ?? "") && !world.users.find(userId)?.ksStaff) delete attributes.bankingDetails;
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
  const isEditor = ["owner", "admin", "producer"].includes(world.eventRole(event, userId) ?? "");
  if (!isEditor && !world.users.find(userId)?.ksStaff) throw new Refusal(403, "Your role can't change this event");
  return event;
}

/** The brand that a request names as an event's owner, where the user may give it events. */
function ownerOf(world: World, owner: EventInput["owner"], user: UserRow): BrandRow {
  const brand = world.brands.find(typeof owner === "object" ? owner?.id : owner);
  if (!brand) throw new Refusal(422, "Validation failed", { fields: { owner: "Required" } });
  if (!["owner", "admin", "producer"].includes(brand.team[user.id] ?? "") && !user.ksStaff)
    throw new Refusal(403, "Your role can't create events for this brand");
  return brand;
}

/** A save's attributes, with the owner that it names among them or as a relationship. */
async function readEventInput(c: Context): Promise<EventInput> {
  const attributes = await readAttributes<EventInput>(c);
  const body = await c.req.json().catch(() => ({}));
  return { ...attributes, owner: body.data?.relationships?.owner?.data?.id ?? attributes.owner };
}

/** Adds an event of the brand `input.owner`. Without a slug it gets a free one; without a currency, the brand's. */
export function createEvent(world: World, user: UserRow, input: EventInput): EventRow {
  const brand = ownerOf(world, input.owner, user);
  const blank: EventRow = {
    id: "",
    version: 1,
    ownerId: brand.id,
    team: {},
    status: "draft",
    flagDraft: true,
    displayName: "",
    previewKey: crypto.randomUUID().slice(0, 13),
    scheduledAt: "",
    timezone: user.timeZone ?? "UTC",
    currency: currencyOf(brand.currency),
    additionalCurrencies: {},
    descriptions: {},
    imageURLs: {},
    imageURL: null,
    flagIsStripeConnected:
      world.events.all((one) => one.ownerId === brand.id && !!one.flagIsStripeConnected).length > 0,
  };
  const name = input.displayName ?? "";
  const defaults = { slug: input.slug || freeSlug(world, name), shortName: input.shortName || name.slice(0, 17) };
  return world.events.create(applyEventInput(world, blank, { flagDraft: false, ...input, ...defaults }));
}

export function addEventRoutes({ app, world }: Api): void {
  const answer = (c: Context, event: EventRow) => c.json({ data: eventResource(world, event, userOf(c, world).id) });
  const readable = (c: Context) => eventOf(world, c.req.param("id"), userOf(c, world).id);
  const editable = (c: Context) => editableEventOf(world, c.req.param("id"), userOf(c, world).id);

  app.get("/api/events", (c) => {
    const user = userOf(c, world);
    const mine = world.events.all((event) => user.ksStaff || !!world.eventRole(event, user.id));
    const { rows, ...pagination } = pageOf(mine, c.req.query());
    return c.json({ data: rows.map((row) => eventResource(world, row, user.id)), meta: { pagination } });
  });

  app.get("/api/activities", (c) => {
    const user = userOf(c, world);
    if (!user.ksStaff) throw new Refusal(403, "Only staff can list experiences");
    const events = world.events.all(({ id }) => !!experiences(world).find(id));
    const { rows, ...pagination } = pageOf(events, c.req.query());
    return c.json({ data: rows.map((row) => eventResource(world, row, user.id)), pagination });
  });

  app.get("/api/events/:id", (c) => answer(c, readable(c)));

  app.post("/api/events", async (c) => {
    const user = userOf(c, world);
    const input = await readEventInput(c);
    const key = c.req.header("Idempotency-Key");
    const id = `${user.id}/${key}`;
    const event = world.events.find(createdByKey(world).find(id)?.eventId) ?? createEvent(world, user, input);
    if (key) createdByKey(world).add({ id, eventId: event.id });
    return c.json({ data: eventResource(world, event, user.id) }, 201);
  });

  app.patch("/api/events/:id", async (c) => {
    const user = userOf(c, world);
    const event = editable(c);
    const input = await readEventInput(c);
    if (input.version !== undefined && input.version !== event.version)
      throw new Refusal(409, "Somebody else has changed this event", { data: eventResource(world, event, user.id) });
    const named = String((typeof input.owner === "object" ? input.owner?.id : input.owner) ?? event.ownerId);
    const ownerId = named === event.ownerId ? named : ownerOf(world, named, user).id;
    const changed = applyEventInput(world, event, input);
    return answer(c, world.events.change(event.id, { ...changed, ownerId, version: event.version + 1 }));
  });

  app.get("/api/tax-regions", (c) => {
    const { country = "", state } = c.req.query();
    return c.json({ hasTax: country === "Mexico" || (["United States", "Canada"].includes(country) && !!state) });
  });

  app.put("/api/events/:id/pin", async (c) => {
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
