/*
 * Shows how the open tour sells, first per day and then per ticket type in a searchable, paged
 * table. Both parts get the tour's id and fetch their own figures. The page adds one currency,
 * taken from the tour's events, for them to fall back on.
 */
import { useTranslation } from "react-i18next";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { DailySales } from "./DailySales";
import { ticketTypeSalesQuery, type TicketTypeSales } from "./tour-performance";
import { useOpenTour, useTourEvents } from "./tour-service";

export function TourPerformance() {
  const { t } = useTranslation("events", { keyPrefix: "tours" });
  const tour = useOpenTour();
  const { added: events } = useTourEvents(tour.events);
  // The currency of the first event in the list, even if others differ; it is empty as long as
  // there are no events to take it from.
  const usualCurrency = events.at(0)?.currency?.currency ?? "";
  return (
    <DashboardSectionShell title={t("performance")}>
      <DailySales tourId={tour.id} events={events} usualCurrency={usualCurrency} />
      <SalesByTicketType tourId={tour.id} usualCurrency={usualCurrency} />
    </DashboardSectionShell>
  );
}

function SalesByTicketType({ tourId, usualCurrency }: { tourId: string; usualCurrency: string }) {
  const { t } = useTranslation("events");
  // Holds search, sort and paging for the table, which takes them over through `sales.table` and
  // `sales.filterBar` below. It starts with the earliest event.
  const sales = usePagedList(ticketTypeSalesQuery(tourId), {
    pageSize: 100,
    sort: { key: "eventDate", direction: "asc" },
  });

  const format = useFormat();
  const column = useColumn<TicketTypeSales>(usualCurrency);
  // Turns decimal prices into minor units by the row's own currency, because the number of
  // decimals depends on it: 12.50 in EUR becomes 1250, whereas 1250 in JPY stays 1250. A row
  // without a currency uses the tour's usual one.
  const money = (key: "ticketFaceValue" | "ticketPrice", title: string) =>
    column.money(key, title, { value: (row) => decimalToMinor(row[key], row.currency || usualCurrency) });
  // Used for the cell as well as the copied value, so a copied table also says online where the
  // venue is lacking.
  const venueOf = ({ venue }: TicketTypeSales) => venue || t("tours.online");
  const columns: DataTableColumn<TicketTypeSales>[] = [
    { key: "eventName", title: t("tours.event"), width: "minmax(128px, 2fr)", sortable: true },
    column.venueTime("eventDate", t("common:startDate"), { width: "minmax(108px, 1fr)" }),
    {
      key: "venue",
      title: t("common:venue"),
      width: "minmax(96px, 1fr)",
      sortable: true,
      render: venueOf,
      copyValueNormalizer: venueOf,
    },
    { key: "ticketName", title: t("tours.ticketType"), width: "minmax(112px, 1.5fr)", sortable: true },
    money("ticketFaceValue", t("tours.faceValue")),
    money("ticketPrice", t("tours.priceInclFees")),
    column.count("ticketsSold", t("tours.numberOfTicketsSold")),
    column.count("maxInventory", t("tours.allocatedMaxInventory")),
    column.percent("percentageSold", t("tours.percentageSold"), {
      // Fixes two decimals, so 45.5 gets a second one and the column lines up. The value is
      // already a percentage and isn't multiplied by 100.
      render: ({ percentageSold }) =>
        `${format.number(percentageSold, { minimumFractionDigits: 2, maximumFractionDigits: 2 })} %`,
    }),
  ];

  const title = t("tours.salesByTicketType");
  // The search field sits in the table's title, inside `LoadState`, so whatever makes `isEmpty`
  // true takes the field off the screen together with the table.
  return (
    <Card title={title}>
      <LoadState of={sales} isEmpty={() => sales.isEmpty} empty={<EmptyState title={t("tours.noTicketTypes")} />}>
        {() => (
          <DataTable
            {...sales.table}
            aria-label={title}
            title={
              <div className="tw:font-normal">
                <FilterBar search={{ ...sales.filterBar.search, placeholder: t("tours.searchTicketTypes") }} />
              </div>
            }
            columns={columns}
            isMobileView={false}
            enableCopyTable
          />
        )}
      </LoadState>
    </Card>
  );
}
