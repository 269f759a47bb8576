/*
 * Holds the rules of the form for a new payment link: its starting values, its checks and the body
 * that is sent. The fields of both choices stay in the draft, so the checks and the body look at
 * the mode first and ignore the side not chosen.
 */
import { addYears, endOfDay, parseISO, startOfDay } from "date-fns";
import { toWireAmount } from "../amounts";

export const TITLE_LIMIT = 100;
const MOST_CURRENCIES = 10;

export interface PaymentLinkDraft {
  title: string;
  description: string;
  amountMode: "fixed" | "payerChooses";
  amount: string;
  currency: string;
  supportedCurrencies: string[];
  uses: "singleUse" | "reusable";
  expiry: "never" | "onDate";
  expiresOn: string;
  eventId: string;
}

export const newLinkDraft = (currency: string): PaymentLinkDraft => ({
  title: "",
  description: "",
  amountMode: "fixed",
  amount: "",
  currency,
  supportedCurrencies: [currency],
  uses: "singleUse",
  expiry: "never",
  expiresOn: "",
  eventId: "",
});

export const lastDayAllowed = (now: Date): Date => addYears(now, 1);

/** By field, the key of what is wrong with it. */
export function validatePaymentLinkDraft(draft: PaymentLinkDraft, now: Date) {
  const { length } = draft.title.trim();
  const isFixed = draft.amountMode === "fixed";
  const chosen = draft.supportedCurrencies.length;
  // An empty or unreadable date becomes an Invalid Date, for which every comparison is false; the
  // range below is therefore tested as "not within", which catches it.
  const day = parseISO(draft.expiresOn);
  // A picked day is midnight, so it's compared with the start of today: at 15:00 on 10 March, 10
  // March still passes. Without a currency only that is reported, as the amount can't be judged.
  const problems = [
    ["title", "titleRequired", !length],
    ["title", "titleTooLong", length > TITLE_LIMIT],
    ["currency", "currencyRequired", isFixed && !draft.currency],
    ["amount", "amountInvalid", isFixed && !!draft.currency && !toWireAmount(draft.amount, draft.currency)],
    ["supportedCurrencies", "currenciesRequired", !isFixed && !chosen],
    ["supportedCurrencies", "currenciesTooMany", !isFixed && chosen > MOST_CURRENCIES],
    [
      "expiresOn",
      "expiryInvalid",
      draft.expiry === "onDate" && !(day >= startOfDay(now) && day <= lastDayAllowed(now)),
    ],
  ] as const;
  return Object.fromEntries(problems.filter(([, , isFound]) => isFound).map(([name, key]) => [name, key] as const));
}

/**
 * The body has either an amount with its currency or supported_currencies, not both. A chosen date
 * lasts to the end of that day in the user's time zone and is sent in UTC.
 */
export const buildPaymentLinkBody = (draft: PaymentLinkDraft) => ({
  title: draft.title.trim(),
  description: draft.description.trim() || undefined,
  ...(draft.amountMode === "fixed"
    ? { amount: toWireAmount(draft.amount, draft.currency), currency: draft.currency }
    : { supported_currencies: [...draft.supportedCurrencies] }),
  reusable: draft.uses === "reusable",
  expires_at: draft.expiry === "onDate" ? endOfDay(parseISO(draft.expiresOn)).toISOString() : undefined,
  event_id: draft.eventId || undefined,
});
