/*
 * Defines the shape of an event's payment plan and turns it into what the form and the API need. A
 * stored plan is read as PaymentPlan and becomes form values through settingsOf. Those values are
 * checked by validatePaymentPlan and reduced to a request body by toPaymentPlanBody. The preview
 * takes its own path: buildPaymentPlanPreviewRequest joins the values with a sample order, and
 * shares the down payment rules with the validation, so both reject the same deposits.
 */
import type { TFunction } from "i18next";
import { dictionary, flag, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { minorToDecimal } from "@/kernel/format/minor-units";
import type { TicketType } from "../ticket-type";

export const DOWN_PAYMENT_SCOPES = ["per_ticket", "per_order"];

/** Amounts are in major units. The duration is the days between two instalments; the two points are days before the event. */
export const PaymentPlanSettings = record({
  paymentPlanEnabled: flag,
  numberOfInstalments: optional(number),
  durationOfInstalments: optional(number),
  lastInstalment: optional(number),
  orderCancellation: optional(number),
  downPaymentMode: oneOf("percentage", "fixed"),
  downPaymentScope: text,
  downPaymentAmount: optional(number),
  perCurrencyDownPayment: dictionary(optional(number)),
  downPaymentPercent: optional(number),
});
export type PaymentPlanSettings = Infer<typeof PaymentPlanSettings>;

/** A plan that was only ever saved switched off has no figures, so the stored switch is what tells. */
export const PaymentPlan = record({ ...PaymentPlanSettings.fields, paymentPlanEnabled: optional(flag) });
export type PaymentPlan = Infer<typeof PaymentPlan>;

/**
 * False is a stored plan that is switched off; null alone means new. Testing for falsiness here
 * would mix up the two.
 */
export const isNewPlan = (plan: PaymentPlan): boolean => plan.paymentPlanEnabled === null;

/**
 * Gives the form definite values: a missing switch becomes off and an empty scope becomes
 * per_ticket. Call isNewPlan on the plan itself, since the null it looks for is gone from the
 * result.
 */
export const settingsOf = (plan: PaymentPlan): PaymentPlanSettings => ({
  ...plan,
  paymentPlanEnabled: !!plan.paymentPlanEnabled,
  downPaymentScope: plan.downPaymentScope || "per_ticket",
});

/**
 * Drops null and empty text, but keeps 0 and false, which are real values.
 */
const filled = (values: object) =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value !== null && value !== ""));

/**
 * The fields named here depend on the mode and are added back where they apply. Whatever stays in
 * schedule, downPaymentMode included, goes out in both modes, so a new setting is sent by default.
 */
export function toPaymentPlanBody(values: PaymentPlanSettings, currencies: string[]): object {
  const {
    paymentPlanEnabled,
    downPaymentScope,
    downPaymentAmount,
    perCurrencyDownPayment,
    downPaymentPercent,
    ...schedule
  } = values;
  if (!paymentPlanEnabled) return { paymentPlanEnabled };
  if (values.downPaymentMode === "percentage") return filled({ paymentPlanEnabled, ...schedule, downPaymentPercent });
  // An amount for a currency the event doesn't have is dropped, as is one that is null or 0.
  const amounts = Object.entries(perCurrencyDownPayment).filter(
    ([code, amount]) => currencies.includes(code) && (amount ?? 0) > 0,
  );
  // The per-currency amounts are sent even when none is left, as an empty object.
  return {
    ...filled({ paymentPlanEnabled, ...schedule, downPaymentScope, downPaymentAmount }),
    perCurrencyDownPayment: Object.fromEntries(amounts),
  };
}

/**
 * False marks a field without a problem, which lets a check be written as a condition followed by
 * && and its message key.
 */
type Problems = Record<string, string | false>;

/** The keys of the messages, below `paymentPlan.validation`. */
function downPaymentProblems(values: PaymentPlanSettings): Problems {
  const { downPaymentAmount: amount, downPaymentPercent: percent } = values;
  // Both ends are allowed: 1 and 100 pass, 0.5 and 101 don't. The fixed amount isn't looked at in
  // this mode, so a leftover value can't block a save.
  if (values.downPaymentMode === "percentage")
    return {
      downPaymentPercent:
        percent === null
          ? "downPaymentPercentageRequired"
          : (percent < 1 || percent > 100) && "downPaymentPercentageRange",
    };
  return {
    downPaymentScope: !values.downPaymentScope && "downPaymentScopeRequired",
    downPaymentAmount: amount === null ? "downPaymentAmountRequired" : amount < 1 && "downPaymentAmountAtLeastOne",
  };
}

