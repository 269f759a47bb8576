/*
 * Describes the seat chart's data as the server sends it, and builds the queries and writes around
 * it. Every path comes from chartPath, so that a write can name the chart's own path as what to
 * refresh. The records turn loose answers into the types that the screens use, and two helpers at
 * the end look up a night's chart and a category's ticket types in a chart that is already loaded.
 */
import { apiClient } from "@/kernel/api/api-client";
import { trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { isObject, readText } from "@/kernel/api/loose-values";
import { field, flag, id, list, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import type { Event } from "@/kernel/events/event";
import type { Attempt } from "@/kernel/form/useWrite";

export const usesSeatChart = (event: Event): boolean => event.seatProvider === "seats_io";

/** Stands for a season's main chart, which books across all its days. */
export const MAIN = "main";

/**
 * Takes either plain text or an object with a date in it, and gives the text in both cases. A
 * start that is missing becomes empty, which callers can test for.
 */
const start = field((value) => readText(isObject(value) ? value.date : value) ?? "");

const SeasonEvent = record({ id, name: text, eventStartsAt: start, isEnabled: trueUnlessDenied, chartEventId: text });
export type SeasonEvent = Infer<typeof SeasonEvent>;

/**
 * The record and the type share a name: the one reads the data, the other describes the result.
 */
export const SeasonData = record({
  name: text,
  eventStartsAt: start,
  showSeatsIoCalendarSelector: flag,
  season_events: list(SeasonEvent),
});
export type SeasonData = Infer<typeof SeasonData>;

/**
 * Without seasonData the event has a single chart, and no choice of the night is shown.
 */
const SeatChart = record({
  chartKey: id,
  chartName: text,
  chartEventId: text,
  /** Null where the server doesn't say: the event knows, too. */
  hasSales: optional(flag),
  ticketTypes: list(record({ category: text, ticketTypes: list(record({ ticketType: id, label: text })) })),
  seasonData: optional(SeasonData),
});
export type SeatChart = Infer<typeof SeatChart>;

export interface ChartProps {
  event: Event;
  chart: SeatChart;
}

const Channel = record({ id, name: text, seats: list(text) });
export type Channel = Infer<typeof Channel>;

/**
 * chartPath("7", "/channels") gives "event/7/seat-chart/channels", and without the second part it
 * is the path of the chart itself.
 */
export const chartPath = (eventId: string, below = "") => `event/${eventId}/seat-chart${below}`;

/**
 * The chart sits inside a record because an event may have none; callers have to deal with that
 * before they use it.
 */
export const seatChartQuery = (eventId: string) =>
  recordQuery({ path: chartPath(eventId), of: record({ chart: optional(SeatChart) }) });

export const designerQuery = (eventId: string) =>
  recordQuery({ path: chartPath(eventId, "/designer"), of: record({ designerKey: text }) });

export const venueChartsQuery = (eventId: string) =>
  listQuery({ path: chartPath(eventId, "/available"), of: record({ id, name: text }) });

export const unassignedTicketsQuery = (eventId: string) =>
  listQuery({
    path: chartPath(eventId, "/unassigned-tickets"),
    of: record({ id, orderId: text, holder: text, ticketType: text }),
  });

export const channelsQuery = (eventId: string) => listQuery({ path: chartPath(eventId, "/channels"), of: Channel });

/**
 * The attempt comes from useWrite and is handed on as it is. Patches and deletions don't take one.
 */
export const postToChart = (eventId: string, below: string, attributes: object = {}, attempt?: Attempt) =>
  apiClient.post(chartPath(eventId, below), { data: { attributes } }, attempt);

export const patchOfChart = (eventId: string, below: string, attributes: object) =>
  apiClient.patch(chartPath(eventId, below), { data: { attributes } });

/**
 * The outer data is the request's option for a body, and the inner one is the same envelope that a
 * post sends. Without attributes no body goes along.
 */
export const deleteFromChart = (eventId: string, below: string, attributes?: object) =>
  apiClient.delete(chartPath(eventId, below), attributes && { data: { data: { attributes } } });

/** Makes sure that the seats are free and sold as these types, before tickets are issued for them. */
export const prepareGuestSeats = (
  eventId: string,
  seats: { ticketTypeId: string; label: string }[],
  activeId: string,
) => postToChart(eventId, "/prepare-guest-seats", { seats, activeId });

/** The provider's id of the event, or of the day of its season. */
export function chartEventIdOf({ seasonData, chartEventId }: SeatChart, activeId: string): string {
  // MAIN is no day's id, so it finds nothing here and leads to the chart's own id, as does a day
  // that is no longer in the season.
  const day = seasonData?.season_events.find(({ id }) => id === activeId);
  // A day whose chartEventId is empty goes by its own id, hence || and not ??.
  return day ? day.chartEventId || day.id : chartEventId;
}

/**
 * Gives options for a select. A category that is undefined or not in the chart gives an empty
 * list, so callers needn't check first.
 */
export const typesOfCategory = ({ ticketTypes }: SeatChart, category: string | undefined) =>
  ticketTypes
    .find((each) => each.category === category)
    ?.ticketTypes.map(({ ticketType, label }) => ({ value: ticketType, label })) ?? [];
