/*
 * Turns an event's map into metres and tests traders on their pitches against the drawing and the
 * event's rules. surveyOf reads the map, rules and traders once and returns functions that share
 * this snapshot, so a caller needs a new survey after a pitch has changed hands. Those who try out
 * a placement pass their own list of the others, which lets a plan grow without touching the
 * stored rows. Distances are taken from measured copies, while the original rows serve as keys and
 * are what callers get back.
 */
import { polygonArea } from "d3-polygon";
import { anchorOf, gapBetween, isInside, toPlanUnits, type MapPoint } from "../../../src/site/map-geometry.ts";
import { isPitch } from "../../../src/site/pitches.ts";
import type { World } from "../../world.ts";
import { placesOf, siteMaps, type MapPlaceRow } from "../map-places.ts";
import { isTrading, tradeFees, traders, type TraderRow } from "../traders.ts";
import { stemOf, type RuleParams } from "./read-rule.ts";
import { rulesOf } from "./rules.ts";

/** A trader on a pitch, or one who might be put there. */
export interface Placement {
  trader: TraderRow;
  pitch: MapPlaceRow;
}

interface Finding {
  code: string;
  severity: "blocker" | "warning";
  trader_ids: number[];
  map_item_ids: number[];
  values: Record<string, string | number | boolean | null>;
}

/** Where a map has no scale, its plan is taken to be this many metres wide. */
const USUAL_WIDTH = 150;
export const MOST_TRADERS = 300;

/** The square metres of "Food pitch, 3 × 3 m". */
function sizeAsked(world: World, { pitch_fee_id }: TraderRow): number {
  // "3 × 3 m" gives 9. A trader without a fee, or a fee name without a size, gives 0, which
  // sizesOf reads as nothing asked.
  const [, width, depth] = /(\d+) × (\d+) m/.exec(tradeFees(world).find(pitch_fee_id ?? 0)?.name ?? "") ?? [];
  return Number(width ?? 0) * Number(depth ?? 0);
}

/**
 * One matching word is enough, and it may stand inside a longer one. An empty or missing list
 * picks nobody, so rules meant for everybody must test for that themselves.
 */
export const isPicked = ({ business_name, kind, offering }: TraderRow, words: string[] = []): boolean =>
  words.some((word) => `${business_name} ${kind} ${offering}`.toLowerCase().includes(stemOf(word)));

const round = (value: number) => Math.round(value * 10) / 10;

