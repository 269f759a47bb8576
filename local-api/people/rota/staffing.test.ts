/*
 * Checks who can be put on a shift, offered one or kept on it, and what people are told when a
 * shift, an event or their own record changes. The tests sign in, bend rows of the world directly
 * into the state they need, then act through the API or the staffing functions. Rows are live
 * objects here: one that was fetched before a request shows what the request did to it, so later
 * checks often read a variable that was set at the start.
 */
import { expect, it } from "vitest";
import { shiftClock } from "../../../src/kernel/format/wall-clock.ts";
import { staffDocumentFields, staffDocuments, staffRequirements } from "../../artists/requests/staff-documents.ts";
import { MINUTE } from "../../clock.ts";
import { startOf } from "../../events/event-rules.ts";
import { lastMessageTo } from "../../outside/messages.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { departmentMembers, departments } from "../departments.ts";
import { shiftOffers } from "../offers.ts";
import { enterPass } from "../passes/approving.ts";
import { nameRef } from "../person-ref.ts";
import { profileOf } from "../profiles.ts";
import { isHeld, placesOf, shiftPlaces } from "../shift-places.ts";
import { isOff, shifts } from "../shifts.ts";
import { volunteers } from "../volunteers.ts";
import { findApplication } from "../volunteers/records.ts";
import { missingFor } from "./documents.ts";
import { enter } from "../../workspace/collection.ts";
import { acceptOffer, answerStillComing, clockOf, putOnShift, statusOfOffer } from "./staffing.ts";

it("takes whoever leaves the crew off their shifts, offers and departments, but not off what they have worked", async () => {
  const { world, get, delete: remove } = signIn();
  // This refers to id, which is declared just below; that works because it is first called after
  // id has its value.
  const isTheirs = (row: { person_kind: string; person_id: number }) =>
    row.person_kind === "crew" && row.person_id === id;
  // Picks somebody with a place on a shift whose id is also among the department members, so that
  // leaving has something to take from both tables.
  const id = shiftPlaces(world)
    .all(({ eventId, person_kind }) => eventId === "101" && person_kind === "crew")
    .find(
      ({ person_id }) => departmentMembers(world).all((member) => member.person_id === person_id).length,
    )!.person_id;
  // The offer is handed to the same person, so that the third table has a row of theirs, too.
  shiftOffers(world).find("1")!.person_kind = "crew";
  shiftOffers(world).find("1")!.person_id = id;
  const [worked] = shiftPlaces(world).all(isTheirs);
  // Checked in and out, this place counts as worked and has to survive the removal.
  Object.assign(worked!, { checked_in_at: clockOf(world, "101"), checked_out_at: clockOf(world, "101") });
  const [past, toCome] = shifts(world).all((each) => each.eventId === "101" && Number(each.id) !== worked!.shift_id);
  // This shift ended a minute ago. Its place is to stay although nobody checked in on it, while
  // the one on the shift still to come has to go.
  past!.ends_at = shiftClock(clockOf(world, "101"), { minutes: -1 });
  const [unentered] = [past, toCome].map((each) => putOnShift(world, each!, { person_kind: "crew", person_id: id }));
  await remove(`event/101/crew/${id}`);
  const left = [shiftPlaces, shiftOffers, departmentMembers].flatMap((table) => table(world).all().filter(isTheirs));
  expect(left).toEqual([worked, unentered]);
  const { data } = await get("event/101/shifts");
  const names = data.flatMap((shift: { assignments?: { person_name: string }[] }) =>
    (shift.assignments ?? []).map(({ person_name }) => person_name),
  );
  // Without this, the check below would also pass on an empty list.
  expect(names.length).toBeGreaterThan(0);
  expect(names.every(Boolean)).toBe(true);
});

it("gives an outside team's person their shifts back once the decline of their pass is undone", async () => {
  const { world, post } = signIn();
  const guard = {
    person_kind: "pass",
    person_id: Number(enterPass(world, { eventId: "101", person_name: "Ada Guard" }).id),
  } as const;
  const path = `event/101/passes/${guard.person_id}`;
  const [open, filled] = ["2", "3"].map((id) => shifts(world).find(id)!);
  // Nine are needed here, so there is still room for the guard when the pass is restored.
  Object.assign(open!, { headcount_needed: 9 });
  for (const shift of [open!, filled!]) putOnShift(world, shift, guard, { status: "confirmed" });
  await post(`${path}/decline`, {});
  // The places stay as rows with the status "removed", which is what leaves something to bring
  // back.
  expect(placesOf(world, guard).map(({ status }) => status)).toEqual(["removed", "removed"]);
  // Nobody is needed on this shift any more, so the restored pass gets back the other place and
  // not this one.
  filled!.headcount_needed = 0;
  await post(`${path}/restore`, {});
  expect(placesOf(world, guard).map(({ status }) => status)).toEqual(["confirmed", "removed"]);
});

