import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { paged, pageOf, searchIn } from "../paging.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { brandFor, eventFor, may } from "../rights.ts";
import { slugOf } from "../seed.ts";
import { joinTeam, roleOn } from "../teams.ts";
import type { BrandRow, UserRow, World } from "../world.ts";

// prettier-ignore
const BANK_FIELDS = new Set([
  "accountName", "accountNumber", "accountType", "bankName", "bsb", "clabe", "fullAddress", "ifscNumber",
  "institutionNumber", "ird", "nzbn", "routingNumber", "sortCode", "swiftCode", "transitNumber", "xenditEmail",
]);

/** What a brand's own people may set; its features and its connections are the platform's. */
// prettier-ignore
const SETTINGS = new Set([
  ...BANK_FIELDS, "displayName", "slug", "imageURL", "website", "currency", "email", "internalSupportEmail",
  "externalSupportEmail", "legalEntity", "legalFirstName", "legalLastName", "addressLine1", "addressLine2", "city",
  "state", "zip", "country", "payout_mode", "flagForceAcceptInvitationByEmailHolder",
]);

export function toBrand(world: World, brand: BrandRow, user: UserRow) {
  const role = roleOn(world, user.id, "brand", brand.id);
  const seesBank = may(world, user, "brand.banking", brand.id);
  const shown = Object.fromEntries(Object.entries(brand).filter(([name]) => seesBank || !BANK_FIELDS.has(name)));
  return { ...shown, isOwner: role === "owner", isAdmin: role === "admin", isMarketing: role === "marketing" };
}

export function createBrand(world: World, owner: UserRow, values: Omit<BrandRow, "id">): BrandRow {
  const brand = world.brands.create(values);
  joinTeam(world, owner.id, "brand", brand.id, "owner");
  return brand;
}

/** The settings that a request carries, over the name that the brand has so far. */
async function readSettings(c: Context, name = "") {
  const sent = Object.entries(await readAttributes(c)).filter(([field]) => SETTINGS.has(field));
  const settings = { displayName: name, ...Object.fromEntries(sent) };
  refuseFields({ displayName: !settings.displayName?.trim() && "Required" });
  return settings;
}

export function addBrandRoutes({ app, world }: Api): void {
  const answer = (c: Context, brand: BrandRow) => c.json({ data: toBrand(world, brand, userOf(c, world)) });

  app.get("/api/brands", (c) => {
    const user = userOf(c, world);
    const mine = world.brands.all(({ id }) => may(world, user, "brand.view", id));
    const found = searchIn(mine, c.req.query(), ({ displayName }) => [displayName]);
    const shown = found.map((brand) => toBrand(world, brand, user));
    return c.json(paged.offset(pageOf(shown, c.req.query(), shown.length)));
  });

  app.get("/api/organizations/associated", (c) => {
    const user = userOf(c, world);
    const roles = c.req.queries("roles[]") ?? [];
    const brands = world.brands.all(({ id }) => roles.includes(roleOn(world, user.id, "brand", id) ?? ""));
    return c.json({ brands_ids: brands.map(({ id }) => id) });
  });

  app.get("/api/brands/:id", (c) => answer(c, brandFor(c, "brand.view")));

  app.get("/api/events/:id/brand", (c) => {
    const brand = world.brands.find(eventFor(c, "event.view").ownerId);
    if (!brand) throw new Refusal(404, "This brand doesn't exist");
    return answer(c, brand);
  });

  app.post("/api/brands", async (c) => {
    const user = userOf(c, world);
    const settings = await readSettings(c);
    const values = { slug: slugOf(settings.displayName), country: "uk", currency: "GBP", imageURL: null, ...settings };
    const brand = oncePerRequestKey(c, world, () => createBrand(world, user, values));
    return answer(c, brand);
  });

  app.patch("/api/brands/:id", async (c) => {
    const { id, displayName } = brandFor(c, "brand.manage");
    return answer(c, world.brands.change(id, await readSettings(c, displayName)));
  });
}
