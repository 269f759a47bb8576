// The meetings at an exhibitor's stand, which ticket holders ask for.
import type { Context } from "hono";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { isAway, type exhibitors } from "../../site/exhibitors.ts";
import {
  addMeetingTimes,
  answerMeeting,
  bookingsOfExhibitor,
  exhibitorMeetingsOf,
  meetings,
  meetingTimes,
  networkingSettingsOf,
  removeMeetingTime,
  type MeetingMove,
} from "../../site/networking.ts";
import { fromApiTime } from "../../times.ts";
import { amend } from "../../workspace/collection.ts";
import { exhibitorOf } from "./leads.ts";
import { changeOrganisation, ORGANISATION_PAGE, refuseStale, type OrganisationSection } from "./opened.ts";

type Exhibitor = NonNullable<ReturnType<ReturnType<typeof exhibitors>["find"]>>;

export const meetingsSection: OrganisationSection = {
  key: "meetings",
  dataOf(world, organisation) {
    const exhibitor = exhibitorOf(world, organisation);
    // Nobody can book one that isn't coming.
    if (!exhibitor || isAway(exhibitor)) return undefined;
    const { id, eventId } = exhibitor;
    const { taking, uses_event_times, meetings_at_once, version } = exhibitorMeetingsOf(world, eventId, id);
    const event = world.events.find(eventId);
    // Keeps the exhibitor's own times that haven't ended yet. The end is compared and not the
    // start, so at 10:15 a time from 10:00 to 10:30 still shows. A time whose exhibitor_id is null
    // or another's is left out.
    const isOwn = (time: { exhibitor_id: number | null; ends_at: string }) =>
      time.exhibitor_id === Number(id) && fromApiTime(time.ends_at) > +world.now();
    // Times are ordered by comparing starts_at as text, which follows the clock as long as they
    // are all written in the same format.
    return {
      timezone: event?.timezone,
      event_day: event?.startDate?.slice(0, 10),
      minutes: networkingSettingsOf(world, eventId).meeting_minutes,
      settings: { taking, uses_event_times, meetings_at_once, version },
      times: meetingTimes(world)
        .all(isOwn)
        .toSorted((one, other) => one.starts_at.localeCompare(other.starts_at))
        .map((time) => ({ id: Number(time.id), starts_at: time.starts_at, ends_at: time.ends_at })),
      bookings: bookingsOfExhibitor(world, id),
    };
  },
};

export function addMeetingActs({ app, world }: Api): void {
  const path = `${ORGANISATION_PAGE}/meetings`;

  type Act<Sent> = (exhibitor: Exhibitor, sent: Sent, c: Context) => unknown;
  // Wraps what the routes below do, in a fixed order: the link and the closing time first, then
  // the exhibitor, then the body. The body is awaited before oncePerRequestKey, so carryOut runs
  // without a pause for it. An act that returns nothing is answered with an empty object.
  const act =
    <Sent extends object = object>(carryOut: Act<Sent>) =>
    async (c: Context) => {
      const exhibitor = exhibitorOf(world, changeOrganisation(c).organisation);
      if (!exhibitor) throw new Refusal(404, "This organisation is no exhibitor");
      const sent = await readAttributes<Sent>(c);
      return c.json({ data: oncePerRequestKey(c, world, () => carryOut(exhibitor, sent, c), sent) ?? {} });
    };

  interface Settings {
    taking: boolean;
    uses_event_times: boolean;
    meetings_at_once: number;
  }
  app.patch(
    `${path}/settings`,
    act<Settings & { expected_version: number }>(({ id, eventId }, sent) => {
      const row = exhibitorMeetingsOf(world, eventId, id);
      // Comes before the write: a page that was read at version 3 gets a 409 once the row stands
      // at 4, and nothing is amended.
      refuseStale(sent.expected_version, row.version);
      // Picks the three settings by name, so that expected_version and whatever else was sent stay
      // out of the row.
      const { taking, uses_event_times, meetings_at_once } = sent;
      amend(world, "exhibitor_meetings", row, { taking, uses_event_times, meetings_at_once });
    }),
  );
  // The exhibitor's id comes from the link's organisation and not from the body, so times can only
  // be added to its own stand.
  app.post(
    `${path}/times`,
    act<Parameters<typeof addMeetingTimes>[2]>(({ id, eventId }, block) => addMeetingTimes(world, eventId, block, id)),
  );
  app.delete(
    `${path}/times/:id`,
    act(({ id }, _, c) => {
      const time = meetingTimes(world).find(c.req.param("id"));
      // A missing time gives undefined here, which is no number either, so an unknown id and
      // another exhibitor's time get the same answer.
      if (time?.exhibitor_id !== Number(id)) throw new Refusal(404, "This time is gone");
      removeMeetingTime(world, time);
    }),
  );
  // The pattern in the path lets through these three words only, which is what the cast to
  // MeetingMove below rests on. A slot_id that is left out becomes null.
  app.post(
    `${path}/bookings/:id/:move{accept|decline|cancel}`,
    act<{ slot_id?: number | null }>(({ id }, { slot_id = null }, c) => {
      const meeting = meetings(world).find(c.req.param("id"));
      if (meeting?.exhibitor_id !== Number(id)) throw new Refusal(404, "This meeting is gone");
      answerMeeting(world, meeting, c.req.param("move") as MeetingMove, slot_id);
    }),
  );
}
