/*
 * Prepares what the guest ticket form needs to offer seats, by loading an event's seat chart and
 * binding it to the chart helpers and the picker. Callers get no `seating` until the chart is
 * there, and `isLoading` tells waiting from having none.
 */
import { useQuery } from "@tanstack/react-query";
import type { Event } from "@/kernel/events/event";
import type { GuestSeating } from "@/orders/guest-seating";
import { chartEventIdOf, prepareGuestSeats, seatChartQuery, usesSeatChart } from "./seating/chart/chart-service";
import { SeatPicker } from "./seating/chart/SeatPicker";
import { useForNight } from "./seating/chart/SeatsIoSeasonEventPicker";

/** The provider's chart for the guest ticket form; none for an event without one, or where it can't be loaded. */
export function useGuestSeating(event: Event): { seating?: GuestSeating; isLoading: boolean } {
  const enabled = !!event.flagSeatMapAllowed && usesSeatChart(event);
  const { data, isLoading } = useQuery({ ...seatChartQuery(event.id), enabled });
  const chart = data?.chart;
  // Called before the early return, as hooks must run on every render, hence the optional chart.
  const forNight = useForNight(chart?.seasonData);
  if (!enabled || !chart) return { isLoading };
  const seating: GuestSeating = {
    forNight,
    chartEventIdOf: (activeId) => chartEventIdOf(chart, activeId),
    categories: chart.ticketTypes,
    prepareGuestSeats,
    renderChart: (pick) => <SeatPicker {...{ event, chart, pick }} />,
  };
  return { seating, isLoading };
}
