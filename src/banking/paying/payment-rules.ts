// What single payments, batches and recurring payments have in common.
import { addYears } from "date-fns";
import { getI18n } from "react-i18next";
import { getFormat } from "@/kernel/format/useFormat";
import { asDayText } from "@/kit/date-picker/date-values";
import { parseBankingAmount } from "../money/amounts";
import { PAYOUT_PURPOSES, type PayoutPurpose } from "./payout-batch";

export const REFERENCE_LIMIT = 140;

/**
 * Adding a year to 29 February gives 28 February, because date-fns keeps to the days that the
 * month has.
 */
const latestPayOnDate = (today: Date): Date => addYears(today, 1);

export const payOnLimits = (today = new Date()) => ({ minDate: today, maxDate: latestPayOnDate(today) });

/**
 * Day texts such as "2027-03-01" sort as their dates do, so comparing text is enough. Both ends
 * count: with that day as today, "2028-03-01" passes and "2028-03-02" doesn't. An empty day fails
 * the first comparison.
 */
export const isPayOnDay = (day: string, today = new Date()): boolean =>
  day >= asDayText(today) && day <= asDayText(latestPayOnDate(today));

/**
 * Forgives spaces and capitals, so " Staff " gives "staff". Empty or unknown text gives undefined,
 * which paymentProblems reports as a missing purpose.
 */
export const readPurpose = (text: string): PayoutPurpose | undefined =>
  PAYOUT_PURPOSES.find((purpose) => purpose === text.trim().toLowerCase());

/**
 * A purpose outside the list is shown as it came instead of as a missing translation key.
 */
export const purposeLabel = (text: string): string =>
  readPurpose(text) ? getI18n().t(`vaultPayments:purpose.${readPurpose(text)}`) : text;

export const purposeOptions = () => PAYOUT_PURPOSES.map((value) => ({ value, label: purposeLabel(value) }));

export const recipientLabel = (name: string): string => name || getI18n().t("vaultPayments:builder.unnamedRecipient");

/** A calendar day, the same in every time zone; what is no day comes back as it is. */
export function formatBatchDate(text: string): string {
  // "2027-03-01T10:00" is cut to its first ten characters and gives 2027, 3 and 1. Empty text
  // gives a single 0.
  const parts = text.slice(0, 10).split("-").map(Number);
  // Boolean turns down both NaN and 0, so "2027-00-10" comes back unchanged.
  return parts.length === 3 && parts.every(Boolean)
    ? getFormat().venueDay(text.slice(0, 10), { fallback: text })
    : text;
}

export interface PaymentDraft {
  beneficiaryId: string;
  /** As typed. */
  amount: string;
  currency: string;
  reference: string;
  purpose: string;
}

/** The keys of the messages, by field. */
export function paymentProblems({ beneficiaryId, amount, currency, reference, purpose }: PaymentDraft) {
  // A field without a problem holds false, which worded drops. The amount isn't parsed until there
  // is a currency, so a missing currency isn't reported as a wrong amount too.
  return {
    beneficiaryId: !beneficiaryId && "recipientRequired",
    currency: !currency && "currencyRequired",
    amount: amount.trim()
      ? !!currency && !parseBankingAmount(amount, currency.toUpperCase()) && "amountInvalid"
      : "amountRequired",
    reference: reference.trim().length > REFERENCE_LIMIT && "referenceTooLong",
    purpose: !readPurpose(purpose) && "purposeRequired",
  };
}

/** Problems by field, in words. */
export const worded = (problems: Record<string, string | false>, say: (key: string) => string) =>
  Object.fromEntries(Object.entries(problems).flatMap(([field, key]) => (key ? [[field, say(key)]] : [])));
