/*
 * Works through the advance page as a visitor while the event's team acts on the same World
 * through signed-in requests. The tests check both what the screen says and what the World has
 * stored. failNext makes a coming request fail: with status 0 alone it is lost before anything is
 * stored, and with isCarriedOut it is stored but the answer never arrives. The steps within a test
 * build on each other, so they can't be reordered or cut freely.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { chooseFile, fill, findDialog, openScreen, press } from "@/test/screen";
import { advances } from "../../../local-api/artists/advances.ts";
import { contracts } from "../../../local-api/artists/contracts.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

/**
 * Finds a section by the label that SectionForm gives its form, and waits until it is there.
 */
const section = (name: string) => screen.findByRole("form", { name });

// Goes through three meetings of the two teams: different fields, the same field, and completing
// with unsaved text. Then a file whose answer is lost has to arrive just once.
test("an act's team answers while the event's team edits the same section, and neither loses anything", async () => {
  const { world, user, failNext } = await openScreen("/advance/demo", { as: "visitor" });
  const organiser = signIn(USERS.owner, world);
  // A function, so that each call reads the stored section afresh. Index 5 here and id 6 in the
  // path below are the same section.
  const technicalOf = () => advances(world).find("3")!.sections[5]!;
  const write = (fields: object) => organiser.patch("event/101/advances/3/sections/6", { fields });
  const form = await section("Technical");

  // The other team's change falls between typing and saving, but in another field. The save must
  // go through without a question and leave both texts in place.
  await fill({ "Stage plot": "Three rows" }, form);
  await write({ input_list: "24 channels" });
  await press("Save", form);
  await screen.findByText("Saved.");
  expect(technicalOf().fields).toMatchObject({ stage_plot: "Three rows", input_list: "24 channels" });

  // Now both change the same field. Save has to stop and ask, and only "Keep my changes" puts
  // "Four rows" over "A half circle".
  await fill({ "Stage plot": "Four rows" }, form);
  await write({ stage_plot: "A half circle" });
  await press("Save", form);
  await press("Keep my changes", form);
  await waitFor(() => expect(technicalOf().fields.stage_plot).toBe("Four rows"));

  // No Save is pressed here: marking the section complete must first store the new text, which the
  // expectation on input_list proves.
  await fill({ "Input list": "26 channels" }, form);
  await press("Mark this section complete", form);
  await screen.findByText("You marked this complete");
  expect(technicalOf()).toMatchObject({ status: "received", fields: { input_list: "26 channels" } });

  const guests = await section("Guest list");
  await press("Add a file", guests);
  const field = guests.querySelector<HTMLInputElement>("input[type=file]")!;
  // The upload is stored but its answer is lost, so the page has to find out by itself that the
  // file is there.
  failNext("/files", { status: 0, isCarriedOut: true });
  await user.upload(field, new File(["Ann Lee"], "guests.txt"));
  await within(guests).findByText("guests.txt");
  await screen.findByText("File added.");
  await chooseFile("rider.txt", "Dietary: two vegans");
  await screen.findByText(/^Orin is reading it/);
  // toMatchObject compares arrays by length as well, so a second copy of the file from a repeated
  // request would fail here.
  expect(advances(world).find("3")!.sections[7]!.files).toMatchObject([{ name: "guests.txt", from_contact: true }]);
});

