import { isDeepStrictEqual } from "node:util";
import { dateInNight, dateOnAt, dayWithNightOf } from "../../src/artists/set-times.ts";
import { daysMoved } from "../../src/kernel/format/wall-clock.ts";
import type { Api } from "../api.ts";
import { DAY, HOUR } from "../clock.ts";
import { clockAt, isDayOf, lastDayOf, momentAt } from "../events/event-rules.ts";
import { seededDay } from "../seed.ts";
import { isDayUnknown } from "../tickets/inventory.ts";
import { fromApiTime, toApiDay, toApiTime, toIso } from "../times.ts";
import { kindViews, whenChanged } from "../workspace/changes.ts";
import {
  addCollection,
  amend,
  announceWrite,
  enter,
  noNumber,
  noText,
  workspaceTable,
  type WorkspaceRow,
} from "../workspace/collection.ts";
import { table, type Table } from "../table.ts";
import type { EventRow, UserRow, World } from "../world.ts";
import { artists } from "./artists.ts";
import { seedEventDays, seedProgrammingItems } from "./seed.ts";
import { stageFields, stages } from "./stages.ts";

export const eventDayFields = {
  date: "",
  /** "build", "show" or "break". */
  day_kind: "show",
  start_time: "",
  /** One before the start is on the next morning. */
  end_time: "",
};

export const eventDays = workspaceTable(eventDayFields, seedEventDays);
export type EventDayRow = WorkspaceRow & typeof eventDayFields;

/** The event's days as they are planned; until then, those from its start to its end. */
export function datesOf(world: World, eventId: string): string[] {
  const planned = eventDays(world).all((day) => day.eventId === eventId);
  if (planned.length) return planned.map(({ date }) => date).toSorted();
  return daysOf(world.events.find(eventId) ?? {}).map(({ date }) => date);
}

type Hours = Pick<EventDayRow, "date" | "start_time" | "end_time">;
const showOf = ({ date, start_time, end_time }: Hours) => ({ date, startTime: start_time, endTime: end_time });

/** The hours in which the event is open, of each show day. */
export function showsOf(world: World, eventId: string) {
  const planned = eventDays(world).all((day) => day.eventId === eventId && day.day_kind === "show");
  return (planned.length ? planned : daysOf(world.events.find(eventId) ?? {})).map(showOf);
}

/** The event's day that a time by its clocks belongs to: what goes on after midnight is of the day before. */
export const eventDayOf = (world: World, eventId: string, time: string): string =>
  dayWithNightOf(showsOf(world, eventId), time);

/** The event's day that it is now, or was at this moment. */
export const eventDayAt = (world: World, event: EventRow, at: number | Date = world.now()): string =>
  eventDayOf(world, event.id, clockAt(event, new Date(at)));

/** The day that people work on at this time: while the show of the evening before is on, that one's, else the clocks'. */
export function workDayOf(world: World, eventId: string, time: string): string {
  const [date, startTime] = [time.slice(0, 10), time.slice(11, 16)];
  return dateOnAt(showsOf(world, eventId), { date, startTime }) ?? date;
}

/** When the clocks show this time, such as "01:30", on one of the event's days or in its night. */
export const timeOnDay = (world: World, eventId: string, day: string, clock: string): string =>
  `${dateInNight(showsOf(world, eventId), day, clock)} ${clock}:00`;

export const programmingItemFields = {
  /** A set on a stage is a "stage_performance". */
  kind: "stage_performance",
  vertical: "music",
  title: noText,
  /** Of a set: what it is, such as "Headline". */
  description: noText,
  notes: noText,
  status: "confirmed",
  /** The stage. */
  venue_id: noNumber,
  venue_label: noText,
  /** Both by the clock on the wall there: "2027-06-12 21:30:00". */
  start_at: "",
  end_at: noText,
  capacity: noNumber,
  requires_ticket: false,
  participants: [] as { talent_booking_id: number }[],
};

