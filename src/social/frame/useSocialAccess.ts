/*
 * Combines staff status, the brand's rollout and the user's role on the brand into one answer:
 * whether social media is open to them, and if not, why. It reads the viewer of the frame's
 * navigation, so it takes no arguments.
 */
import type { Brand } from "@/kernel/brands/brand";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { isStaffUser } from "@/kernel/roles/roles";
import { hasSocialRoleOn, isSocialRolledOut, socialRoleOfBrand } from "@/kernel/roles/social-access";
import type { SocialRole } from "@/kernel/roles/social-sections";

interface SocialAccess {
  isKsStaff: boolean;
  brand: Brand | null;
  isBrandAdmin: boolean;
  socialRole: SocialRole | undefined;
  hasOperationalRole: boolean;
  hasAccess: boolean;
  denyReason: "not-yet-available" | "no-role" | "feature-gated" | null;
}

/** The signed-in user's standing in the open brand's social media. For one section ask `useMay("brand.social.inbox")`. */
export function useSocialAccess(): SocialAccess {
  const { user, brand = null } = useFrameNavigation().viewer;
  const isKsStaff = isStaffUser(user);
  const socialRole = brand ? socialRoleOfBrand(brand) : undefined;
  const hasOperationalRole = !!brand && hasSocialRoleOn(brand);
  const isRolledOut = !!brand && isSocialRolledOut(brand);
  // Staff need neither a rollout nor a role, nor even an open brand, so `hasAccess` can be true
  // while `brand` is null.
  const hasAccess = isKsStaff || (isRolledOut && hasOperationalRole);
  // The missing brand is asked about first, as `isRolledOut` is false then too.
  const reason = !brand ? "feature-gated" : isRolledOut ? "no-role" : "not-yet-available";
  return {
    isKsStaff,
    brand,
    isBrandAdmin: socialRole === "owner" || socialRole === "admin",
    socialRole,
    hasOperationalRole,
    hasAccess,
    denyReason: hasAccess ? null : reason,
  };
}
