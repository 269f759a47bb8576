/*
 * Checks how hire lists count, order and ask for things, from the plain arithmetic of `workOut`
 * and `periodOf` up to whole exchanges between organiser and supplier. Most tests sign in, send
 * requests as a page would, and then look at the answers or straight at the world's tables. A row
 * taken from a table is the live one, so a test may hold it and see what later requests have done
 * to it. Ids, names and quantities come from the demo data, such as items 1 and 2 of supplier 1,
 * so changes there show up here.
 */
import { expect, it, test } from "vitest";
import { lastMessageTo } from "../../outside/messages.ts";
import { signIn } from "../../test-client.ts";
import type { World } from "../../world.ts";
import { advances } from "../advances.ts";
import { purchaseOrders } from "../deals.ts";
import { programmingItems } from "../programme.ts";
import { hireReplies } from "./goods.ts";
import { lineView } from "./line-view.ts";
import { periodOf, workOut } from "./quantities.ts";
import { hireLines, hireNeeds } from "./records.ts";

/** What a supplier's page says of the items that it confirms. */
const shownOf = (world: World, ...ids: string[]) =>
  ids.map((id) => {
    // Taken at the moment of the call. Sending an older result again stands for a supplier who
    // confirms from a page that is out of date.
    const { quantity, period } = lineView(world, hireLines(world).find(id)!);
    return { line_id: Number(id), quantity, starts_on: period?.starts_on, ends_on: period?.ends_on };
  });

/**
 * Days are parted by spaces, and an empty text gives no days. `shared` is false for what one act
 * keeps to itself.
 */
const need = (quantity: number, days: string, shared = true) => ({
  quantity,
  days: days.split(" ").filter(Boolean),
  shared,
});

// The first case has 4 on Monday and 3 + 2 on Tuesday, so 5 will do. The second adds the 3 that
// aren't shared to the busiest shared day, 4 + 3. In the third, the 4 without days are also needed
// on Tuesday, beside the 3. The fourth adds up all days: 4 on Monday and 4 + 3 on Tuesday make 11.
test.each([
  ["gear is hired for the busiest day", "backline", [need(4, "mon"), need(3, "tue"), need(2, "tue")], 5],
  ["what one act keeps is hired besides", "backline", [need(4, "mon"), need(3, "tue", false)], 7],
  ["without days it is needed all the time", "production", [need(4, ""), need(3, "tue")], 7],
  ["what is bought is used up on each day", "hospitality", [need(4, "mon tue"), need(3, "tue")], 11],
  ["nobody needs it", "backline", [], 0],
])("%s", (_, list, needs, quantity) => {
  expect(workOut(list, needs).quantity).toBe(quantity);
});

it("is there before the first day and goes after the last", () => {
  const buffer = { buffer_before_days: 1, buffer_after_days: 2 };
  const needs = [need(1, "2027-06-12"), need(1, "2027-06-14")];
  // From the 12th to the 14th, with 1 day before and 2 after, is the 11th to the 16th, both ends
  // counted. The hospitality list ignores the buffer and stays at 3 days.
  expect(periodOf("backline", needs, buffer)).toEqual({ starts_on: "2027-06-11", ends_on: "2027-06-16", days: 6 });
  expect(periodOf("hospitality", needs, buffer)?.days).toBe(3);
  expect(periodOf("backline", [], buffer)).toBeNull();
});

