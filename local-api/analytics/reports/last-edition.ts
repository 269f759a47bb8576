// An event against the one before it: which that is, the figures side by side, and the forecast that follows from them.
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { nameOf } from "../../names.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, may } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { linesOf, mainCurrencyOf, totalsOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import type { Order } from "../../sales/records.ts";
import { table } from "../../table.ts";
import { isCancelled, isDayUnknown } from "../../tickets/inventory.ts";
import type { EventRow, World } from "../../world.ts";
import { needSalesAnalytics } from "../report-answers.ts";
import { addDays, capacityOf, curveOf, dayOf, daysBetween, eventsOfBrand, moneyOf } from "./event-figures.ts";
import { startDayOf, statusOf, tally, todayAt, typesOf } from "./event-figures.ts";

/**
 * One record per event, under the event's own id. `last_event_id` matters only when the mode is
 * "chosen", and `version` rises with each save so that a save based on an older state can be
 * refused.
 */
interface Setting {
  id: string;
  mode: "suggested" | "chosen" | "off";
  last_event_id?: string | null;
  version: number;
  updated_by_name?: string;
}

const settings = table<Setting>();
/**
 * The default isn't stored. The first save must therefore send version 1, and it stores version 2.
 */
const settingOf = (world: World, { id }: EventRow): Setting =>
  settings(world).find(id) ?? { id, mode: "suggested", version: 1 };

/**
 * Dropping digits makes yearly editions equal: "Summer Fest 2024" and "Summer Fest 2025" both
 * become "summer fest".
 */
const plainName = ({ displayName }: EventRow) => displayName.replaceAll(/\d+/g, "").trim().toLowerCase();
/**
 * The venue must have a name, or two events without a venue would count as being at the same one.
 */
const reasonsFor = (event: EventRow, other: EventRow) =>
  [
    plainName(event) === plainName(other) && "similar_name",
    event.venue?.displayName && event.venue.displayName === other.venue?.displayName && "same_venue",
  ].filter(Boolean);

/** The latest finished event of the brand with the same name, else at the same venue. */
function suggestionFor(world: World, event: EventRow): EventRow | undefined {
  // Sorted latest first, so that the first match found is the most recent edition.
  const earlier = eventsOfBrand(world, event.ownerId)
    .filter((other) => startDayOf(other) < startDayOf(event) && statusOf(world, other) === "past")
    .toSorted((a, b) => startDayOf(b).localeCompare(startDayOf(a)));
  const having = (reason: string) => earlier.find((other) => reasonsFor(event, other).includes(reason));
  // A matching name wins even over a more recent event at the same venue.
  return having("similar_name") ?? having("same_venue");
}

/**
 * A suggestion is worked out anew each time, so it can change as further events end. Otherwise the
 * stored id decides.
 */
function lastEditionOf(world: World, event: EventRow): EventRow | undefined {
  const { mode, last_event_id } = settingOf(world, event);
  return mode === "suggested" ? suggestionFor(world, event) : world.events.find(last_event_id ?? undefined);
}

/** The event that a request is about, and what its user may see beside it. */
function readQuestion(c: Context) {
  const world: World = c.var.world;
  const event = eventFor(c, "event.audience");
  needSalesAnalytics(world, event.ownerId);
  const user = userOf(c, world);
  // Both events are counted in this one's currency, so their amounts can be set side by side.
  const currency = mainCurrencyOf(event);
  // The right is asked per event: a user may see revenue for one of the two and get null for the
  // other.
  const moneyFor = ({ id }: EventRow) => moneyOf(currency, may(world, user, "event.revenue", id));
  // Without a start date the difference is NaN, and `|| 0` turns it into 0. The value goes
  // negative after the start, and ordersThen needs that sign: at -1 it also takes orders from the
  // day after the other event's start.
  const daysToStart = daysBetween(todayAt(world, event), startDayOf(event)) || 0;
  // Once this event is over, ordersThen drops its limit and final figures meet final figures.
  // Until then, at 10 days to go, an order placed 12 days before the other event's start counts
  // and one placed 9 days before doesn't.
  const isOver = statusOf(world, event) === "past";
  return {
    world,
    event,
    user,
    currency,
    moneyFor,
    /** 0 once it has started. */
    daysBefore: Math.max(0, daysToStart),
    maySee: ({ id }: EventRow) => may(world, user, "event.audience", id),
    /** Another event's orders up to as many days before or after its start as this one is now. */
    ordersThen: (other: EventRow) =>
      salesOf(world, other.id).orders.filter(
        ({ placedAt }) => isOver || daysBetween(dayOf(other, placedAt), startDayOf(other)) >= daysToStart,
      ),
  };
}
type Question = ReturnType<typeof readQuestion>;

