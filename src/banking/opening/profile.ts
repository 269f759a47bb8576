// The financial profile keeps the bank's own field names: it is edited and sent back whole.
import { trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { readRecord } from "@/kernel/api/loose-values";
import { dictionary, field, flag, id, list, optional, parse, record, text, version } from "@/kernel/api/record";
import type { Infer, Schema } from "@/kernel/api/record";

/**
 * These words are also the keys of the dictionaries in `ProfileRequirements`. `OTHER_STRUCTURE`
 * stays out of the list, so the business step reports it as a problem.
 */
export const STRUCTURES = ["COMPANY", "PARTNERSHIP", "SOLE_PROPRIETOR"];
/** The choice for a business that the bank doesn't serve. */
export const OTHER_STRUCTURE = "OTHER_TYPE";
/**
 * The value of `ownership_attestation` that says there is no owner to name. The people step
 * refuses it beside a listed owner and, except for a sole proprietor, requires it when there is
 * none.
 */
export const NO_LARGE_OWNER = "NO_INDIVIDUAL_OWNS_25_PERCENT_OR_MORE";
/**
 * Under the strict rules only an industry classification of this scheme counts; a draft may carry
 * a code of any scheme.
 */
export const INDUSTRY_SCHEME = "AIRWALLEX_ICCV3";
/**
 * The strict rules want at least one of these among the product references, while a draft passes
 * with any filled entry.
 */
export const PRODUCTS = ["RECEIVE_TRANSFERS", "MAKE_TRANSFERS", "CONVERT_FUNDS", "CREATE_CARDS"];

/** Where the two large parts lie in the application, and so in the wizard's form. */
export const BUSINESS = "account_details.business_details";
/**
 * Problem keys are built on these paths, for example
 * `account_details.business_person_details.0.first_name`. They must follow the nesting in
 * `FinancialProfileApplication`, or a problem would point at no field.
 */
export const PEOPLE = "account_details.business_person_details";

/**
 * Fields that a schema doesn't name are kept. Without this, sending the edited profile back would
 * lose them.
 */
const whole = { keepsOthers: true };

export const Address = record(
  { address_line1: text, suburb: text, state: text, postcode: text, country_code: text },
  whole,
);
export type Address = Infer<typeof Address>;

/**
 * `document_id` is what the entries are told apart by, and `local_tag` says what the document is
 * for. The tag may be empty; `profileDocumentsList` then puts in a general one.
 */
const documents = list(record({ document_id: text, local_tag: text }, whole));
export type Attachment = Infer<typeof documents>[number];

/**
 * One shape serves the passport, the licence and the personal ID, so code can pick a record by
 * type and read it the same way.
 */
const photoId = record(
  {
    number: text,
    effective_at: text,
    expire_at: text,
    front_document_id: text,
    back_document_id: text,
    issuing_state: text,
  },
  whole,
);

/**
 * The three photo records stand side by side, and `identification_type` tells which of them is in
 * use. The tax number has its own record, so it can be given along with a photo document.
 */
export const Identification = record({
  identification_type: text,
  issuing_country_code: text,
  passport: photoId,
  drivers_license: photoId,
  personal_id: photoId,
  tax_id: record({ number: text, type: text }, whole),
});
export type Identification = Infer<typeof Identification>;

/**
 * `roles` is a list because one person may fill several: a sole proprietor is both authorised
 * person and beneficial owner. `ownership_percentage` is text in per cent, so "25.5" is read by
 * `toHundredths` as 2550.
 */
export const ProfilePerson = record(
  {
    local_id: text,
    first_name: text,
    last_name: text,
    date_of_birth: text,
    nationality: text,
    email: text,
    phone_number: text,
    job_title: text,
    ownership_percentage: text,
    residential_address: Address,
    roles: list(text),
    identifications: record({ primary: Identification, secondary: Identification }),
    attachments: record({ business_person_documents: documents }, whole),
  },
  whole,
);
export type ProfilePerson = Infer<typeof ProfilePerson>;

/**
 * Numbers and dates are kept as text, as typed, and are only converted while they are checked. The
 * step rules look at the first of `business_identifiers` alone. The time zone matters to the start
 * date, since it settles which day counts as today.
 */
const BusinessDetails = record(
  {
    business_name: text,
    business_name_trading: text,
    business_structure: text,
    business_identifiers: list(record({ country_code: text, number: text, type: text })),
    business_address: Address,
    registration_address: Address,
    business_start_date: text,
    business_start_date_time_zone: text,
    industry_classifications: list(record({ scheme: text, code: text })),
    description_of_goods_or_services: text,
    operating_country: list(text),
    account_usage: record(
      { product_reference: list(text), estimated_monthly_revenue: record({ amount: text, currency: text }) },
      whole,
    ),
    ownership_attestation: text,
    attachments: record({ business_documents: documents }, whole),
  },
  whole,
);
export type BusinessDetails = Infer<typeof BusinessDetails>;

/**
 * `id` may also arrive as `profileId`. The revision may be absent here, but `saveApplication`
 * doesn't accept an answer without it.
 */
export const FinancialProfileApplication = record(
  {
    id: text,
    state: text,
    revision: optional(version),
    primary_contact: record({ email: text, mobile: text }, whole),
    account_details: record({ business_details: BusinessDetails, business_person_details: list(ProfilePerson) }, whole),
  },
  { otherNames: { id: "profileId" } },
);
export type Application = Infer<typeof FinancialProfileApplication>;

/**
 * The role and identifier dictionaries are keyed by business structure. The step rules call
 * `includes` on lists such as `jobTitleRequired` without a guard, though `BUILT_IN_REQUIREMENTS`
 * leaves that one out, so they count on parsing to fill the gap with an empty list.
 */
export const ProfileRequirements = record({
  countryCode: text,
  identityMode: text,
  requiredPersonRoles: dictionary(list(text)),
  allowedPersonRoles: dictionary(list(text)),
  businessDocumentRules: dictionary(record({ required: list(text), oneOf: list(text) })),
  secondaryIdentificationStates: list(text),
  registrationAddressPolicy: text,
  businessIdentifierTypes: dictionary(list(text)),
  allowedPhotoIdentificationTypes: list(text),
  driverLicenceCountries: list(text),
  revenueCurrency: text,
  jobTitleRequired: list(text),
  personPhoneRequired: trueUnlessDenied,
});
export type ProfileRequirements = Infer<typeof ProfileRequirements>;

/**
 * The order matters: a sole proprietor is allowed the first two through `slice(0, 2)`, which
 * leaves out the controlling person.
 */
const ROLES = ["AUTHORISED_PERSON", "BENEFICIAL_OWNER", "CONTROLLING_PERSON"];

/** They hold where the bank names no requirements. */
export const BUILT_IN_REQUIREMENTS = parse(ProfileRequirements, {
  countryCode: "US",
  identityMode: "US_TAX_ID_FOR_US_NATIONALS",
  requiredPersonRoles: {
    COMPANY: ["AUTHORISED_PERSON", "CONTROLLING_PERSON"],
    PARTNERSHIP: ["AUTHORISED_PERSON", "CONTROLLING_PERSON"],
    SOLE_PROPRIETOR: ["AUTHORISED_PERSON", "BENEFICIAL_OWNER"],
  },
  allowedPersonRoles: { COMPANY: ROLES, PARTNERSHIP: ROLES, SOLE_PROPRIETOR: ROLES.slice(0, 2) },
  businessIdentifierTypes: { COMPANY: ["EIN"], PARTNERSHIP: ["EIN"], SOLE_PROPRIETOR: ["EIN", "SSN"] },
  allowedPhotoIdentificationTypes: ["PASSPORT", "DRIVERS_LICENCE", "PERSONAL_ID"],
  revenueCurrency: "USD",
});

/** A list whose entries each name their `provider`, or a record that has them by its name. */
const byProvider = <Value>(of: Schema<Value>) =>
  field((value) => {
    // `{ airwallex: { state: "active" } }` becomes `[{ state: "active", provider: "airwallex" }]`.
    // The name comes last in the spread, so it wins over a `provider` inside the entry.
    const named = () =>
      Object.entries(readRecord(value)).map(([provider, each]) => ({ ...readRecord(each), provider }));
    return parse(list(of), Array.isArray(value) ? value : named());
  });

/** It keeps all that is sent, as the bank's rules may stand anywhere in it. */
export const FinancialProfileResponse = record(
  {
    financialProfileEnabled: trueUnlessDenied,
    application: optional(FinancialProfileApplication),
    vaultStatus: text,
    providerSubmissions: byProvider(
      record({ provider: text, state: text, accountOrigin: text, error: record({ code: text }) }),
    ),
    providerCapabilities: byProvider(record({ provider: text, submissionEnabled: flag }, whole)),
  },
  whole,
);
export type FinancialProfileResponse = Infer<typeof FinancialProfileResponse>;

/**
 * `id` goes into the path of `answerRequest`, and each `questionId` goes back as `question_id` in
 * the payload for its answer.
 */
export const ProviderRequest = record(
  {
    id,
    title: text,
    /** The bank takes this one only in its own identity check. */
    hosted: flag,
    /** A question's words may come under any of four names. */
    questions: list(
      record({ questionId: text, kind: text, title: text, text, question: text, label: text, answered: flag }),
    ),
  },
  { otherNames: { id: "requestId" } },
);
export type ProviderRequest = Infer<typeof ProviderRequest>;
export type Question = ProviderRequest["questions"][number];

/**
 * This hands out the profile's own object, not a copy, so a change to it changes the profile.
 */
export const businessOf = (profile: Application): BusinessDetails => profile.account_details.business_details;
export const peopleOf = (profile: Application): ProfilePerson[] => profile.account_details.business_person_details;
/**
 * Trimming removes the space that is left when one name is empty; with both empty the result is an
 * empty string.
 */
export const nameOf = (person: ProfilePerson): string => `${person.first_name} ${person.last_name}`.trim();
