// Who is inside now, as the scans at the staff gates tell it.
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { paged, pageOf } from "../../paging.ts";
import { passes, passGroups, zones } from "../../people/passes.ts";
import { eventFor } from "../../rights.ts";
import type { World } from "../../world.ts";
import { gateMovements, type GateMovement } from "../gate-movements.ts";

/**
 * Stands in for a null zoneId, as text so that it fits into the keys and compares with zone ids.
 * The answers turn it into the number 0.
 */
const SITE = "0";
const NO_GROUP = "none";
const zoneOf = ({ zoneId }: GateMovement) => zoneId ?? SITE;

/**
 * By pass and zone: the scan by which somebody went in, and hasn't left since. Who leaves the site leaves its zones, and
 * who came in by a zone's own door is on the site as well.
 */
export function insideNow(world: World, eventId: string): GateMovement[] {
  const inside = new Map<string, GateMovement>();
  for (const scan of gateMovements(world).all((each) => each.eventId === eventId && each.result !== "refused")) {
    // The space ends the pass's part of the key. When pass 1 leaves the site, the keys starting
    // with "1 " go, and "12 0" stays.
    const key = `${scan.passId} ${zoneOf(scan)}`;
    // A second "in" replaces the scan under the same key, so the latest entry counts. This relies
    // on the table giving its scans in the order they were made. An "out" at a zone deletes that
    // zone's key alone.
    if (scan.direction === "in") inside.set(key, scan);
    else if (scan.zoneId) inside.delete(key);
    else for (const each of inside.keys()) if (each.startsWith(`${scan.passId} `)) inside.delete(each);
  }
  // A Map's loop also reaches entries added while it runs. Those added here have the site's own
  // key, which is then present, so they add nothing further.
  for (const scan of inside.values()) {
    const onSite = `${scan.passId} ${SITE}`;
    // The copy keeps the id and time of the zone scan: a pass with only "5 1011" also gets "5 0",
    // since the same moment.
    if (!inside.has(onSite)) inside.set(onSite, { ...scan, zoneId: null });
  }
  // The Map's own order won't do: a repeated entry keeps its key's old place, and the added site
  // entries stand last. Ids are compared as numbers, so "10" comes after "9".
  return [...inside.values()].toSorted((one, other) => Number(one.id) - Number(other.id));
}

/**
 * A pass that isn't found, or has no group, counts as "none". Text in each case, to compare with
 * the group in a query.
 */
const groupOf = (world: World, { passId }: GateMovement) => String(passes(world).find(passId)?.group_id ?? NO_GROUP);

export function addOnSiteRoutes({ app, world }: Api): void {
  const path = "/api/event/:eventId/on-site";

  function zonesAt(eventId: string, inside: GateMovement[]) {
    const known = zones(world).all((zone) => zone.eventId === eventId);
    // The site goes first as a zone without name or colour. Whoever is in a zone has a site entry
    // too, so the zones' numbers are part of the site's and mustn't be added to it.
    return [{ id: SITE, name: null, colour: null }, ...known].map(({ id, name, colour }) => ({
      id: Number(id),
      name,
      colour,
      inside: inside.filter((scan) => zoneOf(scan) === id).length,
    }));
  }

  app.get(`${path}/zones`, (c) => {
    const { id } = eventFor(c, "event.edit");
    return c.json({ data: { zones: zonesAt(id, insideNow(world, id)) } });
  });

  app.get(path, (c) => {
    const { id } = eventFor(c, "event.edit");
    const inside = insideNow(world, id);
    const counts = new Map<string, { group: string; zone_id: number; inside: number }>();
    // A pass counts once for each place it is in: one on site and in zone 1011 adds 1 to its group
    // at 0 and 1 at 1011. The group "none" can turn up in counts, though groups doesn't list it.
    for (const scan of inside) {
      const [group, zone_id] = [groupOf(world, scan), Number(zoneOf(scan))];
      const count = counts.get(`${group} ${zone_id}`) ?? { group, zone_id, inside: 0 };
      counts.set(`${group} ${zone_id}`, { ...count, inside: count.inside + 1 });
    }
    const groups = passGroups(world)
      .all(({ eventId }) => eventId === id)
      .map((group) => ({ key: group.id, name: group.name }));
    return c.json({ data: { groups, counts: [...counts.values()], zones: zonesAt(id, inside) } });
  });

  app.get(`${path}/people`, (c) => {
    const { id } = eventFor(c, "event.edit");
    // Without a zone_id the whole site is meant, and without a group, people of every group.
    const { zone_id = SITE, group } = c.req.query();
    const found = insideNow(world, id).filter(
      (scan) => zoneOf(scan) === zone_id && (!group || groupOf(world, scan) === group),
    );
    const page = pageOf(found.toReversed(), c.req.query(), 25);
    const rows = page.rows.map(({ passId, at }) => {
      const { person_name, role, organisation } = passes(world).find(passId)!;
      return { pass_id: Number(passId), person_name, role, organisation, since: at };
    });
    return c.json(paged.meta({ ...page, rows }));
  });

  app.get(`${path}/passes/:passId/movements`, (c) => {
    const { id } = eventFor(c, "event.edit");
    const pass = passes(world).find(c.req.param("passId"));
    // A pass that isn't found gives undefined here, so it gets the same 404 as a pass of another
    // event.
    if (pass?.eventId !== id) throw new Refusal(404, "This pass doesn't exist any more");
    const page = pageOf(
      gateMovements(world)
        .all(({ passId }) => passId === pass.id)
        .toReversed(),
      c.req.query(),
      25,
    );
    // Refused scans are listed as well, unlike in insideNow. Of several refusals only the first is
    // told.
    const rows = page.rows.map((scan) => ({
      id: Number(scan.id),
      zone_id: Number(zoneOf(scan)),
      zone_name: zones(world).find(scan.zoneId ?? "")?.name ?? null,
      result: scan.result,
      direction: scan.direction,
      refusal_code: scan.refusals[0] ?? null,
      at: scan.at,
      by_name: scan.by,
      actor_kind: scan.isByLink ? "desk_link" : "user",
      override_reason: scan.overrideReason,
    }));
    const body = paged.meta({ ...page, rows });
    return c.json({ ...body, meta: { ...body.meta, person_name: pass.person_name } });
  });
}
