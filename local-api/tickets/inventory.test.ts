/*
 * Tests the inventory of events: ticket types, add-ons and their groups, through API requests and
 * through direct calls on the world. Every test begins with a new World, so changes don't leak
 * from one to the next. send signs a user in and makes one request, while inventory takes a
 * snapshot to compare before and after. The expected numbers rest on the seeded rows, such as type
 * 202 of event 101, so a change to the seed can break them.
 */
import { beforeEach, expect, test } from "vitest";
import { SESSION } from "../api.ts";
import { soldOf } from "../sales/ledger.ts";
import { cancelOrder, placeOrder } from "../sales/writes.ts";
import { createApi } from "../server.ts";
import { World } from "../world.ts";
import { ticketCategories } from "./categories.ts";
import { copyInventory } from "./copy.ts";
import { addOnGroups, addOns, buyableOf, heldOf, soldNameOf, stockOf, ticketTypes } from "./inventory.ts";
import { giftCards } from "./passes/gift-cards.ts";
import { groupNameOf } from "./passes/holders.ts";
import { memberships } from "./passes/memberships.ts";

let world: World;
beforeEach(() => void (world = new World()));

const [OWNER, PROMOTER] = ["1", "3"];

/**
 * The request is written as method and path with a space between. Each call builds a new API on
 * the same world and opens a new session, so a retry can't lean on anything kept in the previous
 * API object or session.
 */
async function send(request: string, attributes: object = {}, { userId = OWNER, key = "" } = {}) {
  const [method, path] = request.split(" ");
  const relationships = { event: { data: { id: "101" } } };
  const answer = await createApi(world).request(`/api/${path}`, {
    method,
    headers: { [SESSION]: world.sessions.create({ userId, pendingTwoFactor: false }).id, "Idempotency-Key": key },
    body: JSON.stringify({ data: { attributes, relationships }, relationships }),
  });
  return { status: answer.status, text: await answer.text() };
}

/**
 * Cloned because rows are changed in place: without the copy, before and after would be the same
 * objects and always equal.
 */
const inventory = () => structuredClone([ticketTypes(world).all(), addOns(world).all(), addOnGroups(world).all()]);
const ticket = { displayName: "Late Entry", faceValue: 900, maxInventory: 10 };
const addOn = { name: "Cap", price: 900, stock: 10 };

const creates = [
  ["POST event/101/ticket-type", ticket],
  ["POST tables", ticket],
  ["POST add_ons", { ...addOn, variants: [{ name: "Red", stock: 1 }] }],
] as const;

test.each([
  ["Dome show", "Child", "Dome show: Child"],
  ["Star tour", "Star tour", "Star tour"],
  [undefined, "Standing", "Standing"],
])("a ticket of the group %s with the name %s is sold as %s", (slotGroupName, displayName, name) => {
  expect(soldNameOf({ slotGroupName, displayName })).toBe(name);
});

test.each(creates)("%s creates one row however often it is retried", async (request, attributes) => {
  const first = await send(request, attributes, { key: "once" });
  const created = inventory();
  expect(first.status).toBe(201);
  // The retry must give the same status and body as the first answer, and the inventory below must
  // not have grown.
  expect(await send(request, attributes, { key: "once" })).toEqual(first);
  expect(inventory()).toEqual(created);
});

test.each([
  ...creates,
  ["PATCH tables/212", { active: false }],
  ["DELETE event/101/ticket-type/205", {}],
  ["PATCH add_on_groups/451", { active: false }],
  ["DELETE add_ons/405", {}],
] as const)(
  "%s is refused to a promoter, and to everybody once the event is cancelled",
  async (request, attributes) => {
    const before = inventory();
    // The promoter is tried while the event still runs, so the 403 can't come from the
    // cancellation. The owner is tried after it.
    expect((await send(request, attributes, { userId: PROMOTER })).status).toBe(403);
    world.events.change("101", { flagCancelled: true });
    expect((await send(request, attributes)).text).toContain("event_cancelled");
    expect(inventory()).toEqual(before);
  },
);

// The first two limits belong together: with 232 sold and held, as in the stock test further down,
// a stock of at least 5 means a total of at least 237.
test.each([
  ["PATCH event/101/ticket-type/202", { maxInventory: 236 }, "at least 237"],
  ["PATCH event/101/ticket-type/202", { stock: 4 }, "at least 5"],
  ["PATCH event/101/ticket-type/202", { faceValue: 19.99 }, "whole number"],
  ["PATCH event/101/ticket-type/202", { flagRefundedUponCheckIn: true }, "once tickets are sold"],
  ["PATCH event/101/ticket-type/202", { displayName: " balcony" }, "already exists"],
  ["PATCH event/102/ticket-type/202", { active: false }, "doesn't exist"],
  ["DELETE event/101/ticket-type/203", {}, "existing orders"],
  ["DELETE event/101/ticket-type/204", {}, "in cart"],
  ["PATCH add_ons/404", { stock: 1 }, "in carts"],
  ["DELETE add_on_groups/451", {}, "has been sold"],
  [
    "POST add_ons",
    {
      ...addOn,
      variants: [
        { name: "A", stock: 1 },
        { name: "B", stock: -1 },
      ],
    },
    "whole number",
  ],
])("%s with %j is refused whole", async (request, attributes, reason) => {
  // Whole means that nothing is kept of a refused request: with the variants A and B, the valid A
  // must not be created either.
  const before = inventory();
  expect((await send(request, attributes)).text).toContain(reason);
  expect(inventory()).toEqual(before);
});

