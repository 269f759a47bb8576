// The bank says which details it needs of an account, by country, currency, transfer method and kind of holder.
import { keepPreviousData, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { contentOf, flag, list, mainList, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { beneficiaryKeys } from "./banking-keys";
import { bankingPath } from "./requests/banking-reads";
import { textAt, type BeneficiaryFormValues } from "./beneficiary-values";

/**
 * `path` finds a field's value in the form, while `field.key` is the name under which a refreshing
 * field's value goes back to the bank in the next request.
 */
const Entry = record({
  /** Where the value lies in the form: "beneficiary.address.state". */
  path: text,
  required: flag,
  rule: record({ pattern: text }),
  field: record({
    key: text,
    type: text,
    label: text,
    options: list(record({ value: text, label: text, displayName: text })),
    placeholder: text,
    example: text,
    description: text,
    tip: text,
    /** Another value here means another schema. */
    refresh: flag,
  }),
  section: text,
});
export type BeneficiarySchemaEntry = Infer<typeof Entry>;
const Schema = record({ fields: mainList(Entry) });
export type BeneficiarySchemaRequest = Record<string, string>;

/**
 * The section names that flattenSchema fills in are keys of this table; a section that the answer
 * names itself is kept as it came.
 */
export const SECTIONS = {
  "Banking Details": "bankingDetails",
  Identity: "identity",
  Address: "address",
  "Additional Info": "additionalInfo",
} as const;

/**
 * Looked up by the second step of a path: "beneficiary.address.state" gives Address. A step that
 * isn't listed, such as "first_name", falls to Identity.
 */
const SECTION_OF_PART: Record<string, keyof typeof SECTIONS> = {
  bank_details: "Banking Details",
  address: "Address",
  additional_info: "Additional Info",
};

/** One schema or several, as one entry for each path. */
export function flattenSchema(answer: unknown): BeneficiarySchemaEntry[] {
  const content = contentOf(answer);
  const schemas = Array.isArray(content) ? content : [content];
  const sent = schemas.flatMap((schema) => readAnswer(Schema, { data: schema }).fields);
  // Later code cuts the prefix "beneficiary.address." and its like from these paths, so entries
  // from elsewhere are dropped here.
  const entries = sent.filter(({ path }) => path.startsWith("beneficiary."));
  const sectionOf = (path: string) => SECTION_OF_PART[path.split(".")[1]!] ?? "Identity";
  // Where several schemas ask for one path, the last entry wins but keeps the first one's place:
  // A, B, A2 with A and A2 on one path gives A2, B.
  const byPath = new Map(entries.map((entry) => [entry.path, entry]));
  return [...byPath.values()].map((entry) => ({ ...entry, section: entry.section || sectionOf(entry.path) }));
}

/**
 * With no previous entries this gives just the four basic choices, which is how
 * useBeneficiarySchema learns what the rest depends on.
 */
export function buildSchemaRequest(
  values: BeneficiaryFormValues,
  previous: BeneficiarySchemaEntry[] = [],
): BeneficiarySchemaRequest {
  const { entity_type = "", bank_details: bank } = values.beneficiary;
  // A refreshing field that is still empty is left out, so it changes neither the request nor the
  // query key until it is filled.
  const refreshing = previous.filter(({ path, field }) => field.refresh && textAt(values, path));
  return {
    bank_country_code: bank.bank_country_code ?? "",
    account_currency: bank.account_currency ?? "",
    transfer_method: values.transfer_methods[0] ?? "",
    entity_type,
    ...Object.fromEntries(refreshing.map(({ path, field }) => [field.key, textAt(values, path)])),
  };
}

/** Whose schema is read: the source's, else the platform account's, else the brand's. */
export interface SchemaOwner {
  brandId?: string;
  /**
   * Goes out as a parameter and is part of the query key; a `schemaSource` is given neither.
   */
  capitalOnly?: boolean;
  platformAccountId?: string;
  schemaSource?: {
    /**
     * Stands for the source in the query key, as `load` itself isn't part of it: two sources with
     * different answers need different scopes, or they share one cached schema.
     */
    scope: string;
    /** Gives the server's answer: one schema, `{ fields }`, or a list of them. */
    load: (request: BeneficiarySchemaRequest, signal: AbortSignal) => Promise<unknown>;
    errorMessage?: string | ((failure: unknown) => string);
  };
}

async function loadSchema(owner: SchemaOwner, request: BeneficiarySchemaRequest, signal: AbortSignal) {
  const { brandId = "", capitalOnly, platformAccountId, schemaSource } = owner;
  if (schemaSource) return schemaSource.load(request, signal);
  const path = platformAccountId
    ? `admin/airwallex-platform-accounts/${encodeURIComponent(platformAccountId)}/beneficiary-schema`
    : bankingPath(brandId, "beneficiaries/schema");
  return (await apiClient.post(path, request, { signal, params: capitalOnly ? { capital_only: true } : {} })).data;
}

/**
 * Works in rounds: the basic choices give a first schema, its refreshing fields are remembered,
 * their values join the request, and the changed request reads the next schema.
 */
export function useBeneficiarySchema(owner: SchemaOwner, values: BeneficiaryFormValues) {
  const { brandId = "", capitalOnly = false, platformAccountId, schemaSource } = owner;
  const choices = buildSchemaRequest(values);
  // Compared as text; buildSchemaRequest sets the keys in a fixed order, so equal choices give
  // equal text.
  const about = JSON.stringify(choices);
  // Within one set of choices these only grow, so that two schemas can't keep asking for each other.
  const [known, setKnown] = useState({ about, entries: [] as BeneficiarySchemaEntry[] });
  // Entries learnt under other choices are ignored from the very render in which a choice changes,
  // without an effect to reset them.
  const refreshing = known.about === about ? known.entries : [];
  const request = buildSchemaRequest(values, refreshing);
  const isChosen = !!(choices.bank_country_code && choices.account_currency && choices.transfer_method);
  const enabled = isChosen && !!(brandId || platformAccountId || schemaSource);
  const query = useQuery({
    queryKey: schemaSource
      ? beneficiaryKeys.schema(brandId, `source:${schemaSource.scope}`, request)
      : beneficiaryKeys.schema(brandId, capitalOnly, request, platformAccountId),
    queryFn: async ({ signal }) => flattenSchema(await loadSchema(owner, request, signal)),
    enabled,
    staleTime: 300_000,
    retry: 1,
    placeholderData: keepPreviousData,
  });

  // Placeholder data answers the previous request. Counted as current, it would add the old
  // choices' refreshing fields to the new ones.
  const current = query.isPlaceholderData ? undefined : query.data;
  const added = current?.filter(({ path, field }) => field.refresh && !refreshing.some((each) => each.path === path));
  // Sets state while rendering, so React renders again at once. It comes to an end because the
  // added paths are then in `refreshing` and are filtered out above.
  if (added?.length) setKnown({ about, entries: [...refreshing, ...added] });

  // While a changed request loads, `entries` still holds the previous schema so that the fields
  // stay drawn; `isReady` tells whether it fits the present values. A failed refetch raises no
  // error as long as current data is there.
  return {
    entries: enabled ? query.data : undefined,
    isReady: enabled && !!current,
    isLoading: enabled && query.isFetching,
    error: enabled && !current ? query.error : null,
    retry: query.refetch,
  };
}
