/*
 * Pins down the order rules as pure functions: each test builds plain orders or events with the
 * test helpers, passes them in and compares the returned value, so no state is shared and order
 * doesn't matter. Amounts go in as decimal texts and come out as numbers in minor units, which is
 * why "3.30" is expected back as 330.
 */
import { expect, test } from "vitest";
import type { Event } from "@/kernel/events/event";
import { testEvent } from "@/test/events";
import { testOrder } from "@/test/orders";
import { testUser } from "@/test/users";
import { offeredActions } from "./order-actions";
import { bulkUpdateNotice, groupAddOns } from "./order-rules";
import { refundablesOf, refundableTotal, ticketsEmailOf, withUnpaid } from "./order";
import { acceptsRefunds, orderRightsOf } from "./order-rights";

test.each([
  ["the buyer's account", ["b@x.example", "b@x.example"], "a@x.example"],
  ["a corrected address", ["c@x.example", "c@x.example"], "c@x.example"],
  ["the buyer, where only some tickets were handed on", ["c@x.example", "b@x.example"], "a@x.example"],
])("tickets are sent again to %s", (_, emails, expected) => {
  // The added refunded ticket has an address of its own, which must be ignored: if void tickets
  // counted, no row would have a single holder, and the corrected address would lose to the
  // buyer's account.
  const tickets = [...emails.map((email) => ({ email })), { email: "gone@x.example", status: "refunded" }];
  expect(ticketsEmailOf(testOrder({ accountEmail: "a@x.example", billingEmail: "b@x.example" }, { tickets }))).toBe(
    expected,
  );
});

test.each([
  ["owner", { status: "Pending" }, "resend cancel approve decline"],
  ["support", { status: "Pending" }, "resend cancel"],
  ["admin", { status: "Need Id Verification" }, "resend capture resendVerification releaseHold"],
  ["support", {}, "resend refund cancel"],
  ["support", { refundOrderHash: "h" }, "resend refundCode cancel"],
  ["owner", { disputeStatus: "under_review" }, "resend cancel"],
  ["owner", { totalCost: "0.00" }, "resend cancel"],
  ["owner", { amountPaid: "0.00" }, "resend cancel"],
  ["owner", { status: "Sale in progress" }, "resend"],
  ["limited_support", {}, "resend"],
  ["promoter", { status: "Pending" }, ""],
  // Cancelled without a refund, refunded later, and never paid for.
  ["support", { status: "Cancelled", totalCost: "0.00" }, "refund"],
  ["support", { status: "Cancelled", totalCost: "0.00" }, "", { refunded: "20.00" }],
  ["support", { status: "Cancelled", totalCost: "0.00", amountPaid: "0.00" }, ""],
])("%s is offered for %j: %s", (role, order, actions, ticket?: object) => {
  // The role reaches the rights through `event.self`, so a bare object with just that is cast to
  // an event.
  const rights = orderRightsOf(testUser(), { self: { role } } as Event);
  // In a cancelled order this ticket still holds 2000 to return, unless the row's `refunded` of
  // "20.00" brings it to 0. In other orders it is void and adds nothing, so there `isRefundable`
  // turns on `totalCost`.
  const tickets = [{ status: "cancelled", cost: "20.00", ...ticket }];
  // Joining the names makes their order part of the expectation.
  expect(offeredActions(testOrder(order, { tickets }), rights).join(" ")).toBe(actions);
});

test.each([
  [{ status: "published" }, false],
  [{ status: "cancelled" }, true],
  [{ status: "published", flagCancelled: true }, true],
])("an event without refunds that is %j refunds its buyers: %s", (state, accepts) => {
  // With `flagRefunds` false, only cancellation or a postponement can make the answer true.
  expect(acceptsRefunds(testEvent("7", { flagRefunds: false, ...state }))).toBe(accepts);
});

