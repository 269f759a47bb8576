/*
 * Runs collectives and their membership, from creation and invitation through changes of role to
 * removal and return. A member's row is never deleted: its status moves between invited, active
 * and removed, and its spells record when the person belonged, which sales reports rely on.
 * Managing routes go through collectiveFor, and changes to a member also through memberToChange,
 * which guards the owners. An invitation is completed by the join step registered at the end, and
 * each change of membership leaves an entry in the history.
 */
import { randomBytes } from "node:crypto";
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { inviteToJoin, joinSteps, type JoinInvitation } from "../../auth/join-invitations.ts";
import { nameOf } from "../../names.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { userFor } from "../../rights.ts";
import { personOf } from "../../sales/customers.ts";
import { toApiTime } from "../../times.ts";
import { collectiveFor, collectives, history, members, membershipOf, membersOf, ROLES } from "./records.ts";
import type { CollectiveRow, HistoryRow, MemberRow, Role } from "./records.ts";

const PATH = "/api/collectives/:collectiveId";

/**
 * Picks out three fields, so a request can't set the invite code or the id. A field left out
 * becomes empty, which means that an update without a description clears it.
 */
async function readDetails(c: Context) {
  const { name = "", purpose = "", description = "" } = await readAttributes<Partial<CollectiveRow>>(c);
  refuseFields({ name: !name.trim() && "Required" });
  return { name, purpose, description };
}

