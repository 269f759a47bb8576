/*
 * Puts together the analytics page for all accounts or a single one. The frame supplies the
 * account and the days; the headline figures and sentiment are shown for either choice, while the
 * remaining panels need one account and give way to a hint without it. Queries are made beside the
 * sections that show them, and what an account is capable of decides which are sent.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { dailyMetricQuery, insightsOverviewQuery } from "./insights-records";
import type { SocialAccount } from "../accounts/social-accounts";
import { SocialLayout } from "../frame/SocialLayout";
import { CompetitorLookupPanel } from "./CompetitorLookupPanel";
import { DemographicsSection } from "./DemographicsSection";
import { EventBuzz } from "./EventBuzz";
import { InsightsFrame } from "./InsightsFrame";
import { InsightStatTiles } from "./InsightStatTiles";
import { demographicsQuery, storiesQuery, topPostsQuery } from "./performance-records";
import { ReachViewsChart, type DailyMetric } from "./ReachViewsChart";
import { SentimentSection } from "./SentimentSection";
import { StoriesSection } from "./StoriesSection";
import { TopPostsSection } from "./TopPostsSection";

export function PerformancePage() {
  const { t } = useTranslation("socialAnalytics");
  const brandId = useOpenBrand().id;
  // AccountPanels is keyed by account and so starts afresh on a switch. Headlines has no key,
  // which lets the chosen chart metric carry over from one account to the next.
  return (
    <SocialLayout section="analytics" title={t("title")} subtitle={t("subtitle")}>
      <InsightsFrame brandId={brandId} allowAll noAccounts={{ title: t("empty.title"), description: t("empty.body") }}>
        {(account, days) => (
          <>
            <Headlines brandId={brandId} accountId={account?.id ?? null} days={days} />
            <SentimentSection brandId={brandId} accountId={account?.id ?? null} days={days} />
            {account ? (
              <AccountPanels key={account.id} brandId={brandId} account={account} days={days} />
            ) : (
              <Callout>{t("pickAccountHint")}</Callout>
            )}
          </>
        )}
      </InsightsFrame>
    </SocialLayout>
  );
}

interface PeriodProps {
  brandId: string;
  /** Null for all accounts together. */
  accountId: number | null;
  days: number;
}

/**
 * The tiles read the overview in both cases, but the chart has two sources: a daily query per
 * metric for one account, or the series within the overview for all of them.
 */
function Headlines({ brandId, accountId, days }: PeriodProps) {
  const { t } = useTranslation("socialAnalytics");
  const [metric, setMetric] = useState<DailyMetric>("reach");
  const overview = useQuery(insightsOverviewQuery(brandId, accountId, days));
  // The 0 only satisfies the query's signature; `enabled` holds the request back while no account
  // is chosen.
  const ofAccount = useQuery({ ...dailyMetricQuery(brandId, accountId ?? 0, metric, days), enabled: !!accountId });
  // Picks the chosen metric out of each day, so with all accounts together a change of metric
  // needs no new request. It stays undefined until the overview has loaded.
  const ofAll = overview.data?.series.map((day) => ({ date: day.date, value: day[metric] }));
  return (
    <>
      <LoadState of={overview} failedTitle={t("loadError")} loading={<InsightStatTiles loading />}>
        {(figures) => <InsightStatTiles overview={figures} />}
      </LoadState>
      <ReachViewsChart
        series={accountId ? { ...ofAccount, data: ofAccount.data?.series } : { ...overview, data: ofAll }}
        metric={metric}
        onMetricChange={setMetric}
        collectingNote={t("chart.collecting")}
      />
    </>
  );
}

/** What only one account by itself can tell. */
function AccountPanels({ brandId, account, days }: { brandId: string; account: SocialAccount; days: number }) {
  const { id, capabilities } = account;
  // Each `enabled` repeats the condition under which its section is rendered below. The two must
  // change together, or a section would wait for a query that never runs.
  const demographics = useQuery({
    ...demographicsQuery(brandId, id),
    enabled: capabilities.audienceDemographics,
  });
  const stories = useQuery({ ...storiesQuery(brandId, id), enabled: capabilities.stories });
  // Of the three queries here, this one alone depends on the chosen days; stories and demographics
  // are asked for by account.
  const posts = useQuery(topPostsQuery(brandId, id, days));
  return (
    <>
      <TopPostsSection posts={posts} />
      {capabilities.stories && <StoriesSection stories={stories} />}
      {capabilities.audienceDemographics && <DemographicsSection demographics={demographics} />}
      {capabilities.hashtagSearch && <EventBuzz brandId={brandId} accountId={id} />}
      <CompetitorLookupPanel brandId={brandId} account={account} />
    </>
  );
}
