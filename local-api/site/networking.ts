// How ticket holders meet each other and the exhibitors. The organiser, the exhibitor by link and the ticket holder all
// act through these functions.
import { Refusal } from "../answers.ts";
import { MINUTE } from "../clock.ts";
import { clockAt, momentAt } from "../events/event-rules.ts";
import { nameOf, shareWord } from "../names.ts";
import { isLive } from "../sales/figures.ts";
import { findItem } from "../sales/ledger.ts";
import { fromApiTime, toApiTime, whenAndWhere } from "../times.ts";
import { amend, enter, noNumber, noText, workspaceTable, type WorkspaceRow } from "../workspace/collection.ts";
import { announce, whenChanged } from "../workspace/changes.ts";
import { sendEventEmail } from "../workspace/email-look.ts";
import type { UserRow, World } from "../world.ts";
import { exhibitors, isAway, type exhibitorFields } from "./exhibitors.ts";
import { seedMeetings, seedMeetingTimes, seedPlaces, seedProfiles } from "./seed-networking.ts";

/**
 * Both are closed until the organiser opens them. An event without a row of its own gets these
 * values from networkingSettingsOf.
 */
const settingFields = {
  /** Ticket holders see who else has joined. */
  directory_open: false,
  /** They may ask each other to meet. */
  requests_open: false,
  meeting_minutes: 20,
};
export const networkingSettings = workspaceTable(settingFields, () => [
  { id: "1", eventId: "101", directory_open: true, requests_open: true },
  { id: "2", eventId: "108", directory_open: true, requests_open: true },
]);

/**
 * The table count is how many meetings a place can hold at the same time.
 */
export const placeFields = { name: "", table_count: 1 };
export const meetingPlaces = workspaceTable(placeFields, seedPlaces);
export type PlaceRow = WorkspaceRow & typeof placeFields;

/** Moments. An exhibitor's own times are for meetings at its stand. */
export const meetingTimeFields = { exhibitor_id: noNumber, starts_at: "", ends_at: "" };
/**
 * A time without an exhibitor belongs to the whole event. Those are the only ones that people can
 * offer each other.
 */
export const meetingTimes = workspaceTable(meetingTimeFields, seedMeetingTimes);
export type TimeRow = WorkspaceRow & typeof meetingTimeFields;

/** Ticket holders who have joined the directory. */
export const profileFields = {
  ticket_id: "",
  name: "",
  job_title: noText,
  company: noText,
  interests: [] as string[],
  looking_for: noText,
};
/**
 * The name is kept here beside the one on the ticket, and hasTicket compares the two to notice a
 * new holder.
 */
export const attendeeProfiles = workspaceTable(profileFields, seedProfiles);
type ProfileRow = WorkspaceRow & typeof profileFields;

const exhibitorMeetingFields = {
  exhibitor_id: 0,
  taking: false,
  uses_event_times: true,
  meetings_at_once: 1,
};
/** How exhibitors take bookings. */
export const exhibitorMeetings = workspaceTable(exhibitorMeetingFields, () => [
  { id: "1", eventId: "101", exhibitor_id: 7, taking: true, meetings_at_once: 2 },
  { id: "2", eventId: "108", exhibitor_id: 1, taking: true, meetings_at_once: 2 },
]);

/**
 * The time and place stay null until a request is accepted. A meeting at a stand never gets a
 * place, as only tables are kept there.
 */
export const meetingFields = {
  from_id: 0,
  /** Whom they asked: another person, or an exhibitor. */
  to_id: noNumber,
  exhibitor_id: noNumber,
  /** "requested", "accepted", "declined" or "cancelled". */
  status: "requested",
  message: noText,
  /** Up to three meeting times. */
  offered_time_ids: [] as number[],
  time_id: noNumber,
  /** Where a table is kept for them. */
  place_id: noNumber,
  reason: noText,
};
export const meetings = workspaceTable(meetingFields, seedMeetings);
type MeetingRow = WorkspaceRow & typeof meetingFields;

export type MeetingMove = "accept" | "decline" | "cancel";

/**
 * 409 is for something that no longer fits the present state, 422 for input that can't be used.
 */
const refusal = (code: string, message: string, status: 409 | 422 = 409) => new Refusal(status, message, { code });