export const programmingItems = workspaceTable(programmingItemFields, seedProgrammingItems);
export type ProgrammingItemRow = WorkspaceRow & typeof programmingItemFields;

/** Where it is: on a stage, or wherever its text says. */
export const placeOf = (
  world: World,
  { venue_id, venue_label }: Pick<ProgrammingItemRow, "venue_id" | "venue_label">,
) => stages(world).find(venue_id ?? undefined)?.name || (venue_label ?? "");

/** Whether people are on: in a set on a stage, or in anything else that has its speakers or performers. */
export const isPerformed = ({ kind, status, participants }: ProgrammingItemRow): boolean =>
  (kind === "stage_performance" || participants.length > 0) && status !== "cancelled";

type Guard = (world: World, change: { before?: ProgrammingItemRow; after?: ProgrammingItemRow }) => void;
const guards: Guard[] = [];

/** For what stands on the programme: the guard throws a `Refusal` to keep an item from coming, from a change, or from going. */
export const guardProgramme = (guard: Guard): void => void guards.push(guard);
export const askGuards: Guard = (world, change) => guards.forEach((guard) => guard(world, change));

const LIST = new Intl.ListFormat("en-GB");

/** A set without a title is called after those who play it. */
export const nameOfSet = (world: World, { title, participants }: ProgrammingItemRow): string =>
  title ||
  LIST.format(participants.flatMap(({ talent_booking_id: id }) => artists(world).find(id)?.display_name ?? []));

/** From when the first day starts until the last one ends. */
function daysOf(event: Partial<EventRow>) {
  const { startDate, endDate } = event;
  if (!startDate || !endDate) return [];
  const [first, last] = [startDate, lastDayOf(event)].map((day) => Date.parse(day.slice(0, 10))) as [number, number];
  const [start_time, end_time] = [startDate.slice(11, 16), endDate.slice(11, 16)];
  // "Friday at four to Sunday at two" doesn't say when Friday is over.
  const isOpen = end_time <= start_time && toApiDay(last) === endDate.slice(0, 10);
  return Array.from({ length: Math.min((last - first) / DAY + 1, 366) }, (_, place) => ({
    date: toApiDay(first + place * DAY),
    start_time,
    end_time: isOpen ? "23:59" : end_time,
  }));
}

/** Moves a day, or a time with its day; nothing stays nothing. An end goes where its start goes. */
type Move = <Time extends string | null>(time: Time, start?: string | null) => Time | string;
interface Planned {
  id: string;
  eventId: string;
  updated_at?: string;
}
interface Plan {
  kind: string;
  table: Table<Planned>;
  valuesOf: (row: never, moved: Move, movedMoment: Move, earlier: Partial<EventRow>) => object;
  isDone: (world: World, row: never, earlier: Partial<EventRow>) => boolean;
}
const plans: Plan[] = [];
/** The public reads the event's new dates at once, but another date of one of its days only when that is published. */
const PUBLISHED = "lineup_publication";

/**
 * For records that say what happens when on the event's days: with the event, they move to other days. Their times are
 * the venue's; for those in UTC there is `movedMoment`, which keeps the hour also where the clocks change in between.
 * What `isDone` stays, such as what was planned for the new days before the event moved there.
 */
export function movesWithEvent<Row extends Planned>(
  kind: string,
  table: Table<Row>,
  valuesOf: (row: Row, moved: Move, movedMoment: Move, earlier: Partial<EventRow>) => Partial<Row>,
  isDone: (world: World, row: Row, earlier: Partial<EventRow>) => boolean = () => false,
): void {
  plans.push({ kind, table: table as unknown as Plan["table"], valuesOf, isDone });
}