// Covers both ways of meeting a change made elsewhere: first with nothing typed, then with an
// unsaved answer in another field.
test("nobody says that a section is complete when the event's team has changed it since they read it", async () => {
  const { world } = await openScreen("/advance/demo", { as: "visitor" });
  const schedule = advances(world)
    .find("3")!
    .sections.find(({ section_key }) => section_key === "schedule")!;
  // Writes as the event's owner, behind the visitor's back, so the open page still holds the older
  // time.
  const move = (set_time: string) =>
    signIn(USERS.owner, world).patch(`event/101/advances/3/sections/${schedule.id}`, { fields: { set_time } });
  // The form has to be loaded before the time moves. Otherwise the visitor would have read 21:30
  // already, and completing would be right.
  const form = await section("Schedule");
  await move("21:30");
  await press("Mark this section complete", form);
  await within(form).findByDisplayValue("21:30");
  // The press only brought the new time into view. The section must not count as complete until
  // somebody has had the chance to read it.
  expect(schedule.contact_complete).toBe(false);

  // With unsaved text the conflict comes up first. Keeping the changes doesn't complete the
  // section by itself: 22:00 has to appear, and a second press is needed.
  await fill({ "Load-in": "15:00" }, form);
  await move("22:00");
  await press("Mark this section complete", form);
  await press("Keep my changes", form);
  await within(form).findByDisplayValue("22:00");
  await press("Mark this section complete", form);
  await screen.findByText("You marked this complete");
});

// Shows that the sections share a Save but are stored one by one, so that a refusal in one doesn't
// hold back another.
test("one Save sends all sections that were filled in, and opens the one that is refused", async () => {
  const { world, user, failNext } = await openScreen("/advance/demo", { as: "visitor" });
  // Looks the section up anew on each call, as the expectations need the state after the latest
  // save.
  const sectionNamed = (key: string) =>
    advances(world)
      .find("3")!
      .sections.find((each) => each.section_key === key)!;
  const [technical, guests] = [await section("Technical"), await section("Guest list")];
  // What a dead spot held back goes along with what is typed after it.
  await fill({ "Stage plot": "Three rows" }, technical);
  // Nothing is stored this time. The typed stage plot must stay in the form and go along with the
  // next Save.
  failNext("/sections/technical", { status: 0 });
  await press("Save", technical);
  await within(technical).findByRole("alert");
  await fill({ "Input list": "24 channels", Backline: "Our own" }, technical);
  // Filled in but not saved by a button of its own: the Save in the technical section has to send
  // this one too.
  await fill({ "Names (and +1s)": "Ann Lee" }, guests);
  await press("Save", technical);
  await screen.findByText("Saved.");
  // The stage plot is the text whose first request was lost, so this shows that it wasn't dropped
  // when more was typed.
  expect(sectionNamed("technical")).toMatchObject({ status: "received", fields: { stage_plot: "Three rows" } });
  expect(sectionNamed("guest_list")).toMatchObject({ status: "received", fields: { names: "Ann Lee" } });

  await fill({ "Names (and +1s)": "12-34-56 12345678" }, guests);
  // The section is open at this point, so the click folds it. The refused text would then be out
  // of sight, and the refusal has to open the section again.
  const fold = screen.getByRole("button", { name: "Guest list" });
  await user.click(fold);
  await fill({ "Stage plot": "Four rows" }, technical);
  await press("Save", technical);
  await within(guests).findByText(/^Bank details cannot be entered here/);
  await waitFor(() => expect(fold.getAttribute("aria-expanded")).toBe("true"));
  // The technical section was stored although the guest list, sent by the same press, was refused.
  expect(sectionNamed("technical").fields.stage_plot).toBe("Four rows");
});

