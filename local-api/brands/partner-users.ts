/*
 * Lists customers together with their roles on the partner's platform and replaces those roles,
 * both for staff. Roles live in a table of their own under the customer's id. The two are joined
 * by toUser at each answer, so a change of roles leaves the customer's row untouched.
 */
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { paged, pageOf, searchIn } from "../paging.ts";
import { userFor } from "../rights.ts";
import { customers } from "../sales/customers.ts";
import type { CustomerRow } from "../sales/records.ts";
import { table } from "../table.ts";

/** The roles that customers hold on the partner's platform, by the customer's id. */
const partnerRoles = table<{ id: string; roles: string[]; username?: string; shortBio?: string }>(() => [
  { id: "500010", roles: ["curator"], username: "nightowl", shortBio: "Books jazz nights in small rooms." },
  { id: "500011", roles: ["curator"], username: "frontrow" },
]);

export function addPartnerUserRoutes({ app, world }: Api): void {
  function toUser({ id, firstName, lastName, email, place }: CustomerRow) {
    // A customer without a row in partnerRoles gets an empty list of roles.
    const { roles = [], username, shortBio } = partnerRoles(world).find(id) ?? {};
    const region = place && { city: place.city, state: place.region, country: place.country };
    return { id, firstName, lastName, email, username, region, image: null, shortBio, vlRoles: roles };
  }

  app.get("/api/customers", (c) => {
    userFor(c, "staff");
    const query = c.req.query();
    const all = customers(world).all().map(toUser);
    // Filtering comes after toUser, since the roles aren't on the customer's own row.
    const holders = all.filter(({ vlRoles }) => !query.vl_role || vlRoles.includes(query.vl_role));
    const found = searchIn(holders, query, (user) => [user.firstName, user.lastName, user.email, user.username]);
    return c.json(paged.meta(pageOf(found, query)));
  });

  app.patch("/api/customers/:id", async (c) => {
    userFor(c, "staff");
    const customer = customers(world).find(c.req.param("id"));
    if (!customer) throw new Refusal(404, "This user doesn't exist");
    const { vlRoles } = await readAttributes(c);
    if (!Array.isArray(vlRoles)) throw new Refusal(422, "The roles must be a list");
    // The sent list replaces the old one whole: ["editor"] ends a curator's role. The spread keeps
    // username and shortBio, and adds nothing if there was no row.
    partnerRoles(world).add({ ...partnerRoles(world).find(customer.id), id: customer.id, roles: vlRoles.map(String) });
    return c.json({ data: toUser(customer) });
  });
}
