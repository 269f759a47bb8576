/*
 * Pins both directions of the research: requests that become tool calls, and tool output that
 * becomes results. The first three tests send hotels, flights and vendors through
 * `toActionRunRequest`. The others give loose output to `mapActionRunResults` and single durations
 * to `parseDurationMinutes`. Money is checked in pounds and in yen, as their minor units differ.
 */
import { expect, test } from "vitest";
import { mapActionRunResults, parseDurationMinutes } from "./research-results";
import { toActionRunRequest, type ResearchRequest } from "./research-runs";

/**
 * The event id goes in as text; the vendor test below expects it back as the number 101.
 */
const callFor = (request: ResearchRequest) => toActionRunRequest({ kind: request.kind, event_id: "101", request });

test("a search for hotels is one for the server's tool, in whole units of its currency", () => {
  const dates = { checkInDate: "2027-01-04", checkOutDate: "2027-01-06" };
  const request = (currency: string): ResearchRequest => ({
    kind: "find_hotels",
    location: { kind: "venue", address: "The Old Brewery", city: "Bristol", radiusKm: 5 },
    dates,
    budget: { perNightAmountCents: 12_000, currency },
    requirements: { minStarRating: 4, petFriendly: true },
  });
  // 12,000 pence become 120 whole pounds. `toEqual` compares the full set of parameters, though it
  // passes over those that are undefined.
  expect(callFor(request("GBP"))).toEqual({
    tool: "research_hotels",
    params: {
      city: "Bristol",
      venue_name: "The Old Brewery",
      check_in: "2027-01-04",
      check_out: "2027-01-06",
      rooms: 1,
      budget_max_per_night: 120,
      currency: "GBP",
      preferences: "4+ stars; pet friendly",
    },
  });
  // The yen has no minor unit, so the same 12,000 must come through undivided.
  expect(callFor(request("JPY")).params).toMatchObject({ budget_max_per_night: 12_000 });
});

test("a search for flights counts everybody, and knows a return journey", () => {
  const [out, back] = [
    { origin: "BRS", destination: "AMS", departDate: "2027-01-04", arriveBy: "15:00" },
    { origin: "AMS", destination: "BRS", departDate: "2027-01-06" },
  ];
  const request = {
    kind: "find_flights",
    legs: [out],
    passengers: { adults: 2, infants: 1 },
    cabinClass: "economy",
    budget: { perPassengerAmountCents: 900, currency: "GBP" },
    constraints: { maxStops: 0, avoidAirlines: ["KW", "TS"] },
  } satisfies ResearchRequest;
  // Two adults and an infant make 3 passengers, and 900 pence × 3 = 2,700 pence, or 27 pounds. A
  // limit of 0 stops must still be said, though 0 is falsy.
  expect(callFor(request).params).toMatchObject({
    passengers: 3,
    budget_max: 27,
    one_way: true,
    preferences: "arrive by 15:00; maximum 0 stops; avoid airlines: KW, TS",
  });
  // Nobody at all still counts as one passenger. The second leg swaps the first one's ends, so its
  // day becomes the return date.
  expect(callFor({ ...request, legs: [out, back], passengers: { adults: 0 } }).params).toMatchObject({
    passengers: 1,
    return_date: "2027-01-06",
    one_way: false,
  });
});

test("a search for vendors says what is wished for only where there is something", () => {
  const request = (location: object, requirements = {}) =>
    callFor({ kind: "find_vendors", category: "first_aid", location, requirements } as ResearchRequest).params;
  // With no wishes `query_override` is undefined, which `toEqual` treats as absent. A venue's
  // address doesn't count as a wish.
  expect(request({ kind: "venue", address: "The Old Brewery", radiusKm: 20 })).toEqual({
    event_id: 101,
    vendor_category: "first_aid",
    radius_km: 20,
  });
  // The underscore in the category becomes a space, and the parts are joined by spaces instead of
  // semicolons.
  expect(
    request({ kind: "city", city: "Bristol" }, { headcount: 300, mustHaveCertifications: ["ISO 22000", "HACCP"] }),
  ).toMatchObject({ query_override: "first aid event vendor Bristol 300 guests certifications: ISO 22000, HACCP" });
});

test("what the tools found is read, with only the addresses that can be opened", () => {
  // The first vendor has one address that must be refused and one that may stay; the empty one
  // shows what the defaults are.
  const { vendors, sources } = mapActionRunResults(
    {
      vendor_category: "catering",
      search_query: "catering Bristol",
      vendors: [
        { name: "Larkfield", rating: 4.5, website: "javascript:alert(1)", maps_uri: "https://maps.example/1" },
        {},
      ],
    },
    "find_vendors",
  );
  // 4.5 / 5 = 0.9. The second vendor has no map address, hence no evidence.
  expect(vendors).toMatchObject([
    {
      id: "vendor-0",
      headline: "4.5 Google rating",
      matchScore: 0.9,
      websiteUrl: null,
      evidenceSnippets: [{ sourceUrl: "https://maps.example/1", snippet: "4.5 rating from unknown reviews." }],
      matchedRequirements: { dietaryMatch: "unknown" },
    },
    { name: "Vendor", headline: null, matchScore: null, evidenceSnippets: [] },
  ]);
  expect(sources).toEqual([{ summary: 'Searched local vendor listings for "catering Bristol"; found 2 options.' }]);

  // A price in yen keeps its figure on the way back too, and a hotel without a name gets the
  // fallback.
  const { hotels } = mapActionRunResults({ hotels: [{ price_per_night: 5000, currency: "JPY" }] }, "find_hotels");
  expect(hotels).toMatchObject([{ name: "Hotel", pricePerNightAmountCents: 5000 }]);
  // Output of null must read as a search that found nothing, not throw.
  expect(mapActionRunResults(null, "find_hotels")).toMatchObject({
    hotels: [],
    sources: [{ summary: "Browsed hotel search results; found 0 options." }],
  });
});

// "soon" fits none of the forms and gives null; 80 is a number and passes through as minutes.
test.each([
  ["2h 30m", 150],
  ["1.5 hours", 90],
  ["45 min", 45],
  ["2:15", 135],
  ["soon", null],
  [80, 80],
])("a duration of %s", (duration, minutes) => {
  expect(parseDurationMinutes(duration)).toBe(minutes);
});
