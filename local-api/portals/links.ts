import type { Context } from "hono";
import type { LinkPage } from "../../src/kernel/link-pages.ts";
import { Refusal } from "../answers.ts";
import { newToken } from "../auth/one-time.ts";
import { DAY, MINUTE } from "../clock.ts";
import { announcedStartOf } from "../events/event-day.ts";
import { endOf, startOf } from "../events/event-rules.ts";
import { messagesOf } from "../outside/messages.ts";
import { table } from "../table.ts";
import { isCancelled, isDayUnknown } from "../tickets/inventory.ts";
import { whenChanged } from "../workspace/changes.ts";
import type { WorkspaceRow } from "../workspace/collection.ts";
import type { EventRow, UserRow, World } from "../world.ts";

/** A link that opens a page without an account. */
export interface LinkRow {
  /** The page's address without its first slash: "approver/<token>". */
  id: string;
  /** The first step of that address. */
  kind: LinkPage;
  token: string;
  eventId: string;
  /** The record that the link is about, such as a desk or a contract. */
  subjectId: string;
  /** Who was given it. */
  person: string;
  madeAt: Date;
  /** Null for a link that works until it is stopped. */
  endsAt: Date | null;
  stoppedAt: Date | null;
  openedAt: Date | null;
  /** How often it was opened. */
  views: number;
}

declare module "hono" {
  interface ContextVariableMap {
    /** The link that a request came through, in place of a signed-in user. */
    link?: LinkRow;
  }
}

export const links = table<LinkRow>();

type NewLink = Pick<LinkRow, "kind" | "eventId" | "subjectId" | "person"> &
  Partial<Pick<LinkRow, "token" | "endsAt" | "stoppedAt">>;

/** The page then opens at `/${link.id}`. */
export function makeLink(world: World, values: NewLink): LinkRow {
  const { kind, token = newToken() } = values;
  const fresh = { madeAt: world.now(), endsAt: null, stoppedAt: null, openedAt: null, views: 0 };
  return links(world).add({ ...fresh, ...values, token, id: `${kind}/${token}` });
}

export function stopLink(world: World, link: LinkRow): void {
  link.stoppedAt ??= world.now();
}

/**
 * A link belongs to the address that it was sent to: once that is corrected, it opens nothing, and the next email brings
 * another. One that the team has passed on itself goes on working.
 */
export function stopSentLinks(world: World, to: string, isTheirs: (link: LinkRow) => boolean): void {
  const messages = messagesOf(world).all((message) => message.to === to);
  for (const link of links(world).all(isTheirs))
    if (messages.some((message) => message.link?.path === `/${link.id}`)) stopLink(world, link);
}

/** Whose own page opens by a link of which kind. */
const OWN_PAGES: Record<string, string> = {
  organisation: "organisation",
  sales_vendor: "trader",
  volunteer: "volunteer",
};

type Reached = WorkspaceRow & { [field in "email" | "contact_email" | "primary_contact_email"]?: string | null };
const addressIn = (row?: Reached) => row?.email ?? row?.contact_email ?? row?.primary_contact_email;

/** The address that the team has just corrected. Whoever corrects it on their own page goes on there. */
export function formerAddress({ before, after }: { before?: Reached; after?: Reached }, user?: UserRow) {
  const was = addressIn(before);
  return user && after && was?.toLowerCase() !== addressIn(after)?.toLowerCase() ? was : undefined;
}

for (const kind of ["crew", "pass", "talent_booking", "volunteer", "sales_vendor", "organisation"])
  whenChanged<Reached>(kind, (world, { before, after }, user) => {
    const was = formerAddress({ before, after }, user);
    if (!was || !after) return;
    const ownPages = [`${OWN_PAGES[kind]} ${after.id}`, `my-shifts ${kind}:${after.id}`];
    stopSentLinks(world, was, (link) => ownPages.includes(`${link.kind} ${link.subjectId}`));
  });

/** When a link ends that is wanted until so many days after the event, or from now on once that is over. */
export function endAfterEvent(world: World, eventId: string, days: number): Date {
  const event = world.events.find(eventId)!;
  return new Date(Math.max(endOf(event) || startOf(event) || 0, +world.now()) + days * DAY);
}

