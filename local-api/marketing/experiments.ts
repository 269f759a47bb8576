/*
 * Runs split tests on an event: organisers edit and start them, the checkout gives a visitor a
 * variant, and the results compare visits and orders per variant. A variant is known by its place
 * in the `variants` array, from the draw in `lotsOf` through the hidden form field to the stored
 * visit and `placeSeen`. That is why the variants are frozen once an experiment has left draft.
 * Starting and resuming pass through one transition action, which keeps two experiments from
 * running on the same surface of an event.
 */
import { html } from "hono/html";
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { alternativeViews } from "../events/event-rules.ts";
import { joinCheckout, type Shopping } from "../outside/checkout.ts";
import { addResource } from "../resource.ts";
import { sum } from "../rows.ts";
import { chanceOf } from "../sales/chance.ts";
import { mainCurrencyOf, totalsOf } from "../sales/figures.ts";
import { findOrder, visitsOf } from "../sales/ledger.ts";
import type { Visit } from "../sales/records.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import type { World } from "../world.ts";

interface Variant {
  name: string;
  weight: number;
  is_control: boolean;
  config?: {
    target?: string;
    alternative_view_id?: number | null;
    faq_below_pay_button?: { items: { q: string; a: string }[] };
  };
}

/**
 * `revision` is the field that the resource uses as its version. `started_at` is set at the first
 * start and kept through pauses.
 */
interface ExperimentRow {
  id: string;
  eventId: string;
  revision: number;
  name: string;
  surface: string;
  traffic_allocation: number;
  variants: Variant[];
  status: "draft" | "running" | "paused" | "completed";
  started_at?: string;
  ended_at?: string;
  reason?: string;
}

const experiments = table<ExperimentRow>((world) => [
  {
    id: "751",
    eventId: "101",
    revision: 2,
    name: "Members' preview as the main page",
    surface: "event_page",
    traffic_allocation: 100,
    status: "running",
    started_at: toApiTime(world.startedAt.getTime() - 30 * DAY),
    variants: [
      { name: "Main page", weight: 90, is_control: true, config: { target: "main" } },
      {
        name: "Members' preview",
        weight: 10,
        is_control: false,
        config: { target: "alternative_view", alternative_view_id: 501 },
      },
    ],
  },
]);

/**
 * The allowed moves between statuses. No step starts from "completed", so an ended experiment
 * can't be reopened, and a draft can't be completed without having run.
 */
const STEPS: Record<string, { from: string[]; to: ExperimentRow["status"] } | undefined> = {
  start: { from: ["draft"], to: "running" },
  pause: { from: ["running"], to: "paused" },
  resume: { from: ["paused"], to: "running" },
  complete: { from: ["running", "paused"], to: "completed" },
};

/**
 * A string, to compare with view ids: 501 becomes "501". A variant without a view gives undefined,
 * which is how the main page is told apart.
 */
const viewIdOf = ({ config }: Variant) => config?.alternative_view_id?.toString();
const runningOn = (world: World, eventId: string) =>
  experiments(world).all((row) => row.eventId === eventId && row.status === "running");

/** The place of the variant that a visit saw. The seeded visits tell it by the view that was open. */
function placeSeen(world: World, experiment: ExperimentRow, visit: Visit): number | undefined {
  // Visits since the world's start carry the place they were given. Without an entry for this
  // experiment the result is undefined, and the visit counts for no variant.
  if (visit.at >= world.startedAt.getTime()) return visit.variants?.[experiment.id];
  // Compares two texts from `toApiTime`. A visit at or before the start of the experiment belongs
  // to no variant, so an experiment started later claims none of the seeded visits.
  if (!experiment.started_at || toApiTime(visit.at) <= experiment.started_at) return undefined;
  // A visit without a view id matches the first variant without one, here the control. If nothing
  // matches, -1 comes out, which equals no place in the results.
  return experiment.variants.findIndex((variant) => viewIdOf(variant) === visit.viewId);
}

/** The variants that a visitor gets, by lot; -1 is none. The shop's form carries them on to the purchase. */
function lotsOf(world: World, { event, params }: Shopping) {
  return runningOn(world, event.id).map(({ id, variants, traffic_allocation: traffic }) => {
    // Seeded by the number of visits and the experiment's id, so drawing again gives the same lot
    // until a visit is added. The factor spreads successive visits apart.
    const chance = chanceOf(visitsOf(world, event.id).length * 7919 + Number(id));
    // Stretches the draw beyond the weights when traffic is below 100. With weights 90 and 10 and
    // traffic 50, lots run up to 200, and those from 100 up fall outside the experiment.
    let lot = (chance.next() * sum(variants, ({ weight }) => weight) * 100) / traffic;
    // A place sent with the form wins over a new draw. Otherwise the weights are taken off the lot
    // until it drops below 0: with weights 90 and 10, a lot of 95 leaves 5, then -5, which gives
    // place 1.
    const place = Number(params[`experiment-${id}`] ?? variants.findIndex(({ weight }) => (lot -= weight) < 0));
    const variant: Variant | undefined = variants[place];
    return { id, place, variant, view: variant && alternativeViews(world).find(viewIdOf(variant)) };
  });
}

