/*
 * Takes a message about an event from somebody who may edit it, and sends either a test or one
 * message to the guests.
 */
import { readAttributes, refuseFields } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { sendMessage } from "../outside/messages.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";

export function addMessageRoutes({ app, world }: Api): void {
  app.post("/api/events/:id/messages", async (c) => {
    const user = userOf(c, world);
    const event = eventFor(c, "event.edit");
    const { audience, subject = "", body = "" } = await readAttributes<Record<string, string | undefined>>(c);
    refuseFields({ subject: !subject.trim() && "Required", body: !body.trim() && "Required" });
    // A test goes to the sender's own address. Any other audience yields a single message
    // addressed to the guests as a group, not one for each guest.
    const to = audience === "SendTest" ? user.email : `the guests of ${event.displayName}`;
    oncePerRequestKey(c, world, () => sendMessage(world, { to, subject }));
    return c.body(null, 204);
  });
}
