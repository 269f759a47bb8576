/*
 * Serves the prizes of a scope over HTTP, with the same set of routes for each entry of SCOPES.
 * Listing prizes also gives whatever has been earned by then, so a read can create awards. The
 * POST actions on one prize share a wrapper that finds the prize, reads the body and carries the
 * action out under the request key. A draw goes from "drawing" to "drawn" or "failed", and its
 * winners get awards once it is confirmed. At start-up the checkout is hooked to the same judging,
 * and timers are set for prizes that wait for a moment.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { DAY, SECOND } from "../../clock.ts";
import { hasUnsubscribed } from "../../messaging/audiences.ts";
import { nameOf } from "../../names.ts";
import { joinCheckout, shopPathOf, type Shopping } from "../../outside/checkout.ts";
import { isOnSale } from "../../outside/shop.ts";
import { pageOf, paged, searchIn } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { addResource } from "../../resource.ts";
import { customers } from "../../sales/customers.ts";
import { table } from "../../table.ts";
import { toApiTime } from "../../times.ts";
import type { World } from "../../world.ts";
import { countedOrdersOf, metricOf, METRICS, scoresOf } from "./metrics.ts";
import {
  awaitMoment,
  awardMomentOf,
  awardsFor,
  customerShown,
  giveAward,
  givenOf,
  judgedPrizes,
  PRIZE_FIELDS,
} from "./records.ts";
import { prizes, remainingOf, writeTo, type PrizeRow } from "./records.ts";
import { tiersOf } from "./referrals.ts";
import { eventsOf, isOf, localStampOf, ownerFor, ownerOf, SCOPES, timeOf, type Owned } from "./scope.ts";
import { settingsOf } from "./settings.ts";

/**
 * Bounds one draw; the draw's answer repeats it as most_at_once, so a client needn't have a copy
 * of its own.
 */
const MOST_AT_ONCE = 50;
/**
 * The gap is how far below the target a score may lie: at target 3 and gap 1, a score of 2 is
 * close enough. The e-mail says "One more", so its wording depends on the gap being 1.
 */
const NUDGE = { cooldown: 7 * DAY, longest: 300, cap: 500, gap: 1 };

/**
 * The pool is the number of candidates when the draw was asked for, and isn't updated. Winners are
 * customer ids, still empty while the status is "drawing".
 */
const draws = table<{ id: string; prizeId: string; status: string; count: number; pool: number; winners: string[] }>();

/**
 * Keeps the prize row itself, not its id, so the list of nudges can show the name without looking
 * the prize up again.
 */
type NudgeRow = Owned & { id: string; prize: PrizeRow; at: number; by: string; message: string; count: number };
const nudges = table<NudgeRow>();

/**
 * A prize of another scope gets the same 404 as one that doesn't exist, so the answer doesn't tell
 * the two apart.
 */
function prizeFor(c: Context): PrizeRow {
  const isReached = isOf(ownerFor(c));
  const prize = prizes(c.var.world).find(c.req.param("id"));
  if (!prize || !isReached(prize)) throw new Refusal(404, "This prize doesn't exist any more");
  return prize;
}

/**
 * Refuses on any truthy value, which lets callers pass chains such as `due && ...` that may end in
 * null.
 */
function refuseIf(isWrong: unknown, code: string, data?: object): void {
  if (isWrong) throw new Refusal(422, code, { code, data });
}

/** The buyers who don't hold this prize. */
function poolOf(world: World, prize: PrizeRow): string[] {
  // The Set turns several orders of one buyer into one entry, so in a draw each buyer has the same
  // chance, however much they bought.
  const orders = eventsOf(world, prize).flatMap((event) => countedOrdersOf(world, event));
  const pool = new Set(orders.map(({ customerId }) => customerId));
  // A cancelled award leaves its holder in the pool: they can be picked or drawn again, though
  // they can't earn the prize again by score.
  for (const { customerId, status } of awardsFor(world, prize)) if (status !== "cancelled") pool.delete(customerId);
  return [...pool];
}

