/*
 * Lists an event's tickets page by page, with search, sorting, copying, QR codes and a way to take
 * a scan back. Search text and sort make up the query, whose latest good result is held in state
 * and feeds the table, so that a failed reading does not empty it. Copying reads through the same
 * query source and therefore follows the search and sort on screen. Taking a scan back goes
 * through a confirmation, then a comparison with the current ticket, and only then the request.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { readPages, wholeQuery } from "@/kernel/cache/queries";
import { refresh } from "@/kernel/cache/refresh";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { useInnerPages } from "@/kernel/lists/useInnerPages";
import { Badge } from "@/kit/badges/Badge";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { QrCode } from "@/kit/display/QrCode";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn, TableSort } from "@/kit/table/column";
import { toTabbedText } from "@/kit/table/copied-text";
import { CopyTableButton } from "@/kit/table/CopyTableButton";
import { statusWordOf, wallTimeOf } from "./check-in-figures";
import { checkInPath, checkInTicketsQuery, unscanTicket, type CheckInTicket } from "./check-in-service";
import { FigureTable } from "./figure-tables";

/**
 * The first size is the one the list opens with.
 */
const PAGE_SIZES = [10, 20, 50] as const;
/**
 * Bounds what one copy reads. The copy button is told of the limit only when it bites: 1,200
 * tickets pass 1000 as partCount, exactly 1000 pass nothing.
 */
const MOST_COPIED = 1000;

