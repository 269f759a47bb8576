// What Orin's research has found, read from what the server's tools give.
import { numberOr, textOr } from "@/kernel/api/fallback-fields";
import { readList, readRecord } from "@/kernel/api/loose-values";
import { field, list, number, optional, parse, record, text, type Infer, type Schema } from "@/kernel/api/record";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { toWebAddress } from "@/kit/values/web-address";

/** "unknown" where the research couldn't tell. */
export type Match = boolean | "unknown";

/** An address that was found somewhere; null unless it can be opened. */
const webAddress = field((value) => toWebAddress(value));

/**
 * Extra notes in the tool's output are cut down to a summary, the same shape as the source that
 * each reader makes itself.
 */
const Source = record({ summary: text });

/**
 * Amounts are in the currency's minor units, and null stands for what the tool didn't give, which
 * keeps an unknown price apart from a price of 0.
 */
export interface HotelOption {
  id: string;
  name: string;
  address: string;
  distanceKm: number | null;
  starRating: number | null;
  pricePerNightAmountCents: number | null;
  pricePerNightCurrency: string | null;
  matchedRequirements: Record<string, Match>;
  bookingUrl?: string | null;
  notes: string | null;
}

/**
 * The fields that are both optional and nullable may be left out as well as null, so whoever shows
 * them must allow for both.
 */
export interface VendorOption {
  id: string;
  name: string;
  category: string;
  headline?: string | null;
  address: string | null;
  websiteUrl?: string | null;
  contactEmail?: string | null;
  contactPhone?: string | null;
  pricingIndicator: string;
  matchedRequirements: Record<string, Match>;
  evidenceSnippets: { title: string; sourceUrl?: string | null; snippet: string }[];
  notes?: string | null;
  /** From 0 to 1. */
  matchScore?: number | null;
}

/**
 * `legs` is a list, though `readFlights` fills it with one leg for a whole flight and keeps the
 * changes on the way in `stops`.
 */
export interface FlightItinerary {
  id: string;
  pricePerPassengerAmountCents: number | null;
  priceCurrency: string | null;
  totalDurationMinutes: number | null;
  legs: {
    origin: string;
    destination: string;
    departAt: string;
    arriveAt: string;
    operatingCarrier: string | null;
    flightNumber: string | null;
    stops: number;
  }[];
  matchedConstraints: Record<"maxStopsHonoured" | "arriveByHonoured" | "cabinClassMatched", Match>;
  bookingUrl?: string | null;
  notes: string | null;
}

/**
 * The keys here are the research kinds. A new one needs its reader in `READERS` as well, or
 * indexing that table by kind no longer compiles.
 */
interface Found {
  find_hotels: { hotels: HotelOption[] };
  find_vendors: { vendors: VendorOption[] };
  find_flights: { itineraries: FlightItinerary[] };
}

export type ResearchKind = keyof Found;
/**
 * Each kind is joined to its own list, so checking `kind` on a result tells TypeScript whether it
 * holds hotels, vendors or itineraries.
 */
type Results = { [Kind in ResearchKind]: { kind: Kind; sources: Infer<typeof Source>[] } & Found[Kind] };
export type ResearchResult<Kind extends ResearchKind = ResearchKind> = Results[Kind];

/**
 * `name` is the key in the tool's raw output. A missing list reads as an empty one, so output of
 * null ends as no options instead of an error.
 */
const rowsOf = <Row>(of: Schema<Row>, output: Record<string, unknown>, name: string) =>
  parse(list(of), readList(output[name]));

/**
 * A price without a currency is scaled as pounds, but the readers still pass the currency on as it
 * came. The scale depends on the currency: 5000 in JPY stays 5000, as the yen has no minor unit. A
 * price of 0 is kept, since only null is turned away.
 */
const inCents = (price: number | null, currency: string | null) =>
  price === null ? null : decimalToMinor(price, currency ?? "GBP");

/**
 * The field names are camelCase while the tool writes snake_case: `price_per_night` in its output
 * arrives as `pricePerNight`.
 */