/** Who can still win the prize with one more, and hasn't asked the brand to stop writing. */
function audienceOf(world: World, prize: PrizeRow): string[] {
  const target = prize.target_value ?? 0;
  // Without count_until the counting has no end. At exactly that moment it is already over.
  const isOver = !!prize.count_until && timeOf(world, prize, prize.count_until) <= +world.now();
  // These figures grow through buyers' links alone, so an event with its links switched off can't
  // bring anybody closer.
  const needsLink = ["referred_tickets", "link_clicks"].includes(metricOf(prize.metric)?.counts ?? "");
  const onSale = eventsOf(world, prize).filter(
    (event) => isOnSale(world, event) && !(needsLink && event.flagDisableReferral),
  );
  // With judgedAt set the moment of the prize has passed, and no further score can win it. An
  // unlimited prize has Infinity remaining, which passes.
  if (prize.judgedAt || isOver || !onSale[0] || !remainingOf(world, prize)) return [];
  const { ownerId } = onSale[0];
  // Cancelled awards count here, unlike in the pool, because judging doesn't give the prize twice
  // to the same customer either. One more ticket would bring them nothing.
  const had = new Set(awardsFor(world, prize).map(({ customerId }) => customerId));
  // At target 2, a score of 1 gets in, while 0 and 2 stay out. The cap comes after the filters, so
  // unsubscribed people don't use up its places.
  return [...scoresOf(world, prize)]
    .filter(([id, score]) => score < target && score >= target - NUDGE.gap && !had.has(id))
    .filter(([id]) => !hasUnsubscribed(world, ownerId, customers(world).find(id)?.email ?? ""))
    .slice(0, NUDGE.cap)
    .map(([id]) => id);
}

