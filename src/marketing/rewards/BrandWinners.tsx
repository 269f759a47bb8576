/*
 * Shows who has won a brand's prizes, and the nudges, in two tabs for those with access; others
 * see the reason for the refusal. The brand's id is all that the panels need as their scope. A
 * link leads back to the prizes tab of the brand's rewards page.
 */
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { brandWinnersWalkthrough } from "@/kit/walkthrough/definitions/marketing";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { PrizeScope } from "./prize-scope";
import { NoPrizeAccess, usePrizeAccess } from "./PrizeAccess";
import { NudgesPanel } from "./results/NudgesPanel";
import { WinnersPanel } from "./results/WinnersPanel";

const { anchors } = brandWinnersWalkthrough;

export function BrandWinners() {
  const { t } = useTranslation("prizes");
  const { id } = useOpenBrand();
  const { hasAccess, denyReason } = usePrizeAccess("brand");
  useWalkthrough(brandWinnersWalkthrough, { enabled: hasAccess });
  const scope: PrizeScope = { type: "brand", id };
  // `BrandRewards` forwards addresses with `?tab=winners` or `?tab=nudges` to this page, so these
  // values must stay the same as the ones it checks.
  const tabs = [
    { value: "winners", label: t("tabs.winners"), content: <WinnersPanel scope={scope} /> },
    { value: "nudges", label: t("tabs.nudges"), content: <NudgesPanel scope={scope} /> },
  ];
  // Keyed by brand, so that switching brands starts the section afresh.
  return (
    <DashboardSectionShell
      key={id}
      title={t("resultsPage.title")}
      subtitle={t("resultsPage.subtitle")}
      walkthroughId={anchors.intro}
      tabsWalkthroughId={anchors.tabs}
      secondaryActions={[hasAccess && { label: t("resultsPage.setUpPrizes"), to: `/brand/${id}/rewards?tab=prizes` }]}
      tabs={hasAccess ? tabs : undefined}
    >
      {denyReason && <NoPrizeAccess reason={denyReason} />}
    </DashboardSectionShell>
  );
}
