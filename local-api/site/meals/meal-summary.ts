// What was eaten, and what is expected, from the passes and the meals given against them.
import type { Api } from "../../api.ts";
import { advances, partyFoodOf, partySizeOf } from "../../artists/advances.ts";
import { artists } from "../../artists/artists.ts";
import { datesOf, eventDayAt, workDayOf } from "../../artists/programme.ts";
import { holderOf, mealsAllowedOn } from "../../desks/pass-card.ts";
import { nameRef } from "../../people/person-ref.ts";
import { groupByPerson } from "../../people/person.ts";
import { paged, pageOf } from "../../paging.ts";
import { passes, passGroups, type PassRow } from "../../people/passes.ts";
import { shifts } from "../../people/shifts.ts";
import { eventFor } from "../../rights.ts";
import { groupBy, sum } from "../../rows.ts";
import { offerRows } from "../../workspace/exports.ts";
import type { EventRow, World } from "../../world.ts";
import { mealsGiven, type MealGiven } from "../meals-given.ts";
import { eatersByMeal, needsAmong } from "./meal-times.ts";

/**
 * Stands in for the group id of passes without a group, both as a key in the summary and as the
 * group asked for in the list of given meals.
 */
const NO_GROUP = "none";
const groupOf = ({ group_id }: PassRow) => String(group_id ?? NO_GROUP);

const passOf = (world: World, { passId }: MealGiven) => passes(world).find(passId)!;
/**
 * A meal doesn't carry its event, so that is read from its pass. Undone meals count nowhere in the
 * summary or the list.
 */
const mealsAt = (world: World, eventId: string) =>
  mealsGiven(world).all((meal) => !meal.undone && passOf(world, meal).eventId === eventId);

function showMeal(world: World, meal: MealGiven) {
  const pass = passOf(world, meal);
  return {
    id: Number(meal.id),
    person_name: pass.person_name,
    group_name: passGroups(world).find(pass.group_id ?? "")?.name ?? null,
    at: meal.at,
    given_by: meal.by,
    override: !!meal.overrideReason,
    reason: meal.overrideReason,
  };
}

function summaryOf(world: World, event: EventRow, wanted?: string) {
  const meals = mealsAt(world, event.id);
  // Only issued passes raise what is expected. Meals already eaten count whatever has become of
  // their pass since.
  const holders = passes(world).all(({ eventId, status }) => eventId === event.id && status === "issued");
  const today = eventDayAt(world, event);
  // A shift counts for the working day it starts in, which can be the day before its calendar date
  // when it starts in the night.
  const shiftDays = shifts(world)
    .all(({ eventId, cancelled }) => eventId === event.id && !cancelled)
    .map(({ starts_at }) => workDayOf(world, event.id, starts_at));
  const eventDays = datesOf(world, event.id);
  // A day shows up if somebody ate, works or the event is on then. Days written as "YYYY-MM-DD"
  // sort correctly as text.
  const days = [...new Set([...meals.map(({ day }) => day), ...shiftDays, ...eventDays])].toSorted();
  // A day that isn't in the list is ignored. Then comes the first day from today on, then the last
  // one, then today itself: with the 1st and the 3rd listed, the 2nd opens the 3rd.
  const day = days.find((each) => each === wanted) ?? days.find((each) => each >= today) ?? days.at(-1) ?? today;
  const personOn = (pass: PassRow) => ({ ...holderOf(pass), eventId: event.id });
  // Below, pass holders are grouped together with the people on the rota, so that one person known
  // under two references falls into one group. A group with a pass holder in it is dropped whole,
  // or that person would be expected twice. The groups that remain are flattened again, which
  // keeps one entry for each meal.
  const passHolders = new Set(holders.map((pass) => nameRef(holderOf(pass))));
  const ofDay = meals.filter((meal) => meal.day === day);
  return {
    days: days.map((each) => {
      const given = meals.filter((meal) => meal.day === each);
      const entitled = holders.filter((pass) => mealsAllowedOn(world, pass, each) > 0);
      // Whoever works without a pass eats at the meals of their shift.
      const others = groupByPerson(world, [...holders.map(personOn), ...eatersByMeal(world, event.id, each).flat()])
        .filter((own) => !own.some((person) => passHolders.has(nameRef(person))))
        .flat();
      // For food needs each person counts once, while expected counts meals: somebody without a
      // pass at lunch and dinner adds 2 there and 1 here.
      const eaters = groupByPerson(world, [...entitled.map(personOn), ...others]).map(([person]) => person!);
      return {
        day: each,
        expected: sum(entitled, (pass) => mealsAllowedOn(world, pass, each)) + others.length,
        ...needsAmong(world, eaters),
        used: given.length,
        overrides: given.filter(({ overrideReason }) => overrideReason).length,
      };
    }),
    day,
    groups: [...groupBy(holders, groupOf)]
      .map(([key, own]) => ({
        key,
        label: passGroups(world).find(key)?.name ?? null,
        entitled: sum(own, (pass) => mealsAllowedOn(world, pass, day)),
        used: ofDay.filter((meal) => groupOf(passOf(world, meal)) === key).length,
      }))
      .filter(({ entitled, used }) => entitled || used),
    party_notes: advances(world)
      .all(({ eventId }) => eventId === event.id)
      .map((advance) => ({
        performer: artists(world).find(advance.talent_booking_id)?.display_name ?? "",
        note: partyFoodOf(world, advance),
        meals: partySizeOf(world, advance) || 1,
      }))
      .filter(({ note }) => note),
    extra_by: [
      ...groupBy(
        meals.filter(({ overrideReason }) => overrideReason),
        ({ by }) => by,
      ),
    ].map(([name, own]) => ({ name, meals: own.length })),
  };
}

export function addMealSummaryRoutes({ app, world }: Api): void {
  app.get("/api/event/:eventId/meals/summary", (c) =>
    c.json({ data: summaryOf(world, eventFor(c, "event.edit"), c.req.query("day")) }),
  );

  app.get("/api/event/:eventId/meals/given", (c) => {
    const { id } = eventFor(c, "event.edit");
    const { day, group } = c.req.query();
    // Without a day nothing matches, so the list is empty. Without a group every group matches.
    const found = mealsAt(world, id).filter(
      (meal) => meal.day === day && (!group || groupOf(passOf(world, meal)) === group),
    );
    // Turned round so that the last meals in the table come first. The names are looked up after
    // paging, for the rows of this page alone.
    const page = pageOf(found.toReversed(), c.req.query(), 25);
    return c.json(paged.meta({ ...page, rows: page.rows.map((meal) => showMeal(world, meal)) }));
  });

  offerRows("meal_redemptions", (own) =>
    mealsGiven(own)
      .all()
      .map((meal) => {
        const row = { eventId: passOf(own, meal).eventId, version: 1, created_at: meal.at, updated_at: meal.at };
        // The order matters: showMeal gives a numeric id, and the last entry puts the row's own id
        // back.
        return { ...row, ...showMeal(own, meal), id: meal.id };
      }),
  );
}
