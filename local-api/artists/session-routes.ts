/*
 * Runs an event's talks and workshops: staff edit them and give or take back places, a door scans
 * tickets, and an outside page lets a ticket pick a place. Change handlers, registered on import,
 * carry names, titles and times over between stages, programme items, sessions and door links. The
 * routes that addSessionRoutes hangs on the API leave the rules for picking and admitting to
 * sessions.ts, and add rights, emails and the programme's side. Where places are lost, the emails
 * go out first, because holders are found through picks that still stand.
 */
import type { Context } from "hono";
import { html } from "hono/html";
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { addDeskRoute, deskLinkFields, deskLinks } from "../desks/desks.ts";
import { clockAt, endOf } from "../events/event-rules.ts";
import { nameOf } from "../names.ts";
import { addOutsidePage, outsidePage, readForm } from "../outside/frame.ts";
import { paged, pageOf, searchIn } from "../paging.ts";
import { links, makeLink, stopLink } from "../portals/links.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, may } from "../rights.ts";
import { isGood } from "../sales/figures.ts";
import { findItem, salesOf } from "../sales/ledger.ts";
import { ticketTypes } from "../tickets/inventory.ts";
import { fromApiTime, toApiTime, whenAndWhere } from "../times.ts";
import { whenChanged } from "../workspace/changes.ts";
import { addCollection, amend, enter, type WorkspaceRow } from "../workspace/collection.ts";
import { sendEventEmail } from "../workspace/email-look.ts";
import type { World } from "../world.ts";
import { askGuards, movesWithEvent, placeOf, programmingItems, type ProgrammingItemRow } from "./programme.ts";
import { stages, type stageFields } from "./stages.ts";
import {
  admit,
  giveBack,
  picksOf,
  pickSession,
  sessionFields,
  sessionPicks,
  sessions,
  type SessionRow,
} from "./sessions.ts";

// Session times are moments, unlike the programme's, so both go through movedMoment and the second
// argument stays unused.
movesWithEvent("session", sessions, ({ starts_at, ends_at }, _, movedMoment) => ({
  starts_at: movedMoment(starts_at),
  ends_at: movedMoment(ends_at),
}));

/** A room with a new name is still the same one, and one that is gone holds no session. */
whenChanged<WorkspaceRow & typeof stageFields>("stage", (world, { before, after }, user) => {
  // A new stage has no `before` and is skipped. Sessions refer to a stage by its name, so they are
  // matched on the old one: "Balcony Bar" renamed "Loft" makes their room "Loft", and a removed
  // stage makes it null.
  if (!before || before.name === after?.name) return;
  for (const session of sessions(world).all(({ eventId, room }) => eventId === before.eventId && room === before.name))
    amend(world, "session", session, { room: after?.name ?? null }, user);
});

/** A talk that gets another name has it wherever it went by the old one. In the place of one called off, another is on. */
whenChanged<ProgrammingItemRow>("programming_item", (world, { before, after }, user) => {
  if (!before || !after) return;
  const speakers = before.participants.map(({ talent_booking_id }) => talent_booking_id);
  // Additions alone count: from speakers 3 and 5 to just 5 is no new speaker, from 5 to 5 and 8 is
  // one.
  const hasNewSpeaker = after.participants.some(({ talent_booking_id: id }) => !speakers.includes(id));
  // Returns before the renaming below, so a session made from the talk that was called off keeps
  // the old title.
  if (after.status === "cancelled" && (before.title !== after.title || hasNewSpeaker))
    return amend(world, "programming_item", after, { status: "confirmed" }, user);
  // An emptied title isn't passed on, as a session can't be saved without one.
  if (!after.title || before.title === after.title) return;
  const own = sessions(world).all((each) => each.programming_item_id === Number(after.id));
  // A session whose title was changed on its own no longer equals the old one and keeps what it
  // has.
  for (const session of own)
    if (session.title === before.title) amend(world, "session", session, { title: after.title }, user);
});
// The same renaming in the other direction. When the new title came from the programme, the item
// no longer has the old one, so nothing is written back.
whenChanged<SessionRow>("session", (world, { before, after }, user) => {
  const item = programmingItems(world).find(after?.programming_item_id ?? undefined);
  if (item && before && after && before.title !== after.title && item.title === before.title)
    amend(world, "programming_item", item, { title: after.title }, user);
});

