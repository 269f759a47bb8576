import type { TFunction } from "i18next";
import { isValidEmail } from "@/kit/values/email-address";

export const BANK_TRANSFER = "1";
export const STRIPE = "2";

// prettier-ignore
const storedFields = [
  "displayName", "slug", "legalEntity", "legalFirstName", "legalLastName", "addressLine1", "addressLine2", "zip",
  "accountName", "accountNumber", "routingNumber", "accountType", "fullAddress", "clabe", "bsb", "nzbn", "ird",
  "sortCode", "swiftCode", "email", "ifscNumber", "bankName", "transitNumber", "institutionNumber", "iban",
] as const;

type StoredField = (typeof storedFields)[number];
type SupportField = "internalSupportEmail" | "externalSupportEmail";
export type PayoutField = StoredField | SupportField | "brandCity" | "brandState" | "xenditEmail" | "country";
export type PayoutDetails = Partial<Record<PayoutField, string>> & { payout_mode: string };

const IBAN: StoredField[] = ["accountName", "accountNumber", "swiftCode"];
const ibanCountries = ["at", "be", "de", "dk", "es", "fi", "fr", "ie", "it", "nl", "no", "pt", "se"];

/** The countries that the form knows, with the fields that a bank account has there. */
export const bankFieldsByCountry: Record<string, StoredField[] | undefined> = {
  ...Object.fromEntries(ibanCountries.map((code) => [code, IBAN])),
  ae: ["accountName", "bankName", "iban"],
  au: ["accountName", "bsb", "accountNumber"],
  ca: ["accountName", "accountNumber", "transitNumber", "institutionNumber"],
  in: ["accountName", "bankName", "ifscNumber", "accountNumber"],
  jp: ["accountName", "bankName", "swiftCode", "accountNumber"],
  mx: ["accountName", "accountNumber", "clabe", "swiftCode", "fullAddress"],
  nz: ["accountName", "accountNumber", "nzbn", "ird"],
  uk: ["accountName", "sortCode", "accountNumber"],
  us: ["legalFirstName", "legalLastName", "accountName", "accountType", "routingNumber", "accountNumber"],
};

export const usesIban = (country = ""): boolean => ibanCountries.includes(country);

export function brandPayoutDetailsInitialValues(brand: object): PayoutDetails {
  const attributes = new Map<string, unknown>(Object.entries(brand));
  const text = (name: string): string => String(attributes.get(name) ?? "");
  const country = text("country").toLowerCase().replace(/^gb$/, "uk");
  return {
    ...Object.fromEntries(storedFields.map((name) => [name, text(name)])),
    accountType: text("accountType") || "checking",
    brandCity: text("city"),
    brandState: text("state"),
    xenditEmail: "",
    country: bankFieldsByCountry[country] ? country : "",
    payout_mode: text("payout_mode") === BANK_TRANSFER ? BANK_TRANSFER : STRIPE,
  };
}

/** Whether the brand has said which bank account its money goes to. */
export function hasBankAccount(brand: object): boolean {
  const { accountNumber, iban } = brandPayoutDetailsInitialValues(brand);
  return !!(accountNumber || iban);
}

/** The values under the brand's own names. A country that the form doesn't know stays as it is stored. */
export const toBrandAttributes = ({ brandCity, brandState, country, ...values }: PayoutDetails) => ({
  ...withPlainNumbers(values, country),
  city: brandCity,
  state: brandState,
  ...(country && { country }),
});

type Rule = [field: PayoutField, isGood: (text: string) => boolean, message: string];

const isFilled = (text: string) => text !== "";
// Banks print their numbers in groups.
const ungrouped = (text: string) => text.replaceAll(/[\s-]/g, "");
const shapeChecks = new WeakSet<Rule[1]>();
function shaped(pattern: RegExp) {
  const check = (text: string) => !text || pattern.test(ungrouped(text));
  shapeChecks.add(check);
  return check;
}
const digits = (count: number) => shaped(new RegExp(`^\\d{${count}}$`));

/** An IBAN whose check digits don't fit, which no bank pays to. Whatever isn't written as an IBAN is left alone. */
export function isMistypedIban(text: string): boolean {
  const [, start, rest] = /^([a-z]{2}\d{2})([a-z\d]+)$/i.exec(ungrouped(text)) ?? [];
  if (!start || !rest) return false;
  const figure = (rest + start).replaceAll(/[a-z]/gi, (letter) => String(Number.parseInt(letter, 36)));
  return BigInt(figure) % 97n !== 1n;
}

