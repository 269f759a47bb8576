/*
 * Builds meeting places, meeting times, attendee profiles and the meetings between them for two
 * events. Profiles come from tickets in the sales ledger, while the meetings are written out with
 * fixed ids. Those ids rely on the numbering in the other seeds, so a change to the count or order
 * there has to be carried into the meetings.
 */
import { MINUTE } from "../clock.ts";
import { seededHour } from "../events/event-rules.ts";
import { nameOf } from "../names.ts";
import { isLive } from "../sales/figures.ts";
import { salesOf } from "../sales/ledger.ts";
import { toApiTime } from "../times.ts";
import type { Seed } from "../workspace/collection.ts";
import type { meetingFields, meetingTimeFields, placeFields, profileFields } from "./networking.ts";

/**
 * The position sets the id ranges: times 1 to 8 and profiles 1 to 6 for "101", then times 9 to 16
 * and profiles from 7 for "108".
 */
const EVENTS = ["101", "108"];

export const seedPlaces: Seed<typeof placeFields> = () => [
  { id: "1", eventId: "101", name: "Gallery tables", table_count: 8 },
  { id: "2", eventId: "101", name: "Balcony Bar", table_count: 3 },
  { id: "3", eventId: "108", name: "Orchard tent", table_count: 12 },
];

/** Two hours before the doors; the last two are an exhibitor's own. */
export const seedMeetingTimes: Seed<typeof meetingTimeFields> = (world) =>
  EVENTS.flatMap((eventId, round) =>
    Array.from({ length: 8 }, (_, index) => {
      // Eight slots of 20 minutes follow each other without a gap. The first six fill two hours;
      // the last starts 140 minutes after the first.
      const start = seededHour(world, eventId, 16) + index * 20 * MINUTE;
      return {
        id: String(round * 8 + index + 1),
        eventId,
        exhibitor_id: index < 6 ? null : round ? 1 : 7,
        starts_at: toApiTime(start),
        ends_at: toApiTime(start + 20 * MINUTE),
      };
    }),
  );

const ABOUT: [job_title: string, company: string, interests: string, looking_for: string | null][] = [
  ["Promoter", "Harbour Nights", "New bands, Small rooms", "A support act for three dates in March"],
  ["Sound engineer", "Riverside Sessions", "Live sound", "Venues that care about their monitors"],
  ["Programmer", "Tidewater Theatre", "Folk, Talks", null],
  ["Journalist", "The Evening Circular", "New bands", "Somebody who remembers the first Lantern Hall"],
  ["Agent", "Brightmast", "Touring", "Rooms for 300 in the south-west"],
  ["Label manager", "Paper Moon Records", "Vinyl, New bands", null],
];

/** Each of them holds a ticket. */
export const seedProfiles: Seed<typeof profileFields> = (world) =>
  EVENTS.flatMap((eventId, round) => {
    // Takes the first live ticket of each order, or undefined where an order has none.
    const tickets = salesOf(world, eventId).orders.map(({ tickets }) => tickets.find(isLive));
    // The undefined ones go before the cut, so they don't use up a place. The cut keeps each index
    // within ABOUT. With fewer holders there are fewer profiles, and the second event's ids still
    // start at 7.
    const holders = tickets.filter((ticket) => ticket !== undefined).slice(0, ABOUT.length);
    return holders.map((ticket, index) => {
      const [job_title, company, interests, looking_for] = ABOUT[index]!;
      const about = { job_title, company, interests: interests.split(", "), looking_for };
      return {
        id: String(round * 6 + index + 1),
        eventId,
        ticket_id: ticket.id,
        name: nameOf(ticket.holder),
        ...about,
      };
    });
  });

/**
 * A meeting goes to another profile through to_id or to an exhibitor through exhibitor_id. An
 * accepted one has a time_id from its own offers: meeting 5 uses time 15, which belongs to
 * exhibitor 1.
 */
export const seedMeetings: Seed<typeof meetingFields> = () => [
  {
    id: "1",
    eventId: "101",
    from_id: 1,
    to_id: 5,
    status: "accepted",
    offered_time_ids: [1, 2],
    time_id: 1,
    place_id: 1,
  },
  {
    id: "2",
    eventId: "101",
    from_id: 2,
    to_id: 3,
    message: "Could we talk about your spring season?",
    offered_time_ids: [2, 3, 4],
  },
  { id: "3", eventId: "101", from_id: 4, exhibitor_id: 7, status: "accepted", offered_time_ids: [7], time_id: 7 },
  {
    id: "4",
    eventId: "101",
    from_id: 6,
    exhibitor_id: 7,
    message: "We need a small desk for a listening room.\nTwenty minutes will do.",
    offered_time_ids: [3, 8],
  },
  { id: "5", eventId: "108", from_id: 7, exhibitor_id: 1, status: "accepted", offered_time_ids: [15], time_id: 15 },
];
