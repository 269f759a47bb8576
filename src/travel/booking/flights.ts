// Flights come in two shapes: an offer's slices with their flights, and a booking's flat list. Both become legs.
import { anything } from "@/kernel/api/fallback-fields";
import { isObject, readList, readRecord, readText, toFiniteNumber } from "@/kernel/api/loose-values";
import { field, flag, list, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { readDate } from "@/kernel/format/dates";
import { comma } from "@/kit/values/sentences";
import { toSafeAddress } from "@/kit/values/web-address";

/**
 * In milliseconds, to match getTime.
 */
const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

/**
 * Both shapes end up here. Unknown text is empty and an unknown duration is null; flights of a
 * booking leave aircraft and operatedBy empty, as BookedSegment has neither.
 */
export interface FlightSegment {
  flightNumber: string;
  carrier: string;
  carrierCode: string;
  logo: string;
  /** Only where another carrier flies than the one that sells. */
  operatedBy: string;
  originCode: string;
  destinationCode: string;
  /** Times are those of the airports' own clocks. */
  departure: string;
  arrival: string;
  durationMinutes: number | null;
  aircraft: string;
}

/**
 * Layovers follow the order of the segments: the wait before flight n is looked up at n - 1.
 */
interface Layover {
  airport: string;
  minutes: number | null;
  changeAirport: boolean;
  overnight: boolean;
}

/**
 * What the screens and the filters work with, whichever shape it came from. durationMinutes covers
 * waits as well as flights when it is added up from a booking, and is null where it can't be told.
 */
export interface FlightLeg {
  direction: "outbound" | "inbound";
  originCode: string;
  originName: string;
  destinationCode: string;
  destinationName: string;
  departure: string;
  arrival: string;
  durationMinutes: number | null;
  stops: number;
  /** Days from the departure's to the arrival's. */
  dayOffset: number;
  segments: FlightSegment[];
  layovers: Layover[];
}

/**
 * A carrier may come as an object or as a bare name; a bare name is wrapped so that both take the
 * same path. Whatever can't be read becomes an empty string, so later code can compare and join
 * without null checks.
 */
const carrierOf = (value: unknown) => {
  const { name, code, iata, logo, logo_url } = isObject(value) ? value : { name: value };
  return {
    name: readText(name) ?? "",
    code: readText(code) ?? readText(iata) ?? "",
    logo: toSafeAddress(logo ?? logo_url) ?? "",
  };
};
const carrier = field(carrierOf);

const Airport = record({ code: text, city: text, name: text });

const OfferSegment = record({
  flightNumber: text,
  carrier,
  operatingCarrier: carrier,
  originCode: text,
  destinationCode: text,
  departureLocal: text,
  arrivalLocal: text,
  durationMinutes: optional(number),
  aircraft: text,
});

/** One direction of a flight offer. */
export const OfferSlice = record({
  direction: text,
  origin: optional(Airport),
  destination: optional(Airport),
  departureLocal: text,
  arrivalLocal: text,
  durationMinutes: optional(number),
  stops: optional(number),
  dayOffset: optional(number),
  segments: list(OfferSegment),
  layovers: list(
    record({ airportName: text, airportCode: text, minutes: optional(number), changeAirport: flag, overnight: flag }),
  ),
});
export type OfferSlice = Infer<typeof OfferSlice>;

/** One flight of a booking. */
export const BookedSegment = record({
  originCode: text,
  originName: text,
  destinationCode: text,
  destinationName: text,
  departureTime: text,
  arrivalTime: text,
  duration: anything,
  stopCount: number,
  direction: text,
  carrier,
  flightNumber: text,
});
export type BookedSegment = Infer<typeof BookedSegment>;

/**
 * The defaults catch the groups that a pattern didn't match, which are undefined: "PT45M" has
 * neither days nor hours and gives 45.
 */
const toMinutes = (days = "0", hours = "0", minutes = "0") =>
  Number(days) * 1440 + Number(hours) * 60 + Number(minutes);

/** Reads "PT2H30M", "2h 5m", "45m" and 90. */
export function parseDurationMinutes(value: unknown): number | null {
  // Numbers are taken as minutes. Zero, negative and infinite ones count as unknown.
  if (typeof value === "number") return Number.isFinite(value) && value > 0 ? Math.round(value) : null;
  const written = typeof value === "string" ? value.trim() : "";
  if (!written) return null;
  const iso = /^P(?:(\d+)D)?T?(?:(\d+)H)?(?:(\d+)M)?$/i.exec(written);
  // "P" and "PT" fit the pattern with no group filled, so at least one is required. "P1DT2H" gives
  // 1440 + 120 = 1560.
  if (iso) return iso.slice(1).some(Boolean) ? toMinutes(iso[1], iso[2], iso[3]) : null;
  const short = /^(?:(\d+)\s*h)?\s*(?:(\d+)\s*m)?$/i.exec(written);
  if (short) return toMinutes(undefined, short[1], short[2]);
  // What is left may be a plain number in text, such as "90". It goes round once more as a number
  // or null, and both of those return at once, so this can't loop.
  return parseDurationMinutes(toFiniteNumber(written));
}

/**
 * An unreadable time becomes NaN, which fails every comparison. The functions below count on that
 * instead of checking for missing times.
 */
const timeOf = (clock: string) => readDate(clock, "UTC")?.getTime() ?? NaN;
/**
 * Cutting off the clock first makes the difference between two results a whole number of days, so
 * 23:00 to 01:00 the next day is 1.
 */
const dayOf = (clock: string) => timeOf(clock.slice(0, 10)) / DAY;

/** From one time to a later one; null where either is missing, or the second isn't later. */
function minutesBetween(from: string, to: string): number | null {
  const minutes = Math.round((timeOf(to) - timeOf(from)) / MINUTE);
  // NaN fails this test too, so a missing time gives null. Equal times give 0.
  return minutes >= 0 ? minutes : null;
}

/** The most hops from the trip's start that any airport is away, by the flights between them. */
function farthestAirport(segments: BookedSegment[]): string | undefined {
  const [first] = segments;
  const known = segments.filter(({ originCode, destinationCode }) => originCode && destinationCode);
  // Airports with their hops from the start. Without a first flight the map stays empty.
  const hops = new Map(first && [[first.originCode, 0]]);
  // Goes over the flights until a pass changes nothing, because a shorter way found late can
  // shorten others. Each flight counts both ways. For AB, BC, CB, BA this settles at A 0, B 1, C
  // 2. It ends since a count is only ever replaced by a smaller one.
  for (let isGrowing = true; isGrowing;) {
    isGrowing = false;
    for (const { originCode, destinationCode } of known)
      for (const [from, to] of [
        [originCode, destinationCode],
        [destinationCode, originCode],
      ] as const) {
        const next = (hops.get(from) ?? Infinity) + 1;
        // An airport not reached yet counts as Infinity, so a flight with no link to the start
        // sets nothing.
        if (next >= (hops.get(to) ?? Infinity)) continue;
        hops.set(to, next);
        isGrowing = true;
      }
  }
  let farthest: string | undefined;
  // At least 1 hop is asked, which keeps the start itself out. On a tie the later airport in the
  // list wins.
  for (const { destinationCode } of known)
    if ((hops.get(destinationCode) ?? 0) >= Math.max(1, hops.get(farthest ?? "") ?? 0)) farthest = destinationCode;
  return farthest;
}

/** Where the way back starts in a list that doesn't say; nothing for a journey in one direction. */
function turnOf(segments: BookedSegment[], destinationCode?: string): number | undefined {
  // Tries the surest sign first and stops at the first that gives a turn: the known destination,
  // then for a round trip the farthest airport, then its longest stop, and last the first flight
  // from which the rest leads home.
  const origin = segments[0]?.originCode;
  const isRoundTrip = !!origin && segments.at(-1)?.destinationCode === origin;
  // Holds where one flight lands at the airport and the next leaves from it. A stretch by land in
  // between breaks this, which is why the later attempts exist.
  const leavesAgain = (airport: string | undefined) => (segment: BookedSegment, index: number) =>
    index > 0 && !!airport && segment.originCode === airport && segments[index - 1]!.destinationCode === airport;

  // findIndex gives -1 for no match, and a turn at 0 would leave the way there empty, so both
  // become undefined.
  const found = (index: number) => (index > 0 ? index : undefined);
  const atDestination = found(segments.findIndex(leavesAgain(destinationCode)));
  if (atDestination) return atDestination;
  if (isRoundTrip) {
    const atFarthest = found(segments.findIndex(leavesAgain(farthestAirport(segments))));
    if (atFarthest) return atFarthest;
    // Starting at 12 hours means that only a longer stop can be the turn, so an ordinary
    // connection isn't taken for one. Index 0 stands for none found.
    let longest = { index: 0, minutes: 12 * 60 };
    for (const [index, segment] of segments.entries()) {
      if (!leavesAgain(segment.originCode)(segment, index)) continue;
      // A wait that can't be reckoned counts as 0 and so never wins.
      const minutes = minutesBetween(segments[index - 1]!.arrivalTime, segment.departureTime) ?? 0;
      if (minutes > longest.minutes) longest = { index, minutes };
    }
    if (longest.index) return longest.index;
  }
  return found(
    segments.findIndex((segment, index) => {
      // Finds the way home after a gap. For AB, then CA, the flight at index 1 starts away from A,
      // the rest is an unbroken chain that ends at A, and A was already visited, so the way back
      // starts there. For AB, BC the rest never gets to A, and the journey stays in one direction.
      const rest = segments.slice(index);
      const isChain = rest.every((each, at) => !at || each.originCode === rest[at - 1]!.destinationCode);
      const before = [origin, ...segments.slice(0, index).map((each) => each.destinationCode)];
      const goesHome = isChain && rest.at(-1)!.destinationCode === origin;
      return index > 0 && goesHome && segment.originCode !== origin && before.includes(segment.destinationCode);
    }),
  );
}

/** Divides a booking's flights into the way there and the way back. */
export function splitIntoLegs(segments: BookedSegment[], destinationCode?: string): BookedSegment[][] {
  // One stated direction is enough to go by the directions alone; the guessing in turnOf is then
  // left out.
  if (segments.some(({ direction }) => direction)) {
    const legs: BookedSegment[][] = [];
    let last = "";
    for (const segment of segments) {
      // A new leg needs two known directions that differ. A flight that says nothing stays in the
      // current leg, and last keeps the direction before it, so outbound, blank, inbound splits
      // before the third.
      const isNew = segment.direction && last && segment.direction !== last;
      if (!legs.length || isNew) legs.push([segment]);
      else legs.at(-1)!.push(segment);
      last = segment.direction || last;
    }
    return legs;
  }
  const turn = turnOf(segments, destinationCode);
  if (!segments.length) return [];
  // slice shares the segments themselves with the list passed in; only the arrays are new.
  return turn ? [segments.slice(0, turn), segments.slice(turn)] : [segments];
}

/**
 * Meant for map over a flight's slices: the index settles the direction where the slice doesn't
 * state a usable one, the first being outbound and later ones inbound. What the slice says of
 * itself goes first, and its first and last flights fill in codes and times that are empty.
 */
export function toFlightLeg(slice: OfferSlice, index: number): FlightLeg {
  const [first, last] = [slice.segments[0], slice.segments.at(-1)];
  const departure = slice.departureLocal || (first?.departureLocal ?? "");
  const arrival = slice.arrivalLocal || (last?.arrivalLocal ?? "");
  const usual = index ? "inbound" : "outbound";
  return {
    direction: slice.direction === "inbound" || slice.direction === "outbound" ? slice.direction : usual,
    originCode: slice.origin?.code || (first?.originCode ?? ""),
    originName: slice.origin?.city || (slice.origin?.name ?? ""),
    destinationCode: slice.destination?.code || (last?.destinationCode ?? ""),
    destinationName: slice.destination?.city || (slice.destination?.name ?? ""),
    departure,
    arrival,
    durationMinutes: slice.durationMinutes,
    stops: slice.stops ?? Math.max(0, slice.segments.length - 1),
    dayOffset: slice.dayOffset ?? (dayOf(arrival) - dayOf(departure) || 0),
    segments: slice.segments.map((segment) => ({
      flightNumber: segment.flightNumber,
      carrier: segment.carrier.name,
      carrierCode: segment.carrier.code,
      logo: segment.carrier.logo,
      operatedBy: segment.operatingCarrier.name === segment.carrier.name ? "" : segment.operatingCarrier.name,
      originCode: segment.originCode,
      destinationCode: segment.destinationCode,
      departure: segment.departureLocal,
      arrival: segment.arrivalLocal,
      durationMinutes: segment.durationMinutes,
      aircraft: segment.aircraft,
    })),
    layovers: slice.layovers.map(({ airportName, airportCode, ...layover }) => ({
      ...layover,
      airport: airportName || airportCode,
    })),
  };
}

/**
 * Builds from single flights what an offer's slice already states. The index comes from map in
 * itineraryLegs, so it is the leg's place in the journey.
 */
function legFromSegments(booked: BookedSegment[], index: number): FlightLeg {
  const [first, last] = [booked[0], booked.at(-1)];
  const departure = first?.departureTime ?? "";
  const arrival = last?.arrivalTime ?? "";
  const segments = booked.map((segment): FlightSegment => ({
    flightNumber: segment.flightNumber,
    carrier: segment.carrier.name,
    carrierCode: segment.carrier.code,
    logo: segment.carrier.logo,
    operatedBy: "",
    originCode: segment.originCode,
    destinationCode: segment.destinationCode,
    departure: segment.departureTime,
    arrival: segment.arrivalTime,
    durationMinutes:
      parseDurationMinutes(segment.duration) ?? minutesBetween(segment.departureTime, segment.arrivalTime),
    aircraft: "",
  }));
  // Dropping the first flight shifts the indexes: booked[at] is the flight before next.
  const layovers = booked.slice(1).map((next, at): Layover => {
    const previous = booked[at]!;
    return {
      airport: previous.destinationName || previous.destinationCode,
      minutes: minutesBetween(previous.arrivalTime, next.departureTime),
      changeAirport: !!previous.destinationCode && !!next.originCode && previous.destinationCode !== next.originCode,
      overnight: previous.arrivalTime.slice(0, 10) !== next.departureTime.slice(0, 10),
    };
  });
  // All flights and waits must be known to be added up, as leaving one out would make the journey
  // look shorter. Otherwise the span from first departure to last arrival is taken, which may be
  // null as well.
  const parts = [...segments.map(({ durationMinutes }) => durationMinutes), ...layovers.map(({ minutes }) => minutes)];
  const total = parts.includes(null)
    ? minutesBetween(departure, arrival)
    : parts.reduce<number>((sum, minutes) => sum + minutes!, 0);
  // A duration of 0 becomes null, as unknown. Stops count the changes between flights plus the
  // landings within each: two flights, one with a stopCount of 1, make 2. An offset from
  // unreadable dates is NaN and becomes 0.
  return {
    direction: index > 0 || first?.direction === "inbound" ? "inbound" : "outbound",
    originCode: first?.originCode ?? "",
    originName: first?.originName ?? "",
    destinationCode: last?.destinationCode ?? "",
    destinationName: last?.destinationName ?? "",
    departure,
    arrival,
    durationMinutes: total || null,
    stops: Math.max(0, booked.length - 1) + booked.reduce((sum, { stopCount }) => sum + stopCount, 0),
    dayOffset: dayOf(arrival) - dayOf(departure) || 0,
    segments,
    layovers,
  };
}

/**
 * The path for bookings, as toFlightLeg is for offers. Empty input gives an empty list.
 */
export const itineraryLegs = (segments: BookedSegment[], destinationCode?: string): FlightLeg[] =>
  splitIntoLegs(segments, destinationCode).map(legFromSegments);

/**
 * Null means that the offer doesn't say, which differs from false and from 0, a stated lack of
 * bags.
 */
interface Baggage {
  carryOn: boolean | null;
  checked: number | null;
}

/** What an offer includes, from either of the forms in which it comes. */
export function baggageAllowance(offer: { bags?: unknown; baggage?: unknown }): Baggage {
  const asFlag = (value: unknown) => (typeof value === "boolean" ? value : null);
  // When bags is an object it decides alone, and baggage isn't looked at.
  if (isObject(offer.bags))
    return { carryOn: asFlag(offer.bags.carry_on), checked: toFiniteNumber(offer.bags.checked_pieces) };
  const { included, hasCarryOnBag, hasCheckedBag } = readRecord(offer.baggage);
  // Adds up the entries whose type contains "check" in any case; one without a count is taken as
  // one piece, so 1 and a blank make 2.
  const pieces = readList(included)
    .map(readRecord)
    .filter(({ bagType }) => /check/i.test(readText(bagType) ?? ""))
    .reduce((sum, bag) => sum + (toFiniteNumber(bag.pieces) || 1), 0);
  // The bare flag gives 1 or 0, and is used only when the list has no checked bags. Without
  // either, checked stays null.
  const atLeast = typeof hasCheckedBag === "boolean" ? Number(hasCheckedBag) : null;
  return { carryOn: asFlag(hasCarryOnBag), checked: pieces || atLeast };
}

/** Whether the team is there in time. Nothing where that can't be told. */
export function arrivalBeforeEvent(
  offer: { arrivesBeforeEvent: boolean | null },
  legs: FlightLeg[],
  eventStart: string,
): { arrivesBefore: boolean; hours: number | null } | null {
  // The way there is what matters for the event; a list without an outbound leg uses its first.
  const arrival = (legs.find(({ direction }) => direction === "outbound") ?? legs[0])?.arrival ?? "";
  const minutes = minutesBetween(arrival, eventStart);
  // Whole hours, rounded down: 9.5 becomes 9. Landing at the very start still counts as before,
  // with 0 hours.
  if (minutes !== null) return { arrivesBefore: true, hours: Math.floor(minutes / 60) };
  // Reached when the arrival isn't before the start or a time is unreadable. An arrival that
  // carries its zone, as Z or an offset, is settled here by comparing; without one the offer's own
  // answer is used.
  if (/(Z|[+-]\d\d:\d\d)$/.test(arrival) && timeOf(eventStart))
    return timeOf(arrival) > timeOf(eventStart) ? { arrivesBefore: false, hours: null } : null;
  return offer.arrivesBeforeEvent === null ? null : { arrivesBefore: offer.arrivesBeforeEvent, hours: null };
}

/**
 * The least that ranking needs, so each list can bring its own kind of item. Null is unknown.
 */
interface Ranked {
  id: string;
  cheapest: number | null;
  minutes: number | null;
}

export type FlightSort = "best" | "cheapest" | "fastest";

/** `orders` are the ids as the server sorts them, which goes before any reckoning here. */
export function rankTravelOffers<Item extends Ranked>(
  items: readonly Item[],
  sort: FlightSort,
  orders: Partial<Record<string, string[]>> = {},
): Item[] {
  const order = orders[sort];
  // Unknown values become Infinity here and below, which puts them last when sorting upwards.
  const price = ({ cheapest }: Item) => cheapest ?? Infinity;
  const time = ({ minutes }: Item) => minutes ?? Infinity;
  const [lowest, shortest] = [price, time].map((read) => Math.min(...items.map(read)));
  // How many times the least a value is: 80 against 50 gives 1.6. Where no item has a value each
  // gets 1, so the other measure decides; a least of 0 is divided by as 1.
  const share = (value: number, least = Infinity) => (least === Infinity ? 1 : value / (least || 1));
  const worth = (item: Item) => share(price(item), lowest) + share(time(item), shortest);
  // Ids that the server didn't list go to the end, in the order they came in, since toSorted is
  // stable. order is only read here once it is known to have entries.
  const place = ({ id }: Item) => (order!.includes(id) ? order!.indexOf(id) : Infinity);
  const compare =
    (...readers: ((item: Item) => number)[]) =>
    (a: Item, b: Item) => {
      // The first reader that tells the two apart decides, so later ones break ties. Equal values
      // are never subtracted, because Infinity - Infinity is NaN.
      const read = readers.find((each) => each(a) !== each(b));
      return read ? read(a) - read(b) : 0;
    };
  if (order?.length) return items.toSorted(compare(place));
  if (sort === "cheapest") return items.toSorted(compare(price, time));
  if (sort === "fastest") return items.toSorted(compare(time, price));
  return items.toSorted(compare(worth));
}

/**
 * Null means not sent, which the code below keeps apart from 0.
 */
const sum = optional(number);

const SentPrice = record({
  fare: sum,
  taxes: sum,
  fees: sum,
  seats: sum,
  bags: sum,
  voucherDiscount: sum,
  total: sum,
  currency: text,
});

/** What a booking costs, in the currency's main unit. */
export const TravelPrice = field((value) => {
  const price = parse(SentPrice, value);
  const { fare, taxes, fees, seats, bags, voucherDiscount } = price;
  // Fare and taxes are the least for a sum. Where either is missing the total stays null, as a sum
  // without it would look like the full price.
  if (price.total !== null || fare === null || taxes === null) return price;
  // The voucher comes off whether it is sent as 10 or -10: 100 + 0 + 32 - 10 = 122.
  return { ...price, total: fare + taxes + (fees ?? 0) + (seats ?? 0) + (bags ?? 0) - Math.abs(voucherDiscount ?? 0) };
});
export type TravelPrice = Infer<typeof TravelPrice>;

interface FareRow {
  id: string;
  label: string;
  amount: string;
  detail?: string;
  tone?: "discount";
}

/**
 * Lists the rows in a fixed order. The caller brings the formatting of money and the translation,
 * so nothing here depends on a language beyond the comma between details.
 */
export function fareBreakdownRows(
  price: TravelPrice,
  extras: { label: string; seat: boolean }[],
  money: (amount: number, currency: string) => string,
  t: (key: `fare.${"base" | "taxes" | "fees" | "seats" | "bags" | "voucher"}`) => string,
): FareRow[] {
  // more is spread last, so it can replace the amount; the voucher row uses that to put in its
  // own.
  const row = (id: string, label: Parameters<typeof t>[0], amount: number, more?: Partial<FareRow>): FareRow => ({
    id,
    label: t(label),
    amount: money(amount, price.currency),
    ...more,
  });
  const detailOf = (isSeat: boolean) => ({
    detail: extras
      .filter(({ seat }) => seat === isSeat)
      .map(({ label }) => label)
      .join(comma()),
  });
  const { fare, taxes, fees, seats, bags, voucherDiscount } = price;
  // Fare and taxes show even at 0, the others only when they cost something. The voucher passes 0
  // as a placeholder and shows its size after a real minus sign, whichever sign it was sent with.
  return [
    fare !== null && row("fare", "fare.base", fare),
    taxes !== null && row("taxes", "fare.taxes", taxes),
    !!fees && row("fees", "fare.fees", fees),
    !!seats && row("seats", "fare.seats", seats, detailOf(true)),
    !!bags && row("bags", "fare.bags", bags, detailOf(false)),
    !!voucherDiscount &&
      row("voucher", "fare.voucher", 0, {
        amount: `\u2212${money(Math.abs(voucherDiscount), price.currency)}`,
        tone: "discount",
      }),
  ].filter((each) => !!each);
}
