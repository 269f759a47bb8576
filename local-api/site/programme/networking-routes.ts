/*
 * Gives the team one picture of an event's networking and takes its changes to settings, places,
 * times, meetings and people. Reading asks for the right to the event's workspace and writing for
 * the right to edit it; who may only read gets no meetings or people. Settings and places are
 * guarded by a version, while the other writes are carried out once for each request key. What a
 * change means for the meetings themselves is left to the functions of networking.ts.
 */
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { movesWithEvent } from "../../artists/programme.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { addResource } from "../../resource.ts";
import { eventFor, may, userFor } from "../../rights.ts";
import { announce } from "../../workspace/changes.ts";
import { announceWrite } from "../../workspace/collection.ts";
import { addTile } from "../../workspace/tiles.ts";
import type { UserRow, World } from "../../world.ts";
import { exhibitors } from "../exhibitors.ts";
import {
  addMeetingTimes,
  attendeeProfiles,
  callOff,
  exhibitorMeetingsOf,
  meetingPlaces,
  meetings,
  meetingTimes,
  networkingSettingsOf,
  offeredTimes,
  peopleAt,
  personOf,
  placeFields,
  removeFromDirectory,
  removeMeetingTime,
  tablesInUse,
  takesMeetings,
  type PlaceRow,
} from "../networking.ts";

// Registered once, when the module loads, and not for each api. Both ends go through the same
// shift, so a meeting time moves as a whole with its event.
movesWithEvent("meeting_time", meetingTimes, ({ starts_at, ends_at }, _, movedMoment) => ({
  starts_at: movedMoment(starts_at),
  ends_at: movedMoment(ends_at),
}));

/**
 * The only names that a change of settings can write. Whatever else is sent, such as an id or a
 * version, is dropped.
 */
const SETTINGS = ["directory_open", "requests_open", "meeting_minutes"];

const showPlace = (world: World, place: PlaceRow) => {
  const { id, name, table_count, version } = place;
  const inUse = tablesInUse(world, place);
  // The lowest count is what the form may go down to: 3 with three tables in use, and 1 with none.
  // The check on writing a place keeps the same limit.
  return { id: Number(id), name, table_count, version, in_use: inUse > 0, lowest_table_count: Math.max(1, inUse) };
};