export function addExperimentRoutes(api: Api): void {
  const { app, world } = api;
  // An event page treatment needs an existing view of this same event, as a missing view yields
  // undefined and fails the comparison. On another surface it needs at least one question.
  const lacksContent = ({ surface, eventId }: ExperimentRow, variant: Variant) =>
    surface === "event_page"
      ? alternativeViews(world).find(viewIdOf(variant))?.eventId !== eventId
      : !variant.config?.faq_below_pay_button?.items.length;
  // Returns the first problem as text, or false if there is none. Both the field check and the
  // transition use it.
  function variantsProblem(row: ExperimentRow) {
    const treatments = row.variants.filter((variant) => !variant.is_control);
    // The second test asks for exactly one control: two controls and one treatment make 3
    // variants, not the 2 expected.
    if (!treatments.length || row.variants.length !== treatments.length + 1) return "Needs one control and a treatment";
    if (!row.variants.every(({ weight }) => weight > 0)) return "Every weight must be above 0";
    return treatments.some((variant) => lacksContent(row, variant)) && "A treatment has nothing to show";
  }

  const resource = addResource(api, {
    path: "events/:eventId/experiments",
    table: experiments,
    may: "event.manage",
    version: "revision",
    fields: { name: "", surface: "event_page", traffic_allocation: 100, variants: [] },
    check(row, { before, sent }) {
      // Goes by what was sent, not by what differs: sending the same variants again after the
      // start is refused too. The name and the traffic stay editable.
      const isRedesigned = "surface" in sent || "variants" in sent;
      if (before && before.status !== "draft" && isRedesigned)
        throw new Refusal(422, "The experiment has started, so its versions can't change any more");
      const traffic = row.traffic_allocation;
      return {
        name: !row.name.trim() && "Required",
        traffic_allocation: !(Number.isInteger(traffic) && traffic >= 1 && traffic <= 100) && "Must be 1 to 100",
        variants: (!before || isRedesigned) && variantsProblem(row),
      };
    },
    onCreate: () => ({ status: "draft" as const }),
    onRemove({ status }) {
      if (status === "running") throw new Refusal(422, "Pause or end the experiment before you delete it");
    },
  });

  resource.addAction("transition", (row, { sent }) => {
    const step = STEPS[String(sent.action)];
    // The optional `from` also covers a name such as "constructor", which finds an inherited
    // function instead of a step. It is refused like an unknown action.
    if (!step?.from?.includes(row.status)) throw new Refusal(422, `This experiment is ${row.status}`);
    const now = toApiTime(world.now());
    if (step.to === "completed") return { status: step.to, ended_at: now, reason: sent.reason as string | undefined };
    if (step.to === "paused") return { status: step.to };
    // The row itself can't turn up here, since only a draft or paused experiment gets this far.
    const rival = runningOn(world, row.eventId).find(({ surface }) => surface === row.surface);
    // The variants are checked again because a view may have changed since they were saved.
    const problem = rival
      ? `“${rival.name}” is running in the same place. Pause or end it first`
      : variantsProblem(row);
    if (problem) throw new Refusal(422, problem);
    // Resuming keeps the first start, so visits from before the pause still count in the results.
    return { status: step.to, started_at: row.started_at ?? now };
  });

  app.get("/api/events/:eventId/experiments/:id/results", async (c) => {
    const row = await resource.rowFor(c);
    const currency = mainCurrencyOf(world.events.find(row.eventId)!);
    const results = row.variants.map(({ name, is_control }, place) => {
      const visits = visitsOf(world, row.eventId).filter((visit) => placeSeen(world, row, visit) === place);
      // `flatMap` with an empty array drops visits that led to no order, so `orders` can be lower
      // than `visitors`.
      const orders = visits.flatMap(({ orderId }) => findOrder(world, orderId) ?? []);
      const totals = totalsOf(orders, currency);
      return { name, is_control, currency, visitors: visits.length, orders: orders.length, ...totals };
    });
    return c.json({ data: { ...row, results } });
  });

  joinCheckout(world, {
    credit(shopping) {
      const lots = lotsOf(world, shopping);
      const viewId = lots.find(({ view }) => view)?.view?.id;
      // Keeps -1 as well, which records that the visitor was left out of that experiment.
      const variants = Object.fromEntries(lots.map(({ id, place }) => [id, place]));
      // Without a running experiment nothing is credited. `viewId` is left out altogether when no
      // lot has a view, and the first lot with one decides it.
      return lots.length ? { variants, ...(viewId && { viewId }) } : undefined;
    },
    show: (shopping) =>
      lotsOf(world, shopping).map(
        ({ id, place, variant, view }) =>
          html`<input type="hidden" name="experiment-${id}" value="${place}" />
            ${view && html`<p class="card">${view.displayName}</p>`}
            ${variant?.config?.faq_below_pay_button?.items.map(
              ({ q, a }) =>
                html`<details>
                  <summary>${q}</summary>
                  ${a}
                </details>`,
            )}`,
      ),
  });
}
