/*
 * Follows answers to form 1 of event 101 from the consumer page or the table through statistics,
 * lists, CSV export and routing into the event's other lists. Each test signs in for its own
 * client and world, and most then rewrite the form's questions or routing to suit the case. Time
 * moves only when a test advances the world's clock, which matters because posted answers are
 * routed after a delay.
 */
import Papa from "papaparse";
import { expect, test } from "vitest";
import { SECOND } from "../../clock.ts";
import { lastMessageTo, messagesOf } from "../../outside/messages.ts";
import { switchFeaturesOn } from "../../outside/settings.ts";
import { crew } from "../../people/crew.ts";
import { foodNeedsOf, recordFoodNeeds } from "../../people/food-needs.ts";
import { applicationOf } from "../../people/volunteers/records.ts";
import { volunteers } from "../../people/volunteers.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { forms, madeUpSubmissions, submissions } from "./records.ts";

/**
 * The API path of the same form that the tests change in the table under the id "1".
 */
const FORM = "event/101/form/1";

test("with 2,000 answers the filters, the statistics and the CSV file agree", async () => {
  const api = signIn();
  for (const row of madeUpSubmissions(api.world, 2000)) submissions(api.world).add(row);
  const { total, statuses, questions } = (await api.get(`${FORM}/statistics`)).data;
  const role = questions.find(({ name }: { name: string }) => name === "role");
  // Keys are query strings and values the counts expected for them. Apart from the total, the
  // counts come from the statistics, so the test compares the three routes with each other and not
  // with fixed numbers.
  const counts = { "": 2000, "status=accepted": statuses.accepted, "question=role&answer=gate": role.answers[0].count };
  expect(total).toBe(2000);
  for (const [query, count] of Object.entries(counts)) {
    // The total is read from the metadata, so it holds even if the list comes in pages.
    const listed = (await api.get(`${FORM}/submissions?${query}`)).body.meta.total;
    // Parsed rows are counted instead of lines, because a quoted cell may have line breaks in it.
    const exported = Papa.parse((await api.get(`${FORM}/export?${query}`)).body as string, { header: true }).data
      .length;
    expect([listed, exported]).toEqual([count, count]);
  }
  // The promoter in the same world may not export the answers.
  expect((await api.as(USERS.promoter).get(`${FORM}/export`)).status).toBe(403);
});

test("the CSV file keeps what was answered to a question that has been removed since", async () => {
  const { world, get } = signIn();
  const who = { name: "who", label: "Who are you?", type: "text", settings: {} };
  const referees = {
    name: "referees",
    label: "Referees",
    type: "heading",
    settings: { repeat: { max: 2, addLabel: "" } },
  };
  // The form is left with these two questions, so "allergies", and "email" inside a row of
  // referees, are answers that nothing asks for any more.
  const fields = [who, { ...referees, fields: [{ ...who, name: "name", label: "Name" }] }];
  forms(world).change("1", { fields: [{ attributes: { fields } }] });
  const { id } = submissions(world).all().at(-1)!;
  const rows = JSON.stringify([{ email: "byron@example.com", name: "Byron" }]);
  submissions(world).change(id, { answers: { who: "Ada King", referees: rows, allergies: "Nuts" } });
  // The search is in small letters and still has to find "Ada King".
  const { body } = await get(`${FORM}/export?search=ada king`);
  const [row] = Papa.parse<Record<string, string>>(String(body), { header: true }).data;
  // Answers without a question appear under their bare names with "(removed)". In the row they
  // follow the fields still asked: email comes first in the JSON but last in the cell.
  expect(row).toMatchObject({
    "Who are you?": "Ada King",
    Referees: "Name: Byron; email (removed): byron@example.com",
    "allergies (removed)": "Nuts",
  });
});

