import type { Context } from "hono";
import type { NetworkPixel } from "../../src/marketing/pixels/network-pixels.ts";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { brandOf, managesBrand } from "../brands/brands.ts";
import { table } from "../table.ts";

const pixels = table<NetworkPixel & { brandId: string }>();

export function addPixelRoutes({ app, world }: Api): void {
  function managedBrand(c: Context) {
    const user = userOf(c, world);
    const brand = brandOf(world, c.req.param("id"), user);
    if (!managesBrand(brand, user)) throw new Refusal(403, "Your role can't change this brand");
    return brand;
  }

  app.get("/api/brands/:id/pixels", (c) => {
    const { id } = managedBrand(c);
    return c.json({ pixels: pixels(world).all(({ brandId }) => brandId === id) });
  });

  app.post("/api/brands/:id/pixels", async (c) => {
    const { id: brandId } = managedBrand(c);
    const { platform = "", pixel_id: pixelId = "" } = await readAttributes<Record<string, string | undefined>>(c);
    if (
      pixels(world).all((one) => one.brandId === brandId && one.platform === platform && one.pixelId === pixelId).length
    )
      throw new Refusal(422, "This pixel is already set up for this brand.");
    return c.json({ data: pixels(world).create({ brandId, platform, pixelId }) }, 201);
  });

  app.delete("/api/brands/:id/pixels/:pixelId", (c) => {
    const { id } = managedBrand(c);
    if (pixels(world).find(c.req.param("pixelId"))?.brandId === id) pixels(world).remove(c.req.param("pixelId"));
    return c.body(null, 204);
  });
}