const untouched = { version: 1, created_at: "", updated_at: "" };

/**
 * The first reading for an event creates its row from the defaults, so callers get a row in any
 * case and needn't handle a missing one.
 */
export const networkingSettingsOf = (world: World, eventId: string) =>
  networkingSettings(world).all((row) => row.eventId === eventId)[0] ??
  networkingSettings(world).create({ ...untouched, ...settingFields, eventId });

/**
 * Found by the exhibitor alone. The event is only used when a row has to be created.
 */
export const exhibitorMeetingsOf = (world: World, eventId: string, exhibitorId: string) =>
  exhibitorMeetings(world).all((row) => row.exhibitor_id === Number(exhibitorId))[0] ??
  exhibitorMeetings(world).create({
    ...untouched,
    ...exhibitorMeetingFields,
    eventId,
    exhibitor_id: Number(exhibitorId),
  });

/**
 * Being away outweighs the exhibitor's own setting, and is asked first so that no settings row is
 * created for nothing.
 */
export const takesMeetings = (world: World, exhibitor: WorkspaceRow & { status: string }): boolean =>
  !isAway(exhibitor) && exhibitorMeetingsOf(world, exhibitor.eventId, exhibitor.id).taking;

/**
 * A time has passed as soon as it starts: 10:00 to 10:20 can't be booked at 10:00 sharp.
 */
const hasPassed = (world: World, { starts_at }: TimeRow) => fromApiTime(starts_at) <= +world.now();
/**
 * A time that was removed, or never chosen, counts as not to come.
 */
const isToCome = (world: World, id: number | null): boolean => {
  const time = meetingTimes(world).find(id ?? undefined);
  return !!time && !hasPassed(world, time);
};
/**
 * Moments are written in one fixed form, so comparing them as text is comparing them in time.
 * Times that only touch, 10:00 to 10:20 and 10:20 to 10:40, don't overlap.
 */
const overlap = (one: TimeRow, other: TimeRow) => one.starts_at < other.ends_at && other.starts_at < one.ends_at;
const timeOf = (world: World, { time_id }: MeetingRow) => meetingTimes(world).find(time_id ?? undefined);

/** The booked meetings that are on during a time. */
const bookedDuring = (world: World, time: TimeRow): MeetingRow[] =>
  meetings(world).all((meeting) => {
    // Only accepted meetings take up a table or a person. One whose time can't be found takes up
    // nothing.
    const own = meeting.eventId === time.eventId && meeting.status === "accepted" && timeOf(world, meeting);
    return !!own && overlap(own, time);
  });

/** How many tables of a place its booked meetings still need. */
export const tablesInUse = (world: World, { id, eventId }: WorkspaceRow): number =>
  Math.max(
    0,
    ...meetingTimes(world)
      .all((time) => time.eventId === eventId && !hasPassed(world, time))
      .map((time) => bookedDuring(world, time).filter(({ place_id }) => place_id === Number(id)).length),
  );

interface Block {
  /** As the clocks at the event show them: "2027-01-05", "10:00" and "12:00". */
  day: string;
  from: string;
  to: string;
  minutes: number;
}

