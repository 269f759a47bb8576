/*
 * Shows how an event's referrals perform, next to its winners and nudges. Everyone who opens the
 * page gets the referrals; the other two tabs depend on `usePrizeAccess`. The referrals come from
 * one query, which `Referrals` turns into the performance view, an empty state or a failure.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { eventInfluencersWalkthrough } from "@/kit/walkthrough/definitions/marketing";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { PrizeScope } from "../prize-scope";
import { usePrizeAccess } from "../PrizeAccess";
import { ReferralsOffNotice } from "../ReferralsOffNotice";
import { NudgesPanel } from "../results/NudgesPanel";
import { WinnersPanel } from "../results/WinnersPanel";
import { ReferralPerformanceView } from "./ReferralPerformanceView";
import { referralsQuery } from "./referrals";

const { anchors } = eventInfluencersWalkthrough;

export function InfluencersPage() {
  // Two translators because the texts lie in two namespaces: `t` reads below "influencers" in
  // "marketing", `say` reads "events".
  const { t } = useTranslation("marketing", { keyPrefix: "influencers" });
  const { t: say } = useTranslation("events");
  const event = useOpenEvent();
  const { hasAccess } = usePrizeAccess("event");
  useWalkthrough(eventInfluencersWalkthrough, { enabled: hasAccess });
  const scope: PrizeScope = { type: "event", id: event.id, timezone: event.timezone };
  // One element for two places: the first tab for those with access, the bare content for the
  // rest. Only one of them is rendered at a time.
  const referrals = <Referrals event={event} />;
  // The event's rewards page links here with `?tab=winners`, so that value has to match.
  const tabs = [
    { value: "referrals", label: t("tabs.referrals"), content: referrals },
    { value: "winners", label: t("tabs.winners"), content: <WinnersPanel scope={scope} /> },
    {
      value: "nudges",
      label: t("tabs.nudges"),
      content: (
        <>
          <ReferralsOffNotice />
          <NudgesPanel scope={scope} />
        </>
      ),
    },
  ];
  // Unlike on the rewards pages, no access brings no refusal here: the tabs and the link to the
  // prizes go, and the referrals stay.
  return (
    <DashboardSectionShell
      key={event.id}
      title={say("influencers.title")}
      walkthroughId={anchors.intro}
      tabsWalkthroughId={anchors.tabs}
      secondaryActions={[hasAccess && { label: t("setUpPrizes"), to: `/event/${event.id}/rewards?tab=prizes` }]}
      tabs={hasAccess ? tabs : undefined}
    >
      {!hasAccess && referrals}
    </DashboardSectionShell>
  );
}

/**
 * A separate component, so the query runs only where the referrals are actually rendered.
 */
function Referrals({ event }: { event: Event }) {
  const { t } = useTranslation(["marketing", "events"]);
  // A failed request and an event without `statistics` are different cases: the first gets the
  // failure title, the second the empty state.
  return (
    <LoadState of={useQuery(referralsQuery(event.id))} failedTitle={t("influencers.loadFailedTitle")}>
      {({ statistics, referrers }) =>
        statistics ? (
          <ReferralPerformanceView event={event} statistics={statistics} referrers={referrers} />
        ) : (
          <EmptyState
            iconName="influencers"
            title={t("events:influencers.emptyTitle")}
            description={t("events:influencers.emptyText")}
          />
        )
      }
    </LoadState>
  );
}
