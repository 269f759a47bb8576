/*
 * Lets an organiser give somebody a share of an event's tickets to pass on, by a link that needs
 * no account. A delegation holds allocations, which say what may be issued, and access rows, whose
 * tokens make the links. Guest tickets are held back from the type's stock, invitations only count
 * against their own number, and an order's delegation hands on passes that exist already. What is
 * left is worked out from orders, passes and invitations each time and never stored. A change to
 * an allocation's number therefore has to go with a new hold, through `setAside`.
 */
import type { Context } from "hono";
import { html } from "hono/html";
import type { AllocationDraft } from "../../src/orders/delegation-service.ts";
import { readAttributes, Refusal, refuseFields, toResource } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { newToken } from "../auth/one-time.ts";
import { emailTemplates } from "../messaging/email-templates.ts";
import { nameOf } from "../names.ts";
import { outsidePage, readForm } from "../outside/frame.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";
import { sum } from "../rows.ts";
import { isLive } from "../sales/figures.ts";
import { findOrder, salesOf, soldOf } from "../sales/ledger.ts";
import type { Item, Order, Person } from "../sales/records.ts";
import { changeTickets, issueGuestTickets, sendTickets } from "../sales/writes.ts";
import { table } from "../table.ts";
import { countProblem, isCount } from "../tickets/checks.ts";
import { isCancelled, stockOf, ticketTypeOf, ticketTypes } from "../tickets/inventory.ts";
import type { World } from "../world.ts";
import { emailProblem, rowProblems, typeNameOf } from "./guest-lists.ts";
import { ANY_TICKETS, invitations, invite, USUAL_WORDS } from "./invitation-records.ts";

/**
 * The `id` ties an allocation to its stock hold and to its invitations, so it must not change once
 * something has been issued.
 */
type AllocationRow = AllocationDraft & { id: string; maxQuantity: number };
/**
 * The `token` is what opens the delegate's page; the `id` is what the organiser's requests name
 * the person by.
 */
type AccessRow = Person & { id: string; token: string };

/**
 * For an order's delegation `types` stays empty, and `allocationsOf` derives them from the passes.
 * Read allocations through that function instead of from the row.
 */
interface DelegationRow {
  id: string;
  eventId: string;
  name: string;
  types: AllocationRow[];
  access: AccessRow[];
  /** The order of a group booking or a bulk invoice: its passes are handed on, and no new tickets are issued. */
  orderId?: string;
  /** The passes that its purchaser has put down for themselves. */
  ownPassIds?: string[];
}

const DELEGATE_PATH = "/_outside/delegation";

/**
 * Each call makes a new token. Using it for somebody who has access already would stop their
 * present link from working.
 */
const accessFor = ({ firstName, lastName, email }: Person): AccessRow => {
  return { id: crypto.randomUUID(), token: newToken(), firstName, lastName, email };
};

/**
 * One allocation of each kind: guest tickets, and invitations with a template. The ids follow the
 * form that `addDelegation` gives, the delegation's id and the place from 1.
 */
export const delegations = table<DelegationRow>(() => [
  {
    id: "1",
    eventId: "101",
    name: "Paper Lanterns (support act)",
    types: [
      { id: "1-1", ticketTypeId: "202", isGuestTicket: 1, invitationTemplateId: null, maxQuantity: 8 },
      { id: "1-2", ticketTypeId: "203", isGuestTicket: 0, invitationTemplateId: "1010", maxQuantity: 12 },
    ],
    access: [accessFor({ firstName: "Nadia", lastName: "Brandt", email: "nadia@paper-lanterns.example" })],
  },
]);

/**
 * Undefined where the order has no delegation. `delegateOrder` sees to it that there is no more
 * than one.
 */
export const delegationOfOrder = (world: World, id: string) => delegations(world).all((row) => row.orderId === id)[0];

/** Lets the purchaser of a group booking or a bulk invoice say who gets its passes. */
export function delegateOrder(world: World, { id: orderId, eventId, billing }: Order, name: string): void {
  // A second call for the same order finds the first row, so the name may be changed without a
  // second delegation.
  const row =
    delegationOfOrder(world, orderId) ?? delegations(world).create({ eventId, orderId, name, types: [], access: [] });
  row.name = name;
  // While the purchaser's address is the same, their link stays valid. With another address the
  // whole list is replaced, and the earlier links stop working.
  if (!row.access.some(({ email }) => email === billing.email)) row.access = [accessFor(billing)];
}

