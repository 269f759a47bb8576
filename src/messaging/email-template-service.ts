import { useQuery } from "@tanstack/react-query";
import { useEffect } from "react";
import { readRecord, readText } from "@/kernel/api/loose-values";
import { field, id, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";

export const EmailTemplate = record({
  id,
  type: text,
  name: text,
  description: text,
  subject: text,
  /** Empty where the content came from a ZIP archive: `previewUrl` serves it then. */
  body: text,
  previewUrl: text,
  enabled: field((value) => !!Number(value)),
  designDocument: field((value) => value ?? undefined),
});
export type EmailTemplate = Infer<typeof EmailTemplate>;

/** The brand or event whose templates and e-mails these are. */
export interface Origin {
  type: "brand" | "events";
  id: string;
}

export const emailTemplatesPath = ({ type, id }: Origin) =>
  type === "brand" ? `brand/${id}/email_templates` : `events/${id}/relationships/email_templates`;

export const emailTemplatesQuery = (origin: Origin) =>
  listQuery({ path: emailTemplatesPath(origin), of: EmailTemplate, at: "email_templates", mayBeLeftOut: true });

/** A tab that has created a template posts `{ eventId }` here. */
export const TEMPLATES_CHANNEL = "emailTemplates";

/** An event's classic e-mail templates, with those that are created in another tab meanwhile. */
export function useEventEmailTemplatesQuery(eventId: string) {
  const query = useQuery(emailTemplatesQuery({ type: "events", id: eventId }));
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
