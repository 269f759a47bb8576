/*
 * Sends requests to the desks' routes in the demo world and checks what comes back. Each test gets
 * a client, its world and the desk's two paths from doorsOf, then sets the scene by changing rows
 * or moving that world's clock. The first path acts as the signed-in user and the second as the
 * link, which has its own zone and its own right to override. Where a test posts, a key whose
 * action was done gets the same answer again, so a new attempt needs a new key.
 */
import { expect, test } from "vitest";
import { DAY } from "../clock.ts";
import { momentAt } from "../events/event-rules.ts";
import { cues } from "../people/cues.ts";
import { passes, passTypes } from "../people/passes.ts";
import { salesOf } from "../sales/ledger.ts";
import type { Order } from "../sales/records.ts";
import { signIn } from "../test-client.ts";
import { ticketTypes } from "../tickets/inventory.ts";
import { fromApiTime, toApiDay } from "../times.ts";

/** The same desk behind its two doors. */
function doorsOf(kind: string) {
  const api = signIn();
  return { api, doors: ["event/101/desk", `links/desk/demo-${kind}`], world: api.world };
}

test("a ticket is checked in once, its badge needs a reason from the second on, whichever door the desk has", async () => {
  const { api, doors, world } = doorsOf("registration");
  // Two valid tickets, one for each door: once the first round has checked in the first, its card
  // would no longer offer check_in alone.
  const [one, other] = salesOf(world, "101").orders.flatMap(({ tickets }) =>
    tickets.filter((t) => t.status === "valid"),
  );
  for (const [index, path] of doors.entries()) {
    const ticket_id = [one, other][index]!.id;
    const found = await api.get(`${path}/registration?search=${ticket_id}`);
    expect(found.data).toMatchObject({ found_by: "code", cards: [{ allowed_actions: ["check_in"] }] });
    const checkIn = (request_key: string) => api.post(`${path}/registration/check-in`, { ticket_id, request_key });
    // The second call repeats the key and so hears checked_in again, as a client that lost the
    // first answer needs. Key b below is a new attempt.
    for (const key of ["a", "a"]) expect((await checkIn(key)).data).toMatchObject({ outcome: "checked_in" });
    // A copied ticket's card lets the desk ask, and so hear when it was let in.
    const copied = await api.get(`${path}/registration?search=${ticket_id}`);
    expect(copied.data.cards[0].allowed_actions).toEqual(["check_in", "print", "reprint"]);
    expect((await checkIn("b")).data).toMatchObject({ outcome: "already_checked_in" });
    const print = (request_key: string, reason?: string) =>
      api.post(`${path}/registration/print`, { ticket_id, request_key, reason });
    for (const key of ["c", "c"]) expect((await print(key)).data).toMatchObject({ print: { print_number: 1 } });
    expect(await print("d")).toMatchObject({
      body: { code: "already_printed", data: { prints: [{ kind: "print" }] } },
    });
    // The refused attempt left key d free, so the same key goes through once a reason comes with
    // it, and this badge counts as the second.
    expect((await print("d", "Lost it")).data).toMatchObject({ badge: { print_number: 2 } });
  }
});

test("a desk says that a ticket is still to be paid or approved", async () => {
  const { api, doors, world } = doorsOf("registration");
  const [{ tickets }] = salesOf(world, "101").orders.filter(({ status }) => status === "Pending") as [Order];
  const sent = { ticket_id: tickets[0]!.id, request_key: "a" };
  const { data } = await api.post(`${doors[0]}/registration/check-in`, sent);
  expect(data).toMatchObject({ outcome: "refused", refusal: "pending", card: { state: "pending" } });
});

test("a desk says that a ticket is for another day", async () => {
  const { api, doors, world } = doorsOf("registration");
  const ticket = salesOf(world, "101").orders.flatMap(({ tickets }) => tickets.filter((t) => t.status === "valid"))[0]!;
  // The ticket itself stays valid; its type's start of check-in is what refuses it. The clock
  // isn't moved, so the test relies on the world opening on a different day from the event's
  // start.
  ticketTypes(world).find(ticket.typeId)!.checkInStart = world.events.find("101")!.startDate!;
  const sent = { ticket_id: ticket.id, request_key: "a" };
  const { data } = await api.post(`${doors[0]}/registration/check-in`, sent);
  expect(data).toMatchObject({ outcome: "refused", refusal: "wrong_day", card: { allowed_actions: ["check_in"] } });
});

test("the desk finds a table by the name of any guest at it", async () => {
  const { api, doors, world } = doorsOf("registration");
  const table = salesOf(world, "101").orders.flatMap(({ tickets }) => tickets.filter((t) => t.attendees))[0]!;
  const found = await api.get(`${doors[0]}/registration?search=${table.attendees!.at(-1)!.email}`);
  expect(found.data.cards).toMatchObject([{ ticket_id: table.id }]);
});

