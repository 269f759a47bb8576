import { toResource } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { may, tourFor } from "../rights.ts";

export function addTourRoutes({ app, world }: Api): void {
  app.get("/api/tours", (c) => {
    const user = userOf(c, world);
    const tours = world.tours.all(({ id }) => may(world, user, "tour.view", id));
    return c.json({ data: tours.map((tour) => toResource("tour", tour)) });
  });

  app.get("/api/tour/:id", (c) => c.json({ data: toResource("tour", tourFor(c, "tour.view")) }));
}
