/*
 * Lists, shows, creates and changes tours. Creating and changing both go through `tourValues`,
 * which merges, checks and picks the fields before anything is stored. A tour keeps the ids of its
 * events, while requests and answers carry them as `events`, a list of objects with an id.
 */
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields, toResource } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, may, tourFor } from "../rights.ts";
import { joinTeam, roleOn } from "../teams.ts";
import type { TourRow } from "../world.ts";

type TourInput = Partial<TourRow> & { events?: { id: string | number }[] };

/** The values that a request gives a tour. An event joins it only by the hand of somebody who runs that event. */
function tourValues(c: Context, input: TourInput, before?: TourRow) {
  // Later values win, so a field that the request leaves out keeps its old value.
  const { displayName = "", slug = "", description, bannerURL, backgroundURL, events } = { ...before, ...input };
  // Leaves out the tour being changed, or it would clash with its own slug. For a new tour
  // `before` is undefined and all tours count.
  const others = c.var.world.tours.all((tour) => tour !== before);
  refuseFields({
    displayName: !displayName.trim() && "Required",
    slug: /^[\w-]+$/.test(slug)
      ? others.some((tour) => tour.slug.toLowerCase() === slug.toLowerCase()) && "Another tour has this web address"
      : "Use letters, numbers, underscores and hyphens",
  });
  // 101 and "101" become one entry. Leaving out `events` keeps the present ones, while an empty
  // list removes them all.
  const eventIds = events ? [...new Set(events.map(({ id }) => String(id)))] : (before?.eventIds ?? []);
  // Only events that are new to the tour are checked, so an editor can save a tour containing
  // events that somebody else runs.
  for (const id of eventIds) if (!before?.eventIds.includes(id)) eventFor(c, "event.manage", id);
  // Named fields only: an id or owner in the request doesn't get into the tour.
  return { displayName, slug, description, bannerURL, backgroundURL, eventIds };
}

export function addTourRoutes({ app, world }: Api): void {
  function tourResource(c: Context, { eventIds, ...tour }: TourRow) {
    // Ids of events that no longer exist are skipped in the answer but stay in the row.
    const events = eventIds.filter((id) => world.events.find(id)).map((id) => ({ id }));
    const shown = { ...tour, events, published: true, role: roleOn(world, userOf(c, world).id, "tour", tour.id) };
    return toResource("tour", shown);
  }

  app.get("/api/tours", (c) => {
    const user = userOf(c, world);
    const tours = world.tours.all(({ id }) => may(world, user, "tour.view", id));
    return c.json({ data: tours.map((tour) => tourResource(c, tour)) });
  });

  app.get("/api/tour/:id", (c) => c.json({ data: tourResource(c, tourFor(c, "tour.view")) }));

  app.post("/api/tour", async (c) => {
    const user = userOf(c, world);
    // Any one of the three is enough: a verified identity, the `createTour` role or `ksStaff`.
    if (user.verifyInfo?.status !== "verified" && !user.clientRoles?.createTour && !user.ksStaff)
      throw new Refusal(403, "Verify your identity before you create a tour.", { code: "identity_unverified" });
    const input = await readAttributes<TourInput>(c);
    const tour = oncePerRequestKey(c, world, () => world.tours.create({ ...tourValues(c, input), ownerId: "" }));
    // Comes before `tourResource`, which reads the user's role on the tour for the answer.
    joinTeam(world, user.id, "tour", tour.id, "owner");
    return c.json({ data: tourResource(c, tour) }, 201);
  });

  app.put("/api/tour/:id", async (c) => {
    const tour = tourFor(c, "tour.manage");
    // `tourValues` throws before `Object.assign` runs, so a refused request leaves the tour
    // untouched.
    Object.assign(tour, tourValues(c, await readAttributes<TourInput>(c), tour));
    return c.json({ data: tourResource(c, tour) });
  });
}
