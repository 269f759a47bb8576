/*
 * Checks the payment plan at three levels: the pure functions that validate a form, shape a save
 * and shape a preview request; the preview route, called directly through a signed-in client; and
 * the payment screen, driven as a user would. The direct and route tests start from one valid plan
 * and change the few fields under test. The screen tests read the recorded requests to tell a
 * create (POST) from an update (PUT).
 */
import { screen, within } from "@testing-library/react";
import type { TFunction } from "i18next";
import { expect, test } from "vitest";
import { fill, openScreen, press } from "@/test/screen";
import { signIn } from "../../../local-api/test-client.ts";
import {
  buildPaymentPlanPreviewRequest,
  toPaymentPlanBody,
  validatePaymentPlan,
  type PaymentPlanSettings,
} from "./payment-plan";

/**
 * Valid as it stands: the order is cancelled 9 days before the event, after the last instalment at
 * 10 days. Cases override single fields, so a change here shifts several expectations.
 */
const plan: PaymentPlanSettings = {
  paymentPlanEnabled: true,
  numberOfInstalments: 3,
  durationOfInstalments: 14,
  lastInstalment: 10,
  orderCancellation: 9,
  downPaymentMode: "percentage",
  downPaymentScope: "per_order",
  downPaymentAmount: 20,
  perCurrencyDownPayment: {},
  downPaymentPercent: 100,
};

// The order of the expected fields matters: missing required fields come first, then the other
// problems. A null lastInstalment skips the comparison with orderCancellation, so one mistake
// isn't reported twice. In the last case EUR 0.5 is below 1, while USD null passes as not filled
// in.
test.each<[Partial<PaymentPlanSettings>, string[]]>([
  [{}, []],
  [{ orderCancellation: 10 }, ["orderCancellation"]],
  [{ downPaymentPercent: 0, lastInstalment: null }, ["lastInstalment", "downPaymentPercent"]],
  [{ downPaymentPercent: 101, paymentPlanEnabled: false }, []],
  [{ downPaymentMode: "fixed", perCurrencyDownPayment: { EUR: 0.5, USD: null } }, ["perCurrencyDownPayment.EUR"]],
])("%o is wrong in %o", (change, fields) => {
  expect(Object.keys(validatePaymentPlan({ ...plan, ...change }, ((key: string) => key) as TFunction))).toEqual(fields);
});

test("a save holds only what its mode and the event's currencies need", () => {
  const fixed = { ...plan, downPaymentMode: "fixed" as const, perCurrencyDownPayment: { EUR: 25, USD: 0, SEK: 200 } };
  const body = toPaymentPlanBody(fixed, ["GBP", "EUR", "USD"]);
  // GBP has no amount, USD is 0 and SEK isn't among the event's currencies, which leaves EUR
  // alone.
  expect(body).toHaveProperty("perCurrencyDownPayment", { EUR: 25 });
  expect(body).not.toHaveProperty("downPaymentPercent");
  expect(toPaymentPlanBody({ ...fixed, paymentPlanEnabled: false }, [])).toEqual({ paymentPlanEnabled: false });
});

test("a table is previewed in its currency's digits, with a deposit and enough guests", () => {
  const table = { cost: 12_050, depositPercent: 50, minGuests: 4, guestPrice: 0 };
  const request = (change: object) =>
    buildPaymentPlanPreviewRequest(plan, {
      currency: "GBP",
      ticketPrice: 12_050,
      ticketCount: 1,
      guestCount: 4,
      table,
      ...change,
    });
  // The same 12,050 minor units have two decimals in pounds, none in yen and three in dinars.
  expect(["GBP", "JPY", "KWD"].map((currency) => request({ currency }))).toMatchObject(
    [120.5, 12_050, 12.05].map((tableBaseCost) => ({ tableBaseCost })),
  );
  expect(request({})).not.toHaveProperty("tableCostPerAdditionalGuest");
  // One reason each for no preview: a free ticket, 3 guests where the table needs 4, and a table
  // without a deposit.
  expect([{ ticketPrice: 0 }, { guestCount: 3 }, { table: { ...table, depositPercent: 0 } }].map(request)).toEqual([
    null,
    null,
    null,
  ]);
});

test("instalments in yen are whole, and add up to the total", async () => {
  const { data } = await signIn().post("event/110/payment-plan/preview", {
    ...plan,
    downPaymentPercent: 15,
    ticketPrice: 3333,
    ticketCount: 3,
  });
  // 3 × 3333 is 9999. 15% of that is 1499.85, rounded to 1500, and the remaining 8499 splits
  // evenly into 3 × 2833.
  expect(data.attributes.scenarios[0]).toMatchObject({
    downPayment: 1500,
    instalments: [{ count: 3, amount: 2833 }],
    total: 9999,
  });
  // 8499 is odd, so two instalments can't be equal: the extra yen goes to the first.
  expect(data.attributes.scenarios[1].instalments).toEqual([
    { count: 1, amount: 4250 },
    { count: 1, amount: 4249 },
  ]);
});

test("a plan is previewed while it is typed, created once, and updated from then on", async () => {
  const { user, sent } = await openScreen("/event/101/payment");
  await user.click(await screen.findByLabelText("Let buyers pay in instalments"));
  // Cancelling at 1 day falls after the last instalment at 2 days, so validation lets this plan be
  // saved.
  await fill({
    "Number of instalments": "3",
    "Days between instalments": "1",
    "Last instalment": "2",
    "Cancel unpaid orders": "1",
    Percentage: "20",
    "Ticket price": "100",
  });
  const today = within((await screen.findByText("Today")).closest("li")!);
  // £80 is left after the deposit: two instalments of £26.67 and one of £26.66. A missing amount
  // gives null, which the assertion rejects.
  expect(["£20.00", "£26.67", "£26.66", "£100.00"].map((amount) => today.queryByText(amount))).not.toContain(null);

  await press("Save changes");
  await screen.findByText("Payment plan saved");
  await user.click(screen.getByLabelText("Let buyers pay in instalments"));
  await press("Save changes");
  // Exactly one PUT shows that the first save didn't go out as an update. Its body is the bare
  // switch, because a plan that is off is sent without its figures.
  await expect.poll(() => sent("PUT /api/event/101/payment-plan")).toEqual([{ paymentPlanEnabled: false }]);
});

test("instalments are switched on for an event without a plan that reads like one with its plan switched off", async () => {
  const { user, sent } = await openScreen("/event/101/payment", {
    // The answer has false where a new plan has null, so isNewPlan wouldn't recognise it, yet the
    // save is still expected to end in a POST.
    before: ({ answerWith }) =>
      answerWith("GET /api/event/101/payment-plan", { data: { attributes: { paymentPlanEnabled: false } } }),
  });
  await user.click(await screen.findByLabelText("Let buyers pay in instalments"));
  await fill({
    "Number of instalments": "3",
    "Days between instalments": "1",
    "Last instalment": "2",
    "Cancel unpaid orders": "1",
    Percentage: "20",
  });
  await press("Save changes");
  await screen.findByText("Payment plan saved");
  expect(sent("POST /api/event/101/payment-plan").at(-1)).toMatchObject({ numberOfInstalments: 3 });
});