/** What a delegate may issue, but for types that were deleted. An order's is what it holds now: its passes may be exchanged or paid back. */
export function allocationsOf(world: World, row: DelegationRow): AllocationRow[] {
  const booked = findOrder(world, row.orderId);
  if (!booked) return row.types.filter(({ ticketTypeId }) => ticketTypes(world).find(ticketTypeId));
  const typeIds = booked.tickets.filter(isLive).map(({ typeId }) => typeId);
  // Live passes of the types 202, 202 and 203 in delegation 7 give "7-202" with 2 and "7-203" with
  // 1. The id has the type in it and not a place, so it stays the same when other passes go.
  return [...new Set(typeIds)].map((ticketTypeId) => {
    const maxQuantity = typeIds.filter((id) => id === ticketTypeId).length;
    return { id: `${row.id}-${ticketTypeId}`, ticketTypeId, isGuestTicket: 1, invitationTemplateId: null, maxQuantity };
  });
}

/** A booking's good passes: those that the purchaser has kept and not gone in with, and those that have their guest. */
function passesOf({ tickets, billing }: Order, { ownPassIds }: DelegationRow, { ticketTypeId }: AllocationRow) {
  // A pass is spare while it still bears the purchaser's name and address. Passes the purchaser
  // has taken for themselves look just the same, so only `ownPassIds` tells them apart.
  const isSpare = ({ id, holder, status }: Item) =>
    status !== "checked in" &&
    holder.email === billing.email &&
    nameOf(holder) === nameOf(billing) &&
    !ownPassIds?.includes(id);
  // Each live pass is in exactly one of the two lists. Of ten passes, with three given to guests
  // and one checked in, six are spare and four are handed on.
  const passes = tickets.filter((ticket) => isLive(ticket) && ticket.typeId === ticketTypeId);
  return { spare: passes.filter(isSpare), handedOn: passes.filter((pass) => !isSpare(pass)) };
}

/**
 * `setAside` writes the hold under this id and `holdOf` finds it again, as "delegation-1-1" for
 * the allocation "1-1".
 */
const holdIdOf = ({ id }: AllocationRow) => `delegation-${id}`;

/**
 * `sold` counts what was sold out of this hold alone. A type that was deleted gives no hold and 0,
 * so callers have to check `type`.
 */
function holdOf(world: World, allocation: AllocationRow) {
  const type = ticketTypes(world).find(allocation.ticketTypeId);
  const hold = type?.ticketHolds?.find(({ id }) => id === holdIdOf(allocation));
  return { type, hold, sold: type ? soldOf(world, type, holdIdOf(allocation)) : 0 };
}

/** Why this many guest tickets can't be set aside. An invitation is only an offer to buy, and takes no stock. */
function stockProblem(world: World, allocation: AllocationRow, quantity: number) {
  const { type, hold, sold } = holdOf(world, allocation);
  // The unsold part of the allocation's own hold is available to it besides the open stock. With 5
  // in stock and a hold of 8 of which 3 are sold, 10 are left. The lower bound keeps a hold that
  // was made smaller than its sales from reducing the stock.
  const left = type ? stockOf(world, type) + Math.max(0, (hold?.quantity ?? 0) - sold) : 0;
  return !!allocation.isGuestTicket && quantity > left && `Only ${left} left`;
}

/** Keeps what the delegate may still issue off sale, as a hold of its type. */
function setAside(world: World, { name }: DelegationRow, allocation: AllocationRow, quantity: number): void {
  const { type, hold, sold } = holdOf(world, allocation);
  if (!type || !allocation.isGuestTicket) return;
  // `quantity` is what may still be issued, while a hold also counts what was sold from it. With 3
  // sold and 7 to come the hold is 10. A quantity of 0 leaves no hold at all.
  const own = quantity ? [{ id: holdIdOf(allocation), description: name, quantity: sold + quantity }] : [];
  // The old hold is replaced rather than added to, and the type's other holds stay.
  type.ticketHolds = [...(type.ticketHolds ?? []).filter((other) => other !== hold), ...own];
}

