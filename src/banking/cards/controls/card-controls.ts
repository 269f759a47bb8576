// The bank keeps a card's controls as one nested record; the forms edit them as a flat one.
import { addDays, endOfDay, parseISO } from "date-fns";
import { readList, readRecord, readText } from "@/kernel/api/loose-values";
import { asDayText } from "@/kit/date-picker/date-values";
import { parseBankingAmount, readMoney, toTypedAmount, toWireAmount } from "../../money/amounts";
import { normaliseCodes } from "./merchant-categories";

type ApiControls = Record<string, unknown>;

/**
 * The keys are the form's limit fields and the values are the bank's interval codes. LimitField
 * and LIMIT_FIELDS derive from this, so a new entry also needs a value in controlsFromApi.
 */
export const INTERVALS = { perPayment: "PER_TRANSACTION", daily: "DAILY", monthly: "MONTHLY", total: "ALL_TIME" };
export type LimitField = keyof typeof INTERVALS;
export const LIMIT_FIELDS = Object.keys(INTERVALS) as LimitField[];

/**
 * The bank lists the usages that are blocked while the draft holds those that are allowed, so both
 * conversions invert.
 */
const USAGES = {
  online: "ONLINE",
  contactless: "CONTACTLESS",
  chip: "CHIP",
  international: "INTERNATIONAL",
  cashAllowed: "ATM_WITHDRAWAL",
};
type Toggle = keyof typeof USAGES;
const TOGGLES = Object.keys(USAGES) as Toggle[];
export const WAYS_TO_PAY = ["online", "contactless", "chip"] as const;

/** Amounts are as they were typed, and "" is no limit. */
export interface CardControlsDraft extends Record<LimitField, string>, Record<Toggle, boolean> {
  singleUse: boolean;
  currency: string;
  cashMonthly: string;
  merchantCategories: string[];
  activeFrom: string;
  activeTo: string;
}

export const CARD_CURRENCIES = ["USD", "GBP", "EUR", "AUD", "CAD", "CHF", "HKD", "JPY", "NZD", "SGD"];

const entriesOf = (list: unknown) => readList(list).map(readRecord);
const textsOf = (list: unknown) => readList(list).flatMap((each) => readText(each) ?? []);

/**
 * A missing or unreadable moment becomes "", the draft's form of no date.
 */
function dayOf(moment: unknown): string {
  const date = parseISO(readText(moment) ?? "");
  return Number.isNaN(date.getTime()) ? "" : asDayText(date);
}

export function controlsFromApi(controls: ApiControls | undefined, fallbackCurrency: string): CardControlsDraft {
  const held = readRecord(controls);
  const limits = readRecord(held.transaction_limits);
  // An empty currency falls back too. It is settled first because each amount below is read in it.
  const currency = readText(limits.currency) || fallbackCurrency;
  const amountOf = (list: unknown, interval: string) =>
    toTypedAmount(readMoney(entriesOf(list).find((entry) => entry.interval === interval)?.amount, currency));
  // A usage that is not in the blocked list reads as on.
  const isOn = (toggle: Toggle) => !textsOf(held.blocked_transaction_usages).includes(USAGES[toggle]);
  return {
    singleUse: held.allowed_transaction_count === "SINGLE",
    currency,
    perPayment: amountOf(limits.limits, INTERVALS.perPayment),
    daily: amountOf(limits.limits, INTERVALS.daily),
    monthly: amountOf(limits.limits, INTERVALS.monthly),
    total: amountOf(limits.limits, INTERVALS.total),
    online: isOn("online"),
    contactless: isOn("contactless"),
    chip: isOn("chip"),
    international: isOn("international"),
    cashAllowed: isOn("cashAllowed"),
    cashMonthly: amountOf(limits.cash_withdrawal_limits, INTERVALS.monthly),
    merchantCategories: normaliseCodes(textsOf(held.allowed_merchant_categories)),
    activeFrom: dayOf(held.active_from),
    activeTo: dayOf(held.active_to),
  };
}

