/*
 * Checks accreditation from the screen down to the records of the local API. Most tests open a
 * screen on a world of test data, act as a user would, and then read either the page or the
 * world's tables. Where a second person is needed, a client signed in to the same world changes
 * data behind the open screen. Other tests talk to the API alone or render badges straight to
 * markup. Records are fetched by ids and names from the seed data, so changing that data can break
 * tests here.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { renderToStaticMarkup } from "react-dom/server";
import { expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { lastMessageTo, messagesOf } from "../../../local-api/outside/messages.ts";
import { passes, passGroups, passTypes, zones } from "../../../local-api/people/passes.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { approvals } from "../../../local-api/workspace/approvals.ts";
import { amend } from "../../../local-api/workspace/collection.ts";
import { badgesQuery, buildBadgeDocument, type PassBadge } from "./badges";

const PASSES = "/event/101/management/accreditation";

test("60 passes are issued up to the quota of their group, and the other 8 once that is allowed", async () => {
  const mara = signIn();
  // The new group copies group 2 and then overrides what matters here: it belongs to no
  // organisation and has room for 52 passes. With 60 builders that leaves 60 - 52 = 8 over the
  // quota.
  const group = passGroups(mara.world).create({
    ...passGroups(mara.world).find("2")!,
    name: "Site crew",
    organisation_id: null,
    quota: 52,
  });
  for (let place = 1; place <= 60; place++)
    await mara.post("event/101/passes", {
      person_name: `Builder ${place}`,
      email: `builder${place}@example.com`,
      group_id: Number(group.id),
      credential_id: 1011,
    });
  // The screen has to open on mara's world, or it wouldn't show the group and passes made above.
  const { user } = await openScreen(`${PASSES}?group=${group.id}`, { world: mara.world });
  await user.click(await screen.findByRole("checkbox", { name: /select all/i }));
  await press("Issue 60 passes");
  const dialog = await findDialog();
  // The button in the list and the one in the dialog have the same label, so this press is
  // narrowed to the dialog.
  await press("Issue 60 passes", dialog);
  await within(dialog).findByText("52 passes issued");
  within(dialog).getByText("8 · over the quota");
  // The second round happens in the same dialog and covers just the 8 that were held back.
  await press("Issue 8 over the quota", dialog);
  await within(dialog).findByText("8 passes issued");
  expect(within(dialog).queryByText("Held back")).toBeNull();
  // Counts in the table itself, so that 52 + 8 = 60 is proved by the records and not by the two
  // messages.
  const issued = passes(mara.world).all(({ group_id, status }) => group_id === Number(group.id) && status === "issued");
  expect(issued).toHaveLength(60);
});

test("whoever deletes an organisation's group reads what that takes from its page", async () => {
  const { world, user } = await openScreen(`${PASSES}?view=groups`);
  const [group] = passGroups(world).all(({ name }) => name === "Quayside Security");
  // The first round reads the text for a group with an organisation. The group then loses its
  // organisation, and the second round expects the other text.
  for (const text of [/^Its people keep their passes: .* It no longer sees them/, /^Its passes stay/]) {
    await press("More actions: Quayside Security");
    await user.click(await screen.findByRole("menuitem", { name: "Delete" }));
    within(await findDialog()).getByText(text);
    await press("Cancel", await findDialog());
    amend(world, "pass_group", group!, { organisation_id: null });
    // The change above goes straight into the table, so the screen's cached groups don't know of
    // it until they are invalidated.
    await queryClient.invalidateQueries();
  }
});

test("a pass that is sent again after a lost answer reaches its holder once", async () => {
  const { world, user, failNext } = await openScreen(PASSES);
  const letters = () => messagesOf(world).all(({ subject }) => subject.startsWith("Your pass for"));
  await user.click(await screen.findByText("Aidan Byrne"));
  // The request is carried out but its answer is lost, which the client sees as status 0. A plain
  // failure wouldn't do, since no letter would have been sent and the retry would rightly send
  // one.
  failNext("POST /api/event/101/passes/1/resend", { status: 0, isCarriedOut: true });
  // The two strings just name the rounds. The prepared failure meets the request of the first one.
  for (const _ of ["the answer is lost", "a retry"]) {
    await press("Send again", await findDialog());
    // The first press opens the confirmation on top of the pass, and this one answers it.
    await press("Send again", await findDialog());
    // The confirmation has closed once one dialog is left, which is the pass itself. Going on
    // earlier could press a button in the wrong dialog.
    await waitFor(() => expect(screen.getAllByRole("dialog")).toHaveLength(1));
  }
  await screen.findByText("This pass was already sent");
  expect(letters()).toHaveLength(1);
});

test("a declined pass comes back with Undo, and no reason is sent as none", async () => {
  const { world } = await openScreen(`${PASSES}?pass=5`);
  await press("Decline", await findDialog());
  await press("Decline", await findDialog());
  await screen.findByText("Pass declined");
  // The reason was left blank, and must be stored as null and not as an empty text.
  expect(passes(world).find("5")).toMatchObject({ status: "declined", reason: null });
  await press("Undo");
  // Undo sends a request of its own, so the table is polled until the pass is back to waiting.
  await waitFor(() => expect(passes(world).find("5")).toMatchObject({ status: "waiting" }));
});

test("whoever takes a zone from an issued pass or its type is told to print the badge again", async () => {
  const { user } = await openScreen(`${PASSES}?pass=1`);
  // Looks the note up anew on each call, because it comes and goes while the form is edited.
  const note = () => screen.queryByText("A printed badge needs printing again.");
  await press("Edit", await findDialog());
  await user.click(await screen.findByRole("switch", { name: "Zones of their own" }));
  // Switching to zones of their own takes nothing away yet, so there is nothing to warn of.
  expect(note()).toBeNull();
  const catering = screen.getByRole("checkbox", { name: "Catering" });
  await user.click(catering);
  expect(note()).not.toBeNull();
  await user.click(catering);
  // Setting the zone back removes the note: it depends on how the choice differs from what was
  // there, not on whether the box was touched.
  expect(note()).toBeNull();

  // The same click on Catering must warn for Crew and stay silent for Artist, so a note shown on
  // every edit of a type would fail here.
  for (const [type, isTold] of [
    ["Crew", true],
    ["Artist", false],
  ] as const) {
    await openScreen(`${PASSES}?view=setup`);
    await press(new RegExp(`More actions.*${type}`), await screen.findByRole("table", { name: "Pass types" }));
    await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
    await user.click(await screen.findByRole("checkbox", { name: "Catering" }));
    expect(!!note()).toBe(isTold);
  }
});

test("whoever recolours or deletes a zone that issued passes open is told to print their badges again", async () => {
  const { user } = await openScreen(`${PASSES}?view=setup`);
  // Opens the menu of the Catering row in the table of zones, and is used for both editing and
  // deleting.
  const pick = async (item: string) => {
    await press(/More actions.*Catering/, await screen.findByRole("table", { name: "Zones" }));
    await user.click(await screen.findByRole("menuitem", { name: item }));
  };
  await pick("Edit");
  expect(screen.queryByText("A printed badge needs printing again.")).toBeNull();
  await choose("Colour", "Pink", await findDialog());
  // The note has to appear as soon as the colour is chosen, before anything is saved.
  await screen.findByText("A printed badge needs printing again.");
  await press("Cancel", await findDialog());
  // Cancelling with a changed colour asks first. Leaving drops the change, so the deletion below
  // starts from the zone as it was.
  await press("Leave");
  await pick("Delete");
  await screen.findByText("No pass opens it any more. A printed badge needs printing again.");
});

test("whoever changes issued passes reads which of them let nobody in until they are approved", async () => {
  const { world, user } = await openScreen(PASSES);
  const steps = [{ approvers: [{ customer_id: 2, name: "Tobias Okafor" }] }];
  // The rule is made in the world of the open screen and covers credential 1012. Giving a pass the
  // type Artist brings it under this rule.
  await signIn(undefined, world).post("event/101/approval-rules", { credential_ids: [1012], steps });
  await user.click(await screen.findByRole("checkbox", { name: /Ada Birch/ }));
  await user.click(await screen.findByRole("checkbox", { name: /Ben Carver/ }));
  await press("Change type or group");
  // The dialog names the people it is about to change, which guards against saving for another
  // selection.
  await screen.findByText("Ada Birch and Ben Carver");
  await choose("Pass type", "Artist", await findDialog());
  await press(/^Save/, await findDialog());
  await screen.findByText(/^2 issued passes need approval again/);

  // The same message must also come from editing a single pass, here with its singular wording.
  await user.click(await screen.findByText("Cleo Dunn"));
  await press("Edit", await findDialog());
  await choose("Pass type", "Artist", await findDialog());
  await press(/^Save/, await findDialog());
  await screen.findByText(/^1 issued pass needs approval again/);
});

test("whoever changes several passes reads which of them need approval also where another one was refused", async () => {
  const { world, user, failNext } = await openScreen(PASSES);
  const steps = [{ approvers: [{ customer_id: 2, name: "Tobias Okafor" }] }];
  await signIn(undefined, world).post("event/101/approval-rules", { credential_ids: [1012], steps });
  for (const name of [/Ada Birch/, /Ben Carver/, /Cleo Dunn/])
    await user.click(await screen.findByRole("checkbox", { name }));
  await press("Change type or group");
  await choose("Pass type", "Artist", await findDialog());
  // Refuses one of the three changes, the one to pass 32. The other two go through, so the message
  // must count 3 - 1 = 2.
  failNext("PATCH /api/event/101/passes/32", { status: 422 });
  await press(/^Save/, await findDialog());
  await screen.findByText(/^2 issued passes need approval again/);
  // The dialog is still open, as one of its passes wasn't saved.
  await findDialog();
});

test("a press pass waits for its approvers, who can let it be issued", async () => {
  const { world, user } = await openScreen(PASSES);
  await press("Add a pass");
  const dialog = await findDialog();
  await fill({ Name: "Ida Quill" }, dialog);
  await choose("Pass type", "Press", dialog);
  await choose("Group", "Severn Gazette", dialog);
  await user.click(within(dialog).getByRole("switch", { name: "Zones of their own" }));
  await user.click(within(dialog).getByRole("checkbox", { name: "Catering" }));
  await press("Add a pass", dialog);
  await screen.findByText("Ida Quill added");
  const pass = passes(world).all(({ person_name }) => person_name === "Ida Quill")[0]!;
  // Approval is pending from the moment the pass is added, before anyone tries to issue it.
  expect(pass).toMatchObject({ approval: { status: "pending" }, zone_ids: [1011, 1014] });
  const mara = signIn(undefined, world);
  // Called once before the approval and once after, so the same request is seen to be held back
  // and then carried out.
  const issue = () => mara.post("event/101/passes/issue", { pass_ids: [Number(pass.id)] });
  // Being held back isn't an error of the request: the answer lists the pass under skipped with
  // its reason.
  expect((await issue()).data.skipped).toMatchObject([{ reason: "awaiting_approval" }]);
  // The organisation is changed while the request is open, and the detail that approvers read must
  // follow it.
  await mara.patch(`event/101/passes/${pass.id}`, { organisation: "Severn Gazette" });
  const request = approvals(world).all(({ subject_id }) => subject_id === Number(pass.id))[0]!;
  expect(request.subject.detail).toBe("Press · Severn Gazette");
  // The approval has two steps, decided one after the other. The pass can be issued after both.
  for (const step of [1, 2])
    await mara.post(`event/101/approvals/${request.id}/decision`, { decision: "approve", reason: "Known", step });
  expect((await issue()).data.issued).toBe(1);
});

test("a rule that is made later also holds for the passes that aren't issued yet", async () => {
  const { post } = signIn();
  // The pass exists before the rule does, so being skipped shows that rules are looked at when
  // passes are issued and not just when they are added.
  const { data: pass } = await post("event/105/passes", { person_name: "Kim Aster" });
  await post("event/105/approval-rules", { steps: [{ approvers: [{ customer_id: 2, name: "Tobias Okafor" }] }] });
  const { data } = await post("event/105/passes/issue", { pass_ids: [pass.id] });
  expect(data.skipped).toMatchObject([{ reason: "awaiting_approval" }]);
});

test("an issued pass that the team gives to somebody else reaches them, and the code before ends", async () => {
  const { world, post, patch } = signIn();
  const { data: pass } = await post("event/101/passes", {
    person_name: "Ida Quill",
    email: "ida@gazette.example",
    credential_id: 1011,
  });
  await post("event/101/passes/issue", { pass_ids: [pass.id] });
  // Keeps the code as a plain text before the change, to compare with the one that the pass has
  // afterwards.
  const { qr_code } = passes(world).find(pass.id)!;
  await patch(`event/101/passes/${pass.id}`, { person_name: "Rhys Vaughan", email: "rhys@gazette.example" });
  // A new holder gets a new code, and the letter goes to the new address.
  expect(passes(world).find(pass.id)!.qr_code).not.toBe(qr_code);
  expect(lastMessageTo(world, "rhys@gazette.example")?.subject).toMatch(/^Your pass for/);

  // This record is the table's own and is changed in place, so its later fields can be read
  // without finding it again. The code is copied out first for that reason.
  const crewPass = passes(world).all(({ person_kind }) => person_kind === "crew")[0]!;
  const { qr_code: codeBefore } = crewPass;
  // Another address alone is still the same person: the code stays, and the letter to the new
  // address carries it.
  await patch(`event/101/crew/${crewPass.person_id}`, { email: "private@example.com" });
  expect(crewPass.qr_code).toBe(codeBefore);
  expect(lastMessageTo(world, "private@example.com")?.code).toBe(codeBefore);
  // A new name together with a new address counts as somebody else, so here the code changes and
  // the letter has the new one.
  await patch(`event/101/crew/${crewPass.person_id}`, { name: "Lena Moss", email: "lena@moss.example" });
  expect(crewPass.qr_code).not.toBe(codeBefore);
  expect(lastMessageTo(world, "lena@moss.example")?.code).toBe(crewPass.qr_code);
});

test("the list says whose pass still has an earlier name, and finds it by the new one", async () => {
  const { world } = signIn();
  // Writes the old name onto the pass alone. The person's own record keeps Aidan Byrne, which
  // gives the two names that the list must tell apart.
  passes(world).all(({ person_name }) => person_name === "Aidan Byrne")[0]!.person_name = "A. Burn";
  const { user } = await openScreen(PASSES, { world });
  // The pass says A. Burn, so "aidan" can find it just through the name on the person's record.
  await user.type(await screen.findByRole("searchbox"), "aidan");
  await screen.findByText("Their record now says Aidan Byrne.");
  screen.getByText("A. Burn");
});

test("each new zone starts with a colour that no other has", async () => {
  const { world } = await openScreen(`${PASSES}?view=setup`);
  const before = zones(world).all(({ eventId }) => eventId === "101");
  for (const name of ["Viewing platform", "Pit"]) {
    await press("Add a zone");
    const dialog = await findDialog();
    await fill({ Name: name }, dialog);
    await press("Add a zone", dialog);
    await screen.findByText(name);
  }
  const colours = zones(world).all(({ eventId }) => eventId === "101");
  // A set drops repeated colours. If the event began with 4 zones, 6 different colours must be
  // left after adding two, so a new zone that repeats a colour makes the size too small.
  expect(new Set(colours.map(({ colour }) => colour)).size).toBe(before.length + 2);
});

test("at a new event a pass type is made with its badge, and then given to somebody", async () => {
  const { world, user } = await openScreen("/event/105/management/accreditation?view=setup");
  await press("Add a pass type");
  await fill({ Name: "Runner" }, await findDialog());
  await press("Add a pass type", await findDialog());
  await screen.findByText("Runner saved");
  const badge = await screen.findByRole("table", { name: "Credentials" });
  // The badge has taken its code from the name of the type, Runner becoming RUNNER, without a step
  // of its own.
  await press(/More actions.*RUNNER/, badge);
  await user.click(await screen.findByRole("menuitem", { name: "What it opens" }));
  await within(await findDialog()).findByDisplayValue("Runner");
  await user.keyboard("{Escape}");

  await user.click(screen.getByRole("tab", { name: "Passes" }));
  await press("Add a pass");
  // The type isn't chosen here, yet the pass must end up with the credential of Runner.
  await fill({ Name: "Kim Aster" }, await findDialog());
  await press("Add a pass", await findDialog());
  await screen.findByText("Kim Aster added");
  const [type] = passTypes(world).all(({ name }) => name === "Runner");
  // Matching against a list of one also proves that the event has no other pass.
  expect(passes(world).all(({ eventId }) => eventId === "105")).toMatchObject([{ credential_id: type!.credential_id }]);
});

test.each(["Keep my changes", "Load their version"])(
  "two people give a pass type its badge at once: %s, and one badge is left",
  async (choice) => {
    // Runs once for each answer to the conflict. Both must end with the colleague's badge as the
    // sole credential.
    const { world, user } = await openScreen("/event/105/management/accreditation?view=setup");
    const mara = signIn(undefined, world);
    const { data: type } = await mara.post("event/105/pass-types", { name: "Runner" });
    const badges = async () =>
      (await mara.get("event/105/credentials")).data.map(({ id }: { id: string }) => Number(id));
    await press(/More actions.*Runner/);
    await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
    await fill({ Name: "Runners" }, await findDialog());
    const badge = { data: { attributes: { code: "RUN" } } };
    // The colleague makes the badge while the dialog is open, and the next line links it and
    // raises the version. The save below therefore still carries the earlier version and meets the
    // conflict.
    const credential_id = Number((await mara.post("event/105/credentials", badge)).data.id);
    passTypes(world).change(String(type.id), { credential_id, version: 2 });
    await press(/^Save/, await findDialog());
    await press(choice, await findDialog());
    // A second badge made by the save would show up in this list and fail the comparison.
    await waitFor(async () => expect(await badges()).toEqual([credential_id]));
    expect(passTypes(world).find(type.id)).toMatchObject({ credential_id });
  },
);

test("a badge that is deactivated or renamed keeps the ticket types that a colleague has just given it", async () => {
  const { world, user } = await openScreen(`${PASSES}?view=setup`);
  const table = await screen.findByRole("table", { name: "Credentials" });
  const pick = async (name: string) => {
    await press(/More actions.*PRESS/, table);
    await user.click(await screen.findByRole("menuitem", { name }));
  };
  const mara = signIn(undefined, world);
  // Reads the credential afresh from the API, because the table on the screen may be behind.
  const press101 = async () =>
    (await mara.get("event/101/credentials")).data.find(({ id }: { id: string }) => id === "1014").attributes;
  // Plays the colleague, who gives the badge its ticket types without the open screen hearing of
  // it.
  const give = (...ticketTypes: string[]) =>
    mara.put("event/credentials/1014", { data: { attributes: { ticketTypes } } });
  // Waits until the table has loaded, so that the screen holds the badge as it was before ticket
  // type 201 was added.
  await within(table).findByText("PRESS");
  await give("201");
  await pick("Deactivate");
  await press("Confirm", await findDialog());
  await waitFor(async () => expect(await press101()).toMatchObject({ active: false, ticketTypes: ["201"] }));
  await pick("Edit");
  await fill({ Code: "PRESS-1" }, await findDialog());
  await choose("Select Add-Ons", "Cloakroom", await findDialog());
  // Comes after the edit dialog has been filled in, so its values are older than the ticket types
  // given here.
  await give("201", "202");
  await press(/^Save/, await findDialog());
  // Both people's changes must survive: the code and add-on from the dialog, and ticket types 201
  // and 202 from the colleague.
  const expected = { code: "PRESS-1", ticketTypes: ["201", "202"], addons: ["401"] };
  await waitFor(async () => expect(await press101()).toMatchObject(expected));
});

test("2,000 badges are read in their order, with addresses that any server takes", async () => {
  const { world, sent } = await openScreen(PASSES);
  const waiting = { ...passes(world).find("1")!, status: "waiting" };
  // Makes 2000 copies of one pass and keeps their ids in the order of creation, which is the order
  // that the badges must come back in.
  const ids = Array.from({ length: 2000 }, () => passes(world).create(waiting).id);
  const badges = await queryClient.fetchQuery(badgesQuery("101", ids));
  expect(badges.map(({ id }) => id)).toEqual(ids);
  // 2000 ids in 20 requests make 100 per request.
  expect(sent("passes/badges")).toHaveLength(20);
  // Finds addresses that go on for 1900 characters or more after the path. An empty result means
  // that the ids were split finely enough.
  expect(sent(/passes\/badges.{1900}/)).toEqual([]);
});

test("a badge shows what outsiders wrote as text, every day where none is named, and a code that one can type", () => {
  // The name holds markup and the photo address a script, as somebody outside could have typed
  // them. The empty fields beside them test what a badge prints when there is nothing to show.
  const badge: PassBadge = {
    id: "1",
    personName: "<img src=x onerror=alert(1)>",
    photoUrl: "javascript:alert(1)",
    role: "",
    organisation: "A & B",
    passTypeName: "",
    zones: [],
    validDates: [],
    meals: 0,
    parking: true,
    vehiclePlate: "",
    qrCode: "",
    code: undefined,
  };
  const labels = {
    eventName: "Lantern Nights",
    notIssued: "Not issued",
    zones: "Zones",
    days: "Days",
    meals: "Meals",
    parking: "Parking",
    qrLabel: "Code",
    photoAlt: (name: string) => name,
    // Joining no days gives an empty text, which is falsy, so the label falls back to Every day.
    daysLabel: (days: readonly string[]) => days.join() || "Every day",
    mealsLabel: () => "",
  };
  const page = renderToStaticMarkup(buildBadgeDocument([badge], "cr80", labels));
  // The name must not turn into an element, and the photo must be left out entirely, since an
  // image tag of any kind would match.
  expect(page).not.toMatch(/<img|javascript:/);
  expect(page).toContain("&lt;img src=x");
  // Parking is printed even without a number plate, and a pass without a code says that it isn't
  // issued.
  expect(page).toMatch(/Days: Every day<.*>Parking<.*>Not issued</);

  const code = { value: "", side: 1, path: "" };
  // Two issued badges that differ in their code: PASS-7 is short enough to type and gets printed
  // as text, while the web address isn't.
  const issued = ["PASS-7", "https://pass.example/7"].map((qrCode) => ({ ...badge, id: qrCode, qrCode, code }));
  const texts = renderToStaticMarkup(buildBadgeDocument(issued, "cr80", labels));
  expect(texts).toContain(">PASS-7<");
  expect(texts).not.toContain("https:");
});
