/*
 * Answers with the listed tasks, across the events that a brand owns, on which the signed-in
 * person is an assignee or a watcher.
 */
import type { Api } from "../../api.ts";
import { brandFor, userFor } from "../../rights.ts";
import { showRecord } from "../changes.ts";
import { isOnList, tasks } from "../tasks.ts";

/** What a person has to do, or follows, at all events of a brand. */
export function addMyTaskRoutes({ app, world }: Api): void {
  app.get("/api/brand/:brandId/intelligence/tasks/my", (c) => {
    const brand = brandFor(c, "brand.view");
    const user = userFor(c, "signedIn");
    // A task knows its event but not its brand, so the brand's event ids are gathered first.
    const ofBrand = new Set(world.events.all(({ ownerId }) => ownerId === brand.id).map(({ id }) => id));
    const mine = tasks(world).all(
      (task) =>
        ofBrand.has(task.eventId) &&
        isOnList(task) &&
        [...task.assignees, ...task.watchers].some(({ customer_id }) => customer_id === Number(user.id)),
    );
    return c.json({ data: mine.map((task) => ({ ...showRecord(world, user, task), brand_id: Number(brand.id) })) });
  });
}
