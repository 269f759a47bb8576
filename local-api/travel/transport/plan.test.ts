/*
 * Exercises transport planning through the API, and checks both the answers and what then stands
 * in the world's tables and messages. Some tests first set rows directly with `Object.assign`, to
 * put trips at exact times that the seed doesn't have. The ids, and the days read from seeded
 * pickups, belong to the seed, so a change there can break a test without any change in planning.
 * Where a plan is refused for its warnings, `allow_warnings` carries it out all the same.
 */
import { expect, test } from "vitest";
import { momentAt } from "../../events/event-rules.ts";
import { messagesOf } from "../../outside/messages.ts";
import { shifts } from "../../people/shifts.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { World } from "../../world.ts";
import { hasPickup, travelReservations } from "../reservations.ts";

/**
 * The planning routes of event 101. Journeys, crew, shifts and links have paths of their own,
 * written out below.
 */
const path = "event/101/ground-transport";

// Depends on `warningsOn` sorting the planned row by its new time. In its old position it would be
// compared with the wrong neighbours.
test("a pickup is checked at its new time, also where it then comes after the driver's next one", async () => {
  const world = new World();
  const api = signIn(USERS.owner, world);
  const day = travelReservations(world).find("1")!.pickup_due_at!.slice(0, 10);
  const [first] = (await api.get(`${path}?day=${day}`)).data.pickups;
  const move = (time: string) => api.patch(`${path}/pickups/${first.id}`, { pickup_at: `${day} ${time}:00` });
  // Sent without `allow_warnings`, so the answer is the code of the refusal and not the pickup.
  expect(await move("16:30")).toMatchObject({ body: { code: "plan_warnings" } });
  expect(await move("19:00")).toMatchObject({ data: { pickup_at: `${day} 19:00:00` } });
});

test("a driver who fetches people when they land gets the pickup without a time of its own, and reads when", async () => {
  const { world, patch, post } = signIn();
  const pickup = travelReservations(world).find("1")!;
  const landing = `${pickup.pickup_due_at!.slice(0, 10)} 19:00:00`;
  // Without a pickup time of its own, the journey has just its flight to go by, and the landing is
  // put at a known hour.
  Object.assign(pickup, { pickup_due_at: null, segments: [{ ...pickup.segments[0], scheduled_arrival_at: landing }] });
  const { data } = await patch(`${path}/pickups/1`, { driver_id: 1 });
  // `arrives_at` is filled because this journey isn't outbound; for those it is null.
  expect(data).toMatchObject({ status: "assigned", arrives_at: landing });
  await post("event/101/travel-reservations/1/dispatch-driver");
  // Cut after the minutes, as the subject is expected to have "19:00" and needn't show seconds.
  expect(messagesOf(world).all().at(-1)!.subject).toContain(landing.slice(0, 16));
});

// Guards `workDayOf`. By calendar date, 23:45 and 00:50 would be two days with barely an hour
// between them, and 00:50 and 22:00 one day of more than 21 hours.
test("a driver's night goes on after midnight: it is neither a short rest nor, with the next evening, a long day", async () => {
  const { world, get } = signIn();
  const trips = travelReservations(world).all((row) => row.eventId === "101" && hasPickup(row));
  // The three times below need three trips to go to; with fewer, `trips[at]!` would fail with a
  // less helpful message.
  expect(trips.length).toBeGreaterThan(2);
  const times = ["2031-01-06 23:45:00", "2031-01-07 00:50:00", "2031-01-07 22:00:00"];
  // One name on all three makes them one driver's trips, which is how `warningsOn` groups them.
  times.forEach((pickup_due_at, at) =>
    Object.assign(trips[at]!, { pickup_due_at, pickup_driver_name: "Donna", pickup_status: "assigned" }),
  );
  const warnings = async () => (await get(`${path}?day=2031-01-07`)).data.warnings;
  expect(await warnings()).toEqual([]);
  // Now 15 minutes apart instead of 65, which is less than the drive takes.
  trips[0]!.pickup_due_at = "2031-01-06 23:55:00";
  trips[1]!.pickup_due_at = "2031-01-07 00:10:00";
  // The later trip is named first. It starts on the 7th, and so the clash shows on that day's plan
  // although the other trip is from the 6th.
  expect(await warnings()).toEqual([{ code: "driver_busy", trip_keys: [trips[1]!.id, trips[0]!.id] }]);
});

