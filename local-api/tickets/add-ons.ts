/*
 * Serves an event's add-ons, plain ones and groups of variants, to those who set up its sale. What
 * a create or change sends goes through withChanges, which merges it into a row and refuses bad
 * fields before anything is stored, and addOnResource then works out prices and stock for the
 * answer. A group holds just a name and a place in the order; its variants are ordinary add-on
 * rows that point to it and carry all the other settings. Deleting is refused while orders or
 * carts still refer to a row.
 */
import type { Context } from "hono";
import type { AddOnPayload } from "../../src/tickets/add-on.ts";
import { readAttributes, Refusal, refuseFields, toResource, type Resource } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import type { Collection } from "../table.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";
import { feeOf } from "../sales/figures.ts";
import { addOnsSoldOf, salesOf } from "../sales/ledger.ts";
import type { EventRow, World } from "../world.ts";
import { countProblem, nameProblem, pricesProblem } from "./checks.ts";
import { addOnGroups, addOns, addOnStockOf, carts, nextSortOrder, sellingEventFor, ticketTypes } from "./inventory.ts";
import type { AddOnGroupRow, AddOnRow } from "./inventory.ts";

type Sent = Partial<AddOnPayload>;

/**
 * The `price` answered includes the fee, while the `price` that a request sends is the face value.
 * With a face value of 1000 and a fee of 100, this answers a price of 1100 and a cost of 1000.
 */
function addOnResource(world: World, event: EventRow, row: AddOnRow): Resource {
  const { eventId: _, ...settings } = row;
  const prices = { price: row.faceValue + feeOf(event, row.faceValue), cost: row.faceValue };
  const figures = { stock: addOnStockOf(world, row), hasSales: addOnsSoldOf(world, row) > 0 };
  const attributes = { ...settings, ...prices, ...figures, currency: event.currency?.currency };
  return toResource("add_on", attributes);
}

const groupResource = ({ eventId: _, ...group }: AddOnGroupRow) => toResource("add_on_group", group);

const variantsOf = (world: World, groupId: string) => addOns(world).all((row) => row.addOnGroupId === groupId);

/** The add-ons without variants and the groups: they share one order, and no two of them a name. */
const entriesOf = (world: World, eventId: string): (AddOnRow | AddOnGroupRow)[] => [
  ...addOns(world).all((row) => row.eventId === eventId && !row.addOnGroupId),
  ...addOnGroups(world).all((group) => group.eventId === eventId),
];

/**
 * Leaves out `own` by identity, so it has to be the very object that is in `rows`; a copy would
 * clash with its own name.
 */
const namesBeside = (rows: { name: string }[], own?: object) =>
  rows.filter((row) => row !== own).map((row) => row.name);

const NAME_TAKEN = "An add-on with this name already exists";

/**
 * Counts pieces and not carts: one cart with 2 and another with 3 make 5.
 */
const inCarts = (world: World, id: string) =>
  carts(world)
    .all((cart) => cart.addOnId === id)
    .reduce((sum, cart) => sum + cart.quantity, 0);

const blankAddOn = (eventId: string, sortOrder: number): AddOnRow => ({
  id: "",
  eventId,
  name: "",
  description: "",
  faceValue: 0,
  stock: null,
  active: true,
  prerequisiteTicketTypeIds: null,
  flagLimitToTicketQuantity: true,
  maxQuantity: null,
  limitPerTicket: null,
  withholdFromResale: false,
  sortOrder,
});

