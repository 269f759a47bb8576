/*
 * Shows the brands a member can browse as a grid of cards, with tabs, a search and paging.
 * usePagedList holds the filters, the search and the page, and asks brandPagesQuery for rows;
 * everything drawn here is read from its result. Choosing a tab or typing a search changes that
 * state, and the new rows come back through LoadState.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { FilterBar } from "@/kit/table/FilterBar";
import { ServerPagination } from "@/kit/table/ServerPagination";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { brandPagesQuery } from "./brand-list";
import { BrandCard } from "./BrandCard";

/**
 * 21 has to stay in this list, as the page opens with that size.
 */
const PAGE_SIZES = [12, 21, 30, 50, 100];

export function BrandsPage() {
  const { t } = useTranslation("brands");
  const brands = usePagedList(brandPagesQuery, { pageSize: 21, filters: { sub_brands: "" } });
  const { search } = brands.filterBar;
  // Two totals are compared: the meta's total counts all the brands, while brands.total counts
  // those that paging can reach. With 1200 and 500, the callout appears and names 500.
  const count = Number(brands.meta?.total ?? brands.total);
  // The search is looked at before the tab, so a fruitless search among sub-brands reads
  // "noMatch". The word is also the stem of two text keys: "noMatch" for the title and
  // "noMatchHint" for the description.
  const none = search.value.trim() ? "noMatch" : brands.filters.sub_brands ? "noSubBrands" : "noBrands";
  // The empty value means no filter; "1" only has to be truthy for brandPagesQuery.
  const tabs = [
    { value: "", label: t("brandsPage.tabAll") },
    { value: "1", label: t("brandsPage.tabSubBrands") },
  ];

  return (
    <DashboardSectionShell
      title={t("pages.breadcrumbBrands")}
      actions={
        <Button as={Link} to="/brands/new" startIcon={<Icon name="plus" />}>
          {t("pages.createBrand")}
        </Button>
      }
    >
      {!brands.isEmpty && (
        <>
          <TabsGroup
            aria-label={t("pages.breadcrumbBrands")}
            tabs={tabs}
            selectedValue={brands.filters.sub_brands}
            onChange={(tab) => brands.setFilters({ sub_brands: tab })}
          />
          <FilterBar
            search={{ ...search, placeholder: count > 1 ? t("brandsPage.searchPlaceholder", { count }) : undefined }}
          />
        </>
      )}
      {count > brands.total && (
        <Callout iconName="info">{t("brandsPage.browseLimitMessage", { count: brands.total })}</Callout>
      )}
      <LoadState
        of={brands}
        loading={<LoadingPanel rows={4} label={t("brandsPage.loadingBrands")} />}
        empty={
          <EmptyState iconName="brands" title={t(`brandsPage.${none}`)} description={t(`brandsPage.${none}Hint`)} />
        }
      >
        {(rows) => (
          <ul
            aria-busy={brands.table.isLoading}
            className="tw:grid tw:gap-4 tw:aria-busy:opacity-60 tw:sm:grid-cols-2 tw:lg:grid-cols-3"
          >
            {rows.map((brand) => (
              <BrandCard key={brand.id} brand={brand} />
            ))}
          </ul>
        )}
      </LoadState>
      <ServerPagination of={brands.table.serverMode} sizes={PAGE_SIZES} />
    </DashboardSectionShell>
  );
}
