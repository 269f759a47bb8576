import { bankFieldsByCountry } from "@/banking/payout-details";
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
  countryCode: string;
};

export const PAYOUT_COUNTRIES = Object.keys(bankFieldsByCountry).flatMap((code) => countryOf(code) ?? []);

/** The code under which brands' payout details know a country. */
export const payoutCodeOf = (country: string): string =>
  countryOf(country)?.cca2.toLowerCase().replace("gb", "uk") ?? "";

export const bankFieldsOf = (country: string): BankField[] =>
  BANK_FIELDS.filter((name) => bankFieldsByCountry[payoutCodeOf(country)]?.includes(name));

export function toPayoutValues({ bankingDetails = {}, flagPaymentDetails, countryCode = "" }: Event): PayoutValues {
  return {
    ...Object.fromEntries(BANK_FIELDS.map((name) => [name, bankingDetails[name] ?? ""])),
    flagPaymentDetails: flagPaymentDetails ?? BANK_FIELDS.some((name) => bankingDetails[name]),
    countryPayout: bankingDetails.countryPayout ?? countryOf(countryCode)?.name.common ?? "",
    countryCode,
  };
}

export function toPayoutAttributes(values: PayoutValues): Partial<Event> {
  const { flagPaymentDetails, countryPayout, countryCode } = values;
  if (!flagPaymentDetails) return { flagPaymentDetails, countryCode: "", bankingDetails: {} };
  const account = bankFieldsOf(countryPayout).map((name) => [name, values[name]?.trim() ?? ""]);
  return { flagPaymentDetails, countryCode, bankingDetails: { countryPayout, ...Object.fromEntries(account) } };
}

const SHAPES: [field: BankField, shape: RegExp, message: string, country?: string][] = [
  ["accountType", /./, "accountTypeRequired"],
  ["accountNumber", /^\d{18}$/, "accountNumber18Digits", "Mexico"],
  ["swiftCode", /./, "swiftRequired"],
  ["swiftCode", /^[a-z\d]*$/i, "swiftAlphanumeric"],
  ["swiftCode", /^.{8,11}$/, "swiftLength"],
  ["clabe", /./, "clabeRequired"],
  ["clabe", /^\d{18}$/, "clabe18Digits"],
  ["fullAddress", /./, "addressRequired"],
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
    if (broken || !text) errors[name] = say(`validation.${broken?.[2] ?? "fieldRequired"}`);
  }
  return errors;
}