it("still knows who has worked for the brand, and what they can do, once they have left or have another address", async () => {
  const { world, get, patch, delete: remove } = signIn();
  await patch("event/101/crew/7", { email: "yusuf@roadcrew.example" });
  // The profile is asked for by the new address, so the skill has to follow the person from the
  // old one.
  expect(profileOf(world, "10", "yusuf@roadcrew.example").skills).toEqual(["Forklift licence"]);
  const before = (await get("brand/10/people")).data;
  // A ref holds the kind and the id with a colon between them; the part after it is the id in the
  // crew.
  await remove(`event/111/crew/${before[0].ref.split(":")[1]}`);
  expect((await get("brand/10/people")).data).toEqual(before);
});

it("keeps a team's shifts, leads and required documents together under its new name", async () => {
  const { world, get, patch } = signIn();
  const named = (name: string) => departments(world).all((team) => team.eventId === "101" && team.name === name)[0]!;
  const page = "links/volunteer/demo";
  const [day] = (await get(page)).data.days;
  const leads = async () => (await get(`${page}/day-sheet?day=${day}`)).data.leads;
  const [lead] = await leads();
  await patch(`event/101/show-day/departments/${named("Entry").id}`, { name: "Front of house" });
  // All but the team's name has to stay as it was, hence the lead from before with one field
  // replaced.
  expect(await leads()).toEqual([{ ...lead, team: "Front of house" }]);
  await patch(`event/101/show-day/departments/${named("Stage").id}`, { name: "Backstage" });
  // The shift's department is more than the bare name of the team: "crew" still follows once the
  // team is called "Backstage".
  expect(shifts(world).find("1")!.department).toBe("Backstage crew");
});

// The licence expires on the day the shift starts, and the shift ends on the next. For a start on
// 3 July, an end at 00:00:00 on the 4th is still covered by a licence that holds through the 3rd,
// but one at 00:30:00 is not.
it.each([
  ["00:00:00", []],
  ["00:30:00", [{ title: "Steward's licence", state: "expired" }]],
])("asks for a licence that holds until a shift ends, at %s after its last day", (end, missing) => {
  const { world } = signIn();
  const person = { person_kind: "crew", person_id: 7 } as const;
  const [shift] = shifts(world).all(({ eventId, department }) => eventId === "101" && department === "Stewards");
  const expires_on = shift!.starts_at.slice(0, 10);
  shift!.ends_at = shiftClock(`${expires_on} ${end}`, { days: 1 });
  // The document is already accepted, so its last day is the one thing that can make it count as
  // missing.
  enter(world, "staff_document", staffDocuments, {
    ...staffDocumentFields,
    eventId: "101",
    person_ref: nameRef(person),
    requirement_id: 1,
    status: "accepted",
    expires_on,
  });
  expect(missingFor(world, shift!, person)).toEqual(missing);
});

it("takes an outside team's person off their shifts once their pass is revoked", async () => {
  const { world, post } = signIn();
  const [shift] = shifts(world).all(({ eventId }) => eventId === "101");
  await post(`event/101/shifts/${shift!.id}/places`, { people: [{ person_kind: "pass", person_id: 31 }] });
  // Filtered by isHeld because a place that was taken away can stay in the table as a removed row.
  const held = () => placesOf(world, { person_kind: "pass", person_id: 31 }).filter(isHeld);
  // Shows that the place was really given; otherwise the empty list after the revoke would prove
  // nothing.
  expect(held()).toHaveLength(1);
  await post("event/101/passes/31/revoke", {});
  expect(held()).toEqual([]);
});

