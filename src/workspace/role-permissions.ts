/*
 * Turns a workspace role into a set of yes-or-no flags. The table names the roles that have each
 * flag, and `rolePermissions` looks the given role up in every row. Both the result and its type
 * follow from the table, so a new row is all that a new flag needs.
 */
import type { WorkspaceRole } from "@/kernel/roles/workspace-role";

/**
 * `satisfies` checks the spelling of the roles but keeps the exact keys, which `RolePermissions`
 * is built from.
 */
const ALLOWED = {
  canViewFinance: ["admin", "producer", "finance", "readonly"],
  canEditArtists: ["admin", "producer"],
  canManageTasks: ["admin", "producer", "finance", "crew"],
  canManageNotes: ["admin", "producer"],
  canUploadDocuments: ["admin", "producer", "finance", "crew", "artist_rep"],
  canDeleteDocuments: ["admin", "finance"],
  canArchiveDocuments: ["admin", "producer", "finance"],
  canViewExtractedData: ["admin", "producer", "finance", "readonly"],
  canManageStages: ["admin", "producer"],
  canManageSchedule: ["admin", "producer"],
  canViewOperationsAutopilot: ["admin", "producer", "finance", "crew", "readonly"],
  canActOnAutopilot: ["admin", "producer", "finance"],
  canViewInbox: ["admin", "producer", "finance", "readonly"],
  canSendInboxReplies: ["admin", "producer", "finance"],
  canViewMeetings: ["admin", "producer", "readonly"],
  canViewMeetingStrategy: ["admin", "producer", "readonly"],
  canExtendSchema: ["admin", "producer"],
  canConfigureOrin: ["admin"],
  canRecordBudgetActuals: ["admin"],
} satisfies Record<string, WorkspaceRole[]>;

export type RolePermissions = Record<keyof typeof ALLOWED, boolean> & { role?: WorkspaceRole };

/** What a role of the workspace allows; without one, nothing. */
export function rolePermissions(role?: WorkspaceRole): RolePermissions {
  // "crew" gets true for `canManageTasks` and false for `canViewFinance`. Without a role every
  // flag is still present, as false.
  const flags = Object.entries<WorkspaceRole[]>(ALLOWED).map(([flag, roles]) => [flag, !!role && roles.includes(role)]);
  return { role, ...(Object.fromEntries(flags) as Record<keyof typeof ALLOWED, boolean>) };
}
