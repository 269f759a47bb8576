/*
 * Reads one customer of a brand with their orders, and reads or changes their note and social
 * media links. An answer is parsed by the record schemas, and the customer is then mapped from the
 * raw answer. Orders come a few at a time; the query's select joins the pages into one set of
 * details. The cache key is made from the customer's path, so a refresh of that path finds the
 * details. The functions that save only send, and leave refreshing to their caller.
 */
import { infiniteQueryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readRecord } from "@/kernel/api/loose-values";
import { readPage } from "@/kernel/api/page";
import { field, flag, id, list, moment, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { UnreadableAnswer } from "@/kernel/api/record";
import { freshFor } from "@/kernel/cache/freshness";
import { listQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import type { Attempt } from "@/kernel/form/useWrite";
import { mapBrandCustomer, orderCurrencyOf } from "./brand-customer";
import { BRAND_CUSTOMERS_STALE_TIME, CUSTOMERS_PATH } from "../brand-customers.service";

const ORDERS_PAGE_SIZE = 5;

const OrderTicket = record({
  eventId: text,
  eventName: text,
  eventSlug: text,
  eventImageUrl: text,
  eventStartDate: text,
  venueName: text,
  venueCity: text,
});

const SentOrder = record(
  {
    orderId: id,
    eventId: text,
    status: text,
    email: text,
    purchasedAt: moment,
    /** A decimal. */
    netRevenue: optional(number),
    disableResale: flag,
    tickets: list(OrderTicket),
  },
  { otherNames: { purchasedAt: "orderDateTime", netRevenue: "totalCost" } },
);

/**
 * The currency is worked out from the order as sent, since SentOrder declares no field for it.
 */
const CustomerOrder = field((sent) => ({ ...parse(SentOrder, sent), currency: orderCurrencyOf(sent) }));
export type CustomerOrder = Infer<typeof CustomerOrder>;

const Details = record({
  billingFirstName: text,
  billingLastName: text,
  orderCount: optional(number),
  orders: list(CustomerOrder),
  note: text,
  consents: optional(list(record({ source: text, at: moment }))),
});

const CustomerDetails = field((sent) => {
  const details = parse(Details, sent);
  // The billing names only fill gaps: the raw answer is spread after them, so a firstName of its
  // own wins, even an empty one.
  const names = { firstName: details.billingFirstName, lastName: details.billingLastName };
  return { ...details, customer: mapBrandCustomer({ ...names, ...readRecord(sent) }) };
});
export type CustomerDetails = Infer<typeof CustomerDetails>;

export interface CustomerRef {
  brandId: string;
  customerId: string;
}

/**
 * Encoding keeps an id with a slash or a question mark within one segment of the path.
 */
export const customerPath = (customerId: string) => `${CUSTOMERS_PATH}/${encodeURIComponent(customerId)}`;

/** Each page brings the customer and some of their orders; the data is the customer with all orders so far. */
export const customerDetailsQuery = ({ brandId, customerId }: CustomerRef) =>
  infiniteQueryOptions({
    queryKey: [...keyOfPath(customerPath(customerId)), { brandId }],
    staleTime: freshFor(BRAND_CUSTOMERS_STALE_TIME),
    initialPageParam: 0,
    // The page parameter counts orders, not pages: 0, then 5 after a full first page.
    async queryFn({ pageParam: ordersOffset, signal }) {
      const params = { brandId, ordersLimit: ORDERS_PAGE_SIZE, ordersOffset };
      const { data } = await apiClient.get(customerPath(customerId), { params, signal });
      // Throwing on an answer without a customer means that each page in the cache has one, which
      // the uses of pages[0]! rely on.
      const [details] = readPage(CustomerDetails, data, "attributes").rows;
      if (!details) throw new UnreadableAnswer("The answer holds no customer.");
      return details;
    },
    // With 7 orders, the first page gives 0 + 5 < 7, so the next offset is 5; then 5 + 2 < 7 fails
    // and the paging ends. An empty page ends it too, whatever the count says, and a missing count
    // is taken as 0, so no second page is asked for.
    getNextPageParam: ({ orders, orderCount }, _, offset) =>
      orders.length && offset + orders.length < (orderCount ?? 0) ? offset + orders.length : undefined,
    select({ pages }): CustomerDetails {
      // A new order between two reads can shift the offsets, so that one order comes on both
      // pages. The map keeps it once, in its first place but as read last. Everything besides the
      // orders is taken from the first page.
      const orders = new Map(pages.flatMap((page) => page.orders).map((order) => [order.orderId, order]));
      return { ...pages[0]!, orders: [...orders.values()] };
    },
  });

/** The events that an order's tickets are for, each once. */
export function orderEventsOf(order: Pick<CustomerOrder, "eventId" | "tickets">) {
  const events = order.tickets.map((ticket) => {
    // A ticket without an event id takes the order's, and if that is empty too, its event name
    // serves as the id: "" and "Gala" give "Gala" for both.
    const [eventId, name] = [ticket.eventId || order.eventId, ticket.eventName.trim()];
    return {
      id: eventId || name,
      name: name || eventId,
      slug: ticket.eventSlug.trim() || null,
      imageUrl: ticket.eventImageUrl.trim() || null,
      startDate: ticket.eventStartDate.trim(),
      location: [ticket.venueName.trim(), ticket.venueCity.trim()].filter(Boolean).join(", "),
    };
  });
  // Tickets that yield neither id nor name are dropped. Of several with the same id the first is
  // kept, so ids 104, 104, 105 leave places 0 and 2, and the date and venue are those of the first
  // ticket.
  return events.filter((event, at) => event.id && events.findIndex((other) => other.id === event.id) === at);
}

/**
 * The order's own event goes first, then the first ticket that has one; "" means that none is
 * known.
 */
export const eventIdOfOrder = (order: CustomerOrder): string =>
  order.eventId || (order.tickets.find((ticket) => ticket.eventId)?.eventId ?? "");

/** An empty note removes it. */
export const saveCustomerNote = ({ brandId, customerId }: CustomerRef, note: string, attempt: Attempt) =>
  apiClient.put(`${customerPath(customerId)}/note`, { brandId, note }, attempt);

const SocialMediaLink = record({ id, socialMedia: text, url: text });
export type SocialMediaLink = Infer<typeof SocialMediaLink>;

export const socialMediaPath = (customerId: string) => `${customerPath(customerId)}/social-media`;

export const socialMediaQuery = ({ brandId, customerId }: CustomerRef) => ({
  ...listQuery({ path: socialMediaPath(customerId), of: SocialMediaLink, params: { brandId }, brandId }),
  staleTime: freshFor(BRAND_CUSTOMERS_STALE_TIME),
});

export interface SocialMediaDraft {
  /**
   * Set for a link that exists already; without it, or with "", saving adds a new one.
   */
  customerPropertyId?: string;
  name: string;
  url: string;
}

export function saveSocialMediaLink({ brandId, customerId }: CustomerRef, draft: SocialMediaDraft, attempt: Attempt) {
  const { customerPropertyId } = draft;
  // Name and address are trimmed here, so callers can pass them as typed. An undefined id drops
  // out of the JSON when a link is added.
  const body = { brandId, customerPropertyId, name: draft.name.trim(), url: draft.url.trim() };
  const path = socialMediaPath(customerId);
  return customerPropertyId
    ? apiClient.put(`${path}/${customerPropertyId}`, body, attempt)
    : apiClient.post(path, body, attempt);
}

export const deleteSocialMediaLink = ({ brandId, customerId }: CustomerRef, customerPropertyId: string) =>
  apiClient.delete(`${socialMediaPath(customerId)}/${customerPropertyId}`, { params: { brandId } });