test("of a company whose tickets all bear one name, those who are still to come are listed first", async () => {
  const { api, doors, world } = doorsOf("registration");
  const tickets = salesOf(world, "101").orders.flatMap((order) => order.tickets);
  // These 25 are more than the 20 cards that are shown, so a list in the ledger's order would have
  // nobody who is still to come.
  for (const ticket of tickets.slice(0, 25)) ticket.status = "checked in";
  const found = await api.get(`${doors[0]}/registration?search=example`);
  // The arrays must match in length, so 20 cards are expected; the 19 empty objects match whatever
  // follows the first.
  expect(found.data).toMatchObject({ capped: true, cards: [{ state: "not_checked_in" }, ...Array(19).fill({})] });
});

test("a gate's link keeps to its own zone, and goes past no refusal", async () => {
  const { api, doors } = doorsOf("staff-gate");
  // Zone 0 is the site's entrance. The user's door takes it as sent, while the link's door puts
  // its own zone 1011 in its place.
  const scan = { code: "PASS-101-31", zone_id: "0", direction: "in", request_key: "a" };
  const [here, byLink] = doors.map((path) => (more: object) => api.post(`${path}/gate/scans`, { ...scan, ...more }));
  expect((await here!({})).data).toMatchObject({ result: "allowed", scan: { person_name: "Ada Birch" } });
  const typed = { code: "pass-101-31", request_key: "typed" };
  expect((await here!(typed)).data).toMatchObject({ result: "allowed" });
  // Key a is new here, because the gate keeps keys apart by who scans. The pass doesn't open zone
  // 1011.
  expect((await byLink!({})).data).toMatchObject({ result: "refused", refusals: ["wrong_zone"] });
  // One reason, two outcomes: the demo gate's link has can_override false and gets a 403 before
  // anything is recorded, while the user goes past the same wrong zone.
  const anyway = { request_key: "b", override_reason: "Asked Rosa" };
  expect(await byLink!(anyway)).toMatchObject({ status: 403 });
  expect((await here!({ ...anyway, zone_id: "1011" })).data).toMatchObject({ result: "overridden" });
  expect(await api.get("links/desk/demo-staff-gate/passes?search=ada")).toMatchObject({
    body: { code: "not_this_desk" },
  });
});

test("nobody gets in outside the hours of their pass type, or to a zone that was deleted", async () => {
  const { api, world } = doorsOf("staff-gate");
  const event = world.events.find("101")!;
  const { access } = passTypes(world).all(({ credential_id }) => credential_id === 1011)[0]!;
  const scanAt = async (time: string, more = {}) => {
    world.clock.moveTo(momentAt(event, `${event.startDate!.slice(0, 10)} ${time}:00`));
    // A random key makes each call a scan of its own; a fixed one would bring back the first
    // answer.
    const scan = { code: "PASS-101-1", zone_id: "1011", direction: "in", request_key: crypto.randomUUID(), ...more };
    return (await api.post("event/101/desk/gate/scans", scan)).data.refusals;
  };
  const wrong = ["wrong_time"];
  // Without an end, 18:00 still holds at 02:00, as the night isn't over, but not at 06:00. From
  // 20:00 until 04:00 runs past midnight, so 22:30 is inside and 06:01 is outside. The times don't
  // go back from one case to the next, so the clock moves forward.
  const cases: [from: string | null, until: string | null, time: string, refusals: string[]][] = [
    ["18:00", null, "02:00", []],
    ["18:00", null, "06:00", wrong],
    ["20:00", "04:00", "06:01", wrong],
    ["08:00", "14:00", "07:59", wrong],
    ["08:00", "14:00", "08:00", []],
    [null, "14:00", "14:01", wrong],
    [null, "02:00", "22:30", []],
    ["20:00", "04:00", "22:30", []],
    ["08:00", "14:00", "22:31", wrong],
  ];
  for (const [valid_from_time, valid_until_time, time, refusals] of cases) {
    Object.assign(access, { valid_from_time, valid_until_time });
    expect([time, await scanAt(time)]).toEqual([time, refusals]);
  }
  // The hours are still 08:00 to 14:00 from the last case, which would refuse an entry; going out
  // isn't checked.
  expect(await scanAt("22:32", { direction: "out" })).toEqual([]);
  // With the hours cleared, the deleted zone is what is left to refuse. Zone 0 isn't looked up, so
  // the entrance stays open.
  Object.assign(access, { valid_from_time: null, valid_until_time: null });
  await api.delete("event/101/zones/1011");
  expect(await scanAt("22:33")).toEqual(["wrong_zone"]);
  expect(await scanAt("22:34", { zone_id: "0" })).toEqual([]);
});

