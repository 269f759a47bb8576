/*
 * Shows the open brand's Meta ads in a table, newest first, with a link to the page that creates
 * one. The query's state goes to LoadState, which picks the loading panel, the empty state or the
 * table. The query uses the path that the form for a new ad refreshes after publishing, so a new
 * ad turns up here.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { metaAdsQuery, OBJECTIVES, type MetaAd } from "./meta-ad";

export function AdsPage() {
  const { t } = useTranslation("marketing", { keyPrefix: "ads" });
  const format = useFormat();
  const brand = useOpenBrand();
  const ads = useQuery(metaAdsQuery(brand.id));
  // Names get twice the share of spare width that dates and amounts get, 2fr against 1fr, and keep
  // at least 150px against 120px.
  const wide = { width: "minmax(150px, 2fr)", sortable: true };
  const narrow = { width: "minmax(120px, 1fr)", sortable: true };
  // Each key names the field of MetaAd that the column stands for; render only changes how its
  // value looks.
  const columns: DataTableColumn<MetaAd>[] = [
    { ...wide, key: "name", title: t("adName") },
    { ...wide, key: "campaignName", title: t("campaign") },
    { ...wide, key: "accountName", title: t("account") },
    { ...narrow, key: "createdAt", title: t("created"), render: ({ createdAt }) => format.day(createdAt) },
    { ...narrow, key: "stopTime", title: t("stopTime"), render: ({ stopTime }) => format.day(stopTime) },
    {
      ...narrow,
      key: "objective",
      title: t("objective"),
      // The objective is free text from the server. LINK_CLICKS gets its translated label, while a
      // value that OBJECTIVES doesn't list is shown as it came instead of leaving the cell blank.
      render: ({ objective }) => (OBJECTIVES[objective] ? t(OBJECTIVES[objective]) : objective),
    },
    {
      ...narrow,
      key: "dailyBudget",
      title: t("dailyBudget"),
      align: "right",
      isMobileSummary: true,
      // Every row brings its own currency, since ads from different accounts may be listed
      // together.
      render: ({ dailyBudget, currency }) => format.money(dailyBudget, currency),
    },
  ];
  return (
    <DashboardSectionShell
      title={t("facebookAdvertisements")}
      subtitle={t("changedOnMeta")}
      actions={
        <Button as={Link} to={`/brand/${brand.id}/meta-ads/new`} startIcon={<Icon name="plus" />}>
          {t("createAd")}
        </Button>
      }
    >
      <LoadState
        of={ads}
        loading={<LoadingPanel rows={4} title={t("loadingAds")} />}
        empty={<EmptyState iconName="promotions" title={t("none")} description={t("noneHint")} />}
      >
        {(rows) => (
          <DataTable
            aria-label={t("facebookAdvertisements")}
            columns={columns}
            data={rows}
            getRowId={({ id }) => id}
            initialSort={{ key: "createdAt", direction: "desc" }}
            isSearchable
            searchColumnKeys={["name", "campaignName"]}
          />
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}
