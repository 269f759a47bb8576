/*
 * Pins down the rules of payouts, statements and reports that need no server: date limits, which
 * of two copies wins, and how addresses are built or read. The payout test writes to the shared
 * query cache, so the order of its steps matters.
 */
import { expect, test } from "vitest";
import { keepPayoutReceipt, payoutState, travelPayoutLink, type TravelPayout } from "./payouts";
import { applyMatchReceipt, pathId, type CommissionMatch } from "./statements";
import { reportBody } from "./travel-report";

// The end is sent as the midnight after the chosen day, so the same day twice covers 24 hours.
test("a report's last day counts whole, and only a chosen brand or event is named", () => {
  const choices = { bookingTypes: ["hotel"], from: "2026-06-15", until: "2026-06-15" };
  expect(reportBody({ ...choices, eventId: "101" })).toEqual({
    booking_types: ["hotel"],
    date_from: "2026-06-15T00:00:00Z",
    date_to: "2026-06-16T00:00:00Z",
    event_id: 101,
  });
  expect(reportBody({ ...choices, from: "", until: "" })).toMatchObject({ date_from: null, date_to: null });
});

// The amount repeats the revision, so "3.00" proves that the copy kept first won over the later
// revision 2.
test("a payout never goes back to an older copy, and an open one is still being prepared", () => {
  const payout = (revision: number): TravelPayout => ({
    id: "7",
    amount: `${revision}.00`,
    currency: "GBP",
    status: "pending",
    sealed: false,
    revision,
    createdAt: "",
  });
  keepPayoutReceipt("1", "10", payout(3));
  expect(keepPayoutReceipt("1", "10", payout(2)).amount).toBe("3.00");
  expect(payoutState(payout(1))).toBe("preparing");
  expect(payoutState({ status: "pending", sealed: true })).toBe("pending");
});

/**
 * The slash in the reference shows that it is encoded; each further row takes away one thing that
 * the booking's own page needs.
 */
const item = { eventId: "101", bookingChannel: "organisation", bookingType: "flight", bookingRef: "a/b" };
test.each([
  [item, "/event/101/travel/flights/a%2Fb"],
  [{ ...item, bookingRef: null }, "/event/101/performance"],
  [{ ...item, bookingChannel: "guest" }, "/event/101/performance"],
  [{ ...item, eventId: null }, undefined],
])("the booking %o leads to %s", (booking, address) => expect(travelPayoutLink(booking)).toBe(address));

test("a late answer doesn't undo a newer match", () => {
  // Only the fields that applyMatchReceipt and the checks touch are filled in, hence the cast.
  const match = (sequence: number) => ({ sequence, bookingRef: `ref-${sequence}` }) as CommissionMatch;
  const line = { match: match(2) };
  expect(applyMatchReceipt(line, { currentMatch: match(2), sequence: 2 })).toBe(line);
  expect(applyMatchReceipt(line, { currentMatch: match(3), sequence: 3 }).match.bookingRef).toBe("ref-3");
});

// 9007199254740993 is 2^53 + 1, which a JavaScript number can't hold exactly, so it is refused
// although it is all digits.
test.each([
  ["12", "12"],
  [undefined, ""],
  ["012", undefined],
  ["9007199254740993", undefined],
  ["x", undefined],
])("the address's id %s is read as %s", (given, read) => expect(pathId(given)).toBe(read));
