/*
 * Creates a new event from an existing one, moving its other dates by as much as the start moves.
 * The event has to exist before its inventory is copied into it.
 */
import { readAttributes } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { readApiTime } from "../event-rules.ts";
import { createEvent, editableEventOf, eventResource } from "../events.ts";
import { toApiTime } from "../seed.ts";
import { copyInventory } from "../tickets/copy.ts";

interface DuplicateInput {
  displayName?: string;
  startDate?: string;
  endDate?: string;
  copy?: Record<string, boolean>;
}

/**
 * Reads the clock time as if it were UTC, so differences don't depend on the server's time zone.
 * Missing or unreadable text gives NaN.
 */
const timeOf = (text: string | undefined) => Date.parse(`${readApiTime(text)?.replace(" ", "T")}Z`);

export function addDuplicateRoutes({ app, world }: Api): void {
  app.post("/api/events/:id/duplicate", async (c) => {
    const user = userOf(c, world);
    const source = editableEventOf(world, c.req.param("id"), user.id);
    const { displayName, startDate, endDate, copy = {} } = await readAttributes<DuplicateInput>(c);
    // If the start moves from 1 May 20:00 to 8 May 20:00, the shift is seven days, and check-in at
    // 19:00 on 1 May becomes 19:00 on 8 May. NaN falls back to no shift.
    const shift = timeOf(startDate) - timeOf(source.startDate) || 0;
    const moved = (date: string | undefined) => date && toApiTime(new Date(timeOf(date) + shift));

    // Later fields override the cloned ones, so their order matters. Sales that ended with the
    // source end with the copy too, even if its length differs.
    const event = createEvent(world, user, {
      ...structuredClone(source),
      owner: source.ownerId,
      displayName,
      startDate,
      endDate,
      slug: "",
      shortName: "",
      salesStartDate: moved(source.salesStartDate),
      salesEndDate: source.salesEndDate === source.endDate ? endDate : moved(source.salesEndDate),
      checkInStart: moved(source.checkInStart),
      checkInEnd: moved(source.checkInEnd),
      postponedStart: "",
      postponedEnd: "",
      postponedUntil: "",
      supersededByEventId: null,
    });
    if (copy.team) event.team = { ...source.team };
    copyInventory(world, source, event);
    return c.json({ data: eventResource(world, event, user.id) }, 201);
  });
}
