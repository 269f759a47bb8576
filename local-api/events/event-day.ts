// What a postponement changes about an event's dates: it keeps its old ones until a new day is known.
import { isDayUnknown } from "../tickets/inventory.ts";
import type { EventRow, World } from "../world.ts";
import { endOf } from "./event-rules.ts";

/** A postponed event isn't over because its old day has passed. */
export const hasEnded = (world: World, event: EventRow, at = +world.now()): boolean =>
  endOf(event) <= at && !isDayUnknown(event);

/** When it begins, as far as buyers may know. */
export const announcedStartOf = (event: EventRow): string | undefined =>
  isDayUnknown(event) ? undefined : event.startDate;
