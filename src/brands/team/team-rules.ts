import { compareNames } from "@/kit/values/compare-names";
import { TEAM_INVITATION_ROLES, type TeamInvitationValues, type TeamScope } from "../team-invitations";
import type { Invitation, Permission, Person, Team } from "../team-service";

/** The scopes whose permissions reach a team, from the nearest on. */
const REACHED_BY: Record<TeamScope, TeamScope[]> = {
  event: ["event", "tour", "brand"],
  tour: ["tour", "brand"],
  brand: ["brand"],
};

export interface Member extends Omit<Person, "permissions"> {
  name: string;
  reversedName: string;
  /** Empty, like `permissionId`, for somebody whose place in a tour's team is disabled. */
  role: string;
  permissionId: string;
  /** On a brand's team: what they do on its tours. */
  tourRole: string;
  /** Where they hold the role, if not on this team. A brand inherits from its parent brand. */
  inheritedFrom?: TeamScope;
  /** What still reaches them from another team once they are removed from this one. */
  staysBy?: Permission;
}

export const nameOf = ({ firstName, lastName }: Pick<Person, "firstName" | "lastName">) =>
  `${firstName} ${lastName}`.trim();

function toMember(team: Team, { permissions, ...person }: Person): Member {
  const heldOn = (scope: string) => permissions.filter((each) => each.enabled && each.scope === scope);
  const isOwn = ({ scope, manufacturerId }: Permission) =>
    scope === team.scope && (scope !== "brand" || !manufacturerId || manufacturerId === team.id);
  const reaching = REACHED_BY[team.scope].flatMap(heldOn);
  const held = reaching.find(isOwn) ?? reaching.at(0);
  return {
    ...person,
    name: nameOf(person),
    reversedName: `${person.lastName} ${person.firstName}`.trim(),
    role: held?.role ?? "",
    permissionId: held?.id ?? "",
    tourRole: (team.scope === "brand" && heldOn("tour").at(0)?.role) || "",
    inheritedFrom: held && !isOwn(held) ? (held.scope as TeamScope) : undefined,
    staysBy: reaching.find((each) => !isOwn(each)),
  };
}

function rankOf({ role }: Member): number {
  const place = TEAM_INVITATION_ROLES.indexOf(role);
  return place < 0 ? TEAM_INVITATION_ROLES.length : place;
}

export const byFirstNameDescending = (a: { firstName: string }, b: { firstName: string }) =>
  compareNames(b.firstName, a.firstName);

/**
 * A team's people in their order: by role and then by name, with an event's own before those who reach it from elsewhere;
 * a tour's, former members included, by first name.
 */
export function membersOf(team: Team, people: Person[]): Member[] {
  const members = people.map((person) => toMember(team, person));
  if (team.scope === "tour") return members.toSorted(byFirstNameDescending);
  const distanceOf = ({ inheritedFrom = team.scope }: Member) => REACHED_BY[team.scope].indexOf(inheritedFrom);
  return members
    .filter(({ role }) => role)
    .toSorted((a, b) => distanceOf(a) - distanceOf(b) || rankOf(a) - rankOf(b) || compareNames(a.name, b.name));
}

export const countOf = (members: Member[], role: string) => members.filter((member) => member.role === role).length;

export const isManager = (role?: string) => role === "owner" || role === "admin";

/** An inherited role is changed where it is held, an owner's only by an owner, and the last owner stays. */
export const mayEdit = (member: Member, members: Member[], actsAsOwner: boolean): boolean =>
  !!member.permissionId &&
  !member.inheritedFrom &&
  (member.role !== "owner" || (actsAsOwner && countOf(members, "owner") > 1));

export const sameAddress = (a: string, b: string) => a.trim().toLowerCase() === b.trim().toLowerCase();

/** The server may take a while to list new invitations; until then they stand first, without an id. */
export function withJustInvited(listed: Invitation[], { emails, role }: TeamInvitationValues): Invitation[] {
  const isWaiting = (row: Invitation, email: string) => row.status === "pending" && sameAddress(row.email, email);
  const missing = emails.filter((email) => !listed.some((row) => isWaiting(row, email) && row.role === role));
  const blank = {
    id: "",
    token: "",
    firstName: "",
    lastName: "",
    role,
    status: "pending",
    type: "individual",
  } as const;
  return [
    ...missing.map((email) => ({ ...blank, email })),
    ...listed.filter((row) => !missing.some((email) => isWaiting(row, email))),
  ];
}