// Follows one unsaved text through a new request, a sign-off, its withdrawal and a stopped link.
// After each of them the words must still be in the field.
test("what is being typed outlives another request and a sign-off, and can be copied once the link is stopped", async () => {
  const world = new World();
  const advance = advances(world).find("3")!;
  const organiser = signIn(USERS.owner, world);
  const contact = `event/101/advances/3/contacts/${advance.collaborators[0]!.id}`;
  // Asks the contact for section 6 again. The first answer carries the address of the link, of
  // which only the path is opened below.
  const ask = () => organiser.post(`${contact}/request`, { section_ids: [6] });
  const { data } = await ask();
  await openScreen(new URL(data.url as string).pathname, { as: "visitor", world });
  await fill({ "Stage plot": "Three rows" }, await section("Technical"));
  // Comes after the typing, so the page and its link must go on working when the same contact is
  // asked a second time.
  await ask();
  await press("Save");
  await screen.findByText("Saved.");

  await fill({ "Stage plot": "Four rows" }, await section("Technical"));
  // Set directly in the World, so the open page learns of it only from the failed Save. That is
  // how a sign-off meets somebody in the middle of typing.
  advance.signed_off_at = "2026-12-01 10:00:00";
  await press("Save");
  await screen.findByText(/^What you typed is still below/);
  // The sentence has to stand on the page twice, so this goes on waiting after the first has
  // appeared.
  await waitFor(() => expect(screen.getAllByText(/^Lantern Hall has signed off this advance/)).toHaveLength(2));
  screen.getByDisplayValue("Four rows");
  // The sign-off is taken back, and the refetch is started by hand as nothing on the page asks for
  // it here. The newer page must not replace the typed text.
  advance.signed_off_at = null;
  await act(() => queryClient.refetchQueries());
  await screen.findByDisplayValue("Four rows");

  // Once the link is stopped nothing can be saved, but the last page stays below the message so
  // that the text can be copied.
  await organiser.post(`${contact}/stop-link`, {});
  await press("Save");
  await screen.findByText("This link has been stopped");
  screen.getByText(/^What you typed is still below/);
  screen.getByDisplayValue("Four rows");
});

// Runs on one party from start to end, so the counts further down rely on the people added before.
test("a pasted party comes once, its people change on both sides, and more rooms can be asked for and taken back", async () => {
  const { world, user, failNext } = await openScreen("/advance/demo", { as: "visitor" });
  const advance = advances(world).find("3")!;
  await press("Paste a list");
  // Gives "Singer Ax" to "Singer Fx", from code points 65 to 70. With the two people pushed below,
  // the list has 8 lines.
  const names = Array.from({ length: 6 }, (_, at) => `Singer ${String.fromCodePoint(65 + at)}x, Alto`);
  names.push("Ola Berg ola@berg.example tenor");
  names.push("Petra Storm <petra@storm.example> - driver - allergic to nuts, needs a lift");
  await fill({ "Who is travelling": names.join("\n") }, await findDialog());
  await press("Read the list", await findDialog());
  // All 8 are stored while the page can only say that they may have been. The second press must be
  // recognised as the same request.
  failNext("POST /api/links/advance/demo/party", { status: 0, isCarriedOut: true });
  await press("Add 8 people", await findDialog());
  await screen.findByText(/may have been saved/);
  await press("Add 8 people", await findDialog());
  await screen.findByText("8 people added");
  // The party had 14 people, and 14 and 8 make 22. Had the repeated press added them again, there
  // would be 30.
  expect(advance.party).toHaveLength(22);
  expect(advance.party.at(-2)).toMatchObject({ name: "Ola Berg", email: "ola@berg.example", role: "tenor" });
  // The one line is split into its parts: the allergy goes to dietary, and what fits nowhere else
  // is joined to the role.
  expect(advance.party.at(-1)).toMatchObject({
    name: "Petra Storm",
    role: "driver, needs a lift",
    email: "petra@storm.example",
    dietary: "allergic to nuts",
  });

  await press("Add person");
  await fill({ Name: "Jo Prise" }, await findDialog());
  // As above, but the name is changed before the second press. The stored person keeps the first
  // name, and the dialog says that they were saved already.
  failNext("POST /api/links/advance/demo/party", { status: 0, isCarriedOut: true });
  await press("Add person", await findDialog());
  await screen.findByText(/may have been saved/);
  await fill({ Name: "Jo Price" }, await findDialog());
  await press("Add person", await findDialog());
  await screen.findByText(/^This was already saved/);
  await press("Cancel", await findDialog());
  await press("Leave", await findDialog());
  // Everything after the first 22 must be this one person, so neither a second entry nor the
  // changed name has got in.
  expect(advance.party.slice(22)).toMatchObject([{ name: "Jo Prise" }]);

  await press("More actions: Singer Ax");
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  await fill({ Role: "Soprano" }, await findDialog());
  // The dialog is already open with the older details when the owner changes the diet. Saving the
  // role then needs the choice below, and both changes have to survive it.
  const { id } = advance.party.find(({ name }) => name === "Singer Ax")!;
  await signIn(USERS.owner, world).patch(`event/101/advances/3/party/${id}`, { dietary: "vegan" });
  await press("Save", await findDialog());
  await press("Keep my changes", await findDialog());
  await screen.findByText("Details saved");
  expect(advance.party.find((each) => each.id === id)).toMatchObject({ role: "Soprano", dietary: "vegan" });

  await press("Ask for more: Hotel rooms");
  // Zero, a fraction and an empty field must all lead to the same message, in the same open
  // dialog.
  for (const quantity of ["0", "1.5", ""]) {
    await fill({ "How many more": quantity }, await findDialog());
    await press("Send", await findDialog());
    await within(await findDialog()).findByText("Enter a whole number of 1 or more.");
  }
  // The request for 3 is stored without an answer. AskDialog keeps its key while it is open, so
  // sending 4 meets the stored request and doesn't add another.
  failNext("/asks", { status: 0, isCarriedOut: true });
  await fill({ "How many more": "3" }, await findDialog());
  await press("Send", await findDialog());
  await screen.findByText(/may have been saved/);
  await fill({ "How many more": "4" }, await findDialog());
  await press("Send", await findDialog());
  await screen.findByText(/^This was already saved/);
  await press("Cancel", await findDialog());
  await screen.findByText("You asked for 3 more: hotel rooms");
  // Exactly one request, with the first quantity. It is still pending, which is what makes "Take
  // back" appear.
  expect(advance.requests).toMatchObject([{ kind: "rooms", quantity: 3, requested_by_name: "Owen Tasker" }]);
  await press("Take back");
  await screen.findByText("Taken back");
});

