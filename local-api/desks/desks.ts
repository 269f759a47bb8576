import type { Context } from "hono";
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { stages } from "../artists/stages.ts";
import { nameOf } from "../names.ts";
import { zones } from "../people/passes.ts";
import { headerOfLink, makeDemoLinks, openLink, type LinkRow } from "../portals/links.ts";
import { eventFor, userFor } from "../rights.ts";
import { toIso } from "../times.ts";
import { noNumber, noText, workspaceTable } from "../workspace/collection.ts";
import type { EventRow, UserRow, World } from "../world.ts";

export const deskLinkFields = {
  desk_kind: "hand_out",
  /** Who uses it, or where; what is done through the link is recorded under it. */
  name: "",
  /** May go past a refusal with a reason. */
  can_override: false,
  /** A staff gate's; null for the site's entrance. */
  zone_id: noNumber,
  service_point: noText,
  /** A backstage screen's or calendar's; null for every stage. */
  stage_id: noNumber,
  session_id: noNumber,
};

/** The desks that are worked by a link; the link's subject is the desk's id. */
export const deskLinks = workspaceTable(deskLinkFields, () => [
  { id: "1", eventId: "101", desk_kind: "hand_out", name: "Stage door", can_override: true },
  { id: "2", eventId: "101", desk_kind: "meal_point", name: "Quay Room kitchen", service_point: "Quay Room" },
  { id: "3", eventId: "101", desk_kind: "staff_gate", name: "Backstage door", zone_id: 1011 },
  { id: "4", eventId: "101", desk_kind: "registration", name: "Front desk" },
  { id: "11", eventId: "108", desk_kind: "lead_scanner", name: "Hugh Dale" },
  { id: "12", eventId: "108", desk_kind: "lead_scanner", name: "Marta Lis" },
  { id: "13", eventId: "101", desk_kind: "lead_scanner", name: "Rolf Aune" },
  { id: "6", eventId: "101", desk_kind: "kiosk", name: "Foyer" },
  { id: "7", eventId: "101", desk_kind: "calendar_feed", name: "Lighting crew", stage_id: 1 },
  { id: "8", eventId: "101", desk_kind: "backstage_screen", name: "Behind the stages" },
  { id: "5", eventId: "101", desk_kind: "kitchen", name: "Head chef", service_point: "Quay Room" },
]);

/** Where something is done, and by whom. */
export interface Desk {
  event: EventRow;
  /** A user, or whoever has the link. */
  who: { id: string; name: string; user?: UserRow };
  canOverride: boolean;
  /** The gate that a link is for; null for the site's entrance. */
  zoneId: number | null;
  /** The only stage that a link shows; null for every one. */
  stageId?: number | null;
  /** The only session whose door a link opens. */
  sessionId?: number | null;
}

const deskOf = (world: World, { subjectId }: LinkRow) => deskLinks(world).find(subjectId)!;

/** A closed desk still tells what it was. */
const headerOfDesk = (world: World, link: LinkRow) => ({
  ...headerOfLink(world, link),
  desk: { kind: deskOf(world, link).desk_kind },
});

/**
 * A route of the desks, below both of their doors: "event/:eventId/desk" for those who run the event, and
 * "links/desk/:token" for the links of these kinds.
 */
export function addDeskRoute(
  { app, world }: Api,
  [method, path]: ["GET" | "POST", string],
  kinds: string[],
  answer: (desk: Desk, c: Context) => unknown,
): void {
  app.on(method, `/api/event/:eventId/desk/${path}`, async (c: Context) => {
    const event = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const who = { id: user.id, name: nameOf(user), user };
    return c.json({ data: await answer({ event, who, canOverride: true, zoneId: null }, c) });
  });
  app.on(method, `/api/links/desk/:token/${path}`, async (c: Context) => {
    const link = openLink(c, "desk", headerOfDesk);
    const desk = deskOf(world, link);
    const { desk_kind, name, can_override: canOverride, zone_id: zoneId } = desk;
    const { stage_id: stageId, session_id: sessionId } = desk;
    if (!kinds.includes(desk_kind)) throw new Refusal(403, "This link is for another desk", { code: "not_this_desk" });
    const event = world.events.find(link.eventId)!;
    const who = { id: link.id, name };
    return c.json({ data: await answer({ event, who, canOverride, zoneId, stageId, sessionId }, c) });
  });
}

export function addDeskLinks({ app, world }: Api): void {
  for (const { id, eventId, desk_kind, name } of deskLinks(world).all()) {
    const ending = `-${desk_kind.replace("_", "-")}`;
    for (const each of id === "1" ? ["", ending] : [ending])
      makeDemoLinks(world, { kind: "desk", eventId, subjectId: id, person: name }, each);
  }
  // The festival's scanner has the usual one, and its visitors have gone home.
  makeDemoLinks(world, { kind: "desk", eventId: "101", subjectId: "13", person: "Rolf Aune" }, "-booth");

  app.get("/api/links/desk/:token", (c) => {
    const link = openLink(c, "desk", headerOfDesk);
    const { desk_kind, name, can_override, service_point, session_id, zone_id, stage_id } = deskOf(world, link);
    const { organiser } = headerOfLink(world, link);
    const { displayName, timezone } = world.events.find(link.eventId)!;
    const expires_at = link.endsAt && toIso(link.endsAt);
    return c.json({
      data: {
        organiser,
        event: { name: displayName, timezone },
        desk: {
          kind: desk_kind,
          name,
          can_override,
          service_point,
          zone: zone_id && { id: zone_id, name: zones(world).find(zone_id)?.name },
          stage: stage_id && { id: stage_id, name: stages(world).find(stage_id)?.name },
          session: session_id && { id: session_id },
          expires_at,
        },
      },
    });
  });
}
