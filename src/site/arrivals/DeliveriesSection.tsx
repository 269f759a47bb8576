/*
 * Loads the arrival windows and then the bookings, and hands them to three tabs: the gate, the
 * bookings and the windows. The outer component waits for the windows before it mounts the tabs.
 * The bookings are read once above the tabs, and each tab waits for them by itself, so the tab bar
 * is there while they load.
 */
import { useState } from "react";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadState } from "@/kit/status/LoadState";
import { PageTabs } from "@/kit/tabs/PageTabs";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { BookingsView } from "./BookingsView";
import { deliveryBookings, deliveryWindows, type DeliveryWindow } from "./deliveries";
import { GateView } from "./GateView";
import { useDeliveryLabels } from "./useDeliveryLabels";
import { WindowsView } from "./WindowsView";

/** When vehicles can arrive, what outside teams deliver, and who is at the gate. */
export function DeliveriesSection() {
  const { t } = useDeliveryLabels();
  const windows = useCollection(deliveryWindows);
  return (
    <DashboardSectionShell title={t("title")} subtitle={t("subtitle")} walkthroughId="em-deliveries-header">
      <LoadState of={windows}>{(rows) => <Views windows={rows} />}</LoadState>
    </DashboardSectionShell>
  );
}

/**
 * Mounted only once the windows are loaded. The starting tab depends on that, since its state is
 * set on the first render: with no windows it is "windows", with one or more it is "gate".
 */
function Views({ windows }: { windows: DeliveryWindow[] }) {
  const { t } = useDeliveryLabels();
  // The gate tab is not given canManage; the other two take it as a prop.
  const { canManage } = useWorkspace();
  // One result serves all three tabs, so they show the same bookings.
  const bookings = useCollection(deliveryBookings);
  // Chosen once: whoever adds the first time stays where they are.
  const [start] = useState(windows.length ? "gate" : "windows");
  return (
    <PageTabs
      label={t("views.label")}
      parameter="view"
      start={start}
      walkthroughId="em-deliveries-views"
      tabs={[
        {
          value: "gate",
          label: t("views.gate"),
          content: <LoadState of={bookings}>{(rows) => <GateView bookings={rows} />}</LoadState>,
        },
        {
          value: "bookings",
          label: t("views.bookings"),
          content: (
            <LoadState of={bookings}>
              {(rows) => <BookingsView bookings={rows} windows={windows} canManage={canManage} />}
            </LoadState>
          ),
        },
        {
          value: "windows",
          label: t("views.windows"),
          content: (
            <LoadState of={bookings}>
              {(rows) => <WindowsView windows={windows} bookings={rows} canManage={canManage} />}
            </LoadState>
          ),
        },
      ]}
    />
  );
}
