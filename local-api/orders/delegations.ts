import type { Context } from "hono";
import { html } from "hono/html";
import type { AllocationDraft } from "../../src/orders/delegation-service.ts";
import { readAttributes, Refusal, refuseFields, toResource } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { newToken } from "../auth/one-time.ts";
import { emailTemplates } from "../messaging/email-templates.ts";
import { outsidePage, readForm } from "../outside/frame.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";
import { isLive, sum } from "../sales/figures.ts";
import { salesOf } from "../sales/ledger.ts";
import type { Person } from "../sales/records.ts";
import { issueGuestTickets } from "../sales/writes.ts";
import { table } from "../table.ts";
import { countProblem, isCount } from "../tickets/checks.ts";
import { ticketTypeOf } from "../tickets/inventory.ts";
import type { World } from "../world.ts";
import { emailProblem, rowProblems, typeNameOf } from "./guest-lists.ts";
import { ANY_TICKETS, invitations, invite } from "./invitation-records.ts";

type AllocationRow = AllocationDraft & { id: string; maxQuantity: number };
type AccessRow = Person & { id: string; token: string };

export interface DelegationRow {
  id: string;
  eventId: string;
  name: string;
  types: AllocationRow[];
  access: AccessRow[];
}

const DELEGATE_PATH = "/_outside/delegation";

const accessFor = ({ firstName, lastName, email }: Person): AccessRow => {
  return { id: crypto.randomUUID(), token: newToken(), firstName, lastName, email };
};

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

function issuedOf(world: World, { id, eventId }: DelegationRow, allocation: AllocationRow): number {
  if (!allocation.isGuestTicket) {
    const own = invitations(world).all((row) => row.allocationId === allocation.id && row.status !== "withdrawn");
    return sum(own, ({ maxQuantity }) => maxQuantity);
  }
  const tickets = salesOf(world, eventId).orders.flatMap((order) => (order.delegationId === id ? order.tickets : []));
  return tickets.filter((ticket) => isLive(ticket) && ticket.typeId === allocation.ticketTypeId).length;
}

function show(c: Context, row: DelegationRow) {
  const { world } = c.var;
  const types = row.types.map((each) => {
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
  const { firstName = "", lastName = "", email = "" } = typed;
  const [guest, quantity] = [{ firstName, lastName, email }, Number(typed.quantity)];
  const allocation = row.types.find(({ id }) => id === typed.allocation);
  if (!allocation || emailProblem(email) || !isCount(quantity, 1)) throw new Refusal(422, "Fill in every field");
  const left = allocation.maxQuantity - issuedOf(world, row, allocation);
  if (quantity > left) throw new Refusal(422, `You have ${left} of these left`);
  const { ticketTypeId: typeId, invitationTemplateId } = allocation;
  if (allocation.isGuestTicket) {
    const order = { buyer: guest, tickets: [{ typeId, quantity }], delegationId: row.id };
    return void issueGuestTickets(world, world.events.find(row.eventId)!, [order]);
  }
  const { subject, body } = emailTemplates(world).find(invitationTemplateId ?? "") ?? {};
  const under = { eventId: row.eventId, delegationId: row.id, allocationId: allocation.id };
  const tickets = { ...ANY_TICKETS, ticketTypeIds: [typeId], maxQuantity: quantity, maxUses: quantity };
  invite(world, { ...under, ...tickets, invitee: guest, invitedBy, subject, body });
}

function delegatePage(world: World, row: DelegationRow, outcome?: unknown) {
  const option = (each: AllocationRow) =>
    html`<option value="${each.id}">
      ${typeNameOf(world, each.ticketTypeId)}, ${each.isGuestTicket ? "guest ticket" : "invitation"}
      (${each.maxQuantity - issuedOf(world, row, each)} left)
    </option>`;
  return outsidePage(
    row.name,
    html`<p>${world.events.find(row.eventId)?.displayName}</p>
      ${outcome}
      <form method="post">
        <label
          >Tickets
          <select name="allocation">
            ${row.types.map(option)}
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
    refuseFields({
      name: !name.trim() && "Required",
      types: !types.length && "Required",
      ...rowProblems("types", types, ({ maxQuantity, isGuestTicket, invitationTemplateId }) => ({
        maxQuantity: countProblem(maxQuantity, 1),
        invitationTemplateId:
          !isGuestTicket && emailTemplates(world).find(invitationTemplateId ?? "")?.eventId !== event.id && "Required",
      })),
    });
    const row = oncePerRequestKey(c, world, () => {
      const made = delegations(world).create({ eventId: event.id, name, types: [], access: [] });
      return Object.assign(made, { types: types.map((each, place) => ({ ...each, id: `${made.id}-${place + 1}` })) });
    });
    return c.json({ data: show(c, row) }, 201);
  });

  app.post("/api/event/inventory-delegation/:id/access", async (c) => {
    const row = managed(c);
    const { access = [] } = await readAttributes<{ access?: (Person & { id?: string })[] }>(c);
    refuseFields(rowProblems("access", access, ({ email }) => ({ email: emailProblem(email) })));
    oncePerRequestKey(c, world, () => {
      row.access = access.map((entry) => row.access.find(({ id }) => id === entry.id) ?? accessFor(entry));
    });
    return c.json({ data: show(c, row) });
  });

  app.post("/api/event/inventory-delegation-type/:id/update", async (c) => {
    const isNamed = ({ id }: AllocationRow) => id === c.req.param("id");
    const row = managed(c, ({ types }) => types.some(isNamed));
    const allocation = row.types.find(isNamed)!;
    const { maxQuantity } = await readAttributes<{ maxQuantity: number }>(c);
    const issued = issuedOf(world, row, allocation);
    refuseFields({
      maxQuantity: countProblem(maxQuantity) || (maxQuantity < issued && `${issued} have been issued already`),
    });
    allocation.maxQuantity = maxQuantity;
    return c.body(null, 204);
  });

  app.delete("/api/event/inventory-delegation/:id", (c) => {
    delegations(world).remove(managed(c).id);
    return c.body(null, 204);
  });

  app.on(["GET", "POST"], `${DELEGATE_PATH}/:token`, async (c) => {
    const isHolder = ({ token }: AccessRow) => token === c.req.param("token");
    const [row] = delegations(world).all(({ access }) => access.some(isHolder));
    if (!row) return c.html(outsidePage("Delegation", html`<p class="card">This link no longer works.</p>`), 404);
    if (c.req.method === "GET")
      return c.html(delegatePage(world, row, "sent" in c.req.query() && html`<p class="card good">Sent</p>`));
    try {
      issue(world, row, row.access.find(isHolder)!, await readForm(c));
      return c.redirect(`${c.req.path}?sent`, 303);
    } catch (refusal) {
      if (!(refusal instanceof Refusal)) throw refusal;
      return c.html(
        delegatePage(world, row, html`<p role="alert" class="card bad">${refusal.message}</p>`),
        refusal.status,
      );
    }
  });
}
