/*
 * Sells seats by personal link: an organiser invites an email address to one seat or to a channel,
 * and the shop recognises the visitor by the token in the link. Creating an invitation for a seat
 * also creates a "predefined" claim on it, which ends when the invitation is deleted or an order
 * with a seat is placed. The routes manage the invitations, and the checkout hooks at the end look
 * the same row up again from the `seat` parameter. An `orderId` marks the row as used, after which
 * neither side accepts it.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { html } from "hono/html";
import { isValidEmail } from "../../../src/kit/values/email-address.ts";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { joinCheckout, shopPathOf, type Shopping } from "../../outside/checkout.ts";
import { sendMessage } from "../../outside/messages.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor } from "../../rights.ts";
import { customers } from "../../sales/customers.ts";
import { table } from "../../table.ts";
import { toApiTime, whenAndWhere } from "../../times.ts";
import type { EventRow } from "../../world.ts";
import { ticketTypeOf, ticketTypes } from "../inventory.ts";
import { seatingsOnSale } from "../on-offer.ts";
import { channels, seasonEvents } from "./charts.ts";
import { dayOf, seatClaims, seatingOf } from "./seats.ts";

/** An invitation to buy one seat, which is kept for it, or seats of a channel. */
interface SeatInvitationRow {
  id: string;
  eventId: string;
  /**
   * The night of a season, if the event has several.
   */
  dayId?: string;
  /**
   * Travels in the link and is the visitor's sole proof of the invitation.
   */
  token: string;
  email: string;
  promoterId?: string;
  seatId?: string;
  seatName?: string;
  ticketTypeId?: string;
  /**
   * The claim that keeps the seat. An invitation to a channel has none, as the channel itself
   * holds its seats.
   */
  claimId?: string;
  channelId?: string;
  sentAt: string;
  /**
   * Set when the order is placed, and read everywhere as "used".
   */
  orderId?: string;
}

export const seatInvitations = table<SeatInvitationRow>();

type Sent = Partial<
  Record<"email" | "seat_id" | "ticket_type_id" | "channel_id" | "promoter_id" | "active_id", string>
>;

const INVITATIONS = "/api/event/:eventId/reserved-seat";

