/*
 * Holds the shape of a recap and of its share links, and the queries that read them. The event's
 * own recap and the shared one use the same payload, so one report component can draw both; they
 * differ in path and in isPublic.
 */
import { onlyTrue } from "@/kernel/api/fallback-fields";
import { flag, id, list, moment, number, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { reportQuery } from "../usePreparingReportQuery";
import { numberOrNull, textOrNull } from "../report-fields";

/**
 * Spread into cities and sources, so that both lists count in the same way and mark their
 * remainder with other.
 */
const share = { orders: number, tickets: number, other: onlyTrue };

export const RecapPayload = record({
  event: record({ name: text, startDate: textOrNull, endDate: textOrNull, venue: textOrNull, city: textOrNull }),
  includeRevenue: onlyTrue,
  currency: textOrNull,
  computedAt: textOrNull,
  totals: record({
    tickets: number,
    orders: number,
    checkedIn: number,
    notArrived: number,
    /** From 0 to 1. */
    noShowRate: numberOrNull,
    netRevenue: numberOrNull,
  }),
  salesCurve: list(record({ date: text, ticketsCum: number, netRevenueCum: numberOrNull })),
  topCities: list(record({ city: text, country: textOrNull, ...share })),
  topSources: list(record({ source: textOrNull, untagged: onlyTrue, netRevenue: numberOrNull, ...share })),
});
export type RecapPayload = Infer<typeof RecapPayload>;

export const recapQuery = (eventId: string) =>
  reportQuery({ path: `events/${eventId}/recap`, at: "recap", of: RecapPayload });

/**
 * The token comes from the page's address. Encoding keeps it within one path segment, so "a/b" is
 * sent as "a%2Fb".
 */
export const sharedRecapQuery = (token: string) =>
  reportQuery({ path: `recaps/${encodeURIComponent(token)}`, at: "recap", of: RecapPayload, isPublic: true });

const RecapLink = record({
  id,
  sharePath: text,
  includeRevenue: flag,
  createdAt: moment,
  expiresAt: moment,
  expired: flag,
});
export type RecapLink = Infer<typeof RecapLink>;

export const linksPath = (eventId: string) => `events/${eventId}/recap-links`;
export const recapLinksQuery = (eventId: string) => listQuery({ path: linksPath(eventId), at: "links", of: RecapLink });
