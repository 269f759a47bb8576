// What Orin's research finds in the demonstration, where nobody searches.
import { newRequestKey } from "@/kernel/api/request-key";
import type { VendorOption } from "../research-results";

type SearchLocation =
  | { kind: "venue"; address: string }
  | { kind: "city"; city: string; country?: string }
  | { kind: "coordinates"; latitude: number; longitude: number };

interface Budget {
  currency?: string;
}

interface HotelSearch {
  location: SearchLocation;
  requirements?: {
    minStarRating?: number;
    petFriendly?: boolean;
    balconyRequired?: boolean;
    poolRequired?: boolean;
    accessibility?: boolean;
  };
  budget?: Budget;
}

/**
 * One line of text for the address of a hotel. Filtering drops a missing country, so a city alone
 * gets no trailing comma, and coordinates are cut to four decimals: 51.5 and -0.12 give "51.5000,
 * -0.1200".
 */
function placeOf(location: SearchLocation): string {
  if (location.kind === "venue") return location.address;
  if (location.kind === "city") return [location.city, location.country].filter(Boolean).join(", ");
  return [location.latitude, location.longitude].map((degrees) => degrees.toFixed(4)).join(", ");
}

export function searchDemoHotels({ location, requirements = {}, budget }: HotelSearch) {
  const { minStarRating: stars = 4, petFriendly, balconyRequired, poolRequired, accessibility } = requirements;
  // Cents per night, 6500 more for each star above three: the default of 4 gives 8000 + 6500 =
  // 14500, and 5 gives 21000. The hotels add to it or take from it, so at 14500 they cost 19000,
  // 13300 and 13700.
  const base = 8000 + (stars - 3) * 6500;
  // Picks a finding by whether the guest asked for the feature. Both `undefined` and false count
  // as not asked and give `other`.
  const unless = (isAsked: boolean | undefined, asked: boolean | "unknown", other: boolean | "unknown") =>
    isAsked ? asked : other;
  // What the hotels have in common before their own findings are laid over it. Pets and
  // accessibility are confirmed when asked for and "unknown" otherwise, so a result doesn't claim
  // what nobody looked into.
  const known = {
    petFriendly: unless(petFriendly, true, "unknown"),
    balcony: true,
    smokingAllowed: false,
    pool: true,
    gym: false,
    accessibility: unless(accessibility, true, "unknown"),
  } as const;
  // Fills in what the hotels share. The id gets a new key at each search, so repeated searches
  // don't collide, while the booking link depends on the name alone: "The Alder Rooms" becomes
  // "the-alder-rooms".
  const hotel = (
    name: string,
    area: string,
    starRating: number,
    price: number,
    distanceKm: number,
    matchScore: number,
  ) => ({
    id: `hotel-${newRequestKey()}`,
    name,
    address: `${area}, near ${placeOf(location)}`,
    distanceKm,
    starRating,
    pricePerNightAmountCents: price,
    pricePerNightCurrency: budget?.currency ?? "GBP",
    matchedRequirements: known as Record<keyof typeof known, boolean | "unknown">,
    bookingUrl: `https://stays.example/${name.toLowerCase().replaceAll(/\W+/g, "-")}`,
    sourceUrl: "https://stays.example",
    notes: "Free cancellation until two days before",
    matchScore,
  });
  // The overrides must follow the spread of `hotel(...)`, or its `matchedRequirements` would win.
  // Station Court is the imperfect match: asked for pets it answers "unknown", and asked for
  // accessibility it answers false. With a minimum of 5 stars, The Alder Rooms has 5 and the other
  // two have 4.
  return [
    {
      ...hotel("The Alder Rooms", "Canal Street", Math.max(5, stars), base + 4500, 1.8, 0.94),
      matchedRequirements: { ...known, gym: true },
    },
    {
      ...hotel("Station Court", "Station Square", Math.max(4, stars - 1), base - 1200, 4.2, 0.78),
      matchedRequirements: {
        ...known,
        petFriendly: unless(petFriendly, "unknown", false),
        balcony: unless(balconyRequired, true, "unknown"),
        pool: unless(poolRequired, true, "unknown"),
        accessibility: unless(accessibility, false, "unknown"),
      },
    },
    hotel("Garden Mews", "Park Row", Math.max(4, stars - 1), base - 800, 2.5, 0.86),
  ];
}

/**
 * The same suppliers serve whatever category is asked for, so `id` and `category` are left out
 * here and added by `searchDemoSuppliers`. They stand by falling `matchScore`, which makes a
 * limited search keep the best ones.
 */
