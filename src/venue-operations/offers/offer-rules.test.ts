/*
 * Pins down the rules for offer terms: what is sent, what a template or earlier offer brings
 * along, what has to be checked again, how typed changes are read and how a last day follows the
 * first. The cases call plain functions on values, with no form rendered; parse builds the records
 * from fields named as the API has them.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { OfferTemplate, VenueOffer } from "../work/records";
import {
  applyOfferSource,
  emptyOffer,
  inOtherCurrency,
  lastDayAfterMove,
  leftToCheck,
  offerFormToBody,
} from "./offer-form";
import { offerTermsChanges, type TermsValues } from "./offer-terms";

/**
 * Holds figures for several kinds of deal and deposit at once, so a test can see which ones are
 * left out.
 */
const filled = {
  ...emptyOffer,
  guarantee: 120_000,
  percent: 70,
  deposit: 5000,
  depositPercent: 50,
  depositDue: "2027-03-01",
};

test("only what the chosen deal and deposit have is sent", () => {
  // The deposit mode is still "none" from emptyOffer, so both deposit figures and the due day are
  // dropped although all three are filled in.
  expect(offerFormToBody({ ...filled, dealKind: "flat" })).toMatchObject({
    guarantee_cents: 120_000,
    backend_percent: null,
    backend_basis: null,
    deposit_percent: null,
    deposit_cents: null,
    deposit_due_on: null,
  });
  expect(offerFormToBody({ ...filled, dealKind: "percentage", depositMode: "percent" })).toMatchObject({
    guarantee_cents: null,
    backend_percent: 70,
    backend_basis: "gross",
    deposit_percent: 50,
    deposit_cents: null,
    deposit_due_on: "2027-03-01",
  });
});

test("a template brings its terms, and leaves performer, event, space and dates", () => {
  const template = parse(OfferTemplate, {
    id: 1,
    currency: "GBP",
    deal_kind: "versus",
    backend_percent: 60,
    agency_fee_cents: 900,
  });
  const own = { performer: "Ada Quill", eventId: "101", spaceId: "2", showDate: "2027-03-01", capacity: 180 };
  // The template has no capacity, so 180 stays. It has no deposit either, so modeOf gives
  // undefined and the mode remains "none", while the fee of 900 alone makes the agency mode
  // "amount".
  expect(applyOfferSource(template, { ...emptyOffer, ...own })).toMatchObject({
    ...own,
    dealKind: "versus",
    percent: 60,
    agencyMode: "amount",
    agencyAmount: 900,
    depositMode: "none",
  });
});

test("relabelled amounts and the payment days of another show are to be checked, until they are changed", () => {
  // Pounds have two decimals and yen none, so 120,000 becomes 1,200 and 5,000 becomes 50. The mode
  // "amount" matters: otherwise the deposit wouldn't be sent, nor listed for checking.
  const inYen = inOtherCurrency({ ...filled, depositMode: "amount" }, "JPY");
  expect(inYen).toMatchObject({ currency: "JPY", guarantee: 1200, deposit: 50 });
  expect(leftToCheck(inYen)).toEqual(["guarantee", "deposit"]);
  // 180,000 no longer equals the 1,200 recorded in `toCheck`, which counts as having been looked
  // at.
  expect(leftToCheck({ ...inYen, guarantee: 180_000 })).toEqual(["deposit"]);

  const last = parse(VenueOffer, { id: 1, currency: "GBP", balance_due_on: "2026-05-01" });
  expect(leftToCheck(applyOfferSource(last, emptyOffer))).toEqual(["balanceDue"]);
});

// An object holds the changes to send; a string names what was wrong with the input. A new
// currency sends the guarantee along even though its figure is unchanged.
test.each<[Partial<TermsValues>, ReturnType<typeof offerTermsChanges>]>([
  [{}, {}],
  [{ currency: " eur" }, { currency: "EUR", guarantee_cents: 100_000 }],
  [{ currency: "eu" }, "currency"],
  [{ guarantee: "-5" }, "amount"],
  [{ guarantee: "a lot" }, "amount"],
  [{ percent: "100" }, { backend_percent: 100 }],
  [{ percent: "-5" }, "percent"],
  [{ percent: "100.5" }, "percent"],
  [{ setLength: "45.5" }, "setLength"],
  [{ setLength: "0" }, "setLength"],
  [{ depositPercent: "0" }, "depositPercent"],
  [
    { showDate: "2027-03-30", setLength: "60" },
    { show_date: "2027-03-30", show_end_date: "2027-03-31", set_length_minutes: 60 },
  ],
])("changed terms %o", (typed, outcome) => {
  const offer = parse(VenueOffer, {
    id: 1,
    currency: "GBP",
    deal_kind: "versus",
    guarantee_cents: 100_000,
    backend_percent: 70,
    show_date: "2027-04-01",
    show_end_date: "2027-04-02",
  });
  // The same terms as the offer's, as somebody would type them: "1000" is 100,000 in minor units,
  // so the first case yields no changes.
  const values = {
    currency: "GBP",
    guarantee: "1000",
    percent: "70",
    showDate: "2027-04-01",
    setLength: "",
    depositPercent: "",
  };
  expect(offerTermsChanges(offer, { ...values, ...typed }, "en-GB")).toEqual(outcome);
});

test("a last day moves along with the first, and stays where the first is put right before it", () => {
  // The hold ran two days past its first day, so the 20th gives the 22nd.
  expect(lastDayAfterMove("2027-02-12", "2027-02-10", "2027-02-20")).toBe("2027-02-22");
  // The old first day lies after the last one, so there is no length to keep and the last day
  // stays.
  expect(lastDayAfterMove("2027-02-12", "2027-02-20", "2027-02-10")).toBe("2027-02-12");
});
