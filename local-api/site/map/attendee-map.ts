/*
 * Keeps a published copy of each event's map and draws it as an SVG for the event's page.
 * Publishing copies the plan and the public places, drawing reads only that copy, and taking down
 * removes it.
 */
import { html } from "hono/html";
import { anchorOf, toPlanUnits } from "../../../src/site/map-geometry.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { placesOf, siteMaps, type MapPlaceRow, type siteMapFields } from "../map-places.ts";

interface AttendeeMap {
  /** The event's. */
  id: string;
  plan: NonNullable<(typeof siteMapFields)["plan"]>;
  places: Pick<MapPlaceRow, "kind" | "points" | "name">[];
}

const attendeeMaps = table<AttendeeMap>();

/** What attendees see from now on, whatever the event team draws later. */
export function publishMap(world: World, eventId: string): void {
  const plan = siteMaps(world).all((map) => map.eventId === eventId)[0]?.plan;
  const places = placesOf(world, eventId).filter(({ is_public }) => is_public);
  // Without the deep copy the table would share its rows with the team's map, and later edits
  // would show at once. An event without a plan publishes nothing, and an earlier copy stays.
  if (plan) attendeeMaps(world).add(structuredClone({ id: eventId, plan, places }));
}

export const takeMapDown = (world: World, eventId: string): boolean => attendeeMaps(world).remove(eventId);

/** The map on the event's page. */
export function attendeeMapOf(world: World, eventId: string) {
  const map = attendeeMaps(world).find(eventId);
  if (!map) return "";
  const { image_url, width, height } = map.plan;
  const drawn = map.places.map(({ kind, points, name }) => {
    const spots = points.map((point) => toPlanUnits(point, map.plan));
    const [x, y] = anchorOf({ kind, points: spots }) ?? [0, 0];
    // Each point joins as "x,y", so two of them give "30,40 60,40", the form that SVG's `points`
    // takes.
    const path = spots.join(" ");
    // A false condition prints nothing, so just the shape of this kind is drawn. Sizes follow the
    // plan's width: at 3000 a point has a radius of 30.
    return html`${kind === "area" && html`<polygon points="${path}" fill="#2b50d633" />`}
      ${kind === "line" && html`<polyline points="${path}" fill="none" stroke="#2b50d6" stroke-width="${width / 200}" />`}
      ${kind === "point" && html`<circle cx="${x}" cy="${y}" r="${width / 100}" fill="#2b50d6" />`}
      <text x="${x}" y="${y + width / 30}" font-size="${width / 45}" text-anchor="middle">${name}</text>`;
  });
  return html`<section id="site-map" class="card">
    <h2>Site map</h2>
    <svg viewBox="0 0 ${width} ${height}">
      <image href="${image_url}" width="${width}" height="${height}" />
      ${drawn}
    </svg>
  </section>`;
}