// Skipped tickets are the order's less the eligible ones. Of 4 with 1 eligible, 3 are skipped and
// 3 on sale, so the sale explains them all; with 2 eligible, 2 are skipped but 1 is on sale, so
// the notice stays general.
test.each([
  [0, 0, 0, { canSave: true }],
  [4, 4, 0, { canSave: true }],
  [4, 1, 3, { noticeKey: "saleInProgressSkipped", count: 3, canSave: true }],
  [4, 2, 1, { noticeKey: "someSkipped", count: 2, canSave: true }],
  [4, 0, 3, { noticeKey: "noEligibleTickets", canSave: false }],
  [4, 0, 4, { noticeKey: "saleInProgressAll", canSave: false }],
])(
  "changing %i tickets, %i eligible and %i on sale",
  (orderTicketCount, eligibleTicketCount, saleInProgressTicketCount, notice) => {
    expect(bulkUpdateNotice({ orderTicketCount, eligibleTicketCount, saleInProgressTicketCount })).toEqual(notice);
  },
);

test("a group of add-ons costs what its variants cost together", () => {
  const shirt = (price: string, status: string) => ({ name: price, groupName: "Shirt", price, status });
  const { addOns } = testOrder(
    {},
    { addOns: [shirt("1.250", "valid"), shirt("9", "pending"), shirt("2.005", "valid")] },
  );
  // KWD has three decimals: 1250 + 2005 = 3255. The pending shirt forms its own group, since
  // status is part of the key.
  expect(groupAddOns(addOns, "KWD").map(({ status, total }) => [status, total])).toEqual([
    ["valid", 3255],
    ["pending", 9000],
  ]);
});

test("of an order paid in parts, each ticket returns its own share of what is paid, less what has gone back", () => {
  const tickets = ["valid", "valid", "cancelled", "refunded"].map((status, at) => ({
    status,
    cost: "24.00",
    refunded: ["2.00", "0.00", "0.00", "6.00"][at],
  }));
  const items = refundablesOf(testOrder({ currentDeposit: "16.00" }, { tickets }));
  // The refunded ticket is left out of the shares, so three prices make 7200. Paid so far is 1600
  // held plus 200 returned, a quarter of that, or 600 each. The first has had 200 back; the
  // cancelled one takes its share but isn't listed, as the order itself isn't cancelled.
  expect(items.map(({ left }) => left)).toEqual([400, 600]);
});

test("where the server says what each has paid, that is returned; so is a charge that has an id", () => {
  const tickets = [
    { status: "valid", cost: "240.00", paid: "120.00" },
    { status: "valid", cost: "24.00", paid: "24.00" },
  ];
  const charges = [{ id: "1", amount: "119.00", refunded: "19.00" }, { amount: "5.00" }];
  const items = refundablesOf(testOrder({ currentDeposit: "144.00" }, { tickets, charges }));
  // A ticket's own `paid` wins over a share of the deposit, which would give the first about
  // 13091. The charge leaves 11900 - 1900.
  expect(items.map(({ left }) => left)).toEqual([12_000, 2400, 10_000]);
});

test("an order that was cancelled before it was paid has nothing to pay back", () => {
  const cancelled = testOrder({ status: "Cancelled" }, { tickets: [{ status: "cancelled", cost: "24.00" }] });
  // The earlier state decides: from a pending one, `withUnpaid` sets `amountPaid` to "0", which
  // empties the refundables.
  expect(refundableTotal(withUnpaid(cancelled, testOrder({ status: "Paid" })))).toBe(2400);
  expect(refundableTotal(withUnpaid(cancelled, testOrder({ status: "Pending" })))).toBe(0);
});

// A waiting add-on counts as unpaid only in a "Paid" order without a deposit, and its own `paid`
// overrides that. In the payment plan, the deposit covers the whole price.
test.each([
  [{}, { status: "pending" }, 0],
  [{}, { status: "reserved", paid: "3.30" }, 330],
  [{}, { status: "valid" }, 330],
  [{ status: "Payment plan", currentDeposit: "3.30" }, { status: "pending" }, 330],
])("of an order that is %j, an add-on that is %j returns %i", (order, addOn, left) => {
  expect(refundableTotal(testOrder(order, { addOns: [{ id: "1", price: "3.30", ...addOn }] }))).toBe(left);
});