/** Routing numbers of the USA and Mexican CLABEs end in a digit that follows from the others. */
export const isMistypedNumber = (text: string): boolean =>
  [...ungrouped(text)].reduce((sum, digit, place) => sum + Number(digit) * [3, 7, 1][place % 3]!, 0) % 10 !== 0;

const countryRules: Record<string, Rule[] | undefined> = {
  ...Object.fromEntries(
    ibanCountries.map((code) => [code, [["accountNumber", (text) => !isMistypedIban(text), "errorMistypedIban"]]]),
  ),
  us: [
    ["legalFirstName", isFilled, "errorFirstNameRequired"],
    ["legalLastName", isFilled, "errorLastNameRequired"],
    ["routingNumber", digits(9), "errorMistypedNumber"],
    ["routingNumber", (text) => !isMistypedNumber(text), "errorMistypedNumber"],
  ],
  uk: [
    ["sortCode", digits(6), "errorMistypedNumber"],
    ["accountNumber", digits(8), "errorMistypedNumber"],
  ],
  ae: [
    ["iban", (text) => !isMistypedIban(text), "errorMistypedIban"],
    ["iban", shaped(/^ae[a-z\d]{21}$/i), "errorIbanFormat"],
  ],
  au: [["bsb", digits(6), "errorBsbDigits"]],
  nz: [["accountNumber", (text) => !text || /^\d{15,16}$/.test(ungrouped(text)), "errorMistypedNumber"]],
  in: [["ifscNumber", shaped(/^[a-z\d]{11}$/i), "errorIfscFormat"]],
  mx: [
    ["accountNumber", digits(18), "errorAccountNumberDigits"],
    ["swiftCode", isFilled, "errorSwiftRequired"],
    ["swiftCode", shaped(/^[a-z\d]+$/i), "errorSwiftAlphanumeric"],
    ["clabe", (text) => !isMistypedNumber(text), "errorMistypedNumber"],
    ["clabe", isFilled, "errorClabeRequired"],
    ["clabe", digits(18), "errorClabeDigits"],
    ["fullAddress", isFilled, "errorAddressRequired"],
    ["swiftCode", shaped(/^.{8,11}$/), "errorSwiftLength"],
  ],
  ca: [
    ["transitNumber", digits(5), "errorTransitDigits"],
    ["institutionNumber", digits(3), "errorInstitutionDigits"],
  ],
};

const rulesIn = (country = ""): Rule[] => [["nzbn", digits(13), "errorInvalidNzbn"], ...(countryRules[country] ?? [])];

const numbersOf = (rules: Rule[] = []) => rules.flatMap(([field, check]) => (shapeChecks.has(check) ? field : []));
/** They look the same wherever they are known; an account number is written in each country's own way. */
const WORLDWIDE = numbersOf(Object.values(countryRules).flatMap((rules = []) => rules)).filter(
  (field) => field !== "accountNumber",
);

/** The same, with the numbers whose shape is known as one, however and for whichever country they were typed. */
export function withPlainNumbers<Values extends Partial<Record<string, unknown>>>(
  values: Values,
  country?: string,
): Values {
  const plain = [...WORLDWIDE, ...numbersOf(rulesIn(country))].flatMap((field) => {
    const value = values[field];
    return typeof value === "string" ? [[field, ungrouped(value)]] : [];
  });
  return { ...values, ...Object.fromEntries(plain) };
}

const supportRules = (["internalSupportEmail", "externalSupportEmail"] as const).map((field): Rule => [
  field,
  (text) => !text || isValidEmail(text),
  "errorInvalid",
]);

export interface PayoutChecks {
  t: TFunction;
  isVlDomain: boolean;
  /** The record, of which whoever renames the brand may not know the old account number. */
  saved?: Partial<PayoutDetails>;
}

/** Of several messages for one field, the last. */
export function validateBrandPayoutDetails(
  values: PayoutDetails,
  { t, isVlDomain, saved }: PayoutChecks,
): Partial<Record<PayoutField, string>> {
  if (values.payout_mode !== BANK_TRANSFER) return {};
  const hasNoAccountYet = values.country === "mx" && !values.accountNumber?.trim();
  const rules: Rule[] = [...(isVlDomain ? [] : supportRules), ...rulesIn(hasNoAccountYet ? "" : values.country)];
  const isAsSaved = (field: PayoutField) => saved?.country === values.country && saved?.[field] === values[field];
  const broken = rules.filter(
    ([field, isGood, message]) =>
      !isGood(values[field]?.trim() ?? "") && !(message.startsWith("errorMistyped") && isAsSaved(field)),
  );
  return Object.fromEntries(broken.map(([field, , message]) => [field, t(`brands:brandForm.${message}`)]));
}
