// Talks and workshops that ticket holders pick a place in.
import { Refusal } from "../answers.ts";
import { seededHour } from "../events/event-rules.ts";
import { isGood } from "../sales/figures.ts";
import { findItem, findOrder } from "../sales/ledger.ts";
import type { Item } from "../sales/records.ts";
import { scanTicket } from "../sales/writes.ts";
import { toApiTime } from "../times.ts";
import { amend, enter, noNumber, noText, workspaceTable } from "../workspace/collection.ts";
import type { World } from "../world.ts";

export const sessionFields = {
  title: "",
  /** "talk", "workshop", "panel" or "other". */
  kind: "talk",
  /** "draft", "open", "finished" or "cancelled". */
  status: "draft",
  /** Moments, unlike the programme's times. */
  starts_at: noText,
  ends_at: noText,
  capacity: noNumber,
  room: noText,
  track: noText,
  /** The item of the programme that it was made from. */
  programming_item_id: noNumber,
};

export const sessions = workspaceTable(sessionFields, (world) => {
  const at = (hour: number) => toApiTime(seededHour(world, "101", hour));
  const session = { eventId: "101", kind: "workshop", room: "Balcony Bar" };
  return [
    {
      ...session,
      id: "1",
      title: "Songwriting in an hour",
      status: "open",
      starts_at: at(16),
      ends_at: at(17),
      capacity: 30,
    },
    { ...session, id: "2", title: "Mixing for small rooms", starts_at: at(17), ends_at: at(18), capacity: 12 },
  ];
});

/** A ticket holder's place in a session. */
const sessionPickFields = {
  session_id: 0,
  /** The sold ticket. */
  ticket_id: "",
  /** "picked", "attended" or "cancelled". */
  status: "picked",
  /** When they were let in at the door. */
  attended_at: noText,
};

export const sessionPicks = workspaceTable(sessionPickFields, () => []);
type Pick = ReturnType<ReturnType<typeof sessionPicks>["all"]>[number];
export type SessionRow = ReturnType<ReturnType<typeof sessions>["all"]>[number];

/** The places that are taken; a ticket that isn't paid, or not valid any more, holds none. */
export const picksOf = (world: World, { id }: { id: string }): Pick[] =>
  sessionPicks(world).all(({ session_id, status, ticket_id }) => {
    const ticket = session_id === Number(id) && status !== "cancelled" && findItem(world, ticket_id);
    return !!ticket && isGood(ticket);
  });

const isFull = (world: World, session: SessionRow): boolean =>
  session.capacity !== null && picksOf(world, session).length >= session.capacity;

/** The event's ticket that has this code. */
function ticketAt(world: World, eventId: string, code = ""): Item | undefined {
  const ticket = findItem(world, code.trim());
  return ticket && findOrder(world, ticket.orderId)?.eventId === eventId ? ticket : undefined;
}

/** Gives a ticket holder a place, whoever asks for it. */
export function pickSession(world: World, session: SessionRow, code: string): Pick {
  const refuse = (code: string, message: string) => new Refusal(409, message, { code });
  const ticket = ticketAt(world, session.eventId, code);
  if (!ticket || !isGood(ticket)) throw refuse("not_found", "No valid ticket for this event has that code");
  if (session.status !== "open") throw refuse("not_open", "This session isn't open for picking");
  if (picksOf(world, session).some(({ ticket_id }) => ticket_id === ticket.id))
    throw refuse("already_picked", "They have a place in this session already");
  if (isFull(world, session)) throw refuse("full", "This session is full");
  const values = { ...sessionPickFields, session_id: Number(session.id), ticket_id: ticket.id };
  const isTheirs = (pick: Pick) => pick.session_id === values.session_id && pick.ticket_id === ticket.id;
  // The one that they gave back.
  for (const { id } of sessionPicks(world).all(isTheirs)) sessionPicks(world).remove(id);
  return enter(world, "session_pick", sessionPicks, { ...values, eventId: session.eventId });
}

export function giveBack(world: World, picks: Pick[]): void {
  for (const pick of picks) amend(world, "session_pick", pick, { status: "cancelled" });
}

/** A ticket at the session's door: nothing, or why it isn't let in. */
export function admit(world: World, session: SessionRow, code: string, staff: string): string | undefined {
  const ticket = ticketAt(world, session.eventId, code);
  if (!ticket) return "not_found";
  if (!isGood(ticket)) return "not_valid";
  if (session.status !== "open") return "closed";
  const pick = picksOf(world, session).find(({ ticket_id }) => ticket_id === ticket.id);
  if (!pick) return isFull(world, session) ? "full" : "not_picked";
  if (pick.attended_at) return "already_in";
  // Whoever comes straight to the session has come to the event too.
  if (ticket.status === "valid")
    scanTicket(world, world.events.find(session.eventId)!, { code: ticket.id, staff, zone: session.title });
  amend(world, "session_pick", pick, { status: "attended", attended_at: toApiTime(world.now()) });
  return undefined;
}