it("suggests nobody for a day without a warning that they haven't applied for", async () => {
  const { world, get } = signIn();
  // Both are confirmed alike, so that the days they applied for are what sets them apart.
  const [early, late] = ["6", "8"].map((id) => volunteers(world).change(id, { status: "confirmed" }));
  const shift = shifts(world).find("1")!;
  // Guards the premise: if the first volunteer had not applied for this day, the lack of a warning
  // below would mean something else.
  expect(findApplication(world, early!.id)!.days).toContain(shift.starts_at.slice(0, 10));
  const { data } = await get(`event/101/shifts/${shift.id}/candidates`);
  const clashesOf = ({ id }: { id: string }) =>
    data.find(
      (each: { person_id: number; person_kind: string }) =>
        each.person_kind === "volunteer" && each.person_id === Number(id),
    ).clashes;
  expect(clashesOf(early!)).toEqual([]);
  expect(clashesOf(late!)).toMatchObject([{ kind: "unavailable" }]);
});

it("says who is under 18 when a shift with a minimum age is filled", async () => {
  const { world, get } = signIn();
  // A guardian on the application is what marks the volunteer as under 18 here; the test sets no
  // date of birth.
  const guardian = { name: "Ute", phone: "", consent_at: "" };
  Object.assign(findApplication(world, volunteers(world).change("6", { status: "confirmed" })!.id)!, { guardian });
  // Sets the minimum age on the same shift and asks again, so the two calls differ in nothing but
  // that limit.
  const clashesAt = async (min_age: number | null) => {
    Object.assign(shifts(world).find("1")!, { min_age });
    const { data } = await get("event/101/shifts/1/candidates");
    const isYoung = (each: { person_id: number; person_kind: string }) =>
      each.person_kind === "volunteer" && each.person_id === 6;
    return data.find(isYoung).clashes.map(({ kind }: { kind: string }) => kind);
  };
  expect(await clashesAt(18)).toEqual(["under_18"]);
  // Without a minimum age the same young volunteer comes without a warning.
  expect(await clashesAt(null)).toEqual([]);
});

it("knows whoever is in the crew and a volunteer, too, as one person", async () => {
  const { world, get, post } = signIn();
  const [shift, later] = shifts(world).all(({ eventId }) => eventId === "101");
  // Both shifts now run at the same hours, so a place on one has to clash with the other.
  Object.assign(later!, { starts_at: shift!.starts_at, ends_at: shift!.ends_at });
  const { email } = volunteers(world).find("2")!;
  // The crew row takes over the volunteer's email. That alone does not make two records one
  // person, as the next test shows with a shared address.
  const { data: runner } = await post("event/101/crew", { name: "K. Boateng", role: "Runner", email });
  const candidates = async ({ id }: { id: string }) => (await get(`event/101/shifts/${id}/candidates`)).data;
  const isRunner = (each: { person_kind: string; person_id: number }) =>
    each.person_kind === "crew" && each.person_id === Number(runner.id);
  expect((await candidates(shift!)).find(isRunner).clashes).toEqual([]);
  await post(`event/101/shifts/${shift!.id}/places`, { people: [{ person_kind: "volunteer", person_id: 2 }] });
  // The place was given to the volunteer record, yet the crew record is no longer suggested for
  // this shift, as the person is already on it.
  expect((await candidates(shift!)).find(isRunner)).toBeUndefined();
  // For the other shift they are still listed, but with a warning, since they would have to be in
  // two places at once.
  expect((await candidates(later!)).find(isRunner).clashes).toMatchObject([{ kind: "overlap" }]);
});

it("knows people who share an email as several, also where one is in the crew and one a volunteer", async () => {
  const { world, get, post } = signIn();
  const [shift] = shifts(world).all(({ eventId }) => eventId === "101");
  const join = async (name: string) => (await post("event/101/crew", { name, email: "kerr@home.example" })).data.id;
  const [ana, tom] = [await join("Ana Kerr"), await join("Tom Kerr")];
  const vera = { full_name: "Vera Kerr", email: "kerr@home.example", status: "confirmed" };
  const { id: volunteer } = (await post("event/101/volunteers", vera)).data;
  await post(`event/101/shifts/${shift!.id}/places`, { people: [{ person_kind: "crew", person_id: ana }] });
  const { data: candidates } = await get(`event/101/shifts/${shift!.id}/candidates`);
  const ofCrew = candidates.filter((each: { person_kind: string }) => each.person_kind === "crew");
  // The second crew member stays free although somebody with the same address has just been put on
  // this very shift.
  expect(ofCrew).toContainEqual(expect.objectContaining({ person_id: tom, clashes: [] }));
  expect(ofCrew).not.toContainEqual(expect.objectContaining({ person_id: ana }));
  // The volunteer with that address is listed as well: neither the email nor the surname may merge
  // them with the crew member on the shift.
  expect(candidates).toContainEqual(expect.objectContaining({ person_kind: "volunteer", person_id: volunteer }));
});

