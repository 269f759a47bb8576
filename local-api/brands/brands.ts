import type { Context } from "hono";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { pageOf } from "../table.ts";
import { eventOf } from "../events/events.ts";
import { slugOf } from "../seed.ts";
import type { BrandRow, UserRow, World } from "../world.ts";

export function toBrand({ team, ...brand }: BrandRow, userId: string) {
  const role = team[userId];
  return { ...brand, isOwner: role === "owner", isAdmin: role === "admin", isMarketing: role === "marketing" };
}

export const managesBrand = (brand: BrandRow, user: UserRow): boolean =>
  user.ksStaff || ["owner", "admin"].includes(brand.team[user.id] ?? "");

/** A brand whose team the user belongs to; the platform's staff reach every brand. */
export function brandOf(world: World, id: string | undefined, user: UserRow): BrandRow {
  const brand = world.brands.find(id);
  if (!brand) throw new Refusal(404, "This brand doesn't exist");
  if (!brand.team[user.id] && !user.ksStaff) throw new Refusal(403, "You have no access to this brand");
  return brand;
}

export function addBrandRoutes({ app, world }: Api): void {
  const answer = (c: Context, brand: BrandRow) => c.json({ data: toBrand(brand, userOf(c, world).id) });

  app.get("/api/brands", (c) => {
    const user = userOf(c, world);
    const search = c.req.query("search_query")?.toLowerCase() ?? "";
    const found = world.brands.all(
      (brand) => (user.ksStaff || !!brand.team[user.id]) && brand.displayName.toLowerCase().includes(search),
    );
    const { rows, ...pagination } = pageOf(found, { limit: String(found.length), ...c.req.query() });
    return c.json({ data: rows.map((brand) => toBrand(brand, user.id)), pagination });
  });

  app.get("/api/organizations/associated", (c) => {
    const { id } = userOf(c, world);
    const roles = c.req.queries("roles[]") ?? [];
    return c.json({
      brands_ids: world.brands.all(({ team }) => roles.includes(team[id] ?? "")).map((each) => each.id),
    });
  });

  app.get("/api/brands/:id", (c) => answer(c, brandOf(world, c.req.param("id"), userOf(c, world))));

  app.get("/api/events/:id/brand", (c) => {
    const brand = world.brands.find(eventOf(world, c.req.param("id"), userOf(c, world).id).ownerId);
    if (!brand) throw new Refusal(404, "This brand doesn't exist");
    return answer(c, brand);
  });

  app.post("/api/brands", async (c) => {
    const user = userOf(c, world);
    const { displayName = "", ...values } = await readAttributes<Partial<BrandRow>>(c);
    if (!displayName.trim()) throw new Refusal(422, "Validation failed", { fields: { displayName: "Required" } });
    const defaults = { slug: slugOf(displayName), country: "uk", currency: "GBP", imageURL: null };
    return answer(c, world.brands.create({ ...defaults, ...values, displayName, team: { [user.id]: "owner" } }));
  });

  app.patch("/api/brands/:id", async (c) => {
    const user = userOf(c, world);
    const brand = brandOf(world, c.req.param("id"), user);
    if (!managesBrand(brand, user)) throw new Refusal(403, "Your role can't change this brand");
    const values = await readAttributes<Partial<BrandRow>>(c);
    return answer(c, world.brands.change(brand.id, { ...values, id: brand.id, team: brand.team }));
  });
}
