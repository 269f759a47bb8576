/*
 * Checks the event workspace's API from a client's side: who may read or change what, which
 * requests are refused and why, and what the overview and the recent activity tell. Each test
 * begins with its own signIn, and "as" shows the same world to a colleague. Most make their rows
 * first, while others count on the seeds of events 101 and 108, so a change of those seeds can
 * break them.
 */
import { expect, test } from "vitest";
import { documentFields, documents } from "../artists/documents.ts";
import { MINUTE } from "../clock.ts";
import { salesOf } from "../sales/ledger.ts";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";

const BOOKING = { display_name: "Nightjar", fee_amount_cents: 250_000, fee_currency: "GBP" };

// Columns after the role: the status of reading the booking, the fee, and the statuses of adding a
// task and a stage. A fee of null is a booking shown without it; undefined means that no booking
// came at all.
test.each([
  ["finance", 200, 250_000, 201, 403],
  ["crew", 200, null, 201, 403],
  ["artistRep", 200, null, 403, 403],
  ["readOnly", 200, 250_000, 403, 403],
  ["showCaller", 403, undefined, 403, 403],
  ["doorStaff", 403, undefined, 403, 403],
  ["producer", 200, 250_000, 201, 201],
] as const)("%s reads (%s) the fee as %s, adds tasks (%s) and stages (%s)", async (name, read, fee, task, stage) => {
  const owner = signIn();
  const { id } = (await owner.post("event/101/talent-bookings", BOOKING)).data;
  const { get, post } = owner.as(USERS[name]);
  const booking = await get(`event/101/talent-bookings/${id}`);
  expect([booking.status, booking.data?.fee_amount_cents]).toEqual([read, fee]);
  expect((await post("event/101/tasks", { title: "Order ice" })).status).toBe(task);
  expect((await post("event/101/stages", { name: "Yard", capacity: 90 })).status).toBe(stage);
});

test("who stayed at a place that is removed has no stay any more", async () => {
  const { post, delete: remove, get } = signIn();
  const place = (await post("event/103/accommodations", { name: "Quay Hotel" })).data;
  const stay = { accommodation_id: place.id, check_in_date: "2027-06-01" };
  const member = (await post("event/103/crew", { name: "Ada", ...stay })).data;
  await remove(`event/103/accommodations/${place.id}`);
  // The place and the date go in a single change, or the version would be above 2.
  expect((await get(`event/103/crew/${member.id}`)).data).toMatchObject({
    accommodation_id: null,
    check_in_date: null,
    version: 2,
  });
});

test("a set's stage is one of the event's", async () => {
  const { post } = signIn();
  const elsewhere = (await post("event/103/stages", { name: "Yard", capacity: 90 })).data;
  const set = { start_at: "2027-06-12 21:30:00", venue_id: elsewhere.id };
  expect(await post("event/101/programming-items", set)).toMatchObject({ status: 422, body: { code: "stage" } });
  // The same body passes in the stage's own event, so the refusal above was about the event and
  // nothing else.
  expect((await post("event/103/programming-items", set)).status).toBe(201);
});

test("a document's first filing is refused when a colleague was first", async () => {
  const { world, post, patch, as } = signIn();
  const made = { eventId: "103", version: 1, created_at: "", updated_at: "" };
  const { id } = documents(world).create({ ...documentFields, ...made });
  const filing = { document_id: Number(id), section_key: "finance" };
  const { data } = await post("event/103/document-subjects", filing);
  // The same filing by a colleague meets a 409 that carries the row already there, with its
  // version.
  const second = await as(USERS.producer).post("event/103/document-subjects", filing);
  expect(second).toMatchObject({ status: 409, data: { section_key: "finance", version: 1 } });
  const archived = await patch(`event/103/document-subjects/${data.id}`, { archived: true });
  expect(archived.data).toMatchObject({ archived_by_customer_id: 1, archived_at: expect.any(String) });
});

test("a refusal names its reason", async () => {
  const refused = await signIn().post("event/103/notes", { body: " " });
  expect(refused).toMatchObject({ status: 422, body: { code: "note_empty" }, fields: { body: "Required" } });
});

test("the overview counts the sections, and shows those that the team has chosen", async () => {
  const { get, post, put } = signIn();
  await post("event/103/stages", { name: "Yard", capacity: 90 });
  await post("event/103/tasks", { title: "Order ice", due_date: "2020-01-01" });
  // Two incidents, of which only one is to need attention.
  for (const severity of ["low", "high"]) await post("event/103/incidents", { summary: "A fall", severity });
  const { navigation, setup } = (await get("event/103/workspace")).data;
  expect(navigation.sections).toMatchObject({
    stages: { count: 1, headline: { key: "tiles.stages.count", params: { count: 1 } } },
    tasks: { needs_attention: 1, headline: { key: "tiles.tasks.attention" } },
    incidents: { needs_attention: 1, headline: { key: "tiles.incidents.attention" } },
  });
  // Sent twice with the same version: the first raises it, so the second is out of date and gets a
  // 409.
  const goals = { goals: ["travel"], hide_sections: ["documents"], expected_version: setup.version };
  const chosen = await put("event/103/workspace/setup", goals);
  expect(chosen.data.navigation.visible).toEqual(["dashboard", "inbox", "accommodation", "travel", "tasks"]);
  expect((await put("event/103/workspace/setup", goals)).status).toBe(409);
});

test("the overview counts the traders and outside teams that wait for an answer", async () => {
  const { sections } = (await signIn().get("event/101/workspace")).data.navigation;
  expect(sections).toMatchObject({
    site_map: { needs_attention: 2 },
    kit: { needs_attention: 1 },
    hire_list: { needs_attention: 2 },
  });
});

test("a repeated task that is reopened, put off and done again is followed by one task", async () => {
  const { get, post, patch } = signIn();
  const weekly = { title: "Count the radios", due_date: "2027-02-01", recurrence_rule: "FREQ=WEEKLY;BYDAY=MO" };
  const { id } = (await post("event/103/tasks", weekly)).data;
  // The first "done" makes the task for Monday 8 February. Moved to Wednesday the 3rd and done
  // again, the task has that same Monday next, which must not be added twice.
  const steps = [{ status: "done" }, { status: "todo", due_date: "2027-02-03" }, { status: "done" }];
  for (const step of steps) {
    // Read anew before each step, since a change raises the version that the next one must name.
    const { version } = (await get(`event/103/tasks/${id}`)).data;
    await patch(`event/103/tasks/${id}`, { ...step, expected_version: version });
  }
  const due = (await get("event/103/tasks")).data.map((task: { due_date: string }) => task.due_date);
  expect(due.toSorted()).toEqual(["2027-02-03", "2027-02-08"]);
});

test("what changed is what the team has done, and not each visitor whom an exhibitor scans", async () => {
  const { world, get, post, patch } = signIn();
  // Sets the change a minute apart from the seeds, so that it sorts above them.
  world.clock.advance(MINUTE);
  await patch("event/108/stages/11", { capacity: 40 });
  const code = salesOf(world, "108").orders[0]!.tickets[0]!.id;
  const scanned = await post("links/desk/demo-lead-scanner/lead-scanner/captures", { request_key: "1", code });
  // A scan that failed would leave no trace either, so first make sure that it went through.
  expect(scanned.data.name).toBeTruthy();
  const { activity } = (await get("event/108/today")).data;
  // Newest first: a scan that counted as activity would take one of these two places.
  expect(activity.slice(0, 2)).toMatchObject([
    { message: "Mara Lindqvist changed the stage “Lakeside”" },
    { message: expect.stringMatching("^Marta Kowal finished the task") },
  ]);
});