it("knows the shift that somebody has at another of the brand's events at that time", async () => {
  const { world, get, post } = signIn();
  const [shift] = shifts(world).all(({ eventId }) => eventId === "101");
  const { starts_at, ends_at } = shift!;
  const join = async (event: number) =>
    (await post(`event/${event}/crew`, { name: "Tom Ward", email: "tom@van.example" })).data.id;
  // Joining both events makes two crew rows, each with an id of its own; only the name and the
  // email connect them.
  const [here, there] = [await join(101), await join(102)];
  // The other event's shift copies the hours of the first, so the two overlap from start to end.
  const { data: other } = await post("event/102/shifts", { starts_at, ends_at, headcount_needed: 1 });
  await post(`event/102/shifts/${other.id}/places`, { people: [{ person_kind: "crew", person_id: there }] });
  const clashes = async () =>
    (await get(`event/101/shifts/${shift!.id}/candidates`)).data.find(
      (each: { person_kind: string; person_id: number }) => each.person_kind === "crew" && each.person_id === here,
    ).clashes;
  expect(await clashes()).toMatchObject([{ kind: "overlap" }]);
  // A shift at a cancelled event keeps nobody busy, so the warning has to go without the place
  // being touched.
  world.events.find("102")!.flagCancelled = true;
  expect(await clashes()).toEqual([]);
});

it("lets somebody take the place of whoever didn't come, while the shift runs", () => {
  const { world } = signIn();
  const [offer] = shiftOffers(world).all(({ status }) => status === "offered");
  const now = clockOf(world, offer!.eventId);
  const shift = shifts(world).find(offer!.shift_id)!;
  // The shift begins at this moment and has five minutes left. The age limit is lifted and the
  // headcount raised to 99, so that nothing but its having started could stand in the way.
  Object.assign(shift, {
    starts_at: now,
    ends_at: shiftClock(now, { minutes: 5 }),
    min_age: null,
    headcount_needed: 99,
  });
  expect(acceptOffer(world, offer!)).toMatchObject({ status: "confirmed" });
});

it("gives a shift to nobody whose licence was rejected after it was offered to them", () => {
  const { world } = signIn();
  const offer = shiftOffers(world).find("1")!;
  const [needed] = staffRequirements(world).all(({ eventId }) => eventId === "101");
  // With this scope the requirement applies to whoever holds the offer, whatever their team.
  needed!.scope = "everyone";
  const requirement_id = Number(needed!.id);
  const given = { ...staffDocumentFields, eventId: "101", person_ref: nameRef(offer), requirement_id };
  const licence = enter(world, "staff_document", staffDocuments, { ...given, status: "rejected" });
  // The refusal has to leave the offer open, as the same one is accepted two lines on.
  expect(() => acceptOffer(world, offer)).toThrow("lack a document");
  // A document that was merely received is enough to take the shift; it need not be accepted yet.
  licence.status = "received";
  expect(acceptOffer(world, offer)).toMatchObject({ status: "confirmed" });
});

it("offers a shift no more while it is called off, and leaves it out of the emailed rota", async () => {
  const { world, get, post } = signIn();
  const [offer] = shiftOffers(world).all(({ status }) => status === "offered");
  // The role is one that can be searched for in the exported text, and a headcount of 40 leaves
  // places open for the rota to mention.
  Object.assign(shifts(world).find(offer!.shift_id)!, { role: "Lamp lighter", headcount_needed: 40 });
  // Starts a new export with each call, since the file of an earlier run would not show what has
  // changed since.
  const rota = async () => {
    const { data } = await post("event/101/scheduled-exports/runs", { kind: "rota", include_contacts: true });
    return (await get(`event/101/scheduled-exports/runs/${data.id}/file`)).body;
  };
  expect(await rota()).toMatch(/Lamp lighter,[^,]+,.*\d+ open/);
  await post(`event/101/shifts/${offer!.shift_id}/cancel`);
  // The status follows the state of the shift: it turns to "withdrawn" while the shift is called
  // off and is back at "offered" once that is restored, with no one touching the offer.
  expect(statusOfOffer(world, offer!)).toBe("withdrawn");
  expect(() => acceptOffer(world, offer!)).toThrow("no longer offered");
  expect(await rota()).not.toContain("Lamp lighter");
  await post(`event/101/shifts/${offer!.shift_id}/restore`);
  expect(statusOfOffer(world, offer!)).toBe("offered");

  acceptOffer(world, offer!);
  const taken = async () => (await get("links/my-shifts/demo")).data.offers;
  expect(await taken()).toMatchObject([{ status: "accepted" }]);
  await post(`event/101/shifts/${offer!.shift_id}/cancel`);
  // An offer that was already accepted disappears from the person's page, too, while the shift is
  // off.
  expect(await taken()).toEqual([]);
});

