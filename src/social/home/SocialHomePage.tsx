/*
 * Builds the landing page of the social section, and shows a set-up prompt in its place when the
 * brand has no connected account. Once accounts are loaded, the page goes from what needs action
 * (accounts with token trouble, refused posts) to the period's figures, events and recent
 * activity. The accounts query gates everything below it, while the figures have a loading state
 * of their own, so their failure leaves the other blocks standing. The two warning blocks render
 * nothing when there is nothing to warn about.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { StatusDot } from "@/kit/badges/StatusDot";
import { StatCard } from "@/kit/display/StatCard";
import type { IconName } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { EventsOverview } from "../insights/EventsOverview";
import { INSIGHT_DAYS, insightsOverviewQuery, type InsightsOverview } from "../insights/insights-records";
import {
  platformKey,
  shortAccountName,
  TOKEN_HEALTH_COLORS,
  TOKEN_HEALTH_LABEL_KEYS,
  tokenHealthNeedsAttention,
  useSocialAccounts,
  type SocialAccount,
} from "../accounts/social-accounts";
import { SocialLayout } from "../frame/SocialLayout";
import { postsQuery, readCounts } from "../publish/social-post";
import { RecentActivity } from "./RecentActivity";

export function SocialHomePage() {
  const { t } = useTranslation("socialOverview");
  const brandId = useOpenBrand().id;
  const accountsPage = `/brand/${brandId}/social/accounts`;
  // Both queries start on the first render, since hooks can't wait inside `LoadState`. The figures
  // are therefore requested without waiting for the accounts.
  const accounts = useSocialAccounts(brandId);
  const overview = useQuery(insightsOverviewQuery(brandId));
  // Handed to `LoadState` as its empty view, so it takes the place of all the blocks and not just
  // of the accounts card.
  const setUp = (
    <EmptyState
      iconName="link"
      title={t("setup.title")}
      description={t("setup.body")}
      actions={
        <Button as={Link} to={accountsPage}>
          {t("setup.connect")}
        </Button>
      }
    />
  );
  return (
    <SocialLayout section="overview" subtitle={t("subtitle")}>
      <LoadState of={accounts} failedTitle={t("errors.loadFailedTitle")} empty={setUp}>
        {(connected) => (
          <>
            <AccountsNeedingAttention
              accounts={connected.filter(({ tokenHealth }) => tokenHealthNeedsAttention(tokenHealth))}
              accountsPage={accountsPage}
            />
            <FailedPosts brandId={brandId} />
            <LoadState of={overview} failedTitle={t("errors.loadFailedTitle")}>
              {(figures) => <OverviewTiles overview={figures} />}
            </LoadState>
            <EventsOverview brandId={brandId} />
            <RecentActivity brandId={brandId} />
          </>
        )}
      </LoadState>
    </SocialLayout>
  );
}

/**
 * Each metric is read from both `totals` and `previousTotals` and also names its title under
 * `stats`. `satisfies` checks the names against the record, while `as const` keeps them literal
 * for those lookups. Followers are left out because their change comes ready-made in `deltas`.
 */
const PERIOD_TILES = [
  ["reach", "eye"],
  ["views", "performance"],
  ["interactions", "messaging"],
] as const satisfies [keyof InsightsOverview["totals"], IconName][];

