// What Orin looks for on request: hotels, flights and vendors.
import { useQueries } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { isAtWork } from "@/kernel/api/at-work";
import { apiClient } from "@/kernel/api/api-client";
import { anything, textOr } from "@/kernel/api/fallback-fields";
import { field, id, list, moment, optional, parse, readAnswer, record, text } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { minorToDecimal } from "@/kernel/format/minor-units";
import { parseUtc } from "@/kit/values/parse-utc";
import { toWebAddress } from "@/kit/values/web-address";
import { RESEARCH_KINDS } from "./live/event-stream";
import { knownRuns, rememberRun } from "./live/known-runs";
import { isResearchKind, mapActionRunResults, type ResearchKind, type ResearchResult } from "./research-results";
import { subjectToKey, type Subject } from "./subject";
import { isWorkspaceLive } from "./workspace-mode";

/**
 * A city has no radius, so code that needs one must rule out that kind first, as
 * `toActionRunRequest` does.
 */
export type ResearchLocation =
  | { kind: "city"; city: string; country?: string }
  | { kind: "venue"; address: string; city?: string; radiusKm: number }
  | { kind: "coordinates"; latitude: number; longitude: number; radiusKm: number };

export interface FindHotelsRequest {
  kind: "find_hotels";
  location: ResearchLocation;
  /** Calendar days. */
  dates: { checkInDate: string; checkOutDate: string };
  /** The nights that the form started with. They aren't sent. */
  usualDates?: FindHotelsRequest["dates"];
  /**
   * In minor units: 12,000 in GBP is 120 pounds a night. `toActionRunRequest` turns it into whole
   * units for the tool.
   */
  budget?: { perNightAmountCents: number; currency: string };
  requirements: {
    minStarRating?: number;
    petFriendly?: boolean;
    balconyRequired?: boolean;
    smokingAllowed?: boolean;
    poolRequired?: boolean;
    gymRequired?: boolean;
    accessibility?: boolean;
    additionalNotes?: string;
  };
}

export const CABIN_CLASSES = ["best_value", "economy", "premium_economy", "business", "first"] as const;

export interface FindFlightsRequest {
  kind: "find_flights";
  subject?: { type: "event_talent_booking"; bookingId: string };
  /** A second one that leads back makes it a return journey. */
  legs: { origin: string; destination: string; departDate: string; arriveBy?: string }[];
  /**
   * `flightParams` adds all three together, so infants count as passengers and towards the total
   * budget.
   */
  passengers: { adults: number; children?: number; infants?: number };
  cabinClass: (typeof CABIN_CLASSES)[number];
  constraints?: { maxStops?: number; avoidAirlines?: string[]; avoidAirports?: string[]; additionalNotes?: string };
  budget?: { perPassengerAmountCents: number; currency: string };
  resultLimit?: number;
}

/** `eventManagement:production.categories` names them. */
export const VENDOR_CATEGORIES = [
  "catering",
  "bar",
  "sound",
  "lighting",
  "staging",
  "marquees",
  "power",
  "toilets",
  "fencing",
  "security",
  "first_aid",
  "cleaning",
  "transport",
  "photography",
  "decoration",
] as const;

export interface FindVendorsRequest {
  kind: "find_vendors";
  category: string;
  location: ResearchLocation;
  requirements: { headcount?: number; mustHaveCertifications?: string[]; additionalNotes?: string };
}

/**
 * `kind` tells the three apart, and `toActionRunRequest` branches on it.
 */
export type ResearchRequest = FindHotelsRequest | FindFlightsRequest | FindVendorsRequest;

/** What the server runs. */
interface ToolCall {
  tool: string;
  params: object;
}

/**
 * `RESEARCH_KINDS` leads from a tool's name to its kind, as `runOf` needs it. This is the way
 * back, from "find_hotels" to "research_hotels".
 */
const TOOLS = Object.fromEntries(Object.entries(RESEARCH_KINDS).map(([tool, kind]) => [kind, tool]));

/**
 * Callers write `condition && text`, and whatever comes out falsy is dropped. With nothing left
 * the result is undefined and not an empty string.
 */
const joined = (items: (string | false | null | undefined)[], separator = "; "): string | undefined =>
  items.filter(Boolean).join(separator) || undefined;