it("tells what has changed since a supplier was sent their items, and orders only what is new", async () => {
  const { get, post, patch } = signIn();
  const supplier = "event/101/hire-lists/suppliers/1/production";
  const order = async () => (await post(`${supplier}/purchase-order`)).body;
  const lineOf = async (id: number) =>
    (await get("event/101/hire-lists")).data.lines.find((line: { id: number }) => line.id === id);

  // Marking as sent sets what later drafts are compared with, hence no changes right after it.
  await post(`${supplier}/mark-sent`);
  expect((await get(`${supplier}/draft`)).data.changes).toEqual([]);
  expect((await order()).data.po_number).toBe("PO-0004");
  expect(await order()).toMatchObject({ code: "nothing_to_order" });

  // From here on `need` is an id and hides the helper of that name.
  const [{ id: need }] = (await lineOf(2)).needs;
  await patch(`event/101/hire-lists/needs/${need}`, { quantity: 3 });
  expect((await get(`${supplier}/draft`)).data.changes).toMatchObject([
    { kind: "changed", name: "Haze machine", quantity: 3, before: 1 },
  ]);
  // One was ordered before the need rose to 3, so 1 is expected and 2 are left to order.
  expect(await lineOf(2)).toMatchObject({ quantity: 3, expected: 1, to_order: 2 });
  // Another order of the same things comes for what was added only, also after the first one was edited.
  for (const line of [
    { name: "Haze machine", quantity: 1, unit_cents: 5000 },
    { name: "Bigger hazer", quantity: 1, unit_cents: 9000, hire_line_id: 2 },
  ]) {
    // The first edit leaves out the item's id and is matched by its name; the second has another
    // name but carries the id. Either way the order still covers 1 of the 3.
    await patch("event/101/purchase-orders/1001", { lines: [line] });
    expect((await lineOf(2)).to_order).toBe(2);
  }
  await post("event/101/purchase-orders/1001/cancel", { reason: "Too dear" });
  // With the order cancelled nothing covers the item, so all 3 are to be ordered again.
  expect(await lineOf(2)).toMatchObject({ status: "needed", to_order: 3 });
  // Of an item that is ordered and put together with another, no more is ordered either.
  await post("event/101/hire-lists/lines/1/merge", { into_id: 2 });
  // Item 1 brings 2 that are already on order, so 3 + 2 make 5, of which 3 are still to order.
  expect(await lineOf(2)).toMatchObject({ quantity: 5, to_order: 3 });

  await post(`${supplier}/mark-sent`);
  // The quantity stays the same here: other days alone are enough for a change to be reported.
  await patch(`event/101/hire-lists/needs/${need}`, { days: ["2027-02-02"] });
  expect((await get(`${supplier}/draft`)).data.changes).toMatchObject([{ kind: "changed", name: "Haze machine" }]);
});

it("says that a supplier with an order hasn't been told of another delivery day", async () => {
  const { world, get, post, patch } = signIn();
  const supplier = "event/101/hire-lists/suppliers/1";
  const order = (await post(`${supplier}/production/purchase-order`)).body.data;
  // Read from the table again at each call, because the order changes during the test.
  const dayOf = () => purchaseOrders(world).find(order.id)!.delivery_date;
  const draft = async () => (await get(`${supplier}/production/draft`)).data;
  // The order hasn't gone out yet, so it takes over the new delivery day.
  await patch(supplier, { delivery_at: "2027-01-15 08:00" });
  expect(dayOf()).toBe("2027-01-15");
  const haze = hireLines(world).find("2")!;
  // Having made an order isn't enough; the item becomes "ordered" when the order is sent.
  expect(haze.status).toBe("needed");
  for (const act of ["approve", "send"]) await post(`event/101/purchase-orders/${order.id}/${act}`);
  expect(haze.status).toBe("ordered");
  expect(lastMessageTo(world, "orders@harbour-sound.example")!.text).toMatch(/Haze machine, 28 January to 30 January/);
  expect((await draft()).changes).toEqual([]);

  // Now the supplier holds the order. Its date stays as they know it, and the next email has to
  // tell them of the new one.
  await patch(supplier, { delivery_at: "2027-01-07 08:00" });
  const { changes, body_text } = await draft();
  expect(changes[0]).toMatchObject({ kind: "changed" });
  expect(body_text).toContain("Changed since our last email:\nDelivery: 7 January, 08:00");
  expect(dayOf()).toBe("2027-01-15");
});

