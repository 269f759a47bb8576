/*
 * Lists the event's arrival windows in a table sorted by day and start time, with a count of the
 * bookings in each, or an empty state when there are none. For a manager, the add button, a click
 * on a row and the row's menu all set one piece of state, which decides whether the form is
 * mounted and what it starts with. Removal goes through the shared delivery actions, whose own
 * dialog is rendered last in the section. Without `canManage` the same table is shown with nothing
 * to press.
 */
import { useState } from "react";
import { useColumn } from "@/kernel/lists/columns";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { DataTable } from "@/kit/table/DataTable";
import { useWorkspace } from "@/workspace/useWorkspace";
import { byWindow, isOpen, useDeliveryActions, type DeliveryBooking, type DeliveryWindow } from "./deliveries";
import { WindowForm } from "./DeliveryForms";
import { useDeliveryLabels } from "./useDeliveryLabels";

interface WindowsViewProps {
  windows: DeliveryWindow[];
  bookings: DeliveryBooking[];
  canManage: boolean;
}

/** The times at which vehicles can arrive, with how many come. */
export function WindowsView({ windows, bookings, canManage }: WindowsViewProps) {
  const { t, dayLabel, timesLabel } = useDeliveryLabels();
  const { removeWindow } = useDeliveryActions(useWorkspace().eventId);
  // Undefined keeps the form closed, "new" opens it for a window that doesn't exist yet, and a
  // window opens it for that row.
  const [edited, setEdited] = useState<DeliveryWindow | "new">();
  const column = useColumn<DeliveryWindow>();
  // Bookings carry their own copy of the window, so they are matched by its id and not by object
  // identity. The table's count and the form's `isBooked` both start from this list.
  const bookedIn = ({ id }: DeliveryWindow) => bookings.filter(({ window }) => window.id === id);
  // Of five bookings with one declined and one cancelled, three are counted. Departed and
  // not-arrived ones stay in the number, so it can be above zero while `isBooked` is false.
  const countOf = (window: DeliveryWindow) =>
    bookedIn(window).filter(({ status }) => status !== "declined" && status !== "cancelled").length;
  return (
    <DashboardSectionShell
      actions={
        canManage && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
            {t("windows.add")}
          </Button>
        )
      }
    >
      {windows.length ? (
        <>
          <DataTable
            aria-label={t("views.windows")}
            data={windows.toSorted(byWindow)}
            getRowId={({ id }) => id}
            onRowClick={canManage ? setEdited : undefined}
            rowMenu={
              canManage
                ? (window) => [
                    { label: t("actions.edit"), onClick: () => setEdited(window) },
                    { label: t("common:delete"), variant: "danger", onClick: () => removeWindow.start(window) },
                  ]
                : undefined
            }
            columns={[
              {
                key: "day",
                title: t("windows.day"),
                width: "minmax(130px, 1fr)",
                render: ({ day }) => <span className="tw:font-medium tw:text-ink">{dayLabel(day)}</span>,
              },
              {
                key: "startTime",
                title: t("windows.times"),
                isMobileSummary: true,
                width: "minmax(120px, 1fr)",
                render: timesLabel,
                // Folded, two gates' times would look alike.
                renderMobile: (window) => [timesLabel(window), window.label].filter(Boolean).join(" · "),
              },
              {
                key: "label",
                title: t("windows.label"),
                width: "minmax(140px, 2fr)",
                render: ({ label }) => label ?? "—",
              },
              column.count("booked", t("views.bookings"), { value: countOf, sortable: false }),
            ]}
          />
        </>
      ) : (
        <EmptyState iconName="upcoming" title={t("windows.emptyTitle")} description={t("windows.emptyBody")} />
      )}
      {edited && (
        <WindowForm
          window={currentOf(windows, edited)}
          isBooked={edited !== "new" && bookedIn(edited).some(isOpen)}
          onClose={() => setEdited(undefined)}
        />
      )}
      {removeWindow.dialog}
    </DashboardSectionShell>
  );
}
