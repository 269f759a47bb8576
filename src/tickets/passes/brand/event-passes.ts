/*
 * Defines the records that the brand's pass API answers with, and the paths and queries by which
 * the pass screens reach them. A record does double duty: the queries read answers with it through
 * `of`, and Infer derives the type from it, so a field is added in one place. Paths build on each
 * other from brand to pass type to its events, passes and redemptions; saveCoveredEvents writes to
 * the same path that coveredEventsQuery reads.
 */
import { apiClient } from "@/kernel/api/api-client";
import { amount, flag, id, list, moment, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import type { Attempt } from "@/kernel/form/useWrite";

/** An event that was added by hand, or whose ticket was chosen. Without a ticket the choice is automatic. */
const EligibleEvent = record({ eventId: id, ticketTypeId: text });
export type EligibleEvent = Infer<typeof EligibleEvent>;

/**
 * The optional fields can be null, whereas validUntil is a string that other code slices without a
 * null check.
 */
export const EventPassType = record({
  id,
  name: text,
  description: text,
  creditsPerPass: optional(number),
  /** A draft has none. */
  price: optional(amount),
  currency: text,
  maxInventory: optional(number),
  validityMode: oneOf("none", "fixed", "rolling"),
  validUntil: moment,
  rollingMonths: optional(number),
  seriesId: text,
  defaultTicketTypeStrategy: oneOf("cheapest_public", "mapped_only"),
  buyUrl: text,
  isArchived: flag,
  eligibleEvents: list(EligibleEvent),
  stats: record({
    passesSold: number,
    creditsUsed: number,
    creditsTotal: number,
    creditsOutstanding: number,
    redemptions: number,
    allocatedAmount: amount,
    unallocatedAmount: amount,
  }),
});
export type EventPassType = Infer<typeof EventPassType>;

const CoveredEvent = record({
  ...EligibleEvent.fields,
  name: text,
  startDate: moment,
  source: oneOf("manual", "series"),
  ticketTypeName: text,
});
export type CoveredEvent = Infer<typeof CoveredEvent>;

/**
 * Shared by sold passes and redemptions, which lets one buyer column serve both tables.
 */
const ofBuyer = { id, buyerName: text, buyerEmail: text, currency: text };

const SoldPass = record({
  ...ofBuyer,
  creditsUsed: number,
  creditsTotal: number,
  unallocatedAmount: amount,
  validUntil: moment,
  status: text,
  purchasedAt: moment,
});
export type SoldPass = Infer<typeof SoldPass>;

const Redemption = record({
  ...ofBuyer,
  eventId: text,
  eventName: text,
  amount,
  status: oneOf("redeemed", "cancelled"),
  redeemedAt: moment,
});
export type Redemption = Infer<typeof Redemption>;

export interface PassRef {
  brandId: string;
  passTypeId: string;
}

export const passesPage = (brandId: string) => `/brand/${brandId}/passes`;
export const passTypesPath = (brandId: string) => `brand/${brandId}/pass-types`;
/**
 * The id can come straight from the page's route, so it is encoded: a slash in it would otherwise
 * add a path segment.
 */
export const passTypePath = ({ brandId, passTypeId }: PassRef) =>
  `${passTypesPath(brandId)}/${encodeURIComponent(passTypeId)}`;

export const passTypesQuery = (brandId: string) => pagedQuery({ path: passTypesPath(brandId), of: EventPassType });
export const passTypeQuery = (pass: PassRef) => recordQuery({ path: passTypePath(pass), of: EventPassType });
export const coveredEventsQuery = (pass: PassRef) =>
  listQuery({ path: `${passTypePath(pass)}/events`, of: CoveredEvent });
export const soldPassesQuery = (pass: PassRef) => pagedQuery({ path: `${passTypePath(pass)}/passes`, of: SoldPass });
/**
 * Asks for one row of the same list that soldPassesQuery pages through; the answer is an empty
 * list while nothing has been sold.
 */
export const firstSoldPassQuery = (pass: PassRef) =>
  listQuery({ path: `${passTypePath(pass)}/passes`, params: { page: 1, per_page: 1 }, of: SoldPass });
export const redemptionsQuery = (pass: PassRef) =>
  pagedQuery({ path: `${passTypePath(pass)}/redemptions`, of: Redemption });

/** The save replaces the whole list, so it starts from the server's: a cached one would undo a colleague's change. */
export async function saveCoveredEvents(
  pass: PassRef,
  build: (eligible: EligibleEvent[]) => EligibleEvent[],
  attempt: Attempt,
) {
  // A staleTime of 0 makes fetchQuery go to the server even if the cache holds the type. `build`
  // gets that answer, so it has to describe a change to whatever list arrives rather than return
  // one prepared earlier. If the fetch fails, nothing is saved.
  const { eligibleEvents } = await queryClient.fetchQuery({ ...passTypeQuery(pass), staleTime: 0 });
  // Ids are strings here and numbers in the request. A blank ticketTypeId becomes 0 and so null,
  // while "202" is sent as 202.
  const events = build(eligibleEvents).map(({ eventId, ticketTypeId }) => ({
    event_id: Number(eventId),
    ticket_type_id: Number(ticketTypeId) || null,
  }));
  return apiClient.put(`${passTypePath(pass)}/events`, { events }, attempt);
}
