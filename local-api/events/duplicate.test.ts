/*
 * Checks what a duplicated event takes along from its source and what it leaves behind. The tests
 * change the seeded world directly, copy an event over the API through the duplicate helper, and
 * then look at the copy's rows or buy from its shop. A fresh client is made before each test, so
 * changes to the seeded events don't carry over on purpose.
 */
import { beforeEach, expect, test } from "vitest";
import { delegations } from "../orders/delegations.ts";
import { emailTemplates } from "../messaging/email-templates.ts";
import { promotionsOf } from "../marketing/promotions.ts";
import { setCommission } from "../promoters/commission/people.ts";
import { effectiveOf } from "../promoters/commission/settings.ts";
import { salesOf } from "../sales/ledger.ts";
import { signIn, type Client } from "../test-client.ts";
import { alternativeViews } from "./event-rules.ts";
import { heldOf, ticketTypes } from "../tickets/inventory.ts";
import { channels, seasonEvents } from "../tickets/seating/charts.ts";
import { addSeatedEvents } from "../tickets/seating/seed.ts";
import { typesOfEvent } from "../tickets/ticket-types.ts";

let api: Client;
// The void matters: Vitest would treat a function returned from this hook as its cleanup.
beforeEach(() => void (api = signIn()));

const START = "2090-03-04 19:00:00";

/**
 * The copy runs nine hours, from 19:00 until 04:00 the next day, and the expected times below
 * build on that. Optional parts stay behind unless a test names them in copy. Publishing it
 * without a sales start lets the shop sell at once.
 */
async function duplicate(id: string, copy = {}) {
  const about = { displayName: "Next time", startDate: START, endDate: "2090-03-05 04:00:00", salesStartDate: "" };
  const { data } = await api.post(`events/${id}/duplicate`, { data: { attributes: { ...about, copy } } });
  return api.world.events.change(data.id, { salesStartDate: "", status: "published" });
}

const buy = async (slug: string | undefined, typeId: string) =>
  api.app.request(`/_outside/shop/event/${slug}`, {
    method: "POST",
    body: new URLSearchParams({ email: "bo@example.com", [`tickets-${typeId}`]: "1" }),
  });

test.each([
  ["124", "Stalls-A-2"],
  ["121", "Stalls left A1"],
])("the copy of seated event %s sells seats, but none that are kept from sale", async (id, seat) => {
  addSeatedEvents(api.world);
  // Keeps the first seat of event 124 from sale, so a purchase that names no seat should get
  // Stalls-A-2. If the copy lost the channel, it would get Stalls-A-1.
  channels(api.world).create({ eventId: "124", name: "Press", seats: ["Stalls-A-1"] });
  const event = await duplicate(id);
  const [type] = typesOfEvent(api.world, event.id);
  await buy(event.slug, type!.id);
  expect(salesOf(api.world, event.id).orders[0]?.tickets[0]?.seatName).toBe(seat);
  const days = seasonEvents(api.world).all(({ eventId }) => eventId === event.id);
  expect(days.map(({ eventStartsAt }) => eventStartsAt)).toEqual(id === "124" ? [START, "2090-03-05 19:00:00"] : []);
});

test("what only an alternative view sells is hidden in the copy, which has no such view", async () => {
  // Without any view, isOnPage would show this type on the copy's page, so the copy has to hide
  // it.
  alternativeViews(api.world).change("501", { ticketTypes: ["202"] });
  const { id } = await duplicate("101");
  const hidden = typesOfEvent(api.world, id).filter(({ flagHidden }) => flagHidden);
  expect(hidden.map(({ displayName }) => displayName)).toEqual(["General Admission", "Press"]);
});

