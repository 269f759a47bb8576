/*
 * Drives the advancing screen as a user would, and checks the outcome on screen and in the records
 * of a local API; the export test works through the API alone. A `World` holds those records: a
 * test changes them before `openScreen` to set up a case, or afterwards to play a colleague or an
 * act's team. `signIn` with the same world gives that second person a client. Where Orin reads
 * something, the test has to move the world's clock on before it looks for answers.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { chooseFile, fill, findDialog, openScreen, press } from "@/test/screen";
import { advances, setsOf } from "../../../local-api/artists/advances.ts";
import { hireLines, hireNeeds } from "../../../local-api/artists/hire/records.ts";
import { artists } from "../../../local-api/artists/artists.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { DAY } from "../../../local-api/clock.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { toApiTime } from "../../../local-api/times.ts";
import { World } from "../../../local-api/world.ts";

const ADDRESS = "/event/101/management/advancing";

/**
 * Looks the sheet up again at each call and waits for it, so a step doesn't hold on to an element
 * from before a render.
 */
const sheet = () => screen.findByRole("dialog", { name: "Advance for The Saltmarsh Choir" });

test("an act's team fills in what it was asked for, asks for more, and the advance is signed off", async () => {
  const { world, user } = await openScreen(ADDRESS);
  await screen.findByText("DJ Marigold");
  await user.click(screen.getByText("The Saltmarsh Choir"));
  await press("Ask their team", await sheet());
  const request = await findDialog();
  // These three start out ticked, so the clicks take them off. The message further down then lists
  // only Technical, Hospitality and catering, and Guest list.
  await user.click(within(request).getByLabelText("Schedule"));
  await user.click(within(request).getByLabelText("Hotel"));
  await user.click(within(request).getByLabelText("Travel party"));
  const written = within(request).getByLabelText<HTMLTextAreaElement>(/^Message/).value;
  // The placeholder is removed from the text, yet the message that is sent must still contain the
  // link's path.
  await fill({ Message: written.replace("{portal_link}", "") }, request);
  await press("Send", request);
  await screen.findByText("Sent to owen.tasker@northlight-agency.example.");
  const message = lastMessageTo(world, "owen.tasker@northlight-agency.example")!;
  expect(message.text).toContain("• Technical\n• Hospitality and catering\n• Guest list");
  expect(message.text).toContain(message.link!.path);

  // Shares the world with the open screen, so what is sent through the link has to show up there
  // without a reload.
  const team = signIn(USERS.owner, world);
  const path = `/api/links${message.link!.path}`;
  await team.patch(`${path}/sections/technical`, { fields: { stage_plot: "Three rows" } });
  // What is in shows, also while more is missing.
  await screen.findByRole("button", { name: "Technical", expanded: true });
  await team.post(`${path}/sections/technical/complete`);
  const people = Array.from({ length: 14 }, (_, at) => ({ name: `Singer ${at}`, role: "Alto" }));
  await team.post(`${path}/party`, { people });
  // This ask is the one that is turned down on the Allowances tab below.
  await team.post(`${path}/asks`, { kind: "rooms", quantity: 2, reason: "Two more drivers" });
  // This same object is read again at the end of the test, so the local API has to change the
  // record in place rather than replace it.
  const advance = advances(world).find("3")!;
  // Only 14 people were posted, so the size expected here is not simply the length of that list.
  expect(artists(world).find("3")!.travel_party_size).toBe(28);
  expect(advance.sections.find(({ id }) => id === 6)).toMatchObject({ status: "received", contact_complete: true });

  await user.click(await screen.findByRole("tab", { name: "Allowances" }));
  await press("Say no", await sheet());
  // Confirms with the reason still blank. The dialog has to stay open and ask for one, which is
  // why the next steps fill in and press the same button again.
  await press("Say no", await findDialog());
  await screen.findByText("Enter a reason so the act knows why.");
  await fill({ Reason: "The hotel is full" }, await findDialog());
  await press("Say no", await findDialog());
  await screen.findByText('Not approved: "The hotel is full"');

  await press("Sign off", await sheet());
  const question = await findDialog();
  // Open sections bring a warning but don't block the sign-off, so the same dialog can still be
  // confirmed.
  await within(question).findByText(/6 sections are not confirmed yet/);
  await press("Sign off", question);
  await screen.findByText("Advance signed off.");
  const late = { fields: { names: "Too late" } };
  // After the sign-off the link still answers, but a change through it is refused with 409.
  expect((await team.patch(`${path}/sections/guest_list`, late)).status).toBe(409);
  await press("Reopen", await sheet());
  await press("Reopen", await findDialog());
  await waitFor(() => expect(advance.signed_off_at).toBeNull());
});

