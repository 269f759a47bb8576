import { nameOf } from "../../names.ts";
import { chanceOf } from "../../sales/chance.ts";
import { customers, madeUpCustomer } from "../../sales/customers.ts";
import { convertIfKnown, revenueOf } from "../../sales/figures.ts";
import type { CustomerRow } from "../../sales/records.ts";
import { ordersOfBrand } from "../../sales/ledger.ts";
import { sum } from "../../rows.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import { DAY, MINUTE } from "../../clock.ts";
import { may } from "../../rights.ts";
import type { UserRow, World } from "../../world.ts";
import type { Platform } from "./accounts.ts";

/** Somebody on a network who has had to do with a brand's accounts there. */
export interface FanRow {
  id: string;
  brandId: string;
  platform: Platform;
  external_id: string;
  username: string;
  name: string | null;
  profile_picture_url: string | null;
  follower_count: number | null;
  is_verified: boolean;
  follows_account: boolean | null;
  account_follows_user: boolean | null;
  customer_id: number | null;
  first_seen_at: string;
  last_active_at: string;
}

/** A seeded conversation and its fan have one number; every ninth is on each network. */
export const FAN_NUMBERS = Array.from({ length: 499 }, (_, at) => at + 1).filter((number) =>
  [6, 7].includes(number % 9),
);

export const networkOfFan = (number: number): Platform => (number % 9 === 6 ? "instagram" : "facebook");

/** Every third fan is known to have bought tickets, and every third has but isn't known to. */
function peopleBehind(world: World): CustomerRow[] {
  const buyers = [...new Set(ordersOfBrand(world, "10").map(({ customerId }) => customerId))];
  return FAN_NUMBERS.map(
    (number, place) => (place % 3 < 2 && customers(world).find(buyers[place * 3])) || madeUpCustomer(number),
  );
}

export const fans = table<FanRow>((world) => {
  const people = peopleBehind(world);
  return FAN_NUMBERS.map((number, place) => {
    const chance = chanceOf(number * 37);
    const person = people[place]!;
    const name = nameOf(person);
    const mailbox = person.email.split("@")[0]!;
    return {
      id: String(number),
      brandId: "10",
      platform: networkOfFan(number),
      external_id: `fan-${number}`,
      username: chance.is(0.25) ? mailbox.replace(/\d+$/, ".live") : mailbox,
      name: chance.is(0.9) ? name : null,
      profile_picture_url: null,
      follower_count: chance.is(0.06) ? chance.between(20_000, 160_000) : chance.between(60, 4000),
      is_verified: chance.is(0.05),
      follows_account: chance.is(0.7),
      account_follows_user: chance.is(0.15),
      customer_id: place % 3 === 0 ? Number(person.id) : null,
      first_seen_at: toApiTime(Number(world.startedAt) - chance.between(50, 400) * DAY),
      last_active_at: toApiTime(Number(world.startedAt) - chance.between(20, 64_800) * MINUTE),
    };
  });
});

export const customerOfFan = (world: World, { customer_id }: FanRow) => customers(world).find(customer_id ?? undefined);

export const ordersOfFan = (world: World, { brandId, customer_id }: FanRow) =>
  customer_id === null
    ? []
    : ordersOfBrand(world, brandId).filter(({ customerId }) => customerId === String(customer_id));

export const currencyOfFans = (world: World, brandId: string): string => world.brands.find(brandId)?.currency ?? "GBP";

/** What a fan's customer has spent with the brand, in minor units of its currency. */
export const spentBy = (world: World, fan: FanRow): number =>
  sum(ordersOfFan(world, fan), (order) =>
    convertIfKnown(revenueOf(order), order.currency, currencyOfFans(world, fan.brandId)),
  );

/** A fan as every role sees one: whether it is a customer, but not which. */
export const seesCustomers = (world: World, user: UserRow, brandId: string) =>
  may(world, user, "brand.customers", brandId);

/** What this user may know of a fan. */
export function showFan(world: World, fan: FanRow, user: UserRow) {
  const { brandId, customer_id: _customerId, ...shown } = fan;
  return { ...shown, is_ticket_buyer: seesCustomers(world, user, brandId) && ordersOfFan(world, fan).length > 0 };
}

/** How the fan's name stands in what the platform writes. */
export const nameOfFan = ({ name, username }: FanRow): string => name ?? `@${username}`;
