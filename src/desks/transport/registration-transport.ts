import { textOr } from "@/kernel/api/fallback-fields";
import { conflictCopyOf } from "@/kernel/api/failures";
import { flag, id, list, moment, number, oneOf, optional, parse, readAnswer, record } from "@/kernel/api/record";
import { text, type Infer } from "@/kernel/api/record";
import { Organiser } from "@/portals/OrganiserMark";
import { deskClient, type DeskDoor } from "./desk-door";

export const RegistrationCard = record({
  ticketId: id,
  /** Tells apart the guests of one ticket. */
  ref: optional(text),
  /** Null for a guest without a name. */
  personName: optional(text),
  ticketTypeName: text,
  /** "not_checked_in", "checked_in", "pending" or "refused". */
  state: text,
  /** Any of "check_in", "print" and "reprint". */
  allowedActions: list(text),
  badgesPrinted: number,
});
export type RegistrationCard = Infer<typeof RegistrationCard>;

const RegistrationFound = record({ cards: list(RegistrationCard), capped: flag, foundBy: text });
export type RegistrationFound = Infer<typeof RegistrationFound>;

export const CheckInResult = record({
  outcome: oneOf("refused", "checked_in", "already_checked_in"),
  card: RegistrationCard,
  refusal: text,
  checkedInAt: moment,
  checkedInBy: optional(text),
});
export type CheckInResult = Infer<typeof CheckInResult>;

export const RegistrationBadge = record({
  personName: optional(text),
  printNumber: number,
  size: textOr("a6"),
  organiser: optional(Organiser),
  eventName: text,
  ticketTypeName: text,
  /** To the checkout question that the badge shows. */
  answer: text,
  /** What its QR code says. */
  code: text,
});
export type RegistrationBadge = Infer<typeof RegistrationBadge>;
export const PrintedBadge = record({ badge: RegistrationBadge, print: record({ printNumber: number }) });

export const BadgePrintRecord = record({
  kind: text,
  printNumber: number,
  at: moment,
  byName: optional(text),
  channel: text,
  reason: optional(text),
});
export type BadgePrintRecord = Infer<typeof BadgePrintRecord>;

/** The earlier prints that come with the refusal of another one. */
export const printsOf = (failure: unknown): BadgePrintRecord[] =>
  parse(record({ prints: list(BadgePrintRecord) }), conflictCopyOf(failure)).prints;

const bodyOf = ({ ticketId, ref }: RegistrationCard) => ({ ticket_id: ticketId, ...(ref && { ref }) });

/** What the registration desk can do, whichever door it stands behind. */
export function registrationTransport(door: DeskDoor) {
  const client = deskClient(door);
  return {
    /** At least two characters of a name, an email address or an order, or a ticket's code. */
    async find(search: string) {
      return readAnswer(RegistrationFound, await client.get("registration", { params: { search } }));
    },
    async checkIn(card: RegistrationCard, body: { request_key: string }) {
      return readAnswer(CheckInResult, await client.post("registration/check-in", { ...bodyOf(card), ...body }));
    },
    /** Another badge for the same person needs a reason. */
    async print(card: RegistrationCard, body: { request_key: string; reason?: string }) {
      return readAnswer(PrintedBadge, await client.post("registration/print", { ...bodyOf(card), ...body }));
    },
  };
}
export type RegistrationTransport = ReturnType<typeof registrationTransport>;