/**
 * The status decides what may be done next. Finished and cancelled have no entry, which actionsFor
 * turns into an empty list unless a finished session may be reopened.
 */
const ACTIONS: Record<string, string[]> = { draft: ["open", "edit", "cancel"], open: ["edit", "finish", "cancel"] };

/** Whether the programme now has another time or room for it. */
function isMoved(world: World, { eventId, starts_at, ends_at, room, programming_item_id }: SessionRow): boolean {
  const item = programmingItems(world).find(programming_item_id ?? undefined);
  const event = world.events.find(eventId);
  if (!item || !event) return false;
  const place = placeOf(world, item);
  // The programme keeps clock times at the venue and the session keeps moments, so the moment is
  // converted before comparing. A time that either side lacks doesn't count as moved.
  const isOff = (own: string | null, planned: string | null | undefined) =>
    !!own && !!planned && clockAt(event, new Date(fromApiTime(own))) !== planned;
  // A session without a room does count as moved once the programme has a place for it, unlike one
  // without a time.
  return (!!place && place !== room) || isOff(starts_at, item.start_at) || isOff(ends_at, item.end_at);
}

/** What changes in the programme when a session that was made from it gets another time or room. */
function moveOfItem(world: World, before: SessionRow | undefined, after: SessionRow | undefined) {
  const item = programmingItems(world).find(after?.programming_item_id ?? undefined);
  // Other edits, such as a new title or capacity, leave these three equal and so don't touch the
  // programme's times or place.
  const isSame = (["starts_at", "ends_at", "room"] as const).every((name) => before?.[name] === after?.[name]);
  if (!item || !before || !after || isSame) return undefined;
  const { eventId, starts_at, ends_at, room } = after;
  const atVenue = (moment: string) => clockAt(world.events.find(eventId)!, new Date(fromApiTime(moment)));
  const [stage] = stages(world).all((each) => each.eventId === eventId && each.name === room);
  // What the session lacks is left out, not cleared: without a start the item keeps both its
  // times, and without a room its venue. With a start but no end, end_at becomes null. A room
  // named like one of the event's stages is stored as venue_id, any other as venue_label, and the
  // other of the two is emptied.
  const values = {
    ...(starts_at && { start_at: atVenue(starts_at), end_at: ends_at && atVenue(ends_at) }),
    ...(room && { venue_id: stage ? Number(stage.id) : null, venue_label: stage ? null : room }),
  };
  return { item, values };
}

/** The talk that it was made from is on while it is, and stays called off without it. */
function planAs(world: World, status: "confirmed" | "cancelled", { programming_item_id }: SessionRow): void {
  // Just the status is written. Title and speakers stay equal, so the programme's change handler
  // above doesn't turn a cancelled item back to confirmed.
  const item = programmingItems(world).find(programming_item_id ?? undefined);
  if (item && item.status !== status) amend(world, "programming_item", item, { status });
}

/**
 * Takes two steps, since a link knows its desk and the desk knows its session.
 */
const doorLinksOf = (world: World, session: SessionRow) =>
  deskLinks(world)
    .all(({ session_id }) => session_id === Number(session.id))
    .flatMap((desk) => links(world).all(({ kind, subjectId }) => kind === "desk" && subjectId === desk.id));

/** With the event while the session has no time. */
const sessionEndOf = (world: World, { eventId, starts_at, ends_at }: SessionRow): number =>
  fromApiTime(ends_at ?? starts_at ?? "") || endOf(world.events.find(eventId)!) || 0;

/** A door's link ends a day after its session does. */
const doorEndOf = (world: World, session: SessionRow): Date =>
  new Date(Math.max(sessionEndOf(world, session), +world.now()) + DAY);

