import type { Context } from "hono";
import { readAttributes, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { isAddress } from "../auth/accounts.ts";
import { inviteToTeam } from "../auth/team-invitations.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { brandFor, eventFor, tourFor, userFor } from "../rights.ts";
import { toApiTime } from "../seed.ts";
import { ROLES, type Role, type Scope } from "../teams.ts";

const GIVEN_BY_THE_PLATFORM: Role[] = ["onsite", "marketing", "agent"];

/** Sends the signed-in user's invitations, all or none. Only an owner makes another. */
export function sendInvitations(c: Context, scope: Scope, id: string, people: { email: string; role: Role }[]): void {
  const { world } = c.var;
  const isForOwner = people.some(({ role }) => role === "owner");
  const { firstName, lastName } = userFor(c, `${scope}.${isForOwner ? "own" : "manage"}`, id);
  refuseFields({
    emails: people.length ? people.some(({ email }) => !isAddress(email)) && "Please check the addresses" : "Required",
    role: people.some(({ role }) => !ROLES.includes(role) || GIVEN_BY_THE_PLATFORM.includes(role)) && "Choose a role",
  });
  const sent = { invitedBy: `${firstName} ${lastName}`, sentAt: toApiTime(world.now()) };
  for (const { email, role } of people)
    inviteToTeam(world, { resourceType: scope, resourceId: id, email, role, ...sent });
}

interface InvitationInput {
  emails?: string[];
  role: Role;
  eventId?: number;
  tourId?: number;
  manufacturerId?: number;
}

function teamNamed(c: Context, { eventId, tourId, manufacturerId }: InvitationInput): [Scope, string] {
  if (eventId) return ["event", eventFor(c, "event.view", String(eventId)).id];
  if (tourId) return ["tour", tourFor(c, "tour.view", String(tourId)).id];
  return ["brand", brandFor(c, "brand.view", String(manufacturerId)).id];
}

export function addTeamRoutes({ app, world }: Api): void {
  app.post("/api/team-invitations", async (c) => {
    const sent = await readAttributes<InvitationInput>(c);
    const people = (sent.emails ?? []).map((email) => ({ email, role: sent.role }));
    oncePerRequestKey(c, world, () => sendInvitations(c, ...teamNamed(c, sent), people));
    return c.json({}, 201);
  });
}
