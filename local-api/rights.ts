/*
 * Decides whether a user may do a thing on an event, brand or tour, and refuses the request
 * otherwise. A table lists the roles that hold a right, and the prefix of the right's name picks
 * where the user's role is looked up. The plain check answers yes or no, the one above it takes
 * the user from the request and throws, and the outermost finds the row first and hands it back.
 * Handlers that need the row thus get lookup and permission in one call.
 */
import type { Context } from "hono";
import { SOCIAL_SECTIONS, socialSectionsForRole, type SocialSection } from "../src/kernel/roles/social-sections.ts";
import { rolePermissions, type RolePermissions } from "../src/workspace/role-permissions.ts";
import { Refusal } from "./answers.ts";
import { userOf } from "./api.ts";
import type { Collection } from "./table.ts";
import {
  roleOn,
  ROLES,
  socialRoleOn,
  workspaceRolesOn,
  type Role,
  type Scope,
  type WorkspaceRoleRow,
} from "./teams.ts";
import type { BrandRow, EventRow, TourRow, UserRow, World } from "./world.ts";

const MANAGERS = ["owner", "admin"] as const;
const WORKSPACE = [...MANAGERS, "producer", "finance", "crew", "artist_rep", "readonly"] as const;
/**
 * Builds a right's role list from the shared workspace permissions. The owner is looked up as an
 * admin, so the two pass or fail together for any permission.
 */
const inWorkspace = (permission: keyof RolePermissions) =>
  WORKSPACE.filter((role) => rolePermissions(role === "owner" ? "admin" : role)[permission]);
/**
 * The "ks" prefix matters: one such name in a right's list is enough for `may` to stop granting
 * that right to the platform's staff at large.
 */
const SUPPORT_STAFF = ["ks_support", "ks_support_admin", "ksr_support", "ksr_support_advanced"] as const;
const REPORT_STAFF = ["ksr_team", "ks_developer", "ks_support_admin"] as const;

/**
 * Turns the sections-by-role lookup round into roles by section, one right for each section.
 * `Object.fromEntries` forgets the exact keys, so the cast restores them and `Right` can include
 * them.
 */
const socialSectionRights = Object.fromEntries(
  SOCIAL_SECTIONS.map((section) => [
    `brand.social.${section}`,
    ROLES.filter((role) => socialSectionsForRole(role).includes(section)),
  ]),
) as Record<`brand.social.${SocialSection}`, Role[]>;

/**
 * Who may do what. A right's first word says on what the role is held. The platform's staff have every right, but for
 * those that name staff roles ("ks…"): these are for the named ones.
 */
const RIGHTS = {
  signedIn: [],
  staff: [],
  "staff.reports": [...REPORT_STAFF, "ks_client_support_admin"],
  "staff.statements": REPORT_STAFF,
  "staff.switchBanking": ["ks_support_admin", "ks_developer"],

  "event.view": ROLES,
  "event.edit": [...MANAGERS, "producer"],
  "event.manage": MANAGERS,
  "event.own": ["owner"],
  "event.salesCounts": [...MANAGERS, "producer", "stats", "limited_stats"],
  "event.revenue": [...MANAGERS, "stats"],
  "event.performance": [...MANAGERS, "producer", "stats", "limited_stats", "promoter", "onsite", "marketing"],
  // A promoter sees only what their own link has sold.
  "event.allSales": [...MANAGERS, "producer", "stats", "limited_stats", "onsite", "marketing"],
  "event.audience": [...MANAGERS, "stats", "limited_stats"],
  "event.orders": [...MANAGERS, "support", "limited_support"],
  "event.refund": [...MANAGERS, "support"],
  "event.guests": [...MANAGERS, "curator"],
  "event.checkIn": [...MANAGERS, "staff", "onsite", "support", "limited_support", "promoter"],
  "event.scan": [...MANAGERS, "staff", "onsite", "support", "limited_support"],
  "event.marketing": [...MANAGERS, "marketing"],
  "event.ownCommission": ["promoter"],
  "event.contacts": [...MANAGERS, "support"],
  "event.notes": SUPPORT_STAFF,
  "event.workspace": WORKSPACE,
  "event.callCues": [...WORKSPACE, "show_caller"],
  "event.finances": inWorkspace("canViewFinance"),
  "event.recordActuals": inWorkspace("canRecordBudgetActuals"),
  "event.tasks": inWorkspace("canManageTasks"),
  "event.inbox": inWorkspace("canViewInbox"),
  "event.replyToEmail": inWorkspace("canSendInboxReplies"),
  "event.meetings": inWorkspace("canViewMeetings"),
  "event.autopilot": inWorkspace("canViewOperationsAutopilot"),
  "event.actOnAutopilot": inWorkspace("canActOnAutopilot"),
  "event.configureOrin": inWorkspace("canConfigureOrin"),
  "event.fileDocuments": inWorkspace("canUploadDocuments"),
  "event.archiveDocuments": inWorkspace("canArchiveDocuments"),
  "event.deleteDocuments": inWorkspace("canDeleteDocuments"),
  "event.extractedData": inWorkspace("canViewExtractedData"),

  "brand.view": ROLES,
  "brand.createEvents": [...MANAGERS, "producer"],
  "brand.manage": MANAGERS,
  "brand.own": ["owner"],
  "brand.sales": [...MANAGERS, "stats", "limited_stats"],
  "brand.revenue": [...MANAGERS, "stats"],
  "brand.marketing": [...MANAGERS, "marketing"],
  "brand.messaging": [...MANAGERS, "marketing"],
  "brand.customers": [...MANAGERS, "support"],
  "brand.banking": MANAGERS,
  "brand.notes": SUPPORT_STAFF,
  /** These, and the sections', go by the role in the brand's social media. */
  "brand.social": ["owner", "admin", "support", "curator", "promoter", "stats", "limited_stats"],
  ...socialSectionRights,

  "tour.view": ROLES,
  "tour.performance": [...MANAGERS, "producer", "stats", "limited_stats", "onsite", "marketing"],
  "tour.manage": MANAGERS,
  "tour.own": ["owner"],
} satisfies Record<string, readonly (Role | WorkspaceRoleRow["role"] | `ks${string}`)[]>;

