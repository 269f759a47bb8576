/*
 * Checks an event's pitches and proposes one for each trader who has none, then carries out or
 * rejects that proposal. A plan is made from one survey and stored as open; approving it tests
 * each placement again, because pitches and traders may have changed since. A new plan first
 * rejects the open one, and the version sent along must match the plan that is open now.
 * Placements that no longer hold are skipped with a code and don't stop the others.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, userFor } from "../../rights.ts";
import { amend, enter, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { mapPlaces, pitchOf } from "../map-places.ts";
import { isTrading, takePitch, traders, type TraderRow } from "../traders.ts";
import { isPicked, MOST_TRADERS, namesOf, surveyOf, type Placement, type Survey } from "./pitch-check.ts";

interface PlannedPlacement {
  map_item_id: number;
  sales_vendor_id: number;
  reasons: Record<string, string | number | boolean | null>[];
}
interface LeftOut {
  sales_vendor_id: number;
  code: string;
}

const planFields = {
  placements: [] as PlannedPlacement[],
  not_placed: [] as LeftOut[],
  /** "proposed", "failed" once nobody could be placed by it, "approved" or "rejected". */
  status: "proposed",
};
const plans = workspaceTable(planFields, () => []);
type PlanRow = WorkspaceRow & typeof planFields;

/**
 * Once this many are placed, the traders still waiting are listed as "plan_full".
 */
const MOST_PLACED = 150;
const round = (value: number) => Math.round(value * 10) / 10;

/** Why a pitch suits a trader. */
function reasonsFor(survey: Survey, wish: Placement, others: Placement[], alike: number | null) {
  const { trader, pitch } = wish;
  const { rulesFor, placeOf, gap, standsIn, powerIn, hasScale } = survey;
  const away = (distance: number) => ({ distance: round(distance), ...(hasScale && { metres: true }) });
  // The cap counts the trader too: the third in a zone for 3 reads as 3 of 3.
  const inZone = [...others, wish];
  const sizes = survey.sizesOf(wish);
  return [
    ...rulesFor("keep_near").flatMap(({ traders: some, items = [] }) => {
      // Sorted by distance, so the first is the nearest of the rule's places.
      const [near] = items
        .flatMap((id) => placeOf(id) ?? [])
        .map((place) => ({ place: place.name, ...away(gap(pitch, place)) }))
        .toSorted((one, other) => one.distance - other.distance);
      return near && isPicked(trader, some?.words) ? { code: "near", ...near } : [];
    }),
    ...rulesFor("keep_apart").flatMap(({ id, traders: some, others: rest }) =>
      isPicked(trader, some?.words) || isPicked(trader, rest?.words) ? { code: "apart", rule_id: Number(id) } : [],
    ),
    ...rulesFor("zone_cap").flatMap(({ zone_id, traders: some, max = 0 }) => {
      const zone = placeOf(zone_id);
      const isMeant = (each: Placement) => !some?.words.length || isPicked(each.trader, some.words);
      const count = inZone.filter((each) => standsIn(zone, each) && isMeant(each)).length;
      return standsIn(zone, wish) && isMeant(wish) ? { code: "cap", count, max } : [];
    }),
    ...rulesFor("power_supply").flatMap(({ zone_id, amps = 0 }) => {
      const zone = placeOf(zone_id);
      const needed = trader.power_amps;
      // What is left before this trader plugs in: 100 amps with 60 in use by others gives 40,
      // whatever this trader needs.
      return needed && standsIn(zone, wish) ? { code: "power", amps: needed, left: amps - powerIn(zone, others) } : [];
    }),
    ...(sizes ? [{ code: "fits", ...sizes }] : []),
    { code: "mix", ...(alike === null ? { distance: null } : away(alike)) },
  ];
}

