// What the home's quick actions send: guest tickets, messages, team invitations and advertising pixels.
import type { Context } from "hono";
import type { NetworkPixel } from "../../src/marketing/pixels/network-pixels.ts";
import type { GuestRecipient } from "../../src/orders/guest-tickets/guest-recipients.ts";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { sendMessage } from "../auth/messages.ts";
import { inviteToTeam } from "../auth/team-invitations.ts";
import { brandOf, managesBrand } from "../brands.ts";
import { editableEventOf, eventOf } from "../events.ts";
import { toApiTime } from "../seed.ts";
import { stockOf, ticketTypeOf } from "../tickets/inventory.ts";

/**
 * The field's name becomes the key under `fields`, so a form can show the message beside the input
 * that caused it.
 */
const refuseField = (field: string, message: string) =>
  new Refusal(422, "Validation failed", { fields: { [field]: message } });

export function addQuickActionRoutes({ app, world }: Api): void {
  const pixels = world.collection<NetworkPixel & { brandId: string }>("network pixels");

  // Stands at the start of the brand routes, before they read a body or touch a pixel, so a
  // refused user changes nothing.
  function managedBrand(c: Context) {
    const user = userOf(c, world);
    const brand = brandOf(world, c.req.param("id"), user);
    if (!managesBrand(brand, user)) throw new Refusal(403, "Your role can't change this brand");
    return brand;
  }
  // Each caller passes the roles that it accepts. A user with `ksStaff` needs none of them, and a
  // user without any role on the event is compared as an empty string, which no list holds.
  function eventFor(c: Context, roles: string[]) {
    const user = userOf(c, world);
    const event = eventOf(world, c.req.param("id"), user.id);
    if (!user.ksStaff && !roles.includes(world.eventRole(event, user.id) ?? ""))
      throw new Refusal(403, "Your role doesn't allow this");
    return event;
  }

  app.post("/api/events/:id/guest-tickets", async (c) => {
    const event = eventFor(c, ["owner", "admin", "curator"]);
    const { ticketTypeId, recipients = [] } = await readAttributes<{
      ticketTypeId?: string;
      recipients?: GuestRecipient[];
    }>(c);
    const type = ticketTypeOf(world, event, ticketTypeId);
    // One bad line refuses the whole request: quantities of 2 and 0 sell nothing, and neither does
    // an empty list.
    if (!recipients.length || recipients.some(({ quantity }) => !Number.isInteger(quantity) || quantity < 1))
      throw refuseField("quantity", "Every guest needs at least one ticket");
    const count = recipients.reduce((sum, { quantity }) => sum + quantity, 0);
    // The sum over all guests counts, not each line: 2 and 3 make 5, which 4 left refuse and 5
    // left allow.
    if (count > stockOf(type)) throw refuseField("ticketTypeId", `Only ${stockOf(type)} of these tickets are left`);
    // Nothing is awaited between the stock check and this line, so no other request can sell the
    // same tickets in between.
    type.sold += count;
    for (const { email } of recipients)
      sendMessage(world, { to: email, subject: `Your tickets for ${event.displayName}` });
    return c.json({ data: { count } }, 201);
  });

  app.post("/api/events/:id/messages", async (c) => {
    const user = userOf(c, world);
    const event = editableEventOf(world, c.req.param("id"), user.id);
    const { audience, subject = "", body = "" } = await readAttributes<Record<string, string | undefined>>(c);
    // Blanks count as missing. If both texts are missing, the subject is the one reported.
    if (!subject.trim() || !body.trim()) throw refuseField(subject.trim() ? "body" : "subject", "Required");
    // Only "SendTest" reaches the user's own address. Any other audience, or none, gives one
    // message addressed to a phrase with the event's name.
    sendMessage(world, { to: audience === "SendTest" ? user.email : `the guests of ${event.displayName}`, subject });
    return c.body(null, 204);
  });

  // Registers the same handler twice, for events and for brands; `as const` keeps the two names as
  // literal types.
  for (const resourceType of ["event", "brand"] as const)
    app.post(`/api/${resourceType}s/:id/team-invitations`, async (c) => {
      const { firstName, lastName } = userOf(c, world);
      // The curator, who may give out guest tickets, may not invite to an event's team.
      const { id: resourceId } = resourceType === "event" ? eventFor(c, ["owner", "admin"]) : managedBrand(c);
      const { emails = [], role } = await readAttributes<{ emails?: string[]; role?: string }>(c);
      if (!emails.length || !role) throw refuseField(role ? "emails" : "role", "Required");
      // Made once before the loop, so that all invitations of one request carry the same sender
      // and time.
      const sent = { invitedBy: `${firstName} ${lastName}`, sentAt: toApiTime(world.now()) };
      for (const email of emails) inviteToTeam(world, { resourceType, resourceId, role, email, ...sent });
      return c.json({}, 201);
    });

  app.get("/api/brands/:id/pixels", (c) => {
    const { id } = managedBrand(c);
    return c.json({ pixels: pixels.all(({ brandId }) => brandId === id) });
  });

  app.post("/api/brands/:id/pixels", async (c) => {
    const { id: brandId } = managedBrand(c);
    const { platform = "", pixel_id: pixelId = "" } = await readAttributes<Record<string, string | undefined>>(c);
    // All three values have to match, so another brand may use the same pixel id, and this brand
    // may use it on another platform.
    if (pixels.all((one) => one.brandId === brandId && one.platform === platform && one.pixelId === pixelId).length)
      throw new Refusal(422, "This pixel is already set up for this brand.");
    return c.json({ data: pixels.create({ brandId, platform, pixelId }) }, 201);
  });

  app.delete("/api/brands/:id/pixels/:pixelId", (c) => {
    const { id } = managedBrand(c);
    // A pixel that is unknown or belongs to another brand is left alone, and the answer is the
    // same 204.
    if (pixels.find(c.req.param("pixelId"))?.brandId === id) pixels.remove(c.req.param("pixelId"));
    return c.body(null, 204);
  });
}
