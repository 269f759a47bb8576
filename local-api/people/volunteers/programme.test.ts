/*
 * Drives volunteering through the API as an owner, a producer, an applicant or the holder of a
 * page link, then checks the answers, the world's tables and the last messages sent. The tests
 * lean on seeded rows by id: event 101, volunteer 2 and the link whose token is "demo". Where a
 * step can't be reached simply through the API, a test changes the world's rows directly, so a
 * change to the seed can break the numbers expected here.
 */
import { expect, test } from "vitest";
import { staffDocumentFields, staffDocuments } from "../../artists/requests/staff-documents.ts";
import { forms } from "../../events/forms/records.ts";
import { lastMessageTo } from "../../outside/messages.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { enter } from "../../workspace/collection.ts";
import { shiftOffers } from "../offers.ts";
import { passes } from "../passes.ts";
import { nameRef } from "../person-ref.ts";
import { changePlace, moveToShift, putOnShift } from "../rota/staffing.ts";
import { isHeld, placesOf } from "../shift-places.ts";
import { shifts, type ShiftRow } from "../shifts.ts";
import { volunteers } from "../volunteers.ts";
import { applicationOf, shiftRequests } from "./records.ts";

test("a producer's decision waits for an owner, who reads whom it is about, and spares whoever was decided on meanwhile", async () => {
  const { world, as, get, post } = signIn();
  const [first, second] = volunteers(world).all(({ eventId, status }) => eventId === "101" && status === "applied");
  // The versions as the producer saw them; both are raised further down, before the owner
  // approves.
  const asked = [first!, second!].map(({ id, version }) => ({ id: Number(id), version }));
  const letter = { notify: true, subject: "No place left", message: "Sorry, {first_name}" };
  const body = { decision: "decline", volunteers: asked, ...letter };
  expect((await as(USERS.producer).post("event/101/volunteering/decisions", body)).data.waiting_approval).toBe(true);

  const proposals: { id: number; action: string; summary: string }[] = (await get("event/101/today/proposals")).data;
  // Picked by its action, as the list may hold other proposals.
  const { id, summary } = proposals.find(({ action }) => action === "decide_volunteers")!;
  // {first_name} stays as typed, because one text stands for the letters to both.
  expect(summary).toBe(
    `${first!.full_name}, ${second!.full_name}. Each of them gets an email.\n\nNo place left\n\nSorry, {first_name}`,
  );

  // Both versions move on, but in different ways: a new phone number leaves the first still
  // applied, and so still declined, while the second has been decided on. What spares somebody is
  // their changed status, not a changed version.
  Object.assign(first!, { phone: "+44 7700 900999", version: first!.version + 1 });
  Object.assign(second!, { status: "confirmed", version: second!.version + 1 });
  // The const assertion makes this a tuple of fixed length, which can be spread into post's
  // parameters.
  const approval = [`event/101/today/proposals/${id}/approve`, { expected_version: 1 }] as const;
  // The producer who asked can't approve it; the same call by the owner goes through.
  expect(await as(USERS.producer).post(...approval)).toMatchObject({ status: 403 });
  await post(...approval);
  expect([first!.status, second!.status]).toEqual(["declined", "confirmed"]);
  expect(lastMessageTo(world, first!.email!)?.subject).toBe("No place left");
  // The spared volunteer must get no letter either, not only keep their status.
  expect(lastMessageTo(world, second!.email!)?.subject).not.toBe("No place left");
});

test("a couple with one email address applies as two, and each of them once", async () => {
  const { world } = signIn();
  const answers = { lift: "Yes" };
  // Signs in anew on the same world each time, so every application meets the ones before it.
  const apply = async (full_name: string, email = "fox@home.example") =>
    (
      await signIn(undefined, world).post("links/volunteer-application/demo", {
        full_name,
        email,
        answers,
        consent: true,
      })
    ).status;
  // The calls are awaited from left to right, so the third finds the first: the same initial, and
  // an address that differs only in a capital.
  expect([await apply("Ada Fox"), await apply("Bo Fox"), await apply("A. Fox", "Fox@home.example")]).toEqual([
    201, 201, 409,
  ]);
  expect(volunteers(world).all(({ email }) => email === "fox@home.example")).toHaveLength(2);
});

test("an owner reads what an accepted volunteer loses before they approve a producer's decline", async () => {
  const { as, get } = signIn();
  // Volunteer 2 is already accepted, which is what brings the warning about shifts, pass and page
  // into the summary. With notify false it ends by asking the owner to tell them.
  const body = { decision: "decline", volunteers: [{ id: 2, version: 1 }], notify: false };
  await as(USERS.producer).post("event/101/volunteering/decisions", body);
  expect((await get("event/101/today/proposals")).data).toContainEqual(
    expect.objectContaining({
      summary:
        "Kwame Boateng. 1 accepted volunteer loses their shifts, their pass and their own page. Nobody is told. Let them know, so that nobody comes for nothing.",
    }),
  );
});