test("an add-on of a cancelled order can't be deleted: it may still have to be paid back", async () => {
  // The add-on is a new row copied from 401, and its sale is the order placed and cancelled below.
  const { id } = addOns(world).create({ ...addOns(world).find("401")!, name: "Cap" });
  const buyer = { firstName: "Robin", lastName: "Ashby", email: "robin@post.example" };
  const addOnLines = [{ typeId: id, quantity: 1 }];
  cancelOrder(world, placeOrder(world, world.events.find("101")!, { buyer, tickets: [], addOns: addOnLines }));
  expect((await send(`DELETE add_ons/${id}`)).text).toContain("has been sold");
});

test("a new stock is what is left to sell, beside what is sold and held", async () => {
  // change returns the live row, so the last line reads the total that the request has set: 30 to
  // sell beside 212 and 20 makes 262.
  const row = ticketTypes(world).change("202", { flagSoldOut: true });
  const { text } = await send("PATCH event/101/ticket-type/202", { stock: 30 });
  expect(JSON.parse(text).data.attributes).toMatchObject({ stock: 30, realStock: 30 });
  expect([stockOf(world, row), row.maxInventory]).toEqual([30, 30 + 212 + 20]);
});

test.each([
  ["Sponsor guests", 6],
  ["Radio crew", 0],
])("of a hold that is replaced by 6 for %s, whoever was invited to it can buy %i", async (description, left) => {
  const type = ticketTypes(world).change("202", {
    ticketHolds: [{ id: "1", description: "Sponsor guests", quantity: 20 }],
  });
  const buyer = { firstName: "Robin", lastName: "Ashby", email: "robin@post.example" };
  placeOrder(world, world.events.find("101")!, { buyer, tickets: [{ typeId: "202", quantity: 5, holdId: "1" }] });
  // The new hold is sent without an id, so the description is what ties it to the old one. Under
  // the same name the old invitation can buy all 6, and the 5 bought earlier don't count against
  // them; under another name it can buy none.
  await send("PATCH event/101/ticket-type/202", { ticketHolds: [{ description, quantity: 6 }] });
  expect([buyableOf(world, type, "1"), heldOf(world, type)]).toEqual([left, 6]);
});

test("what is for a group of time slots follows it to its new name, and not a single slot that moves", async () => {
  const [plan, card] = [memberships(world).find("2")!, giftCards(world).find("2")!];
  // The slots are picked before any is renamed, as they leave group 300 one at a time.
  const [first, ...others] = ticketTypes(world).all(({ slotGroupId }) => slotGroupId === "300");
  const rename = ({ id }: { id: string }) =>
    send(`PATCH event/104/ticket-type/${id}`, { slotGroupName: "Wheel throwing" });
  await rename(first!);
  expect([plan.base[0]?.ticketTypeGroupId, card.ticketGroupId]).toEqual(["300", "300"]);
  // One request after another, because the plan and the gift card should follow when the last slot
  // has left the old group. After the first slot alone both still point to 300.
  for (const slot of others) await rename(slot);
  const groupId = first!.slotGroupId;
  expect([plan.base[0]?.ticketTypeGroupId, card.ticketGroupId]).toEqual([groupId, groupId]);
  expect(groupNameOf(world, "104", groupId)).toBe("Wheel throwing");
});

test("a duplicate of an event gets its inventory unsold, tied to its own types and dates", () => {
  const copyOf = (id: string) => {
    const source = world.events.find(id)!;
    // Only the day changes: slice(11) keeps the time that follows the date and the space. The copy
    // of event 104 is later expected to check in at 10:00 on the new day.
    const target = world.events.create({ ...source, startDate: `2040-06-01 ${source.startDate?.slice(11)}` });
    copyInventory(world, source, target);
    return (row: { eventId: string }) => row.eventId === target.id;
  };
  // The category is given to a type before the copy is made, so that there is a link to follow:
  // the copied type must point to the copied category.
  ticketTypes(world).change("203", {
    categoryId: ticketCategories(world).create({ eventId: "101", name: "Seats" }).id,
  });
  const ofConcert = copyOf("101");
  const types = ticketTypes(world).all(ofConcert);
  // Types without a category become empty lists and drop out, which leaves the one id to compare.
  expect(types.flatMap(({ categoryId }) => categoryId ?? [])).toEqual([ticketCategories(world).all(ofConcert)[0]?.id]);
  expect(types.map((type) => soldOf(world, type))).toEqual(Array(7).fill(0));
  const [, drinks, shirt] = addOns(world).all(ofConcert);
  // Looked up among the copied types, so ids that still pointed to the source event's types would
  // leave this list empty.
  const required = types.filter(({ id }) => drinks?.prerequisiteTicketTypeIds?.includes(id));
  expect(required.map(({ displayName }) => displayName)).toEqual(["Balcony", "Stage-side Booth"]);
  expect(shirt).toMatchObject({ stock: 30, addOnGroupId: addOnGroups(world).all(ofConcert)[0]?.id });
  expect(ticketTypes(world).all(copyOf("104"))[1]?.checkInStart).toBe("2040-06-01 10:00:00");
});
