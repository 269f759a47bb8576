/*
 * Checks the way of a booking through the form: from the API's record to form values, through the
 * cart rules, and back to the request body. The tests share one parsed booking and its values, and
 * lay small changes over them, so each case shows just what differs.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { buildGroupBookingFormValues, checkBooking, toGroupBookingInput, unpricedLinesOf } from "./booking-form";
import type { BookingValues, CartLine } from "./booking-form";
import { GroupBooking, toGroupBookingBody } from "./group-booking";

/**
 * Has no `line_items`, so the form has to build its one line from `option_matrix_record_id`,
 * `seats` and `unit_price`.
 */
const sent = {
  id: 1,
  customer_id: 7,
  purchaser_version: "v3",
  option_matrix_record_id: 12,
  seats: 8,
  unit_price: "50.00",
};
const booking = parse(GroupBooking, sent);
const values = buildGroupBookingFormValues(booking, "GBP");
/**
 * Relies on the shared booking opening with one line; without it there would be nothing to lay the
 * changes over.
 */
const line = (changes: Partial<CartLine>): CartLine => ({ ...values.lineItems[0]!, ...changes });
/**
 * The trip through JSON drops keys whose value is undefined and keeps null, so the tests see the
 * body as it would be sent.
 */
const bodyOf = (changes: Partial<BookingValues>, currency = "GBP") =>
  JSON.parse(JSON.stringify(toGroupBookingBody(toGroupBookingInput({ ...values, ...changes }, currency, booking))));

test("a booking of one ticket type opens as one line, which has no price beside a lump sum", () => {
  // The numeric id 12 is read as the text "12", and "50.00" becomes 5000 pence.
  expect(values.lineItems).toMatchObject([{ itemType: "ticket", referenceId: "12", quantity: 8, unitPrice: 5000 }]);
  expect(buildGroupBookingFormValues(parse(GroupBooking, { ...sent, total_price: "300" }), "GBP")).toMatchObject({
    lumpSum: true,
    totalPrice: 30_000,
    lineItems: [{ unitPrice: null }],
  });
});

test.each<[string, Partial<BookingValues>, string, object]>([
  ["no lines", { lineItems: [] }, "GBP", { lineItems: "cart.needTicket" }],
  ["only add-ons", { lineItems: [line({ itemType: "addon" })] }, "GBP", { lineItems: "cart.needTicket" }],
  [
    "an unchosen add-on",
    { lineItems: [line({ itemType: "addon", referenceId: "" })] },
    "GBP",
    { lineItems: "cart.lineError" },
  ],
  ["half a ticket", { lineItems: [line({ quantity: 2.5 })] }, "GBP", { lineItems: "cart.lineError" }],
  ["no tickets on a line", { lineItems: [line({ quantity: 0 })] }, "GBP", { lineItems: "cart.lineError" }],
  ["a lump sum of 0", { lumpSum: true, totalPrice: 0 }, "GBP", { totalPrice: "errors.totalPrice" }],
  ["a price without a currency", {}, "", { lineItems: "errors.currency" }],
  ["neither price nor currency", { lineItems: [line({ unitPrice: null })] }, "", {}],
])("checking a cart with %s", (_, changes, currency, problems) => {
  // `toEqual` against {} means that the cart passes. Bad lines are reported before a missing
  // ticket, which is why an unchosen add-on gives `cart.lineError`.
  expect(checkBooking({ ...values, ...changes }, currency)).toEqual(problems);
});

/**
 * A price of 0 is a price, while null is none.
 */
const [free, unpriced, unchosen] = [{ unitPrice: 0 }, { unitPrice: null }, { referenceId: "", unitPrice: null }];
test.each([
  ["next to a price of 0", [free, unpriced, unchosen], false, 1],
  ["where nothing has a price", [unpriced, unpriced], false, 0],
  ["under a lump sum", [free, unpriced], true, 0],
])("lines without a price count %s", (_, lines, lumpSum, count) => {
  // In the first case the 0 makes the cart priced, `unpriced` counts, and `unchosen` is left out
  // for want of an id: 1.
  expect(unpricedLinesOf({ lineItems: lines.map(line), lumpSum })).toHaveLength(count);
});

test("a lump sum drops the unit prices, and is written with its currency's digits", () => {
  // JPY has no decimals, so 30,000 minor units are written "30000"; in GBP they would be 300
  // pounds.
  expect(bodyOf({ lumpSum: true, totalPrice: 30_000 }, "JPY")).toMatchObject({
    total_price: "30000",
    line_items: [{ item_type: "ticket", reference_id: 12, quantity: 8, unit_price: null, price_currency: null }],
  });
});

test("terms that are new to the page stay as they are", () => {
  const ofOtherTerms = parse(GroupBooking, { ...sent, payment_terms: "net_45" });
  expect(bodyOf(buildGroupBookingFormValues(ofOtherTerms, "GBP"))).toMatchObject({ payment_terms: "net_45" });
});

test("only a change of purchaser says whom it replaces", () => {
  // The mode is "existing" with the same customer, so neither the purchaser nor the expected
  // values are in the body.
  expect(Object.keys(bodyOf({})).filter((name) => /customer|purchaser/.test(name))).toEqual([]);
  expect(bodyOf({ purchaser: { ...values.purchaser, customerId: "9" } })).toMatchObject({
    customer_id: 9,
    expected_customer_id: 7,
    expected_purchaser_version: "v3",
  });
});
