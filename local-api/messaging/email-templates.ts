import { newToken } from "../auth/one-time.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";

export const BLANK_TEMPLATE = {
  type: "messaging",
  channel: "email" as "email" | "sms",
  name: "",
  description: "",
  subject: "",
  body: "",
  enabled: 1,
  designDocument: null as object | null,
  version: 1,
};

/** One store for the hub's templates and those of the previous pages. */
export type EmailTemplateRow = typeof BLANK_TEMPLATE & {
  id: string;
  brandId: string;
  /** Null for one of the whole brand. */
  eventId: string | null;
  /** Set while the body is a whole e-mail out of a ZIP archive: the secret in its preview's address. */
  previewKey?: string;
};

const SKETCHES = [
  ["Friends and family", "We've kept tickets for you", "<p>We'd love you to come. Your tickets are waiting.</p>"],
  ["Press", "Your press invitation", "<p>Join us on the night, and meet the artists afterwards.</p>"],
] as const;

export const emailTemplates = table<EmailTemplateRow>(() =>
  Object.entries({ 101: "10", 105: "11" }).flatMap(([eventId, brandId]) =>
    SKETCHES.map(([name, subject, body], place) => {
      return { ...BLANK_TEMPLATE, id: eventId + place, brandId, eventId, name, subject, body };
    }),
  ),
);

/** Answers the new templates' ids by the old ones. */
export function copyEmailTemplates(world: World, sourceId: string, eventId: string): Map<string | null, string> {
  const copied = emailTemplates(world).all((row) => row.eventId === sourceId);
  return new Map(
    copied.map((row) => {
      const previewKey = row.previewKey && newToken();
      return [row.id, emailTemplates(world).create({ ...structuredClone(row), eventId, previewKey, version: 1 }).id];
    }),
  );
}
