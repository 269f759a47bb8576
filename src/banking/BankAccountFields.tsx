/*
 * Turns a list of field names into form fields in the same order: a select for the account type,
 * text fields for the rest.
 */
import { useTranslation } from "react-i18next";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { usesIban } from "./payout-details";

/**
 * Only names whose text has a different key; the others are their own key.
 */
const LABELS: Record<string, string | undefined> = {
  accountName: "accountHolderName",
  routingNumber: "achRoutingNumber",
};

/** These fields of a brand's bank account, as that country calls them. */
export function BankAccountFields({ country, names }: { country: string; names: readonly string[] }) {
  const { t } = useTranslation("brands", { keyPrefix: "payoutDetails" });
  const accountTypes = ["checking", "saving"].map((value) => ({ value, label: t(value) }));
  // The IBAN rule comes first, so accountNumber is labelled "iban" or "accountNumber" depending on
  // the country.
  const labelOf = (name: string) => t(name === "accountNumber" && usesIban(country) ? "iban" : (LABELS[name] ?? name));
  return names.map((name) =>
    name === "accountType" ? (
      <SelectField key={name} name={name} label={labelOf(name)} options={accountTypes} />
    ) : (
      <TextField key={name} name={name} label={labelOf(name)} />
    ),
  );
}
