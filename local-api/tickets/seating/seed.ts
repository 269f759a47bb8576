/*
 * Adds five seated events to a world that already has its demo data: three with a venue plan of
 * the platform's own, two with a provider's chart. `addEvent` makes the event, its ticket types
 * and their sales; then the plan or chart is added, and only after that can `seatBuyers` place the
 * sold tickets, as it needs the seats and their links to types. At the end, one of the chart
 * events is stretched into a season of two nights.
 */
import { randomUUID } from "node:crypto";
import { DAY } from "../../clock.ts";
import { openSales } from "../../sales/ledger.ts";
import { madeUpOrders } from "../../sales/seed-sales.ts";
import { fromApiTime, toApiTime } from "../../times.ts";
import type { EventRow, World } from "../../world.ts";
import { ticketTypes } from "../inventory.ts";
import { seatMaps } from "../seat-maps.ts";
import { chartLinks, charts, seasonEvents } from "./charts.ts";
import { times, type MapDocument } from "./layout.ts";
import { liveTicketsOf, seatingOf } from "./seats.ts";
import { arena, concertHall, supperClub } from "./venues.ts";

export const SEATED_EVENTS = { hall: "121", blocks: "122", tables: "123", season: "124", plx: "125" };

/**
 * `price` becomes the face value and `quantity` the stock. `pairsSold` counts purchases of two, so
 * 110 means 220 tickets.
 */
type TypeSketch = [name: string, price: number, quantity: number, pairsSold: number];

function addEvent(world: World, id: string, displayName: string, sketches: TypeSketch[], more?: Partial<EventRow>) {
  const names = { id, displayName, shortName: displayName.slice(0, 17), slug: `seated-${id}` };
  // Needs event 101 in the world. The clone shares no nested data with it, and `more` comes last,
  // so that it wins.
  const event = world.events.add({
    ...structuredClone(world.events.find("101")!),
    ...names,
    flagSeatMapAllowed: true,
    ...more,
  });
  const types = sketches.map(([name, faceValue, maxInventory], at) => {
    // Ids follow from the position: the second type of event 123 is 12320. A sketch put in between
    // would shift the ids that tests rely on.
    const about = { id: `${id}${at + 1}0`, eventId: id, displayName: name, sortOrder: at + 1 };
    return ticketTypes(world).add({ ...about, kind: "ticket", active: true, faceValue, maxInventory });
  });
  const purchases = types.flatMap((type, at) => times(sketches[at]![3], () => ({ type, quantity: 2 })));
  madeUpOrders(world, event, purchases, { orders: openSales(world, id).orders, isPlain: true, firstBuyer: 0 });
  return { event, types };
}

/** Buyers sit in pairs, with gaps between them. */
function seatBuyers(world: World, event: EventRow, leftOut = 0): void {
  const { freeFor } = seatingOf(world, event);
  const all = liveTicketsOf(world, event.id).slice(leftOut);
  for (const typeId of new Set(all.map((ticket) => ticket.typeId))) {
    const tickets = all.filter((ticket) => ticket.typeId === typeId);
    // Keeps or skips whole pairs: pair 0 gives 0 and is kept, 1 and 2 give 37 and 74 and are gaps,
    // 3 gives 11 and is kept. If too few seats remain, the last tickets go without.
    const seats = freeFor(typeId).filter((_, at) => (Math.floor(at / 2) * 37) % 100 < 30);
    tickets.forEach((ticket, at) => (ticket.seatName = seats[at]?.name));
  }
}

function addVenue(
  world: World,
  { event, types }: ReturnType<typeof addEvent>,
  plan: (tiers: string[]) => MapDocument["venue"],
) {
  // The types' ids serve as the plan's tiers, in the order of the sketches.
  const data = JSON.stringify({ venue: plan(types.map(({ id }) => id)) });
  const map = seatMaps(world).create({ eventId: event.id, name: "Venue plan", data, image: null, venueId: null });
  for (const type of types) type.seatMapId = map.id;
  seatBuyers(world, event);
}

function addChart(world: World, id: string, name: string, more: Partial<EventRow>): void {
  const sketches: TypeSketch[] = [
    ["Stalls", 3200, 132, 6],
    ["Gallery", 1500, 40, 0],
  ];
  const { event, types } = addEvent(world, id, name, sketches, { seatProvider: "seats_io", ...more });
  const published = [
    { name: "Stalls", category: "Stalls", rows: 6, seats: 22 },
    { name: "Upper gallery", category: "Gallery", rows: 0, seats: 40 },
  ];
  const about = {
    name: `${name} chart`,
    brandId: event.ownerId,
    venueName: event.venue?.displayName,
    validatedFrom: 0,
  };
  const chart = charts(world).add({
    ...about,
    id: `chart-${id}`,
    designerKey: randomUUID(),
    draft: published,
    published,
  });
  // Sections find their ticket type by category, so the sketches' names have to match the
  // categories above, not the sections' names.
  const ticketLinks = types.map((type) => ({ category: type.displayName, ticketTypeId: type.id }));
  const kind = more.isPlxEvent
    ? ({ type: "event", name: null } as const)
    : ({ type: "season", name: "All nights" } as const);
  // The link bears the event's own id, by which `seatingOf` finds the chart; it has to be there
  // before the buyers are seated.
  chartLinks(world).add({ id, chartKey: chart.id, chartName: chart.name, ticketLinks, ...kind });
  seatBuyers(world, event, 2);
}

/** For the demo and for tests: five more events of the demo brand, one for each way of selling seats. */
export function addSeatedEvents(world: World): void {
  const { hall, blocks, tables, season, plx } = SEATED_EVENTS;
  const tiers: TypeSketch[] = [
    ["Stalls", 4800, 1200, 110],
    ["Circle", 3400, 800, 40],
    ["Standing", 2200, 200, 10],
    ["Boxes", 7500, 24, 2],
  ];
  addVenue(world, addEvent(world, hall, "Midwinter Symphony", tiers), concertHall);
  addVenue(
    world,
    addEvent(world, blocks, "Arena Sessions", [
      ["Lower tier", 5500, 480, 20],
      ["Floor", 4000, 400, 20],
    ]),
    arena,
  );
  const dining: TypeSketch[] = [
    ["[Booths] Booth seat", 9000, 30, 3],
    ["[Mesas | Tables] Table for two", 5000, 32, 3],
  ];
  addVenue(world, addEvent(world, tables, "Late Supper Club", dining, { seatMapType: "table" }), supperClub);
  addChart(world, season, "A Winter's Tale", {});
  addChart(world, plx, "Touring Ballet", { isPlxEvent: true });
  const { startDate, endDate } = world.events.find(season)!;
  const start = fromApiTime(startDate);
  const end = toApiTime(fromApiTime(endDate) + DAY);
  world.events.change(season, { endDate: end, salesEndDate: end });
  // Their number also multiplies the stock, so 132 stalls become 264. Tickets seated above have no
  // night and hold their seats on both.
  const nights = ["First night", "Second night"];
  for (const [at, name] of nights.entries())
    seasonEvents(world).create({
      eventId: season,
      name,
      eventStartsAt: toApiTime(start + at * DAY),
      isEnabled: true,
    });
  // Each night sells all seats.
  for (const type of ticketTypes(world).all(({ eventId }) => eventId === season)) type.maxInventory *= nights.length;
}