// Each row has a destination, the detail that holds the name there, and the list of the event in
// which the entry must turn up.
test.each([
  ["volunteer", "full_name", "volunteers"],
  ["vendor_application", "business_name", "sales-vendors"],
  ["press_accreditation", "name", "press-accreditations"],
  ["crew", "name", "crew"],
  ["collaborator", "name", "advances"],
  ["act_application", "act_name", "applications"],
  ["talk_application", "title", "applications"],
])("a form's %s, named by its %s, is in the event's %s once, less private answers", async (destination, name, list) => {
  const { world, get, post } = signIn();
  switchFeaturesOn(world);
  const [{ id: advanceId }] = (await get("event/101/form-routing")).data.advances;
  const ask = (each: string, label: string) => ({ name: each, label, type: "text", settings: {} });
  const family = { ...ask("family", "Family"), type: "heading", settings: { repeat: { max: 2, addLabel: "" } } };
  // The labels decide what may be passed on. The answers about access and the child's name should
  // arrive; those about the bank account and the date of birth should not.
  const fields = [
    ask("who", "Who are you?"),
    ask("access", "Any access needs?"),
    ask("bank", "Bank account for wages"),
    { ...family, fields: [ask("child", "Name"), ask("born", "Date of birth")] },
  ];
  // Details map a field of the destination to the name of a question, as in { full_name: "who" }.
  // The advance is sent along for each destination, though the cases differ in whether they call
  // for one.
  const routing = { destination, advanceId, details: { [name]: "who" } };
  forms(world).change("1", { fields: [{ attributes: { fields } }], routing });
  const { id } = submissions(world).all().at(-1)!;
  // Both private answers hold the same word, one of them inside a repeated row, so a single search
  // finds either.
  const rows = JSON.stringify([{ child: "Byron", born: "SECRET" }]);
  submissions(world).change(id, { answers: { who: "Ada King", access: "A ramp", bank: "SECRET", family: rows } });
  // Routing a second time must report success without adding an entry, which the length of 1 below
  // checks.
  for (const _time of ["first", "again"])
    expect((await post(`${FORM}/submissions/${id}/route`)).data.routing).toEqual({ status: "routed" });

  const listed: { id: number }[] = (await get(`event/101/${list}`)).data;
  const entered = listed.filter((row) => JSON.stringify(row).includes("Ada King"));
  expect(entered).toHaveLength(1);
  // Answers that have no field of their own are looked for in the application of a volunteer, and
  // in the event's notes for the other destinations.
  const more = destination === "volunteer" ? `volunteering/applications/${entered[0]!.id}` : "notes";
  const read = JSON.stringify([entered, (await get(`event/101/${more}`)).data]);
  expect(["A ramp", "Byron", "SECRET"].map((answer) => read.includes(answer))).toEqual([true, true, false]);
});

// The value of the option is the kind itself unless a seventh column gives another. "Essen" has to
// be recognised by its value "food", while "option-4fzk" says nothing and leaves only the name
// "Sponsor" to go by.
test.each([
  ["vendor_application", "business_name", "kind", "sales-vendors", "food", "Essen"],
  ["vendor_application", "business_name", "kind", "sales-vendors", "sponsor", "Sponsor", "option-4fzk"],
  ["talk_application", "title", "format", "applications", "panel", "Podium"],
])("a form's %s keeps what was chosen", async (destination, name, detail, list, kind, text, value = kind) => {
  const { world, get, post } = signIn();
  switchFeaturesOn(world);
  const fields = [
    { name: "who", label: "Wer sind Sie?", type: "text", settings: {} },
    { name: "what", label: "Was?", type: "radio", settings: {}, options: [{ name: text, value }] },
  ];
  const routing = { destination, details: { [name]: "who", [detail]: "what" } };
  forms(world).change("1", { fields: [{ attributes: { fields } }], routing });
  const { id } = submissions(world).all().at(-1)!;
  submissions(world).change(id, { answers: { who: "Ada King", what: value } });
  await post(`${FORM}/submissions/${id}/route`);
  const rows: object[] = (await get(`event/101/${list}`)).data;
  expect(rows.find((row) => JSON.stringify(row).includes("Ada King"))).toMatchObject({ kind });
});