export function CheckInTicketsList({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const [search, setSearch] = useState("");
  const [sort, setSort] = useState<TableSort>({ key: "order_id", direction: "desc" });
  // The ticket whose QR code is open in the dialog; undefined means closed.
  const [shown, setShown] = useState<CheckInTicket>();
  // Trimmed before the delay, so a space typed at either end starts no new search.
  const settled = useDebouncedValue(search.trim(), 500);
  const source = checkInTicketsQuery(eventId, settled, sort);
  const { query, page, pageSize, ...pages } = useInnerPages(source, PAGE_SIZES[0]);
  // A failed load leaves the last rows in place.
  const [{ data, count }, setLast] = useState({ data: query.data, count: pages.count });
  // Setting state during render makes React render again at once, and the comparison ends that
  // after one round. The count is stored together with its rows, so the pager's total belongs to
  // the rows shown.
  if (query.data && query.data !== data) setLast({ data: query.data, count: pages.count });
  const unscan = useWrite({
    // The ticket is looked up by its order, but only the entry with the same hash is compared, by
    // status and check-in time. Changes to other tickets of the order do not matter, while a
    // ticket that is gone yields an empty list and so differs.
    async write(ticket: CheckInTicket, attempt) {
      // A colleague may have taken this scan back, and the ticket has let its holder in since.
      await checkUnchanged(wholeQuery(checkInTicketsQuery(eventId, ticket.orderId, sort)), [ticket], (tickets) =>
        tickets.flatMap((one) => (one.ticketHash === ticket.ticketHash ? [one.status, one.checkedInAt] : [])),
      );
      // A refusal mostly means that the ticket has changed meanwhile: the figures are read again either way.
      await unscanTicket(eventId, ticket.ticketHash, attempt).catch((failure: unknown) => {
        // Not awaited, so the failure is passed on without waiting for the figures. It has to be
        // thrown again, or useWrite would take the refusal for a success.
        void refresh({ path: checkInPath(eventId) });
        throw failure;
      });
    },
    refreshes: { eventId },
    success: t("checkin.unscanned"),
    confirm: {
      title: t("checkin.unscanTicket"),
      message: t("checkin.unscanTicketConfirm"),
      confirmLabel: t("checkin.unscan"),
      tone: "danger",
    },
  });

  // Compares the normalised word, so "Checked In" and "checked-in" both count. It decides the
  // badge's colour and whether the menu offers to take the scan back.
  const isIn = (ticket: CheckInTicket) => statusWordOf(ticket.status) === "checked_in";
  // "Checked In" looks up checkin.status.checked_in. A status without a translation appears as it
  // was written, and an empty one looks up not_yet.
  const statusLabel = ({ status }: CheckInTicket) =>
    t(`checkin.status.${statusWordOf(status)}`, { defaultValue: status || t("checkin.notYet") });
  // Stays empty for a ticket without a check-in time: the table then puts a dash, the copied text
  // a blank cell.
  const timeLabel = ({ checkedInAt }: CheckInTicket) => checkedInAt && format.venueTime(wallTimeOf(checkedInAt));
  const credentialLabel = (ticket: CheckInTicket) => ticket.credentialId || t("checkin.notLinked");
  // Title and cell stand in pairs, so the copied heading cannot drift from its column. The list is
  // separate from the table's columns because the ticket ID and the email have no column of their
  // own there.
  const copied: [title: string, cell: (ticket: CheckInTicket) => string][] = [
    [t("checkin.ticketId"), (ticket) => ticket.qrData],
    [t("checkin.orderId"), (ticket) => ticket.orderId],
    [t("checkin.ticketHolder"), (ticket) => ticket.ticketHolder],
    [t("common:email"), (ticket) => ticket.email],
    [t("checkin.ticketType"), (ticket) => ticket.ticketType],
    [t("common:status"), statusLabel],
    [t("checkin.checkedInAt"), timeLabel],
    [t("checkin.checkedInBy"), (ticket) => ticket.checkedInBy],
    [t("checkin.credentialId"), credentialLabel],
  ];
  async function buildClipboardText() {
    // Nothing aborts this signal, so the copy does not stop when the search changes; it goes on
    // with the source it began with.
    const tickets = await readPages(source, new AbortController().signal, MOST_COPIED);
    const rows = tickets.map((ticket) => copied.map(([, cell]) => cell(ticket)));
    return toTabbedText([copied.map(([title]) => title), ...rows]).slice(0, -1);
  }

  // A missing first line becomes a dash, a missing second one stays blank.
  const twoLines = (first: string, second: string) => (
    <div className="tw:min-w-0 tw:*:truncate">
      <div>{first || "—"}</div>
      <div className="tw:text-xs tw:text-ink-soft">{second}</div>
    </div>
  );
  // Every column is made sortable below, and its key travels through the sort state into
  // checkInTicketsQuery. Renaming a key therefore changes what is asked for, and the initial sort
  // names one of these keys too.
  const columns: DataTableColumn<CheckInTicket>[] = [
    {
      key: "ticket_holder",
      title: t("checkin.ticketHolder"),
      width: "minmax(170px, 2fr)",
      render: (ticket) => twoLines(ticket.ticketHolder, ticket.email),
    },
    { key: "order_id", title: t("checkin.orderId"), width: "90px", render: (ticket) => ticket.orderId },
    {
      key: "ticket_type",
      title: t("checkin.ticketType"),
      width: "minmax(120px, 1.3fr)",
      render: (ticket) => ticket.ticketType,
    },
    {
      key: "status",
      title: t("common:status"),
      width: "100px",
      isMobileSummary: true,
      render: (ticket) => <Badge text={statusLabel(ticket)} variant={isIn(ticket) ? "success" : "silver"} />,
    },
    {
      key: "checked_in_at",
      title: t("checkin.checkedInAt"),
      width: "160px",
      render: (ticket) => timeLabel(ticket) || "—",
    },
    {
      key: "checked_in_by",
      title: t("checkin.checkedInBy"),
      width: "minmax(110px, 1fr)",
      render: (ticket) => ticket.checkedInBy || "—",
    },
    { key: "credential_id", title: t("checkin.credentialId"), width: "105px", render: credentialLabel },
  ];

  // LoadState gets the held rows in place of the query's own data, and the warning appears only
  // when there are such rows to stand beneath it. The table counts as loading while it has
  // placeholder rows, or while an empty result from before this mount is being read again.
  return (
    <>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <SearchInput
          value={search}
          onChange={setSearch}
          placeholder={t("checkin.searchTickets")}
          className="tw:mr-auto tw:w-full tw:md:w-64"
        />
        <CopyTableButton
          getText={buildClipboardText}
          partCount={count > MOST_COPIED ? MOST_COPIED : undefined}
          disabled={!data}
        />
      </div>
      {query.isError && data && (
        <Callout role="alert" iconName="warning">
          {t("checkin.refreshFailed")}
        </Callout>
      )}
      <LoadState of={{ ...query, data }}>
        {({ rows }) => (
          <FigureTable<CheckInTicket>
            aria-label={t("checkin.individualTickets")}
            enableCopyTable={false}
            isPaginationEnabled
            pageSizeOptions={PAGE_SIZES}
            serverMode={{
              page,
              pageSize,
              total: count,
              onPageChange: pages.setPage,
              onPageSizeChange: (size) => pages.changePageSize(Number(size)),
            }}
            data={rows}
            isLoading={query.isPlaceholderData || (!rows.length && query.isFetching && !query.isFetchedAfterMount)}
            getRowId={(ticket, index) => ticket.ticketHash || index}
            columns={columns.map((column) => ({ ...column, sortable: true }))}
            initialSort={sort}
            onSortStateChange={setSort}
            emptyViewProps={{ emptyDataTitle: t("checkin.noTickets") }}
            rowMenu={(ticket) => [
              ticket.qrData && { label: t("checkin.ticketQrCode"), onClick: () => setShown(ticket) },
              isIn(ticket) &&
                ticket.ticketHash && {
                  label: t("checkin.unscan"),
                  variant: "danger",
                  // Offered only for a ticket that is in and has a hash, since the hash is what
                  // the request names it by. The confirmation appears through unscan.dialog, which
                  // must stay rendered at the end.
                  onClick: () => unscan.start(ticket),
                },
            ]}
            getExpandedContent={(ticket) => (ticket.qrData ? <TicketCode ticket={ticket} size={120} /> : null)}
          />
        )}
      </LoadState>
      {shown && (
        <BaseModal isOpen size="sm" title={t("checkin.ticketQrCode")} onClose={() => setShown(undefined)}>
          <TicketCode ticket={shown} size={240} />
        </BaseModal>
      )}
      {unscan.dialog}
    </>
  );
}

/**
 * Serves both the expanded row and the larger dialog. Both are reached only for tickets with
 * qrData, so the code has something to encode.
 */
function TicketCode({ ticket, size }: { ticket: CheckInTicket; size: number }) {
  const { t } = useTranslation("events", { keyPrefix: "checkin" });
  return (
    <div className="tw:flex tw:flex-col tw:items-center tw:gap-1 tw:text-center">
      <QrCode value={ticket.qrData} size={size} ariaLabel={t("ticketQrCode")} />
      <span className="tw:font-medium">{ticket.ticketHolder}</span>
      <span className="tw:text-xs tw:wrap-anywhere tw:text-ink-soft">
        {t("ticketId")} {ticket.qrData}
      </span>
    </div>
  );
}