/** Makes a row of meeting times, for the event or for one exhibitor. Those that are there already stay. */
export function addMeetingTimes(
  world: World,
  eventId: string,
  { day, from, to, minutes }: Block,
  exhibitorId: string | null = null,
  user?: UserRow,
) {
  const event = world.events.find(eventId)!;
  // Both ends are on the same day, so an end before the start gives a negative count, which is
  // refused below.
  const [start, end] = [from, to].map((clock) => +momentAt(event, `${day} ${clock}`));
  // Rounded down, so a remainder is left unused: an hour in steps of 45 minutes gives one time.
  const count = Math.floor((end! - start!) / (minutes * MINUTE));
  // The pattern turns away other ways of writing a date, and NaN shows that the day or a clock
  // time couldn't be read.
  if (!/^\d{4}-\d\d-\d\d$/.test(day) || Number.isNaN(count)) throw refusal("invalid_time", "Choose a valid day", 422);
  // The lower limit also protects the loop: zero minutes would make the count infinite.
  if (!(minutes >= 5) || !(count > 0)) throw refusal("block_too_short", "This is too short for a meeting", 422);
  const exhibitor_id = exhibitorId && Number(exhibitorId);
  const outcome = { added: 0, kept: 0, overlapping: 0 };
  for (let index = 0; index < count; index++) {
    // Each step is counted from the start, so with 20 minutes from 09:00, index 1 gives 09:20 to
    // 09:40.
    const [starts_at, ends_at] = [index, index + 1].map((step) => toApiTime(start! + step * minutes * MINUTE));
    const values = {
      ...meetingTimeFields,
      exhibitor_id: exhibitor_id || null,
      starts_at: starts_at!,
      ends_at: ends_at!,
    };
    // Compared only with times of the same owner, so an exhibitor's own times may lie across those
    // of the event. Times made in earlier rounds only touch this one and don't show up here.
    const others = meetingTimes(world).all(
      (time) =>
        time.eventId === eventId && time.exhibitor_id === values.exhibitor_id && overlap(time, values as TimeRow),
    );
    // Only the very same start and end count as there already, which is why sending a block twice
    // adds nothing. A time that merely overlaps is still added.
    if (others.some((time) => time.starts_at === starts_at && time.ends_at === ends_at)) outcome.kept += 1;
    else {
      enter(world, "meeting_time", meetingTimes, { ...values, eventId }, user);
      outcome.added += 1;
      // Counts the new times that overlap and not the old ones they cross: one new time over three
      // old ones adds 1.
      outcome.overlapping += Number(others.length > 0);
    }
  }
  return outcome;
}

/** It is no longer offered to anybody. */
export function removeMeetingTime(world: World, time: TimeRow, user?: UserRow): void {
  // Open requests don't hold a time back. They keep its id among those they offered, and whatever
  // reads them passes over an id that is no longer found.
  const isHere = ({ time_id, status }: MeetingRow) => status === "accepted" && time_id === Number(time.id);
  if (meetings(world).all(isHere).length)
    throw refusal("time_in_use", "Somebody meets at this time. Cancel the meeting first");
  meetingTimes(world).remove(time.id);
  announce(world, "meeting_time", { before: time }, user);
}

/** The times at which an exhibitor can be met: its own, and the event's where it uses them. */
export function timesOfExhibitor(world: World, eventId: string, exhibitorId: string): TimeRow[] {
  // Where the event's times aren't used, only those made for this exhibitor remain.
  const { uses_event_times } = exhibitorMeetingsOf(world, eventId, exhibitorId);
  return meetingTimes(world)
    .all(
      (time) =>
        time.eventId === eventId &&
        (time.exhibitor_id === Number(exhibitorId) || (uses_event_times && time.exhibitor_id === null)),
    )
    .toSorted((one, other) => one.starts_at.localeCompare(other.starts_at));
}

/**
 * One word in common is enough, so correcting "Ann Lee" to "Anne Lee" keeps the profile, while a
 * ticket passed on to a wholly different name hides it.
 */
const hasTicket = (world: World, { ticket_id, name }: ProfileRow): boolean => {
  const ticket = findItem(world, ticket_id);
  return !!ticket && isLive(ticket) && shareWord(nameOf(ticket.holder), name);
};

/** Who can be met at an event; whoever has given their ticket back, or to somebody else, can't. */
export const peopleAt = (world: World, eventId: string): ProfileRow[] =>
  attendeeProfiles(world).all((profile) => profile.eventId === eventId && hasTicket(world, profile));

/**
 * Gives nothing for null, for an unknown id and for a profile that its ticket no longer backs, so
 * callers treat all three alike.
 */
export function profileOf(world: World, id: number | string | null): ProfileRow | undefined {
  const profile = attendeeProfiles(world).find(id ?? undefined);
  return profile && hasTicket(world, profile) ? profile : undefined;
}

/** A person as the others see them; null once they have left the directory. */
export function personOf(world: World, id: number | null) {
  const profile = profileOf(world, id);
  if (!profile) return null;
  // Picked by name so that the ticket's id and the row's other fields don't reach other people.
  const { name, job_title, company, interests, looking_for } = profile;
  return { name, job_title, company, interests, looking_for };
}

