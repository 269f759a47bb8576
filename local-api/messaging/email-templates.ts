import type { Api } from "../api.ts";
import { eventFor } from "../rights.ts";
import { table } from "../table.ts";

export interface EmailTemplateRow {
  id: string;
  eventId: string;
  type: string;
  name: string;
  description: string;
  subject: string;
  body: string;
  enabled: number;
}

const SKETCHES = [
  ["Friends and family", "We've kept tickets for you", "<p>We'd love you to come. Your tickets are waiting.</p>"],
  ["Press", "Your press invitation", "<p>Join us on the night, and meet the artists afterwards.</p>"],
] as const;

export const emailTemplates = table<EmailTemplateRow>(() =>
  ["101", "105"].flatMap((eventId) =>
    SKETCHES.map(([name, subject, body], place) => {
      return { id: eventId + place, eventId, type: "messaging", name, description: "", subject, body, enabled: 1 };
    }),
  ),
);

export function addEmailTemplateRoutes({ app, world }: Api): void {
  app.get("/api/events/:id/relationships/email_templates", (c) => {
    const event = eventFor(c, "event.guests");
    return c.json({ data: { email_templates: emailTemplates(world).all(({ eventId }) => eventId === event.id) } });
  });
}
