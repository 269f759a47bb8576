// The demonstration has nobody who searches: what Orin finds there is made up.
import { queryClient } from "@/kernel/cache/query-client";
import { newRequestKey } from "@/kernel/api/request-key";
import type { ResearchResult } from "../research-results";
import { researchQuery, type ResearchRequest, type ResearchRun } from "../research-runs";
import type { Subject } from "../subject";
import { searchDemoFlights, searchDemoHotels, searchDemoSuppliers } from "./searches";

const SEARCH_MS = 3000;
const sources = [{ summary: "Example results" }];

function resultOf(request: ResearchRequest): ResearchResult {
  const { kind } = request;
  if (kind === "find_hotels") return { kind, sources, hotels: searchDemoHotels(request) };
  if (kind === "find_vendors") return { kind, sources, vendors: searchDemoSuppliers(request) };
  return { kind, sources, itineraries: searchDemoFlights(request) };
}

export function researchHere(eventId: string, request: ResearchRequest, subject: Subject): void {
  const { queryKey } = researchQuery(eventId);
  const change = (to: (runs: ResearchRun[]) => ResearchRun[]) =>
    queryClient.setQueryData<ResearchRun[]>(queryKey, (runs = []) => to(runs));
  const run: ResearchRun = {
    id: newRequestKey(),
    kind: request.kind,
    status: "running",
    startedAt: new Date().toISOString(),
    progressNotes: [],
    errorMessage: null,
    output: null,
    subject,
  };
  change((runs) => [...runs, run]);
  setTimeout(
    () =>
      change((runs) =>
        runs.map((each) => (each.id === run.id ? { ...run, status: "succeeded", output: resultOf(request) } : each)),
      ),
    SEARCH_MS,
  );
}
