/*
 * Drives the languages panel as a user would, against a local API whose clock the tests advance to
 * move the translation work on. Each test builds its own `World`, so nothing carries over between
 * them. A second signed-in user writes straight to the API, which is how conflicts arise while a
 * form is open on screen. The steps within a test build on each other and can't be reordered.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { SECOND } from "../../../local-api/clock";
import { USERS } from "../../../local-api/seed";
import { createApi } from "../../../local-api/server";
import { signIn } from "../../../local-api/test-client";
import { World } from "../../../local-api/world";

const PANEL = "/brand/10/websites/1?panel=languages";
const TEXTS = "brands/10/sites/1/languages/fr/texts";
/**
 * Goes from the original's wording up to its list item, so that a press or a search stays within
 * one text. It is called anew for each step, since an item found earlier may have been replaced
 * after a refresh.
 */
const textOf = async (original: string) => (await screen.findByText(original, { selector: "li *" })).closest("li")!;

/**
 * Prepares the world before any screen is opened: an admin asks for the languages, then ten
 * seconds pass in steps of one. The tests that start here count on the drafts being there by then.
 */
async function translated(...locales: string[]) {
  const world = new World();
  const colleague = signIn(USERS.admin, world);
  await colleague.post("brands/10/sites/1/languages/translate", { locales });
  for (let step = 0; step < 10; step++) world.clock.advance(SECOND);
  return { world, colleague };
}

test("two languages are added, and Orin's progress can be followed", async () => {
  const world = new World();
  await openScreen(PANEL, { world });
  // With the clock stopped, the job can't leave its queue before the first `advance`, so the
  // waiting line is there to be found.
  world.clock.stop();
  await press("Add languages");
  const dialog = await findDialog();
  await choose("Languages", "French", dialog);
  await choose("Languages", "Japanese", dialog);
  await press("Translate", dialog);
  const french = await screen.findByRole("listitem", { name: "French" });
  within(french).getByText("Waiting for Orin to start");
  world.clock.advance(SECOND);
  await within(french).findByText(/^Orin is translating: 12 of/);
  for (let step = 0; step < 10; step++) world.clock.advance(SECOND);
  // One text fails in the first run. The second run has to clear the message, which is why the
  // last check waits for an absence.
  await within(french).findByText("Texts Orin couldn’t translate: 1");
  await press("Translate again", french);
  for (let step = 0; step < 10; step++) world.clock.advance(SECOND);
  await waitFor(() => expect(within(french).queryByText(/couldn’t translate/)).toBeNull());
});

test("a text is shown and reviewed by its version, whatever the server calls them", async () => {
  const { world } = await translated("fr");
  const { answerWith, sent } = await openScreen(PANEL, { world });
  // Uses `source_text` and `version`, the other names that `SiteText` reads as `source` and
  // `lockVersion`.
  const text = { id: 7, source_text: "Opening hours", version: 2, translation: "Horaires", status: "needs_review" };
  answerWith(/GET .*\/fr\/texts/, { data: [text] });
  await press("Review");
  await press("Accept", await textOf("Opening hours"));
  // The 2 travels from `version` to `lockVersion`, on through `onReview`, and back out as
  // `expected_version`. Comparing the whole list also proves that "Accept" sent a single request.
  await waitFor(() => expect(sent(/PATCH .*\/texts\/7/)).toEqual([{ status: "accepted", expected_version: 2 }]));
});

