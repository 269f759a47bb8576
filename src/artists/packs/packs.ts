import { isAtWork } from "@/kernel/api/at-work";
import { numberOr, textOr } from "@/kernel/api/fallback-fields";
import { id, list, moment, number, optional, record, text, whereSent, type Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { PACK_AUDIENCES, PART_KINDS } from "./pack-rules";

export const PackPart = record({
  /** One of `PART_KINDS`. */
  kind: textOr(PART_KINDS[1]),
  title: text,
  body: text,
  documentId: optional(id),
  /** Of a day sheet: "theirs", "department" or "stage". */
  sheetScope: text,
  scopeId: optional(id),
  /** Null for every day. */
  dayDate: optional(text),
});
export type PackPart = Infer<typeof PackPart>;

const SendCounts = record({
  waiting: number,
  sending: number,
  sent: number,
  uncertain: number,
  failed: number,
  skipped: number,
});

const SendSummary = record({
  id,
  packId: id,
  /** "email", or "link" for one that was made to be shared another way. */
  kind: textOr("email"),
  /** "not_started", "sending" or "finished". */
  status: text,
  recipientCount: number,
  counts: SendCounts,
  createdAt: moment,
  finishedAt: moment,
});
export type SendSummary = Infer<typeof SendSummary>;

const PackLink = record({
  id,
  packId: id,
  sendId: id,
  /** "active", "expired" or "stopped". */
  state: text,
  expiresAt: moment,
  /** Null until somebody has opened it. */
  ...whereSent({ openedAt: optional(text) }),
  stopReason: text,
});
export type PackLink = Infer<typeof PackLink>;

const PackRecipient = record({
  ref: id,
  name: text,
  email: optional(text),
  status: textOr("waiting"),
  /** Why they didn't get it. */
  reason: optional(text),
  link: optional(PackLink),
});
export type PackRecipient = Infer<typeof PackRecipient>;

export const PackSend = record({ ...SendSummary.fields, recipients: list(PackRecipient) });
export type PackSend = Infer<typeof PackSend>;

export const DocumentPack = record({
  id,
  name: text,
  audience: textOr(PACK_AUDIENCES[3]),
  linkDays: numberOr(30),
  intro: text,
  items: list(PackPart),
  itemCount: number,
  peopleWithLink: number,
  sends: list(SendSummary),
  version: number,
});
export type DocumentPack = Infer<typeof DocumentPack>;

/** Somebody whom a pack can go to, with their last working link. */
const PackPerson = record({ ref: id, name: text, email: optional(text), link: optional(PackLink) });
export type PackPerson = Infer<typeof PackPerson>;

/** The only answer that tells a link's address; a repeated one doesn't. */
export const PackLinkMade = record({ url: optional(text), link: PackLink });
export type PackLinkMade = Infer<typeof PackLinkMade>;

export const packsPath = (eventId: string): string => `event/${eventId}/document-packs`;
export const packSendsPath = (eventId: string): string => `event/${eventId}/document-pack-sends`;

const meta = { follows: ["document_pack", "document_pack_send"] };

export const packsQuery = (eventId: string) => ({
  ...listQuery({ path: packsPath(eventId), of: DocumentPack }),
  meta,
});
export const packQuery = (eventId: string, packId: string) => ({
  ...recordQuery({ path: `${packsPath(eventId)}/${encodeURIComponent(packId)}`, of: DocumentPack }),
  meta,
});
export const packPeopleQuery = (eventId: string, packId: string) => ({
  ...listQuery({ path: `${packsPath(eventId)}/${encodeURIComponent(packId)}/people`, of: PackPerson }),
  meta: { follows: [...meta.follows, "talent_booking", "sales_vendor", "organisation", "crew", "volunteer"] },
});
export const packSendQuery = (eventId: string, sendId: string) =>
  recordQuery({ path: `${packSendsPath(eventId)}/${sendId}`, of: PackSend });

/** An unknown word tells less than who is still waiting. */
export const isSending = ({ status, counts }: Pick<SendSummary, "status" | "counts">): boolean =>
  status === "sending" ||
  isAtWork(status) ||
  (!["not_started", "finished"].includes(status) && counts.waiting + counts.sending > 0);

/** How many may not have the pack. */
export const missedCount = ({ counts }: Pick<SendSummary, "counts">): number => counts.failed + counts.uncertain;

export function sendStateOf(send: Pick<SendSummary, "status" | "counts">) {
  if (send.status === "not_started") return "not_started";
  if (isSending(send)) return "sending";
  return missedCount(send) > 0 ? "needsALook" : "finished";
}
