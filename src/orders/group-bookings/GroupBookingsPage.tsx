/*
 * Lists an event's group bookings by page, with a filter by status, for staff and where the
 * rollout flag is on; others get a notice that the feature is not enabled. A click on a row stores
 * the booking's id, which opens the drawer. A new booking is made in a dialog that stores the id
 * of what it saved, so the drawer follows once the dialog has closed.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpened } from "@/kernel/lists/useOpened";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useMay } from "@/kernel/roles/useMay";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { groupBookingsWalkthrough } from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { BookingStatusBadge, priceText, termsText } from "./booking-display";
import { addOnCountOf, BOOKING_STATUSES, groupBookingsQuery, type GroupBooking } from "./group-booking";
import { GroupBookingDialog } from "./GroupBookingDialog";
import { GroupBookingDrawer } from "./GroupBookingDrawer";

/**
 * The list is a component of its own, so that its hooks, and with them its requests, run only for
 * those who may see it.
 */
export function GroupBookingsPage() {
  const { t } = useTranslation("groupBookings");
  // `useMay` has to stand before the `||`: after it, the hook would be skipped whenever the flag
  // is on, and React needs the same hooks on each render.
  if (useMay("staff") || isRolloutFlagOn("groupBookings")) return <GroupBookings />;
  return (
    <DashboardSectionShell title={t("page.title")} subtitle={t("page.subtitle")}>
      <EmptyState iconName="users" title={t("notEnabled.title")} description={t("notEnabled.description")} />
    </DashboardSectionShell>
  );
}

/**
 * Tells two kinds of empty apart. With no bookings at all, the filter bar is hidden and the
 * general empty state is shown; if just the filter matches none, the table stays with its own
 * message.
 */
function GroupBookings() {
  const { t } = useTranslation("groupBookings");
  const format = useFormat();
  const event = useOpenEvent();
  // An empty status stands for all statuses, which is also what clearing the select sets.
  const bookings = usePagedList(groupBookingsQuery(event.id), { filters: { status: "" } });
  const [isCreating, setCreating] = useState(false);
  // Holds an id and not the row, so the drawer loads the booking itself and doesn't depend on the
  // page of the list that is shown.
  const [openId, setOpenId] = useOpened<string>("booking");
  // Waits for the first data, since until then the list has nothing to point at.
  useWalkthrough(groupBookingsWalkthrough, { enabled: !!bookings.data });

  // Serves both as the select's options and to find the chosen one, as the filter stores just the
  // value.
  const statuses = BOOKING_STATUSES.map((value) => ({ value, label: t(`statuses.${value}`) }));
  const columns: DataTableColumn<GroupBooking>[] = [
    {
      key: "company",
      title: t("columns.company"),
      width: "minmax(200px, 2.5fr)",
      // Falls back from the company to the purchaser's name and then to a dash, so that the row
      // still has something to click on.
      render: ({ companyName, purchaser, poNumber }) => (
        <div className="tw:min-w-0 tw:*:truncate">
          <div className="tw:font-medium">{companyName || purchaser?.name || "—"}</div>
          {poNumber && <div className="tw:text-xs tw:text-ink-soft">{t("columns.poShort", { po: poNumber })}</div>}
        </div>
      ),
    },
    { key: "seats", title: t("columns.seats"), align: "right", render: ({ seats }) => format.number(seats) },
    {
      key: "addons",
      title: t("columns.addons"),
      align: "right",
      // A count of 0 is turned into null, so the cell is not formatted as the number 0.
      render: (row) => format.number(addOnCountOf(row) || null),
    },
    {
      key: "unitPrice",
      title: t("columns.unitPrice"),
      align: "right",
      // The unit price and the total each bring their own currency from the row; the event's is
      // not assumed.
      render: (row) => priceText(format, row.unitPrice, row.priceCurrency),
    },
    {
      key: "total",
      title: t("columns.total"),
      align: "right",
      isMobileSummary: true,
      render: (row) => priceText(format, row.totalAmount, row.totalCurrency),
    },
    { key: "terms", title: t("columns.terms"), width: "150px", render: (row) => termsText(row.paymentTerms, t) },
    {
      key: "status",
      title: t("columns.status"),
      width: "160px",
      isMobileSummary: true,
      render: ({ status }) => <BookingStatusBadge status={status} />,
    },
  ];

  // Saving sets the open id while the dialog is still up, so the drawer also tests `isCreating`:
  // the two are not shown together, and closing the dialog reveals the new booking. A cancelled
  // event keeps its list, but its button for new bookings is disabled.
  return (
    <DashboardSectionShell
      title={t("page.title")}
      subtitle={t("page.subtitleWithEvent", { eventName: event.displayName })}
      actions={
        <Button
          startIcon={<Icon name="plus" />}
          disabled={isEventCancelled(event)}
          data-walkthrough={groupBookingsWalkthrough.anchors.new}
          onClick={() => setCreating(true)}
        >
          {t("page.newBooking")}
        </Button>
      }
    >
      {!bookings.isEmpty && (
        <FilterBar activeCount={bookings.filterBar.activeCount} onClear={bookings.filterBar.onClear}>
          <Select
            ariaLabel={t("filters.status")}
            placeholder={t("filters.allStatuses")}
            options={statuses}
            value={statuses.find(({ value }) => value === bookings.filters.status) ?? null}
            onChange={(option) => bookings.setFilters({ status: option?.value ?? "" })}
          />
        </FilterBar>
      )}
      <LoadState
        of={bookings}
        isEmpty={() => bookings.isEmpty}
        empty={<EmptyState iconName="users" title={t("empty.title")} description={t("empty.description")} />}
      >
        {() => (
          <DataTable
            {...bookings.table}
            aria-label={t("page.title")}
            columns={columns}
            onRowClick={({ id }) => setOpenId(id)}
            emptyViewProps={{ emptyDataTitle: t("empty.filteredTitle"), emptyDataText: t("empty.filteredDescription") }}
          />
        )}
      </LoadState>
      {isCreating && <GroupBookingDialog onSaved={({ id }) => setOpenId(id)} onClose={() => setCreating(false)} />}
      {openId && !isCreating && (
        <GroupBookingDrawer eventId={event.id} bookingId={openId} onClose={() => setOpenId(undefined)} />
      )}
    </DashboardSectionShell>
  );
}