/** A ticket holder asks another, or an exhibitor, to meet at one of up to three times. */
export function bookMeeting(
  world: World,
  from: ProfileRow,
  sent: Partial<Pick<MeetingRow, "to_id" | "exhibitor_id" | "message" | "offered_time_ids">>,
): MeetingRow {
  const { eventId } = from;
  // Missing values become null because that is what stored meetings hold, and isSame below
  // compares strictly.
  const { to_id = null, exhibitor_id = null, message = null, offered_time_ids = [] } = sent;
  const other = exhibitor_id ? exhibitors(world).find(exhibitor_id) : profileOf(world, to_id);
  // Covers somebody unknown, somebody at another event and asking oneself.
  if (other?.eventId !== eventId || (to_id && String(to_id) === from.id))
    throw refusal("not_found", "They can't be met at this event", 422);
  const isTaking = exhibitor_id
    ? takesMeetings(world, exhibitors(world).find(exhibitor_id)!)
    : networkingSettingsOf(world, eventId).requests_open;
  if (!isTaking) throw refusal("not_open", "They take no meeting requests now");
  // Only a request that is still open stands in the way. After an answer the same person or
  // exhibitor can be asked again.
  const isSame = (meeting: MeetingRow) => meeting.to_id === to_id && meeting.exhibitor_id === exhibitor_id;
  if (meetings(world).all((each) => each.from_id === Number(from.id) && each.status === "requested" && isSame(each))[0])
    throw refusal("already_asked", "They have been asked already");
  const possible = exhibitor_id
    ? timesOfExhibitor(world, eventId, String(exhibitor_id))
    : meetingTimes(world).all((time) => time.eventId === eventId && time.exhibitor_id === null);
  // The ids must be among the times this person or exhibitor can be met at, and none of them may
  // have started.
  const areFree = offered_time_ids.every((id) =>
    possible.some((time) => Number(time.id) === id && !hasPassed(world, time)),
  );
  // The length is checked as well, because every is true for an empty list.
  if (!areFree || !offered_time_ids.length || offered_time_ids.length > 3)
    throw refusal("invalid_time", "Offer one to three meeting times", 422);
  const values = {
    ...meetingFields,
    from_id: Number(from.id),
    to_id,
    exhibitor_id,
    message,
    offered_time_ids,
    eventId,
  };
  const meeting = enter(world, "attendee_meeting", meetings, values);
  const times = offered_time_ids.flatMap((id) => meetingTimes(world).find(id) ?? []);
  const when = times.map((time) => inWords(world, time)).join(", or ");
  // Without a message the text would end in blank lines, which trim takes off.
  tellAsked(world, meeting, "Somebody would like to meet you", `${from.name}: ${when}.\n\n${message ?? ""}`.trim());
  return meeting;
}

/** What whoever was asked can still do. */
export function movesOn(world: World, meeting: MeetingRow): MeetingMove[] {
  const { status, from_id, offered_time_ids } = meeting;
  // A booked meeting can't be cancelled any more once it has started.
  if (status === "accepted") return isToCome(world, meeting.time_id) ? ["cancel"] : [];
  if (status !== "requested") return [];
  // Accepting needs somebody to meet and a time still to come. Declining stays possible without
  // either, so that an old request can be closed.
  return profileOf(world, from_id) && offered_time_ids.some((id) => isToCome(world, id))
    ? ["accept", "decline"]
    : ["decline"];
}

/** A table, or a place at the exhibitor's stand, while both have time. */
function keepTable(world: World, meeting: MeetingRow, time: TimeRow): number | null {
  const others = bookedDuring(world, time);
  // Nulls are dropped, or two meetings with exhibitors would seem to share a person.
  const peopleOf = ({ from_id, to_id }: MeetingRow) => [from_id, to_id].filter((id) => id !== null);
  // People come before tables: a free table is no help if either of them already sits elsewhere at
  // an overlapping time.
  if (others.some((other) => peopleOf(other).some((id) => peopleOf(meeting).includes(id))))
    throw refusal("person_busy", "One of them has another meeting then");
  if (meeting.exhibitor_id) {
    // With two meetings at once, the third that overlaps is refused. The stand itself is the
    // place, so null is returned and no table is used.
    const { meetings_at_once } = exhibitorMeetingsOf(world, meeting.eventId, String(meeting.exhibitor_id));
    const atStand = others.filter(({ exhibitor_id }) => exhibitor_id === meeting.exhibitor_id);
    if (atStand.length >= meetings_at_once) throw refusal("time_full", "This time is fully booked");
    return null;
  }
  // Takes the first place with a table left. With one table in each place, the second meeting at a
  // time goes to the second place.
  const free = meetingPlaces(world).all(
    ({ id, eventId, table_count }) =>
      eventId === meeting.eventId && others.filter(({ place_id }) => place_id === Number(id)).length < table_count,
  )[0];
  if (!free) throw refusal("time_full", "No table is free then");
  return Number(free.id);
}