it("tells the team at once of somebody who can't make their shift", async () => {
  const { world, get, post } = signIn();
  const [place] = (await get("links/my-shifts/demo")).data.places;
  await post(`links/my-shifts/demo/places/${place.assignment_id}/answer`, { answer: "no" });
  // Nothing is posted after the answer, so the message has to go out within that same request.
  expect(lastMessageTo(world, USERS.owner.email)?.subject).toBe("Kwame Boateng can't make their shift");
});

it("asks somebody again who said no and was put back on the shift, and offers it to nobody else", async () => {
  const { world, patch } = signIn();
  const [place] = shiftPlaces(world).all((each) => each.eventId === "101" && isHeld(each));
  const shift = shifts(world).find(place!.shift_id)!;
  // The shift needs exactly as many people as it holds now. Putting this person back after their
  // no therefore fills it again, which is what closes the offer below.
  shift.headcount_needed = shiftPlaces(world).with("shift_id", place!.shift_id).filter(isHeld).length;
  const offer = shiftOffers(world).find("1")!;
  // The offer is moved to this shift, so that there is somebody else who could have taken the free
  // place.
  offer.shift_id = place!.shift_id;
  answerStillComing(
    world,
    Object.assign(place!, { still_coming: { asked_at: "2027-01-01 10:00:00", answer: null } }),
    "no",
  );
  await patch(`event/101/shifts/places/${place!.id}`, { status: "invited" });
  // Both the time of asking and the answer are cleared; otherwise the old no would still stand
  // against the new invitation.
  expect(place).toMatchObject({ status: "invited", still_coming: { asked_at: null, answer: null } });
  expect(offer.status).toBe("filled");
});

it("asks those who had agreed to a shift again once it is on after all, or mostly at other hours", async () => {
  const { world, post, patch } = signIn();
  const [place] = shiftPlaces(world).all(({ eventId, status }) => eventId === "101" && status === "confirmed");
  await post(`event/101/shifts/${place!.shift_id}/cancel`);
  // Calling the shift off leaves the agreement as it is; it is the restoring that asks again.
  expect(place!.status).toBe("confirmed");
  await post(`event/101/shifts/${place!.shift_id}/restore`);
  expect(place!.status).toBe("invited");

  const { starts_at, ends_at } = Object.assign(shifts(world).find(place!.shift_id)!, {
    starts_at: "2027-01-07 08:00:00",
    ends_at: "2027-01-07 12:00:00",
  });
  // The hours default to 08:00 to 12:00 as set above, and each call overrides only what it names.
  const moveTo = (times: object) => patch(`event/101/shifts/${place!.shift_id}`, { starts_at, ends_at, ...times });
  // The restore has turned the place into an invitation, so the agreement is put back before the
  // hours are tried.
  place!.status = "confirmed";
  // From 08:00 to 12:00 the shift grows to 13:00: four of its five hours are those agreed to, so
  // the agreement holds.
  await moveTo({ ends_at: "2027-01-07 13:00:00" });
  expect(place!.status).toBe("confirmed");
  // From 08:00 to 13:00 it moves to 12:00 to 16:00: only one of the four hours was agreed to, so
  // the person is asked again.
  await moveTo({ starts_at: "2027-01-07 12:00:00", ends_at: "2027-01-07 16:00:00" });
  expect(place!.status).toBe("invited");
});

it("leaves whoever was put elsewhere while their shift was called off where they are once it is on again", async () => {
  const { world, post } = signIn();
  const [place] = shiftPlaces(world).all(({ eventId, status }) => eventId === "101" && status === "confirmed");
  const { starts_at, ends_at } = shifts(world).find(place!.shift_id)!;
  const [other] = shifts(world).all(({ id, eventId }) => eventId === "101" && Number(id) !== place!.shift_id);
  await post(`event/101/shifts/${place!.shift_id}/cancel`);
  // The place serves as the person here, as it carries person_kind and person_id. The other shift
  // gets the hours of the cancelled one, so they could not work both.
  const elsewhere = putOnShift(world, Object.assign(other!, { starts_at, ends_at }), place!);
  await post(`event/101/shifts/${place!.shift_id}/restore`);
  // The old place gives way to the newer one when its shift is back on, rather than leaving the
  // person on two shifts at the same time.
  expect([place!.status, elsewhere.status]).toEqual(["removed", "invited"]);
});

