import { useTranslation } from "react-i18next";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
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
  const format = useFormat();
  const sales = usePagedList(ticketTypeSalesQuery(tourId), {
    pageSize: 100,
    sort: { key: "eventDate", direction: "asc" },
  });

  const column = (key: string, title: string, width: string, render: (row: TicketTypeSales) => string) =>
    ({
      key,
      title,
      width,
      render,
      copyValueNormalizer: render,
      sortable: true,
    }) satisfies DataTableColumn<TicketTypeSales>;
  const figure = (key: string, title: string, render: (row: TicketTypeSales) => string) =>
    ({ ...column(key, title, "minmax(92px, 1fr)", render), align: "right" }) as const;
  function money(amount: number | null, row: TicketTypeSales) {
    const currency = row.currency || usualCurrency;
    return format.money(decimalToMinor(amount, currency), currency);
  }
  const twoDecimals = { minimumFractionDigits: 2, maximumFractionDigits: 2 };

  const columns = [
    column("eventName", t("tours.event"), "minmax(128px, 2fr)", (row) => row.eventName),
    column("eventDate", t("common:startDate"), "minmax(108px, 1fr)", (row) => format.venueTime(row.eventDate)),
    column("venue", t("common:venue"), "minmax(96px, 1fr)", (row) => row.venue || t("tours.online")),
    column("ticketName", t("tours.ticketType"), "minmax(112px, 1.5fr)", (row) => row.ticketName),
    figure("ticketFaceValue", t("tours.faceValue"), (row) => money(row.ticketFaceValue, row)),
    figure("ticketPrice", t("tours.priceInclFees"), (row) => money(row.ticketPrice, row)),
    figure("ticketsSold", t("tours.numberOfTicketsSold"), (row) => format.number(row.ticketsSold)),
    figure("maxInventory", t("tours.allocatedMaxInventory"), (row) => format.number(row.maxInventory)),
    figure("percentageSold", t("tours.percentageSold"), (row) => `${format.number(row.percentageSold, twoDecimals)} %`),
  ];

  const title = t("tours.salesByTicketType");
  return (
    <Card title={title}>
      <LoadState of={sales} isEmpty={() => sales.isEmpty} empty={<EmptyState title={t("tours.noTicketTypes")} />}>
        {() => (
          <DataTable
            {...sales.table}
            aria-label={title}
            variant="embedded"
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
