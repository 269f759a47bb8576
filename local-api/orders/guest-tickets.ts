/*
 * Lists an event's guest orders and issues new ones, either from rows of guests or to past buyers
 * of the brand who agreed to email. Each row is checked by problemsOf before draftOf turns it into
 * an order draft, because draftOf takes the holders for granted. The seating step then receives
 * the drafts together with the function that issues them. Last, add-ons are tied to tickets
 * through the holder object that draftOf shares between the two.
 */
import type { GuestTicketUploadItem, GuestUpload } from "../../src/orders/guest-upload.ts";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { sameAddress } from "../auth/accounts.ts";
import { agreedTo } from "../messaging/audiences.ts";
import { nameOf } from "../names.ts";
import { paged, pageOf, searchIn } from "../paging.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, userFor } from "../rights.ts";
import { sum } from "../rows.ts";
import { customers, linkOwner, personOf } from "../sales/customers.ts";
import { isLive, linesOf, namesOn, ticketCountOf } from "../sales/figures.ts";
import { ordersOfBrand, salesOf } from "../sales/ledger.ts";
import type { Order } from "../sales/records.ts";
import { issueGuestTickets, type OrderDraft } from "../sales/writes.ts";
import { isCount } from "../tickets/checks.ts";
import { addOns } from "../tickets/inventory.ts";
import { withSeats } from "../tickets/seating/guest-seats.ts";
import { toApiTime } from "../times.ts";
import type { UserRow, World } from "../world.ts";
import { delegations } from "./delegations.ts";
import { emailProblem, rowProblems, sortedBy, typeNameOf } from "./guest-lists.ts";

/**
 * A value of false means no problem. The email may be missing, but the holders must match the
 * quantity exactly, since draftOf makes one ticket for each holder and never reads the quantity.
 */
const problemsOf = ({ first_name, email, quantity, ticketHolders }: GuestTicketUploadItem) => ({
  first_name: !first_name && "Required",
  email: !!email && emailProblem(email),
  quantity: !isCount(quantity, 1) && "Every guest needs at least one ticket",
  ticketHolders: ticketHolders?.length !== quantity && "Every ticket needs a holder",
});

/** The tickets of a guest without an address go to who issued them. */
function draftOf(item: GuestTicketUploadItem, user: UserRow): OrderDraft {
  const email = item.email || user.email;
  // Seats are matched to holders by position: the second name in the comma-separated text goes to
  // the second holder.
  const seats = item.seats_io_seats?.split(",");
  // Each holder is one object, used by both the ticket and its add-ons. Copying it would break the
  // link made after issuing, which compares by identity.
  const holders = item.ticketHolders.map(({ first_name: firstName, last_name: lastName, add_ons = [] }) => ({
    holder: { firstName, lastName, email },
    add_ons,
  }));
  return {
    buyer: { firstName: item.first_name, lastName: item.last_name, email },
    userId: user.id,
    tickets: holders.map(({ holder }, place) => {
      return {
        typeId: item.ticketTypeID,
        quantity: 1,
        holder,
        seatName: seats?.[place],
        note: item.notes,
        tags: item.tags,
      };
    }),
    addOns: holders.flatMap(({ holder, add_ons }) =>
      add_ons.map(({ id, quantity }) => ({ typeId: id, quantity, holder })),
    ),
  };
}

/**
 * Notes and tags are read from the first ticket, as draftOf puts the same ones on every ticket of
 * an order. Without a known user, the delegation's name stands as the issuer.
 */
function issuedRowOf(world: World, order: Order) {
  const issuer = world.users.find(order.userId);
  const [ticket] = order.tickets;
  return {
    id: order.id,
    name: nameOf(order.billing),
    email: order.billing.email,
    quantity: ticketCountOf(order),
    ticketType: linesOf(order.tickets)
      .map(({ typeId }) => typeNameOf(world, typeId))
      .join(", "),
    addOns: linesOf(order.addOns).map(({ typeId, quantity }) => `${quantity} × ${addOns(world).find(typeId)?.name}`),
    notes: ticket?.note ?? "",
    tags: ticket?.tags ?? [],
    issuedAt: toApiTime(order.placedAt),
    issuedBy: issuer ? nameOf(issuer) : (delegations(world).find(order.delegationId)?.name ?? ""),
  };
}

