/**
 * Decides which kinds of work item a role may act on, and which reason is given when it may not.
 * `canActOnWorkItem` comes first; `workItemBlockedReason` explains a refusal and doesn't check the
 * permission itself.
 */
export const WORK_ITEM_KINDS = ["comment", "dm", "mention", "approval", "campaign_alert"] as const;
export type WorkItemKind = (typeof WORK_ITEM_KINDS)[number];

type Role = string | null | undefined;

const KINDS_BY_ROLE: Record<string, readonly WorkItemKind[]> = {
  owner: WORK_ITEM_KINDS,
  admin: WORK_ITEM_KINDS,
  support: ["comment", "dm", "mention"],
  curator: ["comment", "mention"],
};

/**
 * Staff pass whatever their role. A missing or unlisted role finds no kinds and is refused.
 */
export const canActOnWorkItem = (kind: WorkItemKind, role: Role, isStaff = false): boolean =>
  isStaff || !!KINDS_BY_ROLE[role ?? ""]?.includes(kind);

/** Why somebody can't open an item; its words are the action's. */
export function workItemBlockedReason(kind: WorkItemKind, role: Role) {
  // Comes before the kinds, so a promoter is told "readOnly" for an approval too, not
  // "needsAdmin".
  if (role === "promoter" || role === "stats") return "readOnly";
  if (kind === "dm" && role === "curator") return "needsSupport";
  return kind === "approval" || kind === "campaign_alert" ? "needsAdmin" : "unavailable";
}
