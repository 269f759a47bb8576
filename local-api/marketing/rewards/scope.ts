/*
 * Settles whom a reward belongs to and on which clock its dates are read. `ownerFor` turns a
 * request's path into an `Owned` with a single id, going through the rights helpers. The other
 * functions take such an owner to match rows, find its events or convert times.
 */
import type { Context } from "hono";
import { clockAt, momentAt } from "../../events/event-rules.ts";
import { brandFor, eventFor } from "../../rights.ts";
import { fromApiTime } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";

/** Rewards belong to one event or to a whole brand. */
export interface Owned {
  eventId?: string;
  brandId?: string;
}

export const SCOPES = [
  { path: "events/:eventId/rewards", may: "event.manage" },
  { path: "brands/:brandId/rewards", may: "brand.manage" },
] as const;

export const ownerFor = (c: Context): Owned =>
  c.req.param("eventId") ? { eventId: eventFor(c, "event.manage").id } : { brandId: brandFor(c, "brand.manage").id };

export const ownerOf = ({ eventId, brandId }: Owned): Owned => (eventId ? { eventId } : { brandId });

/**
 * Both ids are compared, so the one that isn't used has to be undefined on both sides; a row with
 * null there wouldn't match.
 */
export const isOf = (owner: Owned) => (row: Owned) => row.eventId === owner.eventId && row.brandId === owner.brandId;

export const eventsOf = (world: World, { eventId, brandId }: Owned): EventRow[] =>
  world.events.all(({ id, ownerId }) => id === eventId || ownerId === brandId);

/** An event's dates are written on its own clock, a brand's in UTC. */
export function timeOf(world: World, { eventId }: Owned, stamp: string): number {
  const event = world.events.find(eventId);
  return event ? +momentAt(event, stamp) : fromApiTime(stamp);
}

export function localStampOf(world: World, { eventId }: Owned, at: number): string | null {
  const event = world.events.find(eventId);
  return event ? clockAt(event, new Date(at)) : null;
}
