import { blankDocument, createBlock, type EmailDesignDocument } from "../../design-document";
import type { CampaignAudience, MessagingTemplate, Purpose } from "../messaging-records";

export const CATEGORIES = [
  "announcement",
  "reminder",
  "thank_you",
  "on_sale",
  "last_chance",
  "newsletter",
  "update",
  "other",
];
export const GIFT_KIND = "gift_certificates";

/** Nothing where its kind leaves that open. */
export function purposeOfTemplate({ category }: MessagingTemplate): Purpose | undefined {
  if (["reminder", "update", "thank_you"].includes(category)) return "service";
  return ["announcement", "on_sale", "last_chance", "newsletter"].includes(category) ? "marketing" : undefined;
}

/** The groups that no message has at first, unless a template brings them. */
export const OWN_GROUPS = ["event_checked_in", "brand_fans_not_attending"];

/** Whom a template is for, where its kind says so: tickets aren't offered to those who have theirs. */
export function groupOfTemplate(template: MessagingTemplate, eventId: string): string | undefined {
  const { category, channel } = template;
  if (category === "thank_you") return "event_checked_in";
  if (purposeOfTemplate(template) === "service") return "event_all";
  // The event may still be to be chosen.
  const isAboutEvent = !!eventId || /\{(event|venue)_/.test(JSON.stringify(contentOfTemplate(template)));
  if (!isAboutEvent || (category !== "on_sale" && category !== "last_chance")) return undefined;
  return channel === "sms" ? "brand_sms_subscribers" : "brand_fans_not_attending";
}

const CATEGORIES_BY_GROUP: Record<string, string | undefined> = {
  "service event_all": "update",
  "service event_ticket_types": "update",
  "service event_checked_in": "thank_you",
  "marketing brand_fans_not_attending": "on_sale",
};

/** What a message is as a template, so that the next ones go to the same kind of people. */
export const categoryOfMessage = ({ purpose, audience }: { purpose: Purpose; audience: CampaignAudience }): string =>
  CATEGORIES_BY_GROUP[`${purpose} ${audience.type}`] ?? (purpose === "marketing" ? "newsletter" : "other");

/** The plain editor's HTML as one block. */
export const asBlocks = (html: string): EmailDesignDocument =>
  html ? { blocks: [{ ...createBlock("text", {}, { html }), id: "text" }], settings: {} } : blankDocument("content");

/** Whether a template would take the place of something. */
export const isWritten = (
  message: Pick<MessagingTemplate, "channel" | "subject" | "preheader" | "body" | "smsBody" | "designDocument">,
): boolean =>
  message.channel === "sms"
    ? !!message.smsBody.trim()
    : [message.subject, message.preheader, message.designDocument ? "" : message.body].some((text) => text.trim()) ||
      !!message.designDocument?.blocks.length;

export function contentOfTemplate({ channel, subject, preheader, body, smsBody, designDocument }: MessagingTemplate) {
  if (channel === "sms") return { smsBody };
  if (body && !designDocument) return { subject, preheader, body, designDocument };
  return { subject, preheader, designDocument: designDocument ?? blankDocument("content") };
}