/**
 * The row is created first because the ids of its allocations contain its own, and the holds come
 * last because they are named after those ids.
 */
function addDelegation(world: World, eventId: string, name: string, types: AllocationRow[], access: Person[] = []) {
  const made = delegations(world).create({ eventId, name, types: [], access: access.map(accessFor) });
  made.types = types.map((each, place) => ({ ...each, id: `${made.id}-${place + 1}` }));
  for (const each of made.types) setAside(world, made, each, each.maxQuantity);
  return made;
}

/** With the copy's own ticket types and templates; the delegates get new links. An order's delegation is its own. */
export function copyDelegations(
  world: World,
  sourceId: string,
  eventId: string,
  typeIds: Map<string, string>,
  templateIds: Map<string | null, string>,
): void {
  for (const { name, types, access } of delegations(world).all((row) => row.eventId === sourceId && !row.orderId)) {
    // An allocation whose type has no copy is dropped. One whose template has no copy stays and
    // falls back to the usual words when it is issued.
    const allocations = types.flatMap((each) => {
      const ticketTypeId = typeIds.get(each.ticketTypeId);
      const invitationTemplateId = templateIds.get(each.invitationTemplateId) ?? null;
      return ticketTypeId ? { ...each, ticketTypeId, invitationTemplateId } : [];
    });
    addDelegation(world, eventId, name, allocations, access);
  }
}

/**
 * There are three ways to count: handed-on passes for an order, the numbers offered for
 * invitations, and live tickets for guest tickets.
 */
function issuedOf(world: World, row: DelegationRow, allocation: AllocationRow): number {
  const { id, eventId, orderId } = row;
  const booked = findOrder(world, orderId);
  if (booked) return passesOf(booked, row, allocation).handedOn.length;
  if (!allocation.isGuestTicket) {
    // Withdrawing an invitation gives its number back to the delegate. The others count in full,
    // whether or not anything was bought.
    const own = invitations(world).all((row) => row.allocationId === allocation.id && row.status !== "withdrawn");
    return sum(own, ({ maxQuantity }) => maxQuantity);
  }
  // `issue` marks its orders with the delegation's id, which is how they are found here. A ticket
  // that is no longer live can be issued anew.
  const tickets = salesOf(world, eventId).orders.flatMap((order) => (order.delegationId === id ? order.tickets : []));
  return tickets.filter((ticket) => isLive(ticket) && ticket.typeId === allocation.ticketTypeId).length;
}

/** How many the delegate can still issue. */
function leftOf(world: World, row: DelegationRow, allocation: AllocationRow): number {
  const booked = findOrder(world, row.orderId);
  return booked
    ? passesOf(booked, row, allocation).spare.length
    : allocation.maxQuantity - issuedOf(world, row, allocation);
}

/**
 * Replaces the stored types by the derived ones, so an order's delegation shows its present
 * passes. The token isn't given as a field, but it is part of the link.
 */
function show(c: Context, row: DelegationRow) {
  const { world } = c.var;
  const types = allocationsOf(world, row).map((each) => {
    return {
      ...each,
      ticketTypeName: typeNameOf(world, each.ticketTypeId),
      issuedQuantity: issuedOf(world, row, each),
    };
  });
  const access = row.access.map(({ token, ...entry }) => {
    return { ...entry, link: new URL(`${DELEGATE_PATH}/${token}`, c.req.url).href };
  });
  const shown = { ...row, types, access };
  return toResource("inventory_delegation", shown);
}

