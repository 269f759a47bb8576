/*
 * Imports a performance by its code as a new event of the brand in the path, for staff or users
 * with the import flag. A code can be taken in once, whichever brand it went to.
 */
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { table } from "../table.ts";
import { toApiDay } from "../times.ts";
import { createEvent, eventResource } from "./events.ts";

const imported = table<{ id: string }>();

/** The outside ticketing system knows every code here: each is an evening a month from now. */
export function addPlxImportRoutes({ app, world }: Api): void {
  app.post("/api/v1/plx/brand/:id/performances", async (c) => {
    const user = userOf(c, world);
    if (!user.ksStaff && !user.clientRoles?.flagCanImportPlxEvents) throw new Refusal(403, "You can't import from PLX");
    const { performanceCode: code = "" } = await readAttributes<{ performanceCode?: string }>(c);
    // A missing code becomes "" and fails the pattern, which needs at least one character.
    const problem = imported(world).find(code)
      ? "This performance is imported already"
      : !/^[\w-]+$/.test(code) && "PLX has no such performance";
    refuseFields({ performanceCode: problem });

    const day = toApiDay(world.now().getTime() + 30 * DAY);
    const dates = { startDate: `${day} 19:30:00`, endDate: `${day} 22:00:00` };
    const event = createEvent(world, user, { owner: c.req.param("id"), displayName: `Performance ${code}`, ...dates });
    // Recorded only after the event exists, so a code whose creation threw can be tried again.
    imported(world).add({ id: code });
    return c.json({ data: eventResource(world, Object.assign(event, { isPlxEvent: true }), user) }, 201);
  });
}