test("whoever is declined after all has no shifts, offers, pass or page any more", async () => {
  const { world, get, post } = signIn();
  const { version } = volunteers(world).find("2")!;
  // Shows that there is a shift to lose, without which the empty list below would prove nothing.
  expect((await get("links/volunteer/demo")).data.shifts).toHaveLength(1);
  // Sent by the owner, so it takes effect at once, where a producer's would wait. It also raises
  // the row's version, which is why the later accept reads the version afresh.
  await post("event/101/volunteering/decisions", { decision: "decline", volunteers: [{ id: 2, version }] });
  const person = { person_kind: "volunteer", person_id: 2 } as const;
  expect(placesOf(world, person).filter(isHeld)).toEqual([]);
  expect(shiftOffers(world).find("1")!.status).toBe("withdrawn");
  expect(passes(world).all(({ person_name }) => person_name === "Kwame Boateng")).toMatchObject([
    { status: "revoked" },
  ]);
  // The link is refused from now on, and the answer says why.
  expect(JSON.stringify(await get("links/volunteer/demo"))).toContain("revoked");

  // Accepted again, they can have a new pass.
  await post("event/101/volunteering/decisions", {
    decision: "accept",
    volunteers: [{ id: 2, version: volunteers(world).find("2")!.version }],
  });
  // This list is of people who can be given a pass; the revoked one doesn't keep them off it.
  expect((await get("event/101/passes/people")).data).toContainEqual(expect.objectContaining({ key: "volunteer/2" }));
});

test("a wish to leave a shift ends with the place on it, and one that is granted is told so", async () => {
  const { world, get, post, delete: remove } = signIn();
  const pending = async () => (await get("event/101/volunteering/requests")).data;
  expect(await pending()).toHaveLength(2);
  // Volunteer 1 has one of the two pending requests, and removing them has to take it along
  // without anybody deciding on it.
  await remove("event/101/volunteers/1");
  const [left, ...others] = await pending();
  expect([left.volunteer_name, others]).toEqual(["Sofia Reyes", []]);
  // Approving is a decision on the request that is left, and the volunteer hears of it by message.
  const { data } = await post(`event/101/volunteering/requests/${left.id}/decision`, { decision: "approve" });
  expect(data.status).toBe("approved");
  expect(lastMessageTo(world, "sofia-reyes@volunteers.example")?.text).toContain("was approved");
});

test("volunteers neither pick nor swap for a shift whose licence they lack, nor swap for one at which they are busy", async () => {
  const { world, get, post } = signIn();
  const kwame = { person_kind: "volunteer", person_id: 2 } as const;
  const [buildDay, stewards, cloakroom] = ["1", "4", "5"].map((id) => shifts(world).find(id)!);
  // Puts the volunteer's seeded place on shift 1, the one they then ask to swap for shift 4.
  const place = moveToShift(world, placesOf(world, kwame)[0]!, buildDay!, buildDay!);
  const { open_shifts } = (await get("links/volunteer/demo")).data;
  // The shift stays on the list with its reason rather than being hidden, and picking it anyway is
  // refused with the same code.
  expect(open_shifts).toContainEqual(expect.objectContaining({ id: 4, reason: "missing_documents" }));
  expect(await post("links/volunteer/demo/shifts/4/pick")).toMatchObject({ body: { code: "missing_documents" } });

  // The request is taken although the licence is lacking, because only the approval checks that.
  await post(`links/volunteer/demo/places/${place.id}/requests`, { kind: "swap", swap_shift_id: 4, note: "" });
  const request = shiftRequests(world).all(({ volunteer_id }) => volunteer_id === 2)[0]!;
  const approve = () => post(`event/101/volunteering/requests/${request.id}/decision`, { decision: "approve" });
  // A refused approval leaves the request pending, so the same one can be tried again after each
  // obstacle is cleared.
  expect(await approve()).toMatchObject({ body: { code: "missing_documents" } });
  // Meets the requirement that blocked shift 4, so that the next attempt gets past the documents
  // and reaches the clash.
  const licence = { ...staffDocumentFields, eventId: "101", person_ref: nameRef(kwame), requirement_id: 1 };
  enter(world, "staff_document", staffDocuments, licence);
  // A second held place, on a shift at the same time as shift 4, makes the swap an overlap until
  // it is removed.
  const other = putOnShift(world, cloakroom!, kwame);
  expect(await approve()).toMatchObject({ body: { code: "overlap" } });
  changePlace(world, other, { status: "removed" });
  expect((await approve()).data.status).toBe("approved");
  // After the swap only shift 4 is held: the place on shift 1 was given up, not kept beside the
  // new one.
  expect(placesOf(world, kwame).filter(isHeld)).toMatchObject([{ shift_id: Number(stewards!.id) }]);
});