it("doesn't take an item for ordered whose order goes to the supplier before", async () => {
  const { world, post, patch } = signIn();
  const order = (await post("event/101/hire-lists/suppliers/1/production/purchase-order")).body.data;
  // The item moves to supplier 2 while the order to supplier 1 is still a draft, so sending that
  // order must not mark it.
  await patch("event/101/hire-lists/lines/2", { supplier_id: 2 });
  for (const act of ["approve", "send"]) await post(`event/101/purchase-orders/${order.id}/${act}`);
  expect(hireLines(world).find("2")!.status).toBe("needed");
});

it("sends a supplier to its own page, which shows what it was sent and nothing else", async () => {
  const { world, get, post } = signIn();
  const email = { to: ["hello@quayside-backline.example"], subject: "What we need", body_text: "Can you bring this?" };
  await post("event/101/hire-lists/suppliers/2/backline/send", email);
  // The address of the page is taken from the message itself, the way the supplier gets there.
  const { path } = lastMessageTo(world, email.to[0]!)!.link!;
  const { sections, still_needed } = (await get(`links${path}`)).data;
  const { suppliers } = sections.find(({ key }: { key: string }) => key === "supplies").data;
  const asked = hireLines(world).all(({ supplier_id, list }) => supplier_id === 2 && list === "backline");
  expect(suppliers).toMatchObject([{ id: 2, lists: ["backline"] }]);
  // The names are compared in order and as a whole, so an item of another list or supplier would
  // fail this.
  expect(suppliers[0].lines.map(({ name }: { name: string }) => name)).toEqual(asked.map(({ name }) => name));
  const open = suppliers[0].lines.filter(({ needs_answer }: { needs_answer: boolean }) => needs_answer);
  // The count covers just the items that wait for an answer, not everything on the page.
  expect(still_needed).toMatchObject([{ label_key: "stillNeeded.items", params: { count: open.length } }]);
});

it("asks a supplier for as many as the order says that they have, until a changed one is sent", async () => {
  const { get, post, patch } = signIn();
  const order = "event/101/purchase-orders/1";
  const change = (quantity: number) =>
    patch(order, { lines: [{ name: "PA for two days", quantity, unit_cents: 74_000, hire_line_id: 1 }] });
  // What the supplier's own page asks for on its first item, as opposed to what the organiser
  // sees.
  async function asked() {
    const { sections } = (await get("links/organisation/demo-supplier")).data;
    return sections.find(({ key }: { key: string }) => key === "supplies").data.suppliers[0].lines[0].quantity;
  }
  // An edit that wasn't sent stays unknown to the supplier, who goes on seeing 2. Once sent it is
  // 3, and the next edit to 4 again waits.
  await change(3);
  expect(await asked()).toBe(2);
  for (const step of ["approve", "send"]) await post(`${order}/${step}`);
  await change(4);
  expect(await asked()).toBe(3);
});

