// A promotion in its editor. `currencies` are the event's, the main one first.
import { toServerId } from "@/kernel/api/server-id";
import type { TFunction } from "i18next";
import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import { toApiClock, toFieldClock } from "./wall-clock";
import type { Promotion, PromotionDiscount } from "../promotion-service";

/**
 * `none` is the one kind here that carries no value: rows of that kind send a null
 * `discountValue`.
 */
export const DISCOUNT_TYPES = ["percentage", "amount", "price", "none"];

export const MAX_CODE_LENGTH = 25;

/**
 * `discountType` decides which of the value fields counts: `percentage` for "percentage",
 * `amounts` for the kinds that `isAmountKind` accepts.
 */
export interface Discount {
  discountType: string;
  percentage: number | null;
  /** Minor units, by currency. */
  amounts: Record<string, number | null>;
  /**
   * Null means no limit of its own, and `itemOf` then leaves the key out of the request.
   */
  quantityLimit: number | null;
}

export interface PromotionDiscountRow extends Discount {
  /**
   * Rows made by `rowsOf` have none until the platform stores them; `itemOf` sends an id only when
   * there is one.
   */
  id?: string | null;
  ticketTypeID: string;
}

/** One discount on several ticket types. */
export interface NewDiscounts extends Discount {
  ticketTypeIDs: string[];
}

/**
 * `promotionToFormValues` hands out this very object as `first`, so a change must replace it and
 * its `amounts`. Writing into it would show up in the next form that opens.
 */
export const BLANK_DISCOUNTS: NewDiscounts = {
  ticketTypeIDs: [],
  discountType: "percentage",
  percentage: null,
  amounts: {},
  quantityLimit: null,
};

/**
 * Ticket types "a" and "b" at 20% become two rows at 20%. The copy is shallow: both rows hold the
 * same `amounts` object.
 */
export const rowsOf = ({ ticketTypeIDs, ...discount }: NewDiscounts): PromotionDiscountRow[] =>
  ticketTypeIDs.map((ticketTypeID) => ({ ...discount, ticketTypeID }));

export interface PromotionFormValues {
  name: string;
  codes: string[];
  /**
   * Both dates are in the field's form, with a "T" between day and time, and "" when there is
   * none.
   */
  startDate: string;
  endDate: string;
  useSharedQuantityLimit: boolean;
  /**
   * The number may stay here while `useSharedQuantityLimit` is off; `buildPromotionPayload` then
   * sends null instead.
   */
  sharedQuantityLimit: number | null;
  autoApplyMinQuantity: number | null;
  items: PromotionDiscountRow[];
  /** Stands for the rows while there are none. */
  first: NewDiscounts;
}

/**
 * Works by exclusion, so "amount", "price" and a kind not listed in `DISCOUNT_TYPES` all count as
 * money.
 */
export const isAmountKind = (discountType: string): boolean => !["", "none", "percentage"].includes(discountType);

/**
 * Codes are compared in this form, so " Winter10 " and "WINTER10" are the same code.
 */
export const codeKey = (code: string): string => code.trim().toLowerCase();

/** The `codeKey`s that a promotion can't take. Its own are never among them, even if another has one too. */
export function getCodesExcludingPromotion(promotions: Promotion[], promotion?: Promotion): Set<string> {
  const taken = new Set(promotions.flatMap(({ codes }) => codes.map(codeKey)));
  // Taking the promotion's own codes out comes last, because `promotions` may include that
  // promotion itself and its codes would otherwise block their own form.
  for (const code of promotion?.codes ?? []) taken.delete(codeKey(code));
  return taken;
}

/**
 * Trims, drops empty codes and keeps the first of equal ones. The comparison minds case, so "Uni"
 * and "UNI" both stay.
 */
const cleanCodes = (codes: readonly string[]) => [...new Set(codes.map((code) => code.trim()).filter(Boolean))];

export function discountToFormRow(discount: PromotionDiscount, currencies: string[]): PromotionDiscountRow {
  const { id, ticketTypeID, discountType, discountValue, quantityLimit } = discount;
  function amountIn(currency: string, place: number) {
    // Only the main currency, at place 0, falls back on the discount's own value. With GBP and
    // EUR, a value of 5 and no entries by currency, GBP gets 500 and EUR null, which `rowProblem`
    // then reports.
    const own = discount.currencies.find((each) => each.currency === currency)?.discountValue;
    return isAmountKind(discountType) ? decimalToMinor(own ?? (place ? null : discountValue), currency) : null;
  }
  // A stored limit of 0 turns into null, so the form shows it as no limit.
  return {
    id,
    ticketTypeID,
    discountType,
    percentage: discountType === "percentage" ? discountValue : null,
    amounts: Object.fromEntries(currencies.map((currency, place) => [currency, amountIn(currency, place)])),
    quantityLimit: quantityLimit || null,
  };
}

/**
 * Without a promotion this gives the values of an empty form. Limits of 0 become null, and a
 * shared limit above 0 is what switches `useSharedQuantityLimit` on.
 */
export const promotionToFormValues = (promotion: Promotion | undefined, currencies: string[]): PromotionFormValues => ({
  name: promotion?.name ?? "",
  codes: cleanCodes(promotion?.codes ?? []),
  startDate: toFieldClock(promotion?.startDate),
  endDate: toFieldClock(promotion?.endDate),
  useSharedQuantityLimit: (promotion?.sharedQuantityLimit ?? 0) > 0,
  sharedQuantityLimit: promotion?.sharedQuantityLimit || null,
  autoApplyMinQuantity: promotion?.autoApplyMinQuantity || null,
  items: promotion?.items.map((discount) => discountToFormRow(discount, currencies)) ?? [],
  first: BLANK_DISCOUNTS,
});

