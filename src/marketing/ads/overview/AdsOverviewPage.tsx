/*
 * The landing page of a brand's ads: a card about its network accounts, when there is something to
 * say about them, above the performance panel. The card loads the accounts itself and decides
 * whether to appear, so the page needn't know their state.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Button } from "@/kit/actions/Button";
import { StatusDot } from "@/kit/badges/StatusDot";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { adsOverviewWalkthrough } from "@/kit/walkthrough/definitions/marketing";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { campaignsAddress, useAdNetworkAccounts, useNetworkLabel } from "../ads-service";
import { ACCOUNT_COLORS } from "../statuses";
import { PerformancePanel } from "./PerformancePanel";

/**
 * The panel is keyed by brand, so switching brands mounts a new one instead of carrying over state
 * from the brand before.
 */
export function AdsOverviewPage() {
  const { t } = useTranslation("ads");
  const brandId = useOpenBrand().id;
  useWalkthrough(adsOverviewWalkthrough);
  return (
    <DashboardSectionShell
      title={t("overview.title")}
      subtitle={t("overview.subtitle")}
      walkthroughId="ads-overview-intro"
      actions={
        <Button as={Link} to={`${campaignsAddress(brandId)}/new`} startIcon={<Icon name="plus" />}>
          {t("campaigns.create")}
        </Button>
      }
    >
      <AccountsAttentionCard brandId={brandId} />
      <PerformancePanel key={brandId} />
    </DashboardSectionShell>
  );
}

/** The accounts that don't work, or the way to the first one. */
function AccountsAttentionCard({ brandId }: { brandId: string }) {
  // With this prefix the status labels are read from `overview.accountStatus`, not from the top of
  // the namespace.
  const { t } = useTranslation("ads", { keyPrefix: "overview" });
  // Stands in for accounts that have no name.
  const networkLabel = useNetworkLabel(brandId);
  const { data: all } = useAdNetworkAccounts(brandId);
  // Everything but "connected" needs attention. While the accounts load, the list is simply empty.
  const accounts = all?.filter(({ status }) => status !== "connected") ?? [];
  // True only for a loaded, empty list. Before loading, `all?.length` is undefined and not 0, so a
  // brand with accounts isn't briefly told that it has none.
  const isNew = all?.length === 0;
  // Nothing shows while loading, or when each account is connected. With three accounts of which
  // one isn't connected, the card lists that one; with no accounts it appears without a list and
  // points to the accounts page.
  if (!isNew && !accounts.length) return null;
  return (
    <Card
      title={t(isNew ? "noAccountsTitle" : "attentionTitle")}
      subtitle={t(isNew ? "noAccountsSubtitle" : "attentionSubtitle")}
      rightAction={
        <Button as={Link} to={`/brand/${brandId}/ads/accounts`} variant="tertiary">
          {t("manageNetworks")}
        </Button>
      }
    >
      {accounts.length > 0 && (
        <ul className="tw:flex tw:flex-col tw:gap-2">
          {accounts.map(({ id, name, network, status, lastError }) => (
            <li key={id} className="tw:flex tw:items-baseline tw:gap-2.5">
              <StatusDot color={ACCOUNT_COLORS[status]} ariaLabel={t(`accountStatus.${status}`)} />
              <div className="tw:min-w-0">
                <p className="tw:font-medium">{name || networkLabel(network)}</p>
                <p className="tw:text-sm tw:text-ink-soft">{lastError || t("accountNeedsReconnect")}</p>
              </div>
            </li>
          ))}
        </ul>
      )}
    </Card>
  );
}