it("asks whoever brings an item now, and forgets what its supplier before them has said", async () => {
  const { world, get, post, patch } = signIn();
  const page = "links/organisation/demo-supplier/supplies";
  const line = () => hireLines(world).find("2")!;
  await post(`${page}/confirm`, { lines: shownOf(world, "2") });
  // An offer made after a confirmation waits for its answer and leaves the promise of 1 as it was.
  await post(`${page}/offers`, { line_id: 2, quantity: 1, unit_cents: 9000 });
  expect(line()).toMatchObject({ status: "confirmed", promised: 1 });
  // The new name takes back the promise, since it was given for another thing.
  await patch("event/101/hire-lists/lines/2", { name: "Bigger haze machine" });
  expect(line()).toMatchObject({ status: "needed", promised: null });
  // Such as in a shop.
  await patch("event/101/hire-lists/lines/2", { status: "ordered" });
  // Nobody has confirmed the item this time, so the same kind of edit leaves "ordered" alone.
  await patch("event/101/hire-lists/lines/2", { name: "Big haze machine" });
  expect(line().status).toBe("ordered");
  await post(`${page}/confirm`, { lines: shownOf(world, "2") });
  await patch("event/101/hire-lists/lines/2", { supplier_id: 2 });
  expect(line()).toMatchObject({ status: "needed", promised: null });
  // The offer from above was still open and has gone with the supplier who made it.
  expect((await get("event/101/hire-goods")).data.replies).toEqual([]);
  // Of them, it isn't ordered yet.
  const brings = async (supplier_id: number) => (await patch("event/101/hire-lists/lines/1", { supplier_id })).data;
  // The order for the 2 belongs to supplier 1. Under supplier 2 it counts for nothing, and it
  // counts again as soon as the item is back.
  expect(await brings(2)).toMatchObject({ status: "needed", to_order: 2 });
  expect(await brings(1)).toMatchObject({ status: "ordered", to_order: 0 });

  // What is ordered comes, though fewer are needed by now.
  const need = hireNeeds(world).all(({ line_id }) => line_id === 1)[0]!;
  await patch(`event/101/hire-lists/needs/${need.id}`, { quantity: 1 });
  expect((await get("event/101/hire-lists")).data.lines[0]).toMatchObject({ quantity: 1, expected: 2, to_order: 0 });
  // `shownOf` sends the 1 that is needed now, while the supplier's page shows the 2 that were
  // ordered. What is confirmed has to match the page, so this is refused.
  expect((await post(`${page}/confirm`, { lines: shownOf(world, "1") })).status).toBe(409);
  const { sections } = (await get("links/organisation/demo-supplier")).data;
  const { suppliers } = sections.find(({ key }: { key: string }) => key === "supplies").data;
  expect(suppliers[0].lines).toContainEqual(expect.objectContaining({ id: 1, quantity: 2 }));

  // Whoever has nothing more to bring can still be told, and keeps their orders under another name.
  await post("event/101/hire-lists/lines/1/remove");
  const { data: supplier } = await patch("event/101/hire-lists/suppliers/1", { name: "Harbour Sound Ltd" });
  // The list stays although it has 0 items, because the supplier still has an order on it.
  expect(supplier.lists).toMatchObject([{ items: 0, orders: [{ po_number: "PO-0001" }] }]);
  expect((await get("event/101/hire-lists/suppliers/1/production/draft")).data.body_text).toContain("nothing else");
});

it("sends a supplier whose outside team was archived a page on which it can answer", async () => {
  const { world, post, patch } = signIn();
  // Archives the team before the email is sent, so the link in it has to work without that team.
  await patch("event/101/organisations/4", { archived: true });
  const to = "orders@harbour-sound.example";
  const letter = { to: [to], subject: "What we need", body_text: "Two PAs" };
  await post("event/101/hire-lists/suppliers/1/production/send", letter);
  const page = `links${lastMessageTo(world, to)!.link!.path}`;
  expect((await post(`${page}/supplies/confirm`, { lines: shownOf(world, "2") })).status).toBe(200);
});

it("expects an item from whoever takes over its order, and no more from the supplier before", async () => {
  const { world, get, patch, post } = signIn();
  const lines = [{ name: "PA for two days", quantity: 2, unit_cents: 80_000, hire_line_id: 1 }];
  const beacon = { supplier_name: "Beacon Audio", supplier_email: "hire@beacon.example" };
  // The order is rewritten for another supplier, and the item follows with its new supplier and
  // price. It is "needed" until the order has been sent to them.
  await patch("event/101/purchase-orders/1", { ...beacon, lines });
  const item = async () => (await get("event/101/hire-lists")).data.lines[0];
  const theirs = { supplier: { name: "Beacon Audio" }, unit_cents: 80_000, to_order: 0 };
  expect(await item()).toMatchObject({ ...theirs, status: "needed" });
  for (const act of ["approve", "send"]) await post(`event/101/purchase-orders/1/${act}`);
  // This supplier never had the earlier order, so its email must not speak of replacing one.
  expect(lastMessageTo(world, beacon.supplier_email)?.text).not.toContain("This replaces");
  expect(await item()).toMatchObject({ ...theirs, status: "ordered" });
  expect((await get("event/101/hire-lists")).data.suppliers.at(-1)).toMatchObject({ email: "hire@beacon.example" });
  const { body_text } = (await get("event/101/hire-lists/suppliers/1/production/draft")).data;
  // The supplier before has to hear that the item is off, though it no longer stands on their
  // list.
  expect(body_text).toContain("PA for two days: not needed");
});