/**
 * Does nothing for null or for somebody who has left the directory, so callers can pass either
 * side of a meeting unchecked. The address comes from the ticket, not from the profile.
 */
function tell(world: World, profileId: number | string | null, subject: string, text: string): void {
  const profile = profileOf(world, profileId);
  const to = findItem(world, profile?.ticket_id)?.holder.email;
  if (profile && to) sendEventEmail(world, profile.eventId, { to, subject, text });
}

/** Whoever was asked, an exhibitor at its own address. */
function tellAsked(world: World, { eventId, to_id, exhibitor_id }: MeetingRow, subject: string, text: string): void {
  // For a meeting with an exhibitor to_id is null and this line sends nothing. For one between
  // people the lookup below finds no exhibitor.
  tell(world, to_id, subject, text);
  const to = exhibitors(world).find(exhibitor_id ?? undefined)?.contact_email;
  if (to) sendEventEmail(world, eventId, { to, subject, text });
}

/**
 * The stored moment is turned into what the clocks at the event show before it is put into words.
 */
const inWords = (world: World, { eventId, starts_at }: TimeRow, place?: string): string =>
  whenAndWhere(clockAt(world.events.find(eventId)!, new Date(fromApiTime(starts_at))), place);

function whenAndWhereOf(world: World, meeting: MeetingRow): string {
  // A stand goes before a table's place. Without a time only the place is named, and without both
  // the text is empty.
  const time = timeOf(world, meeting);
  const stand = exhibitors(world).find(meeting.exhibitor_id ?? undefined)?.booth_number;
  const place = stand ? `Stand ${stand}` : meetingPlaces(world).find(meeting.place_id ?? undefined)?.name;
  return time ? inWords(world, time, place) : (place ?? "");
}

/** An answer to a request, or the end of a booked meeting. Whoever asked gets an email about it. */
export function answerMeeting(world: World, meeting: MeetingRow, move: MeetingMove, timeId: number | null): void {
  // Guards against answering twice, as the page may show moves that are gone by now.
  if (!movesOn(world, meeting).includes(move)) throw refusal("not_possible", "This meeting has moved on already");
  if (move === "accept") {
    const time = meetingTimes(world).find(timeId ?? undefined);
    // The check above only says that some offered time is still to come, so the chosen one is
    // checked by itself.
    if (!time || hasPassed(world, time) || !meeting.offered_time_ids.includes(Number(time.id)))
      throw refusal("invalid_time", "Choose one of the offered times", 422);
    // This must come before the change: if it throws, the request stays open, and while the
    // meeting isn't accepted yet it doesn't count among those in its own way.
    const place_id = keepTable(world, meeting, time);
    amend<MeetingRow>(world, "attendee_meeting", meeting, { status: "accepted", time_id: Number(time.id), place_id });
  } else
    amend<MeetingRow>(world, "attendee_meeting", meeting, { status: move === "decline" ? "declined" : "cancelled" });
  // The answer is written in the name of whoever was asked, since the email goes to the one who
  // asked.
  const who = meeting.exhibitor_id
    ? exhibitors(world).find(meeting.exhibitor_id)?.company_name
    : personOf(world, meeting.to_id)?.name;
  const outcome = { accept: "has accepted", decline: "has declined", cancel: "has cancelled" }[move];
  const booked = move === "accept" && whenAndWhereOf(world, meeting);
  const text = `${who ?? "The other person"} ${outcome} your meeting${booked ? `: ${booked}` : "."}`;
  tell(world, meeting.from_id, "Your meeting", text);
}

