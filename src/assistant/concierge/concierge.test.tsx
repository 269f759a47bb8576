/*
 * Drives the concierge's screens against the local API and checks what was sent and stored as well
 * as what is shown. `openScreen` gives each test its `world`, whose widgets and sources can be
 * read, or changed behind the page's back to play a second person. Where background reading
 * matters, the test stops the world's clock and moves it on by hand, so the pending state can be
 * seen before the result.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { refresh } from "@/kernel/cache/refresh";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { answerTo } from "../../../local-api/assistant/concierge/answers.ts";
import { sources } from "../../../local-api/assistant/concierge/sources.ts";
import { widgets } from "../../../local-api/assistant/concierge/widgets.ts";
import { MINUTE } from "../../../local-api/clock.ts";
import { USERS } from "../../../local-api/seed.ts";

const BASE = "/brand/10/intelligence/concierge";

test("a failed check brings its tab to the front, and nothing typed is lost", async () => {
  const { user, sent } = await openScreen(`${BASE}/widgets/1/edit/appearance`);
  const colour = await screen.findByRole("textbox", { name: "Primary colour" });
  await user.clear(colour);
  // An invalid colour is left on a tab that is no longer open when the form is saved, so the
  // failed check has to bring that tab back.
  await user.type(colour, "red");
  await user.click(screen.getByRole("tab", { name: "Basics" }));
  await screen.findByRole("tabpanel", { name: "Basics" });
  await fill({ "Widget name": "Box office" });
  await press("Save changes");

  await within(await screen.findByRole("tabpanel", { name: "Appearance" })).findByText("Use a hex like #BBBFF4");
  // The check must stop the save before any request goes out.
  expect(sent("PUT /api/brands/10/concierge-widgets")).toEqual([]);
  await user.clear(colour);
  await user.type(colour, "#ff0000");
  await press("Save changes");
  await screen.findByText("Changes saved");
  // One request carries the edits of both tabs, which shows that the name typed before the failure
  // survived it.
  expect(sent("PUT /api/brands/10/concierge-widgets")).toMatchObject([
    { name: "Box office", theme_config: { primary_color: "#ff0000" } },
  ]);
});

test("unsaved edits of every tab outlive a reload on another one", async () => {
  const { user, world } = await openScreen(`${BASE}/widgets/1/edit`);
  await fill({ "Widget name": "Half typed" });
  await user.click(screen.getByRole("tab", { name: "Install" }));
  // The second opening below uses the current address, so it has to wait until the tab is part of
  // it.
  await waitFor(() => expect(location.pathname).toBe(`${BASE}/widgets/1/edit/install`));
  // The spread copies the entries as they are now. `before` puts them back for the second opening,
  // which so finds the draft as a reloaded page would.
  const stored = Object.entries({ ...sessionStorage });
  const before = () => stored.forEach(([key, value]) => sessionStorage.setItem(key, value));
  await openScreen(location.pathname, { world, before });
  await screen.findByRole("heading", { name: "Half typed" });
});

test("the header's switch saves only itself", async () => {
  const { user, world } = await openScreen(`${BASE}/widgets/1/edit`);
  await fill({ "Widget name": "Unsaved" });
  // More than one control carries this label; the first is the header's switch.
  await user.click(screen.getAllByLabelText("Enabled")[0]!);
  await screen.findByText("Widget disabled");
  // The store still has the old name, while the heading below keeps the typed one.
  expect(widgets(world).find("1")).toMatchObject({ name: "Website concierge", enabled: false });
  screen.getByRole("heading", { name: "Unsaved" });
  screen.getByText("Disabled widgets refuse all traffic.");
});

test("two who each add a website to one widget keep both", async () => {
  const { world } = await openScreen(`${BASE}/widgets/1/edit/install`);
  await press("+ Add another site");
  await fill({ "Other site 1": "https://mine.example" });
  const widget = widgets(world).find("1")!;
  // Changes the stored list after the page has loaded it, as a second person's save would. The
  // form still knows nothing of the other site, so sending its own list as it stands would drop
  // it.
  widget.allowed_origins = ["https://www.example.com", "https://theirs.example"];
  await press("Save changes");
  await screen.findByText("Changes saved");
  // `toEqual` checks the order too: the site added here comes before the one that the other person
  // added.
  const sites = ["https://www.example.com", "https://mine.example", "https://theirs.example"];
  expect(widget.allowed_origins).toEqual(sites);
});

test("a source's new label doesn't switch it on again", async () => {
  const { world, user } = await openScreen(`${BASE}/external-sources`);
  const [source] = sources(world).all();
  await press(/More actions.*Partner venue/);
  await user.click(await screen.findByRole("menuitem", { name: "Edit" }));
  const dialog = await findDialog();
  await fill({ "Label (optional)": "Partners" }, dialog);
  // Switched off while the dialog is open, so the dialog's copy still says it is on. A save that
  // sent that copy whole would switch it back on.
  source!.enabled = false;
  await press("Save", dialog);
  await waitFor(() => expect(source).toMatchObject({ label: "Partners", enabled: false }));
});

test("a Google Doc is attached to the widget without saving the widget's own edits", async () => {
  const { sent } = await openScreen(`${BASE}/widgets/1/edit/voice`);
  await fill({ "Welcome message": "Unsaved" });
  await press("+ Attach a Google Doc");
  const dialog = await findDialog();
  await fill({ "Reference page": "docs.google.com/document/d/abc/edit" }, dialog);
  await press("Add reference page", dialog);
  await screen.findByText(/^Source added/);
  expect(sent("POST /api/brands/10/concierge-external-sources")).toMatchObject([
    { source_kind: "knowledge", widget_id: "1", url: "https://docs.google.com/document/d/abc/edit" },
  ]);
  // The welcome message has been changed by now, so a save of the widget along with the attachment
  // would show up here.
  expect(sent("PUT /api/brands/10/concierge-widgets")).toEqual([]);
  screen.getByDisplayValue("Unsaved");
});

test("staff who switch from a brand to the platform make a platform widget", async () => {
  const { user, sent } = await openScreen("/intelligence/concierge/widgets?brand=10", { as: USERS.platformStaff });
  await screen.findByText("Website concierge");
  await user.click(screen.getByText("Platform"));
  // Waits for the platform's list, so that the link pressed next belongs to the platform and no
  // longer to brand 10.
  await screen.findByText("Public site concierge");
  await user.click(screen.getByRole("link", { name: "Create widget" }));
  await fill({ "Widget name": "Help pages" });
  await press("Create widget");
  await screen.findByText("Concierge widget created");
  expect(sent("POST /api/concierge-widgets")).toMatchObject([{ scope: "platform", manufacturer_id: null }]);
});

// Covers the brand's list, the brand's editor and the platform's editor, since each must refuse
// before it loads anything.
test.each([`${BASE}/widgets`, `${BASE}/widgets/1/edit`, "/intelligence/concierge/widgets/2/edit"])(
  "a promoter is refused at %s, and nothing is asked for",
  async (path) => {
    const { sent } = await openScreen(path, { as: USERS.promoter });
    await screen.findByText("You don't have access here.");
    // The text is part of both the brand's and the platform's API paths, so a request to either
    // would be caught.
    expect(sent("concierge-")).toEqual([]);
  },
);

test("a listing is added, read, and shows its events", async () => {
  const { world } = await openScreen("/brand/11/intelligence/concierge/external-sources");
  // With the clock stopped, the first check can't finish before the test has seen the source
  // pending.
  world.clock.stop();
  await press("Add source");
  const dialog = await findDialog();
  await fill({ "Page to watch": "www.partner.example/shows" }, dialog);
  await press("Add source", dialog);
  await screen.findByText("Pending first check");
  await press("View events");
  await screen.findByText("No events extracted from this page yet.");
  world.clock.advance(MINUTE);
  // Nothing calls `refresh` here, so the page has to pick up the result by itself; hence the long
  // timeout.
  await screen.findByText("3 events the concierge can mention from this page.", {}, { timeout: 20_000 });
});

test("a source that can't be read says why, and how often that happened", async () => {
  const { world, user } = await openScreen(`${BASE}/external-sources`);
  world.clock.stop();
  const [source] = sources(world).all();
  source!.url = "https://broken.example";
  // Each round is one failed inspection. The first message has no count, and a plain string must
  // match the whole text, so the counted message of the second round couldn't satisfy the first.
  for (const reason of ["The page couldn't be reached", "The page couldn't be reached (failed 2 times in a row)"]) {
    await press(/^More actions/);
    await user.click(await screen.findByRole("menuitem", { name: "Inspect now" }));
    await screen.findByText("Pending first check");
    world.clock.advance(MINUTE);
    await refresh({ brandId: "10" });
    await screen.findByText(reason);
  }
});

test("a website is crawled; a skipped page leaves the count and the chat", async () => {
  const { world, user } = await openScreen(`${BASE}/reference-pages`);
  world.clock.stop();
  await press("Add a whole website");
  const dialog = await findDialog();
  await fill({ "Website address": "hall.example" }, dialog);
  await user.click(within(dialog).getByText("Just the main pages"));
  await press("Add website", dialog);
  await press("Review pages");
  // Either stage of the crawl may be showing at this moment, so the pattern accepts both.
  await screen.findByText(/^(Reading the website|Orin is choosing)/);
  world.clock.advance(MINUTE);
  await refresh({ brandId: "10" });
  const review = await findDialog();
  await within(review).findByText("8 of 10 pages kept");
  // A function, because the question has to be asked again after the page is skipped.
  const ask = () => answerTo(world, widgets(world).find("1")!, "Is there a cloakroom?");
  // The price comes from the cloakroom page, so once that page is skipped the same question must
  // find no answer.
  expect(ask()).toContain("£2");

  await press("Skip", within(review).getByRole("listitem", { name: "Cloakroom" }));
  // The count is on screen twice, and both places must drop from 8 to 7.
  await waitFor(() => expect(screen.getAllByText("7 of 10 pages kept")).toHaveLength(2));
  expect(ask()).toBeUndefined();
});
