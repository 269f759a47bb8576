/*
 * Lists the events at which a promoter has commission, with the tickets and balances of each. The
 * rows come from a paged query, while a second source, the user's listed events, decides which
 * rows lead on to the commission page of that event. A row therefore shows with or without a link,
 * and the same test governs the link and the click on the row. LoadState chooses between the
 * failure text, the empty state and the table.
 */
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { pagedQuery } from "@/kernel/cache/queries";
import { useListedEvents } from "@/kernel/events/event-list";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Badge } from "@/kit/badges/Badge";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { RowLink } from "@/kit/table/RowLink";
import { myCommissionWalkthrough } from "@/kit/walkthrough/definitions/promoters";
import { CommissionBalances } from "../commission/commission-blocks";
import { myCommissionPath } from "../commission-paths";
import { CommissionEvent } from "../commission/commission-records";
import { eventNameOf } from "../payouts/statement-records";
import { inPayoutWords } from "../commission/load-failure";

const myEventsQuery = pagedQuery({ path: myCommissionPath("events"), of: CommissionEvent });

/**
 * The id becomes one path segment, so it is encoded; a slash in it would otherwise split the
 * route.
 */
const addressOf = ({ eventId }: CommissionEvent) => `/event/${encodeURIComponent(eventId)}/performance/my-commission`;

export function MyCommissionPage() {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "myCommission" });
  const format = useFormat();
  const navigate = useNavigate();
  // With a stale time of zero, cached rows count as stale at once, so coming back to the page asks
  // for current balances again.
  const events = usePagedList(myEventsQuery, { staleTime: 0 });
  // Who has left an event's team keeps the earnings, but not the event.
  const listed = useListedEvents();
  // Being listed isn't enough: the user's own role must be "promoter". An event listed under
  // another role, or without a `self`, stays out of the set.
  const promoted = new Set(listed.events.filter(({ self }) => self?.role === "promoter").map(({ id }) => id));
  // Rows stay closed until `fullReady`, even when their event is already in the set. Links can
  // thus appear after the table does.
  const mayOpen = ({ eventId }: CommissionEvent) => listed.fullReady && promoted.has(eventId);

  // Kept out of the column list because it is added there conditionally.
  const status: DataTableColumn<CommissionEvent> = {
    key: "readyToPay",
    title: t("status"),
    width: "minmax(140px, 1fr)",
    render: ({ readyToPay }) => (readyToPay ? <Badge variant="success" text={t("readyToPay")} /> : "—"),
  };
  // The status column joins when at least one loaded row is ready to pay. While `events.data` is
  // undefined the check is falsy and the spread adds nothing.
  const columns: DataTableColumn<CommissionEvent>[] = [
    {
      key: "eventName",
      title: t("event"),
      width: "minmax(220px, 2.5fr)",
      render: (event) => (
        <NotedCell notes={event.eventStart && format.venueDay(event.eventStart)}>
          {mayOpen(event) ? <RowLink to={addressOf(event)}>{eventNameOf(event)}</RowLink> : eventNameOf(event)}
        </NotedCell>
      ),
    },
    { key: "brandName", title: t("organiser"), width: "minmax(150px, 1.5fr)", render: (row) => row.brandName || "—" },
    { key: "lastEntryAt", title: t("lastActivity"), render: ({ lastEntryAt }) => format.day(lastEntryAt) },
    ...(events.data?.some(({ readyToPay }) => readyToPay) ? [status] : []),
    {
      key: "tickets",
      title: t("tickets"),
      align: "right",
      // `totals` can hold several entries for one event; entries of 3 and 2 tickets show as 5. The
      // starting 0 also covers an empty list, on which `reduce` would otherwise throw.
      render: ({ totals }) => format.number(totals.reduce((sum, { tickets }) => sum + tickets, 0)),
    },
    {
      key: "totals",
      title: t("commission"),
      align: "right",
      width: "minmax(150px, 1.2fr)",
      isMobileSummary: true,
      // Money stays split by entry and isn't added up as the tickets are.
      render: ({ totals }) => <CommissionBalances totals={totals} />,
    },
  ];

  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("intro")}
      secondaryActions={[
        { label: t("payouts"), to: "/my-commission/payouts" },
        { label: t("payoutDetails"), to: "/my-commission/payout-details" },
      ]}
    >
      <div data-walkthrough={myCommissionWalkthrough.anchors.myTotals}>
        <LoadState
          of={inPayoutWords(events)}
          failedTitle={t("loadFailed")}
          isEmpty={() => events.isEmpty}
          empty={<EmptyState iconName="cash-money" title={t("emptyTitle")} description={t("emptyBody")} />}
        >
          {() => (
            <DataTable
              {...events.table}
              aria-label={t("title")}
              getRowId={({ eventId }) => eventId}
              columns={columns}
              isRowClickable={mayOpen}
              onRowClick={(event) => void navigate(addressOf(event))}
            />
          )}
        </LoadState>
      </div>
    </DashboardSectionShell>
  );
}
