/*
 * Opens the same MarketingAssetsPanel for a brand or an event, in a section disabled for read-only
 * staff; the right to manage comes from the brand's admin and owner flags or from the
 * "event.manage" permission.
 */
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useMay } from "@/kernel/roles/useMay";
import { ReadOnlySection } from "@/kit/layout/ReadOnlySection";
import { useIsReadOnly } from "./marketing-assets";
import { MarketingAssetsPanel } from "./MarketingAssetsPanel";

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