/** Whatever the draft has no field for stays as `current` has it. Days begin and end by the viewer's clock. */
export function controlsToApi(draft: CardControlsDraft, current: ApiControls = {}): ApiControls {
  const limits = readRecord(current.transaction_limits);
  // Typed intervals replace the held ones, and held intervals the form doesn't know are kept. An
  // emptied field still has its key in `typed`, so its old limit is dropped rather than kept:
  // DAILY "500" and MONTHLY "" over held DAILY, MONTHLY and WEEKLY entries leave the new DAILY and
  // the old WEEKLY.
  const rebuilt = (list: unknown, typed: Record<string, string>) => [
    ...Object.entries(typed).flatMap(([interval, text]) => {
      const amount = toWireAmount(text, draft.currency);
      return amount ? { interval, amount } : [];
    }),
    ...entriesOf(list).filter(({ interval }) => !Object.hasOwn(typed, String(interval))),
  ];
  // An unchanged day returns the held moment as it is, so saving doesn't shift its time of day. A
  // new day becomes its local start, or its local end when endOfDay is passed, and "" becomes
  // null.
  function momentOf(day: string, held: unknown, toMoment = (start: Date) => start) {
    if (!day) return null;
    return day === dayOf(held) ? held : toMoment(parseISO(day)).toISOString();
  }
  // Turning cash off sends no monthly cash limit, even if the draft still has an amount. Blocked
  // codes outside USAGES are carried over, since the form has no toggle to show them.
  return {
    ...current,
    allowed_transaction_count: draft.singleUse ? "SINGLE" : "MULTIPLE",
    transaction_limits: {
      ...limits,
      currency: draft.currency,
      limits: rebuilt(limits.limits, Object.fromEntries(LIMIT_FIELDS.map((name) => [INTERVALS[name], draft[name]]))),
      cash_withdrawal_limits: rebuilt(limits.cash_withdrawal_limits, {
        [INTERVALS.monthly]: draft.cashAllowed ? draft.cashMonthly : "",
      }),
    },
    blocked_transaction_usages: [
      ...TOGGLES.filter((toggle) => !draft[toggle]).map((toggle) => USAGES[toggle]),
      ...textsOf(current.blocked_transaction_usages).filter((code) => !Object.values(USAGES).includes(code)),
    ],
    allowed_merchant_categories: normaliseCodes(draft.merchantCategories),
    active_from: momentOf(draft.activeFrom, current.active_from),
    active_to: momentOf(draft.activeTo, current.active_to, endOfDay),
  };
}

/**
 * "limits" holds the error that belongs to no single amount field.
 */
export type ControlErrors = Partial<Record<keyof CardControlsDraft | "limits", string>>;

/** The keys of the messages, in the catalogue "vaultCards". */
export function validateCardControls(draft: CardControlsDraft, today = asDayText(new Date())): ControlErrors {
  const { currency, activeFrom, activeTo } = draft;
  const errors: ControlErrors = {};
  if (!currency) errors.currency = "controls.errors.currencyRequired";
  // The cash amount is checked only while cash is allowed, because controlsToApi leaves it out
  // otherwise. Without a currency no amount can be parsed, so only the currency error shows.
  for (const name of draft.cashAllowed ? ([...LIMIT_FIELDS, "cashMonthly"] as const) : LIMIT_FIELDS)
    if (currency && draft[name].trim() && !parseBankingAmount(draft[name], currency))
      errors[name] = "controls.errors.amountInvalid";
  // The cash limit doesn't count towards this, and blanks count as empty.
  if (LIMIT_FIELDS.every((name) => !draft[name].trim())) errors.limits = "controls.errors.atLeastOneLimit";
  if (WAYS_TO_PAY.every((way) => !draft[way])) errors.online = "controls.errors.noWayToPay";
  // Days compare as text because they are written year first. Ending today is still allowed.
  if (activeTo && activeTo < today) errors.activeTo = "controls.errors.endPassed";
  // Runs last, so it replaces the message above when both hold. An empty start never triggers it.
  if (activeTo && activeTo < activeFrom) errors.activeTo = "controls.errors.endBeforeStart";
  return errors;
}

/**
 * An empty record would read as cash allowed, so a new card turns it off explicitly.
 */
export const freshControls = (currency: string): CardControlsDraft => ({
  ...controlsFromApi(undefined, currency),
  cashAllowed: false,
});

/**
 * The picker shows its tiles in this order.
 */
export const CARD_PRESETS = ["crew", "supplier", "subscriptions", "custom"] as const;
export type CardPreset = (typeof CARD_PRESETS)[number];

/** A crew still buys fuel and meals on the way home. */
const DAYS_AFTER_EVENT = 2;

/**
 * Starts from fresh controls and copies back only the fields the preset uses. A dropped value
 * isn't remembered: going from crew to subscriptions and back leaves the daily limit empty.
 */
export function applyCardPreset(
  preset: CardPreset,
  { currency, perPayment, daily, monthly, total, merchantCategories, activeTo }: CardControlsDraft,
  { event }: { event?: { endAt: string } } = {},
): CardControlsDraft {
  const fresh = { ...freshControls(currency), perPayment };
  if (preset === "supplier") return { ...fresh, total, merchantCategories, activeTo, singleUse: true };
  // With contactless and chip off, online is the one way to pay left.
  if (preset === "subscriptions") return { ...fresh, monthly, contactless: false, chip: false };
  // Only crew takes a day from the event; custom falls through to the same return with no last
  // day.
  const lastDay = preset === "crew" && event?.endAt ? addDays(parseISO(event.endAt), DAYS_AFTER_EVENT) : undefined;
  // For an event ending on 10 June this gives 12 June, but "" when chosen on 15 June, so a new
  // card isn't given an end that has already passed.
  return { ...fresh, daily, activeTo: lastDay && lastDay > new Date() ? asDayText(lastDay) : "" };
}
