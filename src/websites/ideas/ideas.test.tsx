/*
 * Drives the ideas panel through its screen against the local API and its in-memory `World`, then
 * checks both what is shown and what the records hold. The stories cover applying, undoing, a
 * colleague who decides first, and filling a whole site. The tables at the end cover incomplete
 * answers and the mapping from an idea's target to a section of the builder.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { SECOND } from "../../../local-api/clock";
import { USERS } from "../../../local-api/seed";
import { signIn } from "../../../local-api/test-client";
import { blocks, pages } from "../../../local-api/websites/records";
import { World } from "../../../local-api/world";
import { parse } from "@/kernel/api/record";
import { SiteSuggestion } from "../sites/site-records";
import { ideaDestination, ideaTextValues } from "./idea-texts";

const PANEL = "/brand/10/websites/1?panel=ideas";
const idea = (name: string) => screen.findByRole("article", { name });
/**
 * The name is looked for inside the region of decided ideas, as an open card can bear the same
 * one. Climbing to the `li` gives the row that holds the buttons.
 */
const decided = async (name: string) =>
  (await within(await screen.findByRole("region", { name: "Ideas you already decided" })).findByText(name)).closest(
    "li",
  )!;

test("an idea is applied with other words, undone, and applied again", async () => {
  const { world } = await openScreen(PANEL);
  const page = pages(world).find("103")!;
  // An emptied field stays empty: `draftOf` falls back on Orin's text for a missing key, not for
  // "". That leaves nothing to apply, so the button must be disabled.
  await fill({ "Search title": "" }, await idea("Add search text to Visit"));
  expect(within(await idea("Add search text to Visit")).getByRole("button", { name: "Apply" })).toHaveProperty(
    "disabled",
    true,
  );
  await fill({ "Search title": "Find us on the quay" }, await idea("Add search text to Visit"));
  await press("Apply", await idea("Add search text to Visit"));
  await waitFor(() => expect(page.seo).toMatchObject({ title: "Find us on the quay" }));
  const row = await decided("Add search text to Visit");
  within(row).getByText(/^Applied by Mara Lindqvist/);

  await press("Undo", row);
  await press("Undo", await findDialog());
  await waitFor(() => expect(page.seo.title).toBeUndefined());
  // Applied without typing this time, so Orin's own title is expected and not the words from the
  // first round.
  await press("Apply", await idea("Add search text to Visit"));
  await waitFor(() => expect(page.seo.title).toBe("Visit | Lantern Hall"));

  const again = await decided("Add search text to Visit");
  // Changes the record without the screen's knowledge. The undo must then leave the colleague's
  // title in place, and the row must lose its button.
  page.seo = { ...page.seo, title: "A colleague's words" };
  await press("Undo", again);
  await press("Undo", await findDialog());
  await waitFor(() => expect(within(again).queryByRole("button", { name: "Undo" })).toBeNull());
  expect(page.seo.title).toBe("A colleague's words");
});

test("a colleague's decision keeps the words that were being written", async () => {
  // Made here and not by `openScreen`, so that the colleague can sign in to the same world as the
  // screen.
  const world = new World();
  await openScreen(PANEL, { world });
  const card = await idea("Describe a picture for screen readers");
  await fill({ "Picture description": "A harvest festival" }, card);
  const colleague = signIn(USERS.admin, world);
  const { data } = await colleague.get("brands/10/sites/1/ideas");
  const { id } = data.items.find(({ kind }: { kind: string }) => kind === "media_missing_alt");
  await colleague.post(`brands/10/sites/1/ideas/${id}/dismiss`);
  // The card was found before the colleague dismissed the idea, so this request comes too late.
  // The typed words must outlive the refusal.
  await press("Apply", card);
  await screen.findByText("A teammate already decided on “Describe a picture for screen readers”");
  screen.getByText("A harvest festival");

  // Going to another panel with unapplied words must ask first. Cancelling stays here, where the
  // words can be discarded and the idea brought back.
  await press("Design");
  await within(await findDialog()).findByText(/haven’t applied it/);
  await press("Cancel", await findDialog());
  await press("Discard my text");
  await press("Bring back", await decided("Describe a picture for screen readers"));
  await idea("Describe a picture for screen readers");
});

test("Orin writes what pages are missing, and all of it is applied at once", async () => {
  const world = new World();
  // Content with a url and no heading gives Orin a heading to write for this block.
  blocks(world).change("101", { content: { url: "/api/posters/101.svg" } });
  await openScreen(PANEL, { world });
  await press("Fill my site");
  await screen.findByText(/Orin is checking your website/);
  // Moves the world's clock on by five seconds, so that the check can end without a real wait of
  // that length.
  world.clock.advance(5 * SECOND);
  await idea("Main heading for Home");
  await press(/^Apply all of Orin’s text/);
  await press("Apply", await findDialog());
  await screen.findByText(/^Orin’s text is on your draft website/);
  expect(blocks(world).find("101")!.content).toMatchObject({ heading: "See you at Lantern Hall" });
});

// The first answer has an idea with little more than a category, which must still show beside the
// running check. The second has no list at all and must end in the load error.
test.each([
  [{ data: [{ id: 1, category: "growth" }], meta: { run_pending: true } }, ["Ticket sales", /^Orin is checking/]],
  [{ message: "Try later" }, [/^We couldn’t load Orin’s ideas/]],
])("ideas that are answered with %j", async (answer, texts) => {
  await openScreen(PANEL, { before: ({ answerWith }) => answerWith(/sites\/1\/ideas$/, answer) });
  for (const text of texts) await screen.findByText(text);
});

test.each([
  ["missing_contact_details", { page_id: 1 }, { section: "settings" }],
  [
    "item_missing_bio",
    { page_id: 1, item_id: 2, collection_id: 3 },
    { section: "content", place: { collectionId: "3" } },
  ],
  ["media_missing_alt", { media_id: 4, page_id: 1 }, { section: "media" }],
  ["event_not_listed", { shop_product_id: 5 }, { section: "events" }],
  ["something_new", {}, { section: "pages" }],
])("Show me on %s opens %j", (kind, target, place) => {
  // Parsing turns the numeric ids into the strings that the table expects, such as "3" for
  // collection 3. The percentage is sent as a string on purpose, to see it replaced by 0.
  const found = parse(SiteSuggestion, { id: 1, kind, target, params: { percent_sold: "80" } });
  expect(ideaDestination(found)).toMatchObject(place);
  expect(ideaTextValues(found, "en-GB")).toMatchObject({ date: "", percent_sold: 0 });
});
