import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import type { Event } from "@/kernel/events/event";
import type { GuestSeating } from "@/orders/guest-seating";
import { chartEventIdOf, MAIN, prepareGuestSeats, seatChartQuery, usesSeatChart } from "./seating/chart/chart-service";
import { SeatPicker } from "./seating/chart/SeatPicker";

/** The provider's chart for the guest ticket form; nothing for an event without one, or until it is loaded. */
export function useGuestSeating(event: Event): GuestSeating | undefined {
  const enabled = !!event.flagSeatMapAllowed && usesSeatChart(event);
  const chart = useQuery({ ...seatChartQuery(event.id), enabled }).data?.chart;
  const [activeId, setActiveId] = useState(MAIN);
  if (!enabled || !chart) return undefined;
  return {
    activeId,
    chartEventId: chartEventIdOf(chart, activeId),
    categories: chart.ticketTypes,
    prepareGuestSeats,
    renderChart: (setSeats, seats) => (
      <SeatPicker {...{ event, chart }} pick={{ activeId, setActiveId, seats, setSeats }} />
    ),
  };
}
