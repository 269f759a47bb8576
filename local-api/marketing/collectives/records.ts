/*
 * Holds the collectives, their members and their history as tables seeded for each world, and
 * decides who may act on a collective. The seeded history is derived from the seeded members, so
 * their dates and roles agree. A route calls `collectiveFor` first. It reads the signed-in user,
 * finds the collective of the path and then the user's active membership through `membershipOf`,
 * and refuses the request if either is absent.
 */
import type { Context } from "hono";
import { Refusal } from "../../answers.ts";
import { DAY } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { userFor } from "../../rights.ts";
import { madeUpCustomer, personOf } from "../../sales/customers.ts";
import type { Person } from "../../sales/records.ts";
import { USERS } from "../../seed.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";

export const ROLES = ["collective_owner", "collective_admin", "collective_member"] as const;
export type Role = (typeof ROLES)[number];

export interface CollectiveRow {
  id: string;
  name: string;
  purpose: string;
  description: string;
  inviteCode: string;
}

/**
 * `userId` ties a row to somebody who can sign in. A row without it is listed by `membersOf`, but
 * `membershipOf` can't match it to a user.
 */
export interface MemberRow extends Person {
  id: string;
  collectiveId: string;
  userId?: string;
  role: Role;
  version: number;
  status: "invited" | "active" | "removed";
  /** When their sales count for the collective. */
  spells: { from: number; to?: number }[];
}

export interface HistoryRow {
  id: string;
  collectiveId: string;
  eventType: "invited" | "joined" | "rejoined" | "role_changed" | "removed";
  memberName: string;
  email: string;
  actorName?: string;
  fromRole?: Role;
  toRole?: Role;
  createdAt: string;
}

/**
 * Milliseconds, counted back from the world's start and not from its present time, so a seeded
 * date stays put while the clock runs on.
 */
export const daysAgo = (world: World, days: number) => world.startedAt.getTime() - days * DAY;

export const collectives = table<CollectiveRow>(() => [
  {
    id: "1",
    name: "Harbour Stages",
    purpose: "Street team for Bristol's harbourside",
    description: "",
    inviteCode: "HARBOUR7",
  },
]);

export const members = table<MemberRow>((world) => {
  // The fields after the spread win over any of the same name that `personOf` returns. The single
  // open spell starts `days` before the world does.
  const active = (id: string, person: Person, role: Role, days: number): MemberRow => ({
    ...personOf(person),
    id,
    collectiveId: "1",
    role,
    version: 1,
    status: "active",
    spells: [{ from: daysAgo(world, days) }],
  });
  // Sam has been invited but hasn't joined, so the row below replaces the active status and
  // empties the spells.
  const sam = { firstName: "", lastName: "", email: "sam@harbourstages.example" };
  return [
    { ...active("771", USERS.owner, "collective_owner", 200), userId: USERS.owner.id },
    active("772", madeUpCustomer(1), "collective_admin", 190),
    active("773", madeUpCustomer(2), "collective_member", 170),
    active("774", madeUpCustomer(3), "collective_member", 150),
    { ...active("775", sam, "collective_member", 0), status: "invited", spells: [] },
  ];
});

export const history = table<HistoryRow>((world) =>
  members(world)
    .all(({ id }) => ["772", "773", "774", "775"].includes(id))
    .flatMap((member) => {
      // An invited member has no spells, so this is undefined and the history stops at the
      // invitation.
      const joinedAt = member.spells[0]?.from;
      const entry = (eventType: HistoryRow["eventType"], at: number): HistoryRow => ({
        id: `${member.id}-${eventType}`,
        collectiveId: "1",
        eventType,
        memberName: nameOf(member),
        email: member.email,
        actorName: nameOf(USERS.owner),
        toRole: member.role,
        createdAt: toApiTime(at),
      });
      // The invitation is dated a day before the joining: member 772 joined 190 days before the
      // start and was invited 191 days before it. Without a joining date, it falls one day before
      // the start.
      const invited = entry("invited", (joinedAt ?? daysAgo(world, 0)) - DAY);
      return joinedAt ? [invited, entry("joined", joinedAt)] : [invited];
    }),
);

export const membersOf = (world: World, id: string) => members(world).all(({ collectiveId }) => collectiveId === id);

/**
 * Invited and removed rows don't count, so such a user is treated like a stranger.
 */
export const membershipOf = (world: World, collectiveId: string, userId: string) =>
  membersOf(world, collectiveId).find((member) => member.userId === userId && member.status === "active");

/** The collective of the path, and the user's own place in it. `manages` asks for an owner or an admin. */
export function collectiveFor(c: Context, { manages = false } = {}) {
  const { world } = c.var;
  const user = userFor(c, "signedIn");
  const collective = collectives(world).find(c.req.param("collectiveId"));
  const self = collective && membershipOf(world, collective.id, user.id);
  // An unknown collective and one that the user doesn't belong to get the same answer, which
  // doesn't tell an outsider which ids exist.
  if (!collective || !self) throw new Refusal(404, "This collective doesn't exist, or you aren't a member");
  if (manages && self.role === "collective_member") throw new Refusal(403, "Your role doesn't allow this");
  return { collective, self, user };
}
