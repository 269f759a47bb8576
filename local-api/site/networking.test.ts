/*
 * Runs the networking rules against a seeded world: making meeting times, booking and answering,
 * who is in the directory, and what happens when an event or exhibitor changes. Some tests call
 * the functions directly, others go through the API where a change has to set off something else.
 * Each test starts with a world of its own, so the numbered times, places and exhibitors are the
 * seeded ones. Emails are checked by reading the messages kept in that world, often just the last
 * one, so the order of steps matters.
 */
import { expect, test } from "vitest";
import { shiftClock } from "../../src/kernel/format/wall-clock.ts";
import { clockAt } from "../events/event-rules.ts";
import { messagesOf } from "../outside/messages.ts";
import { findItem } from "../sales/ledger.ts";
import { signIn } from "../test-client.ts";
import { fromApiTime } from "../times.ts";
import { World } from "../world.ts";
import { exhibitors } from "./exhibitors.ts";
import {
  addMeetingTimes,
  answerMeeting,
  attendeeProfiles,
  bookingsOfExhibitor,
  bookMeeting,
  meetingPlaces,
  meetings,
  meetingTimes,
  peopleAt,
  tablesInUse,
} from "./networking.ts";

/**
 * An hour in steps of 20 minutes gives three times.
 */
const block = { day: "2027-06-12", from: "10:00", to: "11:00", minutes: 20 };

test("meeting times are made by the clocks at the event, once", () => {
  const world = new World();
  expect(addMeetingTimes(world, "101", block)).toEqual({ added: 3, kept: 0, overlapping: 0 });
  expect(addMeetingTimes(world, "101", block)).toEqual({ added: 0, kept: 3, overlapping: 0 });
  // Only one 45-minute meeting fits into the hour. It crosses times that are there already but
  // equals none of them, so it is added and reported.
  expect(addMeetingTimes(world, "101", { ...block, minutes: 45 })).toEqual({ added: 1, kept: 0, overlapping: 1 });
  const starts = meetingTimes(world).all(({ starts_at }) => starts_at.startsWith("2027-06-12"));
  // The clocks at the event are an hour ahead of the stored time in June, so 10:00 there is kept
  // as 09:00.
  expect(starts[0]?.starts_at).toBe("2027-06-12 09:00:00");
  // Ten minutes hold no meeting of 20, so the count comes to 0.
  expect(() => addMeetingTimes(world, "101", { ...block, to: "10:10" })).toThrow("too short");
  expect(() => addMeetingTimes(world, "101", { ...block, day: "" })).toThrow("valid day");
});

test("a booked meeting gets a table that is free, and nobody is in two places", () => {
  const world = new World();
  const [first, second, third, fourth] = attendeeProfiles(world).all(({ eventId }) => eventId === "101");
  const places = meetingPlaces(world).all(({ eventId }) => eventId === "101");
  // With one table in each place, two meetings at the same time must go to two places.
  for (const place of places) place.table_count = 1;
  const ask = (from = first!, to = second!) =>
    bookMeeting(world, from, { to_id: Number(to.id), offered_time_ids: [5, 6] });
  // The first and last requests both go to the second person, so only one of them can be accepted
  // for the same time.
  const [one, other, last] = [ask(), ask(third, fourth), ask(third, second)];
  answerMeeting(world, one, "accept", 5);
  expect(messagesOf(world).all().at(-1)!.text).toMatch(
    /has accepted your meeting: \w+ \d+ \w+ at 17:20 · Gallery tables$/,
  );
  // Refused for the person and not for the tables, since the second place is still empty at this
  // point.
  expect(() => answerMeeting(world, last, "accept", 5)).toThrow("another meeting");
  answerMeeting(world, other, "accept", 5);
  expect([one.place_id, other.place_id]).toEqual([1, 2]);
  expect(tablesInUse(world, places[1]!)).toBe(1);
});

test("an exhibitor answers at one of the offered times", () => {
  const world = new World();
  const booking = bookingsOfExhibitor(world, "7").find(({ status }) => status === "requested")!;
  expect(booking.allowed_moves).toEqual(["accept", "decline"]);
  const meeting = meetings(world).find(booking.id)!;
  // Time 1 exists but isn't among those offered in this request, and the refusal leaves the
  // request open for the next line.
  expect(() => answerMeeting(world, meeting, "accept", 1)).toThrow("offered");
  answerMeeting(world, meeting, "accept", 8);
  expect(bookingsOfExhibitor(world, "7").at(-1)).toMatchObject({ status: "accepted", allowed_moves: ["cancel"] });
});