it("asks a supplier anew for an item that is needed on other days than they have confirmed", async () => {
  const { world, post, patch } = signIn();
  const page = "links/organisation/demo-supplier/supplies";
  const [ordered, asked] = ["1", "2"].map((id) => hireLines(world).find(id)!);
  // Kept for both calls of `confirm`, so the second one sends the old days and is refused with
  // 409.
  const lines = shownOf(world, "1", "2");
  const confirm = () => post(`${page}/confirm`, { lines });
  await confirm();
  // Notes and price have no bearing on what was promised, so the confirmation must outlast them.
  await patch("event/101/hire-lists/lines/1", { notes: "By the back door", unit_cents: 70_000 });
  expect(ordered).toMatchObject({ status: "confirmed", promised: 2 });
  await patch("event/101/hire-lists/lines/1", { starts_on: "2030-01-01", ends_on: "2030-01-02" });
  // This item falls back to "ordered" and not to "needed", because its order was sent and still
  // stands.
  expect(ordered).toMatchObject({ status: "ordered", promised: null });
  expect((await confirm()).status).toBe(409);
  await post(`${page}/offers`, { line_id: 2, quantity: 1, unit_cents: 9000 });
  const need = hireNeeds(world).all(({ line_id }) => line_id === 2)[0]!;
  // Other days take back two things at once: the promise made earlier and the offer that is still
  // open.
  await patch(`event/101/hire-lists/needs/${need.id}`, { days: ["2030-01-05"] });
  expect(asked).toMatchObject({ status: "needed", promised: null });
  expect(hireReplies(world).all(({ status }) => status === "pending")).toEqual([]);

  await post(`${page}/confirm`, { lines: shownOf(world, "2") });
  // Once the need is gone the item has no days to compare with, and the promise is kept.
  await post(`event/101/hire-lists/needs/${need.id}/remove`, {});
  expect(asked).toMatchObject({ status: "confirmed", promised: 1 });
});

it("asks a supplier anew once the event moves, also for an item without days of its own", async () => {
  const { world, post, patch } = signIn();
  const line = hireLines(world).find("2")!;
  // Written straight into the rows, so that the item has no period and depends on the event's
  // date.
  for (const need of hireNeeds(world).all(({ line_id }) => line_id === 2)) need.days = [];
  await post("links/organisation/demo-supplier/supplies/confirm", { lines: shownOf(world, "2") });
  // An edit without new days must not disturb a promise that was stored without days.
  await patch("event/101/hire-lists/lines/2", { notes: "By the back door" });
  expect(line).toMatchObject({ status: "confirmed", promised: 1 });
  // Nothing about the item itself changes here; the moved show day alone makes the supplier's
  // answer out of date.
  await patch("events/101", { startDate: "2027-02-05 19:00:00", endDate: "2027-02-05 23:00:00" });
  expect(line).toMatchObject({ status: "needed", promised: null });
  // What was ordered in a shop is there by then.
  await patch("event/101/hire-lists/lines/2", { status: "ordered" });
  await patch("events/101", { startDate: "2027-02-06 19:00:00", endDate: "2027-02-06 23:00:00" });
  expect(line.status).toBe("ordered");
});