/** Those that end some time after the event go on working when it moves to a later day. */
export function moveLinkEnds(world: World, event: EventRow, before: EventRow): void {
  const [oldEnd, by] = [endOf(before), endOf(event) - endOf(before)];
  if (by > 0)
    for (const link of links(world).all(({ eventId }) => eventId === event.id))
      if (link.endsAt && +link.endsAt >= oldEnd) link.endsAt = new Date(+link.endsAt + by);
}

/** For trying a page out: the tokens `demo`, `ended` and `stopped`, with an ending such as "-kiosk" if one is given. */
export function makeDemoLinks(world: World, values: Omit<NewLink, "token">, ending = ""): void {
  const yesterday = new Date(world.startedAt.getTime() - DAY);
  const states = { demo: {}, ended: { endsAt: yesterday }, stopped: { stoppedAt: yesterday } };
  for (const [state, more] of Object.entries(states))
    if (!links(world).find(`${values.kind}/${state}${ending}`))
      makeLink(world, { ...values, ...more, token: state + ending });
}

/** Pages by which people prepare for a show, and which close once it is called off. */
const FOR_THE_SHOW = ["trade-application", "advance", "pack", "day-sheet"];

export function stateOfLink(
  world: World,
  { kind, eventId, endsAt, stoppedAt }: LinkRow,
): "active" | "expired" | "stopped" {
  const event = world.events.find(eventId)!;
  // Nobody comes on the old day of one that has no new day yet.
  const isOff = kind === "day-sheet" && isDayUnknown(event);
  if (stoppedAt || isOff || (FOR_THE_SHOW.includes(kind) && isCancelled(event))) return "stopped";
  return endsAt && endsAt <= world.now() ? "expired" : "active";
}

/** The pages have no other field that could say that nobody is to come. */
export const nameOnPages = (event: EventRow): string =>
  isCancelled(event) ? `${event.displayName} (cancelled)` : event.displayName;

/** Whom and what a page names, also when its link is closed. */
export function headerOfEvent(world: World, eventId: string) {
  const event = world.events.find(eventId);
  const brand = world.brands.find(event?.ownerId);
  return {
    organiser: brand ? { name: brand.displayName, logo_url: brand.imageURL } : null,
    event: event
      ? { name: nameOnPages(event), starts_at: announcedStartOf(event), country: event.venue?.country ?? null }
      : null,
  };
}

export const headerOfLink = (world: World, { eventId }: LinkRow) => headerOfEvent(world, eventId);

/** The event's day and place beside what every link's page names. */
export function headerWithPlace(world: World, link: LinkRow) {
  const event = world.events.find(link.eventId);
  return {
    ...headerOfLink(world, link),
    event: {
      name: event ? nameOnPages(event) : "",
      date: (event && announcedStartOf(event)?.slice(0, 10)) ?? null,
      venue_name: event?.venue?.displayName ?? null,
      country: event?.venue?.country ?? null,
    },
  };
}

const SAY_STOPPED: LinkPage[] = ["review", "pack"];
/** They don't tell a link that has ended from one that was stopped. */
const SAY_UNAVAILABLE: LinkPage[] = ["day-sheet", "driver-day", "rooming-list"];

/**
 * The link of the path's `:token`, if it works; else the request is refused, as the pages of this kind expect.
 * `headerOf` gives what a closed link still tells.
 */
export function openLink(c: Context, kind: LinkPage, headerOf: typeof headerOfLink = headerOfLink): LinkRow {
  const { world } = c.var;
  const link = links(world).find(`${kind}/${c.req.param("token")}`);
  if (!link) throw new Refusal(404, "No link has this address");
  const state = stateOfLink(world, link);
  if (state !== "active") {
    const known = state === "stopped" && !SAY_STOPPED.includes(kind) ? "revoked" : state;
    const code = `link_${SAY_UNAVAILABLE.includes(kind) ? "unavailable" : known}`;
    const message = state === "expired" ? "This link has ended" : "This link was stopped";
    throw new Refusal(410, message, { code, data: headerOf(world, link) });
  }
  // A page that stays open reads its link again and again.
  const now = world.now();
  if (now.getTime() - (link.openedAt?.getTime() ?? 0) > 5 * MINUTE) link.views += 1;
  link.openedAt = now;
  c.set("link", link);
  return link;
}