export function addNetworkingRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/event/:eventId/networking";
  const at = (eventId: string) => (row: { eventId: string }) => row.eventId === eventId;

  addTile("networking", (_, eventId) => ({ count: meetings(world).all(at(eventId)).length }));

  function showExhibitors(eventId: string) {
    return exhibitors(world)
      .all(at(eventId))
      .map((exhibitor) => {
        const { id, company_name: name, booth_number: booth } = exhibitor;
        const { uses_event_times, meetings_at_once } = exhibitorMeetingsOf(world, eventId, id);
        // Meetings with any other status than accepted or requested are in neither of the two
        // counts below, so these needn't add up to all of the exhibitor's meetings.
        const own = meetings(world).all(({ exhibitor_id }) => exhibitor_id === Number(id));
        return {
          exhibitor_id: Number(id),
          name,
          booth,
          taking: takesMeetings(world, exhibitor),
          uses_event_times,
          meetings_at_once,
          own_times: meetingTimes(world).all(({ exhibitor_id }) => exhibitor_id === Number(id)).length,
          booked: own.filter(({ status }) => status === "accepted").length,
          waiting: own.filter(({ status }) => status === "requested").length,
        };
      });
  }

  function showMeetings(eventId: string) {
    return meetings(world)
      .all(at(eventId))
      .map((meeting) => {
        const { id, status, message, reason, from_id, to_id, exhibitor_id, time_id, place_id } = meeting;
        const time = meetingTimes(world).find(time_id ?? "");
        // If the stand can't be found, the meeting falls back to the person in to_id, but
        // with_exhibitor still goes by the id that was kept.
        const stand = exhibitors(world).find(exhibitor_id ?? "");
        return {
          id: Number(id),
          status,
          message,
          reason,
          from: personOf(world, from_id),
          to: stand ? { name: stand.company_name, looking_for: stand.category } : personOf(world, to_id),
          with_exhibitor: !!exhibitor_id,
          time: time && { starts_at: time.starts_at, ends_at: time.ends_at },
          offered_times: offeredTimes(world, meeting),
          place: stand ? stand.booth_number : meetingPlaces(world).find(place_id ?? "")?.name,
        };
      });
  }

  function overview(eventId: string, user: UserRow) {
    const { directory_open, requests_open, meeting_minutes, version } = networkingSettingsOf(world, eventId);
    const seesPeople = may(world, user, "event.edit", eventId);
    // Exhibitors' own times are left out here and only counted in showExhibitors. The common ones
    // are sorted as text, which is also their order in time as long as they are written from the
    // year down.
    const times = meetingTimes(world).all((time) => time.eventId === eventId && time.exhibitor_id === null);
    return {
      settings: { directory_open, requests_open, meeting_minutes, version },
      places: meetingPlaces(world)
        .all(at(eventId))
        .map((place) => showPlace(world, place)),
      times: times
        .toSorted((one, other) => one.starts_at.localeCompare(other.starts_at))
        .map(({ id, starts_at, ends_at }) => ({
          id: Number(id),
          starts_at,
          ends_at,
          booked: meetings(world).all(({ time_id, status }) => status === "accepted" && time_id === Number(id)).length,
        })),
      exhibitors: showExhibitors(eventId),
      meetings: seesPeople ? showMeetings(eventId) : [],
      people: seesPeople
        ? peopleAt(world, eventId).map(({ id }) => ({ id: Number(id), ...personOf(world, Number(id)) }))
        : [],
    };
  }

  app.get(path, (c) => c.json({ data: overview(eventFor(c, "event.workspace").id, userFor(c, "signedIn")) }));

  app.patch(`${path}/settings`, async (c) => {
    const { id } = eventFor(c, "event.edit");
    const sent = await readAttributes(c);
    const row = networkingSettingsOf(world, id);
    // Two people who both read version 3 can't both save: the first makes it 4, and the second is
    // refused with the current row. A missing version becomes NaN, which equals nothing, and is
    // refused too.
    if (Number(sent.expected_version) !== row.version)
      throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict", data: row });
    const known = Object.entries(sent).filter(([name]) => SETTINGS.includes(name));
    Object.assign(row, Object.fromEntries(known), { version: row.version + 1 });
    announce(world, "networking_settings", { before: row, after: row }, userFor(c, "signedIn"));
    return c.json({ data: overview(id, userFor(c, "signedIn")) });
  });

  addResource(api, {
    path: "event/:eventId/networking/places",
    table: meetingPlaces,
    may: "event.edit",
    only: ["create", "change", "remove"],
    version: "version",
    fields: placeFields,
    show: (place) => showPlace(world, place),
    check(place, { before }) {
      if (!place.name.trim()) throw new Refusal(422, "Validation failed", { code: "name_required" });
      // A new place has no earlier row and starts at 1. With three tables in use, 2 is refused and
      // 3 to 200 are accepted, so a change can't take a table from a booked meeting.
      const lowest = before ? Math.max(1, tablesInUse(world, before)) : 1;
      const isCount = Number.isInteger(place.table_count) && place.table_count >= lowest && place.table_count <= 200;
      return { table_count: !isCount && `Enter a whole number from ${lowest} to 200` };
    },
    onRemove(place) {
      if (tablesInUse(world, place))
        throw new Refusal(409, "Booked meetings still need this place", { code: "place_in_use" });
    },
    onWritten: (rows, asked) => announceWrite("meeting_place", rows, asked),
  });

  /** A write about an event's meetings, carried out once for each request key. */
  const write =
    <Row extends { eventId: string }>(
      find: (id: string) => Row | undefined,
      act: (row: Row, user: UserRow, sent: { reason?: string }) => void,
    ) =>
    async (c: Context) => {
      // Rights and the body are settled before the request key is looked at, so a repeated request
      // has to pass them as well.
      const event = eventFor(c, "event.edit");
      const user = userFor(c, "signedIn");
      const sent = await readAttributes<{ reason?: string }>(c);
      function carryOut() {
        // Looked up inside the part that runs once. A repeated removal would otherwise find its
        // row gone and answer 404, although the first one worked.
        const row = find(c.req.param("id")!);
        // A row that doesn't exist and a row of another event get the same answer, since neither
        // has this event's id.
        if (row?.eventId !== event.id) throw new Refusal(404, "This isn't there any more", { code: "not_found" });
        act(row, user, sent);
        return {};
      }
      return c.json({ data: oncePerRequestKey(c, world, carryOut, sent) });
    };

  app.post(`${path}/times`, async (c) => {
    const event = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const sent = await readAttributes<Parameters<typeof addMeetingTimes>[2]>(c);
    const add = () => addMeetingTimes(world, event.id, sent, null, user);
    return c.json({ data: oncePerRequestKey(c, world, add, sent) }, 201);
  });
  app.delete(
    `${path}/times/:id`,
    write(
      (id) => meetingTimes(world).find(id),
      (time, user) => removeMeetingTime(world, time, user),
    ),
  );
  app.post(
    `${path}/meetings/:id/cancel`,
    write(
      (id) => meetings(world).find(id),
      (meeting, user, { reason = "" }) => callOff(world, meeting, reason, user),
    ),
  );
  app.post(
    `${path}/people/:id/remove`,
    write(
      (id) => attendeeProfiles(world).find(id),
      (profile, user, { reason = "" }) => removeFromDirectory(world, profile, reason, user),
    ),
  );
}
