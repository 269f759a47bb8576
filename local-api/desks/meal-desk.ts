// What the meal desks do beside giving a meal to one person, and what the kitchen sees.
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { eventDayAt } from "../artists/programme.ts";
import { passes, passGroups, type PassRow } from "../people/passes.ts";
import { onceFor } from "../request-keys.ts";
import { kitchenCount } from "../site/meals/meal-times.ts";
import { mealsGiven } from "../site/meals-given.ts";
import { toIso } from "../times.ts";
import { addDeskRoute, type Desk } from "./desks.ts";
import { drinksGiven, drinksOn, drinksToday } from "./drinks.ts";
import { dietaryOf, mealsLeftOn, passFor, showPassCard } from "./pass-card.ts";

/**
 * Lists the teams that can still eat, gives meals to many of a team at once, gives or takes back
 * drinks, and answers the kitchen's count. Whoever posts goes through onceFor with a key made of
 * the desk user and the request key, and the rules are checked inside that call. What a person may
 * have isn't kept here: it is worked out afresh from the pass and the meals or drinks recorded for
 * the event's day.
 */
export function addMealDesk(api: Api): void {
  const { world } = api;

  const canEat = ({ event }: Desk, pass: PassRow): boolean =>
    pass.status === "issued" && mealsLeftOn(world, pass, eventDayAt(world, event)).left > 0;
  // Groups carry their id as text, passes carry it as a number, hence the conversion.
  const peopleOf = (groupId: string) => passes(world).all(({ group_id }) => group_id === Number(groupId));

  addDeskRoute(api, ["GET", "meal-teams"], ["meal_point"], (desk) =>
    passGroups(world)
      .all(({ eventId }) => eventId === desk.event.id)
      .map(({ id, name }) => {
        const people = peopleOf(id).filter((pass) => canEat(desk, pass));
        return {
          id: Number(id),
          name,
          can_eat: people.length,
          people: people.map((pass) => ({
            pass_id: Number(pass.id),
            person_name: pass.person_name,
            dietary: dietaryOf(world, pass),
          })),
        };
      }),
  );

  addDeskRoute(api, ["POST", "meal-teams/:id/collect"], ["meal_point"], async (desk, c) => {
    const sent = await readAttributes<{ pass_ids?: number[]; collected_by_name?: string; request_key?: string }>(c);
    const group = passGroups(world).find(c.req.param("id"));
    // An unknown id leaves group undefined, so it fails this test just as another event's team
    // does.
    if (group?.eventId !== desk.event.id) throw new Refusal(404, "This team doesn't exist any more");
    const name = sent.collected_by_name?.trim();
    if (!name) throw new Refusal(422, "Who is collecting?", { code: "collector_required" });
    function collect() {
      // Passes from outside the team drop out here and are reported neither as given nor as
      // skipped. Without pass_ids nobody is chosen.
      const chosen = peopleOf(group!.id).filter(({ id }) => sent.pass_ids?.map(String).includes(id));
      // Asked again at the moment of collecting, as the list the desk saw may be older than the
      // last meal given. With three chosen and one of them out of meals, given is 2 and skipped
      // holds one id.
      const eating = chosen.filter((pass) => canEat(desk, pass));
      const at = toIso(world.now());
      const meal = { day: eventDayAt(world, desk.event), at, by: desk.who.name, overrideReason: null };
      for (const { id: passId } of eating) mealsGiven(world).create({ ...meal, passId });
      return {
        given: eating.length,
        skipped: chosen.filter((pass) => !eating.includes(pass)).map(({ id }) => ({ pass_id: Number(id) })),
        collection: { team: { name: group!.name }, collected_by_name: name },
      };
    }
    return onceFor(world, `${desk.who.id} collect ${sent.request_key}`, collect, sent);
  });

  addDeskRoute(api, ["POST", "passes/:passId/drinks"], ["meal_point"], async (desk, c) => {
    const sent = await readAttributes<{ undo?: boolean; override_reason?: string; request_key?: string }>(c);
    const pass = passFor(world, desk.event, { pass_id: c.req.param("passId") });
    const day = eventDayAt(world, desk.event);
    function act() {
      if (sent.undo) {
        // Taking back needs no supervisor and removes the record altogether, while a meal taken
        // back at the pass desk stays with a mark.
        const last = drinksOn(world, pass, day).at(-1);
        if (!last) throw new Refusal(409, "There is no drink to take back", { code: "nothing_to_undo" });
        return void drinksGiven(world).remove(last.id);
      }
      const overrideReason = sent.override_reason?.trim() || null;
      const drinks = drinksToday(world, desk.event, pass);
      // Both a missing allowance and a used-up one need a supervisor with a reason. The right
      // comes first, so other staff aren't asked for a reason that wouldn't help them.
      if (!drinks || drinks.left === 0) {
        if (!desk.canOverride) throw new Refusal(403, "That needs a supervisor", { code: "override_not_allowed" });
        if (!overrideReason) throw new Refusal(409, "They have had today's drinks", { code: "no_drinks_left" });
      }
      drinksGiven(world).create({ passId: pass.id, day, by: desk.who.name, overrideReason });
    }
    onceFor(world, `${desk.who.id} drink ${sent.request_key}`, act, sent);
    // Built after the action and outside onceFor, so a repeated request also gets the present
    // count.
    return showPassCard(world, desk.event, pass);
  });

  addDeskRoute(api, ["GET", "kitchen"], ["kitchen"], ({ event }, c) =>
    kitchenCount(world, event.id, c.req.query("day")),
  );
}
