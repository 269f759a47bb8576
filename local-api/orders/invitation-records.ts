/*
 * Keeps invitations, mails them and applies them at the checkout. An invitation is found by the
 * token in its link, and its limits are measured against the orders recorded on it. At the
 * checkout, showing the shop marks it as clicked, preparing an order checks what is left, and
 * placing one records the order, which lowers what the next buyer can take. Whether it has led to
 * a purchase is worked out from those orders and not stored.
 */
import type { InvitationSending, TicketChoices } from "../../src/orders/invitation-service.ts";
import { Refusal } from "../answers.ts";
import { newToken } from "../auth/one-time.ts";
import { DAY, HOUR } from "../clock.ts";
import { dayAndTime, filledFor } from "../messaging/letters.ts";
import { shopPathOf, type CheckoutStep, type Shopping } from "../outside/checkout.ts";
import { sendMessage } from "../outside/messages.ts";
import { sum } from "../rows.ts";
import { ticketCountOf } from "../sales/figures.ts";
import { findOrder, salesOf } from "../sales/ledger.ts";
import type { Order, Person } from "../sales/records.ts";
import { USERS } from "../seed.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";
import { startOf } from "./order-forms.ts";

/** A personal invitation, or without an invitee a link for anybody. */
export interface InvitationRow extends TicketChoices {
  id: string;
  eventId: string;
  token: string;
  invitee?: Person;
  invitedBy: Pick<Person, "firstName" | "lastName">;
  description?: string;
  subject?: string;
  body?: string;
  /**
   * There is no "bought" here: statusOf derives it from the orders.
   */
  status: "sent" | "clicked" | "withdrawn";
  /**
   * The limit on tickets over all orders together, not for each order.
   */
  maxQuantity: number;
  /**
   * The number of orders that may be placed; only those that still have tickets count.
   */
  maxUses: number;
  orderIds: string[];
  createdAt: number;
  /** The delegation, and the allocation of it, that it counts against. */
  delegationId?: string;
  allocationId?: string;
}

/**
 * Empty values mean no limit on what may be bought. A hold is written as type id, colon and hold
 * id, so "202:7" is hold 7 of type 202.
 */
export const ANY_TICKETS: TicketChoices = { ticketTypeIds: [], hiddenTicketTypeIds: [], ticketHold: "" };

export const USUAL_WORDS = {
  subject: "We've kept tickets for you",
  body: "<p>We'd love you to come. Your tickets are waiting.</p>",
};

const SEEDED_INVITEES = [
  ["Hana", "Whitlock", "clicked"],
  ["Marcus", "Adeyemi", "sent"],
  ["Lucía", "Ferrer", "sent"],
  ["Piet", "de Wit", "withdrawn"],
] as const;

export const invitations = table<InvitationRow>((world) => {
  // The extra values are spread last and so override the defaults. Rows get older with their
  // place: place 2 is dated three days and ten hours before the start.
  const seeded = (place: number, more: Partial<InvitationRow>): InvitationRow => ({
    ...ANY_TICKETS,
    id: String(place + 1),
    eventId: "101",
    token: newToken(),
    invitedBy: place % 2 ? USERS.curator : USERS.owner,
    ...USUAL_WORDS,
    status: "sent",
    maxQuantity: 4,
    maxUses: 2,
    orderIds: [],
    createdAt: world.startedAt.getTime() - 3 * DAY - place * 5 * HOUR,
    ...more,
  });
  // Orders of at most four tickets are picked because the seeded limit is four, so no row starts
  // out beyond it.
  const bought = salesOf(world, "101")
    .orders.filter((order) => order.status === "Paid" && order.channel === "online" && ticketCountOf(order) <= 4)
    .filter(({ placedAt }) => placedAt < world.startedAt.getTime())
    .slice(-2);
  return [
    ...SEEDED_INVITEES.map(([firstName, lastName, status], place) => {
      const invitee = { firstName, lastName, email: `${lastName.replace(" ", "").toLowerCase()}@post.example` };
      return seeded(place, { invitee, status, hiddenTicketTypeIds: place === 1 ? ["205"] : [] });
    }),
    ...bought.map(({ id, billing }, place) => seeded(place + 4, { invitee: billing, orderIds: [id] })),
    seeded(6, { description: "Radio competition", ticketTypeIds: ["202"], maxQuantity: 20, maxUses: 10 }),
  ];
});

export const scheduledInvitations = table<InvitationSending & { id: string; eventId: string }>();

/**
 * Orders that can't be found or have no tickets are left out, which gives their use and their
 * tickets back to the invitation.
 */
export const ordersOf = (world: World, { orderIds }: InvitationRow): Order[] =>
  orderIds.flatMap((id) => findOrder(world, id) ?? []).filter(ticketCountOf);

