// Reading the ledger. An event's part is made up when it is first asked for; only `writes.ts` changes it.
import { table } from "../table.ts";
import type { World } from "../world.ts";
import { ORDER_DIGITS } from "./entries.ts";
import { isLive, itemsOf } from "./figures.ts";
import type { Item, Order, Sales, Visit } from "./records.ts";
import { seedSales } from "./seed-sales.ts";
import { seedVisits } from "./seed-visits.ts";

interface Book extends Sales {
  id: string;
  visits?: Visit[];
  /** Counted when asked for, and forgotten at the next write. */
  counts?: Map<string, number>;
}

const books = table<Book>();

const bookOf = (world: World, id: string): Book =>
  books(world).find(id) ?? books(world).add({ id, ...seedSales(world, id) });

export const salesOf: (world: World, eventId: string) => Sales = bookOf;

/** For the writes: the event's sales, about to change. */
export function openSales(world: World, eventId: string): Sales {
  const book = bookOf(world, eventId);
  book.counts = undefined;
  return book;
}

export function visitsOf(world: World, eventId: string): Visit[] {
  const book = bookOf(world, eventId);
  return (book.visits ??= seedVisits(world, eventId, book.orders));
}

export const ordersOfBrand = (world: World, brandId: string): Order[] =>
  world.events.all(({ ownerId }) => ownerId === brandId).flatMap(({ id }) => salesOf(world, id).orders);

export function findOrder(world: World, id = ""): Order | undefined {
  const event = world.events.find(id.slice(0, -ORDER_DIGITS));
  return event && salesOf(world, event.id).orders[Number(id.slice(-ORDER_DIGITS)) - 1];
}

/** A ticket, table or add-on by its id. */
export function findItem(world: World, id = ""): Item | undefined {
  const order = findOrder(world, id.split("-")[0]);
  return order && itemsOf(order).find((item) => item.id === id);
}

function countsOf(world: World, eventId: string): Map<string, number> {
  const book = bookOf(world, eventId);
  if (book.counts) return book.counts;
  const counts = new Map<string, number>();
  const count = (key: string) => counts.set(key, (counts.get(key) ?? 0) + 1);
  for (const order of book.orders) {
    for (const { typeId, holdId } of order.tickets.filter(isLive)) {
      count(`type ${typeId}`);
      if (holdId) count(`hold ${typeId} ${holdId}`);
    }
    for (const { typeId } of order.addOns.filter(isLive)) count(`add-on ${typeId}`);
  }
  return (book.counts = counts);
}

type OfEvent = { id: string; eventId: string };

/** How many of a ticket type, time slot or table type are sold; with `holdId`, out of that hold. */
export const soldOf = (world: World, { id, eventId }: OfEvent, holdId?: string): number =>
  countsOf(world, eventId).get(holdId ? `hold ${id} ${holdId}` : `type ${id}`) ?? 0;

export const addOnsSoldOf = (world: World, { id, eventId }: OfEvent): number =>
  countsOf(world, eventId).get(`add-on ${id}`) ?? 0;

/** The orders that name this type, the refunded and cancelled ones too. */
export const ordersWithType = (world: World, { id, eventId }: OfEvent): Order[] =>
  salesOf(world, eventId).orders.filter((order) => order.tickets.some(({ typeId }) => typeId === id));