/**
 * Asks for undefined and not for truthiness, because 0 is a real answer: `maxStops` of 0 must
 * become "maximum 0 stops".
 */
const isSet = (value: number | undefined) => value !== undefined;

/**
 * The tool takes one text for the place: "Bristol, UK" for a city with its country, the address
 * for a venue without a city, and "51.4, -2.6" for coordinates.
 */
function cityOf(location: ResearchLocation): string {
  if (location.kind === "city") return [location.city, location.country].filter(Boolean).join(", ");
  if (location.kind === "venue") return location.city ?? location.address;
  return `${location.latitude}, ${location.longitude}`;
}

/**
 * The cast is there because `minStarRating && …` may give 0, which `joined` doesn't accept by type
 * but does drop when it runs.
 */
const hotelPreferencesText = ({ requirements: asked }: Pick<FindHotelsRequest, "requirements">) =>
  joined([
    asked.minStarRating && `${asked.minStarRating}+ stars`,
    asked.petFriendly && "pet friendly",
    asked.balconyRequired && "balcony required",
    asked.smokingAllowed && "smoking allowed",
    asked.poolRequired && "pool required",
    asked.gymRequired && "gym required",
    asked.accessibility && "accessible room/accessibility required",
    asked.additionalNotes,
  ] as string[]);

function flightPreferencesText({ legs, constraints = {} }: Pick<FindFlightsRequest, "legs" | "constraints">) {
  const { maxStops, avoidAirlines = [], avoidAirports = [], additionalNotes } = constraints;
  // `flatMap` with an empty list leaves out a leg that lacks either end, so a half-filled leg
  // isn't written into the itinerary.
  const texts = legs.flatMap(({ origin, destination, departDate, arriveBy }) =>
    origin && destination
      ? `${origin} to ${destination} on ${departDate}${arriveBy ? `, arrive by ${arriveBy}` : ""}`
      : [],
  );
  // The tool's own parameters have room for one leg and a return date, so with two or more
  // complete legs the whole journey is spelt out here. Otherwise only the first leg's arrival time
  // is added, because its places and day already have parameters.
  return joined([
    texts.length > 1 ? `full itinerary: ${texts.join("; ")}` : legs[0]?.arriveBy && `arrive by ${legs[0].arriveBy}`,
    isSet(maxStops) && `maximum ${maxStops} stops`,
    avoidAirlines.length > 0 && `avoid airlines: ${avoidAirlines.join(", ")}`,
    avoidAirports.length > 0 && `avoid airports: ${avoidAirports.join(", ")}`,
    additionalNotes,
  ]);
}

/** Without anything to say, the tool searches by category and place alone. */
function vendorQueryText({ category, location, requirements }: Omit<FindVendorsRequest, "kind">) {
  // These defaults, like the ones for flights, let the checks on length below run without asking
  // whether the list was given.
  const { headcount, mustHaveCertifications: certifications = [], additionalNotes } = requirements;
  // Only a city counts as a wish. A venue or coordinates alone leave the list without anything
  // truthy, and no query is written.
  const wishes = [
    location.kind === "city" && cityOf(location),
    isSet(headcount) && `${headcount} guests`,
    certifications.length > 0 && `certifications: ${certifications.join(", ")}`,
    additionalNotes?.trim(),
  ];
  // Category and "event vendor" are added after the check, since they are always there and would
  // make it pass each time. "first_aid" in Bristol for 300 gives "first aid event vendor Bristol
  // 300 guests".
  return wishes.some(Boolean) ? joined([category.replaceAll("_", " "), "event vendor", ...wishes], " ") : undefined;
}

/**
 * The currency decides the scale: 12,000 becomes 120 in GBP and stays 12,000 in JPY.
 * `minorToDecimal` is wrapped in `Number` so that the tool gets a number.
 */
const inWholeUnits = (cents: number, currency: string) => Number(minorToDecimal(cents, currency));

