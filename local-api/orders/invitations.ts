/*
 * Sends personal invitations now or at a set time, creates invitation links, and lists, reminds,
 * resends and cancels what was sent. Both kinds share one table: a row with an invitee is a
 * personal invitation, and a row without one is a link. Rows leave through show, which adds the
 * derived status, ticket names and order ids. The handlers check the "event.guests" right before
 * they answer or write, and the sending and creating ones write inside once.
 */
import type { Context } from "hono";
import type { InvitationSending, LinkDraft, Reminder, TicketChoices } from "../../src/orders/invitation-service.ts";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { momentAt } from "../events/event-rules.ts";
import { hasUnsubscribed, ticketHoldersOf } from "../messaging/audiences.ts";
import { nameOf } from "../names.ts";
import { joinCheckout } from "../outside/checkout.ts";
import { pageOf, searchIn } from "../paging.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { addResource } from "../resource.ts";
import { eventFor } from "../rights.ts";
import { countProblem } from "../tickets/checks.ts";
import { isCancelled, ticketTypeOf, ticketTypes } from "../tickets/inventory.ts";
import { toApiTime } from "../times.ts";
import type { EventRow, World } from "../world.ts";
import { emailProblem, rowProblems, sortedBy, typeNameOf } from "./guest-lists.ts";
import { buyingByInvitation, invitations, invite, linkOf, mailInvitation, ordersOf } from "./invitation-records.ts";
import { scheduledInvitations, statusOf, typeIdsOf, type InvitationRow } from "./invitation-records.ts";

type ForEvent<Fields> = Partial<Fields> & { relationships?: { event?: { data?: { id?: string } } } };

/**
 * Keeps these three fields and drops whatever else was sent, so callers may pass the whole
 * request. The results of ticketTypeOf are thrown away: the lookup is there to stop a request that
 * names a type it can't find for this event.
 */
function choicesOf(world: World, event: EventRow, sent: Partial<TicketChoices>): TicketChoices {
  const { ticketTypeIds = [], hiddenTicketTypeIds = [], ticketHold = "" } = sent;
  const choices = { ticketTypeIds, hiddenTicketTypeIds, ticketHold };
  for (const id of typeIdsOf(choices)) ticketTypeOf(world, event, id);
  return choices;
}

/**
 * Recipients and link drafts share these limits. The keys equal the names of the sent fields, so a
 * problem is reported on the field that caused it.
 */
const limitProblems = ({ maxQuantity, maxUses }: { maxQuantity: number; maxUses: number }) => ({
  maxQuantity: countProblem(maxQuantity, 1),
  maxUses: countProblem(maxUses, 1),
});

/**
 * A type without a name keeps its entry in ticketTypes but is left out of the joined text: the
 * names "Adult", undefined and "Child" give "Adult, Child".
 */
function typesOf(world: World, choices: TicketChoices) {
  const types = typeIdsOf(choices).map((id) => ({ id, name: typeNameOf(world, id) }));
  const names = types.flatMap(({ name }) => name || []);
  return { ticketTypes: types, ticketType: names.join(", ") };
}

/**
 * Link rows come through here too, hence the optional invitee. SORTED_BY and the search below
 * refer to these field names, so rename them together.
 */
const show = (world: World, row: InvitationRow) => ({
  id: row.id,
  first_name: row.invitee?.firstName,
  last_name: row.invitee?.lastName,
  email: row.invitee?.email,
  invited_by_first_name: row.invitedBy.firstName,
  invited_by_last_name: row.invitedBy.lastName,
  status: statusOf(world, row),
  ...typesOf(world, row),
  maxQuantity: row.maxQuantity,
  order_ids: ordersOf(world, row)
    .map(({ id }) => id)
    .join(", "),
  created_at: toApiTime(row.createdAt),
});

/**
 * Translates the sort keys of a request into the fields of show. A key that isn't listed, such as
 * "email" or "created_at", is used as it is.
 */
const SORTED_BY: Record<string, string | undefined> = {
  name: "first_name",
  invited_by: "invited_by_first_name",
  ticket_type: "ticketType",
  max_quantity: "maxQuantity",
  orders_str: "order_ids",
};

