/*
 * Builds the payees and the bank detail reviews that a world starts with. Both come from one table
 * of accounts, where a row's place also picks the person, so a payee's account and its latest
 * review hold the same details. Times are counted back from the start of the world, which keeps
 * the ages the same whenever it is started.
 */
import { DAY, HOUR } from "../../clock.ts";
import { madeUpCustomer, PROMOTER_IDS } from "../../sales/customers.ts";
import { USERS } from "../../seed.ts";
import type { World } from "../../world.ts";
import type { BankDetails, Payee, Review } from "./payees.ts";

const ADDRESS = { street_address: "14 Canal Street", city: "Manchester", postcode: "M1 3HE", country_code: "GB" };

/** Each promoter's account number, its age and brand 10's decision. The last promoter has saved nothing. */
const SEEDS: [string, number, Pick<Review, "outcome" | "reason">][] = [
  ["70915362", 90 * DAY, { outcome: "approved" }],
  ["31926819", 12 * DAY, {}],
  ["58204417", 3 * DAY, {}],
  ["44170093", 2 * HOUR, {}],
  ["90381275", 6 * DAY, { outcome: "rejected", reason: "The account name isn't the one on your billing details." }],
];

/** By place: the earlier accounts, to which the seeded statements' payments went. */
const REPLACED: Partial<Record<number, string>> = { 2: "66012048", 3: "27553816" };

/**
 * Place 0 is the promoter who can sign in. For the others the offset is taken off the id: 500002
 * would give made-up customer 2.
 */
const personAt = (place: number) => (place ? madeUpCustomer(Number(PROMOTER_IDS[place]) - 500_000) : USERS.promoter);

function detailsOf(place: number, account_number: string): BankDetails {
  const { firstName: first_name, lastName: last_name } = personAt(place);
  const bank_details = {
    bank_country_code: "GB",
    account_currency: "GBP",
    account_name: `${first_name} ${last_name}`,
    account_routing_type1: "sort_code",
    account_routing_value1: "230580",
    account_number,
  };
  return {
    transfer_methods: ["LOCAL"],
    beneficiary: { entity_type: "PERSONAL", first_name, last_name, address: ADDRESS, bank_details },
  };
}

export const seedPayees = (world: World): Payee[] =>
  SEEDS.map(([number, age], place) => {
    const { id, firstName, lastName } = personAt(place);
    const savedAt = +world.startedAt - age;
    // Only place 1 is registered for tax. For the rest this is false, and spreading false below
    // adds no fields.
    const tax = place === 1 && { tax_number_type: "vat", tax_number: "GB434031494", tax_rate: "20.00" };
    return {
      id,
      version: 2,
      billing: {
        legal_name: `${firstName} ${lastName}`,
        address_line_1: ADDRESS.street_address,
        city: ADDRESS.city,
        postal_code: ADDRESS.postcode,
        country_code: "GB",
        tax_registered: !!tax,
        ...tax,
      },
      invoiceLanguage: "en",
      consent: { version: "2026-01", at: savedAt },
      accounts: [{ id: "1", currency: "GBP", details: detailsOf(place, number), savedAt }],
    };
  });

export function seedReviews(world: World): Review[] {
  // Sets no outcome, so a review waits unless the caller adds a decision.
  const review = (id: number, place: number, number: string, age: number): Review => ({
    id: String(id),
    brandId: "10",
    customerId: personAt(place).id,
    currency: "GBP",
    details: detailsOf(place, number),
    requestedAt: +world.startedAt - age,
  });
  // The ids must stay unique: the five seeds take place + 2, so 2 to 6, and the fixed rows take 1,
  // 7 and 8. A sixth seed would clash with 7. Where an account was replaced, the old number is a
  // superseded review and its last four digits show on the new one: place 2 gets "•••• 2048".
  return [
    { ...review(1, 2, REPLACED[2]!, 70 * DAY), outcome: "superseded" },
    { ...review(8, 3, REPLACED[3]!, 75 * DAY), outcome: "superseded" },
    ...SEEDS.map(([number, age, decision], place) => ({
      ...review(place + 2, place, number, age),
      ...decision,
      changedFrom: REPLACED[place] && `•••• ${REPLACED[place].slice(-4)}`,
    })),
    { ...review(7, 0, SEEDS[0]![0], SEEDS[0]![1]), brandId: "11", outcome: "approved" },
  ];
}
