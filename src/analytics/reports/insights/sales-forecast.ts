/*
 * Describes the answer to a sales forecast request and builds the query that fetches it. The
 * forecast's figures, its reasons and its day-by-day projection are checked as one record, which
 * ForecastAnswer expects under salesForecast. Many figures may be null, so whoever shows them has
 * to deal with their absence.
 */
import { onlyTrue } from "@/kernel/api/fallback-fields";
import { toNumberOr } from "@/kernel/api/loose-values";
import { field, list, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { numberOrNull, textOrNull } from "../report-fields";

/**
 * A capacity of 0, a negative one or one that isn't a number is read as null, so a capacity that
 * is present is above 0 and can be divided by.
 */
export const SalesForecast = record({
  currency: textOrNull,
  comparison: optional(record({ eventId: text, name: text })),
  daysBeforeStart: numberOrNull,
  netRevenue: numberOrNull,
  ticketsSold: number,
  capacity: field((value) => (toNumberOr(value) > 0 ? toNumberOr(value) : null)),
  soldOut: onlyTrue,
  comparisonTicketsAtSamePoint: numberOrNull,
  comparisonFinalTickets: numberOrNull,
  paceVsComparisonPct: numberOrNull,
  projectedFinalTickets: numberOrNull,
  projectedNetRevenue: numberOrNull,
  cappedAtCapacity: onlyTrue,
  projectedSellOutDate: textOrNull,
  confidence: oneOf("low", "medium", "high"),
  confidenceReasons: list(text),
  unavailableReason: textOrNull,
  projection: list(
    record({
      date: text,
      ticketsCum: numberOrNull,
      projectedTicketsCum: numberOrNull,
      comparisonTicketsCum: numberOrNull,
    }),
  ),
});
export type SalesForecast = Infer<typeof SalesForecast>;

const ForecastAnswer = record({ salesForecast: SalesForecast });

/** Without an event to compare with, the server takes the last edition. */
export const forecastQuery = (eventId: string, comparisonId: string) =>
  recordQuery({
    path: `events/${eventId}/sales-forecast`,
    params: { comparison_event_id: comparisonId || undefined },
    of: ForecastAnswer,
  });
