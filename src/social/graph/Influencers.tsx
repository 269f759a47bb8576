/*
 * Lists an account's influencers in a paged table that tabs narrow to one tier, and opens a fan's
 * story on a click. The tabs write the `tier` filter of the paged list, whose query turns it into
 * a request parameter. An empty result is worded differently depending on whether a filter is set.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useColumn } from "@/kernel/lists/columns";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { StatusPill } from "@/kit/badges/StatusPill";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { labelled } from "@/kit/values/labelled";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { FanCell } from "../fans/FanCell";
import { FanStoryDrawer } from "../fans/later-story";
import { INFLUENCER_TIERS, type InfluencerTier } from "./friend-groups";
import { influencersQuery, TIER_TONES, type GraphFan } from "./fan-graph";

/** The fans with a reach of their own. */
export function Influencers({ brandId, accountId }: { brandId: string; accountId: number }) {
  const { t } = useTranslation("socialGraph", { keyPrefix: "influencers" });
  // "all" is a choice of the tabs and not a tier; `influencersQuery` takes it out before asking.
  const fans = usePagedList(influencersQuery(brandId, accountId), { filters: { tier: "all" }, pageSize: 25 });
  // Holds the whole fan and not the id, so the drawer stays open when another page or tier no
  // longer contains that row.
  const [opened, setOpened] = useState<GraphFan>();
  const column = useColumn<GraphFan>();
  const columns: DataTableColumn<GraphFan>[] = [
    { key: "name", title: t("columns.fan"), width: "minmax(260px, 2fr)", render: (fan) => <FanCell fan={fan} /> },
    {
      key: "tier",
      title: t("columns.tier"),
      width: "minmax(140px, 1fr)",
      isMobileSummary: true,
      // Null also covers a tier this program doesn't know, as the record's `tier` field lets only
      // known ones through.
      render: ({ tier }) => (tier ? <TierBadge tier={tier} /> : "—"),
    },
    column.count("followerCount", t("columns.followers"), { sortable: false }),
  ];
  return (
    <>
      <TabsGroup
        aria-label={t("filter")}
        tabs={["all", ...INFLUENCER_TIERS].map((value) => ({
          value,
          label: value === "all" ? t("all") : t(`tiers.${value}.label`),
        }))}
        selectedValue={fans.filters.tier}
        onChange={(tier) => fans.setFilters({ tier })}
      />
      <LoadState
        of={fans}
        failedTitle={t("loadFailed")}
        isEmpty={(rows) => !rows.length && !fans.table.isLoading}
        empty={<EmptyState iconName="users" title={t(fans.isNarrowed ? "emptyTier" : "empty")} />}
      >
        {() => <DataTable {...fans.table} aria-label={t("title")} columns={columns} onRowClick={setOpened} />}
      </LoadState>
      {opened && (
        <FanStoryDrawer
          brandId={brandId}
          fan={{ ...opened, socialUserId: opened.id }}
          onClose={() => setOpened(undefined)}
        />
      )}
    </>
  );
}

/**
 * Used by the network's list of fans too. The pill gets its own value as the sole option, since it
 * is there to be read and not changed.
 */
export function TierBadge({ tier }: { tier: InfluencerTier }) {
  const { t } = useTranslation("socialGraph", { keyPrefix: "influencers.tiers" });
  // Given twice: as a title for the mouse, and within the label for those who can't hover.
  const hint = t(`${tier}.hint`);
  return (
    <span title={hint}>
      <StatusPill
        readOnly
        value={tier}
        options={[{ value: tier, label: t(`${tier}.label`), tone: TIER_TONES[tier] }]}
        ariaLabel={labelled(t(`${tier}.label`), hint)}
      />
    </span>
  );
}
