/*
 * Shows what has come of a pass type: one table of the passes sold and one of the bookings made
 * with them. Both load page by page through usePagedList and share the buyer column. Bookings can
 * also be cancelled: the row menu starts a useWrite action, which asks first, then posts, and
 * names the data to refresh.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useDistinctNames } from "@/kernel/events/namesakes";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { PersonCell } from "@/kit/table/PersonCell";
import {
  passTypePath,
  redemptionsQuery,
  soldPassesQuery,
  type PassRef,
  type Redemption,
  type SoldPass,
} from "./event-passes";

/**
 * Typed for either row, as both carry the buyer's fields. It calls a hook itself, so it must run
 * on every render and never behind a condition.
 */
function useBuyerColumn(): DataTableColumn<SoldPass | Redemption> {
  const { t } = useTranslation("eventPasses", { keyPrefix: "passes" });
  return {
    key: "buyer",
    title: t("columns.buyer"),
    width: "minmax(200px, 2fr)",
    isMobileSummary: true,
    render: ({ buyerName, buyerEmail }) => (
      <PersonCell variant="condensed" name={buyerName || t("buyerFallback")} email={buyerEmail} />
    ),
  };
}

export function SoldPasses({ pass }: { pass: PassRef }) {
  const { t } = useTranslation("eventPasses", { keyPrefix: "passes" });
  const format = useFormat();
  // The prefix differs from the one in Redemptions, since both lists belong to the same page.
  const passes = usePagedList(soldPassesQuery(pass), { prefix: "passes" });
  const columns: DataTableColumn<SoldPass>[] = [
    useBuyerColumn(),
    {
      key: "credits",
      title: t("columns.credits"),
      render: (row) => t("creditsUsedOf", { used: row.creditsUsed, total: row.creditsTotal }),
    },
    {
      key: "unallocated",
      title: t("columns.unallocated"),
      align: "right",
      // Without a currency the amount cannot be formatted as money, so the bare number is shown.
      render: ({ unallocatedAmount: left, currency }) => (currency ? format.money(left, currency) : left),
    },
    {
      key: "expires",
      title: t("columns.expires"),
      render: ({ validUntil }) => format.venueDay(validUntil, { fallback: t("neverExpires") }),
    },
    {
      key: "status",
      title: t("columns.status"),
      isMobileSummary: true,
      // The status is free text in the record, not one of a fixed set, so StatusBadge receives the
      // status together with the place of its texts.
      render: ({ status }) => <StatusBadge status={status} texts="eventPasses:passes.statuses" />,
    },
    { key: "purchased", title: t("columns.purchased"), render: ({ purchasedAt }) => format.day(purchasedAt) },
  ];
  return (
    <LoadState
      of={passes}
      isEmpty={() => passes.isEmpty}
      empty={<EmptyState title={t("emptyTitle")} description={t("emptyDescription")} />}
    >
      {() => <DataTable {...passes.table} aria-label={t("title")} columns={columns} />}
    </LoadState>
  );
}

export function Redemptions({ pass }: { pass: PassRef }) {
  const { t } = useTranslation("eventPasses", { keyPrefix: "redemptions" });
  const format = useFormat();
  const redemptions = usePagedList(redemptionsQuery(pass), { prefix: "bookings" });
  const distinctName = useDistinctNames();
  // Used for the column, the question and the success message alike, so that two evenings of one
  // play are named apart in all three.
  const eventOf = ({ eventId, eventName }: Redemption) => distinctName({ id: eventId, displayName: eventName });
  const cancel = useWrite({
    write: ({ id }: Redemption, attempt) =>
      apiClient.post(`${passTypePath(pass)}/redemptions/${id}/cancel`, {}, attempt),
    // Names the pass type's own path and not just the redemptions below it, because the type
    // carries redemption and credit figures of its own. The booked event is named as well.
    refreshes: ({ eventId }) => ({ eventId, path: passTypePath(pass) }),
    success: (_, booking) => t("cancelDone", { event: eventOf(booking) }),
    failure: t("cancelFailed"),
    // A function rather than a fixed object, because the question names the event of the chosen
    // booking.
    confirm: (booking) => ({
      title: t("cancelConfirmTitle"),
      message: t("cancelConfirmMessage", { event: eventOf(booking) }),
      confirmLabel: t("cancelAction"),
      cancelLabel: t("keep"),
      tone: "danger",
    }),
  });
  const columns: DataTableColumn<Redemption>[] = [
    useBuyerColumn(),
    {
      key: "eventName",
      title: t("columns.event"),
      width: "minmax(180px, 2fr)",
      isMobileSummary: true,
      render: eventOf,
    },
    {
      key: "amount",
      title: t("columns.amount"),
      align: "right",
      render: ({ amount, currency }) => format.money(amount, currency),
    },
    {
      key: "status",
      title: t("columns.status"),
      isMobileSummary: true,
      // The record allows two statuses, so whatever is not redeemed is cancelled.
      render: ({ status }) =>
        status === "redeemed" ? (
          <Badge variant="success" text={t("statusRedeemed")} />
        ) : (
          <Badge variant="silver" text={t("statusCancelled")} />
        ),
    },
    { key: "date", title: t("columns.date"), render: ({ redeemedAt }) => format.day(redeemedAt) },
  ];
  return (
    <>
      <LoadState
        of={redemptions}
        isEmpty={() => redemptions.isEmpty}
        empty={<EmptyState title={t("emptyTitle")} description={t("emptyDescription")} />}
      >
        {() => (
          <DataTable
            {...redemptions.table}
            aria-label={t("title")}
            columns={columns}
            rowMenu={(row) => [
              row.status === "redeemed" && {
                label: t("cancelAction"),
                variant: "danger",
                // Opens the question first; the post follows once it is confirmed. A booking that
                // is already cancelled yields `false` in place of this entry, so the menu does not
                // offer it a second time.
                onClick: () => cancel.start(row),
              },
            ]}
          />
        )}
      </LoadState>
      {cancel.dialog}
    </>
  );
}