/** Both events' running totals for each day up to the start. This one's stop today. */
function curvesOf({ world, event, currency, moneyFor, daysBefore }: Question, other?: EventRow) {
  // A missing other event leaves an empty curve.
  const [own = [], theirs = []] = [event, other].map((one) => one && curveOf(world, one, currency, moneyFor(one)));
  // The axis starts at the earliest sale of either event, or at today if that is further from the
  // start.
  const first = Math.max(daysBefore, own[0]?.days_before ?? 0, theirs[0]?.days_before ?? 0);
  // Finds the last point at least that many days ahead, or 0 before the first sale. Day 0 takes
  // the final point, so sales after the start are included there.
  const soldBy = (curve: typeof own, days: number) =>
    curve.findLast(({ days_before }) => !days || days_before >= days)?.tickets_cum ?? 0;
  return Array.from({ length: first + 1 }, (_, place) => {
    const days = first - place;
    // Days nearer the start than today haven't happened yet, so they are null rather than a flat
    // line.
    const this_sold = days >= daysBefore ? soldBy(own, days) : null;
    return { days_before: days, this_sold, last_sold: other ? soldBy(theirs, days) : null };
  });
}

/**
 * In percent with one decimal place: 150 against 120 gives 25. Null when there is nothing to
 * compare with.
 */
const differenceOf = (now: number, then: number) => (then ? Math.round((1000 * (now - then)) / then) / 10 : null);

function figuresOf(question: Question, last: EventRow) {
  const { world, event, currency, moneyFor, daysBefore, ordersThen } = question;
  // Amounts are in this event's currency but shown by the right to the event they belong to.
  // Ticket types are each event's own and aren't matched across the two.
  const sideOf = (of: EventRow, orders: Order[]) => {
    const lines = linesOf(orders.flatMap(({ tickets }) => tickets));
    const ticket_types = typesOf(world, of).map(({ id, displayName }) => ({
      name: displayName,
      sold: sum(lines, ({ typeId, quantity }) => (typeId === id ? quantity : 0)),
    }));
    return { ...tally(orders, currency, moneyFor(of)), ticket_types };
  };
  const [now, then] = [sideOf(event, salesOf(world, event.id).orders), sideOf(last, ordersThen(last))];
  return {
    basis: "days_before",
    phase: statusOf(world, event) === "past" ? "after" : "on_sale",
    days_before: daysBefore,
    currency,
    pace: {
      this_sold: now.tickets,
      last_sold: then.tickets,
      difference_percent: differenceOf(now.tickets, then.tickets),
    },
    this_edition: now,
    last_at_same_point: then,
    last_final: sideOf(last, salesOf(world, last.id).orders),
    curve: curvesOf(question, last),
  };
}

function comparisonOf(question: Question) {
  const { world, event, user, maySee } = question;
  const setting = settingOf(world, event);
  const last = lastEditionOf(world, event);
  // Goes into every answer, so the client has the setting and its version even when there is
  // nothing to compare.
  const head = { setting, can_change: may(world, user, "event.manage", event.id) };
  // The order of these checks matters: "off" has no last edition either, and would otherwise be
  // reported as unavailable.
  if (setting.mode === "off") return { ...head, status: "not_compared" };
  if (!last && setting.mode === "suggested") return { ...head, status: "no_last_edition" };
  // A missing event and one the user may not see get the same status, so the answer doesn't tell
  // which it is.
  if (!last || !maySee(last)) return { ...head, status: "last_edition_unavailable" };
  const last_edition = {
    event_id: Number(last.id),
    name: last.displayName,
    starts_on: startDayOf(last),
    venue_name: last.venue?.displayName,
    how: setting.mode,
    reasons: reasonsFor(event, last),
  };
  return { ...head, status: "ready", last_edition, comparison: figuresOf(question, last) };
}

