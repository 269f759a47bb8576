/*
 * Takes requests for social media texts as jobs that finish a second later on the world's clock.
 * The POST handler checks the request, stores a running job and sets a timer, which calls write
 * and puts the texts into the same row. Callers read the job by its id until its status changes,
 * or cancel it while it runs. The texts are put together from fixed phrases, the sent words and
 * the event's name and day.
 */
import { randomBytes } from "node:crypto";
import { readAttributes, Refusal } from "../../answers.ts";
import { announcedStartOf } from "../../events/event-day.ts";
import type { Api } from "../../api.ts";
import { SECOND } from "../../clock.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { brandFor } from "../../rights.ts";
import { table } from "../../table.ts";
import { fromApiTime, toApiDay, toApiTime } from "../../times.ts";
import type { EventRow } from "../../world.ts";

/**
 * The result stays null unless the job succeeds, and completed_at is set in the same step. A
 * cancelled job keeps both null.
 */
interface JobRow {
  id: string;
  brandId: string;
  job_type: string;
  status: "running" | "succeeded" | "cancelled";
  result: object | null;
  error: null;
  cancel_requested: boolean;
  started_at: string;
  completed_at: string | null;
  created_at: string;
  updated_at: string;
}

/**
 * Which fields count depends on job_type: text is for "improve", while brief and the two dates are
 * for "content_plan".
 */
interface Sent {
  job_type?: string;
  event_id?: number;
  topic?: string;
  tone?: string;
  text?: string;
  brief?: string;
  starts_on?: string;
  ends_on?: string;
}

const jobs = table<JobRow>();

const ENDINGS: Record<string, string> = { hype: "Be quick! 🔥", informative: "All details are on the ticket page." };

/**
 * Without an event the text speaks of "Our next evening". Without an announced start,
 * filter(Boolean) drops the date, so no stray comma is left.
 */
function aboutEvent(event: EventRow | undefined): string {
  const start = event && announcedStartOf(event);
  return [event?.displayName ?? "Our next evening", start && toApiDay(fromApiTime(start))].filter(Boolean).join(", ");
}

/** Dated ideas, evenly spread over the plan's days. */
function planOf({ starts_on = "", ends_on = "", brief = "" }: Sent, event: EventRow | undefined) {
  const [first, last] = [starts_on, ends_on].map((day) => Date.parse(day));
  const phases = ["announce", "build_interest", "reveal", "on_sale", "last_chance"];
  // Five phases make four equal steps, so the first lands on starts_on and the fifth on ends_on.
  // From 1 to 9 March that gives the 1st, 3rd, 5th, 7th and 9th.
  return phases.map((phase, place) => ({
    planned_on: toApiDay(first! + (place * (last! - first!)) / (phases.length - 1 || 1)),
    phase,
    title: `${aboutEvent(event)}: ${phase.replaceAll("_", " ")}`,
    concept: brief || "Show what makes the evening special.",
    caption_direction: "Short, with the date and the ticket link.",
    media_kind: place % 2 ? "photo" : "reel",
    asset_ids: [],
  }));
}

function write(sent: Sent, event: EventRow | undefined): object {
  const topic = sent.topic?.trim() || "Tickets are out now";
  const ending = ENDINGS[sent.tone ?? ""] ?? "See you there.";
  const about = aboutEvent(event);
  const texts = [
    `${topic}. ${about}. ${ending}`,
    `${about}: ${topic.charAt(0).toLowerCase()}${topic.slice(1)}. ${ending}`,
    `Save the date! ${about}. ${topic}.`,
  ];
  if (sent.job_type === "captions") return { captions: texts };
  if (sent.job_type === "post_ideas") return { ideas: texts };
  if (sent.job_type === "content_plan") return { items: planOf(sent, event) };
  // What remains is "improve", whose text the POST handler has already required. Closing dots and
  // exclamation marks become one full stop: "Come along!!" turns into "Come along."
  return { improved: `${sent.text!.trim().replace(/[.!]*$/, ".")} ${event ? `${about}. ` : ""}${ending}` };
}

export function addContentJobs({ app, world }: Api): void {
  const path = "/api/brand/:brandId/social/content-assistant/jobs";
  // A job of another brand gets the same 404 as one that doesn't exist, so the answer doesn't
  // reveal which ids are in use.
  const jobOf = (brandId: string, id: string) => {
    const job = jobs(world).find(id);
    if (job?.brandId !== brandId) throw new Refusal(404, "This job doesn't exist");
    return job;
  };

  app.post(path, async (c) => {
    const brand = brandFor(c, "brand.social.publish");
    const sent = await readAttributes<Sent>(c);
    // write treats any type it doesn't recognise as "improve", so unknown types have to be stopped
    // here.
    if (!["captions", "post_ideas", "improve", "content_plan"].includes(sent.job_type ?? ""))
      throw new Refusal(422, "This can't be written");
    if (sent.job_type === "improve" && !sent.text?.trim()) throw new Refusal(422, "Write something first");
    const event = world.events.find(sent.event_id);
    // An unknown id leaves event undefined, which fails this comparison too. Leaving out event_id
    // is fine.
    if (sent.event_id && event?.ownerId !== brand.id) throw new Refusal(422, "Choose one of the brand's events");
    const start = () => {
      const at = toApiTime(world.now());
      const moments = { started_at: at, completed_at: null, created_at: at, updated_at: at };
      const open = { status: "running", result: null, error: null, cancel_requested: false } as const;
      const id = randomBytes(16).toString("hex");
      const job = jobs(world).add({ id, brandId: brand.id, job_type: sent.job_type!, ...open, ...moments });
      // The status is looked at again when the timer fires, so a job cancelled within that second
      // stays cancelled and gets no result.
      world.clock.after(SECOND, () => {
        const done = toApiTime(world.now());
        if (job.status === "running")
          Object.assign(job, { status: "succeeded", result: write(sent, event), completed_at: done, updated_at: done });
      });
      // The copy keeps this answer at "running", although the timer later changes the row in
      // place.
      return { data: { ...job } };
    };
    return c.json(oncePerRequestKey(c, world, start, sent), 201);
  });
  app.get(`${path}/:id`, (c) =>
    c.json({ data: jobOf(brandFor(c, "brand.social.publish", c.req.param("brandId")).id, c.req.param("id")) }),
  );
  app.post(`${path}/:id/cancel`, (c) => {
    const job = jobOf(brandFor(c, "brand.social.publish", c.req.param("brandId")).id, c.req.param("id"));
    // Cancelling a job that has already ended changes nothing and answers with the job as it is.
    if (job.status === "running") Object.assign(job, { status: "cancelled", cancel_requested: true });
    return c.json({ data: job });
  });
}