function addScopeRoutes(api: Api, { path, may }: (typeof SCOPES)[number]): void {
  const { app, world } = api;
  // The row's own award_at is replaced by the moment worked out from its preset. An unlimited
  // prize shows null as remaining, since JSON has no Infinity.
  const show = (prize: PrizeRow) => {
    const remaining = prize.quantity_limit === null ? null : remainingOf(world, prize);
    const status = { judged_at: prize.judgedAt, awards_count: givenOf(world, prize), quantity_remaining: remaining };
    return { ...prize, id: Number(prize.id), award_at: awardMomentOf(world, prize), status };
  };

  addResource(api, {
    path: `${path}/prizes`,
    table: prizes,
    may,
    only: ["create", "change", "remove"],
    fields: PRIZE_FIELDS,
    show,
    check(prize, { before }) {
      const due = awardMomentOf(world, prize);
      refuseIf(prize.metric && !metricOf(prize.metric), "metric_unknown");
      refuseIf(prize.award_moment === "at_moment" && !due, "award_at_required");
      refuseIf(due && prize.count_until && prize.count_until > due, "window_after_award");
      // The limit may equal what has been given but not go below it: with 3 given, 3 passes and 2
      // is refused. Cancelled awards don't count.
      refuseIf(before && (prize.quantity_limit ?? Infinity) < givenOf(world, before), "quantity_limit_below_awarded");
      return { name: !prize.name.trim() && "Required" };
    },
    onCreate: ({ id }) => ({ sort_order: Number(id) }),
    onWritten({ after }) {
      // After a removal there is nothing to wait for; a timer still pending finds no prize and
      // does nothing.
      if (!after) return;
      const due = awardMomentOf(world, after);
      // It was decided on another day, and nobody won.
      if (due && timeOf(world, after, due) > +world.now() && !givenOf(world, after)) after.judgedAt = undefined;
      // Has to follow the reset above, since no timer is set for a prize that still has judgedAt.
      // Timers of earlier moments may stay: when they fire, the moment is worked out afresh.
      awaitMoment(world, after.id);
    },
  });

  app.get(`/api/${path}/prizes`, (c) => {
    const owner = ownerFor(c);
    const event = world.events.find(owner.eventId);
    // A brand has no ladder, nor has an event whose links are switched off; both get an empty
    // list.
    const tiers = event && !event.flagDisableReferral ? tiersOf(event) : [];
    return c.json({
      data: {
        prizes: judgedPrizes(world, owner).map(show),
        ladder: tiers.map(({ sales, percentage }, place) => ({ tier: place + 1, tickets: sales, percent: percentage })),
        metrics: METRICS.filter(({ scope }) => scope === (event ? "event" : "brand")),
        settings: { packs_enabled: !!settingsOf(event).packsEnabled },
      },
    });
  });

  const one = `/api/${path}/prizes/:id`;
  // The body is read before the action starts, and the actions here run without awaiting. No other
  // request can therefore come between an action's checks and the awards it gives.
  const write = <Sent>(tail: string, carryOut: (prize: PrizeRow, sent: Sent, by: string, c: Context) => object) =>
    app.post(`${one}/${tail}`, async (c) => {
      const [prize, sent] = [prizeFor(c), await readAttributes<Sent>(c)];
      return c.json({ data: oncePerRequestKey(c, world, () => carryOut(prize, sent, nameOf(userOf(c, world)), c)) });
    });

  function winnerShown(customerId: string) {
    const { id: customer_id, ...person } = customerShown(world, customerId);
    return { customer_id, ...person };
  }

  app.get(`${one}/candidates`, (c) => {
    const people = poolOf(world, prizeFor(c)).map(winnerShown);
    const found = searchIn(people, c.req.query(), ({ name, email }) => [name, email]);
    return c.json(paged.items(pageOf(found, c.req.query(), 20)));
  });

  write<{ customer_id: number; note?: string }>("awards", (prize, { customer_id, note }, by) => {
    // Asked before eligibility, so a used-up prize is reported as such whoever was picked.
    refuseIf(!remainingOf(world, prize), "quantity_exhausted");
    // The id arrives as a number while the pool holds strings; without the conversion nobody would
    // match.
    refuseIf(!poolOf(world, prize).includes(String(customer_id)), "customer_not_eligible");
    return { id: giveAward(world, prize, String(customer_id), { source: "picked" }, { by, note }).id };
  });

  function drawOf(prize: PrizeRow, c: Context) {
    const draw = draws(world).find(c.req.param("drawId"));
    // Also catches an unknown draw, whose prizeId reads as undefined.
    if (draw?.prizeId !== prize.id) throw new Refusal(404, "This draw doesn't exist");
    return draw;
  }

  // The count may exceed the pool: 5 asked of 3 buyers gives 3 winners. It may not exceed what
  // remains of the prize.
  write<{ winners: number }>("draws", (prize, { winners: count }) => {
    const pool = poolOf(world, prize);
    refuseIf(!Number.isInteger(count) || count < 1 || count > MOST_AT_ONCE, "draw_count_invalid");
    refuseIf(count > remainingOf(world, prize), "quantity_exhausted");
    const draw = draws(world).create({ prizeId: prize.id, status: "drawing", count, pool: pool.length, winners: [] });
    world.clock.after(1.5 * SECOND, () => {
      // Must be decided before the loop, which takes winners out of the pool. With 3 asked of 3
      // buyers the pool ends up empty, and would then read as "failed".
      draw.status = pool.length ? "drawn" : "failed";
      // Splicing takes each winner out, so nobody is drawn twice. In a pool of 4, a random 0.6
      // gives index 2, the third buyer.
      while (pool.length && draw.winners.length < count)
        draw.winners.push(...pool.splice(Math.floor(Math.random() * pool.length), 1));
    });
    return { id: Number(draw.id), status: "drawing" };
  });

  app.get(`${one}/draws/:drawId`, (c) => {
    const { id, status, count, pool, winners } = drawOf(prizeFor(c), c);
    const failure_reason = status === "failed" ? "pool_empty" : null;
    const figures = { requested_count: count, pool_size: pool, most_at_once: MOST_AT_ONCE };
    return c.json({ data: { id: Number(id), status, ...figures, failure_reason, winners: winners.map(winnerShown) } });
  });

  write("draws/:drawId/confirm", (prize, _sent, by, c) => {
    const draw = drawOf(prize, c);
    // Read afresh, as a winner may have been given the prize or lost their order since the draw.
    // One such winner makes the whole draw outdated, and nobody gets an award.
    const pool = new Set(poolOf(world, prize));
    refuseIf(draw.status !== "drawn" || draw.winners.some((id) => !pool.has(id)), "draw_outdated");
    refuseIf(draw.winners.length > remainingOf(world, prize), "quantity_exhausted");
    for (const id of draw.winners) giveAward(world, prize, id, { source: "drawn" }, { by });
    // Keeps a second confirmation from giving the awards again, since only "drawn" passes the
    // check above.
    draw.status = "confirmed";
    return { id: Number(draw.id) };
  });

  app.get(`${one}/nudge-audience`, (c) => {
    const audience = audienceOf(world, prizeFor(c));
    const sample = audience.slice(0, 3).map((id) => ({ public_name: customerShown(world, id).public_name }));
    return c.json({ data: { count: audience.length, sample } });
  });

  const showNudge = (nudge: NudgeRow) => ({
    id: Number(nudge.id),
    prize_id: Number(nudge.prize.id),
    prize_name: nudge.prize.name,
    sent_by: { name: nudge.by },
    message: nudge.message || null,
    audience_count: nudge.count,
    delivered_count: nudge.count,
    created_at: toApiTime(nudge.at),
    created_at_local: localStampOf(world, nudge, nudge.at),
  });

  write<{ message?: string }>("nudges", (prize, { message = "" }, by) => {
    const at = +world.now();
    // Without an earlier nudge this counts from 0, so the next one was allowed long ago. Otherwise
    // it is seven days after the last row for this very prize.
    const next =
      (nudges(world)
        .all((nudge) => nudge.prize === prize)
        .at(-1)?.at ?? 0) + NUDGE.cooldown;
    const audience = audienceOf(world, prize);
    refuseIf(message.length > NUDGE.longest, "nudge_message_too_long", { field: "message" });
    // A letter has to follow the bracket, with or without a slash: "<b>" and "</p>" are refused,
    // while "2 < 3" passes.
    refuseIf(/<\/?[a-z][^>]*>/i.test(message), "nudge_message_markup", { field: "message" });
    // The target of a ranked prize is a place, not an amount, so "one more" would promise
    // something untrue.
    refuseIf(!prize.target_value || metricOf(prize.metric)?.supports_rank, "nudge_prize_has_no_target");
    const when = { next_allowed_at: toApiTime(next), next_allowed_at_local: localStampOf(world, prize, next) };
    refuseIf(at < next, "nudge_too_soon", when);
    refuseIf(!audience.length, "nudge_audience_empty");
    const event = world.events.find(prize.eventId);
    // Trimming drops the blank lines that an empty message would leave at the top.
    const body = `${message}\n\nOne more and ${prize.name} is yours.`.trim();
    for (const friend of audience) {
      // The link carries the reader's own id, so what friends buy through it counts for them. A
      // brand's prize has no single event, and its e-mail goes out without a link.
      const link = event && { label: "Your link", path: shopPathOf(event, { friend }) };
      writeTo(world, prize, friend, `You're close to winning ${prize.name}`, body, link);
    }
    // The owner is copied onto the row because the list of nudges is filtered by scope.
    return showNudge(nudges(world).create({ ...ownerOf(prize), prize, at, by, message, count: audience.length }));
  });

  app.get(`/api/${path}/nudges`, (c) => {
    const prizeId = c.req.query("prize_id");
    const rows = nudges(world)
      .all(isOf(ownerFor(c)))
      .filter(({ prize }) => !prizeId || prize.id === prizeId);
    const page = pageOf(rows.toReversed(), c.req.query());
    return c.json({ data: { nudges: page.rows.map(showNudge) }, meta: { total: page.total } });
  });
}

export function addPrizeRoutes(api: Api): void {
  for (const scope of SCOPES) addScopeRoutes(api, scope);
  // A sale gives at once what it has earned, and nobody what they had before.
  const judge = (_: unknown, { event }: Shopping) => void judgedPrizes(api.world, { eventId: event.id });
  // Judging before the sale settles what was earned earlier, so what the second judging gives
  // comes from the sale. The first also ends the silence of seeded prizes.
  joinCheckout(api.world, { prepare: judge, placed: judge });
  // Timers live in the world's clock, not in the rows, so prizes already in the table need theirs
  // set here.
  for (const { id } of prizes(api.world).all()) awaitMoment(api.world, id);
}
