// Which details the bank needs of an account, and its check of them.
import { getCountrySpecifications, isValidIBAN } from "ibantools";
import { isCurrency } from "../sales/figures.ts";
import type { BeneficiaryRow } from "./beneficiaries.ts";
import { refuseInvalid } from "./wire.ts";

type Choices = Record<string, string | undefined>;
type Account = Pick<BeneficiaryRow, "beneficiary" | "transfer_methods">;

interface Asked {
  pattern?: string;
  example?: string;
  description?: string;
  /** Labels by their values. */
  options?: Record<string, string>;
  isOptional?: boolean;
  refresh?: boolean;
}

/**
 * Describes one input of the form together with its rule. The last step of the path becomes the
 * key, so `bank_details.iban` has the key `iban`. The pattern goes to the rule, and whatever else
 * was asked, such as `example` or `refresh`, goes to the field. Giving options makes it a SELECT.
 */
function ask(path: string, label: string, { pattern, options, isOptional, ...more }: Asked = {}) {
  const choices = options && Object.entries(options).map(([value, name]) => ({ value, label: name }));
  return {
    path: `beneficiary.${path}`,
    required: !isOptional,
    rule: { pattern },
    field: { key: path.split(".").at(-1)!, label, type: options ? "SELECT" : "INPUT", options: choices, ...more },
  };
}

const bank = (key: string, label: string, asked?: Asked) => ask(`bank_details.${key}`, label, asked);
/**
 * `digits` goes into the pattern as a quantifier: "8" asks for exactly eight digits and "4,17" for
 * four to seventeen.
 */
const number = (digits: string, example: string) =>
  bank("account_number", "Account number", { pattern: `^\\d{${digits}}$`, example });
/**
 * A routing code takes two fields, its type and its value, and the type has a single option.
 * `place` numbers the pair, which lets Canada ask for an institution number as 1 and a transit
 * number as 2.
 */
const routing = (type: string, label: string, digits: number, example: string, place = 1) => [
  bank(`account_routing_type${place}`, "Routing code type", { options: { [type]: label } }),
  bank(`account_routing_value${place}`, label, { pattern: `^\\d{${digits}}$`, example }),
];
/**
 * Has no pattern, because checkBeneficiary tests this key with isValidIBAN instead.
 */
const IBAN = bank("iban", "IBAN", { example: "DE89 3704 0044 0532 0130 00" });
/**
 * The last three characters may be missing, so a code has 8 or 11.
 */
const swift = (isOptional = false) =>
  bank("swift_code", "SWIFT code", { pattern: "^[A-Z]{6}[A-Z0-9]{2}([A-Z0-9]{3})?$", example: "SPREDEBB", isOptional });

/** By country and currency. */
const LOCAL: Record<string, ReturnType<typeof ask>[]> = {
  "GB GBP": [...routing("sort_code", "Sort code", 6, "40-12-76"), number("8", "31926819")],
  "US USD": [
    ...routing("aba", "Routing number (ABA)", 9, "123456780"),
    number("4,17", "440019276"),
    bank("bank_account_category", "Account type", { options: { Checking: "Checking", Savings: "Savings" } }),
  ],
  "AU AUD": [...routing("bsb", "BSB", 6, "083-064"), number("5,9", "12750852")],
  "CA CAD": [
    ...routing("institution_number", "Institution number", 3, "004"),
    ...routing("transit_number", "Transit number", 5, "12345", 2),
    number("5,12", "1234567"),
  ],
};

// prettier-ignore
const STATES: Record<string, string> = {
  AU: "ACT NSW NT QLD SA TAS VIC WA",
  CA: "AB BC MB NB NL NS NT NU ON PE QC SK YT",
  US: "AK AL AR AZ CA CO CT DC DE FL GA HI IA ID IL IN KS KY LA MA MD ME MI MN MO MS MT NC ND NE NH NJ NM NV NY OH OK OR PA RI SC SD TN TX UT VA VT WA WI WV WY",
};

/**
 * SWIFT takes an IBAN where the country uses them, otherwise any account number, and needs the
 * SWIFT code. Local transfers look in LOCAL first, then fall back to an IBAN with an optional
 * SWIFT code. So "GB GBP" asks for a sort code, "GB EUR" for an IBAN, and "US EUR" finds neither
 * and is refused.
 */
