// Checks ticket holders in, in the sales ledger, and prints their badges.
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { nameOf } from "../names.ts";
import { searchIn } from "../paging.ts";
import { headerOfEvent } from "../portals/links.ts";
import { ticketNameOf, typeNameOf } from "../orders/order-forms.ts";
import { onceFor } from "../request-keys.ts";
import { isGood, namesOn } from "../sales/figures.ts";
import { findItem, findOrder, salesOf } from "../sales/ledger.ts";
import type { Item } from "../sales/records.ts";
import { isForAnotherDay, mayEnter, scanTicket } from "../sales/writes.ts";
import { table } from "../table.ts";
import { toIso } from "../times.ts";
import type { EventRow, World } from "../world.ts";
import { addDeskRoute, type Desk } from "./desks.ts";
import { questionOnBadge, setupOf } from "./badge-setup.ts";

/**
 * Finds tickets for the registration desk, checks their holders in and prints badges. Check-ins
 * live in the sales ledger through scanTicket, while badge prints have this table of their own,
 * one row for each print. A ticket has to be checked in before print accepts it, and what showCard
 * offers follows from the ticket's status and its rows here. The two posting routes use onceFor,
 * so that pressing twice doesn't admit or print twice.
 */
export const badgePrints = table<{
  id: string;
  ticketId: string;
  at: string;
  by: string;
  channel: "desk" | "kiosk";
  reason: string | null;
}>();

/**
 * The most cards one search brings back; beyond it the answer says it was capped.
 */
const MOST = 20;

const printsOf = (world: World, ticket: Item) => badgePrints(world).all(({ ticketId }) => ticketId === ticket.id);

/**
 * A status not listed here is shown as refused.
 */
const STATES: Partial<Record<Item["status"], string>> = {
  valid: "not_checked_in",
  "checked in": "checked_in",
  pending: "pending",
};

export function showCard(world: World, ticket: Item) {
  const badges_printed = printsOf(world, ticket).length;
  const isIn = ticket.status === "checked in";
  // Whoever tries at the wrong hour is told why.
  const mayTry = ticket.status === "valid" || mayEnter(world, ticket);
  // Plain printing is offered only until the first badge exists.
  const allowed = [mayTry && "check_in", isIn && !badges_printed && "print", isIn && "reprint"];
  return {
    ticket_id: ticket.id,
    person_name: nameOf(ticket.holder).trim() || null,
    ticket_type_name: ticketNameOf(world, ticket),
    state: STATES[ticket.status] ?? "refused",
    allowed_actions: allowed.filter(Boolean),
    badges_printed,
  };
}

/**
 * An unknown ticket and one of another event get the same 404, so neither can be acted on from
 * this desk.
 */
export function ticketFor(world: World, event: EventRow, id: string): Item {
  const ticket = findItem(world, id);
  if (!ticket || findOrder(world, ticket.orderId)?.eventId !== event.id)
    throw new Refusal(404, "No ticket for this event has that code");
  return ticket;
}

export function checkIn(world: World, { event, who }: Desk, ticket: Item) {
  // scanTicket hands back a refusal instead of throwing it, so being turned away is an ordinary
  // result here, not an error.
  const { refusal } = scanTicket(world, event, { code: ticket.id, staff: who.name, zone: "Registration" });
  const isIn = refusal === "already_checked_in";
  // Read after the scan, so it is the entry just made or, for somebody already in, the earlier one
  // that tells when and by whom.
  const lastEntry = salesOf(world, event.id).scans.findLast((scan) => scan.code === ticket.id && !scan.refusal);
  // Being in already has its own outcome and leaves refusal null. A good ticket for another day
  // gives wrong_day, and otherwise the ticket's status serves as the reason.
  return {
    outcome: refusal ? (isIn ? "already_checked_in" : "refused") : "checked_in",
    refusal:
      refusal && !isIn ? (isGood(ticket) && isForAnotherDay(world, event, ticket) ? "wrong_day" : ticket.status) : null,
    checked_in_at: lastEntry ? toIso(lastEntry.at) : null,
    checked_in_by: lastEntry?.staff ?? null,
  };
}

interface Printing {
  channel?: "desk" | "kiosk";
  reason?: string;
}

/**
 * Refuses a ticket that isn't checked in, then any second badge at a kiosk, then a second badge
 * without a reason. Only after that is the print recorded and the badge's content returned.
 */