test("a text that two people edit ends with the words that are chosen", async () => {
  const { world, colleague } = await translated("fr");
  await openScreen(PANEL, { world });
  await press("Review");
  await press("Edit", await textOf("Visit"));
  await fill({ "Enter your translation": "Venir" }, await textOf("Visit"));
  // The notice shows that the form has reported its unsaved words before the colleague steps in.
  await screen.findByText(/^Save or discard your changes/);
  // Asks for up to 100 texts because the search on the next line looks through this one answer
  // only.
  const { data } = await colleague.get(`${TEXTS}?per_page=100`);
  const { id } = data.find(({ source }: { source: string }) => source === "Visit");
  // Comes after the form was opened, so the form still holds the older version and its save has to
  // run into a conflict.
  await colleague.patch(`${TEXTS}/${id}`, { translation: "Visite" });

  await press("Save translation", await textOf("Visit"));
  await screen.findByText(/^A teammate changed this text while you were editing. Their text: Visite/);
  // The colleague's edit took the text out of the chosen filter, yet its row stays for as long as
  // the form is open.
  screen.getByText(/^This text is no longer in the list/);
  await press("Save mine instead");
  // Once "Venir" is stored the form closes, and the row that was kept only for editing goes with
  // it.
  await waitFor(() => expect(screen.queryByText("Visit", { selector: "li *" })).toBeNull());
  await choose("Show texts", "Edited by your team");
  within(await textOf("Visit")).getByText("Venir");

  await press("Edit", await textOf("Visit"));
  await fill({ "Enter your translation": "Passer" }, await textOf("Visit"));
  // The same conflict a second time, now settled the other way: "Passer" is given up for "Visite".
  await colleague.patch(`${TEXTS}/${id}`, { translation: "Visite" });
  await press("Save translation");
  await press("Use their text");
  await within(await textOf("Visit")).findByText("Visite");
  // Taking over the other text leaves nothing unsaved, so the form has to close without a further
  // save.
  expect(screen.queryByLabelText(/^Enter your translation/)).toBeNull();

  // Undo must bring back "Visite", the wording from before the new request, and then remove its
  // own notice.
  await press("Translate again", await textOf("Visit"));
  await press("Undo");
  await within(await textOf("Visit")).findByText("Visite");
  await waitFor(() => expect(screen.queryByRole("button", { name: "Undo" })).toBeNull());

  await press("Translate again", await textOf("Visit"));
  await screen.findByRole("button", { name: "Undo" });
  // A text that waits for a new translation no longer counts as edited, so the filter is widened
  // to keep it in reach.
  await choose("Show texts", "All texts");
  await press("Edit", await textOf("Visit"));
  await fill({ "Enter your translation": "Venir" }, await textOf("Visit"));
  await press("Save translation");
  await within(await textOf("Visit")).findByText("Venir");
  // Here nobody presses "Undo": saving new words by hand has to withdraw the offer, which would
  // otherwise put "Visite" over "Venir".
  await waitFor(() => expect(screen.queryByRole("button", { name: "Undo" })).toBeNull());
});

test("a language goes live with its accepted texts, and is taken off again", async () => {
  const { world } = await translated("fr");
  // Asks for the French home page as a visitor would, from the same world, so it sees what the
  // panel has published.
  const visit = async () => createApi(world).request("http://lantern-hall.localhost/fr");
  await openScreen(PANEL, { world });
  await press("Review");
  await press("Edit", await textOf("Visit"));
  await fill({ "Enter your translation": "Venir" }, await textOf("Visit"));
  // Leaving with unsaved words opens a dialog. "Cancel" stays on the page, so the form and its
  // draft are still there to be saved.
  await press("All languages");
  await press("Cancel", await findDialog());
  await press("Save translation");
  await press("Accept all");
  await screen.findByText(/^Texts accepted: \d+/);
  await press("Publish");
  await press("Publish", await findDialog());
  await screen.findByText("French is live on your website");
  expect(await (await visit()).text()).toContain('<a href="/fr/visit">Venir</a>');

  await choose("Show texts", "Edited by your team");
  await press("Edit", await textOf("Visit"));
  await fill({ "Enter your translation": "Visite" }, await textOf("Visit"));
  await press("Save translation");
  // An edit in a live language reaches visitors only with the next publishing, hence the page is
  // read again after that. The search is narrowed to the notice's parent to press the button that
  // belongs to it.
  const news = await screen.findByText("This takes effect when you next publish");
  await press("Publish changes", news.parentElement!);
  await press("Publish changes", await findDialog());
  await waitFor(async () => expect(await (await visit()).text()).toContain('<a href="/fr/visit">Visite</a>'));

  await press("Translate again", await textOf("Visit"));
  for (let step = 0; step < 10; step++) world.clock.advance(SECOND);
  await choose("Show texts", "To review");
  // "Accept all" left nothing open, so the one text that was translated again is the only one to
  // review.
  await screen.findByText(/^1 to review/);
  await press("Accept", await textOf("Visit"));
  const offer = await screen.findByText("This takes effect when you next publish");
  await screen.findByText(/^0 to review/);
  await press("Publish changes", offer.parentElement!);
  // With 0 texts to review, the dialog shows its plain wording and not the one about unreviewed
  // texts.
  within(await findDialog()).getByText(/^Visitors can then read/);
  await press("Cancel", await findDialog());

  await press("Take off the website");
  await press("Take off the website", await findDialog());
  await screen.findByText("French is off your website");
  expect((await visit()).status).toBe(404);
});
