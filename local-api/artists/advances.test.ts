/*
 * Drives the advance, which is what gets agreed with an act's team, through changes to its
 * booking, the programme, the run of show and the team's own answers, and checks which values
 * follow and which stay as somebody wrote them. Tests take a world and request helpers from
 * signIn, change things through API routes or by calling the writing functions directly, then
 * compare rows or responses. Many hold on to a row across requests and read it again afterwards,
 * so they depend on writes changing that row in place.
 */
import { expect, test } from "vitest";
import { shiftClock } from "../../src/kernel/format/wall-clock.ts";
import { cues } from "../people/cues.ts";
import { recipientsOf } from "../people/messages/audience.ts";
import { dietaryOf } from "../desks/pass-card.ts";
import { passes } from "../people/passes.ts";
import { roomBookings } from "../people/show-day/dressing-rooms.ts";
import { makeLink } from "../portals/links.ts";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";
import { travelReservations } from "../travel/reservations.ts";
import type { UserRow } from "../world.ts";
import { addSource } from "./advance-answers.ts";
import { addPeople, allowancesOf, removePerson, saveSection } from "./advance-writes.ts";
import { advances, daysToShow, fieldsOf } from "./advances.ts";
import { artists } from "./artists.ts";
import { contracts } from "./contracts.ts";
import { hireNeeds } from "./hire/records.ts";

test("an accepted set time goes on following the schedule, also once it is signed off, names each of several sets, and yields to the team's words", async () => {
  const { world, post, patch, delete: remove } = signIn();
  const { data: speaker } = await post("event/104/talent-bookings", { display_name: "Ines Dahl" });
  const talk = { kind: "session", title: "Measuring quiet", participants: [{ talent_booking_id: speaker.id }] };
  // This set exists while the advance is prepared, so newAdvance marks set_time in orin_fields as
  // coming from the event's records but leaves the schedule's own fields empty. Removing the set
  // must therefore leave no 11:00 behind.
  const { data: dropped } = await post("event/104/programming-items", { ...talk, start_at: "2027-03-02 11:00:00" });
  await post("event/104/advances/prepare");
  const row = advances(world).all(({ talent_booking_id }) => talent_booking_id === speaker.id)[0]!;
  const schedule = () => row.sections.find(({ section_key }) => section_key === "schedule")!;
  // The section is looked up and worked out again at each call, so a value read before a change is
  // never compared by mistake.
  const setTime = () => fieldsOf(world, row, schedule()).set_time;
  await remove(`event/104/programming-items/${dropped.id}`);
  expect(setTime()).toBeUndefined();
  const { data: first } = await post("event/104/programming-items", { ...talk, start_at: "2027-03-03 11:00:00" });
  saveSection(world, row, schedule(), { accept_orin_fields: true }, "system");
  await post(`event/104/advances/${row.id}/sign-off`);
  await patch(`event/104/programming-items/${first.id}`, { start_at: "2027-03-03 14:00:00" });
  // Accepting the section and signing it off must not freeze the time: fieldsOf goes on following
  // the schedule as long as fields.set_time is empty. A single set on the day of the show is
  // written by its hour alone.
  expect(setTime()).toBe("14:00");
  await post(`event/104/advances/${row.id}/reopen`);
  await post("event/104/programming-items", { ...talk, start_at: "2027-03-04 09:30:00", venue_label: "Attic" });
  // With two sets, timesOf writes the day for each, even for the one on the first day, and adds a
  // place only where there is one. Lines are in order of start_at.
  expect(setTime()).toBe("Wed 3 March at 14:00\nThu 4 March at 09:30 · Attic");
  saveSection(world, row, schedule(), { fields: { set_time: "After lunch" } }, "collaborator");
  // Once set_time holds words and its mark in orin_fields is no longer "", both conditions in
  // fieldsOf fail and the two sets no longer show.
  expect(setTime()).toBe("After lunch");
});