it("names the day, the venue and the notes of somebody's shifts in their email, and what is cancelled", async () => {
  const { world, get, post } = signIn();
  const [place] = shiftPlaces(world).all((each) => each.eventId === "101" && isHeld(each));
  const shift = shifts(world).find(place!.shift_id)!;
  // The shift runs past midnight, so the email has to name the second day next to the end.
  Object.assign(shift, { starts_at: "2027-07-03 18:00:00", ends_at: "2027-07-04 02:00:00", notes: "Bring a torch" });
  const { data } = await get("event/101/shifts/summaries?day=2027-07-03");
  expect(data.example.subject).toMatch(/^Your shifts on Saturday 3 July at /);
  expect(data.example.body).toMatch(
    /\n\nSaturday 3 July, Lantern Hall\n18:00 to 02:00 on Sunday 4 July: .+\nBring a torch$/,
  );
  // A cancelled shift is not dropped from the email: it stays under its day and venue, with a word
  // in front of its hours.
  await post(`event/101/shifts/${shift.id}/cancel`);
  const { data: then } = await get("event/101/shifts/summaries?day=2027-07-03");
  expect(then.example.body).toMatch(/\n\nSaturday 3 July, Lantern Hall\nCancelled: 18:00 to 02:00 on Sunday 4 July, /);
});

it("tells people the stage that their shift is on by now", async () => {
  const { world, get, patch } = signIn();
  const [shift] = shifts(world).all(({ zone }) => zone === "Main doors");
  // With the zone gone, the stage is all that says where the shift is, and its name has to appear
  // where the zone stood.
  await patch(`event/101/shifts/${shift!.id}`, { zone: null, stage_id: 2 });
  const { data: email } = await get(`event/101/shifts/summaries?day=${shift!.starts_at.slice(0, 10)}`);
  expect(email.example.body).toContain("Ticket scanner, Quay Room");
  const { data: page } = await get("links/my-shifts/demo");
  expect(page.places[0]).toMatchObject({ role: "Ticket scanner", zone: "Quay Room" });
});

it("tells whoever is taken off a shift that they know of, and nobody who was put on it by mistake", async () => {
  const { world, get, post, patch } = signIn();
  const day = "2027-07-03";
  const times = { starts_at: `${day} 18:00:00`, ends_at: `${day} 22:00:00` };
  const { data: shift } = await post("event/101/shifts", { ...times, department: "Bar", headcount_needed: 2 });
  // Asks for the summary anew each time, as what is left to tell depends on what was sent before.
  const told = async () => (await get(`event/101/shifts/summaries?day=${day}`)).data;
  await post(`event/101/shifts/${shift.id}/places`, { people: [{ person_kind: "crew", person_id: 1 }] });
  const [place] = shiftPlaces(world).with("shift_id", shift.id);
  const setStatus = (status: string) => patch(`event/101/shifts/places/${place!.id}`, { status });
  await setStatus("removed");
  // They were put on and taken off before any email went out, so there is nothing to tell them.
  expect(await told()).toMatchObject({ with_email: 0 });
  await setStatus("invited");
  // From here on they know of the shift, so that taking it away is news to them.
  await post("event/101/shifts/summaries", { day });
  await setStatus("removed");
  // By mistake.
  await post(`event/101/shifts/${shift.id}/places`, { people: [{ person_kind: "crew", person_id: 1 }] });
  await setStatus("removed");
  // The second time on and off went by without an email. It must not hide that the shift they were
  // told of is gone.
  expect((await told()).example.body).toMatch(/\nNo longer yours: 18:00 to 22:00, Bar$/);
  await post("event/101/shifts/summaries", { day });
  // Once the removal has been sent, it is not announced a second time.
  expect(await told()).toMatchObject({ with_email: 0 });
});

it("tells whoever counts on a shift once it is deleted", async () => {
  const { world, get, post, delete: remove } = signIn();
  const [place] = shiftPlaces(world).all(({ eventId, status }) => eventId === "101" && status === "confirmed");
  const { id, starts_at } = shifts(world).find(place!.shift_id)!;
  const day = starts_at.slice(0, 10);
  const told = async () => (await get(`event/101/shifts/summaries?day=${day}`)).data.with_email;
  const before = await told();
  await remove(`event/101/shifts/${id}`);
  // The shift is gone, but those on it still count among the people to write to, since they have
  // yet to hear of it.
  expect(await told()).toBe(before);
  await post("event/101/shifts/summaries", { day });
  expect(await told()).toBeLessThan(before);
});

