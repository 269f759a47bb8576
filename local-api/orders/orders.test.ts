/*
 * Checks through the API, signed in under various roles, what may be done to an order and what
 * follows from it. A test places or picks an order in the client's world, sends requests, and then
 * reads the outcome from the ledger's own objects, from the answers, from the last message to an
 * address or from an exported list. Since a message check sees just the latest one to an address,
 * the sequence of steps within a test matters.
 */
import { expect, test } from "vitest";
import { SECOND } from "../clock.ts";
import { lastMessageTo } from "../outside/messages.ts";
import { isLive } from "../sales/figures.ts";
import { salesOf } from "../sales/ledger.ts";
import type { Item } from "../sales/records.ts";
import { placeOrder } from "../sales/writes.ts";
import { USERS } from "../seed.ts";
import { customFields } from "../events/settings/custom-fields.ts";
import { signIn } from "../test-client.ts";
import { ticketTypes } from "../tickets/inventory.ts";

// A refusal may hang on the body and not only on the role: support gets 403 for the stock
// override, while the same action on an order of the same status gets as far as a 404 for type
// 221. The owner's refusals are 409 or 422, by the order's status and the action.
test.each([
  ["limitedSupport", "Paid", "cancel", {}, 403],
  ["limitedSupport", "Paid", "refund", {}, 403],
  ["promoter", "Paid", "notes", { note: "Hello" }, 403],
  ["support", "Pending", "mark-as-paid", {}, 403],
  ["support", "Paid", "ticket-type", { ticketTypeId: "201", flagOverrideStock: true }, 403],
  ["support", "Paid", "ticket-type", { ticketTypeId: "221" }, 404],
  ["owner", "Refunded", "mark-as-paid", {}, 409],
  ["owner", "Pending", "refund", {}, 409],
  ["owner", "Sale in progress", "cancel", {}, 422],
] as const)("%s can't give a %s order: %s %j", async (role, status, action, body, refusal) => {
  const api = signIn(USERS[role]);
  // Each status in the table must occur among the orders of event 101, or this finds nothing and
  // the next steps throw.
  const order = salesOf(api.world, "101").orders.findLast((one) => one.status === status)!;
  // The order is the ledger's own object, which a change would alter in place, so it takes a deep
  // copy to show that the refused request left it as it was.
  const before = structuredClone(order);
  expect((await api.post(`event/101/order/${order.id}/${action}`, body)).status).toBe(refusal);
  expect(order).toEqual(before);
});

test("a buyer gets tickets once the order is approved, at an address that was corrected until then", async () => {
  const { world, post, patch } = signIn();
  const buyer = { firstName: "Robin", lastName: "Late", email: "robin@post.example" };
  const draft = { buyer, tickets: [{ typeId: "202", quantity: 1 }], status: "Pending" as const };
  const order = placeOrder(world, world.events.find("101")!, draft);
  expect(lastMessageTo(world, buyer.email)?.text).toContain("Your tickets follow");
  const [{ id }] = order.tickets as [Item];
  // The address changes before the approval, so the approval has to go by the ticket's holder and
  // not by the buyer's billing address.
  await patch(`event/101/ticket/${id}`, { email: "robin.late@post.example" });
  await post(`event/101/order/${order.id}/mark-as-paid`);
  expect(lastMessageTo(world, "robin.late@post.example")?.text).toContain(id);
  // The ticket's id is what its QR code holds, so it must not reach the old address.
  expect(lastMessageTo(world, buyer.email)?.text).not.toContain(id);
});

test("tickets that are resent to a corrected address all come, though it was corrected on only one; a friend's stay theirs", async () => {
  const { world, post, patch } = signIn();
  const buyer = { firstName: "Peter", lastName: "Novák", email: "old@post.example" };
  const order = placeOrder(world, world.events.find("101")!, { buyer, tickets: [{ typeId: "202", quantity: 3 }] });
  const [one, other, friends] = order.tickets as [Item, Item, Item];
  // Of three tickets in one name, the first gets a new address, the second keeps the old one, and
  // the third goes to somebody with another first name.
  await patch(`event/101/ticket/${one.id}`, { email: "new@post.example" });
  await patch(`event/101/ticket/${friends.id}`, { firstName: "Mira", email: "mira@post.example" });
  // Resends to one address and gives the tickets whose ids stand in the latest message there, in
  // the order's own sequence.
  const came = async (email: string) => {
    await post(`event/101/order/${order.id}/resend`, { email });
    return order.tickets.filter(({ id }) => lastMessageTo(world, email)?.text?.includes(id));
  };
  // The second ticket still has the old address on it but comes along, being in the same name as
  // the first.
  expect(await came("new@post.example")).toEqual([one, other]);
  expect(await came("mira@post.example")).toEqual([friends]);
});

