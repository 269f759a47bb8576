/*
 * Invites people to the team of a brand or an event and lets them join it. An invitation is a row
 * whose id is also the token in its link: inviteToTeam adds the row and mailInvitation sends the
 * link. The page first asks the check route what the link is for. The accept route then takes the
 * signed-in visitor or creates an account, makes sure that this person may use the invitation, and
 * adds them to the team.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import { sessionOf, type Api } from "../api.ts";
import { table } from "../table.ts";
import { joinTeam, placeKept, recordOf, roleOn, teamOf, type Role, type Scope } from "../teams.ts";
import type { UserRow, World } from "../world.ts";
import { createAccount, findAccount, maskAddress, sameAddress } from "./accounts.ts";
import type { NewAccount } from "./accounts.ts";
import { sendMessage } from "../outside/messages.ts";
import { welcomePromoter } from "../promoters/commission/people.ts";
import { newToken } from "./one-time.ts";

const ALREADY_REGISTERED = "Customer with provided email already registered!";

/** An invitation to a team, under its link's token. One without an address is a link to share. */
export interface TeamInvitationRow {
  id: string;
  resourceType: Scope;
  resourceId: string;
  role: Role;
  email?: string;
  status: "pending" | "accepted" | "disabled";
  invitedBy?: string;
  sentAt?: string;
  /** Cancelled, or replaced by a newer one: it is no longer listed. */
  isWithdrawn?: boolean;
  /** What a promoter gets in place of the default commission. */
  commission?: { mode: "none" | "structure"; structure_id?: number };
}

export const teamInvitationsOf = table<TeamInvitationRow>();

/**
 * The template type stands for the keys resourceType and resourceId, so any object with these two
 * will do, not just a whole row.
 */
const resourceOf = (world: World, { resourceType, resourceId }: Pick<TeamInvitationRow, `resource${"Type" | "Id"}`>) =>
  recordOf(world, resourceType, resourceId);

const isReserved = (resource: object): boolean =>
  "flagForceAcceptInvitationByEmailHolder" in resource && resource.flagForceAcceptInvitationByEmailHolder === true;

/** Invites somebody, or with no address makes a link to share; gives the link's path. */
export function inviteToTeam(world: World, invitation: Omit<TeamInvitationRow, "id" | "status">): string {
  // An invitation with an address gets up to 32 characters of a token, a link to share up to 10.
  const id = newToken().slice(0, invitation.email ? 32 : 10);
  return mailInvitation(world, teamInvitationsOf(world).add({ ...invitation, id, status: "pending" }));
}

/**
 * Works on a row that exists already and leaves it as it is, so sending an invitation again keeps
 * its token.
 */
export function mailInvitation(world: World, invitation: TeamInvitationRow): string {
  const { id, email, role } = invitation;
  const link = { label: "Accept the invitation", path: `/invitation?token=${id}` };
  const subject = `Join ${resourceOf(world, invitation)?.displayName} as ${role}`;
  sendMessage(world, { to: email ?? "anybody who has the link", subject, link });
  return link.path;
}

/**
 * Somebody who still owes the second factor counts as no visitor, or else a half-finished sign-in
 * could accept invitations.
 */
export function visitorOf(c: Context, world: World): UserRow | undefined {
  const session = sessionOf(c, world);
  return session?.pendingTwoFactor ? undefined : world.users.find(session?.userId);
}

export function addTeamInvitationRoutes({ app, world }: Api): void {
  // These two exist as soon as the routes are added: a link to share for a brand, and an
  // invitation to one address for an event.
  inviteToTeam(world, { resourceType: "brand", resourceId: "10", role: "promoter" });
  inviteToTeam(world, { resourceType: "event", resourceId: "102", role: "admin", email: "noor@newcomers.example" });

  // Refuses an unknown token, and also one whose brand or event can't be found. The status isn't
  // looked at, so the check route can still describe an invitation that was accepted.
  function open(token: string | undefined) {
    const invitation = teamInvitationsOf(world).find(token);
    const resource = invitation && resourceOf(world, invitation);
    if (!invitation || !resource)
      throw new Refusal(404, "This invitation link is not valid. Ask your team to send a new one.");
    return { invitation, resource };
  }

  app.get("/api/customer/check", (c) =>
    c.json({ message: findAccount(world, c.req.query("email")) ? ALREADY_REGISTERED : "This address is free" }),
  );

  app.post("/api/team-invitations/check", async (c) => {
    const { invitation, resource } = open((await readAttributes<{ token?: string }>(c)).token);
    const { email, status, resourceId, resourceType } = invitation;
    const user = visitorOf(c, world);
    // The address goes out masked, since whoever holds the link needn't be the one it was sent to.
    // A link to share has no address, so it never reports a mismatch.
    return c.json({
      data: {
        isNewCustomer: !findAccount(world, email),
        extraFields: [],
        invitation: {
          status,
          resourceId,
          resourceType,
          resourceName: resource.displayName,
          email: email && maskAddress(email),
          isEmailMismatch: !!user && !!email && !sameAddress(user.email, email),
          flagForceAcceptInvitationByEmailHolder: isReserved(resource),
          invitationType: email ? "direct" : "generic",
        },
      },
    });
  });

  app.post("/api/team-invitations/accept", async (c) => {
    const { token, ...account } = await readAttributes<NewAccount & { token?: string }>(c);
    const { invitation, resource } = open(token);
    if (invitation.status !== "pending") throw new Refusal(409, `Invitation already ${invitation.status}`);
    const user = visitorOf(c, world) ?? createAccount(world, { ...account, email: invitation.email ?? account.email });
    const { email, resourceType, role } = invitation;
    // Stays falsy for a link to share, which belongs to nobody in particular.
    const isOthers = email && !sameAddress(email, user.email);
    if (isReserved(resource) && isOthers)
      throw new Refusal(403, `Only the owner of ${maskAddress(email)} can accept this invitation.`);
    // Somebody else may use a forwarded invitation unless it is reserved, but not if they have a
    // place already: it would then be marked as accepted, and the person it was meant for could no
    // longer join.
    if (isOthers && placeKept(world, user.id, resourceType, resource.id, role))
      throw new Refusal(403, "You are on this team already. Only the person it was sent to can use this invitation.");
    // A link for anybody is no way back for whoever was removed.
    if (!email && teamOf(world, resourceType, resource.id).some((one) => one.userId === user.id && one.removedAt))
      throw new Refusal(403, "You were removed from this team. Ask it to invite you by email.");
    // Somebody of the brand who tries out an event's link doesn't become its promoter.
    if (email || !roleOn(world, user.id, resourceType, resource.id))
      joinTeam(world, user.id, resourceType, resource.id, role);
    if (role === "promoter") welcomePromoter(world, user, invitation);
    // A link to share stays pending, so that the next person can use it too.
    if (email) invitation.status = "accepted";
    return c.json({
      data: { email: user.email, ...(resourceType === "event" && { event_id: resource.id }) },
    });
  });
}