export function addSeatInvitationRoutes({ app, world }: Api): void {
  const pathOf = (event: EventRow, row: SeatInvitationRow) => shopPathOf(event, { seat: row.token });
  // Joins the night and the seat's name, or else the channel's, and drops whichever is missing, so
  // that no separator is left hanging.
  const placeOf = ({ dayId, seatName, channelId }: SeatInvitationRow) => {
    const night = seasonEvents(world).find(dayId);
    const place = seatName ?? channels(world).find(channelId)?.name;
    return [whenAndWhere(night?.eventStartsAt, night?.name), place].filter(Boolean).join(" · ");
  };

  // Compares with false, so an event without season nights counts as switched on.
  const isSwitchedOff = ({ dayId }: Pick<SeatInvitationRow, "dayId">) =>
    seasonEvents(world).find(dayId)?.isEnabled === false;

  const answerOf = (row: SeatInvitationRow) => ({
    id: row.id,
    seat_id: row.seatId,
    seat_name: placeOf(row),
    ticket_type_name: ticketTypes(world).find(row.ticketTypeId)?.displayName,
    email: row.email,
    promoter_email: customers(world).find(row.promoterId)?.email,
    status: row.orderId ? "purchased" : "sent",
    sent_at: row.sentAt,
  });

  // Stamps the stored row itself and returns it, so sending again moves `sentAt` but keeps the
  // token, and links sent earlier go on working.
  function send(event: EventRow, row: SeatInvitationRow): SeatInvitationRow {
    const link = { label: "Get your ticket", path: pathOf(event, row) };
    sendMessage(world, { to: row.email, subject: `Your seat at ${event.displayName}`, text: placeOf(row), link });
    return Object.assign(row, { sentAt: toApiTime(world.now()) });
  }

  // Stores either kind of invitation without sending it; `sentAt` stays empty until `send` fills
  // it. All checks come before the first row is written, so a refusal leaves no claim behind.
  function create(event: EventRow, { email = "", seat_id: seatId, channel_id: channelId, ...sent }: Sent) {
    refuseFields({
      email: !isValidEmail(email) && "Enter a valid email address",
      channel_id: !!channelId && channels(world).find(channelId)?.eventId !== event.id && "There is no such channel",
    });
    const about = { eventId: event.id, dayId: dayOf(world, event, sent.active_id) };
    if (isSwitchedOff(about)) throw new Refusal(422, "This seat map event is disabled");
    const row = { ...about, email, promoterId: sent.promoter_id, token: randomUUID(), sentAt: "" };
    // A channel's invitation ends here: it names no seat or ticket type and needs no claim.
    if (channelId) return seatInvitations(world).create({ ...row, channelId });
    const ticketTypeId = ticketTypeOf(world, event, sent.ticket_type_id).id;
    // The seat must be free for this ticket type on this day. Its name is taken from the seating,
    // since claims and tickets know seats by name and not by id.
    const seatName = seatingOf(world, event, about.dayId).needFree([seatId], ticketTypeId)[0]!.name;
    const claim = seatClaims(world).create({ ...about, status: "predefined", names: [seatName] });
    return seatInvitations(world).create({ ...row, seatId, seatName, ticketTypeId, claimId: claim.id });
  }

  // Finds the event and an invitation that can still be changed. The pair has the order of the
  // parameters of `send` and `pathOf`, so callers can spread it.
  function unused(c: Context) {
    const event = eventFor(c, "event.manage");
    const row = seatInvitations(world).find(c.req.param("id"));
    if (row?.eventId !== event.id) throw new Refusal(404, "This invitation doesn't exist");
    if (row.orderId) throw new Refusal(422, "This invitation has been used");
    return [event, row] as const;
  }

  app.get(INVITATIONS, (c) => {
    const { id } = eventFor(c, "event.manage");
    const rows = seatInvitations(world).all(({ eventId }) => eventId === id);
    return c.json({ data: { attributes: rows.toReversed().map(answerOf) } });
  });

  app.post(INVITATIONS, async (c) => {
    const [event, sent] = [eventFor(c, "event.manage"), await readAttributes<Sent>(c)];
    const attributes = oncePerRequestKey(c, world, () => answerOf(send(event, create(event, sent))));
    return c.json({ data: { attributes } }, 201);
  });

  app.delete(`${INVITATIONS}/:id`, (c) => {
    const [, { id, claimId = "" }] = unused(c);
    // Releases the seat together with the invitation; otherwise it would stay claimed for nobody.
    seatClaims(world).remove(claimId);
    seatInvitations(world).remove(id);
    return c.body(null, 204);
  });

  app.post(`${INVITATIONS}/:id/resend`, (c) => {
    const attributes = oncePerRequestKey(c, world, () => answerOf(send(...unused(c))));
    return c.json({ data: { attributes } });
  });
  app.get(`${INVITATIONS}/:id/url`, (c) => c.json({ data: { url: new URL(pathOf(...unused(c)), c.req.url).href } }));

  // Gives undefined to a visitor without a `seat` parameter, but refuses one whose token is
  // unknown, used or of another event. A stale link therefore stops the checkout instead of
  // falling back to an ordinary sale.
  function invitationOf({ event, params }: Shopping): SeatInvitationRow | undefined {
    if (!params.seat) return undefined;
    const [row] = seatInvitations(world).all(({ eventId, token }) => eventId === event.id && token === params.seat);
    if (!row || row.orderId) throw new Refusal(410, "This invitation has been used or withdrawn");
    if (isSwitchedOff(row)) throw new Refusal(422, "This night isn't on sale");
    return row;
  }

  /** The day's seats, and those that are still kept for the visitor's invitation. */
  function seatsFor(shopping: Shopping) {
    const row = invitationOf(shopping);
    const seating = seatingOf(world, shopping.event, row?.dayId);
    // Stays undefined without an invitation, and `kept` with it. The hooks tell "no invitation"
    // from "nothing left" by this.
    const names = row && (channels(world).find(row.channelId)?.seats ?? [row.seatName]);
    // A channel's seats count while they are still on "hold": of three seats with one sold, two
    // are kept. A single invited seat is matched by its name alone.
    const isKept = (name: string) => names?.includes(name) && (!row?.channelId || seating.statusOf(name) === "hold");
    return { seating, kept: names && seating.seats.filter(({ name }) => isKept(name)) };
  }

  // The shop has no seat picker: a buyer gets the seats of their invitation, or the first free ones.
  joinCheckout(world, {
    credit(shopping) {
      const promoterId = invitationOf(shopping)?.promoterId;
      return promoterId ? { promoterId } : undefined;
    },
    // An invitation to a channel has no ticket type, so it unlocks none, just like a visit without
    // an invitation.
    unlocks: (type, shopping) => invitationOf(shopping)?.ticketTypeId === type.id,
    // Undefined means that no limit comes from an invitation; 0 means that there is one, but no
    // kept seat fits this type.
    keptSeatsOf(type, shopping) {
      if (!shopping.params.seat) return undefined;
      const { seating, kept } = seatsFor(shopping);
      return seating.isSeated(type.id) ? kept?.filter((seat) => seating.fits(seat, type.id)).length : undefined;
    },
    show(shopping) {
      const row = invitationOf(shopping);
      return row && html`<p class="card good">Kept for you: ${placeOf(row)}</p>`;
    },
    prepare(draft, shopping) {
      const { seating, kept } = seatsFor(shopping);
      // The first night that has room for the whole order.
      for (const { seat, isSeated } of kept ? [] : seatingsOnSale(world, shopping.event)) {
        // With the last argument set, seats are handed out as far as they go, and tickets beyond
        // that come back without a name. An order for three on a night with two free seats leaves
        // one unnamed, so the next night is tried.
        const tickets = seat(draft.tickets, undefined, true);
        if (tickets.every(({ typeId, seatName }) => seatName || !isSeated(typeId))) {
          draft.tickets = tickets;
          return;
        }
      }
      // Reached with an invitation, even if its list is empty, or when no night could take the
      // whole order. With an invitation, `kept` confines the choice to its seats.
      draft.tickets = seating.seat(draft.tickets, kept);
    },
    placed(order, { params }) {
      // Searches by token alone instead of calling `invitationOf`, which could refuse when the
      // order already exists.
      const [row] = seatInvitations(world).all(({ token }) => token === params.seat);
      // An order without any seat, such as one for standing places, leaves the invitation open.
      if (!row || !order.tickets.some(({ seatName }) => seatName)) return;
      // One order uses the invitation up, even if its channel has seats left.
      row.orderId = order.id;
      seatClaims(world).remove(row.claimId ?? "");
    },
  });
}
