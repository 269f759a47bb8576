// What teams pay for the meals of their people.
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { sendMessage } from "../../outside/messages.ts";
import { organisations } from "../../people/organisations.ts";
import { passes, passGroups } from "../../people/passes.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { toDecimal } from "../../sales/figures.ts";
import { addCollection, enter, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { mealsGiven } from "../meals-given.ts";

/**
 * The meal count, price and currency are copied in when a charge is raised, so meals given later
 * or a new currency of the event leave an existing charge as it is.
 */
const chargeFields = {
  organisation_id: 0,
  meals: 0,
  price_cents: 0,
  currency: "GBP",
  /** "raised", "failed" or "sent". */
  status: "raised",
};
const mealCharges = workspaceTable(chargeFields, () => []);
type ChargeRow = WorkspaceRow & typeof chargeFields;

/**
 * A meal knows only its pass, so the way to the team leads from the pass to its group and from the
 * group to the organisation. A pass that is gone or has no group is looked up as 0. Meals that are
 * undone or carry a chargeId are left out.
 */
function unchargedOf(world: World, organisationId: string) {
  const groupIds = passGroups(world)
    .all(({ organisation_id }) => organisation_id === Number(organisationId))
    .map(({ id }) => Number(id));
  return mealsGiven(world).all(
    ({ passId, undone, chargeId }) =>
      !undone && !chargeId && groupIds.includes(passes(world).find(passId)?.group_id ?? 0),
  );
}

/** A team without an email address can't be charged. */
const outcomeFor = (world: World, { organisation_id }: Pick<ChargeRow, "organisation_id">) =>
  organisations(world).find(organisation_id)?.contact_email ? "raised" : "failed";

/**
 * The teams route shows what could be charged, and the post turns those same meals into one
 * charge. The collection lists and reads charges, and its two actions change nothing but their
 * status.
 */
export function addMealChargeRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/meal-charges";

  app.get(`${path}/teams`, (c) => {
    const { id } = eventFor(c, "event.edit");
    const teams = organisations(world).all(({ eventId }) => eventId === id);
    const data = teams.map(({ id: teamId, name }) => ({
      id: Number(teamId),
      name,
      meals: unchargedOf(world, teamId).length,
    }));
    // Teams with nothing left to charge are dropped, as a count of 0 is falsy.
    return c.json({ data: data.filter(({ meals }) => meals) });
  });

  app.post(path, async (c) => {
    const event = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<{ organisation_id?: number; price_cents?: number }>(c);
    const { organisation_id = 0, price_cents = 0 } = sent;
    // This runs without a pause between counting the meals and marking them, so no other request
    // can count the same meals in between.
    function raise() {
      // An unknown team has no eventId to compare, so it gets the same answer as a team of another
      // event.
      if (organisations(world).find(organisation_id)?.eventId !== event.id)
        throw new Refusal(404, "This team doesn't exist any more");
      // Written as a negation so that NaN is refused too, besides zero, negative and missing
      // prices.
      if (!(price_cents > 0)) throw new Refusal(422, "Enter a price", { fields: { price_cents: "Enter a price" } });
      const meals = unchargedOf(world, String(organisation_id));
      if (!meals.length) throw new Refusal(409, "All their meals are charged", { code: "nothing_to_charge" });
      const values = { organisation_id, price_cents, meals: meals.length, eventId: event.id };
      // A charge that fails is entered all the same and takes its meals with it. It is then
      // retried as a charge, not raised again.
      const status = outcomeFor(world, values);
      const currency = event.currency?.currency ?? "GBP";
      const charge = enter(world, "meal_charge", mealCharges, { ...values, currency, status }, user);
      // The mark is what keeps unchargedOf from counting these meals for the next charge.
      for (const meal of meals) meal.chargeId = charge.id;
      return charge;
    }
    const { id, status } = oncePerRequestKey(c, world, raise, sent);
    return c.json({ data: { id: Number(id), status } }, 201);
  });

  const { addAction } = addCollection<ChargeRow>(api, {
    path: "meal-charges",
    kind: "meal_charge",
    table: mealCharges,
    only: ["list", "read"],
    readers: "event.edit",
    // The total is worked out at each reading and not stored: 12 meals at 850 cents make 10200.
    also: (_, { organisation_id, meals, price_cents }) => ({
      team_name: organisations(world).find(organisation_id)?.name ?? "",
      total_cents: meals * price_cents,
    }),
  });
  // The address is looked up anew, so a failed charge becomes "raised" once the team has one.
  addAction("retry", (charge) => ({ status: outcomeFor(world, charge) }));
  addAction("send", (charge) => {
    const team = organisations(world).find(charge.organisation_id);
    // The address may have been removed since the charge was raised, so the status alone isn't
    // enough.
    if (charge.status === "failed" || !team?.contact_email)
      throw new Refusal(409, "This charge didn't go through", { code: "charge_failed" });
    const total = `${toDecimal(charge.meals * charge.price_cents, charge.currency)} ${charge.currency}`;
    sendMessage(world, { to: team.contact_email, subject: "Your people's meals", text: `${charge.meals}: ${total}` });
    return { status: "sent" };
  });
}
