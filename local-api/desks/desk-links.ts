// The organiser's side of the desks that are worked by a link.
import type { Context } from "hono";
import { readAttributes, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { endAfterEvent, links, makeLink, stateOfLink, stopLink } from "../portals/links.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, userFor } from "../rights.ts";
import { fromApiTime, toIso } from "../times.ts";
import { addCollection, amend, enter, type WorkspaceRow } from "../workspace/collection.ts";
import type { UserRow, World } from "../world.ts";
import { deskLinkFields, deskLinks } from "./desks.ts";

type DeskLinkRow = WorkspaceRow & typeof deskLinkFields;

/**
 * Includes links that have stopped or run out, which is why linkOf has to look at their state.
 */
const linksOf = (world: World, { id }: DeskLinkRow) =>
  links(world).all(({ kind, subjectId }) => kind === "desk" && subjectId === id);
/** The one that works, else the last that did. */
const linkOf = (world: World, desk: DeskLinkRow) =>
  linksOf(world, desk).find((link) => stateOfLink(world, link) === "active") ?? linksOf(world, desk).at(-1);

/**
 * Text that yields no time gives undefined. A new desk then gets the usual end, and a change
 * leaves the link's end alone.
 */
const endSent = (sent: Record<string, unknown>) => {
  const endsAt = fromApiTime(String(sent.expires_at ?? ""));
  return Number.isNaN(endsAt) ? undefined : new Date(endsAt);
};

/** A desk is worked until the day after the event. */
const usualEnd = (world: World, eventId: string) => endAfterEvent(world, eventId, 1);

/** Only this answer tells the link's address. */
export function madeFor(c: Context, desk: DeskLinkRow, endsAt = usualEnd(c.var.world, desk.eventId)) {
  const { id, eventId, name, desk_kind } = desk;
  const link = makeLink(c.var.world, { kind: "desk", eventId, subjectId: id, person: name, endsAt });
  // The address is built on the Origin header where there is one, as the page may be served from
  // another host than the API; otherwise on the request's own address.
  const url = new URL(`/${link.id}`, c.req.header("Origin") ?? c.req.url).href;
  return { url, link: { id: Number(id), name, desk_kind, expires_at: toIso(endsAt) } };
}

/** The old address stops working. */
export function renewed(c: Context, desk: DeskLinkRow, user?: UserRow) {
  const { world } = c.var;
  // Must be read before the links are stopped: linkOf prefers the active one, and afterwards it
  // could only fall back on the last.
  const before = linkOf(world, desk);
  for (const link of linksOf(world, desk)) stopLink(world, link);
  // An end that is still ahead carries over to the new link. One that has passed, or none at all,
  // becomes undefined, so that madeFor's default applies.
  const isToCome = before?.endsAt && before.endsAt > world.now();
  const made = madeFor(c, desk, isToCome ? before.endsAt! : undefined);
  amend(world, "desk_link", desk, {}, user);
  return made;
}

export function stopDesk(world: World, desk: DeskLinkRow): void {
  for (const link of linksOf(world, desk)) stopLink(world, link);
}

/**
 * A desk that has no link counts as stopped.
 */
export const stateOfDesk = (world: World, desk: DeskLinkRow): string => {
  const link = linkOf(world, desk);
  return link ? stateOfLink(world, link) : "stopped";
};

export function addDeskLinkRoutes(api: Api): void {
  const { app, world } = api;
  // Creating isn't among the collection's actions; it has its own route below, because a new desk
  // needs a link made along with it.
  const { addAction, rowFor } = addCollection<DeskLinkRow>(api, {
    path: "desk-links",
    kind: "desk_link",
    table: deskLinks,
    only: ["list", "read", "change"],
    fields: { name: "", can_override: false, service_point: deskLinkFields.service_point },
    readers: "event.edit",
    // These come from the link, not from the desk's own row. Without a link both times are null.
    also(_, desk) {
      const link = linkOf(world, desk);
      return {
        state: stateOfDesk(world, desk),
        expires_at: link?.endsAt ? toIso(link.endsAt) : null,
        last_used_at: link?.openedAt ? toIso(link.openedAt) : null,
      };
    },
    check: ({ name }) => ({ name: !name.trim() && "Required" }),
    // The end is kept on the link, so it is read from what was sent and written there.
    onChange(desk, { sent }) {
      const [link, endsAt] = [linkOf(world, desk), endSent(sent)];
      if (link && endsAt) link.endsAt = endsAt;
    },
  });

  app.post("/api/event/:eventId/desk-links", async (c) => {
    const event = eventFor(c, "event.edit");
    const by = userFor(c, "signedIn");
    const sent = await readAttributes<Partial<typeof deskLinkFields> & { expires_at?: string }>(c);
    // The usual end has to pass the same check as a given one, so once it is over, a desk can be
    // made only with a later time.
    const endsAt = endSent(sent) ?? usualEnd(world, event.id);
    refuseFields({
      name: !sent.name?.trim() && "Required",
      expires_at: endsAt <= world.now() && "Choose a time in the future",
      session_id: sent.desk_kind === "session_door" && !sent.session_id && "Required",
    });
    function make() {
      // Takes only the names in deskLinkFields from the body and ignores the rest. Undefined
      // values are dropped, because spreading them would overwrite the defaults; eventId is set
      // last, from the path's event.
      const given = Object.keys(deskLinkFields).map((name) => [name, sent[name as keyof typeof deskLinkFields]]);
      const values = Object.fromEntries(given.filter(([, value]) => value !== undefined));
      return madeFor(
        c,
        enter(world, "desk_link", deskLinks, { ...deskLinkFields, ...values, eventId: event.id }, by),
        endsAt,
      );
    }
    return c.json({ data: oncePerRequestKey(c, world, make, sent) }, 201);
  });

  app.post("/api/event/:eventId/desk-links/:id/renew", async (c) => {
    const desk = await rowFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    return c.json({ data: oncePerRequestKey(c, world, () => renewed(c, desk, user)) });
  });

  // Stops the links but keeps the desk, so renewing can give it a new one.
  addAction("revoke", (desk) => stopDesk(world, desk));
}
