/*
 * Answers scans of passes at a gate and records a movement for each, refused ones too. The route
 * settles the zone, finds the pass and turns away a link that may not override; scan then asks
 * refusalsOf what speaks against entry and stores the result. onceFor wraps that step, so a scan
 * repeated with one key is recorded once. The event's day, which lasts past midnight, helps decide
 * both the dates and the hours.
 */
import { clockOf, minutesOf } from "../../src/artists/set-times.ts";
import { SMALL_HOURS } from "../../src/kit/values/small-hours.ts";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { eventDayAt } from "../artists/programme.ts";
import { clockAt } from "../events/event-rules.ts";
import { zones } from "../people/passes.ts";
import { onceFor } from "../request-keys.ts";
import { gateMovements } from "../site/gate-movements.ts";
import { toIso } from "../times.ts";
import { amend } from "../workspace/collection.ts";
import type { World } from "../world.ts";
import { addDeskRoute, type Desk } from "./desks.ts";
import { passFor, typeOf, type PassRow } from "./pass-card.ts";

interface Scan {
  request_key: string;
  code: string;
  /** "0" for the site's entrance. */
  zone_id: string;
  direction: "in" | "out";
  override_reason?: string;
}

/** Whether it is between these hours, which may go on past midnight. Without an end they last through the night. */
function isWithin(from: string | null, until: string | null, time: string, isStillNight: boolean): boolean {
  const hasBegun = !from || time >= from || (!until && isStillNight);
  const isOver = !!until && time > until;
  // Hours that start later than they end run past midnight, so one side is enough: from 20:00
  // until 04:00, 22:30 has begun and 03:00 isn't over, while 06:01 is neither.
  return from && until && from >= until ? hasBegun || !isOver : hasBegun && !isOver;
}

/** Nobody is kept in. */
function refusalsOf(world: World, { event }: Desk, pass: PassRow, { zone_id, direction }: Scan): string[] {
  if (direction === "out") return [];
  const access = typeOf(world, pass)?.access;
  // A type's hours come before the pass's own, which count when there is no type. Zones and days
  // below go the other way round: the pass's own come first.
  const { valid_from_time, valid_until_time: until } = access ?? pass;
  // "Until 02:00" alone is for the evening before, too.
  const from = valid_from_time ?? (until && minutesOf(until) < SMALL_HOURS ? clockOf(SMALL_HOURS) : null);
  const opens = pass.zone_ids ?? access?.zone_ids ?? [];
  const days = pass.valid_dates ?? access?.valid_dates ?? [];
  const [day = "", time = ""] = clockAt(event, world.now()).split(" ");
  const eventDay = eventDayAt(world, event);
  return [
    pass.status !== "issued" && "not_issued",
    Number(zone_id) > 0 && !(opens.includes(Number(zone_id)) && zones(world).find(zone_id)) && "wrong_zone",
    // After midnight a pass for this night is as good as one for the new day.
    days.length > 0 && !days.includes(day) && !days.includes(eventDay) && "wrong_day",
    !isWithin(from, until, time.slice(0, 5), day !== eventDay) && "wrong_time",
  ].filter((code) => code !== false);
}

export function addGate(api: Api): void {
  const { world } = api;
  addDeskRoute(api, ["POST", "gate/scans"], ["staff_gate"], async (desk, c) => {
    const sent = await readAttributes<Scan>(c);
    const { request_key, code, direction, override_reason } = sent;
    // A link opens its own gate only.
    const zone_id = desk.who.user ? sent.zone_id : String(desk.zoneId ?? 0);
    const pass = passFor(world, desk.event, { code });
    // This comes before the scan, so nothing is recorded, and it holds even where the pass would
    // have been let in.
    if (override_reason && !desk.canOverride)
      throw new Refusal(403, "This link can't go past a refusal", { code: "override_not_allowed" });
    function scan() {
      // The settled zone must come after what was sent, or a link could name another gate's.
      const refusals = refusalsOf(world, desk, pass, { ...sent, zone_id });
      const movement = gateMovements(world).create({
        passId: pass.id,
        eventId: desk.event.id,
        zoneId: Number(zone_id) ? zone_id : null,
        direction,
        result: refusals.length ? (override_reason ? "overridden" : "refused") : "allowed",
        refusals,
        at: toIso(world.now()),
        by: desk.who.name,
        isByLink: !desk.who.user,
        overrideReason: override_reason ?? null,
      });
      // The organisers see who has arrived.
      if (direction === "in" && movement.result !== "refused") amend(world, "pass", pass, {}, desk.who.user);
      return movement;
    }
    const { result, refusals } = onceFor(world, `${desk.who.id} gate ${request_key}`, scan, sent);
    return { result, refusals, scan: { direction, person_name: pass.person_name, photo_url: pass.photo_url } };
  });
}
