import { seedPermissions, seedWorkspaceRoles } from "./seed.ts";
import { table } from "./table.ts";
import type { TourRow, UserRow, World } from "./world.ts";

// prettier-ignore
export const ROLES = [
  "owner", "admin", "producer", "stats", "limited_stats", "promoter", "curator", "support", "limited_support", "staff",
  "onsite", "marketing", "agent",
] as const;

export type Role = (typeof ROLES)[number];
export type Scope = "event" | "brand" | "tour";

/** One person's place in the team of one event, brand or tour. */
export interface PermissionRow {
  id: string;
  userId: string;
  scope: Scope;
  scopeId: string;
  role: Role;
  enabled: boolean;
  /** Looks after the brand's social media too, in the same role. */
  worksOnSocial?: boolean;
  /** Neither is known of the seeded teams. */
  joinedAt?: number;
  removedAt?: number;
  /** From when until when they had been removed before. */
  absences?: [number, number][];
}

export const permissions = table<PermissionRow>(seedPermissions);

/** What somebody of an event's team does in its workspace who neither manages nor produces the event. */
export interface WorkspaceRoleRow {
  id: string;
  eventId: string;
  userId: string;
  /** A show caller calls the cues, and sees nothing else of the workspace. */
  role: "finance" | "crew" | "artist_rep" | "readonly" | "show_caller";
  /** The one stage whose show they call; null for all. */
  stageId?: string | null;
}

export const workspaceRoles = table<WorkspaceRoleRow>(seedWorkspaceRoles);

/** The event, brand or tour of that id. */
export const recordOf = (world: World, scope: Scope, id: string | undefined) => world[`${scope}s`].find(id);

/** A team's own permissions, the disabled ones too. */
export const ownTeamOf = (world: World, scope: Scope, id: string): PermissionRow[] =>
  permissions(world).all((row) => row.scope === scope && row.scopeId === id);

/** The tours whose teams reach an event. One without a brand does so while one of its owners runs the event. */
export function toursOf(world: World, eventId: string): TourRow[] {
  const team = [...ownTeamOf(world, "event", eventId), ...teamOf(world, "brand", world.events.find(eventId)?.ownerId)];
  const running = new Set(team.filter((row) => row.enabled && isManager(row)).map(({ userId }) => userId));
  const isOwnedByThem = (tourId: string) =>
    ownTeamOf(world, "tour", tourId).some((row) => row.enabled && row.role === "owner" && running.has(row.userId));
  return world.tours.all(({ id, ownerId, eventIds }) => eventIds.includes(eventId) && (!!ownerId || isOwnedByThem(id)));
}

/** The same and, after them, those that it inherits: from an event's tour, from the brand, from the brand's parents. */
export function teamOf(world: World, scope: Scope, id: string | null | undefined): PermissionRow[] {
  if (!id) return [];
  const own = ownTeamOf(world, scope, id);
  if (scope === "brand") return [...own, ...teamOf(world, "brand", world.brands.find(id)?.parentId)];
  if (scope === "tour") return [...own, ...teamOf(world, "brand", world.tours.find(id)?.ownerId)];
  const brandId = world.events.find(id)?.ownerId;
  // Whoever runs the brand doesn't come to do less at its events by a place on somebody's tour.
  const ofTours = toursOf(world, id)
    .flatMap((tour) => ownTeamOf(world, "tour", tour.id))
    .filter(({ userId }) => !["owner", "admin"].includes(roleOn(world, userId, "brand", brandId) ?? ""));
  return [...own, ...ofTours, ...teamOf(world, "brand", brandId)];
}

const isManager = ({ role }: PermissionRow) => role === "owner" || role === "admin";

/** Who hears of what happens at an event, or to a brand. */
export function managersOf(world: World, id: string, scope: Scope = "event"): UserRow[] {
  const managers = teamOf(world, scope, id).filter((row) => row.enabled && isManager(row));
  return [...new Set(managers.flatMap(({ userId }) => world.users.find(userId) ?? []))];
}

/** The nearest enabled permission counts. */
const placeOn = (world: World, userId: string, scope: Scope, id: string | undefined) =>
  teamOf(world, scope, id).find((row) => row.userId === userId && row.enabled);

export const roleOn = (world: World, userId: string, scope: Scope, id: string | undefined): Role | undefined =>
  placeOn(world, userId, scope, id)?.role;

export function socialRoleOn(world: World, userId: string, brandId: string | undefined): Role | undefined {
  const { role, worksOnSocial } = placeOn(world, userId, "brand", brandId) ?? {};
  return worksOnSocial || role === "owner" || role === "admin" ? role : undefined;
}

export const workspaceRolesOn = (world: World, userId: string, eventId: string | undefined) =>
  workspaceRoles(world)
    .all((row) => row.userId === userId && row.eventId === eventId)
    .map(({ role }) => role);

type Joining = [world: World, userId: string, scope: Scope, scopeId: string, role: Role];

/** Whoever is in the team already keeps their role, and whoever manages it from above doesn't come to do less. */
export function placeKept(...[world, userId, scope, scopeId, role]: Joining): PermissionRow | undefined {
  const held = placeOn(world, userId, scope, scopeId);
  const isOwn = held?.scope === scope && held.scopeId === scopeId;
  return held && (isOwn || (role !== "owner" && isManager(held))) ? held : undefined;
}

export function joinTeam(...joining: Joining): PermissionRow {
  const [world, userId, scope, scopeId, role] = joining;
  const kept = placeKept(...joining);
  if (kept) return kept;
  const known = ownTeamOf(world, scope, scopeId).find((row) => row.userId === userId);
  const place = { role, enabled: true, joinedAt: world.now().getTime(), removedAt: undefined };
  if (known) {
    const absence: [number, number] = [known.removedAt ?? place.joinedAt, place.joinedAt];
    return Object.assign(known, place, { absences: [...(known.absences ?? []), absence] });
  }
  return permissions(world).create({ userId, scope, scopeId, ...place });
}
