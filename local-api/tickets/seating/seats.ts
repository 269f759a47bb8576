// Who has which seat, on the platform's own map and on the provider's chart alike. A seat is known by its name.
import { placesOf, type Place, type SeatStatus } from "../../../src/tickets/seating/renderer/seat-map-data.ts";
import { Refusal } from "../../answers.ts";
import type { Line } from "../../sales/entries.ts";
import { isLive } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { table } from "../../table.ts";
import type { EventRow, World } from "../../world.ts";
import { channels, chartLinks, charts, labelsOf, seasonEvents } from "./charts.ts";
import { layoutOf, times } from "./layout.ts";

/** Seats that aren't sold, but not free either: blocked, reserved or promised to somebody. */
interface ClaimRow {
  id: string;
  eventId: string;
  /** One day of a season; without it, all days. */
  dayId?: string;
  status: SeatStatus;
  names: string[];
  userId?: string;
  until?: number;
}

export const seatClaims = table<ClaimRow>();

export const usesChart = (event: EventRow): boolean => event.seatProvider === "seats_io";

type Seat = Omit<Place, "groupId">;

function planOf(world: World, event: EventRow): { seats: Seat[]; links: { tierId: string; typeId: string }[] } {
  if (!event.flagSeatMapAllowed) return { seats: [], links: [] };
  if (usesChart(event)) {
    const link = chartLinks(world).find(event.id);
    const sections = charts(world).find(link?.chartKey)?.published ?? [];
    return {
      seats: sections.flatMap((each) => labelsOf(each).map((name) => ({ id: name, name, tierId: each.category }))),
      links: link?.ticketLinks.map(({ category, ticketTypeId }) => ({ tierId: category, typeId: ticketTypeId })) ?? [],
    };
  }
  const layout = layoutOf(world, event);
  return {
    seats: layout ? placesOf(layout.seatData, layout.standing) : [],
    links: layout?.relations.map(({ tierId, type }) => ({ tierId, typeId: type.id })) ?? [],
  };
}

export const liveTicketsOf = (world: World, eventId: string) =>
  salesOf(world, eventId).orders.flatMap(({ tickets }) => tickets.filter(isLive));

/** The day that a request names, as "main", a day's id or a chart event's id; nothing for all days. */
export function dayOf(world: World, event: EventRow, named: string | null | undefined): string | undefined {
  if (!named || named === "main" || named === event.id) return undefined;
  const day = seasonEvents(world).find(named.split(".").at(-1));
  if (day?.eventId !== event.id) throw new Refusal(404, "This seat map event doesn't exist");
  return day.id;
}

