/*
 * Picks one of three views for the open brand: the full integrations, an off-ramp that only lets
 * connections be ended, or a refusal. The choice rests on staff view, the brand role and whether
 * the brand uses the platform's pixels, all worked out in one hook. The refusal calls that hook
 * again to choose its wording, so the reason needn't be passed down. The off-ramp itself falls
 * back to the refusal when there are no connections to list.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useStaffView } from "@/kernel/session/staff-view";
import { useAppSelector } from "@/kernel/store/store";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import {
  marketingPlatformOfframpWalkthrough,
  marketingPlatformWalkthrough,
} from "@/kit/walkthrough/definitions/marketing";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { usesMarketingPlatformPixels } from "../brand-pixels-ownership";
import { BrandIntegrations } from "./BrandIntegrations";
import { connectionsQuery, isConnected } from "./marketing-connections";
import { MarketingTools } from "./MarketingTools";
import { ConnectionStatus, DisconnectButton } from "./ProviderCard";
import { TrackingPixelsGroup } from "./TrackingPixelsGroup";

/**
 * Staff get in without a brand role, even where the platform isn't open to the brand. Others need
 * both a role and an open platform.
 */
function useMarketingPlatformAccess() {
  const brand = useOpenBrand();
  const { effectiveStaff } = useStaffView(useAppSelector(({ auth }) => auth.user));
  const hasBrandRole = !!(brand.isOwner || brand.isAdmin || brand.isMarketing);
  const isOpen = usesMarketingPlatformPixels(brand);
  const hasAccess = effectiveStaff || (isOpen && hasBrandRole);
  // The closed platform outranks the missing role: a brand that isn't open gives "not-available"
  // even for someone without a role, and "no-role" is left for open brands.
  return { brand, hasBrandRole, hasAccess, denyReason: hasAccess ? null : isOpen ? "no-role" : "not-available" };
}

export function MarketingPlatformPage() {
  const { t } = useTranslation("marketingPlatform");
  const { brand, hasAccess, hasBrandRole } = useMarketingPlatformAccess();
  // Runs only for the full view. The off-ramp starts a walkthrough of its own.
  useWalkthrough(marketingPlatformWalkthrough, { enabled: hasAccess });
  // The key remounts the content when another brand is opened, so an open dialog or a half-made
  // choice doesn't carry over. Pixels are checked separately because staff may be here for a brand
  // that isn't open. Someone with a role but no access must belong to such a brand, which is why
  // that case leads to the off-ramp.
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={hasAccess && t("subtitle")}
      walkthroughId="marketing-platform-intro"
    >
      {hasAccess ? (
        <section key={brand.id} aria-label={t("title")} className="tw:flex tw:flex-col tw:gap-8">
          <MarketingTools brandId={brand.id} />
          <BrandIntegrations brand={brand} />
          {usesMarketingPlatformPixels(brand) && <TrackingPixelsGroup brand={brand} />}
        </section>
      ) : hasBrandRole ? (
        <OffRamp key={brand.id} brandId={brand.id} />
      ) : (
        <MarketingPlatformDenied />
      )}
    </DashboardSectionShell>
  );
}

function MarketingPlatformDenied() {
  const { denyReason } = useMarketingPlatformAccess();
  const { t } = useTranslation("marketingPlatform");
  const section = denyReason === "no-role" ? "accessDenied" : "notAvailable";
  return (
    <Callout role="alert" iconName="warning">
      <p>
        <strong>{t(`${section}.title`)}</strong> {t(`${section}.description`)}
      </p>
    </Callout>
  );
}

/** A brand that has lost its integrations can still stop what goes on syncing. */
function OffRamp({ brandId }: { brandId: string }) {
  const { t } = useTranslation("marketingPlatform");
  const connections = useQuery(connectionsQuery(brandId));
  // Waits for at least one connected row, so it stays off while the list loads. The list below
  // isn't filtered and shows rows of any status.
  useWalkthrough(marketingPlatformOfframpWalkthrough, { enabled: !!connections.data?.some(isConnected) });
  return (
    <LoadState of={connections} failedTitle={t("errors.loadFailedTitle")} empty={<MarketingPlatformDenied />}>
      {(rows) => (
        <>
          <Callout iconName="warning" data-walkthrough="marketing-platform-offramp-intro">
            <p>
              <strong>{t("offRamp.title")}</strong> {t("offRamp.description")}
            </p>
          </Callout>
          <Card title={t("offRamp.connectionsTitle")} data-walkthrough="marketing-platform-offramp-connections">
            <ul className="tw:flex tw:flex-col tw:gap-3">
              {rows.map((connection) => {
                // The providers' names are closed to this brand too.
                const name = connection.provider.replace(/^./, (first) => first.toUpperCase());
                // The shown name is the provider's key with its first letter raised, so "acme"
                // becomes "Acme". It also goes into the disconnect dialog, where isOffRamp selects
                // a different message.
                return (
                  <li key={connection.id} className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
                    <div className="tw:grow">
                      <p className="tw:font-medium">{name}</p>
                      <p className="tw:text-sm tw:text-ink-soft">{connection.name}</p>
                    </div>
                    <ConnectionStatus status={connection.status} />
                    <DisconnectButton brandId={brandId} connectionId={connection.id} provider={name} isOffRamp />
                  </li>
                );
              })}
            </ul>
          </Card>
        </>
      )}
    </LoadState>
  );
}