it("counts the hours that go by, also in the nights when the clocks change", async () => {
  const { world, get } = signIn();
  const [place] = shiftPlaces(world).all((each) => each.eventId === "101" && isHeld(each));
  // By the clock both nights last eight hours. In March an hour is skipped, which leaves 7 or 420
  // minutes; in October one is repeated, which makes 9 or 540.
  for (const [evening, morning, hours] of [
    ["2027-03-27", "2027-03-28", 7],
    ["2027-10-30", "2027-10-31", 9],
  ] as const) {
    const [starts_at, ends_at] = [`${evening} 22:00:00`, `${morning} 06:00:00`];
    Object.assign(shifts(world).find(place!.shift_id)!, { starts_at, ends_at });
    // Checked in and out exactly at the planned times, so worked and scheduled minutes have to
    // agree.
    Object.assign(place!, { status: "checked_out", checked_in_at: starts_at, checked_out_at: ends_at });
    const { data } = await get(`event/101/hours/lines/${place!.id}`);
    expect(data).toMatchObject({ total_minutes: hours * 60, scheduled_minutes: hours * 60 });
  }
});

it("takes the plan of its days along when an event moves, and asks anew whoever had agreed to the old day", async () => {
  const { world, patch, get } = signIn();
  // Some of these lists name their start starts_at and others start_at, so either is read. Sorting
  // makes the comparison independent of the order of rows.
  const clockOn = (rows: { starts_at?: string; start_at?: string }[]) =>
    rows.map(({ starts_at, start_at = starts_at }) => start_at!).toSorted();
  const planned = async () => {
    const paths = ["programming-items", "sessions", "shifts", "dressing-room-bookings"];
    return (await Promise.all(paths.map((path) => get(`event/101/${path}`)))).map(({ data }) => clockOn(data));
  };
  const before = await planned();
  const { startDate, endDate } = world.events.find("101")!;
  const start = shiftClock(startDate!, { days: 7 });
  // The end moves by 90 minutes more than the start. The plan must still move by exactly seven
  // days, as the start did.
  const end = shiftClock(endDate!, { days: 7, minutes: 90 });
  const [shift] = shifts(world).all(({ eventId }) => eventId === "101");
  // Twenty days before the event this shift lies outside its days, so it has to stay where it is
  // when they move.
  const builtAt = { starts_at: shiftClock(startDate!, { days: -20 }), ends_at: shiftClock(endDate!, { days: -20 }) };
  const built = shifts(world).create({ ...shift!, ...builtAt });
  expect((await patch("events/101", { startDate: start, endDate: end })).status).toBe(200);
  expect(shifts(world).find(built.id)).toMatchObject(builtAt);
  // Removed again before the comparison, since the plan read at first did not include it.
  shifts(world).remove(built.id);
  expect(await planned()).toEqual(before.map((times) => times.map((time) => shiftClock(time, { days: 7 }))));
  const places = shiftPlaces(world).all((place) => place.eventId === "101" && isHeld(place));
  // Whoever is still on a shift is back at "invited", including those who had agreed to the old
  // day.
  expect(places.every(({ status }) => status === "invited")).toBe(true);
});

it("takes the whole evening along when an event is called off with its doors already open", async () => {
  const { world, patch } = signIn();
  const event = world.events.find("101")!;
  const { startDate, endDate } = event;
  // Counts the shifts that start on the calendar day of the given time.
  const onDay = (day: string) =>
    shifts(world).all(({ eventId, starts_at }) => eventId === "101" && starts_at.startsWith(day.slice(0, 10))).length;
  const planned = onDay(startDate!);
  // Moves the clock forward to one minute before the start, by the difference between that moment
  // and now. Shifts of that evening may have begun by then, and they have to move along all the
  // same.
  world.clock.advance(startOf(event) - MINUTE - +world.now());
  const [start, end] = [startDate, endDate].map((time) => shiftClock(time!, { days: 7 }));
  expect((await patch("events/101", { startDate: start, endDate: end })).status).toBe(200);
  // None may stay behind on the old day, and the new one has to have as many as were planned.
  expect([onDay(startDate!), onDay(start!)]).toEqual([0, planned]);
});

