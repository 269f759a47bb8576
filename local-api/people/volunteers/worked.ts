// What volunteers have worked, what they have earned by it, and whom to ask again.
import { Refusal } from "../../answers.ts";
import { hasEnded } from "../../events/event-day.ts";
import { sum } from "../../rows.ts";
import { isAfterLastEntry, issueGuestTickets } from "../../sales/writes.ts";
import { stockOf, ticketTypes } from "../../tickets/inventory.ts";
import { firstSeats } from "../../tickets/seating/seats.ts";
import { toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { hoursWorked, isHeld, placesOf } from "../shift-places.ts";
import { isCalledOff } from "../shifts.ts";
import { invitations, programmeOf, rewardsGiven, type RewardRule } from "./records.ts";
import { refOf, volunteersAt, type VolunteerRow } from "./programme.ts";

/**
 * Finding a row under this id is what marks a reward as given. It joins event, rule key and
 * volunteer, so a rule whose key changes looks ungiven to everybody.
 */
const rewardId = (eventId: string, { key }: RewardRule, { id }: VolunteerRow) => `${eventId}/${key}/${id}`;

export function workOf(world: World, row: VolunteerRow) {
  // No-shows count as assigned, so one held place and one missed make two. A shift that is called
  // off drops out of every figure below, missed places included.
  const places = placesOf(world, refOf(row)).filter(
    (place) => (isHeld(place) || place.status === "no_show") && !isCalledOff(world, place),
  );
  // Both times are needed: a place without a check-out earns no hours and brings no reward nearer.
  const worked = places.filter(({ checked_in_at, checked_out_at }) => checked_in_at && checked_out_at);
  // Hours are summed first and rounded to a tenth after: three places of 1.25 hours make 3.75 and
  // show as 3.8, where rounding each first would give 3.9.
  return {
    assigned: places.length,
    worked: worked.length,
    hours: Math.round(sum(worked, (place) => hoursWorked(world, place)) * 10) / 10,
    no_shows: places.filter(({ status }) => status === "no_show").length,
    /** Checked in, and not out again. */
    open: places.filter(({ checked_in_at, checked_out_at }) => checked_in_at && !checked_out_at).length,
  };
}

export const hoursAt = (world: World, eventId: string) =>
  volunteersAt(world, eventId).flatMap((row) => {
    const work = workOf(world, row);
    if (!work.assigned) return [];
    const rewards = programmeOf(world, eventId).rewards.flatMap((rule) => {
      const isGiven = !!rewardsGiven(world).find(rewardId(eventId, rule, row));
      // Given is looked at first, so it stays given even if the worked count later falls below the
      // rule. With three shifts needed and two worked, the state is false and the rule is left
      // out.
      const state = isGiven ? "given" : work.worked >= rule.shifts_needed && "earned";
      return state ? [{ key: rule.key, state }] : [];
    });
    return [{ volunteer_id: Number(row.id), full_name: row.full_name, ...work, rewards }];
  });

export function ruleFor(world: World, eventId: string, key: string): RewardRule {
  const rule = programmeOf(world, eventId).rewards.find((each) => each.key === key);
  if (!rule) throw new Refusal(404, "This reward isn't there any more");
  return rule;
}

/** Who earned a reward and doesn't have it yet. */
export const earnersOf = (world: World, eventId: string, rule: RewardRule) =>
  volunteersAt(world, eventId).filter(
    (row) => workOf(world, row).worked >= rule.shifts_needed && !rewardsGiven(world).find(rewardId(eventId, rule, row)),
  );

/** One free ticket each, as a guest ticket, to everybody who can be written to. */
export function giveReward(world: World, eventId: string, rule: RewardRule) {
  const event = world.events.find(eventId)!;
  if (hasEnded(world, event)) throw new Refusal(409, "This event is over", { code: "event_over" });
  const types = ticketTypes(world).all(
    (each) =>
      each.eventId === eventId && each.active && each.kind === "ticket" && !isAfterLastEntry(world, event, each),
  );
  // Earners without an address are passed over and get no record, so they still count as earners
  // afterwards.
  const people = earnersOf(world, eventId, rule).filter(({ email }) => email);
  if (!types.length) throw new Refusal(409, "This event has no tickets", { code: "no_tickets" });
  if (!people.length) throw new Refusal(409, "Nobody can get this now", { code: "nobody_to_send" });
  // One type has to cover the whole group, and the first that does is taken. For five people,
  // types with 3 and 4 left are refused, though they make 7 together.
  const type = types.find((each) => stockOf(world, each) >= people.length);
  if (!type) throw new Refusal(409, "No ticket type has enough left", { code: "out_of_stock" });
  const seat = firstSeats(world, event, true);
  const guests = people.map(({ full_name, email }) => {
    const [firstName = "", ...rest] = full_name.split(" ");
    const holder = { firstName, lastName: rest.join(" "), email: email! };
    return { buyer: holder, tickets: seat([{ typeId: type.id, quantity: 1, holder, note: rule.label }]) };
  });
  issueGuestTickets(world, event, guests, { overridesStock: true });
  // Recorded after the tickets are issued: if issuing throws, nobody is marked and they all remain
  // earners. Once recorded, earnersOf leaves them out, so a second call doesn't send them another.
  for (const row of people) rewardsGiven(world).add({ id: rewardId(eventId, rule, row), at: toIso(world.now()) });
  return { sent: people.length };
}

/** The brand's other events that had volunteers, the latest first. */
export function earlierEvents(world: World, eventId: string) {
  const { ownerId, startDate = "" } = world.events.find(eventId)!;
  // Dates are compared as text. If this event has none, "~" sorts after digits, so all dated
  // events count as earlier. Another event without a date becomes "", counts as earlier too and
  // sorts last.
  return world.events
    .all((event) => event.ownerId === ownerId && event.id !== eventId && (event.startDate ?? "") < (startDate || "~"))
    .filter(({ id }) =>
      volunteersAt(world, id).some(({ status }) => ["confirmed", "completed", "no_show"].includes(status)),
    )
    .toSorted((one, other) => (other.startDate ?? "").localeCompare(one.startDate ?? ""));
}

/**
 * The order decides. Two no-shows outweigh any number of shifts worked; a single one gives
 * mostly_reliable beside a worked shift and did_not_work without one. The status matters just when
 * nothing was assigned.
 */
function reasonFor({ assigned, worked, no_shows }: ReturnType<typeof workOf>, status: string): string {
  if (no_shows > 1) return "no_shows";
  if (!assigned) return status === "completed" ? "completed" : "did_not_work";
  if (!worked) return "did_not_work";
  return no_shows ? "mostly_reliable" : "reliable";
}

/** Whoever has applied already, was invited or has no address can't be asked. */
export function returningFrom(world: World, eventId: string, earlierId: string) {
  const known = new Set(volunteersAt(world, eventId).map(({ email }) => email));
  const invited = new Set(
    invitations(world)
      .all((row) => row.eventId === eventId)
      .map((row) => row.volunteerId),
  );
  return volunteersAt(world, earlierId)
    .filter(({ id, email, status }) => email && !known.has(email) && !invited.has(id) && status !== "declined")
    .map((row) => {
      const work = workOf(world, row);
      const reason = reasonFor(work, row.status);
      const suggested = ["reliable", "mostly_reliable", "completed"].includes(reason);
      return { volunteer_id: Number(row.id), full_name: row.full_name, ...work, reason, suggested };
    });
}
