/*
 * Exercises the event routes through a test client, from creating and publishing to moving dates,
 * brands and time zones. Most requests go through one helper that wraps the attributes and boils
 * the answer down. What an event's change does elsewhere is read from the tables of the client's
 * world or from other routes: programme days, shifts, cues, load-in and meals. The tests lean on
 * seeded events such as 101 and 103, and each starts from a new sign-in.
 */
import { beforeEach, expect, test } from "vitest";
import { shiftClock } from "../../src/kernel/format/wall-clock.ts";
import { publishedEntries } from "../artists/lineup.ts";
import { eventDays, programmingItems } from "../artists/programme.ts";
import { cuesOn } from "../people/cues.ts";
import { isLocked } from "../people/show-day/cue-routes.ts";
import { shifts } from "../people/shifts.ts";
import { USERS } from "../seed.ts";
import { loadInSlots } from "../site/traders/load-in.ts";
import { signIn, type Client } from "../test-client.ts";
import { fromApiTime } from "../times.ts";
import { daysInWords } from "./event-day.ts";
import { clockAt } from "./event-rules.ts";

let api: Client;
// The void keeps the hook from returning the client, since Vitest treats a function returned from
// beforeEach as clean-up.
beforeEach(() => void (api = signIn()));

/**
 * Sends no body when there are no attributes. Of the refused fields it keeps only the names, which
 * is what the tests compare.
 */
async function ask(method: string, path: string, attributes?: object, { user = USERS.owner, key = "" } = {}) {
  const body = attributes && { data: { attributes } };
  const { status, data, fields } = await api.as(user).send(method, `events${path}`, body, { "Idempotency-Key": key });
  return { status, id: data?.id, event: data?.attributes, fields: Object.keys(fields) };
}

/**
 * The name is one whose plain slug is already taken in the seed, which is why the first test
 * expects the ending "-2".
 */
const draft = { owner: "10", displayName: "The Velvet Foxes", flagDraft: true };

test("a create that is retried makes one draft, with a free slug and its brand's currency", async () => {
  // The awaits inside the array run one after the other, so the second request is a retry of a
  // finished one.
  const [first, again] = [await ask("POST", "", draft, { key: "k" }), await ask("POST", "", draft, { key: "k" })];
  expect(again.id).toBe(first.id);
  expect(first.event).toMatchObject({ status: "draft", slug: "the-velvet-foxes-2", currency: { symbol: "£" } });
  // The same content under another key is a new event: the key decides, not the attributes.
  expect((await ask("POST", "", draft, { key: "other" })).id).not.toBe(first.id);
  expect((await ask("POST", "", draft, { user: USERS.promoter })).status).toBe(403);
});

test("a draft is published only once it is finished, which needs its dates", async () => {
  const { id } = await ask("POST", "", draft);
  expect((await ask("PUT", `/${id}/status`, { status: "published" })).status).toBe(422);
  // Taking the draft flag off is what asks for the dates, and both missing ones are named at once.
  expect((await ask("PATCH", `/${id}`, { flagDraft: false })).fields).toEqual(["startDate", "endDate"]);
  // The start is sent with a T and comes back with a space, as the last expectation shows.
  await ask("PATCH", `/${id}`, { flagDraft: false, startDate: "2090-01-01T19:00:00", endDate: "2090-01-01T23:00:00Z" });
  const { event } = await ask("PUT", `/${id}/status`, { status: "published" });
  expect(event).toMatchObject({ status: "published", startDate: "2090-01-01 19:00:00" });
});

