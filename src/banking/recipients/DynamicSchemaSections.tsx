/*
 * Turns the bank's schema into form fields, grouped by section. Entries that need no answer are
 * sifted out first, then each one left is matched to an input by its path, key or type, with plain
 * text as the last resort. Inputs read and write the surrounding form under the entry's path.
 * Labels come from the product's translations where there are any, otherwise from the schema. Text
 * is checked against the schema's pattern as well as by a few checks of its own.
 */
import { isValidIBAN } from "ibantools";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FieldRow } from "@/kit/form/Field";
import { DateField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { validators } from "@/kit/form/validators";
import { Part } from "@/kit/layout/Part";
import { SECTIONS, type BeneficiarySchemaEntry } from "../beneficiary-schema";
import { FIXED_PATHS, onlyChoiceOf, tidyBankCode, type BeneficiaryFormValues } from "../beneficiary-values";
import { BankCountryField } from "../BankCountryField";

const CHOICE_TYPES = ["SELECT", "RADIO", "TRANSFER_METHOD"];
const STATE = "beneficiary.address.state";

/** By their keys, the fields that the product has words for. The bank's own come in one language. */
const LABELS: Record<string, string> = {
  first_name: "common.labelFirstName",
  last_name: "common.labelLastName",
  date_of_birth: "common.labelDateOfBirth",
  company_name: "beneficiaryDetails.labelCompanyName",
  account_name: "beneficiaryDetails.labelAccountName",
  account_number: "beneficiaryDetails.labelAccountNumber",
  iban: "beneficiaryDetails.labelIban",
  swift_code: "beneficiaryDetails.labelSwiftCode",
  bank_name: "beneficiaryDetails.labelBankName",
  country_code: "common.labelCountry",
  street_address: "common.labelStreetAddress",
  city: "common.labelCity",
  state: "beneficiaryDetails.labelState",
  postcode: "beneficiaryDetails.labelPostcode",
};

/**
 * A routing value is named after its type. For a path ending in account_routing_value1 the entry
 * ending in account_routing_type1 is sought, and if that has a single choice, the choice names the
 * field. With any other path the replacement changes nothing and the entry finds itself, so the
 * test for "routing_value" is needed too. Keys that LABELS doesn't have give undefined.
 */
function wordsFor({ path }: BeneficiarySchemaEntry, all: BeneficiarySchemaEntry[]): string | undefined {
  const type = all.find((other) => other.path === path.replace("routing_value", "routing_type"));
  const code = path.includes("routing_value") && type && onlyChoiceOf(type);
  return code ? `globalAccounts.detailsModal.routing.${code.toLowerCase()}` : LABELS[path.split(".").at(-1)!];
}

function fits(pattern: string, text: string): boolean {
  try {
    return new RegExp(pattern).test(text);
  } catch {
    // Written in another dialect: the bank checks it when the form is sent.
    return true;
  }
}

interface SchemaFieldProps {
  entry: BeneficiarySchemaEntry;
  all: BeneficiarySchemaEntry[];
  disabled: boolean;
}

/**
 * The order of the branches matters: the special paths and keys come before the general test for
 * choices, which would otherwise claim them whenever they carry options.
 */
function SchemaFieldInput({ entry, all, disabled }: SchemaFieldProps) {
  const { t } = useTranslation("banking");
  const { values, set } = useForm<BeneficiaryFormValues>();
  // Kept in state so that the latest allowed date is the same object on every render.
  const [today] = useState(() => new Date());
  const { path, field, rule } = entry;
  const key = path.split(".").at(-1)!;
  const isHolder = key === "account_name";
  // The account name is never demanded here, even if the schema says so. It gets a hint instead
  // when the schema offers none.
  const required = entry.required && !isHolder;
  const words = wordsFor(entry, all);
  // The label has three sources. A missing translation gives empty text rather than the key, so
  // the schema's label is next, and last the key itself: "branch_name" reads "branch name".
  const frame = {
    name: path,
    label: (words && t(words, { defaultValue: "" })) || field.label || key.replaceAll("_", " "),
    hint: field.description || field.tip || (isHolder ? t("beneficiaryForm.hintAccountName") : undefined),
    required,
    disabled,
  };
  const placeholder = field.placeholder || field.example;
  const options = field.options.map(({ value, label, displayName }) => ({
    value,
    label: label || displayName || value,
  }));
  // The search box appears from nine options on. `more` is spread last so that a caller can
  // overrule this, as the state field does.
  const select = (offered: typeof options, prompt: string, more?: object) => (
    <SelectField
      {...frame}
      options={offered}
      placeholder={prompt}
      isDropdownSearchable={offered.length > 8}
      isClearable={!required}
      {...more}
    />
  );

  if (path === STATE) {
    const { address, bank_details: bank } = values.beneficiary;
    // State values start with their country: for "US" an option "US-CA" stays and "CA-ON" goes.
    const states = options.filter(({ value }) => value.startsWith(`${address.country_code}-`));
    // States are offered only while the address is in the bank's country and the schema has some
    // for it. Otherwise the user types the province.
    if (address.country_code !== bank.bank_country_code || !states.length)
      return <TextField {...frame} placeholder={t("beneficiaryForm.placeholderProvince")} />;
    return select(states, t("beneficiaryForm.placeholderState"), { isDropdownSearchable: true, isClearable: true });
  }
  // A state belongs to its country, so choosing another country empties it.
  if (path === "beneficiary.address.country_code")
    return <BankCountryField {...frame} codes={options.map(({ value }) => value)} onChange={() => set(STATE, "")} />;
  // These two values are used whatever options the schema lists; only their labels are translated.
  if (key === "bank_account_category") {
    const types = [
      { value: "Checking", label: t("beneficiaryForm.accountType.checking") },
      { value: "Savings", label: t("beneficiaryForm.accountType.savings") },
    ];
    return select(types, t("beneficiaryForm.placeholderAccountType"));
  }
  // A choice without options would be a select with nothing in it, so it falls through to the
  // inputs below.
  if (CHOICE_TYPES.includes(field.type) && options.length)
    return select(options, placeholder || t("beneficiaryForm.placeholderSelect"));
  if (/date_of_birth/i.test(field.key))
    return <DateField {...frame} maxDate={today} placeholder={placeholder || t("common.datePickerPlaceholder")} />;

  const isEmail = field.key.includes("email");
  function check(typed: string) {
    // The checks see the tidied text, not what was typed, so differences that tidying removes are
    // not reported.
    const text = tidyBankCode(key, typed);
    // Comes before the pattern, since a number can have the right shape and still fail the IBAN
    // checksum.
    if (key === "iban" && !isValidIBAN(text)) return t("beneficiaryForm.invalidIban");
    // A fitting text that is no email gives false, meaning no complaint. Only a misfit goes on to
    // the messages below, which quote the schema's example if it has one.
    if (fits(rule.pattern, text)) return isEmail && validators.email()(text);
    return field.example ? t("beneficiaryForm.invalidLike", { example: field.example }) : t("beneficiaryForm.invalid");
  }
  return <TextField {...frame} type={isEmail ? "email" : "text"} placeholder={placeholder} check={check} />;
}

/**
 * Asks for own properties only, so a section named "toString" isn't taken for a known one.
 */
const isKnown = (section: string): section is keyof typeof SECTIONS => Object.hasOwn(SECTIONS, section);

export function DynamicSchemaSections({ entries, disabled }: { entries: BeneficiarySchemaEntry[]; disabled: boolean }) {
  const { t } = useTranslation("banking", { keyPrefix: "beneficiaryForm.dynamicSection" });
  // Fixed paths are not asked here, nor is an entry with only one choice. The fields still get the
  // full list as `all`, because a routing value takes its name from a type that may have been left
  // out here.
  const asked = entries.filter((entry) => !FIXED_PATHS.has(entry.path) && !onlyChoiceOf(entry));
  // A set keeps the order of insertion and drops repeats: known sections come first in their own
  // order, then the bank's others as they appear in the schema.
  const sections = new Set([...Object.keys(SECTIONS), ...asked.map(({ section }) => section)]);
  return [...sections].map((section) => {
    const own = asked.filter((entry) => entry.section === section);
    if (!own.length) return null;
    return (
      <Part
        title={isKnown(section) ? t(SECTIONS[section]) : section}
        key={section}
        className="tw:border-t tw:border-line tw:pt-4"
      >
        <FieldRow>
          {own.map((entry) => (
            <SchemaFieldInput key={entry.path} entry={entry} all={entries} disabled={disabled} />
          ))}
        </FieldRow>
      </Part>
    );
  });
}
