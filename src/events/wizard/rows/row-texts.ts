import { formatCurrency } from "@/kernel/format/money";

/** "£25" and "£12.50". */
export const formatRowPrice = (amount: string | number, currency: string, locale: string): string =>
  formatCurrency(amount, currency, { trailingZeroDisplay: "stripIfInteger" }, locale);

/** "first, second and third". */
export const listOf = (items: string[], locale: string): string =>
  new Intl.ListFormat(locale, { style: "long", type: "conjunction" }).format(items);