// Journeys and shuttles hold the driver's name as text. If the new name weren't carried over to
// them, the link's page would come up empty.
test("drivers keep their pickups, shuttles and link under a new name", async () => {
  const api = signIn(USERS.owner, new World());
  const before = (await api.get("links/driver-day/demo")).data;
  await api.patch(`${path}/drivers/1`, { name: "Donna Hill" });
  const after = (await api.get("links/driver-day/demo")).data;
  // `toMatchObject` also compares the length of arrays, so this asks for exactly two pickups and
  // one shuttle.
  expect(after).toMatchObject({ driver_name: "Donna Hill", pickups: [{}, {}], shuttles: [{}] });
  expect(after.pickups).toHaveLength(before.pickups.length);
});

test("a driver's link closes once another's name and number are typed over theirs", async () => {
  const { get, patch } = signIn(USERS.owner, new World());
  // Both name and number change, which `correctDriver` takes for another person. In the test
  // before, the number stayed and so did the link.
  await patch(`${path}/drivers/1`, { name: "Ines Duarte", phone: "+44 7700 900555" });
  expect(await get("links/driver-day/demo")).toMatchObject({ status: 410 });
});

test("a driver from the crew keeps their pickups when their name is corrected, and is told at their new number", async () => {
  const api = signIn(USERS.owner, new World());
  const day = travelReservations(api.world).find("1")!.pickup_due_at!.slice(0, 10);
  const plan = async () => (await api.get(`${path}?day=${day}`)).data;
  const { pickups, planner } = await plan();
  // Chosen by kind, because the name and number of such a driver come from the crew record and not
  // from the driver's row.
  const driver = planner.drivers.find(({ person_kind }: { person_kind: string }) => person_kind === "crew");
  // The warnings of this day aren't the subject here, so they are allowed.
  await api.patch(`${path}/pickups/${pickups[0].id}`, { driver_id: driver.id, allow_warnings: true });
  // Changes the crew record and not the roster, so the journey can learn of it just through the
  // `whenChanged` hook.
  await api.patch(`event/101/crew/${driver.person_id}`, { name: "Yusuf Kareem" });
  expect((await plan()).pickups[0].driver_name).toBe("Yusuf Kareem");
  // The number alone this time. It reaches those journeys that still have the old number next to
  // the driver's name.
  await api.patch(`event/101/crew/${driver.person_id}`, { phone: "+44 7700 900999" });
  expect(travelReservations(api.world).find(pickups[0].id)!.pickup_driver_phone).toBe("+44 7700 900999");
});

test("whoever fetches people and works on shifts can't do both at once", async () => {
  const { world, get, post, patch } = signIn();
  const [pickup] = travelReservations(world).all((row) => row.eventId === "101" && hasPickup(row));
  const steward = shifts(world).find("4")!;
  const day = steward.starts_at.slice(0, 10);
  // Puts a pickup without a driver on the day of the shift, so that assigning one is what causes
  // the clash.
  Object.assign(pickup!, { pickup_due_at: `${day} 18:00:00`, pickup_driver_name: null, pickup_status: "needed" });
  const assigned = { driver_id: 3, expected_version: pickup!.version };
  // A refusal leaves the pickup as it was: the same `expected_version` is sent again below, and
  // the warning after it shows that the second attempt went through.
  expect(await patch(`${path}/pickups/${pickup!.id}`, assigned)).toMatchObject({ body: { code: "plan_warnings" } });
  await patch(`${path}/pickups/${pickup!.id}`, { ...assigned, allow_warnings: true });
  // Other trips may have warnings on this day too, so the list is searched and not compared as a
  // whole.
  expect((await get(`${path}?day=${day}`)).data.warnings).toContainEqual({ code: "on_shift", trip_keys: [pickup!.id] });
  expect((await post(`${path}/replans`, { day })).data.proposal).not.toBeNull();

  // With the place given up, the driver can be a candidate for the shift again, and the pickup is
  // what still stands in the way.
  await patch("event/101/shifts/places/7", { status: "removed" });
  const { data } = await get("event/101/shifts/4/candidates");
  const joel = data.find((each: { person_name: string }) => each.person_name === "Joel Hartnett");
  // An array of one asks for exactly one clash, so the removed place mustn't count any more.
  expect(joel.clashes).toMatchObject([{ kind: "driving" }]);
});