test("a talk in a room that was only typed is on its stage once there is one", async () => {
  const { get, post } = signIn();
  const talk = { kind: "session", title: "Measuring quiet", start_at: "2027-03-04 09:30:00", venue_label: "Attic" };
  const { data } = await post("event/104/programming-items", talk);
  // The item was posted with only a venue_label, so the name "Attic" is all that can tie it to
  // this stage's id.
  const { data: attic } = await post("event/104/stages", { name: "Attic", capacity: 40 });
  const items = await get("event/104/programming-items");
  expect(items.data.find(({ id }: { id: number }) => id === data.id)).toMatchObject({ venue_id: attic.id });
});

test("an act that plays after midnight is on tonight, not tomorrow", async () => {
  const { world, post, patch } = signIn();
  const { data: act } = await post("event/103/talent-bookings", { display_name: "Nina Sub" });
  await post("event/103/advances/prepare");
  const row = advances(world).all(({ talent_booking_id }) => talent_booking_id === act.id)[0]!;
  // 23:00 plus the 150 minutes below is 01:30 on the next calendar date. showDateOf puts that set
  // on the evening before through eventDayOf, so the count of days must not grow by one.
  const start_at = `${world.events.find("103")!.startDate!.slice(0, 10)} 23:00:00`;
  const set = { title: "Nina Sub", participants: [{ talent_booking_id: act.id }], start_at };
  const { data } = await post("event/103/programming-items", set);
  const days = daysToShow(world, row);
  await patch(`event/103/programming-items/${data.id}`, { start_at: shiftClock(start_at, { minutes: 150 }) });
  expect(daysToShow(world, row)).toBe(days);
});

test("an act reads its sound check where the run of show has it, also once that has moved", async () => {
  const { world, patch } = signIn();
  const row = advances(world).find("1")!;
  const schedule = row.sections.find(({ section_key }) => section_key === "schedule")!;
  const cue = cues(world).all(({ kind, talent_booking_id }) => kind === "sound_check" && talent_booking_id === 1)[0]!;
  expect(fieldsOf(world, row, schedule).soundcheck).toBe("15:00");
  // Keeping the cue's own day means that only the hour differs, so the answer stays in its short
  // form, "16:30".
  const starts_at = `${cue.day_date} 16:30:00`;
  await patch(`event/101/show-day/cues/${cue.id}`, { starts_at });
  expect(fieldsOf(world, row, schedule).soundcheck).toBe("16:30");
  await patch(`event/101/show-day/cues/${cue.id}`, { starts_at: shiftClock(starts_at, { days: -1 }) });
  // A day earlier, the only sound check no longer starts with the show's date, so timesOf writes
  // weekday, day and month as well. The pattern checks that form without fixing a date.
  expect(fieldsOf(world, row, schedule).soundcheck).toMatch(/^\w+ \d+ \w+ at 16:30$/);
});

test("an act reads its booking's hotel and number of guests, also once these were accepted and change, until somebody writes otherwise", async () => {
  const { world, patch } = signIn();
  const row = advances(world).find("3")!;
  const section = (key: string) => row.sections.find(({ section_key }) => section_key === key)!;
  // This reads the stored fields and not fieldsOf, which would lay the booking's values over them.
  // A change to the booking must therefore have reached the section itself.
  const read = () => [section("accommodation").fields.hotel, section("guest_list").fields.quota];
  const book = (accommodation_id: number | null, guest_list_count: number) =>
    patch("event/101/talent-bookings/3", { accommodation_id, guest_list_count });
  await book(1, 6);
  expect(read()).toEqual(["Mooring House Hotel", "6"]);
  // Accepting every section ends the state in which answers are merely Orin's suggestion. The next
  // booking change must still come through, because nobody has typed anything different.
  for (const each of row.sections) saveSection(world, row, each, { accept_orin_fields: true }, "system");
  await book(2, 8);
  expect(read()).toEqual(["Tobacco Wharf Flats", "8"]);
  saveSection(world, row, section("guest_list"), { fields: { quota: "8, and a driver" } }, "collaborator");
  await book(null, 9);
  // Taking the hotel away empties the accepted answer, while the guest quota keeps the team's
  // words although the booking now says 9.
  expect(read()).toEqual(["", "8, and a driver"]);
});