/**
 * A withdrawn invitation stays withdrawn even if it was bought with.
 */
export const statusOf = (world: World, row: InvitationRow) =>
  row.status !== "withdrawn" && ordersOf(world, row).length ? "bought" : row.status;

export const linkOf = (world: World, row: InvitationRow): string =>
  shopPathOf(world.events.find(row.eventId)!, { invitation: row.token });

export function mailInvitation(world: World, row: InvitationRow, other?: { subject: string; text: string }): void {
  // Only for personal invitations: the invitee is taken for granted, so callers check for one
  // first, as invite does.
  const invitee = row.invitee!;
  const path = linkOf(world, row);
  const message = other ?? { subject: row.subject ?? "", html: row.body };
  const event = world.events.find(row.eventId)!;
  // The letter names a day and time only if all the invited types share one start. With starts at
  // 14:00 and 16:00, or no limit to types, it leaves them out.
  const starts = new Set(typeIdsOf(row).map((typeId) => startOf(world, event, { typeId })));
  // The event's own link may not sell them what they are invited to, and its first hour may not be theirs.
  const own = { event_url: world.origin + path, ...(starts.size === 1 && dayAndTime([...starts][0])) };
  const letter = filledFor(world, row.eventId, invitee, message, own);
  sendMessage(world, { to: invitee.email, ...letter, link: { label: "Get tickets", path } });
}

/** Keeps an invitation, and mails a personal one. */
export function invite(
  world: World,
  values: Omit<InvitationRow, "id" | "token" | "status" | "orderIds" | "createdAt">,
): InvitationRow {
  // These values are set here and barred from the argument's type, so a caller can't supply a
  // token or past orders.
  const made = { token: newToken(), orderIds: [], createdAt: world.now().getTime() };
  const row = invitations(world).create({ ...values, ...made, status: "sent" });
  if (row.invitee) mailInvitation(world, row);
  return row;
}

/** The types to which an invitation is limited; none where it is for anything on sale. */
export const typeIdsOf = ({ ticketTypeIds, hiddenTicketTypeIds, ticketHold }: TicketChoices): string[] => [
  ...new Set([...ticketTypeIds, ...hiddenTicketTypeIds, ticketHold.split(":")[0]!].filter(Boolean)),
];

export function buyingByInvitation(world: World): CheckoutStep {
  // Token and event must both match, so a token used at another event finds nothing and the buyer
  // counts as uninvited.
  const rowOf = ({ event, params }: Shopping) =>
    params.invitation
      ? invitations(world).all((row) => row.token === params.invitation && row.eventId === event.id)[0]
      : undefined;
  return {
    credit: (shopping) => rowOf(shopping) && { invitationId: rowOf(shopping)?.id },
    // Only types that the invitation names are unlocked; one for any tickets opens nothing beyond
    // what is on sale.
    unlocks: ({ id }, shopping) => typeIdsOf(rowOf(shopping) ?? ANY_TICKETS).includes(id),
    // A hold that the organiser has removed since leaves what is on sale.
    holdIdOf: ({ id, ticketHolds }, shopping) =>
      ticketHolds?.find((hold) => `${id}:${hold.id}` === rowOf(shopping)?.ticketHold)?.id,
    // Opening the shop through the link is what counts as a click. A buyer who returns is marked
    // again, but statusOf still reports the purchase.
    show(shopping) {
      const row = rowOf(shopping);
      if (row?.status === "withdrawn") throw new Refusal(422, "This invitation has been withdrawn");
      if (row) row.status = "clicked";
    },
    prepare({ tickets }, shopping) {
      const row = rowOf(shopping);
      // A seat's invitation is checked by the seating's own step.
      if (!row && shopping.event.flagInvitationsOnly && !shopping.params.seat)
        throw new Refusal(403, "Tickets for this event are by invitation only");
      if (!row) return;
      const [orders, typeIds] = [ordersOf(world, row), typeIdsOf(row)];
      // With a limit of 4 tickets and 2 uses, one order of 3 leaves 1. Once a second order is
      // placed, nothing is left, whatever its size.
      const left = orders.length < row.maxUses ? row.maxQuantity - sum(orders, ticketCountOf) : 0;
      if (sum(tickets, ({ quantity }) => quantity) > left)
        throw new Refusal(422, left ? `This invitation has ${left} left` : "This invitation is used up");
      // An empty list of types means no limit, so it must not be read as allowing none.
      if (typeIds.length && tickets.some(({ typeId }) => !typeIds.includes(typeId)))
        throw new Refusal(422, "This invitation is for other tickets");
    },
    placed(order, shopping) {
      const row = rowOf(shopping);
      // The set keeps an order from being listed twice if this step runs again for it.
      if (row) row.orderIds = [...new Set([...row.orderIds, order.id])];
    },
  };
}
