/*
 * Shows an event's rewards in tabs: settings, prizes, boosts and, where the settings turn them on,
 * packs. Access comes first: without it the settings aren't fetched, no tabs are passed on and the
 * reason is shown instead. The settings query feeds both its own tab and the choice of whether
 * packs appear.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadState } from "@/kit/status/LoadState";
import { eventRewardsWalkthrough } from "@/kit/walkthrough/definitions/marketing";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { PrizeScope } from "./prize-scope";
import { NoPrizeAccess, usePrizeAccess } from "./PrizeAccess";
import { BoostsPanel } from "./prizes/BoostsPanel";
import { PacksPanel } from "./prizes/PacksPanel";
import { PrizesPanel } from "./prizes/PrizesPanel";
import { ReferralsOffNotice } from "./ReferralsOffNotice";
import { EventRewardSections } from "./settings/EventRewardSections";
import { shareSettingsQuery } from "./settings/reward-settings";

const { anchors } = eventRewardsWalkthrough;

export function EventRewards() {
  const { t } = useTranslation("prizes");
  const event = useOpenEvent();
  const scope: PrizeScope = { type: "event", id: event.id, timezone: event.timezone };
  const { hasAccess, denyReason } = usePrizeAccess("event");
  // The hook is called on every render and `enabled` holds the request back, since hooks may not
  // be called conditionally.
  const settings = useQuery({ ...shareSettingsQuery(scope), enabled: hasAccess });
  // False while the settings load or if they fail, so the packs tab is added only once they say
  // so.
  const packsEnabled = !!settings.data?.packsEnabled;
  // Starts later than on the brand's page: access alone isn't enough, the settings have to be
  // there.
  useWalkthrough(eventRewardsWalkthrough, { enabled: !!settings.data });
  // With packs off the last entry is `false` and not a tab.
  const tabs = [
    {
      value: "settings",
      label: t("tabs.settings"),
      keepAlive: true,
      content: (
        <LoadState of={settings}>
          {(data) => <EventRewardSections event={event} scope={scope} settings={data} />}
        </LoadState>
      ),
    },
    {
      value: "prizes",
      label: t("panel.prizes"),
      content: (
        <>
          <ReferralsOffNotice />
          <PrizesPanel scope={scope} packsEnabled={packsEnabled} />
        </>
      ),
    },
    { value: "boosts", label: t("panel.boosts"), content: <BoostsPanel scope={scope} /> },
    packsEnabled && { value: "packs", label: t("packs.title"), content: <PacksPanel scope={scope} /> },
  ];

  // A change of event remounts the section through its `key`.
  return (
    <DashboardSectionShell
      key={event.id}
      title={t("rewardsPage.title")}
      subtitle={t("rewardsPage.eventSubtitle")}
      walkthroughId={anchors.intro}
      tabsWalkthroughId={anchors.tabs}
      secondaryActions={[
        hasAccess && { label: t("rewardsPage.seeWinners"), to: `/event/${event.id}/influencers?tab=winners` },
      ]}
      tabs={hasAccess ? tabs : undefined}
    >
      {denyReason && <NoPrizeAccess reason={denyReason} />}
    </DashboardSectionShell>
  );
}