/** The organiser calls a meeting off, and tells both why. */
export function callOff(world: World, meeting: MeetingRow, reason: string, user?: UserRow): void {
  // Wider than movesOn: the organiser can also call off a booked meeting that has already started.
  if (!/^(requested|accepted)$/.test(meeting.status))
    throw refusal("not_possible", "This meeting has moved on already");
  amend<MeetingRow>(world, "attendee_meeting", meeting, { status: "cancelled", reason }, user);
  const subject = "Your meeting is cancelled";
  const text = `The organiser has cancelled your meeting. ${reason}`.trim();
  tell(world, meeting.from_id, subject, text);
  tellAsked(world, meeting, subject, text);
}

/** Whoever meets somewhere hears where that is now. */
function tellOfPlace(world: World, isThere: (meeting: MeetingRow) => boolean): void {
  // Only booked meetings still to come are told. For one with an exhibitor to_id is null, so just
  // the ticket holder gets the email.
  for (const meeting of meetings(world).all(({ status }) => status === "accepted"))
    if (isThere(meeting) && isToCome(world, meeting.time_id))
      for (const id of [meeting.from_id, meeting.to_id])
        tell(world, id, "Your meeting is in another place", `It is now: ${whenAndWhereOf(world, meeting)}`);
}

/** Whoever was to meet an exhibitor hears that it isn't coming, or where its stand is now. */
whenChanged<WorkspaceRow & typeof exhibitorFields>("exhibitor", (world, { before, after }, user) => {
  // A new exhibitor has no meetings yet, and for one that was away before, the meetings have been
  // dealt with.
  if (!before || isAway(before)) return;
  const isTheirs = ({ exhibitor_id }: MeetingRow) => exhibitor_id === Number(before.id);
  if (after && !isAway(after)) {
    if (after.booth_number !== before.booth_number) tellOfPlace(world, isTheirs);
    return;
  }
  for (const meeting of meetings(world).all(isTheirs)) {
    // A request is judged by the times it offers, a booked meeting by its own. Other statuses give
    // an empty list and stay as they are, and so do meetings whose time has passed.
    const times = { requested: meeting.offered_time_ids, accepted: [meeting.time_id] }[meeting.status] ?? [];
    if (times.some((id) => isToCome(world, id))) callOff(world, meeting, `${before.company_name} isn't coming.`, user);
  }
});

whenChanged<PlaceRow>("meeting_place", (world, { before, after }) => {
  // Only a new name matters to those who meet there. Another number of tables tells nobody
  // anything.
  if (before && after && before.name !== after.name)
    tellOfPlace(world, ({ place_id }) => place_id === Number(after.id));
});

/** Somebody leaves the directory; their meetings stay. */
export function removeFromDirectory(world: World, profile: ProfileRow, reason: string, user: UserRow): void {
  if (!reason.trim()) throw refusal("reason_required", "Enter a reason", 422);
  // The email must go out before the profile is removed, because tell finds the address through
  // it.
  tell(world, profile.id, "You are no longer in the attendee directory", reason);
  attendeeProfiles(world).remove(profile.id);
  announce(world, "attendee_profile", { before: profile }, user);
}

/** An exhibitor's requests and meetings, as its own page shows them. */
export const bookingsOfExhibitor = (world: World, exhibitorId: string) =>
  meetings(world)
    .all(({ exhibitor_id }) => exhibitor_id === Number(exhibitorId))
    .map((meeting) => {
      // Null until a time is accepted, so the page has the offered times to show for an open
      // request.
      const time = timeOf(world, meeting);
      return {
        id: Number(meeting.id),
        status: meeting.status,
        time: time ? { starts_at: time.starts_at, ends_at: time.ends_at } : null,
        offered_times: offeredTimes(world, meeting),
        other: personOf(world, meeting.from_id),
        message: meeting.message,
        allowed_moves: movesOn(world, meeting),
      };
    });

export const offeredTimes = (world: World, { offered_time_ids }: MeetingRow) =>
  offered_time_ids.flatMap((id) => {
    // A removed time is left out, so the list can be shorter than what was offered. One that has
    // passed stays and is marked.
    const time = meetingTimes(world).find(id);
    if (!time) return [];
    const { starts_at, ends_at } = time;
    return { slot_id: id, starts_at, ends_at, passed: hasPassed(world, time) };
  });
