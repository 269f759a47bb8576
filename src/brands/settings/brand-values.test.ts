/*
 * Checks the rules between stored brands and form values without rendering anything. Validation
 * runs as a table of changes laid over one good brand, with the problems expected of each row. The
 * saving helpers are called directly with small sets of changes.
 */
import type { TFunction } from "i18next";
import { expect, test } from "vitest";
import { neededWithBank, toBrandSave, toBrandValues, validateBrand, type BrandValues } from "./brand-values";

/**
 * Stands in for the translator by returning the shortened key: "brands:brandForm.errorRequired"
 * becomes "Required".
 */
const t = ((key: string) => key.replace("brands:brandForm.error", "")) as TFunction;
/**
 * "GB" becomes "uk" on the way in, as it does for a stored brand.
 */
const good = toBrandValues({
  displayName: "Lantern Hall",
  slug: "lantern-hall",
  country: "GB",
  externalSupportEmail: "help@lanternhall.example",
  internalSupportEmail: "mara@lanternhall.example",
});

// A row holds the changes, the full set of problems and, where needed, whether this is the
// partner's domain. Comparison is by toEqual, so an unexpected message fails a row as well. The
// rows with 150 and 151 characters lie on either side of the limit.
test.each<[Partial<BrandValues>, object, boolean?]>([
  [{}, {}],
  [
    { slug: " ", internalSupportEmail: "", externalSupportEmail: "help", email: "a@" },
    { slug: "Required", internalSupportEmail: "Required", externalSupportEmail: "Invalid", email: "Invalid" },
  ],
  [{ internalSupportEmail: "", externalSupportEmail: "help" }, {}, true],
  [{ googleAnalyticsKey: "UA-12345-1", googleAnalyticsMeasurementId: "G-AB12CD", googleTagManagerKey: "GTM-AB12" }, {}],
  [
    { googleAnalyticsKey: "G-AB12CD", googleAnalyticsMeasurementId: "12" },
    { googleAnalyticsKey: "InvalidTrackingId", googleAnalyticsMeasurementId: "InvalidMeasurementId" },
  ],
  [{ nzbn: "123456789012" }, { nzbn: "InvalidNzbn" }],
  [{ country: "ae", iban: "ae070331234567890123456" }, {}],
  [{ country: "ae", iban: "GB070331234567890123456" }, { iban: "IbanFormat" }],
  [{ country: "mx", clabe: "1" }, {}],
  [{ shortDescription: "x".repeat(150) }, {}],
  [{ shortDescription: "x".repeat(151) }, { shortDescription: "MaxCharacters" }],
])("%o has the problems %o", (values, problems, isVlDomain = false) => {
  expect(validateBrand({ ...good, ...values }, { t, isVlDomain })).toEqual(problems);
});

test("a save carries the changes under the brand's own names, and keeps the parent", () => {
  const changes = { brandCity: " Bath ", seatMapEnabled: true };
  expect(toBrandSave(changes, "10")).toEqual({
    city: "Bath",
    seatMapEnabled: true,
    seatProvider: "seats_io",
    parentId: "10",
  });
});

test("bank numbers are sent as one, and with the account type that the form shows", () => {
  // The hyphen goes from the BSB, 123-456 to 123456, but stays in the account name.
  expect(toBrandSave({ bsb: "123-456", accountName: "Lantern - Hall" }, undefined, "au")).toEqual({
    bsb: "123456",
    accountName: "Lantern - Hall",
  });
  // These values offer "checking" without the user choosing it. It goes along when a bank field or
  // the country changes, not with a new name alone, and not where the brand already has a type
  // such as "savings".
  const values = toBrandValues({ country: "us" });
  expect(neededWithBank(values, { routingNumber: "1" }, {})).toEqual({ accountType: "checking" });
  expect(neededWithBank(values, { displayName: "Hall" }, {})).toEqual({});
  expect(neededWithBank(values, { country: "us" }, { accountType: "savings" })).toEqual({});
});
