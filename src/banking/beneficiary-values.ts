// From a saved recipient to the form's values, and from those to what is sent.
import { failureDetails } from "@/kernel/api/failures";
import { isObject, readRecord, readText } from "@/kernel/api/loose-values";
import { isSame } from "@/kernel/form/form-values";
import { ownNameOf, type Beneficiary, type BeneficiaryDetails } from "./recipients/beneficiary";
import type { BeneficiarySchemaEntry } from "./beneficiary-schema";

export interface BeneficiaryFormValues {
  nickname: string;
  /**
   * The schema request and the rules for single fields go by the first method; the whole list is
   * sent.
   */
  transfer_methods: ("LOCAL" | "SWIFT")[];
  beneficiary: BeneficiaryDetails;
}

/** A new recipient without what is empty; or what an edit changes, with null for what it clears. */
export interface BeneficiaryPayload {
  nickname?: string | null;
  transfer_methods?: BeneficiaryFormValues["transfer_methods"];
  beneficiary?: Partial<BeneficiaryDetails>;
}

/** The form draws these whatever the schema says. */
export const FIXED_PATHS = new Set(
  ["type", "entity_type", "company_name", "first_name", "last_name"]
    .concat("bank_details.bank_country_code", "bank_details.account_currency")
    .map((path) => `beneficiary.${path}`),
);

/**
 * Gives trimmed text, and "" for whatever isn't a string, so callers can test the result for being
 * filled.
 */
export function textAt(values: unknown, path: string): string {
  const found = path.split(".").reduce((held, step) => readRecord(held)[step], values);
  return typeof found === "string" ? found.trim() : "";
}

/** The value of a field that leaves no choice, which nobody is asked for. */
export const onlyChoiceOf = ({ required, field: { options } }: BeneficiarySchemaEntry): string | undefined =>
  required && options.length === 1 ? options[0]?.value : undefined;

/**
 * Fills only the names that are empty, from the account holder's name; a name that is already
 * there wins.
 */
function withNames(who: BeneficiaryDetails): BeneficiaryDetails {
  const holder = who.bank_details.account_name?.trim() ?? "";
  if (who.entity_type !== "PERSONAL") return { ...who, company_name: who.company_name || holder };
  // The last word becomes the last name: "Anna Maria Berg" gives "Anna Maria" and "Berg". A single
  // word doesn't match, so it serves as both first and last name.
  const [, first = holder, last = holder] = /^(.*\S)\s+(\S+)$/.exec(holder) ?? [];
  return { ...who, first_name: who.first_name || first, last_name: who.last_name || last };
}

export function toBeneficiaryFormValues({ nickname, transferMethods, beneficiary: who }: Beneficiary) {
  const { bank_country_code: country, account_currency: currency } = who.bank_details;
  // A copy, because the account name may be emptied below and the saved recipient must not change
  // with it.
  const bank_details: typeof who.bank_details = {
    ...who.bank_details,
    bank_country_code: country ?? "",
    account_currency: currency ?? "",
  };
  // The names have to be read before the account name is emptied. `named` holds this same
  // `bank_details` object, so emptying it afterwards shows in the form's values too.
  const named = withNames({ ...who, bank_details });
  // Left empty, it follows the name when that changes.
  if (bank_details.account_name?.trim() === ownNameOf(named)) bank_details.account_name = "";
  const values: BeneficiaryFormValues = {
    nickname,
    transfer_methods: transferMethods.length ? transferMethods : ["LOCAL"],
    beneficiary: named,
  };
  return values;
}

/**
 * Cuts a time off: "1990-05-17T00:00:00Z" gives "1990-05-17".
 */
function toDayText(date: string | null | undefined): string | undefined {
  const day = date?.slice(0, 10) ?? "";
  const read = new Date(`${day}T00:00Z`);
  // Catches days that don't exist. For "2023-02-30" a JavaScript engine may give an invalid date
  // or roll over into March; the second no longer begins with the typed day, so both give
  // undefined.
  return !Number.isNaN(read.getTime()) && read.toISOString().startsWith(day) ? day : undefined;
}

/**
 * Matches whole keys, so "account_name" keeps its inner spaces and its case.
 */
const CODES = /^(iban|swift_code|account_number|account_routing_value\d)$/;

/** People write bank codes in groups: "40-12-76", "de89 3704". */
export const tidyBankCode = (key: string, typed: string): string =>
  CODES.test(key) ? typed.replaceAll(/[\s-]/g, "").toUpperCase() : typed.trim();