/** What a delegate does with their link. */
function issue(world: World, row: DelegationRow, invitedBy: Person, typed: Record<string, string | undefined>): void {
  const event = world.events.find(row.eventId)!;
  if (isCancelled(event)) throw new Refusal(422, "This event is cancelled");
  const { firstName = "", lastName = "", email = "" } = typed;
  const [guest, quantity] = [{ firstName, lastName, email }, Number(typed.quantity)];
  // Searched among this delegation's allocations only, so the id of another's is refused like an
  // empty field.
  const allocation = allocationsOf(world, row).find(({ id }) => id === typed.allocation);
  if (!allocation || emailProblem(email) || !isCount(quantity, 1)) throw new Refusal(422, "Fill in every field");
  const left = leftOf(world, row, allocation);
  if (quantity > left) throw new Refusal(422, `You have ${left} of these left`);
  const { ticketTypeId: typeId, invitationTemplateId } = allocation;
  const booked = findOrder(world, row.orderId);
  if (booked) {
    // An unpaid booking is refused before any pass changes its holder.
    if (booked.status === "Pending") throw new Refusal(422, "The passes can be handed on once the booking is paid");
    // Enough passes are there, since `left` was counted from this same list.
    const tickets = passesOf(booked, row, allocation).spare.slice(0, quantity);
    changeTickets(world, tickets, { holder: guest });
    // Without this, a pass the purchaser keeps would go on counting as spare. Of five spare
    // passes, two sent to their own address leave three.
    if (email === booked.billing.email) row.ownPassIds = [...(row.ownPassIds ?? []), ...tickets.map(({ id }) => id)];
    // The copy of the booking carries just these passes, so the guest isn't sent the rest.
    return sendTickets(world, { ...booked, tickets }, email);
  }
  if (allocation.isGuestTicket) {
    // The organiser may have put the held tickets back on sale.
    const { hold, sold } = holdOf(world, allocation);
    // The hold is used only if it covers the whole quantity. With 8 held and 6 sold, a request for
    // 3 names no hold.
    const holdId = hold && hold.quantity - sold >= quantity ? hold.id : undefined;
    const order = { buyer: guest, tickets: [{ typeId, quantity, holdId }], delegationId: row.id };
    return void issueGuestTickets(world, event, [order]);
  }
  const { subject, body } = emailTemplates(world).find(invitationTemplateId ?? "") ?? USUAL_WORDS;
  // `issuedOf` counts invitations by `allocationId`, so without it they wouldn't reduce what is
  // left.
  const under = { eventId: row.eventId, delegationId: row.id, allocationId: allocation.id };
  // Spread first, so that the three values after it replace the general ones. An invitation for 3
  // takes 3 from the allocation.
  const tickets = { ...ANY_TICKETS, ticketTypeIds: [typeId], maxQuantity: quantity, maxUses: quantity };
  invite(world, { ...under, ...tickets, invitee: guest, invitedBy, subject, body });
}

/**
 * The form names no address and so posts back to the page's own, token included. `outcome` is the
 * message above it, if there is one.
 */
function delegatePage(world: World, row: DelegationRow, outcome?: unknown) {
  const option = (each: AllocationRow) =>
    html`<option value="${each.id}">
      ${typeNameOf(world, each.ticketTypeId)}, ${each.isGuestTicket ? "guest ticket" : "invitation"}
      (${leftOf(world, row, each)} left)
    </option>`;
  return outsidePage(
    row.name,
    html`<p>${world.events.find(row.eventId)?.displayName}</p>
      ${outcome}
      <form method="post">
        <label
          >Tickets
          <select name="allocation">
            ${allocationsOf(world, row).map(option)}
          </select></label
        >
        <label>Quantity <input name="quantity" type="number" min="1" value="1" required /></label>
        <label>First name <input name="firstName" required /></label>
        <label>Last name <input name="lastName" required /></label>
        <label>Email <input name="email" type="email" required /></label>
        <button>Send</button>
      </form>`,
  );
}

