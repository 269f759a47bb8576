/*
 * Serves the ads' texts: finished creatives, which are ready as soon as they are created, and jobs
 * that draft a text from an event. A job is answered as queued, and a timer on the world's clock
 * later fills in its result or error, which the client reads by asking again.
 */
import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { addResource } from "../../resource.ts";
import { table } from "../../table.ts";
import { adCreatives, ADS } from "./records.ts";

interface CopyJobRow {
  id: string;
  brandId: string;
  event_id: number | string | null;
  brief: string;
  status: "queued" | "completed" | "failed";
  result?: { headline: string; body: string; call_to_action: string };
  error?: { code: string; message: string };
}

const copyJobs = table<CopyJobRow>();

export function addAdCreativeRoutes(api: Api): void {
  const { world } = api;

  addResource(api, {
    path: `${ADS}/creatives`,
    table: adCreatives,
    may: "brand.marketing",
    only: ["list", "create"],
    fields: { name: "", headline: null, body: null, call_to_action: null, destination_url: null },
    check: ({ name }) => ({ name: !name.trim() && "Required" }),
    onCreate: () => ({ status: "ready" as const }),
  });

  // An unknown event and one of another brand both fail the job; the request that created it has
  // already been answered by then.
  function write({ event_id, brandId, brief }: CopyJobRow): Partial<CopyJobRow> {
    const event = world.events.find(event_id ?? "");
    if (event?.ownerId !== brandId)
      return { status: "failed", error: { code: "no_event", message: "Choose the event first." } };
    const body = `${event.displayName} is nearly here. ${brief || "Bring your friends, and book before it sells out."}`;
    const result = { headline: `Don't miss ${event.displayName}`, body, call_to_action: "Get tickets" };
    return { status: "completed", result };
  }

  addResource(api, {
    path: `${ADS}/creative-copy-jobs`,
    table: copyJobs,
    may: "brand.marketing",
    only: ["read", "create"],
    fields: { event_id: null, brief: "" },
    onCreate(job) {
      // The event is looked up when the timer fires, so a name changed in the meantime appears in
      // the text.
      world.clock.after(1.5 * SECOND, () => Object.assign(job, write(job)));
      return { status: "queued" as const };
    },
  });
}
