/*
 * Checks the rules for cards, payments, disputes and cardholders as plain functions, without a
 * screen or a server. Most cases are tables of a small change to valid values and the result it
 * leads to. Dates are handed in, so the outcome doesn't depend on the day the tests run.
 */
import { describe, expect, it } from "vitest";
import { mayHaveReceipt, validateDispute } from "./activity/card-transaction";
import { stateOf } from "./card";
import { bulkIssueOutcomes } from "./card-requests";
import {
  applyCardPreset,
  controlsFromApi,
  controlsToApi,
  freshControls,
  validateCardControls,
} from "./controls/card-controls";
import { cardholderValues, isOldEnough, toChange } from "./holders/cardholder-values";

describe("a card's controls", () => {
  const valid = { ...freshControls("GBP"), daily: "50" };

  it("keep what the form has no field for", () => {
    const weekly = { interval: "WEEKLY", amount: "70.00" };
    // Mixes what the form can edit with what it can't: it has no field for the weekly limit or for
    // MAGSTRIPE.
    const current = {
      allowed_currencies: ["GBP"],
      transaction_limits: {
        currency: "GBP",
        limits: [{ interval: "ALL_TIME", amount: 900 }, { interval: "DAILY", amount: 5 }, weekly],
      },
      blocked_transaction_usages: ["MAGSTRIPE", "ONLINE"],
      active_to: "2027-05-01T12:00:00Z",
    };
    // Emptying daily removes that limit. Switching online on lifts its block, and switching cash
    // off adds ATM_WITHDRAWAL to the blocks, so the 9 typed for cash isn't sent. The 900 that came
    // as a number goes back as "900.00".
    const draft = { ...controlsFromApi(current, "USD"), daily: "", online: true, cashAllowed: false, cashMonthly: "9" };
    expect(controlsToApi(draft, current)).toMatchObject({
      allowed_currencies: ["GBP"],
      transaction_limits: { limits: [{ interval: "ALL_TIME", amount: "900.00" }, weekly], cash_withdrawal_limits: [] },
      blocked_transaction_usages: ["ATM_WITHDRAWAL", "MAGSTRIPE"],
      active_to: current.active_to,
    });
  });

  // Today is 2027-03-01 in every row. The first row shows that ending today is still fine and that
  // "x" as a cash limit isn't held against these controls. In the last row both dates have passed,
  // yet only the wrong order is reported.
  it.each([
    [{ cashMonthly: "x", activeTo: "2027-03-01" }, {}],
    [{ daily: " " }, { limits: "controls.errors.atLeastOneLimit" }],
    [{ daily: "0" }, { daily: "controls.errors.amountInvalid" }],
    [{ online: false, contactless: false, chip: false }, { online: "controls.errors.noWayToPay" }],
    [{ activeTo: "2027-02-28" }, { activeTo: "controls.errors.endPassed" }],
    [{ activeFrom: "2027-02-02", activeTo: "2027-02-01" }, { activeTo: "controls.errors.endBeforeStart" }],
  ])("with %o have the errors %o", (change, errors) =>
    expect(validateCardControls({ ...valid, ...change }, "2027-03-01")).toEqual(errors),
  );

  it("for a supplier keep the total and drop the daily limit", () =>
    expect(applyCardPreset("supplier", { ...valid, total: "9" })).toMatchObject({
      singleUse: true,
      total: "9",
      daily: "",
    }));
});

// cardStatus wins over status, and status is used when it is empty. Case doesn't matter, and a
// word that isn't listed gives "unknown".
it.each([
  [{ cardStatus: "INACTIVE", status: "ACTIVE" }, "frozen"],
  [{ cardStatus: "", status: "active" }, "active"],
  [{ cardStatus: "Frozen", status: "" }, "frozen"],
  [{ cardStatus: "", status: "CANCELLED" }, "cancelled"],
  [{ cardStatus: "ON_ITS_WAY", status: "" }, "unknown"],
])("reads the state of a card with %o: %s", (card, state) => expect(stateOf(card)).toBe(state));

// The list of receipts is empty, so the status alone decides.
it.each([
  ["CLEARED", true],
  ["DECLINED", false],
])("asks for the receipt of a payment that is %s: %s", (status, isAsked) =>
  expect(mayHaveReceipt({ status, team: { receipts: [] } })).toBe(isAsked),
);

it("reads a bulk issue's result by index", () => {
  // Out of order on purpose, and without index 1. The item at index 2 has both a card and an
  // error, and the error has to win.
  const items = [
    { index: 2, card: {}, error: "X" },
    { index: 0, card: {} },
    { index: 3, error: "CARD_ISSUE_UNCONFIRMED" },
  ];
  expect(bulkIssueOutcomes(4, items).map(({ outcome }) => outcome)).toEqual([
    "issued",
    "waiting",
    "failed",
    "unconfirmed",
  ]);
});

it("takes a cardholder from their eighteenth birthday, and sends a new postal address without consent", () => {
  // Someone born on 2009-03-01 turns 18 on the very day asked about, and someone born a day later
  // is still 17.
  expect(["2009-03-01", "2009-03-02"].map((day) => isOldEnough(day, "2027-03-01"))).toEqual([true, false]);
  const change = toChange({ ...cardholderValues(), postal_city: "Bath" }, cardholderValues());
  expect(change).toMatchObject({ consent: null, postal_city: "Bath" });
  // The first name is the same in both sets of values, so it must not be sent.
  expect(change).not.toHaveProperty("first_name");
});

it.each([
  [{ amount: "45.00" }, []],
  [{ amount: "45.01" }, ["amount"]],
  [{ amount: "x", wholePayment: true, reason: " " }, ["reason"]],
  [{ evidence: [new File(["x"], "run.exe")] }, ["evidence"]],
])("a dispute with %o is refused at %o", (change, fields) => {
  // Each row changes one or two of these valid values. Against a payment of -45, 45.00 is the most
  // that can be disputed. The "x" in the third row goes unnoticed because the whole payment is
  // meant.
  const values = { reason: "Twice", wholePayment: false, amount: "1", evidence: [], ...change };
  expect(Object.keys(validateDispute(values, { amount: "-45", currency: "GBP" }).errors)).toEqual(fields);
});