/** For what keeps the date of an event's day: a night that begins at midnight instead of at eleven has the next one. */
export const whenDayIsRedated = (
  follow: (world: World, eventId: string, from: string, to: string, user?: UserRow) => void,
) =>
  whenChanged<EventDayRow>("event_day", (world, { before, after }, user) => {
    const [from, to] = [before, after].map((day) => day && `${day.date} ${day.start_time}`);
    if (daysMoved(from, to) === 0 && before!.date !== after!.date)
      follow(world, after!.eventId, before!.date, after!.date, user);
  });

/** A room that talks were put in by its name takes them along once it is a stage. */
whenChanged<WorkspaceRow & typeof stageFields>("stage", (world, { after }, user) => {
  const isHere = ({ eventId, venue_id, venue_label }: ProgrammingItemRow) =>
    eventId === after?.eventId && !venue_id && venue_label === after.name;
  for (const item of programmingItems(world).all(isHere))
    amend(world, "programming_item", item, { venue_id: Number(after!.id), venue_label: null }, user);
});

movesWithEvent("event_day", eventDays, ({ date }, moved) => ({ date: moved(date) }));
movesWithEvent("stage", stages, ({ closed_days }, moved) => ({ closed_days: closed_days.map((day) => moved(day)) }));
movesWithEvent("programming_item", programmingItems, ({ start_at, end_at }, moved) => ({
  start_at: moved(start_at),
  end_at: moved(end_at, start_at),
}));

movesWithEvent(
  "talent_booking",
  artists,
  ({ performance_date: day, balance_due_date: due }, moved, _, earlier) => ({
    performance_date: moved(day),
    // A balance that is paid on the day of the show still is.
    ...(due && (due === day || isDayOf(earlier, due)) && { balance_due_date: moved(due) }),
  }),
  (world, { eventId, performance_date: day }, earlier) =>
    !!day && isDayOf(world.events.find(eventId)!, day) && !isDayOf(earlier, day),
);

/** Not where a time of it has no day to move to, or has passed. */
function isToMove(row: object, values: object): boolean {
  const before = new Map(Object.entries(row));
  const isSame = ([name, value]: [string, unknown]) => isDeepStrictEqual(value, before.get(name));
  const entries = Object.entries(values);
  return !entries.every(isSame) && !entries.some((entry) => typeof entry[1] === "string" && isSame(entry));
}

/** Words such as "TBC" or "Sat 9 Jan" stay. */
function later(time: string, days: number): string {
  const at = /^\d{4}-/.test(time) ? fromApiTime(time) : NaN;
  return Number.isNaN(at) ? time : toApiTime(at + days * DAY).slice(0, time.length);
}

/** `earlier` has the time zone that the plan was made in. */
function movePlan(
  world: World,
  event: EventRow,
  moveOf: (row: Planned) => Move,
  user: UserRow,
  earlier: Partial<EventRow> & Pick<EventRow, "timezone"> = event,
  toMove = plans,
): void {
  const valuesAfter = (row: Planned, valuesOf: Plan["valuesOf"]) => {
    const moved = moveOf(row);
    const movedMoment: Move = (time) =>
      time && toApiTime(momentAt(event, moved(clockAt(earlier, new Date(fromApiTime(time))))));
    return valuesOf(row as never, moved, movedMoment, earlier);
  };
  // Some follow each other, so all are worked out before the first one moves.
  const changes = toMove.flatMap(({ kind, table, valuesOf, isDone }) =>
    table(world)
      .all((row) => row.eventId === event.id && !isDone(world, row as never, earlier))
      .map((row) => ({ kind, row, values: valuesAfter(row, valuesOf) }))
      .filter(({ row, values }) => isToMove(row, values)),
  );
  for (const { kind, row, values } of changes)
    if (kindViews.has(kind)) amend(world, kind, row as WorkspaceRow, values, user);
    else Object.assign(row, values);
}

/** Since when a postponed event has had no day that holds. */
const undated = table<{ id: string; since: Date }>();

