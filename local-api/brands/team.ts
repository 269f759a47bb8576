/*
 * Serves the teams of events, tours and brands: who belongs to them, who is invited and which role
 * each person has. One loop registers the same member and invitation routes for the three scopes,
 * while the routes for a single invitation or permission take the scope from the stored row. Rows
 * are changed in place and kept: a withdrawn invitation and a removed permission are only marked.
 * Helpers such as `invitationFor` and `permissionFor` check the rights before they hand out a row,
 * so a route should get its row through them.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields, toResource } from "../answers.ts";
import type { Api } from "../api.ts";
import { isAddress, sameAddress } from "../auth/accounts.ts";
import { inviteToTeam, mailInvitation, teamInvitationsOf, type TeamInvitationRow } from "../auth/team-invitations.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { brandFor, eventFor, tourFor, userFor } from "../rights.ts";
import { ownTeamOf, permissions, ROLES, teamOf, type PermissionRow, type Role, type Scope } from "../teams.ts";
import { toApiTime } from "../times.ts";
import type { World } from "../world.ts";

/**
 * Roles that a request can't newly give. `roleProblem` refuses them, though a permission that has
 * one already may keep it.
 */
const GIVEN_BY_THE_PLATFORM: Role[] = ["onsite", "marketing", "agent"];
/**
 * The name under which the API shows and takes the id of each scope. `InvitationInput` derives its
 * optional id fields from it.
 */
const SCOPE_IDS = { event: "eventId", tour: "tourId", brand: "manufacturerId" } as const;

/**
 * Gives false when the role is fine and the message otherwise. A missing role isn't in `ROLES`, so
 * it gets the message too.
 */
const roleProblem = (role: Role) => (!ROLES.includes(role) || GIVEN_BY_THE_PLATFORM.includes(role)) && "Choose a role";

/**
 * Accepted and disabled invitations are still in this list. Only withdrawn ones drop out.
 */
const invitationsTo = (world: World, scope: Scope, id: string) =>
  teamInvitationsOf(world).all((row) => row.resourceType === scope && row.resourceId === id && !row.isWithdrawn);

/**
 * Withdrawing is final, as `isWithdrawn` hides the row from `invitationsTo` and `invitationFor`.
 * The status "disabled" alone is a paused link, which can be switched on again.
 */
const withdraw = (row: TeamInvitationRow) => Object.assign(row, { status: "disabled", isWithdrawn: true });

type Invited = Pick<TeamInvitationRow, "role" | "commission"> & { email: string };

/** Sends the signed-in user's invitations, all or none. Only an owner makes another. */
export function sendInvitations(c: Context, scope: Scope, id: string, people: Invited[]): void {
  const { world } = c.var;
  // One invited owner raises the right that is needed for the whole request from "manage" to
  // "own".
  const isForOwner = people.some(({ role }) => role === "owner");
  const { firstName, lastName } = userFor(c, `${scope}.${isForOwner ? "own" : "manage"}`, id);
  // Has to stay before the loop that writes. A bad address or role then refuses the request before
  // the first invitation is made.
  refuseFields({
    emails: people.length ? people.some(({ email }) => !isAddress(email)) && "Please check the addresses" : "Required",
    role: people.map(({ role }) => roleProblem(role)).find(Boolean),
  });
  const sent = { invitedBy: `${firstName} ${lastName}`, sentAt: toApiTime(world.now()) };
  for (const { email, role, commission } of people) {
    // A new invitation replaces those to the same address that weren't accepted. This also covers
    // an address given twice in one request: the second round withdraws what the first one made,
    // and one invitation is left.
    for (const earlier of invitationsTo(world, scope, id))
      if (earlier.email && earlier.status !== "accepted" && sameAddress(earlier.email, email)) withdraw(earlier);
    inviteToTeam(world, { resourceType: scope, resourceId: id, email, role, commission, ...sent });
  }
}

type InvitationInput = Omit<Invited, "email"> & { emails?: string[] } & { [Id in (typeof SCOPE_IDS)[Scope]]?: number };

/**
 * The first id present decides, in the order event, tour, brand. Viewing is enough here because
 * `sendInvitations` asks for the stronger right itself.
 */
