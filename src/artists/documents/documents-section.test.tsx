/*
 * Works the documents screen as a user would, against a local API whose world the tests can
 * inspect and alter. The cases cover name conflicts, refused or interrupted requests, changes by
 * colleagues, permissions and long lists. Failures are armed just before the action they should
 * hit, and the recorded requests show whether a retry repeated too much.
 */
import { fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { SECOND } from "../../../local-api/clock.ts";
import { addManyDocuments, documentFilings, documents } from "../../../local-api/artists/documents.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

const DOCUMENTS = "/event/101/management/documents";

/**
 * Drops files on the page itself instead of using the file input. The types entry has to name
 * "Files", as a browser does when files are dragged in.
 */
async function drop(...files: [name: string, text: string][]) {
  const target = (await screen.findByRole("heading", { level: 1 }))
    .closest("main")!
    .querySelector("[role=presentation]")!;
  const dropped = files.map(([name, text]) => new File([text], name));
  fireEvent.drop(target, { dataTransfer: { types: ["Files"], files: dropped } });
}

// Four files bring three questions: the contract and the rider clash with documents already there,
// and the second Tin Harbour file clashes with the one dropped beside it. They are answered in
// that order.
test("dropped files go to the artists in their names, and taken names are asked about", async () => {
  const { world, sent } = await openScreen(DOCUMENTS);
  await screen.findByText("Juniper Vale contract.pdf");
  await drop(
    ["Juniper Vale contract.pdf", "x"],
    ["Juniper Vale rider.pdf", "y"],
    ["Tin Harbour contract.txt", "Fee: £1,499.60"],
    ["Tin Harbour contract.txt", "Fee: £1,500"],
  );
  await press("Add 4 documents", await findDialog());
  await screen.findByText("+2 more");
  await press("Keep both");
  // Keeping both numbers the new file from 1, as the name itself is taken just once.
  await screen.findByText("Juniper Vale contract (1).pdf");
  await press("Replace existing");
  // The second of the two that came with one name.
  await press("Skip this file");
  // Of the four files one was skipped, so three uploads remain: the renamed contract, the
  // replacing rider and the first Tin Harbour file.
  await waitFor(() => expect(sent("documents/upload")).toHaveLength(3));
  await waitFor(() => expect(screen.getAllByText("Juniper Vale rider.pdf")).toHaveLength(1));

  // The world has its own clock, so the test moves it on by five seconds instead of waiting for
  // the analysis.
  world.clock.advance(5 * SECOND);
  await press("Review");
  await press("Use this one: £1,499.60");
  await screen.findByText("Everything is sorted");
  await press("Done");
  await choose("About", "Tin Harbour");
  await screen.findByRole("link", { name: "From Tin Harbour contract.txt" });
  await press(/2 earlier values/);
  const [restore] = await screen.findAllByRole("button", { name: "Restore this one" });
  // The fee accepted above has become the current value, and restoring the first of the earlier
  // ones brings back £1,350.
  fireEvent.click(restore!);
  await screen.findByText("£1,350");
});

test("a refused archiving leaves a document among the current ones", async () => {
  const { failNext } = await openScreen(DOCUMENTS);
  // Waits for the progress text before returning, so that a later check for its absence can't pass
  // before the archiving has begun.
  const archive = async () => {
    await press(/More actions/, await rowOf("Press release.pdf"));
    fireEvent.click(await screen.findByRole("menuitem", { name: "Archive" }));
    await screen.findByText("Archiving…");
  };
  // The first attempt is refused and the second goes through, which shows that the document stayed
  // in the list and can still be archived.
  failNext("document-subjects", { status: 403 });
  await archive();
  await waitFor(() => expect(screen.queryByText("Archiving…")).toBeNull());
  // The selector limits the search to the output element, so other uses of the word on the page
  // don't count.
  expect(screen.queryByText("Archived", { selector: "output" })).toBeNull();
  await archive();
  await screen.findByText("Archived", { selector: "output" });
});

test("whoever archives a file that a pack has reads first that it leaves the pack", async () => {
  const { world } = await openScreen(DOCUMENTS);
  // The file name is read from the seeded world, so the test depends on the document's id and not
  // on its title.
  const { original_filename } = documents(world).find("3")!;
  await press(/More actions/, await rowOf(original_filename));
  fireEvent.click(await screen.findByRole("menuitem", { name: "Archive" }));
  await within(await findDialog()).findByText(/disappears from the packs.*: Crew pack$/);
  // The warning alone must not start anything; archiving begins after the confirmation in the
  // dialog.
  expect(screen.queryByText("Archiving…")).toBeNull();
  await press("Archive", await findDialog());
  await screen.findByText("Archived", { selector: "output" });
});

test("a failed upload can be tried again and isn't added twice", async () => {
  const { failNext, sent } = await openScreen(DOCUMENTS);
  await screen.findByText("Press release.pdf");
  // The server carries out this upload although the client sees it fail, as when a connection
  // drops before the answer. A plain retry would then leave two copies.
  failNext("documents/upload", { status: 0, isCarriedOut: true });
  await drop(["Notes.txt", "hello"], ["Plan.txt", "to do"]);
  await press("Add 2 documents", await findDialog());
  // The other is through by then.
  await screen.findByText("1 document added");
  await press("Try again");
  // Two first attempts and one retry make three requests, yet the list below must show Notes.txt
  // once.
  await waitFor(() => expect(sent("documents/upload")).toHaveLength(3));
  await waitFor(() => expect(screen.queryByText("Try again")).toBeNull());
  expect(await screen.findAllByText("Notes.txt")).toHaveLength(1);
});

test("a document that arrived but wasn't filed is only filed when tried again", async () => {
  const { failNext, sent, world } = await openScreen(DOCUMENTS);
  await screen.findByText("Press release.pdf");
  // The upload itself succeeds and the separate request that files the document fails, so the
  // retry has to resume from the second step.
  failNext("POST /api/event/101/document-subjects", { status: 503 });
  await drop(["Tin Harbour contract.txt", "y"]);
  await press("Add 1 document", await findDialog());
  await press("Try again");
  await screen.findByText("1 document added");
  // A second upload here would mean that the retry had started over.
  expect(sent("documents/upload")).toHaveLength(1);
  const [document] = documents(world).all(({ title }) => title === "Tin Harbour contract.txt");
  // One filing for the uploaded document shows that the retry completed the missing step without
  // doubling it.
  expect(documentFilings(world).all(({ document_id }) => document_id === Number(document!.id))).toHaveLength(1);
});

test("a document that was filed but didn't take the old one's place does so when tried again", async () => {
  const { failNext } = await openScreen(DOCUMENTS);
  await screen.findByText("Juniper Vale contract.pdf");
  await drop(["Juniper Vale contract.pdf", "x"]);
  await press("Add 1 document", await findDialog());
  // Armed before the answer is given, because choosing to replace leads to the PATCH that is meant
  // to fail.
  failNext(/PATCH .*document-subjects/, { status: 503 });
  await press("Replace existing");
  await press("Try again");
  await screen.findByText("1 document added");
  // A single row proves both halves: the new document is there, and the old one of the same name
  // has given way.
  expect(screen.getAllByText("Juniper Vale contract.pdf")).toHaveLength(1);
});

test("where a colleague has filed a document meanwhile, one is asked before it moves again", async () => {
  const { world } = await openScreen(DOCUMENTS);
  fireEvent.click(await rowOf("Press release.pdf"));
  await press("Edit", await findDialog());
  const [document] = documents(world).all(({ title }) => title === "Press release.pdf");
  // Written the way the API takes it, since the colleague's request goes straight to the server
  // and not through a screen.
  const filing = { document_id: Number(document!.id), subject_kind: "event", section_key: "finance" };
  const dialog = await findDialog();
  await choose("Module", "Technical", dialog);
  // The order matters: the colleague files the document while the dialog is open with an unsaved
  // choice, so the save that follows is based on an outdated filing.
  await signIn(USERS.producer, world).post("event/101/document-subjects", filing);
  await press("Save", dialog);
  await press("Keep my changes", dialog);
  const moduleNow = () => documentFilings(world).all(({ document_id }) => document_id === filing.document_id)[0];
  // Section and version together show that the user's choice was stored on top of the colleague's
  // filing.
  await waitFor(() => expect(moduleNow()).toMatchObject({ section_key: "technical", version: 2 }));
});

test("where a colleague has replaced a document, whoever opens it reads the new one", async () => {
  const { world, post } = signIn(USERS.producer);
  const [old, newer] = documents(world).all(({ eventId }) => eventId === "101");
  // Set up through the API before the screen opens. The same world is passed on, so the screen
  // finds the replacement already made.
  const filing = { document_id: Number(old!.id), replaced_by_document_id: Number(newer!.id) };
  await post("event/101/document-subjects", filing);
  // The address names the old document, but the dialog that opens must bear the title of the newer
  // one.
  await openScreen(`${DOCUMENTS}?document=${old!.id}`, { world });
  await screen.findByRole("dialog", { name: newer!.title });
});

test("a document leaves the part of the work that Orin has found for it", async () => {
  const name = "Mira Solberg contract.pdf";
  await openScreen(DOCUMENTS);
  fireEvent.click(await rowOf(name));
  await press("Edit", await findDialog());
  const dialog = await findDialog();
  // Choosing no module has to be kept as a decision; otherwise the module found by the analysis
  // would show again after saving.
  await choose("Module", "No module", dialog);
  await press("Save", dialog);
  await within(await screen.findByRole("dialog", { name })).findByText("No module");
});

test("the crew may add documents, but not file them", async () => {
  await openScreen(DOCUMENTS, { as: USERS.crew });
  const row = await rowOf("Press release.pdf");
  // The query variant returns null for a missing button, whereas a get would throw. The row is
  // awaited first, so the absence isn't due to a page still loading.
  expect(within(row).queryByRole("button", { name: /change subject/ })).toBeNull();
  expect(screen.getByRole("button", { name: "Add documents" })).toBeTruthy();
});

test("the newest of many documents show while the others are read, but no part passes for all of them", async () => {
  const world = new World();
  // With 150 documents the list goes on past offset 100, which gives the test a later request to
  // hold back and then fail.
  addManyDocuments(world, "103", 150);
  // Starts as an empty function because hold is handed out inside the before callback, which
  // replaces it before the screen is used.
  let release = () => {};
  await openScreen("/event/103/management/documents", {
    world,
    before({ hold, failNext }) {
      // Holding the later request keeps the list in its half-read state long enough to see the
      // newest paper.
      release = hold(/documents\?.*offset=100/);
      failNext(/documents\?.*offset=100/, { status: 500, times: 2 });
    },
  });
  await screen.findByText("Paper 150.pdf");
  release();
  // The retry button shows that the failed remainder is reported and the first part isn't passed
  // off as the complete list.
  await press("Try again");
  await screen.findByText("Paper 150.pdf");
});