test("a delegation goes to the copy with its own types, templates and holds, or leaves nothing behind", async () => {
  const { world } = api;
  const types = [
    { ticketTypeId: "202", isGuestTicket: 1, invitationTemplateId: null, maxQuantity: 2 },
    { ticketTypeId: "203", isGuestTicket: 0, invitationTemplateId: "1010", maxQuantity: 3 },
  ];
  await api.post("event/101/inventory-delegation", { data: { attributes: { name: "Label", types } } });
  const heldIn = (eventId: string) =>
    heldOf(
      world,
      typesOfEvent(world, eventId).find((type) => type.displayName === "General Admission")!,
    );
  // The 22 includes the delegation just posted; the plain copy's 20 is lower by the 2 tickets of
  // its first line.
  expect(heldIn("101")).toBe(22);
  expect(heldIn((await duplicate("101")).id)).toBe(20);

  const { id } = await duplicate("101", { delegations: true });
  expect(heldIn(id)).toBe(30);
  const copied = delegations(world)
    .all(({ eventId }) => eventId === id)
    .flatMap((row) => row.types);
  // Comparing the event of every type catches a delegation line that still points at a type of
  // event 101.
  expect(copied.map(({ ticketTypeId }) => ticketTypes(world).find(ticketTypeId)?.eventId)).toEqual([id, id, id, id]);
  // Guest lines were posted without a template, so the other lines alone are checked for one that
  // belongs to the copy.
  const invited = copied.filter(({ isGuestTicket }) => !isGuestTicket);
  expect(invited.map((each) => emailTemplates(world).find(each.invitationTemplateId!)?.eventId)).toEqual([id, id]);
});

test("an offer until midnight ends at midnight in a copy that starts at another hour, whose doors follow the start", async () => {
  const { world } = api;
  // Doors open an hour before the start, so they should open at 18:00 for a copy that starts at
  // 19:00.
  world.events.change("101", { startDate: "2090-01-09 20:30:00", checkInStart: "2090-01-09 19:30:00" });
  const [source] = promotionsOf(world, "101");
  // Three days before the event, at 23:59. The copy keeps the three days and the clock time;
  // shifting by the exact distance would give 22:29 instead.
  source!.endDate = typesOfEvent(world, "101")[0]!.salesEnd = "2090-01-06 23:59:00";
  const event = await duplicate("101", { promotions: true });
  expect(event.checkInStart).toBe("2090-03-04 18:00:00");
  expect(promotionsOf(world, event.id)[0]!.endDate).toBe("2090-03-01 23:59:00");
  expect(typesOfEvent(world, event.id)[0]!.salesEnd).toBe("2090-03-01 23:59:00");
});

// In the first case sales end at the start, on the event's only day, so they follow the copy's
// start. In the second they end on a later day, one hour before the end, so they land one hour
// before the copy's end at 04:00.
test.each([
  ["2090-01-09 22:00:00", "2090-01-09 19:00:00", "2090-03-04 19:00:00"],
  ["2090-01-31 18:00:00", "2090-01-31 17:00:00", "2090-03-05 03:00:00"],
])(
  "of an event until %s, the sales that end at %s do so at %s in its copy",
  async (endDate, salesEndDate, expected) => {
    api.world.events.change("101", { startDate: "2090-01-09 19:00:00", endDate, salesEndDate });
    expect(await duplicate("101")).toMatchObject({ salesEndDate: expected });
  },
);

test("a copy of an event whose new day is still hidden takes along what was set for either day", async () => {
  const days = {
    startDate: "2090-01-09 19:00:00",
    endDate: "2090-01-09 22:00:00",
    checkInStart: "2090-01-09 18:00:00",
  };
  const postponed = { flagPostponed: true, flagPostponedDateHidden: true, postponedStart: "2090-02-20 19:00:00" };
  // No new end is set here, so the three hours from 19:00 to 22:00 carry over to the new day.
  // Sales thus stop at the planned end and move to the copy's end, while the doors still go by the
  // old start.
  api.world.events.change("101", { ...days, ...postponed, salesEndDate: "2090-02-20 22:00:00" });
  expect(await duplicate("101")).toMatchObject({
    checkInStart: "2090-03-04 18:00:00",
    salesEndDate: "2090-03-05 04:00:00",
  });
});

test("the copy pays its promoters as the event does, by its own ticket types", async () => {
  const { world } = api;
  setCommission(world, { scope: "event", id: "101" }, { mode: "structure", structureId: "6", at: 0, by: "Mara" });
  const { id } = await duplicate("101");
  const { structure } = effectiveOf(world, { scope: "event", id });
  // The structure must belong to the copy, and so must the ticket type in its terms; otherwise the
  // commission would refer to types that the copy doesn't sell.
  expect(structure).toMatchObject({ name: "By ticket type", eventId: id });
  const [own] = structure!.versions[0]!.terms.ticket_types!;
  expect(ticketTypes(world).find(own!.ticket_type_id)).toMatchObject({ eventId: id });
});
