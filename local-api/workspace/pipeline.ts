// The intelligence pipeline reads nothing here: it only reports the steps that it would take.
import { html } from "hono/html";
import type { Api } from "../api.ts";
import { SECOND } from "../clock.ts";
import { addOutsidePage, readForm } from "../outside/frame.ts";
import { brandFor } from "../rights.ts";
import type { World } from "../world.ts";
import { listenTo, tell } from "./push.ts";
import { suggestTasks } from "./tasks/suggestions.ts";

type Resource = "document" | "meeting" | "thread";
interface Subject {
  brandId: string;
  id: string;
  title: string;
  eventId?: string;
}

/**
 * The steps before the last one. `runPipeline` adds "analyzed" or "failed" itself, so neither
 * belongs here. The keys also decide which buttons the outside page shows and which kinds its form
 * accepts.
 */
const STEPS: Record<Resource, string[]> = {
  document: ["queued", "converting", "converted", "analyzing"],
  meeting: ["status_changed"],
  thread: ["analyzing"],
};

/** Takes something through the pipeline, a step a second. */
export function runPipeline(
  world: World,
  resource: Resource,
  { brandId, id, title, eventId }: Subject,
  fails = false,
): void {
  // A thread carries its title as `subject`, the others as `title`. Without an event `Number`
  // gives NaN, which `||` turns into undefined, so the key drops out of the JSON.
  const data = { [resource === "thread" ? "subject" : "title"]: title, event_id: Number(eventId) || undefined };
  // All steps are put on the clock at once, the first with no delay. A document gets five, at 0,
  // 1, 2, 3 and 4 seconds, and the last is "document.analyzed" or "document.failed".
  for (const [index, name] of [...STEPS[resource], fails ? "failed" : "analyzed"].entries())
    world.clock.after(index * SECOND, () => {
      // The channel's name must match the one that the events route listens to. `ts` is in whole
      // seconds, while the clock counts in milliseconds.
      tell(world, `brand/${brandId}/pipeline`, () => ({
        event_type: `${resource}.${name}`,
        resource_type: resource,
        resource_id: id,
        data: name === "status_changed" ? { ...data, new_status: "in_review" } : data,
        ts: Math.floor(+world.now() / SECOND),
      }));
    });
}

export function addPipelineRoutes(api: Api): void {
  const { app, world } = api;

  // `brandFor` comes first, and its id names the channel, so a listener hears only the brand that
  // it was let into.
  app.get("/api/brand/:brandId/intelligence/pipeline/events", (c) =>
    listenTo(c, `brand/${brandFor(c, "brand.view").id}/pipeline`, "pipeline"),
  );

  const about = "Hand an event's brand a document, a meeting or an email thread, and watch its pipeline.";
  addOutsidePage(
    api,
    { name: "pipeline", title: "Intelligence pipeline", about },
    () =>
      html`<form method="post">
        <p>${about}</p>
        <label>Event id <input name="eventId" value="101" required /></label>
        <label>Title <input name="title" value="Venue contract" required /></label>
        <label><input type="checkbox" name="fails" /> The analysis fails</label>
        <div class="row">
          ${Object.keys(STEPS).map((kind) => html`<button name="kind" value="${kind}">Send a ${kind}</button>`)}
        </div>
      </form>`,
  );
  app.post("/_outside/pipeline", async (c) => {
    const { kind = "", title = "", eventId, fails } = await readForm(c);
    // The brand is taken from the event and not from the form. For an unknown event it is
    // undefined, nothing runs, and the page is simply shown again.
    const brandId = world.events.find(eventId)?.ownerId;
    // `Object.hasOwn` also turns down inherited names such as "toString", which `in` would accept.
    // It is what makes the casts to `Resource` below true.
    if (brandId && eventId && Object.hasOwn(STEPS, kind)) {
      // The last step comes as many seconds later as `STEPS` has entries for the kind. The
      // suggestions below use the same delay, so for a meeting both fall one second from now.
      runPipeline(world, kind as Resource, { brandId, id: "1", title, eventId }, !!fails);
      // What people write to each other asks for something to be done.
      if (kind !== "document" && !fails)
        world.clock.after(STEPS[kind as Resource].length * SECOND, () =>
          suggestTasks(world, eventId, kind === "meeting" ? kind : "email_thread", {
            id: title,
            label: title,
            items: [{ id: "1", title: `Follow up on "${title}"` }],
          }),
        );
    }
    // With 303 the browser fetches the page by GET, so reloading it doesn't send the form again.
    return c.redirect(c.req.path, 303);
  });
}
