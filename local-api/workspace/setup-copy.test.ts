/*
 * Checks the copying of one event's setup into another through the API, with 108 as the earlier
 * event and 105 as the one that receives. A run works on timers, so a test posts it, moves the
 * world's clock on and then reads the result from the API or straight from the tables. Parts
 * finish two seconds apart, so ten seconds are enough for the four parts that the longest run here
 * asks for.
 */
import { expect, test } from "vitest";
import { DAY, SECOND } from "../clock.ts";
import { stages } from "../artists/stages.ts";
import { FORM_DEFAULTS, forms } from "../events/forms/records.ts";
import { passTypes } from "../people/passes.ts";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";
import { toApiDay } from "../times.ts";
import { budgetAt } from "./budget.ts";

const BASE = "event/105/workspace/setup-copy";

// Goes through the whole path: sources, preview, run, and preview again. The four zones that were
// to be copied at first count as kept afterwards, because their names are now found in event 105.
test("the last edition is suggested, and its setup is copied once, however often one asks", async () => {
  const { get, post, world } = signIn();
  const [source] = (await get(`${BASE}/sources`)).data;
  expect(source).toMatchObject({ event_id: 108, suggested: true });
  const preview = async () => (await get(`${BASE}/preview?from_event_id=108`)).data;
  const before = await preview();
  const countOf = (key: string, { parts }: typeof before) => parts.find((part: { key: string }) => part.key === key);
  expect(countOf("zones", before)).toMatchObject({ copy: 4, kept: 0, unavailable: null });

  // The parts are sent in the wrong order on purpose of the check: zones must still be copied
  // before pass types, which look for them by name. The run follows its own order and not this
  // one.
  const wanted = { from_event_id: 108, parts: ["tasks", "pass_types", "zones"] };
  const { data: run } = await post(`${BASE}/runs`, wanted);
  // The clock hasn't moved yet, so the first run is still copying and the second request gets that
  // same run back.
  expect((await post(`${BASE}/runs`, wanted)).data.id).toBe(run.id);
  world.clock.advance(10 * SECOND);
  const done = (await get(`${BASE}/runs/${run.id}`)).data;
  expect(done).toMatchObject({ status: "done", allowed_actions: { copy_again: false } });
  expect(countOf("zones", await preview())).toMatchObject({ copy: 0, kept: 4 });

  const tasks = (await get("event/105/tasks")).data;
  // The copy starts afresh: whatever its status and people were in event 108, it is to be done and
  // belongs to nobody.
  expect(tasks).toContainEqual(
    expect.objectContaining({ title: "Return the hired fencing", status: "todo", assignees: [] }),
  );
  // The ids come as text here and as numbers in the pass types. Once both are numbers, the sorted
  // lists must be equal, so each credential of event 105 has exactly one pass type and no type
  // points to a credential of event 108.
  const worn = (await get("event/105/credentials")).data.map(({ id }: { id: string }) => Number(id));
  const types: { credential_id: number }[] = (await get("event/105/pass-types")).data;
  expect(types.map(({ credential_id }) => credential_id).toSorted()).toEqual(worn.toSorted());
});

// Finishing the first task makes a second one in event 108, yet event 105 must get a single task.
// Its due day and the end of its rule keep their distance from the start: 21 and 7 days before it.
test("a task that was repeated last time is repeated as often before this event", async () => {
  const { get, post, patch, world } = signIn();
  const start = (id: string) => Date.parse(world.events.find(id)!.startDate!.slice(0, 10));
  const dayBefore = (id: string, days: number) => toApiDay(start(id) - days * DAY);
  // The rule wants its last day without hyphens, so 2030-05-06 becomes 20300506 before the time is
  // added.
  const ruleFor = (id: string) => `FREQ=WEEKLY;BYDAY=MO;UNTIL=${dayBefore(id, 7).replaceAll("-", "")}T235959Z`;
  const titled = async (id: string) =>
    ((await get(`event/${id}/tasks`)).data as Record<string, unknown>[]).filter(
      ({ title }) => title === "Pay the rent",
    );
  const rent = { title: "Pay the rent", due_date: dayBefore("108", 21), recurrence_rule: ruleFor("108") };
  const { data: first } = await post("event/108/tasks", rent);
  // Setting the status to done is what creates the next task of the series, which is why two tasks
  // have the title afterwards.
  await patch(`event/108/tasks/${first.id}`, { status: "done", expected_version: first.version });
  expect(await titled("108")).toHaveLength(2);

  await post(`${BASE}/runs`, { from_event_id: 108, parts: ["tasks"] });
  world.clock.advance(10 * SECOND);
  // Matching against a list of one also checks the length, so a copy of the second task would fail
  // here.
  expect(await titled("105")).toMatchObject([{ due_date: dayBefore("105", 21), recurrence_rule: ruleFor("105") }]);
});

