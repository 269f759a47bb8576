/*
 * Checks the payout form's rules from both ends: which messages a set of values earns, and what is
 * sent when the form is saved. The validation cases compare whole results, so an unexpected extra
 * message fails as well. The last tests cover what must survive a save: old account numbers, each
 * country's way of writing, and stored values that the form can't show.
 */
import { expect, test } from "vitest";
import { loadTexts } from "@/test/texts";
import { brandPayoutDetailsInitialValues, toBrandAttributes, validateBrandPayoutDetails } from "./payout-details";

/**
 * The real texts are loaded, so the expected messages below are the wording that users read.
 */
const { t } = await loadTexts(["brands"]);
const american = { country: "us", legalFirstName: "Al", legalLastName: "Bo" };
/**
 * Complete but for the SWIFT code. Eighteen zeros pass as a CLABE because their weighted sum is 0,
 * a multiple of 10.
 */
const mexican = { country: "mx", accountNumber: "1".repeat(18), clabe: "0".repeat(18), fullAddress: "Calle 1" };
const mistyped = "This number isn't valid. Check it for a typing mistake.";

// Routing digits are weighted 3, 7, 1 in turn: 044000024 adds up to 50 and passes, 044000042 to 62
// and fails. "A!" breaks two SWIFT rules and gets the message of the later one, on length. Mexico
// without an account number has none of its country rules applied, and a German number that
// doesn't start like an IBAN is left alone.
test.each([
  [{ country: "us", payout_mode: "2" }, {}],
  [{ country: "us", legalFirstName: "Al" }, { legalLastName: "Last name is required" }],
  [{ ...american, routingNumber: "0440 0002 4" }, {}],
  [{ ...american, routingNumber: "044000042" }, { routingNumber: mistyped }],
  [{ ...american, routingNumber: "04400" }, { routingNumber: mistyped }],
  [{ country: "uk", sortCode: "20-45-45", accountNumber: "5577 9911" }, {}],
  [
    { country: "uk", sortCode: "20-45-4", accountNumber: "5577991" },
    { sortCode: mistyped, accountNumber: mistyped },
  ],
  [{ country: "au", bsb: "062-000" }, {}],
  [
    { country: "ca", transitNumber: "1234", institutionNumber: "" },
    { transitNumber: "Transit Number should be 5 digits" },
  ],
  [{ country: "fr", accountNumber: "FR14 2004 1010 0505 0001 3M02 606" }, {}],
  [
    { country: "fr", accountNumber: "FR14 2004 1010 0505 0001 3M02 660" },
    { accountNumber: "This isn't a valid IBAN. Check it for a typing mistake." },
  ],
  [{ country: "de", accountNumber: "0532 0130 00" }, {}],
  [{ country: "mx" }, {}],
  [mexican, { swiftCode: "SWIFT Code is required" }],
  [{ country: "nz", accountNumber: "12-3140-0171323-50" }, {}],
  [{ country: "nz", accountNumber: "12-3140-017132-50" }, { accountNumber: mistyped }],
  [{ ...mexican, swiftCode: "ABCDEFGH", clabe: "032180000118359791" }, { clabe: mistyped }],
  [{ ...mexican, swiftCode: "A!" }, { swiftCode: "SWIFT Code must contain 8 to 11 characters" }],
  [{ ...mexican, swiftCode: "ABCDEFG!" }, { swiftCode: "SWIFT Code can only be alphanumeric" }],
  [{ country: "uk", internalSupportEmail: "nobody" }, { internalSupportEmail: "Please enter a valid email address" }],
])("%j is told %j", (values, errors) => {
  // The values are spread last, so the first row can switch to mode "2", where nothing is checked.
  expect(validateBrandPayoutDetails({ payout_mode: "1", ...values }, { t, isVlDomain: false })).toEqual(errors);
});

test("whoever renames a brand isn't held up by an account number from before", () => {
  const saved = { country: "uk", accountNumber: "5577991" };
  const check = (values: object) =>
    validateBrandPayoutDetails({ payout_mode: "1", ...saved, ...values }, { t, isVlDomain: false, saved });
  // Seven digits are too few for the UK, but number and country are as saved, so the mistyping
  // message is held back. The next check changes the number and gets it.
  expect(check({ displayName: "New" })).toEqual({});
  expect(check({ accountNumber: "557799" })).toEqual({ accountNumber: mistyped });
});

// A BSB and a CLABE lose their spaces and hyphens whatever the country. The account number keeps
// its hyphen, since New Zealand's rule for it isn't among the shape checks that mark a field for
// this.
test("numbers go out as one, also those typed before another country was chosen", () => {
  const typed = { payout_mode: "1", country: "nz", bsb: "062-000", clabe: "0321 8000", accountNumber: "12-3456" };
  expect(toBrandAttributes(typed)).toMatchObject({ bsb: "062000", clabe: "03218000", accountNumber: "12-3456" });
});

// "gb" becomes the form's own "uk". "br" opens as an empty choice, and an empty country is left
// out of what is sent, so the stored one isn't overwritten.
test("saving the form as it opened changes neither the brand's town nor a country that the form doesn't know", () => {
  const saved = (country: string) => toBrandAttributes(brandPayoutDetailsInitialValues({ country, city: "Bath" }));
  expect(saved("gb")).toMatchObject({ country: "uk", city: "Bath" });
  expect(saved("br")).not.toHaveProperty("country");
});
