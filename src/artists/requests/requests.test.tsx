/*
 * Follows file requests to outside teams, and the documents of people on shifts, from the first
 * ask to the final decision. Some tests go through the rendered licences screen, some through a
 * signed-in client alone, and several through both at once. Where both are used they share one
 * `World`, so what the client changes is what the screen has to cope with. Tests seed rows
 * straight into that world when the way they got there doesn't matter, and read its messages and
 * rows back to check what the server did.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { parse } from "@/kernel/api/record";
import { choose, chooseFile, fill, findDialog, openScreen, press } from "@/test/screen";
import {
  staffDocumentFields,
  staffDocuments,
  staffRequirements,
} from "../../../local-api/artists/requests/staff-documents.ts";
import { DAY } from "../../../local-api/clock.ts";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { volunteers } from "../../../local-api/people/volunteers.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World, type UserRow } from "../../../local-api/world.ts";
import { fileRequests } from "./file-requests";

const LICENCES = "/event/101/management/licences";

// "theirs" is none of the statuses that `SentTarget` lists, and the parse still has to succeed.
// The status then comes from the files: a length of 0 is falsy and gives "waiting", while one file
// gives "received".
test.each([
  [[], "waiting"],
  [[{ document_id: 1 }], "received"],
])("under a word of the server's own, a request with the files %o is %s", (files, status) => {
  // Only the fields that decide the status are given, so the test also relies on the parse getting
  // by without a name, a day or a history.
  const target = { id: 1, request_id: 1, status: "theirs", files };
  expect(parse(fileRequests.of, { id: 1, targets: [target] }).targets[0]).toMatchObject({ status });
});

test("an outside team sends its insurance, gets it back, and the next one is accepted", async () => {
  const world = new World();
  world.clock.stop();
  const { user } = await openScreen(`${LICENCES}?view=outside-teams`, { world });
  await press("Ask for a file");
  const form = await findDialog();
  await fill(
    { "What do you need?": "Public liability insurance", "Insurance cover of at least (GBP)": "5000000" },
    form,
  );
  await choose("Who is it from?", "Quayside Security", form);
  await press("Ask for the file", form);
  await user.click(await screen.findByText("Public liability insurance"));
  const drawer = await screen.findByRole("dialog", { name: "Public liability insurance" });
  within(drawer).getByText(/Cover of at least £5,000,000/);

  // The last message to the team's contact holds the link that lets them in without an account.
  // Its path serves both for reading their page and for posting files to it.
  const page = messagesOf(world)
    .all(({ to }) => to.startsWith("duncan@"))
    .at(-1)!.link!.path;
  const { get, post } = signIn(USERS.owner, world);
  // Plays the outside team. The page is read again on each call, and the file goes to the last
  // request in its "files" section, which is the one that was just made on the screen.
  async function send(name: string, expires: string) {
    const { data } = await get(`links${page}`);
    const { requests } = data.sections.find(({ key }: { key: string }) => key === "files").data;
    const body = new FormData();
    body.append("expires_on", expires);
    body.append("file", new File(["Public liability"], name));
    expect((await post(`links${page}/files/${requests.at(-1).id}`, body)).status).toBe(201);
  }
  // The date has long passed, yet the file is taken with a 201. It is the drawer that warns the
  // event's team, who then decide.
  await send("old.txt", "2020-01-01");
  await within(drawer).findByText(/Runs out before the event ends/);
  await press("Send back", drawer);
  const question = await findDialog();
  // This first press leaves the reason empty on purpose. The dialog has to stay open with its
  // message, because the same `question` is filled in and pressed again below.
  await press("Send back", question);
  await within(question).findByText("Give a reason.");
  await user.type(within(question).getByLabelText(/What should they change/), "It has run out");
  await press("Send back", question);
  await within(drawer).findByText("It has run out");
  await send("new.txt", "2028-01-01");
  await press("Accept", drawer);
  // The dialog is opened while new.txt is the latest file, and newer.txt arrives before it is
  // confirmed. It closes, but "Accept" is needed once more in the drawer: an acceptance counts for
  // the file that was looked at, which `seenIn` names in `document_id`.
  const tooLate = await findDialog();
  await send("newer.txt", "2028-02-01");
  await press("Accept", tooLate);
  await waitFor(() => expect(tooLate.isConnected).toBe(false));
  await press("Accept", drawer);
  await press("Accept", await findDialog());
  await within(drawer).findByText("Accepted");
  // The day belongs to newer.txt. Had the earlier dialog's acceptance counted, it would be 1
  // January, from new.txt.
  within(drawer).getByText("Expires on 1 Feb 2028");
  within(drawer).getByRole("button", { name: "Open newer.txt" });
  await press("Change", drawer);
  const change = await findDialog();
  await fill({ "Remind them this many days before": "5" }, change);
  // Another reminder day leaves the request itself as it was, so no notice appears. Only the new
  // title, filled in next, brings it up.
  expect(within(change).queryByText(/^What was accepted stays accepted/)).toBeNull();
  await fill({ "What do you need?": "Risk assessment" }, change);
  within(change).getByText(/^What was accepted stays accepted/);
});

test("whoever still owes a file is reminded before the day, and later with more time", async () => {
  const world = new World();
  const client = signIn(USERS.owner, world);
  // Gives a form like "2027-06-12 10:00:00": the first 19 characters leave out the milliseconds
  // and the Z, and a space replaces the T. The time is still UTC.
  const due = new Date(+world.now() + 10 * DAY).toISOString().slice(0, 19).replace("T", " ");
  const asked = { title: "Risk assessment", organisation_ids: [1, 2], due_at: due, remind_days: 3 };
  const { data } = await client.post("event/101/file-requests", asked);
  // Team 2 alone gets 15 days, while team 1 stays at 10. From here on the two have reminders of
  // their own, and only team 2 is told of a new deadline.
  const later = new Date(+world.now() + 15 * DAY).toISOString();
  await client.post(`event/101/file-requests/${data.id}/targets/2/more-time`, { due_at: later });
  const told = () => messagesOf(world).all(({ subject }) => subject === "New deadline: Risk assessment");
  expect(told()).toHaveLength(1);
  const reminders = () => messagesOf(world).all(({ subject }) => subject === "Reminder: Risk assessment");
  // With `remind_days` at 3, team 1 is due a reminder on day 7 (10 - 3) and team 2 on day 12 (15 -
  // 3). Day 6 therefore has none, day 7 has one and day 12 has two. The extra 1000 milliseconds
  // carry the clock just past the exact moment, and the last step keeps that lead.
  world.clock.advance(6 * DAY);
  expect(reminders()).toHaveLength(0);
  world.clock.advance(DAY + 1000);
  expect(reminders()).toHaveLength(1);
  world.clock.advance(5 * DAY);
  expect(reminders()).toHaveLength(2);
  // Both teams are named in the reminder by hand, but the count goes up by one only, from 2 to 3,
  // since an archived team isn't written to.
  await client.patch("event/101/organisations/2", { archived: true });
  await client.post(`event/101/file-requests/${data.id}/remind`, { target_ids: [1, 2] });
  expect(reminders()).toHaveLength(3);
  // The other team is archived by now.
  await client.patch(`event/101/file-requests/${data.id}`, { title: "Risk assessment", due_at: later });
  expect(told()).toHaveLength(2);
});

test("a steward's missing licence is added, and one that they sent is checked", async () => {
  const world = new World();
  const row = { ...staffDocumentFields, eventId: "101", version: 1, created_at: "", updated_at: "" };
  // Requirement 1 ties this document to the steward's licence, so this volunteer shows "To check"
  // while others with the same need show "Missing".
  staffDocuments(world).add({ ...row, id: "1", person_ref: "volunteer:3", requirement_id: 1, title: "Licence" });
  const { user, failNext, sent } = await openScreen(`${LICENCES}?view=people`, { world });
  await screen.findByText("Steward's licence (To check)");
  const [missing] = await screen.findAllByText("Steward's licence (Missing)");
  await user.click(missing!);
  await press("Add one they gave you");
  const form = await findDialog();
  await chooseFile("licence.txt", "Licence");
  // The server stores the document but its answer never arrives. The form can't know which of the
  // two happened, so it says that the document may have been saved and lets the user press again.
  failNext("POST /api/event/101/staff-documents", { status: 0, isCarriedOut: true });
  await press("Add document", form);
  await within(form).findByText(/may have been saved/);
  await press("Add document", form);
  const documents = await screen.findByRole("dialog", { name: /'s documents$/ });
  // A document that the team adds itself is valid at once and skips the check that the volunteer's
  // own one waits for.
  await within(documents).findByText("Valid");
  expect(within(documents).queryByRole("button", { name: "Add one they gave you" })).toBeNull();
  // Two requests went out, yet the world holds two documents, of which one was seeded above. The
  // repeated press was recognised as the same attempt and added nothing.
  expect(sent("POST /api/event/101/staff-documents")).toHaveLength(2);
  expect(staffDocuments(world).all()).toHaveLength(2);
});

test("a certificate that somebody gives before anything is asked for waits for the team's look", async () => {
  const world = new World();
  // With no requirements left, whatever the page lists comes from the documents themselves and not
  // from a need.
  for (const { id } of staffRequirements(world).all()) staffRequirements(world).remove(id);
  const row = { ...staffDocumentFields, eventId: "101", version: 1, created_at: "", updated_at: "" };
  const person_ref = "volunteer:3";
  staffDocuments(world).add({ ...row, id: "1", person_ref, title: "First aid" });
  staffDocuments(world).add({ ...row, id: "2", person_ref, kind: "background_check", filename: "Check.pdf" });
  const { user } = await openScreen(`${LICENCES}?view=people`, { world });
  await user.click(await screen.findByText("First aid (To check)"));
  await press("Accept", await findDialog());
  await screen.findByText("First aid (Valid)");
  // The background check must stay out of this list. Its absence is looked at only after "First
  // aid (Valid)" has appeared, when the list is sure to be there.
  expect(screen.queryByText(/Check\.pdf/)).toBeNull();
});

test("producers neither read nor decide on what volunteers add for owners and admins alone", async () => {
  const { world, as } = signIn();
  const row = { ...staffDocumentFields, eventId: "101", version: 1, created_at: "", updated_at: "" };
  // The kind is what closes this document to producers; the other fields are the same as in the
  // tests around it.
  staffDocuments(world).add({ ...row, id: "1", person_ref: "volunteer:3", kind: "background_check", url: "/check" });
  await as(USERS.owner).post("event/101/volunteering/documents/1/accept");
  const versions = async (user: UserRow) =>
    (await as(user).get("event/101/intelligence/versions/staff_document/1")).data.length;
  // The owner's acceptance makes a second version, which the admin can see. The producer gets an
  // empty list and no error.
  expect([await versions(USERS.admin), await versions(USERS.producer)]).toEqual([2, 0]);
  const refused = await as(USERS.producer).post("event/101/staff-documents/1/reject", { reason: "No" });
  // The refusal is a 404, as for a document that doesn't exist, and the status shows that nothing
  // was changed on the way.
  expect([refused.status, staffDocuments(world).find("1")!.status]).toEqual([404, "accepted"]);
});

test("whoever gets a certificate back is told why, with the way to send another", async () => {
  const { world, post, get } = signIn();
  const row = { ...staffDocumentFields, eventId: "101", version: 1, created_at: "", updated_at: "" };
  staffDocuments(world).add({ ...row, id: "1", person_ref: "volunteer:3", title: "First aid" });
  await post("event/101/staff-documents/1/accept");
  // Messages up to the acceptance are counted first, so that the slice below holds just what the
  // rejection sent. Matching against a list of one also proves that a single mail went out.
  const { length } = messagesOf(world).all();
  await post("event/101/staff-documents/1/reject", { reason: "It can't be read" });
  const mails = messagesOf(world).all().slice(length);
  expect(mails).toMatchObject([{ to: volunteers(world).find("3")!.email, text: "It can't be read" }]);
  const { data } = await get(`links${mails[0]!.link!.path}`);
  expect(data.documents).toContainEqual(expect.objectContaining({ title: "First aid", status: "rejected" }));
});

test("a certificate that a colleague accepts while one writes why it goes back stays accepted", async () => {
  const world = new World();
  const row = { ...staffDocumentFields, eventId: "101", version: 1, created_at: "", updated_at: "" };
  staffDocuments(world).add({ ...row, id: "1", person_ref: "volunteer:3", requirement_id: 1, title: "Licence" });
  const { user } = await openScreen(`${LICENCES}?view=people`, { world });
  await user.click(await screen.findByText("Steward's licence (To check)"));
  await press("Send it back", await findDialog());
  const question = await screen.findByRole("dialog", { name: /^Send back/ });
  // The colleague's acceptance uses up version 1 while the question is open. Even after the page
  // has loaded the new state, sending back has to fail with a message and leave the acceptance
  // alone.
  await signIn(USERS.admin, world).post("event/101/staff-documents/1/accept", { expected_version: 1 });
  await queryClient.invalidateQueries();
  await fill({ "What should they change?": "It can't be read" }, question);
  await press("Send it back", question);
  await screen.findByText(/Someone else|somebody else/i);
  expect(staffDocuments(world).find("1")?.status).toBe("accepted");
});

test("the induction's test is drafted from its briefing, and a question needs its answers", async () => {
  await openScreen(`${LICENCES}?view=people&pane=induction`);
  await fill({
    Briefing: "The yard is for lorries only. Hard hats are worn below the stage. Ring 333 in an emergency.",
  });
  await press("Let Orin draft a test");
  // The draft takes the place of the questions only once this is confirmed. The question awaited
  // next begins just as the briefing's first sentence does.
  await press("Replace", await findDialog());
  await screen.findByDisplayValue("The yard is …");
  await press("Save changes");
  await screen.findByText("Saved.");
  await press("Add a question");
  await press("Save changes");
  // A blank question is refused in more than one field, so its text alone wouldn't be enough to
  // save it.
  expect((await screen.findAllByText("Required")).length).toBeGreaterThan(1);
});

test("the section keeps its other parameters when another list is chosen", async () => {
  const { user } = await openScreen(`${LICENCES}?view=people&note=kept`);
  await user.click(await screen.findByRole("tab", { name: "The event" }));
  await screen.findByRole("heading", { level: 1, name: "Licences" });
  // Choosing "The event" removes `view` from the address, and `note`, which the section knows
  // nothing of, has to survive.
  expect(location.search).toBe("?note=kept");
});
