import type { Context } from "hono";
import { userOf } from "../../api.ts";
import { roleOn } from "../../teams.ts";
import type { BrandRow } from "../../world.ts";
import { bankRefusal } from "../wire.ts";

/** Of those who may see a brand's bank, its admins have no part in opening it. The platform's staff help the owner. */
export function ownedBy(c: Context, brand: BrandRow): BrandRow {
  const { world } = c.var;
  if (roleOn(world, userOf(c, world).id, "brand", brand.id) === "admin")
    throw bankRefusal(403, "OWNER_REQUIRED", "Only an owner of the brand can do this");
  return brand;
}
