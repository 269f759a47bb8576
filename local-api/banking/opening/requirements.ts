// What the bank asks of a business in each country that it serves.
const [AUTHORISED, OWNER, CONTROLLING] = ["AUTHORISED_PERSON", "BENEFICIAL_OWNER", "CONTROLLING_PERSON"];

/**
 * Spreads three values over the legal forms, in the order company, partnership, sole proprietor.
 */
const byStructure = <Value>(company: Value, partnership: Value, soleProprietor: Value) => ({
  COMPANY: company,
  PARTNERSHIP: partnership,
  SOLE_PROPRIETOR: soleProprietor,
});

/**
 * The owner of a company or partnership may be named but needn't be: it is in the allowed roles
 * and not in the required ones. For a sole proprietor both lists are the same.
 */
const rolesLedBy = (ofCompany: string, ofPartnership: string) => ({
  required_person_roles: byStructure([AUTHORISED, ofCompany], [AUTHORISED, ofPartnership], [AUTHORISED, OWNER]),
  allowed_person_roles: byStructure(
    [AUTHORISED, ofCompany, OWNER],
    [AUTHORISED, ofPartnership, OWNER],
    [AUTHORISED, OWNER],
  ),
});

/**
 * The defaults for each country. An entry below spreads them first, so that what it names
 * afterwards wins.
 */
const everywhere = {
  ...rolesLedBy("DIRECTOR", "PARTNER"),
  identity_mode: "PHOTO_ID",
  business_document_rules: byStructure(
    { required: ["CERTIFICATE_OF_INCORPORATION"], one_of: ["ARTICLES_OF_ASSOCIATION", "ANNUAL_REPORT"] },
    { required: ["PARTNERSHIP_AGREEMENT"], one_of: [] },
    { required: [], one_of: ["BUSINESS_LICENCE"] },
  ),
  business_identifier_types: byStructure(["BRN"], ["BRN"], ["BRN"]),
  allowed_photo_identification_types: ["PASSPORT", "DRIVERS_LICENCE", "PERSONAL_ID"],
  registration_address_policy: "REQUIRED",
};

/**
 * The US entry replaces the roles as well, so a CONTROLLING_PERSON stands where the others have a
 * DIRECTOR or PARTNER.
 */
export const REQUIREMENTS = [
  {
    ...everywhere,
    country_code: "GB",
    revenue_currency: "GBP",
    driver_licence_countries: ["GB"],
    person_phone_required: false,
  },
  {
    ...everywhere,
    ...rolesLedBy(CONTROLLING, CONTROLLING),
    country_code: "US",
    revenue_currency: "USD",
    identity_mode: "US_TAX_ID_FOR_US_NATIONALS",
    business_identifier_types: byStructure(["EIN"], ["EIN"], ["EIN", "SSN"]),
    secondary_identification_states: ["NY", "WY"],
    registration_address_policy: "OPTIONAL",
  },
  { ...everywhere, country_code: "CA", revenue_currency: "CAD", job_title_required: ["COMPANY", "PARTNERSHIP"] },
];

/**
 * Codes follow the position, from ICCV3_7901 to ICCV3_7907, so a name put in the middle would
 * shift the codes after it.
 */
export const INDUSTRIES = [
  "Concerts and live music",
  "Festivals",
  "Theatre and performing arts",
  "Clubs, bars and venues",
  "Conferences and trade shows",
  "Sports events",
  "Museums and attractions",
].map((name, index) => ({ code: `ICCV3_${7901 + index}`, name }));
