/*
 * Describes hotels, their rooms and the rates for a stay, all worked out from two fixed lists, and
 * draws the pictures that the descriptions link to. ratesOf prices a stay and propertyOf places a
 * hotel in a town; tripOf puts both together into what a booking keeps. Nothing is stored here:
 * the caller makes offers of the rates. Stays are expected to have passed isDay and nightsOf
 * first, since the sums do not check their days.
 */
import { DAY } from "../../clock.ts";
import type { Api } from "../../api.ts";
import { toApiDay, toIso } from "../../times.ts";
import type { Outcome } from "./offers.ts";
import { priceIn } from "./prices.ts";

interface HotelSketch {
  name: string;
  street: string;
  stars: number;
  rating: number;
  reviews: number;
  /** Pounds a night. */
  price: number;
  /**
   * Left out where holding, payment and confirmation go the usual way.
   */
  outcome?: Outcome;
}

/** Every town has the same hotels. What holding one of their rooms leads to is listed on the provider's own page. */
export const HOTELS: HotelSketch[] = [
  { name: "The Harbour Hotel", street: "12 Quay Street", stars: 4, rating: 8.9, reviews: 1284, price: 118 },
  { name: "Station House", street: "3 Temple Way", stars: 3, rating: 8.1, reviews: 842, price: 79 },
  { name: "The Old Exchange", street: "40 Corn Street", stars: 5, rating: 9.4, reviews: 391, price: 205 },
  {
    name: "Garden Court",
    street: "8 College Green",
    stars: 4,
    rating: 8.6,
    reviews: 517,
    price: 104,
    outcome: "dearer",
  },
  {
    name: "Lock Keeper's Inn",
    street: "1 Canal Road",
    stars: 3,
    rating: 7.8,
    reviews: 203,
    price: 68,
    outcome: "slow",
  },
  {
    name: "Merchant Rooms",
    street: "22 King Street",
    stars: 3,
    rating: 7.2,
    reviews: 96,
    price: 61,
    outcome: "refused",
  },
  {
    name: "Clocktower Lodge",
    street: "5 Broad Quay",
    stars: 2,
    rating: 6.9,
    reviews: 148,
    price: 52,
    outcome: "silent",
  },
  {
    name: "Park Lane Suites",
    street: "60 Park Street",
    stars: 4,
    rating: 9.1,
    reviews: 655,
    price: 142,
    outcome: "late",
  },
  { name: "Northgate Hostel", street: "17 North Street", stars: 1, rating: 7.5, reviews: 1120, price: 31 },
  { name: "The Weavers", street: "9 Mill Lane", stars: 4, rating: 8.4, reviews: 274, price: 97 },
];

/**
 * Both the addresses in the answers and the route that serves them are built from this, so they
 * cannot drift apart.
 */
const PICTURES = "/_outside/travel-pictures";

/** How many of them a first search shows. */
export const FIRST_RESULTS = 8;

interface Position {
  latitude: number;
  longitude: number;
}

interface HotelStay {
  /**
   * Both days are written as "2025-03-01", which ratesOf needs to add a time to the first.
   */
  check_in: string;
  check_out: string;
  rooms: number;
  currency: string;
}

/**
 * Plain days are read as midnight in UTC, so no change of clocks gets in between: 2025-03-01 to
 * 2025-03-04 is 3. What is no day gives NaN, which fails the comparisons in searchHotels.
 */
export const nightsOf = ({ check_in, check_out }: Pick<HotelStay, "check_in" | "check_out">) =>
  Math.round((Date.parse(check_out) - Date.parse(check_in)) / DAY);

export const propertyOf = (hotel: HotelSketch, town: string, at: Position) => {
  // Found by identity, so pass an entry of HOTELS and not a copy, which would give -1. The index
  // decides id, picture and position: hotel 2 in Bristol is "bristol-2", 0.0008 degrees north and
  // 0.006 east of the centre. As the two offsets repeat after five and three hotels, the first
  // fifteen all stand apart. A new order of the list would change all this.
  const index = HOTELS.indexOf(hotel);
  return {
    hotel_id: `${town}-${index}`.toLowerCase(),
    name: hotel.name,
    address: `${hotel.street}, ${town}`,
    photos: [`${PICTURES}/hotel-${index}.svg`],
    stars: hotel.stars,
    rating: hotel.rating,
    reviews: hotel.reviews,
    latitude: at.latitude + ((index % 5) - 1.8) * 0.004,
    longitude: at.longitude + ((index % 3) - 1) * 0.006,
    sentiment: {
      categories: [
        { name: "Location", rating: Math.min(10, hotel.rating + 0.4) },
        { name: "Cleanliness", rating: hotel.rating },
        { name: "Breakfast", rating: hotel.rating - 0.7 },
      ],
      pros: ["Quiet rooms at the back", "Late check-in until 02:00"],
      cons: ["Few parking spaces"],
    },
    review_highlights: [
      { kind: "liked", text: "We came in after the show and breakfast was still on.", language: "en", source: "Guest" },
      { kind: "disliked", text: "The lift is small for flight cases.", language: "en", source: "Guest" },
    ],
    information: "Check-in from 15:00, check-out until 11:00.\nVans up to 2.1 m fit the car park.",
    deposit: { amount: 50, currency: "GBP", basis: "per_room" },
    checkin: {
      instructions: "Ring at the night desk after 23:00.",
      id_required: true,
      arrival_time_requested: index % 2 === 1,
      contact_before_arrival: false,
      property_phone: "+44 (0)117 496 0123",
      property_email: "desk@hotels.example",
    },
  };
};

