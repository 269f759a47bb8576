// What the ticket form and the add-on form both check. Each check gives its message, or nothing.
import { currencyFractionDigits } from "@/kit/values/currency-digits";
import { readAmount, readCount, type CurrencyPriceValues, type Translate } from "./figures";

/** Messages by the path of their field: "ticketHolds.0.quantity". */
export type FieldErrors = Record<string, string>;

export type Findings = Record<string, string | false | null | undefined>;

export const onlyErrors = (findings: Findings): FieldErrors =>
  Object.fromEntries(Object.entries(findings).filter((entry): entry is [string, string] => !!entry[1]));

export const hasRefusedSymbols = (name: string): boolean => /[<>"`]/.test(name);

export const checkRequired = (text: string, t: Translate) => (text.trim() ? undefined : t("common:required"));

interface Need {
  isRequired?: boolean;
}

export function checkAmount(text: string, currency: string, t: Translate, { isRequired = false }: Need = {}) {
  if (!text.trim()) return isRequired ? t("common:required") : undefined;
  const amount = readAmount(text, currency);
  if (amount !== null) return amount < 0 ? t("events:tickets.validation.nonNegative") : undefined;
  const digits = currencyFractionDigits(currency);
  return t(digits ? "events:tickets.validation.amount" : "events:tickets.validation.wholeNumber", { digits });
}

export function checkCount(text: string | number, least: 0 | 1, t: Translate, { isRequired = false }: Need = {}) {
  if (!String(text).trim()) return isRequired ? t("common:required") : undefined;
  const count = readCount(text);
  if (count === null) return t("events:tickets.validation.wholeNumber");
  if (count >= least) return undefined;
  return t(least ? "events:tickets.validation.atLeastOne" : "events:tickets.validation.nonNegative");
}

/** What has a price needs one in every currency, or it would be given away in that one. */
export function checkCurrencyPrices(prices: readonly CurrencyPriceValues[], isPaid: boolean, t: Translate): Findings {
  const findings: Findings = {};
  for (const [index, { currency, faceValue }] of prices.entries()) {
    const isMissing = isPaid && !readAmount(faceValue, currency);
    findings[`currencies.${index}.faceValue`] =
      checkAmount(faceValue, currency, t) ?? (isMissing && t("events:addons.validation.priceRequiredPerCurrency"));
  }
  return findings;
}

interface NamedRow {
  id?: string | number;
  name: string;
}

const comparable = (name: string) => name.trim().toLowerCase();

/** Whether another row has the name. A row that isn't saved yet is known by the name that its form started with. */
export function isNameTaken(edited: NamedRow, rows: readonly NamedRow[], initialName = ""): boolean {
  const isEdited = (row: NamedRow) =>
    row.id && edited.id
      ? String(row.id) === String(edited.id)
      : !row.id && !edited.id && comparable(row.name) === comparable(initialName);
  const name = comparable(edited.name);
  return !!name && rows.some((row) => !isEdited(row) && comparable(row.name) === name);
}