function accountFields({ bank_country_code: country = "", account_currency: currency, transfer_method }: Choices) {
  const hasIban = !!getCountrySpecifications()[country]?.IBANRegistry;
  const anyNumber = bank("account_number", "Account number", { pattern: "^[A-Z0-9]{4,34}$" });
  if (transfer_method === "SWIFT") return [hasIban ? IBAN : anyNumber, swift()];
  const local = LOCAL[`${country} ${currency}`] ?? (hasIban ? [IBAN, swift(true)] : []);
  const noRails = `Local transfers in ${currency} don't reach this country. Choose a SWIFT transfer.`;
  refuseInvalid({ "transfer_methods.0": !local.length && noRails });
  return local;
}

/** The answer to a schema request. */
export function beneficiarySchema(choices: Choices) {
  // Without a country in the address, the recipient is taken to live where the bank is.
  const { bank_country_code: country = "", account_currency, entity_type, country_code: home = country } = choices;
  refuseInvalid({
    "beneficiary.bank_details.bank_country_code": !/^[A-Z]{2}$/.test(country) && "Choose the bank's country",
    "beneficiary.bank_details.account_currency": !isCurrency(account_currency) && "Choose a currency we can pay in",
  });
  // Gives pairs such as "AU-ACT" and "ACT", a value and its label. Countries outside STATES give
  // undefined and get no state field. Where the bank is in another country than the address, the
  // state is asked for as plain text.
  const states = STATES[home]?.split(" ").map((code) => [`${home}-${code}`, code]);
  const isOptional = true;
  const names =
    entity_type === "PERSONAL"
      ? [
          ask("first_name", "First name"),
          ask("last_name", "Last name"),
          ...(choices.transfer_method === "SWIFT" ? [ask("date_of_birth", "Date of birth", { isOptional })] : []),
        ]
      : [ask("company_name", "Company name")];
  return {
    fields: [
      ...names,
      ...accountFields(choices),
      bank("account_name", "Account name"),
      bank("bank_name", "Bank name", { isOptional }),
      ask("address.country_code", "Country", { refresh: true }),
      ask("address.street_address", "Street address"),
      ask("address.city", "City"),
      ...(states
        ? [ask("address.state", "State", home === country ? { options: Object.fromEntries(states) } : {})]
        : []),
      ask("address.postcode", "Postcode", { isOptional }),
    ],
  };
}

/** Refuses an account that its schema doesn't allow, at the fields concerned. */
export function checkBeneficiary(account: Partial<Account>): asserts account is Account {
  // Walks the path one step at a time. `Object` turns a missing level into an empty object, so an
  // absent branch reads as empty text rather than throwing.
  const textAt = (path: string) => String(path.split(".").reduce((held, step) => Object(held)[step], account) ?? "");
  const { bank_details, address, entity_type } = account.beneficiary ?? {};
  const transfer_method = account.transfer_methods?.[0];
  // Has to come before the schema is built, since accountFields treats every method other than
  // SWIFT as a local one.
  refuseInvalid({ "transfer_methods.0": !/^(LOCAL|SWIFT)$/.test(transfer_method ?? "") && "Choose a transfer method" });
  const { fields } = beneficiarySchema({ ...bank_details, ...address, entity_type, transfer_method });

  function problemOf({ path, required, rule, field }: (typeof fields)[number]) {
    const value = textAt(path);
    // An empty optional field ends here with false, so its pattern is never tried on it.
    if (!value) return required && `${field.label} is required`;
    // An IBAN begins with its country's code, so one that starts with DE is refused for a bank in
    // FR.
    if (field.key === "iban" && !value.startsWith(bank_details?.bank_country_code ?? ""))
      return "This IBAN belongs to a bank in another country";
    const isOffered = field.options?.some((option) => option.value === value) ?? true;
    // A field without a pattern gets an empty expression, which matches any text.
    const isValid = field.key === "iban" ? isValidIBAN(value) : new RegExp(rule.pattern ?? "").test(value);
    return !(isOffered && isValid) && `${field.label} isn't valid`;
  }
  // All fields are judged before refusing, so one answer names every problem by its path.
  refuseInvalid(Object.fromEntries(fields.map((entry) => [entry.path, problemOf(entry)])));
}