/** What is still to come grows as the other event's sales did from the same point on. */
function forecastOf(question: Question, other: EventRow | undefined) {
  const { world, event, currency, moneyFor, daysBefore, ordersThen } = question;
  const { tickets, revenue } = totalsOf(salesOf(world, event.id).orders, currency);
  const capacity = capacityOf(world, event);
  // Sales of the other event at the same distance from its start; the line below has its final
  // count. Their ratio drives the forecast.
  const then = other && totalsOf(ordersThen(other), currency).tickets;
  const final = other && totalsOf(salesOf(world, other.id).orders, currency).tickets;
  // The first obstacle that holds becomes the reason given, so the order counts: without another
  // event `then` is undefined too, and no_comparison has to come before comparison_had_no_sales.
  const obstacles = {
    called_off: isCancelled(event) || isDayUnknown(event),
    event_started: !daysBefore,
    no_sales: !tickets,
    no_comparison: !other,
    comparison_had_no_sales: !then,
  };
  const obstacle = Object.entries(obstacles).find(([, holds]) => holds)?.[0];
  // With 200 sold now, 100 sold by the other event at this point and 150 in the end, the forecast
  // is 150 * 200 / 100 = 300.
  const grown = (sold: number) => Math.round((sold * tickets) / then!);
  // The obstacle is tested first because `grown` divides by `then`, which may be 0 or undefined. A
  // capacity of 0 sets no limit. The cap makes a sold-out day equal the capacity exactly, which
  // the search for the sell-out date relies on.
  const projected = (sold: number) => (obstacle ? null : Math.min(capacity || Infinity, grown(sold)));
  // Projected figures run from today to the start and earlier days get null, while actual sales
  // stop today.
  const projection = curvesOf(question, other).map(({ days_before, this_sold, last_sold }) => ({
    date: event.startDate ? addDays(startDayOf(event), -days_before) : null,
    tickets_cum: this_sold,
    comparison_tickets_cum: last_sold,
    projected_tickets_cum: days_before <= daysBefore ? projected(last_sold!) : null,
  }));
  const doubts = {
    few_sales: tickets < 100,
    far_out: daysBefore > 90,
    unlike_event: other && !reasonsFor(event, other).length,
  };
  // No doubt means high confidence, one means medium, and two or three mean low.
  const reasons = Object.entries(doubts).flatMap(([reason, holds]) => (holds ? [reason] : []));
  const finalTickets = projected(final!);
  return {
    event_id: Number(event.id),
    currency,
    computed_at: world.now().toISOString(),
    comparison: other && { event_id: Number(other.id), name: other.displayName },
    days_before_start: daysBefore,
    tickets_sold: tickets,
    net_revenue: moneyFor(event)(revenue),
    capacity,
    sold_out: capacity > 0 && tickets >= capacity,
    comparison_tickets_at_same_point: then,
    comparison_final_tickets: final,
    pace_vs_comparison_pct: differenceOf(tickets, then ?? 0),
    projected_final_tickets: finalTickets,
    projected_net_revenue: finalTickets && moneyFor(event)((revenue * finalTickets) / tickets),
    capped_at_capacity: !obstacle && finalTickets! < grown(final!),
    projected_sell_out_date: projection.find((point) => point.projected_tickets_cum === capacity)?.date,
    confidence: ["high", "medium"][reasons.length] ?? "low",
    confidence_reasons: reasons,
    unavailable_reason: obstacle,
    projection,
  };
}

export function addLastEditionRoutes({ app, world }: Api): void {
  app.get("/api/events/:id/comparison", (c) => c.json({ data: comparisonOf(readQuestion(c)) }));

  app.put("/api/events/:id/comparison", async (c) => {
    // Changing the comparison needs the right to manage the event, on top of what readQuestion
    // asks for.
    const event = eventFor(c, "event.manage");
    const question = readQuestion(c);
    const { mode, last_event_id, version } = await readAttributes<Setting>(c);
    oncePerRequestKey(c, world, () => {
      // The check and the save run in one synchronous callback, after the body has been awaited,
      // so no other request can slip in between. A refusal carries the current comparison for the
      // client to show.
      if (version !== settingOf(world, event).version)
        throw new Refusal(409, "Someone else changed the comparison", { data: comparisonOf(question) });
      // Looked up only for "chosen", so saving another mode clears the stored event.
      const last = mode === "chosen" ? world.events.find(last_event_id ?? undefined) : undefined;
      refuseFields({
        mode: !["suggested", "chosen", "off"].includes(mode) && "Choose how to compare",
        last_event_id:
          mode === "chosen" && !(last && last !== event && question.maySee(last)) && "Choose another event",
      });
      const updated_by_name = nameOf(question.user);
      return settings(world).add({
        id: event.id,
        mode,
        last_event_id: last?.id,
        version: version + 1,
        updated_by_name,
      });
    });
    // comparisonOf reads the setting again, so the question built before the save still yields the
    // new state.
    return c.json({ data: comparisonOf(question) });
  });

  app.get("/api/events/:id/sales-forecast", (c) => {
    const question = readQuestion(c);
    const asked = c.req.query("comparison_event_id");
    const other = asked ? world.events.find(asked) : lastEditionOf(world, question.event);
    // An event asked for by id is refused if it is unknown or hidden, with the same answer for
    // both. A hidden last edition is quietly left out instead, and the forecast then gives
    // no_comparison as its reason.
    const isOpen = other && question.maySee(other);
    if (asked && !isOpen) throw new Refusal(403, "You can't see that event's sales", { code: "comparison_forbidden" });
    return c.json({ data: { sales_forecast: forecastOf(question, isOpen ? other : undefined) } });
  });
}
