// What the assistant looks for on request. Her tools answer with what they find outside.
import type { Api } from "../api.ts";
import { SECOND } from "../clock.ts";
import { addResource } from "../resource.ts";
import { table } from "../table.ts";
import { toIso } from "../times.ts";
import type { World } from "../world.ts";
import { tellWorkspace } from "./changes.ts";
import { slugOf } from "../names.ts";

/**
 * One shape for the three tools, each of which reads its own part, so everything is optional.
 */
interface Params {
  city?: string;
  venue_name?: string;
  budget_max_per_night?: number;
  currency?: string;
  vendor_category?: string;
  query_override?: string;
  origin?: string;
  destination?: string;
  departure_date?: string;
  cabin_class?: string;
}

const asked = { tool: "", params: {} as Params };

/**
 * The status goes from "pending" to "running" and ends as "succeeded" or "failed". The result
 * stays null on failure, and error_message stays null on success.
 */
type RunRow = typeof asked & {
  id: string;
  eventId: string;
  status: string;
  started_at: string;
  completed_at: string | null;
  error_message: string | null;
  outputs: { message: string; current_url?: string }[];
  result: object | null;
};

const runs = table<RunRow>();

/**
 * With a venue called Old Dock the address is "Near Old Dock"; without a venue it is just the
 * city.
 */
const hotel = (name: string, star_rating: number, price: number, distance: number, params: Params) => ({
  name,
  address: `${params.venue_name ? "Near " : ""}${params.venue_name ?? params.city}`,
  star_rating,
  price_per_night: price,
  currency: params.currency ?? "GBP",
  distance_from_venue: distance,
  cancellation_policy: "Free cancellation until two days before",
});

/**
 * The duration is compared with "3h" as text, which holds for hours of one digit: "2h 10m" sorts
 * before it and gives no stop, "4h 5m" after it and gives one.
 */
const flight = (flight_number: string, departs: string, arrives: string, duration: string, price: number) => ({
  airline: "Kittiwake Air",
  flight_number,
  departs,
  arrives,
  duration,
  price,
  stops: duration > "3h" ? 1 : 0,
});

/** The word that the firms of a category have in their names. */
const TRADES: Record<string, string> = { catering: "Kitchen", bar: "Bars", sound: "Audio", security: "Stewarding" };

/**
 * Rating and reviews may be null, and the website too, so that a firm with little known about it
 * can be shown.
 */
function vendor(name: string, rating: number | null, reviews: number | null, hasWebsite: boolean) {
  const slug = slugOf(name);
  return {
    place_id: slug,
    name,
    rating,
    user_ratings: reviews,
    address: "Dock Road, Bristol",
    phone: "+44 7700 900640",
    website: hasWebsite ? `https://${slug}.example` : null,
    maps_uri: `https://maps.example/${slug}`,
    types: ["event_service"],
  };
}

/**
 * The keys are the tool names that a request may give, so a new entry here is accepted without a
 * change to the check.
 */
const TOOLS: Record<string, { site: string; find: (params: Params) => object }> = {
  research_hotels: {
    site: "https://stays.example/search",
    // The limit itself is still within the budget: 112 keeps Station Court and Garden Mews and
    // drops The Alder Rooms at 145. Without a budget all three stay.
    find: (params) => ({
      hotels: [
        hotel("The Alder Rooms", 5, 145, 0.8, params),
        hotel("Station Court", 4, 98.5, 1.4, params),
        hotel("Garden Mews", 4, 112, 2.1, params),
      ].filter(({ price_per_night }) => price_per_night <= (params.budget_max_per_night ?? Infinity)),
    }),
  },
  research_flights: {
    site: "https://flights.example/search",
    // The bare times are taken out and joined with the day, so 07:30 becomes the day followed by
    // "T07:30:00".
    find: ({ origin, destination, departure_date: day, cabin_class }) => ({
      search_criteria: { origin, destination, currency: "GBP" },
      flights: [
        flight("KW 214", "07:30", "09:40", "2h 10m", 184),
        flight("KW 380", "06:00", "10:05", "4h 5m", 121.5),
      ].map(({ departs, arrives, ...one }) => ({
        ...one,
        departure_time: `${day}T${departs}:00`,
        arrival_time: `${day}T${arrives}:00`,
        cabin_class: cabin_class === "best_value" ? "economy" : cabin_class,
        baggage_included: "one cabin bag",
      })),
    }),
  },
  search_local_vendors: {
    site: "https://maps.example/search",
    // "bar" gives names such as "Larkfield Bars", and a category without a word of its own gives
    // "Larkfield Events".
    find({ vendor_category = "", query_override: search_query }) {
      const trade = TRADES[vendor_category] ?? "Events";
      return {
        vendor_category,
        search_query,
        vendors: [
          vendor(`Larkfield ${trade}`, 4.8, 212, true),
          vendor(`Bracken & Co ${trade}`, 4.3, 57, true),
          vendor(`Tideway ${trade}`, null, null, false),
        ],
      };
    },
  },
};

/** She searches for a few seconds, and fails where the notes name a place that doesn't exist. */
function run(world: World, row: RunRow): void {
  // The tool is known to exist, because the check on creating refuses any other.
  const { site, find } = TOOLS[row.tool]!;
  // The row gets its status before the workspace is told, so whoever reads it on hearing the news
  // finds the same status.
  const tell = (status: string, data: object) => {
    row.status = status;
    tellWorkspace(world, row.eventId, `action_run.${status}`, () => data, row.id);
  };
  // The three steps are all planned now and counted from the start, so they come after one, three
  // and six seconds.
  world.clock.after(SECOND, () => {
    row.outputs.push({ message: "Reading the search results", current_url: site });
    tell("running", { tool: row.tool });
  });
  // Nobody is told of this message; it is seen when the run is next read.
  world.clock.after(3 * SECOND, () => row.outputs.push({ message: "Comparing what they offer" }));
  world.clock.after(6 * SECOND, () => {
    row.completed_at = toIso(world.now());
    // The parameters are searched as one text, so the name counts in any field, in capitals or
    // not.
    if (/atlantis/i.test(JSON.stringify(row.params))) {
      row.error_message = "No search knows this place. Check its name and ask again.";
      return tell("failed", { error: row.error_message });
    }
    row.result = find(row.params);
    return tell("succeeded", { result: row.result });
  });
}

export function addResearchRoutes(api: Api): void {
  addResource<RunRow>(api, {
    path: "event/:eventId/intelligence/actions",
    table: runs,
    may: { read: "event.workspace", write: "event.edit" },
    only: ["read", "create"],
    fields: asked,
    check: ({ tool }) => ({ tool: !TOOLS[tool] && "Unknown" }),
    // The whole state of a run that hasn't begun. The list of outputs is made anew for each, since
    // the steps push onto it.
    onCreate: () => ({
      status: "pending",
      started_at: toIso(api.world.now()),
      completed_at: null,
      error_message: null,
      outputs: [],
      result: null,
    }),
    // Planning the steps returns at once, so the request is answered while the run is still
    // pending.
    onWritten: ({ after }) => after && run(api.world, after),
    show: ({ id, ...row }) => ({ id: Number(id), ...row }),
  });
}