const Hotel = record({
  name: textOr("Hotel"),
  address: text,
  distanceFromVenue: optional(number),
  starRating: optional(number),
  pricePerNight: optional(number),
  currency: optional(text),
  cancellationPolicy: optional(text),
});

function readHotels(output: Record<string, unknown>): ResearchResult<"find_hotels"> {
  // The id is the place in the list, from "hotel-0" on. It is unique within one output, but it
  // moves to another hotel if the tool's order changes.
  const hotels = rowsOf(Hotel, output, "hotels").map((hotel, place) => ({
    id: `hotel-${place}`,
    name: hotel.name,
    address: hotel.address,
    distanceKm: hotel.distanceFromVenue,
    starRating: hotel.starRating,
    pricePerNightAmountCents: inCents(hotel.pricePerNight, hotel.currency),
    pricePerNightCurrency: hotel.currency,
    matchedRequirements: {},
    notes: hotel.cancellationPolicy,
  }));
  const summary = `Browsed hotel search results; found ${hotels.length} options.`;
  return { kind: "find_hotels", hotels, sources: [{ summary }] };
}

/**
 * A website or map address that can't be opened becomes null here, so `readVendors` needn't check
 * it again. Entries of `types` that aren't strings are dropped.
 */
const Vendor = record({
  placeId: optional(text),
  name: textOr("Vendor"),
  rating: optional(number),
  userRatings: optional(number),
  address: optional(text),
  website: webAddress,
  phone: optional(text),
  mapsUri: webAddress,
  types: field((types) => readList(types).filter((type) => typeof type === "string")),
});

function readVendors(output: Record<string, unknown>): ResearchResult<"find_vendors"> {
  // The category belongs to the search and not to a single vendor, so all rows share it. It is
  // read by its snake_case name, because it comes from the raw output and not through a `record`
  // schema.
  const category = String(output.vendor_category ?? "other");
  const vendors = rowsOf(Vendor, output, "vendors").map((vendor, place) => {
    const { rating, userRatings, mapsUri, types } = vendor;
    // Compared with null and not by truthiness, so a rating of 0 still counts as one and gets a
    // headline and a score.
    const isRated = rating !== null;
    const snippet = isRated
      ? `${rating} rating from ${userRatings ?? "unknown"} reviews.`
      : "Listing returned by local vendor search.";
    // A rating of 4.5 gives a score of 4.5 / 5 = 0.9, held between 0 and 1 whatever the tool
    // sends. An empty place id falls back to the numbered one, as a missing one does.
    // `dietaryMatch` exists for catering alone: for another category `false` is spread, which adds
    // nothing. The snippet is shown only with a map address to point to.
    return {
      id: vendor.placeId || `vendor-${place}`,
      name: vendor.name,
      category,
      headline: isRated ? `${rating.toFixed(1)} Google rating` : null,
      address: vendor.address,
      websiteUrl: vendor.website,
      contactPhone: vendor.phone,
      pricingIndicator: "unknown",
      matchedRequirements: {
        insurance: "unknown",
        certifications: "unknown",
        capacityMatch: "unknown",
        ...(category === "catering" && { dietaryMatch: "unknown" }),
      } as Record<string, Match>,
      evidenceSnippets: mapsUri ? [{ title: "Google Maps listing", sourceUrl: mapsUri, snippet }] : [],
      notes: types.length ? `Google place types: ${types.join(", ")}` : null,
      matchScore: isRated ? Math.min(1, Math.max(0, rating / 5)) : null,
    };
  });
  const { search_query: query } = output;
  // The query is quoted only if it is a string with something in it, so the summary never reads
  // `for ""`.
  const searched = typeof query === "string" && query ? ` for "${query}"` : "";
  const summary = `Searched local vendor listings${searched}; found ${vendors.length} options.`;
  return { kind: "find_vendors", vendors, sources: [{ summary }] };
}

