import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { sendMessage } from "../auth/messages.ts";
import { editableEventOf } from "../events/events.ts";

const refuseField = (field: string, message: string) =>
  new Refusal(422, "Validation failed", { fields: { [field]: message } });

export function addMessageRoutes({ app, world }: Api): void {
  app.post("/api/events/:id/messages", async (c) => {
    const user = userOf(c, world);
    const event = editableEventOf(world, c.req.param("id"), user.id);
    const { audience, subject = "", body = "" } = await readAttributes<Record<string, string | undefined>>(c);
    if (!subject.trim() || !body.trim()) throw refuseField(subject.trim() ? "body" : "subject", "Required");
    sendMessage(world, { to: audience === "SendTest" ? user.email : `the guests of ${event.displayName}`, subject });
    return c.body(null, 204);
  });
}