const SUPPLIERS: (Omit<VendorOption, "id" | "category"> & { distanceKm: number })[] = [
  {
    name: "Larkfield Event Services",
    headline: "Full service for outdoor events",
    address: "12 Yard Lane",
    websiteUrl: "https://larkfield.example",
    contactEmail: "hello@larkfield.example",
    contactPhone: "+44 7700 900610",
    distanceKm: 6.2,
    pricingIndicator: "premium",
    matchedRequirements: { insurance: true, certifications: true, capacityMatch: true, dietaryMatch: true },
    evidenceSnippets: [
      {
        title: "Recent work",
        sourceUrl: "https://larkfield.example/work",
        snippet: "Three festivals of 5,000 guests.",
      },
    ],
    notes: "Answers within a day",
    matchScore: 0.91,
  },
  {
    name: "Bracken & Co",
    headline: "Family business with its own crew",
    address: "3 Mill Road",
    websiteUrl: "https://brackenandco.example",
    contactEmail: "office@brackenandco.example",
    distanceKm: 11.5,
    pricingIndicator: "mid",
    matchedRequirements: { insurance: true, certifications: "unknown", capacityMatch: true, dietaryMatch: "unknown" },
    evidenceSnippets: [{ title: "Insurance", snippet: "Public liability cover is stated on the website." }],
    notes: "Ask for their certificates",
    matchScore: 0.84,
  },
  {
    name: "Tideway Hire",
    headline: "Equipment and staff at short notice",
    address: "Unit 9, Dock Estate",
    contactPhone: "+44 7700 900612",
    distanceKm: 14.8,
    pricingIndicator: "mid",
    matchedRequirements: {
      insurance: "unknown",
      certifications: "unknown",
      capacityMatch: true,
      dietaryMatch: "unknown",
    },
    evidenceSnippets: [{ title: "Directory entry", snippet: "Open on weekends." }],
    notes: "By phone only",
    matchScore: 0.74,
  },
];

/**
 * A limit of 0 or less means no limit, since `slice` with an undefined end takes the whole list. A
 * limit of 2 for "catering" gives vendor-catering-1 and vendor-catering-2, the same ids at each
 * search. The copies are shallow: nested requirements and snippets still belong to `SUPPLIERS`.
 */
export const searchDemoSuppliers = ({ category, resultLimit = 0 }: { category: string; resultLimit?: number }) =>
  SUPPLIERS.slice(0, resultLimit > 0 ? resultLimit : undefined).map((supplier, place) => ({
    ...supplier,
    id: `vendor-${category}-${place + 1}`,
    category,
  }));

interface FlightSearch {
  cabinClass?: string;
  passengers: { adults: number; children?: number; infants?: number };
  budget?: Budget;
  legs: { origin: string; destination: string; departDate: string; arriveBy?: string }[];
  constraints?: { maxStops?: number };
}

/**
 * Multiplies the base price of a flight. A cabin that isn't listed, such as the default
 * "best_value", falls back to 1; in business the direct flight costs 18000 * 3.2 = 57600 cents.
 */
const CABIN_FACTORS: Record<string, number> = { premium_economy: 1.6, business: 3.2, first: 5.5 };
const CARRIER = "KX";
const HUB = "AMS";

/** For each leg a direct flight and a cheaper one with a stop. */
export function searchDemoFlights({ cabinClass = "best_value", passengers, budget, legs, constraints }: FlightSearch) {
  const factor = CABIN_FACTORS[cabinClass] ?? 1;
  // Goes into the notes and leaves the prices alone, as those are per passenger. Infants aren't
  // counted: two adults, a child and an infant in premium_economy read "3 passengers, premium
  // economy".
  const count = passengers.adults + (passengers.children ?? 0);
  const notes = `${count} ${count === 1 ? "passenger" : "passengers"}, ${cabinClass.replaceAll("_", " ")}`;
  // Flattened, so two legs give one list of four offers. The leg's index `k` keeps their ids and
  // flight numbers apart: the direct flights are KX100 and KX101.
  return legs.flatMap(({ origin, destination, departDate, arriveBy }, k) => {
    // Departure and arrival both take the leg's `departDate`, so the times given here must not run
    // past midnight. They carry no time zone.
    const segment = (from: string, to: string, departs: string, arrives: string, flight: number, stops = 0) => ({
      origin: from,
      destination: to,
      departAt: `${departDate}T${departs}:00`,
      arriveAt: `${departDate}T${arrives}:00`,
      operatingCarrier: CARRIER,
      flightNumber: `${CARRIER}${flight + k}`,
      stops,
    });
    const offer = (kind: string, price: number, maxStopsHonoured: boolean) => ({
      id: `flight-${k}-${kind}`,
      bookingUrl: `https://flights.example/${origin}-${destination}/${departDate}/${kind}`,
      pricePerPassengerAmountCents: Math.round(price * factor),
      priceCurrency: budget?.currency ?? "GBP",
      matchedConstraints: {
        maxStopsHonoured,
        arriveByHonoured: arriveBy ? true : ("unknown" as const),
        cabinClassMatched: true,
      },
      notes,
    });
    // The durations are written out and have to agree with the times: 07:30 to 09:40 is 130
    // minutes, 06:00 to 10:00 is 240, and the wait from 08:00 to 09:30 is the layover of 90. With
    // `maxStops` 0 the second offer is still given, but marked as not honouring it.
    return [
      {
        ...offer("direct", 18_000, true),
        totalDurationMinutes: 130,
        legs: [segment(origin, destination, "07:30", "09:40", 100)],
        matchScore: 0.93,
      },
      {
        ...offer("onestop", 11_500, (constraints?.maxStops ?? 1) >= 1),
        totalDurationMinutes: 240,
        legs: [
          { ...segment(origin, HUB, "06:00", "08:00", 200), layovers: [{ airport: HUB, durationMinutes: 90 }] },
          segment(HUB, destination, "09:30", "10:00", 300, 1),
        ],
        matchScore: 0.71,
      },
    ];
  });
}