/** "2h 30m", "2:15" or a number, as whole minutes. */
export function parseDurationMinutes(duration: unknown): number | null {
  // NaN and the infinities are numbers to `typeof`, so they are sorted out here. A finite number
  // is taken as minutes already and isn't rounded.
  if (typeof duration === "number") return Number.isFinite(duration) ? duration : null;
  if (typeof duration !== "string") return null;
  // Hours may have decimals and either part may be missing: "2h 30m" gives 2 × 60 + 30 = 150, "1.5
  // hours" gives 90 and "45 min" gives 45.
  const hours = /(\d+(?:\.\d+)?)\s*h/i.exec(duration)?.[1];
  const minutes = /(\d+)\s*m/i.exec(duration)?.[1];
  // The captures are still strings here, and "0" is truthy, so "0h" gives 0 and not null.
  if (hours || minutes) return Math.round(Number(hours ?? 0) * 60 + Number(minutes ?? 0));
  // Tried last, and against the whole text: "2:15" gives 2 × 60 + 15 = 135.
  const clock = /^\s*(\d{1,2}):(\d{2})\s*$/.exec(duration);
  // Text in none of these forms leaves `clock` null, and that null is the answer.
  return clock && Number(clock[1]) * 60 + Number(clock[2]);
}

const Flight = record({
  price: optional(number),
  currency: optional(text),
  duration: field(parseDurationMinutes),
  origin: text,
  destination: text,
  departureTime: text,
  arrivalTime: text,
  airline: optional(text),
  flightNumber: optional(text),
  stops: numberOr(0),
  cabinClass: optional(text),
  baggageIncluded: optional(text),
});

function readFlights(output: Record<string, unknown>): ResearchResult<"find_flights"> {
  // What was searched for fills the gaps in the flights below, where a row has no origin,
  // destination or currency of its own.
  const asked = parse(record({ origin: text, destination: text, currency: optional(text) }), output.search_criteria);
  const itineraries = rowsOf(Flight, output, "flights").map((flight, place) => {
    const { cabinClass, baggageIncluded } = flight;
    // `||` and not `??`, so that an empty text also falls back to the search. The price must be
    // scaled by this same currency, which is why it is settled first.
    const priceCurrency = flight.currency || asked.currency;
    // Each entry is a text or something falsy. The falsy ones are filtered out before joining, and
    // with nothing left the notes are null and not an empty string.
    const notes = [cabinClass && `Cabin: ${cabinClass}`, baggageIncluded && `Baggage: ${baggageIncluded}`];
    return {
      id: `flight-${place}`,
      pricePerPassengerAmountCents: inCents(flight.price, priceCurrency),
      priceCurrency,
      totalDurationMinutes: flight.duration,
      legs: [
        {
          origin: flight.origin || asked.origin,
          destination: flight.destination || asked.destination,
          departAt: flight.departureTime,
          arriveAt: flight.arrivalTime,
          operatingCarrier: flight.airline,
          flightNumber: flight.flightNumber,
          stops: Math.max(0, Math.round(flight.stops)),
        },
      ],
      matchedConstraints: {
        maxStopsHonoured: "unknown" as const,
        arriveByHonoured: "unknown" as const,
        cabinClassMatched: cabinClass ? true : ("unknown" as const),
      },
      notes: notes.filter(Boolean).join(" · ") || null,
    };
  });
  const summary = `Browsed flight search results; found ${itineraries.length} options.`;
  return { kind: "find_flights", itineraries, sources: [{ summary }] };
}

/**
 * The keys serve twice: they pick the reader for a kind, and `isResearchKind` takes them as the
 * list of known kinds.
 */
const READERS = { find_hotels: readHotels, find_vendors: readVendors, find_flights: readFlights };

/** The tool's own notes on its sources come after the one that is made here. */
export function mapActionRunResults<Kind extends ResearchKind>(output: unknown, kind: Kind): ResearchResult<Kind> {
  const raw = readRecord(output);
  // The cast is needed because TypeScript can't tie the reader picked by `kind` to the result type
  // of that same kind.
  const result = READERS[kind](raw) as ResearchResult<Kind>;
  return { ...result, sources: [...result.sources, ...rowsOf(Source, raw, "sources")] };
}

/**
 * `Object.hasOwn` keeps inherited names such as "toString" from passing as a kind, which `in`
 * would let through.
 */
export const isResearchKind = (kind: string): kind is ResearchKind => Object.hasOwn(READERS, kind);
