/*
 * Compares what an event sells with its seat chart and names two kinds of mismatch: active types
 * and tables that aren't linked to the chart, and enabled nights of the chart that fall outside
 * the event. Rights and the event's flags decide first whether anything is asked at all. The texts
 * for both mismatches share one callout, which is a warning only if a night is outside.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { isOutsideEvent } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { may } from "@/kernel/roles/rights";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { useEventTablesQuery, useEventTicketsQuery } from "./inventory-queries";
import { seatChartQuery, usesSeatChart } from "./seating/chart/chart-service";
import { useNightName } from "./seating/chart/SeatsIoSeasonEventPicker";
import { fullTypeName } from "./slot-groups";

/** What an event sells without seats although it has a seat chart, and the chart's nights that aren't on its days. */
export function SeatChartNotice({ event, className }: { event: Event; className?: string }) {
  const { t } = useTranslation("events", { keyPrefix: "seatsIo" });
  const { and } = useFormat();
  const nightName = useNightName();
  const { user } = useFrameNavigation().viewer;
  const maySeeSeats = may({ user, event }, "event.guests");
  const enabled = maySeeSeats && !!event.flagSeatMapAllowed && usesSeatChart(event) && !event.isPlxEvent;
  // Hooks have to run on every render, so a notice that doesn't apply hands them a null id instead
  // of skipping them.
  const eventId = enabled ? event.id : null;
  const { data: tickets = [] } = useEventTicketsQuery(eventId);
  const { data: tables = [] } = useEventTablesQuery(eventId);
  const { data } = useQuery({ ...seatChartQuery(event.id), enabled });
  // Stands below all hooks, since returning before one would change their order between renders.
  if (!enabled || !data) return null;

  // Without a chart this is an empty set, so everything active counts as unseated.
  const linked = new Set(
    data.chart?.ticketTypes.flatMap(({ ticketTypes }) => ticketTypes.map((type) => type.ticketType)),
  );
  // Types and tables can be searched in one list because they share one range of ids. While either
  // is loading it counts as empty, so the notice may grow when it arrives.
  const unseated = [...tickets, ...tables].filter(({ id, active }) => active && !linked.has(id));
  const nights = data.chart?.seasonData?.season_events ?? [];
  // Nights that are switched off or have no start are passed over, as there is nothing to compare.
  const outside = nights.filter(
    ({ isEnabled, eventStartsAt }) => isEnabled && eventStartsAt && isOutsideEvent(eventStartsAt, event),
  );
  if (!unseated.length && !outside.length) return null;
  return (
    <Callout iconName={outside.length ? "warning" : "info"} className={className}>
      {sentences(
        unseated.length > 0 && t("withoutSeats", { types: and([...new Set(unseated.map(fullTypeName))]) }),
        outside.length > 0 && t("outsideDates", { days: and(outside.map(nightName)) }),
      )}
    </Callout>
  );
}