/** An event's drawing, measured: what stands where, and which rules it breaks. */
export function surveyOf(world: World, eventId: string) {
  const [map] = siteMaps(world).all((row) => row.eventId === eventId);
  const plan = map?.plan ?? { width: 1, height: 1 };
  const scale = map?.scale;
  // Without a scale both ends fall back to the origin, and the width below is used instead of
  // their distance.
  const [from, end] = [scale?.a, scale?.b].map((spot) => toPlanUnits(spot ?? [0, 0], plan)) as [MapPoint, MapPoint];
  // Ends 200 units apart that stand for 20 metres give 0.1 metres per unit. Without a scale, a
  // plan 600 units wide gives 150 / 600 = 0.25.
  const metresPerUnit = scale
    ? scale.metres / Math.hypot(end[0] - from[0], end[1] - from[1])
    : USUAL_WIDTH / plan.width;

  /** In metres. */
  const measured = new Map<MapPlaceRow, MapPlaceRow>();
  for (const place of placesOf(world, eventId)) {
    const points = place.points.map((point): MapPoint => {
      const [x, y] = toPlanUnits(point, plan);
      return [x * metresPerUnit, y * metresPerUnit];
    });
    // Keyed by the original row, so that a place can be looked up by identity and keeps its own
    // points unchanged.
    measured.set(place, { ...place, points });
  }
  const shapeOf = (place: MapPlaceRow) => measured.get(place) ?? place;
  const gap = (one: MapPlaceRow, other: MapPlaceRow) => gapBetween(shapeOf(one), shapeOf(other));
  /** Neighbours share a side, and still don't overlap. */
  function doOverlap(one: MapPlaceRow, other: MapPlaceRow): boolean {
    // Draws the shape in by a twentieth towards its anchor before measuring. A pitch 3 m wide with
    // its anchor in the middle loses 0.075 m on each side, enough to part it from a neighbour that
    // shares the line.
    const shape = shapeOf(one);
    const [x, y] = anchorOf(shape) ?? [0, 0];
    const points = shape.points.map(([px, py]): MapPoint => [x + (px - x) * 0.95, y + (py - y) * 0.95]);
    return gapBetween({ ...shape, points }, shapeOf(other)) === 0;
  }
  /** The size of a pitch, and what its trader has asked for. */
  function sizesOf({ trader, pitch }: Placement) {
    const needed_m2 = sizeAsked(world, trader);
    // The area of a polygon is negative for one winding of its corners, hence the absolute value.
    // Without a scale the metres are only a guess, so no size is compared.
    return scale && needed_m2 ? { has_m2: round(Math.abs(polygonArea(shapeOf(pitch).points))), needed_m2 } : undefined;
  }

  const places = [...measured.keys()];
  const placeOf = (id: number | null | undefined) => places.find((place) => Number(place.id) === id);
  const boundary =
    places.find(({ item_type, name }) => /boundary/i.test(item_type ?? name)) ??
    // Named in another language. Any other fence is a line.
    places.find(({ kind, icon }) => kind === "area" && icon === "fence");
  // A pitch belongs to the zone that holds its anchor, even where a corner reaches into the next.
  // Both are read in the map's own coordinates, not in metres.
  const standsIn = (zone: MapPlaceRow | undefined, { pitch }: Placement) => {
    const anchor = anchorOf(pitch);
    return !!zone && !!anchor && isInside(anchor, zone);
  };
  const rules = rulesOf(world, eventId);
  const rulesFor = (kind: string): (RuleParams & { id: string })[] =>
    rules.flatMap((rule) => (rule.kind === kind ? { ...rule.params, id: rule.id } : []));

  /** What is wrong with one trader's pitch, beside those of others. */
  function findingsAbout({ trader, pitch }: Placement, others: Placement[]): Finding[] {
    const found: Finding[] = [];
    const find = (code: string, severity: Finding["severity"], other?: Placement, values: Finding["values"] = {}) => {
      const both = [{ trader, pitch }, ...(other ? [other] : [])];
      const trader_ids = both.map((each) => Number(each.trader.id));
      found.push({ code, severity, trader_ids, map_item_ids: both.map((each) => Number(each.pitch.id)), values });
    };
    // Without a scale the values stay empty, so that no guessed distance is shown as a measured
    // one.
    const distances = (distance: number, limit: number): Finding["values"] =>
      scale ? { metres: true, distance: round(distance), limit } : {};

    for (const other of others) if (doOverlap(pitch, other.pitch)) find("overlap", "blocker", other);
    // Taken as an area even if it was drawn as a line, because the corners are tested against its
    // inside.
    const ring = boundary && { ...boundary, kind: "area" as const };
    if (ring && !pitch.points.every((corner) => isInside(corner, ring))) find("outside_boundary", "blocker");
    // The set keeps a place named by several rules from being found more than once.
    for (const place of new Set(rulesFor("keep_clear").flatMap(({ items = [] }) => items.map(placeOf))))
      if (place && place !== pitch && gap(pitch, place) === 0)
        find("keep_clear", "blocker", undefined, { place: place.name });

    for (const { traders: some, others: rest, metres } of rulesFor("keep_apart")) {
      // Where the rule names no second group, the first is kept apart from itself, as with coffee
      // vans from other coffee vans.
      const [one, two] = [some?.words, rest?.words.length ? rest.words : some?.words];
      const limit = metres ?? 25;
      for (const other of others) {
        // Tried both ways round, since either trader may belong to the first group.
        const isMeant = [
          [trader, other.trader],
          [other.trader, trader],
        ].some(([a, b]) => isPicked(a!, one) && isPicked(b!, two));
        // Infinity is never below the limit, so pairs the rule doesn't mean drop out.
        const distance = isMeant ? gap(pitch, other.pitch) : Infinity;
        if (distance < limit) find("keep_apart", "warning", other, distances(distance, limit));
      }
    }
    for (const { traders: some, items = [], metres } of rulesFor("keep_near")) {
      const near = items.flatMap((id) => placeOf(id) ?? []);
      // The nearest of the places decides. With none found this is Infinity, which is why
      // near.length is tested below.
      const distance = Math.min(...near.map((place) => gap(pitch, place)));
      const limit = metres ?? 50;
      if (near.length && isPicked(trader, some?.words) && distance > limit)
        find("keep_near", "warning", undefined, distances(distance, limit));
    }
    // For 9 m² asked, the limit is 8.55: a pitch of 8.6 passes and one of 8.5 is found.
    const sizes = sizesOf({ trader, pitch });
    // A pitch is drawn by hand: a twentieth is no fault.
    if (sizes && sizes.has_m2 < sizes.needed_m2 * 0.95) find("too_small", "warning", undefined, sizes);
    return found;
  }

  /** Zones that are too full, or have too little power; those of one placement where it is given. */
  function findingsInZones(placements: Placement[], only?: Placement): Finding[] {
    const about = (code: string, zone: MapPlaceRow, values: Finding["values"]): Finding => ({
      code,
      severity: "blocker",
      trader_ids: [],
      map_item_ids: [Number(zone.id)],
      values: { zone: zone.name, ...values },
    });
    // With one placement given, a zone counts only if that placement stands in it, so a zone that
    // is already too full elsewhere doesn't speak against it.
    const isAsked = (zone: MapPlaceRow | undefined): zone is MapPlaceRow => !!zone && (!only || standsIn(zone, only));
    return [
      ...rulesFor("zone_cap").flatMap(({ zone_id, traders: some, max = 0 }) => {
        const zone = placeOf(zone_id);
        const isMeant = ({ trader }: Placement) => !some?.words.length || isPicked(trader, some.words);
        // The cap itself is still allowed: with a max of 3, the fourth trader makes the zone too
        // full.
        const count = placements.filter((each) => standsIn(zone, each) && isMeant(each)).length;
        return isAsked(zone) && count > max && (!only || isMeant(only)) ? about("zone_cap", zone, { count, max }) : [];
      }),
      ...rulesFor("power_supply").flatMap(({ zone_id, amps = 0 }) => {
        const zone = placeOf(zone_id);
        const needed = powerIn(zone, placements);
        // A trader who needs no power can't be refused over a zone's supply.
        const isMeant = !only || !!only.trader.power_amps;
        return isAsked(zone) && needed > amps && isMeant ? about("power_over_supply", zone, { needed, amps }) : [];
      }),
    ];
  }

  // Sums the amps of the placements in a zone; a trader without a figure adds 0.
  const powerIn = (zone: MapPlaceRow | undefined, placements: Placement[]) =>
    placements.reduce((all, each) => all + (standsIn(zone, each) ? (each.trader.power_amps ?? 0) : 0), 0);

  const trading = traders(world).all((trader) => trader.eventId === eventId && isTrading(trader));
  const placed = trading.flatMap((trader): Placement[] => {
    // The place holds the link to its trader. If several places name the same trader, the first
    // one counts.
    const pitch = places.find(({ sales_vendor_id }) => sales_vendor_id === Number(trader.id));
    return pitch ? [{ trader, pitch }] : [];
  });
  // The lists stay as they were when the survey was made. "free" means a pitch that no trader
  // holds, whatever the rules say about it.
  return {
    hasScale: !!scale,
    placed,
    unplaced: trading.filter((trader) => !placed.some((each) => each.trader === trader)),
    free: places.filter((place) => isPitch(place) && !place.sales_vendor_id),
    placeOf,
    rulesFor,
    standsIn,
    powerIn,
    gap,
    sizesOf,
    findingsInZones,
    /** All that speaks against putting a trader on a pitch, beside those who are placed. */
    problemsOf: (wish: Placement, others: Placement[]): Finding[] => [
      ...findingsAbout(wish, others),
      ...findingsInZones([...others, wish], wish),
    ],
    // Each trader is compared only with those before them, so a clashing pair is found once.
    // Traders beyond MOST_TRADERS are left out of the zones' sums as well.
    check: (): Finding[] => {
      const checked = placed.slice(0, MOST_TRADERS);
      return [
        ...checked.flatMap((each, index) => findingsAbout(each, checked.slice(0, index))),
        ...findingsInZones(checked),
      ];
    },
  };
}
export type Survey = ReturnType<typeof surveyOf>;

export const namesOf = (rows: TraderRow[]): Record<string, string> =>
  Object.fromEntries(rows.map(({ id, business_name }) => [id, business_name]));
