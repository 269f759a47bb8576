/*
 * Drives the volunteer pages, and sometimes the API alone, against a local server whose tables
 * live in a World. A test prepares rows, opens a screen or signs in as somebody, acts, and then
 * checks both what is shown and what the tables and sent messages hold. Passing the same World to
 * openScreen and signIn puts a teammate beside the open page. Rows changed through amend reach
 * that page, while those assigned directly stand for news that it hasn't heard. The word lists for
 * private questions are tested without any screen.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, chooseFile, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { DAY, HOUR, SECOND } from "../../../local-api/clock.ts";
import { artists } from "../../../local-api/artists/artists.ts";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { foodNeedsOf } from "../../../local-api/people/food-needs.ts";
import { organisations } from "../../../local-api/people/organisations.ts";
import { passes } from "../../../local-api/people/passes.ts";
import { isHeld, placesOf } from "../../../local-api/people/shift-places.ts";
import { shifts } from "../../../local-api/people/shifts.ts";
import { volunteerFields, volunteers } from "../../../local-api/people/volunteers.ts";
import { programmeOf } from "../../../local-api/people/volunteers/records.ts";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import { USERS } from "../../../local-api/seed.ts";
import { traders } from "../../../local-api/site/traders.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { ticketTypes } from "../../../local-api/tickets/inventory.ts";
import { toApiTime } from "../../../local-api/times.ts";
import { amend, enter } from "../../../local-api/workspace/collection.ts";
import { World } from "../../../local-api/world.ts";
import { isPrivate } from "./ApplicationQuestionEditor";
import { isSensitive } from "./sensitive-questions";

const VOLUNTEERS = "/event/101/management/volunteers";
const [NAME, PHONE] = ["Robin Tern", "+44 7700 900999"];
/**
 * Finds sent messages by subject, in the order in which the table holds them.
 */
const lettersIn = (world: World, about: RegExp) => messagesOf(world).all(({ subject }) => about.test(subject));