test("whoever holds a ticket hears that it lets nobody in any more", async () => {
  const { world, post, patch } = signIn();
  const buyer = { firstName: "Robin", lastName: "Ashby", email: "robin@post.example" };
  const order = placeOrder(world, world.events.find("101")!, { buyer, tickets: [{ typeId: "202", quantity: 3 }] });
  const [friend, other] = order.tickets as [Item, Item];
  await patch(`event/101/ticket/${friend.id}`, { email: "friend@post.example" });
  await patch(`event/101/ticket/${other.id}`, { email: "other@post.example" });
  // Looks at the latest message alone, so it would turn false again once something else is sent to
  // that address.
  const heard = (to: string) => !!lastMessageTo(world, to)?.subject.endsWith("are cancelled");
  await post(`event/101/order/${order.id}/refund`, { itemIds: [friend.id] });
  expect(["friend", "other", "robin"].map((name) => heard(`${name}@post.example`))).toEqual([true, false, false]);
  expect(lastMessageTo(world, "robin@post.example")!.text).toContain(order.tickets[2]!.id);
  // A second order of the same buyer, which the cancelling of the first must leave valid: the
  // message about the cancelling has to name the ticket that still counts.
  const again = placeOrder(world, world.events.find("101")!, { buyer, tickets: [{ typeId: "202", quantity: 1 }] });
  await post(`event/101/order/${order.id}/cancel`);
  expect(["other", "robin"].map((name) => heard(`${name}@post.example`))).toEqual([true, true]);
  expect(lastMessageTo(world, "robin@post.example")!.text).toContain(again.tickets[0]!.id);
});

test("an email's subject names an evening that shares its title, but no day of a run of time slots", () => {
  const { world } = signIn();
  const subjectFor = (eventId: string) => {
    const event = world.events.change(eventId, { displayName: "Wassail" });
    const { id: typeId } = ticketTypes(world).all((type) => type.eventId === eventId)[1]!;
    // An address for each event keeps the two messages apart.
    const buyer = { firstName: "Ada", lastName: "Bell", email: `ada${eventId}@post.example` };
    placeOrder(world, event, { buyer, tickets: [{ typeId, quantity: 1 }] });
    return lastMessageTo(world, buyer.email)!.subject;
  };
  // Event 102 takes the title first, so 101 shares it when its email goes out. By the time 104
  // sells, three events have the title, yet its subject stays bare.
  world.events.change("102", { displayName: "Wassail" });
  expect(subjectFor("101")).toMatch(/^Your tickets for Wassail, ./);
  expect(subjectFor("104")).toBe("Your tickets for Wassail");
});

/**
 * Starts an export, moves the world's clock on by two seconds instead of waiting, and fetches the
 * file. The result is the file's lines with the headings first; a line break within a value would
 * split it too.
 */
async function exportBuyers(api: ReturnType<typeof signIn>, options: object): Promise<string[]> {
  const { data } = await api.post("event/101/list-exports", { list: "tickets", ...options });
  api.world.clock.advance(2 * SECOND);
  const { url } = (await api.post(`export-tasks/${data.task_id}/actions/file`)).data;
  return ((await api.get(new URL(url).pathname)).body as string).split("\r\n");
}

test.each([
  ["rows", false],
  ["rows", true],
  ["columns", false],
  ["columns", true],
])("the buyers as %s, with add-ons: %s", async (layout, withAddOns) => {
  const api = signIn();
  const { orders } = salesOf(api.world, "101");
  // Somebody gives the ticket back and keeps the T-shirt.
  for (const ticket of orders.find(({ addOns }) => addOns.some(isLive))!.tickets) ticket.status = "refunded";
  const [headings, ...rows] = await exportBuyers(api, { layout, include_add_ons: withAddOns });

  const count = (kind: "tickets" | "addOns") => orders.flatMap((order) => order[kind].filter(isLive)).length;
  // In the layout of rows an add-on has a row of its own. Among columns it sits in a ticket's row,
  // so there is just one more row, for the order whose add-on is left without a live ticket.
  expect(rows).toHaveLength(count("tickets") + (withAddOns ? (layout === "rows" ? count("addOns") : 1) : 0));
  // Add-on columns come after Tags: a rest of ",Shirt,Mug" splits into three parts, which less the
  // empty first one makes 2, and an empty rest makes 0.
  const addOnColumns = layout === "columns" ? headings!.split("Tags")[1]!.split(",").length - 1 : 0;
  // Counted from the end, so commas in earlier values don't shift them. With 0 columns slice(-0)
  // would give the whole row, hence the check first.
  const inColumns = addOnColumns ? rows.flatMap((row) => row.split(",").slice(-addOnColumns)).map(Number) : [];
  // Were add-ons repeated on the row of each ticket in their order, the sum would exceed the
  // count.
  expect(inColumns.reduce((sum, one) => sum + one, 0)).toBe(layout === "columns" && withAddOns ? count("addOns") : 0);
});

