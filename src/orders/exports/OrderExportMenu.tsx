/*
 * Offers the ways to take orders or their tickets out of the list: a CSV file, the clipboard, the
 * buyers' dialog, and a ticket file made by the server. The CSV and the copy are built in the
 * browser from rows read through the list, after a question if the list is incomplete. The
 * server's file goes by the filters instead and asks first if a tab or search narrows the list.
 * All questions share one confirm dialog, which has to stay rendered.
 */
import { useMutation, useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { apiClient } from "@/kernel/api/api-client";
import { downloadCsv } from "@/kernel/downloads/csv";
import { saveDownload } from "@/kernel/downloads/save-file";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { whenWanted } from "@/kernel/when-wanted";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { copyFetched, toastCopyFailure } from "@/kit/actions/copy-text";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { Icon } from "@/kit/icons/Icon";
import { completeFilters } from "../list/order-filters";
import type { OrderList } from "../list/useOrderList";
import { buildOrdersCopyText, buildOrdersCsv, toExportFilters } from "./order-exports";

const BuyersExportModal = whenWanted(async () => (await import("./BuyersExportModal")).BuyersExportModal);

export function OrderExportMenu({ list, canExportTickets }: { list: OrderList; canExportTickets: boolean }) {
  const { t } = useTranslation("orders");
  const format = useFormat();
  const event = useOpenEvent();
  const client = useQueryClient();
  const question = useConfirm();
  const [address, setAddress] = useSearchParams();
  // False or null unless the user may export tickets and the address has an "export" parameter, so
  // a link alone does not open the dialog for someone without that right.
  const linkedTaskId = canExportTickets && address.get("export");
  const [showsBuyers, setShowsBuyers] = useState(false);
  const { orders, query } = list;
  const filters = completeFilters(list.filters);
  const label = (name: string) => t(`table.exportActions.${name}`);
  // Wrapped in a mutation for its pending state, which the button shows while the CSV or the copy
  // reads its rows.
  const { mutateAsync: readRows, isPending: isReading } = useMutation({ mutationFn: list.readRows });
  const readItems = async () => (await readRows()).map(({ raw }) => raw);

  const exportFiltered = useWrite({
    // The inventory queries are imported only when an export starts. Both lists come from the
    // cache where it has them; if either can't be read, the export fails before the server is
    // asked for a file.
    async write() {
      const { addOnsQuery, ticketTypesQuery } = await import("@/tickets/inventory-queries");
      const [tickets, addOns] = await Promise.all([
        client.ensureQueryData(ticketTypesQuery(event.id)),
        client.ensureQueryData(addOnsQuery(event.id)),
      ]);
      // Neither the tab nor the search text is passed on here, which is why `exportTickets` asks
      // about them beforehand.
      const params = { filters: JSON.stringify(toExportFilters(filters, { tickets, addOns, orders })) };
      const file = await apiClient.get<Blob>(`event/${event.id}/tickets/export/`, { params, responseType: "blob" });
      saveDownload(file, `tickets_${event.id}.csv`);
    },
    failure: () => t("buyersExport.failed"),
  });

  /** A file of half the orders would look like one of all. */
  const isWanted = async () =>
    query.data?.isComplete ||
    question.confirm({
      title: t("table.exportPartial.title"),
      message: t("table.exportPartial.message", {
        loaded: format.number(orders.length),
        total: format.number(query.data?.total),
      }),
      confirmLabel: t("table.exportPartial.confirm"),
    });

  async function exportTickets() {
    // A search of nothing but spaces counts as none.
    const isNarrowed = !!list.tab || !!list.search.value.trim();
    const request = {
      title: label("exportFiltered"),
      message: t("table.exportFilteredAll"),
      confirmLabel: t("table.export"),
    };
    // With filters alone the export starts at once; otherwise it needs a yes.
    if (!isNarrowed || (await question.confirm(request))) exportFiltered.start();
  }
  // The question comes before the reading, so a no costs no request.
  async function exportCsv() {
    if (await isWanted())
      downloadCsv(buildOrdersCsv(await readItems(), t, format, event.timezone), `orders_${event.id}.csv`);
  }
  async function copyList() {
    if (!(await isWanted())) return;
    const copied = () => notifySuccess(t("detail.copied"));
    // Not awaited here: `copyFetched` gets the promise itself, so copying can begin before the
    // rows arrive. Browsers may refuse a clipboard write that comes too long after the click.
    const text = readItems().then((items) => buildOrdersCopyText(items, t, format, event.timezone));
    // A failed reading rejects the same promise that is being copied, so there is no separate
    // handling for it here.
    await copyFetched(text).then(copied, toastCopyFailure);
  }
  function closeBuyers() {
    setShowsBuyers(false);
    // The parameter alone keeps the dialog open, so it has to go as well: "?a=1&export=7" becomes
    // "?a=1". Replacing the history entry keeps the Back button from opening the dialog again.
    if (linkedTaskId)
      setAddress(
        [...address].filter(([name]) => name !== "export"),
        { replace: true },
      );
  }
  // Covers the filtered export and the reading of rows; the buyers' dialog shows its own progress.
  const isExporting = exportFiltered.isPending || isReading;

  // Entries that don't apply are left as false in the list. The filtered export needs the right to
  // export tickets and at least one complete filter.
  return (
    <>
      <RowMenu
        trigger={
          <Button
            variant="tertiary"
            aria-label={t("table.exportAriaLabel")}
            isLoading={isExporting}
            startIcon={<Icon name="download" />}
            endIcon={<Icon name="caret-down" />}
          >
            {t(isExporting ? "table.exporting" : "table.export")}
          </Button>
        }
        actions={[
          { label: label("exportToCsv"), startIcon: "export2-icon", onClick: () => void exportCsv() },
          canExportTickets && {
            label: label("exportTicketBuyers"),
            startIcon: "export-arrow",
            onClick: () => setShowsBuyers(true),
          },
          canExportTickets &&
            filters.length > 0 && {
              label: label("exportFiltered"),
              startIcon: "filter",
              onClick: () => void exportTickets(),
            },
          { label: label("copyOrderList"), startIcon: "document-copy", onClick: () => void copyList() },
        ]}
      />
      {(showsBuyers || linkedTaskId) && (
        <BuyersExportModal eventId={event.id} linkedTaskId={linkedTaskId || undefined} onClose={closeBuyers} />
      )}
      {question.dialog}
    </>
  );
}
