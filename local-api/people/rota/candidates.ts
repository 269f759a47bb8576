// Whom a shift could be given to, and what speaks for and against each.
import { datesOf, workDayOf } from "../../artists/programme.ts";
import { elapsedMinutes } from "../../events/event-rules.ts";
import { groupBy, sum } from "../../rows.ts";
import { drivesDuring } from "../../travel/transport/ground-day.ts";
import type { World } from "../../world.ts";
import { departmentMembers, departments } from "../departments.ts";
import { availability } from "../offers.ts";
import { passGroups, passes } from "../passes.ts";
import { isAnotherOfList, nameRef, type PersonRef } from "../person-ref.ts";
import { initialAndAddress, peopleAt, personOf } from "../person.ts";
import { profileOf } from "../profiles.ts";
import { hoursWorked, isHeld, placesOf, shiftPlaces } from "../shift-places.ts";
import { shifts, type ShiftRow } from "../shifts.ts";
import { daysApplied, isUnder18 } from "../volunteers/records.ts";
import { missingFor } from "./documents.ts";
import { isAtSameTime, LONGEST_DAY, otherShiftsOf, refusalOfOffer, SHORTEST_REST, type PlaceRow } from "./staffing.ts";

/**
 * To one decimal: 10.75 hours become 10.8.
 */
const round = (hours: number) => Math.round(hours * 10) / 10;
/**
 * A missing value matches nothing, not even another missing one. Otherwise somebody without a role
 * would fit every shift without one.
 */
const same = (one: string | null | undefined, other: string | null | undefined) =>
  !!one && one.toLowerCase() === other?.toLowerCase();

const saidBy = (world: World, person: PersonRef) => availability(world).all((row) => nameRef(row) === nameRef(person));

/** What they wrote, and their hours on the day. */
function wordsOf(world: World, person: PersonRef, day: string) {
  // Only the first row is quoted here, while `cannotWork` weighs the days of all their rows.
  const [said] = saidBy(world, person);
  const { from, until } = said?.days.find((each) => each.day === day) ?? {};
  return said && { from: from || null, until: until || null, note: said.note };
}

/** Whether somebody has said so: of that very day, or else by the days for which they applied. */
function cannotWork(world: World, { eventId }: ShiftRow, person: PersonRef, day: string): boolean {
  // An answer about the day itself outranks the days applied for, and a single "can't" among
  // several answers is enough.
  const said = saidBy(world, person).flatMap(({ days }) => days.filter((each) => each.day === day));
  if (said.length) return said.some(({ can_work }) => !can_work);
  const applied = daysApplied(world, person);
  // They were asked for the event's days as they were then.
  const days = datesOf(world, eventId);
  // Days applied for count only while at least one is still a day of the event. Somebody who
  // applied for the 5th of an event on the 5th and 6th can't work on the 6th. Once the event has
  // moved to the 12th and 13th, their answer says nothing, and they aren't ruled out.
  return days.includes(day) && days.some((each) => applied.includes(each)) && !applied.includes(day);
}

/** What speaks against putting somebody on a shift. */
export function clashesOf(
  world: World,
  shift: ShiftRow,
  person: PersonRef,
  person_name: string,
  places = placesOf(world, person),
) {
  const dayOf = ({ starts_at }: ShiftRow) => workDayOf(world, shift.eventId, starts_at);
  const others = otherShiftsOf(world, person, shift, places);
  const hoursBetween = (from: string, to: string) => elapsedMinutes(world, shift.eventId, from, to) / 60;
  const clash = (kind: string, hours = 0) => ({ kind, person_name, hours: round(hours), day: dayOf(shift) });
  // An overlap is reported alone, and so is driving. The sums below need this order: they take it
  // that each other shift lies wholly before or after this one.
  if (others.some((other) => isAtSameTime(other, shift))) return [clash("overlap")];
  if (drivesDuring(world, person, shift)) return [clash("driving")];

  // Each gap runs from the end of the earlier shift to the start of the later one: 22:00 to 06:00
  // is 8 hours. The list stays in step with `others`, because the filter below looks up days by
  // position. With no shift on another day the minimum is Infinity, which is never a short rest.
  const rests = others.map((other) =>
    other.ends_at <= shift.starts_at
      ? hoursBetween(other.ends_at, shift.starts_at)
      : hoursBetween(shift.ends_at, other.starts_at),
  );
  // Two shifts of one day are a long day, not a short night.
  const rest = Math.min(...rests.filter((_, at) => dayOf(others[at]!) !== dayOf(shift)));
  // The shift itself is included as if they already had it: 6 hours beside another 5 that day make
  // 11.
  const worked = sum([shift, ...others.filter((other) => dayOf(other) === dayOf(shift))], ({ starts_at, ends_at }) =>
    hoursBetween(starts_at, ends_at),
  );
  // Unlike the two above, these can come together. Limits are tested on the exact hours; only the
  // reported figure is rounded.
  return [
    shift.min_age && isUnder18(world, person) && clash("under_18"),
    cannotWork(world, shift, person, dayOf(shift)) && clash("unavailable"),
    rest < SHORTEST_REST && clash("short_rest", rest),
    worked > LONGEST_DAY && clash("long_day", worked),
  ].filter((each) => !!each);
}

