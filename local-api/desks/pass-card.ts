import { Refusal } from "../answers.ts";
import { advanceOfHolder, partyFoodOf } from "../artists/advances.ts";
import { eventDayAt } from "../artists/programme.ts";
import { foodNeedsOf, latestFoodNeedsOf } from "../people/food-needs.ts";
import { lacksInduction } from "../people/inductions-done.ts";
import type { PersonRef } from "../people/person-ref.ts";
import { passes, passGroups, passTypes, zones } from "../people/passes.ts";
import { mealsGiven } from "../site/meals-given.ts";
import type { EventRow, World } from "../world.ts";
import { drinksToday } from "./drinks.ts";
import { handOvers } from "./hand-overs.ts";

export type PassRow = NonNullable<ReturnType<ReturnType<typeof passes>["find"]>>;

/** Whether the scanned code, or one that was typed in small letters, is the pass's. */
export const hasCode = ({ qr_code }: PassRow, code = ""): boolean =>
  !!code && qr_code?.toLowerCase() === code.toLowerCase();

/** The event's pass with this id or, scanned, with this code. */
export function passFor(
  world: World,
  event: EventRow,
  { pass_id, code }: { pass_id?: string; code?: string },
): PassRow {
  const pass = pass_id ? passes(world).find(pass_id) : passes(world).all((each) => hasCode(each, code))[0];
  if (pass?.eventId !== event.id) throw new Refusal(404, "No pass for this event has that code");
  return pass;
}

/** The person behind a pass; some have no record but the pass itself. */
export const holderOf = ({ id, person_kind, person_id }: PassRow): PersonRef =>
  person_kind && person_id ? { person_kind, person_id } : { person_kind: "pass", person_id: Number(id) };

export const typeOf = (world: World, { eventId, credential_id }: PassRow) =>
  passTypes(world).all((type) => type.eventId === eventId && type.credential_id === credential_id)[0];

/** What was agreed with their act; null for no limit. */
const agreedMeals = (world: World, pass: PassRow) =>
  advanceOfHolder(world, pass)?.allowances.find(({ kind }) => kind === "meals")?.quantity;

/** Their meals each day: what was agreed with their act, else what the pass's type has. */
export const mealsPerDay = (world: World, pass: PassRow): number =>
  agreedMeals(world, pass) ?? typeOf(world, pass)?.access.meals_per_day ?? 0;

function isForDay(world: World, pass: PassRow, day: string): boolean {
  const days = pass.valid_dates ?? typeOf(world, pass)?.access.valid_dates ?? [];
  return !days.length || days.includes(day);
}

/** How many meals they are expected to have on a day: none where their pass isn't for it. */
export const mealsAllowedOn = (world: World, pass: PassRow, day: string): number =>
  isForDay(world, pass, day) ? mealsPerDay(world, pass) : 0;

/** The meals of a day that were given and not taken back. */
export const mealsOn = (world: World, pass: PassRow, day: string) =>
  mealsGiven(world).all((meal) => meal.passId === pass.id && meal.day === day && !meal.undone);

/** How many they may still have on a day. Where their act has no limit, there is always one more. */
export function mealsLeftOn(world: World, pass: PassRow, day: string): { left: number; entitled: number } {
  const given = mealsOn(world, pass, day).length;
  const hasNoLimit = agreedMeals(world, pass) === null && isForDay(world, pass, day);
  const entitled = Math.max(mealsAllowedOn(world, pass, day), hasNoLimit ? given + 1 : 0);
  return { left: Math.max(0, entitled - given), entitled };
}

export const handOversOf = (world: World, pass: PassRow) => handOvers(world).all(({ passId }) => passId === pass.id);

/** What stands in the way of a hand-over, and what asks for a look first. */
export function blockersOf(world: World, pass: PassRow) {
  const type = typeOf(world, pass);
  if (/^(revoked|declined)$/.test(pass.status)) return [{ code: "not_issued" }];
  return [
    pass.status !== "issued" && (pass.approval?.status === "pending" ? "awaiting_approval" : "not_issued"),
    lacksInduction(world, pass.eventId, holderOf(pass)) && "induction_missing",
    type?.access.prints_photo && !pass.photo_url && "photo_missing",
  ].flatMap((code) => (code ? { code } : []));
}

export function dietaryOf(world: World, pass: PassRow) {
  const holder = holderOf(pass);
  const food = latestFoodNeedsOf(world, { ...holder, eventId: pass.eventId });
  const advance = advanceOfHolder(world, pass);
  return {
    needs: food?.needs ?? [],
    note: food?.note ?? null,
    party_note: (advance && partyFoodOf(world, advance)) || null,
    answered: !!food?.answered,
    version: foodNeedsOf(world, holder)?.version ?? 0,
  };
}

/** A pass as its desk sees it. */
export function showPassCard(world: World, event: EventRow, pass: PassRow) {
  const type = typeOf(world, pass);
  const collectedBy = handOversOf(world, pass).at(-1)?.collectedBy;
  return {
    id: Number(pass.id),
    person_name: pass.person_name,
    role: pass.role,
    group_name: passGroups(world).find(pass.group_id ?? "")?.name ?? null,
    organisation: pass.organisation,
    pass_type_name: type?.name ?? "",
    status: pass.status,
    version: pass.version,
    zones: (pass.zone_ids ?? type?.access.zone_ids ?? []).flatMap((id) => zones(world).find(id) ?? []),
    valid_dates: pass.valid_dates ?? type?.access.valid_dates ?? [],
    blockers: blockersOf(world, pass),
    handed_over: pass.handed_over_at ? { to_holder: !collectedBy, to_name: collectedBy ?? pass.person_name } : null,
    dietary: dietaryOf(world, pass),
    drinks_today: drinksToday(world, event, pass),
    meals_today: mealsLeftOn(world, pass, eventDayAt(world, event)),
    volunteer_id: pass.person_kind === "volunteer" ? pass.person_id : null,
    has_photo: !!pass.photo_url,
    photo_url: pass.photo_url,
  };
}
