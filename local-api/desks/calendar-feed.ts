/*
 * Serves an event's schedule as an iCalendar file to whoever holds the link of a calendar desk.
 * The route opens the link, finds its desk and event, gathers the cues of each day and drops the
 * skipped ones and, if the desk has a stage, those that don't concern it. calendarOf then writes
 * them as text, in venue time with the zone named beside it.
 */
import type { Api } from "../api.ts";
import { MINUTE } from "../clock.ts";
import { asPlanned } from "../events/event-day.ts";
import { datesOf } from "../artists/programme.ts";
import { stages } from "../artists/stages.ts";
import { concernsStage, cues, programmeOn, type CueRow } from "../people/cues.ts";
import { openLink } from "../portals/links.ts";
import { isCancelled } from "../tickets/inventory.ts";
import { fromApiTime, toApiTime } from "../times.ts";
import type { EventRow } from "../world.ts";
import { deskLinks } from "./desks.ts";

/**
 * Backslashes go in the same pass as commas and semicolons, and line breaks after them, so that no
 * added backslash is escaped again.
 */
const escaped = (text: string) => text.replaceAll(/[\\;,]/g, String.raw`\$&`).replaceAll(/\r?\n/g, String.raw`\n`);
/**
 * Hyphens and colons go and the space becomes T, the form that iCalendar asks for: "19:30" ends as
 * "1930".
 */
const stamp = (time: string) => time.replaceAll(/[-:]/g, "").replace(" ", "T");

type Entry = Pick<CueRow, "id" | "title" | "starts_at" | "duration_minutes"> & { stage?: string };

/** A plan as calendar apps read it, by the clocks at the venue. */
export function calendarOf({ displayName, timezone, venue }: EventRow, rows: Entry[], now: Date): string {
  const zone = `;TZID=${timezone || "UTC"}`;
  // DTSTAMP is marked as UTC by its Z, while start and end name the venue's zone. The end is the
  // start plus the duration: 19:30 and 45 minutes give 20:15.
  const events = rows.flatMap(({ id, title, starts_at, duration_minutes, stage }) => [
    "BEGIN:VEVENT",
    `UID:cue-${id}@kestrune.example`,
    `DTSTAMP:${stamp(toApiTime(now))}Z`,
    `DTSTART${zone}:${stamp(starts_at)}`,
    `DTEND${zone}:${stamp(toApiTime(fromApiTime(starts_at) + duration_minutes * MINUTE))}`,
    `SUMMARY:${escaped(title)}`,
    `LOCATION:${escaped([stage, venue?.displayName].filter(Boolean).join(", "))}`,
    "END:VEVENT",
  ]);
  const head = [
    "BEGIN:VCALENDAR",
    "VERSION:2.0",
    "PRODID:-//Kestrune//Schedule//EN",
    `X-WR-CALNAME:${escaped(displayName)}`,
  ];
  // iCalendar lines end in CRLF; the empty last item gives the final line its break too.
  return [...head, ...events, "END:VCALENDAR", ""].join("\r\n");
}

export const addCalendarFeed = ({ app, world }: Api): void =>
  void app.get("/api/links/desk/:token/calendar.ics", (c) => {
    const link = openLink(c, "desk");
    const desk = deskLinks(world).find(link.subjectId);
    if (desk?.desk_kind !== "calendar_feed") return c.notFound();
    const event = world.events.find(link.eventId)!;
    // Nobody's calendar keeps the schedule of a day that is off.
    const isOn = !isCancelled(event) && !!asPlanned(event).startDate;
    const planned = cues(world).all(({ eventId }) => eventId === event.id);
    // Cues may be planned on days outside the event's own dates. The Set keeps a day found in both
    // from being listed twice.
    const days = new Set([...datesOf(world, event.id), ...planned.map(({ day_date }) => day_date)]);
    // With no days, an event that is off still gets a valid calendar without entries, not an
    // error.
    const rows = [...(isOn ? days : [])]
      .flatMap((day) => programmeOn(world, event.id, day))
      .filter((cue) => cue.status !== "skipped" && (!desk.stage_id || concernsStage(cue, desk.stage_id)));
    const entries = rows.map((cue) => ({ ...cue, stage: stages(world).find(cue.stage_id ?? "")?.name }));
    const calendar = calendarOf(event, entries, world.now());
    return c.body(calendar, 200, { "Content-Type": "text/calendar; charset=utf-8" });
  });
