/*
 * Shows how an event's referral rewards perform: share rate and clicks, revenue shares, cost,
 * reward targets, the spread of sales and the table of influencers. Performance turns the
 * statistics and referrers it is given into chart points and formatted amounts with the helpers of
 * referrals.ts. One currency state drives the shares, the cost figures and the table together.
 * Where referrals are disabled for the event, the same content is drawn faded and inert behind a
 * card that links to the reward settings.
 */
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import type { Event } from "@/kernel/events/event";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { useElementWidth } from "@/kit/browser/useElementWidth";
import { BarLineChart } from "@/kit/charts/BarLineChart";
import { seriesColor } from "@/kit/charts/chart-colors";
import { VerticalPercentBar } from "@/kit/charts/percent-bars";
import { ShareRateGraph } from "@/kit/charts/ShareRateGraph";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { CurrencySelector } from "@/kit/select/CurrencySelector";
import { EmptyState } from "@/kit/status/EmptyState";
import { getEventCurrencyCodes } from "@/tickets/event-currencies";
import { COMPACT_BELOW, RewardLadder } from "../RewardLadder";
import { tierSettingsOf } from "../../cash-back";
import { InfluencersTable } from "./InfluencersTable";
import {
  impressionsSeries,
  revenueSharesOf,
  rewardTargetsOf,
  salesReferredSeries,
  type Referrer,
  type Statistics,
} from "./referrals";

/**
 * The referrers may include rows that only carry detail. Performance drops them before it counts
 * or lists anything.
 */
interface Props {
  event: Event;
  statistics: Statistics;
  referrers: Referrer[];
}

export function ReferralPerformanceView(props: Props) {
  const { t } = useTranslation("marketing", { keyPrefix: "influencers" });
  // The flag is negative: unset means that referrals are on and the plain view is shown.
  if (!props.event.flagDisableReferral) return <Performance {...props} />;
  // `inert` keeps focus and clicks out of the faded content, so the button on the card is the one
  // control within reach. The fixed height and clipping stop the long content behind it from
  // stretching the page.
  return (
    <div className="tw:relative tw:h-[max(24rem,100dvh-23rem)] tw:overflow-clip">
      <div inert className="tw:opacity-25">
        <Performance {...props} />
      </div>
      <div className="tw:absolute tw:inset-0 tw:grid tw:place-items-center tw:p-4">
        <SurfaceCard className="tw:max-w-md tw:shadow-floating">
          <EmptyState
            iconName="lock"
            titleAs="h2"
            title={t("unlockReferralsPerformance")}
            description={t("unlockDescription")}
            actions={
              <Button as={Link} to={tierSettingsOf(props.event)}>
                {t("activateReferralRewards")}
              </Button>
            }
          />
        </SurfaceCard>
      </div>
    </div>
  );
}

/**
 * Hooks run here rather than in the outer component, so both of its branches get the same
 * behaviour from one place.
 */