/** Also where the session moves with its day, or the whole event. */
whenChanged<SessionRow>("session", (world, { after }) => {
  if (after) for (const link of doorLinksOf(world, after)) link.endsAt = doorEndOf(world, after);
});

/** What was finished too early can be opened again. */
const actionsFor = (world: World, session: SessionRow): string[] =>
  session.status === "finished" && sessionEndOf(world, session) > +world.now()
    ? ["open"]
    : (ACTIONS[session.status] ?? []);

/** Whoever has picked it gets an email. */
function tellHolders(world: World, session: SessionRow, news: string, picks = picksOf(world, session)): void {
  // Judged by the row that is passed in, so a draft or finished session sends nothing, and a
  // cancellation has to send its emails while the row is still open.
  if (session.status !== "open") return;
  // The set below sends one email to somebody who holds several tickets under the same address; a
  // ticket without an address is passed over.
  const holders = picks.map(({ ticket_id }) => findItem(world, ticket_id)?.holder.email);
  for (const to of new Set(holders))
    if (to) sendEventEmail(world, session.eventId, { to, subject: session.title, text: `${session.title} ${news}` });
}

function whenAndWhereOf(world: World, { eventId, starts_at, room }: SessionRow): string {
  const event = world.events.find(eventId)!;
  return whenAndWhere(starts_at && clockAt(event, new Date(fromApiTime(starts_at))), room ?? undefined);
}

