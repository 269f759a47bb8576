/*
 * Builds day sheets for teams and acts, and shares them by links that open without the workspace.
 * A shared sheet is a row that holds only the scope, the day and whether contacts show; its link,
 * found by the row's id as subject, holds the expiry, the views and whether it still works. The
 * sheet itself is built at each opening, so a link shows the plan as it is then. Sharing by hand
 * and mailing to team leads use the same helper, and mailed links are stopped when their reader
 * leaves or changes address.
 */
import { differenceInCalendarDays } from "date-fns";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { artists } from "../../artists/artists.ts";
import { movesWithEvent, whenDayIsRedated } from "../../artists/programme.ts";
import { stages } from "../../artists/stages.ts";
import { DAY } from "../../clock.ts";
import { clockAt } from "../../events/event-rules.ts";
import {
  formerAddress,
  headerOfLink,
  links,
  makeDemoLinks,
  makeLink,
  openLink,
  stateOfLink,
  stopLink,
  stopSentLinks,
  type LinkRow,
} from "../../portals/links.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor } from "../../rights.ts";
import { seededDay } from "../../seed.ts";
import { table } from "../../table.ts";
import { toApiDay, toIso } from "../../times.ts";
import { whenChanged } from "../../workspace/changes.ts";
import { sendEventEmail } from "../../workspace/email-look.ts";
import { addTile } from "../../workspace/tiles.ts";
import type { EventRow, World } from "../../world.ts";
import { actsOf, programmeOn } from "../cues.ts";
import { departmentMembers } from "../departments.ts";
import { isAtWork, personOf, whenLeaving } from "../person.ts";
import { daySheetOf, departmentsOf, membersOf, type SheetScope } from "./day-sheet.ts";
import { actStayOf, teamStayOf } from "./whole-stay.ts";

/** What a link shows; the link names it as its subject. */
interface SharedSheetRow {
  id: string;
  eventId: string;
  scope_kind: SheetScope["kind"];
  /**
   * To be read with scope_kind: an act's id for "performer", a team's for "department".
   */
  scope_id: number;
  day_date: string;
  include_contacts: boolean;
}
/**
 * The row's id has to stay "1", as the demo link made below names it as its subject.
 */
const sharedSheets = table<SharedSheetRow>((world) => [
  {
    id: "1",
    eventId: "101",
    scope_kind: "performer",
    scope_id: 4,
    day_date: toApiDay(seededDay(world, "101")),
    include_contacts: true,
  },
]);

// The day is kept on the row and not in the link, so a link that was sent before the event moved
// opens the sheet of the new day.
movesWithEvent("day_sheet", sharedSheets, ({ day_date }, moved) => ({ day_date: moved(day_date) }));
whenDayIsRedated((world, event, from, day_date) => {
  for (const sheet of sharedSheets(world).all((row) => row.eventId === event && row.day_date === from))
    Object.assign(sheet, { day_date });
});

/**
 * A lead without an email address is left out, so a team that has only such leads ends up under
 * `skipped` when sheets are sent.
 */
const leadsOf = (world: World, departmentId: number) =>
  membersOf(world, departmentId).filter(({ is_lead, email }) => is_lead && email);

/** Those that were mailed to a team's lead end with the address, unless another lead reads there. */
function stopMailedSheets(world: World, eventId: string, address: string): void {
  // Any lead of any team on the event who is still at work keeps the address alive. Two leads who
  // share one address lose their links only when the second goes. personOf gives the address as it
  // is now, so after a change the former one fits only somebody else.
  const isStillRead = departmentMembers(world)
    .all((member) => member.eventId === eventId && member.is_lead && isAtWork(world, member))
    .some((member) => personOf(world, member)?.email === address);
  // Narrows the stop to this event's day sheets; other links mailed to the same address go on
  // working.
  const isMailed = (link: LinkRow) => link.kind === "day-sheet" && link.eventId === eventId;
  if (!isStillRead) stopSentLinks(world, address, isMailed);
}

