/*
 * Chooses what an event's seating page shows. The seat map flag is tested first, and
 * `usesSeatChart` then decides between the chart manager and the map. The same flag governs the
 * action that leads to the invitations.
 */
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { usesSeatChart } from "./chart/chart-service";
import { SeatChartManager } from "./chart/SeatChartManager";
import { NoSeatMap } from "./map/NoSeatMap";
import { SeatMap } from "./map/SeatMap";

export function SeatingPage() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  // The `key` remounts the manager or the map for another event, so no state is carried over.
  return (
    <DashboardSectionShell
      title={t("seatMap.title")}
      secondaryActions={[
        event.flagSeatMapAllowed && {
          label: t("common:documentTitles.predefined_invitations"),
          startIcon: "send",
          to: `/event/${event.id}/seating/invitations`,
        },
      ]}
    >
      {!event.flagSeatMapAllowed ? (
        <NoSeatMap eventId={event.id} />
      ) : usesSeatChart(event) ? (
        <SeatChartManager key={event.id} event={event} />
      ) : (
        <SeatMap key={event.id} event={event} />
      )}
    </DashboardSectionShell>
  );
}