function teamNamed(c: Context, { eventId, tourId, manufacturerId }: InvitationInput): [Scope, string] {
  if (eventId) return ["event", eventFor(c, "event.view", String(eventId)).id];
  if (tourId) return ["tour", tourFor(c, "tour.view", String(tourId)).id];
  return ["brand", brandFor(c, "brand.view", String(manufacturerId)).id];
}

/**
 * Finds the team that a route's `:id` names, requires the right to manage it and returns its id.
 */
const MANAGED: Record<Scope, (c: Context) => string> = {
  event: (c) => eventFor(c, "event.manage").id,
  tour: (c) => tourFor(c, "tour.manage").id,
  brand: (c) => brandFor(c, "brand.manage").id,
};

/** Each person once, with their permissions from the nearest on. A brand's people also show what they do on its tours. */
function membersOf(world: World, scope: Scope, id: string) {
  const held = new Map<string, PermissionRow[]>();
  // A map keeps the order of insertion, so people appear in the order of `teamOf`, and so do the
  // rows of each person.
  for (const row of teamOf(world, scope, id)) held.set(row.userId, [...(held.get(row.userId) ?? []), row]);
  // Tour rows are added only to people whom the brand's team already holds. The `?.` skips
  // somebody who works on a tour alone.
  for (const tour of world.tours.all(({ ownerId }) => scope === "brand" && ownerId === id))
    for (const row of ownTeamOf(world, "tour", tour.id)) held.get(row.userId)?.push(row);
  return [...held].map(([userId, rows]) => {
    const { firstName, lastName, email, imageURL } = world.users.find(userId) ?? {};
    const person = { id: userId, firstName, lastName, email, imageURL };
    // Replaces the pair of scope and id by the API's field: scope "event" with scopeId "101" gives
    // `eventId: 101`. The user's id is left out because the person around it carries it.
    const data = rows.map(({ userId: _, scopeId, ...row }) =>
      toResource("permission", { ...row, [SCOPE_IDS[row.scope]]: Number(scopeId) }),
    );
    return toResource("customer", person, { permissions: { data } });
  });
}

function invitationResource(world: World, { id, email, role, status }: TeamInvitationRow) {
  // Names appear only after acceptance. Until then whoever manages the team sees just the address,
  // even if it belongs to a known user.
  const { firstName, lastName } = (status === "accepted" && world.users.all((user) => user.email === email)[0]) || {};
  const invitation = {
    id,
    token: id,
    email,
    firstName,
    lastName,
    role,
    status,
    type: email ? "individual" : "generic",
  };
  return toResource("invitation", invitation);
}

