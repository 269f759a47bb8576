/*
 * Defines how support threads and their messages are read from the API, along with their paths and
 * query. The list and detail records share one set of fields, and messages are reshaped once here,
 * so the views work with role, isInbound and messages instead of the names that are sent. Helpers
 * then choose which messages a reader sees and what to call the contact.
 */
import { field, flag, id, list, moment, number, oneOf, optional, parse, record, text } from "@/kernel/api/record";
import type { Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";

export const SUPPORT_CHANNELS = [
  "brand_support",
  "email",
  "concierge_widget",
  "web_form",
  "sms",
  "instagram_dm",
  "facebook_messenger",
  "other",
] as const;
export type SupportChannel = (typeof SUPPORT_CHANNELS)[number];

/** These are answered from the social inbox. */
export const isSocialChannel = (channel: string): boolean => ["instagram_dm", "facebook_messenger"].includes(channel);

/**
 * The first value given to oneOf is what an unlisted one falls back to, so the order matters: an
 * unknown channel reads as "other".
 */
export const SupportThread = record({
  id,
  status: oneOf("open", "pending", "resolved", "reopened"),
  channel: oneOf("other", ...SUPPORT_CHANNELS),
  priority: oneOf("normal", "high", "urgent"),
  assignedTo: oneOf("brand", "ksr_support"),
  subject: text,
  reason: text,
  summary: text,
  lastActivityAt: moment,
  contactName: text,
  contactEmail: text,
  contactPhone: text,
});
export type SupportThread = Infer<typeof SupportThread>;

const SentMessage = record({
  id: number,
  authorRole: oneOf("visitor", "brand_staff", "ksr_support"),
  authorLabel: text,
  content: text,
  visibility: oneOf("public", "private"),
  audience: oneOf("both", "ksr_only"),
  createdAt: optional(text),
  externalFromEmail: optional(text),
  isInboundEmail: flag,
});

export const SupportMessage = field((value) => {
  // A message is inbound if a visitor wrote it or if it came in by email. One with the role
  // "brand_staff" and isInboundEmail set therefore still counts as inbound.
  const { authorRole: role, isInboundEmail, ...rest } = parse(SentMessage, value);
  return { ...rest, role, isInbound: role === "visitor" || isInboundEmail };
});
export type SupportMessage = Infer<typeof SupportMessage>;

const SentDetail = record({
  ...SupportThread.fields,
  openedAt: moment,
  /** The contact's mailbox sent automatic replies, so it gets no more emails. */
  notificationsPaused: flag,
  notes: list(SupportMessage),
  audit: list(record({ id: text, action: text, actorLabel: text, createdAt: moment })),
});

export const SupportThreadDetail = field((value) => {
  // Sent as notes, used as messages, because the list holds public replies as well as private
  // notes.
  const { notes: messages, ...rest } = parse(SentDetail, value);
  return { ...rest, messages };
});
export type SupportThreadDetail = Infer<typeof SupportThreadDetail>;

export const supportThreadsPath = (brandId: string): string => `brand/${brandId}/support/threads`;
/**
 * The thread id is encoded so that a slash in it can't add a path step: "a/b" becomes "a%2Fb".
 */
export const supportThreadPath = (brandId: string, threadId: string): string =>
  `${supportThreadsPath(brandId)}/${encodeURIComponent(threadId)}`;

export const supportThreadQuery = (brandId: string, threadId: string) =>
  recordQuery({ path: supportThreadPath(brandId, threadId), of: SupportThreadDetail });

/** Some notes are for the platform's staff alone. */
export const messagesFor = ({ messages }: SupportThreadDetail, isKsStaff: boolean): SupportMessage[] =>
  messages.filter(({ audience }) => isKsStaff || audience !== "ksr_only");

/**
 * Blank values are passed over, so a name of spaces yields to the email address. The result is ""
 * when all three are blank, and callers need their own wording for that.
 */
export const contactNameOf = ({ contactName, contactEmail, contactPhone }: SupportThread): string =>
  contactName.trim() || contactEmail.trim() || contactPhone.trim();
