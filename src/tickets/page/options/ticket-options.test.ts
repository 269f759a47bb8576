/*
 * Checks the validation of ticket options and the reduction of an edited form to the changes that
 * a save sends. Most cases lay a few values over a valid base and compare the whole set of errors,
 * so an unexpected extra error fails as well. Messages are compared by the last part of their
 * translation key.
 */
import { expect, test } from "vitest";
import { changedOptions, toTicketOptions, validateTicketOptions, type TicketOptions } from "./ticket-options";

/**
 * Lasts four hours, or 240 minutes, which the offset cases below rely on. Card payments are ready,
 * so that the confirmation itself is what gets tested.
 */
const event = { startDate: "2031-05-14 19:00:00", endDate: "2031-05-14 23:00:00", flagFundlarkPaymentsReady: true };
/**
 * The end of sales is the one value that validation requires here; with it filled in, the base has
 * no errors of its own.
 */
const saved = toTicketOptions({ salesEndDate: event.endDate });
const errorsOf = (values: Partial<TicketOptions>, context = {}) =>
  validateTicketOptions({ ...saved, ...values }, (key) => key.split(".").at(-1) ?? "", { ...event, ...context });
const tiers = (referralTier1Sales: string, referralTier2Sales: string, referralTier3Sales: string) => ({
  referralTier1Sales,
  referralTier2Sales,
  referralTier3Sales,
});
/**
 * Already confirmed, so that a deadline case shows only the deadline's error.
 */
const fundlark = { flagFundlarkEnabled: true, fundlarkConfirmed: true };
const outside = { fundlarkDeadline: "fundlarkDeadlineOutsideEvent" };

// The pairs sit on the borders: an offset of 240 fits the event and 241 doesn't. In tiers("10",
// "20", "5") the third target is below both others, and the first tier's message wins. An empty or
// zero target is compared with nothing, so tiers("", "5", "0") passes.
test.each<[Partial<TicketOptions>, object]>([
  [{ minOrder: "2", maxTicketsPerOrder: "10" }, {}],
  [{ minOrder: "10", maxTicketsPerOrder: "9" }, { maxTicketsPerOrder: "errorMaxGreaterThanMin" }],
  [{ minOrder: "10" }, {}],
  [{ minOrder: "1.5" }, { minOrder: "wholeNumber" }],
  [tiers("10", "10", "30"), { referralTier2Sales: "errorTier2TargetGtTier1" }],
  [tiers("10", "20", "15"), { referralTier3Sales: "errorTier3TargetGtTier2" }],
  [tiers("10", "20", "5"), { referralTier3Sales: "errorTier3TargetGtTier1" }],
  [tiers("", "5", "0"), {}],
  [
    { referralTier1Percentage: "10", referralTier2Percentage: "10" },
    { referralTier2Percentage: "errorTier2PctGtTier1" },
  ],
  [{ referralTier1Percentage: "101" }, { referralTier1Percentage: "errorPercentage" }],
  [{ salesEndDate: "" }, { salesEndDate: "errorRequired" }],
  [{ salesEndDate: "2031-05-14T23:15:00" }, { salesEndDate: "errorSalesEndBeforeEventEnd" }],
  [{ salesStartDate: "2031-05-14T19:15:00" }, { salesStartDate: "errorSalesStartBeforeEventStart" }],
  [
    { salesStartDate: event.startDate, salesEndDate: event.startDate },
    { salesEndDate: "errorSalesEndAfterSalesStart" },
  ],
  [{ flagFundlarkEnabled: true }, { fundlarkConfirmed: "fundlarkConfirmationRequired" }],
  [{ ...fundlark, fundlarkDeadlineMode: "before_end", fundlarkDeadlineOffsetMinutes: "240" }, {}],
  [{ ...fundlark, fundlarkDeadlineMode: "after_start", fundlarkDeadlineOffsetMinutes: "241" }, outside],
  [{ ...fundlark, fundlarkDeadlineMode: "specific_time", fundlarkDeadline: "2031-05-14T18:45:00" }, outside],
  [{ externalUrl: "tickets.example" }, { externalUrl: "errorInvalidUrl" }],
  [{ externalUrl: "HTTPS://tickets.example" }, {}],
  [{ externalUrl: "" }, { externalUrl: "errorRequired" }],
])("%o", (values, errors) => expect(errorsOf(values)).toEqual(errors));

// The same kind of late end is an error in the table above; the postponed flag alone makes the
// difference.
test("a postponed event may go on selling after the day that doesn't hold any more", () => {
  expect(errorsOf({ salesEndDate: "2031-06-14T23:15:00" }, { flagPostponed: true })).toEqual({});
});

// Both problems are present here, and they share one field, so only one can be reported.
test("missing card payments are named before a missing confirmation", () => {
  expect(errorsOf({ flagFundlarkEnabled: true }, { flagFundlarkPaymentsReady: false })).toEqual({
    fundlarkConfirmed: "fundlarkCardUnavailable",
  });
});

// The untouched end of sales is left out of the result. The emptied minimum becomes null, the
// switched-off address becomes an empty text, and the date loses its "T".
test("a save names what changed, and clears what was emptied or switched off", () => {
  const initial = { ...saved, externalUrl: "https://tickets.example", minOrder: "2" };
  expect(changedOptions({ ...saved, salesStartDate: "2031-05-01T10:00:00" }, initial)).toEqual({
    salesStartDate: "2031-05-01 10:00:00",
    minOrder: null,
    externalUrl: "",
  });
});