test("an act that is taken off and booked again reads no hotel before it has one again", async () => {
  const { world, post, patch, delete: remove } = signIn();
  // The hotel is set before the act is taken off, so there is an old answer that could wrongly
  // come back with the new booking.
  await patch("event/101/talent-bookings/3", { accommodation_id: 1 });
  const { display_name } = artists(world).find("3")!;
  await remove("event/101/talent-bookings/3");
  const { data: again } = await post("event/101/talent-bookings", { display_name });
  const [row] = advances(world).all(({ talent_booking_id }) => talent_booking_id === again.id);
  // The field must be an empty string and not undefined. newAdvance leaves out a hotel that isn't
  // known, so "" shows a field that is present and was cleared.
  expect(row!.sections.find(({ section_key }) => section_key === "accommodation")!.fields.hotel).toBe("");
});

test("an act reads how many of it stay, as its hotel does, before anybody has shared out the rooms", async () => {
  const { world, patch } = signIn();
  const row = advances(world).find("2")!;
  // With nobody named, the 5 people below can't come from counting the party; they come from the
  // booking's travel_party_size.
  row.party = [];
  const read = () => allowancesOf(world, row).party;
  expect(read()).toEqual({ people: 5, staying: 0, rooms: 0 });
  await patch("event/101/talent-bookings/2", { accommodation_id: 1 });
  // With a hotel but no rooms shared out, all 5 count as staying. At two to a room that is 2.5,
  // rounded up to 3.
  expect(read()).toEqual({ people: 5, staying: 5, rooms: 3 });
});

test("an act's contact is written to at the address that was corrected last, in its booking or on its advance", async () => {
  const { world, patch, post } = signIn();
  const [act, advance] = [artists(world).find("3")!, advances(world).find("3")!];
  const [contract] = contracts(world).all(({ talent_booking_id }) => talent_booking_id === 3);
  // The contract is given the booking's address and the status "sent", so that it too has an
  // address to keep in step.
  Object.assign(contract!, { status: "sent", counterparty_email: act.primary_contact_email });
  const addresses = () => [act.primary_contact_email, advance.collaborators[0]!.email, contract!.counterparty_email];
  await patch("event/101/talent-bookings/3", { primary_contact_email: "owen@new.example" });
  // A set with one member proves that booking, advance and contract all have the same address.
  expect(new Set(addresses())).toEqual(new Set(["owen@new.example"]));
  await patch("event/101/advances/3/contacts/1", { email: "tasker@new.example" });
  expect(new Set(addresses())).toEqual(new Set(["tasker@new.example"]));
  await patch("event/101/talent-bookings/3", {
    primary_contact_name: "Ida Moss",
    primary_contact_email: "ida@new.example",
  });
  // A new name along with a new address means another person, not a correction. The booking takes
  // Ida's address, while the advance's contact and the contract already sent keep the one they
  // had.
  expect(addresses()).toEqual(["ida@new.example", "tasker@new.example", "tasker@new.example"]);
  // A speaker's own address may first be typed on the advance.
  await patch("event/101/talent-bookings/3", { primary_contact_name: null, primary_contact_email: null });
  // The booking has no contact now, and this one bears the act's own display_name. That match is
  // what carries the address back into the booking.
  await post("event/101/advances/3/contacts", { name: act.display_name, email: "self@new.example" });
  expect(act.primary_contact_email).toBe("self@new.example");
});

