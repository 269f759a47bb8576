// When the kitchen serves. Its counts follow the rota.
import { Refusal, readAttributes } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { eventDayAt, movesWithEvent, workDayOf } from "../../artists/programme.ts";
import { DAY } from "../../clock.ts";
import { latestFoodNeedsOf } from "../../people/food-needs.ts";
import type { PersonRef } from "../../people/person-ref.ts";
import { groupByPerson } from "../../people/person.ts";
import { isHeld, shiftPlaces } from "../../people/shift-places.ts";
import { isOff, shifts } from "../../people/shifts.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { seededDay } from "../../seed.ts";
import { fromApiTime, toApiDay } from "../../times.ts";
import { addCollection, enter, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";

const mealTimeFields = {
  /** On the event's own clock; a meal may end after midnight. */
  event_day: "",
  name: "",
  starts_time: "",
  ends_time: "",
};
/** The kitchen serves lunch on the first day of the build. */
export const mealTimes = workspaceTable(mealTimeFields, (world) => [
  {
    id: "1",
    eventId: "101",
    event_day: toApiDay(seededDay(world, "101", -2)),
    name: "Lunch",
    starts_time: "12:00",
    ends_time: "13:30",
  },
]);
type MealTime = typeof mealTimeFields;
// Only the day is moved, so lunch at 12:00 stays at 12:00 when the event gets another date.
movesWithEvent("meal_time", mealTimes, ({ event_day }, moved) => ({ event_day: moved(event_day) }));

/** A meal at two in the morning is served during the show of its day, not before it. */
function spanOf(world: World, eventId: string, { event_day, starts_time, ends_time }: MealTime) {
  // The same clock time, one calendar day later. A bare date is parsed as midnight UTC, so adding
  // a day gives exactly the next date.
  const inNight = `${toApiDay(Date.parse(event_day) + DAY)} ${starts_time}:00`;
  // With event_day 2027-07-03 and a start at 02:00, the moment tried is 02:00 on the 4th. If the
  // programme still counts that as the 3rd, the meal is served then, otherwise at 02:00 on the
  // 3rd.
  const isInNight = workDayOf(world, eventId, inNight) === event_day;
  const from = fromApiTime(isInNight ? inNight : `${event_day} ${starts_time}:00`);
  // The end is first put on the calendar day of the start and moved on by a day if it isn't later.
  // From 22:30 to 00:00 thus becomes an hour and a half across midnight.
  const until = fromApiTime(`${toApiDay(from)} ${ends_time}:00`);
  return { from, until: until <= from ? until + DAY : until };
}
/**
 * Spans that only touch don't overlap: whoever starts at 14:00 isn't at a lunch that ends at
 * 14:00.
 */
const overlaps = (one: { from: number; until: number }, other: typeof one) =>
  one.from < other.until && other.from < one.until;

/** Who is on a shift then, each of them once. */
function peopleAtMeal(world: World, eventId: string, time: MealTime) {
  const span = spanOf(world, eventId, time);
  const working = shifts(world).all(
    (shift) =>
      shift.eventId === eventId &&
      !isOff(world, shift) &&
      overlaps(span, { from: fromApiTime(shift.starts_at), until: fromApiTime(shift.ends_at) }),
  );
  // Only held places count. Somebody with two shifts during one meal has two places here, which
  // the grouping below brings back to one.
  const places = working.flatMap(({ id }) => shiftPlaces(world).with("shift_id", Number(id)).filter(isHeld));
  return groupByPerson(world, places).map(([place]) => place!);
}

/** Who eats at each meal of a day. */
export const eatersByMeal = (world: World, eventId: string, day: string) =>
  mealTimes(world)
    .all((time) => time.eventId === eventId && time.event_day === day)
    .map((time) => peopleAtMeal(world, eventId, time));

/** Food needs by their word, with how many people have each, what the others need, and how many haven't said. */
export function needsAmong(world: World, people: (PersonRef & { eventId: string })[]) {
  // One entry for each person, undefined where there is no answer, so that waiting can count those
  // too.
  const answers = people.map((person) => latestFoodNeedsOf(world, person));
  const needs: Record<string, number> = {};
  for (const need of answers.flatMap((answer) => answer?.needs ?? [])) needs[need] = (needs[need] ?? 0) + 1;
  // An empty array adds nothing when flattened, so people without "other", or with it but no note,
  // leave no blank entry.
  const other_needs = answers.flatMap((answer) => (answer?.needs.includes("other") && answer.note) || []);
  return { needs, other_needs, waiting: answers.filter((answer) => !answer?.answered).length };
}

function countsOf(world: World, eventId: string, time: MealTime) {
  const people = peopleAtMeal(world, eventId, time);
  return { people: people.length, ...needsAmong(world, people) };
}

/**
 * On the event's clock, like stored meal times. The late meal ends at midnight, which spanOf puts
 * on the next day.
 */
const USUAL = [
  ["Breakfast", "07:30", "09:30"],
  ["Lunch", "12:00", "14:00"],
  ["Dinner", "17:30", "19:30"],
  ["Late meal", "22:30", "00:00"],
] as const;

/** The usual meals at which somebody works, where the kitchen doesn't serve already. */
function suggestionsFor(world: World, eventId: string) {
  const known = mealTimes(world).all((time) => time.eventId === eventId);
  // Shifts that are off still bring in their day here, but peopleAtMeal passes them over, so a day
  // with no other shift ends with 0 people and drops out.
  const days = new Set(
    shifts(world)
      .all((shift) => shift.eventId === eventId)
      .map(({ starts_at }) => workDayOf(world, eventId, starts_at)),
  );
  // Serving already is judged by the hours and not by the name: a brunch from 11:00 to 12:30 takes
  // the usual lunch off the list.
  return [...days]
    .toSorted()
    .flatMap((event_day) =>
      USUAL.map(([name, starts_time, ends_time]) => ({ event_day, name, starts_time, ends_time })),
    )
    .filter((time) => !known.some((each) => overlaps(spanOf(world, eventId, each), spanOf(world, eventId, time))))
    .map((time) => ({ ...time, people: peopleAtMeal(world, eventId, time).length }))
    .filter(({ people }) => people > 0);
}

/** What the kitchen cooks for on a day: no names. */
export function kitchenCount(world: World, eventId: string, wanted?: string) {
  const times = mealTimes(world).all((time) => time.eventId === eventId);
  const days = [...new Set(times.map(({ event_day }) => event_day))].toSorted();
  const today = eventDayAt(world, world.events.find(eventId)!);
  // A day that was asked for is taken as it is, and has no meals if the kitchen doesn't serve
  // then. Otherwise it is the first day from today on, then the last, and null without any meal
  // times.
  const day = wanted ?? days.find((each) => each >= today) ?? days.at(-1) ?? null;
  // Sorted by the real start, as a meal at 02:00 in the night comes after dinner though its text
  // sorts first.
  const meals = times
    .filter(({ event_day }) => event_day === day)
    .toSorted((one, other) => spanOf(world, eventId, one).from - spanOf(world, eventId, other).from)
    .map(({ id, name, starts_time, ends_time, ...time }) => {
      const served = { name, starts_time, ends_time };
      return { id: Number(id), ...served, ...countsOf(world, eventId, { ...time, ...served }) };
    });
  return { days, day, meals };
}

export function addMealTimeRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/meal-times";

  app.get(`${path}/suggestions`, (c) => c.json({ data: suggestionsFor(world, eventFor(c, "event.workspace").id) }));

  app.post(`${path}/many`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<{ times?: MealTime[] }>(c);
    if (!sent.times?.length) throw new Refusal(422, "Choose a meal time", { code: "nothing_chosen" });
    // All the times are entered by one function, so one request key stands for the whole batch.
    // The fields are picked by name, and anything else that was sent is left behind.
    const add = () =>
      sent.times!.map(({ event_day, name, starts_time, ends_time }) =>
        enter(world, "meal_time", mealTimes, { eventId, event_day, name, starts_time, ends_time }, user),
      );
    return c.json({ data: { times: oncePerRequestKey(c, world, add, sent) } }, 201);
  });

  addCollection<WorkspaceRow & MealTime>(api, {
    path: "meal-times",
    kind: "meal_time",
    table: mealTimes,
    fields: mealTimeFields,
    // An end earlier than the start is fine, as it means the next day. An equal one is refused,
    // because spanOf would stretch it to 24 hours.
    check: ({ event_day, name, starts_time, ends_time }) => ({
      event_day: !event_day && "Required",
      name: !name.trim() && "Required",
      starts_time: !starts_time && "Required",
      ends_time: (!ends_time && "Required") || (ends_time === starts_time && "Must be after the start"),
    }),
    // Counted at each reading, so a change on the rota shows without touching the meal time.
    also: (_, { eventId, ...time }) => countsOf(world, eventId, time),
  });
}