test("an answer obeys the rules, is routed, and can be changed until it is decided, which sends one email", async () => {
  const { app, world, get, patch } = signIn();
  switchFeaturesOn(world);
  forms(world).change("1", { approvedEmailTemplateId: "1010" });
  const email = "ada@example.com";
  // Posts as the public page does. The default path makes a new submission, and the link from the
  // email changes an existing one.
  const send = (answers: object, path = "/_outside/shop/form/volunteers") =>
    app.request(path, { method: "POST", body: new URLSearchParams({ full_name: "Ada King", email, ...answers }) });
  const newest = async () => (await get(`${FORM}/submissions`)).data[0];

  expect((await send({ role: "driving" })).status).toBe(422);
  // The licence is sent although the role is "bar"; the answers expected below lack it, as its
  // question is hidden for that role.
  await send({ role: "bar", licence: "3" });
  // Three seconds are enough to pass the two that receive waits before it routes the answers.
  world.clock.advance(3 * SECOND);
  const { id, answers, ...rest } = await newest();
  expect(answers).toEqual({ full_name: "Ada King", email, role: "bar" });
  expect(rest).toMatchObject({ firstName: "Ada", lastName: "King", routing: { status: "routed" } });

  const link = lastMessageTo(world, email)!.link!.path;
  // With the end date in the past a new answer is refused, but the link still works because the
  // handler ignores the end for an earlier submission.
  forms(world).change("1", { endDate: "2020-01-01 12:00" });
  expect((await send({ role: "gate" })).status).toBe(403);
  await send({ role: "gate" }, link);
  expect(await newest()).toMatchObject({ id, answers: { role: "gate" }, changedAt: expect.any(String) });
  // A function, so that each check reads the volunteer as it is after the latest change.
  const volunteer = () => volunteers(world).all((row) => row.email === email)[0]!;
  expect(applicationOf(world, volunteer().id).roles).toEqual(["Gate"]);
  // A phone number entered by the team must survive the next correction, which changes the name
  // alone.
  volunteers(world).change(volunteer().id, { phone: "0117 496 0000" });
  await send({ role: "gate", full_name: "Ada King-Moss" }, link);
  expect(volunteer()).toMatchObject({ full_name: "Ada King-Moss", phone: "0117 496 0000" });
  // Accepting twice and then adding a tag must send the email about tickets just once.
  for (const change of [{ status: "accepted" }, { status: "accepted" }, { tags: ["Lead"] }])
    await patch(`${FORM}/submissions/${id}`, change);
  expect(messagesOf(world).all(({ subject }) => subject === "We've kept tickets for you")).toHaveLength(1);
  // The submission is no longer "new" once accepted, so its link stops working.
  expect((await send({ role: "bar" }, link)).status).toBe(403);
});

test("what a photographer corrects in an answer that stands in the notes is noted, too", async () => {
  const { app, world, get } = signIn();
  switchFeaturesOn(world);
  // Only the name has a field in the accreditation, so the role and the email address have to go
  // to the notes.
  forms(world).change("1", { routing: { destination: "press_accreditation", details: { name: "full_name" } } });
  const email = "ada@example.com";
  const send = (role: string, path: string) =>
    app.request(path, { method: "POST", body: new URLSearchParams({ full_name: "Ada King", email, role }) });
  await send("gate", "/_outside/shop/form/volunteers");
  world.clock.advance(3 * SECOND);
  // The second time nothing differs from what is stored, so it must not add another note.
  for (const _time of ["first", "again"]) await send("bar", lastMessageTo(world, email)!.link!.path);
  const notes: { body: string }[] = (await get("event/101/notes")).data;
  // The first answer was "gate", so a note with "Bar" can come only from the correction. The
  // capital shows that the option's name is written, not its value "bar".
  expect(notes.filter(({ body }) => /Bar/.test(body) && body.includes(email))).toHaveLength(1);
});

test.each([
  ["volunteer", "full_name", volunteers],
  ["crew", "name", crew],
] as const)(
  "the kitchen reads the allergy in a form's %s, unless they say otherwise since",
  async (kind, name, list) => {
    const { app, world } = signIn();
    switchFeaturesOn(world);
    const ask = (each: string, label: string) => ({ name: each, label, type: "text", settings: {} });
    const fields = [ask("full_name", "Name"), ask("email", "Email"), ask("food", "Food")];
    const details = { [name]: "full_name", email: "email", dietary_restrictions: "food" };
    forms(world).change("1", { fields: [{ attributes: { fields } }], routing: { destination: kind, details } });
    const email = "ada@example.com";
    // The default path is worked out at each call, so it takes the link from the latest email. The
    // first call has to give a path, as no email exists yet.
    const send = (food: string, path = lastMessageTo(world, email)!.link!.path) =>
      app.request(path, { method: "POST", body: new URLSearchParams({ full_name: "Ada King", email, food }) });
    await send("Sesame allergy", "/_outside/shop/form/volunteers");
    world.clock.advance(3 * SECOND);
    const [row] = list(world).all((each) => each.email === email);
    const person = { person_kind: kind, person_id: Number(row!.id) };
    // Reads the stored note anew each time, since the steps below change it.
    const note = () => foodNeedsOf(world, person)?.note;
    expect(note()).toBe("Sesame allergy");
    await send("Nut allergy");
    expect(note()).toBe("Nut allergy");
    // Food needs recorded directly take precedence from here on: "Vegan", sent through the form
    // afterwards, must leave the note as it is.
    recordFoodNeeds(world, "101", person, { note: "Nuts and eggs" });
    await send("Vegan");
    expect(note()).toBe("Nuts and eggs");
  },
);