test("an act booked in another's place has its own contact on the advance and its own name on the pickup", async () => {
  const { world, post, patch, get } = signIn();
  const act = artists(world).find("3")!;
  const advance = advances(world).find("3")!;
  const [agent] = advance.collaborators;
  const payment = () => advance.sections.find(({ section_key }) => section_key === "payment")!;
  saveSection(world, advance, payment(), { fields: { payment_method: "To the choir's account" } }, "collaborator");
  // This only drops "The" from the name, so it counts as the same act: the payment answer and all
  // 14 of the party must survive it.
  await patch("event/101/talent-bookings/3", { display_name: "Saltmarsh Choir" });
  expect([payment().fields.payment_method, advance.party.length]).toEqual(["To the choir's account", 14]);
  const { url } = (await post(`event/101/advances/3/contacts/${agent!.id}/request`, { section_ids: [1] })).data;
  // The journey is made under the name as it stands now, so the later replacement has an old name
  // to put right.
  const trip = { subject_type: "talent_booking", talent_booking_id: 3, traveler_name: act.display_name };
  const { data: journey } = await post("event/101/travel-reservations", trip);
  const opened = async () => (await get(`links${new URL(url).pathname}`)).status;
  // The link is opened before the replacement, since a 410 afterwards proves nothing unless it
  // worked at first.
  const before = await opened();
  await patch("event/101/talent-bookings/3", {
    display_name: "Sable Drift",
    primary_contact_name: "Ida Moss",
    primary_contact_email: "ida@new.example",
    guest_list_count: 6,
  });
  expect([before, await opened()]).toEqual([200, 410]);
  // The earlier act's payment answer and party are gone, but the guest count stays at 6: it came
  // in the same request as the new name and belongs to the new act.
  expect([payment().fields, advance.party, act.guest_list_count]).toEqual([{}, [], 6]);
  expect(advance.collaborators).toMatchObject([{ name: "Ida Moss", email: "ida@new.example", company: "" }]);
  expect(travelReservations(world).find(String(journey.id))!.traveler_name).toBe("Sable Drift");
  // Speakers are their own contacts, and so is whoever speaks in their place.
  await patch("event/101/talent-bookings/3", { primary_contact_name: null });
  const [contract] = contracts(world).all(({ talent_booking_id }) => talent_booking_id === 3);
  Object.assign(contract!, { status: "sent", counterparty_email: "ida@new.example" });
  const speaker = { display_name: "Dr Hana Roth", primary_contact_email: "hana@roth.example" };
  await patch("event/101/talent-bookings/3", speaker);
  // The contract was sent to the previous contact, so putting another speaker in the booking must
  // not redirect it.
  expect(contract!.counterparty_email).toBe("ida@new.example");
  expect(advances(world).find("3")!.collaborators[0]).toMatchObject({
    name: "Dr Hana Roth",
    email: "hana@roth.example",
  });
  // Name and address are corrected in two separate requests, and the contact on the advance must
  // follow both, even though its name differs from the booking's for a moment.
  await patch("event/101/talent-bookings/3", { display_name: "Dr Hanna Roth" });
  await patch("event/101/talent-bookings/3", { primary_contact_email: "hanna@roth.example" });
  expect(advances(world).find("3")!.collaborators[0]).toMatchObject({
    name: "Dr Hanna Roth",
    email: "hanna@roth.example",
  });
  // Her team leaves out the title.
  await patch(`event/101/advances/3/contacts/${advance.collaborators[0]!.id}`, { name: "Hanna Roth" });
  await patch("event/101/talent-bookings/3", { primary_contact_email: "hanna@uni.example" });
  // The contact's name no longer equals the booking's display_name, yet the new address still
  // reaches it, and the shorter name isn't overwritten.
  expect(advances(world).find("3")!.collaborators[0]).toMatchObject({ name: "Hanna Roth", email: "hanna@uni.example" });
});

test("the kitchen and an act's advance count whoever its booking or its team adds to the party or takes out, named or not", async () => {
  const { world, get, patch } = signIn();
  const row = advances(world).find("2")!;
  // The same number is read in three places: the kitchen's summary, the allowances and the answer
  // stored in the first section. They must agree after each step.
  const counted = async () => {
    const { party_notes: parties } = (await get("event/101/meals/summary")).data;
    const { meals } = parties.find(({ performer }: { performer: string }) => performer === "Juniper Vale");
    return [meals, allowancesOf(world, row).party.people, Number(row.sections[0]!.fields.party_size)];
  };
  expect(await counted()).toEqual([5, 5, 5]);
  await patch("event/101/talent-bookings/2", { travel_party_size: 7 });
  expect(await counted()).toEqual([7, 7, 7]);
  for (const name of ["Jonas Weir", "Kaya Stroud", "Lea Holt"]) addPeople(world, row, [{ name }], "system");
  // Five were named and the booking said 7. Three more names make 8, so the first two fill places
  // that were already counted and only the third raises the number.
  expect(await counted()).toEqual([8, 8, 8]);
  removePerson(world, row, row.party[0]!, "collaborator");
  expect(await counted()).toEqual([7, 7, 7]);
  saveSection(world, row, row.sections[0]!, { fields: { party_size: "6" } }, "collaborator");
  // The team's typed number wins, although 7 people are still named in the party.
  expect(await counted()).toEqual([6, 6, 6]);
});