function OverviewTiles({ overview }: { overview: InsightsOverview }) {
  const { t } = useTranslation("socialOverview");
  const format = useFormat();
  const { totals, previousTotals, deltas } = overview;
  const days = overview.days ?? INSIGHT_DAYS;
  // Gives the part of a tile that speaks of change. With a text, the footer compares with the
  // previous period; with false there is no sub-stat and the footer just names the length of the
  // period. `isWorse` picks the colour, so a change of zero counts as success.
  const change = (text: string | false, isWorse: boolean) => ({
    subStat: text || undefined,
    subStatVariant: isWorse ? ("danger" as const) : ("success" as const),
    footer: t(text ? "vsPrevious" : "lastDays", { days }),
  });
  // A missing delta is treated like zero, and zero yields no text below, so the followers tile
  // then shows no change at all.
  const followers = deltas.followersCount ?? 0;
  return (
    <div className="tw:grid tw:grid-cols-2 tw:gap-3 tw:xl:grid-cols-4">
      {PERIOD_TILES.map(([metric, iconName]) => {
        const [now, before] = [totals[metric], previousTotals[metric]];
        // Nothing can be compared with a previous figure of 0, so `points` is then false, which
        // also avoids dividing by zero. From 200 to 250 it is (250 - 200) / 200 * 100 = 25.
        const points = before > 0 && ((now - before) / before) * 100;
        // The test is against false and not for truthiness, since an unchanged figure gives 0
        // points and must still be shown as a percentage. `exceptZero` puts a plus before a rise
        // and no sign before zero.
        const text =
          points !== false && format.percent(points, { maximumFractionDigits: 0, signDisplay: "exceptZero" });
        return (
          <StatCard
            key={metric}
            iconName={iconName}
            title={t(`stats.${metric}`)}
            value={format.number(now)}
            {...change(text, now < before)}
          />
        );
      })}
      <StatCard
        iconName="users"
        title={t("stats.followers")}
        value={totals.followersCount === null ? t("stats.noValue") : format.number(totals.followersCount)}
        {...change(followers !== 0 && format.number(followers, { signDisplay: "exceptZero" }), followers < 0)}
      />
    </div>
  );
}

/** How many posts wait for somebody, as the network has refused them. */
function FailedPosts({ brandId }: { brandId: string }) {
  // The number comes from the metadata of the posts list, not from counting rows here.
  const { t } = useTranslation("socialOverview");
  const format = useFormat();
  const source = postsQuery(brandId);
  // The key lies under that of the posts, so invalidating the posts by prefix also renews this
  // number.
  const { data } = useQuery({
    queryKey: [...source.key, "counts"],
    // One row is the smallest page that still brings the metadata; the row itself isn't used.
    // Whoever may not publish sends no request.
    queryFn: ({ signal }) => source.fetchPage({ page: 1, pageSize: 1 }, signal),
    enabled: useMay("brand.social.publish"),
  });
  // `data` is undefined while loading and for as long as the query is switched off. A missing or
  // zero count then hides the callout.
  const { failed } = readCounts(data?.meta);
  if (!failed) return null;
  return (
    <Callout iconName="warning">
      <Link to={`/brand/${brandId}/social/publish?status=failed`}>
        {t("failedPosts", { number: format.number(failed) })}
      </Link>
    </Callout>
  );
}

/** The accounts that will stop working, or already have. */
function AccountsNeedingAttention({ accounts, accountsPage }: { accounts: SocialAccount[]; accountsPage: string }) {
  // Three namespaces meet here: the card's own texts, the health labels of the accounts section,
  // and the platform names shared by the social pages.
  const { t } = useTranslation("socialOverview", { keyPrefix: "accounts" });
  const { t: ofAccounts } = useTranslation("socialAccounts");
  const { t: social } = useTranslation("social");
  // The caller has already filtered the list, so an empty one means that no account needs
  // attention and the card would have no content.
  if (accounts.length === 0) return null;
  return (
    <Card
      title={t("attentionTitle")}
      rightAction={
        <Button as={Link} to={accountsPage} variant="tertiary" size="sm">
          {t("manage")}
        </Button>
      }
      contentClassName="tw:flex tw:flex-wrap tw:gap-2"
    >
      {accounts.map((account) => (
        <Link
          key={account.id}
          to={accountsPage}
          className="tw:touch-area tw:inline-flex tw:min-h-8 tw:max-w-full tw:flex-wrap tw:items-center tw:gap-x-2 tw:rounded-[16px] tw:border tw:border-line-strong tw:px-3 tw:py-1 tw:text-sm tw:font-medium tw:text-ink tw:no-underline tw:hover:bg-hover"
        >
          <StatusDot size="sm" color={TOKEN_HEALTH_COLORS[account.tokenHealth]} />
          <span className="tw:truncate">{shortAccountName(account, social)}</span>{" "}
          <span className="tw:font-normal tw:text-ink-soft">
            {social(platformKey(account.platform))} · {ofAccounts(TOKEN_HEALTH_LABEL_KEYS[account.tokenHealth])}
          </span>
        </Link>
      ))}
    </Card>
  );
}
