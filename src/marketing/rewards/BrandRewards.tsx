/*
 * Shows a brand's rewards in three tabs: settings, prizes and boosts. The open brand gives the
 * `scope` that each panel works on, and `usePrizeAccess` decides whether the tabs or the reason
 * for their absence is shown. Addresses that ask for winners or nudges are sent on to the brand's
 * winners page.
 */
import { useTranslation } from "react-i18next";
import { Navigate, useLocation } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { brandRewardsWalkthrough } from "@/kit/walkthrough/definitions/marketing";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { PrizeScope } from "./prize-scope";
import { NoPrizeAccess, usePrizeAccess } from "./PrizeAccess";
import { BoostsPanel } from "./prizes/BoostsPanel";
import { PrizesPanel } from "./prizes/PrizesPanel";
import { BrandRewardSections } from "./settings/BrandRewardSections";

const { anchors } = brandRewardsWalkthrough;

export function BrandRewards() {
  const { t } = useTranslation("prizes");
  const brand = useOpenBrand();
  const { search, hash } = useLocation();
  const { hasAccess, denyReason } = usePrizeAccess("brand");
  useWalkthrough(brandRewardsWalkthrough, { enabled: hasAccess });
  const scope: PrizeScope = { type: "brand", id: brand.id };
  const results = `/brand/${brand.id}/winners`;
  // `?tab=nudges` goes to the winners page with its query and hash intact, so the same tab can
  // open there. The return has to stay below the hooks, which React needs to run in the same order
  // on each render.
  if (["winners", "nudges"].includes(new URLSearchParams(search).get("tab") ?? ""))
    return <Navigate replace to={{ pathname: results, search, hash }} />;

  const sections = <BrandRewardSections scope={scope} brandName={brand.displayName ?? ""} />;
  const tabs = [
    { value: "settings", label: t("tabs.settings"), keepAlive: true, content: sections },
    { value: "prizes", label: t("panel.prizes"), content: <PrizesPanel scope={scope} /> },
    { value: "boosts", label: t("panel.boosts"), content: <BoostsPanel scope={scope} /> },
  ];
  // The `key` makes React build the section anew for another brand, so no state is carried over.
  return (
    <DashboardSectionShell
      key={brand.id}
      title={t("rewardsPage.title")}
      subtitle={t("rewardsPage.brandSubtitle")}
      walkthroughId={anchors.intro}
      tabsWalkthroughId={anchors.tabs}
      secondaryActions={[hasAccess && { label: t("rewardsPage.seeWinners"), to: results }]}
      tabs={hasAccess ? tabs : undefined}
    >
      {denyReason && <NoPrizeAccess reason={denyReason} />}
    </DashboardSectionShell>
  );
}