test("the kitchen reads what an act's team writes about the food of its party, also on a member's pass", async () => {
  const { world, get } = signIn();
  const row = advances(world).find("3")!;
  const section = row.sections.find(({ section_key }) => section_key === "hospitality")!;
  saveSection(world, row, section, { fields: { dietary: "Two vegans\nNo sesame" } }, "collaborator");
  const { party_notes: parties } = (await get("event/101/meals/summary")).data;
  const { note } = parties.find(({ performer }: { performer: string }) => performer === "The Saltmarsh Choir");
  // partyFoodOf splits the team's text at line breaks and joins it with "; ", then adds members
  // who have a diet. The seed gives one to index 1, where memberOf gets 3 * 15 + 1 = 46: first
  // name 46 % 13 = 7, last name 46 % 17 = 12.
  expect(note).toMatch(/^Two vegans; No sesame; Hugo Rusk: vegetarian; /);
  const pass = passes(world).all(({ eventId }) => eventId === "101")[0]!;
  // party_person is the advance's id, a slash and the person's id. The spread gives a copy with
  // that key, so the stored pass isn't changed.
  expect(dietaryOf(world, { ...pass, party_person: `${row.id}/1` }).party_note).toBe(note);
});

test("an act adds no more guests than its booking allows, with each +1", async () => {
  const { world, patch } = signIn();
  const row = advances(world).find("2")!;
  const name = (names: string) => {
    const section = row.sections.find(({ section_key }) => section_key === "guest_list")!;
    saveSection(world, row, section, { fields: { names } }, "collaborator");
  };
  // Two names and two companions make 4, exactly the seeded guest allowance; +3 makes 5 and is
  // refused.
  name("Ann Lee\nTom Reed +2");
  expect(() => name("Ann Lee\nTom Reed +3")).toThrow("can't be done");
  await patch("event/101/talent-bookings/2", { guest_list_count: 5 });
  name("Ann Lee\nTom Reed +3");
  await patch("event/101/advances/2/allowances/guests", { quantity: 2 });
  expect(artists(world).find("2")!.guest_list_count).toBe(2);
  // This is 4 guests against an allowance of 2, yet it must not throw: the list saved before had
  // 5, so the team is cutting it down.
  name("Tom Reed +3");
});

test("an act that is taken off gets no messages, leaves its dressing room, and its rider's things wait for it to come back", async () => {
  const { world, post, delete: remove } = signIn();
  const agents = () => recipientsOf(world, "101", { groups: [{ source: "collaborators" }] }).length;
  const roomsTaken = () => roomBookings(world).all(({ occupant }) => occupant === "Juniper Vale").length;
  const needs = hireNeeds(world).all(({ talent_booking_id: act, rider }) => act === 2 && !!rider);
  const before = agents();
  // Checks that there are hired things and a room to begin with; without any, the later checks on
  // them could pass while proving nothing.
  expect([needs.length > 0, roomsTaken()]).toEqual([true, 1]);
  await remove("event/101/talent-bookings/2");
  expect([agents(), roomsTaken()]).toEqual([before - 1, 0]);
  // The hire records stay and carry a change to quantity 0, so they can be restored when the act
  // returns.
  expect(new Set(needs.map(({ rider_change }) => rider_change?.quantity))).toEqual(new Set([0]));
  const { data: again } = await post("event/101/talent-bookings", { display_name: "Juniper Vale" });
  expect(agents()).toBe(before);
  // Booking the same name again ties advance 2 to the new booking's id, with its party of 5
  // intact, instead of starting an empty sheet.
  expect(advances(world).find("2")).toMatchObject({ talent_booking_id: again.id, party: { length: 5 } });
  expect(needs.filter(({ rider_change }) => rider_change?.quantity === 0)).toEqual([]);
});

