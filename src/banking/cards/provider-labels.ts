/*
 * Turns codes from the bank into translated text. Each label function looks its code up in a fixed
 * table of translation key endings and translates the match. The two differ on a miss: a card
 * purpose still shows its code, a collection method doesn't.
 */
import type { TFunction } from "i18next";

type Translate = TFunction<"banking">;

export const CARD_PURPOSES = {
  BUSINESS_EXPENSES: "businessExpenses",
  CLIENT_EXPENSES: "clientExpenses",
  MARKETING_EXPENSES: "marketingExpenses",
  OFFICE_SUPPLIES: "officeSupplies",
  ONLINE_PURCHASING: "onlinePurchasing",
  SUBSCRIPTIONS: "subscriptions",
  TEAM_EXPENSES: "teamExpenses",
  TRAVEL_EXPENSES: "travelExpenses",
  ENTERTAINMENT: "entertainment",
  SOFTWARE_SUBSCRIPTIONS: "softwareSubscriptions",
  OTHER: "other",
} as const;

const COLLECTION_METHODS = {
  CHARGE_ON_CHECKOUT: "collectionMethodChargeOnCheckout",
  OUT_OF_BAND: "collectionMethodOutOfBand",
  AUTO_CHARGE: "collectionMethodAutoCharge",
} as const;

/**
 * The own-property check matters because codes come from outside: plain indexing with
 * "constructor" would return an inherited function instead of undefined.
 */
const lookUp = <Value>(values: Record<string, Value>, code: string) =>
  Object.hasOwn(values, code) ? values[code] : undefined;

/** The label of one of the bank's codes; one that isn't listed reads "Other (PET CARE)". */
export const providerLabel = (code: string, labels: Record<string, string>, fallback: string): string =>
  lookUp(labels, code) ?? `${fallback} (${code.replaceAll("_", " ").trim().toUpperCase()})`;

export function cardPurposeLabel(code: string, t: Translate): string {
  const key = lookUp(CARD_PURPOSES, code);
  // The empty table forces the fallback form, so an unlisted purpose stays readable.
  return key ? t(`createCard.purpose.${key}`) : providerLabel(code, {}, t("createCard.purpose.other"));
}

export function collectionMethodLabel(method: string, t: Translate): string {
  const key = lookUp(COLLECTION_METHODS, method);
  return key ? t(`invoices.viewModal.${key}`) : t("status.unknown");
}
