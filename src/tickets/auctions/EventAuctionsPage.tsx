/*
 * Lists the open event's auctions in a table and opens the dialogs that create, edit, inspect and
 * end them. The page first decides whether the event can have auctions at all; only then does the
 * inner component run the query. One piece of state holds the kind of dialog and the id of its
 * auction, and the auction itself is looked up in the query's data on each render. The columns
 * turn stored amounts and times into what the venue's staff read.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { useNow } from "@/kit/status/useNow";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { openWebAddress, toWebAddress, WEB_PROTOCOLS } from "@/kit/values/web-address";
import { eventAuctionsWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { statusOf, wallClockOf, type EventAuction } from "./auction";
import { auctionsQuery } from "./auction-service";
import { AuctionFormDialog } from "./AuctionFormDialog";
import { BidsDialog } from "./BidsDialog";
import { CompleteAuctionDialog } from "./CompleteAuctionDialog";

/**
 * Needs both the permission and an event address that isn't blank; otherwise the user gets the
 * explanation and no request for auctions is made from here. The `key` remounts the list when the
 * event changes, so a dialog opened for one event can't stay open over another.
 */
export function EventAuctionsPage() {
  const { t } = useTranslation("eventAuctions");
  const event = useOpenEvent();
  const mayAuction = useMay("event.auctions");
  if (mayAuction && (event.slug || event.url_name)?.trim()) return <Auctions key={event.id} />;
  return (
    <DashboardSectionShell title={t("page.title")}>
      <EmptyState iconName="gavel" title={t("permission.title")} description={t("permission.subtitle")} />
    </DashboardSectionShell>
  );
}

/**
 * Holds at most one dialog at a time. A "form" without an id creates an auction, a "form" with one
 * edits it, and the other two kinds need an auction that exists.
 */
function Auctions() {
  const { t } = useTranslation("eventAuctions");
  const auctions = useQuery(auctionsQuery(useOpenEvent().id));
  const columns = useColumns();
  const [dialog, setDialog] = useState<{ kind: "form" | "bids" | "complete"; id?: string }>();
  // Looked up afresh rather than kept in state, so an open dialog receives the new row after a
  // refetch, such as a reserve that a colleague has raised. If the row is gone, the dialog isn't
  // rendered; without the `!dialog.id` test below, that would also keep the form for a new auction
  // shut.
  const auction = auctions.data?.find(({ id }) => id === dialog?.id);
  const close = () => setDialog(undefined);
  // Waits for the data, and stays off while a dialog is open.
  useWalkthrough(eventAuctionsWalkthrough, { enabled: !!auctions.data && !dialog });

  return (
    <DashboardSectionShell
      title={t("page.title")}
      subtitle={t("page.subtitle")}
      actions={
        <Button
          startIcon={<Icon name="plus" />}
          data-walkthrough="event-auctions-new"
          onClick={() => setDialog({ kind: "form" })}
        >
          {t("page.create")}
        </Button>
      }
    >
      <LoadState
        of={auctions}
        failedTitle={t("loadError.title")}
        empty={<EmptyState iconName="gavel" title={t("empty.title")} description={t("empty.body")} />}
      >
        {(rows) => (
          <DataTable
            aria-label={t("page.title")}
            columns={columns}
            data={rows}
            getRowId={({ id }) => id}
            onRowClick={({ id }) => setDialog({ kind: "bids", id })}
            rowMenu={({ id, publicUrl, completedAt }) => [
              { label: t("row.bids"), onClick: () => setDialog({ kind: "bids", id }) },
              !completedAt && { label: t("row.edit"), onClick: () => setDialog({ kind: "form", id }) },
              toWebAddress(publicUrl) && {
                label: t("row.open"),
                // Offered only if `toWebAddress` accepts the address; the protocols are limited
                // again on opening.
                onClick: () => openWebAddress(publicUrl, WEB_PROTOCOLS),
              },
              !completedAt && {
                label: t("row.complete"),
                variant: "danger",
                // Like editing, ending is left out of the menu once `completedAt` is set, while
                // the bids stay readable.
                onClick: () => setDialog({ kind: "complete", id }),
              },
            ]}
          />
        )}
      </LoadState>
      {dialog?.kind === "form" && (auction || !dialog.id) && <AuctionFormDialog auction={auction} onClose={close} />}
      {dialog?.kind === "bids" && auction && <BidsDialog auction={auction} onClose={close} />}
      {dialog?.kind === "complete" && auction && <CompleteAuctionDialog auction={auction} onClose={close} />}
    </DashboardSectionShell>
  );
}

/**
 * A hook, because the columns depend on the language, the event's currency and the present time.
 */
function useColumns(): DataTableColumn<EventAuction>[] {
  const { t } = useTranslation("eventAuctions");
  const format = useFormat();
  // One instant serves all rows, so two auctions with the same end can't show different statuses
  // in one render.
  const now = new Date(useNow(60_000));
  const currency = useOpenEvent().currency?.currency ?? "";
  // Auctions carry major units but `format.money` is given minor ones: 130.5 in GBP becomes 13050
  // and reads £130.50.
  const money = (amount: number | null) => format.money(decimalToMinor(amount, currency), currency);
  return [
    {
      key: "name",
      title: t("columns.name"),
      width: "minmax(180px, 2fr)",
      isMobileSummary: true,
      // `ticketTypes` can name a type more than once, as two items may be of the same type; the
      // set shows each name once.
      render: ({ name, ticketTypes }) => (
        <div className="tw:min-w-0">
          <div className="tw:truncate tw:font-medium tw:text-ink">{name}</div>
          <div className="tw:truncate tw:text-xs tw:text-ink-soft">
            {format.and([...new Set(ticketTypes.map((type) => type.name))])}
          </div>
        </div>
      ),
    },
    {
      key: "endDate",
      title: t("columns.ends"),
      width: "minmax(180px, 1fr)",
      // The end may come with an offset of its own, so it is first put on the clocks of the
      // auction's zone.
      render: ({ endDate, timezone }) => format.venueTime(wallClockOf(endDate, timezone)),
    },
    {
      key: "status",
      title: t("columns.status"),
      isMobileSummary: true,
      // Both calls get the same `now`, so the badge's colour and its text agree.
      render: (auction) => (
        <StatusBadge
          status={statusOf(auction, now)}
          exceptions={{ ended: "pending" }}
          text={t(`statuses.${statusOf(auction, now)}`)}
        />
      ),
    },
    { key: "numItems", title: t("columns.items"), align: "right", width: "72px" },
    { key: "bidCount", title: t("bids.title"), align: "right", width: "72px" },
    {
      key: "minimumBid",
      title: t("columns.minimumBid"),
      align: "right",
      render: ({ minimumBid }) => money(minimumBid),
    },
    {
      key: "highestBid",
      title: t("columns.highestBid"),
      align: "right",
      render: ({ highestBid }) => money(highestBid),
    },
  ];
}