it("holds what was needed when somebody marked an item as confirmed, until it is to order again", async () => {
  const { world, patch } = signIn();
  const line = hireLines(world).find("2")!;
  const [need] = hireNeeds(world).all(({ line_id }) => line_id === 2);
  // Reads the version at the time of the call, since each request before it may have raised it.
  const mark = (status: string) => patch("event/101/hire-lists/lines/2", { status, expected_version: line.version });
  // Set on the row directly, so no listener runs and only the marking itself can fix the number.
  need!.quantity = 5;
  await mark("confirmed");
  need!.quantity = 3;
  // The 5 from the time of marking are still expected, though 3 are needed now.
  expect(lineView(world, line)).toMatchObject({ quantity: 3, expected: 5 });
  // Going back to "needed" drops the 5, so the second marking takes the 3 of now.
  await mark("needed");
  await mark("confirmed");
  expect(lineView(world, line)).toMatchObject({ quantity: 3, expected: 3 });
});

it("orders no more than the supplier can bring, and asks them no second time", async () => {
  const { get, post, patch } = signIn();
  // Three are needed, but the waiting reply offers 1. Accepting it makes 1 the most that is
  // ordered from this supplier.
  await patch("event/101/hire-lists/needs/2", { quantity: 3 });
  await post("event/101/hire-goods/replies/1/answer", { decision: "accept", note: null });
  const { history } = (await get("event/101/hire-lists/lines/2/record")).data;
  // The supplier's remark goes into the history next to their name and not into the item's notes,
  // which a later supplier would read.
  expect(history[0]).toMatchObject({ kind: "confirmed", actor_name: "Harbour Sound & Light: The fluid is included." });
  expect((await get("event/101/hire-lists")).data.lines[1].notes).toBeNull();
  const { data: made } = await post("event/101/hire-lists/suppliers/1/production/purchase-order");
  const { data: order } = await get(`event/101/purchase-orders/${made.id}`);
  expect(order.lines).toMatchObject([{ name: "Haze machine", quantity: 1 }]);
  const { sections } = (await get("links/organisation/demo-supplier")).data;
  const { suppliers } = sections.find(({ key }: { key: string }) => key === "supplies").data;
  // The promise of 1 falls short of the 3 needed, yet it is an answer, so they aren't asked again.
  expect(suppliers[0].lines).toContainEqual(expect.objectContaining({ id: 2, promised: 1, needs_answer: false }));
  // Nobody brings it once the order is off.
  await post(`event/101/purchase-orders/${made.id}/cancel`, { reason: "Cheaper elsewhere" });
  // Cancelling the order ends the promise with it, so all 3 are open again.
  expect((await get("event/101/hire-lists")).data.lines[1]).toMatchObject({ id: 2, status: "needed", to_order: 3 });
});

it("adds what is new in a rider, asks about what has changed, and leaves out what was removed by hand", async () => {
  const { world, get, post, patch } = signIn();
  const advance = advances(world).find("2")!;
  const section = advance.sections.find(({ section_key }) => section_key === "technical")!;
  const write = (backline: string) => patch(`event/101/advances/2/sections/${section.id}`, { fields: { backline } });
  // Finds needs by what the rider calls the item, including those removed, which the checks below
  // rely on.
  const needsOf = (item: string) =>
    hireNeeds(world).all(({ rider, talent_booking_id }) => talent_booking_id === 2 && rider?.item === item);

  expect(needsOf("Gong")).toEqual([]);
  // Compared with the rider before, the amplifiers go from 2 to 3, the gong is new and the drum
  // riser is left out.
  await write("3 × Guitar amplifier\n1 × Gong");
  expect(needsOf("Gong")).toMatchObject([{ quantity: 1, rider_change: null }]);
  // The need keeps its 2 and carries the 3 as a question. A quantity of 0 in the next check means
  // that the rider no longer names the item.
  expect(needsOf("Guitar amplifier")).toMatchObject([{ quantity: 2, rider_change: { quantity: 3 } }]);
  expect(needsOf("Drum riser")).toMatchObject([{ rider_change: { quantity: 0 } }]);

  const [gong] = needsOf("Gong");
  await post(`event/101/hire-lists/needs/${gong!.id}/remove`);
  // The gong still stands in the rider, so a sync that overlooked the removal would add it again.
  await post("event/101/hire-lists/sync");
  expect(needsOf("Gong")).toMatchObject([{ removed: true }]);
  const [riser] = needsOf("Drum riser");
  await post(`event/101/hire-lists/needs/${riser!.id}/rider-change`, { decision: "update" });
  // Accepting the change takes the riser from this act, while the item itself stays on the list.
  expect(hireLines(world).find(riser!.line_id)!.removed).toBe(false);
  const { lines } = (await get("event/101/hire-lists/summary?talent_booking_id=2")).data;
  expect(lines.map(({ name }: { name: string }) => name)).not.toContain("Drum riser");
});

