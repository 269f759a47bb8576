// Prices are decimal texts, as the API writes them.
import { textOr } from "@/kernel/api/fallback-fields";
import { apiClient } from "@/kernel/api/api-client";
import { toNumberOr } from "@/kernel/api/loose-values";
import { field, flag, id, list, moment, number, oneOf, optional, parse, record, text } from "@/kernel/api/record";
import { readAnswer, toSnakeCase, type Infer } from "@/kernel/api/record";
import { pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import type { Attempt } from "@/kernel/form/useWrite";

/**
 * `canChange` tests against this list, so a status has to be added here before its bookings can be
 * changed. "cancelled" is listed but is excluded there by name.
 */
export const BOOKING_STATUSES = ["draft", "pending_approval", "approved", "invoiced", "paid", "cancelled"] as const;
/**
 * `termDaysOf` reads the days from the part after the underscore, so "net_14" gives 14.
 * "immediate" has no such part and gets the fallback of `toNumberOr`. A new entry has to keep this
 * form.
 */
export const PAYMENT_TERMS = ["immediate", "net_7", "net_14", "net_30", "net_60"] as const;

/**
 * `referenceId` is read as text, while `GroupBookingInput` writes it as a number.
 */
const LineItem = record({
  itemType: oneOf("ticket", "addon"),
  referenceId: text,
  itemName: text,
  quantity: number,
  unitPrice: text,
  priceCurrency: text,
});
export type GroupBookingLineItem = Infer<typeof LineItem>;

/**
 * Folds the two possible forms of a name into one `name`, so readers of a booking don't see
 * `firstName` and `lastName`.
 */
const Purchaser = field((sent) => {
  const of = record({ name: text, firstName: text, lastName: text, email: text, phone: text });
  const { name, firstName, lastName, ...contact } = parse(of, sent);
  // The full name wins if there is one. Trimming removes the space that is left when one of the
  // two parts is empty.
  return { name: name || `${firstName} ${lastName}`.trim(), ...contact };
});

/**
 * Serves as the reader for API answers and, under the same name, as the type below. What is booked
 * stands either in `lineItems` or in `optionMatrixRecordId` with `seats` and `unitPrice`;
 * `linesOf` in the form handles both. A filled `totalPrice` marks a lump sum, whereas
 * `totalAmount` is the amount that the invoice dialog shows and `checkBill` compares.
 */
export const GroupBooking = record({
  id,
  eventId: text,
  brandId: text,
  version: optional(number),
  status: textOr("draft"),
  companyName: text,
  customerId: text,
  purchaserVersion: text,
  purchaser: optional(Purchaser),
  shopOrderId: text,
  bulkInvoiceId: text,
  inventoryDelegationId: text,
  /** The passes in it. */
  seats: number,
  lineItems: list(LineItem),
  itemsSummary: optional(record({ addonQuantity: number })),
  /** The one ticket type of a booking without lines. */
  optionMatrixRecordId: text,
  unitPrice: text,
  priceCurrency: text,
  /** The lump sum, where the booking is priced as a whole. */
  totalPrice: text,
  totalAmount: text,
  totalCurrency: text,
  poNumber: text,
  /** One of `PAYMENT_TERMS`, or terms that the platform has beside them. */
  paymentTerms: text,
  budgetCode: text,
  costCentre: text,
  invoiceNumber: text,
  notes: text,
  requiresApproval: flag,
  /** The oldest first. */
  approvals: list(record({ id, status: oneOf("pending", "approved", "rejected"), decidedBy: text, decidedAt: moment })),
  consents: list(record({ source: text, at: moment })),
  consentsTruncated: flag,
});
export type GroupBooking = Infer<typeof GroupBooking>;

/** How many days the buyer has to pay an invoice. */
export const termDaysOf = ({ paymentTerms }: GroupBooking): number => toNumberOr(paymentTerms.split("_")[1]);

/** A booking in a state that is new to the page is only shown. */
export const canChange = ({ status }: GroupBooking): boolean =>
  status !== "cancelled" && BOOKING_STATUSES.some((known) => known === status);

/**
 * A summary's count is used even when it is 0. Otherwise the quantities of the add-on lines are
 * added up, not the lines: 8 tickets, 2 of one add-on and 3 of another give 5.
 */
export const addOnCountOf = ({ itemsSummary, lineItems }: GroupBooking): number =>
  itemsSummary?.addonQuantity ??
  lineItems.reduce((count, line) => count + (line.itemType === "addon" ? line.quantity : 0), 0);

/**
 * Either points to a customer by id or gives the details of one, not a mix. Only the phone can be
 * null.
 */
export type PurchaserInput =
  | { customerId: number }
  | { purchaserFirstName: string; purchaserLastName: string; purchaserEmail: string; purchaserPhone: string | null };

/** What is left out isn't sent. */
export interface GroupBookingInput {
  /**
   * Left out when the purchaser stays the same.
   */
  purchaser?: PurchaserInput;
  /**
   * This and `expectedPurchaserVersion` describe the purchaser being replaced, so
   * `toGroupBookingBody` drops them when there is no `purchaser`.
   */
  expectedCustomerId?: number;
  expectedPurchaserVersion?: string;
  /**
   * Unlike the two above, this goes along whether or not the purchaser changes.
   */
  expectedVersion?: number;
  companyName?: string | null;
  lineItems?: {
    itemType: GroupBookingLineItem["itemType"];
    referenceId: number;
    itemName?: string;
    quantity: number;
    unitPrice?: string | null;
    priceCurrency?: string | null;
  }[];
  /**
   * This and the next three fields describe a booking of a single ticket type.
   * `toGroupBookingInput` leaves them unset and writes lines instead, even for a booking that came
   * without any.
   */
  seats?: number;
  optionMatrixRecordId?: number | null;
  unitPrice?: string | null;
  priceCurrency?: string | null;
  /**
   * Null where the lines carry the prices, which also clears an earlier lump sum from the request.
   */
  totalPrice?: string | null;
  poNumber?: string | null;
  paymentTerms?: GroupBooking["paymentTerms"];
  budgetCode?: string | null;
  costCentre?: string | null;
  invoiceNumber?: string | null;
  requiresApproval?: boolean;
  notes?: string | null;
}

/**
 * Flattens the purchaser into the body beside the other fields, and renames the keys to the API's
 * snake case.
 */
export function toGroupBookingBody(input: GroupBookingInput) {
  const { purchaser, expectedCustomerId, expectedPurchaserVersion, lineItems, ...fields } = input;
  // The lines are converted one by one, apart from the object around them. Input without
  // `lineItems` leaves the key undefined, which isn't the same as an empty list.
  return toSnakeCase({
    ...(purchaser && { ...purchaser, expectedCustomerId, expectedPurchaserVersion }),
    ...fields,
    lineItems: lineItems?.map(toSnakeCase),
  });
}

const pathOf = (eventId: string) => `events/${eventId}/group-bookings`;
const bookingPath = ({ eventId, id: bookingId }: GroupBooking) => `${pathOf(eventId)}/${bookingId}`;

export const groupBookingsQuery = (eventId: string) => pagedQuery({ path: pathOf(eventId), of: GroupBooking });

/**
 * The id is encoded so that characters such as a slash stay within their path segment.
 */
export const groupBookingQuery = (eventId: string, bookingId: string) =>
  recordQuery({ path: `${pathOf(eventId)}/${encodeURIComponent(bookingId)}`, of: GroupBooking });

/** Nobody signs off or bills what a colleague has just changed. */
export const checkBill = (booking: GroupBooking): Promise<void> =>
  checkUnchanged(groupBookingQuery(booking.eventId, booking.id), booking, ({ customerId, seats, totalAmount }) => [
    customerId,
    seats,
    totalAmount,
  ]);

/** A booking holds stock, and its purchaser is a customer. */
export const touchedByBooking = (eventId: string) => ({ eventId, path: "crm" });

/**
 * Without a `bookingId` this creates a booking, and with one it changes that booking. `attempt` is
 * handed to the client in both cases.
 */
export async function saveGroupBooking(
  eventId: string,
  bookingId: string | undefined,
  input: GroupBookingInput,
  attempt: Attempt,
) {
  const body = toGroupBookingBody(input);
  const request = bookingId
    ? apiClient.patch(`${pathOf(eventId)}/${bookingId}`, body, attempt)
    : apiClient.post(pathOf(eventId), body, attempt);
  // The answer goes through the same reader as the queries, so callers get a `GroupBooking` with
  // the fields as the API now has them, `version` included.
  return readAnswer(GroupBooking, await request);
}

export const cancelGroupBooking = (booking: GroupBooking, attempt: Attempt) =>
  apiClient.post(`${bookingPath(booking)}/cancel`, {}, attempt);

export interface ApprovalDecision {
  approvalId: string;
  /**
   * "pending" is a status that an approval can have, but not a decision that can be sent.
   */
  decision: "approved" | "rejected";
}

export const decideGroupBookingApproval = (booking: GroupBooking, decision: ApprovalDecision, attempt: Attempt) =>
  apiClient.post(`${bookingPath(booking)}/decide`, toSnakeCase(decision), attempt);

/**
 * Doesn't check the booking itself: callers have to await `checkBill` first, as the invoice dialog
 * does. A null `dueDate` is sent as `due_date: null` rather than left out.
 */
export const raiseInvoice = (
  booking: GroupBooking,
  input: { send: boolean; dueDate: string | null },
  attempt: Attempt,
) => apiClient.post(`${bookingPath(booking)}/invoice`, toSnakeCase(input), attempt);