test("whoever may be too young for a shift doesn't pick it", async () => {
  const { world, get, post } = signIn();
  const shift = shifts(world).find("1")!;
  const offered = async () => (await get("links/volunteer/demo")).data.open_shifts.map(({ id }: ShiftRow) => id);
  const pick = () => post(`links/volunteer/demo/shifts/${shift.id}/pick`);
  // Set on the row itself. Without a guardian on record the volunteer counts as 18, so 21 hides
  // the shift and 18, two lines on, shows it.
  shift.min_age = 21;
  expect(await offered()).not.toContain(1);
  shift.min_age = 18;
  expect(await offered()).toContain(1);
  // A guardian on the application marks them as under 18. They then count as 0, and the same
  // min_age of 18 shuts them out.
  applicationOf(world, "2").guardian = { name: "Claire Martin", phone: "", consent_at: null };
  expect(await offered()).not.toContain(1);
  // Refused by the handler as well, so leaving the shift off the list isn't the only guard.
  expect(await pick()).toMatchObject({ status: 409 });
});

test("whoever's address was wrong is sent their page at the right one, and the first link opens it no longer", async () => {
  const { world, get, post, patch } = signIn();
  const wrong = { full_name: "Peter Hall", email: "peter.hal@mail.example", status: "confirmed" };
  const { data: peter } = await post("event/101/volunteers", wrong);
  const send = () => post("event/101/volunteering/links", { volunteer_ids: [peter.id] });
  await send();
  // The path of the first link, kept so that it can be tried after the address changes.
  const { path } = lastMessageTo(world, wrong.email)!.link!;
  await patch(`event/101/volunteers/${peter.id}`, { email: "peter.hall@mail.example" });
  // Changing the address alone ends the old link, before a new one is sent.
  expect(await get(`links${path}`)).toMatchObject({ status: 410 });
  expect((await send()).data.sent).toBe(1);
  // The right address gets a new path, not the old one opened again.
  expect(lastMessageTo(world, "peter.hall@mail.example")?.link?.path).not.toBe(path);
});

test("whose details were removed is named neither in a form's answers, nor on loans, messages and typed-in passes", async () => {
  const { world, get, post } = signIn();
  world.brands.find(world.events.find("101")!.ownerId)!.flagEnableEventManagement = true;
  const [{ id: answer, email }] = (await get("event/101/form/1/submissions")).data;
  await post(`event/101/form/1/submissions/${answer}/route`);
  // Finds the volunteer by the address in the form's answer, so the same person is in both places.
  const { id, full_name } = volunteers(world).all((row) => row.email === email)[0]!;

  const { data: item } = await post("event/101/kit", { name: "Extension reel", quantity: 3 });
  await post("event/101/kit/check-out", {
    item_id: item.id,
    quantity: 1,
    holder: { kind: "volunteer", id: Number(id) },
  });
  // Reaches the person in two ways, as an applicant and through the form, so that the sent message
  // holds their name from either source.
  const audience = {
    groups: [
      { source: "volunteers", statuses: ["applied"] },
      { source: "forms", form_id: 1 },
    ],
  };
  const message = { audience, channels: ["email"], subject: "Hello", body: "Hello" };
  // Sending needs the mark that the preview gave for this audience.
  const { audience_mark } = (await post("event/101/messages/preview", message)).data;
  const { data: sent } = await post("event/101/messages", { ...message, audience_mark });
  await post("event/101/passes", { person_name: full_name, email });
  // The name is put in the file's name too, a place that is easily forgotten when details are
  // removed.
  const check = { person_ref: `volunteer:${id}`, kind: "background_check", filename: `${full_name}.pdf` };
  const document = enter(world, "staff_document", staffDocuments, { ...staffDocumentFields, ...check, eventId: "101" });

  const paths = [
    "form/1/submissions",
    "kit/loans",
    `kit/${item.id}/history`,
    `messages/${sent.id}`,
    "passes",
    "volunteers",
    `intelligence/versions/staff_document/${document.id}`,
  ];
  const read = async () => {
    const answers = await Promise.all(paths.map((path) => get(`event/101/${path}`)));
    // Searches the whole answer as text, so the name counts wherever it turns up, in a field, a
    // note or a file's name.
    return answers.map(({ body }) => JSON.stringify(body).includes(full_name));
  };
  // Each path must show the name beforehand; otherwise its absence afterwards would prove nothing.
  expect(await read()).toEqual(paths.map(() => true));
  // The form now sends its answers to the crew, so the earlier answer has to be found without
  // going by where the form points today.
  forms(world).change("1", { routing: { destination: "crew", details: {} } });
  await post(`event/101/volunteering/applications/${id}/remove-details`, { reason: "They asked" });
  expect(await read()).toEqual(paths.map(() => false));
  // The message still counts everyone it went to; only the name is gone.
  expect((await get(`event/101/messages/${sent.id}`)).data.recipient_count).toBe(sent.recipient_count);
});
