// The booking form's values and rules. Its prices are minor units; null is empty, NaN what can't be read.
import { withEdits, type Undivided } from "@/kernel/form/form-values";
import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import type { GroupBooking, GroupBookingInput, GroupBookingLineItem, PurchaserInput } from "./group-booking";

/**
 * The API's line with its numbers made editable: prices are minor units here, not decimal texts.
 * An empty `referenceId` means that nothing is chosen yet.
 */
export interface CartLine extends Pick<GroupBookingLineItem, "itemType" | "referenceId" | "itemName"> {
  quantity: number | null;
  /**
   * Null is no price, which leads to a warning beside priced lines; 0 is a price that was meant.
   */
  unitPrice: number | null;
}

/**
 * Has no id, so `checkBooking` refuses a row that was added and left alone.
 */
export const EMPTY_LINE: CartLine = { itemType: "ticket", referenceId: "", itemName: "", quantity: 1, unitPrice: null };

/**
 * Looks for lines in three places: the booking's own lines, then its single ticket type, and else
 * one empty row to start from.
 */
function linesOf(booking: GroupBooking | undefined, currency: string): CartLine[] {
  // A quantity of 0 opens as 1. Prices are read with the digits of the currency passed in, not of
  // the line's own `priceCurrency`.
  if (booking?.lineItems.length)
    return booking.lineItems.map(({ itemType, referenceId, itemName, quantity, unitPrice }) => ({
      itemType,
      referenceId,
      itemName,
      quantity: quantity || 1,
      unitPrice: decimalToMinor(unitPrice, currency),
    }));
  if (!booking?.optionMatrixRecordId) return [EMPTY_LINE];
  // Under a lump sum the unit price isn't carried over, so the line doesn't seem to have a price
  // of its own.
  const unitPrice = booking.totalPrice ? null : decimalToMinor(booking.unitPrice, currency);
  return [{ ...EMPTY_LINE, referenceId: booking.optionMatrixRecordId, quantity: booking.seats || 1, unitPrice }];
}

/**
 * The new customer's name and contact fields start empty even where the booking has a purchaser:
 * they serve to enter another one, and the present one is held by `customerId`.
 */
export const buildGroupBookingFormValues = (booking: GroupBooking | undefined, currency: string) => ({
  companyName: booking?.companyName ?? "",
  purchaser: {
    mode: (booking?.customerId ? "existing" : "new") as "existing" | "new",
    customerId: booking?.customerId ?? "",
    firstName: "",
    lastName: "",
    email: "",
    phone: "",
  },
  lineItems: linesOf(booking, currency),
  lumpSum: !!booking?.totalPrice,
  totalPrice: decimalToMinor(booking?.totalPrice, currency),
  poNumber: booking?.poNumber ?? "",
  paymentTerms: booking?.paymentTerms ?? "net_30",
  budgetCode: booking?.budgetCode ?? "",
  costCentre: booking?.costCentre ?? "",
  invoiceNumber: booking?.invoiceNumber ?? "",
  requiresApproval: booking?.requiresApproval ?? false,
  notes: booking?.notes ?? "",
  /** Of the copy that the others were typed over, also after a reload. */
  version: booking?.version,
});
export type BookingValues = ReturnType<typeof buildGroupBookingFormValues>;

/** The keys of the messages, by field. The fields themselves refuse what is no amount. */
export function checkBooking(
  { lineItems, lumpSum, totalPrice }: BookingValues,
  currency: string,
): Record<string, string> {
  // `Number.isInteger` already fails null, NaN and 2.5, so the comparison with 1 just has to catch
  // 0 and negative numbers.
  const isBad = ({ referenceId, quantity }: CartLine) => !referenceId || !Number.isInteger(quantity) || quantity! < 1;
  if (lineItems.some(isBad)) return { lineItems: "cart.lineError" };
  // An empty cart passes the check above, since it has no bad line, and is caught here.
  if (!lineItems.some(({ itemType }) => itemType === "ticket")) return { lineItems: "cart.needTicket" };

  // A price of 0 counts, so a free line needs a currency too. Under a lump sum the unit prices
  // aren't looked at.
  const isPriced = lumpSum ? totalPrice !== null : lineItems.some(({ unitPrice }) => unitPrice !== null);
  // `Number` turns null into 0, and NaN is not above 0, so an empty or unreadable lump sum is
  // refused like 0. Both problems can be returned together, as for a lump sum of 0 without a
  // currency.
  return {
    ...(lumpSum && !(Number(totalPrice) > 0) && { totalPrice: "errors.totalPrice" }),
    ...(isPriced && !currency && { lineItems: "errors.currency" }),
  };
}

