import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { inviteToTeam } from "../auth/team-invitations.ts";
import { brandOf, managesBrand } from "./brands.ts";
import { eventOf } from "../events/events.ts";
import { toApiTime } from "../seed.ts";

const refuseField = (field: string, message: string) =>
  new Refusal(422, "Validation failed", { fields: { [field]: message } });

export function addTeamRoutes({ app, world }: Api): void {
  function managedBrand(c: Context) {
    const user = userOf(c, world);
    const brand = brandOf(world, c.req.param("id"), user);
    if (!managesBrand(brand, user)) throw new Refusal(403, "Your role can't change this brand");
    return brand;
  }
  function eventFor(c: Context, roles: string[]) {
    const user = userOf(c, world);
    const event = eventOf(world, c.req.param("id"), user.id);
    if (!user.ksStaff && !roles.includes(world.eventRole(event, user.id) ?? ""))
      throw new Refusal(403, "Your role doesn't allow this");
    return event;
  }

  for (const resourceType of ["event", "brand"] as const)
    app.post(`/api/${resourceType}s/:id/team-invitations`, async (c) => {
      const { firstName, lastName } = userOf(c, world);
      const { id: resourceId } = resourceType === "event" ? eventFor(c, ["owner", "admin"]) : managedBrand(c);
      const { emails = [], role } = await readAttributes<{ emails?: string[]; role?: string }>(c);
      if (!emails.length || !role) throw refuseField(role ? "emails" : "role", "Required");
      const sent = { invitedBy: `${firstName} ${lastName}`, sentAt: toApiTime(world.now()) };
      for (const email of emails) inviteToTeam(world, { resourceType, resourceId, role, email, ...sent });
      return c.json({}, 201);
    });
}
