/*
 * Shows an event's abandoned carts in a table, and offers a button to email the people behind
 * them. Both components build their query with cartsQuery, so they ask for the same data and agree
 * on whether there is any. Searching, sorting and paging work on the carts that were loaded, at
 * most MOST_CARTS, and a notice appears above the table when there are more.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { flag, id, mainList, moment, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { Event } from "@/kernel/events/event";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { EmailGroupButton } from "@/messaging/EmailGroupButton";

/**
 * Sent as the request's limit. The table gets its rows in this one request and doesn't ask for
 * further pages.
 */
const MOST_CARTS = 1000;

const Cart = record({ id, name: text, email: text, abandonedAt: moment, hasOrder: flag, attempts: number });
/**
 * The total may be missing, and capped says that it is a lower bound, not the exact number.
 */
const Carts = record({ carts: mainList(Cart), pagination: record({ total: optional(number), capped: flag }) });

const cartsQuery = (eventId: string) =>
  recordQuery({ path: `event/${eventId}/abandoned-carts`, params: { limit: MOST_CARTS }, of: Carts });

/** Nothing while no cart was abandoned. */
export function EmailAbandonedCarts({ event }: { event: Event }) {
  const { t } = useTranslation("orders", { keyPrefix: "abandonedCarts" });
  // Covers loading and failure too: without data there is no length, so the button stays away.
  if (!useQuery(cartsQuery(event.id)).data?.carts.length) return null;
  return (
    <EmailGroupButton event={event} group="event_abandoned_carts">
      {t("emailAll")}
    </EmailGroupButton>
  );
}

export function AbandonedCartsTable({ eventId }: { eventId: string }) {
  const { t } = useTranslation("orders", { keyPrefix: "abandonedCarts" });
  const { t: common } = useTranslation();
  const format = useFormat();
  const { timezone: timeZone } = useOpenEvent();
  const query = useQuery(cartsQuery(eventId));
  const { carts = [], pagination } = query.data ?? {};
  // Falls back on the loaded rows when the answer names no total.
  const count = pagination?.total ?? carts.length;
  // A total of 2500 with capped set reads "2,500+" in an English format.
  const total = format.number(count) + (pagination?.capped ? "+" : "");
  // Used for both showing and copying the cell, so that a copied value is the stage's text and not
  // the bare flag.
  const stageOf = (cart: Infer<typeof Cart>) => t(cart.hasOrder ? "stageOrderStarted" : "stageNoOrder");

  const columns: DataTableColumn<Infer<typeof Cart>>[] = [
    { key: "name", title: t("columnName"), width: "minmax(140px, 1fr)" },
    { key: "email", title: t("columnEmail"), width: "minmax(270px, 2fr)", isMobileSummary: true },
    {
      key: "abandonedAt",
      title: t("columnAbandonedAt"),
      width: "172px",
      // Shown in the event's time zone, not in that of the person looking.
      render: (cart) => format.moment(cart.abandonedAt, { timeZone }),
    },
    { key: "hasOrder", title: t("columnCartStage"), width: "130px", render: stageOf, copyValueNormalizer: stageOf },
    { key: "attempts", title: t("columnAttempts"), width: "150px", align: "right" },
  ];

  // True only if the first load failed. If a later refetch fails, the carts already loaded stay on
  // screen.
  if (query.isLoadingError)
    return (
      <Callout role="alert" iconName="warning" data-walkthrough="orders-table">
        {t("loadError")}
        <Button variant="tertiary" size="sm" isLoading={query.isFetching} onClick={() => void query.refetch()}>
          {common("tryAgain")}
        </Button>
      </Callout>
    );
  // The notice compares the total with the rows at hand: 2500 against 1000 shows it, 40 against 40
  // doesn't, unless the total is capped.
  return (
    <>
      {(pagination?.capped || count > carts.length) && (
        <Callout>{t("showingMostRecent", { loaded: format.number(carts.length), total })}</Callout>
      )}
      <DataTable
        data-walkthrough="orders-table"
        title={query.data ? t("title", { total }) : common("loading")}
        columns={columns.map((column) => ({ ...column, sortable: true }))}
        data={carts}
        getRowId={(cart) => cart.id}
        isLoading={query.isPending}
        isSearchable
        isPaginationEnabled
        initialPageSize={10}
        pageSizeOptions={[10, 20, 30, 50, 100, 250, 500]}
        initialSort={{ key: "abandonedAt", direction: "desc" }}
        minWidth={800}
        emptyViewProps={{ emptyDataTitle: t("emptyTitle"), emptyDataText: t("emptyText") }}
      />
    </>
  );
}
