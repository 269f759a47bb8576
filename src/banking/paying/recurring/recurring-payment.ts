/*
 * Covers a recurring payment from draft to bank and back: a draft is checked, turned into a
 * request body and posted, and the answers are read through one record shape. The date functions
 * all rest on one day-by-day search, which the form uses for the first payment and an approval or
 * resumption uses for the next. Days travel as text and are compared as text, which gives the
 * right order only while year, month and day stand in that order with leading zeros. Labels and
 * failure texts come out as message keys or translated text.
 */
import { addDays, getDate, getDay, getDaysInMonth, max, startOfMonth } from "date-fns";
import { getI18n } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureCode } from "@/kernel/api/failures";
import { readText } from "@/kernel/api/loose-values";
import { field, id, number, oneOrNull, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { getFormat } from "@/kernel/format/useFormat";
import { asDayText, parseDateValue } from "@/kit/date-picker/date-values";
import { camelCase } from "@/kit/values/camel-case";
import { money, toWireAmount } from "../../money/amounts";
import { bankRecord } from "../../money/bank-record";
import { bankingKey } from "../../banking-keys";
import { bankingPagedQuery } from "../../requests/banking-lists";
import { bankingPath } from "../../requests/banking-reads";
import type { BankingAttempt } from "../../useBankingWrite";
import { formatBatchDate, isPayOnDay, paymentProblems, type PaymentDraft } from "../payment-rules";

const PATH = "recurring-payments";

/**
 * Monday has to stay at index 0: weekdayOf and weekdayLabel both calculate with these positions.
 */
export const WEEKDAYS = ["monday", "tuesday", "wednesday", "thursday", "friday", "saturday", "sunday"];

/**
 * One list serves as the type, as the values accepted for `pendingAction`, and as the last part of
 * the path in changeRecurringPayment.
 */
const ACTIONS = ["approve", "decline", "pause", "resume", "stop"] as const;
export type RecurringAction = (typeof ACTIONS)[number];

const Person = record({ id: optional(id), name: text });

/**
 * `day` holds a weekday name or a day of the month, depending on `every`, so its readers look at
 * `every` before they use it. A missing status is read as "".
 */
export const RecurringPayment = bankRecord({
  id,
  version: number,
  /** "awaiting_approval" is read as "awaitingApproval". */
  status: field((value) => camelCase(readText(value) ?? "")),
  beneficiaryId: text,
  recipient: record({ name: text, bankHint: text }),
  amount: money,
  reference: text,
  every: text,
  day: text,
  startsOn: text,
  endsOn: text,
  nextOn: text,
  /** The day of its latest payment, where that one failed. */
  lastFailedOn: text,
  createdBy: Person,
  approvedBy: Person,
  /** A change that the bank hasn't confirmed yet. */
  pendingAction: oneOrNull(...ACTIONS),
});
export type RecurringPayment = Infer<typeof RecurringPayment>;

export const recurringPaymentsQuery = (brandId: string) =>
  bankingPagedQuery({ key: bankingKey(PATH, "list")(brandId), path: PATH, of: RecurringPayment });

/**
 * The weekday and the day of the month are held side by side; only the one that fits `every` is
 * sent.
 */
export interface RecurringPaymentDraft extends PaymentDraft {
  every: "week" | "month" | "once";
  weekday: string;
  monthDay: string;
  startsOn: string;
  endsOn: string;
  eventId: string;
}

/**
 * Accepts 31 for any month, since firstDueFrom brings it down to the length of a shorter one.
 */
const isMonthDay = (day: string) => /^\d{1,2}$/.test(day.trim()) && Number(day) >= 1 && Number(day) <= 31;

/** Those of its fields that say when it pays, and which must always agree with its first day. */
type Rhythm = Record<"every" | "weekday" | "monthDay", string>;

/**
 * getDay counts from Sunday as 0, so the shift makes Monday (1 + 6) % 7 = 0 and Sunday (0 + 6) % 7
 * = 6.
 */
const weekdayOf = (day: Date): string => WEEKDAYS[(getDay(day) + 6) % 7]!;

/** The weekday and the day of the month of the first payment. */
export function daysOfFirst(startsOn: string): Partial<Omit<Rhythm, "every">> {
  // A text that is no date gives an empty object, so spreading the result overwrites nothing.
  const first = parseDateValue(startsOn);
  return first ? { weekday: weekdayOf(first), monthDay: String(getDate(first)) } : {};
}

/**
 * Tries one day after another until one is due, the starting day included. Callers must pass a
 * weekday from WEEKDAYS or a day of the month from 1 to 31: nothing else ever matches, and the
 * recursion would not end. With valid input it stops within about a month.
 */
function firstDueFrom(day: Date, rhythm: Rhythm): string {
  const { every, weekday, monthDay } = rhythm;
  // A day that the month lacks falls on its last day: 31 in April becomes min(31, 30) = 30, so no
  // month is skipped.
  const isDue =
    every === "week" ? weekdayOf(day) === weekday : getDate(day) === Math.min(Number(monthDay), getDaysInMonth(day));
  return isDue ? asDayText(day) : firstDueFrom(addDays(day, 1), rhythm);
}

/** The first payment once the others have changed: in the same month where it can be, and never before today. */
export function firstDayFor(rhythm: Rhythm & { startsOn: string }, today: Date): string {
  const { every, monthDay, startsOn } = rhythm;
  const first = parseDateValue(startsOn) ?? today;
  // A single payment has no rhythm to follow, and a half-typed day of the month can't be searched
  // for, so both keep the day they have.
  if (every === "once" || (every === "month" && !isMonthDay(monthDay))) return startsOn;
  // A monthly search starts at the first of the month, so the day can also move forward. From 20
  // June, choosing 5 gives 5 June if today is 1 June, but 5 July if today is 10 June.
  return firstDueFrom(max([today, every === "week" ? first : startOfMonth(first)]), rhythm);
}

/** What an approval or a resumption today would pay first; "" where its last payment date comes before that. */
export function nextDayFrom(today: Date, { every, day, startsOn, endsOn }: RecurringPayment): string {
  const first = max([today, parseDateValue(startsOn) ?? today]);
  // A rhythm that isn't recognised must not reach firstDueFrom; the later of today and the first
  // day stands in for it.
  const isKnown = every === "week" ? WEEKDAYS.includes(day) : every === "month" && isMonthDay(day);
  const next = isKnown ? firstDueFrom(first, { every, weekday: day, monthDay: day }) : asDayText(first);
  // The last day itself still counts. On Wednesday 10 January 2024 a Monday payment is next due on
  // the 15th, which an end on the 15th allows and one on the 14th doesn't.
  return endsOn && next > endsOn ? "" : next;
}

/** The keys of the messages, by field. */
export function validateRecurringDraft(draft: RecurringPaymentDraft, today: Date) {
  const { every, monthDay, startsOn, endsOn } = draft;
  // A field without a problem holds a falsy value instead of a key. The last day may equal the
  // first, and a single payment isn't checked for one.
  return {
    ...paymentProblems(draft),
    monthDay: every === "month" && !isMonthDay(monthDay) && "monthDay",
    startsOn: !isPayOnDay(startsOn, today) && "startsOn",
    endsOn: every !== "once" && !!endsOn && endsOn < startsOn && "endsOn",
  };
}

export function buildRecurringPaymentBody(draft: RecurringPaymentDraft, timeZone: string | undefined) {
  const { every } = draft;
  const currency = draft.currency.toUpperCase();
  // An amount that can't be converted goes out as typed, trimmed. The same currency is paid and
  // paid from, and a last day left over in the draft is dropped for a single payment.
  return {
    beneficiary_id: draft.beneficiaryId,
    amount: toWireAmount(draft.amount, currency) ?? draft.amount.trim(),
    currency,
    pay_from_currency: currency,
    reference: draft.reference.trim() || undefined,
    purpose: draft.purpose,
    every,
    day: { week: draft.weekday, month: Number(draft.monthDay), once: undefined }[every],
    starts_on: draft.startsOn,
    ends_on: (every !== "once" && draft.endsOn) || undefined,
    event_id: draft.eventId || undefined,
    time_zone: timeZone || undefined,
  };
}
export type RecurringPaymentBody = ReturnType<typeof buildRecurringPaymentBody>;

export async function createRecurringPayment(brandId: string, body: RecurringPaymentBody, attempt: BankingAttempt) {
  // The request id belongs to the attempt, so posting with the same attempt repeats the same id.
  const answer = await apiClient.post(bankingPath(brandId, PATH), { ...body, request_id: attempt.requestId }, attempt);
  return readAnswer(record({ item: RecurringPayment }), answer).item;
}

export interface RecurringChange {
  payment: RecurringPayment;
  action: RecurringAction;
}

export function changeRecurringPayment(brandId: string, { payment, action }: RecurringChange, attempt: BankingAttempt) {
  const path = bankingPath(brandId, `${PATH}/${encodeURIComponent(payment.id)}/${action}`);
  // Sends the version the caller was looking at, not a freshly read one; VERSION_CONFLICT has its
  // own text below.
  return apiClient.post(path, { expected_version: payment.version }, attempt);
}

/** The first of January 2024 was a Monday. */
export const weekdayLabel = (name: string): string =>
  WEEKDAYS.includes(name) ? getFormat().venueDay(`2024-01-0${WEEKDAYS.indexOf(name) + 1}`, { weekday: "long" }) : name;

export function recurringScheduleLabel({ every, day, startsOn }: Pick<RecurringPayment, "every" | "day" | "startsOn">) {
  // A weekly or monthly payment whose `day` doesn't fit falls through to "other" instead of
  // showing a wrong day.
  if (every === "week" && WEEKDAYS.includes(day)) return { key: "week", values: { weekday: weekdayLabel(day) } };
  if (every === "month" && isMonthDay(day)) return { key: "month", values: { day: Number(day) } };
  if (every === "once") return { key: "once", values: { date: formatBatchDate(startsOn) } };
  return { key: every === "day" ? "day" : "other", values: {} };
}

/**
 * The key type admits undefined so that a failure without a code can be looked up directly.
 */
const FAILURE_TEXTS = new Map<string | undefined, string>([
  ["SECOND_PERSON_REQUIRED", "recurring.errors.secondPersonRequired"],
  ["RECURRING_PAYMENT_REJECTED", "recurring.errors.rejected"],
  ["VERSION_CONFLICT", "recurring.errors.conflict"],
  ["CHANGE_IN_PROGRESS", "recurring.errors.changeInProgress"],
  ["INVALID_CHANGE", "recurring.errors.invalidChange"],
  ["RECIPIENT_CHANGED", "recurring.errors.recipientChanged"],
  ["TRANSFERS_PAUSED", "recurring.errors.transfersPaused"],
  ["NOT_OWNER_OR_ADMIN", "recurring.errors.notOwnerOrAdmin"],
  ["RECURRING_PAYMENT_NOT_FOUND", "recurring.errors.notFound"],
  ["VALIDATION_FAILED", "recurring.errors.checkDetails"],
  ["PAY_FROM_UNSUPPORTED", "recurring.errors.payFromUnsupported"],
  ["RECIPIENT_CURRENCY_MISMATCH", "recurring.errors.recipientCurrency"],
  ["PAY_ON_INVALID", "recurring.errors.startsOn"],
  ["RECIPIENT_REVIEW_REQUIRED", "builder.errors.recipientReview"],
  ["RECIPIENT_CANNOT_RECEIVE", "builder.errors.recipientCannotReceive"],
  ["EVENT_NOT_FOUND", "builder.errors.eventGone"],
]);

/**
 * Gives undefined for a code that isn't listed, which leaves the caller to choose a general text.
 */
export function recurringFailureText(failure: unknown, currency: string | undefined): string | undefined {
  const key = FAILURE_TEXTS.get(failureCode(failure));
  return key && getI18n().t(`vaultPayments:${key}`, { currency });
}