test("a team is asked only for what it hasn't completed, by a link that works until it has played", async () => {
  // The world is prepared before the screen opens, so that the first load already sees the changed
  // sets and sections.
  const world = new World();
  const advance = advances(world).find("3")!;
  // Puts the act's sets 20 days ahead. The link's duration at the end of the test must outlast
  // that, hence the 30 days expected there.
  for (const set of setsOf(world, advance)) set.start_at = toApiTime(+world.now() + 20 * DAY);
  // Leaves the guest list as the only section that the team hasn't completed, so it should be the
  // only box ticked in the request.
  for (const section of advance.sections)
    if (section.section_key !== "guest_list") Object.assign(section, { status: "received", contact_complete: true });
  const { user } = await openScreen(ADDRESS, { world });
  const row = (await screen.findByText("The Saltmarsh Choir")).closest("tr")!;
  expect(row.textContent).toMatch(/Next: /);
  expect(row.textContent).not.toMatch(/Still needed/);
  await user.click(within(row).getByText("The Saltmarsh Choir"));
  await press("Ask their team", await sheet());
  const request = await findDialog();
  const ticked = within(request).getAllByRole<HTMLInputElement>("checkbox", { checked: true });
  expect(ticked.map(({ labels }) => labels![0]!.textContent)).toEqual(["Guest list"]);
  expect(within(request).getByLabelText("The link works for").textContent).toBe("30 days");
});

test("Orin's answers are taken over one by one, and what the team entered only when it says so", async () => {
  const { world, user } = await openScreen(`${ADDRESS}?advance=3`);
  const technical = (await screen.findByRole("button", { name: "Technical" })).closest("section")!;
  await user.click(within(technical).getByRole("button", { name: "Technical" }));
  await fill({ Backline: "Our own" }, technical);
  await press("Save", technical);
  // Waits until the answer is stored, because the later "Replace" question only appears when the
  // field already has a value.
  await waitFor(() => expect(advances(world).find("3")!.sections[5]!.fields.backline).toBe("Our own"));

  await press("Add a file for Orin to read");
  // A file of this type is refused with a message, and the file chosen next is still accepted.
  await chooseFile("big.exe", "");
  await screen.findByText(/big.exe cannot be added/);
  // One file gives three kinds of answer: a field that is still blank (stage plot), one that
  // already has a value (backline) and a person for the travel party.
  await chooseFile("rider.txt", "Technical\n- 3 × choir risers\n\nStage plot: three rows\nTravel party:\nMo Li, Alto");
  await screen.findByText("File added. Orin will read it shortly.");
  // Moves the local API's clock on by 5000, so that the reading finishes without the test waiting
  // for it in real time.
  world.clock.advance(5000);
  const answer = (name: string) => screen.findByRole("article", { name });
  await press("Accept", await answer("Technical · Stage plot"));
  // Backline already says "Our own", so the button reads "Replace" and a question shows both
  // values first. The blank stage plot could be accepted directly.
  await press("Replace", await answer("Technical · Backline"));
  const question = await findDialog();
  await within(question).findByText('Now: "Our own". New answer: "3 × choir risers".');
  await press("Replace", question);
  await waitFor(() => expect(advances(world).find("3")!.sections[5]!.fields.backline).toBe("3 × choir risers"));
  // Accepting the backline answer also records what has to be hired: "3 × choir risers" becomes a
  // line named "choir risers" with a need of 3 for this act.
  const [risers] = hireLines(world).all(({ name }) => name === "choir risers");
  expect(hireNeeds(world).all(({ line_id }) => line_id === Number(risers?.id))).toMatchObject([
    { quantity: 3, talent_booking_id: 3 },
  ]);
  // The line "Mo Li, Alto" is split at the comma into a name and a role, and the person is added
  // at the end of the party.
  await press("Accept", await answer("Travel party"));
  await waitFor(() => expect(advances(world).find("3")!.party.at(-1)).toMatchObject({ name: "Mo Li", role: "Alto" }));
});

