import {
  bankFieldsByCountry,
  isMistypedIban,
  isMistypedNumber,
  usesIban,
  withPlainNumbers,
} from "@/banking/payout-details";
import type { Event } from "@/kernel/events/event";
import { countryOf } from "../form/event-currency";
import type { FormErrors, messagesOf } from "../form/validation";

// prettier-ignore
export const BANK_FIELDS = [
  "accountName", "accountType", "bankName", "sortCode", "routingNumber", "bsb", "ifscNumber", "transitNumber",
  "institutionNumber", "accountNumber", "clabe", "swiftCode", "fullAddress",
] as const;

export type BankField = (typeof BANK_FIELDS)[number];

/** The bank account that this event alone is paid out to, where it is not the brand's. */
export type PayoutValues = Partial<Record<BankField, string>> & {
  flagPaymentDetails: boolean;
  /** The name of the bank's country. */
  countryPayout: string;
};

/** What is one choice, of which nothing goes without the rest. */
export const BANK_ACCOUNT: (keyof PayoutValues)[] = ["flagPaymentDetails", "countryPayout", ...BANK_FIELDS];

/** An event's own account has no `iban` field. */
export const PAYOUT_COUNTRIES = Object.entries(bankFieldsByCountry).flatMap(
  ([code, fields]) => (!fields?.includes("iban") && countryOf(code)) || [],
);

/** The code under which brands' payout details know a country. */
export const payoutCodeOf = (country: string): string =>
  countryOf(country)?.cca2.toLowerCase().replace("gb", "uk") ?? "";

export const bankFieldsOf = (country: string): BankField[] =>
  BANK_FIELDS.filter((name) => bankFieldsByCountry[payoutCodeOf(country)]?.includes(name));

/** A record names no country where it is the venue's; some numbers tell their own. */
function bankCountryOf({ bankingDetails = {}, countryCode, venue }: Event): string {
  const { sortCode, bsb, ifscNumber } = bankingDetails;
  const told = (sortCode && "GB") || (bsb && "AU") || (ifscNumber && "IN");
  const country = countryOf(told || countryCode || venue?.country);
  return country && PAYOUT_COUNTRIES.includes(country) ? country.name.common : "";
}

export function toPayoutValues(event: Event): PayoutValues {
  const { bankingDetails = {}, flagPaymentDetails } = event;
  return {
    ...Object.fromEntries(BANK_FIELDS.map((name) => [name, bankingDetails[name] ?? ""])),
    flagPaymentDetails: flagPaymentDetails ?? BANK_FIELDS.some((name) => bankingDetails[name]),
    countryPayout: bankCountryOf(event),
  };
}

/** A record doesn't carry all that is stored, so details that nobody has touched are neither checked nor sent. */
export const isPayoutEdited = (values: PayoutValues, saved: PayoutValues): boolean =>
  BANK_ACCOUNT.some((name) => values[name] !== saved[name]);

/** A save names each field by itself; the record comes back with them in `bankingDetails`, under the bank's country. */
export function toPayoutAttributes(values: PayoutValues): PayoutValues & { countryCode: string } {
  const { flagPaymentDetails } = values;
  const countryPayout = flagPaymentDetails ? values.countryPayout : "";
  const countryCode = countryOf(countryPayout)?.cca2 ?? "";
  const used = bankFieldsOf(countryPayout);
  const plain = withPlainNumbers(values, payoutCodeOf(countryPayout));
  const account = BANK_FIELDS.map((name) => [name, used.includes(name) ? (plain[name]?.trim() ?? "") : ""]);
  return { ...Object.fromEntries(account), flagPaymentDetails, countryPayout, countryCode };
}

const SHAPES: [field: BankField, shape: RegExp, message: string, country?: string][] = [
  ["accountType", /./, "accountTypeRequired"],
  ["accountNumber", /^\d{18}$/, "accountNumber18Digits", "Mexico"],
  ["accountNumber", /^(\d{8})?$/, "mistypedNumber", "United Kingdom"],
  ["accountNumber", /^(\d{15,16})?$/, "mistypedNumber", "New Zealand"],
  ["swiftCode", /./, "swiftRequired"],
  ["swiftCode", /^[a-z\d]*$/i, "swiftAlphanumeric"],
  ["swiftCode", /^.{8,11}$/, "swiftLength"],
  ["clabe", /./, "clabeRequired"],
  ["clabe", /^\d{18}$/, "clabe18Digits"],
  ["fullAddress", /./, "addressRequired"],
  ["routingNumber", /^\d{9}$/, "mistypedNumber"],
  ["bsb", /^\d{6}$/, "bsbLength"],
  ["sortCode", /^\d{6}$/, "sortCodeFormat"],
  ["ifscNumber", /^[a-z\d]*$/i, "ifscAlphanumeric"],
  ["ifscNumber", /^.{11}$/, "ifscLength"],
  ["transitNumber", /^\d{5}$/, "transitNumberLength"],
  ["institutionNumber", /^\d{3}$/, "institutionNumberLength"],
];

export function payoutErrors(values: PayoutValues, say: ReturnType<typeof messagesOf>): FormErrors {
  if (!values.flagPaymentDetails) return {};
  if (!values.countryPayout) return { countryPayout: say("validation.countryRequired") };
  const errors: FormErrors = {};
  for (const name of bankFieldsOf(values.countryPayout)) {
    // Banks print their numbers in groups.
    const text = (values[name] ?? "").replaceAll(/[\s-]/g, "");
    const broken = SHAPES.find(
      ([field, shape, , country = values.countryPayout]) =>
        field === name && country === values.countryPayout && !shape.test(text),
    );
    const isMistyped = name === "accountNumber" && usesIban(payoutCodeOf(values.countryPayout)) && isMistypedIban(text);
    if (isMistyped) errors[name] = say("validation.mistypedIban");
    else if (broken || !text) errors[name] = say(`validation.${broken?.[2] ?? "fieldRequired"}`);
    else if ((name === "routingNumber" || name === "clabe") && isMistypedNumber(text))
      errors[name] = say("validation.mistypedNumber");
  }
  return errors;
}