/** Without a schema nothing is left out for not being asked for. */
function normaliseBeneficiary(
  given: BeneficiaryDetails,
  schema: BeneficiarySchemaEntry[] | undefined,
  method: string | undefined,
): BeneficiaryDetails {
  // Builds a new object for one part of the recipient, so the changes made to `bank` below don't
  // reach the form's values.
  function partOf(name: "address" | "bank_details" | "additional_info") {
    const prefix = `beneficiary.${name}.`;
    const asked = schema?.filter(({ path }) => path.startsWith(prefix));
    // The closing dots make whole steps match: "state" is kept for "beneficiary.address.state",
    // "stat" isn't. A key is also kept when the schema asks for something nested below it.
    const isKept = (key: string) =>
      !asked ||
      key === "account_name" ||
      FIXED_PATHS.has(prefix + key) ||
      asked.some(({ path }) => `${path}.`.startsWith(`${prefix}${key}.`));
    const part = Object.fromEntries(Object.entries(given[name]).filter(([key]) => isKept(key)));
    for (const entry of asked ?? []) {
      const key = entry.path.slice(prefix.length);
      // A required field with a single option takes that option even over a value already held,
      // since the form doesn't ask for it.
      const value = onlyChoiceOf(entry) ?? part[key];
      if (typeof value === "string") part[key] = tidyBankCode(key, value);
    }
    return part;
  }

  const bank = partOf("bank_details");
  // Applied after the schema's filter, so it goes for SWIFT even if the schema lists it.
  if (method === "SWIFT") delete bank.local_clearing_system;
  if (method === "LOCAL" && bank.bank_country_code === "US") bank.account_routing_type1 ||= "aba";
  // The four personal and company fields are taken out of `rest` and put back by kind of holder.
  // After a switch from person to company the old names are therefore missing, which `difference`
  // turns into null.
  const { company_name, first_name, last_name, date_of_birth, ...rest } = withNames(given);
  const isPerson = given.entity_type === "PERSONAL";
  // The counterpart of toBeneficiaryFormValues, which empties an account name equal to the
  // holder's own: an empty one is made up again here from the names as they now are.
  bank.account_name =
    bank.account_name?.trim() || (isPerson ? `${first_name?.trim()} ${last_name?.trim()}` : company_name);
  return {
    ...rest,
    ...(isPerson ? { first_name, last_name, date_of_birth: toDayText(date_of_birth) } : { company_name }),
    type: given.type || "BANK_ACCOUNT",
    address: partOf("address"),
    bank_details: bank,
    additional_info: partOf("additional_info"),
  };
}

const isNested = (value: unknown) => isObject(value) && !Array.isArray(value);
/**
 * Gives undefined instead of an empty object, so that emptiness passes upwards through prune and
 * difference.
 */
const unlessEmpty = (entries: unknown[][]) => {
  const filled = entries.filter(([, value]) => value !== undefined);
  return filled.length ? Object.fromEntries(filled) : undefined;
};

/**
 * Drops null, blank text, empty lists and objects left with nothing: { address: { state: " " } }
 * becomes undefined. Zero and false stay.
 */
function prune(value: unknown): unknown {
  if (typeof value === "string") return value.trim() || undefined;
  if (Array.isArray(value)) return value.length ? value : undefined;
  if (!isObject(value)) return value ?? undefined;
  return unlessEmpty(Object.entries(value).map(([key, each]) => [key, prune(each)]));
}

/**
 * Goes down into objects but compares lists and plain values as a whole, sending the new value
 * entire. From { a: "1", b: "2" } to { a: "1" } gives { b: null }; equal sides give undefined.
 */
function difference(before: unknown, after: unknown): unknown {
  if (!isNested(before) && !isNested(after)) return isSame(before, after) ? undefined : (after ?? null);
  const [old, next] = [readRecord(before), readRecord(after)];
  return unlessEmpty(Object.keys({ ...old, ...next }).map((key) => [key, difference(old[key], next[key])]));
}

/**
 * The choices that decide which fields are needed. If one differs from the saved recipient, fields
 * no longer asked for are cleared.
 */
const choicesOf = ({ transfer_methods, beneficiary: who }: BeneficiaryFormValues) => [
  transfer_methods[0],
  who.entity_type,
  who.bank_details.bank_country_code,
  who.bank_details.account_currency,
  who.address.country_code,
];

export function buildBeneficiaryPayload(
  values: BeneficiaryFormValues,
  schema: BeneficiarySchemaEntry[],
  initial?: BeneficiaryFormValues,
): BeneficiaryPayload {
  // Both sides pass through the same tidying, so a saved "de89 3704" against a typed "DE893704"
  // counts as no change for an IBAN.
  const bodyOf = (from: BeneficiaryFormValues, by?: BeneficiarySchemaEntry[]) =>
    prune({ ...from, beneficiary: normaliseBeneficiary(from.beneficiary, by, from.transfer_methods[0]) });
  // What the form doesn't show stays as it is, unless another choice has made it needless: then it is cleared.
  const before = initial && bodyOf(initial, isSame(choicesOf(initial), choicesOf(values)) ? schema : undefined);
  // Without `initial` there is no `before`, so everything filled counts as changed. An edit that
  // changes nothing gives {}.
  return difference(before, bodyOf(values, schema)) ?? {};
}

/** What the bank said of single fields when it refused a save, by their paths in the form. */
export function providerFieldErrors(failure: unknown): Record<string, string> {
  const { errors } = readRecord(readRecord(failureDetails(failure).details).details);
  // An item without both a source and a message is dropped; if a source comes twice, its last
  // message stays.
  const said = (Array.isArray(errors) ? errors : []).map((each) => [readText(each?.source), readText(each?.message)]);
  return Object.fromEntries(said.filter((pair) => pair.every(Boolean)));
}
