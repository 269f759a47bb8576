import type { Event } from "@/kernel/events/event";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { Roles } from "@/kernel/roles/roles";

/** Buyers were promised the ladder that they bought under; after a sale only client support can change it. */
export function useCashBackLock(event: Event): boolean {
  const { user } = useFrameNavigation().viewer;
  return !!event.hasSales && !event.flagDisableReferral && !Roles.is_ks_client_support_admin(user.ksRole);
}