test("answers that differ wait for the team to choose, also where all else is confirmed", async () => {
  const world = new World();
  const advance = advances(world).find("3")!;
  // With all sections confirmed, only Orin's answers are left to hold up the sign-off.
  for (const section of advance.sections) section.status = "confirmed";
  await openScreen(`${ADDRESS}?advance=3`, { world });
  await press("Add a file for Orin to read");
  // The two files agree on the curfew and differ on the vehicles, 2 against 5, while the doors are
  // in this one alone.
  await chooseFile("this-year.txt", "Vehicles: 2\nCurfew: 23:00\nDoors: 19:00");
  await screen.findByText("File added. Orin will read it shortly.");
  await chooseFile("last-year.txt", "Vehicles: 5\nCurfew: 23:00");
  // Both files have to be there before the clock moves, or the second would not be read in the
  // same step and there would be nothing to compare.
  await waitFor(() => expect(advance.sources).toHaveLength(2));
  world.clock.advance(5000);
  // Counts the two equal curfews and the doors, so 3 of the 5 answers. The two vehicle answers
  // contradict each other and are left for the team, which is why `vehicles` stays undefined.
  await press("Accept 3 answers");
  const fieldsOf = (key: string) => advance.sections.find(({ section_key }) => section_key === key)!.fields;
  await waitFor(() => expect(fieldsOf("schedule")).toMatchObject({ curfew: "23:00", doors: "19:00" }));
  expect(fieldsOf("parking").vehicles).toBeUndefined();
  // Confirms the sections again now that answers were taken over, so the two open vehicle answers
  // are all that the question and the row can be pointing at.
  for (const section of advance.sections) section.status = "confirmed";

  await press("Sign off", await sheet());
  const question = await findDialog();
  await within(question).findByText("Check 2 answers first, as you can't accept them afterwards.");
  await press("Cancel", question);
  await press("Close", await sheet());
  const row = (await screen.findByText("The Saltmarsh Choir")).closest("tr")!;
  await within(row).findByText("2 answers to check");
  // All sections are confirmed at this point, but the row must not say so while answers still
  // wait.
  expect(row.textContent).not.toContain("Everything is confirmed");
});

test("whoever reads an act's guest list learns that its guests have no tickets", async () => {
  const world = new World();
  const list = advances(world)
    .find("1")!
    .sections.find(({ section_key }) => section_key === "guest_list")!;
  // One guest per line, with a "+1" on the second. The note about tickets is expected once the
  // list has names in it.
  list.fields = { names: "Ann Lee\nTom Reed +1" };
  const { user } = await openScreen(`${ADDRESS}?advance=1`, { world });
  await user.click(await screen.findByRole("button", { name: /^Guest list/ }));
  const note = (await screen.findByText(/^They have no tickets until you send them some/)).closest("div")!;
  expect(within(note).getByRole("link", { name: "Guest Tickets" }).getAttribute("href")).toBe(
    "/event/101/guest-tickets",
  );
});

test("an act that has played before brings its answers from last time", async () => {
  const { world, post } = signIn();
  const { data: act } = await post("event/105/talent-bookings", { display_name: "DJ Marigold" });
  // Finds the act's advance at another event by display name, because the new booking has its own
  // id.
  const [before] = advances(world).all(
    ({ eventId, talent_booking_id: id }) =>
      eventId !== "105" && artists(world).find(id)?.display_name === "DJ Marigold",
  );
  const payment = before!.sections.find(({ section_key }) => section_key === "payment")!;
  // Gives the earlier payment section a value, so that the empty fields at the end prove that
  // payment is not carried over, rather than that there was nothing to carry.
  payment.fields = { deposit_status: "Paid on 2 October" };
  const { user } = await openScreen("/event/105/management/advancing", { world });
  await user.click(await screen.findByText("DJ Marigold"));
  await screen.findByText("Orin found their advance for Northlight Festival 11");
  await press("Use last time's answers");
  await screen.findByText("Orin is reading last time's answers…");
  world.clock.advance(5000);
  await press(/^Accept \d+ answers$/);
  const advance = advances(world).all(({ talent_booking_id }) => talent_booking_id === act.id)[0]!;
  // The hotel and the six people of the travel party do come across, unlike the payment details.
  await waitFor(() => expect(advance.sections[3]!.fields).toEqual({ hotel: "Harbour House" }));
  expect(advance.party).toHaveLength(6);
  expect(advance.sections.find(({ section_key }) => section_key === "payment")!.fields).toEqual({});
});

test("an act's printed day sheet keeps its fee to itself", async () => {
  const world = new World();
  const { sections } = advances(world).find("3")!;
  const payment = sections.find(({ section_key }) => section_key === "payment")!;
  // The section is made active and given a fee, so the fee's absence from the paper can't be due
  // to a skipped or empty section.
  Object.assign(payment, { skipped: false, fields: { fee: "£4,500 plus VAT" } });
  await openScreen(`${ADDRESS}?advance=3`, { world });
  await press("Print day sheet", await sheet());
  const paper = await screen.findByTitle<HTMLIFrameElement>("Preview");
  // Waits until the frame has its content. The check for the fee would pass on an empty page.
  await waitFor(() => expect(paper.contentDocument?.body.textContent).toContain("Hugo Rusk"));
  expect(paper.contentDocument!.body.textContent).not.toContain("4,500");
});

test("whoever signs an advance off reads that the act still waits for an answer", async () => {
  await openScreen(`${ADDRESS}?advance=2`);
  // Opens the question without confirming it, so the advance isn't signed off here.
  await press("Sign off", await screen.findByRole("dialog", { name: "Advance for Juniper Vale" }));
  await within(await findDialog()).findByText(
    /^1 ask for more is waiting\. Answer it first, as you can't afterwards\. \d/,
  );
});

