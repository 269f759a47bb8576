/*
 * Turns the server's answers about fans into checked records and builds the queries that fetch
 * them. A fan carries suggestions, each read by `FanMatchSuggestion`, which refuses those it can't
 * use. Where suggestions come without their customer, `suggestedCustomersQuery` looks the
 * customers up by id, and `bestSuggestion` joins them in before it chooses. `withCustomer` does
 * the joining in both places, so that order counts and the ticket buyer flag follow one rule.
 */
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readList, readRecord, toNumberOr, toPositiveSafeInteger } from "@/kernel/api/loose-values";
import { field, flag, list, number, optional, parse, record, text, UnreadableAnswer } from "@/kernel/api/record";
import { contentOf, type Infer } from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import { CUSTOMERS_PATH } from "@/orders/brand-customers.service";
import { fanListPath } from "./customer-links";

const CustomerSummary = record({ id: number, firstName: text, lastName: text, email: text, orderCount: number });
type CustomerSummary = Infer<typeof CustomerSummary>;

/**
 * `confidence` is held between 0 and 1: 1.7 becomes 1, and text that is no number becomes 0.
 */
const SentSuggestion = record({
  customerId: number,
  confidence: field((value) => Math.min(1, Math.max(0, toNumberOr(value)))),
  customer: optional(CustomerSummary),
  isTicketBuyer: flag,
  ticketOrderCount: number,
});

/** A customer who may be the fan. */
export const FanMatchSuggestion = field((value) => {
  // The default applies to a missing reason alone. A reason of null stays null and is accepted
  // below.
  const { reason = "email_local_part" } = readRecord(value);
  const isKnown = reason === null || reason === "email_local_part" || reason === "name_similarity";
  const suggestion = parse(SentSuggestion, value);
  // Throwing costs the fan this one suggestion, as `list` leaves out entries that can't be read.
  // An id of 0 is refused because the customer couldn't be looked up by it.
  if (!isKnown || !toPositiveSafeInteger(suggestion.customerId)) throw new UnreadableAnswer("Unknown suggestion");
  return withCustomer(suggestion, suggestion.customer);
});

/**
 * Takes the larger of the two order counts, so a suggestion with 0 and a customer with 3 give 3
 * and mark a ticket buyer. Neither the count nor the flag can go down, which makes it fine to call
 * this again on its own result once the customer has been looked up.
 */
function withCustomer(suggestion: Infer<typeof SentSuggestion>, customer: CustomerSummary | null) {
  const ticketOrderCount = Math.max(suggestion.ticketOrderCount, customer?.orderCount ?? 0);
  return { ...suggestion, customer, ticketOrderCount, isTicketBuyer: suggestion.isTicketBuyer || ticketOrderCount > 0 };
}
export type FanMatchSuggestion = Infer<typeof FanMatchSuggestion>;

/** Somebody who has had to do with the brand's social accounts. */
export const SocialFan = record({
  id: number,
  platform: text,
  username: text,
  name: text,
  profilePictureUrl: text,
  followerCount: optional(number),
  isVerified: flag,
  followsAccount: optional(flag),
  accountFollowsUser: optional(flag),
  lastActiveAt: text,
  customer: optional(CustomerSummary),
  isTicketBuyer: flag,
  ticketOrderCount: number,
  suggestions: list(FanMatchSuggestion),
});
export type SocialFan = Infer<typeof SocialFan>;

/** The list's `show`: all fans, or those with a customer or with suggestions for one. */
export const FAN_FILTERS = ["", "linked", "suggestions"] as const;

export const fansQuery = (brandId: string) =>
  pagedQuery({
    path: fanListPath(brandId),
    of: SocialFan,
    // `show` isn't sent itself but becomes one of two parameters. Spreading `false` adds nothing,
    // so the empty filter asks for all fans.
    toParams: ({ show, ...usual }) => ({
      ...usual,
      ...(show === "linked" && { linked: "1" }),
      ...(show === "suggestions" && { has_suggestions: "1" }),
    }),
  });

