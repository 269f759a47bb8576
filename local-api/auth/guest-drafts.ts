/*
 * Keeps event drafts that visitors typed before signing in, and turns them into draft events of a
 * brand. Saving gives a token that is also the row's id, and the other routes find the draft by
 * it. Claiming ties the row to the signed-in user; claiming into a brand creates an event, fills
 * it from the draft and removes the row. A second way to a draft event, which copies the seeded
 * one, is exported for other areas.
 */
import type { Context } from "hono";
import type { GuestDraft } from "../../src/auth/guest-draft-service.ts";
import type { EventWizardValues } from "../../src/events/wizard/wizard-values.ts";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { currencyOf, freeSlug, readApiTime } from "../events/event-rules.ts";
import { createEvent } from "../events/events.ts";
import { slugOf } from "../names.ts";
import { brandFor } from "../rights.ts";
import { seedEvents } from "../seed.ts";
import { table } from "../table.ts";
import { addOns, ticketTypes } from "../tickets/inventory.ts";
import type { EventRow, World } from "../world.ts";
import { newToken } from "./one-time.ts";
import { visitorOf } from "./team-invitations.ts";

/**
 * The id is the token that the browser holds; userId stays unset until somebody claims the draft.
 */
const drafts = table<{ id: string; draft: GuestDraft; userId?: string }>();

/** A brand's draft event of that name; what the values leave out is as in the seeded draft. */
export function createDraftEvent(world: World, ownerId: string, displayName: string, values: Partial<EventRow> = {}) {
  const model = seedEvents(world.now()).find((event) => event.flagDraft);
  if (!model) throw new Error("The seed has no draft event.");
  const names = { displayName, shortName: displayName.slice(0, 17), slug: slugOf(displayName), descriptions: {} };
  // The spread order decides who wins: the names replace the seeded ones, `values` may replace
  // either, and ownerId comes last so that nothing in `values` can change the owner.
  return world.events.create({ ...model, ...names, ...values, ownerId });
}

/** Gives the event what was typed, unchecked: the wizard asks about whatever is missing or wrong. */
function fillIn(world: World, event: EventRow, { displayName, values }: GuestDraft): void {
  // The type is only a promise about what the text holds, hence the defaults below; text that
  // isn't JSON throws here.
  const typed: Partial<EventWizardValues> = JSON.parse(values);
  const { venueName = "", streetNumber, street, city, state, postalCode, country, latitude, longitude } = typed;
  const { eventType, timezone = event.timezone, createdFrom, tickets = [], tableTypes = [], addons = [] } = typed;
  const shortName = displayName.slice(0, 17);
  // An empty displayName makes the first source an empty text, which Object.assign skips, so the
  // event keeps the name and slug it already had.
  Object.assign(event, displayName && { displayName, shortName, slug: freeSlug(world, displayName) }, {
    eventType,
    timezone,
    createdFrom: createdFrom ?? undefined,
    minimumAge: Number(typed.minimumAge ?? 0),
    startDate: readApiTime(typed.startDate) ?? "",
    endDate: readApiTime(typed.endDate) ?? "",
    currency: currencyOf(typed.currency?.currency ?? "") ?? event.currency,
    venue: { displayName: venueName, streetNumber, street, city, state, postalCode, country, latitude, longitude },
  });

  // Converts to the currency's minor units: with two decimal places "12.50" becomes 1250. Text
  // that isn't a number gives NaN, which ends as 0. It reads event.currency, so it must be called
  // after the assignment above.
  const minor = (price: string) => Math.round(Number(price) * 10 ** (event.currency?.decimal_places ?? 2)) || 0;
  // Empty, zero and non-numeric texts all become undefined, so the fallback is chosen at the call:
  // 0 for a ticket's inventory, null for an add-on's stock.
  const count = (text?: string) => Number(text) || undefined;
  // Tickets and tables share one numbering. With two tickets and one table the places are 0, 1 and
  // 2, so place 2 is known to be a table and gets sortOrder 3. A row without a name is skipped but
  // keeps its place, which leaves a gap in the order.
  [...tickets, ...tableTypes].forEach((row, place) => {
    if (!row.displayName.trim()) return;
    ticketTypes(world).create({
      eventId: event.id,
      kind: place < tickets.length ? "ticket" : "table",
      displayName: row.displayName.trim(),
      description: row.description,
      faceValue: minor(row.faceValue),
      maxInventory: count(row.maxInventory) ?? 0,
      ...(place >= tickets.length && {
        seats: count(row.seats),
        minGuests: count(row.minGuests),
        maxGuests: count(row.maxGuests),
      }),
      flagRefundedUponCheckIn: row.flagRefundedUponCheckIn,
      sortOrder: place + 1,
      active: true,
      quantityIncrement: 1,
      flagAlwaysAvailable: row.flagAlwaysAvailable ?? true,
      ticketScanRules: row.ticketRules?.ticket_scan_rules.map((rule) => ({ ...rule, quantity: rule.quantity ?? 1 })),
    });
  });
  // Add-ons are numbered from 1 on their own, and unlike the rows above they are kept even without
  // a name.
  addons.forEach(({ name, description, price, stock, flagLimitToTicketQuantity }, place) =>
    addOns(world).create({
      name,
      description,
      flagLimitToTicketQuantity,
      eventId: event.id,
      faceValue: minor(price),
      stock: count(stock) ?? null,
      sortOrder: place + 1,
      active: true,
      prerequisiteTicketTypeIds: null,
      maxQuantity: null,
      limitPerTicket: null,
      withholdFromResale: false,
    }),
  );
}

export function addGuestDraftRoutes({ app, world }: Api): void {
  async function find(c: Context) {
    const row = drafts(world).find((await readAttributes<{ token?: string }>(c)).token);
    // A row claimed by somebody else reads as missing, the same as an unknown token.
    return !row?.userId || row.userId === visitorOf(c, world)?.id ? row : undefined;
  }

  async function open(c: Context) {
    const row = await find(c);
    if (!row) throw new Refusal(410, "This draft is no longer there");
    return row;
  }

  app.post("/api/guest-event-drafts/save", async (c) => {
    const { values, displayName, templateId } = await readAttributes<GuestDraft>(c);
    // A found row replaces the new id and keeps its userId, then the new draft replaces the old
    // one. Without a match the fresh token stands, so saving never fails for an unknown token but
    // starts another draft.
    const { id } = drafts(world).add({
      id: newToken(),
      ...(await find(c)),
      draft: { values, displayName, templateId },
    });
    return c.json({ data: { token: id } });
  });

  app.post("/api/guest-event-drafts/pending", async (c) => c.json({ data: (await open(c)).draft }));

  app.post("/api/guest-event-drafts/claim", async (c) => {
    const row = await open(c);
    // The assignment is the whole claim and nothing is written back, so it relies on the table
    // handing out its stored rows.
    row.userId = userOf(c, world).id;
    return c.json({ data: row.draft });
  });

  app.post("/api/guest-event-drafts/claim-into-brand", async (c) => {
    const user = userOf(c, world);
    const { id, draft } = await open(c);
    const { brandId } = await readAttributes<{ brandId?: string }>(c);
    const brand = brandFor(c, "brand.createEvents", String(brandId));
    const event = createEvent(world, user, { owner: brand.id, flagDraft: true, displayName: "Untitled event" });
    fillIn(world, event, draft);
    // Removed last, so a throw from any step before this leaves the draft to be claimed again.
    drafts(world).remove(id);
    return c.json({ data: { eventId: event.id, templateId: draft.templateId } });
  });
}