export function addInvitationRoutes(api: Api): void {
  const { app, world } = api;
  const personal = (event: EventRow) => invitations(world).all((row) => row.eventId === event.id && !!row.invitee);
  // A refusal thrown by write leaves before the answer is built. What write returns is ignored, so
  // a handler can't pass data back this way.
  const once = (c: Context, write: () => void, message?: string) => {
    oncePerRequestKey(c, world, write);
    return c.json({ data: {}, message });
  };
  // The event id comes from the row, so the right can't be checked before the row is found. Links
  // get the same 404 as unknown ids, and a withdrawn invitation gets no further, which also stops
  // a second cancelling.
  function running(c: Context): InvitationRow {
    userOf(c, world);
    const row = invitations(world).find(c.req.param("id"));
    if (!row?.invitee) throw new Refusal(404, "This invitation doesn't exist");
    eventFor(c, "event.guests", row.eventId);
    if (row.status === "withdrawn") throw new Refusal(422, "This invitation has been cancelled");
    return row;
  }

  joinCheckout(world, buyingByInvitation(world));

  app.get("/api/events/:id/relationships/invitations", (c) => {
    const query = c.req.query();
    // Without the option, each row passes. A repeated option works as a choice: "sent" and
    // "clicked" together keep rows of either status. A row without a value is compared as the
    // empty string.
    const admits = (key: string, value = "") => c.req.queries(`options[filter_by][${key}][]`)?.includes(value) ?? true;
    // Rows are shown before they are searched and sorted, because both work on derived values such
    // as ticket names, which the table doesn't hold.
    const rows = personal(eventFor(c, "event.guests"))
      .filter((row) => admits("delegation_id", row.delegationId) && admits("status", statusOf(world, row)))
      .map((row) => ({ ...show(world, row), texts: [nameOf(row.invitee!), nameOf(row.invitedBy)] }));
    const found = searchIn(rows, query, (row) => [
      ...row.texts,
      row.email,
      row.ticketType,
      row.status,
      `${row.maxQuantity}`,
    ]);
    const key = query["options[sort_by]"] || "created_at";
    // "ticket_type" reads row.ticketType, for example, while "status" isn't in the map and reads
    // row.status.
    const sorted = sortedBy(found, (row) => Reflect.get(row, SORTED_BY[key] ?? key), query["options[sort_order]"]);
    const { rows: data, total } = pageOf(sorted, query);
    return c.json({ data: { data, total } });
  });

  app.post("/api/invitations", async (c) => {
    const {
      subject = "",
      body = "",
      recipients = [],
      schedule_date,
      ...sent
    } = await readAttributes<ForEvent<InvitationSending>>(c);
    const event = eventFor(c, "event.guests", sent.relationships?.event?.data?.id ?? "");
    // The message is fixed here, before the write, so an immediate and a scheduled sending use the
    // same content.
    const message = { eventId: event.id, subject, body, ...choicesOf(world, event, sent) };
    const invitedBy = userOf(c, world);
    // May run long after the request has been answered, so it uses values read beforehand and
    // doesn't touch the request context.
    function send() {
      for (const { first_name: firstName, last_name: lastName, email, maxQuantity, maxUses } of recipients)
        invite(world, { ...message, invitee: { firstName, lastName, email }, invitedBy, maxQuantity, maxUses });
    }
    return once(c, () => {
      // A missing or empty schedule_date leaves due falsy, which means sending at once.
      const due = schedule_date && momentAt(event, schedule_date);
      // The time test is written as "not later than now", so the present moment is refused, and so
      // is an invalid date, for which any comparison is false.
      refuseFields({
        subject: !subject.trim() && "Required",
        body: !body.trim() && "Required",
        recipients: !recipients.length && "Required",
        ...rowProblems("recipients", recipients, (row) => ({ email: emailProblem(row.email), ...limitProblems(row) })),
        schedule_date: due && !(due > world.now()) && "Choose a time in the future",
      });
      if (!due) return send();
      const { id } = scheduledInvitations(world).create({ ...message, recipients, schedule_date });
      world.clock.at(due, () => {
        // Things may have changed since the request, so the event is looked up again when the time
        // comes.
        const takesPlace = !!world.events.find(event.id) && !isCancelled(event);
        const typeIds = typeIdsOf(message);
        // One remaining type is enough: with A and B chosen and B deleted, the invitations still
        // go out. An invitation that names no type passes as well.
        const isAnyLeft = !typeIds.length || typeIds.some((typeId) => ticketTypes(world).find(typeId));
        // The removal comes last, so it happens just when the other conditions hold. It also
        // decides the sending: a row already removed through the resource below sends nothing.
        if (takesPlace && isAnyLeft && scheduledInvitations(world).remove(id)) send();
      });
    });
  });

  addResource(api, {
    path: "events/:eventId/scheduled-invitations",
    table: scheduledInvitations,
    may: "event.guests",
    only: ["list", "remove"],
    // The soonest sending comes first.
    arrange: (rows) => sortedBy(rows, (row) => row.schedule_date, "asc"),
    show: (row) => ({ ...row, ...typesOf(world, row) }),
  });

  app.post("/api/events/:id/invitations/reminder", async (c) => {
    const event = eventFor(c, "event.guests");
    const { option, custom_subject: subject, custom_template: text } = await readAttributes<Reminder>(c);
    const isNew = option === "new";
    // Subject and text are demanded for the "new" option alone. Otherwise mailInvitation gets no
    // replacement for its message.
    refuseFields({ custom_subject: isNew && !subject && "Required", custom_template: isNew && !text && "Required" });
    return once(c, () => {
      // Some have bought without their invitation's link.
      const known = new Set(ticketHoldersOf(world, event).map(({ to }) => to));
      // Unsubscribing is looked up by the event's owner, not by the event. The address arrives in
      // lower case, so that capitals in an invitation don't hide a purchase.
      const isWaiting = (email: string) => !known.has(email) && !hasUnsubscribed(world, event.ownerId, email);
      const waiting = personal(event).filter(
        (row) => ["sent", "clicked"].includes(statusOf(world, row)) && isWaiting(row.invitee!.email.toLowerCase()),
      );
      if (!waiting.length) throw new Refusal(422, "Nobody is left to remind");
      for (const row of waiting) mailInvitation(world, row, isNew ? { subject, text } : undefined);
    });
  });

  app.post("/api/invitation/:id/resend", (c) => {
    const row = running(c);
    return once(c, () => mailInvitation(world, row));
  });

  app.delete("/api/invitation/:id/cancel", (c) => {
    const row = running(c);
    // The derived status is asked, not row.status, since orders count here.
    if (statusOf(world, row) === "bought") throw new Refusal(422, "Tickets have been bought with this invitation");
    // The row stays in the table, and running recognises it by this status.
    row.status = "withdrawn";
    return c.json({ message: `The invitation of ${nameOf(row.invitee!)} is cancelled` });
  });

  app.get("/api/:id/get-invitations", (c) => {
    const event = eventFor(c, "event.guests");
    const links = invitations(world).all((row) => row.eventId === event.id && !row.invitee);
    const data = links.map((row) => {
      // Resolving against the request's address makes a relative link absolute, on the host that
      // the caller used.
      const link = new URL(linkOf(world, row), c.req.url).href;
      return { ...show(world, row), description: row.description, maxUses: row.maxUses, link };
    });
    return c.json({ data });
  });

  app.post("/api/create-invitations", async (c) => {
    const sent = await readAttributes<ForEvent<{ invitations: LinkDraft[] }>>(c);
    const event = eventFor(c, "event.guests", sent.relationships?.event?.data?.id ?? "");
    // All drafts are checked before the first link is created, so one bad draft refuses the whole
    // request and leaves no half of it behind.
    const links = (sent.invitations ?? []).map(({ description, maxQuantity, maxUses, ...choices }) => {
      refuseFields(limitProblems({ maxQuantity, maxUses }));
      return { description, maxQuantity, maxUses, ...choicesOf(world, event, choices) };
    });
    return once(c, () => {
      // No invitee is passed, which is what makes these rows links.
      for (const link of links) invite(world, { ...link, eventId: event.id, invitedBy: userOf(c, world) });
    });
  });
}