function flightParams(request: FindFlightsRequest) {
  const { legs, passengers, budget } = request;
  const { adults, children = 0, infants = 0 } = passengers;
  // At least 1, even for a form with 0 adults, which also keeps the total budget below from being
  // multiplied by 0.
  const travellers = Math.max(1, adults + children + infants);
  const [first, second] = legs;
  // Exactly two legs, the second with the first one's ends swapped: BRS to AMS, then AMS to BRS.
  // The codes are compared as written, so "brs" wouldn't match "BRS". Other journeys go out as one
  // way, with their further legs told in `preferences`.
  const leadsBack = legs.length === 2 && second?.origin === first?.destination && second?.destination === first?.origin;
  // The form's budget is for one passenger and the tool's for all: 900 pence × 3 travellers =
  // 2,700 pence, sent as 27. An empty list of legs gives empty texts instead of an error.
  return {
    origin: first?.origin ?? "",
    destination: first?.destination ?? "",
    departure_date: first?.departDate ?? "",
    return_date: leadsBack ? second?.departDate : undefined,
    one_way: !leadsBack,
    passengers: travellers,
    cabin_class: request.cabinClass,
    budget_max: budget && inWholeUnits(budget.perPassengerAmountCents * travellers, budget.currency),
    preferences: flightPreferencesText(request),
  };
}

export function toActionRunRequest(asked: { kind: string; event_id: string; request: ResearchRequest }): ToolCall {
  const { kind, event_id, request } = asked;
  // A kind without a tool of its own is sent under its own name.
  const tool = TOOLS[kind] ?? kind;
  if (request.kind === "find_hotels") {
    const { location, dates, budget } = request;
    // `check_in` and `check_out` go as the calendar days they are, with no time zone applied.
    // Without a budget both the amount and its currency are undefined.
    return {
      tool,
      params: {
        city: cityOf(location),
        venue_name: location.kind === "venue" ? location.address : undefined,
        check_in: dates.checkInDate,
        check_out: dates.checkOutDate,
        rooms: 1,
        budget_max_per_night: budget && inWholeUnits(budget.perNightAmountCents, budget.currency),
        currency: budget?.currency,
        preferences: hotelPreferencesText(request),
      },
    };
  }
  if (request.kind === "find_flights") return { tool, params: flightParams(request) };
  if (request.kind === "find_vendors") {
    const { category, location } = request;
    // The event id is text everywhere else on this side, so it is made a number here. A city has
    // no radius to send.
    return {
      tool,
      params: {
        event_id: Number(event_id),
        vendor_category: category,
        radius_km: location.kind === "city" ? undefined : location.radiusKm,
        query_override: vendorQueryText(request),
      },
    };
  }
  // The three known kinds have returned by now; a request of another kind goes through unchanged.
  return { tool, params: request };
}

export interface ResearchRun {
  id: string;
  kind: string;
  /** "succeeded" or "failed", or else how far it is: see `isUnderWay`. */
  status: string;
  startedAt: string;
  /** What Orin is doing, and the page that she reads. */
  progressNotes: { message: string; currentUrl: string | null }[];
  errorMessage: string | null;
  /** Once it has succeeded. */
  output: ResearchResult | null;
  /** The nights for which this browser has asked for a hotel, and those that it would have asked for by itself. */
  dates?: FindHotelsRequest["dates"];
  usualDates?: FindHotelsRequest["dates"];
}

/**
 * All ids and names are optional here because an answer may have them under either of two fields;
 * `runOf` picks the one that is there.
 */
const ActionRun = record({
  id: optional(id),
  intelligenceRunId: optional(id),
  kind: optional(text),
  tool: optional(text),
  status: textOr("pending"),
  startedAt: moment,
  errorMessage: optional(text),
  result: anything,
  outputs: field((notes) => (Array.isArray(notes) ? notes : [])),
});

/**
 * The page's address goes through `toWebAddress`, like those in the results, so the progress shows
 * no link that can't be opened.
 */
const ProgressNote = record({ message: text, currentUrl: field((address) => toWebAddress(address)) });

/** Whoever asks for one by its id may get it without. */
const runOf = (askedId?: string) =>
  field((value): ResearchRun => {
    // These fields are taken out so that `...run` below spreads just what `ResearchRun` has under
    // the same name: its id, status, start and error message.
    const { intelligenceRunId, kind, tool, result, outputs, ...run } = parse(ActionRun, value);
    const named = kind ?? tool ?? "";
    // A tool's name is turned into its kind; a name that is already a kind isn't found among the
    // tools and stays as it is.
    const researched = RESEARCH_KINDS[named] ?? named;
    // The order matters: `id` must come after the spread, or an id of null would win over the two
    // fallbacks. The result is read only for a run that succeeded and whose kind has a reader, so
    // a failed or unfinished run has an `output` of null.
    return {
      ...run,
      id: parse(id, run.id ?? intelligenceRunId ?? askedId),
      kind: researched,
      progressNotes: parse(list(ProgressNote), outputs),
      output: run.status === "succeeded" && isResearchKind(researched) ? mapActionRunResults(result, researched) : null,
    };
  });