export function print(world: World, desk: Desk, ticket: Item, { channel = "desk", reason = "" }: Printing) {
  const { event, who } = desk;
  // Read before the new row is created, as the numbering depends on it: with two earlier prints
  // the new one is number 3.
  const earlier = printsOf(world, ticket);
  const prints = earlier.map(({ at, by, channel: where, reason: why }, index) => ({
    kind: index ? "reprint" : "print",
    print_number: index + 1,
    at,
    by_name: where === "kiosk" ? null : by,
    channel: where,
    reason: why,
  }));
  if (ticket.status !== "checked in")
    throw new Refusal(422, "This ticket doesn't let the person in", { code: "not_printable" });
  if (earlier.length && channel === "kiosk")
    throw new Refusal(409, "This badge was already printed", { code: "reprint_not_allowed" });
  // The earlier prints go with the refusal, so the desk can see when and by whom before giving a
  // reason.
  if (earlier.length && !reason.trim())
    throw new Refusal(409, "This badge was already printed", { code: "already_printed", data: { prints } });
  badgePrints(world).create({
    ticketId: ticket.id,
    at: toIso(world.now()),
    by: who.name,
    channel,
    reason: reason.trim() || null,
  });
  const badge = {
    person_name: nameOf(ticket.holder).trim() || null,
    print_number: earlier.length + 1,
    size: setupOf(world, event).badge_size,
    answer: answersOf(world, ticket)[questionOnBadge(world, event) ?? ""] ?? null,
    organiser: headerOfEvent(world, event.id).organiser,
    event_name: event.displayName,
    ticket_type_name: typeNameOf(world, ticket),
    code: ticket.id,
  };
  return { badge, print: { print_number: badge.print_number } };
}

/**
 * Answers given for the ticket itself win over those given for the whole order.
 */
const answersOf = (world: World, ticket: Item) => ({ ...findOrder(world, ticket.orderId)?.answers, ...ticket.answers });

export function addRegistration(api: Api): void {
  const { world } = api;
  const kinds = ["registration"];

  addDeskRoute(api, ["GET", "registration"], kinds, ({ event }, c) => {
    const search = (c.req.query("search") ?? "").trim();
    if (search.length < 2) throw new Refusal(422, "Enter at least two letters", { code: "search_too_short" });
    const tickets = salesOf(world, event.id).orders.flatMap((order) => order.tickets);
    // The whole ticket id has to match exactly, capitals included. Then no names are searched, and
    // one card comes back.
    const exact = tickets.find(({ id }) => id === search);
    const found = exact
      ? [exact]
      : searchIn(tickets, { search }, (ticket) => [
          ticket.orderId,
          ...[...namesOn(ticket), findOrder(world, ticket.orderId)!.billing].flatMap((person) => [
            nameOf(person),
            person.email,
          ]),
        ]);
    // A company's many tickets may all bear one name: those that still let somebody in come first.
    const waitingFirst = found.toSorted((a, b) => Number(b.status === "valid") - Number(a.status === "valid"));
    // Cut only after sorting, so that valid tickets aren't lost behind used ones. With 35 found,
    // 20 are shown and capped is true.
    const cards = waitingFirst.slice(0, MOST).map((ticket) => showCard(world, ticket));
    // Only a check-in tells when a copied ticket was let in, or why one is refused.
    if (exact) cards[0]!.allowed_actions = [...new Set(["check_in", ...cards[0]!.allowed_actions])];
    return { cards, capped: found.length > MOST, found_by: exact ? "code" : "name" };
  });

  addDeskRoute(api, ["POST", "registration/check-in"], kinds, async (desk, c) => {
    const sent = await readAttributes<{ ticket_id: string; request_key: string }>(c);
    const ticket = ticketFor(world, desk.event, sent.ticket_id);
    const result = onceFor(world, `${desk.who.id} in ${sent.request_key}`, () => checkIn(world, desk, ticket), sent);
    // The card is made outside onceFor, so a repeat returns the ticket's state as it is by then.
    return { ...result, card: showCard(world, ticket) };
  });

  addDeskRoute(api, ["POST", "registration/print"], kinds, async (desk, c) => {
    const sent = await readAttributes<{ ticket_id: string; request_key: string; reason?: string }>(c);
    const ticket = ticketFor(world, desk.event, sent.ticket_id);
    // No channel is passed, so it counts as the desk and a further badge is possible with a
    // reason.
    const printNow = () => print(world, desk, ticket, { reason: sent.reason });
    return onceFor(world, `${desk.who.id} print ${sent.request_key}`, printNow, sent);
  });
}