// Has one record of each kind that holds days: a stage, a pass type and a form. They are first
// previewed while event 105 has no date, and then copied once it has its date again.
test("days and forms move with the event, and are left out where it has no date", async () => {
  const { get, post, world } = signIn();
  const dayOf = (id: string) => world.events.find(id)!.startDate!.slice(0, 10);
  // Points to an act of the earlier event, so the copied form must come out with no routing at
  // all.
  const routing = { destination: "collaborator", advanceId: "1", details: {} };
  const form = { ...FORM_DEFAULTS, eventId: "108", slug: "helpers", title: "Helpers", version: 1 };
  const [startDate, endDate] = [`${dayOf("108")} 09:00`, `${dayOf("108")} 18:30`];
  forms(world).create({ ...form, startDate, endDate, approvedEmailTemplateId: "1010", routing });
  const [type] = passTypes(world).all(({ eventId }) => eventId === "108");
  // Sets the day on the stored row itself. The other pass types of event 108 must have no days, or
  // the count of one below would be higher.
  type!.access.valid_dates = [dayOf("108")];
  await post("event/108/stages", { name: "Tent", capacity: 9, closed_days: [dayOf("108")] });

  const leftOut = async (key: string) =>
    (await get(`${BASE}/preview?from_event_id=108`)).data.parts.find((part: { key: string }) => part.key === key)
      .left_out;
  const start = world.events.find("105")!.startDate!;
  // Without a start there is no distance to move by, so the pass type and the form are both
  // refused with "no_dates". A trial writes nothing, so the real run below still finds them
  // uncopied.
  world.events.change("105", { startDate: "" });
  expect([await leftOut("pass_types"), await leftOut("forms")]).toEqual([{ no_dates: 1 }, { no_dates: 1 }]);
  // The date has to be back before the run is posted, because the shift in days is worked out at
  // that moment.
  world.events.change("105", { startDate: start });

  await post(`${BASE}/runs`, { from_event_id: 108, parts: ["stages", "zones", "pass_types", "forms"] });
  world.clock.advance(10 * SECOND);
  const isHere = ({ eventId }: { eventId: string }) => eventId === "105";
  const [types, tents, copies] = [passTypes, stages, forms].map((rows) => rows(world).all(isHere));
  expect(types).toContainEqual(
    expect.objectContaining({
      name: type!.name,
      access: expect.objectContaining({ valid_dates: [dayOf("105")] }),
    }),
  );
  expect(tents).toContainEqual(expect.objectContaining({ name: "Tent", closed_days: [dayOf("105")] }));
  // The times of day stay at 09:00 and 18:30 while the day changes. The email template is emptied,
  // as it was chosen for the earlier event.
  expect(copies).toMatchObject([
    {
      startDate: `${dayOf("105")} 09:00`,
      endDate: `${dayOf("105")} 18:30`,
      approvedEmailTemplateId: "",
      routing: null,
    },
  ]);
});

