/*
 * Shows the bids of one auction page by page, with a menu on each row to open the customer, copy
 * the email or cancel the bid. Cancelling takes two steps: the menu puts the bid into `toCancel`,
 * which opens a second dialog, and only its confirmation sends the request. A successful cancel
 * refreshes what is loaded under the event's auctions path. The customer view is an overlay of its
 * own, rendered beside both dialogs.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { copyAndTell } from "@/kit/actions/copy-text";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { PersonCell } from "@/kit/table/PersonCell";
import { labelled } from "@/kit/values/labelled";
import { eventAuctionsBidsWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useBrandCustomerOverlay } from "@/orders/useBrandCustomerOverlay";
import type { AuctionBid, EventAuction } from "./auction";
import { auctionsPath, bidsQuery, cancelBid } from "./auction-service";

export function BidsDialog({ auction, onClose }: { auction: EventAuction; onClose: () => void }) {
  const { t } = useTranslation("eventAuctions");
  const format = useFormat();
  const event = useOpenEvent();
  const currency = event.currency?.currency ?? "";
  // The prefix keeps this list's paging state apart from that of other lists; `close` clears it
  // again.
  const bids = usePagedList(bidsQuery(event.id, auction.id), { prefix: "bids" });
  // Decides through `canOpen` whether the row menu offers the customer at all, and draws the
  // customer over this dialog.
  const customer = useBrandCustomerOverlay({
    brandId: event.owner.id,
    hasBrandCrmAccess: !!event.self?.hasBrandCrmAccess,
    currency,
    primaryEventId: event.id,
  });
  // Holds the whole bid, not just its id, because the question repeats the bidder's name and the
  // amount.
  const [toCancel, setToCancel] = useState<AuctionBid>();
  const cancel = useWrite({
    // The path refreshed below is the one for the event's auctions, so the list behind this dialog
    // is brought up to date as well.
    write: (bidId: string, attempt) => cancelBid(event.id, auction.id, bidId, attempt),
    refreshes: { path: auctionsPath(event.id) },
    success: t("cancel.toast"),
    failure: t("form.errors.generic"),
  });
  // Waits for at least one bid, because the list it points at isn't rendered while there are none.
  useWalkthrough(eventAuctionsBidsWalkthrough, { enabled: !!bids.total });

  function close(): void {
    // Has to happen on each way out, so the modal gets `close` and not `onClose`; otherwise the
    // list state would outlive the dialog.
    bids.forget();
    onClose();
  }
  const copy = (email: string) => copyAndTell(email, t("common:copied"));
  // Covers a bid without a customer as well as a customer with an empty name. The table and the
  // cancel question both use it, so they name a bidder alike.
  const nameOf = (bid: AuctionBid) => bid.customer?.name || t("bids.unknownBuyer");
  // Bids carry decimal amounts while the formatter takes minor units: 12.5 in USD becomes 1250
  // before it is formatted. Leaving out the conversion would show a hundredth of the bid.
  const amountOf = (bid: AuctionBid) => format.money(decimalToMinor(bid.amount, currency), currency);
  // Customer, amount and status make up the summary on small screens; the company is left out
  // there.
  const columns: DataTableColumn<AuctionBid>[] = [
    {
      key: "customer",
      title: t("bids.customer"),
      width: "minmax(200px, 2fr)",
      isMobileSummary: true,
      render: (bid) => <PersonCell variant="condensed" name={nameOf(bid)} email={bid.customer?.email} />,
    },
    { key: "company", title: t("bids.company"), render: ({ company }) => company || "—" },
    { key: "amount", title: t("bids.amount"), align: "right", isMobileSummary: true, render: amountOf },
    {
      key: "status",
      title: t("bids.status"),
      isMobileSummary: true,
      render: ({ status }) => (
        <StatusBadge
          status={status}
          exceptions={{ placed: "orin", winner: "success" }}
          texts="eventAuctions:bids.statuses"
        />
      ),
    },
  ];

  // Menu entries whose condition fails are falsy values in the array, so a bid without a customer
  // offers neither the customer nor the email. Cancelling is offered for placed and pending bids
  // only. The question is a sibling of the list's modal, so the list stays open behind it and
  // closing the question returns to it.
  return (
    <>
      <BaseModal isOpen size="lg" title={labelled(t("bids.title"), auction.name)} onClose={close}>
        <LoadState
          of={bids}
          isEmpty={() => bids.isEmpty}
          failedTitle={t("bids.error")}
          empty={<EmptyState iconName="gavel" title={t("bids.empty")} description={t("bids.emptyHint")} />}
        >
          {() => (
            <DataTable
              {...bids.table}
              aria-label={t("bids.title")}
              data-walkthrough="event-auctions-bids-list"
              columns={columns}
              rowMenu={(bid) => [
                customer.canOpen &&
                  bid.customer?.id && { label: t("bids.viewCustomer"), onClick: () => customer.open(bid.customer!) },
                bid.customer?.email && { label: t("bids.copyEmail"), onClick: () => copy(bid.customer!.email) },
                (bid.status === "placed" || bid.status === "pending") && {
                  label: t("bids.cancel"),
                  variant: "danger",
                  // Sends nothing yet; it only opens the question below.
                  onClick: () => setToCancel(bid),
                },
              ]}
            />
          )}
        </LoadState>
      </BaseModal>
      {toCancel && (
        <FormDialog
          title={t("cancel.title")}
          size="sm"
          tone="danger"
          initialValues={{}}
          submitLabel={t("cancel.confirm")}
          cancelLabel={t("cancel.keep")}
          onSubmit={() => cancel(toCancel.id)}
          onClose={() => setToCancel(undefined)}
        >
          <p className="tw:font-medium">{`${nameOf(toCancel)}, ${amountOf(toCancel)}`}</p>
          <p>{t("cancel.body")}</p>
        </FormDialog>
      )}
      {customer.overlay}
    </>
  );
}
