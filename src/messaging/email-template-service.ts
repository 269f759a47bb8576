import { useQuery } from "@tanstack/react-query";
import { useEffect } from "react";
import { readRecord, readText } from "@/kernel/api/loose-values";
import { id, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";

export const EmailTemplate = record({ id, name: text, description: text, subject: text, body: text });
export type EmailTemplate = Infer<typeof EmailTemplate>;

/** A tab that has created a template posts `{ eventId }` here. */
export const TEMPLATES_CHANNEL = "emailTemplates";

/** An event's classic e-mail templates, with those that are created in another tab meanwhile. */
export function useEventEmailTemplatesQuery(eventId: string) {
  const path = `events/${eventId}/relationships/email_templates`;
  const query = useQuery(listQuery({ path, of: EmailTemplate, at: "email_templates" }));
  const { refetch } = query;
  useEffect(() => {
    const channel = new BroadcastChannel(TEMPLATES_CHANNEL);
    channel.addEventListener("message", ({ data }) => {
      if (readText(readRecord(data).eventId) === eventId) void refetch();
    });
    return () => channel.close();
  }, [eventId, refetch]);
  return query;
}
