// What search results and bookings say of hotels, their rooms and rates.
import { readRecord, toFiniteNumber } from "@/kernel/api/loose-values";
import { field, flag, list, moment, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { toSafeAddress } from "@/kit/values/web-address";

/** A sum in the currency's main unit. */
export const TravelMoney = record({ amount: optional(number), currency: text });
/**
 * The type shares its name with the reader above. TypeScript keeps values and types apart, so one
 * import brings both.
 */
export type TravelMoney = Infer<typeof TravelMoney>;

/**
 * Takes an address given directly or as an object with a `url`. What toSafeAddress answers with
 * null or undefined becomes an empty string, so code that shows photos has to skip empty ones.
 */
const safeAddress = field((value) => toSafeAddress(readRecord(value).url ?? value) ?? "");

/**
 * Only the type is exported: rooms are read as part of a HotelRate.
 */
const RoomDetails = record({
  name: text,
  sizeSqm: optional(number),
  maxOccupancy: optional(number),
  bedTypes: list(record({ id: optional(number), type: text })),
  amenities: list(text),
  photos: list(safeAddress),
});
export type RoomDetails = Infer<typeof RoomDetails>;

/**
 * `freeCancellationUntil` is read as a moment, but a charge's `fromAt` stays plain text, so
 * whoever shows it must cope with text that isn't a date.
 */
export const HotelRate = record({
  offerRef: text,
  title: text,
  roomDetails: optional(RoomDetails),
  refundable: flag,
  freeCancellationUntil: optional(moment),
  cancellationCharges: list(record({ fromAt: text, amount: optional(number), currency: text })),
  total: TravelMoney,
});
export type HotelRate = Infer<typeof HotelRate>;

/**
 * guestSentiment uses `textsIn`, a constant further down, so it can't be called until the whole
 * module has been evaluated.
 */
const guestSentimentOf = (value: unknown) => guestSentiment(value);

export const CheckIn = record({
  instructions: text,
  idRequired: flag,
  arrivalTimeRequested: flag,
  contactBeforeArrival: flag,
  propertyPhone: text,
  propertyEmail: text,
});
export type CheckIn = Infer<typeof CheckIn>;

export const Hotel = record({
  hotelId: text,
  name: text,
  address: text,
  photos: list(safeAddress),
  stars: optional(number),
  rating: optional(number),
  reviews: optional(number),
  distanceKm: optional(number),
  latitude: optional(number),
  longitude: optional(number),
  sentiment: field(guestSentimentOf),
  reviewHighlights: list(
    record({ kind: oneOf("", "liked", "disliked"), text, language: text, date: text, source: text }),
  ),
  information: text,
  deposit: optional(record({ amount: optional(number), currency: text, basis: text })),
  checkin: optional(CheckIn),
});
export type Hotel = Infer<typeof Hotel>;

/**
 * Spreads the fields of Hotel, so a field added there is read for search results too.
 */
export const FoundHotel = record({ ...Hotel.fields, rates: list(HotelRate) });
export type FoundHotel = Infer<typeof FoundHotel>;

/**
 * In degrees; hotelDistanceKm converts them to radians.
 */
export interface Position {
  latitude: number;
  longitude: number;
}

const EARTH_RADIUS_KM = 6371;

/** As the crow flies, to 0.1 km; null where a position is missing. */
export function hotelDistanceKm(
  hotel: Pick<Hotel, "distanceKm" | "latitude" | "longitude">,
  venue: Position | null,
): number | null {
  // A distance that came with the hotel wins and is returned as it is, without rounding and even
  // without a venue.
  if (hotel.distanceKm !== null) return hotel.distanceKm;
  // Tests the coordinates against null, because 0 is a real latitude and longitude.
  if (!venue || hotel.latitude === null || hotel.longitude === null) return null;
  const [fromLat, toLat, fromLng, toLng] = [venue.latitude, hotel.latitude, venue.longitude, hotel.longitude].map(
    (degrees) => (degrees * Math.PI) / 180,
  ) as [number, number, number, number];
  // The haversine of an angle: the square of the sine of its half.
  const half = (angle: number) => Math.sin(angle / 2) ** 2;
  // The haversine formula. The cosines shrink the east-west part towards the poles, where
  // meridians lie closer together.
  const chord = half(toLat - fromLat) + Math.cos(fromLat) * Math.cos(toLat) * half(toLng - fromLng);
  // The distance is 2 × radius × asin(√chord). The factor 20 holds that 2 and a 10 for rounding to
  // tenths, which the final division takes out again. From 0°, 0° to 1°, 0° the product is about
  // 1111.9, rounded to 1112, which gives 111.2 km.
  return Math.round(20 * EARTH_RADIUS_KM * Math.asin(Math.sqrt(chord))) / 10;
}

export interface GuestSentiment {
  categories: { name: string; score: number }[];
  pros: string[];
  cons: string[];
}

const textsIn = (value: unknown): string[] =>
  (Array.isArray(value) ? value : []).map((each) => (typeof each === "string" ? each.trim() : "")).filter(Boolean);

/** What guests say of a hotel, without what can't be shown; null where nothing is left. */
export function guestSentiment(raw: unknown): GuestSentiment | null {
  // Trusts nothing about the shape: a category counts only with a name that isn't blank and a
  // score from 0 to 10. A score of 0 is kept, 11 is dropped. Lists that aren't arrays count as
  // empty.
  const { categories, pros, cons } = readRecord(raw);
  const scored = (Array.isArray(categories) ? categories : []).flatMap((each) => {
    const { name, rating } = readRecord(each);
    const score = toFiniteNumber(rating);
    return typeof name === "string" && name.trim() && score !== null && score >= 0 && score <= 10
      ? [{ name: name.trim(), score }]
      : [];
  });
  const sentiment = { categories: scored, pros: textsIn(pros), cons: textsIn(cons) };
  // Three empty lists become null, so the page can leave out the section with one check.
  return Object.values(sentiment).some((each) => each.length) ? sentiment : null;
}

interface RoomGroup {
  key: string;
  title: string;
  details: RoomDetails | null;
  offers: HotelRate[];
}

/**
 * A rate without a price sorts last. The comparison below tests for equal prices before
 * subtracting, since Infinity - Infinity is NaN and would spoil the order.
 */
const priceOf = ({ total }: HotelRate) => total.amount ?? Infinity;
/** The cheapest first; of the same price, the one that can be cancelled. */
const inOfferOrder = (a: HotelRate, b: HotelRate) =>
  priceOf(a) === priceOf(b) ? Number(b.refundable) - Number(a.refundable) : priceOf(a) - priceOf(b);

/**
 * Gathers rates under their room's name, then orders the offers in each group and the groups by
 * their best offer.
 */
export function groupRatesByRoom(rates: readonly HotelRate[]): RoomGroup[] {
  const groups = new Map<string, RoomGroup>();
  for (const rate of rates) {
    const details = rate.roomDetails;
    const title = details ? details.name.trim() : rate.title;
    // Case doesn't matter: rooms named "Twin" and " TWIN " both give "room:twin". The prefix keeps
    // a rate without room details, "rate:twin", in a group of its own.
    const key = `${details ? "room" : "rate"}:${title.toLowerCase()}`;
    const group = groups.get(key) ?? { key, title: title || rate.title, details: null, offers: [] };
    // The first rate of a group supplies its details; later ones don't replace them.
    group.details ??= details;
    group.offers.push(rate);
    groups.set(key, group);
  }
  // Offers must be sorted before the groups, because the groups are compared by their first offer.
  // That offer exists, as a group is created together with a rate.
  return [...groups.values()]
    .map((group) => ({ ...group, offers: group.offers.toSorted(inOfferOrder) }))
    .toSorted((a, b) => inOfferOrder(a.offers[0]!, b.offers[0]!));
}

/**
 * Undefined for an empty list. Sorting a copy leaves the caller's rates in their order.
 */
export const cheapestRate = (rates: readonly HotelRate[]): HotelRate | undefined => rates.toSorted(inOfferOrder)[0];

/** The word beside a score, by its text's key. */
export const scoreBand = (rating: number) =>
  rating >= 9.5
    ? "scoreExceptional"
    : rating >= 9
      ? "scoreExcellent"
      : rating >= 8
        ? "scoreVeryGood"
        : rating >= 7
          ? "scoreGood"
          : undefined;

/**
 * `stars` and `rating` are minimums. With 0, hotels without stars or a rating pass too, because
 * null counts as 0.
 */
export interface HotelFilters {
  sort: "sortRecommended" | "sortLowestPrice" | "sortTopRated" | "sortMostStars";
  stars: number;
  rating: number;
  isRefundable: boolean;
}

/** The hotels that fit, with the rates that fit. The recommended order is the provider's. */
export function arrangeHotels(hotels: readonly FoundHotel[], filters: HotelFilters): FoundHotel[] {
  const { sort, stars, rating, isRefundable } = filters;
  // A higher worth comes first, so the price is negated. Equal worth keeps the incoming order, as
  // the sort is stable; that is how a constant 0 preserves the recommended order. A missing price
  // uses the largest finite number, since subtracting two infinities would give NaN.
  const worth: Record<HotelFilters["sort"], (hotel: FoundHotel) => number> = {
    sortRecommended: () => 0,
    sortLowestPrice: ({ rates }) => -(cheapestRate(rates)?.total.amount ?? Number.MAX_VALUE),
    sortTopRated: (hotel) => hotel.rating ?? 0,
    sortMostStars: (hotel) => hotel.stars ?? 0,
  };
  // Rates are filtered first, so a hotel with none left drops out and the price order sees just
  // the rates on offer. With `isRefundable`, a hotel with a fixed rate at 80 and a refundable one
  // at 120 is sorted by 120.
  return hotels
    .map((hotel) => ({ ...hotel, rates: hotel.rates.filter(({ refundable }) => refundable || !isRefundable) }))
    .filter((hotel) => hotel.rates.length && (hotel.stars ?? 0) >= stars && (hotel.rating ?? 0) >= rating)
    .toSorted((a, b) => worth[sort](b) - worth[sort](a));
}