/**
 * Takes stored discounts and form rows alike, so saving and disabling send the same item shape.
 * The value and the currencies are added by the callers.
 */
const itemOf = ({ id, ticketTypeID, discountType, quantityLimit }: PromotionDiscount | PromotionDiscountRow) => ({
  ...(id && { id }),
  ticketTypeID: toServerId(ticketTypeID),
  discountType,
  ...(quantityLimit !== null && { quantityLimit }),
});

/** `now` is what the platform has stored. */
export function buildPromotionPayload(
  values: PromotionFormValues,
  [main = "", ...additional]: string[],
  now?: PromotionFormValues,
) {
  const sharedQuantityLimit = values.useSharedQuantityLimit ? values.sharedQuantityLimit : null;
  function valueIn({ discountType, percentage, amounts }: Discount, currency: string): number | null {
    // Back from minor units to a decimal number: 1900 in GBP is sent as 19.
    if (isAmountKind(discountType)) return Number(minorToDecimal(amounts[currency] ?? 0, currency));
    return discountType === "percentage" ? percentage : null;
  }
  // Only a date that is stored is sent as null: left out, it would stay.
  const dateIn = (field: "startDate" | "endDate") => toApiClock(values[field]) ?? (now?.[field] ? null : undefined);
  // A shared limit replaces the limit of every row: with 100 shared, a row limited to 5 is sent
  // with 100. While it is null each row keeps its own. The main currency's value goes in
  // `discountValue`, the others in `currencies`.
  return {
    name: values.name.trim(),
    codes: cleanCodes(values.codes),
    startDate: dateIn("startDate"),
    endDate: dateIn("endDate"),
    sharedQuantityLimit,
    autoApplyMinQuantity: values.autoApplyMinQuantity,
    items: (values.items.length ? values.items : rowsOf(values.first)).map((row) => ({
      ...itemOf({ ...row, quantityLimit: sharedQuantityLimit ?? row.quantityLimit }),
      discountValue: valueIn(row, main),
      currencies: additional.map((currency) => ({ currency, discountValue: valueIn(row, currency) })),
    })),
  };
}

/** The stored promotion, which the platform wants again with the request that takes it away. */
export const buildDisablePayload = ({ startDate, endDate, ...promotion }: Promotion) => ({
  name: promotion.name.trim(),
  codes: cleanCodes(promotion.codes),
  ...(startDate && { startDate }),
  ...(endDate && { endDate }),
  sharedQuantityLimit: promotion.sharedQuantityLimit,
  autoApplyMinQuantity: promotion.autoApplyMinQuantity,
  items: promotion.items.map((item) => ({
    ...itemOf(item),
    discountValue: item.discountValue,
    currencies: item.currencies,
  })),
});

/** Why a typed code can't be added. The sets hold `codeKey`s. */
export function codeProblem(code: string, own: ReadonlySet<string>, taken: ReadonlySet<string>) {
  // Letters and digits of any script pass. The `+` also turns down an empty code, and a space
  // inside one isn't allowed.
  if (!/^[\p{L}\p{M}\p{N}_-]+$/u.test(code)) return "codeInvalidChars";
  if (code.length > MAX_CODE_LENGTH) return "codeTooLong";
  // Checked before `taken`, so a code that is in both sets is reported as this promotion's own
  // duplicate.
  if (own.has(codeKey(code))) return "codeDuplicateCurrent";
  return taken.has(codeKey(code)) ? "codeDuplicateEvent" : undefined;
}

/** What is wrong with a row. A stored one may lack a currency that the event has gained since. */
export function rowProblem(row: PromotionDiscountRow, rows: PromotionDiscountRow[], currencies: string[]) {
  // Gives the first problem only, in the order of the checks.
  const { ticketTypeID, discountType, percentage, amounts } = row;
  if (!ticketTypeID) return "selectAtLeastOneTicket";
  // Compares objects, not contents: the first row of a ticket type passes and later ones are
  // refused. `row` must therefore be an element of `rows`; a copy would count as a duplicate.
  if (rows.find((other) => other.ticketTypeID === ticketTypeID) !== row) return "validation.ticketTypeAlreadyAdded";
  // Null and 0 are refused, 100 is accepted, 100.5 is not.
  if (discountType === "percentage" && !(percentage && percentage > 0 && percentage <= 100))
    return "validation.percentage";
  // One currency without a positive amount is enough: with GBP and EUR, `{ GBP: 500 }` fails.
  const lacksAmount = isAmountKind(discountType) && currencies.some((currency) => (amounts[currency] ?? 0) <= 0);
  return lacksAmount ? "validation.amounts" : undefined;
}

/** The rules over several fields; those of single numbers are their fields'. */
export function validatePromotionForm(
  { codes, startDate, endDate, items }: PromotionFormValues,
  { currencies, existingCodes }: { currencies: string[]; existingCodes: ReadonlySet<string> },
  t: TFunction<"events", "promotions">,
) {
  // `existingCodes` has to hold `codeKey`s, as `getCodesExcludingPromotion` returns them; raw
  // codes with capitals would never match.
  const isTaken = codes.some((code) => existingCodes.has(codeKey(code)));
  // Each entry is a message, or something falsy when the field is fine. Dates come both or not at
  // all, and an end equal to the start is refused. They are compared as text, which follows time
  // because the year comes first and the parts are padded.
  return {
    codes: isTaken && t("validation.promoCodesAlreadyExist"),
    startDate: endDate && !startDate && t("validation.startNeeded"),
    endDate: startDate && (endDate ? endDate <= startDate && t("validation.endAfterStart") : t("validation.endNeeded")),
    items: items.some((row) => rowProblem(row, items, currencies)) && t("validation.checkRows"),
  };
}