test("a saved set shows what it changes before it is used, and a colleague's change isn't lost", async () => {
  const { world } = await openScreen(`${ADDRESS}?advance=2&part=allowances`);
  const { app: _, ...colleague } = signIn(USERS.producer, world);
  await screen.findByLabelText("Hotel nights");
  // Changes the version after the form has loaded, so the first save comes with an outdated one
  // and is turned down.
  advances(world).find("2")!.allowances[0]!.version = 7;
  // Places are whole numbers, so 1.5 must keep the save button disabled.
  await fill({ "Guest list places": "1.5" });
  expect(screen.getByRole<HTMLButtonElement>("button", { name: "Save" }).disabled).toBe(true);
  await fill({ "Guest list places": "9" });
  await press("Save");
  await screen.findByText("Someone else changed this first. The latest version is showing now.");
  // Nothing is typed again before this second save, so the stored 9 shows that the entry outlived
  // the conflict.
  await press("Save");
  await screen.findByText("Allowance saved");
  expect(advances(world).find("2")!.allowances[0]).toMatchObject({ quantity: 9, source: "organiser" });

  await press("Sections for this act");
  const plan = await findDialog();
  // This only previews the set; the advance changes with "Use this set". The one section to be
  // added back is payment, as the colleague's request confirms.
  await press("See what changes", plan);
  await within(plan).findByText(/1 section will be added back/);
  await press("Use this set", plan);
  await screen.findByText("Local act is applied to this advance");
  expect((await colleague.get("event/101/advances/2")).data.sections).toContainEqual(
    expect.objectContaining({ section_key: "payment", skipped: false }),
  );
});

test("a contact that a colleague has just changed can still be saved, and keeps their change", async () => {
  const { world, user } = await openScreen(`${ADDRESS}?advance=2&part=contacts`);
  const advance = advances(world).find("2")!;
  const { id, name } = advance.collaborators[0]!;
  await press(new RegExp(`More actions.*${name}`));
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  const dialog = await findDialog();
  await fill({ "Notes for your team": "Call after noon" }, dialog);
  // Saved while the dialog is open, and in a different field, so the save that follows meets a
  // conflict in which both changes can be kept.
  await signIn(USERS.producer, world).patch(`event/101/advances/2/contacts/${id}`, { company: "Tidewater" });
  await press("Save", dialog);
  await press("Keep my changes", dialog);
  await waitFor(() =>
    expect(advance.collaborators[0]).toMatchObject({ notes: "Call after noon", company: "Tidewater" }),
  );
});

test("the advancing status and the rooms of the travel parties can be e-mailed regularly", async () => {
  const admin = signIn(USERS.admin);
  const path = "event/101/scheduled-exports/runs";
  // Starts a run and fetches its file by the id that comes back. Each call makes a new run, so the
  // last one reflects the changes made just before it.
  const listOf = async (kind: string) =>
    (await admin.get(`${path}/${(await admin.post(path, { kind })).data.id}/file`)).body as string;
  expect(await listOf("advancing_status")).toContain("Juniper Vale,in progress,0,6");
  expect(await listOf("rooming_list")).toContain(",Orchid & Iron,1,Carys Wye");
  await admin.patch("event/101/talent-bookings/2", { accommodation_id: 1 });
  await admin.patch("event/101/rooming-lists/1/guests/performer/2", { room_type: "Single", rooms: 7 });
  expect(await listOf("rooming_list")).toMatch(/Single,Juniper Vale,.*,7,/);
});

test("what somebody types in an advance stays when a colleague signs it off", async () => {
  const { world, user } = await openScreen(`${ADDRESS}?advance=1`);
  await user.click(await screen.findByRole("button", { name: /^Hotel/ }));
  await fill({ "Check-in": "At noon" });
  // The sign-off comes between typing and saving, so the save arrives too late. "Reopen" shows
  // that the screen has learnt of it, and the typed text must still be in the field.
  await signIn(USERS.producer, world).post("event/101/advances/1/sign-off");
  await press("Save");
  await screen.findByRole("button", { name: "Reopen" });
  expect(screen.getByLabelText<HTMLTextAreaElement>("Check-in").value).toBe("At noon");
});

test("who may only look can't change an advance", async () => {
  await openScreen(`${ADDRESS}?advance=2`, { as: USERS.readOnly });
  const dialog = await screen.findByRole("dialog", { name: "Advance for Juniper Vale" });
  // Waits for the sheet's content first, because the buttons would also be missing while it loads.
  await within(dialog).findByText("Answers to check");
  expect(within(dialog).queryByRole("button", { name: /Sign off|Ask their team|Save|Accept/ })).toBeNull();
});