test.each([
  ["admin", true],
  ["support", true],
  ["marketing", false],
  ["limitedSupport", false],
  ["promoter", false],
  ["doorStaff", false],
] as const)("%s may list, open, search and export the brand's customers: %s", async (role, mayDo) => {
  const api = signIn(USERS[role]);
  const answers = [
    await api.get("crm/customers?brandId=10"),
    await api.get("crm/customers/500001?brandId=10"),
    await api.post("crm/customers/search", { brandId: 10, query: "an" }),
    await api.post("crm/customers/export", { brandId: 10 }),
  ];
  expect(answers.map(({ status }) => status)).toEqual(mayDo ? [200, 200, 200, 202] : [403, 403, 403, 403]);
  // The event tells the client of the same right, so this flag has to agree with what the four
  // requests allow.
  expect((await api.get("events/101")).data.relationships.self.data.hasBrandCrmAccess).toBe(mayDo);
});

test("what a buyer answers at the checkout is on the order and in the buyers' columns", async () => {
  const { world } = signIn();
  // A second sign-in on the same world, so the owner's requests and the checks on the ledger see
  // the same data.
  const api = signIn(USERS.owner, world);
  const shop = "/_outside/shop/event/winter-lights-opening-night";
  const needs = customFields(world).find("811")!;
  // A copy of question 811 that is asked for the ticket and must be answered; 811 itself is
  // answered for the order.
  customFields(world).add({ ...needs, id: "2", parentType: "ticket", label: "Diet", required: true });
  expect((await (await api.app.request(shop)).text()).match(/Diet/g)).toHaveLength(1);

  const buy = async (answers: Record<string, string>) => {
    const body = new URLSearchParams({ email: "jo@post.example", "tickets-202": "1", ...answers });
    return (await api.app.request(shop, { method: "POST", body })).status;
  };
  // The calls run one after the other. Without the required answer the sale is refused, so the
  // ledger's last order is that of the second call.
  expect([await buy({}), await buy({ "field-811": "A ramp", "field-2": "Vegan" })]).toEqual([422, 303]);
  const { id, tickets } = salesOf(world, "101").orders.at(-1)!;
  expect((await api.get(`event/101/order/${id}`)).data).toMatchObject({
    dataCapture: [{ name: needs.label, value: "A ramp" }],
    ticketDataCapture: { [tickets[0]!.id]: [{ name: "Diet", value: "Vegan" }] },
  });
  // Renaming after the sale must carry the given answer along: the new heading has to stand over
  // Vegan.
  await api.patch("events/101/custom-fields/2", { label: "Dietary needs" });
  const file = await exportBuyers(api, { layout: "columns" });
  expect([file[0], file.at(-1)]).toEqual([
    expect.stringContaining(`${needs.label},Dietary needs`),
    expect.stringContaining("A ramp,Vegan"),
  ]);
});

test("a question that gets another's words for a while takes no answers from it", async () => {
  const api = signIn();
  const { world } = api;
  const needs = customFields(world).find("811")!;
  for (const [id, label] of [
    ["1", "Health"],
    ["2", "Allergies"],
  ] as const)
    customFields(world).add({ ...needs, id, parentType: "ticket", label, name: label });
  const order = salesOf(world, "101").orders.find(({ tickets }) => tickets.length)!;
  const ticket = order.tickets[0]!;
  // The order has an answer under the same word, but the renamed question belongs to tickets, so
  // this one must stay Health.
  order.answers = { Health: "Fine" };
  ticket.answers = { Health: "Asthma", Allergies: "Nuts" };
  // Answers are kept by label, and on the way question 1 shares the label Allergies with question
  // 2. Asthma must still follow question 1 on to Illnesses, and Nuts stay with question 2.
  for (const label of ["Allergies", "Health", "Illnesses"]) await api.patch("events/101/custom-fields/1", { label });
  expect([order.answers, ticket.answers]).toEqual([{ Health: "Fine" }, { Illnesses: "Asthma", Allergies: "Nuts" }]);

  // With both questions now called Allergies, one label has to hold two answers, so a new sale
  // joins them with a comma.
  await api.patch("events/101/custom-fields/1", { label: "Allergies" });
  const body = new URLSearchParams({
    email: "jo@post.example",
    "tickets-202": "1",
    "field-1": "Asthma",
    "field-2": "Nuts",
  });
  await api.app.request("/_outside/shop/event/winter-lights-opening-night", { method: "POST", body });
  expect(salesOf(world, "101").orders.at(-1)!.tickets[0]!.answers).toEqual({ Allergies: "Asthma, Nuts" });
});
