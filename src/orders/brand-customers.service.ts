/*
 * Reads a brand's customers in two ways, as a sorted and filtered page and as a short list of hits
 * while typing, and starts their export. Both readings are cached below the customers path, so one
 * refresh of that path reaches them. The page's search text is first sorted into name, email or
 * phone; the quick search sends its text as typed, only trimmed.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { readPage } from "@/kernel/api/page";
import { id, number, record, text, type Infer } from "@/kernel/api/record";
import { freshFor } from "@/kernel/cache/freshness";
import { pagedQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import { startedTaskOf } from "@/kernel/downloads/export-task";
import { useDebouncedValue } from "@/kit/browser/useDebouncedValue";
import { BrandCustomer } from "./customers/brand-customer";

/** All that is read of customers lies below this path: a write that changes an order refreshes it. */
export const CUSTOMERS_PATH = "crm/customers";
/**
 * Three minutes, in milliseconds.
 */
export const BRAND_CUSTOMERS_STALE_TIME = 180_000;
export const BRAND_CUSTOMERS_PAGE_SIZE = 25;
export const BRAND_CUSTOMERS_EXPORT_TASK_TYPE = "export_brand_customers";

/** The server's sort field of each column. Money is ranked by its worth in dollars. */
const CUSTOMER_SORT_FIELDS: Record<string, string> = {
  customer: "name",
  revenueImpact: "usdRatedImpactRevenue",
  visits: "eventsAttended",
  tickets: "ticketsPurchased",
  revenue: "usdRatedTotalRevenue",
  ticketsReferred: "referredTickets",
  clicksGenerated: "impressions",
  referredRevenue: "usdRatedReferredRevenue",
};

function looksLikePhone(typed: string): boolean {
  // Separators don't count: "+1 (555) 010" is reduced to "1555010", all digits, and so passes as a
  // phone number.
  const compact = typed.replaceAll(/[\s().+-]/g, "");
  const digits = compact.replaceAll(/\D/g, "").length;
  // Some other characters are tolerated if at least two digits make up 60 percent: "555x12" has 5
  // of 6 and passes, "12ab" has 2 of 4 and doesn't.
  return digits > 0 && (digits === compact.length || (digits >= 2 && digits >= 0.6 * compact.length));
}

/**
 * Whichever fields are filled, they hold the same trimmed term; `normalizeCustomerSearch` relies
 * on that when it takes the first value.
 */
export function brandCustomerSearchParams(
  typed: string,
): Partial<Record<`search${"Name" | "Email" | "Phone"}`, string>> {
  const term = typed.trim();
  if (term.length < 2) return {};
  if (term.includes("@")) return { searchEmail: term };
  // Phone searches start at five characters, so "123" searches nothing rather than falling through
  // to a name search.
  if (looksLikePhone(term)) return term.length < 5 ? {} : { searchPhone: term };
  return { searchName: term, searchEmail: term };
}

/** "" for a text that searches nothing. */
export const normalizeCustomerSearch = (typed: string): string =>
  Object.values(brandCustomerSearchParams(typed))[0] ?? "";

/** The page's `meta` holds `currencies` and `summaryRefreshing`. */
export const brandCustomersQuery = (brandId: string) =>
  pagedQuery({
    path: CUSTOMERS_PATH,
    of: BrandCustomer,
    at: "customers",
    brandId,
    // The server gets the page and the matching offset: page 3 at 25 rows starts at 50. A missing
    // or unknown sort column falls back to revenue impact.
    toParams: ({ audience = "all", page, per_page: limit, sort, direction = "desc", search = "" }) => ({
      brandId,
      audience,
      limit,
      page,
      offset: (Number(page) - 1) * Number(limit),
      sortBy: CUSTOMER_SORT_FIELDS[String(sort)] ?? CUSTOMER_SORT_FIELDS.revenueImpact,
      sortOrder: direction,
      ...brandCustomerSearchParams(String(search)),
    }),
  });

const CustomerHit = record({ id, name: text, email: text, orderCount: number });
type CustomerHit = Infer<typeof CustomerHit>;

/**
 * Starts with the key of the customers path so that refreshing the path covers the searches too.
 */
export const customerSearchKey = (brandId: string) => [...keyOfPath(CUSTOMERS_PATH), "search", brandId];

export async function searchCustomers(brandId: string, query: string, limit = 10): Promise<CustomerHit[]> {
  const { data } = await apiClient.post(`${CUSTOMERS_PATH}/search`, { brandId, query: query.trim(), limit });
  return readPage(CustomerHit, data, "customers").rows;
}

/** Searches once typing pauses, from two characters on. */
export function useBrandCustomerSearchQuery(brandId: string | undefined, typed: string, enabled = true) {
  // Trimmed after the pause, so a trailing space changes neither the key nor the request.
  const searchTerm = useDebouncedValue(typed, 300).trim();
  const query = useQuery({
    queryKey: [...customerSearchKey(brandId ?? ""), searchTerm],
    // The brand id is certain here because `enabled` stops the query without one.
    queryFn: () => searchCustomers(brandId!, searchTerm),
    enabled: enabled && !!brandId && searchTerm.length >= 2,
    staleTime: freshFor(BRAND_CUSTOMERS_STALE_TIME),
  });
  // The settled term is returned with the result, since it can lag 300 ms behind what is typed.
  return { ...query, searchTerm };
}

/** Gives the id of the task that makes the file. */
export const startCustomersExport = async (brandId: string): Promise<string> =>
  startedTaskOf(await apiClient.post(`${CUSTOMERS_PATH}/export`, { brandId }));
