// What passes, memberships and gift cards share: who holds them, for how long, and which time slots they are for.
import { html } from "hono/html";
import { Refusal } from "../../answers.ts";
import { madeUpCustomer, personOf } from "../../sales/customers.ts";
import type { Person } from "../../sales/records.ts";
import type { World } from "../../world.ts";
import { ticketTypes } from "../inventory.ts";

/**
 * The email test only wants text without spaces on both sides of an @, so "a@b" passes and "a b@c"
 * doesn't.
 */
export const isPerson = ({ firstName, lastName, email }: Partial<Person>): boolean =>
  !!firstName && !!lastName && /^\S+@\S+$/.test(email ?? "");

/**
 * Refuses an empty list as well, so callers may take the first person without checking.
 */
export function readPeople(sent: unknown): Person[] {
  if (!Array.isArray(sent) || !sent.length || !sent.every(isPerson))
    throw new Refusal(422, "Everybody needs a first name, a last name and an email address");
  return sent.map(personOf);
}

/**
 * A count of 4 from 70 takes the made-up customers 70 to 73.
 */
export const seededPeople = (count: number, from: number): Person[] =>
  Array.from({ length: count }, (_, place) => personOf(madeUpCustomer(from + place)));

/**
 * Works on a copy, so the caller's date stays as it was. One month after 31 January first lands in
 * early March, and day 0 then steps back to the last day of February.
 */
export function monthsAfter(start: Date, months: number): string {
  const end = new Date(start);
  end.setUTCMonth(end.getUTCMonth() + months);
  // The 31st of a shorter month would run over into the next.
  if (end.getUTCDate() !== start.getUTCDate()) end.setUTCDate(0);
  return end.toISOString();
}

/**
 * Groups have no table here: the name is read off the first ticket type of this event in that
 * group. A missing group and a group without a name both give undefined.
 */
export const groupNameOf = (world: World, eventId: string, groupId: unknown): string | undefined =>
  ticketTypes(world).all((type) => type.eventId === eventId && type.slotGroupId === String(groupId))[0]
    ?.slotGroupName ?? undefined;

export const buyerForm = (action: string, title: string, price: string) =>
  html`<form method="post" action="${action}">
    <h2>${title}, ${price}</h2>
    <div class="row">
      <label>First name <input name="firstName" required value="Robin" /></label>
      <label>Last name <input name="lastName" required value="Ashby" /></label>
    </div>
    <label>Email <input name="email" type="email" required value="robin@post.example" /></label>
    <button>Buy</button>
  </form>`;