export function addTeamRoutes({ app, world }: Api): void {
  /** Made when it is first asked for. */
  function promoterLinkOf(scope: Scope, id: string): TeamInvitationRow {
    // Looks again after creating, so the caller gets the stored row. A paused link is found as
    // well and isn't replaced by a fresh one.
    const find = () => invitationsTo(world, scope, id).find(({ email, role }) => !email && role === "promoter");
    if (!find()) inviteToTeam(world, { resourceType: scope, resourceId: id, role: "promoter" });
    return find()!;
  }

  function invitationFor(c: Context, token: string | undefined): TeamInvitationRow {
    const row = teamInvitationsOf(world).find(token);
    // The order of the checks matters: first the sign-in, then whether the invitation exists, then
    // the right to the team that the row names, which can't be known without the row.
    userFor(c, "signedIn");
    if (!row || row.isWithdrawn) throw new Refusal(404, "This invitation doesn't exist any more");
    userFor(c, `${row.resourceType}.manage`, row.resourceId);
    return row;
  }

  /** The permission that is to get another role, or none. Owners are made and unmade by owners, and one always stays. */
  function permissionFor(c: Context, next?: Role): PermissionRow {
    const row = permissions(world).find(c.req.param("id"));
    userFor(c, "signedIn");
    if (!row?.enabled) throw new Refusal(404, "This person isn't in the team any more");
    // "own" is needed both to touch an owner and to make one. An administrator may turn a producer
    // into an administrator, but not into an owner.
    userFor(c, `${row.scope}.${row.role === "owner" || next === "owner" ? "own" : "manage"}`, row.scopeId);
    const owners = teamOf(world, row.scope, row.scopeId).filter(({ role, enabled }) => enabled && role === "owner");
    // Removal comes without `next`, so it counts as giving up ownership. An owner who is sent
    // "owner" again passes, as nothing is lost.
    if (row.role === "owner" && next !== "owner" && owners.length === 1)
      throw new Refusal(422, "A team keeps its last owner. Make somebody else an owner first.");
    return row;
  }

  for (const scope of ["event", "tour", "brand"] as const) {
    app.get(`/api/${scope}/:id/members`, (c) => c.json({ data: membersOf(world, scope, MANAGED[scope](c)) }));

    app.get(`/api/${scope}/:id/members/invitations`, (c) => {
      const id = MANAGED[scope](c);
      // Reading the generic link may create it. The full list is turned round, so the rows added
      // last come first.
      const rows =
        c.req.query("filter[type]") === "generic"
          ? [promoterLinkOf(scope, id)]
          : invitationsTo(world, scope, id).toReversed();
      return c.json({ data: rows.map((row) => invitationResource(world, row)) });
    });

    app.post(`/api/${scope}/:id/team-invitation/reminder`, async (c) => {
      const { emails = [] } = await readAttributes<InvitationInput>(c);
      // Addresses that aren't pending are passed over. The request fails only if none is left: of
      // two addresses with one accepted, the other still gets its reminder.
      const waiting = invitationsTo(world, scope, MANAGED[scope](c)).filter(
        ({ email, status }) => status === "pending" && !!email && emails.includes(email),
      );
      if (!waiting.length) throw new Refusal(422, "This invitation isn't waiting any more");
      oncePerRequestKey(c, world, () => waiting.map((row) => mailInvitation(world, row)));
      return c.json({});
    });
  }

  app.post("/api/team-invitations", async (c) => {
    const sent = await readAttributes<InvitationInput>(c);
    const people = (sent.emails ?? []).map((email) => ({ email, role: sent.role, commission: sent.commission }));
    // Rights and fields are checked inside the callback too, as `teamNamed` and `sendInvitations`
    // both run there.
    oncePerRequestKey(c, world, () => sendInvitations(c, ...teamNamed(c, sent), people));
    return c.json({}, 201);
  });

  app.delete("/api/team-invitations", (c) => {
    const row = invitationFor(c, c.req.query("token"));
    // An accepted invitation has become a permission, which is removed by its own route. The code
    // lets a client tell this case apart.
    if (row.status === "accepted")
      throw new Refusal(409, "This invitation was accepted meanwhile", { code: "accepted" });
    withdraw(row);
    return c.body(null, 204);
  });

  function linkFor(c: Context, token: string | undefined): TeamInvitationRow {
    const row = invitationFor(c, token);
    // Only an invitation without an address is a link to share. Personal ones can't be renewed or
    // paused.
    if (row.email) throw new Refusal(422, "This isn't a link to share");
    return row;
  }

  app.post("/api/team-invitations/regenerate", (c) => {
    const token = oncePerRequestKey(c, world, () => {
      const old = linkFor(c, c.req.query("token"));
      // The status must be read before `withdraw` overwrites it with "disabled".
      const { status, resourceType, resourceId } = old;
      // Has to come before `promoterLinkOf`, which would otherwise find the old link and return
      // it. The new link takes over the old status, so a paused link stays paused under its new
      // token.
      withdraw(old);
      return Object.assign(promoterLinkOf(resourceType, resourceId), { status }).id;
    });
    return c.json({ data: { token } });
  });

  app.put("/api/team-invitations/:id", async (c) => {
    const row = linkFor(c, c.req.param("id"));
    // Whatever isn't "disabled" switches the link on.
    row.status = (await readAttributes(c)).status === "disabled" ? "disabled" : "pending";
    return c.json({ data: invitationResource(world, row) });
  });

  app.put("/api/permissions/:id", async (c) => {
    const { role } = await readAttributes<{ role: Role }>(c);
    const row = permissionFor(c, role);
    // An unchanged role skips the check. Somebody with the role "agent" can be saved as "agent"
    // again, while giving it to a producer is refused.
    refuseFields({ role: role !== row.role && roleProblem(role) });
    row.role = role;
    return c.json({});
  });

  app.delete("/api/permissions/:id", (c) => {
    // The row stays with its time of removal. A second DELETE gets the 404 of `permissionFor`,
    // because the row is no longer enabled.
    Object.assign(permissionFor(c), { enabled: false, removedAt: world.now().getTime() });
    return c.body(null, 204);
  });
}