test("a section that was confirmed is looked at again once the act's team adds a file or a traveller", async () => {
  const { world, get, post } = signIn();
  const { sections } = (await get("links/advance/demo")).data;
  const statuses = () =>
    advances(world)
      .all()
      .flatMap((row) => row.sections.map(({ status }) => status));
  // Every section of every advance is set directly, so any status that differs later shows exactly
  // what a request touched.
  for (const row of advances(world).all()) for (const section of row.sections) section.status = "confirmed";
  const form = new FormData();
  form.set("file", new File(["4 monitors"], "Input list.txt"));
  await post(`links/advance/demo/sections/${sections.at(-1).key}/files`, form);
  expect(statuses().filter((status) => status !== "confirmed")).toEqual(["received"]);
  await post("links/advance/demo/party", { people: [{ name: "Nora Falk" }] });
  // There are two entries because the traveller reopens a different section from the file's. All
  // others, also on other advances, stay confirmed.
  expect(statuses().filter((status) => status !== "confirmed")).toEqual(["received", "received"]);
});

test("an act's team can't open its advance any more once the booking is deleted", async () => {
  const { world, post, get, delete: remove } = signIn();
  const { data: speaker } = await post("event/104/talent-bookings", { display_name: "Ines Dahl" });
  await post("event/104/advances/prepare");
  const { id } = advances(world).all(({ talent_booking_id }) => talent_booking_id === speaker.id)[0]!;
  const link = makeLink(world, { kind: "advance", eventId: "104", subjectId: id, person: "Ines Dahl" });
  expect((await get(`links/${link.id}`)).status).toBe(200);
  await remove(`event/104/talent-bookings/${speaker.id}`);
  // The status is 410, not 404: the link is still recognised but no longer opens anything.
  expect((await get(`links/${link.id}`)).status).toBe(410);
});

test("a pass goes to the corrected address of whoever travels with an act, and ends once they don't", async () => {
  const { world, post, patch, delete: remove } = signIn();
  // Each key is an advance's id and a person's id, the same form that a pass keeps in
  // party_person.
  const keys = ["1/1", "1/2"];
  const { data } = await post("event/101/passes/people", { keys, credential_id: null, group_id: null });
  const [stays, leaves] = data.map(({ id }: { id: number }) => passes(world).find(id)!);
  await patch("event/101/advances/1/party/1", { email: "carys@right.example" });
  await remove("event/101/advances/1/party/2");
  expect([stays, leaves]).toMatchObject([{ email: "carys@right.example", status: "waiting" }, { status: "revoked" }]);
  // Whoever joins doesn't get the pass of the last one who has left.
  const row = advances(world).find("1")!;
  const last = row.party.at(-1)!;
  removePerson(world, row, last, "collaborator");
  addPeople(world, row, [{ name: "Ben Ott" }], "collaborator");
  // The number must go up even though the highest one has just become free. If the last person was
  // 5, nextId alone would give 5 again; last_ids remembers it, so the newcomer gets 6 and an old
  // pass can't point to them.
  expect(row.party.at(-1)).toMatchObject({ name: "Ben Ott", id: last.id + 1 });
});

test("what an agent's file says about the payment waits for those who may see the event's finances", async () => {
  const { world, as } = signIn();
  addSource(
    world,
    advances(world).find("3")!,
    { kind: "file", filename: "Details.txt", text: "Fee: £4,500\nVehicles: 2" },
    "collaborator",
  );
  // The source is read on the world's own clock, so the test moves that on instead of waiting.
  world.clock.advance(5000);
  const keysFor = async (user: UserRow) => {
    const { answers } = (await as(user).get("event/101/advances/3/answers")).data;
    return answers.map(({ field_key }: { field_key: string }) => field_key);
  };
  // Both answers come from one file, yet the crew still sees the vehicles: what is held back is
  // the single answer about money, not the whole source.
  expect([await keysFor(USERS.producer), await keysFor(USERS.crew)]).toEqual([["fee", "vehicles"], ["vehicles"]]);
});