// The numbers run down from 25: one is declined in sight of the page, which leaves 24. One of
// those has no email, so the button names 23. One more is declined behind the page's back, so 22
// letters go out.
test("of 25 applications that are accepted, those that a teammate has decided stay as they are", async () => {
  const world = new World();
  // Adds 17 applicants, 9 to 25, to the 8 that the list has already.
  for (let place = 9; place <= 25; place++)
    enter(world, "volunteer", volunteers, {
      ...volunteerFields,
      eventId: "101",
      full_name: `Applicant ${place}`,
      // One gave only a phone number.
      email: place === 9 ? "" : `applicant${place}@example.com`,
    });
  const { user, failNext } = await openScreen(VOLUNTEERS, { world });
  await user.click(await screen.findByRole("checkbox", { name: /select all/i }));
  await screen.findByText("25 people selected");
  // This change reaches the open page, which drops the person from the selection without a click.
  amend(world, "volunteer", volunteers(world).find("25")!, { status: "declined" });
  await screen.findByText("24 people selected");
  await press("Accept");
  const dialog = await findDialog();
  // A teammate is quicker, and the page hasn't heard of it.
  Object.assign(volunteers(world).find("6")!, { status: "declined", version: 2 });
  // The server does the work but its answer is lost. The page can't know, so it says that the
  // decision may have been saved and keeps the dialog open for another try.
  failNext("POST /api/event/101/volunteering/decisions", { status: 0, isCarriedOut: true });
  await press("Confirm and email 23 people", dialog);
  await within(dialog).findByText(/may have been saved|connection/i);
  // The second try must be recognised as the same one. Decided afresh, it would find everybody
  // changed and report them all as skipped.
  await press("Confirm and email 23 people", dialog);
  await screen.findByText("1 person was changed by a teammate meanwhile and was left as they are.");
  expect(volunteers(world).find("6")!.status).toBe("declined");
  // 23 with an address, less the one whom the teammate had declined. Twice as many would mean that
  // the repeat had sent the letters again.
  expect(lettersIn(world, /^You're in: volunteering at Winter Lights/)).toHaveLength(22);
  expect(lettersIn(world, /^You're in/)[0]!.text).toMatch(/^Hello Grace,/);
  // That email promises each of them a link.
  await user.click(screen.getByRole("tab", { name: /^Accepted/ }));
  await press("Send page links", (await screen.findByText(/have no working link/)).parentElement!);
  await press("Send the links", await findDialog());
  // The notice leaves only when nobody accepted is without a link, so waiting for it covers
  // everyone in the group.
  await waitFor(() => expect(screen.queryByText(/no working link/)).toBeNull());
});

// Each row names a page, the table behind it and what to write over that table's first row for
// event 101. The fields differ because every table has its own names for a person and a number.
// For vendors the status also decides which of the two views shows the row.
test.each([
  ["volunteers?group=all", volunteers, { full_name: NAME, phone: PHONE }],
  ["volunteers?view=volunteers", volunteers, { full_name: NAME, phone: PHONE }],
  ["accreditation", passes, { person_name: NAME, phone: PHONE, person_kind: null }],
  ["outside-teams", organisations, { name: NAME, contact_phone: PHONE }],
  ["artists", artists, { display_name: NAME, primary_contact_phone: PHONE }],
  ["vendors", traders, { business_name: NAME, phone: PHONE, status: "applied" }],
  ["vendors?view=pitches", traders, { business_name: NAME, phone: PHONE, status: "approved" }],
])("the number of a missed call finds whose it is under %s", async (section, table, theirs) => {
  const world = new World();
  const [row] = table(world).all(({ eventId }) => eventId === "101");
  Object.assign(row!, theirs);
  const { user } = await openScreen(`/event/101/management/${section}`, { world });
  // The stored number is +44 7700 900999 and the typed one starts with 0, as a phone may show it.
  // The search has to treat the two as one number.
  await user.type(await screen.findByRole("searchbox"), "07700 900999");
  // The first row is the table's heading.
  const found = () => screen.getAllByRole("row").slice(1);
  // Compares the whole list, so other people left in the table fail the test as surely as a
  // missing match.
  await waitFor(() => expect(found().map(({ textContent }) => textContent)).toEqual([expect.stringContaining(NAME)]));
});

// Both start as applicants. The first is turned into somebody declined, who would have lost shifts
// and pass if accepted before, and gets one note. The second has never been turned down and gets
// none.
test("whoever accepts somebody again is asked to check their shifts and pass", async () => {
  const world = new World();
  const [again, first] = volunteers(world).all(({ eventId, status }) => eventId === "101" && status === "applied");
  again!.status = "declined";
  // The group "all" is needed to have the declined and the applied person in one list.
  const { user } = await openScreen(`${VOLUNTEERS}?group=all`, { world });
  for (const [{ full_name }, notes] of [
    [again!, 1],
    [first!, 0],
  ] as const) {
    const box = await screen.findByRole("checkbox", { name: new RegExp(full_name) });
    await user.click(box);
    await press("Accept");
    const dialog = await findDialog();
    expect(within(dialog).queryAllByText(/^Check their shifts and their pass/)).toHaveLength(notes);
    await press("Cancel", dialog);
    // Clears the choice, so that the next round's dialog is about one person only.
    await user.click(box);
  }
});

// Ellie isn't among the applications that open first. The search adds a count to the tab that
// holds her, from "Accepted" to "Accepted (1)", and following it shows her.
test("whoever looks for a volunteer who is accepted already sees under which tab they are", async () => {
  const { user } = await openScreen(VOLUNTEERS);
  await screen.findByRole("tab", { name: "Accepted" });
  await user.type(screen.getByRole("searchbox"), "Ellie Marsden");
  await user.click(await screen.findByRole("tab", { name: "Accepted (1)" }));
  await screen.findByText("Ellie Marsden");
});

test("somebody accepted from their own page counts as accepted, also after a lost answer", async () => {
  const { failNext } = await openScreen(`${VOLUNTEERS}?volunteer=7`);
  await press("Accept", await findDialog());
  // The lost answer again, now for a single person. By the second press the status has already
  // changed, and the page must still report success, not somebody skipped.
  failNext("POST /api/event/101/volunteering/decisions", { status: 0, isCarriedOut: true });
  await press("Confirm and email 1 person");
  await screen.findByText(/may have been saved/);
  await press("Confirm and email 1 person");
  await screen.findByText("Done. The statuses are updated.");
});

// The page opens while there is no link, and the teammate makes one before the button is pressed.
// A second link would end the first, so makeLink compares the link's state with the server's
// before it posts.
test("the link that a teammate has just made for a volunteer goes on working", async () => {
  const world = new World();
  await openScreen(`${VOLUNTEERS}?volunteer=1`, { world });
  await screen.findByText("No link yet");
  const teammate = signIn(USERS.owner, world);
  const { data } = await teammate.post("event/101/volunteering/applications/1/link");
  await press("Make a new link");
  await screen.findByText(/^Link works until/);
  // Opening the teammate's own link proves that it wasn't replaced. The text on the page would
  // look the same with a new one.
  expect((await teammate.get(`links${data.path}`)).status).toBe(200);
});

// Goes through the API alone. The producer's request is accepted but changes no status: the
// volunteer stays "applied" until the owner approves the proposal, and only then becomes
// "confirmed".
test("a producer's decision waits on Today for an owner, and then is carried out", async () => {
  const world = new World();
  const producer = signIn(USERS.producer, world);
  const sent = { decision: "accept", volunteers: [{ id: 7, version: 1 }], notify: false };
  const { data } = await producer.post("event/101/volunteering/decisions", sent);
  expect(data.waiting_approval).toBe(true);
  expect(volunteers(world).find("7")!.status).toBe("applied");
  const owner = signIn(USERS.owner, world);
  const { data: found } = await owner.get("event/101/today/proposals");
  // Today may hold proposals of other kinds, so this one is picked by its kind.
  const { id } = found.find((proposal: { kind: string }) => proposal.kind === "volunteer_decision");
  await owner.post(`event/101/today/proposals/${id}/approve`);
  expect(volunteers(world).find("7")!.status).toBe("confirmed");
});

test("an approved swap moves the volunteer to the shift they asked for", async () => {
  const { world } = await openScreen(VOLUNTEERS);
  await press("Review requests");
  const wish = (await screen.findByText(/^Wants to swap Entry/)).closest("li")!;
  within(wish).getByText("Ellie Marsden");
  await press("Approve", wish);
  await screen.findByText("Request answered.");
  // Only places still held count. Finding shift 5 alone shows that the old shift was given up as
  // well as the new one gained.
  const held = placesOf(world, { person_kind: "volunteer", person_id: 1 }).filter(isHeld);
  expect(held.map(({ shift_id }) => shift_id)).toEqual([5]);
  expect(lettersIn(world, /^Your shifts at/)[0]!.text).toContain("was approved");
});

// Kwame asks for shift 1 while it runs from 08:00 to 16:00, and it then moves to the evening.
// Approval still gives him the place, but as "invited", since he agreed to other hours.
test("a shift that moves after a volunteer asked for it shows its new times, and isn't confirmed in their name", async () => {
  const { world } = await openScreen(VOLUNTEERS);
  const kwame = { person_kind: "volunteer" as const, person_id: 2 };
  const [place] = placesOf(world, kwame).filter(isHeld);
  const link = signIn(USERS.owner, world);
  await link.post(`links/volunteer/demo/places/${place!.id}/requests`, { kind: "swap", swap_shift_id: 1, note: "" });
  await press("Review requests");
  const wish = (await screen.findByText(/08:00–16:00/)).closest("li")!;
  const shift = shifts(world).find("1")!;
  // Swaps only the time within the stored start, so the date stays. The end is built from the
  // start too, which puts both on the same day.
  const at = (time: string) => shift.starts_at.replace("08:00", time);
  amend(world, "shift", shift, { starts_at: at("18:00"), ends_at: at("23:30") });
  // Waits for the new hours, so that the approval is given on what the page now shows.
  await within(wish).findByText(/18:00–23:30/);
  await press("Approve", wish);
  await screen.findByText("Request answered.");
  expect(placesOf(world, kwame).filter(isHeld)).toMatchObject([{ shift_id: 1, status: "invited" }]);
});

// The request stays pending after the shift has begun, but it can't be approved any more: the API
// answers 409 and the page offers no such button. Declining still works, so the request doesn't
// wait for ever.
test("a wish to drop a shift that has begun takes nobody's hours away", async () => {
  const { world, get, post } = signIn(USERS.owner);
  const [place] = placesOf(world, { person_kind: "volunteer", person_id: 3 }).filter(isHeld);
  // Puts the start one hour before the world's own clock began. It is set before the screen opens,
  // so the page sees a shift under way from the outset.
  shifts(world).find(place!.shift_id)!.starts_at = toApiTime(world.startedAt.getTime() - HOUR);
  expect((await get("event/101/volunteering")).data.pending_requests).toBe(1);
  expect(await post("event/101/volunteering/requests/2/decision", { decision: "approve" })).toMatchObject({
    status: 409,
  });
  await openScreen(`${VOLUNTEERS}?volunteer=3`, { world });
  const wish = (await screen.findByText(/^Wants to drop/)).closest("li")!;
  expect(within(wish).queryByRole("button", { name: "Approve" })).toBeNull();
  await press("Decline", wish);
  await screen.findByText("Request answered.");
});

/** A festival whose last night has just begun. */
function worldAtFestival(): World {
  const world = new World();
  // In a fresh world event 108 is over, and no rewards can be given for it. An end 12 hours ahead
  // makes it run still.
  world.events.find("108")!.endDate = toApiTime(world.startedAt.getTime() + 12 * HOUR);
  return world;
}

// Ten have earned the ticket and two of them lose their address, so eight are sent. A second look
// offers none: the eight have theirs and the other two can't be reached.
test("a reward goes once to those who earned it and have an address, as a ticket of which enough are left", async () => {
  const world = worldAtFestival();
  const [soldOut, next] = ticketTypes(world).all(({ eventId }) => eventId === "108");
  // The first type is sold out and the second gets room for ten more, so the tickets have to come
  // from the second.
  soldOut!.flagSoldOut = true;
  next!.maxInventory += 10;
  // Ten have earned it.
  const earners = ["101", "102", "103", "104", "105", "107", "108", "110", "111", "112"];
  for (const id of earners.slice(0, 2)) volunteers(world).find(id)!.email = null;
  await openScreen("/event/108/management/volunteers?view=hours", { world });
  await press('Give "Free ticket"');
  const dialog = await findDialog();
  expect(await within(dialog).findAllByText("No email address")).toHaveLength(2);
  await press("Give 8 free tickets", dialog);
  await screen.findByText("8 free tickets are on their way.");
  expect(lettersIn(world, /^Your tickets for/)).toHaveLength(8);
  // Takes the last eight orders, those just made, and reduces their tickets to the set of types.
  // One entry proves that no ticket was drawn from the type that is sold out.
  const given = salesOf(world, "108").orders.slice(-8);
  expect(new Set(given.flatMap(({ tickets }) => tickets).map(({ typeId }) => typeId))).toEqual(new Set([next!.id]));
  await press('Give "Free ticket"');
  await within(await findDialog()).findByRole("button", { name: "Give 0 free tickets" });
});

// Takes the refusals one by one: the event is over, then every type is sold out, then the only
// type with room can't be used any more. A ticket goes out once a usable type has room.
test("nobody is given a ticket for an event that is over, or one that is sold out", async () => {
  const world = new World();
  await openScreen("/event/108/management/volunteers?view=hours", { world });
  await press('Give "Free ticket"');
  const dialog = await findDialog();
  await within(dialog).findByText("This event is over. Send these people guest tickets for your next one.");
  expect(within(dialog).queryByRole("button", { name: /^Give/ })).toBeNull();

  // Asks the API directly, because the page has no button to press once the event is over.
  const give = (at: World) => signIn(USERS.owner, at).post("event/108/volunteering/rewards/free-ticket");
  expect(await give(world)).toMatchObject({ body: { code: "event_over" } });
  const running = worldAtFestival();
  for (const type of ticketTypes(running).all(({ eventId }) => eventId === "108")) type.flagSoldOut = true;
  expect(await give(running)).toMatchObject({ body: { code: "out_of_stock" } });
  // Checked in both worlds before any reward succeeds: a refusal must not have sent a letter on
  // its way.
  expect([world, running].flatMap((each) => lettersIn(each, /^Your tickets for/))).toEqual([]);

  const [friday, saturday] = ticketTypes(running).all(({ eventId }) => eventId === "108");
  Object.assign(friday!, { flagSoldOut: false, maxInventory: 9999 });
  // Friday has plenty of tickets, but its check-in ended 12 hours ago. Room alone isn't enough, so
  // the answer stays "out_of_stock" until Saturday has some.
  friday!.checkInEnd = toApiTime(running.startedAt.getTime() - 12 * HOUR);
  expect(await give(running)).toMatchObject({ body: { code: "out_of_stock" } });
  Object.assign(saturday!, { flagSoldOut: false, maxInventory: 9999 });
  await give(running);
  expect(salesOf(running, "108").orders.at(-1)!.tickets).toMatchObject([{ typeId: saturday!.id }]);
});

test("last year's volunteers are asked to apply again, once applications are open", async () => {
  const { world } = await openScreen("/event/105/management/volunteers");
  // The invitations lead to the form, so it is opened first.
  await press("Open applications");
  await screen.findByText("Applications are open");
  await press("Invite last year's volunteers");
  const dialog = await findDialog();
  await choose("Which event?", /^Northlight Festival 11 .*2026$/, dialog);
  await press("Invite everyone Orin suggests", dialog);
  await within(dialog).findByText("Missed one shift of many");
  expect(within(dialog).queryByText("Marek Nowak")).toBeNull();
  await press("Invite 11 people", dialog);
  await screen.findByText("Invitations on their way to 11 people.");
  const [letter] = lettersIn(world, /^Volunteer with us again/);
  // The path starts with a slash, so the first piece is empty. The second is skipped as well, and
  // the next two are the form's key and the personal invitation.
  const [, , formKey, invitation] = letter!.link!.path.split("/");
  const { data } = await signIn(undefined, world).get(
    `links/volunteer-application/${formKey}?invitation=${invitation}`,
  );
  // The form recognises the invited person by the invitation and brings their name from the
  // earlier event.
  expect(data.form.earlier.full_name).toBe("Ellie Marsden");
});

test("applications that have closed by themselves can be opened again", async () => {
  const world = new World();
  // A last day long past makes formStateOf report "closed", whatever state is stored. Opening must
  // therefore clear the date too, or the form would count as closed again at once.
  Object.assign(programmeOf(world, "101"), { closes_at: "2020-01-01 23:59:59" });
  await openScreen(VOLUNTEERS, { world });
  await screen.findByText("Applications are closed");
  await press("Open applications");
  await screen.findByText("Applications are open");
  expect(programmeOf(world, "101").closes_at).toBeNull();
});

test("nobody is asked to apply to help at an event that is over", async () => {
  const world = new World();
  // Both dates move to yesterday, as an end alone would lie before the start.
  const yesterday = toApiTime(+world.now() - DAY);
  world.events.change("101", { startDate: yesterday, endDate: yesterday });
  await openScreen(VOLUNTEERS, { world });
  await screen.findByText("Applications are closed");
  expect(screen.getByRole<HTMLButtonElement>("button", { name: "Open applications" }).disabled).toBe(true);
  expect(screen.queryByRole("button", { name: "Invite last year's volunteers" })).toBeNull();
});

// The typed day is 4 January, day first. Its last second in Los Angeles, eight hours behind UTC in
// winter, is 07:59:59 on 5 January in UTC, and that is what is stored.
test("applications are open to the end of their last day where the event is", async () => {
  const world = new World();
  world.events.find("101")!.timezone = "America/Los_Angeles";
  await openScreen(VOLUNTEERS, { world });
  const settings = async () => {
    await press("Settings");
    return findDialog();
  };
  await fill({ "Closes after": "4/1/2031" }, await settings());
  await press("Save", await findDialog());
  await waitFor(() => expect(programmeOf(world, "101").closes_at).toBe("2031-01-05 07:59:59"));
  // Reading it back must turn the time into the event's day again. Taken as UTC it would show 5
  // January.
  expect(within(await settings()).getByLabelText("Closes after")).toHaveProperty("value", "4 Jan 2031");
});

test("removed details are gone from the record, its history, the pass and the kitchen's count", async () => {
  const { world } = await openScreen(`${VOLUNTEERS}?volunteer=2`);
  const [pass] = passes(world).all(({ person_name }) => person_name === "Kwame Boateng");
  // These two changes give the volunteer and the pass a history, so that there are earlier
  // versions from which the details must vanish.
  amend(world, "volunteer", volunteers(world).find("2")!, { role: "Steward" });
  amend(world, "pass", pass!, { vehicle_plate: "KW4 ME" });
  await press("Remove personal details", await findDialog());
  const question = await findDialog();
  await fill({ "Reason (for your records)": "They asked" }, question);
  await press("Remove personal details", question);
  await screen.findByText("This volunteer's personal details were removed.");
  const { get } = signIn(undefined, world);
  const versions = ["volunteer/2", `pass/${pass!.id}`].map((record) =>
    get(`event/101/intelligence/versions/${record}`),
  );
  // Searches everything as one text, for the name and the number plate alike, so a copy left in
  // any field or earlier version is found.
  expect(JSON.stringify([await Promise.all(versions), volunteers(world).find("2"), pass])).not.toMatch(/Kwame|KW4/i);
  // The pass itself remains, under a name that tells nobody who it was.
  expect(pass!.person_name).toBe("Volunteer 2");
  expect(foodNeedsOf(world, { person_kind: "volunteer", person_id: 2 })).toBeUndefined();
});

test("Orin reads new applications and says what for", async () => {
  const { world } = await openScreen(VOLUNTEERS);
  // With the clock stopped the reading can't finish before the test has seen it under way. Four
  // seconds are then let pass by hand.
  world.clock.stop();
  await press("Ask Orin to read 8 new applications");
  await screen.findAllByText("Orin is reading");
  world.clock.advance(4 * SECOND);
  await waitFor(() => expect(screen.getAllByText("Strong fit: Ticket scanner").length).toBeGreaterThan(0));
});

// The pairs lie close together on purpose. "Any allergies?" is private and "Which allergens are in
// your dishes?" isn't, because the list wants an i or y after "allerg". "Adresse :" is private as
// nothing but an address, while "Adresse e-mail" has more letters after the word. In the last row
// an explicit false outweighs the word "health".
test.each([
  [{ label: "Any health conditions?" }, true],
  [{ label: "Haben Sie gesundheitliche Einschränkungen?" }, true],
  [{ label: "Quel âge avez-vous ?" }, true],
  [{ label: "持病はありますか？" }, true],
  [{ label: "Bank account for wages" }, true],
  [{ label: "Home address" }, true],
  [{ label: "Adresse :" }, true],
  [{ label: "Email address" }, false],
  [{ label: "Adresse e-mail" }, false],
  [{ label: "E-postadresse" }, false],
  [{ label: "Адрес электронной почты" }, false],
  [{ label: "Какой реквизит вам нужен?" }, false],
  [{ label: "Any allergies?" }, true],
  [{ label: "Which allergens are in your dishes?" }, false],
  [{ label: "Do you have a health and safety policy?" }, false],
  [{ label: "Can you lift 15 kg?" }, false],
  [{ label: "Können Sie 15 kg heben?" }, false],
  [{ label: "Avez-vous des connaissances en premiers secours ?" }, false],
  [{ label: "Any health conditions?", private: false }, false],
])("a question is private by its words, unless somebody has said otherwise: %j", (question, expected) => {
  expect(isPrivate(question)).toBe(expected);
});

test("questions for birthdays and personal numbers are private, and those about work aren't", () => {
  const personal = `Birthday; Birth date; DOB; How old are you?; When were you born?; National Insurance number; NI no.;
    Social security number; Tax number; Sozialversicherungsnummer; Steuer-ID; Numéro de sécurité sociale; CURP;
    CPR-nummer; Personnummer; Henkilötunnus; Nomor KTP; ИНН; マイナンバー`.split(/;\s+/);
  // Near misses. The pattern for "how old are you" leaves the van alone, a birthday followed by "
  // part" is let through, and the Spanish question about age counts only if no more words follow.
  const work = `Do you have insurance?; VAT number; Umsatzsteuer-ID; Are you trained in CPR?; How old is your van?;
    ¿Cuántos años tienes de experiencia?; Have you worked at birthday parties?`.split(/;\s+/);
  // Sifts both lists together, so a personal question that is missed and a work question that is
  // caught both fail here.
  expect([...personal, ...work].filter(isSensitive)).toEqual(personal);
});

// The health question starts private and locked, and stays private under harmless new words,
// because people answered it on that promise. The question about lifting becomes private as soon
// as its words touch on allergies, but its box stays free to change.
test("answers that people were promised to be private stay so, and new words about health make a question private", async () => {
  const { world, user } = await openScreen(VOLUNTEERS, { as: USERS.producer });
  await press("Settings");
  const dialog = await findDialog();
  const privacy = () => within(dialog).getAllByRole<HTMLInputElement>("checkbox", { name: /^Private/ });
  const shown = () => privacy().map(({ checked, disabled }) => ({ checked, disabled }));
  expect(shown()).toEqual([
    { checked: true, disabled: true },
    { checked: false, disabled: false },
  ]);
  within(dialog).getByText(/^People were told that their answers are private\./);
  const [health, lift] = within(dialog).getAllByRole("textbox", { name: "Question" });
  await user.clear(health!);
  await user.type(health!, "Anything else?");
  await user.clear(lift!);
  await user.type(lift!, "Do you have any allergies?");
  expect(shown()[1]).toEqual({ checked: true, disabled: false });
  await press("Save", dialog);
  await waitFor(() =>
    expect(programmeOf(world, "101").questions).toMatchObject([
      { label: "Anything else?", private: true },
      { label: "Do you have any allergies?", private: true },
    ]),
  );
});

test("whoever declines an accepted volunteer reads first what that takes", async () => {
  const { world, user } = await openScreen(`${VOLUNTEERS}?view=volunteers`);
  await press(/More actions/, await rowOf("Kwame Boateng"));
  await user.click(await screen.findByRole("menuitem", { name: "Decline" }));
  const dialog = await findDialog();
  within(dialog).getByText(/loses their shifts, their pass and their own page/);
  // The warning is on the screen and nothing has happened yet. Only the dialog's own button
  // carries the decision out.
  expect(volunteers(world).find("2")!.status).toBe("confirmed");
  await press("Decline", dialog);
  await waitFor(() => expect(volunteers(world).find("2")!.status).toBe("declined"));
});

// Kwame is accepted and Grace has only applied. One person with shifts in the selection is enough
// for the sentence about them, and "Any shifts that you had" stays true for the other.
test.each(["Waiting list", "Decline"])(
  "whoever loses a place reads that their shifts are cancelled: %s",
  async (decision) => {
    const { user } = await openScreen(VOLUNTEERS);
    await user.click(await screen.findByRole("tab", { name: /^All/ }));
    await user.click(await screen.findByRole("checkbox", { name: "Select Kwame Boateng" }));
    await user.click(await screen.findByRole("checkbox", { name: "Select Grace Okoro" }));
    await press(decision);
    const { value } = within(await findDialog()).getByLabelText<HTMLTextAreaElement>("Message");
    // The placeholders in braces are still there for the organiser to see. In the letter that is
    // sent they give way to names, as in "Hello Grace,".
    expect(value).toMatch(/^Hello {first_name},\n\nThank you for applying/);
    expect(value).toMatch(/\n\nAny shifts that you had as a volunteer are cancelled\.\n\n{organiser}$/);
  },
);

test("who isn't an owner or admin only suggests whom to accept or decline, also in the list of volunteers", async () => {
  const { world, user } = await openScreen(`${VOLUNTEERS}?view=volunteers`, { as: USERS.producer });
  // Within this test the name stands for a step in a row's menu, not for the imported helper.
  const choose = async (name: string, step: string) => {
    await press(/More actions/, await rowOf(name));
    await user.click(await screen.findByRole("menuitem", { name: step }));
  };
  const applicant = volunteers(world).find("7")!;
  await choose(applicant.full_name, "Accept");
  await screen.findByText("Saved as a suggestion on Today for an owner or admin to approve.");
  await choose("Kwame Boateng", "Decline");
  await press("Decline", await findDialog());
  await waitFor(async () => {
    const { data } = await signIn(USERS.owner, world).get("event/101/today/proposals");
    // One suggestion for each of the two steps, while the check below finds both statuses
    // untouched.
    expect(data.filter(({ kind }: { kind: string }) => kind === "volunteer_decision")).toHaveLength(2);
  });
  expect([applicant.status, volunteers(world).find("2")!.status]).toEqual(["applied", "confirmed"]);

  // The other ways round an approval are closed as well: the API refuses to delete, the menu has
  // no "Remove", and the details can be edited without a field for the status.
  expect((await signIn(USERS.producer, world).delete("event/101/volunteers/2")).status).toBe(403);

  await press(/More actions/, await rowOf(applicant.full_name));
  expect(screen.queryByRole("menuitem", { name: "Remove" })).toBeNull();
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  expect(within(await findDialog()).queryByLabelText("Status")).toBeNull();
});

// The three rounds share one world, so their order matters. Escape comes first and must leave even
// the T-shirt as it was. Keeping the list's status still takes XL from the file. Taking the file's
// status comes last, as it ends the decline on which the question depends.
test("a file from before a volunteer was declined accepts them again only if the organiser says so", async () => {
  const world = new World();
  const before = volunteers(world).all(({ eventId, status }) => eventId === "101" && status === "confirmed")[0]!;
  const { id, full_name, email } = before;
  volunteers(world).change(id, { status: "declined" });
  const { user } = await openScreen(`${VOLUNTEERS}?view=volunteers`, { world });
  for (const [answer, status] of [
    [undefined, "declined"],
    ["Keep the list's", "declined"],
    ["Take the file's", "confirmed"],
  ]) {
    await press("Import CSV");
    await chooseFile("volunteers.csv", `Full name,Email,Status,T-shirt\n${full_name},${email},Accepted,XL`);
    const question = await screen.findByRole("dialog", { name: "Take the status from the file?" });
    if (answer) {
      await press(answer, question);
      await screen.findByText("Import finished");
      await press("Done");
    } else await user.keyboard("{Escape}");
    await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
    expect(volunteers(world).find(id)).toMatchObject({ status, tshirt_size: answer ? "XL" : before.tshirt_size });
  }
});

// For Ellie the file's "Declined" is ignored and her T-shirt taken, so a producer can't use an
// import to turn somebody down. Ida ends as a single row that is confirmed.
test.each(["applications", "volunteers"])("a file decides on nobody for whom an owner has to: %s", async (view) => {
  const { world, user } = await openScreen(`${VOLUNTEERS}?view=${view}`, { as: USERS.producer });
  // The import has its own button among the volunteers, but sits in a menu among the applications.
  if (view === "volunteers") await press("Import CSV");
  else {
    await press("More actions");
    await user.click(await screen.findByRole("menuitem", { name: "Import CSV" }));
  }
  await screen.findByText(/isn't imported. Decide on it in the list/);
  await chooseFile("volunteers.csv", "Full name,Status,T-shirt\nEllie Marsden,Declined,XL\nIda,Accepted,S");
  await screen.findByText("Import finished");
  expect(volunteers(world).find("1")).toMatchObject({ status: "confirmed", tshirt_size: "XL" });
  expect(volunteers(world).all((row) => row.full_name === "Ida")).toMatchObject([{ status: "confirmed" }]);
});

// Grace is ticked under the first tab and Kwame under another. The decision counts one person,
// since Grace is out of sight by then and could be declined unnoticed.
test("only those who are in sight are decided on, and the question names them", async () => {
  const { user } = await openScreen(VOLUNTEERS);
  await user.click(await screen.findByRole("checkbox", { name: "Select Grace Okoro" }));
  await user.click(screen.getByRole("tab", { name: /^Accepted/ }));
  await user.click(await screen.findByRole("checkbox", { name: "Select Kwame Boateng" }));
  await press("Decline");
  const dialog = within(await findDialog());
  dialog.getByText("Decline 1 volunteer");
  dialog.getByText("Kwame Boateng");
});