/** The row as a save would leave it; `takenNames` are those that it may not have. */
function withChanges(world: World, row: AddOnRow, sent: Sent, takenNames: string[]): AddOnRow {
  // `price` is stored as `faceValue`, and `variants` is taken out so that it doesn't end up in the
  // row.
  const { price = row.faceValue, variants: _, ...settings } = sent;
  const { id, eventId, addOnGroupId } = row;
  // The three ids come last, so a request can't move a row to another event or group.
  const next = { ...row, ...settings, faceValue: price, id, eventId, addOnGroupId };
  const held = inCarts(world, id);
  // Stock is checked only when it is sent, and null passes as unlimited. With 3 in carts, a stock
  // of 2 is refused and 3 is accepted. As the number sent is what is left, the row stores it plus
  // what has been sold: 10 sent after 4 sales become 14.
  refuseFields({
    name: nameProblem(next.name, takenNames, addOnGroupId ? "A variant with this name already exists" : NAME_TAKEN),
    price: countProblem(price) || pricesProblem(next.currencies),
    stock:
      sent.stock !== undefined &&
      next.stock !== null &&
      (countProblem(next.stock) || (next.stock < held && `Must be at least ${held}: that many are in carts`)),
    prerequisiteTicketTypeIds:
      sent.prerequisiteTicketTypeIds?.some((typeId) => ticketTypes(world).find(typeId)?.eventId !== eventId) &&
      "One of these ticket types no longer exists",
  });
  // A request names what is left to sell.
  return typeof sent.stock === "number" ? { ...next, stock: sent.stock + addOnsSoldOf(world, row) } : next;
}

/** What was cancelled may still have to be paid back, by its name. */
const isInOrders = (world: World, { id, eventId }: AddOnRow): boolean =>
  salesOf(world, eventId).orders.some((order) => order.addOns.some(({ typeId }) => typeId === id));

/**
 * Both checks look at all rows before the first one is removed, so a group with a single sold
 * variant stays whole.
 */
function remove(world: World, rows: AddOnRow[]): void {
  if (rows.some((row) => isInOrders(world, row)))
    throw new Refusal(422, "An add-on that has been sold can't be deleted. Deactivate it instead.", {
      code: "has_sales",
    });
  if (rows.some((row) => inCarts(world, row.id) > 0))
    throw new Refusal(422, "An add-on that is in a customer's cart can't be deleted", { code: "in_carts" });
  for (const row of rows) addOns(world).remove(row.id);
}

function create(world: World, event: EventRow, sent: Sent): Resource {
  if (sent.addOnGroupId) {
    // A group of another event, or one without variants, leaves no siblings and answers as not
    // found.
    const siblings = variantsOf(world, sent.addOnGroupId).filter((row) => row.eventId === event.id);
    if (!siblings[0]) throw new Refusal(404, "This add-on doesn't exist");
    // A new variant starts with the settings of the group's first one, cloned so that the two rows
    // share no lists, and goes to the end unless the request gives a place.
    const blank = { ...structuredClone(siblings[0]), id: "", sortOrder: nextSortOrder(siblings) };
    // It is on sale if at least one of its siblings is, whatever the first one says, unless the
    // request decides that itself.
    blank.active = siblings.some((row) => row.active);
    return addOnResource(world, event, addOns(world).create(withChanges(world, blank, sent, namesBeside(siblings))));
  }
  const entries = entriesOf(world, event.id);
  // Deletions leave gaps in the order, so the count that a client sends may fall before the end.
  const sortOrder = Math.max(sent.sortOrder ?? 0, nextSortOrder(entries));
  // The corrected `sortOrder` has to go into the sent values too, because those override the blank
  // row. If variants follow, this row is never stored and only serves as their template.
  const addOn = withChanges(world, blankAddOn(event.id, sortOrder), { ...sent, sortOrder }, namesBeside(entries));
  if (!sent.variants?.length) return addOnResource(world, event, addOns(world).create(addOn));

  // Each name is compared with the ones before it, so the second of two equal names is refused.
  // All variants are checked before the group is created, and a refusal leaves no half-made group
  // behind.
  const variants = sent.variants.map(({ name, stock }, index, all) =>
    withChanges(world, addOn, { name, stock, sortOrder: index + 1 }, namesBeside(all.slice(0, index))),
  );
  const group = addOnGroups(world).create({ eventId: event.id, name: addOn.name, sortOrder });
  for (const variant of variants) addOns(world).create({ ...variant, addOnGroupId: group.id });
  return groupResource(group);
}