// `shuttleHoursOf` gives one span per day, so a pause between two runs isn't free time.
test("whoever drives a shuttle fetches nobody between its runs, and has no shift then", async () => {
  const { world, get, patch } = signIn();
  const day = travelReservations(world).find("5")!.pickup_due_at!.slice(0, 10);
  const move = (time: string) => patch(`${path}/pickups/5`, { pickup_at: `${day} ${time}:00` });
  // A single warning is expected: the shuttle's hours are reported under the same code as a shift.
  expect(await move("13:45")).toMatchObject({ body: { data: { warnings: [{ code: "on_shift" }] } } });
  expect(await move("14:00")).toMatchObject({ status: 200 });

  const steward = shifts(world).find("4")!;
  // Splits the start of the shift into a day and an "HH:MM", the two forms in which a shuttle has
  // its own.
  const [first_day, first_at] = steward.starts_at.slice(0, 16).split(" ");
  await patch("event/101/shifts/places/7", { status: "removed" });
  // Equal first and last times make one round, a run out and a run back, which starts together
  // with the shift.
  const times = { first_day, last_day: first_day, first_at, last_at: first_at };
  await patch(`${path}/shuttles/1`, { driver_name: "Joel Hartnett", ...times });
  const { data } = await get("event/101/shifts/4/candidates");
  const joel = data.find((each: { person_name: string }) => each.person_name === "Joel Hartnett");
  expect(joel.clashes).toMatchObject([{ kind: "driving" }]);
});

test("a shuttle's runs that have left stay in their place when its timetable changes", async () => {
  const { world, get, post, patch } = signIn();
  const day = travelReservations(world).find("1")!.pickup_due_at!.slice(0, 10);
  const run = { starts_at: `${day} 09:30:00`, direction: "back" };
  const sent = { subject_kind: "shuttle_run", subject_id: 1, ...run };
  const runs = async () => (await get(`${path}?day=${day}`)).data.shuttles[0].runs;
  await post(`${path}/marks`, { ...sent, action: "departed", passengers: 40 });
  // From 09:00 the new interval gives 09:00, 09:20 and 09:40, so no planned run is at 09:30 any
  // more and the one that left must come from its stored copy.
  await patch(`${path}/shuttles/1`, { every_minutes: 40, from_place: "Station" });
  // Sorted by time, the stored run is third, between 09:20 and 09:40.
  const [, , kept, next] = await runs();
  // Keeps the destination it had when it left, while the run after it already starts from the new
  // place.
  expect(kept).toMatchObject({ ...run, status: "departed", passengers: 40, to: "Mooring House Hotel" });
  expect(next).toMatchObject({ starts_at: `${day} 09:40:00`, status: "planned", from: "Station" });
  // Taking the mark back removes the stored run, and the present timetable has none at that time
  // to put in its place.
  await post(`${path}/marks`, { ...sent, action: "undone" });
  expect(await runs()).not.toContainEqual(expect.objectContaining(run));
});

test("a pickup needs another driver once the volunteer who drives is declined, whose link closes", async () => {
  const { world, post, get, patch } = signIn();
  const [pickup] = travelReservations(world).all((row) => row.eventId === "101" && hasPickup(row));
  // The name is that of a volunteer on the roster. Declining them has to find the pickup by this
  // name.
  Object.assign(pickup!, { pickup_driver_name: "Joel Hartnett", pickup_status: "assigned" });
  const link = { kind: "driver_day", driver_name: "Joel Hartnett", expires_in_days: 7 };
  const { data } = await post("event/101/share-links", link);
  await patch("event/101/volunteers/4", { status: "declined" });
  // `pickup` is the row in the table and not a copy, so it shows the change without being read
  // again.
  expect(pickup).toMatchObject({ pickup_driver_name: null, pickup_status: "needed" });
  expect((await get(`links${data.path}`)).status).toBe(410);
});