function moveDays(world: World, event: EventRow, earlier: Partial<EventRow>, days: number, user: UserRow): void {
  const since = (isDayUnknown(earlier) && undated(world).find(event.id)?.since) || world.now();
  const calledOff = clockAt(event, since);
  // Of an event that was still to come, what went before its own day has taken place, such as the first days of its build.
  const { startDate = "" } = earlier;
  const hasPassed = (time: string) =>
    calledOff < startDate && time < startDate.slice(0, 10) && time < calledOff.slice(0, time.length);
  const distanceTo = (time: string, day = "") => Math.abs(fromApiTime(time) - fromApiTime(day.slice(0, time.length)));
  // While it had no day that holds, people may have planned for the one that was to come, but not what they left alone.
  const expected = isDayUnknown(earlier) ? earlier.postponedStart || event.startDate : undefined;
  const isReplanned = (time: string, { updated_at }: Planned) =>
    expected && !(updated_at && updated_at < toIso(since)) && distanceTo(time, expected) < distanceTo(time, startDate);
  const moveOf =
    (row: Planned): Move =>
    (time, start) => {
      const at = start || time;
      if (!time || !at || hasPassed(at)) return time;
      return later(time, isReplanned(at, row) ? daysReplanned(event, earlier) : days);
    };
  movePlan(world, event, moveOf, user, { timezone: event.timezone, ...earlier });
}

/** How far the day has moved that a postponed event was to have. */
function daysReplanned(event: EventRow, earlier: Partial<EventRow>): number {
  const expected = isDayUnknown(event) ? event.postponedStart : event.startDate;
  return (isDayUnknown(earlier) && daysMoved(earlier.postponedStart || expected, expected)) || 0;
}

/** A day that somebody gives another date takes along what is planned on it. What is over stays. */
function movePlanOfDay(world: World, before: EventDayRow, now: EventDayRow, user: UserRow): void {
  const event = world.events.find(now.eventId)!;
  const days = daysMoved(`${before.date} ${before.start_time}`, `${now.date} ${now.start_time}`);
  if (!days || before.date === now.date || before.date < eventDayAt(world, event)) return;
  const shows = showsOf(world, event.id).filter(({ date }) => date !== now.date);
  if (before.day_kind === "show") shows.push(showOf(before));
  function moved(time: string | null, start?: string | null) {
    if (time === before.date) return now.date;
    const isOnDay = (start || time || "").length > 10 && dayWithNightOf(shows, (start || time)!) === before.date;
    return time && isOnDay ? later(time, days) : time;
  }
  const unpublished = plans.filter(({ kind }) => kind !== PUBLISHED);
  movePlan(world, event, () => moved as Move, user, event, unpublished);
}

/** Whether it keeps its length, by and large, or has no day in common with what it was; else it grew or shrank. */
function hasMoved(event: EventRow, earlier: Partial<EventRow>): boolean {
  const [start, end] = [fromApiTime(event.startDate), fromApiTime(event.endDate)];
  const [oldStart, oldEnd] = [fromApiTime(earlier.startDate), fromApiTime(earlier.endDate)];
  return Math.abs(end - start - (oldEnd - oldStart)) < DAY / 2 || start >= oldEnd || end <= oldStart;
}

/**
 * An event that moves to other days takes its programme along. Besides, the programme's days are the event's own, until
 * somebody plans them otherwise.
 */
