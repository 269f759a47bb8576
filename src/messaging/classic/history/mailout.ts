import { readRecord } from "@/kernel/api/loose-values";
import { field, flag, id, moment, parse, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import type { Origin } from "../../email-template-service";
import { relationshipOf } from "../origin";

const MailoutRecipient = record({
  billingFirstName: text,
  billingLastName: text,
  email: text,
  phone: text,
  read: flag,
  readAt: moment,
});
export type MailoutRecipient = Infer<typeof MailoutRecipient>;

/** A list in a JSON text; one that can't be read is empty. */
const recipients = field((value): unknown[] => {
  try {
    const read: unknown = typeof value === "string" ? JSON.parse(value) : value;
    return Array.isArray(read) ? read : [];
  } catch {
    return [];
  }
});

/** An e-mail or a text message that has gone out, or will. */
export const Mailout = record({
  id,
  subject: text,
  /** An e-mail's HTML. */
  body: text,
  /** What a text message says. */
  content: text,
  fullName: text,
  sentByFirstName: text,
  sentByLastName: text,
  recipients,
  sentDate: moment,
  /** On the clocks at the event's venue. */
  scheduleDate: moment,
});
export type Mailout = Infer<typeof Mailout>;

export const senderNameOf = (mailout: Mailout) => `${mailout.sentByFirstName} ${mailout.sentByLastName}`;

/** Read only when they are shown: a list of mail-outs holds thousands. */
export const recipientsOf = (mailout: Mailout): MailoutRecipient[] =>
  mailout.recipients.map((each) =>
    parse(MailoutRecipient, typeof each === "string" ? { email: each } : readRecord(each)),
  );

export const mailoutsQuery = (origin: Origin, list: "mailouts" | "scheduled_messages" | "sms_messages") =>
  listQuery({ path: relationshipOf(origin, list), of: Mailout, at: list });