export function addAddOnRoutes({ app, world }: Api): void {
  // The event comes from the stored row and not from the request, so the right to change something
  // is checked where it belongs.
  function target<Row extends { id: string; eventId: string }>(c: Context, rows: Collection<Row>) {
    userOf(c, world);
    const row = rows.find(c.req.param("id"));
    if (!row) throw new Refusal(404, "This add-on doesn't exist");
    return { row, event: sellingEventFor(c, row.eventId) };
  }

  // Variants are listed among the add-ons, and their `addOnGroupId` tells which group they go
  // under.
  app.get("/api/events/:eventId/relationships/add-ons", (c) => {
    const event = eventFor(c, "event.view");
    const ofEvent = (row: { eventId: string }) => row.eventId === event.id;
    const attributes = {
      add_ons: addOns(world)
        .all(ofEvent)
        .map((row) => addOnResource(world, event, row)),
      add_on_groups: addOnGroups(world).all(ofEvent).map(groupResource),
    };
    return c.json({ data: { type: "add_ons", id: event.id, attributes } });
  });

  app.post("/api/add_ons", async (c) => {
    const { relationships } = await c.req.json<{ relationships?: { event?: { data?: { id?: string } } } }>();
    const event = sellingEventFor(c, relationships?.event?.data?.id);
    const sent = await readAttributes<Sent>(c);
    return c.json({ data: oncePerRequestKey(c, world, () => create(world, event, sent)) }, 201);
  });

  app.patch("/api/add_ons/:id", async (c) => {
    const sent = await readAttributes<Sent>(c);
    const { row, event } = target(c, addOns(world));
    // A variant's name only has to differ within its group; any other add-on's must differ from
    // the event's plain add-ons and groups.
    const beside = row.addOnGroupId ? variantsOf(world, row.addOnGroupId) : entriesOf(world, event.id);
    const next = withChanges(world, row, sent, namesBeside(beside, row));
    return c.json({ data: addOnResource(world, event, addOns(world).change(row.id, next)) });
  });

  app.delete("/api/add_ons/:id", (c) => {
    const { row } = target(c, addOns(world));
    remove(world, [row]);
    // An empty group would still hold its name, and no variant could be added to it.
    if (row.addOnGroupId && !variantsOf(world, row.addOnGroupId).length) addOnGroups(world).remove(row.addOnGroupId);
    return c.json({ message: "Add-on deleted" });
  });

  app.patch("/api/add_on_groups/:id", async (c) => {
    const sent = await readAttributes<Sent>(c);
    const { row: group, event } = target(c, addOnGroups(world));
    // Name and place belong to the group, and stock to each variant, so it is dropped here. The
    // rest, such as the price, goes to every variant.
    const { name = group.name, sortOrder = group.sortOrder, stock: _, ...shared } = sent;
    refuseFields({ name: nameProblem(name, namesBeside(entriesOf(world, event.id), group), NAME_TAKEN) });
    // No names are passed as taken, since the variants keep theirs. All are checked before the
    // first is changed, so a refusal changes none.
    const variants = variantsOf(world, group.id).map((variant) => withChanges(world, variant, shared, []));
    for (const variant of variants) addOns(world).change(variant.id, variant);
    return c.json({ data: groupResource(addOnGroups(world).change(group.id, { name, sortOrder })) });
  });

  app.delete("/api/add_on_groups/:id", (c) => {
    const { row: group } = target(c, addOnGroups(world));
    // Throws if a variant can't go, and then the group stays as well.
    remove(world, variantsOf(world, group.id));
    addOnGroups(world).remove(group.id);
    return c.json({ message: "Add-on deleted" });
  });

  app.patch("/api/event/:eventId/add-ons/sorting", async (c) => {
    const event = sellingEventFor(c);
    const sent = await readAttributes<Record<string, { id: string; sortOrder: number }[] | undefined>>(c);
    for (const [rows, positions = []] of [
      [addOns(world), sent.addOns],
      [addOnGroups(world), sent.addOnGroups],
    ] as const) {
      // Ids that are unknown or of another event are skipped without an error, and the rest are
      // still saved.
      for (const { id, sortOrder } of positions)
        if (rows.find(id)?.eventId === event.id) rows.change(id, { sortOrder });
    }
    return c.json({ message: "Sort order saved" });
  });
}