test("a driver's link opens on today, and a shuttle's runs after midnight stand with the next day", async () => {
  const world = new World();
  const api = signIn(USERS.owner, world);
  const opened = async (query = "") => (await api.get(`links/driver-day/demo${query}`)).data;
  const { day, shuttles } = await opened();
  // Noon of the day first shown, on the event's clock, so that "today" is a day with runs.
  world.clock.moveTo(momentAt(world.events.find("101")!, `${day} 12:00:00`));
  const { route } = shuttles[0];
  // The route's last day is today, so the runs after midnight fall on a date beyond it.
  await api.patch(`${path}/shuttles/${route.id}`, { first_at: "22:00", last_at: "01:00", last_day: day });

  const starts = (page: typeof shuttles) =>
    page[0].runs.map((run: { starts_at: string }) => run.starts_at.slice(11, 16));
  const today = await opened();
  expect(today.day).toBe(day);
  // With hourly runs from 22:00, the run back at 23:30 is the last before midnight.
  expect(starts(today.shuttles).at(-1)).toBe("23:30");
  // The following day has to be among the driver's days even though the route no longer starts on
  // it.
  const next = today.days[today.days.indexOf(day) + 1];
  // The out runs at 00:00 and 01:00 with their runs back, the last of which leaves after
  // `last_at`.
  expect(starts((await opened(`?day=${next}`)).shuttles)).toEqual(["00:00", "00:30", "01:00", "01:30"]);
});

test("a driver reads that a shuttle's run has another time, and drives no guests to a cancelled event", async () => {
  const { get, post, patch } = signIn();
  const opened = async () => (await get("links/driver-day/demo")).data;
  // Keeps the runs as the driver's open page has them, before the timetable changes.
  const [{ route, runs }] = (await opened()).shuttles;
  const { starts_at, direction } = runs[0];
  const leave = { subject_kind: "shuttle_run", subject_id: route.id, action: "departed", starts_at, direction };
  await patch(`${path}/shuttles/${route.id}`, { first_at: "18:10" });
  // The mark is for a run at its old time, which the timetable no longer has, so it's answered as
  // a conflict and not taken as departed.
  expect(await post("links/driver-day/demo/marks", leave)).toMatchObject({ status: 409 });
  await post("events/101/cancel");
  const { shuttles, pickups } = await opened();
  // Pickups remain after the cancellation, since `groundDayOf` drops the shuttles alone.
  expect([shuttles.length, pickups.length > 0]).toEqual([0, true]);
});

test("a driver's link marks that driver's trips alone, and one to every trip marks all", async () => {
  const world = new World();
  const { post, get } = signIn(USERS.owner, world);
  const [donnas] = (await get("links/driver-day/demo")).data.pickups;
  // Makes a link for the given driver, or for every trip with null, and tries the same pickup
  // through it.
  const markWith = async (driver_name: string | null) => {
    const { data } = await post("event/101/share-links", { kind: "driver_day", driver_name, expires_in_days: 7 });
    const sent = { subject_kind: "pickup", subject_id: donnas.id, action: "dropped_off" };
    return (await post(`links${data.path}/marks`, sent)).status;
  };
  // The calls run one after another. The third marks a pickup that the second has already marked,
  // and that's accepted too.
  expect([await markWith("Yusuf Demir"), await markWith("Donna Marsh"), await markWith(null)]).toEqual([404, 200, 200]);
});

test("a driver's link opens on their pickups at an event that somebody has made", async () => {
  const { post, get } = signIn(USERS.owner, new World());
  const copy = { displayName: "Once more", startDate: "2031-05-03 19:00:00", endDate: "2031-05-03 23:00:00" };
  const { id } = (await post("events/101/duplicate", { data: { attributes: copy } })).data;
  // A day before the event begins, so that a page which opened on the event's own day would fail.
  const pickup = { pickup_status: "assigned", pickup_driver_name: "Jo", pickup_due_at: "2031-05-02 10:00:00" };
  await post(`event/${id}/travel-reservations`, { traveler_name: "Mira", ...pickup });
  const { data } = await post(`event/${id}/share-links`, { kind: "driver_day", driver_name: "Jo", expires_in_days: 7 });
  // The event's day isn't listed, because this driver has nothing on it.
  expect((await get(`links${data.path}`)).data).toMatchObject({
    day: "2031-05-02",
    days: ["2031-05-02"],
    pickups: [{ traveller_name: "Mira" }],
  });
});

