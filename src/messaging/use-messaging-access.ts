/*
 * Decides who may use the messaging pages, from the viewer that the frame's navigation holds. The
 * brand and event hooks differ only in where the role comes from; both pass it to the same rule.
 */
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { useMay } from "@/kernel/roles/useMay";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import { useStaffView } from "@/kernel/session/staff-view";

export const useIsKsStaff = (): boolean => useStaffView(useFrameNavigation().viewer.user).effectiveStaff;

/**
 * Staff get in whatever the flag and their role. Anyone else needs both: an owner is kept out
 * while the flag is off.
 */
const canUseMessaging = ({ isKsStaff, hasRole }: { isKsStaff: boolean; hasRole: boolean }): boolean =>
  isKsStaff || (isRolloutFlagOn("messagingSuite") && hasRole);

export function useBrandMessagingAccess() {
  const brand = useFrameNavigation().viewer.brand ?? null;
  const isKsStaff = useIsKsStaff();
  const hasBrandRole = !!(brand?.isOwner || brand?.isAdmin || brand?.isMarketing);
  // Access needs an open brand even for staff. `isStaffPreview` reflects the flag alone, not who
  // is looking.
  return {
    isKsStaff,
    brand,
    hasBrandRole,
    isStaffPreview: !isRolloutFlagOn("messagingSuite"),
    hasAccess: !!brand && canUseMessaging({ isKsStaff, hasRole: hasBrandRole }),
  };
}

export function useEventMessagingAccess() {
  const event = useFrameNavigation().viewer.event ?? null;
  const isKsStaff = useIsKsStaff();
  const hasRole = !!event?.owner.viewerHasMessagingRole;
  return { isKsStaff, event, hasAccess: !!event && canUseMessaging({ isKsStaff, hasRole }) };
}

/** The brand whose hub is open, and the event where it is an event's hub. */
export function useMessagingScope() {
  // An open event's owner takes precedence over the viewer's brand. With neither, id and name are
  // "".
  const { viewer } = useFrameNavigation();
  const brand = viewer.event?.owner ?? viewer.brand;
  const event = viewer.event ? { id: viewer.event.id, name: viewer.event.displayName } : null;
  return { brandId: brand?.id ?? "", brandName: brand?.displayName ?? "", event };
}

/** The marketing role has the hub, but not the previous pages. */
export const useHasPreviousPages = (): boolean => useMay(useMessagingScope().event ? "event.manage" : "brand.manage");