/**
 * The share multiplies the hotel's price for a night. A room's position here sets its pictures and
 * the ids of its beds.
 */
const ROOMS = [
  { name: "Standard double", share: 1, refundable: false, size_sqm: 18, beds: ["Double bed"] },
  { name: "Standard double", share: 1.12, refundable: true, size_sqm: 18, beds: ["Double bed"] },
  { name: "Twin room", share: 1.18, refundable: true, size_sqm: 22, beds: ["Two single beds", "One double bed"] },
];

export const addTravelPictures = ({ app }: Api) =>
  app.get(`${PICTURES}/:name`, (c) => {
    // Takes the first number in the name: hotel-3 gives (201 + 200) % 360 = 41. A name without
    // digits counts as 0 and gets 200. Just the resulting hue goes into the drawing, none of the
    // name's text.
    const hue = (Number(/\d+/.exec(c.req.param("name"))) * 67 + 200) % 360;
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 160 100"><path fill="hsl(${hue} 35% 82%)" d="M0 0h160v100H0z"/><path fill="hsl(${hue} 30% 55%)" d="M24 58h112v26H24z"/><path fill="#fff" d="M30 46h34v14H30zM70 46h34v14H70z"/></svg>`;
    return c.body(svg, 200, { "Content-Type": "image/svg+xml" });
  });

/** The rates of a hotel's rooms for one stay. */
export function ratesOf(hotel: HotelSketch, stay: HotelStay) {
  const nights = nightsOf(stay);
  // Midnight in UTC at the start of the stay, from which the end of free cancellation counts back
  // two days: for 2025-03-10 that is the start of 2025-03-08.
  const firstNight = Date.parse(`${stay.check_in}T00:00:00Z`);
  // Bed ids stay apart between rooms by tens: the third room has 21 and 22. Each room shows its
  // own picture and the next one, so the third needs room-3 as well.
  return ROOMS.map(({ name, share, refundable, size_sqm, beds }, room) => {
    // The night is rounded before it is multiplied: 79 at 1.12 is 88.48, so 88, and three nights
    // in two rooms make 528 if priceIn leaves the 88 as it is.
    const amount = priceIn(stay.currency, Math.round(hotel.price * share)) * nights * stay.rooms;
    // The whole amount falls due at the very moment when free cancellation ends, so the two times
    // must stay the same.
    const charge = { from_at: toIso(firstNight - 2 * DAY), amount, currency: stay.currency };
    return {
      title: refundable ? `${name}, free cancellation` : name,
      refundable,
      room_details: {
        name,
        size_sqm,
        max_occupancy: 2,
        bed_types: beds.map((type, index) => ({ id: room * 10 + index + 1, type })),
        amenities: ["Wi-Fi", "Desk", "Shower", "Kettle"],
        photos: [`${PICTURES}/room-${room}.svg`, `${PICTURES}/room-${room + 1}.svg`],
      },
      free_cancellation_until: refundable ? toIso(firstNight - 2 * DAY) : null,
      cancellation_charges: refundable ? [charge] : [],
      total: { amount, currency: stay.currency },
    };
  });
}

/**
 * A rate that cannot be cancelled for nothing has null, which parses to NaN and becomes 0, the
 * offers' sign for never.
 */
export const freeUntilOf = (rate: { free_cancellation_until: string | null }): number =>
  Date.parse(rate.free_cancellation_until ?? "") || 0;

/** What a booking says of the stay, as it was offered. */
export const tripOf = (
  hotel: HotelSketch,
  rate: ReturnType<typeof ratesOf>[number],
  { check_in, check_out }: Pick<HotelStay, "check_in" | "check_out">,
  town: string,
  at: Position,
) => ({
  stay: { check_in, check_out, room_name: rate.room_details.name },
  property: propertyOf(hotel, town, at),
  terms: {
    room_types: [
      {
        name: rate.room_details.name,
        rates: [
          {
            name: rate.title,
            refundable_tag: rate.refundable ? "RFN" : "NRFN",
            free_cancellation_until: rate.free_cancellation_until,
            cancellation_charges: rate.cancellation_charges,
          },
        ],
      },
    ],
    terms_and_conditions: "Rooms are kept until 02:00 on the day of arrival.",
  },
});

/** The longest stay that can be booked at once, in nights. */
export const STAY_LIMIT = 30;

/**
 * Writing the day back and comparing turns away what parses but has another form, such as
 * "2025-3-1", and days like 2025-02-30, whether parsing fails or rolls over into March. NaN must
 * be ruled out first, because toApiDay throws on it.
 */
export const isDay = (value: unknown): value is string =>
  typeof value === "string" && !Number.isNaN(Date.parse(value)) && toApiDay(Date.parse(value)) === value;
