/*
 * Lets the team share the site map with an outside audience through links that expire. Each row of
 * the collection says whom a link is for and which extra places it shows, while expiry, stopping
 * and views live on the portal link whose `subjectId` is the row's id. Opening a link puts
 * together the plan and the places that this audience may see.
 */
import { refuseFields, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { headerOfLink, links, makeDemoLinks, makeLink, openLink, stateOfLink, stopLink } from "../../portals/links.ts";
import { fromApiTime, toIso } from "../../times.ts";
import { addCollection, workspaceTable, type WorkspaceRow } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { placesOf, siteMaps } from "../map-places.ts";
import { rulesOf } from "./rules.ts";

const linkFields = {
  name: "",
  /** One of `SHOWN`. */
  audience: "emergency",
  /** What it shows beside the places that its audience always needs. */
  map_item_ids: [] as number[],
};
const mapLinks = workspaceTable(linkFields, () => [{ id: "1", eventId: "101", name: "Fire service" }]);
type MapLinkRow = WorkspaceRow & typeof linkFields;

/** The symbols of the places that each audience needs. */
const SHOWN: Record<string, string[]> = {
  emergency: ["entrance", "exit", "first_aid", "security", "power", "water"],
  accessibility: ["accessible", "entrance", "toilets", "first_aid"],
  supplier: ["entrance", "parking", "power", "water", "backstage"],
};
/** How much longer a renewed link works. */
const RENEWAL = 30 * DAY;

/**
 * The last link made for a row is the one in force. The row must have one, which `onCreate` sees
 * to for new rows.
 */
const linkOf = (world: World, { id }: Pick<MapLinkRow, "id">) =>
  links(world)
    .all(({ kind, subjectId }) => kind === "site-map" && subjectId === String(id))
    .at(-1)!;

export function addMapLinkRoutes(api: Api): void {
  const { app, world } = api;
  makeDemoLinks(world, { kind: "site-map", eventId: "101", subjectId: "1", person: "Fire service" });
  // Made after the demo links for the same row, so that `linkOf` picks this one, with its end 30
  // days after the start.
  makeLink(world, {
    kind: "site-map",
    eventId: "101",
    subjectId: "1",
    person: "Fire service",
    endsAt: new Date(+world.startedAt + RENEWAL),
  });

  const { addAction } = addCollection<MapLinkRow>(api, {
    path: "site-plan/links",
    kind: "site_map_link",
    only: ["list", "create"],
    table: mapLinks,
    fields: linkFields,
    check: ({ name, audience }) => ({
      name: !name.trim() && "Required",
      audience: !SHOWN[audience] && "Choose who it is for",
    }),
    onCreate({ id, eventId, name }, { sent }) {
      const endsAt = new Date(fromApiTime(String(sent.expires_at)));
      // Asking whether the end is later, and negating that, also refuses an unreadable date, since
      // it compares as false with everything.
      refuseFields({ expires_at: !(endsAt > world.now()) && "Choose a day to come" });
      makeLink(world, { kind: "site-map", eventId, subjectId: id, person: name, endsAt });
    },
    also(_, row) {
      const link = linkOf(world, row);
      return { state: stateOfLink(world, link), expires_at: link.endsAt && toIso(link.endsAt), view_count: link.views };
    },
    // Only whoever makes a link is told its address.
    one: (shown) => ({ data: { ...shown, path: `/${linkOf(world, shown as MapLinkRow).id}` } }),
  });
  addAction("renew", (row) => {
    const link = linkOf(world, row);
    // Renewing only moves the end, so it wouldn't bring a stopped link back.
    if (link.stoppedAt) throw new Refusal(409, "This link was stopped", { code: "link_stopped" });
    // Counts from the later of now and the present end: a link with 5 days left gets 35, one that
    // ended last week gets 30 from now.
    link.endsAt = new Date(Math.max(+world.now(), +(link.endsAt ?? 0)) + RENEWAL);
  });
  addAction("stop", (row) => stopLink(world, linkOf(world, row)));

  app.get("/api/links/site-map/:token", (c) => {
    const link = openLink(c, "site-map");
    const { name, audience, map_item_ids } = mapLinks(world).find(link.subjectId)!;
    const [map] = siteMaps(world).all(({ eventId }) => eventId === link.eventId);
    // Ids of places that a rule says to keep clear. They are shown to every audience, public or
    // not.
    const clear = rulesOf(world, link.eventId).flatMap(({ kind, params }) =>
      kind === "keep_clear" ? params.items : [],
    );
    // Notes are taken out here and so never reach the link's visitors. Ids become numbers to
    // compare with those in the rules and in `map_item_ids`.
    const items = placesOf(world, link.eventId).map(({ id, eventId: _, notes: __, ...place }) => ({
      ...place,
      id: Number(id),
      keep_clear: clear.includes(Number(id)),
      for_audience: !!SHOWN[audience]?.includes(place.icon ?? "") || map_item_ids.includes(Number(id)),
    }));
    const { organiser, event } = headerOfLink(world, link);
    const data = {
      organiser,
      event: { name: event?.name, venue_name: world.events.find(link.eventId)?.venue?.displayName },
      name,
      audience,
      plan: map?.plan ?? null,
      base_map: map?.base_map ?? null,
      // What the public sees helps everybody to find their way.
      items: items.filter(({ keep_clear, for_audience, is_public }) => keep_clear || for_audience || is_public),
      expires_at: link.endsAt && toIso(link.endsAt),
    };
    return c.json({ data });
  });
}
