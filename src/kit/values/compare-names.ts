import { getI18n } from "react-i18next";

const orders = new Map<string | undefined, Intl.Collator>();

/** As the interface's language sorts them, with "Row 9" before "Row 10". */
export function compareNames(one: string, other: string): number {
  const language = getI18n()?.language;
  const order = orders.get(language) ?? new Intl.Collator(language, { numeric: true });
  orders.set(language, order);
  return order.compare(one, other);
}