export const isUnderWay = ({ status }: Pick<ResearchRun, "status">): boolean => isAtWork(status);

const pathOf = (eventId: string) => `event/${eventId}/intelligence/actions`;

/**
 * `runId` is also handed to `runOf`, so an answer without an id still gets the one it was asked
 * for. `useResearch` uses this for both polling and writing to the cache, which keeps the key the
 * same.
 */
export const researchRunQuery = (eventId: string, runId: string) =>
  recordQuery({ path: `${pathOf(eventId)}/${runId}`, of: runOf(runId) });

/** She may browse for a while. */
const LONGEST_RUN_MS = 15 * 60_000;
/**
 * Fifteen minutes after its start a run is no longer polled, whatever its status says, so one that
 * never ends doesn't keep the browser asking.
 */
const isAwaited = (run: ResearchRun | undefined) =>
  !!run && isUnderWay(run) && Date.now() - parseUtc(run.startedAt).getTime() < LONGEST_RUN_MS;

/**
 * Kept outside the hook so that the default subject is the same object on each render.
 */
const WHOLE_EVENT: Subject = { type: "event" };

/**
 * Has Orin look for something, and follows what she does: `runs` are those of a kind and about one subject, the newest
 * first, each for a `ResearchRunCard`.
 */
export function useResearch<Kind extends ResearchKind>(kind: Kind, subject: Subject = WHOLE_EVENT) {
  const { t } = useTranslation("eventManagement");
  const { id: eventId } = useOpenEvent();
  // Subjects are compared by key, because two equal subjects may be different objects.
  const about = subjectToKey(subject);
  // The server isn't asked for a list: the runs are those that this browser remembers for the
  // event, narrowed to the kind and subject. The filter keeps their order.
  const known = (knownRuns.use()[eventId] ?? []).filter((run) => run.kind === kind && run.subject === about);
  // `useQueries` answers in the order of its queries, so `place` finds the remembered run for each
  // result. What was fetched is spread over what was remembered, while the nights, which the
  // server's answer doesn't carry, stay from memory. A run without data yet is left out.
  const runs = useQueries({
    queries: known.map((run) => ({
      ...researchRunQuery(eventId, run.id),
      enabled: isWorkspaceLive,
      // Asks again every 2 seconds while the run is awaited; `false` turns the polling off, also
      // before there is any data.
      refetchInterval: ({ state }: { state: { data?: ResearchRun } }) => isAwaited(state.data) && 2000,
    })),
  }).flatMap(({ data }, place) => (data ? { ...known[place], ...data } : []));

  const start = useWrite({
    async write(request: Extract<ResearchRequest, { kind: Kind }>, attempt) {
      // Outside the live workspace the demo module makes the run. It is imported on demand, so the
      // live path never loads it.
      const run = isWorkspaceLive
        ? readAnswer(
            runOf(),
            await apiClient.post(pathOf(eventId), toActionRunRequest({ kind, event_id: eventId, request }), attempt),
          )
        : (await import("./demo/research")).researchHere(eventId, request);
      // The cache is filled before the run is remembered, so the new run has its data as soon as
      // it is listed. Outside the live workspace the queries are disabled, and this is the data
      // they show.
      queryClient.setQueryData(researchRunQuery(eventId, run.id).queryKey, run);
      // Of the three kinds only hotels have `dates`; for the others nothing is added to what is
      // remembered.
      const nights = "dates" in request ? { dates: request.dates, usualDates: request.usualDates } : {};
      rememberRun(eventId, { id: run.id, kind, subject: about, ...nights });
    },
    failure: { 403: t("failures.forbidden"), otherwise: t("research.notStarted") },
  });
  // Busy while the request is being sent and for as long as one of the runs listed here is under
  // way.
  return { runs, isBusy: start.isPending || runs.some(isUnderWay), start };
}
