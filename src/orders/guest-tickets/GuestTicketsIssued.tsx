/*
 * Lists the guest tickets already issued for an event as a searchable, sortable, paged table with
 * the number of matching tickets above it. One paged list feeds the search field, the count, the
 * loading state and the table, so they speak of the same result. Clicking a row puts its id into
 * the opened "order" state, which shows that order in a panel until it is closed.
 */
import { useTranslation } from "react-i18next";
import { toFiniteNumber } from "@/kernel/api/loose-values";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { useOpened } from "@/kernel/lists/useOpened";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useMay } from "@/kernel/roles/useMay";
import { whenWanted } from "@/kernel/when-wanted";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { PersonCell } from "@/kit/table/PersonCell";
import { labelBefore } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { issuedGuestTicketsQuery, type IssuedGuestTicket } from "./guest-ticket-service";

/**
 * Loaded through a dynamic import, which keeps the panel's code out of this module.
 */
const OrderPanel = whenWanted(async () => (await import("../detail/OrderPanel")).OrderPanel);

export function GuestTicketsIssued({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const { timezone: timeZone } = useOpenEvent();
  const [openId, setOpenId] = useOpened<string>("order");
  // Without this right the rows get no click handler at all.
  const maySeeOrders = useMay("event.orders");
  // Starts with the latest issued on top.
  const issued = usePagedList(issuedGuestTicketsQuery(eventId), { sort: { key: "issuedAt", direction: "desc" } });
  // Counts tickets, not rows: it comes from the list's meta, since one row can stand for several
  // tickets and the table holds a page at a time. The meta may still be missing, hence the
  // optional access.
  const ticketCount = toFiniteNumber(issued.meta?.tickets);

  const columns: DataTableColumn<IssuedGuestTicket>[] = [
    {
      key: "name",
      title: t("common:name"),
      width: "minmax(220px, 2fr)",
      sortable: true,
      // Tags come first, then the notes, and empty ones drop out before joining. Tags "VIP" and
      // "Press" with the note "Table 4" read "VIP · Press · Table 4"; without a note no separator
      // is left hanging.
      render: ({ name, email, tags, notes }) => (
        <PersonCell variant="condensed" name={name} email={email} note={[...tags, notes].filter(Boolean).join(" · ")} />
      ),
    },
    {
      key: "ticketType",
      title: t("guestTickets.columnTypeOfTicket"),
      width: "minmax(150px, 1.3fr)",
      sortable: true,
      isMobileSummary: true,
      // On mobile the quantity joins the type, as in "2 × Standard".
      renderMobile: ({ quantity, ticketType }) => `${format.number(quantity)} × ${ticketType}`,
    },
    { key: "quantity", title: t("guestTickets.columnNumberOfTickets"), width: "160px", align: "right", sortable: true },
    { key: "addOns", title: t("guestTickets.columnAddOns"), render: ({ addOns }) => addOns.join(comma()) || "—" },
    {
      key: "issuedAt",
      title: t("guestTickets.columnIssuedOn"),
      width: "170px",
      sortable: true,
      // Shown in the event's time zone, so that colleagues elsewhere read the same time.
      render: ({ issuedAt }) => format.moment(issuedAt, { timeZone }),
    },
    { key: "issuedBy", title: t("guestTickets.columnIssuedBy"), width: "minmax(130px, 1fr)", sortable: true },
  ];

  // Two kinds of empty are told apart. With issued.isEmpty the search bar goes and the empty state
  // explains the page; a table without rows otherwise says that the search found nothing, and
  // keeps the bar so that the search can be changed. The row's id doubles as the order id of the
  // panel.
  return (
    <>
      {!issued.isEmpty && (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2 tw:max-md:*:w-full">
          <FilterBar search={{ ...issued.filterBar.search, placeholder: t("guestTickets.searchPlaceholder") }} />
          <p className="tw:text-sm tw:text-ink-soft">
            {labelBefore(t("guestTickets.matchingTicketsCount"))}
            <strong className="tw:text-ink">{issued.table.isLoading ? "—" : format.number(ticketCount)}</strong>
          </p>
        </div>
      )}
      <LoadState
        of={issued}
        isEmpty={() => issued.isEmpty}
        empty={
          <EmptyState
            iconName="guest-tickets"
            title={t("guestTickets.emptyTitle")}
            description={t("guestTickets.emptyMessage")}
          />
        }
      >
        {() => (
          <DataTable
            {...issued.table}
            aria-label={t("guestTickets.title")}
            columns={columns}
            emptyViewProps={{ emptyDataTitle: t("common:noSearchResults") }}
            onRowClick={maySeeOrders ? ({ id }) => setOpenId(id) : undefined}
          />
        )}
      </LoadState>
      {openId && <OrderPanel eventId={eventId} orderId={openId} onClose={() => setOpenId(undefined)} />}
    </>
  );
}
