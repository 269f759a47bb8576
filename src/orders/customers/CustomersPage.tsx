/*
 * Shows a brand's customers as a paged table with audience tabs, a search, a currency choice and
 * an export. The list's state lives in the paged list hook, and the tabs, filter bar and table all
 * work on it. The currencies in the list's metadata decide which one is displayed, and that goes
 * to both the columns and the overlay for a single customer. The export runs as a queued task
 * beside the list.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { readList } from "@/kernel/api/loose-values";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { ExportBanner, ExportButton } from "@/kernel/downloads/ExportBanner";
import { useQueuedExport } from "@/kernel/downloads/useQueuedExport";
import { currencySymbol } from "@/kernel/format/currencies";
import { useFormat } from "@/kernel/format/useFormat";
import type { ListOptions } from "@/kernel/lists/useListAddress";
import { prefetchFirstPage, usePagedList } from "@/kernel/lists/usePagedList";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { CurrencySelector } from "@/kit/select/CurrencySelector";
import { LoadState } from "@/kit/status/LoadState";
import { Spinner } from "@/kit/status/Spinner";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { orderCurrencyOf, pickDisplayCurrency } from "./brand-customer";
import {
  BRAND_CUSTOMERS_EXPORT_TASK_TYPE,
  BRAND_CUSTOMERS_PAGE_SIZE,
  BRAND_CUSTOMERS_STALE_TIME,
  brandCustomersQuery,
  normalizeCustomerSearch,
  startCustomersExport,
} from "../brand-customers.service";
import { useBrandCustomerOverlay } from "../useBrandCustomerOverlay";
import { buildCustomerColumns } from "./customer-columns";

/**
 * Each value is both the filter sent and the end of a translation key, so a new one needs a text
 * under "audience" too.
 */
const AUDIENCES = ["all", "customers", "subscribers"];
/**
 * Shared by the prefetch and the page. If the two differed, the prefetched first page would not be
 * the one the page asks for.
 */
const AT_FIRST: ListOptions<"audience"> = {
  filters: { audience: "all" },
  sort: { key: "revenueImpact", direction: "desc" },
  pageSize: BRAND_CUSTOMERS_PAGE_SIZE,
};

export const prefetchCustomers = (brandId: string) => prefetchFirstPage(brandCustomersQuery(brandId), AT_FIRST);

export function CustomersPage() {
  const { t } = useTranslation("customers");
  const format = useFormat();
  const brand = useOpenBrand();
  const customers = usePagedList(brandCustomersQuery(brand.id), {
    ...AT_FIRST,
    staleTime: BRAND_CUSTOMERS_STALE_TIME,
    normalizeSearch: normalizeCustomerSearch,
    // Asks again every 3 seconds while the metadata says the summary is being refreshed; false
    // ends the polling.
    refetchInterval: (meta) => !!meta.summaryRefreshing && 3000,
  });
  // The export is started with the brand alone, so neither the search nor the audience tab narrows
  // it. Tasks are matched by type, which tells this export from other queued ones.
  const file = useQueuedExport({
    key: ["brand-customers-export", brand.id],
    start: () => startCustomersExport(brand.id),
    matches: (task) => task.type === BRAND_CUSTOMERS_EXPORT_TASK_TYPE,
  });

  // Stays undefined until the user picks a currency; until then the brand's currency is the
  // preferred one.
  const [chosen, setChosen] = useState<string>();
  // Entries are reduced to upper-case codes before duplicates are removed, so { currency: "usd" }
  // and { currency: "USD" } give one choice. Entries without a code drop out.
  const currencies = [...new Set(readList(customers.meta?.currencies).map(orderCurrencyOf))].filter(Boolean);
  // The preference holds only if the list has that currency: with EUR and GBP listed and USD
  // preferred, EUR is shown.
  const currency = pickDisplayCurrency(currencies, chosen ?? brand.currency);
  const { open, overlay } = useBrandCustomerOverlay({
    brandId: brand.id,
    currency,
    customerIds: customers.data?.map(({ id }) => id),
  });

  const { audience } = customers.filters;
  const isSubscribers = audience === "subscribers";
  const { search } = customers.filterBar;
  // Tests the normalised search, so input that normalises to nothing gets the text for an empty
  // list and not the one for a search without matches. With a real search the audience makes no
  // difference.
  const emptyView = normalizeCustomerSearch(search.value)
    ? { emptyDataTitle: t("table.emptyTitle"), emptyDataText: t("table.emptyText") }
    : isSubscribers
      ? { emptyDataTitle: t("table.emptySubscribersTitle"), emptyDataText: t("table.emptySubscribersText") }
      : { emptyDataTitle: t("table.emptyTitle"), emptyDataText: t("table.emptyCustomersText") };
  // The raw count selects the plural form, while the replace option puts the formatted number into
  // the text, so 1234 can read "1,234". Without a known total there is no count, though the
  // refresh spinner may still show.
  const countLine = (
    <span className="tw:inline-flex tw:items-center tw:gap-2">
      {customers.table.isLoading
        ? t("loadingCustomers")
        : customers.isCounted &&
          t(isSubscribers ? "table.subscriberCount" : "table.customerCount", {
            count: customers.total,
            replace: { count: format.number(customers.total) },
          })}
      {!!customers.meta?.summaryRefreshing && <Spinner label={t("table.summaryRefreshingAria")} />}
    </span>
  );

  // The currency selector appears only if there is more than one currency to choose from.
  return (
    <DashboardSectionShell
      title={t("heading")}
      actions={<ExportButton of={file}>{t(file.isRunning ? "table.exporting" : "table.exportAriaLabel")}</ExportButton>}
    >
      <ExportBanner of={file} texts="customers:export" />
      {file.taskId && <p className="tw:text-ink-soft">{t("export.everyone")}</p>}
      <TabsGroup
        aria-label={t("audience.label")}
        tabs={AUDIENCES.map((value) => ({ value, label: t(`audience.${value}`) }))}
        selectedValue={audience}
        onChange={(value) => customers.setFilters({ audience: value })}
      />
      <FilterBar
        search={{ ...search, placeholder: t("table.searchPlaceholder") }}
        end={
          currencies.length > 1 && (
            <CurrencySelector
              showCurrencySelector
              currencyOptions={currencies.map((code) => ({
                currency: code,
                symbol: currencySymbol(code, format.locale),
              }))}
              value={{ currency }}
              onChange={(option) => setChosen(option.currency)}
            />
          )
        }
      />
      <LoadState of={customers} failedTitle={t("loadError")}>
        {() => (
          <DataTable
            {...customers.table}
            aria-label={t("heading")}
            title={countLine}
            enableCopyTable
            isSortableOnMobile
            pageSizeOptions={[BRAND_CUSTOMERS_PAGE_SIZE, 50, 100]}
            columns={buildCustomerColumns({ currency, t, format, open })}
            onRowClick={open}
            emptyViewProps={emptyView}
          />
        )}
      </LoadState>
      {overlay}
    </DashboardSectionShell>
  );
}