it("leaves the plan of a night where it is when that begins at midnight instead of eleven", async () => {
  const { world, patch } = signIn();
  const day = world.events.find("101")!.startDate!.slice(0, 10);
  const next = shiftClock(day, { days: 1 });
  const planned = () =>
    shifts(world)
      .all(({ eventId }) => eventId === "101")
      .map(({ starts_at }) => starts_at);
  await patch("events/101", { startDate: `${day} 23:00:00`, endDate: `${next} 05:00:00` });
  // Read only after the first change, which may move the plan itself; the second is the one under
  // test.
  const before = planned();
  // The start goes from 23:00 to 00:00, a single hour, yet its date is a day later. Going by the
  // dates alone would push the whole plan on by a day.
  expect((await patch("events/101", { startDate: `${next} 00:00:00`, endDate: `${next} 06:00:00` })).status).toBe(200);
  expect(planned()).toEqual(before);
});

it("shows nobody a shift that was for a cancelled event, or for the old day of one that has no new day yet", async () => {
  const { world, get } = signIn();
  const event = world.events.find("101")!;
  const shown = async () => {
    const { places, offers } = (await get("links/my-shifts/demo")).data;
    return [places.length, offers.filter(({ status }: { status: string }) => status === "offered").length];
  };
  // One place and one offer show beforehand, so the zeros below come from the flags.
  expect(await shown()).toEqual([1, 1]);
  // Each flag is set, checked and cleared again before the next, so that a postponed event and a
  // cancelled one are tried separately.
  for (const [before, after] of [
    [{ flagPostponed: true }, { flagPostponed: false }],
    [{ flagCancelled: true }, { flagCancelled: false }],
  ]) {
    Object.assign(event, before);
    expect(await shown()).toEqual([0, 0]);
    const planned = shifts(world).all(({ eventId }) => eventId === "101");
    expect(planned.filter((shift) => !isOff(world, shift))).toEqual([]);
    const { data: email } = await get(`event/101/shifts/summaries?day=${event.startDate!.slice(0, 10)}`);
    expect(email.example.body).toContain("\nCancelled: ");
    Object.assign(event, after);
  }
});

it("suggests a crew for an event's own days only: one that ends at midnight has none on the next", async () => {
  const { world, get } = signIn();
  const event = world.events.find("101")!;
  const [first, last, after] = [0, 1, 2].map((days) => shiftClock(event.startDate!.slice(0, 10), { days }));
  // Midnight at the start of the third day is the end of the second, so the third gets no hours.
  event.endDate = `${after} 00:00:00`;
  const hoursOn = async (day: string) => (await get(`event/101/shifts/forecast?day=${day}`)).data.hours.length;
  expect(await hoursOn(first!)).toBeGreaterThan(0);
  expect(await hoursOn(last!)).toBeGreaterThan(0);
  expect(await hoursOn(after!)).toBe(0);
});

it("tells whoever counts on a shift that moves to another day that the old one is off", async () => {
  const { get, post, patch } = signIn();
  const [old, between, day] = ["2027-07-07", "2027-07-08", "2027-07-09"];
  const on = (date: string) => ({ starts_at: `${date} 08:00:00`, ends_at: `${date} 16:00:00` });
  const { data: shift } = await post("event/101/shifts", { ...on(old!), department: "Bar", headcount_needed: 2 });
  const moveTo = (date: string) => patch(`event/101/shifts/${shift.id}`, on(date));
  // Always reads the last line of the summary for 9 July, the day on which the shift ends up.
  const told = async () => (await get(`event/101/shifts/summaries?day=${day}`)).data.example.body.split("\n").at(-1);
  await post(`event/101/shifts/${shift.id}/places`, { people: [{ person_kind: "crew", person_id: 1 }] });
  await moveTo(day!);
  // No email had gone out about 7 July, so the move from there is not mentioned.
  expect(await told()).toBe("08:00 to 16:00: Bar");

  await moveTo(old!);
  await post("event/101/shifts/summaries", { day: old });
  // The shift reaches 9 July by way of the 8th, with no email sent in between.
  await moveTo(between!);
  await moveTo(day!);
  // The line names the day that people were last told of, the 7th, and not the 8th, of which they
  // never heard.
  expect(await told()).toBe("08:00 to 16:00 (no longer on Wednesday 7 July): Bar");
  await post("event/101/shifts/summaries", { day });
  // Once the new day has been sent, it is the one they know, and the old day drops out of the
  // line.
  expect(await told()).toBe("08:00 to 16:00: Bar");
});
