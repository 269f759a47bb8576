import { slugOf } from "../names.ts";
import { USERS } from "../seed.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";
import { chanceOf } from "./chance.ts";
import type { CustomerRow, Person, Place } from "./records.ts";

const FIRST_NAMES =
  `Amelia Oliver Zoë José Priya Tomás Siobhán Kwame Chloé Noah Aisha Björn Freya Mateusz Yuki Harry Niamh
  Omar Elin Arjun Grace Søren Maya Finn Léa Idris Ruby Haruto Ana Jack Imogen André Mei Samuel Ольга Ravi Esme Theo Noor
  Dylan`.split(/\s+/);

// prettier-ignore
const LAST_NAMES = [
  "Smith", "O'Brien", "García", "Müller", "Okonkwo", "Patel", "Nguyễn", "Jones", "Kowalski", "Tanaka", "Davies, Jr.",
  "Evans", "Dubois", "Khan", "Lindström", "Murphy", "Rossi", "Walker", '"Red" Taylor', "Boateng", "Hughes", "Chen",
  "van der Berg", "Wright", "Fernández", "Campbell", "Plaster", "Ward-Price", "Иванова", "Singh", "Sandberg",
];

// prettier-ignore
export const PLACES: Place[] = ([
  ["Bristol", "England", "United Kingdom", "GB", 51.45, -2.59], ["London", "England", "United Kingdom", "GB", 51.51, -0.13],
  ["Manchester", "England", "United Kingdom", "GB", 53.48, -2.24], ["Cardiff", "Wales", "United Kingdom", "GB", 51.48, -3.18],
  ["Bath", "England", "United Kingdom", "GB", 51.38, -2.36], ["Birmingham", "England", "United Kingdom", "GB", 52.49, -1.89],
  ["Leeds", "England", "United Kingdom", "GB", 53.8, -1.55], ["Glasgow", "Scotland", "United Kingdom", "GB", 55.86, -4.25],
  ["Kendal", "England", "United Kingdom", "GB", 54.33, -2.75], ["Edinburgh", "Scotland", "United Kingdom", "GB", 55.95, -3.19],
  ["Dublin", "Leinster", "Ireland", "IE", 53.35, -6.26], ["Amsterdam", "North Holland", "Netherlands", "NL", 52.37, 4.9],
  ["Köln", "North Rhine-Westphalia", "Germany", "DE", 50.94, 6.96], ["Paris", "Île-de-France", "France", "FR", 48.86, 2.35],
  ["Kyoto", "Kyoto", "Japan", "JP", 35.01, 135.77], ["Birmingham", "Alabama", "United States", "US", 33.52, -86.8],
] as const).map(([city, region, country, countryCode, latitude, longitude]) => ({ city, region, country, countryCode, latitude, longitude }));

export const SEEDED_CUSTOMERS = 3000;
const FIRST_SUBSCRIBER = 2850;

/** The customer with this number, the same in every world. */
export function madeUpCustomer(number: number): CustomerRow {
  const chance = chanceOf(number * 7919);
  const [firstName, lastName] = [chance.oneOf(FIRST_NAMES), chance.oneOf(LAST_NAMES)];
  const mailName = slugOf(`${firstName} ${lastName}`) || "fan";
  const isSubscriber = number >= FIRST_SUBSCRIBER && number < SEEDED_CUSTOMERS;
  return {
    id: String(500_000 + number),
    firstName,
    lastName,
    email: `${mailName.replaceAll("-", ".")}${number}@${chance.oneOf(["post", "inbox", "letters"])}.example`,
    phone: chance.is(0.8) ? `+4477${String(number).padStart(8, "0")}` : undefined,
    age: chance.is(0.9) ? chance.between(18, 32) + Math.floor(chance.next() ** 3 * 42) : undefined,
    gender: chance.is(0.04) ? "other" : chance.oneOf(["female", "male"] as const),
    place: chance.is(0.96) ? chance.mostlyFirst(PLACES) : undefined,
    subscribedTo: isSubscriber ? [chance.oneOf(["10", "11"])] : undefined,
  };
}

/** The customers whose links sell tickets. The first is the seeded promoter, under her user's id. */
export const PROMOTER_IDS = [USERS.promoter.id, "500001", "500002", "500003", "500004", "500005"];

export const customers = table<CustomerRow>(() => {
  const { id, firstName, lastName, email } = USERS.promoter;
  const others = Array.from({ length: SEEDED_CUSTOMERS }, (_, number) => madeUpCustomer(number));
  return [{ id, userId: id, firstName, lastName, email }, ...others];
});

/** Clear of the users' ids, since a promoter is a customer under theirs. */
const NEW_IDS_ABOVE = 100_000;

/**
 * The customer with this person's address, reached by the number that they gave last; a new one where there is none.
 * Whoever has only signed up for news has no name until they buy something.
 */
export function customerFor(world: World, person: Person): CustomerRow {
  const email = person.email.trim().toLowerCase();
  const [known] = customers(world).all((one) => one.email === email);
  if (!known) return customers(world).create({ ...person, email }, NEW_IDS_ABOVE);
  known.phone = person.phone || known.phone;
  if (!known.firstName && !known.lastName)
    Object.assign(known, { firstName: person.firstName, lastName: person.lastName });
  return known;
}

/** Whose link sells under this id. For users, that is a customer with their own id. */
export function linkOwner(world: World, id: string | number | undefined): CustomerRow | undefined {
  const user = world.users.find(id);
  const known = customers(world).find(id);
  if (known || !user) return known;
  const { firstName, lastName, email } = user;
  return customers(world).add({ id: user.id, userId: user.id, firstName, lastName, email: email.toLowerCase() });
}

export const personOf = ({ firstName, lastName, email, phone }: Person): Person => ({
  firstName,
  lastName,
  email,
  phone,
});
