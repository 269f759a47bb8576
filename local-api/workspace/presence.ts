/*
 * Keeps track of who has an event's workspace open and which record they are at. A page posts
 * again and again; each post renews the person's row through `stay` and starts a timer that
 * removes the row unless a newer post has come. The others are told when somebody arrives, leaves
 * or moves to another record, but not about a mere renewal.
 */
import { readAttributes } from "../answers.ts";
import type { Api } from "../api.ts";
import { SECOND } from "../clock.ts";
import { nameOf } from "../names.ts";
import { eventFor, userFor } from "../rights.ts";
import { table } from "../table.ts";
import type { UserRow, World } from "../world.ts";
import { tellWorkspace } from "./changes.ts";

interface Focus {
  entity_kind: string;
  entity_id: number;
  /** "editing", or else only looking at it. */
  mode: string;
}

/**
 * One row per person and event, so two tabs of the same person share it. `seenAt` is in
 * milliseconds and goes out in whole seconds.
 */
const viewers = table<{ id: string; eventId: string; user: UserRow; seenAt: number; focus: Focus | null }>();

const viewersOf = (world: World, eventId: string) =>
  viewers(world)
    .all((row) => row.eventId === eventId)
    .map(({ user, seenAt, focus }) => ({
      id: Number(user.id),
      name: nameOf(user),
      last_seen: Math.floor(seenAt / SECOND),
      focus,
    }));

const tellViewers = (world: World, eventId: string) =>
  tellWorkspace(world, eventId, "em_presence.changed", () => ({ viewers: viewersOf(world, eventId) }));

/**
 * Tells the others only if there was a row to remove, so leaving twice makes no second message.
 */
export function leave(world: World, eventId: string, user: UserRow): void {
  if (viewers(world).remove(`${eventId}/${user.id}`)) tellViewers(world, eventId);
}

/** Somebody has the event's workspace open, and may be at one of its records. Their page says so again and again. */
export function stay(
  world: World,
  eventId: string,
  user: UserRow,
  focus: Focus | null,
  forMs: number = 45 * SECOND,
): void {
  const id = `${eventId}/${user.id}`;
  const seenAt = +world.now();
  // Must be read before `add` stores the new row under the same id, or an arrival couldn't be told
  // from a renewal.
  const known = viewers(world).find(id);
  viewers(world).add({ id, eventId, user, seenAt, focus });
  // Each request brings a new focus object, so the content is compared as JSON; comparing the
  // objects themselves would send a message on every post.
  if (!known || JSON.stringify(known.focus) !== JSON.stringify(focus)) tellViewers(world, eventId);
  // Earlier timers aren't cancelled; they find a newer `seenAt` and do nothing. With posts at 0
  // and 30 seconds, the timer at 45 leaves the row alone and the one at 75 removes it.
  world.clock.after(forMs, () => {
    if (viewers(world).find(id)?.seenAt === seenAt) leave(world, eventId, user);
  });
}

export function addPresenceRoutes({ app, world }: Api): void {
  app.post("/api/event/:eventId/intelligence/presence", async (c) => {
    const event = eventFor(c, "event.workspace");
    const user = userFor(c, "signedIn");
    const { focus } = await readAttributes<{ focus?: Focus | null }>(c);
    stay(world, event.id, user, focus ?? null);
    return c.json({ data: { viewers: viewersOf(world, event.id), self_id: Number(user.id) } });
  });
}