/** How somebody has done on the brand's shifts so far; one person has another row at each event. */
export function recordOfPerson(world: World, earlier: PlaceRow[]) {
  // A shift counts as worked once they have checked out, not when they check in.
  const came = earlier.filter(({ checked_out_at }) => checked_out_at);
  const noShows = earlier.filter(({ status }) => status === "no_show").length;
  const expected = came.length + noShows;
  // Nine worked and one missed give 90 percent. Late cancels stay out of that sum, and with
  // nothing to go by it is null rather than 0.
  return {
    shifts_worked: came.length,
    hours_worked: Math.round(sum(came, (place) => hoursWorked(world, place))),
    turned_up_percent: expected ? Math.round((came.length / expected) * 100) : null,
    no_shows: noShows,
    late_cancels: earlier.filter(({ status, still_coming }) => status === "declined" && still_coming.asked_at).length,
  };
}

/** An outside organisation's people have no row but their pass. */
function isFromOrganisation(world: World, { person_id }: PersonRef, organisationId: number | null): boolean {
  const group = passGroups(world).find(passes(world).find(person_id)?.group_id ?? undefined);
  // A shift without an organisation lets nobody in this way. Without the first test, a group that
  // has none would match it.
  return !!organisationId && group?.organisation_id === organisationId;
}

/** The most fitting first. */
export function candidatesFor(world: World, shift: ShiftRow) {
  const dayOf = ({ starts_at }: ShiftRow) => workDayOf(world, shift.eventId, starts_at);
  const brandId = world.events.find(shift.eventId)!.ownerId;
  const places = shiftPlaces(world).all();
  const team = departments(world).all(({ eventId, name }) => eventId === shift.eventId && same(name, shift.department));
  const members = new Set(
    departmentMembers(world)
      .all(({ department_id }) => team.some(({ id }) => Number(id) === department_id))
      .map(nameRef),
  );
  // Everybody without an email lands under one empty key. That group must never be read as one
  // person's history, so the lookup below asks for an email first.
  const placesByPerson = groupBy(places, (place) => {
    const person = personOf(world, place);
    return person?.email ? initialAndAddress(person) : "";
  });

  // Whoever didn't come, or can't, is no cover for themselves. The team can put them back.
  const missed = shiftPlaces(world).with("shift_id", Number(shift.id));
  const isMissed = (person: PersonRef) =>
    missed.some(({ status, ...place }) => /^(no_show|declined)$/.test(status) && nameRef(place) === nameRef(person));

  return peopleAt(world, shift.eventId)
    .filter((person) => !isMissed(person))
    .filter(
      (person) =>
        /^(crew|volunteer)$/.test(person.person_kind) || isFromOrganisation(world, person, shift.organisation_id),
    )
    .map((person) => {
      const { person_kind, person_id, name, role = null, email } = person;
      const earlier = (email && placesByPerson.get(initialAndAddress(person))) || [];
      const record = recordOfPerson(world, earlier);
      // `earlier` follows somebody across events for their record. For clashes, places at this
      // event that belong to another person on the list are taken out, or one would be blamed for
      // the other's shifts. Without an email there is only what `placesOf` finds.
      const theirs = email
        ? earlier.filter((place) => place.eventId !== shift.eventId || !isAnotherOfList(place, person))
        : placesOf(world, person);
      const isOnShift = theirs.some((place) => isHeld(place) && place.shift_id === Number(shift.id));
      const clashes = clashesOf(world, shift, person, name, theirs);
      const isFreeThatDay = otherShiftsOf(world, person, shift, theirs).every((other) => dayOf(other) !== dayOf(shift));
      const hasWorkedThere = earlier.some(
        (place) => place.checked_out_at && same(shifts(world).find(place.shift_id)?.department, shift.department),
      );
      // `profileOf` adds an empty profile where it finds none, so even listing candidates can add
      // rows.
      const { skills } = profileOf(world, brandId, email ?? nameRef(person));
      // Being free isn't enough for "has_capacity": a single clash, such as a short rest after the
      // day before, takes it away.
      const reasons = [
        (same(role, shift.role) || skills.some((skill) => same(skill, shift.skill) || same(skill, shift.role))) &&
          "role_match",
        members.has(nameRef(person)) && "department_member",
        hasWorkedThere && "worked_department_before",
        isFreeThatDay && !clashes.length && "has_capacity",
        person_kind === "volunteer" && "confirmed_volunteer",
      ].filter((each) => !!each);
      // Somebody who can't get an offer stays in the list with the refusal in `left_out`; only
      // those already on the shift are dropped. Clashes and missing documents weigh the same in
      // the order, so one clash ranks level with one missing licence. A role match breaks that
      // tie, then the number of reasons.
      return {
        person_kind,
        person_id,
        person_name: name,
        role,
        reasons,
        clashes,
        said: wordsOf(world, person, dayOf(shift)) ?? null,
        missing: missingFor(world, shift, person),
        record: record.shifts_worked + record.no_shows ? record : null,
        /** Why they get no offer; null where they can. */
        left_out: isOnShift ? "on_shift" : (refusalOfOffer(world, shift, person) ?? null),
      };
    })
    .filter(({ left_out }) => left_out !== "on_shift")
    .toSorted(
      (one, other) =>
        one.clashes.length + one.missing.length - (other.clashes.length + other.missing.length) ||
        Number(other.reasons.includes("role_match")) - Number(one.reasons.includes("role_match")) ||
        other.reasons.length - one.reasons.length,
    );
}