/**
 * Returns translated messages by field name; an empty object means the plan is valid. A plan that
 * is switched off is never wrong, whatever its figures.
 */
export function validatePaymentPlan(values: PaymentPlanSettings, t: TFunction): Record<string, string> {
  if (!values.paymentPlanEnabled) return {};
  const { lastInstalment, orderCancellation, downPaymentMode } = values;
  // Both points count down to the event, so the cancellation needs the smaller number: with the
  // last instalment at 10, 9 passes and 10 fails. While either is null the comparison is skipped
  // and the required check below speaks instead.
  const problems: Problems = {
    ...downPaymentProblems(values),
    orderCancellation:
      orderCancellation !== null &&
      lastInstalment !== null &&
      orderCancellation >= lastInstalment &&
      "cancellationBeforeLastInstallment",
  };
  // An empty amount counts as 1 and passes, because a currency may go without its own. The dotted
  // name points at the entry within perCurrencyDownPayment.
  if (downPaymentMode === "fixed")
    for (const [code, amount] of Object.entries(values.perCurrencyDownPayment))
      problems[`perCurrencyDownPayment.${code}`] = (amount ?? 1) < 1 && "downPaymentAmountAtLeastOne";
  const required = ["numberOfInstalments", "durationOfInstalments", "lastInstalment", "orderCancellation"] as const;
  // Later entries win in fromEntries, but the names in the two lists can't clash on one plan:
  // orderCancellation is a problem only when it isn't null.
  return Object.fromEntries([
    ...required.filter((name) => values[name] === null).map((name) => [name, t("common:required")]),
    ...Object.entries(problems)
      .filter(([, key]) => key)
      .map(([name, key]) => [name, t(`events:paymentPlan.validation.${key}`)]),
  ]);
}

/** What a customer would buy. Amounts are in minor units. */
interface SampleOrder {
  currency: string;
  ticketPrice: number | null;
  ticketCount: number | null;
  table?: Pick<TicketType, "cost" | "depositPercent" | "minGuests" | "guestPrice">;
  guestCount?: number | null;
}

/** Null while the settings or the order don't make a plan. */
export function buildPaymentPlanPreviewRequest(values: PaymentPlanSettings, order: SampleOrder): object | null {
  const { numberOfInstalments, durationOfInstalments, lastInstalment, downPaymentMode } = values;
  const { downPaymentScope, downPaymentAmount, downPaymentPercent } = values;
  const { ticketPrice, ticketCount, table, guestCount } = order;
  // Zero is refused along with null here. The cancellation point isn't part of the request, so a
  // preview can appear before that field is filled in.
  if (!numberOfInstalments || !durationOfInstalments || !lastInstalment) return null;
  if (!ticketPrice || ticketPrice < 0 || !ticketCount || ticketCount < 1) return null;
  // A table without a minimum still needs one guest, and a missing guest count is taken as 0. With
  // a minimum of 4, 3 guests give no preview.
  if (table && ((guestCount ?? 0) < Math.max(1, table.minGuests ?? 0) || (table.depositPercent ?? 0) <= 0)) return null;
  if (Object.values(downPaymentProblems(values)).some(Boolean)) return null;

  // The decimals depend on the currency, so dividing by 100 would be wrong for some. An undefined
  // amount becomes 0.
  const major = (minor = 0) => Number(minorToDecimal(minor, order.currency));
  // Sends the down payment fields of the chosen mode alone. The table's fields are added when
  // there is a table, and its price per extra guest when that isn't 0.
  return {
    numberOfInstalments,
    durationOfInstalments,
    lastInstalment,
    downPaymentMode,
    ticketPrice: major(ticketPrice),
    ticketCount,
    ...(downPaymentMode === "fixed" ? { downPaymentScope, downPaymentAmount } : { downPaymentPercent }),
    ...(table && {
      isTable: true,
      tableDepositPercent: table.depositPercent,
      tableBaseCost: major(table.cost),
      tableMinGuests: table.minGuests ?? 0,
      tableGuestCount: guestCount,
      ...(!!table.guestPrice && { tableCostPerAdditionalGuest: major(table.guestPrice) }),
    }),
  };
}