/** Each trader without a pitch gets the one that breaks no rule and is furthest from traders of their kind. */
function makePlan(world: World, eventId: string, vendorIds?: number[], zoneIds?: number[]) {
  const survey = surveyOf(world, eventId);
  // A missing or empty list of traders means all of them, and the same goes for zones below.
  const wanted = survey.unplaced.filter(({ id }) => !vendorIds?.length || vendorIds.includes(Number(id)));
  // An unknown id gives undefined, in which no pitch stands. A list of nothing but unknown zones
  // thus leaves no pitch to choose from.
  const zones = zoneIds?.map(survey.placeOf);
  const free = new Set(
    survey.free.filter(
      (pitch) => !zones?.length || zones.some((zone) => survey.standsIn(zone, { pitch } as Placement)),
    ),
  );
  // A copy, because it grows with the plan while the survey's own list must stay as it was.
  const placed = [...survey.placed];
  const placements: PlannedPlacement[] = [];
  const not_placed: LeftOut[] = [];
  // Traders are served in turn and earlier choices aren't revisited, so their order can change who
  // gets what.
  for (const trader of wanted) {
    const sales_vendor_id = Number(trader.id);
    const alike = placed.filter((each) => each.trader.kind === trader.kind);
    const refusals = new Map<string, number>();
    let best: { wish: Placement; alike: number } | undefined;
    for (const pitch of placements.length < MOST_PLACED ? free : []) {
      const wish = { trader, pitch };
      // Warnings rule out a pitch here just as blockers do. Only the first finding is counted.
      const [problem] = survey.problemsOf(wish, placed);
      if (problem) {
        refusals.set(problem.code, (refusals.get(problem.code) ?? 0) + 1);
        continue;
      }
      // With nobody alike this is Infinity for every pitch. The first that fits then stays the
      // best, since Infinity isn't greater than Infinity.
      const nearest = Math.min(...alike.map((each) => survey.gap(pitch, each.pitch)));
      if (!best || nearest > best.alike) best = { wish, alike: nearest };
    }
    if (best) {
      const { pitch } = best.wish;
      // Must come before the push below, or the trader would be counted twice in the cap and
      // against their own power. Null stands in for the Infinity above.
      const reasons = reasonsFor(survey, best.wish, placed, alike.length ? best.alike : null);
      placements.push({ map_item_id: Number(pitch.id), sales_vendor_id, reasons });
      placed.push(best.wish);
      free.delete(pitch);
    } else {
      // The code that turned down the most pitches is given: 2 times "overlap" and 5 times
      // "zone_cap" gives "zone_cap". A tie goes to the code met first.
      const [most] = [...refusals].toSorted(([, one], [, other]) => other - one);
      const code = placements.length === MOST_PLACED ? "plan_full" : (most?.[0] ?? "no_free_pitch");
      not_placed.push({ sales_vendor_id, code });
    }
  }
  return { placements, not_placed };
}

