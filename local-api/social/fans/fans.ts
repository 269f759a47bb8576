/*
 * Lists a brand's fans, suggests which ticket buyers they may be, and links a fan to a customer or
 * undoes it. Suggestions aren't stored: the matcher derives them from the brand's orders on each
 * request, and only for fans recorded in `compared`. A match run adds the brand's fans to that
 * table after a delay on the world's clock. Once a fan has a customer, the matcher suggests nobody
 * more.
 */
import { userOf, type AddRoutes } from "../../api.ts";
import { readAttributes, Refusal } from "../../answers.ts";
import { SECOND } from "../../clock.ts";
import { nameOf } from "../../names.ts";
import { paged, pageOf, searchIn } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor } from "../../rights.ts";
import { groupBy } from "../../rows.ts";
import { customers } from "../../sales/customers.ts";
import { ordersOfBrand } from "../../sales/ledger.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { customerOfFan, fans, FAN_NUMBERS, ordersOfFan, seesCustomers, showFan, type FanRow } from "../network/fans.ts";
import { bump } from "../network/revisions.ts";

/** The fans that the last sweep has compared with the customers. */
const compared = table(() =>
  FAN_NUMBERS.filter((_, place) => place % 6 === 1).map((number) => ({ id: String(number) })),
);

/** The buyers who may be a fan, by their address and by their name. */
function matcherFor(world: World, brandId: string) {
  // Serves twice: its keys are the buyers, each once, and the length of a group is that buyer's
  // number of orders.
  const counts = groupBy(ordersOfBrand(world, brandId), ({ customerId }) => customerId);
  // The empty list drops ids for which there is no customer record.
  const buyers = [...counts.keys()].flatMap((id) => customers(world).find(id) ?? []);
  // Several buyers can share a key: ann@ at two different mail hosts both stand under "ann". The
  // username has to match it exactly, including upper and lower case.
  const byMailbox = groupBy(buyers, ({ email }) => email.split("@")[0]);
  const byName = groupBy(buyers, nameOf);
  return (fan: FanRow) => {
    // Linked fans and those that no sweep has reached yet get no suggestions.
    if (fan.customer_id !== null || !compared(world).find(fan.id)) return [];
    const sameMailbox = byMailbox.get(fan.username) ?? [];
    // A buyer who matches by address and by name is suggested once, with the stronger 0.9 and not
    // again with 0.6.
    const sameName = (byName.get(fan.name ?? "") ?? []).filter((one) => !sameMailbox.includes(one));
    const suggest = (reason: string, confidence: number) => (customer: { id: string }) => {
      // There is a group for every buyer here, because the buyers were looked up from the keys of
      // `counts`.
      const ticket_order_count = counts.get(customer.id)!.length;
      return { customer_id: Number(customer.id), reason, confidence, ticket_order_count, is_ticket_buyer: true };
    };
    return [...sameMailbox.map(suggest("email_local_part", 0.9)), ...sameName.map(suggest("name_similarity", 0.6))];
  };
}

function showCustomer(world: World, fan: FanRow) {
  const person = customerOfFan(world, fan);
  const order_count = ordersOfFan(world, fan).length;
  // The empty object lets the fields be taken apart when nobody is linked; `customer` is then
  // null.
  const { firstName: first_name, lastName: last_name, email } = person ?? {};
  const customer = person && { id: Number(person.id), first_name, last_name, email, order_count };
  return { customer: customer ?? null, ticket_order_count: order_count };
}

export const addFans: AddRoutes = ({ app, world }) => {
  app.get("/api/brand/:brandId/social/fans", (c) => {
    const [brand, query] = [brandFor(c, "brand.social.fans"), c.req.query()];
    // Without customers there is nobody to link the fans to.
    const user = userOf(c, world);
    const isNamed = seesCustomers(world, user, brand.id);
    // A role without customers gets a matcher that finds nothing, so has_suggestions=1 gives it an
    // empty list. The matcher is made once per request, so the orders are grouped once and not per
    // fan.
    const matchesOf = isNamed ? matcherFor(world, brand.id) : () => [];
    const found = searchIn(
      fans(world).all(({ brandId }) => brandId === brand.id),
      query,
      ({ name, username }) => [name, username],
    )
      .filter((fan) => query.linked !== "1" || (isNamed && fan.customer_id !== null))
      .filter((fan) => query.has_suggestions !== "1" || matchesOf(fan).length > 0)
      .toSorted((a, b) => b.last_active_at.localeCompare(a.last_active_at));
    const page = pageOf(found, query, 25);
    // Runs for the rows of one page only, after filtering and sorting.
    const show = (fan: FanRow) => ({
      ...showFan(world, fan, user),
      ...(isNamed && { ...showCustomer(world, fan), suggestions: matchesOf(fan) }),
    });
    return c.json(paged.items({ ...page, rows: page.rows.map(show) }));
  });

  app.post("/api/brand/:brandId/social/fans/match-run", (c) => {
    const brand = brandFor(c, "brand.customers");
    const start = () =>
      world.clock.after(20 * SECOND, () => {
        // The fans are read when the 20 seconds are over, so those who arrive in the meantime are
        // included.
        for (const { id } of fans(world).all(({ brandId }) => brandId === brand.id)) compared(world).add({ id });
        bump(world, brand.id, "fan_matches");
      });
    oncePerRequestKey(c, world, () => ({ data: start() }));
    // The sweep is still to come at this point, hence 202 and no body.
    return c.body(null, 202);
  });

  app.on(["POST", "DELETE"], "/api/brand/:brandId/social/users/:id/link-customer", async (c) => {
    const brand = brandFor(c, "brand.customers");
    const fan = fans(world).find(c.req.param("id"));
    // A fan of another brand is answered just like an unknown id.
    if (fan?.brandId !== brand.id) throw new Refusal(404, "This fan is gone");
    const { customer_id } = await readAttributes<{ customer_id?: number }>(c);
    const customer = customers(world).find(customer_id);
    if (c.req.method === "POST" && !customer) throw new Refusal(422, "This isn't one of the brand's customers");
    fan.customer_id = customer ? Number(customer.id) : null;
    bump(world, brand.id, "fans");
    // The row has been changed by now, so the answer is built from the new link.
    return c.json({ data: { ...showFan(world, fan, userOf(c, world)), ...showCustomer(world, fan) } });
  });
};