export function addGuestTicketRoutes({ app, world }: Api): void {
  app.get("/api/events/:id/guest-tickets", (c) => {
    const event = eventFor(c, "event.guests");
    const query = c.req.query();
    // The people travel beside the row so that a search can find a ticket holder whom the answer
    // doesn't list. Orders with no live ticket left are skipped.
    const issued = salesOf(world, event.id)
      .orders.filter(({ channel, tickets }) => channel === "guest" && tickets.some(isLive))
      .map((order) => ({ row: issuedRowOf(world, order), people: [order.billing, ...order.tickets.flatMap(namesOn)] }));
    const found = searchIn(issued, query, ({ row, people }) => [
      ...people.flatMap((person) => [nameOf(person), person.email]),
      row.ticketType,
      row.issuedBy,
      row.notes,
      ...row.tags,
    ]).map(({ row }) => row);
    // The column comes from the query and is read by name; without one, the newest issue comes
    // first.
    const sorted = sortedBy(found, (row) => Reflect.get(row, query.sort ?? "issuedAt"), query.direction);
    const { data, meta } = paged.meta(pageOf(sorted, query));
    // The ticket total covers everything found, not just the page shown.
    return c.json({ data, meta: { ...meta, tickets: sum(found, ({ quantity }) => quantity) } });
  });

  app.post("/api/events/:id/guest-tickets", async (c) => {
    const event = eventFor(c, "event.guests");
    const { items = [], flagOverrideStock } = await readAttributes<Partial<GuestUpload>>(c);
    // Going over the stock takes the right to manage the event, on top of the right to its guests.
    const user = flagOverrideStock ? userFor(c, "event.manage", event.id) : userOf(c, world);
    const count = oncePerRequestKey(c, world, () => {
      // A single guest's problems carry plain field names; in a longer list they are named by row,
      // as "recipients[2].email".
      refuseFields(items.length === 1 ? problemsOf(items[0]!) : rowProblems("recipients", items, problemsOf));
      // Whoever stands in for a guest without an address is a customer under their own name, not the guest's.
      if (
        items.some(({ email }) => !email) &&
        !customers(world).all((one) => sameAddress(one.email, user.email)).length
      )
        linkOwner(world, user.id);
      const drafts = items.map((item) => draftOf(item, user));
      // Issuing is handed over as a function, so withSeats decides when it runs.
      const issue = () => issueGuestTickets(world, event, drafts, { overridesStock: flagOverrideStock });
      const orders = withSeats(world, event, { items, flagOverrideStock }, drafts, issue);
      // Comparing holder objects keeps two guests of the same name apart, so each add-on lands on
      // its own holder's ticket.
      for (const order of orders)
        for (const addOn of order.addOns)
          addOn.ticketId = order.tickets.find(({ holder }) => holder === addOn.holder)?.id;
      return sum(orders, ticketCountOf);
    });
    return c.json({ data: { count } }, 201);
  });

  app.post("/api/guest_tickets_opt_ins", async (c) => {
    const { ticketTypeID, quantity, relationships } = await readAttributes<{
      ticketTypeID: string;
      quantity: number;
      relationships?: { event?: { data?: { id?: string } } };
    }>(c);
    // The event comes from the body here, not from the path; a missing id is looked up as an empty
    // one.
    const event = eventFor(c, "event.manage", relationships?.event?.data?.id ?? "");
    if (!event.flagAllowGuestTicketsByOptIns) throw new Refusal(422, "This event has no guest tickets by opt-in");
    const count = oncePerRequestKey(c, world, () => {
      const agreed = agreedTo(world, event.ownerId, "email");
      const buyers = ordersOfBrand(world, event.ownerId).map(({ customerId }) => customerId);
      // The set gives a customer with three orders one share of tickets, not three. Agreeing to
      // email isn't enough without an order at the brand.
      const optedIn = new Set(buyers.filter((id) => agreed.has(id)));
      if (!optedIn.size) throw new Refusal(422, "Nobody has opted in yet");
      const tickets = [{ typeId: ticketTypeID, quantity }];
      const userId = userOf(c, world).id;
      const guests = [...optedIn].map((id) => ({ buyer: personOf(customers(world).find(id)!), tickets, userId }));
      return sum(issueGuestTickets(world, event, guests), ticketCountOf);
    });
    return c.json({ data: { count } }, 201);
  });
}
