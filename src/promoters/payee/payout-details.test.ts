/*
 * Checks the pure functions between the server's payout details and the forms: filling the form,
 * validating it, building the request and mapping field names back. The billing cases start from
 * one saved record and change a few fields, so each expectation depends on the change alone.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { bankFieldPath, bankFormDefaultsFrom, billingFormFromDetails } from "./payout-details";
import { buildPayeeBillingRequest, defaultCurrencyForCountry, PayeeDetails } from "./payout-details";
import { readTaxRate, validatePayeeBilling, type PayeeBillingForm } from "./payout-details";

/**
 * The consent's version equals the current one, which is what makes the form start with consent
 * given.
 */
const SAVED = {
  version: 3,
  billing: { legal_name: "Ines", address_line_1: "1 Quay", city: "Leeds", country_code: "GB" },
  invoice_language: "fr",
  self_billing_consent: { version: "2" },
  current_consent_version: "2",
  suggested_tax_rate: "20.00",
};
/**
 * "de" stands for the reader's language and differs from the saved "fr", so a test can tell which
 * of them was used.
 */
const formOf = (wire: object = SAVED) => billingFormFromDetails(parse(PayeeDetails, wire), "de");

// With no billing saved, the reader's "de" wins over the record's "fr". A consent to version 2 no
// longer counts once the current version is 3.
test.each([
  ["saved details", SAVED, { addressLine1: "1 Quay", invoiceLanguage: "fr", consent: true, taxRate: "20.00" }],
  ["nothing saved", { invoice_language: "fr" }, { legalName: "", invoiceLanguage: "de", taxNumberType: "vat" }],
  ["an older consent", { ...SAVED, current_consent_version: "3" }, { consent: false }],
])("the form of %s", (_, wire, expected) => expect(formOf(wire)).toMatchObject(expected));

// A name of spaces counts as missing. A registered payee needs a number unless one is stored, and
// the third case passes because the suggested rate of 20.00 is already filled in.
test.each<[Partial<PayeeBillingForm>, boolean, string[]]>([
  [{}, false, []],
  [{ legalName: " ", city: "", consent: false }, false, ["legal_name", "city", "self_billing_consent"]],
  [{ taxRegistered: true }, true, []],
  [{ taxRegistered: true, taxRate: "a fifth" }, false, ["tax_number", "tax_rate"]],
])("%j with a stored number %s is refused at %j", (change, isStored, fields) =>
  expect(validatePayeeBilling({ ...formOf(), ...change }, isStored).map(({ field }) => field)).toEqual(fields),
);

test("tax is sent only when registered, and the number only when typed", () => {
  const bodyOf = (change: Partial<PayeeBillingForm>) => buildPayeeBillingRequest({ ...formOf(), ...change }, 3);
  // Shows the clean-up before sending: spaces leave the number, the comma in "7,7" becomes a point
  // with two decimals, and an empty business name is sent as null.
  expect(bodyOf({ taxRegistered: true, taxNumber: "GB 123 456", taxRate: "7,7", countryCode: " gb " })).toMatchObject({
    tax_number: "GB123456",
    tax_rate: "7.70",
    country_code: "GB",
    business_name: null,
    expected_version: 3,
  });
  // A blank number is left out instead of sent empty, so that the stored one isn't wiped.
  expect(bodyOf({ taxRegistered: true, taxNumber: " " })).not.toHaveProperty("tax_number");
  expect(bodyOf({ taxNumber: "GB123456" })).not.toHaveProperty("tax_number");
  // Unregistered, the type and rate go as explicit nulls, which clears them.
  expect(bodyOf({})).toMatchObject({ tax_number_type: null, tax_rate: null });
});

// Zero is allowed and 100 is not. "7.125" is refused for its third decimal instead of being
// rounded.
test("a tax rate is a percentage below 100", () =>
  expect(["0", " 20 %", "100", "-5", "7.125", ""].map(readTaxRate)).toEqual(["0.00", "20.00", null, null, null, null]));

// A leading "fields" turns into "beneficiary", a bare name gains that prefix, and a name that has
// it stays as it is. Currency and transfer method have places of their own.
test.each([
  ["currency", "beneficiary.bank_details.account_currency"],
  ["transfer_method", "transfer_methods"],
  ["fields.bank_details.iban", "beneficiary.bank_details.iban"],
  ["beneficiary.first_name", "beneficiary.first_name"],
  ["last_name", "beneficiary.last_name"],
])("the server's %s is the form's %s", (name, path) => expect(bankFieldPath(name)).toBe(path));

// Codes and English names both work, whatever their case or outer spaces. An unknown or empty
// country gives null instead of a guess.
test("the bank form's defaults", () => {
  expect([" Us ", "germany", "GB", "Atlantis", ""].map(defaultCurrencyForCountry)).toEqual([
    "USD",
    "EUR",
    "GBP",
    null,
    null,
  ]);
  expect(bankFormDefaultsFrom({})).toMatchObject({ currency: "", entityType: "PERSONAL", transferMethod: "LOCAL" });
});
