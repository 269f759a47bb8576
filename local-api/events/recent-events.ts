/*
 * Remembers which events a user has looked at, and in which section, and lists them with the
 * latest first. The order of the rows is the only record of time: there is no date on a view.
 */
import { readAttributes } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { eventFor, may } from "../rights.ts";
import { table } from "../table.ts";
import { eventsPage } from "./events.ts";

interface ViewRow {
  id: string;
  userId: string;
  eventId: string;
  section?: string;
}

/**
 * The id joins user and event, so a second view of an event replaces the first.
 */
const view = (userId: string, eventId: string, section?: string): ViewRow => ({
  id: `${userId}/${eventId}`,
  userId,
  eventId,
  section,
});

const views = table<ViewRow>(() => [
  view("1", "105", "details"),
  view("1", "103", "tickets"),
  view("1", "102", "details"),
  view("1", "101", "tickets"),
]);

export function addRecentEventRoutes({ app, world }: Api): void {
  app.get("/api/me/recent-events", (c) => {
    const user = userOf(c, world);
    const recent = views(world)
      .all(({ userId }) => userId === user.id)
      .toReversed()
      .flatMap(({ eventId, section }) => {
        const event = world.events.find(eventId);
        // Events that are gone, or that the user may no longer view, are left out on reading;
        // their rows stay.
        return event && may(world, user, "event.view", eventId) ? [{ ...event, lastSection: section }] : [];
      });
    return c.json(eventsPage(c, recent));
  });

  app.post("/api/me/recent-events/:id/view", async (c) => {
    const { id } = userOf(c, world);
    const { section } = await readAttributes<{ section?: string }>(c);
    const latest = view(id, eventFor(c, "event.view").id, section);
    // Removing before adding moves the view to the end, which the reversed list shows first.
    views(world).remove(latest.id);
    return c.json({ data: views(world).add(latest) });
  });
}