export function addDelegationRoutes({ app, world }: Api): void {
  // Finds the delegation and checks the right to its event. The event's id is passed along because
  // `:id` in these routes is that of a delegation or an allocation.
  function managed(c: Context, test = (row: DelegationRow) => row.id === c.req.param("id")): DelegationRow {
    userOf(c, world);
    const [row] = delegations(world).all(test);
    if (!row) throw new Refusal(404, "This delegation doesn't exist any more");
    eventFor(c, "event.manage", row.eventId);
    return row;
  }

  app.get("/api/event/:id/inventory-delegation", (c) => {
    const event = eventFor(c, "event.manage");
    const rows = delegations(world).all(({ eventId }) => eventId === event.id);
    return c.json({ data: rows.toReversed().map((row) => show(c, row)) });
  });

  app.post("/api/event/:id/inventory-delegation", async (c) => {
    const event = eventFor(c, "event.manage");
    const { name = "", types = [] } = await readAttributes<Partial<DelegationRow>>(c);
    for (const { ticketTypeId } of types) ticketTypeOf(world, event, ticketTypeId);
    // An invitation needs a template of this very event; a guest ticket needs none.
    refuseFields({
      name: !name.trim() && "Required",
      types: !types.length && "Required",
      ...rowProblems("types", types, ({ maxQuantity, isGuestTicket, invitationTemplateId }) => ({
        maxQuantity: countProblem(maxQuantity, 1),
        invitationTemplateId:
          !isGuestTicket && emailTemplates(world).find(invitationTemplateId ?? "")?.eventId !== event.id && "Required",
      })),
    });
    // The stock is checked within the callback, next to the step that takes it. Checked outside, a
    // repeated request could be refused over the stock that its own first run had set aside.
    const row = oncePerRequestKey(c, world, () => {
      refuseFields(
        rowProblems("types", types, (each) => ({ maxQuantity: stockProblem(world, each, each.maxQuantity) })),
      );
      return addDelegation(world, event.id, name, types);
    });
    return c.json({ data: show(c, row) }, 201);
  });

  app.post("/api/event/inventory-delegation/:id/access", async (c) => {
    const row = managed(c);
    const { access = [] } = await readAttributes<{ access?: (Person & { id?: string })[] }>(c);
    refuseFields(rowProblems("access", access, ({ email }) => ({ email: emailProblem(email) })));
    oncePerRequestKey(c, world, () => {
      // A person whose id is sent back keeps their stored row, and with it their link. Those left
      // out lose access, and entries without a known id get a new link.
      row.access = access.map((entry) => row.access.find(({ id }) => id === entry.id) ?? accessFor(entry));
    });
    return c.json({ data: show(c, row) });
  });

  app.post("/api/event/inventory-delegation-type/:id/update", async (c) => {
    const isNamed = ({ id }: AllocationRow) => id === c.req.param("id");
    // The id is an allocation's, so the delegation is found through it. Derived allocations are
    // searched too, which gives an order's passes the explanation below instead of a 404.
    const row = managed(c, (each) => allocationsOf(world, each).some(isNamed));
    const allocation = row.types.find(isNamed);
    const { maxQuantity } = await readAttributes<{ maxQuantity: number }>(c);
    if (!allocation)
      throw new Refusal(422, "These passes belong to a group booking or an invoice, which sets their number");
    const issued = issuedOf(world, row, allocation);
    // The first problem found is the one reported. With 3 issued, a new number of 10 needs stock
    // for 7 more, and 2 is refused.
    refuseFields({
      maxQuantity:
        countProblem(maxQuantity) ||
        (maxQuantity < issued && `${issued} have been issued already`) ||
        stockProblem(world, allocation, maxQuantity - issued),
    });
    allocation.maxQuantity = maxQuantity;
    setAside(world, row, allocation, maxQuantity - issued);
    return c.body(null, 204);
  });

  app.delete("/api/event/inventory-delegation/:id", (c) => {
    const row = managed(c);
    // Gives the unissued tickets back to the open stock. An order's delegation has no stored types
    // and so nothing to release.
    for (const each of row.types) setAside(world, row, each, 0);
    delegations(world).remove(row.id);
    return c.body(null, 204);
  });

  app.on(["GET", "POST"], `${DELEGATE_PATH}/:token`, async (c) => {
    // The token alone decides whose page this is and in whose name invitations go out.
    const isHolder = ({ token }: AccessRow) => token === c.req.param("token");
    const [row] = delegations(world).all(({ access }) => access.some(isHolder));
    if (!row) return c.html(outsidePage("Delegation", html`<p class="card">This link no longer works.</p>`), 404);
    if (c.req.method === "GET")
      return c.html(delegatePage(world, row, "sent" in c.req.query() && html`<p class="card good">Sent</p>`));
    try {
      issue(world, row, row.access.find(isHolder)!, await readForm(c));
      // After the redirect the browser loads the page with GET, so reloading it doesn't issue the
      // tickets again.
      return c.redirect(`${c.req.path}?sent`, 303);
    } catch (refusal) {
      // A refusal is shown above the form with its own status, so the delegate can try again. Any
      // other error is passed on.
      if (!(refusal instanceof Refusal)) throw refusal;
      return c.html(
        delegatePage(world, row, html`<p role="alert" class="card bad">${refusal.message}</p>`),
        refusal.status,
      );
    }
  });
}
