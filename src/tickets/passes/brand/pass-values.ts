/*
 * Turns a loaded pass type into form values and form values into a request body. A new form starts
 * from newPassValues, an edit from toPassValues; toPassBody then cuts the values down to the named
 * fields, with TOGETHER adding those that must travel with them.
 */
import { toSnakeCase } from "@/kernel/api/record";
import { minorUnitFactor } from "@/kernel/format/currencies";
import type { EventPassType } from "./event-passes";

export type PassValues = Omit<EventPassType, "id" | "buyUrl" | "isArchived" | "eligibleEvents" | "stats">;

/**
 * A null price makes the new pass a draft until one is entered.
 */
export const newPassValues = (currency: string): PassValues => ({
  name: "",
  description: "",
  creditsPerPass: null,
  price: null,
  currency,
  maxInventory: null,
  validityMode: "none",
  validUntil: "",
  rollingMonths: null,
  seriesId: "",
  defaultTicketTypeStrategy: "cheapest_public",
});

export function toPassValues(type: EventPassType, brandCurrency: string): PassValues {
  const { id: _id, buyUrl: _link, isArchived: _state, eligibleEvents: _events, stats: _stats, ...values } = type;
  // The form works with a plain day, so the time is cut off; a type without a currency takes the
  // brand's.
  return { ...values, currency: values.currency || brandCurrency, validUntil: values.validUntil.slice(0, 10) };
}

/** The figure that was typed stays when the currency changes: 54.00 pounds become 54 yen. */
export const samePriceIn = ({ price, currency }: PassValues, next: string): number | null =>
  price && Math.round((price * minorUnitFactor(next)) / minorUnitFactor(currency));

/** The expiry is one choice, and so are price and currency. */
export const TOGETHER: (keyof PassValues)[][] = [
  ["validityMode", "validUntil", "rollingMonths"],
  ["price", "currency"],
];

/** Only the given fields are sent, with those that belong to them. */
export function toPassBody(values: PassValues, names: string[] = Object.keys(values)): Record<string, unknown> {
  const { name, price, maxInventory, validityMode, validUntil, rollingMonths, seriesId } = values;
  // Date and months are cleared unless their mode is chosen, so switching from fixed to rolling
  // leaves no old date behind.
  const all = {
    ...values,
    name: name.trim(),
    price: price ?? "",
    maxInventory: maxInventory ?? "",
    validUntil: validityMode === "fixed" ? validUntil : null,
    rollingMonths: validityMode === "rolling" ? rollingMonths : null,
    seriesId: Number(seriesId) || null,
  };
  // With names ["price"] the second group matches, and the set becomes price and currency, the
  // repeated price counting once. If names is left out, every field is sent.
  const sent = new Set([...names, ...TOGETHER.filter((group) => group.some((each) => names.includes(each))).flat()]);
  return toSnakeCase(Object.fromEntries(Object.entries(all).filter(([each]) => sent.has(each))));
}
