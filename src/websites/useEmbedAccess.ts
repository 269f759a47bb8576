/*
 * Combines the address, the viewer's roles, a staff check and a rollout flag into one answer on
 * who may manage website embeds, and returns some of the parts beside it. Staff get in whatever
 * the flag says; others need both the flag and an admin role.
 */
import { useLocation } from "react-router";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { getEventRolePermissions } from "@/kernel/roles/event-permissions";
import { isStaffUser } from "@/kernel/roles/roles";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import { useAppSelector } from "@/kernel/store/store";

/** Whether the user may manage the website embeds of the open event or, elsewhere, of the open brand. */
export function useEmbedAccess() {
  const { pathname } = useLocation();
  const isKsStaff = useAppSelector((state) => isStaffUser(state.auth.user));
  const { brand, event } = useFrameNavigation().viewer;
  const eventRole = event?.self?.role;
  const isBrandAdmin = !!(brand?.isOwner || brand?.isAdmin);
  // Under "/event/" only the role in that event counts: a brand admin isn't let in on that ground,
  // though isBrandAdmin is still returned as true.
  const isAdmin = pathname.startsWith("/event/") ? getEventRolePermissions(eventRole).isAdminOrOwner : isBrandAdmin;
  const isRolledOut = isRolloutFlagOn("websiteEmbeds");
  return {
    hasAccess: isKsStaff || (isRolledOut && isAdmin),
    isKsStaff,
    brand,
    isBrandAdmin,
    isStaffPreview: !isRolledOut,
  };
}
