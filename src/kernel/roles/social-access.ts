import type { Brand } from "../brands/brand";
import { isRolloutFlagOn } from "../rollout-flags";
import { hasSocialOperationalRole, isSocialRole, type SocialRole } from "./social-sections";

type Standing = Pick<Brand, "isOwner" | "isAdmin" | "socialRole" | "hasSocialAccess">;
type Rollout = Pick<Brand, "flagEnableSocial" | "socialEarlyAccess">;

export function socialRoleOfBrand({ isOwner, isAdmin, socialRole }: Standing): SocialRole | undefined {
  if (isOwner) return "owner";
  if (isAdmin) return "admin";
  return isSocialRole(socialRole) ? socialRole : undefined;
}

/** Only a flag that is sent as false closes a brand's social media. */
export const isSocialRolledOut = ({ flagEnableSocial, socialEarlyAccess }: Rollout): boolean =>
  flagEnableSocial !== false && (isRolloutFlagOn("social") || !!socialEarlyAccess);

export const isSocialOnlyMember = ({ socialRole, isOwner, isAdmin }: Standing): boolean =>
  !!socialRole && !isOwner && !isAdmin;

export const hasSocialRoleOn = (brand: Standing): boolean =>
  hasSocialOperationalRole({ ...brand, isAdminOrOwner: !!(brand.isOwner || brand.isAdmin) });

export const canOpenSocial = (brand: Standing & Rollout): boolean => isSocialRolledOut(brand) && hasSocialRoleOn(brand);

/** The page that a brand in a list opens. */
export function getBrandDestination(brand: Brand): string {
  if (!isSocialOnlyMember(brand)) return `/brand/${brand.id}/details`;
  if (!canOpenSocial(brand)) return "/brands";
  return `/brand/${brand.id}/social/${brand.socialRole === "limited_stats" ? "fans" : "work"}`;
}