/** How many there are of each, where the server counts them. */
export const fanTotalsQuery = (brandId: string) =>
  queryOptions({
    queryKey: [...keyOfPath(fanListPath(brandId)), "totals"],
    queryFn: async ({ signal }) => {
      // Fetches one row, as just the count matters. Without a `total`, a page with nothing after
      // it still tells the number, 0 or 1; if more rows follow, the count stays undefined instead
      // of a wrong 1.
      const countOf = async (show: string) => {
        const first = await fansQuery(brandId).fetchPage({ page: 1, pageSize: 1, filters: { show } }, signal);
        return first.total ?? (first.hasMore ? undefined : first.rows.length);
      };
      // The names are matched by position, so they must keep the order of `FAN_FILTERS`. If one of
      // the requests fails, the totals fail as a whole.
      const [all, linked, suggestions] = await Promise.all(FAN_FILTERS.map(countOf));
      return { all, linked, suggestions };
    },
  });

const SentCustomer = record({
  customerId: number,
  billingFirstName: text,
  billingLastName: text,
  ...CustomerSummary.fields,
});

/** Null for a customer that the brand doesn't have. */
async function getCustomerSummary(brandId: string, id: number): Promise<CustomerSummary | null> {
  const { data } = await apiClient.get(`${CUSTOMERS_PATH}/${id}`, { params: { brandId } });
  // The customer is expected as the first entry of a list in `attributes`; an empty list means
  // there is none.
  const [sent] = readList(readRecord(contentOf(data)).attributes);
  if (!sent) return null;
  const {
    customerId,
    billingFirstName: firstName,
    billingLastName: lastName,
    email,
    orderCount,
  } = parse(SentCustomer, sent);
  // A `customerId` of 0 gives way to the id that was asked for, so the result can still be found
  // under it.
  return { id: customerId || id, firstName, lastName, email, orderCount };
}

/** The customers behind suggestions that came without them, by id. One who can't be read is left out. */
export function suggestedCustomersQuery(brandId: string, ids: readonly number[]) {
  // Removes duplicates and sorts by number, so 12, 3, 7 and 7, 12, 3 both give the key "3,7,12"
  // and share one cache entry.
  const sorted = [...new Set(ids)].toSorted((a, b) => a - b);
  return queryOptions({
    queryKey: [...keyOfPath(CUSTOMERS_PATH), "suggested", brandId, sorted.join(",")],
    async queryFn() {
      // Each lookup catches its own failure, so one bad customer doesn't lose the others. If all
      // fail, the query still succeeds, with an empty object.
      const found = await Promise.all(sorted.map((id) => getCustomerSummary(brandId, id).catch(() => null)));
      return Object.fromEntries(found.flatMap((customer) => (customer ? [[customer.id, customer]] : [])));
    },
    enabled: sorted.length > 0,
    staleTime: 180_000,
  });
}

/** The suggestion to show: a ticket buyer before anybody else. */
export function bestSuggestion(
  { suggestions }: Pick<SocialFan, "suggestions">,
  customers: Partial<Record<number, CustomerSummary>> = {},
): FanMatchSuggestion | undefined {
  // A customer sent with the suggestion goes before one looked up. Joining has to come before the
  // choice, since the looked-up order count may be what reveals a ticket buyer.
  const known = suggestions.map((each) => withCustomer(each, each.customer ?? customers[each.customerId] ?? null));
  // The server's order decides among several ticket buyers, and also when there is none. A fan
  // without suggestions gives undefined.
  return known.find(({ isTicketBuyer }) => isTicketBuyer) ?? known[0];
}

/**
 * With one name missing, the other stands alone without a stray space; with both missing, the
 * e-mail address is used.
 */
export const customerNameOf = ({ firstName, lastName, email }: CustomerSummary): string =>
  [firstName, lastName].filter(Boolean).join(" ") || email;
