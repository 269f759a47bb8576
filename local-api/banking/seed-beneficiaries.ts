/*
 * Makes the brand's seeded beneficiaries from short sketches, each a name, a bank account and
 * whatever differs from the defaults. The position in the list gives a row its id and its age. The
 * seeded payments look recipients up by those ids and take their currency from the account, so the
 * order of the sketches and their currencies are data that other modules rely on.
 */
import { DAY } from "../clock.ts";
import { USERS } from "../seed.ts";
import type { World } from "../world.ts";
import { SEEDED } from "./account.ts";
import type { BeneficiaryRow } from "./beneficiaries.ts";

type Texts = Record<string, string>;

/**
 * One country serves for both the address and the bank, so no sketch has an account abroad.
 */
const account = (country: string, currency: string, place: Texts, bank: Texts) => ({
  address: { country_code: country, street_address: "12 Market Street", ...place },
  bank_details: { bank_country_code: country, account_currency: currency, ...bank },
});

const BRISTOL = { city: "Bristol", postcode: "BS1 5TR" };
const BERLIN = { city: "Berlin", postcode: "10997" };
const NASHVILLE = { city: "Nashville", state: "US-TN", postcode: "37203" };
const KYOTO = { city: "Kyoto", postcode: "605-0071" };

/**
 * Takes the two values that tell one British account from another; the city and the bank are the
 * same for all of them.
 */
const british = (sortCode: string, number: string) =>
  account("GB", "GBP", BRISTOL, {
    bank_name: "Severn Bank",
    account_number: number,
    account_routing_type1: "sort_code",
    account_routing_value1: sortCode,
  });

const german = account("DE", "EUR", BERLIN, {
  bank_name: "Spreebank",
  iban: "DE89370400440532013000",
  swift_code: "SPREDEBBXXX",
});
const american = account("US", "USD", NASHVILLE, {
  bank_name: "Cumberland Savings",
  account_number: "440019276",
  account_routing_type1: "aba",
  account_routing_value1: "123456780",
  bank_account_category: "Checking",
});
const japanese = account("JP", "JPY", KYOTO, {
  bank_name: "Kamogawa Bank",
  account_number: "7731905",
  swift_code: "KAMOJPJTXXX",
});

const trusted = { trust: { state: "trusted" } } as const;
/**
 * Here the admin has asked for the trust, so the row is neither trusted nor simply untrusted.
 */
const requested = { trust: { state: "requested", actionId: "trust_1", requestedBy: USERS.admin.id } } as const;

/** A company's name, or a person's two. */
type Sketch = [name: string | [string, string], at: ReturnType<typeof account>, more?: Partial<BeneficiaryRow>];

/**
 * Add new sketches at the end. The payments name `ben_1` to `ben_7`, so one put in at the top
 * would send the rent, meant for `ben_1`, to somebody else. The two people of the same name can be
 * told apart by nickname and account.
 */
const SKETCHES: Sketch[] = [
  ["Quayside Properties Ltd", british("401276", "31926819"), { ...trusted, nickname: "Landlord" }],
  ["Brightwire Sound & Light", british("309634", "55810472"), trusted],
  ["The Velvet Foxes LLP", british("608371", "20447731"), trusted],
  [["Nadia", "Rahman"], british("207409", "68102254")],
  ["Klangwerk Booking GmbH", german, trusted],
  ["Blue Heron Artists Inc", american],
  ["Maruyama Stage KK", japanese, { transfer_methods: ["SWIFT"] }],
  ["Avon Event Security", british("560036", "90331846"), requested],
  ["Copperpot Catering", british("089250", "47725503"), { trust: { state: "review_required" } }],
  [["Sam", "Taylor"], british("110437", "12094418"), { nickname: "Sam (drums)" }],
  [["Sam", "Taylor"], british("774926", "83560927"), { nickname: "Sam (lighting)" }],
  ["Old Market Print", british("161523", "64280000")],
  [
    ["Ines", "Ferreira"],
    british("230580", "70915362"),
    { ...trusted, promoter_recipient: { promoter_id: USERS.promoter.id } },
  ],
];

/**
 * Rows are made anew on each call, and the clone keeps them from sharing the trust and address
 * objects above, so changing one row leaves the others alone. `more` is spread last because it
 * must win over the defaults, such as `untrusted`. The first row is as old as the account and each
 * one after it is a day younger, so the third was made on day 2, well before its first payment on
 * day 40.
 */
export const seedBeneficiaries = (world: World): BeneficiaryRow[] =>
  SKETCHES.map(([name, { address, bank_details }, more], place) =>
    structuredClone({
      id: `ben_${place + 1}`,
      brandId: SEEDED.brandId,
      createdAt: world.startedAt.getTime() - (SEEDED.days - place) * DAY,
      nickname: null,
      transfer_methods: ["LOCAL"],
      beneficiary: {
        type: "BANK_ACCOUNT",
        ...(typeof name === "string"
          ? { entity_type: "COMPANY", company_name: name }
          : { entity_type: "PERSONAL", first_name: name[0], last_name: name[1] }),
        address,
        bank_details: { ...bank_details, account_name: [name].flat().join(" ") },
      },
      trust: { state: "untrusted" },
      ...more,
    } satisfies BeneficiaryRow),
  );