it("brings an act's things to the stage and day that its set moves to, but not what somebody wants elsewhere", async () => {
  const { world, patch } = signIn();
  const needs = hireNeeds(world).all(({ talent_booking_id }) => talent_booking_id === 2);
  const [set] = programmingItems(world).all(({ participants }) => participants[0]?.talent_booking_id === 2);
  const [chosen, ...others] = needs;
  // A day set by hand makes this need an exception to what follows the set.
  await patch(`event/101/hire-lists/needs/${chosen!.id}`, { days: ["2027-01-02"] });
  // Replaces the date up to the first space and keeps the time of the set.
  const start_at = set!.start_at.replace(/^\S+/, "2027-02-03");
  await patch(`event/101/programming-items/${set!.id}`, { start_at, end_at: null, venue_id: 2 });
  // The stage wasn't chosen by hand, so it moves along, while the chosen day stays.
  expect(chosen).toMatchObject({ stage_id: 2, days: ["2027-01-02"] });
  // A set of one entry shows that the other needs all ended up on the same stage and day.
  expect(new Set(others.map(({ stage_id, days }) => `${stage_id} ${days}`))).toEqual(new Set(["2 2027-02-03"]));
});

it("gives acts a package, or what another act has, where and when they play, and puts two items together", async () => {
  const { world, post } = signIn();
  const ofAct = (id: number) =>
    hireNeeds(world)
      .all(({ talent_booking_id, removed }) => talent_booking_id === id && !removed)
      .map((need) => ({ ...need, name: hireLines(world).find(need.line_id)!.name }));
  // Both acts get the three things of the package, with stage and day filled in for them.
  await post("event/101/hire-lists/packages/1/apply", { booking_ids: [4, 6] });
  expect(ofAct(4)).toMatchObject([
    { name: "Monitor wedge", quantity: 2, stage_id: 2, days: [expect.any(String)] },
    { name: "DI box" },
    { name: "Towel" },
  ]);
  expect(ofAct(6)).toHaveLength(3);

  const copy = { list: "backline", from_id: 4, to_id: 5 };
  const key = { "Idempotency-Key": "once" };
  await post("event/101/hire-lists/copy-act", copy, key);
  // The same key twice stands for a request that was sent again, and must not copy the things a
  // second time.
  await post("event/101/hire-lists/copy-act", copy, key);
  // Only the backline is copied, so the towel of act 4 stays behind.
  expect(ofAct(5).map(({ name }) => name)).toEqual(["Monitor wedge", "DI box"]);

  const [wedge, box] = ofAct(5);
  await post(`event/101/hire-lists/lines/${box!.line_id}/merge`, { into_id: wedge!.line_id });
  // Merging moves the need to the other item without adding the two up, so the act now has two
  // needs for one item, and the emptied item is removed.
  expect(ofAct(5).map(({ name }) => name)).toEqual(["Monitor wedge", "Monitor wedge"]);
  expect(hireLines(world).find(box!.line_id)!.removed).toBe(true);
});
