import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Roles } from "@/kernel/roles/roles";
import { useMay } from "@/kernel/roles/useMay";
import { useAppSelector } from "@/kernel/store/store";
import { ReadOnlySection } from "@/kit/layout/ReadOnlySection";
import { MarketingAssetsPanel } from "./MarketingAssetsPanel";

/** The platform's support staff only look. */
const useIsReadOnly = () => useAppSelector(({ auth }) => Roles.is_ks_support_or_client_support(auth.user?.ksRole));

export function BrandMarketingAssets() {
  const { id, isAdmin, isOwner } = useOpenBrand();
  return (
    <ReadOnlySection disabled={useIsReadOnly()}>
      <MarketingAssetsPanel scopeKind="brand" scopeId={id} canManage={!!(isAdmin || isOwner)} />
    </ReadOnlySection>
  );
}

export function EventMarketingAssets() {
  return (
    <ReadOnlySection disabled={useIsReadOnly()}>
      <MarketingAssetsPanel scopeKind="event" scopeId={useOpenEvent().id} canManage={useMay("event.manage")} />
    </ReadOnlySection>
  );
}