export function followEventDates(world: World, event: EventRow, earlier: Partial<EventRow>, user: UserRow): void {
  if (isDayUnknown(event) && !isDayUnknown(earlier)) undated(world).add({ id: event.id, since: world.now() });
  const days = daysMoved(earlier.startDate, event.startDate);
  // Whoever has planned the new days before saying so here has nothing left to move.
  const isPlannedAhead = eventDays(world)
    .all(({ eventId, day_kind }) => eventId === event.id && day_kind === "show")
    .some(({ date }) => isDayOf(event, date) && !isDayOf(earlier, date));
  const isMoved = !!days && hasMoved(event, earlier) && !isPlannedAhead;
  // At a venue in another time zone, the plan has the same hours.
  if (isMoved || daysReplanned(event, earlier) || event.timezone !== earlier.timezone)
    moveDays(world, event, earlier, isMoved ? days : 0, user);
  const before = isMoved
    ? {
        startDate: toApiTime(fromApiTime(earlier.startDate) + days * DAY),
        endDate: toApiTime(fromApiTime(earlier.endDate) + days * DAY),
      }
    : earlier;
  const known = eventDays(world).all(({ eventId }) => eventId === event.id);
  const planned = known.map(({ date, start_time, end_time }) => ({ date, start_time, end_time }));
  if (known.length && !isDeepStrictEqual(planned, daysOf(before))) return;
  for (const [place, day] of daysOf(event).entries()) {
    const row = known[place];
    if (!row) enter(world, "event_day", eventDays, { ...eventDayFields, ...day, eventId: event.id }, user);
    else if (!isDeepStrictEqual(planned[place], day)) amend(world, "event_day", row, day, user);
  }
  for (const row of known.slice(daysOf(event).length)) {
    eventDays(world).remove(row.id);
    announceWrite("event_day", { before: row }, { world, user });
  }
}

const TIME = /^([01]\d|2[0-3]):[0-5]\d$/;

export function addProgrammeRoutes(api: Api): void {
  addCollection(api, {
    path: "event-days",
    kind: "event_day",
    table: eventDays,
    fields: eventDayFields,
    check: ({ date, start_time, end_time }, { others }) => ({
      date: (!date && "Required") || (others.some((day) => day.date === date) && "The event has this day already"),
      start_time: !TIME.test(start_time) && "Must be a time, such as 16:00",
      end_time: !TIME.test(end_time) && "Must be a time, such as 16:00",
    }),
    reasons: { date: "day_date", start_time: "day_time", end_time: "day_time" },
    onWritten({ before, after: now }, { user }) {
      if (before && now) movePlanOfDay(api.world, before, now, user);
    },
  });
  addCollection(api, {
    path: "programming-items",
    kind: "programming_item",
    section: "schedule",
    table: programmingItems,
    fields: programmingItemFields,
    refersTo: { stage: ["venue_id"] },
    filters: ["kind", "vertical", "status"],
    check(after, { before }) {
      if (after.start_at) askGuards(api.world, { before, after });
      return { start_at: !after.start_at && "Required" };
    },
    onRemove: (before) => askGuards(api.world, { before }),
    arrange: (rows, { query: { from, to } }) =>
      rows.filter(({ start_at }) => (!from || start_at >= from) && (!to || start_at.slice(0, to.length) <= to)),
  });
}

/** A festival's week for benchmarks: as many sets as asked for, on ten stages of the event over four days. */
export function addManySets(world: World, eventId: string, count: number): void {
  const first = seededDay(world, eventId);
  for (let day = 0; day < 4; day++)
    enter(world, "event_day", eventDays, {
      ...eventDayFields,
      eventId,
      date: toApiDay(first + day * DAY),
      start_time: "10:00",
      end_time: "04:00",
    });
  const places = Array.from({ length: 10 }, (_, place) =>
    enter(world, "stage", stages, { ...stageFields, eventId, name: `Stage ${place + 1}`, capacity: 500 }),
  );
  for (let place = 0; place < count; place++) {
    const start = first + (place % 4) * DAY + (10 + Math.floor(place / 40) * 1.5) * HOUR;
    enter(world, "programming_item", programmingItems, {
      ...programmingItemFields,
      eventId,
      title: `Set ${place + 1}`,
      venue_id: Number(places[Math.floor(place / 4) % 10]!.id),
      start_at: toApiTime(start),
      end_at: toApiTime(start + HOUR),
    });
  }
}