// The plan item brings its own section along, and the estimate of the production section arrives
// with the budget too.
test("a budget comes with the sections of one's own, and with what each section may come to", async () => {
  const { post, patch, world } = signIn();
  const budget = "event/108/intelligence/budget";
  await post(`${budget}/sections`, { label: "Jury and films" });
  // A new section stands at the end of the list, so its key can be read from the last place.
  const { key: sectionKey } = budgetAt(world, "108").sections.at(-1)!;
  await post(`${budget}/plan-items`, { sectionKey, label: "Jury fees", amountCents: 120_000, currency: "GBP" });
  const estimate = { estimateAmountCents: 480_000, estimateCurrency: "GBP" };
  await patch(`${budget}/sections`, { sectionKey: "production", ...estimate });
  await post(`${BASE}/runs`, { from_event_id: 108, parts: ["budget"] });
  world.clock.advance(10 * SECOND);
  const { sections } = budgetAt(world, "105");
  expect(sections.at(-1)).toMatchObject({ label: "Jury and films", plan_items: [{ label: "Jury fees" }] });
  expect(sections.find(({ key }) => key === "production")?.estimate?.amount_cents).toBe(480_000);
});

// Both labels are written without Latin letters. The line must not land in the section that event
// 105 already has, which would happen if the two labels were taken for the same.
test("a copied line of the budget stands in the section of the same name, whatever its letters", async () => {
  const { post, patch, world } = signIn();
  const pathOf = (id: string) => `event/${id}/intelligence/budget`;
  await post(`${pathOf("105")}/sections`, { label: "食事" });
  await post(`${pathOf("108")}/sections`, { label: "警備" });
  const { key: sectionKey } = budgetAt(world, "108").sections.at(-1)!;
  await post(`${pathOf("108")}/plan-items`, { sectionKey, label: "Guards", amountCents: 9_000, currency: "GBP" });
  // A new label for the built-in production section stays in event 108: event 105 goes on calling
  // it "Production".
  await patch(`${pathOf("108")}/sections`, { sectionKey: "production", label: "Technik" });
  await post(`${BASE}/runs`, { from_event_id: 108, parts: ["budget"] });
  world.clock.advance(10 * SECOND);
  const { sections } = budgetAt(world, "105");
  expect(sections.slice(-2)).toMatchObject([
    { label: "食事", plan_items: [] },
    { label: "警備", plan_items: [{ label: "Guards" }] },
  ]);
  expect(sections.find(({ key }) => key === "production")).toMatchObject({ label: "Production" });
  expect(sections.map(({ label }) => label)).not.toContain("Technik");
});

// None of the zones are in event 105, so no pass type can be copied and the part is skipped. That
// makes the run "partly_done", although it had just this one part.
test("pass types wait for their zones, and only those who may edit copy", async () => {
  const { get, post, world } = signIn();
  const { data: run } = await post(`${BASE}/runs`, { from_event_id: 108, parts: ["pass_types"] });
  world.clock.advance(10 * SECOND);
  expect((await get(`${BASE}/runs/${run.id}`)).data).toMatchObject({
    status: "partly_done",
    parts: [{ status: "skipped", error_code: "needs_zones" }],
  });
  expect((await signIn(USERS.finance).get("event/101/workspace/setup-copy/sources")).status).toBe(403);
});

// Names already in event 105 are looked up once, before the first line is copied. If they were
// looked up again after each, the second "Deposit" would count as kept.
test("two lines of the budget with one name are both copied", async () => {
  const { get, post, world } = signIn();
  const line = { label: "Deposit", type: "expense", currency: "GBP" };
  for (const [sectionKey, amountCents] of Object.entries({ production: 50_000, marketing: 7_000 }))
    await post("event/108/intelligence/budget/plan-items", { ...line, sectionKey, amountCents });
  await post(`${BASE}/runs`, { from_event_id: 108, parts: ["budget"] });
  world.clock.advance(10 * SECOND);
  const { body } = await get("event/105/intelligence/budget/derived");
  // The lines stand in two different sections, so the label is counted in the text of the whole
  // answer.
  expect(JSON.stringify(body).match(/"label":"Deposit"/g)).toHaveLength(2);
});