test("the days of an event's programme are its own, and move with it until somebody plans them otherwise", async () => {
  const dates = { startDate: "2090-06-11 12:00:00", endDate: "2090-06-13 02:00:00" };
  const { id } = await ask("POST", "", { ...draft, ...dates });
  // Read again at each call, because every change of the event may add, drop or alter days.
  const daysOf = () => eventDays(api.world).all(({ eventId }) => eventId === id);
  // The end at 02:00 on the 13th belongs to the night of the 12th, so there are two days and not
  // three.
  expect(daysOf()).toMatchObject([
    { date: "2090-06-11", start_time: "12:00", end_time: "02:00" },
    { date: "2090-06-12", start_time: "12:00", end_time: "02:00" },
  ]);
  // An exhibition lasts all summer.
  await ask("PATCH", `/${id}`, { endDate: "2090-09-30 18:00:00" });
  expect(daysOf().at(-1)).toMatchObject({ date: "2090-09-30", end_time: "18:00" });
  await ask("PATCH", `/${id}`, { endDate: "2090-06-11 23:00:00" });
  expect(daysOf()).toMatchObject([{ date: "2090-06-11", end_time: "23:00" }]);
  // Changing the row directly stands for somebody's own planning. After that, giving the event its
  // two days back adds no second day and leaves 15:00 alone.
  eventDays(api.world).change(daysOf()[0]!.id, { start_time: "15:00" });
  await ask("PATCH", `/${id}`, dates);
  expect(daysOf()).toMatchObject([{ date: "2090-06-11", start_time: "15:00" }]);
});

test("a day that gets another date takes along what is planned on it, with its night", async () => {
  const { world, get, post, put } = api;
  const [show] = eventDays(world).all(({ eventId, day_kind }) => eventId === "101" && day_kind === "show");
  const { date } = show!;
  // The show moves by two days, so a shift that ended on the next morning, day 1, has to end on
  // day 3.
  const [inTwoDays, morning, laterMorning] = [2, 1, 3].map((days) => shiftClock(date, { days })) as [
    string,
    string,
    string,
  ];
  const [shift] = shifts(world).all(({ eventId, starts_at }) => eventId === "101" && starts_at.startsWith(date));
  // Edits the stored row in place to make it cross midnight; the same object is checked again
  // after the move.
  Object.assign(shift!, { starts_at: `${date} 22:00:00`, ends_at: `${morning} 07:00:00` });
  // The first item is taken as the rehearsal, which isn't on the show's date and must stay put;
  // the others are the sets that move.
  const [rehearsal, ...sets] = programmingItems(world).all(({ eventId }) => eventId === "101");
  const before = rehearsal!.start_at;
  // Counted before the move, so that the new date can be held to the same number of cues.
  const planned = cuesOn(world, "101", date);
  const { stage_id } = planned[0]!;
  await post("event/101/show-day/lock", { day: date, stage_id });
  // A deep copy, so that a change made in place to the published entries would show up in the
  // comparison.
  const published = structuredClone(publishedEntries(world, "101"));
  await put(`event/101/event-days/${show!.id}`, { ...show!, date: inTwoDays });
  expect(shift).toMatchObject({ starts_at: `${inTwoDays} 22:00:00`, ends_at: `${laterMorning} 07:00:00` });
  // The Set folds all the sets' dates together, so a single one left behind would add a second
  // date and fail.
  expect(new Set(sets.map(({ start_at }) => start_at.slice(0, 10)))).toEqual(new Set([inTwoDays]));
  expect(cuesOn(world, "101", inTwoDays)).toHaveLength(planned.length);
  expect(isLocked(world, { eventId: "101", day_date: inTwoDays, stage_id })).toBe(true);
  // The public hears of it when the line-up is published again, and so do ticket holders.
  expect(publishedEntries(world, "101")).toEqual(published);
  expect(rehearsal!.start_at).toBe(before);
  const cooked = (await get("event/101/meals/summary")).data.days.map(({ day }: { day: string }) => day);
  expect([date, inTwoDays].map((day) => cooked.includes(day))).toEqual([false, true]);
});

test("the kitchen cooks on an event's own days, and not on the days before", async () => {
  const { days, day } = (await api.get("event/102/meals/summary")).data;
  expect(days).toMatchObject([{ day }]);
});