export type Right = keyof typeof RIGHTS;
/**
 * Narrows the rights to those of one scope: `RightOn<"tour">` takes in "tour.view" but not
 * "brand.view", so a guard can't be asked for another scope's right.
 */
export type RightOn<On extends Scope> = Extract<Right, `${On}.${string}`>;

/**
 * "event.refund" gives "event"; "signedIn" and "staff.reports" give undefined, as they are held on
 * no row.
 */
export const scopeOf = (right: Right) => /^(event|brand|tour)\./.exec(right)?.[1] as Scope | undefined;

/** `id` names the event, brand or tour that the right is about. */
export function may(world: World, user: UserRow, right: Right, id?: string): boolean {
  if (right === "signedIn" || user.isSuperAdmin) return true;
  const roles: readonly string[] = RIGHTS[right];
  // An empty list counts as for all staff too, which is how "staff" lets every staff member in and
  // nobody else but super admins.
  const isForAllStaff = !roles.some((role) => role.startsWith("ks"));
  // Staff who fail here aren't refused yet: they may still hold an ordinary role on the row, which
  // the lines below look at.
  if (user.ksStaff && (isForAllStaff || roles.includes(user.ksRole ?? ""))) return true;
  const scope = scopeOf(right);
  // Must come before the general lookup, since these rights also have the scope "brand" and would
  // otherwise go by the brand role. No social role becomes "", which is in none of the lists.
  if (right.startsWith("brand.social")) return roles.includes(socialRoleOn(world, user.id, id) ?? "");
  const role = scope && roleOn(world, user.id, scope, id);
  if (!role) return false;
  // On events the workspace roles add to the main role, so a "producer" there can pass where the
  // main role alone would not. They count only once there is a main role.
  const held = scope === "event" ? [role, ...workspaceRolesOn(world, user.id, id)] : [role];
  return held.some((each) => roles.includes(each));
}

/** The signed-in user, who has this right; else the request is refused. */
export function userFor(c: Context, right: Right, id?: string): UserRow {
  const { world } = c.var;
  const user = userOf(c, world);
  // A right equal to the request's `granted` passes without any role, but only that exact right.
  if (may(world, user, right, id) || right === c.var.granted) return user;
  const scope = scopeOf(right);
  // Asks again for the scope's view right, merely to choose the message: someone who can see the
  // row is told that their role falls short.
  const isOutsider = scope && !may(world, user, `${scope}.view`, id);
  throw new Refusal(403, isOutsider ? `You have no access to this ${scope}` : "Your role doesn't allow this");
}

/**
 * Makes the lookup for one scope. Without an id from the caller, the path's own parameter, such as
 * `:eventId`, wins over `:id`, so nested paths can name both.
 */
const guard =
  <On extends Scope, Row extends { id: string }>(scope: On, rowsOf: (world: World) => Collection<Row>) =>
  (c: Context, right: RightOn<On>, id = c.req.param(`${scope}Id`) ?? c.req.param("id")): Row => {
    // Comes before the lookup, so that a request without a user is refused as such and not with a
    // 404.
    userFor(c, "signedIn");
    const row = rowsOf(c.var.world).find(id);
    if (!row) throw new Refusal(404, `This ${scope} doesn't exist`);
    userFor(c, right, row.id);
    return row;
  };

/** The event of the path's `:eventId` or `:id` (or of the id given), for a user with this right on it; else 401, 404 or 403. */
export const eventFor = guard<"event", EventRow>("event", (world) => world.events);
export const brandFor = guard<"brand", BrandRow>("brand", (world) => world.brands);
export const tourFor = guard<"tour", TourRow>("tour", (world) => world.tours);
