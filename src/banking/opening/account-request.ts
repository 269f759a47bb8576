/*
 * Turns the flat values of the short account form into the nested request body. Text that the user
 * typed is trimmed, and an empty city or a missing consent becomes undefined, which JSON leaves
 * out.
 */
import type { ConsentDraft } from "./consent";

/** The people whom the short form asks for by name. */
export const NAMED_PEOPLE = ["authorised_person", "legal_rep", "controlling_person", "beneficial_owner"] as const;
/**
 * Derived from the list, so adding a person there also adds the two name fields below.
 */
type NamedPerson = (typeof NAMED_PEOPLE)[number];

/**
 * The template yields eight optional keys, four people by first and last name, such as
 * `legal_rep_first_name`.
 */
export interface AccountValues extends Partial<Record<`${NamedPerson}_${"first" | "last"}_name`, string>> {
  email: string;
  business_name: string;
  business_structure: string;
  /** Its two-letter code. */
  country: string;
  city: string;
  ownership_percentage: number | null;
  consent: ConsentDraft | null;
}

export function buildBankingAccountRequest(values: AccountValues) {
  // A name that was never set stays undefined, while one of only spaces becomes an empty string.
  const namesOf = (person: NamedPerson) => ({
    first_name: values[`${person}_first_name`]?.trim(),
    last_name: values[`${person}_last_name`]?.trim(),
  });
  return {
    primary_contact: { email: values.email.trim() },
    account_details: {
      business_details: {
        business_name: values.business_name.trim(),
        business_structure: values.business_structure,
        business_address: { country_code: values.country, suburb: values.city.trim() || undefined },
      },
      authorised_person_details: namesOf("authorised_person"),
      legal_rep_details: namesOf("legal_rep"),
      controlling_person_details: namesOf("controlling_person"),
      beneficial_owners: [{ ...namesOf("beneficial_owner"), ownership_percentage: values.ownership_percentage }],
    },
    consent: values.consent ?? undefined,
  };
}