test("load-in keeps its hour by the venue's clocks, in another time zone and once the clocks have changed", async () => {
  const { world } = api;
  const [slot] = loadInSlots(world).all(({ eventId }) => eventId === "101");
  // Looks the event up at each call so that a changed time zone counts, and cuts the hours and
  // minutes out of the local time.
  const hour = () => clockAt(world.events.find("101")!, new Date(fromApiTime(slot!.starts_at))).slice(11, 16);
  const first = hour();
  await ask("PATCH", "/101", { timezone: "Europe/Athens" });
  expect(hour()).toBe(first);
  // Moves the event into summer: the load-in must follow to the new date while its local hour
  // stays.
  await ask("PATCH", "/101", { startDate: "2090-06-11 19:00:00", endDate: "2090-06-11 23:00:00" });
  expect([slot!.starts_at.slice(0, 10), hour()]).toEqual(["2090-06-11", first]);
});

// The first row shows that slugs are compared without regard to capitals.
test.each([
  ["103", { slug: "The-Velvet-Foxes" }, "slug"],
  ["103", { slug: "winter-lights-members" }, "slug"],
  ["103", { timezone: "Mars/Olympus" }, "timezone"],
  ["101", { currency: "EUR" }, "currency"],
  ["107", { startDate: "2020-01-01 10:00:00" }, "startDate"],
])("event %s refuses %o", async (id, change, field) => {
  expect((await ask("PATCH", `/${id}`, change)).fields).toEqual([field]);
});

test("a save sets nothing that is the platform's, and bank details stay with those who run the event", async () => {
  // The first two are ignored without an error, while the account number is stored among the
  // banking details.
  const change = { status: "published", hasSales: true, accountNumber: "1234" };
  const { event } = await ask("PATCH", "/103", change);
  expect(event).toMatchObject({ status: "unpublished", bankingDetails: { accountNumber: "1234" } });
  expect(event.hasSales).toBeUndefined();
  // Searches the whole answer as text, so the number would be found under whatever key it turned
  // up.
  expect(JSON.stringify(await ask("GET", "/103", undefined, { user: USERS.promoter }))).not.toContain("1234");
});

test("a scheduled event is published when its time has come", async () => {
  expect((await ask("PUT", "/103/status", { status: "scheduled", scheduled_at: "2001-01-01T10:00:00" })).status).toBe(
    422,
  );
  // The first of July next year is always ahead. At an hour of summer time, 10:00 by the event's
  // clock is 09:00 UTC, the moment the clock is moved to.
  const summer = `${new Date().getFullYear() + 1}-07-01`;
  await ask("PUT", "/103/status", { status: "scheduled", scheduled_at: `${summer}T10:00:00` });
  api.world.clock.moveTo(new Date(`${summer}T09:00:00Z`));
  expect((await ask("GET", "/103")).event.status).toBe("published");
});

test("an event moves to the brand that its attributes name, for a user who may give that brand events", async () => {
  // The producer's refusal comes first, while the event still belongs to its old brand.
  expect((await ask("PATCH", "/103", { owner: "11" }, { user: USERS.producer })).status).toBe(403);
  await ask("PATCH", "/103", { owner: "11" });
  expect(api.world.events.find("103")?.ownerId).toBe("11");
});

test.each([
  ["brands=11", ["105", "108"]],
  ["brands[]=10&brands[]=71&search_query=velvet", ["102"]],
  ["brands=10&search_query=northlight", []],
])("the list with ?%s", async (query, ids) => {
  expect((await api.get(`events?${query}`)).data.map(({ id }: { id: string }) => id)).toEqual(ids);
});

// An end at 03:00 still counts as the evening before, one at 12:00 makes a second day, and no end
// leaves the first day alone.
test.each([
  ["2027-01-06 03:00:00", "5 January 2027"],
  ["2027-01-06 12:00:00", "5–6 January 2027"],
  ["2027-01-07 03:00:00", "5–6 January 2027"],
  ["", "5 January 2027"],
])("an event from the afternoon of 5 January to %j is on %s", (endDate, days) => {
  // The formatted range may have spaces around its dash, thin ones included, so they are removed
  // before comparing.
  expect(daysInWords({ startDate: "2027-01-05 16:00:00", endDate }).replace(/\s–\s/, "–")).toBe(days);
});
