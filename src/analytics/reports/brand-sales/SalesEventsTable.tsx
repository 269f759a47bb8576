/*
 * Shows one page of the report's events, with search, sorting and paging all driven by the
 * address. The table keeps to server mode: a changed sort, page or size goes out through change,
 * and the rows to show come in with the report.
 */
import { useTranslation } from "react-i18next";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { Card } from "@/kit/layout/Card";
import { DataTable } from "@/kit/table/DataTable";
import { brandSalesWalkthrough } from "@/kit/walkthrough/definitions/analytics";
import type { useListAddress } from "@/kernel/lists/useListAddress";
import { PAGE_SIZE, type SalesSummary } from "./sales-summary";
import { useEventColumns } from "./useEventColumns";

interface SalesEventsTableProps {
  report: SalesSummary;
  /**
   * Of the request only pageSize and sort are required, so a caller may pass an address whose
   * request has a different shape otherwise.
   */
  address: Omit<ReturnType<typeof useListAddress>, "request"> & {
    request: Pick<ReturnType<typeof useListAddress>["request"], "pageSize" | "sort">;
  };
  isLoading: boolean;
}

export function SalesEventsTable({ report, address, isLoading }: SalesEventsTableProps) {
  const { t } = useTranslation("brandSales");
  const { page, request, change, controls } = address;
  const { rows, pagination } = report.events;
  // Without a total from the server, the rows at hand are counted. On page 1 a total of 25 hides
  // the paging and 26 shows it; past page 1 it stays, so that somebody on page 2 of a list that
  // shrank to 10 can go back.
  const total = pagination.total ?? rows.length;
  return (
    <Card
      title={t("table.title")}
      data-walkthrough={brandSalesWalkthrough.anchors.events}
      rightAction={
        <SearchInput {...controls.filterBar.search} placeholder={t("filter.search")} aria-label={t("filter.search")} />
      }
    >
      <DataTable
        aria-label={t("table.title")}
        columns={useEventColumns(report)}
        data={rows}
        getRowId={({ eventId }) => eventId}
        isLoading={isLoading}
        initialSort={request.sort}
        onSortStateChange={({ key, direction }) => change({ sort: key, direction })}
        isPaginationEnabled={total > PAGE_SIZE || page > 1}
        pageSizeOptions={[PAGE_SIZE, 50, 100]}
        serverMode={{
          page,
          pageSize: request.pageSize,
          total,
          // The address holds text, so page 3 is passed on as "3".
          onPageChange: (next) => change({ page: String(next) }),
          onPageSizeChange: (size) => change({ size: String(size) }),
        }}
      />
    </Card>
  );
}
