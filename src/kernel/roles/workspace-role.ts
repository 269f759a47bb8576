import type { Viewer } from "./rights";
import { isStaffUser } from "./roles";

const WORKSPACE_ROLES = ["admin", "producer", "finance", "crew", "artist_rep", "readonly"] as const;
export type WorkspaceRole = (typeof WORKSPACE_ROLES)[number];

/** What a person is in the event's workspace: it follows from their role on the event, else the event's record says it. */
export function workspaceRoleOf({ event, user }: Viewer): WorkspaceRole | undefined {
  if (!event) return undefined;
  const { role, workspaceRole } = event.self ?? {};
  if (role === "owner" || role === "admin" || (!role && isStaffUser(user))) return "admin";
  return role === "producer" ? role : WORKSPACE_ROLES.find((known) => known === workspaceRole);
}