test("an issued pass whose type is deleted is good for no more days or hours than before", async () => {
  const { api, world } = doorsOf("staff-gate");
  const event = world.events.find("101")!;
  const night = event.startDate!.slice(0, 10);
  const type = passTypes(world).all(({ credential_id }) => credential_id === 1011)[0]!;
  // The limits are set before the type is deleted: afterwards the gate falls back on the pass's
  // own fields, which must hold the same days and hours.
  Object.assign(type.access, { valid_dates: [night], valid_from_time: "08:00", valid_until_time: "14:00" });
  const scanAt = async (time: string) => {
    world.clock.moveTo(momentAt(event, `${time}:00`));
    const scan = { code: "PASS-101-1", zone_id: "0", direction: "in", request_key: time };
    return (await api.post("event/101/desk/gate/scans", scan)).data.refusals;
  };
  await api.delete(`event/101/pass-types/${type.id}`);
  const dayBefore = toApiDay(fromApiTime(`${night} 12:00:00`) - DAY);
  expect(await scanAt(`${dayBefore} 12:00`)).toEqual(["wrong_day"]);
  expect(await scanAt(`${night} 12:00`)).toEqual([]);
  expect(await scanAt(`${night} 22:30`)).toEqual(["wrong_time"]);
});

test("a calendar's link gives what happens on its stage, to calendar apps only", async () => {
  const { api } = doorsOf("calendar-feed");
  const answer = await api.app.request("/api/links/desk/demo-calendar-feed/calendar.ics");
  expect(answer.headers.get("Content-Type")).toContain("text/calendar");
  const calendar = await answer.text();
  // iCalendar ends its lines with CRLF and puts a backslash before a comma within a text.
  expect(calendar).toContain("SUMMARY:Dress rehearsal\r\nLOCATION:Main Hall\\, Lantern Hall");
  expect(calendar).toMatch(/DTSTART;TZID=Europe\/London:\d{8}T140000/);
  expect((await api.app.request("/api/links/desk/demo-kitchen/calendar.ics")).status).toBe(404);
  await api.post("events/101/cancel");
  const cancelled = await api.app.request("/api/links/desk/demo-calendar-feed/calendar.ics");
  expect(await cancelled.text()).not.toContain("BEGIN:VEVENT");
});

test("until a run of show is drafted, a stage's calendar and its screen have the sets of the schedule", async () => {
  const { api, world } = doorsOf("calendar-feed");
  for (const { id } of cues(world).all()) cues(world).remove(id);
  const event = world.events.find("101")!;
  world.clock.moveTo(momentAt(event, event.startDate!));
  const calendar = await api.app.request("/api/links/desk/demo-calendar-feed/calendar.ics");
  expect(await calendar.text()).toContain("SUMMARY:Orchid & Iron");
  const { cues: shown } = (await api.get("links/desk/demo-backstage-screen/now-next")).data;
  expect(shown).toContainEqual(expect.objectContaining({ title: "Orchid & Iron" }));
});

test("after midnight a pass is still for its night, and no new meals come", async () => {
  const { api, world } = doorsOf("staff-gate");
  const event = world.events.find("101")!;
  const [pass] = passes(world).all(({ qr_code }) => qr_code === "PASS-101-31");
  const path = "event/101/desk";
  const scanAt = async (time: string) => {
    world.clock.moveTo(momentAt(event, time));
    const scan = { code: pass!.qr_code, zone_id: "0", direction: "in", request_key: time };
    return (await api.post(`${path}/gate/scans`, scan)).data.refusals;
  };
  const mealsLeft = async () => (await api.get(`${path}/passes?search=${pass!.qr_code}`)).data.matches[0].meals_today;

  const night = event.startDate!.slice(0, 10);
  const morning = toApiDay(fromApiTime(`${night} 12:00:00`) + DAY);
  pass!.valid_dates = [night];
  expect(await scanAt(`${night} 23:30:00`)).toEqual([]);
  const { left } = await mealsLeft();
  await api.post(`${path}/actions`, { action: "give_meal", pass_id: pass!.id, request_key: "meal" });
  // At 02:11 the date has changed but the event's day hasn't, so the pass still holds and the meal
  // given before midnight still counts.
  expect(await scanAt(`${morning} 02:11:00`)).toEqual([]);
  expect(await mealsLeft()).toMatchObject({ left: left - 1 });
  // By 05:00 the new day has begun. The pass isn't for it, so no meals are left instead of a fresh
  // set.
  expect(await scanAt(`${morning} 05:00:00`)).toEqual(["wrong_day"]);
  expect(await mealsLeft()).toMatchObject({ left: 0 });
  // Once good for the new day, the pass has its full count again.
  pass!.valid_dates = [morning];
  expect(await scanAt(`${morning} 05:01:00`)).toEqual([]);
  expect(await mealsLeft()).toMatchObject({ left });
});