test("a pickup with another driver, time or place is still to be told, unless whoever changes it has said so", async () => {
  const world = new World();
  const api = signIn(USERS.owner, world);
  const journey = travelReservations(world).find("1")!;
  const journeys = "event/101/travel-reservations/1";
  // Dispatches before each change, so every case starts from "sent" and shows the effect of its
  // own change alone.
  const changed = async (change: () => Promise<unknown>) => {
    await api.post(`${journeys}/dispatch-driver`);
    expect(journey.driver_dispatch_status).toBe("sent");
    await change();
    return journey.driver_dispatch_status;
  };
  const plan = (body: object) => api.patch(`${path}/pickups/1`, { ...body, allow_warnings: true });
  // Another driver hasn't heard of the pickup yet.
  expect(await changed(() => plan({ driver_id: 2 }))).toBe("not_sent");
  // The number of bags isn't part of what the driver must be told again.
  expect(await changed(() => plan({ bags: 4 }))).toBe("sent");
  expect(await changed(() => api.post(`${path}/pickups/1/flight-late`, { minutes: 20 }))).toBe("not_sent");
  expect(await changed(() => api.patch(journeys, { pickup_location: "Gate 2" }))).toBe("not_sent");
  const told = { pickup_location: "Gate 3", driver_dispatch_status: "acknowledged" };
  // A status sent along with the new place wins over the reset to "not_sent".
  expect(await changed(() => api.patch(journeys, told))).toBe("acknowledged");
  // A corrected name leaves the number as it is, so the text that was sent still holds.
  expect(await changed(() => api.patch(`event/101/crew/7`, { name: "Yusuf Kareem" }))).toBe("sent");
});

test("a driver who was told of a pickup reads once that it isn't theirs any more", async () => {
  // `delete` is a reserved word in TypeScript and can't name a variable.
  const { world, post, patch, delete: remove } = signIn();
  const journeys = "event/101/travel-reservations/1";
  const [donna, yusuf] = ["+44 7700 900121", "+44 7700 900116"];
  await post(`${journeys}/dispatch-driver`);
  // A new time sends nothing by itself: the first driver's next text is the one that the pickup is
  // no longer theirs.
  await patch(`${path}/pickups/1`, { pickup_at: "2031-01-06 18:00:00", allow_warnings: true });
  await patch(`${path}/pickups/1`, { driver_id: 2, allow_warnings: true });
  // This driver is never told of the pickup, so no text is expected when it goes to another again.
  await patch(`${path}/pickups/1`, { driver_id: 3, allow_warnings: true });
  await patch(`${path}/pickups/1`, { driver_id: 2, allow_warnings: true });
  await post(`${journeys}/dispatch-driver`);
  await remove(journeys);
  // Keeps texts to phone numbers and leaves out messages with another kind of address.
  const texts = messagesOf(world).all(({ to }) => to.startsWith("+"));
  // Cut at the first comma, so that time and place don't matter here.
  expect(texts.map(({ to, subject }) => `${to} ${subject.split(",")[0]}`)).toEqual([
    `${donna} Pickup: Mira Solberg`,
    `${donna} No longer yours: Mira Solberg`,
    `${yusuf} Pickup: Mira Solberg`,
    `${yusuf} Cancelled: Mira Solberg`,
  ]);
});

test("whoever waits for a pickup reads that it has another time, or is cancelled", async () => {
  const { world, post, patch } = signIn();
  const [journeys, manager] = ["event/101/travel-reservations/1", "+44 7700 900555"];
  const was = travelReservations(world).find("1")!.pickup_due_at!.slice(0, 16);
  await patch(journeys, { pickup_notification_recipients: [{ name: "Ola Dahl", phone: manager }] });
  await post(`${journeys}/dispatch-driver`);
  // A second dispatch without a change repeats the message, and doesn't mention an earlier time.
  await post(`${journeys}/dispatch-driver`);
  // Nothing goes out until the next dispatch, which names the old time along with the new one.
  await patch(journeys, { pickup_due_at: "2031-01-06 18:00:00" });
  await post(`${journeys}/dispatch-driver`);
  // Who drives doesn't concern whoever waits, and no message is expected for it.
  await patch(journeys, { pickup_driver_name: "Yusuf Karim" });
  // A cancellation is told at once, without a dispatch.
  await patch(journeys, { pickup_status: "cancelled" });
  const texts = messagesOf(world).all(({ to }) => to === manager);
  expect(texts.map(({ subject }) => subject)).toEqual([
    `Pickup: Mira Solberg, ${was}, Bristol Airport, arrivals`,
    `Pickup: Mira Solberg, ${was}, Bristol Airport, arrivals`,
    `Pickup: Mira Solberg, 2031-01-06 18:00, Bristol Airport, arrivals (no longer ${was})`,
    "Cancelled: Mira Solberg, 2031-01-06 18:00, Bristol Airport, arrivals",
  ]);
});
