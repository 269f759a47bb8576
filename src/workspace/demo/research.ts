// The demonstration has nobody who searches: what Orin finds there is made up.
import { queryClient } from "@/kernel/cache/query-client";
import { newRequestKey } from "@/kernel/api/request-key";
import type { ResearchResult } from "../research-results";
import { researchRunQuery, type ResearchRequest, type ResearchRun } from "../research-runs";
import { searchDemoFlights, searchDemoHotels, searchDemoSuppliers } from "./searches";

/**
 * Milliseconds between the running answer and the finished one.
 */
const SEARCH_MS = 3000;
/**
 * The results share this one array, so changing it through one of them changes the others too.
 */
const sources = [{ summary: "Example results" }];

/**
 * The `kind` decides which field carries the finds; whatever isn't hotels or vendors is searched
 * as flights.
 */
function resultOf(request: ResearchRequest): ResearchResult {
  const { kind } = request;
  if (kind === "find_hotels") return { kind, sources, hotels: searchDemoHotels(request) };
  if (kind === "find_vendors") return { kind, sources, vendors: searchDemoSuppliers(request) };
  return { kind, sources, itineraries: searchDemoFlights(request) };
}

/** Gives the run as it begins. */
export function researchHere(eventId: string, request: ResearchRequest): ResearchRun {
  const run: ResearchRun = {
    id: newRequestKey(),
    kind: request.kind,
    status: "running",
    startedAt: new Date().toISOString(),
    progressNotes: [],
    errorMessage: null,
    output: null,
  };
  const { queryKey } = researchRunQuery(eventId, run.id);
  // Writes a fresh object under the key made from the event and the run's id, because the caller
  // already holds `run`. The id and `startedAt` carry over, and the search itself waits for the
  // timer.
  setTimeout(
    () => queryClient.setQueryData(queryKey, { ...run, status: "succeeded", output: resultOf(request) }),
    SEARCH_MS,
  );
  return run;
}