function Performance({ event, statistics, referrers: rows }: Props) {
  const { t } = useTranslation(["marketing", "events"]);
  const format = useFormat();
  // The measured width of this container, not of the window, later decides whether the settings
  // button gets its short label.
  const [measure, width] = useElementWidth();
  // The first code is the main currency. An event without codes gives an empty string and no
  // others.
  const [main = "", ...others] = getEventCurrencyCodes(event);
  const [currency, setCurrency] = useState(main);
  // Undefined for an event with a single currency. That hides the selector and makes
  // revenueSharesOf and the table read the records' own amounts; `currency` itself still holds the
  // code needed for formatting.
  const chosen = others.length ? currency : undefined;
  // Memoised so that the list keeps its identity between drawings, which the memos built on it
  // here and in the table depend on.
  const referrers = useMemo(() => rows.filter(({ isDetail }) => !isDetail), [rows]);
  const days = statistics.totalImpressionsByDate;
  // Their placeholders have random heights, which must not change with every drawing.
  const clicks = useMemo(
    () => impressionsSeries(days, (day) => format.day(day, { day: "numeric", month: "short" })),
    [days, format],
  );
  // Without referrers this series is random placeholders too, so it needs the memo as much as the
  // clicks do.
  const sales = useMemo(() => salesReferredSeries(referrers), [referrers]);

  // Referred and total arrive as whole units, rebates unrounded. That is why rebates go through
  // `money` below and the other two through `rounded`.
  const { referred, rebates, total, referredShare, rebateShare } = revenueSharesOf(statistics, chosen);
  // Both helpers take major units, as the statistics carry them, and convert to the minor units
  // that the formatter expects.
  const money = (major: number) => format.money(decimalToMinor(major, currency), currency);
  const rounded = (major: number) => format.roundedMoney(decimalToMinor(major, currency), currency);
  // The order matters, as each bar takes its colour from its place. The total is the yardstick for
  // the other two and so is fixed at 100.
  const bars = [
    {
      share: referredShare,
      amount: rounded(referred),
      legend: t("influencers.revenueReferredByBuyers", { count: referrers.length }),
    },
    { share: rebateShare, amount: money(rebates), legend: t("influencers.inRebates") },
    { share: 100, amount: rounded(total), legend: t("influencers.totalRevenue") },
  ];

  // Both cost ratios guard against dividing by zero. With 1000 referred and 50 in rebates, one
  // unit of rebate brought 1000 / 50 = 20 and the effective cost is 100 * 50 / 1000 = 5 percent.
  // Without rebates the first shows a dash; without referred revenue the second passes null to the
  // formatter. The currency codes are sorted in a fresh array, which leaves `main` and `others` in
  // the event's order.
  return (
    <div ref={measure} className="tw:@container tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
      <Card
        title={t("events:influencers.engagement")}
        contentClassName="tw:grid tw:gap-6 tw:@3xl:grid-cols-2 tw:@3xl:gap-10"
      >
        <div className="tw:min-w-0">
          <SectionHeader level={3} title={t("events:influencers.currentShareRate")} />
          <ShareRateGraph shareRate={statistics.shareRate} />
        </div>
        <div className="tw:min-w-0">
          <SectionHeader
            level={3}
            title={t("events:influencers.totalImpressions")}
            subtitle={t("influencers.clicks", {
              count: statistics.totalImpressions,
              number: format.number(statistics.totalImpressions),
            })}
          />
          <BarLineChart isLineShouldBeVisible data={clicks} ariaLabel={t("events:influencers.totalImpressions")} />
        </div>
      </Card>
      <SectionHeader
        title={t("influencers.referralPerformance")}
        actions={
          chosen && (
            <CurrencySelector
              currencyOptions={[main, ...others].sort().map((code) => ({ currency: code }))}
              value={{ currency }}
              onChange={(option) => setCurrency(option.currency)}
            />
          )
        }
      />
      <div className="tw:grid tw:gap-4 tw:@3xl:grid-cols-[3fr_2fr]">
        <Card title={t("influencers.shareOfTotalRevenue")} contentClassName="tw:grid tw:grid-cols-3 tw:gap-3">
          {bars.map(({ share, amount, legend }, place) => (
            <div key={place} className="tw:flex tw:flex-col tw:items-center tw:gap-1 tw:text-center">
              <VerticalPercentBar percent={share} gradient={seriesColor(place)} />
              <strong className="tw:mt-1 tw:font-semibold tw:tabular-nums">{amount}</strong>
              <span className="tw:text-sm tw:text-ink-soft">{legend}</span>
            </div>
          ))}
        </Card>
        <Card title={t("influencers.cost.title")} subtitle={t("influencers.cost.subtitle")}>
          <DefinitionList layout="rows">
            <DefinitionItem label={t("influencers.cost.referred")}>{rounded(referred)}</DefinitionItem>
            <DefinitionItem label={t("influencers.inRebates")}>{money(rebates)}</DefinitionItem>
            <DefinitionItem label={t("influencers.cost.perUnit", { amount: rounded(1) })}>
              {rebates ? money(referred / rebates) : "—"}
            </DefinitionItem>
            <DefinitionItem label={t("influencers.cost.effective")}>
              {format.percent(referred ? (100 * rebates) / referred : null)}
            </DefinitionItem>
          </DefinitionList>
        </Card>
      </div>
      <Card
        title={t("influencers.rewardTargets")}
        rightAction={
          <Button as={Link} variant="tertiary" to={tierSettingsOf(event)}>
            {width < COMPACT_BELOW ? t("common:settings") : t("influencers.rewardSettings")}
          </Button>
        }
      >
        <RewardLadder tiers={rewardTargetsOf(statistics, event)} />
      </Card>
      <Card title={t("influencers.salesReferredByBuyers")} subtitle={t("influencers.salesReferredHint")}>
        <BarLineChart data={sales} ariaLabel={t("influencers.salesReferredByBuyers")} />
      </Card>
      <InfluencersTable event={event} referrers={referrers} currency={chosen} />
    </div>
  );
}