// The invited person shares the sections of the advance, but the contract belongs to the contact
// whom it was sent to.
test("a teammate gets a link to the same sections, but no contract that was sent to somebody else", async () => {
  const world = new World();
  // Set before the page opens, so that the first visitor has a contract to sign. Without it the
  // check at the end would prove nothing.
  contracts(world).find("3")!.status = "sent";
  await openScreen("/advance/demo", { as: "visitor", world });
  await screen.findByRole("heading", { name: "Contracts to sign" });
  await press("Invite a teammate");
  await fill({ Name: "Mo Li", Email: "mo@choir.example" }, await findDialog());
  await press("Send invite", await findDialog());
  await screen.findByText("Invite sent to Mo Li.");

  // The address comes from the message that the invitation sent, so this also shows that the
  // message holds a working link.
  await openScreen(lastMessageTo(world, "mo@choir.example")!.link!.path, { as: "visitor", world });
  await screen.findByText(/^Hi Mo Li/);
  // Waits for a loaded section first, as a missing text on a page that is still loading would pass
  // too easily.
  await section("Technical");
  expect(screen.queryByText("Contracts to sign")).toBeNull();
});

// The contract and the sign-off are both set before the page opens, so this shows the page as it
// first loads and not a change on it.
test("a signed-off advance can only be read, but its contract can still be signed", async () => {
  const world = new World();
  contracts(world).find("3")!.status = "sent";
  advances(world).find("3")!.signed_off_at = "2026-12-01 10:00:00";
  await openScreen("/advance/demo", { as: "visitor", world });
  await screen.findByText(/has signed off this advance/);
  await screen.findByRole("button", { name: "Sign contract" });
  // Takes the aria-label where there is one, because some buttons, such as those that ask for
  // more, name their kind there, and falls back to the visible text.
  const buttons = screen.getAllByRole("button").map((each) => each.getAttribute("aria-label") ?? each.textContent);
  // An empty list means that no button for editing, adding or inviting is left. A new button of
  // that sort needs its name in this pattern.
  expect(buttons.filter((name) => /Ask for more|Add|Save|Mark|Invite|Paste|More actions/.test(name))).toEqual([]);
});
