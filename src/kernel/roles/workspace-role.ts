import type { Viewer } from "./rights";
import { isStaffUser } from "./roles";

const WORKSPACE_ROLES = ["admin", "producer", "finance", "crew", "artist_rep", "readonly"] as const;
export type WorkspaceRole = (typeof WORKSPACE_ROLES)[number];

/**
 * What a person is in the event's workspace: it follows from their role on the event, else the event's record says it.
 * Where it doesn't, they are offered what finance may, which is most of what any of the others may: the server refuses
 * them the rest, or the workspace (see `useWorkspace`).
 */
export function workspaceRoleOf({ event, user }: Viewer): WorkspaceRole | undefined {
  if (!event) return undefined;
  const { role, workspaceRole } = event.self ?? {};
  if (role === "owner" || role === "admin" || (!role && isStaffUser(user))) return "admin";
  if (role === "producer") return role;
  return role && workspaceRole === undefined ? "finance" : WORKSPACE_ROLES.find((known) => known === workspaceRole);
}