export function addPitchPlanRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/site-plan";

  app.get(`${path}/check`, (c) => {
    const { id } = eventFor(c, "event.workspace");
    const survey = surveyOf(world, id);
    const findings = survey.check();
    // Only traders who appear in a finding are named in the answer.
    const named = new Set(findings.flatMap(({ trader_ids }) => trader_ids));
    const count = (asked: string) => findings.filter(({ severity }) => severity === asked).length;
    const data = {
      findings,
      blockers: count("blocker"),
      warnings: count("warning"),
      unplaced: survey.unplaced.map((trader) => ({ id: Number(trader.id), name: trader.business_name })),
      free_pitches: survey.free.length,
      traders_capped: survey.placed.length > MOST_TRADERS,
      traders: namesOf(survey.placed.flatMap(({ trader }) => (named.has(Number(trader.id)) ? trader : []))),
    };
    return c.json({ data });
  });

  // A failed plan still counts as open: it is shown, and can be rejected or approved again.
  const openPlan = (eventId: string) =>
    plans(world).all((plan) => plan.eventId === eventId && /^(proposed|failed)$/.test(plan.status))[0];
  function show(plan: PlanRow | undefined) {
    if (!plan) return null;
    const { id, version, eventId, placements, not_placed, status } = plan;
    return {
      proposal: { id: Number(id), version, status, payload: { placements } },
      not_placed,
      traders: namesOf(traders(world).all((trader) => trader.eventId === eventId)),
    };
  }
  // Does nothing where there is no plan, so callers needn't ask first.
  const settle = (plan: PlanRow | undefined, status: string) => plan && amend(world, "site_plan", plan, { status });

  app.get(`${path}/plan`, (c) => c.json({ data: show(openPlan(eventFor(c, "event.workspace").id)) }));

  app.post(`${path}/plan`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const sent = await readAttributes<{ sales_vendor_ids?: number[]; zone_ids?: number[] }>(c);
    const write = () => {
      // The old plan has to be closed first, because openPlan returns just one and could go on
      // finding it.
      settle(openPlan(eventId), "rejected");
      const plan = makePlan(world, eventId, sent.sales_vendor_ids, sent.zone_ids);
      return show(enter(world, "site_plan", plans, { ...planFields, ...plan, eventId }));
    };
    return c.json({ data: oncePerRequestKey(c, world, write, sent) }, 201);
  });

  /** What has come in between since the plan was made. */
  function obstacleTo(plan: PlanRow, wish: PlannedPlacement): string | undefined {
    // The pairs come from the request, so only those the plan itself proposed are accepted.
    const isPlanned = plan.placements.some(
      (each) => each.map_item_id === wish.map_item_id && each.sales_vendor_id === wish.sales_vendor_id,
    );
    const [trader, pitch] = [traders(world).find(wish.sales_vendor_id), mapPlaces(world).find(wish.map_item_id)];
    if (!isPlanned || !trader) return "not_in_plan";
    if (!isTrading(trader)) return "changed";
    if (pitchOf(world, trader)) return "already_placed";
    if (!pitch) return "pitch_not_found";
    if (pitch.sales_vendor_id) return "pitch_taken";
    // Surveyed anew for each placement, so that those carried out a moment ago in the same
    // approval count as neighbours.
    const survey = surveyOf(world, plan.eventId);
    // Also turns down a place that isn't a pitch or isn't on this event's map.
    if (!survey.free.includes(pitch)) return "not_a_free_pitch";
    return survey.problemsOf({ trader, pitch }, survey.placed).length ? "placement_refused" : undefined;
  }

  const decide = (
    name: string,
    carryOut: (plan: PlanRow, sent: PlanDecision, user: ReturnType<typeof userFor>) => object,
  ) =>
    app.post(`${path}/plan/:id/${name}`, async (c) => {
      const { id: eventId } = eventFor(c, "event.edit");
      const sent = await readAttributes<PlanDecision>(c);
      const write = () => {
        // Looked up after the body has been read, so that a plan made in the meantime is noticed.
        const plan = openPlan(eventId);
        // Covers a missing plan as well, since undefined equals no id. The refusal carries the
        // plan that is open now, or null.
        if (plan?.id !== c.req.param("id") || plan.version !== sent.expected_version)
          throw new Refusal(409, "There is another plan now", { code: "version_conflict", data: show(plan) });
        return carryOut(plan, sent, userFor(c, "signedIn"));
      };
      return c.json({ data: oncePerRequestKey(c, world, write, sent) });
    });

  decide("reject", (plan) => {
    settle(plan, "rejected");
    return {};
  });
  // The request may hold just some of the plan's placements. Without any, nobody is placed and the
  // plan ends as "failed".
  decide("approve", (plan, { placements = [] }, user) => {
    const skipped: LeftOut[] = [];
    for (const wish of placements) {
      const code = obstacleTo(plan, wish);
      if (code) skipped.push({ sales_vendor_id: wish.sales_vendor_id, code });
      else {
        // obstacleTo has found both the trader and the pitch, so neither lookup comes back empty
        // here.
        const trader = traders(world).find(wish.sales_vendor_id)!;
        takePitch(world, trader, mapPlaces(world).find(wish.map_item_id)!, user);
        amend<TraderRow>(world, "sales_vendor", trader, {}, user);
      }
    }
    // Five placements with two skipped give 3, and one is enough for "approved".
    const placed = placements.length - skipped.length;
    settle(plan, placed ? "approved" : "failed");
    // Skipped ids that belong to no trader are dropped here but stay in the list of skipped ones.
    const named = skipped.flatMap(({ sales_vendor_id }) => traders(world).find(sales_vendor_id) ?? []);
    return { placed, skipped, traders: namesOf(named) };
  });
}

interface PlanDecision {
  expected_version: number;
  placements?: PlannedPlacement[];
}