/** The seats as they are now, for one day or for all. `own` is a claim that doesn't count. */
export function seatingOf(world: World, event: EventRow, dayId?: string, own?: ClaimRow) {
  const { seats, links } = planOf(world, event);
  const byId = new Map(seats.map((seat) => [seat.id, seat]));
  const taken = new Map<string, SeatStatus>();
  const overlaps = (other?: string) => !dayId || !other || other === dayId;
  if (usesChart(event))
    for (const channel of channels(world).all(({ eventId }) => eventId === event.id))
      for (const name of channel.seats) taken.set(name, "hold");
  for (const claim of seatClaims(world).all((each) => each.eventId === event.id && each !== own))
    if (overlaps(claim.dayId) && (claim.until ?? Infinity) > world.now().getTime())
      for (const name of claim.names) taken.set(name, claim.status);
  if (seats.length)
    for (const { seatName, seatDayId } of liveTicketsOf(world, event.id))
      if (seatName && overlaps(seatDayId)) taken.set(seatName, "booked");

  const statusOf = (name: string): SeatStatus => taken.get(name) ?? "available";
  const fits = (seat: Seat, typeId: string) =>
    links.some((link) => link.typeId === typeId && link.tierId === seat.tierId);

  const isSeated = (typeId: string) => links.some((link) => link.typeId === typeId);

  function find(ids: unknown): Seat[] {
    const found = Array.isArray(ids) ? [...new Set(ids)].map((id) => byId.get(id)) : [];
    if (!found.length || found.includes(undefined)) throw new Refusal(422, "Choose seats that are on the map");
    return found as Seat[];
  }

  return {
    seats,
    statusOf,
    fits,
    find,
    isSeated,
    /** A type that isn't on the map may be given any of its seats. */
    freeFor: (typeId: string) =>
      seats.filter((seat) => (!isSeated(typeId) || fits(seat, typeId)) && statusOf(seat.name) === "available"),
    /** Refuses seats that aren't free, or aren't sold as this type. */
    needFree(ids: unknown, typeId?: string): Seat[] {
      const found = find(ids);
      for (const seat of found) {
        if (statusOf(seat.name) !== "available")
          throw new Refusal(409, `${seat.name} is no longer available`, { code: "seat_taken" });
        if (typeId && !fits(seat, typeId)) throw new Refusal(422, `${seat.name} isn't sold as this ticket type`);
      }
      return found;
    },
    /**
     * Gives each ticket of a seated type the first fitting seat of the pool; by default that is all free seats. Once these
     * are gone, the others are refused, or go without.
     */
    seat<Wanted extends Line>(
      lines: Wanted[],
      pool = seats.filter(({ name }) => !taken.has(name)),
      mayGoWithout = false,
    ): Wanted[] {
      return lines.flatMap((line) => {
        if (line.seatName || !links.some((link) => link.typeId === line.typeId)) return line;
        return times(line.quantity, () => {
          const seat = pool.find((each) => fits(each, line.typeId) && statusOf(each.name) !== "booked");
          if (!seat && mayGoWithout) return { ...line, quantity: 1 };
          if (!seat) throw new Refusal(422, "There aren't enough seats for these tickets", { code: "no_seats" });
          taken.set(seat.name, "booked");
          return { ...line, quantity: 1, seatName: seat.name, seatDayId: dayId };
        });
      });
    },
  };
}

/** Whether a seat is for one night, so that somebody has to choose it. */
export const hasNights = (world: World, event: EventRow): boolean =>
  usesChart(event) && seasonEvents(world).all(({ eventId }) => eventId === event.id).length > 0;

/** Gives tickets that nobody has placed the first free seats. Where there are nights, they wait for theirs without one. */
export function firstSeats(world: World, event: EventRow, mayGoWithout = false) {
  const { seat } = seatingOf(world, event);
  const waits = hasNights(world, event);
  return <Wanted extends Line>(lines: Wanted[]) => (waits ? lines : seat(lines, undefined, mayGoWithout));
}

/** Why seats can't leave the map: somebody has one of them, or it is kept. `statusOf` is from before the change. */
export function whyKept(
  world: World,
  event: EventRow,
  removed: Set<string>,
  { statusOf }: Pick<ReturnType<typeof seatingOf>, "statusOf">,
): string | undefined {
  const sold = liveTicketsOf(world, event.id).find(({ seatName = "" }) => removed.has(seatName));
  const name = sold?.seatName ?? [...removed].find((each) => statusOf(each) !== "available");
  return name && `${name} is ${sold ? "sold" : "blocked or promised"}, so it can't be removed`;
}

/** All of them or none: whoever wants a row back learns that a seat in it has been sold. */
export function blockSeats(world: World, event: EventRow, ids: unknown, dayId?: string): void {
  const names = seatingOf(world, event, dayId)
    .needFree(ids)
    .map(({ name }) => name);
  seatClaims(world).create({ eventId: event.id, dayId, status: "blocked", names });
}

export function unblockSeats(world: World, event: EventRow, ids: unknown, dayId?: string): void {
  const names = new Set(
    seatingOf(world, event)
      .find(ids)
      .map(({ name }) => name),
  );
  const blocks = seatClaims(world).all(({ eventId, status }) => eventId === event.id && status === "blocked");
  if (dayId && blocks.some((block) => !block.dayId && block.names.some((name) => names.has(name))))
    throw new Refusal(422, "Seats that are blocked for all days are unblocked on the main seat map");
  for (const block of blocks.filter((each) => !dayId || each.dayId === dayId))
    block.names = block.names.filter((name) => !names.has(name));
}

export function reservationOf(world: World, event: EventRow, userId: string, id: string | null | undefined) {
  const claim = seatClaims(world).find(id ?? undefined);
  const isOwn = claim?.eventId === event.id && claim.status === "reserved" && claim.userId === userId;
  return isOwn && claim.until! > world.now().getTime() ? claim : undefined;
}