whenLeaving((world, { eventId, email }) => {
  if (email) stopMailedSheets(world, eventId, email);
});
for (const kind of ["crew", "volunteer", "talent_booking", "pass"])
  whenChanged(kind, (world, change, user) => {
    // formerAddress gives nothing when there is no old address to stop, and only past that test is
    // change.after read.
    const was = formerAddress(change, user);
    if (was) stopMailedSheets(world, change.after!.eventId, was);
  });

// A team is done once it has a lead, with or without an email address. Of 5 teams with 3 led, 2
// need attention.
addTile("day_sheets", (world, eventId) => {
  const teams = departmentsOf(world, eventId);
  const done = teams.filter(({ id }) => membersOf(world, id).some(({ is_lead }) => is_lead)).length;
  return { total: teams.length, done, needsAttention: teams.length - done };
});

export function addDaySheetRoutes({ app, world }: Api): void {
  const base = "/api/event/:eventId/show-day";
  makeDemoLinks(world, {
    kind: "day-sheet",
    eventId: "101",
    subjectId: "1",
    person: "Mira Solberg",
    endsAt: new Date(+world.startedAt + 14 * DAY),
  });

  app.get(`${base}/day-sheets/options`, (c) => {
    const { id: eventId } = eventFor(c, "event.workspace");
    // Only acts with a cue in that day's programme are offered; teams and stages are listed
    // whatever the day.
    const called = new Set(programmeOn(world, eventId, c.req.query("day") ?? "").flatMap((cue) => actsOf(world, cue)));
    const ofEvent = (row: { eventId: string }) => row.eventId === eventId;
    return c.json({
      data: {
        departments: departmentsOf(world, eventId),
        performers: artists(world)
          .all((act) => ofEvent(act) && called.has(Number(act.id)))
          .map((act) => ({ id: Number(act.id), name: act.display_name })),
        stages: stages(world)
          .all(ofEvent)
          .map(({ id, name }) => ({ id: Number(id), name })),
      },
    });
  });

  app.get(`${base}/day-sheet`, (c) => {
    const event = eventFor(c, "event.workspace");
    const { kind, id, day = "" } = c.req.query();
    const scope = { kind: kind as SheetScope["kind"], id: Number(id), day };
    return c.json({ data: daySheetOf(world, event, scope, true) });
  });

  app.get(`${base}/whole-stay/:booking`, (c) => {
    eventFor(c, "event.workspace");
    return c.json({ data: teamStayOf(world, Number(c.req.param("booking"))) });
  });

  // Counts on each sheet having its link: share makes the two together, and the seeded row gets
  // its own above. A row made elsewhere without a link would break the list.
  const linkOf = ({ id }: SharedSheetRow) =>
    links(world).all(({ kind, subjectId }) => kind === "day-sheet" && subjectId === id)[0]!;

  // The event's id is taken out of the answer and put back only to find the link. Whether the
  // sheet is active comes from the link's state, so revoking changes nothing on the row.
  function show({ eventId: _, ...row }: SharedSheetRow) {
    const link = linkOf({ eventId: _, ...row });
    return {
      ...row,
      id: Number(row.id),
      is_active: stateOfLink(world, link) === "active",
      expires_at: link.endsAt && toIso(link.endsAt),
      view_count: link.views,
    };
  }

  // The row comes first, because the link needs its id as subject. The link's id already begins
  // with "day-sheet/", so a slash before it makes the path.
  function share(event: EventRow, sheet: Omit<SharedSheetRow, "id" | "eventId">, person: string, days: number) {
    const row = sharedSheets(world).create({ ...sheet, eventId: event.id });
    const endsAt = new Date(+world.now() + days * DAY);
    const link = makeLink(world, { kind: "day-sheet", eventId: event.id, subjectId: row.id, person, endsAt });
    return { row, path: `/${link.id}` };
  }

  app.get(`${base}/day-sheet-links`, (c) => {
    const { id } = eventFor(c, "event.workspace");
    const ofEvent = sharedSheets(world).all(({ eventId }) => eventId === id);
    return c.json({ data: ofEvent.toReversed().map(show) });
  });

  app.post(`${base}/day-sheet-links`, async (c) => {
    const event = eventFor(c, "event.edit");
    const sent = await readAttributes<Omit<SharedSheetRow, "id" | "eventId"> & { expires_in_days: number }>(c);
    const { scope_kind, scope_id, day_date, include_contacts, expires_in_days } = sent;
    // Built here only for its name, which the link takes as its person; contacts aren't needed for
    // that.
    const { name } = daySheetOf(world, event, { kind: scope_kind, id: scope_id, day: day_date }, false);
    const data = oncePerRequestKey(
      c,
      world,
      () => {
        const { row, path } = share(event, { scope_kind, scope_id, day_date, include_contacts }, name, expires_in_days);
        // The path is in this answer alone: the list and the revoke route return what show gives,
        // which has none.
        return { ...show(row), path };
      },
      sent,
    );
    return c.json({ data }, 201);
  });

  app.post(`${base}/day-sheet-links/:link/revoke`, (c) => {
    const event = eventFor(c, "event.edit");
    const row = sharedSheets(world).find(c.req.param("link"));
    // A sheet of another event gets the same answer as one that doesn't exist.
    if (row?.eventId !== event.id) throw new Refusal(404, "This link doesn't exist");
    stopLink(world, linkOf(row));
    return c.json({ data: show(row) });
  });

  app.post(`${base}/day-sheets/send`, async (c) => {
    const event = eventFor(c, "event.edit");
    const sent = await readAttributes<{ day: string; department_ids: number[] }>(c);
    // Starting from the event's own teams drops any id that belongs to another event.
    const teams = departmentsOf(world, event.id).filter(({ id }) => sent.department_ids.includes(id));
    // The day is taken on the event's clock. On 1 June a sheet for 20 June gets 19 + 1 = 20 days;
    // one for 3 June would get 3, and one for a past day even fewer, so both get 7.
    const today = clockAt(event, world.now()).slice(0, 10);
    // Until the day after the sheet's.
    const days = Math.max(7, differenceInCalendarDays(sent.day, today) + 1);
    // Sharing and mailing both happen inside the function, so a repeat for which oncePerRequestKey
    // doesn't run it mails nobody again.
    const data = oncePerRequestKey(
      c,
      world,
      () => ({
        sent: teams.flatMap((team) =>
          leadsOf(world, team.id).map(({ name = "", email }) => {
            const sheet = { scope_kind: "department", scope_id: team.id, day_date: sent.day } as const;
            // Each lead gets a sheet and link of their own, so one can be stopped while the others
            // go on. Whoever leads two of the chosen teams gets two mails.
            const { path } = share(event, { ...sheet, include_contacts: true }, name, days);
            sendEventEmail(world, event.id, {
              to: email!,
              subject: `${event.displayName}: your day sheet`,
              text: `${team.name}, ${sent.day}. The link works for ${days} days.`,
              link: { label: "Open the day sheet", path },
            });
            return { name };
          }),
        ),
        skipped: teams.filter(({ id }) => !leadsOf(world, id).length).map(({ name }) => ({ name })),
      }),
      sent,
    );
    return c.json({ data });
  });

  app.get("/api/day-sheets/:token", (c) => {
    const views = () => links(world).find(`day-sheet/${c.req.param("token")}`)?.views;
    // Must be read before openLink, which may raise the count. The comparison further down tells
    // actStayOf whether this opening was counted as a view.
    const before = views();
    const link = openLink(c, "day-sheet");
    const event = world.events.find(link.eventId)!;
    // Scope, day and contacts come from the stored row and not from the request, so a reader can't
    // ask for more than was shared.
    const {
      scope_kind: kind,
      scope_id: id,
      day_date: day,
      include_contacts,
    } = sharedSheets(world).find(link.subjectId)!;
    const { organiser } = headerOfLink(world, link);
    return c.json({
      data: {
        ...daySheetOf(world, event, { kind, id, day }, include_contacts),
        ...(kind === "performer" && { stay: actStayOf(world, id, views() !== before) }),
        event: { name: event.displayName, timezone: event.timezone, brand: organiser },
        expires_at: link.endsAt && toIso(link.endsAt),
      },
    });
  });
}
