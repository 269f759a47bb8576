/*
 * Builds the list of power and water needs of an event's trading traders, for the team and for a
 * technician who holds a link. needsAt is the one source of rows: sheetsOf turns them into totals
 * for the whole site and for the zones in use, and the link page shows the rows themselves. A link
 * belongs to a sheet through its subjectId, the zone's id as text, with "0" for the whole site.
 * Nothing is stored here but links, so the figures follow the traders and the map at the time of
 * asking.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import {
  endAfterEvent,
  headerOfLink,
  links,
  makeDemoLinks,
  makeLink,
  openLink,
  stateOfLink,
  stopLink,
} from "../../portals/links.ts";
import { eventFor } from "../../rights.ts";
import { groupBy, sum } from "../../rows.ts";
import { toIso } from "../../times.ts";
import type { World } from "../../world.ts";
import { mapPlaces, pitchOf, zoneOf } from "../map-places.ts";
import { codeOf, isTrading, traders } from "../traders.ts";

/** What those who trade need, with the zone that their pitch is in. */
const needsAt = (world: World, eventId: string) =>
  traders(world)
    .all((trader) => trader.eventId === eventId && isTrading(trader))
    .map((trader) => {
      // A trader may have no pitch yet; zone and pitch are then empty and the row still counts for
      // the whole site.
      const pitch = pitchOf(world, trader);
      // The zone stays on the row for grouping and filtering. In the sort below, rows without a
      // pitch go last, and digits compare as numbers, so A2 comes before A10.
      return {
        zone: pitch && zoneOf(world, pitch),
        trader: trader.business_name,
        pitch: pitch && codeOf(pitch.name),
        amps: trader.power_amps,
        water: trader.needs_water,
      };
    })
    .toSorted(
      (one, other) =>
        Number(!one.pitch) - Number(!other.pitch) ||
        (one.pitch ?? "").localeCompare(other.pitch ?? "", "en", { numeric: true }),
    );

type Need = ReturnType<typeof needsAt>[number];
/**
 * A trader who gave no amps counts as 0: needs of 16, null and 32 amps come to 3 traders and 48
 * amps.
 */
const totalsOf = (needs: Need[]) => ({
  traders: needs.length,
  amps: sum(needs, ({ amps }) => amps ?? 0),
  water: needs.filter(({ water }) => water).length,
});

/** Sheets of the whole site (zone 0) or one zone, for whoever lays the cables. */
export function addPowerSheetRoutes({ app, world }: Api): void {
  makeDemoLinks(world, {
    kind: "power-sheet",
    eventId: "101",
    subjectId: "0",
    person: "Power technician",
    endsAt: new Date(+world.startedAt + 30 * DAY),
  });
  const path = "/api/event/:eventId/power-sheets";

  // Sheet 0 is there even without traders, while a zone has a sheet only as long as a trading
  // trader's pitch lies in it. Traders outside a zone show in sheet 0 alone.
  function sheetsOf(eventId: string) {
    const needs = needsAt(world, eventId);
    const zones = groupBy(
      needs.filter(({ zone }) => zone),
      ({ zone }) => zone!.id,
    );
    const sheets = [{ id: 0, name: null as string | null, needs }].concat(
      [...zones].map(([id, ofZone]) => ({ id, name: ofZone[0]!.zone!.name, needs: ofZone })),
    );
    // The rows are taken out here, so that the list carries totals and the link but no trader
    // names.
    return sheets.map(({ needs: shown, ...sheet }) => {
      const link = linkTo(eventId, sheet.id);
      return {
        ...sheet,
        ...totalsOf(shown),
        link: link ? { path: `/${link.id}`, expires_at: link.endsAt && toIso(link.endsAt) } : null,
      };
    });
  }
  // A const below sheetsOf, which is fine because sheetsOf first runs inside a request, when this
  // is set. Stopped or expired links don't count, so a sheet can get a new one after them.
  const linkTo = (eventId: string, zone: number) =>
    links(world)
      .all((link) => link.kind === "power-sheet" && link.eventId === eventId && link.subjectId === String(zone))
      .find((link) => stateOfLink(world, link) === "active");

  app.get(path, (c) => c.json({ data: sheetsOf(eventFor(c, "event.workspace").id) }));
  app.post(`${path}/:zone/link`, async (c) => {
    const { id } = eventFor(c, "event.edit");
    const zone = Number(c.req.param("zone"));
    // The zone must have a sheet now; an id that isn't a number equals none of them and is refused
    // as well.
    const sheet = sheetsOf(id).find((each) => each.id === zone);
    if (!sheet) throw new Refusal(404, "No trader is in this zone any more");
    const { is_on } = await readAttributes(c);
    const link = linkTo(id, zone);
    // Switching on what is on already keeps the link and its end; switching off what is off does
    // nothing.
    if (!is_on && link) stopLink(world, link);
    // The later of the two dates wins: 30 days from now for an event close by, the date after the
    // event for one further off.
    const endsAt = new Date(Math.max(+world.now() + 30 * DAY, +endAfterEvent(world, id, 1)));
    const shown = { kind: "power-sheet", eventId: id, subjectId: String(zone) } as const;
    if (is_on && !link) makeLink(world, { ...shown, person: "Power team", endsAt });
    // Worked out again, because the sheet found above still has the link from before the change.
    return c.json({ data: sheetsOf(id).find((each) => each.id === zone) });
  });

  // The token in the path decides on access here, not the rights of a user: event and zone come
  // from the link.
  app.get("/api/links/power-sheet/:token", (c) => {
    const link = openLink(c, "power-sheet");
    const zoneId = Number(link.subjectId);
    const zone = mapPlaces(world).find(zoneId);
    // Zone 0 is falsy and lets through the whole event, traders without a zone included.
    const needs = needsAt(world, link.eventId).filter((need) => !zoneId || need.zone?.id === zoneId);
    // The group carries the zone's name, or null for traders without one, so the rows leave their
    // zone out.
    const groups = [...groupBy(needs, (need) => need.zone?.name ?? null)].map(([name, rows]) => ({
      name,
      ...totalsOf(rows),
      rows: rows.map(({ zone: _, ...row }) => row),
    }));
    // A zone deleted since the link was made is reported as removed, with an empty name, instead
    // of failing the page.
    const data = {
      ...headerOfLink(world, link),
      ...totalsOf(needs),
      zone: zoneId ? { name: zone?.name ?? "", is_removed: !zone } : null,
      groups,
      generated_at: toIso(world.now()),
      expires_at: link.endsAt && toIso(link.endsAt),
    };
    return c.json({ data });
  });
}