export function addCollectiveRoutes({ app, world }: Api): void {
  const present = (id: string) => membersOf(world, id).filter(({ status }) => status !== "removed");
  const active = (id: string) => present(id).filter(({ status }) => status === "active");
  // Plain members don't get to see the invite code. The count takes in active members only, not
  // those still invited.
  const show = (row: CollectiveRow, { role }: MemberRow) => ({
    ...row,
    role,
    inviteCode: role === "collective_member" ? null : row.inviteCode,
    memberCount: active(row.id).length,
  });
  // Copies name and email into the entry, so it keeps them as they were at that moment.
  function note(member: MemberRow, eventType: HistoryRow["eventType"], more: Partial<HistoryRow> = {}) {
    const { collectiveId, email } = member;
    const createdAt = toApiTime(world.now());
    history(world).create({ collectiveId, eventType, memberName: nameOf(member), email, createdAt, ...more });
  }
  // An unknown role is refused first. Only an owner may hand out the owner's role or touch
  // somebody who has it.
  function checkGrant(self: MemberRow, role: Role) {
    refuseFields({ role: !ROLES.includes(role) && "Choose a role" });
    if (role === "collective_owner" && self.role !== role) throw new Refusal(403, "Only an owner can do this");
  }
  function memberToChange(c: Context, newRole?: Role) {
    const { collective, self } = collectiveFor(c, { manages: true });
    const member = present(collective.id).find(({ id }) => id === c.req.param("id"));
    if (!member) throw new Refusal(404, "This person is no longer a member");
    // Checks the role the member has now; the route that changes roles checks the new one too.
    checkGrant(self, member.role);
    // Looks at the members as they would be afterwards. A removal passes no new role, so the
    // member no longer counts as an owner: removing the only one is refused, removing one of two
    // is not.
    const staysOwner = (one: MemberRow) => (one === member ? newRole : one.role) === "collective_owner";
    if (!active(collective.id).some(staysOwner)) throw new Refusal(422, "Make somebody else an owner first");
    return { member, self, actorName: nameOf(self) };
  }

  app.get("/api/collectives", (c) => {
    const user = userFor(c, "signedIn");
    const data = collectives(world)
      .all()
      .flatMap((row) => {
        const self = membershipOf(world, row.id, user.id);
        return self ? [show(row, self)] : [];
      });
    return c.json({ data });
  });

  app.post("/api/collectives", async (c) => {
    const user = userFor(c, "signedIn");
    const details = await readDetails(c);
    const data = oncePerRequestKey(c, world, () => {
      // Four random bytes make eight hex digits, in capitals because codes are compared that way.
      const row = collectives(world).create({ ...details, inviteCode: randomBytes(4).toString("hex").toUpperCase() });
      // The founder is active from the first moment, so the collective starts with one owner and
      // with a spell that sales can fall into.
      const self = members(world).create({
        ...personOf(user),
        collectiveId: row.id,
        userId: user.id,
        role: "collective_owner",
        version: 1,
        status: "active",
        spells: [{ from: world.now().getTime() }],
      });
      note(self, "joined");
      return show(row, self);
    });
    return c.json({ data }, 201);
  });

  app.get(PATH, (c) => {
    const { collective, self } = collectiveFor(c);
    return c.json({ data: show(collective, self) });
  });

  app.put(PATH, async (c) => {
    const { collective, self } = collectiveFor(c, { manages: true });
    // The details are read and checked before Object.assign runs, so a refused request leaves the
    // collective as it was.
    return c.json({ data: show(Object.assign(collective, await readDetails(c)), self) });
  });

  app.get(`${PATH}/members`, (c) => c.json({ data: present(collectiveFor(c).collective.id) }));

  app.get(`${PATH}/history`, (c) => {
    const { collective } = collectiveFor(c, { manages: true });
    const entries = history(world).all(({ collectiveId }) => collectiveId === collective.id);
    return c.json({ data: entries.toReversed() });
  });

  app.post(`${PATH}/invitations`, async (c) => {
    const { collective, self } = collectiveFor(c, { manages: true });
    const sent = await readAttributes<{ email?: string; role: Role }>(c);
    // A missing address turns into the text "undefined", which has no @ and is refused below as
    // Required.
    const [email, role] = [String(sent.email).toLowerCase(), sent.role];
    const data = oncePerRequestKey(c, world, () => {
      checkGrant(self, role);
      // Searches removed members too. Somebody who comes back keeps the same row with its old
      // spells, and a row at version 3 goes on as 4.
      const known = membersOf(world, collective.id).find((member) => member.email === email);
      refuseFields({ email: !email.includes("@") ? "Required" : known?.status === "active" && "Already a member" });
      const values = { role, status: "invited" as const, version: (known?.version ?? 0) + 1 };
      const newcomer = { collectiveId: collective.id, email, firstName: "", lastName: "", spells: [] };
      const member = known ? Object.assign(known, values) : members(world).create({ ...newcomer, ...values });
      inviteToJoin(world, {
        kind: "collective",
        resourceId: Number(collective.id),
        resourceName: collective.name,
        role: role.replace("collective_", "") as JoinInvitation["role"],
        email,
      });
      note(member, "invited", { actorName: nameOf(self), toRole: role });
      return member;
    });
    return c.json({ data }, 201);
  });

  app.patch(`${PATH}/members/:id`, async (c) => {
    const { role, version } = await readAttributes<{ role: Role; version?: number }>(c);
    const { member, self, actorName } = memberToChange(c, role);
    checkGrant(self, role);
    // The caller must send the version it last saw. If two people both read version 2, the first
    // change makes it 3 and the second gets the 409.
    if (version !== member.version) throw new Refusal(409, "Somebody else has changed this member");
    // Noted before the row changes, since fromRole has to be the old role.
    note(member, "role_changed", { actorName, fromRole: member.role, toRole: role });
    return c.json({ data: Object.assign(member, { role, version: version + 1 }) });
  });

  app.delete(`${PATH}/members/:id`, (c) => {
    const { member, actorName } = memberToChange(c);
    // Closes only the spell that is still open; earlier ones keep their ends. An invited person
    // has none, so nothing happens.
    for (const spell of member.spells) spell.to ??= world.now().getTime();
    note(Object.assign(member, { status: "removed" }), "removed", { actorName });
    return c.body(null, 204);
  });

  joinSteps(world).create({
    kind: "collective",
    // Works in two steps: first it checks the invitation and the address of a visitor, if there is
    // one, then it returns the function that makes a given user a member.
    admit({ resourceId, email }, visitor) {
      const member = present(String(resourceId)).find((one) => one.email === email && one.status === "invited");
      if (!member) throw new Refusal(404, "This invitation is no longer valid. Ask for a new one.");
      if (visitor && visitor.email.toLowerCase() !== email)
        throw new Refusal(422, "This invitation was sent to another address. Sign out, then open its link again.");
      return (user) => {
        // Fills in the person's details first, because the row of a newly invited member has no
        // name for the history to copy.
        Object.assign(member, personOf(user), { userId: user.id, status: "active", version: member.version + 1 });
        // Must come before the new spell is added, as an earlier spell is what tells a return from
        // a first joining.
        note(member, member.spells.length ? "rejoined" : "joined");
        member.spells.push({ from: world.now().getTime() });
      };
    },
  });
}
