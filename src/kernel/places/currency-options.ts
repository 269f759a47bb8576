import { COUNTRIES } from "./countries";

/** The currencies of all countries, for a select. */
export function currencyOptions(locale: string) {
  const names = new Intl.DisplayNames(locale, { type: "currency" });
  const codes = new Set(COUNTRIES.flatMap(({ currencies }) => Object.keys(currencies)));
  return [...codes].toSorted().map((value) => ({ value, label: `${value} – ${names.of(value)}` }));
}