export function addSessionRoutes(api: Api): void {
  const { app, world } = api;
  // The status stays out of the editable fields: onCreate sets "draft", and after that the actions
  // at the bottom of the collection change it.
  const { status, ...fields } = sessionFields;
  function callOff(session: SessionRow): void {
    // Has to come before giveBack: picksOf leaves out cancelled picks, so afterwards nobody would
    // be found to tell.
    tellHolders(world, session, "is called off.");
    giveBack(world, picksOf(world, session));
  }

  const resource = addCollection(api, {
    path: "sessions",
    kind: "session",
    table: sessions,
    fields,
    refersTo: { programming_item: ["programming_item_id"] },
    also(_, row, user) {
      // Counts standing places of good tickets, so a ticket that stops being valid frees its place
      // without its pick being changed.
      const picks = picksOf(world, row);
      const mayEdit = may(world, user, "event.edit", row.eventId);
      return {
        room: row.room && { name: row.room },
        picked_count: picks.length,
        attended_count: picks.filter(({ attended_at }) => attended_at).length,
        allowed_actions: mayEdit ? actionsFor(world, row) : [],
        agenda_time_moved: isMoved(world, row),
        editable: mayEdit,
      };
    },
    check(row, { before }) {
      // The guards are asked about the programme item as it would become, before the session is
      // written, because onWritten will carry the same move over.
      const move = moveOfItem(world, before, row);
      if (move) askGuards(world, { before: move.item, after: { ...move.item, ...move.values } });
      // Without a start, an end is compared with an empty text and passes. Capacity may equal the
      // places taken: with 12 picked, 12 passes and 11 doesn't, while null sets no limit.
      return {
        title: !row.title.trim() && "Required",
        ends_at: !!row.ends_at && row.ends_at <= (row.starts_at ?? "") && "Must be after the start",
        capacity:
          row.capacity !== null && row.capacity < picksOf(world, row).length && "More people have picked it already",
      };
    },
    onCreate: () => ({ status }),
    onRemove: callOff,
    onWritten({ before, after }, { user }) {
      // Speakers and the public read the programme.
      const move = moveOfItem(world, before, after);
      // Undefined for a new session, which therefore takes nothing over to the item but the status
      // "confirmed" on the next line.
      if (move) amend(world, "programming_item", move.item, move.values, user);
      if (!before && after) planAs(world, "confirmed", after);
      const now = after && whenAndWhereOf(world, after);
      // Compares the text that holders would read. It holds start and room but not the end, so a
      // session that merely ends later sends no email.
      if (before && now && whenAndWhereOf(world, before) !== now) tellHolders(world, after, `has moved: ${now}`);
    },
  });

  function move(name: string, next: string, carryOut?: (row: SessionRow) => void) {
    resource.addAction(name, (row) => {
      // Checked against the same list that allowed_actions shows, so a button left on an outdated
      // screen is refused with 409.
      if (!actionsFor(world, row).includes(name))
        throw new Refusal(409, "The session has moved on already", { code: "not_possible" });
      // Runs before the new status is returned, so carryOut still sees the old one; the
      // cancellation emails depend on that.
      carryOut?.(row);
      return { status: next };
    });
  }
  move("open", "open");
  move("finish", "finished");
  move("cancel", "cancelled", (row) => {
    doorLinksOf(world, row).forEach((link) => stopLink(world, link));
    callOff(row);
    planAs(world, "cancelled", row);
  });

  function sessionAt(eventId: string, id: string | number | undefined): SessionRow {
    // The session must belong to the event in the path, for which the caller's right was checked.
    // One of another event gets the same 404 as one that is gone.
    const session = sessions(world).find(id);
    if (session?.eventId !== eventId) throw new Refusal(404, "This session doesn't exist any more");
    return session;
  }

  // The ticket holders, each with their places.
  app.get("/api/event/:eventId/session-holders", (c) => {
    const event = eventFor(c, "event.edit");
    const tickets = salesOf(world, event.id).orders.flatMap((order) => order.tickets.filter(isGood));
    const found = searchIn(tickets, c.req.query(), ({ id, holder }) => [id, nameOf(holder), holder.email]);
    const page = pageOf(found, c.req.query(), 20);
    // Picks are gathered for the rows of this page alone. They are read straight from the table,
    // so cancelled ones are listed too with their status; those of a removed session are dropped,
    // as they have no title to show.
    const rows = page.rows.map(({ id, holder, typeId }) => ({
      id,
      name: nameOf(holder),
      email: holder.email,
      ticket_type_name: ticketTypes(world).find(typeId)?.displayName ?? "",
      picks: sessionPicks(world)
        .all(({ ticket_id, session_id }) => ticket_id === id && !!sessions(world).find(session_id))
        .map((pick) => ({ ...pick, title: sessions(world).find(pick.session_id)!.title })),
    }));
    return c.json(paged.meta({ ...page, rows }));
  });
  app.post("/api/event/:eventId/sessions/:id/picks", async (c) => {
    const session = sessionAt(eventFor(c, "event.edit").id, c.req.param("id"));
    const sent = await readAttributes<{ ticket_id: string }>(c);
    function add() {
      const pick = pickSession(world, session, sent.ticket_id);
      // Whoever is moved between two groups also hears that they have lost a place.
      const news = `has a place for your ticket ${pick.ticket_id}. ${whenAndWhereOf(world, session)}`;
      // Names the one pick, since the default would write to everybody with a place. A refused
      // pick throws before this and sends nothing.
      tellHolders(world, session, news, [pick]);
      return pick;
    }
    return c.json({ data: oncePerRequestKey(c, world, add, sent) }, 201);
  });
  app.delete("/api/event/:eventId/sessions/:id/picks/:pick", (c) => {
    const session = sessionAt(eventFor(c, "event.edit").id, c.req.param("id"));
    // An unknown pick or one already given back leaves this empty: no email, no change, and still
    // a 204.
    const picks = picksOf(world, session).filter(({ id }) => id === c.req.param("pick"));
    // Somebody may hold places for several people.
    tellHolders(world, session, `no longer has a place for your ticket ${picks[0]?.ticket_id}.`, picks);
    giveBack(world, picks);
    return c.body(null, 204);
  });

  addDeskRoute(api, ["POST", "sessions/:id/scan"], ["session_door"], async ({ event, who, sessionId }, c) => {
    const session = sessionAt(event.id, c.req.param("id"));
    // A desk that is tied to one session may scan for that one; without a sessionId this check
    // doesn't apply.
    if (sessionId && sessionId !== Number(session.id))
      throw new Refusal(403, "This link is for another desk", { code: "not_this_desk" });
    const { code = "", ...sent } = await readAttributes<{ code?: string; request_key?: string }>(c);
    // The scan is handed over as a function, as running it twice for one request would answer
    // "already_in" for somebody just let in.
    return oncePerRequestKey(c, world, () => scan(session, code, who.name), { code, ...sent });
  });
  function scan(session: SessionRow, code: string, staff: string) {
    const refusal = admit(world, session, code, staff) ?? null;
    // Read after admit, so the person let in by this scan is in both counts.
    const picks = picksOf(world, session);
    // A code of another event is "not_found" as well, though findItem alone would find its holder;
    // leaving the name empty keeps it from this door.
    const holder = refusal === "not_found" ? undefined : findItem(world, code.trim())?.holder;
    return {
      refusal,
      person_name: holder ? nameOf(holder) : "",
      picked_count: picks.length,
      attended_count: picks.filter(({ attended_at }) => attended_at).length,
    };
  }

  app.post("/api/event/:eventId/sessions/:id/door-link", async (c) => {
    const event = eventFor(c, "event.edit");
    const session = sessionAt(event.id, c.req.param("id"));
    const { name = "" } = await readAttributes<{ name?: string }>(c);
    function make() {
      const values = { ...deskLinkFields, desk_kind: "session_door", name: name.trim() || session.title };
      const desk = enter(world, "desk_link", deskLinks, {
        ...values,
        session_id: Number(session.id),
        eventId: event.id,
      });
      // Counts from now if the session is over: one that ended last week still gets a link for a
      // day.
      const endsAt = doorEndOf(world, session);
      const link = makeLink(world, { kind: "desk", eventId: event.id, subjectId: desk.id, person: desk.name, endsAt });
      const url = new URL(`/${link.id}`, c.req.header("Origin") ?? c.req.url).href;
      return { url, link: { name: desk.name, desk_kind: desk.desk_kind, expires_at: toApiTime(endsAt) } };
    }
    return c.json({ data: oncePerRequestKey(c, world, make, { name }) }, 201);
  });

  const about = "Pick a place in a session, as ticket holders do.";
  addOutsidePage(api, { name: "sessions", title: "Sessions", about }, () =>
    sessions(world)
      .all(({ status }) => status === "open")
      .map(({ id, title }) => html`<p class="card"><a href="/_outside/sessions/${id}">${title}</a></p>`),
  );
  app.on(["GET", "POST"], "/_outside/sessions/:id", async (c: Context) => {
    const session = sessions(world).find(c.req.param("id"));
    if (!session) return c.redirect("/_outside/sessions");
    // A GET has no code, so it just shows the page.
    const { code } = c.req.method === "POST" ? await readForm(c) : {};
    let outcome = code && "You have a place.";
    try {
      if (code) pickSession(world, session, code);
    } catch (refusal) {
      // A refusal, such as a full session, becomes the message on the page; other failures go on
      // up.
      if (!(refusal instanceof Refusal)) throw refusal;
      outcome = refusal.message;
    }
    // Read after the attempt, so a place just taken is counted and its ticket is gone from the
    // buttons.
    const picked = new Set(picksOf(world, session).map(({ ticket_id }) => ticket_id));
    const tickets = salesOf(world, session.eventId).orders.flatMap((order) => order.tickets.filter(isGood));
    const others = tickets.filter(({ id }) => !picked.has(id)).slice(0, 8);
    const form = html`<form method="post">
      ${others.map(({ id, holder }) => html`<p><button class="quiet" name="code" value="${id}">${nameOf(holder)}, ${id}</button></p>`)}
    </form>`;
    const places = html`<p class="card">${picked.size} of ${session.capacity ?? "any number of"} places taken</p>`;
    return c.html(
      outsidePage(session.title, [outcome && html`<p role="status" class="card">${outcome}</p>`, places, form]),
    );
  });
}