/**
 * A text of spaces counts as empty. Null is sent, unlike undefined, so clearing a field reaches
 * the API.
 */
const orNull = (text: string) => text.trim() || null;

/** Nothing where the purchaser is the booking's own. */
export function purchaserInputOf({ purchaser }: BookingValues, booking?: GroupBooking): PurchaserInput | undefined {
  // For a new booking there is no id to compare with, so the chosen customer is passed on.
  if (purchaser.mode === "existing")
    return purchaser.customerId === booking?.customerId ? undefined : { customerId: Number(purchaser.customerId) };
  // In this mode the details are returned even when the booking already has a purchaser, so saving
  // asks for a new one.
  return {
    purchaserFirstName: purchaser.firstName.trim(),
    purchaserLastName: purchaser.lastName.trim(),
    purchaserEmail: purchaser.email.trim(),
    purchaserPhone: orNull(purchaser.phone),
  };
}

/**
 * The reverse of `buildGroupBookingFormValues`. It expects values that passed `checkBooking`, as
 * the ids and quantities are turned into numbers without a further check.
 */
export function toGroupBookingInput(
  values: BookingValues,
  currency: string,
  booking?: GroupBooking,
): GroupBookingInput {
  // Tests for null rather than falsiness, so that a price of 0 is written as a price.
  const priceOf = (minor: number | null) => (minor === null ? null : minorToDecimal(minor, currency));
  // `expectedVersion` comes from the form values, not from `booking`, so it names the copy that
  // was typed over even if a newer one has been loaded since.
  return {
    purchaser: purchaserInputOf(values, booking),
    expectedCustomerId: booking && Number(booking.customerId),
    expectedPurchaserVersion: booking?.purchaserVersion || undefined,
    expectedVersion: values.version ?? undefined,
    companyName: orNull(values.companyName),
    lineItems: values.lineItems.map((line) => {
      // The form may still hold unit prices from before the toggle was set; they are dropped here,
      // not in the form.
      const unitPrice = values.lumpSum ? null : priceOf(line.unitPrice);
      return {
        itemType: line.itemType,
        referenceId: Number(line.referenceId),
        itemName: line.itemName || undefined,
        quantity: Number(line.quantity),
        unitPrice,
        priceCurrency: unitPrice === null ? null : currency,
      };
    }),
    totalPrice: values.lumpSum ? priceOf(values.totalPrice) : null,
    poNumber: orNull(values.poNumber),
    paymentTerms: values.paymentTerms || undefined,
    budgetCode: orNull(values.budgetCode),
    costCentre: orNull(values.costCentre),
    invoiceNumber: orNull(values.invoiceNumber),
    requiresApproval: values.requiresApproval,
    notes: orNull(values.notes),
  };
}

/** What a colleague has changed in the cart never mixes with the user's own. */
const UNDIVIDED: Undivided<BookingValues> = [["lineItems", "lumpSum", "totalPrice"]];

/** The user's changes over a colleague's newer copy. */
export const overTheirs = (theirs: BookingValues, before: BookingValues, own: BookingValues): BookingValues =>
  withEdits(theirs, before, own, UNDIVIDED);

export const cartOf = ({ lineItems, lumpSum, totalPrice }: BookingValues) => ({ lineItems, lumpSum, totalPrice });

/**
 * Compares by content, so a rebuilt but equal cart is the same. The order of lines counts.
 */
export const isSameCart = (a: BookingValues, b: BookingValues): boolean =>
  JSON.stringify(cartOf(a)) === JSON.stringify(cartOf(b));

/** Null while nothing has a price. */
export function cartTotalOf({ lineItems, lumpSum, totalPrice }: BookingValues): number | null {
  // A lump sum of 0 gives null, like an empty one.
  if (lumpSum) return totalPrice || null;
  // Missing or unreadable numbers count as 0. With 8 at 5000 and 2 without a price the total is
  // 40,000; a sum of 0 becomes null.
  return lineItems.reduce((total, line) => total + (line.quantity || 0) * (line.unitPrice || 0), 0) || null;
}

/** What would be billed at nothing, though other lines have a price. */
export function unpricedLinesOf({ lineItems, lumpSum }: Pick<BookingValues, "lineItems" | "lumpSum">): CartLine[] {
  const unpriced = lineItems.filter(({ referenceId, unitPrice }) => referenceId && unitPrice === null);
  // A cart without prices gives no lines, as it is unpriced as a whole. One price of 0 is enough
  // for the others to be reported.
  return lumpSum || lineItems.every(({ unitPrice }) => unitPrice === null) ? [] : unpriced;
}
