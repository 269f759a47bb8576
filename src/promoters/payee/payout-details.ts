// A promoter's billing details and bank accounts: the records, and the rules of their two forms.
import type { BeneficiaryPayload } from "@/banking/beneficiary-values";
import { bankCountryCode } from "@/banking/currencies";
import { SUPPORTED_LANGUAGES } from "@/i18n/languages";
import { listOrNone } from "@/kernel/api/fallback-fields";
import { field, flag, id, moment, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { findCountry } from "@/kernel/places/countries";

export const MAX_BANK_ACCOUNTS = 3;
export const TAX_NUMBER_TYPES = ["vat", "gst", "other"] as const;

/**
 * An empty object has to parse as this record: billingFormFromDetails starts a new payee's form
 * from one and then treats the text fields as strings.
 */
const PayeeBilling = record({
  legalName: text,
  businessName: text,
  address_line_1: text,
  address_line_2: text,
  city: text,
  region: text,
  postalCode: text,
  countryCode: text,
  taxRegistered: flag,
  taxNumberType: text,
  /** The stored number itself is never read back. */
  taxNumberHint: text,
  taxRate: text,
});

/** An account's state at one brand: "creating", "waiting", "approved", "rejected" or "not_needed". */
const PayoutBankAccountBrand = record({ brandId: id, brandName: text, status: text, readyAt: moment, reason: text });
export type PayoutBankAccountBrand = Infer<typeof PayoutBankAccountBrand>;

const PayoutBankAccount = record({
  id,
  currency: text,
  display: text,
  bankCountryCode: text,
  brands: listOrNone(PayoutBankAccountBrand),
});
export type PayoutBankAccount = Infer<typeof PayoutBankAccount>;

export const PayeeDetails = record({
  billing: optional(PayeeBilling),
  invoiceLanguage: text,
  selfBillingConsent: field((value) => {
    // A missing consent is read as an empty record, and a record with a blank version counts as no
    // consent. Null is thus the one form of "not given" that later code has to test for.
    const consent = parse(record({ version: text, consentedAt: moment }), value ?? {});
    return consent.version ? consent : null;
  }),
  currentConsentVersion: text,
  /** 0 while nothing is saved. */
  version: number,
  bankAccounts: listOrNone(PayoutBankAccount),
  suggestedTaxRate: text,
});
export type PayeeDetails = Infer<typeof PayeeDetails>;

/**
 * Keeps the part before the first hyphen, so "pt-BR" gives "pt". Splitting yields at least one
 * piece even for an empty tag, which is why the assertion holds.
 */
const languageOf = (tag: string) => tag.split("-")[0]!.toLowerCase();
/**
 * Regional variants of one language shrink to the same code; the set keeps the first of them and
 * the order of the supported list.
 */
export const INVOICE_LANGUAGES = [...new Set(SUPPORTED_LANGUAGES.map(({ code }) => languageOf(code)))];

/**
 * A fingerprint of what the billing form edits, compared by expectedVersionOf. Bank accounts and
 * the version stay out of it on purpose: with them in, adding an account would look like a change
 * to the billing being typed.
 */
const billingPrintOf = ({ billing, invoiceLanguage, selfBillingConsent }: PayeeDetails) =>
  JSON.stringify([billing, invoiceLanguage, selfBillingConsent]);

/**
 * Fills the form from the saved record, with fallbacks where nothing is stored. It also keeps the
 * version and the fingerprint of the details it was filled from, which expectedVersionOf later
 * needs to tell a foreign billing change from a change to bank accounts.
 */
export function billingFormFromDetails(details: PayeeDetails, uiLanguage: string) {
  // An earlier consent ticks the box only if it was given to the current version. When the server
  // names no current version, any stored consent counts.
  const { selfBillingConsent: consent, currentConsentVersion: current, version } = details;
  // The address lines and the hint are taken out by name so that the spread below doesn't carry
  // them into the form under their record names.
  const { address_line_1, address_line_2, taxNumberHint: _, ...billing } = details.billing ?? parse(PayeeBilling, {});
  // The record's language counts as a choice only once billing is saved. Until then the interface
  // language decides: "de-CH" selects "de" if that is on offer, otherwise "en".
  const storedLanguage = version > 0 && details.billing && details.invoiceLanguage;
  return {
    ...billing,
    addressLine1: address_line_1,
    addressLine2: address_line_2,
    taxNumberType: billing.taxNumberType || "vat",
    taxNumber: "",
    taxRate: billing.taxRate || details.suggestedTaxRate,
    invoiceLanguage: storedLanguage || (INVOICE_LANGUAGES.find((code) => code === languageOf(uiLanguage)) ?? "en"),
    consent: !!consent && (!current || consent.version === current),
    version,
    filledFrom: billingPrintOf(details),
  };
}
export type PayeeBillingForm = ReturnType<typeof billingFormFromDetails>;

/** Bank accounts share the version. A change to them alone is no conflict with what is being typed. */
export const expectedVersionOf = (form: PayeeBillingForm, held: PayeeDetails): number =>
  form.filledFrom === billingPrintOf(held) ? held.version : form.version;

/** "7,7 %" gives "7.70"; null for anything but a percentage with two decimals at most. */
export function readTaxRate(typed: string): string | null {
  // At most two digits may stand before the separator, so "100" fails, as does "7.125". Without a
  // match the empty array leaves `whole` undefined.
  const [, whole, fraction = ""] = /^\s*(\d{1,2})(?:[.,](\d{1,2}))?\s*%?\s*$/.exec(typed) ?? [];
  // `whole` is tested as text, so a rate of "0" passes and gives "0.00". Number drops a leading
  // zero: "07" becomes "7.00".
  return whole ? `${Number(whole)}.${fraction.padEnd(2, "0")}` : null;
}

/**
 * Gives one entry for each failed check, in the order below, and an empty list for a valid form.
 * Fields carry the request's names, not the form's. A blank tax number passes if one is stored,
 * because the form starts with that field empty even then.
 */
export function validatePayeeBilling(form: PayeeBillingForm, hasStoredTaxNumber: boolean) {
  const checks: [field: string, code: string, isWrong: boolean][] = [
    ["legal_name", "legal_name_required", !form.legalName.trim()],
    ["address_line_1", "address_required", !form.addressLine1.trim()],
    ["city", "address_required", !form.city.trim()],
    ["country_code", "country_required", !form.countryCode.trim()],
    ["tax_number", "tax_number_required", form.taxRegistered && !form.taxNumber.trim() && !hasStoredTaxNumber],
    ["tax_rate", "tax_rate_invalid", form.taxRegistered && !readTaxRate(form.taxRate)],
    ["self_billing_consent", "self_billing_consent_required", !form.consent],
  ];
  return checks.filter(([, , isWrong]) => isWrong).map(([name, code]) => ({ field: name, code }));
}

/**
 * Turns the form into the request body, with blank optional fields as null. It doesn't validate:
 * an unreadable tax rate would go out as null, so validatePayeeBilling has to pass first.
 */
export function buildPayeeBillingRequest(form: PayeeBillingForm, expectedVersion: number, source = "dashboard") {
  // Either false or a number without whitespace, "12 34 5" becoming "12345". False and an empty
  // string both spread to nothing below, so the key is left out rather than sent blank.
  const taxNumber = form.taxRegistered && form.taxNumber.replaceAll(/\s/g, "");
  return {
    legal_name: form.legalName.trim(),
    business_name: form.businessName.trim() || null,
    address_line_1: form.addressLine1.trim(),
    address_line_2: form.addressLine2.trim() || null,
    city: form.city.trim(),
    region: form.region.trim() || null,
    postal_code: form.postalCode.trim() || null,
    country_code: form.countryCode.trim().toUpperCase(),
    tax_registered: form.taxRegistered,
    tax_number_type: form.taxRegistered ? form.taxNumberType : null,
    ...(taxNumber && { tax_number: taxNumber }),
    tax_rate: form.taxRegistered ? readTaxRate(form.taxRate) : null,
    invoice_language: form.invoiceLanguage,
    self_billing_consent: form.consent,
    expected_version: expectedVersion,
    source,
  };
}

/**
 * Names whose place in the form can't be derived by the prefix rule in bankFieldPath. With other
 * names, one leading "beneficiary." or "fields." is replaced, so "fields.address.city" becomes
 * "beneficiary.address.city".
 */
const BANK_FIELDS = new Map([
  ["currency", "beneficiary.bank_details.account_currency"],
  ["bank_country_code", "beneficiary.bank_details.bank_country_code"],
  ["entity_type", "beneficiary.entity_type"],
  ["transfer_method", "transfer_methods"],
]);

/** Where the bank form keeps the field that the server names. */
export const bankFieldPath = (name: string): string =>
  BANK_FIELDS.get(name) ?? `beneficiary.${name.replace(/^(beneficiary|fields)\./, "")}`;

/**
 * Only the first transfer method is read, since the form's default holds a single one. A payload
 * without a beneficiary still gives a complete set of defaults.
 */
export const bankFormDefaultsFrom = ({ beneficiary, transfer_methods }: BeneficiaryPayload) => ({
  currency: beneficiary?.bank_details?.account_currency ?? "",
  bankCountryCode: beneficiary?.bank_details?.bank_country_code ?? "",
  entityType: beneficiary?.entity_type ?? "PERSONAL",
  transferMethod: transfer_methods?.[0] ?? "LOCAL",
});

/**
 * Null means that no country was found or that it lists no currency, so the caller has to cope
 * without a suggestion.
 */
export function defaultCurrencyForCountry(codeOrName: string | null | undefined): string | null {
  const country = findCountry(bankCountryCode(codeOrName));
  // The first currency listed for a country stands for it, whatever order the data has. The US is
  // fixed to USD, so its answer doesn't depend on that order.
  return country?.cca2 === "US" ? "USD" : (Object.keys(country?.currencies ?? {})[0] ?? null);
}
