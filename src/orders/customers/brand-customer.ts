// A brand's customer, and their money: amounts are decimals in each currency's major unit, as the API gives them.
import { readList, readRecord, readText, toNumberOr } from "@/kernel/api/loose-values";
import { field } from "@/kernel/api/record";

/** Amounts by upper-case currency code. */
export type MoneyMap = Record<string, number>;

/**
 * Anything without readable text becomes an empty string, which callers filter out as "no
 * currency".
 */
const toCurrencyCode = (code: unknown): string => (readText(code) ?? "").trim().toUpperCase();

/**
 * Amounts of a repeated code are not added up: the last entry wins, so "usd" with 5 followed by "
 * USD " with "7" gives { USD: 7 }.
 */
const revenueListToMap = (entries: unknown): MoneyMap =>
  Object.fromEntries(
    readList(entries)
      .map(readRecord)
      .map(({ currency, revenue }) => [toCurrencyCode(currency), toNumberOr(revenue)] as const)
      .filter(([code]) => code),
  );

/**
 * Booleans are kept as the words "true" and "false", so an opt-in sent as false becomes a
 * non-empty string. Compare the text instead of testing whether it is truthy.
 */
const textOf = (value: unknown, absent = "") =>
  typeof value === "boolean" ? String(value) : (readText(value) ?? absent);

/**
 * Accepts any value, even null, and fills the gaps. The name is the full name, else first and last
 * name trimmed, else "-": with only the last name "Rossi" it is "Rossi". The subscriber flag is
 * set by the text "yes" alone, so a boolean true leaves it false.
 */
export function mapBrandCustomer(value: unknown) {
  const sent = readRecord(value);
  const [firstName, lastName] = [textOf(sent.firstName), textOf(sent.lastName)];
  return {
    id: textOf(sent.customerId),
    firstName,
    lastName,
    name: textOf(sent.fullName) || `${firstName} ${lastName}`.trim() || "-",
    email: textOf(sent.email),
    phone: textOf(sent.phone, "-"),
    city: textOf(sent.city, " "),
    country: textOf(sent.country, " "),
    countryCode: textOf(sent.countryCode, " "),
    brandOptIn: textOf(sent.brandOptIn),
    brandSmsOptIn: textOf(sent.brandSmsOptIn),
    visits: toNumberOr(sent.eventsAttended),
    tickets: toNumberOr(sent.ticketsPurchased),
    ticketsReferred: toNumberOr(sent.referredTickets),
    clicksGenerated: toNumberOr(sent.impressions),
    revenueByCurrency: revenueListToMap(sent.totalRevenue),
    referredRevenueByCurrency: revenueListToMap(sent.referredRevenue),
    revenueImpactByCurrency: revenueListToMap(sent.impactRevenue),
    profileImageUrl: textOf(sent.profileImageUrl).trim() || null,
    fbUserId: textOf(sent.fbUserId).trim() || null,
    isSubscriberOnly: sent.isSubscriberOnly === "yes",
  };
}

/**
 * The reader and the type share a name, so one import can serve for both. The type is derived from
 * the mapper, so its fields are changed there.
 */
export const BrandCustomer = field(mapBrandCustomer);
export type BrandCustomer = ReturnType<typeof mapBrandCustomer>;

/**
 * Codes are normalised here as well, so maps with keys in lower case work too, and a missing map
 * gives no buckets.
 */
const bucketsOf = (map: MoneyMap | null | undefined) =>
  Object.entries(map ?? {})
    .map(([code, amount]) => ({ currency: toCurrencyCode(code), amount }))
    .filter(({ currency }) => currency);

export const amountInCurrency = (map: MoneyMap | null | undefined, code: string): number =>
  bucketsOf(map).find(({ currency }) => currency === toCurrencyCode(code))?.amount ?? 0;

/** What the map holds beside the currency that is shown. */
export const otherCurrencyBuckets = (map: MoneyMap | null | undefined, displayCode: string) =>
  bucketsOf(map)
    .filter(({ currency, amount }) => currency !== toCurrencyCode(displayCode) && Number.isFinite(amount) && amount)
    .toSorted((a, b) => a.currency.localeCompare(b.currency));

/**
 * The listed codes are compared as they stand, so they must already be upper-case; only the
 * preference is normalised. For EUR and USD with GBP preferred the result is USD. With no codes
 * the preference is returned even though nothing confirms it.
 */
export function pickDisplayCurrency(codes: readonly string[], preferred?: string | null): string {
  const wanted = toCurrencyCode(preferred);
  if (!codes.length) return wanted || "USD";
  return [wanted, "USD"].find((code) => codes.includes(code)) ?? codes[0]!;
}

/**
 * The code may be the currency itself, sit inside a currency object, or be in orderCurrency, and
 * the first non-empty one counts: { currency: { currency: "eur" } } gives "EUR". With none of them
 * the result is empty.
 */
export function orderCurrencyOf(order: unknown): string {
  const { currency, orderCurrency } = readRecord(order);
  return [currency, readRecord(currency).currency, orderCurrency].map(toCurrencyCode).find(Boolean) ?? "";
}

/**
 * Collects the codes of all three revenue maps and of the orders, without duplicates and sorted. A
 * currency with an amount of zero is still included, unlike in otherCurrencyBuckets.
 */
export function customerCurrencies(customer: BrandCustomer, orders: readonly unknown[] = []): string[] {
  const maps = [customer.revenueByCurrency, customer.referredRevenueByCurrency, customer.revenueImpactByCurrency];
  const codes = [...maps.flatMap(bucketsOf).map(({ currency }) => currency), ...orders.map(orderCurrencyOf)];
  return [...new Set(codes)].filter(Boolean).toSorted((a, b) => a.localeCompare(b));
}