test("whoever has given their ticket back is in the directory no more", () => {
  const world = new World();
  const [first, second] = peopleAt(world, "101");
  // The profile itself stays in the table. The directory leaves it out because its ticket is no
  // longer live.
  findItem(world, second!.ticket_id)!.status = "refunded";
  expect(peopleAt(world, "101").map(({ id }) => id)).not.toContain(second!.id);
  expect(() => bookMeeting(world, first!, { to_id: Number(second!.id), offered_time_ids: [5] })).toThrow(
    "can't be met",
  );
});

test("whoever gets somebody else's ticket joins the directory as themselves, and a corrected name stays", async () => {
  const { world, get } = signIn();
  const [person] = peopleAt(world, "101");
  const { holder } = findItem(world, person!.ticket_id)!;
  const first = () => peopleAt(world, "101").find(({ ticket_id }) => ticket_id === person!.ticket_id);
  // One changed letter leaves the last name in common, so it still counts as the same person, and
  // the very same row is found.
  holder.firstName += "e";
  expect(first()).toBe(person);
  // Now no word of the name matches, so the old profile is hidden until the new holder joins.
  Object.assign(holder, { firstName: "Ottoline", lastName: "Quist" });
  expect(first()).toBeUndefined();
  await get(`/_outside/networking/join/${person!.ticket_id}`);
  // The company is null because nothing of the former holder's profile is passed on.
  expect(first()).toMatchObject({ name: "Ottoline Quist", company: null });
});

test("sessions and meeting times move with their event, and keep their hours when summer time has come", async () => {
  const { world, get, patch } = signIn();
  const event = world.events.find("101")!;
  const planned = async () => {
    const times = [(await get("event/101/sessions")).data, (await get("event/101/networking")).data.times].flat();
    // Compared as the clocks at the event show them, since the stored moments shift by an hour
    // with summer time.
    return times.map(({ starts_at }) => clockAt(event, new Date(fromApiTime(starts_at))));
  };
  // From January, 140 days lead past the start of summer time.
  const inSummer = (time: string) => shiftClock(time, { days: 140 });
  const before = await planned();
  const [startDate, endDate] = [event.startDate!, event.endDate!].map(inSummer);
  await patch("events/101", { startDate, endDate });
  expect(await planned()).toEqual(before.map(inSummer));
});

test("whoever is to meet an exhibitor hears where its stand is now, and that it isn't coming", async () => {
  const { world, patch } = signIn();
  const [from] = attendeeProfiles(world).all(({ eventId }) => eventId === "101");
  const own = () => meetings(world).all(({ exhibitor_id }) => exhibitor_id === 7);
  const lastMessage = () => messagesOf(world).all().at(-1);
  await patch("event/101/exhibitors/7", { booth_number: "Z9" });
  expect(lastMessage()?.text).toContain("Stand Z9");
  await patch("event/101/exhibitors/7", { status: "cancelled" });
  // The refusal comes before anything is entered, so the exhibitor still has just its two meetings
  // in the next check.
  expect(() => bookMeeting(world, from!, { exhibitor_id: 7, offered_time_ids: [8] })).toThrow("take no meeting");
  expect(own().map(({ status }) => status)).toEqual(["cancelled", "cancelled"]);
  // Calling off is what sends the last message, with the exhibitor's news as the reason.
  expect(lastMessage()).toMatchObject({
    subject: "Your meeting is cancelled",
    text: expect.stringContaining("Fennel Audio isn't coming."),
  });
});

test("an exhibitor that isn't coming no longer reads that it takes bookings", async () => {
  const { get, patch } = signIn();
  const sections = async () =>
    (await get("links/organisation/demo-exhibitor")).data.sections.map(({ key }: { key: string }) => key);
  expect(await sections()).toContain("meetings");
  await patch("event/101/exhibitors/7", { status: "cancelled" });
  expect(await sections()).not.toContain("meetings");
});

test("an exhibitor hears who would like to meet it, and that the organiser has called a meeting off", async () => {
  const { world, post } = signIn();
  const [from] = attendeeProfiles(world).all(({ eventId }) => eventId === "101");
  // For an exhibitor the email goes to its contact address, and the text begins with the name of
  // whoever asks.
  bookMeeting(world, from!, { exhibitor_id: 7, offered_time_ids: [8] });
  expect(messagesOf(world).all().at(-1)).toMatchObject({
    to: exhibitors(world).find("7")!.contact_email,
    text: expect.stringMatching(`^${from!.name}: \\w+ \\d+ January at `),
  });
  const [meeting] = meetings(world).all(({ exhibitor_id, status }) => exhibitor_id === 7 && status === "accepted");
  await post(`event/101/networking/meetings/${meeting!.id}/cancel`, { reason: "The hall opens later." });
  const told = messagesOf(world).all(({ subject }) => subject === "Your meeting is cancelled");
  // The ticket holder is told as well, so the exhibitor only has to be among those who got the
  // message.
  expect(told.map(({ to }) => to)).toContain(exhibitors(world).find("7")!.contact_email);
});
